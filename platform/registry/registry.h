// The one class registry: templates, clones, messages by name, animation curves, scripts and tools all ask here.
//
// A class describes itself in one static function; name() is spelled exactly as stored data spell it:
//
//   void UISlider::describe(ClassOf<UISlider>& c) {
//     c.name("Varnel.CommonSystem.UICommon.Interaction.UISlider").base<UIProgressBar>();
//     c.save("mValue", &UISlider::mValue);                       // stored and cloned; private members too
//     c.open("value", &UISlider::value, &UISlider::setValue);    // for scripts, tools and animation curves
//     c.msg("OnPress", &UISlider::OnPress);                      // callable by name
//   }
//
// classOf<UISlider>() works everywhere without more. To be found by name, the class must also stand in its folder's
// list, which calls registerClass<UISlider>() at start.
#pragma once

#include <bit>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "platform/object/component.h"
#include "platform/registry/types.h"

namespace platform {

// Names of methods as numbers, the same for the whole run; for callers that send one message often.
int nameId(std::string_view name);
const std::string& nameOf(int id);

using AnyMethod = void (Object::*)();
using AnyFunction = void (*)();

// A stored member variable: `type` works on the bytes at `offset`.
struct Field {
  std::string name;
  uint32_t offset;
  const TypeInfo* type;
  bool open;  // scripts and tools may name it too
  void* in(void* object) const { return static_cast<char*>(object) + offset; }
  const void* in(const void* object) const { return static_cast<const char*>(object) + offset; }
};

// A value read and written through functions; read-only ones have no setter, static ones ignore `self`.
struct Property {
  std::string name;
  const TypeInfo* type;
  Value (*get)(void* self, const Property& p);
  void (*set)(void* self, const Property& p, const Value& value) = nullptr;
  std::shared_ptr<void> code;  // the functions
  bool isStatic = false;
};

// A function that can be called by name, on an instance or (static ones) without.
struct Method {
  std::string name;
  int id;
  std::vector<const TypeInfo*> arguments;
  const TypeInfo* result;                                              // none for void
  Value (*call)(void* self, const Method& m, const Value* arguments);  // as many as `arguments` says
  AnyMethod method = nullptr;
  AnyFunction function = nullptr;  // static ones
  std::shared_ptr<void> code;      // other methods: those of program objects, and functions that take the object
  bool overloaded = false;         // there are several of this name; calling it by reflection is an error
};

struct StaticVariable {
  std::string name;
  const TypeInfo* type;
  void* address;
  bool readOnly;
};

class ClassInfo {
 public:
  const std::string& name() const { return name_; }
  // The last part of the name, or what the class gives: "Label" names new objects.
  const std::string& shortName() const { return shortName_; }
  const std::vector<std::string>& aliases() const { return aliases_; }
  const ClassInfo* base() const { return lineage_.size() > 1 ? lineage_[lineage_.size() - 2] : nullptr; }
  bool isA(const ClassInfo& other) const {
    return other.depth() < lineage_.size() && lineage_[other.depth()] == &other;
  }
  bool isAbstract() const { return !make_; }
  bool isFoundOnly() const { return foundOnly_; }
  int order() const { return order_; }
  uint32_t hooks() const { return hooks_; }
  uint32_t size() const { return size_; }

  // A new instance, or nullptr for an abstract class. Engine objects only; components go through SceneObject::add.
  Object* make() const { return make_ ? make_() : nullptr; }
  // Program classes only: a default instance, or none for an abstract class.
  Value makeRecord() const { return makeRecord_ ? makeRecord_() : Value(); }

  // Everything includes what the bases describe, bases first, in the order described.
  const std::vector<const Field*>& fields() const { return fields_; }
  const std::vector<const Property*>& properties() const { return properties_; }
  const std::vector<const Method*>& methods() const { return methods_; }
  const std::vector<const StaticVariable*>& statics() const { return statics_; }
  const Field* field(std::string_view name) const;
  const Property* property(std::string_view name) const;
  const Method* method(std::string_view name) const { return method(nameId(name)); }
  const StaticVariable* staticVariable(std::string_view name) const;
  // Given to this class itself, or to one of its members by name; bases are not asked.
  bool hasMark(std::string_view mark, std::string_view member = "") const;
  // In constant time: messages use it.
  const Method* method(int nameId) const {
    for (size_t i = size_t(nameId);; ++i) {
      const Method* m = methodTable_[i & methodMask_];
      if (!m || m->id == nameId) return m;
    }
  }

