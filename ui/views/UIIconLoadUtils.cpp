/*
 * Finds the atlas that holds an icon and puts the icon on a sprite, loading a type's atlases when
 * an icon first needs them. SetItemIcon tries the atlases that are already there; if none has the
 * icon, it stores a Wish with the type and starts the missing loads. LoadComplete tries the
 * waiting wishes again after each load. _resDic holds the types, _atlasDic the atlases fetched so
 * far, and uiids the loads that RemoveIconType gives back. A type must be named with AddIconTyp
 * before its icons can be set.
 */
#include "ui/views/UIIconLoadUtils.h"

#include <algorithm>

#include "core/log/CLog.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/controls/UIButton.h"
#include "ui/sprites/UIAtlas.h"
#include "ui/sprites/UISprite.h"
#include "ui/views/UIResFacade.h"

namespace client {

UIIconLoadUtils& UIIconLoadUtils::inst() {
  static auto* icons = new UIIconLoadUtils;
  return *icons;
}

void UIIconLoadUtils::AddIconTyp(int32_t type, const std::string& atlasName) {
  _resDic[type].base = toLower(atlasName);
}

void UIIconLoadUtils::SetItemIcon(UISprite& sprite, const std::string& spriteName, int32_t type, bool adjustSize,
                                  UISprite* secondSprite) {
  Type* known = _resDic.find(type);
  if (!known) return logError("There is no atlas for icons of the type " + toText(type));
  // An older wish must go first, or its atlas could arrive later and replace the newer icon. With
  // an unknown type the older wish stands.
  RemoveOperation(sprite);
  Wish wish{&sprite, secondSprite, spriteName, adjustSize, sprite.spriteName()};
  const std::vector<std::string> paths = atlasesOf(*known);
  if (SetSprite(wish, paths, true)) return;
  if (secondSprite && secondSprite != &sprite) secondSprite->object().setActive(false);  // its icon would show, too
  // With every atlas loaded, no later load could bring the icon, so nothing is left to wait for.
  if (std::ranges::all_of(paths, UIResFacade::IsResLoaded)) return;
  known->waiting.set(sprite.instanceId(), std::move(wish));
  std::vector<std::string> missing;
  for (const std::string& path : paths)
    if (!UIResFacade::IsResLoaded(path) && !std::ranges::count(known->loading, path)) missing.push_back(path);
  // Entered before the loads start: a load may complete at once, and LoadComplete then has to find
  // the path here to take it out.
  known->loading.insert(known->loading.end(), missing.begin(), missing.end());
  // Each by itself, as one that can't be had for now must not hold up the icons of the others. One that a view has
  // brought along is there at once.
  for (const std::string& path : missing)
    UIResFacade::inst().ShapeLoad({path}, [this, type, path](int32_t uid) { LoadComplete(type, path, uid); }, false);
}

std::vector<std::string> UIIconLoadUtils::atlasesOf(const Type& type) const {
  std::vector<std::string> paths;
  // Numbers run from 0 and stop at the first gap: with items0, items1 and items3, only the first
  // two are used. Without items0, the plain name is the one atlas.
  while (paths.size() < kMostAtlases && UIResFacade::HasResByPath(type.base + toText(paths.size()), false))
    paths.push_back(type.base + toText(paths.size()));
  return paths.empty() ? std::vector{type.base} : paths;
}

void UIIconLoadUtils::LoadComplete(int32_t type, const std::string& path, int32_t dynuid) {
  uiids[path].push_back(dynuid);
  Type& known = _resDic[type];
  std::erase(known.loading, path);
  const std::vector<std::string> paths = atlasesOf(known);
  // The map is emptied before the loop, so a wish can be put back while the old ones are gone
  // through. It goes back only if its icon wasn't found and other atlases of the type are still
  // loading.
  for (auto& [id, wish] : std::exchange(known.waiting, {}))
    if (wish.sprite && wish.sprite->spriteName() == wish.shownBefore && !SetSprite(wish, paths, false) &&
        !_resDic[type].loading.empty())
      _resDic[type].waiting.set(id, std::move(wish));
}

bool UIIconLoadUtils::RemoveOperation(UISprite& sprite) {
  // Stopping at the first hit is enough, as SetItemIcon removes the old wish before it stores one,
  // so a sprite waits under one type at most.
  return std::ranges::any_of(_resDic, [&](auto& type) { return type.second.waiting.erase(sprite.instanceId()); });
}

bool UIIconLoadUtils::SetSprite(const Wish& wish, const std::vector<std::string>& paths, bool atOnce) {
  for (const std::string& path : paths) {
    UIAtlas* atlas = atlasOf(path);
    if (!atlas || !atlas->GetSprite(wish.name)) continue;
    UISprite* shown = wish.sprite.get();
    if (wish.second && wish.second.get() != shown) {
      // Compares addresses, so it asks for the position in the list: true for all atlases but the
      // first.
      const bool later = atOnce && &path != &paths[0];
      if (later) wish.second->transform().setLocalPosition(shown->transform().localPosition());
      if (later) shown->object().setActive(false);
      wish.second->object().setActive(later);
      if (later) shown = wish.second.get();
    }
    shown->setAtlas(atlas);
    shown->setSpriteName(wish.name);
    for (UIButton* button : shown->object().getAllInParent<UIButton>(true))
      if (button->tweenTarget == shown->owner()) button->noteNormalSprite();
    if (wish.adjustSize) shown->MakePixelPerfect();
    return true;
  }
  return false;
}

// nullptr when it isn't loaded.
UIAtlas* UIIconLoadUtils::atlasOf(const std::string& path) {
  if (const Atlas* cached = _atlasDic.find(path)) return cached->atlas.get();
  const int32_t findId = UIResFacade::GetNewFindId(path);
  if (findId == -1) return nullptr;
  SceneObject* object = UIResFacade::GetObjByFindId(findId);
  if (object) object->setActive(false);
  // Kept even if the object has no UIAtlas, so that it isn't fetched again for each icon. The
  // findId is needed to destroy the object.
  return _atlasDic.set(path, {findId, object ? object->get<UIAtlas>() : nullptr}).atlas.get();
}

void UIIconLoadUtils::RemoveIconType(const std::string& atlasName) {
  const std::string path = toLower(atlasName), cached = toText(_atlasDic.contains(path));
  CLog::Info("clear icon atlas:" + atlasName + " atlasContain:" + cached +
             " uiidContain:" + toText(uiids.contains(path)) + " findidContain:" + cached);
  // Loads of an atlas that atlasOf never fetched stay in uiids.
  if (!_atlasDic.contains(path)) return;
  for (const int32_t uid : uiids.get(path)) UIResFacade::inst().ExeDestroyResourcesByUid(uid, true);
  uiids.erase(path);
  UIResFacade::DestroyObject(_atlasDic[path].findId);
  _atlasDic.erase(path);
}

void UIIconLoadUtils::describe(ClassOf<UIIconLoadUtils>& c) {
  using I = UIIconLoadUtils;
  c.name("CCore.UI.UIIconLoadUtils").open("inst", &I::Inst);
  c.var("eItem", &eItem).var("eSkill", &eSkill).var("eEquip", &eEquip).var("eBuff", &eBuff);
  c.var("eNotify", &eNotify).var("eFace", &eFace).var("eSaoguang", &eSaoguang);
  c.msg("AddIconTyp", &I::AddIconTyp).msg("RemoveIconType", &I::RemoveIconType);
  c.msg("SetItemIcon", &I::SetItemIcon).msg("RemoveOperation", &I::RemoveOperation);
}

}  // namespace client
