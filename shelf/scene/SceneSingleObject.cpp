/*
 * Draws one rectangle of a texture with a node and a four-vertex mesh of its own. The size, the
 * UVs and the alpha are in the mesh, so pieces can share a material and still differ in them.
 * Position and scale are kept only in the node's transform, and layer and order go to its sorting
 * group.
 */
#include "shelf/scene/SceneSingleObject.h"

#include <algorithm>

#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "scene/flat/SceneLayer2D.h"

namespace client {

SceneSingleObject::SceneSingleObject(const Texture& texture, Material& material, const Rect& sourceRect)
    : m_textureSize(texture.width(), texture.height()),
      m_mergedMesh(create<Mesh>()),
      m_innerObject(SceneObject::make(texture.name())),
      m_group(&m_innerObject->add<SortingGroup>()) {
  // The setters fill in the positions and both UV sets before the triangles refer to those
  // vertices.
  setUVRect(sourceRect);
  setAlpha(m_alpha);
  setLayer(m_layer);
  m_mergedMesh->setTriangles(PictureQuad::kTriangles);
  m_mergedMesh->setNormals(std::vector(4, Vec3(0, 0, -1)));
  m_innerObject->add<MeshFilter>().setSharedMesh(m_mergedMesh.get());
  m_innerObject->add<MeshRenderer>().setSharedMaterial(&material);
}

SceneSingleObject::~SceneSingleObject() {
  // The node goes before the mesh that its filter points to. The material isn't destroyed here, as
  // it is the caller's.
  destroyNow(m_innerObject);
  destroyNow(m_mergedMesh);
}

Bounds SceneSingleObject::GetBounds() const {
  const Transform& place = m_innerObject->transform();
  // Read from the node, since callers move and scale it directly. Its rotation isn't counted.
  return PictureQuad(m_rect, m_textureSize).bounds(place.localPosition(), Vec2(place.localScale()));
}

void SceneSingleObject::setLayer(eSortingLayer layer) {
  m_layer = layer;
  // The value is kept even when the group is gone.
  if (m_group) SortingLayer2D::GetSortingLayer(layer).SetSortingGroup(*m_group);
}

void SceneSingleObject::setOrder(int32_t order) {
  m_order = order;
  if (m_group) m_group->sortingOrder = order;
}

void SceneSingleObject::setUVRect(const Rect& rect) {
  const PictureQuad quad(m_rect = rect, m_textureSize);
  std::vector<Vec3> corners;
  std::vector<Vec2> uvs;
  for (size_t i = 0; i < 4; ++i) {
    corners.emplace_back(quad.corner(i), 0);
    uvs.push_back(quad.uv(i));
  }
  m_mergedMesh->setPositions(std::move(corners));
  m_mergedMesh->setUVs(0, std::move(uvs));
}

void SceneSingleObject::setAlpha(float alpha) {
  m_alpha = std::clamp(alpha, 0.f, 1.f);
  // All four vertices get the same alpha, in x, where the shader looks for it.
  m_mergedMesh->setUVs(1, std::vector(4, Vec2(m_alpha, 0)));
}

}  // namespace client
