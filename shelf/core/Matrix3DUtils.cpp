/*
 * Builds turning, view and mirror matrices from vectors, and runs packed lists of directions
 * through a matrix. Glm fills matrices column by column, which decides the order of the numbers
 * here.
 */
#include "shelf/core/Matrix3DUtils.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include "core/Errors.h"

namespace client {

void Matrix3DUtils::MatrixFromAxisAngle(Mat4& matrix, Vec3 axis, float radian) {
  const Vec3 u = normalized(axis), s = u * std::sin(radian);
  const float c = std::cos(radian);
  // Rodrigues' formula. For 90 degrees about z, c is 0 and s is (0, 0, 1), so column 0 becomes (0,
  // 1, 0): x turns to y.
  const Mat3 turn = Mat3(c) + (1 - c) * glm::outerProduct(u, u) + Mat3(0, s.z, -s.y, -s.z, 0, s.x, s.y, -s.x, 0);
  for (int i = 0; i < 3; ++i) matrix[i] = Vec4(turn[i], matrix[i].w);
}

void Matrix3DUtils::LookAt(Mat4& matrix, Vec3 pos, Vec3 dir, Vec3 up) {
  const Vec3 forward = normalized(dir), right = normalized(glm::cross(dir, up)),
             top = normalized(glm::cross(right, dir));
  // Written as rows, hence the transpose. The dot products bring pos to the origin, and dir
  // becomes -z.
  matrix = glm::transpose(Mat4(Vec4(right, -glm::dot(right, pos)), Vec4(top, -glm::dot(top, pos)),
                               Vec4(-forward, glm::dot(forward, pos)), Vec4(0, 0, 0, 1)));
}

Mat4 Matrix3DUtils::Reflection(const Plane& plane) {
  Mat4 m(Mat3(1) - 2.f * glm::outerProduct(plane.normal, plane.normal));
  // The plane y = 2 has normal (0, 1, 0) and distance -2, so this adds 4: y = 5 goes to -5 + 4 =
  // -1.
  m[3] = Vec4(-2 * plane.distance * plane.normal, 1);
  return m;
}

void Matrix3DUtils::deltaTransformVectors(const Mat4& matrix, std::span<const float> vin, std::span<float> vout1) {
  if (vin.size() % 3 != 0 || vout1.size() < vin.size()) throw OutOfRanceError("lists of three numbers a point: ");
  for (size_t i = 0; i < vin.size(); i += 3) {
    const Vec3 v = TransformDirection(matrix, Vec3(vin[i], vin[i + 1], vin[i + 2]));
    for (int k = 0; k < 3; ++k) vout1[i + size_t(k)] = v[k];
  }
}

}  // namespace client
