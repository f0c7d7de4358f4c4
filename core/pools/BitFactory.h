// Bit sets of 32, 64, 128 or any number of bits, taken from pools.
//
//   Bit* set = BitFactory::Inst()->GetBit(64);
//   set->SetValue(5, 30, 4);              // 4 bits from bit 30 on
//   if (set->IsActive(32)) ...
//   PoolManager::Inst()->Delete(set);
//
// Fields and bits outside the set are refused with a warning. Main thread only.
#pragma once

#include <cstdint>
#include <vector>

#include "core/pools/PoolManager.h"

namespace client {

class Bit : public PoolObject {
 public:
  // The highest bit.
  int32_t HighestBit() const { return m_uDigit; }
  // Bit 0 is the lowest of the first word.
  const std::vector<uint32_t>& AllValue() const { return m_vData; }

  void Initialize() override { Clear(); }
  void Clear() { m_vData.assign(m_vData.size(), 0); }

  // A field of 1 to 32 bits; its lowest bit is the one at the offset. Setting adds bits and clears none.
  uint32_t GetValue(int32_t offset, int32_t length) const;
  void SetValue(uint32_t nValue, int32_t offset, int32_t length);
  // One bit, on or off.
  void SetBitByBool(int32_t digit, bool value);
  bool IsActive(int32_t digit) const;

  // Sets of the same width with the same bits.
  bool Equal(const Bit& rhs) const { return m_uDigit == rhs.m_uDigit && m_vData == rhs.m_vData; }
  // True when every bit of the pattern is set here too. A pattern that is wider than this set, or none, doesn't match.
  bool MatchPatten(const Bit* patten) const;

  // The word with only this bit (modulo 32) set.
  static constexpr uint32_t GetSingleBit(int32_t digit) { return 1u << (digit & 31); }
  // How many binary digits the value has; 32 for a negative one.
  static int32_t GetLength(int32_t value);

 protected:
  Bit(int32_t type, int32_t highest) : PoolObject(type) { resize(highest); }
  void resize(int32_t highest);

 private:
  bool validate(uint32_t value, int32_t offset, int32_t length) const;

  int32_t m_uDigit = 0;
  std::vector<uint32_t> m_vData;
};

template <int32_t TYPE, int32_t HIGHEST>
class FixedBit final : public Bit {
 public:
  FixedBit() : Bit(TYPE, HIGHEST) {}
};
using Bit32 = FixedBit<ePoolObjectType::eBit32, 31>;
using Bit64 = FixedBit<ePoolObjectType::eBit64, 63>;
using Bit128 = FixedBit<ePoolObjectType::eBit128, 127>;

class BitAny final : public Bit {
 public:
  BitAny() : Bit(ePoolObjectType::eBitAny, 0) {}
  // Empties it and gives it the bits 0 to `length`, one more than the number says.
  void Reset(int32_t length) { resize(length); }
};

class BitFactory : public SingletonOf<BitFactory> {
 public:
  // Registers the pools of the four kinds.
  BitFactory();
  void InitSingleton() override {}
  void UnInitSingleton() override {}

  // An empty set for this many bits. The caller gives it back to the pool manager.
  Bit* GetBit(int32_t length);
};

}  // namespace client
