/*
 * Builds a component in separate passes. Loading turns the stream into entries, each pointing at
 * the field it is for, and touches no object. Make then adds the component and sets its plain
 * values, and SetDataToInstantiate follows with resources and references, which can be resolved
 * only when the objects behind the ids are there. Records in an entry are constructors of the same
 * kind, so loading and linking recurse. Faults found while loading are logged and returned as
 * false; while setting, a value that doesn't fit throws BadData, and a bad reference is logged.
 */
#include "resources/ui/UIScriptConstructor.h"

#include "core/LDebug.h"
#include "platform/base/number.h"
#include "platform/object/scene_object.h"
#include "resources/loaders/ScriptValues.h"
#include "resources/templates/DroppedFields.h"
#include "resources/types/FontResource.h"

namespace client {

namespace {

using T = ResourceToken;
// Depths start at 0 and are compared with `>`, so 16 still passes and 17 is refused.
constexpr int kDeepestRecord = 16;

bool refuse(const std::string& why) {
  LDebug::Error(why);
  return false;
}

bool unknownToken(const std::string& where, int32_t token, const Field& field) {
  return refuse("读取UI脚本" + where + "时遭遇未知的Token" + toText(token) + " 域 " + field.name);
}

bool misfit(const Field& field) { return refuse("逻辑错误，域类型不对应 " + field.name); }

// Relies on the token numbers from SHORT to BOOL being contiguous; RECT lies apart. Whatever falls
// in here goes to ReadScriptValue, so a token added within the range must be one it can read.
bool isValueToken(int32_t token) {
  return (token >= T::FLAG_GAMEOBJECT_CUSTOM_SHORT_TOKEN && token <= T::FLAG_GAMEOBJECT_CUSTOM_BOOL_TOKEN) ||
         token == T::FLAG_GAMEOBJECT_CUSTOM_RECT_TOKEN;
}

// A range again, of tokens followed by a single id. FONT is tested separately by the callers,
// since a size comes after its id.
bool isResourceToken(int32_t token) {
  return token >= T::FLAG_GAMEOBJECT_UICUSTOM_TEXTURE2D_TOKEN && token <= T::FLAG_GAMEOBJECT_UICUSTOM_UIFONT_TOKEN;
}

// Passes over the value of a dropped field, which may hold anything. False when it can't be told where that ends.
bool skipValue(KerrowStream& data, int32_t token, bool inComponent, int depth = 0) {
  if (isValueToken(token)) {
    // The result is thrown away; the call is made to move the stream past the value.
    ReadScriptValue(data, token);
  } else if (token == T::FLAG_GAMEOBJECT_CUSTOM_ENUM_TOKEN) {
    // The same three parts that LoadFields reads: two strings and a number.
    data.ReadString();
    data.ReadString();
    data.ReadInt();
  } else if (token == T::FLAG_GAMEOBJECT_UICUSTOM_INST_TOKEN || isResourceToken(token)) {
    data.ReadInt();
  } else if (token == T::FLAG_GAMEOBJECT_UICUSTOM_FONT_TOKEN) {
    data.ReadInt();
    data.ReadInt();
  } else if (token == T::FLAG_GAMEOBJECT_UICUSTOM_STRUCT_TOKEN) {
    // The class name, then a count, then a name, a token and a value for each field.
    data.ReadString();
    for (int32_t left = data.ReadInt(); left > 0; --left) {
      data.ReadString();
      // A damaged count may be huge, so the overrun check ends the loop once the stream is spent.
      // Fields of a record are passed over with inComponent false, because object lists in a
      // record lack the extra string.
      if (data.Overrun() || depth > kDeepestRecord || !skipValue(data, data.ReadInt(), false, depth + 1)) return false;
    }
  } else if (token == T::FLAG_GAMEOBJECT_UICUSTOM_ARRAY_TOKEN) {
    // Declarators are initialised from left to right, so the element's token is read before the
    // count, as the stream has them.
    const int32_t element = data.ReadInt(), count = data.ReadCount(1);
    const bool objects = element == T::FLAG_GAMEOBJECT_UICUSTOM_INST_TOKEN;
    // A list of records has the class name once in front, and each record then repeats it. A list
    // of objects has a string there only in a component's own block.
    if (element == T::FLAG_GAMEOBJECT_UICUSTOM_STRUCT_TOKEN || (objects && inComponent)) data.ReadString();
    // A list directly within a list is refused; one within a record of the list is fine.
    for (int32_t i = 0; i < count; ++i)
      if (element == token || !skipValue(data, element, false, depth)) return false;
  } else {
    // Without knowing the token the length is unknown, and all that follows would be read from the
    // wrong place.
    return false;
  }
  return !data.Overrun();
}

// Where a component is wanted, its object will do. Null, and objects of another class, leave the field as it is.
bool refer(const TypeInfo& type, void* field, Object* target) {
  // The result is true only if the field was set. A node whose get gives no component of the
  // wanted class counts as a failure, and the field isn't touched.
  if (type.kind != Kind::Ref) return false;
  const auto* node = as<SceneObject>(target);
  if (node && type.classInfo().isA(classOf<Component>())) target = node->get(type.classInfo());
  return target && type.setTarget(field, target);
}

}  // namespace

// Reading

bool UIDataStructConstructor::LoadStructData(KerrowStream& data, const TypeInfo& into) {
  const std::string name = data.ReadString();
  const ClassInfo* type = findClass(name);
  // The field's class must be the named one or derived from it: a block of a base class names
  // fields that the derived record has too, while the reverse could name fields that the record
  // lacks.
  if (!type || into.kind != Kind::Record || !into.classInfo().isA(*type))
    return refuse("a record of the class \"" + name + "\" doesn't fit its field");
  if (m_depth > kDeepestRecord) return refuse("records of the class " + name + " are nested too deeply");
  // No script name marks the block as a record's, which narrows the tokens that LoadFields takes.
  return LoadFields(data, *type, std::nullopt);
}

// Each field is a name, a token and a value whose layout depends on the token, so every branch has
// to consume exactly its value or give up. The presence of scriptName also selects the format:
// without it, only plain values, lists and single objects are accepted.
bool UIDataStructConstructor::LoadFields(KerrowStream& data, const ClassInfo& type,
                                         const std::optional<std::string>& scriptName) {
  using Holds = Entry::Holds;
  for (int32_t left = data.ReadInt(); left > 0; --left) {
    const std::string name = data.ReadString();
    const int32_t token = data.ReadInt();
    const Field* field = type.field(name);
    if (!field) {
      // A name that the class doesn't have is tolerated only when it is listed as dropped; any
      // other one ends the loading.
      if (!IsDroppedField(type, name)) return refuse("脚本" + type.name() + "不存在属性 " + name);
      if (!skipValue(data, token, scriptName.has_value())) return refuse("the value of " + name + " can't be read");
      continue;
    }
    // The reference stays valid through this pass, since nested records are added to the entry's
    // own list and not to m_entries.
    Entry& entry = m_entries.emplace_back(field);
    const bool resource = isResourceToken(token);

    if (isValueToken(token)) {
      entry.value = ReadScriptValue(data, token);
    } else if (token == T::FLAG_GAMEOBJECT_UICUSTOM_ARRAY_TOKEN) {
      if (!LoadList(data, entry, scriptName)) return false;
    } else if (token == T::FLAG_GAMEOBJECT_UICUSTOM_INST_TOKEN) {
      entry.holds = Holds::Object;
      entry.ids = {data.ReadInt()};
    } else if (!scriptName) {
      // This has to stand before the branches below: enumerations, single records, resources and
      // fonts belong to a component's block alone.
      return unknownToken("数据集" + type.name(), token, *field);
    } else if (token == T::FLAG_GAMEOBJECT_CUSTOM_ENUM_TOKEN) {
      data.ReadString();  // the field knows its enumeration
      const std::string member = data.ReadString();
      data.ReadInt();
      // The member's name decides and the number in the stream is discarded. If the stream says
      // "Right" with 2 and the enumeration now has Right = 3, the field gets 3. A field that has
      // no enumeration is a misfit.
      const int64_t* number = field->type->members ? field->type->members().find(member) : nullptr;
      if (!number) return misfit(*field);
      entry.value = *number;
    } else if (token == T::FLAG_GAMEOBJECT_UICUSTOM_STRUCT_TOKEN) {
      entry.holds = Holds::Record;
      if (!entry.records.emplace_back().LoadStructData(data, *field->type)) return false;
    } else if (resource || token == T::FLAG_GAMEOBJECT_UICUSTOM_FONT_TOKEN) {
      entry.holds = resource ? Holds::Resource : Holds::Font;
      // A braced list is evaluated in order, so the id is read before the size. A resource has no
      // size and gets 0 as its second number.
      entry.ids = {data.ReadInt(), resource ? 0 : data.ReadInt()};
    } else {
      return unknownToken(type.name(), token, *field);
    }
    // Plain values aren't tested here; SetValues finds out when the field takes them.
    if (entry.holds == Holds::Object && field->type->kind != Kind::Ref) return misfit(*field);
  }
  // Asked once after all fields: entries made from reads past the end are refused together with
  // the whole block.
  return !data.Overrun() || refuse("the fields of " + type.name() + " are cut short");
}

// Reads the element's token and the count, then the elements into the entry. Lists of records,
// objects and plain values are told apart by the element's token.
bool UIDataStructConstructor::LoadList(KerrowStream& data, Entry& entry,
                                       const std::optional<std::string>& scriptName) const {
  const int32_t token = data.ReadInt(), count = data.ReadCount(1);
  // Has to come before the next line, because only a list is known to have an element type.
  if (entry.field->type->kind != Kind::List) return misfit(*entry.field);
  const TypeInfo& element = *entry.field->type->element;
  if (token == T::FLAG_GAMEOBJECT_UICUSTOM_STRUCT_TOKEN) {
    entry.holds = Entry::Holds::Records;
    data.ReadString();  // each one names its class again
    for (int32_t i = 0; i < count; ++i) {
      UIDataStructConstructor& record = entry.records.emplace_back();
      // Set before LoadStructData, which compares it with the limit.
      record.m_depth = m_depth + 1;
      if (!record.LoadStructData(data, element)) return false;
    }
  } else if (token == T::FLAG_GAMEOBJECT_UICUSTOM_INST_TOKEN) {
    entry.holds = Entry::Holds::Objects;
    if (scriptName) data.ReadString();
    for (int32_t i = 0; i < count; ++i) entry.ids.push_back(data.ReadInt());
    // An empty list is refused here as well if its elements can't refer to objects.
    if (element.kind != Kind::Ref) return misfit(*entry.field);
  } else if (isValueToken(token)) {
    entry.value = ReadScriptValues(data, token, count);
  } else if (count == 0) {  // nothing of it has to be read, so the rest is good
    LDebug::Error("逻辑错误，错误的Token:", token);
    entry.value = ValueList();
  } else {
    return unknownToken(scriptName.value_or(""), T::FLAG_GAMEOBJECT_UICUSTOM_ARRAY_TOKEN, *entry.field);
  }
  return true;
}

// Setting

void UIDataStructConstructor::SetValues(void* object) const {
  for (const Entry& entry : m_entries) {
    // Everything else waits for SetReferences or SetResources.
    if (entry.holds != Entry::Holds::Value) continue;
    try {
      entry.field->type->take(entry.field->in(object), entry.value);
    } catch (const InvalidCast& e) {
      // The cast doesn't know which field it was for, so the name is added here.
      throw BadData("the field " + entry.field->name + ": " + e.what());
    }
  }
}

void UIDataStructConstructor::SetReferences(void* object, const std::string& owner,
                                            const InstantiatedObjects& objects) const {
  const auto set = [&](const Entry& entry) {
    const TypeInfo& type = *entry.field->type;
    void* field = entry.field->in(object);
    // An id of -1 means no object: it counts as success and leaves the place as it is. Otherwise
    // the message tells an object that doesn't fit from an id that the template doesn't have.
    const auto link = [&](const TypeInfo& ref, void* at, int32_t id) {
      Object* target = objects.dInstantiatedObjects.get(id);
      if (id == -1 || refer(ref, at, target)) return true;
      return target ? misfit(*entry.field)
                    : refuse(owner + "中" + entry.field->name + "引用了外部UI实例id（" + toText(id) + ")");
    };
    const auto fill = [&](const TypeInfo& recordType, void* at, const UIDataStructConstructor& from) {
      void* record = recordType.record(at, true);
      if (!record) throw BadData("no record can be made for the field " + entry.field->name);
      // The record's plain values come first, then its own records and objects by recursion. A
      // record has no name, hence "none" in messages.
      from.SetValues(record);
      from.SetReferences(record, "none", objects);
    };
    if (entry.holds == Entry::Holds::Object) {
      link(type, field, entry.ids[0]);
    } else if (entry.holds == Entry::Holds::Record) {
      fill(type, field, entry.records[0]);
    } else if (entry.holds == Entry::Holds::Objects || entry.holds == Entry::Holds::Records) {
      // Emptied first, so that elements from the constructor don't remain in front of the loaded
      // ones.
      type.resize(field, 0);
      // The address is asked for after each growth and used at once, so it never has to survive
      // the next resize.
      const auto appended = [&] {
        type.resize(field, type.count(field) + 1);
        return type.at(field, type.count(field) - 1);
      };
      for (const UIDataStructConstructor& record : entry.records) fill(*type.element, appended(), record);
      // A failed link takes its place away again, while -1 keeps one. From the ids 5, -1 and 9,
      // with 9 unknown, a list of two remains: object 5 and an unset place.
      for (const int32_t id : entry.ids)
        if (!link(*type.element, appended(), id)) type.resize(field, type.count(field) - 1);
    }
  };
  using Holds = Entry::Holds;
  // Goes by kind and not by the order in the stream. Value, Resource and Font are left out because
  // the other setters handle them.
  for (const Holds holds : {Holds::Records, Holds::Record, Holds::Objects, Holds::Object})
    for (const Entry& entry : m_entries)
      if (entry.holds == holds) set(entry);
}

// Looking at the own entries is enough: records can't hold resources, since LoadFields refuses
// those tokens in them.
std::optional<int32_t> UIDataStructConstructor::MissingResource(const NeededResources& resources) const {
  for (const Entry::Holds holds : {Entry::Holds::Resource, Entry::Holds::Font})
    for (const Entry& entry : m_entries)
      if (entry.holds == holds && !resources.Get(entry.ids[0])) return entry.ids[0];
  return std::nullopt;
}

void UIDataStructConstructor::SetResources(Component& component, const NeededResources& resources) const {
  for (const Entry::Holds holds : {Entry::Holds::Resource, Entry::Holds::Font})
    for (const Entry& entry : m_entries) {
      if (entry.holds != holds) continue;
      // MissingResource should have found nothing before this runs, as the message below may use
      // the resource's name.
      const ResourcePtr resource = resources.Get(entry.ids[0]);
      if (auto* font = dynamic_cast<FontResource*>(resource.get()); font && holds == Entry::Holds::Font)
        font->FontSize(entry.ids[1]);
      const TypeInfo& type = *entry.field->type;
      // The resource's object may be a node, in which case refer takes the component that the
      // field wants from it.
      if (refer(type, entry.field->in(&component), resources.Share<Object>(entry.ids[0]))) continue;
      const bool atlasOrFont = type.kind == Kind::Ref && type.classInfo().isA(classOf<Component>());
      LDebug::Error(atlasOrFont ? resource->name() + "资源读取错误 " : "逻辑错误，域类型不对应 ", component.name());
    }
}

// The component

bool UIScriptConstructor::LoadData(KerrowStream data) {
  const std::string name = data.ReadString();
  m_tScriptType = findClass(name);
  // An abstract class is refused now because Make has to create an instance.
  if (!m_tScriptType || m_tScriptType->isAbstract() || !m_tScriptType->isA(classOf<Component>()))
    return refuse("there is no component class \"" + name + "\"");
  m_sScriptName = data.ReadString();
  m_bEnable = data.ReadBool();
  // The optional made from the name has a value whatever the text is, so the block is read as a
  // component's.
  return m_fields.LoadFields(data, *m_tScriptType, m_sScriptName);
}

// The component's own resources are checked before the base class goes on, so that the log names
// the id and the script.
bool UIScriptConstructor::LoadRelativeResource(const NeededResources& resources) {
  if (const std::optional<int32_t> id = m_fields.MissingResource(resources))
    return refuse("perfab has " + toText(*id) + " resource but missing in resourcerelationship csv -->scriptName(" +
                  m_sScriptName + ")");
  return IOutterConstructor::LoadRelativeResource(resources);
}

// Sets only what depends on no other object; references follow in SetDataToInstantiate.
Component* UIScriptConstructor::Make(SceneObject& node, KerrowStream&) {
  Component* component = node.add(*m_tScriptType);
  if (!component) throw BadData(m_tScriptType->name() + " can't be added to " + node.name());
  component->setEnabled(m_bEnable);
  if (!m_sScriptName.empty()) component->setName(m_sScriptName);
  m_fields.SetValues(component);
  return component;
}

void UIScriptConstructor::SetDataToInstantiate(const InstantiatedObjects& objects) {
  auto* component = as<Component>(objects.dInstantiatedObjects.get(nObjectId));
  // The class must be exactly the loaded one. A derived class is passed over too, since the
  // entries were resolved against m_tScriptType.
  if (!component || &component->classInfo() != m_tScriptType) return;
  if (HasNeeded()) m_fields.SetResources(*component, Needed());
  m_fields.SetReferences(component, component->name(), objects);
}

}  // namespace client
