// Place, turn, size, layers and bones.
#include <utility>

#include "components/GameObjectOption.h"
#include "components/IgnoreRotation.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "core/math/MathEx.h"
#include "objects/engine/GameObjectHelper.h"
#include "objects/engine/ObjectWrapper.h"
#include "platform/registry/registry.h"

namespace client {

// --- Place and size

void ObjectWrapper::__InnerSetPos() {
  if (Transform* transform = readyTransform()) transform->setLocalPosition(nodePosition());
}

// Moves the node by the change in the offset, not to an absolute place: going from a shake of
// (0.1, 0, 0) to (0.3, 0, 0) adds 0.2 to x, and a later zero offset takes 0.3 away again. The
// offset is stored even when no transform is ready; the step is then dropped.
void ObjectWrapper::SetShake(Vec3 offset) {
  // From where the node is: a story may have put it somewhere else.
  const Vec3 step = offset - std::exchange(m_vShake, offset);
  if (Transform* transform = readyTransform()) transform->setLocalPosition(transform->localPosition() + step);
}

void ObjectWrapper::Lead(const Pose& pose) {
  m_led = pose;
  __InnerSetPos();
  __InnerSetEuler();
}

// Undoes Lead by clearing the pose first and then writing position, scale and angles again. Lead
// itself leaves the scale alone.
void ObjectWrapper::LetGo() {
  m_led.reset();
  __InnerSetPos();
  __InnerSetScale();
  __InnerSetEuler();
}

// Refreshes the stored world position while there is a transform, and otherwise returns the last
// one stored, which is why it can't be const.
Vec3 ObjectWrapper::GetWorldPos() {
  if (const Transform* transform = readyTransform()) m_ObjectInfo->m_vWorldPos = transform->position();
  return m_ObjectInfo->m_vWorldPos;
}

void ObjectWrapper::SetScale(Vec3 scale) {
  m_ObjectInfo->m_vScale = scale;
  __InnerSetScale();
}

void ObjectWrapper::SetLogicSize(Vec3 size) {
  m_vLogicSize = size;
  __InnerSetScale();
}

// The two sizes multiply per axis: a GetScale() of (2, 2, 2) with a logic size of (1, 1.5, 1)
// gives (2, 3, 2).
void ObjectWrapper::__InnerSetScale() {
  if (Transform* transform = readyTransform()) transform->setLocalScale(GetScale() * m_vLogicSize);
}

// --- Turn

void ObjectWrapper::SetRot(float yaw) {
  m_ObjectInfo->m_vRotate.y = yaw;
  __InnerSetRot();
}

// Changes one angle and writes the node's other two back as they are. In a 2D game the yaw turns
// the node about z, otherwise about y.
void ObjectWrapper::__InnerSetRot() {
  Transform* transform = readyTransform();
  if (!transform) return;
  Vec3 euler = transform->localEuler();
  (GlobalConfig::Is2DGame() ? euler.z : euler.y) = nodeTurn().y;
  transform->setLocalEuler(euler);
}

void ObjectWrapper::SetEuler(float x, float y, float z) {
  m_ObjectInfo->m_vRotate = {x, y, z};
  __InnerSetEuler();
}

void ObjectWrapper::__InnerSetEuler() {
  if (Transform* transform = readyTransform()) transform->setLocalEuler(nodeTurn());
}

void ObjectWrapper::SetDirection(float x, float y, float z) {
  Vec3 point(x, y, z);
  RenderConfig::Pos2TrueWorld(point);
  // Before init, or while something leads the node, the direction is measured from GetPos() and
  // not from where the node is.
  const Vec3 way = point - (IsInited() && !m_led ? GetWorldPos() : GetPos());
  SetRot((GlobalConfig::Is2DGame() ? MathEx::CalZRotateByVectorXY(way) : MathEx::CalYRotateByVectorXZ(way)) *
         kRadiansToDegrees);
}

// Goes by way of a vector because the conversion to map space can change the angle. A converted
// vector of (1, 0, 0) gives 0 degrees and (0, 0, -1) gives 90.
float ObjectWrapper::UpdateAngle(float yaw) const {
  Vec3 direction = MathEx::CalVector3DXYZByYRotate(yaw);
  RenderConfig::Pos2MapWorld(direction);
  return std::atan2(-direction.z, direction.x) * kRadiansToDegrees;
}

Vec3 ObjectWrapper::GetDirectionXYZ() const { return MathEx::CalVector3DXYZByYRotate(GetRotate()); }

// --- World and layers

void ObjectWrapper::SetWorldType(eWorldType world) {
  m_world = m_ObjectInfo->m_worldType = world;
  // Sets the layer of the whole tree, so it replaces one set by an earlier SetCullLayer.
  if (readyTransform()) m_Object->setLayerOfAll(CullLayerDefine::World2Layer(world));
}

void ObjectWrapper::SetCullLayer(eCullLayerDefine layer) {
  m_ObjectInfo->m_eCulllayer = layer;
  // Only the root's layer is compared; when it matches already, the children aren't visited.
  if (m_Object && m_Object->layer() != layer) m_Object->setLayerOfAll(layer);
}

void ObjectWrapper::SetColliderSize(Vec3 center, Vec3 size) {
  if (readyTransform()) GameObjectHelper::SetColliderSize(*m_Object, center, size);
}

// --- Bones

SceneObject* ObjectWrapper::AddBone(eBoneName bone, Transform* parent, const BoneOffsets& offsets) {
  // The unsigned cast turns a negative bone into a huge number, so one comparison covers both ends
  // of the array.
  if (!m_goo || uint32_t(bone) >= m_arrBone.size()) return nullptr;
  Ref<SceneObject>& node = m_arrBone[bone];
  // Parent and offsets count only when the node is made; a later call returns the existing node
  // where it is.
  if (!node) {
    node = GameObjectHelper::CreateGameObject(std::string(BoneName::GetBoneName(bone)), m_ObjectInfo->m_uROV, m_world,
                                              0, 0, true, 0);
    Transform& transform = node->transform();
    transform.setParent(parent ? parent : &m_Object->transform(), Transform::Keep::Local);
    transform.setLocalPosition(offsets.position);
    transform.setLocalScale(offsets.scale);
    transform.setLocalEuler(offsets.rotation);
  }
  if (bone == eBoneName::eEffect3) node->findOrAdd<IgnoreRotation>();
  return node.get();
}

void ObjectWrapper::RemoveBone(eBoneName bone) {
  if (uint32_t(bone) < m_arrBone.size()) m_arrBone[bone] = nullptr;
}

bool ObjectWrapper::GetBonePos(eBoneName bone, bool world, Vec3& pos) const {
  const SceneObject* node = GetBone(bone);
  if (node) pos = world ? node->transform().position() : node->transform().localPosition();
  return node;
}

// Unlike GetBonePos, this makes a missing bone, directly under the model's root. Then x and z are
// divided by the visible scales: with a width scale of 0.5, an x of 3 becomes 6.
bool ObjectWrapper::GetModelWorldBonePos(eBoneName bone, bool world, Vec3& pos) {
  if (!GetBone(bone) && readyTransform()) AddBone(bone, readyTransform());
  if (!GetBonePos(bone, world, pos)) return false;
  pos.x /= RenderConfig::ValildVisibleWidthtScale;
  pos.z /= RenderConfig::ValildVisibleHeightScale;
  return true;
}

}  // namespace client
