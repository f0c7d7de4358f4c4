/*
 * Works out where an anchored edge lies: a share of the way between two opposite sides of the
 * target, plus a whole number of pixels. GetSides finds those sides, between picks the point, and
 * moveTo solves for the offset instead. From a stream, UnSerializable reads just the target's id,
 * and BuildRef turns it into the target once the objects exist.
 */
#include "ui/panels/AnchorPoint.h"

#include <cmath>

#include "core/Classes.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/rounding.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/transform.h"
#include "ui/base/PlumeMath.h"
#include "ui/base/PlumeTools.h"
#include "ui/base/Spaces.h"
#include "ui/panels/UIRect.h"

namespace client {

void AnchorPoint::Set(float rel, float abs) {
  relative = rel;
  absolute = roundHalfUp(abs);
}

void AnchorPoint::SetRelative(Transform* to, float rel, float abs) {
  target = to;
  Set(rel, abs);
}

void AnchorPoint::SetToNearestRelAbs(float rel0, float rel1, float rel2, float abs0, float abs1, float abs2) {
  const float a0 = std::abs(abs0), a1 = std::abs(abs1), a2 = std::abs(abs2);
  if (a0 < a1 && a0 < a2) return Set(rel0, abs0);
  if (a1 < a0 && a1 < a2) return Set(rel1, abs1);
  // Also reached on a tie of the first two: offsets 5, 5 and 9 take the third pair. The sign is
  // kept, so -3, 10 and 20 store -3.
  Set(rel2, abs2);
}

std::optional<Sides> AnchorPoint::GetSides(const Transform* relativeTo) const {
  if (!target) return std::nullopt;
  if (rect) return rect->GetSides(relativeTo);
  if (const Camera* cam = target->object().get<Camera>()) return PlumeTools::GetSidesRelative(*cam, relativeTo);
  return std::nullopt;
}

float AnchorPoint::between(const Sides& sides, int axis) const {
  // Sides 0 and 2 bound x, 3 and 1 bound y. From -100 to 100, a relative of 0.75 gives 50.
  return axis == 0 ? PlumeMath::Lerp(sides[0].x, sides[2].x, relative)
                   : PlumeMath::Lerp(sides[3].y, sides[1].y, relative);
}

void AnchorPoint::moveTo(const Transform* parent, int axis, float local) {
  if (!target) return;
  const std::optional<Sides> sides = GetSides(parent);
  const Vec3 point(client::between(target.get(), parent)[3]);
  // relative stays as it is. With the point at 100, an edge wanted at 80 gets -20. A target
  // without sides counts from its own origin in the parent's space.
  absolute = roundHalfUp(local - (sides ? between(*sides, axis) : point[axis]));
}

bool AnchorPoint::UnSerializable(KerrowStream& stream) {
  // The order of the reads is the stream's layout: id, offset, share.
  TargetIdVx = stream.ReadInt();
  absolute = stream.ReadInt();
  relative = stream.ReadFloat();
  return true;
}

bool AnchorPoint::BuildRef(const UIObjectsById& objects) {
  // -1 means no target; an unknown id leaves target as it was, and the result is true all the
  // same.
  if (TargetIdVx != -1 && objects.contains(TargetIdVx)) target = as<Transform>(objects.get(TargetIdVx));
  return true;
}

void AnchorPoint::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  if (auto* copy = dynamic_cast<AnchorPoint*>(other)) {
    copy->TargetIdVx = TargetIdVx;
    copy->absolute = absolute;
    copy->relative = relative;
    // Copied as well, so the copy needs no BuildRef; rect and targetCam are left to be looked up
    // anew.
    copy->target = target;
  }
  IUIScriptDataStruct::CloneTo(other, bShallowCopy);
}

void AnchorPoint::describe(ClassOf<AnchorPoint>& c) {
  c.name("Varnel.CommonSystem.UICommon.Internal.AnchorPoint").base<IUIScriptDataStruct>();
  c.open("target", &AnchorPoint::target).open("relative", &AnchorPoint::relative);
  c.open("absolute", &AnchorPoint::absolute).open("TargetIdVx", &AnchorPoint::TargetIdVx);
  c.open(
      "Target", +[](const AnchorPoint& anchor) { return anchor.target.get(); },
      +[](AnchorPoint& anchor, Transform* target) { anchor.target = target; });
  FOR_SCRIPTS(rect, targetCam, CheckTarget, GetSides, Set, SetRelative, SetToNearestRelAbs, SetToNearestAbs,
              SetHorizontal, SetVertical);
}

}  // namespace client
