// ElementFields: reads or writes the fields of a record, whatever the form. Records tell them in the order of the file:
//
//   void ANIMATION_ELEMENTDATA::fields(ElementFields& f) {
//     ELEMENTDATA::fields(f);
//     ELEMENT_FIELD(_uAnim);
//     if (f.version >= 37) ELEMENT_FIELD(_uAnimEndTime);
//   }
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "effects/records/ELEMENTSTREAMDATA.h"
#include "platform/base/math.h"
#include "platform/registry/types.h"

// A member under its own name; an enumeration with the function that makes a member of a stored number.
#define ELEMENT_FIELD(member, ...) f(#member, member __VA_OPT__(, ) __VA_ARGS__)

namespace client {

class ElementFields {
 public:
  // Named: by the fields' names, as people write them. It holds single fields only, no lists of records.
  enum class Form { Binary, Text, Named };

  ElementFields(Form form, bool reads, int32_t version) : form(form), reads(reads), version(version) {}
  virtual ~ElementFields() = default;

  const Form form;
  const bool reads;
  const int32_t version;

  virtual void operator()(const char* name, bool& value) = 0;
  virtual void operator()(const char* name, int32_t& value) = 0;
  virtual void operator()(const char* name, uint32_t& value) = 0;
  virtual void operator()(const char* name, float& value) = 0;
  virtual void operator()(const char* name, std::string& value) = 0;
  virtual void operator()(const char* name, Vec3& value) {
    for (int i = 0; i < 3; ++i) (*this)(name, value[i]);
  }
  virtual void operator()(const char* name, Color& value) {
    for (float* part : {&value.r, &value.g, &value.b, &value.a}) (*this)(name, *part);
  }
  template <class E>
  void operator()(const char* name, E& value, E (*fromNumber)(int32_t)) {
    int32_t number = value;
    member(name, number, enumOf<E>());
    if (reads) value = fromNumber(number);
  }

  // What has a place in the file but no meaning: written as given, dropped when read.
  template <class T>
  void unused(T value) {
    if (form != Form::Named) (*this)("", value);
  }
  void marker(std::string_view text) { unused(std::string(text)); }

  // Their count, then each through `one`, which takes an item. Those that are read are appended.
  template <class T, class One>
  void list(std::vector<T>& items, One one) {
    int32_t count = int32_t(items.size());
    (*this)("", count);
    // A count that is too high runs into the end of the data before it can use up the memory.
    for (int32_t i = 0; i < count; ++i) one(reads ? items.emplace_back() : items[size_t(i)]);
  }
  template <class T>
  void list(std::vector<T>& records) {
    list(records, [this](T& record) { record.fields(*this); });
  }

 protected:
  virtual void member(const char* name, int32_t& number, const EnumInfo& members) { (*this)(name, number); }
};

// Reads from a KerrowStream or an ElementKerrowText. Its end, and a float that is no number, throw BadData.
template <class Stream>
class ElementReader final : public ElementFields {
 public:
  explicit ElementReader(Stream& stream);
  using ElementFields::operator();
  void operator()(const char* name, bool& value) override;
  void operator()(const char* name, int32_t& value) override;
  void operator()(const char* name, uint32_t& value) override;
  void operator()(const char* name, float& value) override;
  void operator()(const char* name, std::string& value) override;

 private:
  template <class T>
  T whole(T value) const;
  Stream& m_stream;
};

// Writes to one of them.
template <class Stream>
class ElementWriter final : public ElementFields {
 public:
  explicit ElementWriter(Stream& stream);
  using ElementFields::operator();
  void operator()(const char* name, bool& value) override { m_stream.WriteBool(value); }
  void operator()(const char* name, int32_t& value) override { m_stream.WriteInt(value); }
  void operator()(const char* name, uint32_t& value) override { m_stream.WriteUInt(value); }
  void operator()(const char* name, float& value) override { m_stream.WriteFloat(value); }
  void operator()(const char* name, std::string& value) override { m_stream.WriteString(value); }

 private:
  Stream& m_stream;
};

}  // namespace client
