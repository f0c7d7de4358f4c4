#include "platform/io/main_queue.h"

#include <mutex>
#include <unordered_set>
#include <vector>

#include "platform/base/log.h"

namespace platform {
namespace {

using Work = Delegate<void()>;
// A worker only ever moves delegates, also when the list grows.
static_assert(std::is_nothrow_move_constructible_v<Work>);

struct Queue {
  std::mutex mutex;
  std::vector<Work> waiting;
  std::vector<Work> taken;  // what this frame runs; main thread only
  size_t next = 0;
  bool running = false;
};
// Never destroyed: workers may hand over something until the very end.
Queue& queue() {
  static Queue* one = new Queue;
  return *one;
}

}  // namespace

void runOnMain(Work work) {
  if (!work) return;
  std::lock_guard lock(queue().mutex);
  queue().waiting.push_back(std::move(work));
}

void removeFromMain(const Work& work) {
  // Delegates are destroyed without the lock: what they keep alive may hand over work itself.
  std::vector<Work> removed;
  const auto take = [&](std::vector<Work>& from, size_t begin) {
    for (size_t i = begin; i < from.size(); ++i)
      if (from[i] == work) removed.push_back(std::exchange(from[i], Work()));
  };
  Queue& q = queue();
  take(q.taken, q.next);
  std::lock_guard lock(q.mutex);
  take(q.waiting, 0);
}

void runMainQueue() {
  Queue& q = queue();
  if (q.running) return;  // called by what it runs
  struct Running {
    Queue& q;
    explicit Running(Queue& q) : q(q) { q.running = true; }
    ~Running() {
      q.taken.clear();
      q.next = 0;
      q.running = false;
    }
  } running(q);
  {
    std::lock_guard lock(q.mutex);
    q.taken.swap(q.waiting);
  }
  std::unordered_set<Work> seen;
  std::vector<bool> again(q.taken.size());
  for (size_t i = 0; i < q.taken.size(); ++i) again[i] = !seen.insert(q.taken[i]).second;
  seen.clear();
  while (q.next < q.taken.size()) {
    const size_t i = q.next++;
    const Work work = std::move(q.taken[i]);
    if (again[i]) continue;
    try {
      work();
    } catch (const std::exception& e) {
      logException("work for the main thread", e);
    }
  }
}

}  // namespace platform
