/*
 * Turns the finished source of a view into the tree that the client loads and the Lua table
 * through which scripts name its parts. Expander goes over the nodes three times: gather creates
 * nodes, components and ids, bind hands the named parts to their binders, and tree writes the JSON
 * while testing the values on real objects. This order is needed, because links may point anywhere
 * in the view and the binders' fields are written from what bind has collected.
 */
#include "demo/pack/views/ViewTree.h"

#include <algorithm>
#include <list>
#include <map>
#include <regex>

#include "components/picking/Collider2DQuick.h"
#include "core/config/Enumerations.h"
#include "demo/pack/views/ViewAssets.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/registry/json_map.h"
#include "ui/base/PropertyReference.h"
#include "ui/controls/UIScrollBar.h"
#include "ui/controls/UIToggle.h"
#include "ui/lists/Centring.h"
#include "ui/lists/UIScrollView.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIWidget.h"
#include "ui/sprites/UIAtlas.h"
#include "ui/views/PrefabBinder.h"

namespace client {

namespace {

using JsonKind = Json::Kind;

// Without a dot, rfind gives npos, and npos + 1 wraps round to 0, so the whole name stays.
std::string shortName(const ClassInfo& type) { return type.name().substr(type.name().rfind('.') + 1); }
std::string quoted(const std::string& text) { return "\"" + text + "\""; }
// The capital letter alone tells components from the node's own members. The cast is needed
// because isupper is undefined for negative values.
bool isComponent(const WrittenJson& member) { return !member.key.empty() && std::isupper(uint8_t(member.key[0])); }

// The full name is tried first, then the short name among all components, where a second match is
// an error rather than a choice by chance.
const ClassInfo& componentClass(const WrittenJson& at, const std::string& name) {
  const ClassInfo* found = findClass(name);
  if (found && found->isA(classOf<Component>())) return *found;
  // A class of that name that is no component must be forgotten, or the loop would count it as a
  // first match.
  found = nullptr;
  for (const ClassInfo* type : allClasses()) {
    if (!type->isA(classOf<Component>()) || shortName(*type) != name) continue;
    if (found) throw at.wrong(quoted(name) + " may be " + found->name() + " or " + type->name() + "; write it in full");
    found = type;
  }
  if (!found) throw at.wrong("there is no component " + quoted(name));
  return *found;
}

// Tries a value on a field, as the client will read it.
struct FieldTrial : JsonMapper {
  explicit FieldTrial(const WrittenJson& at) : at(at) {}
  using JsonMapper::readValue;
  // Gives the mapper's complaint its place in the source; a value without a key gets no prefix.
  void fault(const std::string& what) override { throw at.wrong((at.key.empty() ? "" : at.key + ": ") + what); }
  const WrittenJson& at;
};

// A component of a node. It only refers to its source, which therefore has to stay in place until
// the tree is written.
struct Part {
  const WrittenJson& source;
  const ClassInfo& type;
  int id;
  std::unique_ptr<Object> trial;  // takes the plain fields
  Json fields{Json::Object{}};
  UIAtlas* atlas = nullptr;
  // Collected while the fields are read and checked later, since the atlas may come after the name
  // or sit on another component.
  std::vector<const WrittenJson*> spriteNames;
};

struct Node {
  const WrittenJson& source;
  std::string name;
  int id;
  Node* parent;
  // Lists rather than vectors, because parent, Bound and the results of part() point to elements,
  // which must not move when others are added.
  std::list<Part> parts;
  std::list<Node> children;

  // Of one with a binder.
  int32_t componentId = 0;
  struct Bound {
    std::string alias;
    const Node* node;
    const ClassInfo* type;
  };
  // The place in this list makes the id: the first entry has number 1. addBound, fillIn and
  // scriptOf each count this way, so the order must stay as it is.
  std::vector<Bound> bound;

  // The first component of this class or of one derived from it, or nullptr.
  const Part* part(const ClassInfo& type) const {
    const auto found = std::ranges::find_if(parts, [&](const Part& one) { return one.type.isA(type); });
    return found == parts.end() ? nullptr : &*found;
  }
  bool hasBinder() const { return part(classOf<PrefabBinder>()); }
};

class Expander {
 public:
  explicit Expander(ViewAssets& assets) : assets_(assets) {}

