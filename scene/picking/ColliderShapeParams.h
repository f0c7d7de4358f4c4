// Which 2D collider an object has: a circle, a rectangle or a triangle, in the object's own space.
#pragma once

#include "core/Enum.h"
#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

// CST_Sector and CST_Line have no struct of parameters below, unlike the three before them.
CLIENT_ENUM(eColliderShapeType, CST_Circle, CST_Quad, CST_Triangle, CST_Sector, CST_Line, CST_Num, CST_None);

struct ColliderShapeParamsBase {
  explicit ColliderShapeParamsBase(eColliderShapeType type) : mType(type) {}
  virtual ~ColliderShapeParamsBase() = default;
  // Set by each derived constructor and const from then on, so that it can tell which struct a
  // base pointer leads to. It also keeps the structs from being assigned to one another; copies
  // can still be constructed.
  const eColliderShapeType mType;
  bool isTrigger = true, hasRigidBody = false;
};

struct ColliderShapeCircleParams : ColliderShapeParamsBase {
  ColliderShapeCircleParams() : ColliderShapeParamsBase(eColliderShapeType::CST_Circle) {}
  Vec2 Position;
  float Radius = 0;
};

struct ColliderShapeQuadParams : ColliderShapeParamsBase {
  ColliderShapeQuadParams() : ColliderShapeParamsBase(eColliderShapeType::CST_Quad) {}
  Vec2 offset, size;
};

struct ColliderShapeTriangleParams : ColliderShapeParamsBase {
  ColliderShapeTriangleParams() : ColliderShapeParamsBase(eColliderShapeType::CST_Triangle) {}
  Vec2 Point0, Point1, Point2;
};

}  // namespace client
