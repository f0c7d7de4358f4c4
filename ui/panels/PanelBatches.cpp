/*
 * Keeps a panel's widgets sorted in drawing order and cuts them into draw calls, with blank
 * widgets as effect slots in between. Adding, removing and changing widgets only marks things: a
 * draw call as dirty, or mRebuild when the cut itself no longer holds. update() then refills the
 * dirty calls or makes all anew. Each widget's panelIndex mirrors its place in the list, so
 * whatever moves entries has to renumber them. Draw calls and effect slots take their bias from
 * one counter, which starts again only when all are destroyed.
 */
#include "ui/panels/PanelBatches.h"

#include <algorithm>

#include "core/config/GlobalConfig.h"
#include "platform/registry/registry.h"
#include "ui/panels/UIMergerDrawCall.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIWidget.h"

namespace client {

namespace {

bool drawnBefore(UIWidget& a, UIWidget& b) { return UIWidget::PanelCompareFunc(a, b) < 0; }

bool hasSomethingToDraw(const UIWidget& widget) { return widget.isVisible() && widget.hasVertices(); }

}  // namespace

// --- The widgets. One that leaves only empties its entry: closing a window costs no more than its widgets are many.

const std::vector<Ref<UIWidget>>& PanelBatches::widgets() {
  closeGaps();
  return widgets_;
}

void PanelBatches::closeGaps() {
  // Erasing shifts the later entries, so the indices are written anew; remove() finds a widget by
  // nothing else.
  if (!std::exchange(hasGaps_, false)) return;
  std::erase(widgets_, nullptr);
  SortWidgetsPanelIndex(0);
}

void PanelBatches::SortWidgetsPanelIndex(size_t begin) {
  for (size_t i = begin; i < widgets_.size(); ++i)
    if (UIWidget* widget = widgets_[i].get()) widget->panelIndex = int32_t(i);
}

void PanelBatches::add(UIWidget& widget) {
  closeGaps();
  // The search needs a sorted list without empty entries, since the comparison dereferences each
  // one. A widget that compares equal to others goes behind them.
  const auto place = std::upper_bound(widgets_.begin(), widgets_.end(), &widget,
                                      [](UIWidget* a, const Ref<UIWidget>& b) { return drawnBefore(*a, *b); });
  const size_t index = size_t(place - widgets_.begin());
  widgets_.insert(place, &widget);
  SortWidgetsPanelIndex(index);
  FindDrawCall(widget);
}

void PanelBatches::remove(UIWidget& widget) {
  const auto index = size_t(widget.panelIndex);
  // An index of -1 becomes a huge size_t and fails the first test; a widget that isn't at its
  // index here fails the second.
  if (index >= widgets_.size() || widgets_[index] != &widget) return;
  widgets_[index] = nullptr;
  hasGaps_ = true;
  widget.panelIndex = -1;
  if (UIDrawCall* dc = widget.drawCall()) {
    // A widget at either end of the depth range may have been what made it so wide. From a call
    // that spans 3 to 7, losing depth 5 means a refill, losing 7 a rebuild.
    mRebuild |= widget.depth() == dc->depthStart || widget.depth() == dc->depthEnd;
    dc->isDirty = true;
    widget.setDrawCall(nullptr);
  }
}

void PanelBatches::sort() {
  closeGaps();
  std::ranges::stable_sort(widgets_, [](const auto& a, const auto& b) { return drawnBefore(*a, *b); });
  SortWidgetsPanelIndex(0);
}

// --- The draw calls

UIDrawCall* PanelBatches::FindDrawCall(UIWidget& widget) {
  if (mRebuild || !hasSomethingToDraw(widget)) return nullptr;
  const int32_t depth = widget.depth();
  for (size_t i = 0; i < drawCalls_.size(); ++i) {
    // A draw call may grow until it touches its neighbours, but not across an effect.
    if (!drawCalls_[i].drawCall) break;
    UIDrawCall& dc = *drawCalls_[i].drawCall;
    // Two calls may share a depth: with 0 to 5 and 5 to 9, depth 5 fits both, so the order can't
    // be told from the depth and a rebuild decides.
    if (i > 0 && depth <= drawCalls_[i - 1].drawCall->depthEnd) break;
    const UIDrawCall* next = i + 1 < drawCalls_.size() ? drawCalls_[i + 1].drawCall.get() : nullptr;
    // With calls at 0 to 4 and 8 to 9, depth 6 stays with the first, while depth 8 moves on to the
    // second.
    if (next && depth >= next->depthStart) continue;
    if (!effects_.empty() && (depth < dc.depthStart || depth > dc.depthEnd)) break;
    if (!dc.CanAddToDrawCall(widget)) break;
    dc.AddWidget(widget);
    dc.isDirty = true;
    widget.setDrawCall(&dc);
    return &dc;
  }
  // Also reached when there are no draw calls yet, or when one has lost its object.
  mRebuild = true;
  return nullptr;
}

void PanelBatches::markDirty() {
  for (const Batch& batch : drawCalls_)
    if (batch.drawCall) batch.drawCall->isDirty = true;
}

void PanelBatches::destroyDrawCalls() {
  for (const Ref<UIWidget>& widget : widgets_)
    if (widget) widget->setDrawCall(nullptr);
  // The pool hands out the last first: so a rebuild finds each mesh as large as it needs it.
  for (size_t i = drawCalls_.size(); i-- > 0;) UIDrawCall::Destroy(drawCalls_[i].drawCall.get());
  drawCalls_.clear();
  effects_.clear();
  iCurBias = 0;
}

void PanelBatches::update() {
  mRebuild |= merged_ != GlobalConfig::s_bMergerUIDrawCall;
  // The index moves on only past a call that stays, as erasing brings the next one to the same
  // place. A call that has run empty goes without a rebuild, and the others keep their bias.
  for (size_t i = 0; i < drawCalls_.size() && !mRebuild;) {
    UIDrawCall* dc = drawCalls_[i].drawCall.get();
    if (dc && (!dc->isDirty || FillDrawCall(*dc))) {
      ++i;
      continue;
    }
    mRebuild |= !dc;  // somebody has destroyed its object
    UIDrawCall::Destroy(dc);
    drawCalls_.erase(drawCalls_.begin() + ptrdiff_t(i));
  }
  // The flag is cleared first, so a request made during the filling lasts until the next update.
  if (std::exchange(mRebuild, false)) FillAllDrawCalls();
}

// False when nothing is left in it.
bool PanelBatches::FillDrawCall(UIDrawCall& dc) {
  int32_t count = 0;
  for (const Ref<UIWidget>& entry : widgets()) {
    UIWidget& widget = *entry;
    if (widget.drawCall() != &dc) continue;
    if (!hasSomethingToDraw(widget)) {
      widget.setDrawCall(nullptr);
      continue;
    }
    mRebuild |= widget.isRectRender != dc.isRectRender;
    dc.UpdateBuffers(widget);
    ++count;
  }
  // A single widget above the limit doesn't count: a rebuild couldn't divide it, and each refill
  // would ask for another.
  mRebuild |= count > 1 && dc.buffers.verts.size() >= size_t(UIDrawCall::s_MaxVertsNum);  // it has to be split
  if (count > 0 && !mRebuild) dc.UpdateGeometry(count);
  return count > 0;
}

void PanelBatches::FillAllDrawCalls() {
  destroyDrawCalls();
  merged_ = GlobalConfig::s_bMergerUIDrawCall;
  UIDrawCall* open = nullptr;
  int32_t count = 0;
  const auto commit = [&] {
    if (open) std::exchange(open, nullptr)->UpdateGeometry(std::exchange(count, 0));
  };

  closeGaps();
  for (size_t i = 0; i < widgets_.size(); ++i) {
    UIWidget* widget = widgets_[i].get();
    if (!widget || widget->isBlankWidgeNode || !hasSomethingToDraw(*widget)) continue;
    // An effect closes the open call, so that what follows is drawn in a later one. Two widgets
    // that share a call, an effect and a third widget get the places 0, 1 and 2.
    if (widget->is<UIBlankWidget>()) {
      commit();
      effects_.push_back({widget, iCurBias++});
      continue;
    }
    UIDrawLook look = UIDrawLook::of(*widget);
    if (panel_.onCreateMaterial) look.material = panel_.onCreateMaterial(*widget, look.material);
    // A widget without a look is passed over but leaves the call open, so its neighbours can still
    // share one.
    if (look.empty()) continue;

    if (open && !open->TryInsert(*widget, look)) commit();
    if (!open) {
      open = merged_ ? UIMergerDrawCall::Create(panel_, *widget, look) : &UIDrawCall::Create(panel_, *widget, look);
      if (!open) continue;
      drawCalls_.push_back({open, iCurBias++});
      if (UIPanel::s_bUseExSortingModel) open->AddSortingGroup();
    }
    open->depthStart = std::min(open->depthStart, widget->depth());
    open->depthEnd = std::max(open->depthEnd, widget->depth());
    widget->setDrawCall(open);
    ++count;
  }
  commit();
}

}  // namespace client
