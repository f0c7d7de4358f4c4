// UIGridPostionTween: slides the items of a list to their places from one width aside. Each takes ten ticks of the
// IntervalTimer, and starts one tick after the one before it.
#pragma once

#include "ui/lists/ChildLayout.h"

namespace client {

class UIGridPostionTween {
 public:
  static constexpr int32_t MAX_COUNT = 10;

  UIGridPostionTween() = default;
  UIGridPostionTween(const UIGridPostionTween&) = delete;
  ~UIGridPostionTween() { stopTimer(); }

  // Their places are where they lie now.
  void Play(const TransformList& items, bool isRight2Left);
  // For a layout while they slide: each goes on to its new place.
  void Redirect(const Delegate<void()>& layOut);
  // Ends it. Items that nobody else has moved meanwhile jump to their places.
  void Dispose();

 private:
  struct Slide {
    Ref<Transform> item;  // none once it is there
    Vec3 at;
    float endX, way;
  };
  void OnFrame();
  void stopTimer();

  std::vector<Slide> m_slides;
  int32_t m_frameIndex = 0, m_timerId = 0;
};

}  // namespace client
