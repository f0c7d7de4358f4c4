// Small components around clipping panels and their content.
#pragma once

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class UILabel;
class UIPanel;

// Beside a panel: jumps to a row of its list.
class MyScrollViewControl : public Component {
 public:
  // Moves on by as many rows as bring `stopRow` to the top, but not beyond the last page, and not for a row of the
  // first.
  void F_SetRowTop(int32_t maxRow, int32_t stopRow, int32_t rowHeight, int32_t maxShow);
  static void describe(ClassOf<MyScrollViewControl>& c);
};

// Beside a panel: a bar whose clip region slides off to the left, so that only the filled part of its content shows.
class MyProgressBar : public StreamDataBehaviour {
 public:
  Ref<UILabel> m_lblText;  // may be none; shows "30/120"

  // Without a maximum it is empty, or full when there is a value.
  void F_Set(float curVal, float maxVal);
  static void describe(ClassOf<MyProgressBar>& c);
};

// Stays in the middle of a panel's region while that scrolls: for the collider behind a list.
class AutoPanelCenterPosition : public Component {
 public:
  Ref<UIPanel> muipanel;  // none: its parent's

  void onUpdate() override;
  static void describe(ClassOf<AutoPanelCenterPosition>& c);

 private:
  Vec4 lastRegion;  // its centre and offset
};

// Fits its own widget around those below another object, when it starts and whenever it is enabled again.
class EnvelopContent : public StreamDataBehaviour {
 public:
  Ref<Transform> targetRoot;
  int32_t padLeft = 0, padRight = 0, padBottom = 0, padTop = 0;  // each moves its edge right or up

  void Execute();

  void onEnabled() override;
  void onStarted() override;
  static void describe(ClassOf<EnvelopContent>& c);

 private:
  bool mStarted = false;
};

}  // namespace client
