// Transform: place, turn and size of a scene object, and its place in the tree. Every scene object has exactly one.
// World values are computed on demand and are right at once after any ancestor moved.
#pragma once

#include <string_view>
#include <vector>

#include "platform/base/math.h"
#include "platform/object/component.h"

namespace platform {

class Transform final : public Component {
 public:
  Vec3 position() const;
  void setPosition(Vec3 world);
  Vec3 localPosition() const { return localPosition_; }
  void setLocalPosition(Vec3 local);

  Quat rotation() const;
  void setRotation(Quat world);
  Quat localRotation() const { return localRotation_; }
  void setLocalRotation(Quat local);
  // Degrees, applied z, then x, then y. The triple last written is read back until a quaternion is set.
  Vec3 euler() const;
  void setEuler(Vec3 worldDegrees);
  Vec3 localEuler() const;
  void setLocalEuler(Vec3 localDegrees);

  Vec3 localScale() const { return localScale_; }
  void setLocalScale(Vec3 scale);
  // Accumulated over all ancestors; only exact without shear.
  Vec3 worldScale() const;

  const Mat4& localToWorld() const;
  Mat4 worldToLocal() const;
  Vec3 toWorld(Vec3 localPoint) const;
  Vec3 toLocal(Vec3 worldPoint) const;
  // Turned only, neither moved nor scaled.
  Vec3 directionToWorld(Vec3 local) const;
  Vec3 directionToLocal(Vec3 world) const;

  Vec3 right() const;
  Vec3 up() const;
  Vec3 forward() const;
  // Turns by the shortest way from the world axis.
  void setUp(Vec3 direction);
  void setForward(Vec3 direction);
  void lookAt(Vec3 point, Vec3 up = Vec3(0, 1, 0));
  // About its own axes, in degrees.
  void rotate(Vec3 degrees);
  void rotateAround(Vec3 point, Vec3 worldAxis, float degrees);

  // none for a root.
  Transform* parent() const { return parent_; }
  // Appends it as the last child of `parent` (none: makes it a root). Half of all callers want to keep the place in the
  // world and half the local values, so say which. A cycle is refused with a log line.
  enum class Keep { World, Local };
  void setParent(Transform* parent, Keep keep);
  int childCount() const { return int(children_.size()); }
  Transform& child(int index) const;  // throws OutOfRange
  const std::vector<Transform*>& children() const { return children_; }
  int siblingIndex() const;
  void setSiblingIndex(int index);
  Transform& root() const;
  bool isChildOf(const Transform& ancestor) const;  // itself counts
  // Descendant by name or path "a/b", inactive ones too; nullptr when missing.
  Transform* find(std::string_view path) const;
  // "/root/parent/name".
  std::string path() const;

  // Grows with every change of this transform or an ancestor: for readers that keep their own mark.
  uint32_t version() const;

  static void describe(ClassOf<Transform>& c);

 private:
  friend struct ObjectAccess;

  Mat4 localMatrix() const;
  void clean() const;  // computes the world values when they are out of date
  void touch();        // marks them out of date here and below

  Vec3 localPosition_, localScale_{1, 1, 1};
  Quat localRotation_{1, 0, 0, 0};
  Vec3 writtenEuler_;
  bool eulerIsWritten_ = false;
  // Out of date implies that all descendants are too. So a change only walks down to what somebody has read since the
  // last one.
  mutable bool stale_ = true;
  mutable uint8_t mirrored_ = 0;  // the axes along which it and its ancestors turn things round, a bit each
  uint32_t version_ = 1;
  mutable Quat worldRotation_{1, 0, 0, 0};
  mutable Mat4 world_{1.0f};
  Transform* parent_ = nullptr;
  std::vector<Transform*> children_;
};

}  // namespace platform
