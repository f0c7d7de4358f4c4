// UIPanel: draws the widgets below it, with as few draw calls as their order allows, and may cut them off at a
// rectangle or by a mask. Panels of greater depth lie on top.
//
//   panel.setDepth(10);
//   panel.setClipping(eClipping::eSoftClip);
//   panel.setBaseClipRegion({0, 0, 400, 300});   // centre and size
//   panel.setClipOffset({0, -scrolled});
//
// All panels update together, once a frame, after all other late updates. The clip region stands in UIPanelClip.cpp,
// the cutting into draw calls in PanelBatches.
#pragma once

#include "platform/base/delegate.h"
#include "ui/panels/PanelBatches.h"
#include "ui/panels/UIRect.h"

namespace platform {
class Material;
class MeshFilter;
class MeshRenderer;
class Texture;
}  // namespace platform

namespace client {

// What a panel needs of the scroll view on its object; that component derives from this as well.
class PanelScroller {
 public:
  virtual ~PanelScroller() = default;
  virtual bool isDragging() const = 0;
  virtual void UpdateScrollbars(bool recalculateBounds) = 0;  // widgets were added
  virtual void UpdatePosition() = 0;                          // the clip region has changed
};

class UIPanel : public UIRect {
 public:
  // --- All panels

  // Draw calls and effect slots are numbered together and sorted as groups, so that effects can lie between widgets.
  static inline bool s_bUseExSortingModel = false;
  // The enabled ones, from back to front.
  static const std::vector<Ref<UIPanel>>& list();
  static int32_t nextUnusedDepth();
  // Negative when `a` is drawn first.
  static int32_t CompareFunc(const UIPanel* a, const UIPanel* b);
  // The nearest one at or above the transform. One that is created lies on that layer.
  static UIPanel* Find(const Transform& trans, bool createIfMissing = false, int32_t layer = -1);
  // Rebuilds this one and updates all of them now.
  void Refresh();

  // --- Order and alpha

  eUIPanelRenderQueue renderQueue = eUIPanelRenderQueue::eAutomatic;
  int32_t startingRenderQueue = 3000;  // of its first draw call
  int32_t mDCSortOrder = -1;           // its place in the list when it was last drawn

  int32_t depth() const { return mDepth; }
  void setDepth(int32_t depth) { SetDepth(depth, true); }
  void SetDepth(int32_t value, bool sort);
  // Of its draw calls; with 0 they take its place in the list.
  int32_t sortingOrder() const { return mSortingOrder; }
  void setSortingOrder(int32_t order);
  UIPanel* parentPanel() const { return mParentPanel.get(); }

  float GetAlpha() const override { return mAlpha; }
  void SetAlpha(float value) override;
  float CalculateFinalAlpha(int32_t frame) override;

  // --- The clip region. Regions are centre x, y, width and height in the panel's space.

  bool anchorOffset = false;      // without clipping, its corners and sides move with it
  bool softBorderPadding = true;  // constraining keeps clear of the soft border
  Event<void(UIPanel&)> onClipMove;
  Vec4 drawCallClipRange{0, 0, 1, 1};  // centre and half the size, as last drawn

  eClipping clipping() const { return mClipping; }
  void setClipping(eClipping clipping);
  bool hasClipping() const { return mClipping == eClipping::eSoftClip || mClipping == eClipping::eTextureMask; }
  // How many panels clip its widgets, itself included.
  int32_t clipCount() const;
  bool hasCumulativeClipping() const { return clipCount() != 0; }

  Vec4 baseClipRegion() const { return mClipRange; }
  void setBaseClipRegion(Vec4 region);
  // Added to the centre: scroll views move the panel one way and this the other.
  Vec2 clipOffset() const { return mClipOffset; }
  void setClipOffset(Vec2 offset);
  // The two together; without a region the screen's size around the origin.
  Vec4 finalClipRegion() const;
  Vec2 GetViewSize() const;
  float width() const { return GetViewSize().x; }
  float height() const { return GetViewSize().y; }
  Vec2 clipSoftness() const { return mClipSoftness; }
  void setClipSoftness(Vec2 softness) { mClipSoftness = softness; }
  Texture* clipTexture() const;
  void setClipTexture(Texture* texture);
  // Has the widgets of this panel and of those below it tested against their regions again.
  void InvalidateClipping();

