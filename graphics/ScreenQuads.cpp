/*
 * Builds the unit quads once; what moves them later are vectors that go to the shader, not the
 * mesh.
 */
#include "graphics/ScreenQuads.h"

namespace client {

void FillWithQuads(MeshEx& mesh, int32_t quads, Vec3 (*place)(Vec2 corner, int32_t vertex)) {
  constexpr Vec2 corners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
  std::vector<Vec3> positions;
  std::vector<Vec2> uvs;
  std::vector<int32_t> triangles;
  for (int32_t first = 0; first < 4 * quads; first += 4) {
    for (int32_t i = 0; i < 4; ++i) {
      positions.push_back(place(corners[i], first + i));
      uvs.push_back(corners[i]);
    }
    // Both triangles share the diagonal between corners 1 and 3.
    triangles.insert(triangles.end(), {first, first + 1, first + 3, first + 3, first + 1, first + 2});
  }
  mesh.SetVertices(std::move(positions));
  mesh.SetUVs(std::move(uvs));
  mesh.SetTriangles(triangles);
}

void ScreenQuad::InitData() {
  SetVertices({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}});
  // v runs against y: the vertices at y = 0 have v = 1.
  SetUVs({{0, 1}, {1, 1}, {0, 0}, {1, 0}});
  SetTriangles(std::vector<int32_t>{0, 2, 3, 0, 3, 1});
}

void ScreenCombineQuad::InitQuad() {
  const size_t count = size_t(m_iRectCount);
  // The new entries are zero, so quads stay unseen until set; arrays switched off stay empty and
  // their setters do nothing.
  m_vOffset.resize(count);
  if (m_bHasUV) m_vUVOffset.resize(count);
  if (m_bHasColor) m_vColor.resize(count);
  // Below the origin; the shader finds a quad's entry, or below a vertex's, by its z.
  FillWithQuads(*this, m_iRectCount, [](Vec2 at, int32_t vertex) { return Vec3(at.x, at.y - 1, vertex / 4); });
}

void ScreenCombineWord::InitQuad() {
  // Here z is the vertex number itself, not the quad's.
  FillWithQuads(*this, mMax / 4, [](Vec2 at, int32_t vertex) { return Vec3(at.x, at.y - 1, vertex); });
}

}  // namespace client
