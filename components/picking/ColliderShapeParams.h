// Which 2D collider an object has: a circle, a rectangle or a triangle, in the object's own space.
//
// Stored, a record is its type and then its points as floats; the flags are not stored.
#pragma once

#include <memory>
#include <vector>

#include "core/Enum.h"
#include "core/Errors.h"
#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

class ElementKerrowText;
class KerrowStream;

CLIENT_ENUM(eColliderShapeType, CST_Circle, CST_Quad, CST_Triangle, CST_Sector, CST_Line, CST_Num, CST_None);

struct ColliderShapeType {
  // Lines are never stored: they are CST_None, like all unknown numbers.
  static eColliderShapeType ToType(int32_t value);
};

struct ColliderShapeParamsBase {
  explicit ColliderShapeParamsBase(eColliderShapeType type) : mType(type) {}
  virtual ~ColliderShapeParamsBase() = default;

  eColliderShapeType mType;
  bool isTrigger = true, hasRigidBody = false;

  void Load(KerrowStream& in);
  void Save(KerrowStream& out) const;
  void LoadFromTxt(ElementKerrowText& in);
  void SaveToTxt(ElementKerrowText& out) const;

  // Throws InvalidCast for a record of another kind.
  void CopyFrom(const ColliderShapeParamsBase& other);
  std::shared_ptr<ColliderShapeParamsBase> Clone() const;

 private:
  using Numbers = std::vector<float*>;
  virtual Numbers numbers() { return {}; }  // in the stored order
  Numbers numbersToRead() const { return const_cast<ColliderShapeParamsBase*>(this)->numbers(); }
  virtual std::shared_ptr<ColliderShapeParamsBase> NewEmpty() const { throw AbstractMethodError(); }
};

struct ColliderShapeCircleParams : ColliderShapeParamsBase {
  ColliderShapeCircleParams() : ColliderShapeParamsBase(eColliderShapeType::CST_Circle) {}
  Vec2 Position;
  float Radius = 0;

 private:
  std::vector<float*> numbers() override { return {&Position.x, &Position.y, &Radius}; }
  std::shared_ptr<ColliderShapeParamsBase> NewEmpty() const override;
};

struct ColliderShapeQuadParams : ColliderShapeParamsBase {
  ColliderShapeQuadParams() : ColliderShapeParamsBase(eColliderShapeType::CST_Quad) {}
  Vec2 offset, size;

 private:
  std::vector<float*> numbers() override { return {&offset.x, &offset.y, &size.x, &size.y}; }
  std::shared_ptr<ColliderShapeParamsBase> NewEmpty() const override;
};

struct ColliderShapeTriangleParams : ColliderShapeParamsBase {
  ColliderShapeTriangleParams() : ColliderShapeParamsBase(eColliderShapeType::CST_Triangle) {}
  Vec2 Point0, Point1, Point2;
  float height() const;

 private:
  std::vector<float*> numbers() override { return {&Point0.x, &Point0.y, &Point1.x, &Point1.y, &Point2.x, &Point2.y}; }
  std::shared_ptr<ColliderShapeParamsBase> NewEmpty() const override;
};

}  // namespace client
