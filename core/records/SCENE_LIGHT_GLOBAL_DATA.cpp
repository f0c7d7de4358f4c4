/*
 * Keeps a list of registered lights and a ring of four slots, and writes the slots' values into
 * material properties. SetData takes the next slot of the ring; a light that loses its slot stays
 * in the list and can return when one is free. Free slots hold the shared Empty light instead of
 * null, so readers need no check. Init has to run before a material is written, since it finds the
 * property ids.
 */
#include "core/records/SCENE_LIGHT_GLOBAL_DATA.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "core/Errors.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/material/property_id.h"

namespace client {

namespace {

// The properties of the single light, then those of the four slots.
struct Ids {
  int pos = 0, color = 0;
};
Ids s_single, s_slots[SCENE_LIGHT_GLOBAL_DATA::s_maxIdx];

void write(Material& material, const Ids& ids, const SCENE_LIGHT_DATA& light) {
  material.setVector(ids.color, light._color);
  material.setVector(ids.pos, light._pos);
}

}  // namespace

const std::shared_ptr<SCENE_LIGHT_DATA>& SCENE_LIGHT_DATA::Empty() {
  static const auto empty = std::make_shared<SCENE_LIGHT_DATA>();
  return empty;
}

bool SCENE_LIGHT_GLOBAL_DATA::s_bUse = false;
int32_t SCENE_LIGHT_GLOBAL_DATA::s_curIdx = 0;
int32_t SCENE_LIGHT_GLOBAL_DATA::s_lastIdx = 0;
std::vector<SCENE_LIGHT_GLOBAL_DATA::Light> SCENE_LIGHT_GLOBAL_DATA::s_vLights;
// One entry for each of the s_maxIdx slots; with fewer, the rest would be null and FindLightData
// would dereference them.
std::array<SCENE_LIGHT_GLOBAL_DATA::Light, SCENE_LIGHT_GLOBAL_DATA::s_maxIdx> SCENE_LIGHT_GLOBAL_DATA::s_lights = {
    SCENE_LIGHT_DATA::Empty(), SCENE_LIGHT_DATA::Empty(), SCENE_LIGHT_DATA::Empty(), SCENE_LIGHT_DATA::Empty()};

std::vector<std::string> SCENE_LIGHT_GLOBAL_DATA::slotNames(std::string_view name) {
  std::vector<std::string> names;
  for (int i = 0; i < s_maxIdx; ++i) names.push_back(std::string(name) + std::to_string(i));
  return names;
}

void SCENE_LIGHT_GLOBAL_DATA::Init() {
  s_single = {propertyId(s_posName), propertyId(s_colorName)};
  const std::vector<std::string> positions = slotNames(s_posName), colors = slotNames(s_colorName);
  for (int i = 0; i < s_maxIdx; ++i) s_slots[i] = {propertyId(positions[i]), propertyId(colors[i])};
}

int32_t SCENE_LIGHT_GLOBAL_DATA::SetData(const Light& light) {
  // Checked before the list changes, so that a failure registers nothing.
  if (!light) throw NullReference("there is no light");
  s_vLights.push_back(light);
  s_lastIdx = s_curIdx;
  SetDataByIndex(light, s_curIdx);
  s_curIdx = (s_curIdx + 1) % s_maxIdx;
  // The new light may push one out while another slot is free: with A to D shown and B removed, E
  // takes slot 0 and A moves to slot 1.
  fillEmptySlots();
  return s_lastIdx;
}

void SCENE_LIGHT_GLOBAL_DATA::RemoveData(const Light& light) {
  const auto at = std::find(s_vLights.begin(), s_vLights.end(), light);
  if (at != s_vLights.end()) s_vLights.erase(at);
  if (s_vLights.empty()) s_bUse = false;
  // The copy keeps the comparison right when the argument refers to one of the slots that are
  // overwritten here.
  std::replace(s_lights.begin(), s_lights.end(), Light(light), SCENE_LIGHT_DATA::Empty());
  fillEmptySlots();
}

// With the newest of those that a later light has put out.
void SCENE_LIGHT_GLOBAL_DATA::fillEmptySlots() {
  for (auto light = s_vLights.rbegin(); light != s_vLights.rend(); ++light) {
    // Compared by pointer, so a registered light that has only default values doesn't count as a
    // free slot.
    const auto slot = std::ranges::find(s_lights, SCENE_LIGHT_DATA::Empty());
    if (slot == s_lights.end()) return;
    if (std::ranges::find(s_lights, *light) == s_lights.end()) *slot = *light;
  }
}

void SCENE_LIGHT_GLOBAL_DATA::SetDataByIndex(const Light& light, int32_t slot) {
  if (!light) throw NullReference("there is no light");
  if (slot < 0 || slot >= s_maxIdx) throw OutOfRanceError();
  // s_curIdx stays as it is, so a later SetData takes this slot in its turn.
  s_lights[size_t(slot)] = light;
  s_bUse = true;
}

const SCENE_LIGHT_DATA& SCENE_LIGHT_GLOBAL_DATA::FindLightData(Vec3 position, float radius) {
  for (int i = 0; i < s_maxIdx; ++i) {
    // Goes backwards from the slot that SetData wrote last: with s_lastIdx 1 the order is 1, 0, 3,
    // 2. Adding s_maxIdx keeps the index from going negative.
    const SCENE_LIGHT_DATA& light = *s_lights[size_t((s_lastIdx - i + s_maxIdx) % s_maxIdx)];
    const float range = light._pos.w;
    if (range <= 0.001f) continue;
    // Height doesn't count. A light 3 away in x and 4 in z is at distance 5, so with range 4 it
    // just meets a circle of radius 1.
    if (std::hypot(position.x - light._worldPos.x, position.z - light._worldPos.z) - radius - range <= 0) return light;
  }
  return *SCENE_LIGHT_DATA::Empty();
}

void SCENE_LIGHT_GLOBAL_DATA::SetToMaterial(Material& material, bool useAll, Vec3 position, float radius) {
  if (!useAll) return write(material, s_single, FindLightData(position, radius));
  for (size_t i = 0; i < s_maxIdx; ++i) write(material, s_slots[i], *s_lights[i]);
}

// useAll has to be the same as in SetToMaterial, or the other set of properties keeps its light.
void SCENE_LIGHT_GLOBAL_DATA::TakeFromMaterial(Material& material, bool useAll) {
  if (!useAll) return write(material, s_single, *SCENE_LIGHT_DATA::Empty());
  for (const Ids& slot : s_slots) write(material, slot, *SCENE_LIGHT_DATA::Empty());
}

}  // namespace client
