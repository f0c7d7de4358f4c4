// SCENE_LIGHT_GLOBAL_DATA: the point lights that scene materials show around characters and effects. Four are shown at
// a time, the ones registered last.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace platform {
class Material;
}

namespace client {

// One light. Whoever registered it may change it at any time; it shows at once.
struct SCENE_LIGHT_DATA {
  float _weight = 0;
  Vec3 _worldPos;
  Vec4 _color;  // w: its alpha times the light's intensity
  Vec4 _pos;    // the position again; w: the range, none at 0.001 or less

  static const std::shared_ptr<SCENE_LIGHT_DATA>& Empty();
};

// Which lights a scene's baked light comes from.
struct LightSources {
  static constexpr int32_t LIGHTS = 1, PROBES = 2, ALL = LIGHTS | PROBES;
};

// Main thread only.
struct SCENE_LIGHT_GLOBAL_DATA {
  using Light = std::shared_ptr<SCENE_LIGHT_DATA>;
  static constexpr int32_t s_maxIdx = 4;

  // The properties of materials that show one light; those of the four end in 0 to 3.
  static constexpr std::string_view s_posName = "_centerPos", s_colorName = "_maskColor";
  static std::vector<std::string> slotNames(std::string_view name);

  // True while any light is registered.
  static bool s_bUse;

  // Finds the material properties by name; once, before materials are written to.
  static void Init();
  // Registers a light and returns the slot that it took from the oldest one.
  static int32_t SetData(const Light& light);
  static void RemoveData(const Light& light);
  // Puts it into this slot, without registering it.
  static void SetDataByIndex(const Light& light, int32_t slot);

  // Writes all four lights into a material, or the one that reaches this place.
  static void SetToMaterial(Material& material, bool useAll, Vec3 position, float radius);
  // As where there is no light.
  static void TakeFromMaterial(Material& material, bool useAll);
  // The newest light whose range meets this circle, seen from above; an empty one when there is none.
  static const SCENE_LIGHT_DATA& FindLightData(Vec3 position, float radius);

  static std::array<Light, s_maxIdx> s_lights;
  static std::vector<Light> s_vLights;  // all registered ones
  static int32_t s_curIdx, s_lastIdx;   // the next slot, and the one written last

 private:
  static void fillEmptySlots();
};

}  // namespace client
