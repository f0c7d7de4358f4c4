// Events of several kinds of widget for the scripts, beside the hooks of the widgets' own bridges.
#include "engine/lua/CallBackManager.h"
#include "luabridge/Widgets.h"
#include "luabridge/widgets/Bridges.h"
#include "ui/controls/UIToggle.h"
#include "ui/text/input/UIInput.h"
#include "ui/tweens/UIPlayOnEvent.h"

namespace client {
namespace {

struct EventDelegateBridge {};

void report(int32_t callbackId) { CallBackManager::CallEventCallback(callbackId); }

// `ids` keeps the latest callback id of a node, the list the first.
template <class W, auto list, CallbackIds& ids>
void hook(LuaClass<EventDelegateBridge>& c, const char* addName, const char* removeName) {
  c.fn(addName, [](Ui<W> widget, int32_t callbackId) {
    ids.set(widget->object(), callbackId);
    EventDelegate::AddCallShot((*widget).*list, bind<&report>(), callbackId);
  });
  c.fn(removeName, [](Ui<W> widget) {
    ids.remove(widget->object());
    EventDelegate::RemoveCall((*widget).*list, bind<&report>());
  });
}

void describe(LuaClass<EventDelegateBridge>& c) {
  using Ids = StreamDataBehaviour;
  c.name("luaBridge.UIBridge.EventDelegateBridge");
  hook<UIPlayAnimation, &UIPlayAnimation::onFinished, Ids::s_DicFinish>(c, "AddEventToFinishedHandler",
                                                                        "RemoveEventFromFinishedHandler");
  hook<UIToggle, &UIToggle::onChange, Ids::s_DicCheckChange>(c, "AddEventToChangeHandler",
                                                             "RemoveEventFromChangeHandler");
  hook<UIInput, &UIInput::onChange, Ids::s_DicCheckChange>(c, "AddEventInputChangeHandler",
                                                           "RemoveEventInputChangeHandler");
}

}  // namespace

void bindEventDelegateBridge(LuaState& lua) { bindLua<EventDelegateBridge>(lua); }

}  // namespace client
