/*
 * Builds a scene object that draws a mesh with one material, and takes both down again. The
 * renderer shares that material, so values set through material() or SetArray reach the draw.
 */
#include "objects/quads/QuadRenderer.h"

#include "graphics/MeshEx.h"
#include "graphics/ShaderManager.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/registry/registry.h"

namespace client {

QuadRenderer::QuadRenderer(const std::string& name, Mesh* mesh, Material* material)
    : m_object(SceneObject::make(name)), m_material(material) {
  m_object->add<MeshFilter>().setSharedMesh(mesh);
  m_object->add<MeshRenderer>().setSharedMaterial(material);
}

QuadRenderer::QuadRenderer(const std::string& name, std::shared_ptr<MeshEx> geometry, int32_t shaderId)
    : QuadRenderer(name, geometry->Mesh(), create<Material>(ShaderManager::Inst()->GetShader(shaderId))) {
  m_geometry = std::move(geometry);
}

void QuadRenderer::SetDeep(int32_t order) { m_object->get<MeshRenderer>()->sortingOrder = order; }

QuadRenderer::~QuadRenderer() {
  // The object goes before the material and mesh it uses. Without m_geometry the mesh belongs to
  // the caller and is left alone.
  destroyNow(m_object);
  destroyNow(m_material);
  if (m_geometry) m_geometry->Destroy();
}

}  // namespace client
