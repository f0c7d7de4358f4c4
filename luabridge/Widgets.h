// Bridge functions on widgets. Scripts hold no widget: they name one by two numbers, the find id of a loaded interface
// and the component id of a part of it.
//
//   void describe(LuaClass<UITextureBridge>& c) {
//     c.name("luaBridge.UIBridge.UITextureBridge");
//     Widgets<UITexture> w(c);                                // the class that a part must be of
//     // fixedAspect(findId, componentId) and fixedAspectSet(findId, componentId, value); or both names in full
//     w.rw("fixedAspect", &UITexture::fixedAspect, &UITexture::setFixedAspect);
//     w.rw("GetGroup", "SetGroup", &UITexture::group, &UITexture::setGroup);
//     w.rw("manualWidth", &UITexture::manualWidth);           // a public field
//     w.rw("GetDepth", "SetDepth", &UITexture::depth, {.get = Guard::Both, .set = Guard::Find});
//     w.fn("widthSet", &UITexture::setWidth, Guard::Find);    // what happens without a target
//     w.fn("MakePixelPerfect", &UITexture::MakePixelPerfect);
//     w.events("AddEventHandler", "RemoveEventHandler", &UITexture::onLoaded);   // an EventDelegateList
//     c.fn("Play", [](Ui<UITweener> t, Opt<bool, true> forward) { t->Play(forward); });
//     c.fn("SetLayer", [](Node<> node, int layer) { node->setLayer(layer); });
//   }
//
// The demanded class is named, never taken from the member: a sprite must not pass where a texture is wanted just
// because both inherit the member.
#pragma once

#include "core/Platform.h"
#include "platform/lua/bind.h"
#include "platform/object/scene_object.h"

namespace client {

// Where interfaces and their parts are found; whoever keeps the interfaces fills it at start. All log what they log.
struct UiDirectory {
  Delegate<bool(int32_t findId)> exists;  // a living interface
  Delegate<Component*(int32_t findId, int32_t componentId)> component;
  Delegate<SceneObject*(int32_t findId, int32_t componentId)> node;
  Delegate<SceneObject*(int32_t findId)> root;
};
UiDirectory& uiDirectory();
// For functions that take the two numbers themselves: throws unless the interface lives.
void requireInterface(int32_t findId);

// What happens without a target: an error in the script, or a quiet return with no or a zero result.
enum class Guard {
  None,  // always an error
  Find,  // quiet when the interface is gone
  Both,  // quiet also when it has no such part, or one of another class
};

// The guards of a getter and its setter; a single one is the setter's.
struct Guards {
  Guard get = Guard::None, set = Guard::None;
};

// What the function that removes an event hook takes after the two numbers.
enum class Unhook { Plain, WithIgnoredId };

// Component ids that mean the root node of the interface.
enum class RootIds { ZeroOrMinusOne, BelowOne };

// --- Parameters; each takes two numbers

template <class W, Guard guard = Guard::None>
struct Ui {
  W* widget;
  W* operator->() const { return widget; }
  W& operator*() const { return *widget; }
};
// Empty when there is none.
template <class W>
struct UiMay : Ui<W> {
  explicit operator bool() const { return this->widget != nullptr; }
};
template <RootIds roots = RootIds::ZeroOrMinusOne, Guard guard = Guard::None>
struct Node {
  SceneObject* object;
  SceneObject* operator->() const { return object; }
  SceneObject& operator*() const { return *object; }
};
template <RootIds roots = RootIds::ZeroOrMinusOne>
struct NodeMay : Node<roots> {
  explicit operator bool() const { return this->object != nullptr; }
};

// The two numbers, and what they name.
struct UiAddress {
  static constexpr int least = 2, most = 2;
  int32_t findId, componentId;
  UiAddress(const detail::LuaContext& c, int at)
      : findId(readLua<int32_t>(c, at)), componentId(readLua<int32_t>(c, at + 1)) {}
  void done() {}

  // nullptr for a quiet return; throws where the guard does not help.
  Component* widget(const ClassInfo& demanded, Guard guard) const;
  SceneObject* node(RootIds roots, Guard guard) const;