  bool GetCanBeAnchored() const override { return mClipping != eClipping::eNone; }
  Corners GetLocalCorners() override;
  Corners GetWorldCorners() override;
  Sides GetSides(const Transform* relativeTo) override;
  void SetRect(float x, float y, float width, float height) override;
  // Drawn by an orthographic camera.
  bool usedForUI();

  // Whether the box around four points of the world touches the region.
  bool IsVisible(Vec3 a, Vec3 b, Vec3 c, Vec3 d);
  bool IsVisibleWorldPos(Vec3 worldPos);
  // Against the regions of all panels from this one up.
  bool IsVisibleUIWidget(UIWidget& widget);
  // Whether the widget is drawn by this panel or by one that clips it.
  bool Affects(const UIWidget* widget) const;

  // The offset that brings a rectangle of the panel's space into the region.
  virtual Vec3 CalculateConstrainOffset(Vec2 min, Vec2 max);
  // Moves a transform with these bounds, or with those of its widgets, there: at once, or by a spring. False when it
  // lies inside.
  bool ConstrainTargetToBounds(Transform& target, Bounds& targetBounds, bool immediate);
  bool ConstrainTargetToBoundsTransform(Transform& target, bool immediate);

  // --- Drawing

  bool widgetsAreStatic = false;  // they never move within the panel
  bool alwaysOnScreen = false;    // they are never tested against the region
  bool cullWhileDragging = true;  // false: all count as visible while its scroll view is dragged
  bool generateNormals = false;
  bool updateDCTransform = true;  // false: the draw calls take its local place, not that in the world
  bool showInPanelTool = true, generateUV2 = false;  // only stored
  eShadowMode shadowMode = eShadowMode::eNone;

  Event<void()> onGeometryUpdated;
  // May give a widget another material in a rebuild.
  Delegate<Material*(UIWidget&, Material*)> onCreateMaterial;
  // Told of each new draw call; these are not pooled.
  Delegate<void(UIDrawCall&, MeshFilter&, MeshRenderer&)> onCreateDrawCall;

  PanelBatches batches{*this};
  // Widgets call these two themselves.
  void AddWidget(UIWidget& widget);
  void RemoveWidget(UIWidget& widget) { batches.remove(widget); }
  void SortWidgets() { batches.sort(); }
  void RebuildAllDrawCalls() { batches.mRebuild = true; }
  // Has all vertices made anew.
  void SetDirty();
  void Invalidate(bool includeChildren) override;
  void ParentHasChanged() override;
  // For a scroll view that is added after the panel's start.
  void UpdateUIScrollViewInfo();
  // From the world into its space, as of now.
  const Mat4& worldToLocal();

  void onEnabled() override;
  void onLate() override;
  void onDisabled() override;
  static void describe(ClassOf<UIPanel>& c);

 protected:
  void OnInit() override;
  void OnStart() override;
  void OnAnchor() override;

 private:
  static void UpdateAll();
  void UpdateSelf(int32_t frame);
  void UpdateLayers();
  void UpdateWidgets(int32_t frame, bool hasMoved);
  void UpdateDrawCalls(int32_t sortOrder);
  void findParentPanel();
  PanelScroller* scroller() const;
  // Left, bottom, right, top of the final region; without one, of what its camera sees.
  Vec4 regionEdges();

  int32_t mDepth = 0, mSortingOrder = 0;
  float mAlpha = 1;
  eClipping mClipping = eClipping::eNone;
  Vec4 mClipRange{0, 0, 300, 200};
  Vec2 mClipOffset, mClipSoftness{4, 4};
  Ref<Texture> mClipTexture;

  Ref<UIPanel> mParentPanel;
  Mat4 mWorldToLocal{1.0f};
  uint32_t mMatrixVersion = 0, mDrawnVersion = 0;  // of its transform
  int32_t mAlphaFrameID = -1, mLayer = -1;
  float mDrawnAlpha = 1;
  bool mResized = false;  // all widgets are to be tested for visibility
  bool mForced = false;   // all counted as visible in the last frame
  bool mUpdateScroll = false, mHasUIScrollView = false;
};

}  // namespace client