  ViewTree run(const WrittenJson& source, const std::string& name, bool bound) {
    Node root{source, source.find("name") ? source["name"].text() : name, ++ids_, nullptr};
    gather(root);
    // PackView passes false for fonts. Without a binder at the root, a "bind" that finds none
    // further down is an error in addBound.
    if (bound && !root.hasBinder()) addPart(root, noFields_, classOf<PrefabBinder>());
    bind(root);
    ViewTree view{tree(root, eCullLayerDefine::eCL_UI)};
    std::string classes;
    // scriptOf fills classes as a side effect. They are appended to its result, so they are read
    // only after it has returned.
    view.script = "-- The parts of the view \"" + name + "\". The packer writes this file.\nreturn {\n" +
                  scriptOf(root, "  ", classes) + "  _classes = {\n" + classes + "  },\n}\n";
    return view;
  }

 private:
  // --- Nodes and their components

  void gather(Node& node) {
    for (const WrittenJson& member : node.source.parts) {
      if (!isComponent(member)) continue;
      const ClassInfo& type = componentClass(member, member.key);
      // addPart couldn't make an object of an abstract class. The Transform belongs to the node
      // itself: its values are pos, euler and scale, and a link to it gives the node's id.
      if (type.isAbstract() || &type == &classOf<Transform>())
        throw member.wrong(member.key + " can't be added to a node");
      // An array puts several components of one class on the node.
      if (!member.value.isArray())
        addPart(node, member, type);
      else
        for (const WrittenJson& one : member.parts) addPart(node, one, type);
    }
    // Ids go to a node, then its components, then its children: a root with two components has 1
    // to 3, its first child 4.
    for (const WrittenJson& child : node.source["children"].parts) {
      if (!child.find("name")) throw child.wrong("the node needs a \"name\"");
      gather(node.children.emplace_back(child, child["name"].text(), ++ids_, &node));
    }
  }

  void addPart(Node& node, const WrittenJson& fields, const ClassInfo& type) {
    node.parts.emplace_back(fields.as(JsonKind::Object), type, ++ids_, std::unique_ptr<Object>(type.make()));
    // The key has the form that link returns, "#7" for id 7, so checkMember can get from a target
    // back to its class. Nodes are not in this map.
    types_["#" + toText(ids_)] = &type;
  }

  // The layer is passed by value: one set on a node holds for it and for its descendants until one
  // of them sets another, and siblings don't notice. Parents are written before children, which
  // also gives the order of the depths in fillIn.
  Json tree(Node& node, int64_t layer) {
    Json out;
    out.set("id", node.id).set("name", node.name);
    for (const WrittenJson& member : node.source.parts) {
      const std::string& key = member.key;
      if (key == "pos" || key == "euler" || key == "scale") {
        out.set(key, threeNumbers(member));
      } else if (key == "active" || key == "tag") {
        out.set(key, member.as(key == "tag" ? JsonKind::Text : JsonKind::Bool).value);
      } else if (key == "layer") {
        layer = member.as(JsonKind::Whole).value.whole();
        if (layer < 0 || layer > 31) throw member.wrong("layers are 0 to 31");
      } else if (key != "name" && key != "children" && key != "bind" && !isComponent(member)) {
        throw member.wrong("a node has no " + quoted(key) +
                           ", but name, use, pos, euler, scale, active, layer, tag, bind, children and components");
      }
    }
    out.set("layer", layer).set("components", components(node));
    Json children = Json::Array{};
    for (Node& child : node.children) children.add(tree(child, layer));
    return std::move(out.set("children", std::move(children)));
  }

  // Of two, the third stays as it is.
  static Json threeNumbers(const WrittenJson& member) {
    Json numbers = member.as(JsonKind::Array).plain();
    for (const WrittenJson& number : member.parts) number.as(JsonKind::Double);
    // The position [10, 20] becomes [10, 20, 0], the scale [2, 2] becomes [2, 2, 1].
    if (numbers.size() == 2) numbers.add(member.key == "scale" ? 1 : 0);
    if (numbers.size() != 3) throw member.wrong(member.key + " needs two or three numbers");
    return numbers;
  }

