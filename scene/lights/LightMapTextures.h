// LightMapTextures: the baked light of the current 3D scene, by the numbers under which its entities know it.
//
// Main thread only.
#pragma once

#include <vector>

#include "platform/base/delegate.h"
#include "scene/maps/HeldResource.h"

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
  // Lets a material show it, if it is there.
  static void Bind(Material& material, int32_t index);

 private:
  static inline std::vector<HeldResource> m_lightmapResources;
  static inline int32_t m_mode = 0;
  static inline OnLightMapLoaded m_lightmapLoaded;  // while somebody waits
};

}  // namespace client
