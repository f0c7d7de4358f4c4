// The scripts' progress bars, sliders and scroll bars.
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "luabridge/Bridges.h"
#include "luabridge/Widgets.h"
#include "ui/controls/UIScrollBar.h"

namespace client {
namespace {

// The registering and the removing function below bind this same function, so both name one
// handler; the id alone tells which script callback runs.
void reportDragFinished(int32_t callbackId) { CallBackManager::CallOnDragFinishedNotification(callbackId); }

struct UIProgressBarBridge {};
void describe(LuaClass<UIProgressBarBridge>& c) {
  using B = UIProgressBar;
  c.name("luaBridge.UIBridge.UIProgressBarBridge");
  Widgets<B> w(c);
  w.rw("GetNumberOfSteps", "SetNumberOfSteps", &B::numberOfSteps);
  w.rw("GetFillDirection", "SetFillDirection", &B::fillDirection, &B::setFillDirection);
  w.rw("GetValue", "SetValue", &B::Value, &B::setValue).fn("Set", &B::Set);
  w.rw("GetAlpha", "SetAlpha", &B::alpha, &B::setAlpha);
  w.fn("Start", &B::onStarted).fn("Update", &B::onLate).fn("ForceUpdate", &B::ForceUpdate);
  c.fn("OnPan", [](Ui<B> bar, float x, float y) { bar->OnPan({x, y}); });

  // RemoveEventHandler takes a callback id after the two numbers and ignores it, as
  // RemoveonDragFinished does.
  w.events("AddEventHandler", "RemoveEventHandler", &B::onChange, Unhook::WithIgnoredId);
  c.fn("RegistonDragFinished", [](Ui<B> bar, int32_t callbackId) {
    // The handler gets an id and no bar, so the id is kept in this static table under the bar's
    // scene object. It is stored before the handler is registered, so that no drag ends with a
    // handler but no id.
    B::s_DicProgressFiniish.set(bar->object(), callbackId);
    bar->RegistonDragFinished(bind<&reportDragFinished>());
  });
  c.fn("RemoveonDragFinished", [](Ui<B> bar, int32_t) {
    // The reverse order: first the handler goes, then the id. The scene object finds the entry, so
    // the id passed in isn't needed.
    bar->RemoveonDragFinished(bind<&reportDragFinished>());
    B::s_DicProgressFiniish.remove(bar->object());
  });
  // Needs no living bar: the first two numbers are dropped and the callback is called by its id.
  c.fn("CallonDragFinished", [](int32_t, int32_t, int32_t callbackId) {
    CsCallLuaMgr::LuaCallBackMgrCallOnDragFinishedNotification(callbackId);
  });
}

struct UISliderBridge {};
void describe(LuaClass<UISliderBridge>& c) {
  using S = UISlider;
  c.name("luaBridge.UIBridge.UISliderBridge");
  Widgets<S> w(c);
  w.rw("GetSliderValue", "SetSliderValue", &S::sliderValue, &S::setSliderValue);
  w.fn("isColliderEnabled", &S::isColliderEnabled).fn("GetInverted", &S::inverted);
  // Ui<S> still demands a slider, so wrong numbers are an error here although the value is
  // dropped.
  c.fn("SetInverted", [](Ui<S>, bool) {});  // the fill direction decides
}

struct UIScrollBarBridge {};
void describe(LuaClass<UIScrollBarBridge>& c) {
  using B = UIScrollBar;
  c.name("luaBridge.UIBridge.UIScrollBarBridge");
  Widgets<B> w(c);
  w.rw("GetScrollValue", "SetScrollValue", &B::scrollValue, &B::setScrollValue);
  w.rw("GetBarSize", "SetBarSize", &B::barSize, &B::setBarSize).fn("ForceUpdate", &B::ForceUpdate);
}

}  // namespace

void bindBarBridges(LuaState& lua) {
  bindLua<UIProgressBarBridge>(lua);
  bindLua<UISliderBridge>(lua);
  bindLua<UIScrollBarBridge>(lua);
}

}  // namespace client
