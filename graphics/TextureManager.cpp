/*
 * Keeps the textures in three stores, by resource number, by name and as a list of borrowed
 * targets, and takes them out again when they end. Render textures are found through their own
 * name, so the key in m_mapRenderTex and the texture's name must always agree; Rename changes both
 * together. UnInitSingleton empties all three stores.
 */
#include "graphics/TextureManager.h"

#include "core/config/GlobalConfig.h"
#include "platform/base/log.h"
#include "platform/registry/registry.h"

namespace client {

Texture* TextureManager::CreateEngineTexture(Object* data, int32_t uRenID, std::string_view) {
  Texture* texture = as<Texture>(data);
  m_mapNormalTex.set(uRenID, texture);
  return texture;
}

void TextureManager::RemoveInnerTexture(int32_t texid) {
  if (texid == 0) return;
  // Held in a local, because the entry is erased before the texture is destroyed.
  const Ref<Texture> texture = m_mapNormalTex.get(texid);
  m_mapNormalTex.erase(texid);
  if (!GlobalConfig::UseDevelop()) destroyNow(texture);
}

RenderTexture* TextureManager::CreateRenderTexture(int32_t w, int32_t h, int32_t, int32_t, int32_t,
                                                   const std::string& name) {
  if (m_mapRenderTex.contains(name)) throw Error("there is a render texture \"" + name + "\" already");
  auto* texture = create<RenderTexture>(w, h, 24, TargetFormat::DefaultHDR);
  texture->setName(name);
  m_mapRenderTex.set(name, texture);
  return texture;
}

void TextureManager::Rename(RenderTexture& texture, const std::string& name) {
  if (m_mapRenderTex.contains(name)) return;
  // Must come before setName, since the old name is the key to erase.
  m_mapRenderTex.erase(texture.name());
  texture.setName(name);
  m_mapRenderTex.set(name, &texture);
}

void TextureManager::RemoveInnerTexture(std::string_view texname) {
  if (texname.empty()) return;
  const Ref<RenderTexture> texture = m_mapRenderTex.get(texname);
  m_mapRenderTex.erase(texname);
  destroyNow(texture);
}

void TextureManager::RemoveInnerTexture(const Texture* tex) {
  // Goes by the name alone, so the texture passed in should be one that is filed here under that
  // name.
  if (tex) RemoveInnerTexture(std::string_view(tex->name()));
}

RenderTexture* TextureManager::CreateTempRenderTexture(int32_t w, int32_t h, int32_t d, TargetFormat format) {
  RenderTexture* texture = takeTemporary(w, h, d, format);
  m_listTempRenderTex.Add(texture);
  return texture;
}

void TextureManager::ReleaseTempRenderTexture(RenderTexture* tex) {
  // Remove succeeds only for a listed target, so releasing the same one a second time does
  // nothing.
  if (tex && m_listTempRenderTex.Remove(tex)) giveBackTemporary(tex);
}

void TextureManager::UpdateForDestroy(float, float) {
  for (const Ref<RenderTexture>& texture : m_listTempRenderTex)
    if (texture) giveBackTemporary(texture.get());
  m_listTempRenderTex.Release();
}

void TextureManager::UnInitSingleton() {
  UpdateForDestroy(0, 0);
  const auto end = [](auto& textures) {
    for (const auto& [key, texture] : textures) {
      // CreateEngineTexture also stores empty entries, for data that is no texture.
      if (!texture) continue;
      logWarning("游戏退出未释放贴图--" + texture->name());
      destroyNow(texture);
    }
    textures.clear();
  };
  end(m_mapNormalTex);
  end(m_mapRenderTex);
}

}  // namespace client
