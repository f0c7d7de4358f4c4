/*
 * Keeps fonts by name and size, whatever the case of the name, until the resource behind them is
 * unloaded.
 */
#include "ui/CustomFontManager.h"

#include "platform/base/text.h"
#include "platform/gfx/text/font.h"

namespace client {

void CustomFontManager::AddFont(std::string_view fontName, int32_t size, Font* font, const ResourcePtr& res) {
  const auto [entry, isNew] = m_dFonts.add(toLower(fontName));
  // A name stays tied to the resource of its first size; later sizes leave that unchanged, and
  // unloading it drops them all.
  if (isNew) entry->m_fontRes = res;
  entry->m_dFontSizes.set(size, font);
}

Font* CustomFontManager::GetFontByFontName(std::string_view fontName, int32_t size) const {
  const CustomFontWithSizes* entry = m_dFonts.find(toLower(fontName));
  return entry ? entry->m_dFontSizes.get(size).get() : nullptr;
}

void CustomFontManager::OnFontResUnLoad(const Resource& res) {
  for (auto it = m_dFonts.begin(); it != m_dFonts.end();)
    if (it->second.m_fontRes.get() == &res)
      it = m_dFonts.erase(it);
    else
      ++it;
}

}  // namespace client
