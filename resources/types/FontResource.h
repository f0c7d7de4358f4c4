// FontResource: the font of a resource, which CustomFontManager also finds by its name.
//
//   auto& font = static_cast<FontResource&>(*res);
//   font.FontSize(24);                                          // only matters for bitmap fonts
//   Font* it = InstanceAs<Font>(font.InstantiateGameObjectAndCombine(0));
#pragma once

#include "resources/ResourceManager.h"
#include "resources/types/FontData.h"

namespace client {

class FontResource : public Resource {
 public:
  using Resource::Resource;
  // For the next instance.
  void FontSize(int32_t size) { m_iSize = size; }

 protected:
  void _DestoryRes() override;
  void ComBinGameobject1(const Value&, int32_t) override {}
  void UnComBinGameobject1(const Value&) override {}

  int32_t m_iSize = 0;
};

// A font from a bundle: one for all sizes.
class CorvaFontResource final : public FontResource {
 public:
  using FontResource::FontResource;
  bool Compress() const override { return false; }
  bool IsLoadAssetBundle() const override;
  bool IsLoaded() const override { return m_font != nullptr; }
  void OnIOEnd() override {}  // the bundle stays open

 protected:
  void SetGameObject(Object* obj) override;
  bool _LoadByCustom() override { return true; }
  void _DestoryRes() override;
  Value InstantiateGameObject(int32_t layer) override;

 private:
  Ref<Font> m_font;
};

// Bitmap fonts from a file, one for each size. A size that the file doesn't have looks like its first font.
class VarnelFontResource final : public FontResource {
 public:
  using FontResource::FontResource;
  bool Compress() const override { return true; }
  bool IsLoadAssetBundle() const override { return false; }
  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return !m_vFont.empty(); }

 protected:
  bool _LoadByCustom() override;
  void _DestoryRes() override;
  Value InstantiateGameObject(int32_t layer) override;

 private:
  std::vector<std::shared_ptr<FontData>> m_vFont;
  OrderedMap<int32_t, Ref<Font>> m_mapFont;  // those that were asked for, by size
};

class FontResourceManager final : public ResourceManager {
 public:
  FontResourceManager() : ResourceManager(eResType::eFont, "font") { m_fCacheTime = kKeep; }

 protected:
  ResourcePtr CreateResource(const ResInfoPtr& resInfo) override;
};

}  // namespace client
