#include "resources/types/TextureResource.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "graphics/TextureManager.h"
#include "platform/base/number.h"
#include "platform/registry/registry.h"
#include "resources/types/ErrorTex.h"

namespace client {

void TextureResource::SetGameObject(Object* obj) {
  auto* texture = as<Texture2D>(obj);
  if (!texture || (m_tex2 && !m_bStandIn)) return;
  if (std::exchange(m_bStandIn, false) && m_tex2) {
    m_tex2->showLike(*texture);
    if (GetResInfo()->m_Type == eResType::eTex)
      destroy(texture);  // the interface's bundles stay open, and hand out theirs
    return;
  }
  use(*texture);
}

void TextureResource::use(Texture2D& texture) {
  TextureManager::Inst()->CreateEngineTexture(&texture, ResID(), GetOrgName());
  m_tex2 = &texture;
}

void TextureResource::UseError() {
  if (m_tex2) return;
  LDebug::Warning("纹理 ", GetOrgName() + "(" + toText(ResID()) + ")", "原纹理加载失败, 使用容错纹理");
  const auto* pink = as<Texture2D>(ErrorTex::GetErrorTex(GlobalConfig::s_PINKERROR).get());
  auto* texture = create<Texture2D>(1, 1);
  texture->showLike(pink ? *pink : Texture2D::white());
  texture->setName(GetOrgName());
  m_bStandIn = true;
  use(*texture);
}

void TextureResource::_DestoryRes() {
  if (m_tex2) TextureManager::Inst()->RemoveInnerTexture(ResID());
  m_tex2 = nullptr;
}

Value TextureResource::InstantiateGameObject(int32_t layer) {
  Resource::InstantiateGameObject(layer);
  return m_tex2;
}

}  // namespace client
