// How scripts hear of taps, presses and drags on a node of a view, and raise them themselves.
//
//   UIEventListenerBridge.RegistonClick(findId, componentId, callbackId)   -- component ids below 1: the view's root
#include <unordered_map>

#include "engine/lua/CallBackManager.h"
#include "luabridge/Widgets.h"
#include "luabridge/input/Bridges.h"
#include "luabridge/system/FileUtilBridge.h"
#include "platform/base/log.h"
#include "platform/object/transform.h"
#include "ui/events/ButtonClickReport.h"
#include "ui/events/UIEventListener.h"

namespace client {

namespace {

using L = UIEventListener;

// The node that a callback id was registered for.
struct LuaComponentStruct {
  // Both are sent back with a void event; the bool, float and key handlers report ComponentId
  // alone.
  int32_t FatherId, ComponentId;
};
// One entry for each callback id: registering id 7 for a second node replaces the first, and a
// removal under any event ends the reports for that id.
std::unordered_map<int32_t, LuaComponentStruct> callbackMap;

// A node without a listener gets one.
L& listenerOf(int32_t fatherId, int32_t componentId) {
  const UiDirectory& ui = uiDirectory();
  // The root needs no such check: when it is missing, the lookup below gives null and ends in the
  // log and the exception.
  if (componentId >= 1) requireInterface(fatherId);
  if (SceneObject* node = componentId < 1 ? ui.root(fatherId) : ui.node(fatherId, componentId)) return L::Get(*node);
  const std::string text = "can not find component " + std::to_string(fatherId) + " " + std::to_string(componentId);
  logError(text);
  throw NullReference(text);
}

// --- The handlers that all listeners share; the user id is the callback id

const LuaComponentStruct* registration(int32_t callbackId) {
  // Null is an ordinary answer, on which the handlers do nothing: an entry may be gone while a
  // listener still has its handler.
  const auto found = callbackMap.find(callbackId);
  return found == callbackMap.end() ? nullptr : &found->second;
}

// Tells the script and nothing more. It serves alone for events that should not count as a button
// click, such as onBeforeClick or onDragOver.
void VoidHandler2(SceneObject*, int32_t id) {
  if (const auto* r = registration(id))
    CallBackManager::CallVoidDelegate(id, VoidDelegateVo{id, r->ComponentId, r->FatherId});
}

void VoidHandler(SceneObject* node, int32_t id) {
  // Checked here as well as in VoidHandler2, since the click report below would otherwise go out
  // for an id that nobody registered.
  if (!registration(id)) return;
  VoidHandler2(node, id);
  // Read after the script has run. Without a node the place reported is 0, 0.
  const Vec3 place = node ? node->transform().position() : Vec3();
  ButtonClickReport::CallButtonClickFun(place.x, place.y);
}

void BoolHandler(SceneObject*, bool flag, int32_t id) {
  const auto* r = registration(id);
  if (!r) return;
  // Noted before the script is called, and for hover, select and tooltip as well as for presses,
  // since the four share this handler.
  ButtonClickReport::NoteClickPosition();
  CallBackManager::CallBoolDelegate(id, BoolDelegateVo{id, r->ComponentId, flag});
}

void FloatHandler(SceneObject*, float value, int32_t id) {
  if (const auto* r = registration(id))
    CallBackManager::CallFloatDelegate(id, FloatDelegateVo{id, r->ComponentId, value});
}

// Scripts get the key as its plain number.
void KeyCodeHandler(SceneObject*, Key key, int32_t id) {
  if (const auto* r = registration(id))
    CallBackManager::CallKeyCodeDelegate(id, KeyCodeDelegateVo{id, r->ComponentId, int32_t(key)});
}

// --- What scripts call, made from the listener's operations

template <auto Regist, CallbackIds& ids, auto Handler>
void regist(int32_t fatherId, int32_t componentId, int32_t callbackId) {
  // The entry stands before the handler is attached, so an event that follows at once already
  // finds its node.
  callbackMap[callbackId] = {fatherId, componentId};
  L& listener = listenerOf(fatherId, componentId);
  // The bound handler is the same for all nodes and carries no id. The id kept here for the object
  // tells one registration from another, so it is set before the handler is attached.
  ids.set(listener.object(), callbackId);
  (listener.*Regist)(bind<Handler>());
}

template <auto Remove, CallbackIds& ids, auto Handler>
void remove(int32_t fatherId, int32_t componentId, int32_t callbackId) {
  // Erased before the node is looked up: when the node is gone, listenerOf throws, but the id has
  // already left the map.
  callbackMap.erase(callbackId);
  L& listener = listenerOf(fatherId, componentId);
  (listener.*Remove)(bind<Handler>());
  // Goes by node, not by callback id. The id that was given only picks the map entry above; the
  // handler and the node's id for this event go whatever it was.
  ids.remove(listener.object());
}

// Runs the listener's handlers for another node of the view.
template <auto Call, class... V>
void callFor(int32_t fatherId, int32_t componentId, int32_t eventComponentId, V... value) {
  // The listener belongs to componentId, while the handlers are told of eventComponentId in the
  // same view. The latter goes straight to node(), without the rule that ids below 1 are the root.
  L& listener = listenerOf(fatherId, componentId);
  (listener.*Call)(uiDirectory().node(fatherId, eventComponentId), value...);
}

// As if the player had done it.
template <auto Message, class... V>
void simulate(int32_t fatherId, int32_t componentId, V... value) {
  (listenerOf(fatherId, componentId).*Message)(value...);
}

struct UIEventListenerBridge {};

void describe(LuaClass<UIEventListenerBridge>& c) {
  c.name("luaBridge.UIBridge.UIEventListenerBridge");

// Each line gives a pair: HEAR(onSubmit, ...) makes RegistonSubmit and RemoveonSubmit. Both halves
// get the same ids and the same handler, because a removal has to name the handler that was
// attached.
#define HEAR(event, ids, handler)                                     \
  c.fn("Regist" #event, &regist<&L::Regist##event, L::ids, &handler>) \
      .fn("Remove" #event, &remove<&L::Remove##event, L::ids, &handler>)
  HEAR(onSubmit, s_DicSubmitID, VoidHandler);
  // The choice of handler decides about the click report: VoidHandler sends one after telling the
  // script, VoidHandler2 doesn't.
  HEAR(onBeforeClick, s_DicBeforeClickID, VoidHandler2);
  HEAR(onAfterClick, s_DicAfterClickID, VoidHandler2);
  HEAR(onDoubleClick, s_DicDoubleClickID, VoidHandler);
  HEAR(OnPress, s_DicPressID, BoolHandler);
  HEAR(onHover, s_DicHover, BoolHandler);
  HEAR(onSelect, s_DicSelect, BoolHandler);
  HEAR(onTooltip, s_DicTooltipID, BoolHandler);
  HEAR(onScroll, s_DicScroll, FloatHandler);
  HEAR(onKey, s_DicKey, KeyCodeHandler);
  HEAR(onDragStart, s_DicDragStart, VoidHandler2);
  HEAR(onDragOver, s_DicDragOver, VoidHandler2);
  HEAR(onDragOut, s_DicDragOut, VoidHandler);
  HEAR(onDragEnd, s_DicDragEnd, VoidHandler);
#undef HEAR
  // Clicks pass by regist and callbackMap: the listener itself is given the view, the component
  // and the callback id.
  c.fn("RegistonClick",
       [](int32_t f, int32_t id, int32_t callbackId) { listenerOf(f, id).SetLuaClick(f, id, callbackId); });
  // Callback id 0 stands for none. The third argument is skipped, so the click is removed
  // whichever id the script names.
  c.fn("RemoveonClick", [](int32_t f, int32_t id, Skip) { listenerOf(f, id).SetLuaClick(f, id, 0); });
  c.fn("Clear", &simulate<&L::Clear>);

// Gives two functions. CallOnPress runs the handlers with another node of the view, OnPress acts
// on the listener itself. The __VA_OPT__ puts in a comma only when a value's type follows, so
// RAISE(CallonClick, OnClick) works without one.
#define RAISE(call, message, ...)                            \
  c.fn(#call, &callFor<&L::call __VA_OPT__(, ) __VA_ARGS__>) \
      .fn(#message, &simulate<&L::message __VA_OPT__(, ) __VA_ARGS__>)
  RAISE(CallonSubmit, OnSubmit);
  RAISE(CallonClick, OnClick);
  RAISE(CallonDoubleClick, OnDoubleClick);
  RAISE(CallOnPress, OnPress, bool);
  RAISE(CallonHover, OnHover, bool);
  RAISE(CallonSelect, OnSelect, bool);
  RAISE(CallonTooltip, OnTooltip, bool);
  RAISE(CallonScroll, OnScroll, float);
  RAISE(CallonKey, OnKey, Key);
  RAISE(CallonDragStart, OnDragStart);
  RAISE(CallonDragOver, OnDragOver);
  RAISE(CallonDragOut, OnDragOut);
  RAISE(CallonDragEnd, OnDragEnd);
#undef RAISE
  c.fn("OnDrag", [](int32_t f, int32_t id, float x, float y) { listenerOf(f, id).OnDrag({x, y}); });
  c.fn("OnDrop", [](int32_t f, int32_t id, int32_t dropComponentId) {
    // Looked up before the listener, and handed to OnDrop even when there is no such node.
    SceneObject* dropped = uiDirectory().node(f, dropComponentId);
    listenerOf(f, id).OnDrop(dropped);
  });

  // One id for the whole program; a later call replaces it.
  c.fn("setButtonClickFun", [](int32_t callbackId) { ButtonClickReport::buttonClickCallId = callbackId; });
  c.fn("CallButtonClickFun", &ButtonClickReport::CallButtonClickFun);
  Widgets<L>(c).rw("parameter", &L::parameter);
  c.fn("SaveFileToProject", &FileUtilBridge::WriteAllText);
}

}  // namespace

// The path of tables below has to match the name given in describe, or lisDic would land in
// another table.
void bindEventListenerBridge(LuaState& lua) {
  bindLua<UIEventListenerBridge>(lua);
  // Only scripts use it, so it is a table of theirs and keeps what they put in.
  lua.globals().table("luaBridge").table("UIBridge").table("UIEventListenerBridge").set("lisDic", lua.newTable());
}

}  // namespace client
