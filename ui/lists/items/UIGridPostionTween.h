// UIGridPostionTween: slides the items of a list to their places from one width aside. Each takes ten steps, the
// longer ones at its end, and starts one step after the one before it.
#pragma once

#include "core/frame/EveryFrame.h"
#include "ui/lists/ChildLayout.h"

namespace client {

class UIGridPostionTween {
 public:
  static constexpr int32_t MAX_COUNT = 10;  // steps

  // Their places are where they lie now.
  void Play(const TransformList& items, bool isRight2Left);
  // Ends it. Items that nobody else has moved meanwhile jump to their places.
  void Dispose();

 private:
  struct Slide {
    Ref<Transform> item;  // none once it is there
    Vec3 at;
    float endX, way;
  };
  void OnFrame();

  std::vector<Slide> m_slides;
  double m_begin = 0;  // on the unscaled clock
  EveryFrame m_frames;
};

}  // namespace client
