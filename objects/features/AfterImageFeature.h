// AfterImageFeature: a display that moves leaves copies of its pose behind, which fade. They are only drawn, no scene
// objects, and their meshes and materials are used again.
#pragma once

#include <optional>
#include <vector>

#include "objects/features/Feature.h"
#include "platform/base/math.h"
#include "platform/object/ref.h"

namespace platform {
class Material;
class Mesh;
class SceneObject;
class SkinnedMeshRenderer;
}  // namespace platform

namespace client {

struct AfterImageSettings {
  bool m_enable = false;
  Color m_mixedColor{0.7f, 0.7f, 0.7f, 1};
  float m_duration = 1;     // seconds that one lives
  float m_interval = 0.2f;  // and between two
};

class AfterImageFeature final : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_AferImage;
  using Feature::Feature;

  AfterImageSettings settings;
  std::optional<AfterImageSettings> lent;  // by an effect: they count while it lasts
  const AfterImageSettings& shown() const { return lent ? *lent : settings; }
  // Ends those that are there.
  void Clear();

  void Update(float fTime, float fDTime) override;
  void Destroy() override;
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;

 private:
  // One skin of one copy.
  struct AfterImageData {
    Ref<Mesh> m_mesh;
    Ref<Material> m_material;
    Mat4 m_matrix;
  };
  struct AfterImageObject {
    bool m_enable = false;
    Vec3 m_position;  // of the display, when it was taken
    double m_startTime = 0;
    float m_duration = 0;
    Color m_color;  // with its present alpha
    std::vector<AfterImageData> m_data;
    size_t m_used = 0;
  };
  void take(const SceneObject& model);
  static void bakeInto(AfterImageObject& image, const SkinnedMeshRenderer& skin);
  static void draw(AfterImageObject& image, const SceneObject& model);

  float m_time = 0;  // since the last one was taken
  std::vector<AfterImageObject> m_images;
};

}  // namespace client
