// MyMenuList: a menu of the items of a grid, which hangs down to the right of its object. While it shows, a tap on it
// keeps it, a tap on one of its triggers brings it there, and any other tap hides it. It needs a trigger.
//
//   "MyMenuList": {"myUIGrid": "#entries", "BG": "#back", "triggerObj": ["#portrait"]}
//   menu.MenuActiveEX(true, Vec3(UICamera::lastClickPosition(), 0));
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class MyUIGrid;
class TouchState;
class UISprite;

class MyMenuList : public StreamDataBehaviour {
 public:
  Ref<MyUIGrid> myUIGrid;
  std::vector<Ref<SceneObject>> triggerObj;
  Ref<UISprite> BG;
  bool isAutoCreatePos = true;  // it goes to the point where it is opened
  bool isAutoAdjustBG = true;   // the background is fitted to the items
  bool curState = false;        // it shows

  // Where it is, and at a point of the screen.
  void MenuActive(bool isShow);
  void MenuActiveEX(bool isShow, Vec3 screenPos);
  void AgainstMenuActive(Vec3 screenPos) { MenuActiveEX(!curState, screenPos); }
  // Names the template of the items; the scripts fill the grid.
  void SetObjData(const std::string& templatePath);

  void onLate() override;
  void onDestroyed() override { UnRegTouchState(); }
  static void describe(ClassOf<MyMenuList>& c);

 private:
  void AutoReg();
  void UnRegTouchState();
  bool OnTouch(TouchState& state, Vec3 lastPos, Vec3 curPos, float time, float deltaTime);
  bool covers(Vec2 screenPos) const;
  Vec2 itemsSize() const;
  void SetBGSize(Vec2 items);

  std::shared_ptr<TouchState> touch;  // while it shows
  std::optional<Vec2> m_fitted;  // the size of the items for which the background and the place were chosen
  Ref<SceneObject> targetMenu;  // only stored
};

}  // namespace client
