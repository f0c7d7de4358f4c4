// SceneLightInnerChecker: keeps the materials of one object in the scene up with the small lights around it (see
// SCENE_LIGHT_GLOBAL_DATA). It is started in one of three ways, then updated each frame.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/ref.h"

namespace platform {
class Material;
class Renderer;
class SceneObject;
}  // namespace platform

namespace client {

struct LightInfo;

class SceneLightInnerChecker {
 public:
  // So begin the names of the shaders that show these lights.
  static constexpr std::string_view s_strSceneLightSign = "Hidden/scene_light";
  static constexpr std::string_view s_strMergeSceneLightSign = "Hidden/merge/scene_light";

  // With what the scene file tells of a model.
  void StartRelease(const LightInfo& info);
  // With the one material of a merged mesh.
  void StartWithMerged(Renderer& renderer);
  // With any model: its renderers get materials of their own, whose shaders show the lights if there are such twins.
  void StartWithDevelop(SceneObject& node);
  // After that: gives them back the materials that they had.
  void RestoreMaterials();

  void Update();
  // Leaves the materials without any light, for whoever uses them next.
  void GoDark() const;

  Vec3 m_pos;  // where it stands: one that shows a single light gets the one that reaches here
  // Around all of them; at the origin without size for none.
  static Bounds BoundsOf(std::span<Renderer* const> renderers);

 private:
  std::vector<Ref<Material>> m_vMat;
  std::vector<std::pair<Ref<Renderer>, Ref<Material>>> m_mapMat;  // what they had
  bool m_bUse = false;
  bool m_bUseAll = false;   // ground shows all four lights
  bool m_bNoLight = false;  // that there is none has been written
};

}  // namespace client
