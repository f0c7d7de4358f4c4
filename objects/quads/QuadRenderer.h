// QuadRenderer: one draw of a mesh whose pieces a shader places by arrays. It owns its scene object and its material.
//
//   QuadRenderer clouds("clouds", quads->Mesh(), create<Material>(shader));
//   clouds.SetArray(propertyId("_PosOffset"), quads->GetQuadOffset());   // each frame
#pragma once

#include <span>
#include <string>

#include "core/Platform.h"
#include "platform/gfx/material/material.h"
#include "platform/object/scene_object.h"

namespace platform {
class Mesh;
}

namespace client {

class QuadRenderer {
 public:
  QuadRenderer(const std::string& name, Mesh* mesh, Material* material);
  QuadRenderer(const QuadRenderer&) = delete;
  ~QuadRenderer();

  SceneObject& object() const { return *m_object; }
  Material& material() const { return *m_material; }
  void SetArray(int property, std::span<const Vec4> values) { m_material->values.setVectorArray(property, values); }
  void SetVisible(bool visible) { m_object->setActive(visible); }

 private:
  Ref<SceneObject> m_object;
  Ref<Material> m_material;
};

}  // namespace client
