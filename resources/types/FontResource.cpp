/*
 * Makes engine fonts out of font resources and registers each with CustomFontManager by name and
 * size. A bundle gives one font, which SetGameObject takes over and InstantiateGameObject hands
 * out whatever the size. A file gives bitmap records, which _LoadByCustom parses and from which
 * InstantiateGameObject makes a font when a size is first asked for, so FontSize has to be called
 * before it.
 */
#include "resources/types/FontResource.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "graphics/ShaderManager.h"
#include "graphics/TextureManager.h"
#include "platform/base/number.h"
#include "platform/gfx/text/font.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "resources/loaders/FontLoaders.h"
#include "resources/types/CustomFontManager.h"

namespace client {

constexpr int32_t kBitmapText = 33205;  // the shader

void FontResource::_DestoryRes() { CustomFontManager::Inst()->OnFontResUnLoad(*this); }

bool CorvaFontResource::IsLoadAssetBundle() const { return !GlobalConfig::UseDevelop(); }

void CorvaFontResource::SetGameObject(Object* obj) {
  auto* font = as<Font>(obj);
  // The first font of the bundle stays; later ones, and objects that are no font, are passed over.
  if (m_font || !font) return;
  m_font = font;
  CustomFontManager::Inst()->AddFont(font->name(), 0, font, shared_from_this());
}

void CorvaFontResource::_DestoryRes() {
  // Outside a bundle, as in development mode, the font isn't destroyed here.
  if (m_font && IsLoadAssetBundle()) destroyNow(m_font);
  FontResource::_DestoryRes();
}

Value CorvaFontResource::InstantiateGameObject(int32_t layer) {
  Resource::InstantiateGameObject(layer);
  return m_font;
}

bool VarnelFontResource::_LoadByCustom() {
  if (!GetStream() || GetStream()->Length() == 0) return false;
  CustomFontLoader loader(GetOrgName(), GetStream(), ResID());
  loader.ProceedParsing(0, 0);
  m_vFont = loader.Fonts();
  // A loader that has failed already isn't reported a second time.
  if (m_vFont.empty() && !HasFailed()) LDebug::Error("font num is 0: " + GetOrgName());
  return !m_vFont.empty();
}

void VarnelFontResource::_DestoryRes() {
  for (const auto& [size, font] : m_mapFont) destroy(font);
  m_mapFont.clear();
  m_vFont.clear();
  if (TextureManager* textures = TextureManager::Inst()) textures->RemoveInnerTexture(ResID());
  FontResource::_DestoryRes();
}

Value VarnelFontResource::InstantiateGameObject(int32_t layer) {
  Resource::InstantiateGameObject(layer);
  // Fonts are kept by the size asked for, not by the record's. If the file has 20 and 30 and 24 is
  // asked for, the record of 20 is used, with a warning, and its font is stored as 24; the next
  // request for 24 ends here.
  if (const Ref<Font>* made = m_mapFont.find(m_iSize)) return *made;
  if (m_vFont.empty()) return {};
  auto data = std::ranges::find_if(m_vFont, [this](const auto& font) { return font->CheckSize(m_iSize); });
  if (data == m_vFont.end()) {
    data = m_vFont.begin();
    // Size 0 means that no size was set, so the first record is taken without a warning.
    if (m_iSize != 0)
      LDebug::Warning(" Use defualt font because can not get font: ", GetOrgName(), ", size: " + toText(m_iSize));
  }
  auto* material = create<Material>(ShaderManager::Inst()->GetShader(kBitmapText));
  material->setMainTexture((*data)->tex.get());
  Font* font = Font::fromCharacters((*data)->fontNames, material, (*data)->vInfo);
  m_mapFont.set(m_iSize, font);
  CustomFontManager::Inst()->AddFont((*data)->fontName, m_iSize, font, shared_from_this());
  return font;
}

ResourcePtr FontResourceManager::CreateResource(const ResInfoPtr& resInfo) {
  const bool bundle = PlatformDefine::EngineRuntimePlatform() == eEnginePlatform::eWebGLCorva
                          ? GlobalConfig::s_FontLoadABForWebGl
                          : !PlatformDefine::UsesRawFiles();
  if (bundle) return std::make_shared<CorvaFontResource>(resInfo);
  return std::make_shared<VarnelFontResource>(resInfo);
}

}  // namespace client
