/*
 * Reparents and resets objects, hands layers down, and computes where a panel lies for a position
 * rule. The rules sit in one table, which UIPanelLayout indexes by type and describe exports to
 * scripts by name. SetTransformParent combines the smaller helpers in a fixed order: parent,
 * reset, layer, then notice of the change.
 */
#include "ui/views/UIUtilsFacade.h"

#include "platform/registry/registry.h"
#include "ui/base/PlumeTools.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIRoot.h"

namespace client {

namespace {

// By eUIPositionFacadeType: to which side it goes on each axis. Where it goes to none, only eCenter moves it.
constexpr struct {
  const char* name;
  // Must equal the entry's index, because UIPanelLayout looks rules up by position.
  int32_t number;
  // On x, -1 is left and 1 right; on y, -1 is bottom and 1 top.
  int side[2];
} kRules[] = {{"eCustom", 0},
              {"eCenter", 1},
              {"eLeft", 2, {-1, 0}},
              {"eTop", 3, {0, 1}},
              {"eRight", 4, {1, 0}},
              {"eBottom", 5, {0, -1}},
              {"eLeftTop", 6, {-1, 1}},
              {"eRightTop", 7, {1, 1}},
              {"eLeftBottm", 8, {-1, -1}},
              {"eRightBottom", 9, {1, -1}}};

}  // namespace

void UIUtilsFacade::ResetTransform(Transform& t, bool isResetPos) {
  if (isResetPos) t.setLocalPosition({0, 0, 0});
  t.setLocalRotation({1, 0, 0, 0});
  t.setLocalScale({1, 1, 1});
}

void UIUtilsFacade::SetTransformParent(Transform& child, Transform& parent, bool isResetPos) {
  // Noted before the parent changes. With the same parent, the reset and the layer still apply,
  // but nothing is marked as changed.
  const bool moves = child.parent() != &parent;
  if (moves) child.setParent(&parent, Transform::Keep::World);
  ResetTransform(child, isResetPos);
  SetChildLayerByParentLayer(child.object(), parent.object());
  if (moves) PlumeTools::MarkParentAsChanged(child.object());
}

void UIUtilsFacade::SetChildLayerByParentLayer(SceneObject& child, SceneObject& parent) {
  // Only the child's own layer is compared: if it matches, objects below it keep theirs, even if
  // they differ.
  if (child.layer() != parent.layer()) child.setLayerOfAll(parent.layer());
}

void UIUtilsFacade::SetLayer(SceneObject* obj, int32_t layer) {
  if (obj) obj->setLayerOfAll(layer);
}

void UIUtilsFacade::SetGameObjectParentActive(SceneObject& child, bool isActive) {
  if (const Transform* parent = child.transform().parent()) parent->object().setActive(isActive);
}

Vec3 UIUtilsFacade::UIPanelLayout(Transform& targetSprite, int32_t uType, float posX, float posY, bool isLocal,
                                  bool setTranPos) {
  Vec3 place(0, 0, 0);
  if (uType == eUIPositionFacadeType::eCustom) {
    place = {posX, posY, 0};
  } else if (uint32_t(uType) < std::size(kRules)) {
    const UIPanel* panel = targetSprite.object().get<UIPanel>();
    const bool clips = panel && panel->clipping() != eClipping::eNone;
    const Vec2 middle =
        panel && panel->hasClipping() ? panel->clipOffset() + Vec2(panel->baseClipRegion()) : Vec2(0, 0);
    const Vec2 screen =
        PlumeTools::GetScreenSize() * UIRoot::GetPixelSizeAdjustmentForGameObject(targetSprite.object());
    // An unclipped panel counts as filling the screen, which leaves no room; without a panel the
    // size is 0 and the room is half the screen.
    const Vec2 size = clips ? panel->GetViewSize() : panel ? screen : Vec2(0, 0);
    const Vec2 room = (screen - size) / 2.f;
    const Vec2 margin(posX, posY);
    for (const int axis : {0, 1}) {
      const int side = kRules[uType].side[axis];
      const bool stays = side == 0 && uType != eUIPositionFacadeType::eCenter;
      // For eRight on a screen 1280 wide, a clipped panel 400 wide with margin 10 has room 440 and
      // goes to x 430, less its clip's middle; y stays. For eCenter the side is 0, so the margins
      // drop out and only the middle counts.
      place[axis] = std::trunc(stays ? targetSprite.localPosition()[axis]
                                     : float(side) * (room[axis] - margin[axis]) - middle[axis]);
    }
  }
  // The other rules compute from the screen's middle and are always applied as local positions.
  const bool inWorld = uType == eUIPositionFacadeType::eCustom && !isLocal;
  if (setTranPos) inWorld ? targetSprite.setPosition(place) : targetSprite.setLocalPosition(place);
  return place;
}

void UIUtilsFacade::describe(ClassOf<UIUtilsFacade>& c) {
  c.name("CCore.UI.UIUtilsFacade");
  // Addresses of the numbers are passed, which the table's static lifetime keeps valid.
  for (const auto& rule : kRules) c.var(rule.name, &rule.number);
  c.fn("ResetTransform", &ResetTransform).fn("SetTransformParent", &SetTransformParent);
  c.fn("SetGameObjectParent", &SetGameObjectParent).fn("SetChildLayerByParentLayer", &SetChildLayerByParentLayer);
  c.fn("SetLayer", &SetLayer).fn("SetGameObjectParentActive", &SetGameObjectParentActive);
  c.fn("UIPanelLayout", &UIPanelLayout);
}

}  // namespace client
