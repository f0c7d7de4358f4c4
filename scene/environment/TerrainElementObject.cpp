/*
 * Wraps one engine object as a terrain element and keeps a shape beside it to test whether a
 * circle is covered. The constructor asks ObjectSingleton for the object and keeps only its
 * number; the methods look it up again through innerObject() and leave things alone without it.
 * The collider's record lives in the engine object's info, where colliderRecord() finds it, while
 * m_ColliderShape is built from that record and updated before each test.
 */
#include "scene/environment/TerrainElementObject.h"

#include <algorithm>

#include "components/GameObjectOption.h"
#include "components/picking/ColliderShapeParams.h"
#include "components/picking/ColliderShapes.h"
#include "core/Classes.h"
#include "core/LDebug.h"
#include "objects/ObjectSingleton.h"
#include "objects/animation/AnimationObject.h"
#include "objects/engine/CreationRecords.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/collider.h"
#include "platform/registry/registry.h"

namespace client {

TerrainElementObject::TerrainElementObject(uint32_t handle, const TerrainElementData& data,
                                           const TerrainElementRuntimeConfig& config)
    : m_Handle(handle), m_Type(data.mType) {
  ObjectBaseInfo* info =
      _CreateCommonBaseInfo(data._uResID, config.m_eWorldType, config.m_bInitShow, config.m_vPosition, config.m_fDir);
  // m_InnerObject stays 0, which innerObject() answers with null.
  if (!info) return;
  info->m_nSortingOrder = config.m_iSortOrder;
  info->m_bActive = config.m_bActive;
  info->m_eCulllayer = config.m_CullLayer;
  if (data.b_HasCollider) {
    info->m_bNeedCollider = true;
    // A copy, since the data belongs to the file and serves all elements of this number; a change
    // here must not reach the others.
    ColliderShapeParamsBase& own = *(info->m_ColliderParams = data.m_ColliderParam->Clone());
    own.isTrigger = own.hasRigidBody = true;
    m_ColliderShape = ColliderShapeBase::CreateColliderShape(own);
  }
  m_InnerObject = ObjectSingleton::Inst()->_CreateBaseObject(config.m_OnCreatedCallback, info);
}

TerrainElementObject::~TerrainElementObject() { Destroy(); }

void TerrainElementObject::Destroy() {
  if (innerObject()) ObjectSingleton::Inst()->_DeleteObject(m_InnerObject, false, true);
  // With 0 here a second call, as from the destructor after a delete by hand, finds nothing to
  // end.
  m_InnerObject = 0;
}

void TerrainElementObject::describe(ClassOf<TerrainElementObject>& c) {
  using T = TerrainElementObject;
  c.name("TerrainElementObject").msg("GetHandle", &T::GetHandle).msg("HasInited", &T::HasInited);
  c.msg("SetPosition", &T::SetPosition).msg("SetSortingOrder", &T::SetSortingOrder).msg("SetActive", &T::SetActive);
  c.msg("SetAbsoluteSize", &T::SetAbsoluteSize).msg("PlayAnim", &T::PlayAnim).msg("IsCoverd", &T::IsCoverd);
  FOR_SCRIPTS(setViewMaskTexture, SetColliderParameter);
}

// Null too after Destroy() or when ObjectSingleton is gone, so callers have to check it each time
// and not keep the pointer.
ObjectWrapper* TerrainElementObject::innerObject() const {
  ObjectSingleton* objects = ObjectSingleton::Inst();
  return objects && m_InnerObject ? objects->_GetObject<ObjectWrapper>(m_InnerObject, false) : nullptr;
}

bool TerrainElementObject::HasInited() const { return innerObject() && innerObject()->IsInited(); }

void TerrainElementObject::SetPosition(float x, float y) const {
  if (ObjectWrapper* object = innerObject()) object->SetPosXY(x, y);
}
void TerrainElementObject::SetSortingOrder(int32_t order) const {
  if (ObjectWrapper* object = innerObject()) object->SetSortingOrder(order);
}
void TerrainElementObject::SetActive(bool active) const {
  if (ObjectWrapper* object = innerObject()) object->SetActive(active);
}

void TerrainElementObject::PlayAnim(int32_t animId, float crossTime, bool imp, float offset) const {
  if (!dynamic_cast<DynamicObject*>(innerObject())) LDebug::Error("effect System.Object can not use the interface!");
  if (auto* object = dynamic_cast<AnimationObject*>(innerObject()))
    object->PlayAnimationFade(animId, crossTime, imp, offset);
}

void TerrainElementObject::setViewMaskTexture(Texture* texture) const {
  constexpr int32_t kSlot = 2;
  if (HasInited() && innerObject()->GetOption()) innerObject()->GetOption()->SetAllTexture(kSlot, texture);
}

// Its collider

const ColliderShapeParamsBase* TerrainElementObject::colliderRecord() const {
  return innerObject() ? innerObject()->GetObjectBaseInfo()->m_ColliderParams.get() : nullptr;
}

void TerrainElementObject::SetAbsoluteSize(float size) const {
  const ColliderShapeParamsBase* record = colliderRecord();
  float height = 0;
  if (const auto* triangle = dynamic_cast<const ColliderShapeTriangleParams*>(record)) height = triangle->height();
  if (const auto* quad = dynamic_cast<const ColliderShapeQuadParams*>(record)) height = quad->size.y;
  if (const auto* circle = dynamic_cast<const ColliderShapeCircleParams*>(record)) height = 2 * circle->Radius;
  // The scale is the wanted height over the record's own: a circle of radius 0.5 is 1 high, so a
  // size of 3 scales it by 3. Without a record, or with a height of 0, it is 1.
  if (ObjectWrapper* object = innerObject()) object->SetLogicSize(Vec3(height != 0 ? size / height : 1));
}

void TerrainElementObject::SetColliderParameter(const std::shared_ptr<ColliderShapeParamsBase>& record) {
  ObjectWrapper* object = innerObject();
  if (!object || !record) return;
  record->hasRigidBody = true;
  // The caller's record itself is kept, not a copy; later changes to it show in colliderRecord()
  // too.
  object->GetObjectBaseInfo()->m_ColliderParams = record;
  // IsCoverd tests against this shape, so it has to change together with the record.
  m_ColliderShape = ColliderShapeBase::CreateColliderShape(*record);
  if (GameObjectOption* option = object->GetOption()) option->SetCollider(record.get());
}

bool TerrainElementObject::IsCoverd(Collider2D& collider) const {
  const auto* circle = as<CircleCollider2D>(&collider);
  if (!circle || !m_ColliderShape || !HasInited() || !innerObject()->GetObject()) return false;
  // The element may have moved or got another size since the last test, so the shape is given the
  // present transform first.
  m_ColliderShape->UpdateParmeters(colliderRecord(), innerObject()->GetObject()->transform());
  const Vec3 scale = circle->transform().worldScale();
  const Vec2 center = circle->transform().toWorld({circle->offset, 0});
  // The largest scale counts: a radius of 0.5 under (1, 2, 1) is tested as 1.
  return m_ColliderShape->CoverOnCircle(
      ColliderShapeCircle(center, circle->radius * std::max({scale.x, scale.y, scale.z})));
}

}  // namespace client
