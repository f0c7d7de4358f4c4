/*
 * Keeps a node's place, turn and size relative to its parent and works out the world values when
 * somebody asks. Setters store local values and call touch(), which marks the node and all below
 * it as out of date; world values are read through clean(), which brings the parent up to date
 * first and then combines it with the local values. World setters convert into the parent's space
 * and end in the local setters. The rest looks after the tree: changing parents, ordering siblings
 * and finding nodes by path.
 */
#include "platform/object/transform.h"

#include <algorithm>
#include <glm/gtc/quaternion.hpp>

#include "platform/base/geometry.h"
#include "platform/object/internal.h"

namespace platform {

namespace {

Vec3 diagonal(const Mat3& m) { return {m[0][0], m[1][1], m[2][2]}; }

bool invertible(const Mat4& m) { return glm::determinant(Mat3(m)) != 0; }

// One bit for each negative axis, x 1, y 2 and z 4: a scale of (-1, 1, -2) gives 5.
uint8_t mirroredBy(Vec3 scale) { return uint8_t((scale.x < 0) | (scale.y < 0) << 1 | (scale.z < 0) << 2); }

// A turn as a mirror shows it, and the other way round. Two mirrors are half a turn.
Quat seenIn(uint8_t mirrored, Quat turn) {
  if (mirrored == 0) return turn;
  const bool x = mirrored & 1, y = mirrored & 2, z = mirrored & 4;
  // A part changes its sign when exactly one of the two other axes is mirrored. Mirrored in x
  // alone, a turn about x stays and turns about y and z run backwards. Doing it twice gives the
  // first turn again, so the same function serves both directions.
  return {turn.w, y != z ? -turn.x : turn.x, x != z ? -turn.y : turn.y, x != y ? -turn.z : turn.z};
}

}  // namespace

void Transform::describe(ClassOf<Transform>& c) {
  c.name("Transform").base<Component>();
  c.save("localPosition", &Transform::localPosition_);
  c.save("localRotation", &Transform::localRotation_);
  c.save("localScale", &Transform::localScale_);
  c.open("position", &Transform::position, &Transform::setPosition);
  c.open("localPosition", &Transform::localPosition, &Transform::setLocalPosition);
  c.open("rotation", &Transform::rotation, &Transform::setRotation);
  c.open("localRotation", &Transform::localRotation, &Transform::setLocalRotation);
  c.open("euler", &Transform::euler, &Transform::setEuler);
  c.open("localEuler", &Transform::localEuler, &Transform::setLocalEuler);
  c.open("localScale", &Transform::localScale, &Transform::setLocalScale);
  c.open("worldScale", &Transform::worldScale);
  c.open("childCount", &Transform::childCount);
  c.open("parent", &Transform::parent);
}

void Transform::touch() {
  // A marked node has only marked ones below it, so the walk can end here. Three changes with no
  // read between them therefore raise version_ once, not three times.
  if (stale_) return;
  stale_ = true;
  ++version_;
  for (Transform* child : children_) child->touch();
}

Mat4 Transform::localMatrix() const {
  const Mat3 turn = glm::mat3_cast(localRotation_);
  // Scaling the columns of the turn means that a point is scaled first, then turned, then moved:
  // with scale 2, no turn and position (5, 0, 0), the point (1, 0, 0) lands on (7, 0, 0).
  return {Vec4(turn[0] * localScale_.x, 0), Vec4(turn[1] * localScale_.y, 0), Vec4(turn[2] * localScale_.z, 0),
          Vec4(localPosition_, 1)};
}

void Transform::clean() const {
  if (!stale_) return;
  if (parent_) {
    // Must come before the parent's fields are read. It also keeps the rule that touch() builds
    // on: a node that is up to date has no ancestor that is out of date.
    parent_->clean();
    world_ = affineProduct(parent_->world_, localMatrix());
    // The turn is carried along beside the matrix, because a matrix with scale and mirrors in it
    // does not give it back clearly. Below a parent with scale (-1, 1, 1), a local turn of 30
    // degrees about z is one of -30 in the world.
    worldRotation_ = parent_->worldRotation_ * seenIn(parent_->mirrored_, localRotation_);
    // Two mirrors along the same axis cancel out: 1 ^ 1 is 0.
    mirrored_ = parent_->mirrored_ ^ mirroredBy(localScale_);
  } else {
    world_ = localMatrix();
    worldRotation_ = localRotation_;
    mirrored_ = mirroredBy(localScale_);
  }
  stale_ = false;
}

uint32_t Transform::version() const {
  // touch() counts only on a node that is up to date. Without this, a change after the read could
  // leave the number as it was, and the reader would miss it.
  clean();
  return version_;
}

const Mat4& Transform::localToWorld() const {
  clean();
  return world_;
}
Mat4 Transform::worldToLocal() const { return inverse(localToWorld()); }

Vec3 Transform::position() const { return Vec3(localToWorld()[3]); }
void Transform::setPosition(Vec3 world) { setLocalPosition(parent_ ? parent_->toLocal(world) : world); }
void Transform::setLocalPosition(Vec3 local) {
  if (local == localPosition_) return;
  localPosition_ = local;
  touch();
}

Quat Transform::rotation() const {
  clean();
  return worldRotation_;
}
void Transform::setRotation(Quat world) {
  if (parent_) {
    const Quat turn = glm::inverse(parent_->rotation()) * world;  // now the parent is up to date
    // Solves the product in clean() for the local turn: the parent's turn is taken off first, then
    // its mirrors.
    world = seenIn(parent_->mirrored_, turn);
  }
  setLocalRotation(world);
}
void Transform::setLocalRotation(Quat local) {
  eulerIsWritten_ = false;
  // Callers hand over products of many; a length other than 1 would scale the matrix.
  const float length = glm::length(local);
  // A length of zero gives no turn at all instead of a division by zero.
  local = length > 0 ? local / length : Quat(1, 0, 0, 0);
  if (local == localRotation_) return;
  localRotation_ = local;
  touch();
}

// Only a root can give back the triple it was set to; below a parent the angles are worked out
// from the world turn and may be another triple for the same turn.
Vec3 Transform::euler() const { return parent_ ? eulerFromQuat(rotation()) : localEuler(); }
void Transform::setEuler(Vec3 worldDegrees) {
  if (parent_)
    setRotation(quatFromEuler(worldDegrees));
  else
    setLocalEuler(worldDegrees);
}
Vec3 Transform::localEuler() const { return eulerIsWritten_ ? writtenEuler_ : eulerFromQuat(localRotation_); }
void Transform::setLocalEuler(Vec3 localDegrees) {
  setLocalRotation(quatFromEuler(localDegrees));
  // Stored after the call above, which clears eulerIsWritten_. So 370 degrees about y are read
  // back as 370 and not as 10.
  writtenEuler_ = localDegrees;
  eulerIsWritten_ = true;
}

void Transform::setLocalScale(Vec3 scale) {
  if (scale == localScale_) return;
  localScale_ = scale;
  touch();
}
Vec3 Transform::worldScale() const {
  clean();
  // Taking the world turn off the matrix leaves the scale on the diagonal, with a minus sign on
  // mirrored axes.
  return diagonal(glm::mat3_cast(glm::inverse(worldRotation_)) * Mat3(world_));
}

Vec3 Transform::toWorld(Vec3 localPoint) const { return Vec3(localToWorld() * Vec4(localPoint, 1)); }
Vec3 Transform::toLocal(Vec3 worldPoint) const { return Vec3(worldToLocal() * Vec4(worldPoint, 1)); }
Vec3 Transform::directionToWorld(Vec3 local) const { return rotation() * local; }
Vec3 Transform::directionToLocal(Vec3 world) const { return glm::inverse(rotation()) * world; }

Vec3 Transform::right() const { return rotation() * Vec3(1, 0, 0); }
Vec3 Transform::up() const { return rotation() * Vec3(0, 1, 0); }
Vec3 Transform::forward() const { return rotation() * Vec3(0, 0, 1); }
void Transform::setUp(Vec3 direction) { setRotation(rotationBetween(Vec3(0, 1, 0), direction)); }
void Transform::setForward(Vec3 direction) { setRotation(lookRotation(direction)); }
void Transform::lookAt(Vec3 point, Vec3 up) {
  // From its own position there is no direction to look in, so the turn stays.
  if (point != position()) setRotation(lookRotation(point - position(), up));
}
// The new turn stands on the right and so is about the node's own axes; rotateAround() puts it on
// the left, for a world axis.
void Transform::rotate(Vec3 degrees) { setLocalRotation(localRotation_ * quatFromEuler(degrees)); }
void Transform::rotateAround(Vec3 point, Vec3 worldAxis, float degrees) {
  const Quat turn = quatFromAxis(degrees, worldAxis);
  setPosition(point + turn * (position() - point));
  setRotation(turn * rotation());
}

void ObjectAccess::detach(Transform& t) {
  auto& siblings = t.parent_ ? t.parent_->children_ : rootTransforms();
  // Newcomers leave first more often than not; else the oldest do.
  const auto found = !siblings.empty() && siblings.front() == &t ? siblings.rend() - 1
                                                                 : std::find(siblings.rbegin(), siblings.rend(), &t);
  // The base() of a reverse iterator lies one behind its element, so the next one's base() is the
  // element itself. The others keep their order.
  if (found != siblings.rend()) siblings.erase(std::next(found).base());
  t.parent_ = nullptr;
}

// Checks nothing itself. A cycle let through here would send clean(), root() and path() round
// without end.
void ObjectAccess::place(Transform& t, Transform* parent) {
  detach(t);
  t.parent_ = parent;
  (parent ? parent->children_ : rootTransforms()).push_back(&t);
  t.touch();
}

void Transform::setParent(Transform* parent, Keep keep) {
  if (parent == parent_) return;
  // isChildOf() counts the node itself, so making it its own parent is refused as well. Nothing
  // has changed yet when a refusal returns.
  const char* refused = nullptr;
  if (!hasObject() || ObjectAccess::ending(*this))
    refused = "it is being destroyed";
  else if (parent && (!parent->hasObject() || ObjectAccess::ending(*parent)))
    refused = "the new parent is being destroyed";
  else if (parent && parent->isChildOf(*this))
    refused = "the new parent is below it";
  if (refused) return logError("cannot move " + name() + ": " + refused);

  // Copies, taken before place() puts the world values out of date. worldRotation_ can be read
  // directly because localToWorld() has just cleaned it.
  const Mat4 world = localToWorld();
  const Quat worldRotation = worldRotation_;
  ObjectAccess::place(*this, parent);
  // Below something that is flat in the world no local values can keep a place.
  if (keep == Keep::World && (!parent || invertible(parent->localToWorld()))) {
    setPosition(Vec3(world[3]));
    setRotation(worldRotation);
    const Mat3 local = parent ? Mat3(parent->worldToLocal()) * Mat3(world) : Mat3(world);
    // Comes last because it measures along the axes that setRotation() has just settled. An
    // unturned node of world scale 1 gets 0.5 below a parent of scale 2. Shear is dropped with all
    // that is off the diagonal.
    setLocalScale(diagonal(glm::mat3_cast(glm::inverse(localRotation_)) * local));
  }
  // The new parent may be inactive where the old one was active, or the reverse. By now the node
  // has its final place.
  ObjectAccess::followActivity(object());
}

Transform& Transform::child(int index) const {
  if (index < 0 || index >= childCount())
    throw OutOfRange("child " + std::to_string(index) + " of " + name() + ", which has " +
                     std::to_string(childCount()));
  return *children_[size_t(index)];
}

int Transform::siblingIndex() const {
  const auto& siblings = parent_ ? parent_->children_ : rootTransforms();
  return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Transform::setSiblingIndex(int index) {
  auto& siblings = parent_ ? parent_->children_ : rootTransforms();
  const auto now = siblings.begin() + siblingIndex();
  // An index outside the list means its nearest end. The others keep their order: in a b c d,
  // moving d to 1 gives a d b c, and moving a to 2 gives b c a d.
  const auto then = siblings.begin() + std::clamp(index, 0, int(siblings.size()) - 1);
  if (then < now)
    std::rotate(then, now, now + 1);
  else
    std::rotate(now, now + 1, then + 1);
}

Transform& Transform::root() const {
  const Transform* t = this;
  while (t->parent_) t = t->parent_;
  return const_cast<Transform&>(*t);
}

bool Transform::isChildOf(const Transform& ancestor) const {
  for (const Transform* t = this; t; t = t->parent_)
    if (t == &ancestor) return true;
  return false;
}

Transform* Transform::find(std::string_view path) const {
  const size_t slash = path.find('/');
  // Each part of the path is compared with direct children only. If two children are called "arm",
  // "arm/hand" tries the second when the first has no "hand".
  const std::string_view name = path.substr(0, slash);
  for (Transform* child : children_)
    if (child->name() == name) {
      if (slash == path.npos) return child;
      if (Transform* found = child->find(path.substr(slash + 1))) return found;
    }
  return nullptr;
}

std::string Transform::path() const { return (parent_ ? parent_->path() : "") + "/" + name(); }

}  // namespace platform
