// UIScriptConstructor: a component of the interface in a template's token file: its class, name and enabled flag, and
// values for its stored fields by their names. Values may be records, resources and other objects of the template, and
// lists of these.
//
// All is set on the master copy, references once that is whole; clones then refer to their own objects.
#pragma once

#include "resources/templates/ScriptConstructors.h"

namespace client {

// The fields of a component or of a record in it, as a block gives them.
class UIDataStructConstructor {
 public:
  // Reads the count and the fields; a fault is logged, and false. A component's block has a name and allows more.
  bool LoadFields(KerrowStream& data, const ClassInfo& type, const std::optional<std::string>& scriptName);
  // Reads a whole block of a record, which must fit a field of this type.
  bool LoadStructData(KerrowStream& data, const TypeInfo& into);

  // Values that refer to nothing. Throws BadData for one that doesn't fit its field.
  void SetValues(void* object) const;
  // Records and objects of the template; `owner` is the name for messages.
  void SetReferences(void* object, const std::string& owner, const InstantiatedObjects& objects) const;
  void SetResources(Component& component, const NeededResources& resources) const;
  // The first one that isn't among these.
  std::optional<int32_t> MissingResource(const NeededResources& resources) const;

 private:
  struct Entry {
    enum class Holds { Value, Resource, Font, Object, Objects, Record, Records };
    const Field* field;
    Holds holds = Holds::Value;
    Value value;
    std::vector<int32_t> ids;  // of objects; or of a resource, and a font's size
    std::vector<UIDataStructConstructor> records;
  };
  bool LoadList(KerrowStream& data, Entry& entry, const std::optional<std::string>& scriptName) const;

  int m_depth = 0;  // of records within records
  std::vector<Entry> m_entries;
};

class UIScriptConstructor final : public IOutterConstructor {
 public:
  bool LoadData(KerrowStream data) override;
  bool LoadRelativeResource(const NeededResources& resources) override;
  void SetDataToInstantiate(const InstantiatedObjects& objects) override;

 protected:
  Component* Make(SceneObject& node, KerrowStream&) override;

 private:
  const ClassInfo* m_tScriptType = nullptr;
  std::string m_sScriptName;
  bool m_bEnable = true;
  UIDataStructConstructor m_fields;
};

}  // namespace client
