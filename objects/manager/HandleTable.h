// HandleTable: things by small numbers from 1 to N - 1. A freed number is the next one to be given again.
//
//   const uint32_t handle = table.Issue();     // 0 when all are taken; it stands for nothing yet
//   table.Put(handle, std::make_shared<Thing>(handle));
//   if (Thing* thing = table.Get(handle)) ...
//   table.Free(handle);
#pragma once

#include <algorithm>
#include <array>
#include <bitset>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

namespace client {

template <class T, uint32_t N>
class HandleTable {
 public:
  using Slots = std::array<std::shared_ptr<T>, N>;

  uint32_t Issue() {
    if (m_free.empty() && m_highest + 1 == N) return 0;
    const uint32_t handle = m_free.empty() ? ++m_highest : m_free.back();
    if (!m_free.empty()) m_free.pop_back();
    m_issued.set(handle);
    return handle;
  }
  // For a number that was issued.
  void Put(uint32_t handle, std::shared_ptr<T> thing) { m_slots.at(handle) = std::move(thing); }
  // Takes back a number, and hands out what it stood for. One that wasn't issued is ignored.
  std::shared_ptr<T> Free(uint32_t handle) {
    if (handle >= N || !m_issued[handle]) return nullptr;
    m_issued.reset(handle);
    m_free.push_back(handle);
    return std::exchange(m_slots[handle], nullptr);
  }

  // None for any number that stands for nothing.
  T* Get(uint32_t handle) const { return handle < N ? m_slots[handle].get() : nullptr; }
  const Slots& All() const { return m_slots; }
  uint32_t Highest() const { return m_highest; }
  int32_t Count() const { return int32_t(N - std::ranges::count(m_slots, nullptr)); }
  // By rising number; things may come and go meanwhile.
  void Each(auto call) const {
    for (uint32_t handle = 1; handle <= m_highest; ++handle)
      if (T* thing = m_slots[handle].get()) call(*thing);
  }

 private:
  Slots m_slots;
  std::bitset<N> m_issued;
  std::vector<uint32_t> m_free;
  uint32_t m_highest = 0;
};

}  // namespace client
