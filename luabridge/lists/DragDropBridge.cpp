// Makes nodes draggable, and tells scripts what was dropped where.
//
//   UIDragDropItemBridge.AddComponent(findId, slot, findId, icon, objectId, droppedOnMeId, droppedNowhereId)
#include "engine/lua/CallBackManager.h"
#include "luabridge/Widgets.h"
#include "platform/base/log.h"
#include "ui/lists/dragging/CommonDragDropItem.h"

namespace client {

namespace {

// Ids below 1 are the root. None when there is no such node; but a part of an interface that is gone is an error.
SceneObject* nodeOf(int32_t findId, int32_t componentId) {
  if (componentId < 1) return uiDirectory().root(findId);
  // Only parts are checked so; a missing root simply comes back as null.
  requireInterface(findId);
  return uiDirectory().node(findId, componentId);
}

// A miss is logged when the function gives its name.
CommonDragDropItem* itemOf(int32_t findId, int32_t componentId, const char* function = nullptr) {
  const SceneObject* node = nodeOf(findId, componentId);
  auto* item = node ? node->get<CommonDragDropItem>() : nullptr;
  // The text tells the two misses apart: a node without the item, or no node at all. Callers that
  // pass no name, such as SetRestriction and TriggerDrag, stay silent and do nothing.
  if (!item && function)
    logError(std::string("UIDragDropItemBridge.") + function +
             (node ? " 找不到拖拽的CommonDragDropItem" : " 找不到拖拽的GameObject") + "  fatherId：" +
             std::to_string(findId) + " componentId：" + std::to_string(componentId));
  return item;
}

// Runs when the drag of a clone ends. An item with object id 5 dropped on one whose LuaCallBackID
// is 12 calls callback 12 with 5: the receiver's callback, the dragged item's object.
void reportDrop(CommonDragDropItem& dragged, SceneObject* surface) {
  const auto* target = surface ? surface->get<CommonDragDropItem>() : nullptr;
  // No surface at all and a surface without an item of its own count alike as dropped nowhere.
  if (!target) {
    logInfo("不可接收拖拽的对象");
    // -1 means that the script wants no word of a failed drop.
    if (dragged.LuafailureCallbackID == -1) return;
  }
  CallBackManager::CallVoidDelegate(target ? target->LuaCallBackID : dragged.LuafailureCallbackID,
                                    VoidDelegateVo{.value0 = dragged.LuaObjID});
}

void AddComponent(Node<RootIds::BelowOne> node, int32_t cloneFatherId, int32_t cloneComponentId, int32_t luaObjId,
                  int32_t callBackId, int32_t failureCallbackID) {
  // Looked up before the item is added: if the model's interface is gone, this throws and the node
  // is left without a half-filled item.
  SceneObject* model = nodeOf(cloneFatherId, cloneComponentId);
  // A second call for the same node fills the item it already has, so scripts may use it to change
  // the ids or the icon.
  auto& item = node->findOrAdd<CommonDragDropItem>();
  item.cloneTemplete = model;
  item.cloneOnDrag = true;
  item.LuaObjID = luaObjId;
  item.LuaCallBackID = callBackId;
  item.LuafailureCallbackID = failureCallbackID;
  // The handler is told which item was dragged, so one function serves them all.
  item.OnDragCloneEndCallBack = bind<&reportDrop>();
}

struct UIDragDropItemBridge {};
void describe(LuaClass<UIDragDropItemBridge>& c) {
  c.name("luaBridge.UIBridge.UIDragDropItemBridge");
  c.fn("AddComponent", &AddComponent);
  c.fn("SetRestriction", [](int32_t findId, int32_t id, int32_t state) {
    // The state is the number of an eRestriction.
    if (auto* item = itemOf(findId, id)) item->restriction = UIEnum::IntToType<eRestriction>(state);
  });
  c.fn("SetPressAndHoldDelay", [](int32_t findId, int32_t id, float delay) {
    auto* item = itemOf(findId, id, "SetPressAndHoldDelay");
    if (!item) return;
    // Setting the delay also sets the restriction: 0.5 makes it ePressAndHold, 0 makes it eNone.
    // Either replaces what SetRestriction chose before, so the order of the two calls matters.
    item->restriction = delay == 0 ? eRestriction::eNone : eRestriction::ePressAndHold;
    item->pressAndHoldDelay = delay;
  });
  c.fn("SetInteractable", [](int32_t findId, int32_t id, bool val) {
    if (auto* item = itemOf(findId, id, "SetInteractable")) item->interactable = val;
  });
  c.fn("SetPressDragDis", [](int32_t findId, int32_t id, float delta) {
    if (auto* item = itemOf(findId, id)) item->SetPressDragDis(delta);
  });
  c.fn("SetTriggerManual", [](int32_t findId, int32_t id, bool state) {
    if (auto* item = itemOf(findId, id)) item->SetManualTrigger(state);
  });
  c.fn("TriggerDrag", [](int32_t findId, int32_t id) {
    if (auto* item = itemOf(findId, id)) item->Trigger();
  });
  // Counts the dragged items of the whole program, not those of one view.
  c.fn("GetDraggedItemsCount", [] { return int32_t(UIDragDropItem::draggedItems.size()); });
}

}  // namespace

void bindDragDropBridge(LuaState& lua) { bindLua<UIDragDropItemBridge>(lua); }

}  // namespace client
