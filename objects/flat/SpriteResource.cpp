/*
 * Keeps the controller of one animation and the anchors read from its row. The constructor parses
 * the anchors, so they are known before any asset is loaded. SetGameObject collects the loaded
 * assets one at a time, and the resource counts as loaded once a controller is among them.
 */
#include "objects/flat/SpriteResource.h"

#include <array>
#include <cmath>
#include <utility>

#include "core/config/RenderConfig.h"
#include "platform/base/number.h"
#include "platform/gfx/anim/controller.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

// The first N numbers of each point.
template <size_t N>
void eachPoint(std::string_view text, auto take) {
  // Only what ends in "|" is a point: "1_2|3_4" gives one, and the rest is dropped.
  for (size_t end; (end = text.find('|')) != text.npos; text.remove_prefix(end + 1)) {
    std::array<float, N> numbers{};
    size_t count = 0;
    // The test is <= so that an empty last number still counts, as 0: for two numbers "10_|" gives
    // (10, 0), while "10|" has one too few.
    for (size_t at = 0; at <= end && count < N; ++count) {
      const size_t next = std::min(text.find('_', at), end);
      const float number = parseFloat(text.substr(at, next - at)).value_or(0);
      numbers[count] = std::isfinite(number) ? number : 0;
      at = next + 1;
    }
    // A point that is too short is still handed on, so that those after it keep their index, which
    // is the drawn direction.
    take(count == N ? numbers : std::array<float, N>{});
  }
}

float units(float pixels) { return pixels / RenderConfig::WidthPixel; }

}  // namespace

void SPRITEEXDATA::StringToDataList(std::string_view str, std::vector<SPRITEEXDATA>& vData) {
  eachPoint<3>(str, [&](const auto& n) { vData.push_back({units(n[0]), units(n[1]), n[2]}); });
}

void SPRITEFOOTINFO::StringToDataList(std::string_view str, std::vector<SPRITEFOOTINFO>& vData) {
  eachPoint<2>(str, [&](const auto& n) { vData.push_back({units(n[0]), units(n[1])}); });
}

std::string SPRITEFOOTINFO::DataListToString(const std::vector<SPRITEFOOTINFO>& vData) {
  std::string text;
  for (const SPRITEFOOTINFO& foot : vData)
    text += toText(foot.x * RenderConfig::WidthPixel) + "_" + toText(foot.y * RenderConfig::WidthPixel) + "|";
  return text;
}

SpriteResource::SpriteResource(ResInfoPtr resinfo) : Resource(std::move(resinfo)) {
  SPRITEEXDATA::StringToDataList(GetResInfo()->m_ExtString, m_vData);
}

void SpriteResource::SetGameObject(Object* obj) {
  m_assets.emplace_back(obj);
  // The controller is also in m_assets, and so is destroyed with the rest; if several come, the
  // last is used.
  if (auto* controller = as<AnimatorOverride>(obj)) m_rac = controller;
}

void SpriteResource::_DestoryRes() {
  // Cleared first, so that IsLoaded() is already false while the assets are destroyed.
  m_rac = nullptr;
  for (const Ref<Object>& asset : std::exchange(m_assets, {})) destroyNow(asset);
}

Value SpriteResource::InstantiateGameObject(int32_t layer) {
  if (!m_rac) return {};
  Resource::InstantiateGameObject(layer);
  return m_rac;
}

}  // namespace client
