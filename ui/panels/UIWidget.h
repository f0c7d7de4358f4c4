// UIWidget: base of everything that the interface draws: a rectangle of whole pixels with a pivot, a colour and a depth
// in its panel. By itself it draws nothing and serves as an area to anchor to or to tap.
//
//   widget.SetDimensions(240, 72);
//   widget.setColor({1, 0.8f, 0.3f, 1});
//   widget.setDepth(5);                     // in front of the widgets of lower depth in the same panel
//
// A subclass says what it is drawn with (GetMaterial and its like) and writes its quads in OnFill, which runs again
// after MarkAsChanged. Before its material, texture or shader changes it calls RemoveFromPanel.
//
// Size and anchors stand in UIWidgetLayout.cpp, the panel's side in UIWidgetDrawing.cpp.
#pragma once

#include <memory>
#include <optional>

#include "platform/base/delegate.h"
#include "ui/base/PlumeMath.h"
#include "ui/panels/UIGeometry.h"
#include "ui/panels/UIRect.h"
#include "ui/panels/UIScale.h"

namespace platform {
class Material;
class Shader;
class Texture;
}  // namespace platform

namespace client {

class UIDrawCall;
class UIPanel;

class UIWidget : public UIRect {
 public:
  using OnRenderCallback = Delegate<void(Material&)>;

  // --- Size and shape

  eAspectRatioSource keepAspectRatio = eAspectRatioSource::eFree;
  float aspectRatio = 1;           // width / height
  bool needCalculateBound = true;  // false: it and its children don't count in their parent's bounds

  // The setters keep the minimum size and the aspect ratio; anchored edges move.
  int32_t width() const { return mWidth; }
  void setWidth(int32_t width) { setLength(0, width); }
  int32_t height() const { return mHeight; }
  void setHeight(int32_t height) { setLength(1, height); }
  // Both at once, whatever minimum and anchors say.
  void SetDimensions(int32_t w, int32_t h);
  void SetRect(float x, float y, float width, float height) override;
  virtual int32_t GetMinWidth() { return 2; }
  virtual int32_t GetMinHeight() { return 2; }
  // Rounds its place and takes its scale away; pictures take their own size.
  virtual void MakePixelPerfect();
  // Takes its size from its scale, as views of old stored it.
  virtual void UpgradeLegacyData();

  ePivot pivot() const { return mPivot; }
  // The rectangle stays where it is; with setRawPivot its object does.
  void setPivot(ePivot pivot);
  void setRawPivot(ePivot pivot);
  Vec2 pivotOffset() const { return PlumeMath::GetPivotOffset(mPivot); }

  Corners GetLocalCorners() override;
  Corners GetWorldCorners() override;
  Sides GetSides(const Transform* relativeTo) override;
  virtual Vec2 GetLocalSize();
  Vec3 localCenter();
  Vec3 worldCenter() { return transform().toWorld(localCenter()); }
  // In the space of that transform; none: in its own.
  Bounds CalculateBounds(const Transform* relativeParent = nullptr);

  // All of these are left, bottom, right, top: the shares of the rectangle that are drawn, where that is in its own
  // space, and the edges of its picture that keep their size.
  Vec4 drawRegion() const { return mDrawRegion; }
  void setDrawRegion(Vec4 region);
  virtual Vec4 GetDrawingDimensions();
  virtual Vec4 GetBorder() { return Vec4(0.0f); }
  virtual void SetBorder(Vec4 border) {}

  // --- Colour and visibility

  Color mAwakeColor = Color::white();  // its colour when it was created
  bool hideIfOffScreen = false;        // also where no panel clips it

  Color color() const { return mColor; }
  void setColor(const Color& color);
  float GetAlpha() const override { return mColor.a; }
  void SetAlpha(float value) override;
  bool grayState() const { return mGrayState; }
  void setGrayState(bool gray);
  // Its alpha times that of all above it; the final one is 0 while it is hidden, and is calculated once a frame.
  float CalculateCumulativeAlpha(int32_t frame);
  float CalculateFinalAlpha(int32_t frame) override;
  virtual bool isVisible() const;
  virtual bool hasVertices() const { return geometry.hasVertices(); }

  // --- Depth and picking

  bool autoResizeBoxCollider = false;
  bool isBlankWidgeNode = false;  // joins no panel's list, and can be picked although it is not visible
  bool isForceRayHit = false;     // hears of every pointer that passes over it
  Delegate<bool(Vec3)> hitCheck;  // refines its pick box; takes a point of the world

  int32_t depth() const { return mDepth; }
  void setDepth(int32_t depth);
  // Its depth plus 10000 times that of its panel.
  int32_t raycastDepth();
  bool hasBoxCollider() const;
  void ResizeCollider();
  // Negative when `a` is drawn first: within one panel, and among all.
  static int32_t PanelCompareFunc(UIWidget& a, UIWidget& b);
  static int32_t FullCompareFunc(UIWidget& a, UIWidget& b);

  // --- What it is drawn with

  virtual Material* GetMaterial();
  virtual void SetMaterial(Material* material);
  virtual Texture* GetMainTexture();
  virtual void SetMainTexture(Texture* texture) {}
  virtual Texture* GetAlphaTexture() { return nullptr; }
  virtual void SetAlphaTexture(Texture* texture) {}
  virtual Shader* GetShader();
  virtual void SetShader(Shader* shader) {}

  // --- Changes, and who hears of them

