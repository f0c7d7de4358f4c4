// ObjectCacheQueue: the sleeping objects of one resource. The newest is used again first, the oldest ends first.
#pragma once

#include <deque>
#include <memory>

namespace client {

class ObjectWrapper;

class ObjectCacheQueue {
 public:
  int32_t Count() const { return int32_t(m_nodes.size()); }
  void push(std::shared_ptr<ObjectWrapper> obj);
  // The newest; none when it is empty.
  std::shared_ptr<ObjectWrapper> pop();
  // Ends the oldest if it came at or before that engine time in milliseconds; tells whether it did.
  bool delOne(float timeStamp);
  // Ends all.
  void clear();

 private:
  struct ObjectCacheNode {
    float mTimeStamp;
    std::shared_ptr<ObjectWrapper> mObj;
  };
  std::deque<ObjectCacheNode> m_nodes;
};

}  // namespace client
