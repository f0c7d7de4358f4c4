/*
 * Packs bit fields into 32-bit words and lends such sets from pools. GetValue, SetValue and
 * SetBitByBool call validate first, so their word arithmetic can rely on the range. resize sets
 * the highest bit and the number of words together. GetBit draws on the pools that the BitFactory
 * constructor registers.
 */
#include "core/pools/BitFactory.h"

#include <bit>

#include "platform/base/log.h"

namespace client {

void Bit::resize(int32_t highest) {
  if (highest < 0) throw OutOfRanceError();
  m_uDigit = highest;
  // Bits count from 0, so a highest bit of 31 needs one word and 32 needs two.
  m_vData.assign(size_t(highest) / 32 + 1, 0);
}

bool Bit::validate(uint32_t value, int32_t offset, int32_t length) const {
  // A value that is too wide only warns; SetValue then cuts it to the field.
  if (length >= 0 && length < 32 && value >> length) logWarning("value越界");
  if (length >= 1 && length <= 32 && offset >= 0 && int64_t(offset) + length - 1 <= m_uDigit) return true;
  logWarning("越界");
  return false;
}

uint32_t Bit::GetValue(int32_t offset, int32_t length) const {
  if (!validate(0, offset, length)) return 0;
  const size_t word = size_t(offset) / 32;
  const int position = offset % 32;
  uint64_t bits = m_vData[word];
  // The field reaches into the next word, which exists because validate has checked the last bit.
  if (position + length > 32) bits |= uint64_t(m_vData[word + 1]) << 32;
  return uint32_t(bits >> position & ((uint64_t(1) << length) - 1));
}

void Bit::SetValue(uint32_t nValue, int32_t offset, int32_t length) {
  if (!validate(nValue, offset, length)) return;
  const size_t word = size_t(offset) / 32;
  // 64 bits keep what runs over the word's edge: 5 at offset 30 with length 4 becomes 0x140000000,
  // which sets bit 30 here and bit 0 of the next word.
  const uint64_t bits = (nValue & ((uint64_t(1) << length) - 1)) << offset % 32;
  m_vData[word] |= uint32_t(bits);
  if (bits >> 32) m_vData[word + 1] |= uint32_t(bits >> 32);
}

void Bit::SetBitByBool(int32_t digit, bool value) {
  if (!validate(0, digit, 1)) return;
  uint32_t& word = m_vData[size_t(digit) / 32];
  word = value ? word | GetSingleBit(digit) : word & ~GetSingleBit(digit);
}

bool Bit::IsActive(int32_t digit) const {
  return digit >= 0 && digit <= m_uDigit && m_vData[size_t(digit) / 32] & GetSingleBit(digit);
}

bool Bit::MatchPatten(const Bit* patten) const {
  // A pattern that is no wider has no more words than this set, so the loop stays inside m_vData.
  if (!patten || patten->m_uDigit > m_uDigit) return false;
  for (size_t i = 0; i < patten->m_vData.size(); ++i)
    if (patten->m_vData[i] & ~m_vData[i]) return false;
  return true;
}

int32_t Bit::GetLength(int32_t value) { return std::bit_width(uint32_t(value)); }

BitFactory::BitFactory()
    : SingletonOf(false, eSingletonInitDeclare::eBitFactorySingleton, eSingletonDeclare::eBitFactorySingleton) {
  PoolManager& pools = *PoolManager::Inst();
  pools.RegObjectPool(ePoolObjectType::eBitAny, std::make_unique<Pool<BitAny>>(32));
  pools.RegObjectPool(ePoolObjectType::eBit32, std::make_unique<Pool<Bit32>>(256));
  pools.RegObjectPool(ePoolObjectType::eBit64, std::make_unique<Pool<Bit64>>(128));
  pools.RegObjectPool(ePoolObjectType::eBit128, std::make_unique<Pool<Bit128>>(128));
}

Bit* BitFactory::GetBit(int32_t length) {
  PoolManager& pools = *PoolManager::Inst();
  switch (length) {
    case 32:
      return pools.New<Bit32>(ePoolObjectType::eBit32);
    case 64:
      return pools.New<Bit64>(ePoolObjectType::eBit64);
    case 128:
      return pools.New<Bit128>(ePoolObjectType::eBit128);
  }
  if (length < 0) throw OutOfRanceError();
  BitAny* set = pools.New<BitAny>(ePoolObjectType::eBitAny);
  // A used set still has the width of its last use.
  set->Reset(length);
  return set;
}

}  // namespace client
