// Flat shapes in the world's x-y plane that answer questions about a circle. They belong to no object; whoever has one
// moves it to where its object is:
//
//   auto shape = ColliderShapeBase::CreateColliderShape(record);
//   shape->UpdateParmeters(&record, object.transform());
//   if (shape->CoverOnCircle(ball)) ...
#pragma once

#include <memory>
#include <vector>

#include "components/picking/ColliderShapeParams.h"

namespace platform {
class Transform;
}

namespace client {

struct ColliderShapeCircle;
struct ColliderShapeLine;
struct ColliderShapeQuad;
struct ColliderShapeSector;
struct ColliderShapeTriangle;

// The points at which shapes cross.
struct HitResult {
  std::vector<Vec2> Points;
  int32_t Num() const { return int32_t(Points.size()); }
  void Add(Vec2 point) { Points.push_back(point); }
};

// A question that a shape has no mathematics for is answered with true.
struct ColliderShapeBase {
  explicit ColliderShapeBase(eColliderShapeType type) : Type(type) {}
  virtual ~ColliderShapeBase() = default;
  eColliderShapeType Type;

  // A circle, quad or triangle with the record's own values; none for other types.
  static std::unique_ptr<ColliderShapeBase> CreateColliderShape(const ColliderShapeParamsBase& record);
  // Takes the record's values, placed in the world. None, or one of another kind, changes nothing.
  virtual void UpdateParmeters(const ColliderShapeParamsBase* record, const Transform& transform) {}

  virtual bool OverlapOnCircle(const ColliderShapeCircle&) const { return true; }
  virtual bool OverlapOnQuad(const ColliderShapeQuad&) const { return true; }
  virtual bool OverlapOnLine(const ColliderShapeLine&) const { return true; }
  virtual bool OverlapOnSector(const ColliderShapeSector&) const { return true; }
  virtual bool OverlapOnTriangle(const ColliderShapeTriangle&) const { return true; }
  // These add the crossings to the result and answer whether it holds any, older ones too.
  virtual bool HitByLine(const ColliderShapeLine&, HitResult&) const { return true; }
  virtual bool HitByQuad(const ColliderShapeQuad&, HitResult&) const { return true; }
  virtual bool HitByCircle(const ColliderShapeCircle&, HitResult&) const { return true; }
  // The circle lies wholly in this shape; this shape lies wholly in the quad.
  virtual bool CoverOnCircle(const ColliderShapeCircle&) const { return true; }
  virtual bool InnerQuad(const ColliderShapeQuad&) const { return true; }
};

struct ColliderShapeCircle : ColliderShapeBase {
  explicit ColliderShapeCircle(Vec2 center = {}, float radius = 0)
      : ColliderShapeBase(eColliderShapeType::CST_Circle), Center(center), Radius(radius) {}
  Vec2 Center;
  float Radius;

  void UpdateParmeters(const ColliderShapeParamsBase* record, const Transform& transform) override;
  bool OverlapOnCircle(const ColliderShapeCircle& other) const override;
  bool OverlapOnQuad(const ColliderShapeQuad& quad) const override;
  bool OverlapOnLine(const ColliderShapeLine& line) const override;
  bool OverlapOnSector(const ColliderShapeSector& sector) const override;
  bool OverlapOnTriangle(const ColliderShapeTriangle& triangle) const override;
  bool HitByLine(const ColliderShapeLine& line, HitResult& result) const override;
  bool CoverOnCircle(const ColliderShapeCircle& other) const override;  // either one lies in the other
  bool InnerQuad(const ColliderShapeQuad& quad) const override;
};

struct ColliderShapeQuad : ColliderShapeBase {
  ColliderShapeQuad(Vec2 position, Vec2 size)
      : ColliderShapeBase(eColliderShapeType::CST_Quad), Position(position), Size(size) {}
  Vec2 Position, Size;  // its centre; its whole width and height
  Quat Rotation{1, 0, 0, 0};

  void UpdateParmeters(const ColliderShapeParamsBase* record, const Transform& transform) override;
  bool OverlapOnCircle(const ColliderShapeCircle& circle) const override { return circle.OverlapOnQuad(*this); }
  bool CoverOnCircle(const ColliderShapeCircle& circle) const override { return circle.InnerQuad(*this); }
};

struct ColliderShapeTriangle : ColliderShapeBase {
  ColliderShapeTriangle(Vec2 p0, Vec2 p1, Vec2 p2)
      : ColliderShapeBase(eColliderShapeType::CST_Triangle), Point0(p0), Point1(p1), Point2(p2) {}
  Vec2 Point0, Point1, Point2;

  bool ContainPoint(Vec2 point) const;  // its edges belong to it

  void UpdateParmeters(const ColliderShapeParamsBase* record, const Transform& transform) override;
  bool OverlapOnCircle(const ColliderShapeCircle& circle) const override { return circle.OverlapOnTriangle(*this); }
  bool CoverOnCircle(const ColliderShapeCircle& circle) const override;
};

// Opens towards its own +y.
struct ColliderShapeSector : ColliderShapeBase {
  ColliderShapeSector(Vec2 apex, float radius, float angle, const Quat& rotation = {1, 0, 0, 0})
      : ColliderShapeBase(eColliderShapeType::CST_Sector),
        Position(apex),
        Radius(radius),
        Angle(angle),
        Rotation(rotation) {}
  Vec2 Position;
  float Radius, Angle;  // the whole opening, in radians
  Quat Rotation;

  bool OverlapOnCircle(const ColliderShapeCircle& circle) const override { return circle.OverlapOnSector(*this); }
};

struct ColliderShapeLine : ColliderShapeBase {
  ColliderShapeLine(Vec2 p0, Vec2 p1) : ColliderShapeBase(eColliderShapeType::CST_Line), Point0(p0), Point1(p1) {}
  Vec2 Point0, Point1;

  bool OverlapOnCircle(const ColliderShapeCircle& circle) const override { return circle.OverlapOnLine(*this); }
  bool HitByCircle(const ColliderShapeCircle& circle, HitResult& result) const override {
    return circle.HitByLine(*this, result);
  }
};

}  // namespace client
