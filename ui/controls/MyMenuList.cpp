/*
 * Shows and hides a pop-up menu, fits its background to the grid's items and decides by each tap
 * whether it stays, moves or closes. Showing it registers a tap listener and hiding it drops that
 * again, so a hidden menu hears no taps. The final fit waits for the late update, because the
 * items may arrive after the menu is shown, and the menu is constrained to its panel only then.
 */
#include "ui/controls/MyMenuList.h"

#include "components/picking/Collider2DQuick.h"
#include "core/Classes.h"
#include "platform/base/log.h"
#include "platform/base/rounding.h"
#include "platform/gfx/render/camera.h"
#include "ui/base/PlumeTools.h"
#include "ui/events/TouchManager.h"
#include "ui/events/UICamera.h"
#include "ui/lists/items/MyUIGrid.h"
#include "ui/panels/UIPanel.h"
#include "ui/sprites/UISprite.h"

namespace client {

namespace {

// Gives the point in the local coordinates of the space, seen through the camera of its layer.
// Without such a camera the screen position comes back unconverted.
Vec2 pointIn(const Transform& space, Vec2 screenPos) {
  const Camera* camera = PlumeTools::FindCameraForLayer(space.object().layer());
  return camera ? space.toLocal(camera->screenToWorld(Vec3(screenPos, 0))) : screenPos;
}

}  // namespace

void MyMenuList::describe(ClassOf<MyMenuList>& c) {
  using M = MyMenuList;
  c.name("PlumeExtend.List.MyMenuList").base<StreamDataBehaviour>();
  c.open("myUIGrid", &M::myUIGrid).open("triggerObj", &M::triggerObj).save("targetMenu", &M::targetMenu);
  c.open("BG", &M::BG).open("isAutoCreatePos", &M::isAutoCreatePos).open("isAutoAdjustBG", &M::isAutoAdjustBG);
  FOR_SCRIPTS(curState, MenuActive, MenuActiveEX, AgainstMenuActive);
  // The list isn't kept.
  c.msg("SetObjData", +[](M& menu, const Value&, const std::string& templatePath) { menu.SetObjData(templatePath); });
}

void MyMenuList::SetObjData(const std::string& templatePath) {
  if (!myUIGrid) return logError("MyUIGrid没有赋值");
  if (templatePath.empty()) return logError("待生成的预设为空");
  myUIGrid->setItemLoadPath(templatePath);
}

// --- Showing it

void MyMenuList::MenuActive(bool isShow) {
  curState = isShow;
  object().setActive(isShow);
  if (!isShow) return UnRegTouchState();
  // Forgetting the old size makes the next late update fit and constrain again, even if the items
  // are the same, since the menu may have been opened at another place.
  m_fitted.reset();
  if (myUIGrid) SetBGSize(itemsSize());
  AutoReg();
}

// The grid makes its items later than the scripts fill it, and they may fill it while the menu shows.
void MyMenuList::onLate() {
  if (!curState || !myUIGrid) return;
  const Vec2 items = itemsSize();
  if (m_fitted == items) return;
  m_fitted = items;
  SetBGSize(items);
  if (UIPanel* panel = isAutoCreatePos ? UIPanel::Find(transform()) : nullptr)
    panel->ConstrainTargetToBoundsTransform(transform(), true);
}

void MyMenuList::MenuActiveEX(bool isShow, Vec3 screenPos) {
  MenuActive(isShow);
  // The place is local to the parent, so a menu without one stays where it is. The shift of 4
  // right and 4 down applies before the late update constrains the menu.
  if (isShow && isAutoCreatePos && transform().parent())
    transform().setLocalPosition(Vec3(pointIn(*transform().parent(), screenPos) + Vec2(4, -4), 0));
}

// Needs the grid; the callers check for it first.
Vec2 MyMenuList::itemsSize() const {
  return PlumeMath::CalculateRelativeWidgetBoundsTransform(&myUIGrid->transform()).extents * 2.f;
}

void MyMenuList::SetBGSize(Vec2 items) {
  if (!BG) return;
  // Sizes come back from the world a hair too small.
  const glm::ivec2 size(platform::truncate(items.x + 0.01f) + 5, platform::truncate(items.y + 0.01f) + 5);
  // The collider follows the items even where the background's own size is left alone. Items
  // 99.995 wide count as 100 and give 105.
  BG->object().findOrAdd<BoxCollider2DQuick>().size = size;
  if (!isAutoAdjustBG) return;
  BG->setWidth(size.x);
  BG->setHeight(size.y);
  const Vec3 corner = myUIGrid->transform().localPosition();
  // Takes the grid's position as the top left corner of the items, so background and grid need the
  // same parent. For items of 200 by 100 at (0, 0) the background goes to (98, -48).
  BG->transform().setLocalPosition({corner.x + items.x / 2 - 2, corner.y - items.y / 2 + 2, 0});
}

// --- Taps

void MyMenuList::AutoReg() {
  // A menu that is shown again while it shows would otherwise leave its earlier listener
  // registered.
  UnRegTouchState();
  touch = std::make_shared<TouchState>(eInputTouchState::eTC_Click);
  touch->m_touchEvent = bind<&MyMenuList::OnTouch>(this);
  if (TouchManager* touches = TouchManager::Inst()) touches->AutoRegTouchState("touchTapOrHold", touch);
}

void MyMenuList::UnRegTouchState() {
  if (!touch) return;
  touch->m_touchEvent = nullptr;  // this tap may still be on its way to it
  if (TouchManager::Inst()) TouchManager::Inst()->UnRegTouchState(touch->m_handle);
  touch = nullptr;
}

// The items are taken to reach right and down from the menu's own origin: with items of 200 by
// 100, (150, -40) is inside and (150, 10) is not.
bool MyMenuList::covers(Vec2 screenPos) const {
  const Vec2 point = pointIn(transform(), screenPos), size = itemsSize();
  return point.x >= 0 && point.x <= size.x && point.y <= 0 && point.y >= -size.y;
}

bool MyMenuList::OnTouch(TouchState&, Vec3, Vec3 curPos, float, float) {
  if (triggerObj.empty()) {
    logError("触发点不能为空");
    return false;
  }
  if (!myUIGrid) return true;
  // A finger hovers nothing, but has selected what it pressed.
  const bool byFinger = UICamera::currentScheme() == eControlScheme::eTouch;
  const SceneObject* touched = byFinger ? UICamera::selectedObject() : UICamera::hoveredObject();
  // A tap on the items keeps the menu where it is. For any other tap the search result serves as
  // the show flag: a trigger reopens the menu at the tap, anything else hides it. The null test
  // keeps a tap on nothing from matching an empty entry among the triggers.
  if (covers(curPos))
    MenuActive(true);
  else
    MenuActiveEX(touched && std::find(triggerObj.begin(), triggerObj.end(), touched) != triggerObj.end(), curPos);
  return true;
}

}  // namespace client
