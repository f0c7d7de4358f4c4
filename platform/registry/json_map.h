// Stored fields as JSON: a member a field, by name.
//
//   const std::string text = writeJson(toJson(style));
//   fromJson(parseJson(text), style);   // members that are missing leave their fields as they are
//
// Vectors are {"x","y","z"}, colours {"r","g","b","a"}, byte colours the same with whole numbers; lists of the parts,
// [1, 0.5], are read as well. Enumerations are numbers; their names are read as well.
#pragma once

#include <string>

#include "platform/base/json.h"
#include "platform/registry/registry.h"

namespace platform {

// The mapping itself, for whoever has references to engine objects in fields or collects the faults.
class JsonMapper {
 public:
  virtual ~JsonMapper() = default;

  void read(const ClassInfo& type, void* object, const Json& members);
  Json write(const ClassInfo& type, const void* object);

 protected:
  // What a field's text stands for. Here there are no references.
  virtual Object* find(const std::string& link, const ClassInfo& wanted);
  virtual std::string linkTo(const Object& target) { return {}; }
  // Throws BadData with the place; who returns instead goes on with the next field.
  virtual void fault(const std::string& what);

  // Where the reader is, for messages; a part is taken back at the end of its scope.
  std::string place_;
  class At {
   public:
    At(JsonMapper& mapper, const std::string& part) : place_(mapper.place_), length_(place_.size()) { place_ += part; }
    ~At() { place_.resize(length_); }

   private:
    std::string& place_;
    size_t length_;
  };

  void readValue(const TypeInfo& type, void* at, const Json& json);
  Json writeValue(const TypeInfo& type, const void* at);

  bool strict_ = false;    // a member without a field is a fault
  bool readable_ = false;  // writes vectors as lists and enumerations by name
};

template <class T>
Json toJson(const T& record) {
  return JsonMapper().write(classOf<T>(), &record);
}
// Throws BadData when a member does not fit its field.
template <class T>
void fromJson(const Json& json, T& record) {
  JsonMapper().read(classOf<T>(), &record, json);
}

}  // namespace platform
