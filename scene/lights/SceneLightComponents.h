// The components by which templates take part in the small lights of a scene, which are no lamps of the engine: their
// places and colours are written into the materials near them.
#pragma once

#include <memory>
#include <vector>

#include "components/KerrowBehaviour.h"
#include "scene/lights/SceneLightInnerChecker.h"

namespace client {

struct SCENE_LIGHT_DATA;

// Such a light, while it is enabled and its model is shown.
class SceneLightInfo final : public KerrowBehaviour {
 public:
  static constexpr float MinRange = 0.01f;
  static constexpr std::string_view s_tag = "_sm";  // in the names of models that are lit

  bool UseTransformPosition = true;  // or else it stays at WorldPosition
  Vec3 WorldPosition;
  bool UseMaterialColor = true;  // that of its object's material, if that has one, or else LightColor
  Color LightColor = Color::white();
  float LightRange = 0;  // below MinRange it stays as it is
  float LightIntensity = 1;

  void onStarted() override;
  void onEnabled() override { _UpdateLightData(); }
  void onUpdate() override { _UpdateLightData(); }
  void onDisabled() override;
  static void describe(ClassOf<SceneLightInfo>& c);

 private:
  void _UpdateLightData();

  std::shared_ptr<SCENE_LIGHT_DATA> m_ldata;  // while it is registered
  Ref<Material> m_selfMat;
};

// Lets a model show these lights.
class SceneLightChecker final : public KerrowBehaviour {
 public:
  // In the world: of the object's own renderer, or else of all below it.
  static Bounds GetVisibleBound(const SceneObject& gobj);
  float Radius() const { return m_radius; }  // of these bounds, seen from above

  void onStarted() override;
  void onUpdate() override;
  void onDestroyed() override { m_checker.RestoreMaterials(); }
  static void describe(ClassOf<SceneLightChecker>& c);

 private:
  SceneLightInnerChecker m_checker;
  Vec3 m_offset;  // of its middle
  float m_radius = 0;
};

// Gives the material of a merged mesh the values of each object in it.
class SceneCombinedObjectColorSet final : public KerrowBehaviour {
 public:
  int32_t m_nShaderType = -1;  // 2 and 3: colours; 4: the two textures' places; 5 and 6: two tones
  std::vector<Vec4> m_arrColor, m_arrShadowColor, m_arrRotX;
  std::vector<float> m_arrShadowIntensity, m_arrAmbientIntensity;
  Vec4 m_mainUvOffset, m_secondUvOffset;

  void UpdateMatData();
  // The rows of a material whose objects have two tones each.
  static void SetTones(Material& material, std::span<const Vec4> light, std::span<const Vec4> shadow,
                       std::span<const Vec4> rotX, std::span<const float> shadowIntensity,
                       std::span<const float> ambientIntensity);

  void onStarted() override { UpdateMatData(); }
  static void describe(ClassOf<SceneCombinedObjectColorSet>& c);
};

}  // namespace client
