/*
 * Hands the font found in a loaded resource to CustomFontManager, and tells the manager when that
 * resource is destroyed.
 */
#include "resources/FontResource.h"

#include "core/GlobalConfig.h"
#include "platform/gfx/text/font.h"
#include "platform/registry/registry.h"
#include "ui/CustomFontManager.h"

namespace client {

void FontResource::_DestoryRes() { CustomFontManager::Inst()->OnFontResUnLoad(*this); }

bool CorvaFontResource::IsLoadAssetBundle() const { return !GlobalConfig::UseDevelop(); }

void CorvaFontResource::SetGameObject(Object* obj) {
  auto* font = as<Font>(obj);
  // The first font wins; other objects and further fonts are ignored.
  if (m_font || !font) return;
  m_font = font;
  CustomFontManager::Inst()->AddFont(font->name(), 0, font, shared_from_this());
}

void CorvaFontResource::_DestoryRes() {
  // The font is destroyed only when it came from a bundle, which isn't so in develop mode.
  if (m_font && IsLoadAssetBundle()) destroyNow(m_font);
  FontResource::_DestoryRes();
}

Value CorvaFontResource::InstantiateGameObject(int32_t layer) {
  Resource::InstantiateGameObject(layer);
  return m_font;
}

ResourcePtr FontResourceManager::CreateResource(const ResInfoPtr& resInfo) {
  return std::make_shared<CorvaFontResource>(resInfo);
}

}  // namespace client
