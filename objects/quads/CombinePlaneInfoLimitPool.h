// CombinePlaneInfoLimitPool: quads by id, of which only so many are drawn. The others wait for a slot, and keep their
// ids when they get one.
#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

class CombinePlaneInfoLimitPool {
 public:
  explicit CombinePlaneInfoLimitPool(int32_t slots);

  // The id that was freed last, else a new one, from 0.
  int32_t CreateCombineBase();
  // Both are false, with a warning, for an id that isn't in use. A vertex is x, y and the size along both.
  bool SetVertex(int32_t id, Vec4 vertex);
  bool RemoveObject(int32_t id);

  // The vertex of each slot; zero for a free one.
  const std::vector<Vec4>& GetList() const { return m_vData; }
  int32_t GetRenderCount() const { return int32_t(m_vData.size() - m_vWait.size()); }

 private:
  static constexpr int32_t kFree = -2, kWaiting = -1;
  struct CombinePlaneInfo {
    int32_t m_iIndex = kFree;  // its slot
    Vec4 m_vertex{};
  };
  CombinePlaneInfo* find(int32_t id, const char* complaint);

  std::vector<CombinePlaneInfo> m_dAllData;  // by id
  std::vector<Vec4> m_vData;
  std::vector<int32_t> m_vWaitId, m_vOutUse;  // free ids; those that wait for a slot
  std::deque<int32_t> m_vWait;                // free slots
};

}  // namespace client
