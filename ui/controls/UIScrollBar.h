// UIScrollBar: a slider whose foreground is a movable segment; its length is the share of the content that is seen.
//
//   "UIScrollBar": {"mFG": "#segment", "mBG": "#track", "mFill": "eTopToBottom"}
//
// A scroll view that names it keeps it up to date, and follows it.
#pragma once

#include "ui/controls/UISlider.h"

namespace client {

class UIScrollBar : public UISlider {
 public:
  float scrollValue() const { return Value(); }
  void setScrollValue(float value) { setValue(value); }
  // Within 0..1. A change runs the change callbacks, unless some bar's are running.
  float barSize() const { return mSize; }
  void setBarSize(float size);

  float LocalToValue(Vec2 localPos) override;
  void ForceUpdate() override;
  static void describe(ClassOf<UIScrollBar>& c);

 protected:
  void Upgrade() override;
  void OnStart() override;

  float mSize = 1;

 private:
  float halfSize() const { return std::clamp(mSize, 0.f, 1.f) / 2; }

  // Of old views.
  float mScroll = 0;
  eUIScrollBarDirection mDir = eUIScrollBarDirection::eUpgraded;
};

}  // namespace client
