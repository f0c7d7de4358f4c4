/*
 * Small components that adjust panels and widgets directly, independent of each other. One jumps a
 * list to a row, one shows progress by shifting a clip region, one keeps its object in the middle
 * of a panel's region, and one sizes a widget around other content. The first two act when called,
 * the third checks on every update, and the last runs at its start, after layout and when enabled
 * again.
 */
#include "ui/lists/PanelHelpers.h"

#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/object/message.h"
#include "ui/base/PlumeTools.h"
#include "ui/lists/Describing.h"
#include "ui/lists/UIScrollView.h"
#include "ui/panels/FirstLayout.h"
#include "ui/panels/UIPanel.h"
#include "ui/text/UILabel.h"

namespace client {

// --- MyScrollViewControl

void MyScrollViewControl::describe(ClassOf<MyScrollViewControl>& c) {
  using Self = MyScrollViewControl;
  c.name(LIST "MyScrollViewControl").base<Component>().MSG(F_SetRowTop);
}

void MyScrollViewControl::F_SetRowTop(int32_t maxRow, int32_t stopRow, int32_t rowHeight, int32_t maxShow) {
  auto* panel = object().get<UIPanel>();
  if (!panel) return;
  const int32_t lastPage = maxRow - maxShow;
  // With 20 rows of which 5 show, the last page starts at 15: stopRow 18 gives 15, stopRow 8 stays
  // 8, and stopRow 3 gives 0, as it is visible from the top.
  const int32_t rows = lastPage > 0 && lastPage < stopRow ? lastPage : maxShow < stopRow ? stopRow : 0;
  // Comes before the jump, so that movement still under way does not carry the list off its new
  // row.
  if (auto* view = object().get<UIScrollView>()) view->Halt();
  // The present offset is included, so the result does not depend on earlier scrolling: row 8 at
  // height 50 from offset -200 needs 400 - 200 = 200 more.
  const Vec2 way(0, float(rows) * float(rowHeight) + panel->clipOffset().y);  // from where it is now
  transform().setLocalPosition(transform().localPosition() + Vec3(way, 0));
  // The offset goes the opposite way by the same amount, which keeps the visible region in place
  // while the rows move through it.
  panel->setClipOffset(panel->clipOffset() - way);
}

// --- MyProgressBar

void MyProgressBar::describe(ClassOf<MyProgressBar>& c) {
  using Self = MyProgressBar;
  c.name(LIST "MyProgressBar").base<StreamDataBehaviour>().OPEN(m_lblText).MSG(F_Set);
}

void MyProgressBar::F_Set(float curVal, float maxVal) {
  if (m_lblText) m_lblText->setText(toText(truncate(curVal)) + "/" + toText(truncate(maxVal)));
  auto* panel = object().get<UIPanel>();
  if (!panel) return;
  // A maximum of 0 would divide by zero; the bar is then full for a positive value and empty
  // otherwise.
  const float filled = maxVal != 0 ? curVal / maxVal : curVal > 0 ? 1 : 0;
  // The region is pushed left by the part that is not filled: width 200 at a quarter gives an
  // offset of -150. Values above the maximum make this negative and count as full.
  const float missing = panel->baseClipRegion().z * (1 - filled);
  panel->setClipOffset({missing > 0 ? -missing : 0, panel->clipOffset().y});
}

// --- AutoPanelCenterPosition

void AutoPanelCenterPosition::describe(ClassOf<AutoPanelCenterPosition>& c) {
  c.name(LIST "AutoPanelCenterPosition").base<Component>().open("muipanel", &AutoPanelCenterPosition::muipanel);
}

void AutoPanelCenterPosition::onUpdate() {
  if (!muipanel && transform().parent()) muipanel = transform().parent()->object().get<UIPanel>();
  if (!muipanel) return;
  const Vec2 centre(muipanel->baseClipRegion()), offset = muipanel->clipOffset();
  const Vec4 region(centre, offset);
  // Writes the position just when centre or offset has changed; until then the object can be moved
  // by others.
  if (std::exchange(lastRegion, region) != region) transform().setLocalPosition({centre + offset, 0});
}

// --- EnvelopContent

void EnvelopContent::describe(ClassOf<EnvelopContent>& c) {
  using Self = EnvelopContent;
  c.name(INTERACTION "EnvelopContent").base<StreamDataBehaviour>();
  c.OPEN(targetRoot).OPEN(padLeft).OPEN(padRight).OPEN(padBottom).OPEN(padTop).MSG(Execute);
}

void EnvelopContent::onEnabled() {
  // The first enabling comes before the start and is skipped; a later one fits the widget again.
  if (mStarted) onStarted();
}

void EnvelopContent::onStarted() {
  mStarted = true;
  Execute();
  // The first Execute measures what is there now; this one measures again once the layout has
  // given the content its final size.
  LayOutLater(transform(), bind<&EnvelopContent::Execute>(this), targetRoot.get());
}

void EnvelopContent::Execute() {
  if (targetRoot == &transform())
    return logError(
        "Target Root System.Object cannot be the same System.Object that has Envelop Content. Make it a sibling "
        "instead.");
  // Content above this object would include the widget itself, and its new size would enter the
  // next measurement.
  if (PlumeTools::IsChild(targetRoot.get(), &transform()))
    return logError("Target Root System.Object should not be a parent of Envelop Content. Make it a sibling instead.");
  auto* widget = object().get<UIWidget>();
  if (!widget) return;
  const Bounds content = PlumeMath::CalculateRelativeWidgetBounds(transform().parent(), targetRoot.get());
  // Pads are added to the coordinates on both sides, so a negative padLeft widens: edges -100 and
  // 100 with pads -10 and 10 give -110 and 110, a width of 220.
  const Vec2 low = Vec2(content.min()) + Vec2(padLeft, padBottom), high = Vec2(content.max()) + Vec2(padRight, padTop);
  widget->SetRect(low.x, low.y, high.x - low.x, high.y - low.y);
  for (const char* step : {"ResetAnchors", "UpdateAnchors"}) broadcast(object(), step);
}

}  // namespace client
