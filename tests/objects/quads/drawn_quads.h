// What the quads of a batch show, read from what their shaders get.
#pragma once

#include <algorithm>
#include <cmath>
#include <sstream>
#include <string>
#include <vector>

#include "graphics/ScreenQuads.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/find.h"

namespace client {

// Those of all active renderers whose names begin so, in the order in which they lie on one another: places, textures
// and colours, in thousandths.
inline std::vector<std::string> drawnQuads(std::string_view batch) {
  std::vector<MeshRenderer*> draws = findActiveComponents<MeshRenderer>();
  std::erase_if(draws, [&](const auto* one) { return !one->object().name().starts_with(batch); });
  std::ranges::stable_sort(draws, {}, [](const auto* one) { return one->sortingOrder; });
  std::vector<std::string> quads;
  for (const MeshRenderer* draw : draws) {
    const auto valuesOf = [&](std::string_view name) {
      std::vector<Vec4> values;
      Vec4 only;
      const PropertySet& set = draw->sharedMaterial()->values;
      if (!set.getArray(propertyId(name), values) && set.get(propertyId(name), only)) values = {only};
      return values;
    };
    const std::vector<Vec4> words = valuesOf(ScreenQuad::s_POSUVSET), uvs = valuesOf(ScreenQuad::s_UVOFFSET),
                            colors = valuesOf(ScreenQuad::S_COLOR);
    const std::vector<Vec4> places = words.empty() ? valuesOf(ScreenQuad::s_POSOFFSET) : words;
    const size_t corners = words.empty() ? 1 : 4;
    for (size_t i = 0; i < places.size() / corners; ++i) {
      if (places[i * corners].z == 0 && places[i * corners].w == 0) continue;  // a free slot
      std::ostringstream quad;
      const auto put = [&](Vec4 v) {
        for (int axis = 0; axis < 4; ++axis) quad << std::lround(v[axis] * 1000) << " ";
      };
      for (size_t corner = 0; corner < corners; ++corner) put(places[i * corners + corner]);
      if (i < uvs.size()) put(uvs[i]);
      if (i < colors.size()) put(colors[i]);
      quads.push_back(quad.str());
    }
  }
  return quads;
}

}  // namespace client
