/*
 * Builds one flat mesh out of the cells that pass a test, and puts it on a node of its own. The
 * test is asked only during construction, so later changes of the grid don't show.
 */
#include "scene/paths/BlockView.h"

#include "graphics/ShaderManager.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

BlockView::BlockView(const std::string& name, const PathGrid& grid, const std::function<bool(Cell)>& shown,
                     const Color& color, float height) {
  constexpr int32_t kColorWithAlpha = 30004;
  constexpr float kAboveTheGround = 0.03f;

  // A rectangle for each run of cells in a column.
  std::vector<Vec3> corners;
  std::vector<int32_t> triangles;
  for (int32_t x = 0; x < grid.size().x; ++x)
    for (int32_t y = 0; y < grid.size().y; ++y) {
      // Cells 2 to 4 of a column become one rectangle from 2 to 5. The cell that ends a run is not
      // asked again, since the loop steps past it.
      const int32_t first = y;
      while (y < grid.size().y && shown({x, y})) ++y;
      if (y == first) continue;
      // Two triangles that share the diagonal 0 to 1. They are added before the corners, while the
      // size is still the first one's index.
      for (const int32_t corner : {0, 1, 2, 1, 0, 3}) triangles.push_back(int32_t(corners.size()) + corner);
      corners.insert(corners.end(), {{x, 0, first}, {x + 1, 0, y}, {x + 1, 0, first}, {x, 0, y}});
    }
  m_mesh = create<Mesh>();
  m_mesh->setPositions(std::move(corners));
  m_mesh->setTriangles(triangles);
  m_material = create<Material>(ShaderManager::Inst()->GetShader(kColorWithAlpha));
  m_material->setColor("_Color", color);

  m_root = SceneObject::make(name);
  m_root->transform().setLocalPosition({0, height + kAboveTheGround, 0});
  // The corners are in cells; this scale makes them map units.
  m_root->transform().setLocalScale({grid.cellSize().x, 1, grid.cellSize().y});
  m_root->add<MeshFilter>().setSharedMesh(m_mesh.get());
  m_root->add<MeshRenderer>().setSharedMaterial(m_material.get());
}

BlockView::~BlockView() {
  destroy(m_root.get());
  destroy(m_mesh.get());
  destroy(m_material.get());
}

}  // namespace client
