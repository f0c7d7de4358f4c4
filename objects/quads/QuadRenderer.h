// QuadRenderer: one draw of a mesh whose pieces a shader places by arrays. It owns its scene object and its material.
//
//   QuadRenderer clouds("clouds", quads->Mesh(), create<Material>(shader));
//   clouds.SetArray(propertyId("_PosOffset"), quads->GetQuadOffset());   // each frame
#pragma once

#include <memory>
#include <span>
#include <string>

#include "core/Platform.h"
#include "platform/gfx/material/material.h"
#include "platform/object/scene_object.h"

namespace platform {
class Mesh;
}

namespace client {

class MeshEx;

class QuadRenderer {
 public:
  QuadRenderer(const std::string& name, Mesh* mesh, Material* material);
  // With a mesh of its own, which ends with it, and a new material of that shader of the table.
  QuadRenderer(const std::string& name, std::shared_ptr<MeshEx> geometry, int32_t shaderId);
  QuadRenderer(const QuadRenderer&) = delete;
  ~QuadRenderer();

  SceneObject& object() const { return *m_object; }
  Material& material() const { return *m_material; }
  void SetArray(int property, std::span<const Vec4> values) { m_material->values.setVectorArray(property, values); }
  void SetVisible(bool visible) { m_object->setActive(visible); }
  // Among those of one shader the higher lies on top.
  void SetDeep(int32_t order);

 private:
  Ref<SceneObject> m_object;
  Ref<Material> m_material;
  std::shared_ptr<MeshEx> m_geometry;
};

}  // namespace client
