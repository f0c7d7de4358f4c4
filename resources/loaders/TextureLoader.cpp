/*
 * Reads a texture's parameters and pixels into fields, then builds the texture from them in a
 * second stage. Parsing only stores what it reads, so sizes or formats that don't fit come to
 * light in GetResult. m_nHandle ties the texture to its entry in TextureManager until Destroy
 * removes it or Release lets it go.
 */
#include "resources/loaders/TextureLoader.h"

#include "graphics/TextureManager.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"

namespace client {

int32_t TextureLoader::NextHandle() { return ResourceSingleton::Inst()->s_nTextureId++; }

Steps TextureLoader::_Parse(int32_t token) {
  switch (token) {
    case FLAG_TEXTURE_PARAM_TOKEN:
      m_sTextureName = m_stream->ReadString();
      m_nWidth = m_stream->ReadInt();
      m_nHeight = m_stream->ReadInt();
      m_bHasMipmap = m_stream->ReadBool();
      m_nWarpMode = TextureWrapModeFunc::IntToType(m_stream->ReadInt());
      m_nFilterMode = FilterModeFunc::IntToType(m_stream->ReadInt());
      m_nFormat = m_stream->ReadInt();
      m_nAnisoLevel = m_stream->ReadInt();
      break;
    case FLAG_TEXTURE_DATA_TOKEN:
      m_sTextureData = m_stream->ReadView(uint32_t(m_stream->ReadCount(1))).copy();
      break;
    default:
      UnknownToken(token);
  }
  co_return;
}

Texture2D* TextureLoader::GetResult() {
  // A failed try sets m_bBroken, so later calls stop here with null and don't try again.
  if (m_tResult || !IsVaild()) return m_tResult.get();
  try {
    m_tResult = create<Texture2D>(m_nWidth, m_nHeight, TextureFormat(m_nFormat), m_bHasMipmap);
    m_tResult->loadRaw(m_sTextureData);
    m_tResult->setName(m_sTextureName);
    m_tResult->setAnisoLevel(m_nAnisoLevel);
    m_tResult->setFilterMode(m_nFilterMode);
    m_tResult->setWrapMode(m_nWarpMode);
    TextureManager::Inst()->CreateEngineTexture(m_tResult.get(), m_nHandle, m_sTextureName);
  } catch (const Error& e) {
    LDebug::Error("an error occur in loading texture :" + std::string(e.what()));
    m_bBroken = true;
    destroyNow(m_tResult);
  }
  m_sTextureData = {};
  return m_tResult.get();
}

Texture2D* TextureLoader::Release() {
  Texture2D* texture = GetResult();
  // With this empty, Destroy leaves the texture and its entry in TextureManager alone.
  m_tResult = nullptr;
  return texture;
}

void TextureLoader::Destroy() {
  m_sTextureData = {};
  TextureManager* textures = TextureManager::Inst();
  // The entry goes first, while the texture still exists.
  if (m_tResult && textures) textures->RemoveInnerTexture(m_nHandle);
  destroyNow(m_tResult);
}

}  // namespace client
