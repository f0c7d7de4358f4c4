/*
 * Starts a drag either of the object itself or of a half-transparent copy, and reports where it
 * ends. StartDragging leads to Trigger unless scripts have reserved that for themselves. Trigger
 * builds the copy, moves the pointer's recorded position onto it and hands the drag over. OnClone
 * gives the copy the original's ids and callback, so that the drop can be reported from the copy.
 */
#include "ui/lists/dragging/CommonDragDropItem.h"

#include "core/Classes.h"
#include "platform/base/geometry.h"
#include "platform/gfx/render/camera.h"
#include "ui/base/PlumeTools.h"
#include "ui/controls/UIButtonColor.h"
#include "ui/events/UICamera.h"
#include "ui/lists/Describing.h"
#include "ui/sprites/UISprite.h"

namespace client {

void CommonDragDropItem::describe(ClassOf<CommonDragDropItem>& c) {
  using Self = CommonDragDropItem;
  c.name("CCore.UI.CommonDragDropItem").base<UIDragDropItem>();
  c.OPEN(LuaObjID).OPEN(LuaCallBackID).OPEN(LuafailureCallbackID).OPEN(cloneTemplete).OPEN(dragDelta);
  c.OPEN(triggerManual).MSG(Trigger);
  FOR_SCRIPTS(SetPressDragDis, SetManualTrigger);
}

// The way must be longer than dragDelta, not equal: with 10, a move by (6, 8) isn't enough yet,
// one by (9, 12) is.
bool CommonDragDropItem::isHeldLongEnough() const {
  const UICameraMouseOrTouch* pointer = UIDragDropItem::isHeldLongEnough() ? touch() : nullptr;
  return pointer && std::sqrt(lengthSquared(pointer->totalDelta)) > dragDelta;
}

void CommonDragDropItem::StartDragging() {
  if (!triggerManual) Trigger();
}

void CommonDragDropItem::Trigger() {
  UICameraMouseOrTouch* pointer = touch();
  // Scripts may call this at any time, so it does nothing during a drag or unless the pointer's
  // press is on this very object.
  if (!interactable || mDragging || !pointer || pointer->pressed != owner()) return;
  if (!cloneOnDrag) return dragItself();

  const Transform& model = cloneTemplete ? cloneTemplete->transform() : transform();
  const Transform* parent = UIDragDropRoot::root ? UIDragDropRoot::root.get() : transform().parent();
  SceneObject* copy = PlumeTools::AddChildPrefab(parent ? parent->owner() : nullptr, model.owner());
  if (!copy) return;
  moveOwnPanels(*copy, model.parent(), parent);
  copy->setActive(true);  // the template may be a hidden one
  // The copy may hang below another parent than the model, so its place is taken in the world;
  // rotation and scale are taken over as local values.
  copy->transform().setPosition(model.position());
  copy->transform().setLocalRotation(model.localRotation());
  copy->transform().setLocalScale(model.localScale());
  if (auto* button = copy->get<UIButtonColor>()) {
    button->duration = 0;
    // The colour has to be set while the button still exists, so this comes before its removal.
    if (auto* own = object().get<UIButtonColor>()) button->setDefaultColor(own->defaultColor());
    destroyNow(button);  // it would make the copy opaque again
  }
  if (auto* sprite = copy->get<UISprite>()) sprite->SetAlpha(0.65f);

  // The pointer's next step begins at the copy, and so brings that under the finger.
  if (const Camera* camera = pointer->pressedCam ? pointer->pressedCam.get() : UICamera::mainCamera()) {
    pointer->pos = camera->worldToScreen(model.position());
    pointer->delta = {};
    if (!pointer->dragStarted) pointer->totalDelta = {};  // or the start of the drag would add the way so far
  }
  // A template needs no item component of its own; one is added if it has none.
  handOverTo(copy->findOrAdd<CommonDragDropItem>());
}

// dragDelta and triggerManual aren't taken over: they only decide how a drag starts.
void CommonDragDropItem::OnClone(SceneObject& original) {
  const auto* source = original.get<CommonDragDropItem>();
  if (!source) return;
  interactable = true;  // the template may be a mere target for drops
  cloneOnDrag = source->cloneOnDrag;
  LuaObjID = source->LuaObjID;
  LuaCallBackID = source->LuaCallBackID;
  LuafailureCallbackID = source->LuafailureCallbackID;
  OnDragCloneEndCallBack = source->OnDragCloneEndCallBack;
}

void CommonDragDropItem::OnDragDropRelease(SceneObject* surface) {
  UIDragDropItem::OnDragDropRelease(surface);
  // Copied, so that the handler may replace OnDragCloneEndCallBack while it runs.
  const DragCloneEndCallBackDelegate callback = OnDragCloneEndCallBack;
  callback(*this, surface);
}

}  // namespace client
