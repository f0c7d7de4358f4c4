// AnchorPoint: ties one edge of a rectangle to a point on another rectangle, on a camera's view, or to any object.
//
//   "rightAnchor": {"target": "#window", "relative": 1, "absolute": -20}     20 pixels inside the window's right edge
#pragma once

#include <optional>

#include "platform/object/transform.h"
#include "ui/base/Corners.h"
#include "ui/base/IUIScriptDataStruct.h"

namespace platform {
class Camera;
}

namespace client {

class UIRect;

class AnchorPoint : public IUIScriptDataStruct {
 public:
  Ref<Transform> target;    // none: the edge is free
  float relative = 0;       // where on the target: 0 is its left or bottom side, 1 its right or top
  int32_t absolute = 0;     // pixels from there
  int32_t TargetIdVx = -1;  // the target's id in a stream, until BuildRef
  // Looked up by UIRect::ResetAnchors: the target's rectangle, or without one the camera that draws it.
  Ref<UIRect> rect;
  Ref<Camera> targetCam;

  explicit AnchorPoint(float relative = 0) : relative(relative) {}

  bool CheckTarget() const { return bool(target); }
  void setTarget(Transform* to) { target = to; }
  void Set(float relative, float absolute);
  void SetRelative(Transform* target, float relative, float absolute);
  // Takes the pair with the smallest offset; a tie takes the last.
  void SetToNearestRelAbs(float rel0, float rel1, float rel2, float abs0, float abs1, float abs2);
  void SetToNearestAbs(float abs0, float abs1, float abs2) { SetToNearestRelAbs(0, 0.5f, 1, abs0, abs1, abs2); }
  // Changes the offset so that the edge lies at that coordinate of the parent's space.
  void SetHorizontal(const Transform* parent, float localX) { moveTo(parent, 0, localX); }
  void SetVertical(const Transform* parent, float localY) { moveTo(parent, 1, localY); }

  // Those of the target's rectangle or camera; nothing when it has neither.
  std::optional<Sides> GetSides(const Transform* relativeTo) const;
  // The point between two of these sides, without the offset; axis 0 is x, 1 is y.
  float between(const Sides& sides, int axis) const;

  bool UnSerializable(KerrowStream& stream) override;
  bool BuildRef(const UIObjectsById& objects) override;
  AnchorPoint* NewEmpty() const override { return new AnchorPoint(); }
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
  static void describe(ClassOf<AnchorPoint>& c);

 private:
  void moveTo(const Transform* parent, int axis, float local);
};

}  // namespace client