  Json components(Node& node) {
    // All components are read before the loop below starts, because checkSprites looks for an
    // atlas on the others and fillIn takes the collider's size from the widget, wherever they
    // stand in the source.
    for (Part& part : node.parts) part.fields = record(part.source, part.type, part.trial.get(), node, part);
    Json all = Json::Array{};
    for (Part& part : node.parts) {
      checkSprites(node, part);
      fillIn(node, part);
      Json one;
      one.set("id", part.id).set("type", part.type.name()).set("fields", part.fields);
      // Stands beside the fields rather than among them; record has left it out.
      if (const WrittenJson* enabled = part.source.find("enabled"))
        one.set("enabled", enabled->as(JsonKind::Bool).value);
      all.add(std::move(one));
    }
    return all;
  }

  // Looks through the node and its descendants, but not into a scroll view further down, whose
  // centring is its own affair.
  static bool isCentred(const Node& list) {
    return list.part(classOf<UICenterOnChild>()) || std::ranges::any_of(list.children, [](const Node& child) {
             return !child.part(classOf<UIScrollView>()) && isCentred(child);
           });
  }

  // What may be left out.
  void fillIn(const Node& node, Part& part) {
    Json& fields = part.fields;
    if (part.type.isA(classOf<UIWidget>()) || part.type.isA(classOf<UIPanel>())) {
      // The counters go up even when the source gives a depth: if the second of three widgets has
      // its own, the third still gets 2. Panels are counted apart from widgets.
      const int depth = part.type.isA(classOf<UIPanel>()) ? panels_++ : widgets_++;
      if (!fields.has("mDepth")) fields.set("mDepth", depth);
      for (const char* anchor : {"leftAnchor", "rightAnchor", "bottomAnchor", "topAnchor"})
        if (fields.has(anchor) && !fields.has("mAnchorType")) fields.set("mAnchorType", "Advanced");
    }
    // A group of -1 is replaced by the resource id of the view.
    if (part.type.isA(classOf<UIToggle>()) && fields["group"] == Json(-1)) fields.set("group", assets_.viewId());
    // Lists open at their start.
    if (part.type.isA(classOf<UIScrollBar>()) && !fields.has("mValue")) fields.set("mValue", 0);
    // A centred first item lies away from the region's edge, where a list resists the finger.
    if (part.type.isA(classOf<UIScrollView>()) && !fields.has("iOSDragEmulation") && isCentred(node))
      fields.set("iOSDragEmulation", false);
    const Part* widgetPart = node.part(classOf<UIWidget>());
    if (widgetPart && part.type.isA(classOf<BoxCollider2DQuick>()) && !fields.has("size")) {
      const auto& widget = static_cast<const UIWidget&>(*widgetPart->trial);
      // The box covers the widget whatever its pivot is: at 100 by 40, a pivot offset of 0, 1 puts
      // the middle at 50, -20, and one of 0.5, 0.5 at 0, 0. The numbers come from the trial
      // object, so they include the class's defaults.
      const Vec2 size(widget.width(), widget.height()), middle = (0.5f - widget.pivotOffset()) * size;
      fields.set("size", Json::Array{size.x, size.y});
      if (!fields.has("offset")) fields.set("offset", Json::Array{middle.x, middle.y});
    }
    if (part.type.isA(classOf<PrefabBinder>())) {
      if (fields.has("Variables")) throw part.source.wrong("a binder gets its variables from the nodes' \"bind\"");
      Json variables = Json::Array{};
      for (const auto& [alias, target, type] : node.bound) {
        Json one;
        // Ids start at 1, like the numbers that addBound and scriptOf pass to GetVarId.
        one.set("Id", variables.size() + 1).set("Alias", alias).set("gObj", "#" + toText(target->id));
        variables.add(std::move(one.set("TypeName", type->name())));
      }
      fields.set("Variables", std::move(variables));
    }
  }

  // Against the component's own atlas, or else that of another one on its node.
  static void checkSprites(const Node& node, const Part& part) {
    UIAtlas* atlas = part.atlas;
    // The first atlas found on the node stands in. If there is none, the names go unchecked, as
    // empty ones do.
    for (const Part& other : node.parts) atlas = atlas ? atlas : other.atlas;
    for (const WrittenJson* name : part.spriteNames)
      if (atlas && !name->text().empty() && !atlas->GetSprite(name->text()))
        throw name->wrong("the atlas " + quoted(atlas->name()) + " has no sprite " + quoted(name->text()));
  }

  // --- Fields

