// Grids, and the controls that make their items of a template. Scripts give a count and are told the items' find ids.
#include "engine/lua/CallBackManager.h"
#include "luabridge/Widgets.h"
#include "platform/base/log.h"
#include "platform/object/transform.h"
#include "ui/lists/items/MyReusableGrid.h"
#include "ui/lists/items/MyUIGrid.h"
#include "ui/lists/items/MyUITable.h"
#include "ui/tweens/TweenKinds.h"

namespace client {

namespace {

// Bound for plain grids, and also the base from which the two MyUIGrid bridges below take their
// functions.
struct UIGridBridge {};
void describe(LuaClass<UIGridBridge>& c) {
  c.name("luaBridge.UIBridge.UIGridBridge");
  Widgets<UIGrid> w(c);
  w.rw("cellWidth", &UIGrid::cellWidth).rw("cellHeight", &UIGrid::cellHeight).fn("Reposition", &UIGrid::Reposition);
  // Scripts give the pivot as the number of an ePivot.
  c.fn("pivotSet", [](Ui<UIGrid> grid, int32_t pivot) { grid->pivot = UIEnum::IntToType<ePivot>(pivot); });
}

// --- Fading and moving single items

using ItemNode = Node<RootIds::BelowOne>;

int32_t moveEndCallId = 0;  // one for all items: the last that was given
// Reads the id when the move ends, not when it began: after moves started with ids 3 and then 4,
// both ends call 4. The argument is not used.
void onMoveEnd(int32_t) { CallBackManager::CallOnFinished(moveEndCallId); }

// Items keep their tweens, so this one may have run before or still be running. The new ends are
// therefore set first, then it is rewound to its start and played.
template <class Tween, class V>
Tween& play(Tween& tween, float duration, V from, V to) {
  tween.duration = duration;
  tween.from = from;
  tween.to = to;
  tween.Rewind(true);
  tween.PlayForward();
  return tween;
}

// Starts from full alpha whatever the item shows at the moment. ResetItemTween brings it back.
void StartHideItem(ItemNode item, float duration) { play(item->findOrAdd<TweenAlpha>(), duration, 1.f, 0.f); }

void StartMoveItem(ItemNode item, float duration, float tx, float ty, int32_t callId) {
  TweenPosition& tween = item->findOrAdd<TweenPosition>();
  // A negative id asks for no report: no handler is added and moveEndCallId stays as it was.
  if (callId >= 0) {
    moveEndCallId = callId;
    tween.AddOnFinished(bind<&onMoveEnd>(), 1);  // before it plays: without a duration it ends at once
  }
  // Goes from where the item is now to the target, both in local coordinates; the z always ends at
  // 0.
  play(tween, duration, item->transform().localPosition(), Vec3(tx, ty, 0));
}

void ResetItemTween(ItemNode item) {
  // Only stops the move; the item stays where it had got to.
  if (auto* move = item->get<TweenPosition>()) move->setEnabled(false);
  // A tween from 1 to 1 with a tiny duration: its purpose is to put full alpha back after
  // StartHideItem. An item that never had a fade gets none.
  if (auto* fade = item->get<TweenAlpha>()) play(*fade, 0.001f, 1.f, 1.f);
}

// --- The list controls

struct MyUIGridBridge {};
void describe(LuaClass<MyUIGridBridge>& c) {
  using G = MyUIGrid;
  c.name("luaBridge.UIBridge.MyUIGridBridge").base<UIGridBridge>();
  Widgets<G> w(c);
  w.fn("SetItemLoadPath", &G::setItemLoadPath).fn("SetData", &G::SetData).fn("DoRefresh", &G::Refresh);
  w.fn("DoClear", &G::Clear).fn("ClearForRes", &G::ClearForRes).fn("DoOnDestroy", &G::OnResDestroy, Guard::Find);

  // Scripts can read the arrangement, as a number, but not set it.
  c.fn("arrangement", [](Ui<G> grid) { return int32_t(grid->arrangement); });
  w.rw("GetMaxPerLine", "SetMaxPerLine", &G::maxPerLine).rw("customSetPos", "customSetPos_set", &G::customSetPos);
  w.fn("CallReposition", &G::CallReposition).fn("ConstrainWithinPanel", &G::ConstrainWithinPanel);
  c.fn("SetContainer", [](int32_t findId, int32_t componentId, int32_t, int32_t) {
    requireInterface(findId);
    uiDirectory().component(findId, componentId);  // logs an id that isn't bound
  });

  w.rw("GetIsMoveTween", "SetIsMoveTween", &G::isMoveTween).fn("DoPosInteger", &G::SetPosInteger);
  w.rw("GetJustOneMoveTween", "SetJustOneMoveTween", &G::isJustOneMoveTween);
  c.fn("StartHideItem", &StartHideItem).fn("StartMoveItem", &StartMoveItem).fn("ResetItemTween", &ResetItemTween);
}

struct MyUIGridExBridge {};
void describe(LuaClass<MyUIGridExBridge>& c) {
  c.name("luaBridge.UIBridge.MyUIGridExBridge").base<MyUIGridBridge>();
  Widgets<MyUIGridEx> w(c);
  // The second needs a name of its own, because DoOnDestroy is inherited from MyUIGridBridge,
  // where it is bound through MyUIGrid.
  w.fn("SetOnceInitCount", &MyUIGridEx::SetOnceInitCount).fn("DoOnDestroyEx", &MyUIGridEx::OnResDestroy, Guard::Find);
}

// What goes wrong is logged, and the script goes on.
template <class F>
void orLog(const char* what, UiMay<MyUITable> table, F work) {
  try {
    // Thrown inside the try, so a missing table ends in the same log entry as work that fails.
    if (!table) throw NullReference("there is no such table");
    work();
  } catch (const std::exception& e) {
    logException(what, e);
  }
}

struct MyUITableBridge {};
void describe(LuaClass<MyUITableBridge>& c) {
  using T = MyUITable;
  c.name("luaBridge.UIBridge.MyUITableBridge");
  Widgets<T> w(c);
  w.fn("SetItemLoadPath", &T::setItemLoadPath);
  // Takes a table that may be missing, since orLog does the check. The work runs only after that
  // check, so it may use the table without asking again.
  c.fn("SetData", [](UiMay<T> table, int32_t callbackId, int32_t len) {
    orLog("MyUITableBridge.SetData", table, [&] { table->SetData(callbackId, len); });
  });
  c.fn("DoRefresh", [](UiMay<T> table) { orLog("MyUITableBridge.DoRefresh", table, [&] { table->Refresh(); }); });
  w.fn("DoClear", &T::Clear).fn("DoOnDestroy", &T::OnResDestroy, Guard::Find);

  w.fn("Reposition", &T::Reposition).fn("GetTableSize", &T::GetTableSize);
  w.fn("GetXOffset", &T::xOffset).fn("GetYOffset", &T::yOffset);
  // Written straight to the field; the layout isn't asked for here, so a script that wants it at
  // once calls Reposition.
  c.fn("SetHideInactive", [](Ui<T> table, bool hide) { table->hideInactive = hide; });
  w.rw("GetIsMoveTween", "SetIsMoveTween", &T::isMoveTween).fn("DoPosInteger", &T::SetPosInteger);
}

struct MyReusableGridBridge {};
void describe(LuaClass<MyReusableGridBridge>& c) {
  using G = MyReusableGrid;
  c.name("luaBridge.UIBridge.MyReusableGridBridge");
  Widgets<G> w(c);
  w.fn("SetItemLoadPath", &G::SetItemLoadPath);
  c.fn("SetData", [](Ui<G, Guard::Both> grid, int32_t count, int32_t loadCompleteId, int32_t showId, int32_t hideId) {
    // The ids go in before the data, so that whatever SetData loads or shows already reports to
    // the new callbacks.
    grid->SetCallBackIds(loadCompleteId, showId, hideId);
    grid->SetData(count);
  });
  w.fn("AddSomeData", &G::AddSomeData, Guard::Both).fn("DeleteSomeData", &G::DeleteSomeData, Guard::Both);
  w.fn("ScrollTo", &G::ScrollTo, Guard::Both);
  w.fn("OnClear", &G::Clear, Guard::Both).fn("DoOnDestroy", &G::OnResDestroy, Guard::Both);
}

}  // namespace

// Each base is bound before the class that names it: UIGridBridge, then MyUIGridBridge, then
// MyUIGridExBridge.
void bindListControlBridges(LuaState& lua) {
  bindLua<UIGridBridge>(lua);
  bindLua<MyUIGridBridge>(lua);
  bindLua<MyUIGridExBridge>(lua);
  bindLua<MyUITableBridge>(lua);
  bindLua<MyReusableGridBridge>(lua);
}

}  // namespace client
