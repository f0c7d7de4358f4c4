/*
 * Fits an object with the 2D collider, rigid body and sorting group that its owner asks for. The
 * wish to group is kept in m_bUseSortingGroup apart from the group itself, so UseSortingGroup may
 * come before there is one, and CheckSortingGroup applies it later. Becoming a root is one way to
 * that check, and RenewSortingGroup is another. SetCollider works independently of the group: it
 * picks the collider class from the class of the description, then settles the body.
 */
#include "components/GameObjectOption2D.h"

#include <utility>

#include "components/picking/ColliderShapeParams.h"
#include "core/Classes.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/object/collider.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

// The object's collider, which becomes one of class T.
template <class T>
T& colliderAs(SceneObject& object, const ColliderShapeParamsBase& shape) {
  // A collider of class T is kept and only refitted. One of another class has to go first, as
  // findOrAdd would otherwise put the new one beside it.
  auto* old = object.get<Collider2D>();
  if (old && !old->is<T>()) destroyNow(old);
  T& collider = object.findOrAdd<T>();
  collider.isTrigger = shape.isTrigger;
  return collider;
}

}  // namespace

void GameObjectOption2D::describe(ClassOf<GameObjectOption2D>& c) {
  c.name("Varnel.CommonSystem.Proxy.Component.GameObjectOption2D").base<GameObjectOption>();
  FOR_SCRIPTS(_sg, CheckSortingGroup);
}

void GameObjectOption2D::CheckSortingGroup() {
  // A group that the object already has is adopted. The switch is applied on every call, not only
  // when the group is new.
  if (!_sg) _sg = &object().findOrAdd<SortingGroup>();
  _sg->setEnabled(m_bUseSortingGroup);
}

void GameObjectOption2D::RenewSortingGroup() {
  // The exchange empties _sg, without which CheckSortingGroup would keep the old reference. The
  // old group is destroyed at once, so that findOrAdd can't find it again and really adds a newer
  // one.
  destroyNow(std::exchange(_sg, {}));
  CheckSortingGroup();
}

void GameObjectOption2D::UseSortingGroup(bool bUse) {
  m_bUseSortingGroup = bUse;
  if (_sg) _sg->setEnabled(bUse);
}

void GameObjectOption2D::setIsRoot(bool root) {
  GameObjectOption::setIsRoot(root);
  // Ceasing to be a root leaves an existing group in place.
  if (root) CheckSortingGroup();
}

void GameObjectOption2D::SetCollider(const ColliderShapeParamsBase* param) {
  SceneObject& object = this->object();
  if (!param) {
    destroyNow(object.get<Collider2D>());
  } else if (auto* quad = dynamic_cast<const ColliderShapeQuadParams*>(param)) {
    auto& box = colliderAs<BoxCollider2D>(object, *param);
    box.offset = quad->offset;
    box.size = quad->size;
  } else if (auto* triangle = dynamic_cast<const ColliderShapeTriangleParams*>(param)) {
    // The three corners carry the position themselves, so no offset is set, unlike for the box and
    // the circle.
    colliderAs<PolygonCollider2D>(object, *param).points = {triangle->Point0, triangle->Point1, triangle->Point2};
  } else if (auto* circle = dynamic_cast<const ColliderShapeCircleParams*>(param)) {
    auto& round = colliderAs<CircleCollider2D>(object, *param);
    round.offset = circle->Position;
    round.radius = circle->Radius;
  }

  // Without a description the body goes along with the collider. A body that is already there is
  // kept when the new shape wants one too.
  if (param && param->hasRigidBody)
    object.findOrAdd<Body2D>();
  else
    destroyNow(object.get<Body2D>());
}

}  // namespace client