  Json record(const WrittenJson& source, const ClassInfo& type, void* object, const Node& node, Part& part) {
    Json out{Json::Object{}};
    for (const WrittenJson& member : source.as(JsonKind::Object).parts) {
      // Only at the top of a component does "enabled" mean the component; in a record within it,
      // it is looked up like any other field.
      if (member.key == "enabled" && &source == &part.source) continue;
      const Field* field = type.field(member.key);
      if (!field) throw member.wrong(shortName(type) + " has no field " + quoted(member.key) + hint(type, member.key));
      out.set(member.key, value(member, *field->type, field->in(object), node, part));
      // Sprite names are known only by the end of the field's name, in any case: "mSpriteName" and
      // "normalSprite" both count.
      const std::string lower = toLower(member.key);
      if (field->type->kind == Kind::Text && (lower.ends_with("sprite") || lower.ends_with("spritename")))
        part.spriteNames.push_back(&member);
    }
    if (&type == &classOf<PropertyReference>()) checkMember(source, out);
    return out;
  }

  // The client takes what isn't there for empty, without a word.
  void checkMember(const WrittenJson& source, const Json& reference) const {
    const auto found = types_.find(reference["mTarget"].text());
    const std::string& name = reference["mName"].text();
    // Nothing can be checked when the name is empty or the target isn't a component of this view.
    if (found == types_.end() || name.empty()) return;
    const ClassInfo& type = *found->second;
    const Field* field = type.field(name);
    if (type.property(name) || (field && field->open)) return;
    std::string right;
    for (const Property* one : type.properties())
      if (equalsIgnoringCase(one->name, name)) right = "; is it " + quoted(one->name) + "?";
    throw source.wrong(shortName(type) + " has no member " + quoted(name) + right);
  }

  static std::string hint(const ClassInfo& type, const std::string& wrong) {
    std::vector<std::string> all;
    for (const Field* field : type.fields()) {
      // Finds slips in case and a forgotten m: "depth" leads to "mDepth". Otherwise all fields are
      // listed.
      if (equalsIgnoringCase(field->name, wrong) || equalsIgnoringCase(field->name, "m" + wrong))
        return "; is it " + quoted(field->name) + "?";
      all.push_back(field->name);
    }
    return all.empty() ? "" : ", but " + join(all, ", ");
  }

  // Reads one value by the kind of its field and returns what goes into the tree. Lists and
  // records call it again for their parts, with `at` moving along to the matching place in the
  // trial object.
  Json value(const WrittenJson& source, const TypeInfo& type, void* at, const Node& node, Part& part) {
    if (type.kind == Kind::Ref) return source.value.isNull() ? Json() : link(source, type.classInfo(), node, part);
    // A record that isn't written as an object goes on to the plain reading below.
    if (type.kind == Kind::Record && source.value.isObject() && type.record(at, true))
      return record(source, type.classInfo(), type.record(at, true), node, part);
    if (type.kind == Kind::List) {
      Json items = Json::Array{};
      // The list in the trial object needs its full length first, since each item is then read
      // into its own place.
      type.resize(at, source.as(JsonKind::Array).parts.size());
      for (const WrittenJson& item : source.parts)
        items.add(value(item, *type.element, type.at(at, items.size()), node, part));
      return items;
    }
    // An unknown name is caught here to list the right ones. Numbers pass on to the trial below.
    if (type.kind == Kind::Enum && source.value.isText() && !type.members().find(source.text())) {
      std::vector<std::string> members;
      for (const auto& [name, number] : type.members().members) members.push_back(name);
      const std::string right = members.empty() ? "a number" : join(members, ", ");
      throw source.wrong(source.key + " can't be " + quoted(source.text()) + ", but " + right);
    }
    const Json plain = PlainFor(source, type.kind);
    // A value that doesn't fit ends in FieldTrial::fault, which throws. One that fits stays in the
    // trial object, where fillIn later finds the widget's size.
    FieldTrial(source).readValue(type, at, plain);
    return plain;
  }