 private:
  std::string text() const;
};

// What a registered member works on: stands at the beginning of its function's `code`.
struct WidgetDemand {
  const ClassInfo* type;
  Guard guard;
};
struct DemandedWidget {};

template <class R, class... A>
struct WidgetMethod : WidgetDemand {
  R (Component::*method)(A...);
};
template <class V>
struct WidgetField : WidgetDemand {
  V Component::* field;
};

}  // namespace client

namespace platform {

template <class W, client::Guard guard>
struct LuaArg<client::Ui<W, guard>> : client::UiAddress {
  using UiAddress::UiAddress;
  W* found = nullptr;
  bool find() { return (found = static_cast<W*>(widget(classOf<W>(), guard))) != nullptr; }
  client::Ui<W, guard> get() { return {found}; }
};

template <class W>
struct LuaArg<client::UiMay<W>> : client::UiAddress {
  using UiAddress::UiAddress;
  W* found = nullptr;
  bool find() {
    found = static_cast<W*>(widget(classOf<W>(), client::Guard::Both));
    return true;
  }
  client::UiMay<W> get() { return {{found}}; }
};

template <client::RootIds roots>
struct LuaArg<client::NodeMay<roots>> : client::UiAddress {
  using UiAddress::UiAddress;
  SceneObject* found = nullptr;
  bool find() {
    found = node(roots, client::Guard::Both);
    return true;
  }
  client::NodeMay<roots> get() { return {{found}}; }
};

template <client::RootIds roots, client::Guard guard>
struct LuaArg<client::Node<roots, guard>> : client::UiAddress {
  using UiAddress::UiAddress;
  SceneObject* found = nullptr;
  bool find() { return (found = node(roots, guard)) != nullptr; }
  client::Node<roots, guard> get() { return {found}; }
};

template <>
struct LuaArg<client::DemandedWidget> : client::UiAddress {
  const client::WidgetDemand& demand;
  Component* found = nullptr;
  LuaArg(const detail::LuaContext& c, int at)
      : UiAddress(c, at), demand(*static_cast<const client::WidgetDemand*>(c.function->code.get())) {}
  bool find() { return (found = widget(*demand.type, demand.guard)) != nullptr; }
  Component& get() { return *found; }
};

}  // namespace platform

namespace client {

// What scripts call for a member: made per signature, not per widget class.
struct WidgetCalls {
  using Context = detail::LuaContext;
  using Function = detail::LuaFunctionInfo;
  using Target = LuaArg<DemandedWidget>;

  template <class R, class... A, size_t... I>
  static int call(const Context& c, const WidgetMethod<R, A...>& m, std::index_sequence<I...>) {
    const auto run = [&m](Component& widget, A... arguments) -> R {
      return (widget.*m.method)(std::forward<A>(arguments)...);
    };
    return detail::LuaInvocation<R, DemandedWidget, A...>{c, run, Target(c, 1),
                                                          LuaArg<A>(c, 2 + detail::luaPlace<A...>(I))...}
        .results;
  }
  template <class R, class... A>
  static int call(const Context& c, const Function& f) {
    return call(c, *static_cast<const WidgetMethod<R, A...>*>(f.code.get()), std::index_sequence_for<A...>());
  }
  template <class V>
  static int read(const Context& c, const Function& f) {
    const auto& m = *static_cast<const WidgetField<V>*>(f.code.get());
    return detail::LuaInvocation<V, DemandedWidget>{c, [&m](Component& widget) { return widget.*m.field; },
                                                    Target(c, 1)}
        .results;
  }
  template <class V>
  static int write(const Context& c, const Function& f) {
    const auto& m = *static_cast<const WidgetField<V>*>(f.code.get());
    return detail::LuaInvocation<void, DemandedWidget, V>{
        c, [&m](Component& widget, V v) { widget.*m.field = std::move(v); }, Target(c, 1), LuaArg<V>(c, 3)}
        .results;
  }
};

class EventDelegate;
using WidgetEvents = std::vector<std::shared_ptr<EventDelegate>> Component::*;
void bindWidgetEvents(detail::LuaBinding& binding, const char* addName, const char* removeName, const ClassInfo& type,
                      WidgetEvents list, Unhook unhook);

// Binds members of the widget class W.
template <class W>
class Widgets {
 public:
  template <class T>
  explicit Widgets(LuaClass<T>& c) : binding_(c.binding) {}

