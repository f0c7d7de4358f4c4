// The frames of a sprite sheet and the way through them: a regular grid, or a list of rectangles. Both count pixels
// from the sheet's lower left corner, and give UV rects.
#pragma once

#include <optional>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/object.h"

namespace client {

class SpriteFrames {
 public:
  // It goes on from the same frame.
  void F_Stop(bool bStop) { m_bStop = bStop; }
  bool stopped() const { return m_bStop; }

 protected:
  // The first step comes with the first moment, and shows the first frame.
  void begin(float interval) {
    m_fCurTime = m_fIntervalTime = interval;
    m_bStop = false;
  }
  // Time beyond the interval is dropped.
  bool due(float seconds);

  bool m_bStop = false;
  int32_t m_iIndex = 0;  // the next frame to show

 private:
  float m_fIntervalTime = 0.2f, m_fCurTime = 0;
};

// Played row by row from the top. One without rows or columns has no frames.
class SpriteGrid : public SpriteFrames {
 public:
  int32_t m_TexWidth = 512, m_TexHeight = 512;
  int32_t m_iRowStart = 0, m_iRowLen = 512;  // along a row: x and width
  int32_t m_iColStart = 0, m_iColLen = 512;  // along a column: y and height
  int32_t m_iRowNum = 1, m_iColNum = 1;
  float m_CycleTime = 1;  // seconds for all frames
  bool m_bLoop = true;

  // Around all frames.
  Rect F_GetAniRect();

  // Cuts it to the sheet.
  void clampToSheet();
  int32_t frameCount() const;
  Vec4 framePixels(int32_t index) const;

  // The frame to show, if there is a new one.
  std::optional<Vec4> rewind();
  std::optional<Vec4> advance(float seconds);
};

struct SpriteRect_o {
  float v_StartPixel_X = 0, v_StartPixel_Y = 0, v_PixelNum_X = 32, v_PixelNum_Y = 32;
  Vec4 pixels() const { return {v_StartPixel_X, v_StartPixel_Y, v_PixelNum_X, v_PixelNum_Y}; }
  static void describe(ClassOf<SpriteRect_o>& c);
};

class SpriteList : public SpriteFrames {
 public:
  int32_t v_TexWidth = 512, v_TexHeight = 512;
  float v_CycleTime = 1;  // seconds for the range
  bool v_bLoop = true;
  std::vector<SpriteRect_o> m_SpriteRect;
  int32_t m_from = 0, m_to = 0;  // the range; to the end, unless m_to is above m_from
  bool m_reverse = false;

  // The list becomes the frames of such a grid.
  void F_Split(int32_t iRowStart, int32_t iColStart, int32_t iRowLen, int32_t iColLen, int32_t iRowNum,
               int32_t iColNum);
  // Around all frames.
  Rect F_GetAniRect() const;

  // The frame to show, if there is a new one.
  std::optional<Vec4> rewind();
  std::optional<Vec4> advance(float seconds);

 private:
  int32_t count() const { return int32_t(m_SpriteRect.size()); }
  Vec4 current();
};

}  // namespace client
