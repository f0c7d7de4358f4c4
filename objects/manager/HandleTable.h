// HandleTable: things by small numbers from 1 to N - 1. A freed number is the next one to be given again.
//
//   const uint32_t handle = table.Issue();     // 0 when all are taken
//   table.Put(handle, std::make_shared<Thing>(handle));
//   if (Thing* thing = table.Get(handle)) ...
//   table.Free(handle);
#pragma once

#include <array>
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
    if (m_free.empty()) return m_highest + 1 < N ? ++m_highest : 0;
    const uint32_t handle = m_free.back();
    m_free.pop_back();
    return handle;
  }
  // For a number that was issued.
  void Put(uint32_t handle, std::shared_ptr<T> thing) { m_slots.at(handle) = std::move(thing); }
  // Takes back a number that was issued, and hands out what it stood for.
  std::shared_ptr<T> Free(uint32_t handle) {
    m_free.push_back(handle);
    return std::exchange(m_slots.at(handle), nullptr);
  }

  // None for any number that stands for nothing.
  T* Get(uint32_t handle) const { return handle < N ? m_slots[handle].get() : nullptr; }
  const Slots& All() const { return m_slots; }
  uint32_t Highest() const { return m_highest; }
  int32_t Count() const { return int32_t(m_highest - m_free.size()); }
  // By rising number; things may come and go meanwhile.
  void Each(auto call) const {
    for (uint32_t handle = 1; handle <= m_highest; ++handle)
      if (T* thing = m_slots[handle].get()) call(*thing);
  }

 private:
  Slots m_slots;
  std::vector<uint32_t> m_free;
  uint32_t m_highest = 0;
};

}  // namespace client
