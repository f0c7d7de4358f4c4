// BlockView: shows developers some cells of a grid as coloured patches, for as long as it lives.
#pragma once

#include <functional>
#include <string>

#include "platform/object/ref.h"
#include "scene/paths/PathGrid.h"

namespace platform {
class Material;
class Mesh;
class SceneObject;
}  // namespace platform

namespace client {

class BlockView {
 public:
  BlockView(const std::string& name, const PathGrid& grid, const std::function<bool(Cell)>& shown, const Color& color,
            float height);
  BlockView(const BlockView&) = delete;
  ~BlockView();

 private:
  Ref<SceneObject> m_root;
  Ref<Mesh> m_mesh;
  Ref<Material> m_material;
};

}  // namespace client
