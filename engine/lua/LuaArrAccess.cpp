/*
 * Moves numbers between the program and Lua tables, either straight through the memory of a LuaJIT
 * table's array or through the Lua API. Probe has to succeed before the direct way is used: it
 * makes a table of known numbers and lets AutoDetectArch look for settings that read them back.
 * Those settings are static in LuaJitType and decide how later reads take a slot. fillNumbers
 * makes room in a table and then writes a whole list into it.
 */
#include "engine/lua/LuaArrAccess.h"

#include <bit>
#include <cmath>
#include <cstring>

#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "platform/base/number.h"
#include "platform/lua/call.h"

namespace client {
namespace {

// In LuaJIT's table object with references of 8 bytes.
constexpr size_t arrayAt = 16, arraySizeAt = 48;
// Set by Probe alone; until then CreateLuaShareAccess hands out the access through the Lua API.
bool layoutIsKnown = false;

// The machine keeps everything that is no number in the other NaNs; one from outside could pass for a table.
uint64_t slotOf(double value) { return std::isnan(value) ? 0xFFF8000000000000 : std::bit_cast<uint64_t>(value); }

// With GC64 the tag is the top 17 bits, and the signed shift extends it: a tag of -14 comes out as
// uint32_t(-14). Otherwise it is the upper 32 bits, and without LJ_DUALNUM no slot counts as an
// integer.
bool IsIntType(uint64_t slot) {
  using T = LuaJitType;
  return T::GC64 ? uint32_t(int64_t(slot) >> 47) == T::LJ_TISNUM : T::LJ_DUALNUM && slot >> 32 == T::LJ_TISNUM;
}

}  // namespace

std::string LuaAdapterException::GenMessage(bool isNull, int32_t index, uint32_t arrSize) {
  return isNull ? "ptr is null" : "index error " + toText(index) + " " + toText(arrSize);
}
// Throws for a bad index only; with a null table it returns, and holds() then answers false.
void LuaAdapterException::ThrowIfNeeded(bool isNull, int32_t index, uint32_t arrSize) {
  if (!isNull) throw LuaAdapterException(GenMessage(false, index, arrSize));
}

// The capacity itself is still a valid index. With a capacity of 3, index 4 throws "index error 4
// 3".
bool LuaArrAccess::holds(int32_t index) const {
  const uint32_t capacity = GetArrayCapacity();
  if (capacity > 0 && index >= m_firstIndex && uint32_t(index) <= capacity) return true;
  LuaAdapterException::ThrowIfNeeded(!IsValid(), index, capacity);
  return false;
}

// Goes through double, which holds every 32-bit value exactly; a signed read would end at
// 2147483647.
uint32_t LuaArrAccess::GetUInt(int32_t index) const { return uint32_t(detail::wholeFromLua(GetDouble(index))); }

std::string LuaArrAccess::address() const { return toText(uint64_t(std::bit_cast<uintptr_t>(m_table.id()))); }

void LuaArrAccess::describe(ClassOf<LuaArrAccess>& c) {
  using A = LuaArrAccess;
  c.name("LuaArrAccess").msg("ToString", &A::ToString).msg("OnGC", &A::OnGC).msg("IsValid", &A::IsValid);
  c.msg("GetArrayCapacity", &A::GetArrayCapacity).msg("AutoDetectArch", &A::AutoDetectArch);
  c.msg("GetInt", &A::GetInt).msg("GetUInt", &A::GetUInt).msg("GetDouble", &A::GetDouble);
  c.msg("SetInt", &A::SetInt).msg("SetUInt", &A::SetUInt).msg("SetDouble", &A::SetDouble);
}

// --- LuaJIT

std::span<uint64_t> LuaJitArrAccess::slots() const {
  const auto* table = static_cast<const char*>(m_table.id());
  if (!table) return {};
  uint64_t* array;
  uint32_t size;
  // Read anew each time, because LuaJIT moves the array when the table grows. A span from before
  // that must not be used again.
  std::memcpy(&array, table + arrayAt, sizeof array);
  std::memcpy(&size, table + arraySizeAt, sizeof size);
  return {array, size};
}

// The size includes slot 0, so 4 slots mean a capacity of 3. The max keeps a table without slots
// at 0 instead of wrapping round.
uint32_t LuaJitArrAccess::GetArrayCapacity() const { return uint32_t(std::max<size_t>(slots().size(), 1) - 1); }

// Takes the low 32 bits, which are the number only if IsIntType accepts the slot.
int32_t LuaJitArrAccess::GetIntFast(int32_t index) const { return int32_t(slots()[size_t(index)]); }
double LuaJitArrAccess::GetDoubleFast(int32_t index) const { return std::bit_cast<double>(slots()[size_t(index)]); }

double LuaJitArrAccess::read(int32_t index) const {
  if (IsIntType(slots()[size_t(index)])) return GetIntFast(index);
  // A slot that holds no number has the bits of some NaN; slotOf makes them the one plain NaN.
  return std::bit_cast<double>(slotOf(GetDoubleFast(index)));
}
void LuaJitArrAccess::write(int32_t index, double value) { slots()[size_t(index)] = slotOf(value); }

void LuaJitArrAccess::AutoDetectArch() {
  using T = LuaJitType;
  const auto fits = [this](const char* arch) {
    // The fraction must come back as a double, while the whole numbers, one of them negative, may
    // be stored as tagged integers.
    const bool right = GetInt(1) == 32167 && GetDouble(2) == 9527.5 && GetInt(3) == -2000000;
    if (right) CLog::Info(std::string("luajit with ") + arch);
    return right;
  };
  // Each try below changes the static settings that IsIntType reads and leaves them in force if it
  // fits, so their order matters.
  if (fits("default arch")) return;
  T::LJ_TISNUM = uint32_t(-65537);
  if (!T::GC64 && fits("LJ64 + !GC64")) return;
  T::LJ_TISNUM = T::LJ_TNUMX;
  T::GC64 = true;
  if (fits("LJ64 + GC64")) return;
  T::GC64 = false;
  if (fits("LJ32 + !GC64")) return;
  T::LJ_DUALNUM = false;
  if (fits("DUALNUM == false")) return;
  throw LuaAdapterException("unknown arch for lua jit, try to modify this function to support it");
}

// --- Other machines

uint32_t Lua51ArrAccess::GetArrayCapacity() const {
  if (!m_table) return 0;
  const detail::LuaCall call(m_table.core(), 0);
  m_table.push(call.L);
  // This is the table's length, not the room it has.
  return uint32_t(lua_objlen(call.L, -1));
}
double Lua51ArrAccess::read(int32_t index) const { return m_table.at<Value>(index).number(); }
void Lua51ArrAccess::write(int32_t index, double value) { m_table.setAt(index, value); }

// --- Choosing and using them

void LuaArrAccessAPI::Probe(LuaState& lua) {
  // The offsets above hold for references of 8 bytes only. After a failed probe a later call tries
  // again.
  if (layoutIsKnown || sizeof(void*) != 8) return;
  const detail::LuaCall call(lua.core(), 0);
  pushLua(call.context(), std::vector{32167.0, 9527.5, -2000000.0});
  LuaJitArrAccess access;
  access.OnPin(LuaTable(lua.core(), call.L, -1));
  // Three numbers and slot 0 make 4; any other size means that the offsets don't fit.
  if (access.slots().size() != 4) return;  // what is taken for the array's address is none either
  try {
    access.AutoDetectArch();
    layoutIsKnown = true;
  } catch (const LuaAdapterException& e) {
    CLog::Warn(e.what());
  }
}

std::shared_ptr<LuaArrAccess> LuaArrAccessAPI::CreateLuaShareAccess() {
  if (IsLuajit && layoutIsKnown) return std::make_shared<LuaJitArrAccess>();
  return std::make_shared<Lua51ArrAccess>();
}

template <class T>
void fillNumbers(const LuaTable& to, std::span<const T> numbers, int32_t first) {
  if (!BuildConfig::UseLuaCSArr || numbers.empty()) return to.fill(numbers, numbers.size(), first);
  const LuaAccessTableWrap wrap(to);
  // Zeros written in rising order make the array grow. For 10 numbers and a capacity of 3 the
  // limit goes 3, 6, 12, and indexes 2 to 12 are set; 11 and 12 stay 0.
  if (const size_t capacity = wrap.acc->GetArrayCapacity(); numbers.size() >= capacity) {
    size_t limit = capacity > 0 ? capacity : 2;
    while (limit <= numbers.size()) limit *= 2;
    for (size_t i = std::max<size_t>(capacity, 2) - 1; i <= limit; ++i) to.setAt(int(i), 0);
  }
  // A table with room for other keys may have put the new ones there.
  const auto* direct = dynamic_cast<const LuaJitArrAccess*>(wrap.acc.get());
  if (!direct || direct->GetArrayCapacity() < numbers.size()) return to.fill(numbers, numbers.size());
  // Fetched only after the growth, which may have moved the array.
  uint64_t* slot = direct->slots().data();
  // The increment comes before the write, so slot 0 is left alone and the first number lands at
  // index 1.
  for (const T number : numbers) *++slot = slotOf(double(number));
}

// The template is defined in this file, so another element type needs its line here. It must fit a
// double exactly, which 64-bit integers beyond 2^53 don't.
template void fillNumbers(const LuaTable&, std::span<const int32_t>, int32_t);
template void fillNumbers(const LuaTable&, std::span<const uint32_t>, int32_t);
template void fillNumbers(const LuaTable&, std::span<const float>, int32_t);
template void fillNumbers(const LuaTable&, std::span<const double>, int32_t);

}  // namespace client
