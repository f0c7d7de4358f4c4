// PanelBatches: the widgets of one panel in drawing order, and the draw calls that they are cut into.
//
// Neighbours share a draw call while they are drawn with the same things. A widget that changes has its own draw call
// refilled; all are made anew only when one doesn't fit where its depth puts it.
#pragma once

#include <cstdint>
#include <vector>

#include "core/Platform.h"
#include "platform/object/ref.h"

namespace client {

class UIDrawCall;
class UIPanel;
class UIWidget;

class PanelBatches {
 public:
  // Each has its place among draw calls and effect slots together.
  struct Batch {
    Ref<UIDrawCall> drawCall;
    int32_t bias;
  };
  struct EffectSlot {
    Ref<UIWidget> widget;
    int32_t bias;
  };

  bool mRebuild = false;  // all draw calls are to be made anew

  explicit PanelBatches(UIPanel& panel) : panel_(panel) {}

  // While it is walked, widgets may leave empty entries behind, and the list may grow.
  const std::vector<Ref<UIWidget>>& widgets();
  void add(UIWidget& widget);
  void remove(UIWidget& widget);
  void sort();

  const std::vector<Batch>& drawCalls() const { return drawCalls_; }
  const std::vector<EffectSlot>& effectSlots() const { return effects_; }
  int32_t places() const { return iCurBias; }

  // Puts a widget into the draw call at its depth. None when it has nothing to draw, or needs a rebuild.
  UIDrawCall* FindDrawCall(UIWidget& widget);
  void markDirty();
  // Rebuilds all draw calls, or refills the dirty ones.
  void update();
  void destroyDrawCalls();

 private:
  void closeGaps();
  void SortWidgetsPanelIndex(size_t begin);
  void FillAllDrawCalls();
  bool FillDrawCall(UIDrawCall& drawCall);

  UIPanel& panel_;
  std::vector<Ref<UIWidget>> widgets_;
  std::vector<Batch> drawCalls_;
  std::vector<EffectSlot> effects_;
  int32_t iCurBias = 0;
  bool hasGaps_ = false;  // in the list of widgets
  bool merged_ = false;   // how the draw calls were built
};

}  // namespace client