  Json link(const WrittenJson& source, const ClassInfo& wanted, const Node& node, Part& part) {
    const std::string text = source.text();
    if (text.starts_with('@')) {
      const ViewAssets::Found found = assets_.find(source, wanted);
      if (auto* atlas = as<UIAtlas>(&found.asset)) part.atlas = atlas;
      return found.link;
    }
    if (!text.starts_with('#'))
      throw source.wrong(source.key + " names a node with \"#name\", an asset with \"@name\"");
    // The search starts behind "#.." so that the dots of the parent aren't taken for the one
    // before a component. "#box.UIPanel" gives box and UIPanel, "#box" has no point and gives the
    // whole rest, and "#.UIPanel" gives an empty path, which is the node itself.
    const size_t point = text.find('.', text.starts_with("#..") ? 3 : 0);
    const Node& target = nearest(source, node, text.substr(1, point - 1));
    const ClassInfo& type = point == text.npos ? wanted : componentClass(source, text.substr(point + 1));
    // A field that takes a SceneObject, one of its base classes or a Transform gets the id of the
    // node, others that of a component.
    if (point == text.npos && (classOf<SceneObject>().isA(wanted) || &wanted == &classOf<Transform>()))
      return "#" + toText(target.id);
    const Part* found = target.part(type);
    // A component named in the link must also suit the field, so it is tested against wanted as
    // well.
    if (!found || !found->type.isA(wanted))
      throw source.wrong("the node " + quoted(target.name) + " has no " + shortName(found ? wanted : type));
    return "#" + toText(found->id);
  }

  // The one node of this name, or path of names, in the smallest tree around `from` that has any. None is `from`
  // itself, ".." its parent.
  static const Node& nearest(const WrittenJson& source, const Node& from, const std::string& path) {
    const std::vector<std::string> names = split(path, "/", Empty::Drop);
    if (names.empty()) return from;
    if (path == ".." && from.parent) return *from.parent;
    std::vector<const Node*> found;
    const auto search = [&](const auto& self, const Node& node) -> void {
      const Node* at = &node;
      auto name = names.rbegin();
      // Compares from the last name upwards: "row/icon" fits a node icon whose parent is called
      // row.
      for (; name != names.rend() && at && at->name == *name; ++name) at = at->parent;
      if (name == names.rend()) found.push_back(&node);
      for (const Node& child : node.children) self(self, child);
    };
    // Begins with the node's own tree and widens it by one parent at a time, stopping at the first
    // that has a match. A nearer node thus hides those further away, and only matches within the
    // same tree are in conflict.
    for (const Node* around = &from; around && found.empty(); around = around->parent) search(search, *around);
    if (found.size() == 1) return *found[0];
    throw source.wrong(found.empty() ? "there is no node " + quoted(path)
                                     : "several nodes are called " + quoted(path) + "; write \"#parent/" + path + "\"");
  }

  // --- What scripts can name

  void bind(Node& node) {
    // "bind" is true for the node itself, the name of a component, or an object of several names
    // with one of these each. The first two forms use the node's name.
    const WrittenJson& binds = node.source["bind"];
    const auto typeNamed = [&](const WrittenJson& name) -> const ClassInfo& {
      if (name.value == Json(true)) return classOf<SceneObject>();
      const ClassInfo& type = componentClass(name, name.text());
      const Part* part = node.part(type);
      if (!part && &type != &classOf<Transform>()) throw name.wrong("the node has no " + name.text() + " to bind");
      // The component's real class counts, not the one asked for: if a base class is named,
      // scripts still learn the derived one.
      return part ? part->type : type;
    };
    std::vector<std::tuple<const WrittenJson*, std::string, const ClassInfo*>> wishes;
    if (binds.value.isObject())
      for (const WrittenJson& one : binds.parts) wishes.emplace_back(&one, one.key, &typeNamed(one));
    else if (!binds.value.isNull())
      wishes.emplace_back(&binds, node.name, &typeNamed(binds));

    // Its own binder is a part of the one above; all else belongs to it.
    const auto isBinder = [](const auto& wish) { return std::get<2>(wish) == &classOf<PrefabBinder>(); };
    // This has to come before the other wishes and the children, because their ids are built on
    // componentId. The root has no parent and keeps 0.
    if (node.hasBinder() && node.parent) {
      const auto own = std::ranges::find_if(wishes, isBinder);
      node.componentId = own == wishes.end()
                             ? addBound(node.source, node.parent, {node.name, &node, &classOf<PrefabBinder>()})
                             : addBound(binds, node.parent, {std::get<1>(*own), &node, &classOf<PrefabBinder>()});
    }
    // addBound starts at the node itself, so a node with a binder keeps these parts, and one
    // without passes them up.
    for (const auto& wish : wishes)
      if (!isBinder(wish)) addBound(*std::get<0>(wish), &node, {std::get<1>(wish), &node, std::get<2>(wish)});
    for (Node& child : node.children) bind(child);
  }

