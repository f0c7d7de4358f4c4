#include "platform/registry/registry.h"

#include <algorithm>
#include <cctype>
#include <deque>
#include <unordered_map>

namespace platform {

namespace {

struct Names {
  std::unordered_map<std::string, int> ids;
  std::deque<std::string> texts;  // a deque: references stay valid while it grows
};
Names& names() {
  static Names n;
  return n;
}

struct Classes {
  std::unordered_map<std::string, const ClassInfo*> byName, byLowerName;
  std::vector<const ClassInfo*> all;
};
Classes& classes() {
  static Classes c;
  return c;
}

std::string lower(std::string_view text) {
  std::string out(text);
  for (char& c : out) c = char(std::tolower(static_cast<unsigned char>(c)));
  return out;
}

// A derived class's entry replaces the one of the same name that it inherited, at that one's place.
template <class T>
const T* keep(std::vector<const T*>& list, std::vector<std::shared_ptr<const void>>& own, T entry) {
  auto kept = std::make_shared<const T>(std::move(entry));
  own.push_back(kept);
  for (const T*& e : list)
    if (e->name == kept->name) return e = kept.get();
  list.push_back(kept.get());
  return kept.get();
}

template <class T>
const T* findByName(const std::vector<const T*>& list, std::string_view name) {
  for (const T* e : list)
    if (e->name == name) return e;
  return nullptr;
}

}  // namespace

int nameId(std::string_view name) {
  Names& n = names();
  auto [entry, isNew] = n.ids.try_emplace(std::string(name), int(n.texts.size()));
  if (isNew) n.texts.emplace_back(name);
  return entry->second;
}

const std::string& nameOf(int id) { return names().texts.at(size_t(id)); }

const Field* ClassInfo::field(std::string_view name) const { return findByName(fields_, name); }
const Property* ClassInfo::property(std::string_view name) const { return findByName(properties_, name); }
const StaticVariable* ClassInfo::staticVariable(std::string_view name) const { return findByName(statics_, name); }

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

void ClassInfo::addMethod(Method m) {
  // The same name twice in one class is an overload: found by messages as the last one described.
  for (const auto& entry : own_)
    if (const Method* before = findByName(methods_, m.name); before == entry.get() && before) m.overloaded = true;
  keep(methods_, own_, std::move(m));
}

void ClassInfo::finish() {
  if (name_.empty()) throw Error("a class described itself without a name");
  if (methods_.empty()) return;
  methodTable_.assign(std::bit_ceil(methods_.size() * 2), nullptr);
  for (const Method* m : methods_) {
    size_t i = size_t(m->id);
    while (methodTable_[i & (methodTable_.size() - 1)]) ++i;
    methodTable_[i & (methodTable_.size() - 1)] = m;
  }
}

void registerClass(const ClassInfo& info) {
  Classes& c = classes();
  if (std::find(c.all.begin(), c.all.end(), &info) != c.all.end()) return;
  auto add = [&](const std::string& name) {
    auto [entry, isNew] = c.byName.try_emplace(name, &info);
    if (!isNew) throw Error("two classes are registered as \"" + name + "\"");
    c.byLowerName.try_emplace(lower(name), &info);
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
  auto found = classes().byLowerName.find(lower(name));
  return found == classes().byLowerName.end() ? nullptr : found->second;
}

const std::vector<const ClassInfo*>& allClasses() { return classes().all; }

}  // namespace platform
