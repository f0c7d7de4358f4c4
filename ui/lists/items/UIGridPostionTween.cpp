/*
 * Moves list items sideways into place, one starting per tick. Play records each item's resting x,
 * sets it one width aside and starts the timer; OnFrame advances those under way until the last
 * arrives and Dispose ends the run. m_slides holds the positions last written, which Redirect
 * shifts after a layout and Dispose compares with the real ones.
 */
#include "ui/lists/items/UIGridPostionTween.h"

#include "core/frame/IntervalTimer.h"
#include "platform/object/transform.h"
#include "ui/views/AutoFit.h"

namespace client {

namespace {
// Per cent of the way; the last step goes the rest of it.
constexpr float kSteps[UIGridPostionTween::MAX_COUNT - 1] = {4, 6, 7, 8, 9, 10, 11, 12, 15};
}  // namespace

void UIGridPostionTween::Play(const TransformList& items, bool isRight2Left) {
  Dispose();
  if (items.empty()) return;
  for (Transform* item : items) {
    const float width = 2 * UIToolUtil::GetTransformBounds(*item, false).extents.x, way = isRight2Left ? -width : width;
    const Vec3 place = item->localPosition();
    // Width 100, resting x 50, right to left: way is -100, so it starts at 150 and the first step
    // takes it to 146. After nine steps, 82 per cent, it is at 68; the tenth sets 50.
    m_slides.push_back({item, {place.x - way, place.y, 0}, place.x, way});
    item->setLocalPosition(m_slides.back().at);
  }
  m_frameIndex = 0;
  m_timerId = IntervalTimer::Inst()->SetFrameLoop(bind<&UIGridPostionTween::OnFrame>(this), 1, -1);
  OnFrame();
}

void UIGridPostionTween::Redirect(const Delegate<void()>& layOut) {
  for (const Slide& slide : m_slides)
    if (slide.item) slide.item->setLocalPosition({slide.endX, slide.at.y, 0});
  layOut();
  for (Slide& slide : m_slides) {
    if (!slide.item) continue;
    const Vec3 place = slide.item->localPosition();
    // Keeps the distance still to go: at 90 on the way to 50, an item laid out at 200 goes on from
    // 240.
    slide.at = {place.x + slide.at.x - slide.endX, place.y, 0};
    slide.endX = place.x;
    slide.item->setLocalPosition(slide.at);
  }
}

void UIGridPostionTween::OnFrame() {
  const int32_t last = int32_t(m_slides.size()) - 1, frame = m_frameIndex++;
  // Item i moves in frames i to i + 9; frame 12 moves items 3 to 12.
  for (int32_t i = std::max(frame - MAX_COUNT + 1, 0); i <= std::min(frame, last); ++i) {
    Slide& slide = m_slides[size_t(i)];
    const bool arrives = frame - i == MAX_COUNT - 1;
    slide.at.x = arrives ? slide.endX : slide.at.x + slide.way * kSteps[frame - i] / 100;
    if (slide.item) slide.item->setLocalPosition(slide.at);
    // Once there, it is let go, so Redirect and Dispose leave it alone.
    if (arrives) slide.item = nullptr;
  }
  if (frame - last == MAX_COUNT - 1) Dispose();
}

void UIGridPostionTween::Dispose() {
  stopTimer();
  for (const Slide& slide : m_slides)
    if (slide.item && slide.item->localPosition() == slide.at)
      slide.item->setLocalPosition({slide.endX, slide.at.y, 0});
  m_slides.clear();
}

void UIGridPostionTween::stopTimer() {
  if (m_timerId != 0) IntervalTimer::Inst()->ClearLoop(std::exchange(m_timerId, 0));
}

}  // namespace client
