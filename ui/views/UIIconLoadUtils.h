// UIIconLoadUtils: puts icons on sprites, from atlases that are loaded when they are first needed.
//
//   UIIconLoadUtils::inst().AddIconTyp(UIIconLoadUtils::eItem, "items");       // one atlas, or items0, items1 ...
//   UIIconLoadUtils::inst().SetItemIcon(sprite, "sword", UIIconLoadUtils::eItem, false, nullptr);
//
// The last icon or other picture that was wanted for a sprite counts. One that no atlas of its type has leaves the
// sprite as it is.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/ordered_map.h"
#include "platform/object/object.h"

namespace client {

class UIAtlas;
class UISprite;

class UIIconLoadUtils {
 public:
  // Any other number is a type too.
  static constexpr int32_t eItem = 0, eSkill = 1, eEquip = 2, eBuff = 3, eNotify = 4, eFace = 5, eSaoguang = 6;

  static UIIconLoadUtils& inst();
  static UIIconLoadUtils* Inst() { return &inst(); }  // as the class registry knows managers

  void AddIconTyp(int32_t type, const std::string& atlasName);
  // Releases one atlas, by its own name; its type stays known.
  void RemoveIconType(const std::string& atlasName);
  // An icon of a type's later atlases goes on the second sprite, if there is one, which takes the first one's place: so
  // sprites of one atlas can keep a depth of their own and be drawn together. One that has to be loaded goes on the
  // first. adjustSize gives it the icon's size.
  void SetItemIcon(UISprite& sprite, const std::string& spriteName, int32_t type, bool adjustSize,
                   UISprite* secondSprite);
  // The sprite no longer waits for an icon; false when it didn't.
  bool RemoveOperation(UISprite& sprite);
  // Forgets all, at exit.
  void Clear() { *this = {}; }

  static void describe(ClassOf<UIIconLoadUtils>& c);

 private:
  struct Wish {
    Ref<UISprite> sprite, second;
    std::string name;
    bool adjustSize;
    std::string shownBefore;  // another picture has come since: the wish is over
  };
  struct Type {
    std::string base;
    std::vector<std::string> loading;   // atlases
    OrderedMap<int32_t, Wish> waiting;  // by sprite
  };
  struct Atlas {
    int32_t findId;
    Ref<UIAtlas> atlas;
  };
  static constexpr int32_t kMostAtlases = 30;  // of a type

  std::vector<std::string> atlasesOf(const Type& type) const;
  void LoadComplete(int32_t type, const std::string& path, int32_t dynuid);
  bool SetSprite(const Wish& wish, const std::vector<std::string>& paths, bool atOnce);
  UIAtlas* atlasOf(const std::string& path);

  OrderedMap<int32_t, Type> _resDic;
  OrderedMap<std::string, Atlas> _atlasDic;
  OrderedMap<std::string, std::vector<int32_t>> uiids;  // the loads of each atlas
};

}  // namespace client
