// The values that a particle definition is made of. Each record writes itself and reads what it wrote. Those with a
// type begin with it: their ReadValueitem reads that and makes the record, whose Read goes on from there. A type that
// isn't known throws BadData.
#pragma once

#include <memory>
#include <string>

#include "core/LeakTracker.h"
#include "core/streams/KerrowStream.h"

namespace client {

// The version is handed down, and changes nothing so far.
class BaseData : public LeakTracker {
 public:
  virtual void Save(KerrowStream& lf, uint32_t version) {}
  virtual void Read(KerrowStream& lf, uint32_t version) {}

 protected:
  static void saveAll(KerrowStream& lf, uint32_t version, auto&&... records) { (records.Save(lf, version), ...); }
  static void readAll(KerrowStream& lf, uint32_t version, auto&&... records) { (records.Read(lf, version), ...); }
  static void readType(KerrowStream& lf, int32_t wanted, const char* of);
};

template <class T, auto write, auto read>
class PlainValueData final : public BaseData {
 public:
  explicit PlainValueData(T value = {}) : ValueData(std::move(value)) {}
  T ValueData;
  void Save(KerrowStream& lf, uint32_t) override { (lf.*write)(ValueData); }
  void Read(KerrowStream& lf, uint32_t) override { ValueData = (lf.*read)(); }
};
using ValueBoolData = PlainValueData<bool, &KerrowStream::WriteBool, &KerrowStream::ReadBool>;
using ValueIntData = PlainValueData<int32_t, &KerrowStream::WriteInt, &KerrowStream::ReadInt>;
using ValueUIntData = PlainValueData<uint32_t, &KerrowStream::WriteUInt, &KerrowStream::ReadUInt>;
using ValueFloatData = PlainValueData<float, &KerrowStream::WriteFloat, &KerrowStream::ReadFloat>;
using ValueStringData = PlainValueData<std::string, &KerrowStream::WriteString, &KerrowStream::ReadString>;

// Names a resource.
class ValueResData final : public BaseData {
 public:
  ValueResData(uint32_t id, std::string name) : _id(id), _name(std::move(name)) {}
  ValueUIntData _id;
  ValueStringData _name, _extData;
  void Save(KerrowStream& lf, uint32_t version) override { saveAll(lf, version, _id, _name, _extData); }
  void Read(KerrowStream& lf, uint32_t version) override { readAll(lf, version, _id, _name, _extData); }
};

// One number, and three. So far all are constants.
class ValueOneBaseData : public BaseData {
 public:
  ValueIntData _type;
  void Save(KerrowStream& lf, uint32_t version) override { _type.Save(lf, version); }
  static std::unique_ptr<ValueOneBaseData> ReadValueitem(KerrowStream& lf, uint32_t version);
};

class ValueOneConstData final : public ValueOneBaseData {
 public:
  explicit ValueOneConstData(float value) : _value(value) {}
  ValueFloatData _value;
  void Save(KerrowStream& lf, uint32_t version) override { saveAll(lf, version, _type, _value); }
  void Read(KerrowStream& lf, uint32_t version) override { _value.Read(lf, version); }
};

class ValueThreeBaseData : public BaseData {
 public:
  ValueIntData _type;
  virtual Vec3 TransToVec3D() const = 0;
  static std::unique_ptr<ValueThreeBaseData> ReadValueitem(KerrowStream& lf, uint32_t version);
};

class ValueThreeConstData final : public ValueThreeBaseData {
 public:
  ValueThreeConstData(float x, float y, float z) : _x(x), _y(y), _z(z) {}
  ValueFloatData _x, _y, _z;
  Vec3 TransToVec3D() const override { return {_x.ValueData, _y.ValueData, _z.ValueData}; }
  void Save(KerrowStream& lf, uint32_t version) override { saveAll(lf, version, _type, _x, _y, _z); }
  void Read(KerrowStream& lf, uint32_t version) override { readAll(lf, version, _x, _y, _z); }
};

}  // namespace client
