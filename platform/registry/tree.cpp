/*
 * Builds sleeping scene objects from JSON and writes scene objects back as JSON. Reading takes two
 * passes: the first makes the objects and components, notes their ids and queues the components'
 * field values; the second fills those fields, so a link may point forward or into another tree of
 * the same call. Writing numbers the tree, then writes it twice, as a full run is needed to learn
 * which ids are referred to. Field values go through JsonMapper both ways, with find() and
 * linkTo() supplying the links. Ids, counts and queue are never cleared, so a reader or writer
 * serves one call.
 */
#include "platform/registry/tree.h"

#include <memory>
#include <span>
#include <unordered_map>
#include <unordered_set>

#include "platform/object/transform.h"
#include "platform/registry/factory.h"
#include "platform/registry/invoke.h"
#include "platform/registry/json_map.h"

namespace platform {

namespace {

// Above all sleeping trees. It is never active, so they aren't either, and searches for active objects miss them.
Transform& bedroom() {
  static Ref<SceneObject> room;
  if (!room) {
    room = SceneObject::make("(templates)");
    room->setActive(false);
    room->keepAcrossScenes();
  }
  return room->transform();
}

// Lets a link to an object stand for one of its components: if "#3" is a scene object and the
// field wants an Image, the object's Image is the answer. Null stays null, and a component of
// another class gives nullptr.
Object* asWanted(Object* found, const ClassInfo& wanted) {
  if (!found || found->classInfo().isA(wanted)) return found;
  const auto* object = as<SceneObject>(found);
  return object && wanted.isA(classOf<Component>()) ? object->get(wanted) : nullptr;
}

class TreeReader : JsonMapper {
 public:
  explicit TreeReader(const TreeLinks& links) : links_(links) { strict_ = true; }

  std::vector<SceneObject*> read(std::span<const Json> trees) {
    try {
      for (const Json& tree : trees) build(tree, bedroom());
      for (const auto& [component, fields, place] : waiting_) {
        // The place saved in the first pass comes back, so that a fault in a field names its
        // component.
        place_ = place;
        JsonMapper::read(component->classInfo(), component, *fields);
      }
    } catch (...) {
      // The caller never gets these pointers when the reading throws, so the roots made so far are
      // destroyed here.
      for (SceneObject* root : roots_) destroyNow(root);
      throw;
    }
    return roots_;
  }

 private:
  // Objects and components first, then fields: they may refer to any of them.
  void build(const Json& node, Transform& parent) {
    const std::string name = node["name"].text();
    // Places read like "dialog/ok", followed by " startui.Image" for a component or ".pos" for a
    // vector. A nameless object shows as "?".
    const At at(*this, (place_.empty() ? "" : "/") + (name.empty() ? "?" : name));
    // fault() returns when links_.fault is set, so the node is skipped here, with whatever is
    // below it.
    if (!node.isObject()) return fault("expected an object with members");
    // Thrown directly and not through fault(), so a listener can't let the reading go on. The
    // count covers the trees of one read() together: object 100000 is still made, the next one
    // throws.
    if (++objects_ > mostObjects) throw BadData("A tree of more than " + std::to_string(mostObjects) + " objects");
    SceneObject& object = *SceneObject::make(name);
    // Listed before its members are read, so that read() can destroy it if one of them throws.
    if (&parent == &bedroom()) roots_.push_back(&object);
    // It hangs below a sleeping parent before its components are added, so they don't wake while
    // their fields are unread.
    object.transform().setParent(&parent, Transform::Keep::Local);
    remember(node, object);
    for (const auto& [member, value] : node.members()) readMember(object, member, value);
  }

