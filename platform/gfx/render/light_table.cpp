/*
 * Chooses the lights for one camera and writes them into its uniform block, then tells for each
 * object which of them count. The constructor must run before the block is copied into a draw
 * list. Both parts speak of lights by their place in the block's arrays.
 */
#include "platform/gfx/render/light_table.h"

#include <algorithm>

#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/light.h"
#include "platform/object/transform.h"

namespace platform {

LightTable::LightTable(const Camera& camera, Vec3 eye, CameraBlock& block) {
  std::vector<std::pair<float, const Light*>> lamps;
  const auto color = [](const Light& l) {
    return Vec4(l.color.r * l.intensity, l.color.g * l.intensity, l.color.b * l.intensity, 1);
  };
  for (const Light* light : Light::all()) {
    if (!(light->mask & camera.cullingMask) || light->intensity <= 0) continue;
    if (light->type == LightType::Point) {
      // Distance to the edge of the lamp's reach, negative inside it. A lamp of range 10 at 15
      // gives 5 and goes before one of range 2 at 8, which gives 6.
      lamps.emplace_back(glm::length(light->transform().position() - eye) - light->range, light);
    } else if (const size_t place = suns_.size() + 1; place < std::size(block.sunColor)) {
      suns_.push_back({light->mask, int(place), {}, 0});
      block.sunDirection[place] = Vec4(-light->transform().forward(), 0);
      block.sunColor[place] = color(*light);
    }
  }
  const size_t count = std::min(lamps.size(), std::size(block.lampColor) - 1);
  std::partial_sort(lamps.begin(), lamps.begin() + ptrdiff_t(count), lamps.end(),
                    [](const auto& a, const auto& b) { return a.first < b.first; });
  for (size_t place = 1; place <= count; ++place) {
    const Light& light = *lamps[place - 1].second;
    const Vec3 position = light.transform().position();
    lamps_.push_back({light.mask, int(place), position, light.range});
    // Stores the inverse of the range; the lower limit avoids a division by zero.
    block.lampPosition[place] = Vec4(position, 1 / std::max(light.range, 1e-4f));
    block.lampColor[place] = color(light);
  }
}

float LightTable::shiningOn(int layer, const Bounds& box) const {
  const uint32_t bit = 1u << layer;
  // Sun 2 with lamps 3 and 1 gives 2 + 3 * 8 + 1 * 256 = 282. At most 23 bits are used, which a
  // float holds exactly.
  int places = 0;  // three bits for the sun, five for each lamp
  const auto sun = std::find_if(suns_.begin(), suns_.end(), [bit](const Entry& s) { return s.mask & bit; });
  if (sun != suns_.end()) places = sun->place;

  // The nearest four so far; inside a large object all are equally near, then its middle counts.
  struct Near {
    float toBox, toMiddle;
    int place;
    auto operator<=>(const Near&) const = default;
  } nearest[5];
  int count = 0;
  for (const Entry& lamp : lamps_) {
    if (!(lamp.mask & bit)) continue;
    const Vec3 away = glm::abs(lamp.position - box.center);
    const float toBox = glm::length(glm::max(away - box.extents, Vec3(0.0f)));
    if (toBox >= lamp.range) continue;
    int at = count;
    const Near candidate{toBox, glm::length(away), lamp.place};
    // Insertion from the back. The fifth element takes what is pushed out when four are held
    // already, and the limit on count then drops it.
    for (; at > 0 && candidate < nearest[at - 1]; --at) nearest[at] = nearest[at - 1];
    nearest[at] = candidate;
    count = std::min(count + 1, 4);
  }
  for (int i = 0; i < count; ++i) places |= nearest[i].place << (3 + 5 * i);
  return float(places);
}

}  // namespace platform
