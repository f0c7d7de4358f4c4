/*
 * Moves 2D collider records between memory and two kinds of stream, and copies one into another.
 * Each record class lists pointers to its floats in numbers(), and loading, saving and copying all
 * walk that list, so its order is also the stored layout: reordering it would misread data already
 * saved. Cloning makes an empty record of the same class and copies into it.
 */
#include "components/picking/ColliderShapeParams.h"

#include <algorithm>
#include <typeinfo>

#include "core/streams/KerrowStream.h"
#include "core/text/ElementKerrowText.h"

namespace client {

namespace {

template <class Stream>
void read(Stream& in, eColliderShapeType& type, const std::vector<float*>& numbers) {
  // The type read here replaces mType, but the record's class decides how many floats follow: a
  // circle takes three, whatever type it meets.
  type = ColliderShapeType::ToType(in.ReadInt());
  for (float* number : numbers) *number = in.ReadFloat();
}

template <class Stream>
void write(Stream& out, eColliderShapeType type, const std::vector<float*>& numbers) {
  out.WriteInt(type);
  for (const float* number : numbers) out.WriteFloat(*number);
}

}  // namespace

eColliderShapeType ColliderShapeType::ToType(int32_t value) {
  using enum eColliderShapeType;
  return value < 0 || value > CST_Num || value == CST_Line ? CST_None : eColliderShapeType(value);
}

void ColliderShapeParamsBase::Load(KerrowStream& in) { read(in, mType, numbers()); }
void ColliderShapeParamsBase::Save(KerrowStream& out) const { write(out, mType, numbersToRead()); }
void ColliderShapeParamsBase::LoadFromTxt(ElementKerrowText& in) { read(in, mType, numbers()); }
void ColliderShapeParamsBase::SaveToTxt(ElementKerrowText& out) const { write(out, mType, numbersToRead()); }

void ColliderShapeParamsBase::CopyFrom(const ColliderShapeParamsBase& other) {
  // The same class means lists of the same length, which the loop below needs, since it checks
  // only the size of its own.
  if (typeid(*this) != typeid(other)) throw InvalidCast("a collider shape is copied from one of another kind");
  mType = other.mType;
  isTrigger = other.isTrigger;
  hasRigidBody = other.hasRigidBody;
  const Numbers to = numbers(), from = other.numbersToRead();
  for (size_t i = 0; i < to.size(); ++i) *to[i] = *from[i];
}

std::shared_ptr<ColliderShapeParamsBase> ColliderShapeParamsBase::Clone() const {
  auto copy = NewEmpty();
  copy->CopyFrom(*this);
  return copy;
}

std::shared_ptr<ColliderShapeParamsBase> ColliderShapeCircleParams::NewEmpty() const {
  return std::make_shared<ColliderShapeCircleParams>();
}
std::shared_ptr<ColliderShapeParamsBase> ColliderShapeQuadParams::NewEmpty() const {
  return std::make_shared<ColliderShapeQuadParams>();
}
std::shared_ptr<ColliderShapeParamsBase> ColliderShapeTriangleParams::NewEmpty() const {
  return std::make_shared<ColliderShapeTriangleParams>();
}

float ColliderShapeTriangleParams::height() const {
  // Corners at y 1, 4 and -2 give 4 - (-2) = 6, in the record's own space and before any scale.
  const auto [low, high] = std::minmax({Point0.y, Point1.y, Point2.y});
  return high - low;
}

}  // namespace client