 private:
  template <class T>
  friend class ClassOf;
  friend const ClassInfo* actualClass(const Value& value);
  size_t depth() const { return lineage_.size() - 1; }
  void inherit(const ClassInfo& base);
  void addField(Field f);
  void addProperty(Property p);
  void addMethod(Method m);
  void addStatic(StaticVariable v);
  // Builds the method table and makes the class known by its C++ type; throws when it has no name.
  void finish(const std::type_info& type);

  std::string name_, shortName_;
  std::vector<std::string> aliases_;
  std::vector<std::pair<std::string, std::string>> marks_;  // with their members
  std::vector<const ClassInfo*> lineage_;                   // from the root to this class
  std::vector<const Field*> fields_;
  std::vector<const Property*> properties_;
  std::vector<const Method*> methods_;
  std::vector<const StaticVariable*> statics_;
  std::vector<const Method*> methodTable_{nullptr};  // by id, open addressing
  size_t methodMask_ = 0;
  std::vector<std::shared_ptr<const void>> own_;  // keeps the entries above that this class described
  Object* (*make_)() = nullptr;
  Value (*makeRecord_)() = nullptr;
  const std::type_info& (*typeOfInstance_)(const void*) = nullptr;  // polymorphic program classes
  uint32_t hooks_ = 0, size_ = 0;
  int order_ = 0;
  bool foundOnly_ = false;
};

namespace detail {
// `method` is one, or a function that takes the object first.
template <class R, class... A, class Self, class F, size_t... I>
Value callMethod(Self& self, F method, const Value* args, std::index_sequence<I...>) {
  const auto call = [&]() -> R {
    if constexpr (std::is_member_function_pointer_v<F>)
      return (self.*method)(pass<A>(args[I])...);
    else
      return method(self, pass<A>(args[I])...);
  };
  if constexpr (std::is_void_v<R>) {
    call();
    return {};
  } else
    return boxResult<R>(call());
}
template <class R, class... A, size_t... I>
Value callFunction(R (*function)(A...), const Value* args, std::index_sequence<I...>) {
  if constexpr (std::is_void_v<R>) {
    function(pass<A>(args[I])...);
    return {};
  } else
    return boxResult<R>(function(pass<A>(args[I])...));
}
template <class R>
const TypeInfo* resultType() {
  if constexpr (std::is_void_v<R>)
    return nullptr;
  else
    return &typeOf<StoredAs<R>>();
}
// Fields and methods of a base are used on the address of the whole object, so the base must lie at its start.
template <class B, class T>
void checkBase() {
  alignas(T) static char place[sizeof(T)];
  T* whole = reinterpret_cast<T*>(place);
  if (static_cast<void*>(static_cast<B*>(whole)) != place)
    throw Error(std::string("the described base of a class must be its first: ") + typeid(T).name());
}
}  // namespace detail

// What describe() functions write with. Code is made per type and per signature, not per class.
template <class T>
class ClassOf {
  static constexpr bool isObject = std::is_base_of_v<Object, T>;
  using Root = std::conditional_t<isObject, Object, T>;  // what `self` pointers point to

 public:
  explicit ClassOf(ClassInfo& info) : info(info) {}

  ClassOf& name(const char* fullName) {
    info.name_ = fullName;
    if (info.shortName_.empty()) info.shortName_ = info.name_.substr(info.name_.rfind('.') + 1);
    return *this;
  }
  ClassOf& shortName(const char* name) {
    info.shortName_ = name;
    return *this;
  }
  ClassOf& alias(const char* name) {
    info.aliases_.push_back(name);
    return *this;
  }
  // Before any member. It must be the first of the class's C++ bases; methods of the others can be described all the
  // same.
  template <class B>
  ClassOf& base() {
    static_assert(std::is_base_of_v<B, T> && !std::is_same_v<B, T>);
    detail::checkBase<B, T>();
    info.inherit(classOf<B>());
    return *this;
  }
  // Place within each frame phase: lower numbers run earlier; 0 unless a class needs to come after others.
  ClassOf& order(int number) {
    info.order_ = number;
    return *this;
  }
  // A note for tools on the class or on a member, whatever it means to them.
  ClassOf& mark(const char* mark, const char* member = "") {
    info.marks_.emplace_back(mark, member);
    return *this;
  }
  // Adding one by its class name gives the one that is there instead.
  ClassOf& foundOnly() {
    info.foundOnly_ = true;
    return *this;
  }

