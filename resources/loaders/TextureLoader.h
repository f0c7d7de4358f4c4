// TextureLoader: reads a texture, on any thread, and makes it, on the main thread. It knows the texture by a number of
// its own in the TextureManager.
#pragma once

#include "platform/gfx/texture/texture.h"
#include "resources/loaders/ResourceLoaderBase.h"

namespace client {

class TextureLoader final : public ResourceLoaderBase {
 public:
  TextureLoader(std::string sResourceName, StreamPtr stream, int32_t nHandle)
      : ResourceLoaderBase(std::move(sResourceName), std::move(stream), true), m_nHandle(nHandle) {}
  ~TextureLoader() override { Destroy(); }
  void Destroy() override;
  // The number for the next texture that lies within another asset.
  static int32_t NextHandle();

  // Makes the texture at the first call. None, with an error, when the data don't fit: then the loader isn't valid any
  // more. The texture ends with the loader.
  Texture2D* GetResult();
  // The same, but it doesn't end with the loader.
  Texture2D* Release();
  bool IsVaild() const { return ResourceLoaderBase::IsVaild() && !m_bBroken; }

 protected:
  int32_t EndToken() const override { return FLAG_TEXTURE_END_TOKEN; }
  Steps _Parse(int32_t token) override;

 private:
  const int32_t m_nHandle;
  std::string m_sTextureName;
  Bytes m_sTextureData;
  bool m_bHasMipmap = false, m_bBroken = false;
  TextureWrap m_nWarpMode = TextureWrap::Clamp;
  FilterMode m_nFilterMode = FilterMode::Bilinear;
  int32_t m_nFormat = 0, m_nAnisoLevel = 0, m_nWidth = 0, m_nHeight = 0;
  Ref<Texture2D> m_tResult;
};

}  // namespace client