  // In the nearest binder from there upwards; returns the component id.
  static int32_t addBound(const WrittenJson& at, Node* binder, const Node::Bound& bound) {
    while (binder && !binder->hasBinder()) binder = binder->parent;
    if (!binder) throw at.wrong("only parts of views can be bound");
    // The names become keys of the Lua table. There "id" holds the number of a nested binder, and
    // the rule that a letter comes first keeps "_classes" free.
    static const std::regex form("[A-Za-z][A-Za-z0-9_]*");
    if (!std::regex_match(bound.alias, form) || bound.alias == "id" || bound.alias == "findId")
      throw at.wrong("scripts can't call a part " + quoted(bound.alias));
    if (std::ranges::count(binder->bound, bound.alias, &Node::Bound::alias))
      throw at.wrong("another part is called " + quoted(bound.alias) +
                     "; a node with \"PrefabBinder\": {} has names of its own");
    if (binder->bound.size() == PrefabBinder::kLastId)
      throw at.wrong("a binder takes 98 parts; give a group of them a \"PrefabBinder\": {} of its own");
    // The new id is derived from componentId, so one of 21474836 or more is refused before the id
    // is made.
    if (binder->componentId >= INT32_MAX / 100) throw at.wrong("the binders are nested too deeply");
    binder->bound.push_back(bound);
    // The size after adding is the number of the new part, beginning with 1.
    return PrefabBinder::GetVarId(binder->componentId, int32_t(binder->bound.size()));
  }

  static std::string scriptOf(const Node& binder, const std::string& indent, std::string& classes) {
    std::string lines;
    int32_t number = 0;
    for (const auto& [alias, node, type] : binder.bound) {
      const std::string id = toText(PrefabBinder::GetVarId(binder.componentId, ++number));
      lines += indent + "['" + alias + "'] = ";
      // A nested binder becomes a table with its own id and parts, and isn't listed among the
      // classes.
      if (type == &classOf<PrefabBinder>()) {
        lines += "{\n" + indent + "  id = " + id + ",\n" + scriptOf(*node, indent + "  ", classes) + indent + "},\n";
        continue;
      }
      lines += id + ",\n";
      std::vector<std::string> lineage;
      // From the class up through its bases, leaving out Component and the class at the very root.
      for (const ClassInfo* one = type; one && one != &classOf<Component>() && one->base(); one = one->base())
        lineage.push_back(shortName(*one));
      classes += "    [" + id + "] = '" + join(lineage, " ") + "',\n";
    }
    return lines;
  }

  ViewAssets& assets_;
  // A member, since the Part of an added binder keeps a reference to it.
  const WrittenJson noFields_{.value = Json::Object{}};
  int ids_ = 0, widgets_ = 0, panels_ = 0;
  std::map<std::string, const ClassInfo*> types_;  // of the components, by what links to them
};

}  // namespace

Json PlainFor(const WrittenJson& source, Kind kind) {
  if ((kind != Kind::Color && kind != Kind::Color32) || !source.value.isText()) return source.plain();
  const std::string text = source.text();
  const bool fits = text.starts_with('#') && (text.size() == 7 || text.size() == 9);
  // The added "ff" makes a colour of six digits opaque: "#FF8000" is read as FF8000ff. With eight
  // digits, substr cuts it off again.
  const std::optional<uint64_t> bits = fits ? parseHex((text + "ff").substr(1, 8)) : std::nullopt;
  if (!bits) throw source.wrong(quoted(text) + " is no colour; write \"#RRGGBB\", \"#RRGGBBAA\" or four numbers");
  Json parts;
  // Red comes first, from the highest byte: "#FF8000" gives 255, 128, 0, 255 for Color32, and
  // about 1, 0.502, 0, 1 for Color.
  for (const int shift : {24, 16, 8, 0}) parts.add(double(*bits >> shift & 255) / (kind == Kind::Color ? 255 : 1));
  return parts;
}

// Each view gets a new Expander, so ids and depths start afresh.
ViewTree ExpandView(const WrittenJson& root, const std::string& name, ViewAssets& assets, bool bound) {
  return Expander(assets).run(root, name, bound);
}

}  // namespace client
