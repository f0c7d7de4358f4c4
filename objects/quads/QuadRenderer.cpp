#include "objects/quads/QuadRenderer.h"

#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/registry/registry.h"

namespace client {

QuadRenderer::QuadRenderer(const std::string& name, Mesh* mesh, Material* material)
    : m_object(SceneObject::make(name)), m_material(material) {
  m_object->add<MeshFilter>().setSharedMesh(mesh);
  m_object->add<MeshRenderer>().setSharedMaterial(material);
}

QuadRenderer::~QuadRenderer() {
  destroyNow(m_object);
  destroyNow(m_material);
}

}  // namespace client
