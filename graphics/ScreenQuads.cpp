#include "graphics/ScreenQuads.h"

namespace client {

namespace {

// Quads of size 1 below the origin. The shader finds a quad's entry, or a vertex's, by its z.
void fill(MeshEx& mesh, int32_t quads, bool eachVertex) {
  constexpr Vec2 corners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
  std::vector<Vec3> positions;
  std::vector<Vec2> uvs;
  std::vector<int32_t> triangles;
  for (int32_t quad = 0; quad < quads; ++quad) {
    const int32_t first = 4 * quad;
    for (int32_t i = 0; i < 4; ++i) {
      positions.emplace_back(corners[i].x, corners[i].y - 1, eachVertex ? first + i : quad);
      uvs.push_back(corners[i]);
    }
    triangles.insert(triangles.end(), {first, first + 1, first + 3, first + 3, first + 1, first + 2});
  }
  mesh.SetVertices(std::move(positions));
  mesh.SetUVs(std::move(uvs));
  mesh.SetTriangles(triangles);
}

}  // namespace

void ScreenQuad::InitData() {
  SetVertices({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}});
  SetUVs({{0, 1}, {1, 1}, {0, 0}, {1, 0}});
  SetTriangles(std::vector<int32_t>{0, 2, 3, 0, 3, 1});
}

void ScreenCombineQuad::InitQuad() {
  const size_t count = size_t(m_iRectCount);
  m_vOffset.resize(count);
  if (m_bHasUV) m_vUVOffset.resize(count);
  if (m_bHasColor) m_vColor.resize(count);
  fill(*this, m_iRectCount, false);
}

void ScreenCombineWord::InitQuad() { fill(*this, mMax / 4, true); }

}  // namespace client
