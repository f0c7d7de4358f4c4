#include "resources/types/TextureResource.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "graphics/TextureManager.h"
#include "platform/base/number.h"
#include "platform/registry/registry.h"
#include "resources/types/ErrorTex.h"

namespace client {

void TextureResource::SetGameObject(Object* obj) {
  if (m_tex2) return;
  if (auto* texture = as<Texture2D>(obj)) {
    TextureManager::Inst()->CreateEngineTexture(texture, ResID(), GetOrgName());
    m_tex2 = texture;
  }
}

void TextureResource::UseError() {
  if (m_tex2) return;
  LDebug::Warning("纹理 ", GetOrgName() + "(" + toText(ResID()) + ")", "原纹理加载失败, 使用容错纹理");
  m_tex2 = as<Texture2D>(ErrorTex::GetErrorTex(GlobalConfig::s_PINKERROR).get());
}

void TextureResource::_DestoryRes() {
  if (m_tex2) TextureManager::Inst()->RemoveInnerTexture(ResID());  // "pink" isn't registered there
  m_tex2 = nullptr;
}

Value TextureResource::InstantiateGameObject(int32_t layer) {
  Resource::InstantiateGameObject(layer);
  return m_tex2;
}

}  // namespace client
