/*
 * Holds the one set of rendering settings that the program shares, and registers the names by
 * which its fields and modes are saved.
 */
#include "platform/gfx/render/render_settings.h"

#include "platform/registry/registry.h"

namespace platform {

void describe(EnumOf<FogMode>& e) {
  e.name("FogMode")("Linear", FogMode::Linear)("Exponential", FogMode::Exponential)("Squared", FogMode::Squared);
}
void describe(EnumOf<AmbientMode>& e) {
  e.name("AmbientMode")("Sky", AmbientMode::Sky)("ThreeColors", AmbientMode::ThreeColors)("Flat", AmbientMode::Flat);
}

// Made with the header's defaults at the first call. The reference stays the same afterwards, so a
// change made through it shows in the next frameBlock().
RenderSettings& renderSettings() {
  static RenderSettings settings;
  return settings;
}

void Lightmap::describe(ClassOf<Lightmap>& c) {
  c.name("Lightmap");
  c.save("color", &Lightmap::color);
}

// The strings are the saved names: a member may be renamed freely as long as its string stays.
void RenderSettings::describe(ClassOf<RenderSettings>& c) {
  c.name("RenderSettings");
  c.save("fog", &RenderSettings::fog).save("fogColor", &RenderSettings::fogColor);
  c.save("fogMode", &RenderSettings::fogMode).save("fogDensity", &RenderSettings::fogDensity);
  c.save("fogStart", &RenderSettings::fogStart).save("fogEnd", &RenderSettings::fogEnd);
  c.save("ambientMode", &RenderSettings::ambientMode).save("ambientSky", &RenderSettings::ambientSky);
  c.save("ambientEquator", &RenderSettings::ambientEquator).save("ambientGround", &RenderSettings::ambientGround);
  c.save("ambientIntensity", &RenderSettings::ambientIntensity).save("skybox", &RenderSettings::skybox);
  c.save("reflection", &RenderSettings::reflection).save("lightmaps", &RenderSettings::lightmaps);
  c.save("lightmapMode", &RenderSettings::lightmapMode);
}

}  // namespace platform
