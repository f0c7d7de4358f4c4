// DisplayDestroyQueue: deleted displays, which end a few at a time, the newest first. One that is still taking its
// equipment off waits for that.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace client {

class DisplayObjectVx;

class DisplayDestroyQueue {
 public:
  void Add(std::shared_ptr<DisplayObjectVx> display) { m_arrDestroy.push_back(std::move(display)); }
  int32_t Count() const { return int32_t(m_arrDestroy.size()); }
  // Lets those that wait go on with their work.
  void UpdateDelayed(float fTime, float fDTime);
  // Ends one that doesn't wait; false when there is none.
  bool DestroyOne();
  void DestroyAll();

 private:
  std::vector<std::shared_ptr<DisplayObjectVx>> m_arrDestroy;
};

}  // namespace client
