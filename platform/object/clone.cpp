#include "platform/object/clone.h"

#include <algorithm>
#include <cstring>
#include <unordered_map>

#include "platform/base/spare.h"
#include "platform/object/internal.h"

namespace platform {

namespace {

bool isPlain(Kind kind) { return kind >= Kind::Bool && kind <= Kind::Mat4 && kind != Kind::Text; }

std::unordered_multimap<const ClassInfo*, Field>& notes() {
  static auto* all = new std::unordered_multimap<const ClassInfo*, Field>;
  return *all;
}

// How the fields of a class are copied; worked out once for each class.
struct CopyPlan {
  struct Bytes {
    uint32_t offset, size;
  };
  struct Step {
    uint32_t offset;
    const TypeInfo* type;
    bool redirects;          // may refer to objects that are copied too
    const CopyPlan* record;  // of a record held by pointer, or of those in a list
  };
  std::vector<Bytes> plain;
  std::vector<Step> steps;
};

const CopyPlan& planOf(const ClassInfo& type) {
  static auto* plans = new std::unordered_map<const ClassInfo*, CopyPlan>;
  auto [entry, isNew] = plans->try_emplace(&type);
  CopyPlan& plan = entry->second;
  if (!isNew) return plan;
  std::vector<const Field*> fields = type.fields();
  for (const ClassInfo* c = &type; c; c = c->base())
    for (auto [note, end] = notes().equal_range(c); note != end; ++note) fields.push_back(&note->second);
  // In the order of their addresses, so that neighbours go in one piece.
  std::ranges::sort(fields, {}, &Field::offset);
  for (const Field* f : fields) {
    if (!isPlain(f->type->kind)) {
      const TypeInfo& one = f->type->kind == Kind::List ? *f->type->element : *f->type;
      plan.steps.push_back({f->offset, f->type, holdsRefs(*f->type), one.held ? &planOf(one.classInfo()) : nullptr});
    } else if (!plan.plain.empty() && plan.plain.back().offset + plan.plain.back().size == f->offset) {
      plan.plain.back().size += f->type->size;
    } else {
      plan.plain.push_back({f->offset, f->type->size});
    }
  }
  return plan;
}

}  // namespace

void detail::addNote(const ClassInfo& type, Field note) { notes().emplace(&type, std::move(note)); }

// The originals and their copies. An original knows its place here, so that a reference is looked up without a search.
struct ObjectAccess::Cloning {
  Spare<std::pair<const Object*, Object*>> pairs;

  void add(const Object& original, Object& copy) {
    pairs.emplace_back(&original, &copy);
    original.mark_ = uint32_t(pairs.size());
  }
  Object* copyOf(const Object* o) const {
    return o && o->mark_ && o->mark_ <= pairs.size() && pairs[o->mark_ - 1].first == o ? pairs[o->mark_ - 1].second
                                                                                       : nullptr;
  }

  // The objects without their fields, which may refer to any of them.
  SceneObject& copyTree(const SceneObject& from, Transform* parent) {
    auto& to = *create<SceneObject>();
    to.name_ = from.name_;
    to.tag_ = from.tag_;
    to.layer_ = from.layer_;
    to.active_ = from.active_;
    to.activeInHierarchy_ = false;  // until everything is in place
    add(from, to);

    Transform& place = *to.transform_;
    const Transform& old = *from.transform_;
    place.localPosition_ = old.localPosition_;
    place.localRotation_ = old.localRotation_;
    place.localScale_ = old.localScale_;
    place.writtenEuler_ = old.writtenEuler_;
    place.eulerIsWritten_ = old.eulerIsWritten_;
    place.parent_ = parent;
    add(old, place);

    to.components_.reserve(from.components_.size());
    for (size_t i = 1; i < from.components_.size(); ++i) {
      const Component& component = *from.components_[i];
      auto& copy = static_cast<Component&>(*component.classInfo().make());
      copy.owner_ = &to;
      copy.enabled_ = component.enabled_;
      to.components_.push_back(&copy);
      add(component, copy);
    }
    place.children_.reserve(old.children_.size());
    for (const Transform* child : old.children_) copyTree(*child->owner_, &place);
    // Last, as the new parent may be a part of what is copied.
    (parent ? parent->children_ : rootTransforms()).push_back(&place);
    return to;
  }

