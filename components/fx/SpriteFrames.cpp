/*
 * Steps through the frames of a sprite sheet against a clock and turns the pixel rectangle to show
 * into a UV rect. A caller starts with rewind, which sets the interval and gives a first frame,
 * then passes elapsed seconds to advance, which gives a rect only when due lets a step through.
 * Grid and list share this timer and m_iIndex. F_Split joins the two: a temporary grid works out
 * the rectangles of a list.
 */
#include "components/fx/SpriteFrames.h"

#include <algorithm>

#include "components/fx/SpriteMeshes.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

constexpr int64_t kMostFrames = 1 << 16;

Rect asRect(Vec4 v) { return {v.x, v.y, v.z, v.w}; }

}  // namespace

bool SpriteFrames::due(float seconds) {
  // While stopped, the sum is not reached, so no time builds up during a pause.
  if (m_bStop || !((m_fCurTime += seconds) > m_fIntervalTime)) return false;
  m_fCurTime = 0;
  return true;
}

// --- SpriteGrid

void SpriteGrid::clampToSheet() {
  // Each start is cut before its length, so that the room left is not negative: on a sheet 512
  // wide, start 600 and length 100 become 512 and 0.
  m_iRowStart = std::min(m_iRowStart, m_TexWidth);
  m_iRowLen = std::min(m_iRowLen, m_TexWidth - m_iRowStart);
  m_iColStart = std::min(m_iColStart, m_TexHeight);
  m_iColLen = std::min(m_iColLen, m_TexHeight - m_iColStart);
}

int32_t SpriteGrid::frameCount() const {
  // Multiplied in 64 bits, since two large counts could overflow 32.
  return m_iRowNum > 0 && m_iColNum > 0 ? int32_t(std::min(int64_t(m_iRowNum) * m_iColNum, kMostFrames)) : 0;
}

Vec4 SpriteGrid::framePixels(int32_t index) const {
  const Vec2 size = Vec2(m_iRowLen, m_iColLen) / Vec2(m_iColNum, m_iRowNum);
  // Frames count from the top but y from the bottom, hence the flipped row. With 4 columns and 2
  // rows on 512x512, frame 5 is cell (1, 0), or pixels (128, 0, 128, 256). Both counts must be
  // above 0, which callers ensure through frameCount.
  const Vec2 cell(index % m_iColNum, m_iRowNum - 1 - index / m_iColNum);
  return {Vec2(m_iRowStart, m_iColStart) + cell * size, size};
}

Rect SpriteGrid::F_GetAniRect() {
  clampToSheet();
  if (frameCount() == 0) return {};
  return asRect(UvRectOf(Vec4(m_iRowStart, m_iColStart, m_iRowLen, m_iColLen), m_TexWidth, m_TexHeight));
}

std::optional<Vec4> SpriteGrid::rewind() {
  clampToSheet();
  m_iIndex = 0;
  if (frameCount() == 0) return {};
  begin(m_CycleTime / float(frameCount()));
  return UvRectOf(framePixels(0), m_TexWidth, m_TexHeight);
}

std::optional<Vec4> SpriteGrid::advance(float seconds) {
  const int32_t count = frameCount();
  if (count == 0 || !due(seconds)) return {};
  // After a run without loop the index equals count; if F_Stop(false) resumes it, the last frame
  // is shown again.
  const int32_t shown = std::min(m_iIndex, count - 1);
  m_iIndex = shown + 1;
  if (m_iIndex == count && m_bLoop) m_iIndex = 0;
  m_bStop = m_iIndex == count;
  return UvRectOf(framePixels(shown), m_TexWidth, m_TexHeight);
}

// --- SpriteList

void SpriteRect_o::describe(ClassOf<SpriteRect_o>& c) {
  using C = SpriteRect_o;
  c.name("FX.EffectMake.SpriteRect_o");
  c.open("v_StartPixel_X", &C::v_StartPixel_X).open("v_StartPixel_Y", &C::v_StartPixel_Y);
  c.open("v_PixelNum_X", &C::v_PixelNum_X).open("v_PixelNum_Y", &C::v_PixelNum_Y);
}

void SpriteList::F_Split(int32_t iRowStart, int32_t iColStart, int32_t iRowLen, int32_t iColLen, int32_t iRowNum,
                         int32_t iColNum) {
  SpriteGrid grid;
  grid.m_TexWidth = v_TexWidth, grid.m_TexHeight = v_TexHeight;
  grid.m_iRowStart = iRowStart, grid.m_iRowLen = iRowLen, grid.m_iRowNum = iRowNum;
  grid.m_iColStart = iColStart, grid.m_iColLen = iColLen, grid.m_iColNum = iColNum;
  grid.clampToSheet();
  m_SpriteRect.clear();
  for (int32_t i = 0; i < grid.frameCount(); ++i) {
    const Vec4 pixels = grid.framePixels(i);
    m_SpriteRect.push_back({pixels.x, pixels.y, pixels.z, pixels.w});
  }
}

Rect SpriteList::F_GetAniRect() const {
  if (m_SpriteRect.empty()) return {};
  Vec2 low(m_SpriteRect[0].pixels()), high = low;
  for (const SpriteRect_o& rect : m_SpriteRect) {
    const Vec4 p = rect.pixels();
    low = glm::min(low, Vec2(p));
    high = glm::max(high, Vec2(p.x + p.z, p.y + p.w));
  }
  return asRect(UvRectOf({low, high - low}, v_TexWidth, v_TexHeight));
}

Vec4 SpriteList::current() {
  // Needs a list that is not empty, or the upper bound would be -1; both callers check that first.
  m_iIndex = std::clamp(m_iIndex, 0, count() - 1);
  return UvRectOf(m_SpriteRect[size_t(m_iIndex)].pixels(), v_TexWidth, v_TexHeight);
}

std::optional<Vec4> SpriteList::rewind() {
  const int32_t n = count();
  if (n == 0) return {};
  begin(v_CycleTime / float(m_from < m_to && m_to <= n ? m_to - m_from : n));
  if (!m_reverse)
    m_iIndex = m_from < n ? m_from : 0;
  else if (m_to < n)
    m_iIndex = m_to;
  return current();
}

std::optional<Vec4> SpriteList::advance(float seconds) {
  const int32_t n = count();
  if (n == 0 || !due(seconds)) return {};
  // Taken before the index moves on, because m_iIndex is the frame to show now and becomes the one
  // after it.
  const Vec4 shown = current();
  const int32_t first = m_from >= 0 && m_from < n ? m_from : 0;
  const int32_t last = (m_reverse ? m_to >= 1 : m_from < m_to) && m_to < n ? m_to : n - 1;
  if (m_reverse ? m_iIndex > first : m_iIndex < last)
    m_iIndex += m_reverse ? -1 : 1;
  else if (v_bLoop)
    m_iIndex = m_reverse ? last : first;
  else
    m_bStop = true;
  return shown;
}

}  // namespace client
