/*
 * Keeps the descriptions of classes and finds them by C++ type, by name or by an object. While a
 * class is being described, inherit() copies the entries of its base, the add functions replace or
 * append entries through keep(), and finish() then builds the method table and enters the class by
 * its type. Being found by name takes the separate step of registerClass(). The tables are shared
 * by the whole program.
 */
#include "platform/registry/registry.h"

#include <algorithm>
#include <typeindex>
#include <unordered_map>

#include "platform/base/name_table.h"
#include "platform/base/text.h"

namespace platform {

namespace {

NameTable& names() {
  static NameTable n;
  return n;
}

struct Classes {
  std::unordered_map<std::type_index, const ClassInfo*> byType;  // every class ever asked for
  std::unordered_map<std::string, const ClassInfo*> byName, byLowerName;
  std::vector<const ClassInfo*> all;
};
Classes& classes() {
  // Made at the first call, so classes can register while other static objects are still being set
  // up, in whatever order that happens.
  static Classes c;
  return c;
}

template <class T>
const T* findByName(const std::vector<const T*>& list, std::string_view name) {
  for (const T* e : list)
    if (e->name == name) return e;
  return nullptr;
}

// Tells entries that this class described from those it inherited, by address: inherit() copies
// the pointers but not own_.
bool owns(const std::vector<std::shared_ptr<const void>>& own, const void* entry) {
  return std::any_of(own.begin(), own.end(), [&](const auto& e) { return e.get() == entry; });
}

// A derived class's entry takes the place of the one of the same name that it inherited.
template <class T>
void keep(std::vector<const T*>& list, std::vector<std::shared_ptr<const void>>& own, T entry, bool twice = false) {
  // The lists hold bare pointers, and own_ keeps the entries alive. Inherited ones belong to the
  // base's ClassInfo, which therefore has to outlive this one.
  auto kept = std::make_shared<const T>(std::move(entry));
  own.push_back(kept);
  for (const T*& e : list)
    if (e->name == kept->name) {
      if (!twice && owns(own, e)) throw Error("a class describes \"" + kept->name + "\" twice");
      // Takes over the slot, so an overriding entry keeps the place in the order that the base
      // gave it.
      e = kept.get();
      return;
    }
  list.push_back(kept.get());
}

}  // namespace

int nameId(std::string_view name) { return names().id(name); }
const std::string& nameOf(int id) { return names().name(id); }

const Field* ClassInfo::field(std::string_view name) const { return findByName(fields_, name); }
const Property* ClassInfo::property(std::string_view name) const { return findByName(properties_, name); }
const StaticVariable* ClassInfo::staticVariable(std::string_view name) const { return findByName(statics_, name); }

bool ClassInfo::hasMark(std::string_view mark, std::string_view member) const {
  return std::find(marks_.begin(), marks_.end(), std::pair<std::string, std::string>(mark, member)) != marks_.end();
}

// Assigns whole lists, so whatever was added before is lost, and so is an earlier order(). Names,
// aliases, marks and hooks are not taken over.
void ClassInfo::inherit(const ClassInfo& base) {
  lineage_ = base.lineage_;
  lineage_.push_back(this);
  fields_ = base.fields_;
  properties_ = base.properties_;
  methods_ = base.methods_;
  statics_ = base.statics_;
  order_ = base.order_;
}

void ClassInfo::addField(Field f) { keep(fields_, own_, std::move(f)); }
void ClassInfo::addProperty(Property p) { keep(properties_, own_, std::move(p)); }
void ClassInfo::addStatic(StaticVariable v) { keep(statics_, own_, std::move(v)); }

// Looks up the earlier method before keep() replaces it. After Show() in a base and Show(int)
// here, the list holds only Show(int), marked as overloaded; the mark passes on to later ones of
// that name.
void ClassInfo::addMethod(Method m) {
  // With other arguments it is one more of this name; with the same it overrides the inherited one.
  if (const Method* before = findByName(methods_, m.name))
    m.overloaded = before->overloaded || owns(own_, before) || before->arguments != m.arguments;
  keep(methods_, own_, std::move(m), true);
}

void ClassInfo::finish(const std::type_info& type) {
  if (name_.empty()) throw Error(std::string("a class describes itself without a name: ") + type.name());
  classes().byType[type] = this;
  if (methods_.empty()) return;
  // A power of two and at most half full: 5 methods give 16 slots and the mask 15. The free slots
  // end the search here and in method(). Without methods the single empty slot from the start
  // remains, which answers nullptr.
  methodTable_.assign(std::bit_ceil(methods_.size() * 2), nullptr);
  methodMask_ = methodTable_.size() - 1;
  for (const Method* m : methods_) {
    size_t i = size_t(m->id);
    while (methodTable_[i & methodMask_]) ++i;
    // With 16 slots, ids 2 and 18 both start at slot 2, and the later one moves on to slot 3.
    methodTable_[i & methodMask_] = m;
  }
}

void registerClass(const ClassInfo& info) {
  Classes& c = classes();
  // Registering the same class again does nothing.
  if (std::find(c.all.begin(), c.all.end(), &info) != c.all.end()) return;
  auto add = [&](const std::string& name) {
    auto [entry, isNew] = c.byName.try_emplace(name, &info);
    if (!isNew) throw Error("two classes are registered as \"" + name + "\"");
    // Names that differ only in case are no error; the first one registered keeps the lower-case
    // entry.
    c.byLowerName.try_emplace(toLower(name), &info);
  };
  add(info.name());
  for (const std::string& alias : info.aliases()) add(alias);
  c.all.push_back(&info);
}

const ClassInfo* findClass(std::string_view name) {
  auto found = classes().byName.find(std::string(name));
  return found == classes().byName.end() ? nullptr : found->second;
}

const ClassInfo* findClassAnyCase(std::string_view name) {
  auto found = classes().byLowerName.find(toLower(name));
  return found == classes().byLowerName.end() ? nullptr : found->second;
}

const std::vector<const ClassInfo*>& allClasses() { return classes().all; }

const ClassInfo* actualClass(const Value& value) {
  // Engine objects know their class themselves; an empty reference has none.
  if (const Ref<Object>* object = value.as<Ref<Object>>()) return *object ? &object->get()->classInfo() : nullptr;
  const SharedAny* held = value.as<SharedAny>();
  if (!held || !held->object) return nullptr;
  const auto& types = classes().byType;
  auto known = types.find(*held->type);
  if (known == types.end()) return nullptr;
  // For a Derived boxed as its Base this asks the object for its real type. If that type has no
  // description yet, the class it was boxed as is the answer.
  if (known->second->typeOfInstance_)
    if (auto actual = types.find(known->second->typeOfInstance_(held->object.get())); actual != types.end())
      return actual->second;
  return known->second;
}

}  // namespace platform