  template <class R, class C, class... A>
  Widgets& fn(const char* name, R (C::*method)(A...), Guard guard = Guard::None) {
    auto any = static_cast<R (Component::*)(A...)>(static_cast<R (W::*)(A...)>(method));
    return add<A...>(name, WidgetMethod<R, A...>{{&classOf<W>(), guard}, any}, &WidgetCalls::call<R, A...>,
                     2 + (LuaArg<A>::least + ... + 0), 2 + (LuaArg<A>::most + ... + 0));
  }
  template <class R, class C, class... A>
  Widgets& fn(const char* name, R (C::*method)(A...) const, Guard guard = Guard::None) {
    return fn(name, reinterpret_cast<R (C::*)(A...)>(method), guard);
  }

  template <class G, class S>
    requires(std::is_member_function_pointer_v<G>)
  Widgets& rw(const char* getName, const char* setName, G get, S set, Guards guards = {}) {
    return fn(getName, get, guards.get).fn(setName, set, guards.set);
  }
  template <class V, class C>
    requires(!std::is_function_v<V>)
  Widgets& rw(const char* getName, const char* setName, V C::* field, Guards guards = {}) {
    auto any = static_cast<V Component::*>(static_cast<V W::*>(field));
    add(getName, WidgetField<V>{{&classOf<W>(), guards.get}, any}, &WidgetCalls::read<V>, 2, 2);
    return add<V>(setName, WidgetField<V>{{&classOf<W>(), guards.set}, any}, &WidgetCalls::write<V>, 3, 3);
  }
  // The same with the setter's guard alone.
  template <class G, class S>
  Widgets& rw(const char* getName, const char* setName, G get, S set, Guard setGuard) {
    return rw(getName, setName, get, set, Guards{.set = setGuard});
  }
  template <class V, class C>
  Widgets& rw(const char* getName, const char* setName, V C::* field, Guard setGuard) {
    return rw(getName, setName, field, Guards{.set = setGuard});
  }
  // The same with the names `name` and `nameSet`.
  template <class G, class S, class Guarded = Guards>
    requires(std::is_member_function_pointer_v<G>)
  Widgets& rw(const char* name, G get, S set, Guarded guards = {}) {
    return rw(name, (std::string(name) + "Set").c_str(), get, set, guards);
  }
  template <class V, class C, class Guarded = Guards>
    requires(!std::is_function_v<V>)
  Widgets& rw(const char* name, V C::* field, Guarded guards = {}) {
    return rw(name, (std::string(name) + "Set").c_str(), field, guards);
  }

  // addName(findId, componentId, callbackId) has each run of the list reported to the scripts under that id, until
  // removeName(findId, componentId). A second hook from the same pair of functions changes nothing: the first id stays.
  template <class C>
  Widgets& events(const char* addName, const char* removeName, std::vector<std::shared_ptr<EventDelegate>> C::* list,
                  Unhook unhook = Unhook::Plain) {
    std::vector<std::shared_ptr<EventDelegate>> W::* own = list;
    bindWidgetEvents(binding_, addName, removeName, classOf<W>(), static_cast<WidgetEvents>(own), unhook);
    return *this;
  }

 private:
  template <class... A, class Code>
  Widgets& add(const char* name, Code code, int (*run)(const detail::LuaContext&, const detail::LuaFunctionInfo&),
               int least, int most) {
    binding_.add({.name = name,
                  .least = least,
                  .most = most,
                  .run = run,
                  .code = std::make_shared<const Code>(code),
                  .parameters = &typeid(void(DemandedWidget, A...)),
                  .subject = code.type});
    return *this;
  }

  detail::LuaBinding& binding_;
};

}  // namespace client