  Event<void()> onChange;  // it has moved or changed its size
  // After a fill, with the first vertex of it: may change the vertices.
  Event<void(UIWidget&, int32_t, UIGeometry&)> onPostFill;
  // Called with its draw call's material whenever that is drawn. setOnRender replaces all others.
  void addOnRender(OnRenderCallback callback);
  void removeOnRender(const OnRenderCallback& callback);
  void setOnRender(OnRenderCallback callback);

  // Has OnFill run again.
  virtual void MarkAsChanged();
  // The same after a change of colour or alpha: tests its visibility too.
  void Invalidate(bool includeChildren) override;
  // Has its draw call refilled with the vertices as they are.
  void SetDirty();

  // --- Its panel

  UIPanel* panel() const;
  // Joins the nearest panel, which is made when there is none. Nothing before its start or while it is switched off.
  UIPanel* CreatePanel();
  // It joins again before the next picture.
  void RemoveFromPanel();
  // Takes its panel's layer.
  void CheckLayer();
  void ParentHasChanged() override;

  // --- Following an object of the world: for widgets that have a UIScale

  virtual void SetTransformInfo(float rootScale, float uiCameraSize, float trueCameraSize, float radius);
  virtual void UpdateAbsSize(float size);
  void AddFontInfo(std::shared_ptr<VrnAttachFontInfo> info);
  bool RemoveFontInfo(const std::shared_ptr<VrnAttachFontInfo>& info);
  void ClearFontInfo();

  // --- The panel's side

  UIGeometry geometry;
  bool fillGeometry = true;       // false: somebody else writes the geometry
  bool isRectRender = true;       // quads of four vertices; false: of six, in two halves
  bool isUVScrollWidget = false;  // its shader wants flow colours
  int32_t panelIndex = -1;        // its place in the panel's list
  int32_t mMergerIndex = -1;      // the slot of its texture in a merged draw call
  int32_t nMatId = -1;

  UIDrawCall* drawCall() const;
  void setDrawCall(UIDrawCall* drawCall);
  // Each answers whether something has changed.
  bool UpdateVisibility(bool visibleByAlpha, bool visibleByPanel);
  bool UpdateTransform(int32_t frame);
  bool UpdateGeometry(int32_t frame);
  int32_t GetVertsNum() const { return int32_t(geometry.verts.size()); }
  // For what is drawn in its place from outside the toolkit: see UIBlankWidget.
  virtual void SetOrigSortingOrder(int32_t order) {}
  // Lets the widgets that have left their panels in this frame join again.
  static void RejoinPanels();

  void onCreated() override;
  void onDisabled() override;
  void onDestroyed() override;
  void onPause(bool paused) override;
  static void describe(ClassOf<UIWidget>& c);

 protected:
  // Appends its quads, in its own space, and ends with CallOnPostFill.
  virtual void OnFill(UIGeometry& geometry) {}
  void CallOnPostFill(int32_t offset, UIGeometry& filled) { onPostFill(*this, offset, filled); }
  virtual void _OnDepthChanged() {}
  void OnInit() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnAnchor() override;

  // Its whole rectangle in its own space: left, bottom, right, top.
  Vec4 localRect() const {
    const Vec2 size(mWidth, mHeight), min = -pivotOffset() * size;
    return {min, min + size};
  }

  // Takes on the look for an absolute size. The two factors turn a record's size and distance into local units.
  virtual void _UseInfo(const VrnAttachFontInfo& info) {}
  float _FontSizeToScale() const;
  float _UIDisToTrueWorld() const;
  std::unique_ptr<UIScale> m_uiscale;

  Color mColor = Color::white();
  ePivot mPivot = ePivot::eCenter;
  int32_t mWidth = 100, mHeight = 100, mDepth = 0;
  Vec4 mDrawRegion{0, 0, 1, 1};
  Ref<Material> mMat;
  bool mGrayState = false;
  bool mMoved = false;              // its vertices are to be transformed anew
  std::optional<Vec3> mEarlyPlace;  // before its start: where its view, anchors, size or text have put it

 private:
  void setLength(int axis, int32_t length);
  void resize(int axis, int32_t length);
  void shapeChanged();
  void UpdateFinalAlpha(int32_t frame);
  void transformGeometry();
  void callOnRender(Material& material) { mOnRender(material); }
  void hookDrawCall();

  bool mIsVisibleByAlpha = true, mIsVisibleByPanel = true, mIsInFront = true;
  bool mWaitsForPanel = false;
  bool mSizedEarly[2] = {};  // its width and height: by others than its anchors, before its start
  int32_t mAlphaFrameID = -1;
  float mLastAlpha = 0;            // that its vertices have
  uint32_t mTransformVersion = 0;  // at the last test for a move
  Vec3 mOldV0, mOldV1;             // two of its corners in the panel's space, at the last move
  Ref<UIPanel> mPanel;
  Ref<UIDrawCall> mDrawCall;
  Event<void(Material&)> mOnRender;
};

// Draws nothing, but keeps a place in its panel's order for the sorting group beside it: an effect between two sprites.
class UIBlankWidget : public UIWidget {
 public:
  bool isVisible() const override { return activeAndEnabled(); }
  bool hasVertices() const override { return true; }
  void SetOrigSortingOrder(int32_t order) override;
  static void describe(ClassOf<UIBlankWidget>& c);

 protected:
  void OnInit() override;
};

}  // namespace client