  // A stored field: travels through templates, clones and JSON.
  template <class M, class C>
  ClassOf& save(const char* name, M C::* member) {
    return field(name, member, false);
  }
  // A public field that scripts, tools and animation curves may also name.
  template <class M, class C>
    requires(!std::is_function_v<M>)
  ClassOf& open(const char* name, M C::* member) {
    return field(name, member, true);
  }

  // A value behind functions, and a static one.
  template <class G, class C>
  ClassOf& open(const char* name, G (C::*get)() const) {
    return property<detail::StoredAs<G>>(name, static_cast<G (T::*)() const>(get), nullptr);
  }
  template <class G, class C, class R, class S, class D>
  ClassOf& open(const char* name, G (C::*get)() const, R (D::*set)(S)) {
    return property<detail::StoredAs<G>>(name, static_cast<G (T::*)() const>(get), static_cast<R (T::*)(S)>(set));
  }
  template <class G, class C, class R, class S, class D>
  ClassOf& open(const char* name, G (C::*get)(), R (D::*set)(S)) {
    return property<detail::StoredAs<G>>(name, static_cast<G (T::*)()>(get), static_cast<R (T::*)(S)>(set));
  }
  // The functions may also take the object first.
  template <class G, class C>
  ClassOf& open(const char* name, G (*get)(C&)) {
    return property<detail::StoredAs<G>>(name, get, nullptr);
  }
  template <class G, class C, class S, class D>
  ClassOf& open(const char* name, G (*get)(C&), void (*set)(D&, S)) {
    return property<detail::StoredAs<G>>(name, get, set);
  }
  template <class G>
  ClassOf& open(const char* name, G (*get)()) {
    return property<detail::StoredAs<G>>(name, get, nullptr);
  }
  template <class G, class S>
  ClassOf& open(const char* name, G (*get)(), void (*set)(S)) {
    return property<detail::StoredAs<G>>(name, get, set);
  }

  // A method that messages, scripts and tools may call by name; virtual ones stay virtual.
  template <class R, class C, class... A>
  ClassOf& msg(const char* name, R (C::*member)(A...)) {
    using Member = R (Root::*)(A...);
    Method m{.name = name,
             .id = nameId(name),
             .arguments = {&typeOf<detail::StoredAs<A>>()...},
             .result = detail::resultType<R>()};
    if constexpr (isObject) {
      m.method = reinterpret_cast<AnyMethod>(static_cast<Member>(static_cast<R (T::*)(A...)>(member)));
      m.call = [](void* self, const Method& me, const Value* args) {
        return detail::callMethod<R, A...>(*static_cast<Object*>(self), reinterpret_cast<Member>(me.method), args,
                                           std::index_sequence_for<A...>());
      };
    } else {
      m.code = std::make_shared<Member>(member);
      m.call = [](void* self, const Method& me, const Value* args) {
        return detail::callMethod<R, A...>(*static_cast<T*>(self), *static_cast<Member*>(me.code.get()), args,
                                           std::index_sequence_for<A...>());
      };
    }
    info.addMethod(std::move(m));
    return *this;
  }
  template <class R, class C, class... A>
  ClassOf& msg(const char* name, R (C::*member)(A...) const) {
    return msg(name, reinterpret_cast<R (C::*)(A...)>(member));
  }
  // A function that takes the object first becomes a method of it.
  template <class R, class C, class... A>
  ClassOf& msg(const char* name, R (*function)(C&, A...)) {
    using Function = R (*)(C&, A...);
    Method m{.name = name,
             .id = nameId(name),
             .arguments = {&typeOf<detail::StoredAs<A>>()...},
             .result = detail::resultType<R>()};
    m.code = std::make_shared<Function>(function);
    m.call = [](void* self, const Method& me, const Value* args) {
      return detail::callMethod<R, A...>(*cast(self), *static_cast<Function*>(me.code.get()), args,
                                         std::index_sequence_for<A...>());
    };
    info.addMethod(std::move(m));
    return *this;
  }

