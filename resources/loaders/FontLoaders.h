// Loaders of fonts: CustomFontLoader for bitmap fonts, which share a texture, FontConfigLoader for the characters that
// other fonts prepare at start. Both read all at once.
#pragma once

#include <memory>
#include <vector>

#include "resources/loaders/ResourceLoaderBase.h"
#include "resources/types/FontData.h"

namespace client {

class CustomFontLoader final : public ResourceLoaderBase {
 public:
  // The texture gets this number in the TextureManager; whoever takes the fonts ends it there.
  CustomFontLoader(std::string name, StreamPtr stream, int32_t nHandle)
      : ResourceLoaderBase(std::move(name), std::move(stream), true), m_nHandle(nHandle) {}
  const std::vector<std::shared_ptr<FontData>>& Fonts() const { return m_vFont; }

 protected:
  int32_t EndToken() const override { return FLAG_CUSTOMFONT_END_TOKETN; }
  Steps _Parse(int32_t token) override;

 private:
  const int32_t m_nHandle;
  std::vector<std::shared_ptr<FontData>> m_vFont;
};

class FontConfigLoader final : public ResourceLoaderBase {
 public:
  FontConfigLoader(std::string name, StreamPtr stream) : ResourceLoaderBase(std::move(name), std::move(stream), true) {}
  const std::vector<FontConfigData>& GetConfigDatas() const { return m_vConfigData; }

 protected:
  int32_t EndToken() const override { return FLAG_CUSTOMFONT_END_TOKETN; }
  Steps _Parse(int32_t token) override;

 private:
  std::vector<FontConfigData> m_vConfigData;
};

}  // namespace client
