/*
 * Connects scripts to widget events and turns pairs of interface and component ids into widgets or
 * scene nodes. bindWidgetEvents registers an add and a remove function that share one EventHook;
 * when a script calls them, addHook and removeHook get it back from the function's code pointer
 * and change the widget's event list. UiAddress looks its ids up in the one UiDirectory, and its
 * Guard decides which failures give null and which throw.
 */
#include "luabridge/Widgets.h"

#include "engine/lua/CallBackManager.h"
#include "ui/base/EventDelegate.h"

namespace client {

namespace {

struct EventHook : WidgetDemand {
  WidgetEvents list;
  EventCallback handler;  // equal only to its copies: each hook has an entry of its own in a list
};

// The cast is unchecked: only functions registered with an EventHook as their code may run addHook
// or removeHook.
const EventHook& hookOf(const detail::LuaFunctionInfo& f) { return *static_cast<const EventHook*>(f.code.get()); }

int addHook(const detail::LuaContext& c, const detail::LuaFunctionInfo& f) {
  const auto run = [&hook = hookOf(f)](Component& widget, int32_t callbackId) {
    EventDelegate::AddCallShot(widget.*hook.list, hook.handler, callbackId);
  };
  // The script's second argument is required by the count but not read; the callback id is the
  // third.
  return detail::LuaInvocation<void, DemandedWidget, int32_t>{c, run, WidgetCalls::Target(c, 1), LuaArg<int32_t>(c, 3)}
      .results;
}

int removeHook(const detail::LuaContext& c, const detail::LuaFunctionInfo& f) {
  const auto run = [&hook = hookOf(f)](Component& widget) {
    // No callback id is needed, because the handler alone identifies the entry.
    EventDelegate::RemoveCall(widget.*hook.list, hook.handler);
  };
  return detail::LuaInvocation<void, DemandedWidget>{c, run, WidgetCalls::Target(c, 1)}.results;
}

}  // namespace

void bindWidgetEvents(detail::LuaBinding& binding, const char* addName, const char* removeName, const ClassInfo& type,
                      WidgetEvents list, Unhook unhook) {
  // One hook serves both functions. With a hook each, the handlers would never be equal, and
  // removing would find nothing.
  const auto hook = std::make_shared<const EventHook>(EventHook{
      {&type, Guard::None}, list, [](int32_t callbackId) { CallBackManager::CallEventCallback(callbackId); }});
  const int toRemove = unhook == Unhook::Plain ? 2 : 3;
  binding.add({.name = addName,
               .least = 3,
               .most = 3,
               .run = &addHook,
               .code = hook,
               .parameters = &typeid(void(DemandedWidget, int32_t)),
               .subject = &type});
  binding.add({.name = removeName,
               .least = toRemove,
               .most = toRemove,
               .run = &removeHook,
               .code = hook,
               .parameters = &typeid(void(DemandedWidget, Skip)),
               .subject = &type});
}

UiDirectory& uiDirectory() {
  static UiDirectory directory;
  return directory;
}

void requireInterface(int32_t findId) {
  if (!uiDirectory().exists(findId)) throw NullReference("there is no interface " + std::to_string(findId));
}

std::string UiAddress::text() const { return std::to_string(findId) + ", " + std::to_string(componentId); }

Component* UiAddress::widget(const ClassInfo& demanded, Guard guard) const {
  if (!uiDirectory().exists(findId)) {
    // Every guard except None accepts a missing interface, but only Both also accepts a missing
    // part or one of the wrong type.
    if (guard != Guard::None) return nullptr;
    throw NullReference("there is no interface " + text());
  }
  Component* part = uiDirectory().component(findId, componentId);
  if (part && part->classInfo().isA(demanded)) return part;
  if (guard == Guard::Both) return nullptr;
  throw NullReference(part ? text() + " is a " + part->classInfo().name() + ", no " + demanded.name()
                           : "there is no part " + text());
}

SceneObject* UiAddress::node(RootIds roots, Guard guard) const {
  // 0 and -1 always mean the root. A componentId of -5 does so only with BelowOne; otherwise it is
  // looked up as a node.
  const bool isRoot = componentId == 0 || componentId == -1 || (roots == RootIds::BelowOne && componentId < 1);
  SceneObject* found = isRoot ? uiDirectory().root(findId) : uiDirectory().node(findId, componentId);
  if (found || guard == Guard::Both) return found;
  // The interface is checked only after the search has failed, to tell the two cases apart: a
  // missing node throws for every guard but Both, a missing interface only for None.
  if (uiDirectory().exists(findId)) throw NullReference("there is no node " + text());
  if (guard == Guard::None) throw NullReference("there is no interface " + text());
  return nullptr;
}

}  // namespace client
