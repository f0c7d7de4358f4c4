// CutSceneFields: a cutscene file while it is read or written. Each record lists its fields once, for both:
//
//   void CutSceneScaleKey::fields(CutSceneFields& f) {
//     f(mScale);
//     if (f.since(eCutSceneVersion::eCutVer6_TranstionMode)) f.member(mTransitionType, CutSceneTransitionMode::ToType);
//   }
//
// A file that ends too early throws BadData.
#pragma once

#include "core/streams/KerrowStream.h"
#include "cutscenes/data/CutSceneEnums.h"

namespace client {

class CutSceneFields {
 public:
  CutSceneFields(KerrowStream& stream, bool reading, int32_t version)
      : reading(reading), m_stream(stream), m_version(version) {}

  const bool reading;
  bool since(eCutSceneVersion version) const { return m_version >= version; }

  void operator()(auto&... values) {
    (one(values), ...);
    if (m_stream.Overrun()) throw BadData("the cutscene is cut short");
  }
  // One that older files have and nobody needs.
  template <class T>
  void skip() {
    T unused{};
    (*this)(unused);
  }
  // Of an enumeration, in two bytes.
  template <class E>
  void member(E& value, E (*convert)(int32_t)) {
    auto number = int16_t(value);
    (*this)(number);
    if (reading) value = convert(number);
  }
  // Writes this count, or answers the file's.
  int32_t count(size_t size) {
    if (size > INT16_MAX) throw BadData("a list of a cutscene holds 32767 entries at most");
    auto number = int16_t(size);
    (*this)(number);
    return number;
  }
  // Answers the count as it stands in the file.
  template <class T>
  int32_t list(std::vector<T>& entries, auto fieldsOf) {
    const int32_t size = count(entries.size());
    for (int32_t i = 0; i < size; ++i) fieldsOf(reading ? entries.emplace_back() : entries[size_t(i)]);
    return size;
  }

 private:
  void one(bool& v) { reading ? void(v = m_stream.ReadBool()) : m_stream.WriteBool(v); }
  void one(int16_t& v) { reading ? void(v = m_stream.ReadShort()) : m_stream.WriteShort(v); }
  void one(int32_t& v) { reading ? void(v = m_stream.ReadInt()) : m_stream.WriteInt(v); }
  void one(float& v) { reading ? void(v = m_stream.ReadFloat()) : m_stream.WriteFloat(v); }
  void one(std::string& v) { reading ? void(v = m_stream.ReadString()) : m_stream.WriteString(v); }
  void one(Vec3& v) { reading ? void(v = m_stream.ReadVector3()) : m_stream.WriteVector3(v); }
  void one(Color& v) { reading ? void(v = m_stream.ReadCorvaColor()) : m_stream.WriteCorvaColor(v); }

  KerrowStream& m_stream;
  const int32_t m_version;
};

// Gives a record of a family its Clone.
template <class Self, class Base>
struct ClonedAs : Base {
  using Base::Base;
  std::unique_ptr<typename Base::Family> Clone() const override {
    return std::make_unique<Self>(static_cast<const Self&>(*this));
  }
};

}  // namespace client
