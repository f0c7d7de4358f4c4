#include "ui/lists/items/UIGridPostionTween.h"

#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/object/transform.h"
#include "ui/views/AutoFit.h"

namespace client {

namespace {

constexpr double kStep = 0.045;  // seconds
// Per cent of the way after each step.
constexpr float kReached[UIGridPostionTween::MAX_COUNT + 1] = {0, 4, 10, 17, 25, 34, 44, 55, 67, 82, 100};
constexpr int32_t kSteps = UIGridPostionTween::MAX_COUNT;

float shareAfter(double steps) {
  steps = std::clamp(steps, 0.0, double(kSteps));
  const int whole = std::min(int(steps), kSteps - 1);
  return lerp(kReached[whole], kReached[whole + 1], float(steps - whole)) / 100;
}

}  // namespace

void UIGridPostionTween::Play(const TransformList& items, bool isRight2Left) {
  Dispose();
  if (items.empty()) return;
  for (Transform* item : items) {
    const float width = 2 * UIToolUtil::GetTransformBounds(*item, false).extents.x, way = isRight2Left ? -width : width;
    const Vec3 place = item->localPosition();
    m_slides.push_back({item, {place.x - way, place.y, 0}, place.x, way});
    item->setLocalPosition(m_slides.back().at);
  }
  m_begin = unscaledTime();
  m_frames.start([this] { OnFrame(); });
}

void UIGridPostionTween::OnFrame() {
  const double steps = (unscaledTime() - m_begin) / kStep;
  for (size_t i = 0; i < m_slides.size() && double(i) < steps; ++i) {
    Slide& slide = m_slides[i];
    if (!slide.item) continue;
    const float share = shareAfter(steps - double(i));
    slide.at.x = slide.endX - slide.way * (1 - share);
    slide.item->setLocalPosition(slide.at);
    if (share >= 1) slide.item = nullptr;
  }
  if (steps - double(m_slides.size() - 1) >= kSteps) Dispose();
}

void UIGridPostionTween::Dispose() {
  m_frames.stop();
  for (const Slide& slide : m_slides)
    if (slide.item && slide.item->localPosition() == slide.at)
      slide.item->setLocalPosition({slide.endX, slide.at.y, 0});
  m_slides.clear();
}

}  // namespace client
