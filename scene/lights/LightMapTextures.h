// LightMapTextures: the baked light of the current 3D scene, by the numbers under which its entities know it.
//
// Main thread only.
#pragma once

#include <vector>

#include "platform/base/delegate.h"
#include "scene/maps/HeldResource.h"

namespace platform {
class SceneObject;
}

namespace client {

class LightMapDataBlock;
using OnLightMapLoaded = Delegate<void()>;

class LightMapTextures {
 public:
  // Asks for the textures. Calls back, here or in an Update, when each has come or failed.
  static void Initialization(const LightMapDataBlock& block, OnLightMapLoaded loaded);
  static void Update();
  static void Release();

  // None when the scene has no such lightmap, or it hasn't come.
  static Texture2D* Get(int32_t index);
  // Lets a material show it, at once or when the scene's lightmaps have come.
  static void Bind(Material& material, int32_t index);
  // Takes the lightmaps from a model, which may stand elsewhere next.
  static void Unbind(SceneObject& model);

 private:
  static inline std::vector<HeldResource> m_lightmapResources;
  static inline int32_t m_mode = 0;
  static inline OnLightMapLoaded m_lightmapLoaded;  // while somebody waits
  static inline std::vector<std::pair<Ref<Material>, int32_t>> m_toBind;
};

}  // namespace client
