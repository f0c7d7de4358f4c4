// EveryFrame: calls something in each frame, before the updates, for as long as it lasts. What moves on the screen
// needs it: timers run on logic frames, about every second one.
//
//   m_steps.start(bind<&Gauge::step>(this));
//   m_steps.stop();   // also from within the step
#pragma once

#include <memory>

#include "core/Platform.h"
#include "platform/app/loop.h"
#include "platform/base/delegate.h"

namespace client {

class EveryFrame {
 public:
  using Step = Delegate<void()>;

  EveryFrame() = default;
  EveryFrame(const EveryFrame&) = delete;
  ~EveryFrame() { stop(); }

  // In place of the step that it has called until now.
  void start(Step step) {
    stop();
    m_step = std::make_shared<Step>(std::move(step));
    m_handler = [current = m_step] {
      const Step step = *current;
      step();
    };
    frameSlots().animate.add(m_handler);
  }
  void stop() {
    if (!m_step) return;
    *m_step = nullptr;  // the frame that is under way calls those that it began with
    frameSlots().animate.remove(m_handler);
    m_step = nullptr;
  }
  bool runs() const { return bool(m_step); }

 private:
  std::shared_ptr<Step> m_step;
  Step m_handler;
};

}  // namespace client
