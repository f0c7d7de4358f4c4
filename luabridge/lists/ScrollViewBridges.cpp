// Scroll views, and bringing their items to the middle.
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "luabridge/Widgets.h"
#include "ui/events/UIEventListener.h"
#include "ui/lists/Centring.h"
#include "ui/lists/UIScrollView.h"

namespace client {

namespace {

using V = UIScrollView;
using Ids = StreamDataBehaviour;

// Plain functions without state, shared by all views. The id comes from the view that calls them,
// which is why hook stores it there first, and a removal can name the same function again.
void onDragStarted(int32_t id) { CallBackManager::CallOnDragStartNotification(id); }
void onDragFinished(int32_t id) { CallBackManager::CallOnDragFinishedNotification(id); }
// The id comes last from the view but goes first to the scripts.
void onDraging(Vec2 delta, Vec2 position, int32_t id) {
  CallBackManager::CallOnDragingNotification(id, delta, position);
}

// A node has one callback id for each kind; the last one counts.
template <CallbackIds* ids, auto regist, auto handler>
void hook(Ui<V> view, int32_t callbackId) {
  // Stored before the handler is attached, so the first event already carries it. For the same
  // view and kind, id 8 given after id 3 takes its place.
  ids->set(view->object(), callbackId);
  (*view.*regist)(bind<handler>());
}

// The id that a script passes is ignored: the view's handler of this kind goes, whichever id was
// hooked. The stored id is left alone; the next hook overwrites it.
template <auto remove, auto handler>
void unhook(Ui<V> view, int32_t) {
  (*view.*remove)(bind<handler>());
}

struct UIScrollViewBridge {};

void describeNotifications(LuaClass<UIScrollViewBridge>& c) {
  // Each line ties together three things that must be of one kind: the store of ids, the view's
  // function and the handler. The handler has to be the same one in the matching removal.
  c.fn("RegistonDragStarted", &hook<&Ids::s_DicDragStart, &V::RegistonDragStarted, &onDragStarted>);
  c.fn("RegistonDragFinished", &hook<&Ids::s_DicProgressFiniish, &V::RegistonDragFinished, &onDragFinished>);
  c.fn("RegistonDragingMoving", &hook<&Ids::s_DicDragID, &V::RegistonDragingMoving, &onDraging>);
  c.fn("RemoveonDragFinished", &unhook<&V::RemoveonDragFinished, &onDragFinished>);
  c.fn("RemoveonDragingMoving", &unhook<&V::RemoveonDragingMoving, &onDraging>);
  // Raises the callback by its id alone. The view and component ids are ignored and nothing is
  // looked up, so it works even when the view is gone.
  c.fn("CallonDragStarted",
       [](int32_t, int32_t, int32_t id) { CsCallLuaMgr::LuaCallBackMgrCallOnDragStartNotification(id); });
  c.fn("CallonDragFinished",
       [](int32_t, int32_t, int32_t id) { CsCallLuaMgr::LuaCallBackMgrCallOnDragFinishedNotification(id); });

  // The start of a drag can't be unhooked, and scripts are never told that a view has stopped.
  c.fn("RemoveonDragStarted", [](int32_t, int32_t, int32_t) {});
  c.fn("RemoveonStoppedMoving", [](int32_t, int32_t, int32_t) {});
  // The callback id is dropped. What remains is that the node gets an event listener if it has
  // none, and that a missing node is an error. Ids below 1 are not turned into the root here.
  c.fn("RegistonStoppedMoving", [](int32_t findId, int32_t componentId, int32_t) {
    SceneObject* node = uiDirectory().node(findId, componentId);
    if (!node) throw NullReference("there is no node " + std::to_string(findId) + ", " + std::to_string(componentId));
    UIEventListener::Get(*node);
  });
}

void describe(LuaClass<UIScrollViewBridge>& c) {
  c.name("luaBridge.UIBridge.UIScrollViewBridge");
  Widgets<V> w(c);
  // Makes both names from one word: Movement gives GetMovement and SetMovement. The joined strings
  // live only until the call returns, so rw must not keep the pointers it is given.
  const auto field = [&w](const std::string& name, auto member) {
    w.rw(("Get" + name).c_str(), ("Set" + name).c_str(), member);
  };
  field("Movement", &V::movement);
  field("DragEffect", &V::dragEffect);
  field("RestrictWithinPanel", &V::restrictWithinPanel);
  field("ConstrainOnDrag", &V::constrainOnDrag);
  field("DisableDragIfFits", &V::disableDragIfFits);
  field("iOSDragEmulation", &V::iOSDragEmulation);
  field("SmoothDragStart", &V::smoothDragStart);
  field("ScrollWheelFactor", &V::scrollWheelFactor);
  field("MomentumAmount", &V::momentumAmount);
  field("DampenStrength", &V::dampenStrength);
  field("ShowScrollBars", &V::showScrollBars);
  field("ContentPivot", &V::contentPivot);
  // Not made by field, because the setter takes the vector as two numbers.
  c.fn("GetCustomMovement", [](Ui<V> view) { return view->customMovement; });
  c.fn("SetCustomMovement", [](Ui<V> view, float x, float y) { view->customMovement = {x, y}; });

  w.fn("GetIsDragging", &V::isDragging);
  w.fn("canMoveHorizontally", &V::canMoveHorizontally).fn("shouldMoveHorizontally", &V::shouldMoveHorizontally);
  w.fn("canMoveVertically", &V::canMoveVertically).fn("shouldMoveVertically", &V::shouldMoveVertically);

  c.fn("MoveRelative", [](Ui<V> view, float x, float y, float z) { view->MoveRelative({x, y, z}); });
  // The last argument is accepted because scripts pass it, but it has no effect.
  c.fn("SetDragAmount", [](Ui<V> view, float x, float y, bool) { view->SetDragAmountAndUpdate(x, y); });
  // The types are spelled out to say which form is bound: three bools in, one bool out.
  w.fn<bool, V, bool, bool, bool>("RestrictWithinBounds", &V::RestrictWithinBounds);
  w.fn("ResetPosition", &V::ResetPosition).fn("InvalidateBounds", &V::InvalidateBounds);
  w.fn("DisableSpring", &V::DisableSpring);
  w.fn("CheckScrollbars", &V::CheckScrollbars).fn("UpdateScrollbars", &V::UpdateScrollbars);
  w.fn("UpdatePosition", &V::UpdatePosition).fn("OnScrollBar", &V::OnScrollBar);
  // Scripts can drive a view by hand with these. LateUpdate is their name for onLate.
  w.fn("Press", &V::Press).fn("Drag", &V::Drag).fn("Scroll", &V::Scroll).fn("LateUpdate", &V::onLate);
  // Adds to the same class, so scripts find settings and notifications in one table.
  describeNotifications(c);
}

struct UICenterOnChildBridge {};
void describe(LuaClass<UICenterOnChildBridge>& c) {
  c.name("luaBridge.UIBridge.UICenterOnChildBridge");
  Widgets<UICenterOnChild>(c).fn("SetEnable", &UICenterOnChild::setEnabled).fn("Recenter", &UICenterOnChild::Recenter);
}

struct UICenterOnSelectBridger {};
void describe(LuaClass<UICenterOnSelectBridger>& c) {
  c.name("luaBridge.UIBridge.UICenterOnSelectBridger");
  Widgets<UICenterOnSelect>(c).fn("OnSelect", &UICenterOnSelect::OnItemSelect);
  c.fn("StopSpring", [](int32_t findId, int32_t componentId) {
    requireInterface(findId);
    // Takes whatever component the id is bound to, so the node needs no UICenterOnSelect of its
    // own. Only the interface is checked; a component that isn't found is passed on as it is.
    UICenterOnSelect::StopSpring(uiDirectory().component(findId, componentId));
  });
}

}  // namespace

// Three classes with no base among them, so their order is free.
void bindScrollViewBridges(LuaState& lua) {
  bindLua<UIScrollViewBridge>(lua);
  bindLua<UICenterOnChildBridge>(lua);
  bindLua<UICenterOnSelectBridger>(lua);
}

}  // namespace client
