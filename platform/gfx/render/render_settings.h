// What all cameras share: fog, ambient light, sky and lightmaps. Plain values, read at each rendering.
#pragma once

#include <vector>

#include "platform/base/math.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/texture/texture.h"

namespace platform {

enum class FogMode : int32_t { Linear = 1, Exponential = 2, Squared = 3 };
enum class AmbientMode : int32_t { Sky = 0, ThreeColors = 1, Flat = 3 };  // Sky and Flat use the sky colour alone

template <class E>
class EnumOf;
void describe(EnumOf<FogMode>& members);
void describe(EnumOf<AmbientMode>& members);

struct Lightmap {
  Ref<Texture> color;
  static void describe(ClassOf<Lightmap>& c);
};

struct RenderSettings {
  // Fades the families mesh, scene and particle towards its colour.
  bool fog = false;
  Color fogColor{0.5f, 0.5f, 0.5f, 1};
  FogMode fogMode = FogMode::Squared;
  float fogDensity = 0.01f;          // exponential modes
  float fogStart = 0, fogEnd = 300;  // linear mode

  // Only shaders with the switch LIT receive it.
  AmbientMode ambientMode = AmbientMode::Sky;
  Color ambientSky{0.2f, 0.2f, 0.2f, 1}, ambientEquator{0.2f, 0.2f, 0.2f, 1}, ambientGround{0.2f, 0.2f, 0.2f, 1};
  float ambientIntensity = 1;

  Ref<Material> skybox;     // none: cameras clear to their background colour
  Ref<Texture> reflection;  // stored without effect

  std::vector<Lightmap> lightmaps;  // a renderer's lightmapIndex counts here
  int lightmapMode = 0;             // stored without effect

  static void describe(ClassOf<RenderSettings>& c);  // scene files name the fields
};
RenderSettings& renderSettings();

}  // namespace platform
