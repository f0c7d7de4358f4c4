// CommonDragDropItem: the item that scripts make draggable, and what they drop it on. A pale copy follows the finger,
// and the drop is reported by the ids that the scripts gave.
#pragma once

#include "platform/base/delegate.h"
#include "ui/lists/dragging/UIDragDropItem.h"

namespace client {

class CommonDragDropItem;

using DragCloneEndCallBackDelegate = Delegate<void(CommonDragDropItem& dragged, SceneObject* surface)>;

class CommonDragDropItem : public UIDragDropItem {
 public:
  int32_t LuaObjID = 0;               // what it stands for
  int32_t LuaCallBackID = -1;         // is told what is dropped on it
  int32_t LuafailureCallbackID = -1;  // is told when it is dropped on nothing of its kind
  DragCloneEndCallBackDelegate OnDragCloneEndCallBack;
  Ref<SceneObject> cloneTemplete;  // what is copied; none: its own object

  // Pixels that a press-and-hold must have moved as well.
  void SetPressDragDis(float delta) { dragDelta = delta; }
  // Only Trigger starts a drag then.
  void SetManualTrigger(bool state) { triggerManual = state; }
  // Starts the drag now, if a pointer is pressing it.
  void Trigger();
  void StartDragging() override;

  static void describe(ClassOf<CommonDragDropItem>& c);

 protected:
  bool isHeldLongEnough() const override;
  void OnClone(SceneObject& original) override;
  void OnDragDropRelease(SceneObject* surface) override;

 private:
  float dragDelta = 0;
  bool triggerManual = false;
};

}  // namespace client
