// LuaArrAccess: reads and writes the numbers in a Lua table's array part; in LuaJIT straight in the machine's memory.
//
//   fillNumbers<float>(table, positions);          // this way when BuildConfig::UseLuaCSArr is on
//
//   local access = LuaArrAccessAPI.CreateLuaShareAccess()
//   LuaArrAccessAPI.PinFunction(numbers, access)
//   access:SetInt(1, 7)
//
// An accessor is given a table, never an address. It keeps the table alive and looks for the array anew at each call,
// so a table that has grown needs no new pin. Main thread only.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "core/Platform.h"
#include "platform/base/error.h"
#include "platform/lua/ref.h"

namespace platform {
template <class T>
class ClassOf;
class LuaState;
}  // namespace platform

namespace client {

struct LuaAdapterException : Error {
  using Error::Error;
  static std::string GenMessage(bool isNull, int32_t index, uint32_t arrSize);
  static void ThrowIfNeeded(bool isNull, int32_t index, uint32_t arrSize);  // unless `isNull`
};

class LuaArrAccess {
 public:
  virtual ~LuaArrAccess() = default;
  virtual std::string ToString() const = 0;

  void OnPin(const LuaTable& table) { m_table = table; }
  void OnGC() { m_table = {}; }
  bool IsValid() const { return bool(m_table); }
  // The largest index that may be used.
  virtual uint32_t GetArrayCapacity() const = 0;
  // Finds out how the machine stores numbers, from a table of 32167, 9527.5 and -2000000; throws when it can't.
  virtual void AutoDetectArch() {}

  // An index outside the array throws LuaAdapterException. Without a table these give 0 and do nothing.
  double GetDouble(int32_t index) const { return holds(index) ? read(index) : 0; }
  int32_t GetInt(int32_t index) const { return int32_t(GetUInt(index)); }
  uint32_t GetUInt(int32_t index) const;
  void SetDouble(int32_t index, double value) {
    if (holds(index)) write(index, value);
  }
  void SetInt(int32_t index, int32_t value) { SetDouble(index, value); }
  void SetUInt(int32_t index, uint32_t value) { SetDouble(index, value); }

  static void describe(ClassOf<LuaArrAccess>& c);

 protected:
  explicit LuaArrAccess(int32_t firstIndex) : m_firstIndex(firstIndex) {}
  virtual double read(int32_t index) const = 0;
  virtual void write(int32_t index, double value) = 0;
  std::string address() const;

  LuaTable m_table;

 private:
  bool holds(int32_t index) const;
  const int32_t m_firstIndex;
};

// How the running LuaJIT marks the whole numbers that it doesn't store as doubles.
struct LuaJitType {
  static constexpr uint32_t LJ_TNUMX = 0xFFFFFFF2;
  static inline uint32_t LJ_TISNUM = LJ_TNUMX;
  static inline bool LJ_DUALNUM = true, GC64 = false;
};

class LuaJitArrAccess final : public LuaArrAccess {
 public:
  LuaJitArrAccess() : LuaArrAccess(0) {}
  std::string ToString() const override { return "LuaJitTablePin " + address(); }
  uint32_t GetArrayCapacity() const override;
  void AutoDetectArch() override;

  // Without any check, not even of what the place holds.
  int32_t GetIntFast(int32_t index) const;
  double GetDoubleFast(int32_t index) const;
  // The array's 8-byte values from index 0 on; good until a script runs or the table is changed in another way.
  std::span<uint64_t> slots() const;

 private:
  double read(int32_t index) const override;
  void write(int32_t index, double value) override;
};

// For every other machine: through Lua's own calls. Its array is the sequence from index 1.
class Lua51ArrAccess final : public LuaArrAccess {
 public:
  Lua51ArrAccess() : LuaArrAccess(1) {}
  std::string ToString() const override { return "Lua51ArrAccess " + address(); }
  uint32_t GetArrayCapacity() const override;

 private:
  double read(int32_t index) const override;
  void write(int32_t index, double value) override;
};

struct LuaArrAccessAPI {
  // Scripts tell which kind of Lua they run in.
  static inline bool IsLuajit = false;
  static void Init(bool IsJit) { IsLuajit = IsJit; }
  // Whatever they tell, memory is touched only once this has found the tables as they are expected.
  static void Probe(LuaState& lua);
  static std::shared_ptr<LuaArrAccess> CreateLuaShareAccess();
};

// A table with its accessor.
struct LuaAccessTableWrap {
  explicit LuaAccessTableWrap(const LuaTable& t) : table(t) { UpdatePin(); }
  void UpdatePin() { acc->OnPin(table); }

  const LuaTable table;
  const std::shared_ptr<LuaArrAccess> acc = LuaArrAccessAPI::CreateLuaShareAccess();
};

// Writes the numbers into the table from an index on. With BuildConfig::UseLuaCSArr they always begin at 1, and an
// array that they would fill is first doubled, with zeros. For int32_t, uint32_t, float and double.
template <class T>
void fillNumbers(const LuaTable& to, std::span<const T> numbers, int32_t first = 1);

}  // namespace client
