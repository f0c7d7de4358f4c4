// FontResource: the font of a resource, which CustomFontManager also finds by its name.
//
//   auto& font = static_cast<FontResource&>(*res);
//   font.FontSize(24);                                          // only matters for bitmap fonts
//   Font* it = InstanceAs<Font>(font.InstantiateGameObjectAndCombine(0));
#pragma once

#include "core/LDebug.h"
#include "core/streams/KerrowStream.h"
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

// Bitmap fonts, one for each size. A size that the file doesn't have looks like its first font.
class BitmapFontResource : public FontResource {
 public:
  using FontResource::FontResource;
  bool Compress() const override { return true; }
  bool IsLoadAssetBundle() const override { return false; }
  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return !m_vFont.empty(); }

 protected:
  void _DestoryRes() override;
  Value InstantiateGameObject(int32_t layer) override;
  std::vector<std::shared_ptr<FontData>> m_vFont;

 private:
  OrderedMap<int32_t, Ref<Font>> m_mapFont;  // those that were asked for, by size
};

// The same from a file. A loader offers what CustomFontLoader does: Fonts(), once it has parsed all.
template <class Loader>
class VarnelFontResource final : public BitmapFontResource {
 public:
  using BitmapFontResource::BitmapFontResource;

 protected:
  bool _LoadByCustom() override {
    if (!GetStream() || GetStream()->Length() == 0) return false;
    Loader loader(GetOrgName(), GetStream(), ResID());
    loader.ProceedParsing(0, 0);
    m_vFont = loader.Fonts();
    if (m_vFont.empty() && !HasFailed()) LDebug::Error("font num is 0: " + GetOrgName());
    return !m_vFont.empty();
  }
};

class FontResourceManager final : public ResourceManager {
 public:
  FontResourceManager() : ResourceManager(eResType::eFont, "font") { m_fCacheTime = kKeep; }

 protected:
  ResourcePtr CreateResource(const ResInfoPtr& resInfo) override;
};

}  // namespace client
