/*
 * Turns the size of a ball in the world into a scale, and keeps its parts and its view in step
 * with it. All changes of size end in SetAbsoluteSize: SetAbsoluteSizeTo only notes a course, and
 * Update walks it step by step. Size and view are also kept here, so that _InitFeatures can apply
 * the size again and CloneSelf can hand both on. Warp and view themselves are left to their
 * features.
 */
#include "objects/flat/DisplayObjectPelq.h"

#include "objects/features/ViewFeature.h"
#include "objects/features/WarpFeature.h"
#include "objects/flat/AnimationObject2D.h"
#include "objects/flat/AttachFeature2D.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"

namespace client {

DisplayObjectPelq::DisplayObjectPelq(uint32_t handle, ObjectBaseInfo* object1Info, OnMoveEnd moveend,
                                     OnInitedDisplayObject initedNotify, OnDestroyDisplayObject destroyNotify)
    : PlanarDisplay(handle, object1Info, std::move(moveend), std::move(initedNotify), std::move(destroyNotify)) {
  // By now the members have their first values, which _InitFeatures and SetAbsoluteSize rely on.
  Build(object1Info);
}

void DisplayObjectPelq::describe(ClassOf<DisplayObjectPelq>& c) {
  using Ball = DisplayObjectPelq;
  c.name("DisplayObjectPelq").base<DisplayObjectVx>();
  c.msg("SetAbsoluteSize", &Ball::SetAbsoluteSize).msg("SetAbsoluteSizeTo", &Ball::SetAbsoluteSizeTo);
  c.msg("ChangeWarpState", &Ball::ChangeWarpState).msg("SetWarpParams", &Ball::SetWarpParams);
  c.msg("SetViewSize", &Ball::SetViewSize).msg("SetViewEnable", &Ball::SetViewEnable);
}

void DisplayObjectPelq::_InitFeatures() {
  PlanarDisplay::_InitFeatures();
  feature<WarpFeature>();
  feature<ViewFeature>();
  // Only a size that was set is applied again; without one the ball keeps the scale that it has.
  if (const Vec3 size = motion().GetAbsoluteSize(); m_sized) SetAbsoluteSize(size.x, size.y, size.z);
}

// --- Its size

Vec3 DisplayObjectPelq::GetAbsoluteScale() const { return Vec3(DisplayConfig()._fPhysicBoundRadius); }

void DisplayObjectPelq::SetAbsoluteSize(float x, float y, float z) {
  DisplayObjectVx::SetAbsoluteSize(x, y, z);
  m_sized = true;
  // The scale is the size over the model's own diameter: with a radius of 0.75, a size of 3 gives
  // 2. A radius of 0 would divide by zero, so the scale then stays as it was.
  if (const float diameter = 2 * DisplayConfig()._fPhysicBoundRadius; diameter > 0)
    motion().SetSizeXYZ(x / diameter, y / diameter, z / diameter);
  feature<AttachFeature2D>().ForeachObject([&](AttachInfo& part) { part.UpdateAbsSize({x, y, z}); });
  // The numbers are the same, but the view counts from the ball's edge, which has just moved.
  SetViewSize(m_ViewSize, m_FadeSize);
}

void DisplayObjectPelq::SetAbsoluteSizeTo(float x, float y, float z, float fTime) {
  // Replaces a course that is still running, and starts from the size reached so far, so nothing
  // jumps.
  m_resize = {true, 0, fTime, motion().GetAbsoluteSize(), {x, y, z}};
}

bool DisplayObjectPelq::Update(float fTime, float fDTime) {
  if (Resize& r = m_resize; r.scaling && !bWillDestroy()) {
    // From 1 to 3 in 0.5 seconds, with steps of 0.2, it passes 1.8 and 2.6. The third step is past
    // the end and takes the share 1, which gives exactly 3. A time of 0 gets there in one step
    // without dividing.
    r.scaling = (r.m_fResizeTiming += fDTime) < r.m_fResizeTime;
    const float part = r.scaling ? r.m_fResizeTiming / r.m_fResizeTime : 1;
    const Vec3 size = lerp(r.m_vSrcAbsSize, r.m_vDestAbsSize, part);
    SetAbsoluteSize(size.x, size.y, size.z);
  }
  // Comes after the resize, so that the rest of the update already works with the new size.
  return PlanarDisplay::Update(fTime, fDTime);
}

eIntersection DisplayObjectPelq::IsInFrustum() const {
  // There may be no renderer or no main camera yet; the ball then counts as out of sight.
  const Camera* camera = RenderSingleton::Inst() ? RenderSingleton::Inst()->GetMainCamera() : nullptr;
  if (!camera) return eIntersection::None;
  return CameraFrustumHandler::Is2DCycleInFrustum(*camera, Vec2(motion().GetBoundPos()), motion().GetBoundRadius());
}

// --- Its features

void DisplayObjectPelq::ChangeWarpState(bool Enable) { feature<WarpFeature>().ChangeWarpState(Enable); }
void DisplayObjectPelq::SetWarpParams(Vec2 dir, float speed, float accTime) {
  feature<WarpFeature>().SetWarpParams(dir, speed, accTime);
}

void DisplayObjectPelq::SetViewEnable(bool value) { feature<ViewFeature>().SetActive(value); }
void DisplayObjectPelq::SetViewSize(float viewSize, float fadeSize) {
  // Keeps both numbers as well as passing them on, since SetAbsoluteSize and CloneSelf need them
  // later.
  feature<ViewFeature>().UpdateViewSize(m_ViewSize = viewSize, m_FadeSize = fadeSize);
}

// --- Its object

bool DisplayObjectPelq::AddBone(eBoneName bone, const BoneOffsets& offset, int32_t parent) {
  DynamicObject* object = _GetInnerObject();
  if (!object || _GetBoneObject(bone)) return false;
  // A parent bone that the object doesn't have gives null too, so the new bone then hangs on the
  // node, as it does for -1.
  SceneObject* above = parent < 0 ? nullptr : object->GetBone(BoneName::IntToType(parent));
  return object->AddBone(bone, above ? &above->transform() : nullptr, offset);
}

void DisplayObjectPelq::PlayAnim(int32_t animID, float fCrossTime, bool bImp, float fOffset) {
  // Does nothing while the main object is missing or is of another kind.
  if (AnimationObject2D* object = GetObject2D()) object->PlayAnimationFade(animID, fCrossTime, bImp, fOffset);
}

void DisplayObjectPelq::OnDisplayAttached(DisplayObjectVx& child, const DisplayObjectInfo&) {
  const auto* ball = dynamic_cast<DisplayObjectPelq*>(&child);
  // AttachFeature2D links only riders whose object is a SpriteObject2D, so other balls are made to
  // follow here. Either side may still lack its object.
  if (ball && ball->GetObject2D() && GetObject2D()) ball->GetObject2D()->SetManager(GetObject2D());
}

void DisplayObjectPelq::CloneSelf(DisplayObjectVx& clone, bool isTrueWorld) {
  DisplayObjectVx::CloneSelf(clone, isTrueWorld);
  auto* copy = dynamic_cast<DisplayObjectPelq*>(&clone);
  if (!copy) return;
  // Copies the whole state, so an easing under way goes on in the clone from the same point.
  feature<WarpFeature>().CloneTo(&copy->feature<WarpFeature>(), false);
  // The record that it was made of doesn't tell how far this one has grown.
  if (GetObject2D() && copy->GetObject2D()) copy->GetObject2D()->SetLogicSize(GetObject2D()->GetLogicSize());
  // The time already spent comes along, so the clone has just as long to go as this ball.
  copy->m_resize = m_resize;
  copy->m_sized = m_sized;
  // Goes through the setter, because the clone's feature has to learn the numbers, not only its
  // fields.
  copy->SetViewSize(m_ViewSize, m_FadeSize);
}

}  // namespace client
