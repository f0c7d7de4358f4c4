/*
 * Keeps a registry of fonts by lower-case name, each with its sizes and the resource that brought
 * it. Loaded resources fill it through AddFont, and the getters skip names that were given back.
 * Unloading by name only marks the entry, and OnFontResUnLoad erases it.
 */
#include "resources/types/CustomFontManager.h"

#include <algorithm>
#include <utility>

#include "core/config/DataConfig.h"
#include "platform/base/text.h"
#include "platform/gfx/text/font.h"
#include "resources/ResourceSingleton.h"

namespace client {

void CustomFontManager::AddFont(std::string_view fontName, int32_t size, Font* font, const ResourcePtr& res) {
  const auto [entry, isNew] = m_dFonts.add(toLower(fontName));
  const ResourcePtr& known = entry->m_fontRes;
  const bool isNewVersion = known && res && known != res && known->ResID() == res->ResID();
  // Starts the entry afresh, without its old sizes, for a new name, for another object with the
  // same resource id, or after it was given back. Otherwise the size joins those already there.
  if (isNew || isNewVersion || entry->m_isGivenBack) *entry = {.m_fontRes = res};
  entry->m_dFontSizes.set(size, font);
}

const CustomFontManager::CustomFontWithSizes* CustomFontManager::find(std::string_view fontName) const {
  const CustomFontWithSizes* entry = m_dFonts.find(toLower(fontName));
  return entry && !entry->m_isGivenBack ? entry : nullptr;
}

Font* CustomFontManager::GetFontByFontName(std::string_view fontName, int32_t size) const {
  const CustomFontWithSizes* entry = find(fontName);
  return entry ? entry->m_dFontSizes.get(size).get() : nullptr;
}

Font* CustomFontManager::GetDefault(std::string_view fontName) const {
  const CustomFontWithSizes* entry = find(fontName);
  // front() is valid because AddFont puts a size into every entry it makes.
  return entry ? entry->m_dFontSizes.front().second.get() : nullptr;
}

Font* CustomFontManager::GetFontByResName(std::string_view resName, int32_t size) const {
  // The first matching entry ends the search, even if it lacks this size.
  for (const auto& [name, entry] : m_dFonts)
    if (!entry.m_isGivenBack && entry.m_fontRes && entry.m_fontRes->name() == resName)
      return entry.m_dFontSizes.get(size).get();
  return nullptr;
}

int32_t CustomFontManager::GetResourceIDByFontName(std::string_view fontName) const {
  const std::string name = toLower(fontName);
  // The end is exclusive. The row's text is compared as it stands, so it must be in lower case to
  // be found.
  for (int32_t id = DataConfig::s_FontStart; id < DataConfig::s_FontEnd && !name.empty(); ++id)
    if (ResourceSingleton::Inst()->GetResourceExrString(id) == name) return id;
  return 0;
}

bool CustomFontManager::LoadFontByFontName(std::string_view fontName, const OnResourceLoaded& loaded) {
  return LoadFontByID(GetResourceIDByFontName(fontName), loaded);
}

bool CustomFontManager::LoadFontByID(int32_t resId, const OnResourceLoaded& loaded) {
  const ResourcePtr res = resId > 0 ? ResourceSingleton::Inst()->LoadResourceByID(resId, loaded, 0) : nullptr;
  // A resource that is still loaded doesn't register its names again, so its entries are switched
  // back on here.
  for (auto& [name, entry] : m_dFonts)
    if (res && entry.m_fontRes == res) entry.m_isGivenBack = false;
  return res != nullptr;
}

void CustomFontManager::UnloadFontByFontName(std::string_view fontName) {
  CustomFontWithSizes* entry = m_dFonts.find(toLower(fontName));
  // The exchange makes a repeated call do nothing, so the resource is given back once.
  if (entry && !std::exchange(entry->m_isGivenBack, true)) ResourceSingleton::Inst()->UnLoadResource(entry->m_fontRes);
}

void CustomFontManager::OnFontResUnLoad(const Resource& res) {
  // Compares the object and not its id, so an old version that unloads late doesn't remove its
  // successor's entry.
  const auto first =
      std::ranges::find_if(m_dFonts, [&](const auto& font) { return font.second.m_fontRes.get() == &res; });
  if (first != m_dFonts.end()) m_dFonts.erase(first);
}

}  // namespace client