  void readMember(SceneObject& object, const std::string& member, const Json& value) {
    Transform& place = object.transform();
    bool fits = true;
    // build() has already used both; here just the kind of value is checked.
    if (member == "name" || member == "id") {
      fits = member == "id" ? value.isNumber() : value.isText();
    } else if (member == "active") {
      fits = value.kind() == Json::Kind::Bool;
      object.setActive(value.boolean(true));
    } else if (member == "layer") {
      // Layers run from 0 to 31: 31 is set, 32 is a fault and leaves the layer alone.
      fits = value.kind() == Json::Kind::Whole && value.whole() >= 0 && value.whole() < 32;
      if (fits) object.setLayer(int(value.whole()));
    } else if (member == "tag") {
      fits = value.isText();
      object.setTag(value.text());
    } else if (member == "pos" || member == "euler" || member == "scale") {
      const At at(*this, "." + member);
      Vec3 v;
      readValue(typeOf<Vec3>(), &v, value);
      if (member == "pos")
        place.setLocalPosition(v);
      else if (member == "euler")
        place.setLocalEuler(v);
      else
        place.setLocalScale(v);
    } else if (member == "components") {
      fits = value.isArray();
      for (const Json& component : value.items()) addComponent(object, component);
    } else if (member == "children") {
      fits = value.isArray();
      for (const Json& child : value.items()) build(child, place);
    } else {
      return fault("unknown member \"" + member + "\"");
    }
    if (!fits) fault("\"" + member + "\" has a wrong value");
  }

  void addComponent(SceneObject& object, const Json& json) {
    const std::string type = json["type"].text();
    const At at(*this, " " + (type.empty() ? "?" : type));
    const ClassInfo* known = classNamed(type);
    // An abstract class is refused here. A name that classNamed() doesn't know is still offered as
    // written, and is a fault if nothing comes of it.
    Component* component =
        known && known->isAbstract() ? nullptr : platform::addComponent(object, known ? known->name() : type);
    if (!component) return fault(known ? "it cannot be added to an object" : "unknown class");
    remember(json, *component);
    // Fields are queued, as what they refer to may not exist yet. An "enabled" that isn't a bool
    // falls through to the last branch and is reported there.
    for (const auto& [member, value] : json.members()) {
      if (member == "enabled" && value.kind() == Json::Kind::Bool)
        component->setEnabled(value.boolean());
      else if (member == "fields")
        waiting_.push_back({component, &value, place_});
      else if (member != "type" && member != "id")
        fault("unknown member or wrong value: \"" + member + "\"");
    }
  }

  // Ids are kept as decimal text, so 7 is found by "#7" but not by "#07". When an id comes twice,
  // the first owner keeps it.
  void remember(const Json& json, Object& object) {
    if (!json.has("id")) return;
    const int64_t id = json["id"].whole();
    if (!ids_.emplace(std::to_string(id), &object).second) fault("the id " + std::to_string(id) + " is used twice");
  }

  // "#7" looks up "7" among the remembered ids, "@common:panel" asks links_.asset for
  // "common:panel". Anything else, or an asset link without that function, finds nullptr.
  Object* find(const std::string& link, const ClassInfo& wanted) override {
    if (link.starts_with('#')) {
      const auto found = ids_.find(link.substr(1));
      return found == ids_.end() ? nullptr : asWanted(found->second, wanted);
    }
    return link.starts_with('@') && links_.asset ? asWanted(links_.asset(link.substr(1), wanted), wanted) : nullptr;
  }

  // With a listener this returns, so code that calls it must leave out the faulty part itself.
  void fault(const std::string& what) override {
    if (!links_.fault) return JsonMapper::fault(what);
    links_.fault(place_, what);
  }

  // `values` points into the caller's JSON, which has to stay unchanged until read() returns.
  struct Fields {
    Component* component;
    const Json* values;
    std::string place;
  };
  static constexpr int mostObjects = 100000;

  const TreeLinks& links_;
  int objects_ = 0;
  std::vector<SceneObject*> roots_;
  std::unordered_map<std::string, Object*> ids_;
  std::vector<Fields> waiting_;
};

class TreeWriter : JsonMapper {
 public:
  explicit TreeWriter(const TreeLinks& links) : links_(links) { readable_ = true; }

  // In the first run an object may be written before a link to it turns up, and so without its id.
  // The second run starts with wantedIds_ filled and gives it one.
  Json write(const SceneObject& root) {
    number(root);
    writeObject(root);  // finds out which ids are needed
    return writeObject(root);
  }

