/*
 * Moves flat figures in the xy plane and spreads a sprite figure's outline over all that it
 * carries. PlanarDisplay passes positions to the main object and applies the outline again at each
 * update. DisplayObject2D answers questions about bones with its foot, gives parts its outline in
 * OnObjectAttached, and lends it to riders in lendOutline, which goes on to what sprite riders
 * carry themselves.
 */
#include "objects/flat/DisplayObject2D.h"

#include "objects/features/FindPathFeature.h"
#include "objects/features/ShaderFeatures.h"
#include "objects/flat/AttachFeature2D.h"
#include "objects/flat/SpriteObject2D.h"

namespace client {

void PlanarDisplay::_InitFeatures() {
  feature<AttachFeature2D>();
  feature<FindPathFeature2D>();
}

AnimationObject2D* PlanarDisplay::GetObject2D() const { return dynamic_cast<AnimationObject2D*>(_GetInnerObject()); }

void PlanarDisplay::SetPos(float x, float y) {
  if (DynamicObject* object = _GetInnerObject()) object->SetPosXY(x, y);
}

void PlanarDisplay::MoveTo(Vec3 vPos, float fSpeed) {
  // The z of the goal is dropped, as the figure moves only in its plane.
  if (DynamicObject* object = _GetInnerObject()) object->MoveTo(vPos.x, vPos.y, fSpeed);
}

void PlanarDisplay::SetCastOutline(bool value, const Color& col1, const Color& col2, float size) {
  DisplayObjectVx::SetCastOutline(value, col1, col2, size);
  feature<OutlineFeature>().DoCastOutline();
}

bool PlanarDisplay::Update(float fTime, float fDTime) {
  const bool result = DisplayObjectVx::Update(fTime, fDTime);
  // Looks for the feature without asking for a new one, so a figure that never had an outline is
  // left alone.
  if (auto* outline = findFeature<OutlineFeature>()) outline->DoCastOutline();
  return result;
}

bool PlanarDisplay::DetachFrom(uint32_t) {
  // The argument is ignored: the feature knows the carrier, and 0 means none. Link and sorting are
  // reset below in either case.
  if (const uint32_t carrier = feature<AttachFeature2D>().AttchToHandle()) DisplayObjectVx::DetachFrom(carrier);
  AttachFeature2D::DettachSpriteObj(GetObject2D());
  return true;
}

// --- The sprite figure

DisplayObject2D::DisplayObject2D(uint32_t handle, ObjectBaseInfo* object1Info, OnMoveEnd moveend,
                                 OnInitedDisplayObject initedNotify, OnDestroyDisplayObject destroyNotify)
    : PlanarDisplay(handle, object1Info, std::move(moveend), std::move(initedNotify), std::move(destroyNotify)) {
  // Called here and not in a base constructor, where virtual calls wouldn't yet reach the
  // overrides of this class.
  Build(object1Info);
}

Transform* DisplayObject2D::foot() const {
  const auto* sprite = dynamic_cast<SpriteObject2D*>(_GetInnerObject());
  // None while there is no main object or when it isn't a sprite; the callers then fall back to
  // the node or the base class.
  return sprite ? sprite->GetFootTransform() : nullptr;
}

SceneObject* DisplayObject2D::_GetBoneObject(eBoneName) const { return foot() ? &foot()->object() : node(); }

SceneObject* DisplayObject2D::_GetAttachObject(eBoneName bone) const {
  return foot() ? &foot()->object() : DisplayObjectVx::_GetAttachObject(bone);
}

void DisplayObject2D::SetCastOutline(bool value, const Color& col1, const Color& col2, float size) {
  PlanarDisplay::SetCastOutline(value, col1, col2, size);
  outlineCarried();
}

void DisplayObject2D::outlineCarried() {
  const AttachFeature2D& attach = feature<AttachFeature2D>();
  // Treats the parts as if they had just been attached, which replaces the outline that each has.
  attach.ForeachObject([&](AttachInfo& part) { OnObjectAttached(part); });
  attach.ForeachRider([&](DisplayObjectVx& rider) { lendOutline(rider, feature<OutlineFeature>().shown()); });
}

void DisplayObject2D::lendOutline(DisplayObjectVx& rider, const OutlineFeature::Outline& look) {
  auto& outline = rider.feature<OutlineFeature>();
  // The rider must have the look before it draws it, and must show it before it passes it on. If a
  // carries b and b carries c, a lends to b, and b then lends c what it shows itself.
  outline.Lend(look);
  outline.DoCastOutline();
  if (auto* sprite = dynamic_cast<DisplayObject2D*>(&rider)) sprite->outlineCarried();
}

void DisplayObject2D::OnObjectAttached(AttachInfo& part) {
  // A part may have no object, and then there is nothing to outline.
  if (!part.m_obj) return;
  const auto [on, first, second, width] = feature<OutlineFeature>().shown();
  part.m_obj->SetCastOutline(false, {}, {}, 0);  // it may have another one
  part.m_obj->SetCastOutline(on, first, second, width);
}

void DisplayObject2D::OnDisplayAttached(DisplayObjectVx& child, const DisplayObjectInfo&) {
  lendOutline(child, feature<OutlineFeature>().shown());
}

// An empty look takes the loan back, and also reaches whatever the child carries.
void DisplayObject2D::OnDisplayDettached(DisplayObjectVx& child) { lendOutline(child, {}); }

}  // namespace client
