/*
 * Keeps many textured rectangles in one mesh, with four vertices for each piece at a place fixed
 * by its index. Pieces write their corners, UVs and alpha into the background's arrays and mark
 * them as changed; Update then copies the arrays to the mesh. Destroyed pieces aren't deleted but
 * collapse and queue up for reuse. The texture has to be set before pieces are cut, because its
 * size turns their pixels into UVs.
 */
#include "shelf/scene/SceneMergedBackground.h"

#include <algorithm>

#include "graphics/ShaderManager.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

// A piece

void SceneMergedObject2D::Destroy() { m_parent.DestroyObject(m_index); }

// Works out the corners anew from the quad, so nothing adds up over many moves. A quad of half
// size (2, 1) with scale 2 at (3, 4), unrotated, reaches from (-1, 2) to (7, 6).
void SceneMergedObject2D::place(Vec2 position, Vec2 scale, Quat rotation) {
  m_position = position, m_scale = scale, m_rotation = rotation;
  for (size_t i = 0; i < 4; ++i)
    m_parent.m_merged_vertices[vertex(i)] = Vec3(position, 0) + rotation * Vec3(m_quad.corner(i) * scale, 0);
  m_parent.m_changed = true;
}

void SceneMergedObject2D::SetSourceRect(const Rect& rect) {
  m_quad = {rect, m_parent.m_textureSize};
  for (size_t i = 0; i < 4; ++i) m_parent.m_merged_uv[vertex(i)] = {m_quad.uv(i), 0, 0};
  // The new rectangle may have another size, so the corners have to follow; this also marks the
  // change.
  place(m_position, m_scale, m_rotation);
}

void SceneMergedObject2D::SetAlpha(float alpha) {
  for (size_t i = 0; i < 4; ++i) m_parent.m_merged_uv2[vertex(i)].x = std::clamp(alpha, 0.f, 1.f);
  m_parent.m_changed = true;
}

// An override has to pass the index on unchanged: it decides which vertices the piece writes, 12
// to 15 for index 3.
std::unique_ptr<SceneMergedObject2D> SceneMergedObjectFactory::CreateObject(int32_t index,
                                                                            SceneMergedBackground& parent) const {
  return std::make_unique<SceneMergedObject2D>(index, parent);
}

Material* SceneMergedObjectFactory::CreateBaseMaterial() const {
  return create<Material>(ShaderManager::Inst()->GetShader(PictureQuad::s_shaderID));
}

// All of them

SceneMergedBackground::SceneMergedBackground(float width, float height,
                                             std::shared_ptr<const SceneMergedObjectFactory> factory)
    : m_merged_object_factory(factory ? std::move(factory) : std::make_shared<SceneMergedObjectFactory>()),
      m_bounds{{width / 2, height / 2, 0}, {width / 2, height / 2, 0}},
      m_mergedMesh(create<Mesh>()),
      m_innerMaterial(m_merged_object_factory->CreateBaseMaterial()),
      m_gameobject(SceneObject::make("MergedBackground")) {
  constexpr size_t kFirstCount = 256;
  m_mergedMesh->markDynamic();
  grow(kFirstCount);
  m_gameobject->add<MeshFilter>().setSharedMesh(m_mergedMesh.get());
  m_gameobject->add<MeshRenderer>().setSharedMaterial(m_innerMaterial.get());
}

SceneMergedBackground::~SceneMergedBackground() {
  // The node goes first, since its components point to the material and the mesh.
  destroyNow(m_gameobject);
  destroyNow(m_innerMaterial);
  destroyNow(m_mergedMesh);
}

void SceneMergedBackground::SetMergedTexture(Texture& texture) {
  m_innerMaterial->setMainTexture(&texture);
  m_textureSize = Vec2(texture.width(), texture.height());
}

// Adds pieces up to the count and sets the whole mesh anew, since Update only overwrites arrays of
// the size set here. Pieces are held by pointer, so references to earlier ones survive.
void SceneMergedBackground::grow(size_t count) {
  for (auto index = int32_t(m_merged_object.size()); size_t(index) < count; ++index) {
    m_merged_object.push_back(m_merged_object_factory->CreateObject(index, *this));
    m_useableIndecies.push_back(index);
  }
  m_merged_vertices.resize(4 * count);
  m_merged_uv.resize(4 * count);
  m_merged_uv2.resize(4 * count, {1, 0, 0, 0});

  std::vector<int32_t> triangles;
  // The second piece gets the indices 4, 5, 6, 5, 4, 7.
  for (int32_t first = 0; size_t(first) < 4 * count; first += 4)
    for (const int32_t corner : PictureQuad::kTriangles) triangles.push_back(first + corner);
  m_mergedMesh->setPositions(m_merged_vertices);
  m_mergedMesh->setUVs(0, m_merged_uv);
  m_mergedMesh->setUVs(1, m_merged_uv2);
  m_mergedMesh->setTriangles(triangles);
  m_mergedMesh->setNormals(std::vector(4 * count, Vec3(0, 0, -1)));
  m_mergedMesh->setBounds(m_bounds);
}

SceneMergedObject2D& SceneMergedBackground::CreateObject(const Rect& sourceRect) {
  if (m_useableIndecies.empty()) grow(2 * m_merged_object.size());
  SceneMergedObject2D& piece = *m_merged_object[size_t(m_useableIndecies.front())];
  m_useableIndecies.pop_front();
  piece.m_enable = true;
  // A used piece comes back with scale 0 and alpha 0, so both are reset. The rectangle comes last
  // because it places the corners with these values.
  piece.place({0, 0}, {1, 1}, {1, 0, 0, 0});
  piece.SetAlpha(1);
  piece.SetSourceRect(sourceRect);
  return piece;
}

void SceneMergedBackground::DestroyObject(int32_t index) {
  // A negative index turns into a huge one here and is refused as well.
  if (size_t(index) >= m_merged_object.size()) return;
  SceneMergedObject2D& piece = *m_merged_object[size_t(index)];
  // A second call stops here; otherwise the index would be queued twice and two callers would
  // share one piece.
  if (!std::exchange(piece.m_enable, false)) return;
  // The piece stays in the mesh, but scale 0 puts its four corners on one point, so it covers
  // nothing.
  piece.place({0, 0}, {0, 0}, {1, 0, 0, 0});
  piece.SetAlpha(0);
  m_useableIndecies.push_back(index);
}

void SceneMergedBackground::Clear() {
  for (const auto& piece : m_merged_object) piece->Destroy();
}

void SceneMergedBackground::Update() {
  if (!std::exchange(m_changed, false)) return;
  std::ranges::copy(m_merged_vertices, m_mergedMesh->rewritePositions().begin());
  std::ranges::copy(m_merged_uv, m_mergedMesh->rewriteUVs(0).begin());
  std::ranges::copy(m_merged_uv2, m_mergedMesh->rewriteUVs(1).begin());
}

}  // namespace client
