// UIRect: base of the rectangles of the interface, widgets and panels. It knows the rectangles above and below it, and
// ties its edges to others by four anchors.
//
//   frame.SetAnchorGoAbs(&window, -8, -8, 8, 8);        // 8 pixels larger than the window on every side
//   frame.updateAnchors = eAnchorUpdate::eOnUpdate;     // and follows it in every frame
//
// Setters only note what has changed; the panels redraw once a frame, after all late updates.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "platform/app/time.h"
#include "platform/object/scene_object.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/base/UIEnum.h"
#include "ui/panels/AnchorPoint.h"

namespace client {

class UIRoot;

class UIRect : public StreamDataBehaviour {
 public:
  // What is no more opaque than this is not drawn.
  static constexpr float kInvisibleAlpha = 0.001f;
  // The number that operations with a `frame` want.
  static int32_t currentFrame() { return int32_t(frameCount()); }

  // --- Its place among the others

  // The nearest rectangle above its object, or none.
  UIRect* parent() { return mParentFound ? mParent.get() : findParent(); }
  bool HasParent() { return parent() != nullptr; }
  UIRoot* root();
  // To be called after its object got another parent.
  virtual void ParentHasChanged();

  // --- Alpha and shape

  float finalAlpha = 1;  // its own times that of all above it, as last calculated
  virtual float GetAlpha() const { return 1; }
  virtual void SetAlpha(float value) {}
  virtual float CalculateFinalAlpha(int32_t frame) { return 0; }
  // Has it drawn anew.
  virtual void Invalidate(bool includeChildren);

  virtual Corners GetLocalCorners() { return {}; }
  virtual Corners GetWorldCorners() { return {}; }
  // In the space of that transform; none: in the world. Without a shape of its own these are its camera's.
  virtual Sides GetSides(const Transform* relativeTo);
  // Places it by its lower left corner and size in the parent's space; anchors follow.
  virtual void SetRect(float x, float y, float width, float height) {}

  // --- Anchors

  // None until the rectangle is anchored for the first time.
  std::shared_ptr<AnchorPoint> leftAnchor, rightAnchor, bottomAnchor, topAnchor;
  eAnchorUpdate updateAnchors = eAnchorUpdate::eOnEnable;

  // None frees all four edges.
  void UpdateAnchorPoint(AnchorType type);
  bool isFullyAnchored() const { return mAnchorType != AnchorType::None; }
  bool isAnchored() const { return isFullyAnchored() && GetCanBeAnchored(); }
  static bool hasTarget(const std::shared_ptr<AnchorPoint>& anchor) { return anchor && anchor->target; }
  virtual bool GetIsAnchoredHorizontally() const;
  virtual bool GetIsAnchoredVertically() const;
  virtual bool GetCanBeAnchored() const { return true; }

  // These tie all four edges to one target and apply that at once. The first two keep the anchors' numbers.
  void SetAnchorTransform(Transform* t);
  void SetAnchorGo(const SceneObject* go);
  // Pixels from the target's own edges; shares of its size; both.
  void SetAnchorGoAbs(const SceneObject* go, int32_t left, int32_t bottom, int32_t right, int32_t top);
  void SetAnchorGoRel(const SceneObject* go, float left, float bottom, float right, float top);
  void SetAnchorGoAbsRel(const SceneObject* go, float left, int32_t leftOffset, float bottom, int32_t bottomOffset,
                         float right, int32_t rightOffset, float top, int32_t topOffset);
  // The target is the parent object.
  void SetAnchorAbsRel(float left, int32_t leftOffset, float bottom, int32_t bottomOffset, float right,
                       int32_t rightOffset, float top, int32_t topOffset);
  // By pixels from the parent's top left corner, y downwards.
  void SetScreenRect(int32_t left, int32_t top, int32_t width, int32_t height);

  // Looks up the camera and the targets' rectangles again: after a target was changed.
  void ResetAnchors();
  // Applies the anchors now.
  void UpdateAnchors();
  void ResetAndUpdateAnchors();
  void UpdateWindowsAnchors();
  // Changes the offsets so that the anchors describe this rectangle of the parent's space.
  void MoveAnchorsTo(float x, float y, float width, float height);

  // The camera that draws its layer, and how far in front of it the rectangle lies.
  Camera* anchorCamera();
  float GetCameraRayDistance();
  // Where an anchor's target is seen, for one without sides; its own local position when a camera is missing.
  Vec3 GetLocalPos(const AnchorPoint& anchor, const Transform* relativeTo);

  // --- Life. Subclasses that override these call the base.

  void onCreated() override;
  void onEnabled() override;
  void onStarted() override;
  void onUpdate() override;
  void onDisabled() override;
  static void describe(ClassOf<UIRect>& c);

 protected:
  // At the start and whenever it is enabled again; then, once, OnStart; OnUpdate in every frame, after the anchors.
  virtual void OnInit();
  virtual void OnStart() {}
  virtual void OnUpdate() {}
  // Takes its place and size from the anchors; at least one has a target.
  virtual void OnAnchor() {}

  // Left, bottom, right and top in the parent's space as the anchors want them; free edges are taken from `own`.
  struct AnchoredEdges {
    Vec4 edges;
    bool behindCamera = false;  // the one target of all four is a point behind its camera
  };
  AnchoredEdges anchoredEdges(Vec4 own);

  bool mChanged = true;  // its geometry is to be made anew
  bool mStarted = false;
  bool mParentFound = false;
  bool mUpdateAnchors = true;  // they are due

 private:
  // Left, bottom, right, top; they are made when they are missing.
  std::array<AnchorPoint*, 4> anchors();
  void setAnchors(Transform* target, const Vec4* relative, const std::array<int32_t, 4>& absolute);
  void UpdateAnchorsInternal(int32_t frame);
  UIRect* findParent();
  void joinParent();
  void leaveParent();

  bool mAnchorsCached = false, mRootSet = false;
  int32_t mUpdateFrame = -1;
  AnchorType mAnchorType = AnchorType::None;
  Ref<UIRect> mParent;
  Ref<UIRect> mJoined;  // the one that lists it among its children
  std::vector<Ref<UIRect>> mChildren;
  Ref<UIRoot> mRoot;
  Ref<Camera> mCam;
};

}  // namespace client
