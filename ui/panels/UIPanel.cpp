// The list of panels, their life, and the update that they share.
#include "ui/panels/UIPanel.h"

#include <algorithm>

#include "core/Classes.h"
#include "platform/base/geometry.h"
#include "platform/base/log.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/newcomers.h"
#include "platform/object/transform.h"
#include "ui/base/PlumeTools.h"
#include "ui/panels/FirstLayout.h"
#include "ui/panels/UICaches.h"
#include "ui/panels/UIDrawCall.h"
#include "ui/panels/UIMergerDrawCall.h"
#include "ui/panels/UIRoot.h"
#include "ui/panels/UIWidget.h"

namespace client {

namespace {

// UpdateAll starts counting here again in each update, so the numbers of the automatic panels
// don't grow from frame to frame.
constexpr int32_t kFirstRenderQueue = 3000;

// OnInit adds a panel and sorts, onDisabled removes it. While a panel's mSortingOrder is 0, its
// draw calls take its index in this list instead, so the order of the entries decides what lies on
// top.
std::vector<Ref<UIPanel>> panels;
int32_t mLateUpdateFrame = -1;  // of the last shared update
bool updating = false;

void sortPanels() {
  std::ranges::sort(panels, [](const auto& a, const auto& b) { return UIPanel::CompareFunc(a.get(), b.get()) < 0; });
}

// One that is switched off has no region as it was last drawn, and so cuts nothing off.
UIPanel* enabledPanelAt(const Transform& place) {
  // Find may return a panel that is switched off. The search then goes on from the parent of that
  // panel's transform, so it climbs with each step and ends with null above the root.
  UIPanel* panel = UIPanel::Find(place);
  if (!panel || panel->enabled()) return panel;
  const Transform* above = panel->transform().parent();
  return above ? enabledPanelAt(*above) : nullptr;
}

// Both callers run this while the switched panel is out of the list, so it isn't told of its own
// change.
void tellPanelsBelow(const UIPanel& switched) {
  for (const Ref<UIPanel>& panel : panels)
    if (panel->transform().isChildOf(switched.transform())) panel->ParentHasChanged();
}

}  // namespace

// --- All panels

const std::vector<Ref<UIPanel>>& UIPanel::list() { return panels; }

int32_t UIPanel::nextUnusedDepth() {
  if (panels.empty()) return 0;
  // Looks through the whole list instead of taking the last entry, because SetDepth without
  // sorting can leave it out of order. Depths 0, 10 and 3 give 11.
  return std::ranges::max(panels, {}, [](const Ref<UIPanel>& panel) { return panel->mDepth; })->mDepth + 1;
}

int32_t UIPanel::CompareFunc(const UIPanel* a, const UIPanel* b) {
  if (a == b || !a || !b) return 0;
  // Equal depths are told apart by the instance id. Without that, the sort could let panels of one
  // depth change places.
  return std::pair(a->mDepth, a->instanceId()) < std::pair(b->mDepth, b->instanceId()) ? -1 : 1;
}

UIPanel* UIPanel::Find(const Transform& trans, bool createIfMissing, int32_t layer) {
  UIPanel* found = trans.object().getInParent<UIPanel>(true);
  return found || !createIfMissing ? found : &PlumeTools::CreateUI(&trans.root(), false, layer);
}

// --- Order and alpha

void UIPanel::SetDepth(int32_t value, bool sort) {
  // With `sort` false the list keeps its old order until the next sort, which comes when setDepth
  // changes a depth or a panel is switched on.
  if (std::exchange(mDepth, value) != value && sort) sortPanels();
}

void UIPanel::setSortingOrder(int32_t order) {
  if (std::exchange(mSortingOrder, order) == order) return;
  // A panel that isn't listed just stores the order. A listed one hands it to its draw calls at
  // once, along with its index, which they need when the new order is 0.
  const auto at = std::ranges::find(panels, this, &Ref<UIPanel>::get);
  if (at != panels.end()) UpdateDrawCalls(int32_t(at - panels.begin()));
}

void UIPanel::SetAlpha(float value) {
  value = value > 0 ? std::min(value, 1.0f) : 0;
  if (value == mAlpha) return;
  // The children are invalidated too when the panel comes into sight. For other changes the
  // visibility test and the dirty batches have to do.
  const bool appears = mAlpha <= kInvisibleAlpha && value > kInvisibleAlpha;
  mAlpha = value;
  mResized = true;
  batches.markDirty();
  Invalidate(appears);
}

float UIPanel::CalculateFinalAlpha(int32_t frame) {
  // The frame number marks the cached product, so that many widgets asking in one frame cost one
  // walk up the chain. A panel of 0.5 below a rect with a final alpha of 0.5 gives 0.25. Setting
  // mAlphaFrameID to -1 forces a new product within the same frame.
  if (std::exchange(mAlphaFrameID, frame) != frame) {
    UIRect* above = parent();
    finalAlpha = above ? above->CalculateFinalAlpha(frame) * mAlpha : mAlpha;
  }
  return finalAlpha;
}

// --- Changes

void UIPanel::AddWidget(UIWidget& widget) {
  if (widget.isBlankWidgeNode) return;
  // UpdateSelf reads this flag after it has updated the batches, so many widgets added in one
  // frame recalculate the scroll bars once.
  mUpdateScroll = true;
  batches.add(widget);
}

void UIPanel::Invalidate(bool includeChildren) {
  mAlphaFrameID = -1;
  UIRect::Invalidate(includeChildren);
}

void UIPanel::SetDirty() {
  batches.markDirty();
  Invalidate(true);
}

void UIPanel::findParentPanel() {
  const Transform* above = transform().parent();
  // The search has to begin at the parent transform, as the panel would otherwise find itself.
  mParentPanel = above ? enabledPanelAt(*above) : nullptr;
  // Those above may have been moved without being told, below this one even: no ring may close.
  for (UIPanel* at = mParentPanel.get(); at; at = at->mParentPanel.get())
    if (at->mParentPanel && !at->transform().isChildOf(at->mParentPanel->transform())) at->findParentPanel();
}

void UIPanel::ParentHasChanged() {
  UIRect::ParentHasChanged();
  findParentPanel();
  // Another parent means other clip regions, so what was visible may not be now.
  mResized = true;
}

PanelScroller* UIPanel::scroller() const {
  for (Component* component : object().components())
    if (auto* found = dynamic_cast<PanelScroller*>(component)) return found;
  return nullptr;
}

void UIPanel::UpdateUIScrollViewInfo() { mHasUIScrollView = mStarted && scroller(); }

const Mat4& UIPanel::worldToLocal() {
  const uint32_t version = transform().version();
  // IsVisible asks for this matrix once per widget tested, so it is fetched again only after the
  // transform's version has changed.
  if (std::exchange(mMatrixVersion, version) != version) mWorldToLocal = transform().worldToLocal();
  return mWorldToLocal;
}

// --- The shared update

void UIPanel::onLate() {
  // The first panel to get here in a frame does the work for all, and the others return. Newcomers
  // start before the layout and the layout runs before the drawing, so that what was just switched
  // on appears in place in the same frame.
  if (mLateUpdateFrame == currentFrame()) return;
  mLateUpdateFrame = currentFrame();
  startNewcomers();  // such as rows that a list has just switched on
  LayOutWhatIsDue();
  UpdateAll();
}

// Leaves mLateUpdateFrame alone, so the shared update of this frame still follows if it hasn't
// run. When a listener calls this during an update, just the rebuild mark remains, since UpdateAll
// returns at once.
void UIPanel::Refresh() {
  RebuildAllDrawCalls();
  UpdateAll();
}

void UIPanel::UpdateAll() {
  if (updating) return;  // a listener has asked for it
  // The destructor clears the flag even when an exception leaves the function. Otherwise no panel
  // would be updated again.
  struct Guard {
    Guard() { updating = true; }
    ~Guard() { updating = false; }
  } guard;

  UIWidget::RejoinPanels();
  // Listeners may switch panels on and off, or change their order.
  static std::vector<Ref<UIPanel>> walked;
  walked = panels;
  for (const Ref<UIPanel>& panel : walked) {
    // A panel that fails is logged, and those after it are still updated.
    try {
      if (panel && panel->activeAndEnabled()) panel->UpdateSelf(currentFrame());
    } catch (const std::exception& e) {
      logException("the panel " + (panel ? panel->name() : ""), e);
    }
  }

  // A second pass, because the numbers depend on how many draw calls each panel has after its
  // update. Automatic panels with 3 and 2 draw calls start at 3000 and 3003 and leave 3005. If an
  // explicit panel at 3100 that draws something comes next, it uses one number, and the automatic
  // panel after it starts at 3101.
  int32_t queue = kFirstRenderQueue;
  for (size_t i = 0; i < panels.size(); ++i) {
    UIPanel& panel = *panels[i];
    const auto drawCalls = int32_t(panel.batches.drawCalls().size());
    const bool automatic = panel.renderQueue == eUIPanelRenderQueue::eAutomatic;
    if (automatic) panel.startingRenderQueue = queue;
    panel.UpdateDrawCalls(int32_t(i));
    const int32_t used = panel.renderQueue == eUIPanelRenderQueue::eExplicit ? 1
                         : s_bUseExSortingModel                              ? panel.batches.places()
                                                                             : drawCalls;
    // The maximum keeps the count from running backwards when a panel has a lower start of its
    // own. A panel that isn't automatic and draws nothing leaves the count as it is.
    if (automatic || drawCalls > 0) queue = std::max(queue, panel.startingRenderQueue + used);
  }
}

void UIPanel::UpdateSelf(int32_t frame) {
  const uint32_t version = transform().version();
  const bool hasMoved = std::exchange(mDrawnVersion, version) != version;
  // A fade further up may have brought its widgets into sight too.
  mAlphaFrameID = -1;
  const float alpha = CalculateFinalAlpha(frame);
  mResized |= std::exchange(mDrawnAlpha, alpha) != alpha;

  UpdateLayers();
  UpdateWidgets(frame, hasMoved);
  // A listener called from UpdateWidgets may have switched this panel off, and onDisabled has then
  // destroyed its draw calls.
  if (!activeAndEnabled()) return;
  batches.update();
  // The exchange stands first, so that the request is cleared even without a scroll view.
  if (!std::exchange(mUpdateScroll, false) || !mHasUIScrollView) return;
  PanelScroller* view = scroller();
  // If the scroll view has gone, the flag drops and the components aren't searched again until
  // UpdateUIScrollViewInfo finds one.
  mHasUIScrollView = view;
  if (view) view->UpdateScrollbars(true);
}

void UIPanel::UpdateLayers() {
  const int32_t layer = object().layer();
  if (std::exchange(mLayer, layer) == layer) return;
  for (const Ref<UIWidget>& widget : batches.widgets())
    if (widget->parent() == this) widget->object().setLayer(layer);
  ResetAnchors();
  for (const PanelBatches::Batch& batch : batches.drawCalls())
    if (batch.drawCall) batch.drawCall->object().setLayer(layer);
}

void UIPanel::UpdateWidgets(int32_t frame, bool hasMoved) {
  const bool clipped = hasCumulativeClipping();
  const PanelScroller* view = cullWhileDragging ? nullptr : scroller();
  const bool forceVisible = view && view->isDragging();
  // A drag's start and its end both need a full test: first to show what was culled, then to cull
  // it again.
  mResized |= std::exchange(mForced, forceVisible) != forceVisible;
  // mResized is cleared before the walk, so that a request made by a listener during it is kept
  // for the next frame.
  const bool testAll = std::exchange(mResized, false) || (hasMoved && !alwaysOnScreen);

  bool changed = false;
  const std::vector<Ref<UIWidget>>& widgets = batches.widgets();
  // Walks by index and reads the size anew, because listeners may change the list, which could
  // invalidate iterators.
  for (size_t i = 0; i < widgets.size(); ++i) {
    UIWidget* widget = widgets[i].get();
    if (!widget) continue;
    // UpdateTransform stands first so that it runs for each widget, even when all are tested
    // anyway.
    if (widget->UpdateTransform(frame) || testAll) {
      if (widget->panel() != this) continue;  // a listener has taken it away
      const bool culled = !alwaysOnScreen && (clipped || widget->hideIfOffScreen);
      // The region test comes last in its condition, so it is skipped during a forced drag and for
      // widgets that are not to be culled.
      widget->UpdateVisibility(forceVisible || widget->CalculateCumulativeAlpha(frame) > kInvisibleAlpha,
                               forceVisible || !culled || IsVisibleUIWidget(*widget));
    }
    if (!widget->UpdateGeometry(frame) || widget->panel() != this) continue;
    changed = true;
    if (UIDrawCall* dc = widget->drawCall())
      dc->isDirty = true;
    else
      batches.FindDrawCall(*widget);
  }
  if (changed) onGeometryUpdated();
}

void UIPanel::UpdateDrawCalls(int32_t sortOrder) {
  mDCSortOrder = sortOrder;
  // In the interface's units, which may be more than the pixels of a small window.
  const Vec2 screen = PlumeTools::GetScreenSize() * (root() ? std::max(root()->pixelSizeAdjustment(), 1.f) : 1);
  // The size is halved: a region of (10, 20, 400, 300) becomes (10, 20, 200, 150). Without
  // clipping all four are 0, and the next two lines put in half the screen, such as 640 for a
  // width of 1280.
  drawCallClipRange = hasClipping() ? finalClipRegion() * Vec4(1, 1, 0.5f, 0.5f) : Vec4(0.0f);
  if (drawCallClipRange.z == 0) drawCallClipRange.z = screen.x / 2;
  if (drawCallClipRange.w == 0) drawCallClipRange.w = screen.y / 2;

  for (const PanelBatches::EffectSlot& slot : batches.effectSlots())
    if (slot.widget) slot.widget->SetOrigSortingOrder(startingRenderQueue + slot.bias);

  // What scrolls stays on whole pixels, so that it stays sharp.
  const Transform& t = transform();
  Vec3 position = t.localPosition();
  if (hasClipping() && usedForUI()) position = Vec3(Vec2(PlumeTools::Round(position)), position.z);
  // The rounding above was done in the parent's space, so the conversion to the world has to
  // follow it.
  if (updateDCTransform && t.parent()) position = t.parent()->toWorld(position);
  const Quat rotation = updateDCTransform ? t.rotation() : t.localRotation();
  const Vec3 scale = updateDCTransform ? t.worldScale() : t.localScale();

  const UIPanel* masking = maskOver(*this);
  // A masking panel further up lends its texture, so that its mask also reaches the draw calls of
  // the panels below it.
  const Ref<Texture>& mask = (masking ? masking : this)->mClipTexture;
  int32_t index = 0;
  for (const PanelBatches::Batch& batch : batches.drawCalls()) {
    UIDrawCall* dc = batch.drawCall.get();
    if (!dc) continue;
    Transform& place = dc->transform();
    place.setLocalPosition(position);
    place.setLocalRotation(rotation);
    place.setLocalScale(scale);

    // Counted by index, a missing draw call takes no number: if the second of three is missing,
    // the others get steps 0 and 1. The bias is used instead when effect slots share the
    // numbering.
    const int32_t step = s_bUseExSortingModel ? batch.bias : index++;
    dc->setRenderQueue(startingRenderQueue + (renderQueue == eUIPanelRenderQueue::eExplicit ? 0 : step));
    dc->setSortingOrder(mSortingOrder != 0 ? mSortingOrder : sortOrder);
    dc->alwaysOnScreen = alwaysOnScreen && !hasClipping();
    dc->clipTexture = mask;
    dc->setShadowMode(shadowMode);
  }
}

// --- Life

void UIPanel::onEnabled() {
  RebuildAllDrawCalls();
  mAlphaFrameID = -1;
  OnStart();
  UIRect::onEnabled();
}

// With the layer stored here, the first UpdateLayers sees no change and leaves the widgets' own
// layers alone.
void UIPanel::OnStart() { mLayer = object().layer(); }

void UIPanel::OnInit() {
  // A panel listed twice would be updated twice and take two ranges of render queues.
  if (std::ranges::count(panels, this, &Ref<UIPanel>::get)) return;
  UIRect::OnInit();
  findParentPanel();
  UpdateUIScrollViewInfo();
  mResized = true;
  tellPanelsBelow(*this);
  panels.push_back(this);
  sortPanels();
}

void UIPanel::onDisabled() {
  batches.destroyDrawCalls();
  std::erase(panels, this);
  // enabledPanelAt looks at enabled() alone. When just the object was switched off, the panels
  // below would find the same parent again, so they needn't be told.
  if (!enabled()) tellPanelsBelow(*this);
  // Without panels nothing needs the pooled draw calls and materials. The reset frame number lets
  // a panel that is switched on later in this frame still be drawn in it.
  if (panels.empty()) {
    UIDrawCall::ReleaseAll();
    UIDrawCallCache::ClearAll();
    UIDrawCallMaterialCache::ClearAll();
    mLateUpdateFrame = -1;
  }
  UIRect::onDisabled();
}

void UIPanel::describe(ClassOf<UIPanel>& c) {
  using P = UIPanel;
  // After the shell, whose late update runs the scripts and managers.
  c.name("Varnel.CommonSystem.UICommon.UI.UIPanel").base<UIRect>().order(10001);
  c.save("mDepth", &P::mDepth).save("mSortingOrder", &P::mSortingOrder).save("mAlpha", &P::mAlpha);
  c.save("mClipping", &P::mClipping).save("mClipRange", &P::mClipRange).save("mClipOffset", &P::mClipOffset);
  c.save("mClipSoftness", &P::mClipSoftness).save("mClipTexture", &P::mClipTexture);
  c.open("renderQueue", &P::renderQueue).open("startingRenderQueue", &P::startingRenderQueue);
  c.open("anchorOffset", &P::anchorOffset).open("softBorderPadding", &P::softBorderPadding);
  c.open("widgetsAreStatic", &P::widgetsAreStatic).open("alwaysOnScreen", &P::alwaysOnScreen);
  c.open("cullWhileDragging", &P::cullWhileDragging).open("generateNormals", &P::generateNormals);
  c.open("updateDCTransform", &P::updateDCTransform).open("shadowMode", &P::shadowMode);
  c.open("showInPanelTool", &P::showInPanelTool).open("generateUV2", &P::generateUV2);

  // Scripts go through the setters, so a depth they set sorts the list and a region they set
  // reaches its listeners.
  c.open("depth", &P::depth, &P::setDepth).open("sortingOrder", &P::sortingOrder, &P::setSortingOrder);
  c.open("clipping", &P::clipping, &P::setClipping).open("clipOffset", &P::clipOffset, &P::setClipOffset);
  c.open("baseClipRegion", &P::baseClipRegion, &P::setBaseClipRegion);
  c.open("clipRange", &P::baseClipRegion, &P::setBaseClipRegion);
  c.open("clipSoftness", &P::clipSoftness, &P::setClipSoftness);
  // The lambda returns by value, so scripts get a copy of the list.
  c.open("widgets", +[](P& panel) { return panel.batches.widgets(); });
  c.open(
      "drawCalls", +[](P& panel) {
        std::vector<Ref<UIDrawCall>> all;
        for (const PanelBatches::Batch& batch : panel.batches.drawCalls()) all.push_back(batch.drawCall);
        return all;
      });
  c.var("s_bUseExSortingModel", &P::s_bUseExSortingModel);
  c.msg("Refresh", &P::Refresh).msg("RebuildAllDrawCalls", &P::RebuildAllDrawCalls).msg("SetDirty", &P::SetDirty);
  c.open("clipTexture", &UIPanel::clipTexture, &UIPanel::setClipTexture);
  c.open(
      "MRebuild", +[](P& panel) { return panel.batches.mRebuild; },
      +[](P& panel, bool rebuild) { panel.batches.mRebuild = rebuild; });
  c.open("clipsChildren", &P::hasCumulativeClipping).open("halfPixelOffset", +[](P&) { return false; });
  c.msg("FindDrawCall", +[](P& panel, UIWidget& widget) { return panel.batches.FindDrawCall(widget); });
  FOR_SCRIPTS(list, nextUnusedDepth, CompareFunc, Find, mDCSortOrder, SetDepth, parentPanel, drawCallClipRange,
              hasClipping, clipCount, hasCumulativeClipping, finalClipRegion, GetViewSize, width, height,
              InvalidateClipping, usedForUI, IsVisible, IsVisibleWorldPos, IsVisibleUIWidget, Affects,
              CalculateConstrainOffset, ConstrainTargetToBoundsTransform, UpdateUIScrollViewInfo, worldToLocal,
              AddWidget, RemoveWidget, SortWidgets);
}

}  // namespace client
