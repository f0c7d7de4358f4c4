/*
 * Stores the meshes of many sprites as indices into shared lists of points, and rebuilds a mesh's
 * points on request. F_AddMeshData first compares the new mesh with the stored ones, and only if
 * none matches does it add missing points and a record. It appends and does not reorder, so
 * indices handed out earlier stay valid. Reading goes through F_GetMeshData for the record and
 * pointsAt for the points, with checked guarding both lookups.
 */
#include "components/fx/SpriteMeshRender.h"

#include <algorithm>

#include "core/Classes.h"
#include "platform/base/error.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

template <class T>
const T& checked(const std::vector<T>& list, int32_t index) {
  // The cast turns a negative index into a huge one, so this single comparison rejects -1 as well.
  if (size_t(index) >= list.size()) throw BadData("the sprites' pool has no entry " + std::to_string(index));
  return list[size_t(index)];
}

template <class Point>
bool alike(Point a, Point b) {
  // Being alike does not carry over from pair to pair: 0 is like 0.0008 and that is like 0.0016,
  // but 0 is not like 0.0016. Which points end up in the pool can thus depend on the order of
  // adding.
  return glm::all(glm::lessThanEqual(glm::abs(a - b), Point(0.001f)));
}

template <class Point>
std::vector<Point> pointsAt(const std::vector<Point>& pool, const std::vector<int32_t>& indices) {
  std::vector<Point> points;
  // Comes before the lookups, so indices into a pool without points give an empty list instead of
  // an exception.
  if (pool.empty()) return points;
  points.reserve(indices.size());
  for (const int32_t index : indices) points.push_back(checked(pool, index));
  return points;
}

// Those that are new join the pool.
template <class Point>
std::vector<int32_t> indicesOf(std::vector<Point>& pool, const std::vector<Point>& points) {
  std::vector<int32_t> indices;
  for (const Point& point : points) {
    // If nothing is found, the distance is the pool's size, which is the very index the point gets
    // when it is appended below. With a pool of A, B, the points B, C, B give 1, 2, 1 and the pool
    // becomes A, B, C.
    indices.push_back(int32_t(std::ranges::find_if(pool, [&](Point p) { return alike(p, point); }) - pool.begin()));
    if (size_t(indices.back()) == pool.size()) pool.push_back(point);
  }
  return indices;
}

}  // namespace

void SpriteMeshData_o::describe(ClassOf<SpriteMeshData_o>& c) {
  using C = SpriteMeshData_o;
  c.name("FX.EffectMake.SpriteMeshData_o");
  c.open("v_vVertex", &C::v_vVertex).open("v_vUv", &C::v_vUv).open("v_vColor", &C::v_vColor);
}

const SpriteMeshData_o& SpriteMeshRender_o::F_GetMeshData(int32_t iIndex) const {
  return checked(v_MeshDataList, iIndex);
}

std::vector<Vec3> SpriteMeshRender_o::vertices(int32_t mesh) const {
  return pointsAt(v_VertexPoint, F_GetMeshData(mesh).v_vVertex);
}
std::vector<Vec2> SpriteMeshRender_o::uvs(int32_t mesh) const { return pointsAt(v_UvPoint, F_GetMeshData(mesh).v_vUv); }
std::vector<Vec4> SpriteMeshRender_o::colors(int32_t mesh) const {
  return pointsAt(v_ColorPoint, F_GetMeshData(mesh).v_vColor);
}

int32_t SpriteMeshRender_o::F_AddMeshData(const std::vector<Vec3>& vVertexList, const std::vector<Vec2>& vUvList,
                                          const std::vector<Vec4>& vColorList) {
  const auto count = int32_t(v_MeshDataList.size());
  // Compares the points themselves, not their indices; lists of different length are not equal.
  // UVs and colours are rebuilt only if what precedes them matched.
  for (int32_t i = 0; i < count; ++i)
    if (std::ranges::equal(vertices(i), vVertexList, alike<Vec3>) && std::ranges::equal(uvs(i), vUvList, alike<Vec2>) &&
        std::ranges::equal(colors(i), vColorList, alike<Vec4>))
      return i;
  v_MeshDataList.push_back(
      {indicesOf(v_VertexPoint, vVertexList), indicesOf(v_UvPoint, vUvList), indicesOf(v_ColorPoint, vColorList)});
  return count;
}

void SpriteMeshRender_o::describe(ClassOf<SpriteMeshRender_o>& c) {
  using C = SpriteMeshRender_o;
  c.name("FX.EffectMake.SpriteMeshRender_o").base<Component>();
  c.open("v_VertexPoint", &C::v_VertexPoint).open("v_UvPoint", &C::v_UvPoint).open("v_ColorPoint", &C::v_ColorPoint);
  c.open("v_MeshDataList", &C::v_MeshDataList);
  FOR_SCRIPTS(F_AddMeshData, F_GetMeshData);
  c.msg("F_GetVertexPointList", +[](const C& pool) { return pool.v_VertexPoint; });
  c.msg("F_GetUvPointList", +[](const C& pool) { return pool.v_UvPoint; });
  c.msg("F_GetColorPointList", +[](const C& pool) { return pool.v_ColorPoint; });
}

}  // namespace client