 private:
  // The right side is worked out before the entry is added, so the root gets 1. The map only
  // grows, so no new number repeats an earlier one, though there may be gaps.
  void number(const SceneObject& object) {
    ids_[&object] = int(ids_.size()) + 1;
    for (const Component* c : object.components()) ids_[c] = int(ids_.size()) + 1;
    // This has to follow the loop, which may have given the transform a number of its own. Reading
    // such a link finds the object, and asWanted() gets its transform.
    ids_[&object.transform()] = ids_[&object];  // it isn't written, and is found by its object
    for (const Transform* child : object.transform().children()) number(child->object());
  }

  void writeId(const Object& object, Json& out) {
    if (const int id = ids_[&object]; wantedIds_.contains(id)) out.set("id", id);
  }

  Json writeObject(const SceneObject& object) {
    const Transform& place = object.transform();
    Json out;
    writeId(object, out);
    out.set("name", object.name());
    if (!object.active()) out.set("active", false);
    if (object.layer()) out.set("layer", object.layer());
    if (object.tag() != "Untagged") out.set("tag", object.tag());
    const auto vector = [&](const char* name, Vec3 v, Vec3 usual) {
      if (v != usual) out.set(name, writeValue(typeOf<Vec3>(), &v));
    };
    vector("pos", place.localPosition(), Vec3(0, 0, 0));
    vector("euler", place.localEuler(), Vec3(0, 0, 0));
    vector("scale", place.localScale(), Vec3(1, 1, 1));

    Json components, children;
    for (const Component* c : object.components())
      if (!c->is<Transform>()) components.add(writeComponent(*c));
    for (const Transform* child : place.children()) children.add(writeObject(child->object()));
    if (components.size()) out.set("components", std::move(components));
    if (children.size()) out.set("children", std::move(children));
    return out;
  }

  Json writeComponent(const Component& component) {
    const ClassInfo& type = component.classInfo();
    Json out;
    writeId(component, out);
    out.set("type", type.name());
    if (!component.enabled()) out.set("enabled", false);
    Json fields = JsonMapper::write(type, &component);
    // A new component of the same class shows the usual values; it is needed just for this
    // comparison.
    const std::unique_ptr<Object> unchanged(type.make());
    const Json usual = JsonMapper::write(type, unchanged.get());
    // Compared as JSON, so fields without == work too. The walk goes over `usual` because `fields`
    // shrinks meanwhile.
    for (const auto& [name, value] : usual.members())
      if (fields[name] == value) fields.remove(name);
    if (fields.size()) out.set("fields", std::move(fields));
    return out;
  }

  // A target inside the tree gets "#" and its number, and the number is marked as wanted for
  // writeId(). Others are left to links_.nameOf; "" means there is no link to write.
  std::string linkTo(const Object& target) override {
    if (const auto found = ids_.find(&target); found != ids_.end()) {
      wantedIds_.insert(found->second);
      return "#" + std::to_string(found->second);
    }
    const std::string name = links_.nameOf ? links_.nameOf(target) : "";
    return name.empty() ? "" : "@" + name;
  }

  const TreeLinks& links_;
  std::unordered_map<const Object*, int> ids_;
  std::unordered_set<int> wantedIds_;
};

}  // namespace

// Gives nullptr when the tree was no JSON object and a listener took the fault.
SceneObject* readTree(const Json& tree, const TreeLinks& links) {
  const auto roots = TreeReader(links).read({&tree, 1});
  return roots.empty() ? nullptr : roots[0];
}

// Entries that are no objects are left out after their fault, so with a listener the result can be
// shorter than `trees` and positions may shift.
std::vector<SceneObject*> readTrees(const Json& trees, const TreeLinks& links) {
  return TreeReader(links).read(trees.items());
}

// Leaving the inactive parent is what wakes it; its local position, rotation and scale keep their
// numbers.
void awaken(SceneObject& root) { root.transform().setParent(nullptr, Transform::Keep::Local); }

Json writeTree(const SceneObject& root, const TreeLinks& links) { return TreeWriter(links).write(root); }

}  // namespace platform
