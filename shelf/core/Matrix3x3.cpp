/*
 * Does the arithmetic of the 3x3 matrix on whole rows and columns, which GetIndex and SetIndex
 * reach through one table of members. That table also fixes the entry order for comparing,
 * printing and hashing.
 */
#include "shelf/core/Matrix3x3.h"

#include <functional>
#include <glm/geometric.hpp>

#include "core/math/MathEx.h"
#include "platform/base/number.h"

namespace client {

using M = Matrix3x3;
static constexpr float M::*kEntries[] = {&M::m00, &M::m01, &M::m02, &M::m10, &M::m11,
                                         &M::m12, &M::m20, &M::m21, &M::m22};

float M::GetIndex(int32_t index) const { return index >= 0 && index < 9 ? this->*kEntries[index] : 0; }
void M::SetIndex(int32_t index, float f) {
  if (index >= 0 && index < 9) this->*kEntries[index] = f;
}
// A row that doesn't exist changes nothing, because Index gives -1 and SetIndex ignores it.
void M::SetRow(int32_t i, Vec3 v) {
  for (int k = 0; k < 3; ++k) SetIndex(i, k, v[k]);
}
void M::SetColumn(int32_t i, Vec3 v) {
  for (int k = 0; k < 3; ++k) SetIndex(k, i, v[k]);
}

M M::TRS(Vec2 pos, const Quat& q, Vec2 s) {
  const Mat4 turn = rotation(q);
  M turned, moved = identity();
  for (int i = 0; i < 3; ++i) turned.SetColumn(i, turn[i]);
  moved.SetRow(2, {pos, 1});
  // Points stand on the left, so the leftmost factor acts first.
  return Scale({s, 1}) * turned * moved;
}

M M::operator*(const M& rhs) const {
  M product;
  // Each row of the left matrix goes through rhs like a point, since rhs * v means v before rhs.
  for (int row = 0; row < 3; ++row) product.SetRow(row, rhs * GetRow(row));
  return product;
}

bool M::operator==(const M& rhs) const {
  for (const auto entry : kEntries)
    if (!MathConsts::NumberEqual(this->*entry, rhs.*entry)) return false;
  return true;
}

float M::determinant() const { return glm::dot(GetRow(0), glm::cross(GetRow(1), GetRow(2))); }

M M::inverse() const {
  M adjugate;
  // The cross product of the two other rows is at right angles to both, so the matrix times this
  // result has the determinant on its diagonal and 0 elsewhere. Scale (2, 3, 1) gives (3, 2, 6),
  // and their product is 6 times the identity.
  for (int i = 0; i < 3; ++i) adjugate.SetColumn(i, glm::cross(GetRow((i + 1) % 3), GetRow((i + 2) % 3)));
  return adjugate;
}

std::string M::ToString() const {
  std::string text;
  for (const auto entry : kEntries) text += (text.empty() ? "" : ",") + toText(this->*entry);
  return text;
}

size_t M::GetHashCode() const {
  std::string text;
  for (const auto entry : kEntries) text += fixed(this->*entry, 6);
  return std::hash<std::string>()(text);
}

}  // namespace client
