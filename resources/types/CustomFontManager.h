// CustomFontManager: fonts by name and size, as the font resources bring them. Names in any letter case mean the same.
#pragma once

#include <string_view>

#include "core/frame/Singleton.h"
#include "platform/base/ordered_map.h"
#include "resources/Resource.h"

namespace platform {
class Font;
}

namespace client {

class CustomFontManager : public SingletonOf<CustomFontManager> {
 public:
  CustomFontManager()
      : SingletonOf(true, eSingletonInitDeclare::eCustomFontManager, eSingletonDeclare::eCustomFontManager) {}

  // A font that serves all sizes has the size 0. The name belongs to the resource that brings it first.
  void AddFont(std::string_view fontName, int32_t size, Font* font, const ResourcePtr& res);
  // None when there is no such font of exactly this size.
  Font* GetFontByFontName(std::string_view fontName, int32_t size) const;
  // In the size that came first.
  Font* GetDefault(std::string_view fontName) const;
  // Of the first name that a resource of exactly this name has brought.
  Font* GetFontByResName(std::string_view resName, int32_t size) const;
  // Forgets the first name that belongs to the resource.
  void OnFontResUnLoad(const Resource& res);

  // The font resource whose row has this name as its text, or 0.
  int32_t GetResourceIDByFontName(std::string_view fontName) const;
  bool CheckFontConfig(std::string_view fontName) const { return GetResourceIDByFontName(fontName) > 0; }
  // False when there is no such resource. `loaded` isn't called for one that is there already.
  bool LoadFontByFontName(std::string_view fontName, const OnResourceLoaded& loaded);
  bool LoadFontByID(int32_t resId, const OnResourceLoaded& loaded);
  // Gives the name's resource back. The name isn't found any more, until the resource is asked for again.
  void UnloadFontByFontName(std::string_view fontName);

  void InitSingleton() override {}
  void UnInitSingleton() override {}

 private:
  struct CustomFontWithSizes {
    OrderedMap<int32_t, Ref<Font>> m_dFontSizes;
    ResourcePtr m_fontRes;
    bool m_isGivenBack = false;  // font resources stay, and register their names only once
  };
  const CustomFontWithSizes* find(std::string_view fontName) const;
  OrderedMap<std::string, CustomFontWithSizes> m_dFonts;  // by names in lower case
};

}  // namespace client