  // A static function and a static variable.
  template <class R, class... A>
  ClassOf& fn(const char* name, R (*function)(A...)) {
    Method m{.name = name,
             .id = nameId(name),
             .arguments = {&typeOf<detail::StoredAs<A>>()...},
             .result = detail::resultType<R>()};
    m.function = reinterpret_cast<AnyFunction>(function);
    m.call = [](void*, const Method& me, const Value* args) {
      return detail::callFunction(reinterpret_cast<R (*)(A...)>(me.function), args, std::index_sequence_for<A...>());
    };
    info.addMethod(std::move(m));
    return *this;
  }
  template <class V>
  ClassOf& var(const char* name, V* variable) {
    info.addStatic(
        {name, &typeOf<std::remove_const_t<V>>(), const_cast<std::remove_const_t<V>*>(variable), std::is_const_v<V>});
    return *this;
  }

  ClassInfo& info;

  static const ClassInfo& build() {
    static ClassInfo info;
    info.lineage_ = {&info};
    info.size_ = sizeof(T);
    if constexpr (std::is_base_of_v<Component, T>) info.hooks_ = hooks::of<T>();
    if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
      if constexpr (isObject)
        info.make_ = []() -> Object* { return create<T>(); };
      else
        info.makeRecord_ = []() -> Value { return std::make_shared<T>(); };
    }
    if constexpr (!isObject && std::is_polymorphic_v<T>)
      info.typeOfInstance_ = [](const void* self) -> const std::type_info& {
        return typeid(*static_cast<const T*>(self));
      };
    ClassOf<T> c(info);
    T::describe(c);
    info.finish(typeid(T));
    return info;
  }

 private:
  template <class M, class C>
  ClassOf& field(const char* name, M C::* member, bool open) {
    M T::* own = member;  // adjusts for the base; the bits are the offset
    info.addField({name, uint32_t(std::bit_cast<ptrdiff_t>(own)), &typeOf<M>(), open});
    return *this;
  }
  template <class V, class G, class S>
  ClassOf& property(const char* name, G get, S set) {
    struct Code {
      G get;
      S set;
    };
    Property p{.name = name, .type = &typeOf<V>(), .code = std::make_shared<Code>(get, set)};
    p.isStatic = std::is_invocable_v<G>;
    p.get = [](void* self, const Property& me) { return read(self, static_cast<Code*>(me.code.get())->get); };
    if constexpr (!std::is_null_pointer_v<S>)
      p.set = [](void* self, const Property& me, const Value& v) {
        write(self, static_cast<Code*>(me.code.get())->set, v);
      };
    info.addProperty(std::move(p));
    return *this;
  }
  template <class G>
  static Value read(void* self, G (T::*get)() const) {
    return detail::boxResult<G>((cast(self)->*get)());
  }
  template <class G>
  static Value read(void* self, G (T::*get)()) {
    return detail::boxResult<G>((cast(self)->*get)());
  }
  template <class G, class C>
  static Value read(void* self, G (*get)(C&)) {
    return detail::boxResult<G>(get(*cast(self)));
  }
  template <class G>
  static Value read(void*, G (*get)()) {
    return detail::boxResult<G>(get());
  }
  template <class R, class S>
  static void write(void* self, R (T::*set)(S), const Value& v) {
    (cast(self)->*set)(detail::pass<S>(v));
  }
  template <class C, class S>
  static void write(void* self, void (*set)(C&, S), const Value& v) {
    set(*cast(self), detail::pass<S>(v));
  }
  template <class S>
  static void write(void*, void (*set)(S), const Value& v) {
    set(detail::pass<S>(v));
  }
  static T* cast(void* self) { return static_cast<T*>(static_cast<Root*>(self)); }
};

// The description of a class, made at the first question. T must declare its own describe(). Files that don't include
// this one link to it, so it is never optimised away.
template <class T>
[[gnu::used]] const ClassInfo& classOf() {
  static const ClassInfo& info = ClassOf<T>::build();
  return info;
}

template <class T>
bool Object::is() const {
  return class_->isA(classOf<T>());
}

// The object when it is of class T, else nullptr.
template <class T>
T* as(Object* object) {
  return object && object->is<T>() ? static_cast<T*>(object) : nullptr;
}

// Makes a class findable by its name and aliases. Throws when a name is taken by another class.
void registerClass(const ClassInfo& info);
template <class T>
void registerClass() {
  registerClass(classOf<T>());
}

// By exact name or alias; nullptr when unknown.
const ClassInfo* findClass(std::string_view name);
// The same, letters in any case.
const ClassInfo* findClassAnyCase(std::string_view name);
const std::vector<const ClassInfo*>& allClasses();

// The class that a boxed engine or program object was made as, not the one it was boxed as; nullptr when it has none.
const ClassInfo* actualClass(const Value& value);

}  // namespace platform