  void copyFields(const Object& from, Object& to) { copyFields(planOf(from.classInfo()), &from, &to); }

  void copyFields(const CopyPlan& plan, const void* from, void* to) {
    // The original is only read, but a type reaches records and elements through plain pointers.
    char* source = static_cast<char*>(const_cast<void*>(from));
    char* target = static_cast<char*>(to);
    for (const auto [offset, size] : plan.plain) std::memcpy(target + offset, source + offset, size);
    for (const CopyPlan::Step& s : plan.steps) {
      if (!s.record)
        copyValue(*s.type, s.redirects, source + s.offset, target + s.offset);
      else if (s.type->held)
        copyRecord(s, *s.type, source + s.offset, target + s.offset);
      else
        copyRecords(s, source + s.offset, target + s.offset);
    }
  }

  void copyValue(const TypeInfo& type, bool redirects, const void* from, void* to) {
    type.assign(to, from);
    if (redirects) redirect(type, to);
  }

  // Most are missing on both sides, as a widget's anchors are. What a constructor made is replaced, not filled.
  void copyRecord(const CopyPlan::Step& step, const TypeInfo& type, void* from, void* to) {
    if (!type.record(to, false)) {
      const void* original = type.record(from, false);
      if (!original) return;
      if (void* copy = type.record(to, true)) return copyFields(*step.record, original, copy);
    }
    copyValue(type, step.redirects, from, to);
  }

  void copyRecords(const CopyPlan::Step& step, void* from, void* to) {
    const TypeInfo& list = *step.type;
    const size_t count = list.count(from);
    list.resize(to, count);
    for (size_t i = 0; i < count; ++i) copyRecord(step, *list.element, list.at(from, i), list.at(to, i));
  }

  // References to originals become references to their copies.
  void redirect(const TypeInfo& type, void* at) {
    if (type.kind == Kind::Ref) {
      if (Object* copy = copyOf(type.target(at))) type.setTarget(at, copy);
    } else if (type.kind == Kind::List) {
      if (holdsRefs(*type.element))
        for (size_t i = 0; i < type.count(at); ++i) redirect(*type.element, type.at(at, i));
    } else if (type.kind == Kind::Record) {
      if (void* record = type.record(at, false))
        for (const Field* f : type.classInfo().fields()) redirect(*f->type, f->in(record));
    } else if (type.kind == Kind::Value) {
      redirect(*static_cast<Value*>(at));
    }
  }
  void redirect(Value& value) {
    if (const auto* object = value.as<Ref<Object>>()) {
      if (Object* copy = copyOf(object->get())) value = Ref<Object>(copy);
    } else if (value.kind() == Value::Kind::List) {
      ValueList list = value.list();
      for (Value& v : list) redirect(v);
      value = std::move(list);
    }
  }
};

SceneObject* clone(const SceneObject& original, Transform* parent) { return ObjectAccess::cloneTree(original, parent); }

SceneObject* ObjectAccess::cloneTree(const SceneObject& original, Transform* parent) {
  if (original.life_ & Dead) throw NullReference();
  if (parent && ending(*parent)) throw Error("cloning " + original.name() + " into an object that is destroyed");
  Cloning cloning;
  SceneObject& copy = cloning.copyTree(original, parent);
  for (size_t i = 0; i < cloning.pairs.size(); ++i) {
    auto [from, to] = cloning.pairs[i];
    if (from->is<Component>() && !from->is<Transform>()) cloning.copyFields(*from, *to);
  }
  followActivity(copy);
  return &copy;
}

Object* cloneAsset(const Object& original) { return ObjectAccess::cloneAsset(original); }

Object* ObjectAccess::cloneAsset(const Object& original) {
  Object* copy = original.makeCopy();
  if (!copy) {
    copy = original.classInfo().make();
    if (!copy) throw Error("a " + original.classInfo().name() + " cannot be cloned");
    Cloning().copyFields(original, *copy);
  }
  copy->name_ = original.name_;
  return copy;
}

}  // namespace platform
