// MeshEx: a mesh that program code makes, with what its shaders need to know of it beside it.
//
//   class Fan final : public MeshEx {
//    public:
//     explicit Fan(int32_t blades) : m_blades(blades) {}
//    protected:
//     void InitData() override { SetVertices(...); SetTriangles(...); }
//    ...
//   };
//   std::shared_ptr<Fan> fan = MeshEx::Make<Fan>(5);
//   filter.setSharedMesh(fan->Mesh());
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "core/LeakTracker.h"
#include "platform/gfx/mesh/mesh.h"

namespace client {

class MeshEx : public LeakTracker {
 public:
  // The only way to make one: its mesh is filled once all of it is there.
  template <class T, class... A>
  static std::shared_ptr<T> Make(A&&... arguments) {
    auto made = std::make_shared<T>(std::forward<A>(arguments)...);
    static_cast<MeshEx&>(*made).InitData();
    return made;
  }

  // For renderers; it ends with this.
  platform::Mesh* Mesh() const { return m_Mesh.get(); }
  void setMesh(platform::Mesh* mesh) { m_Mesh = mesh; }

  // The streams of the mesh. Positions are set first.
  void SetVertices(std::vector<Vec3> v) { m_Mesh->setPositions(std::move(v)); }
  void SetTriangles(std::span<const int32_t> v) { m_Mesh->setTriangles(v); }
  void SetNormals(std::vector<Vec3> v) { m_Mesh->setNormals(std::move(v)); }
  void SetTangents(std::vector<Vec4> v) { m_Mesh->setTangents(std::move(v)); }
  void SetUVs(std::vector<Vec2> v) { m_Mesh->setUVs(0, std::move(v)); }
  void SetUV2s(std::vector<Vec2> v) { m_Mesh->setUVs(1, std::move(v)); }
  void SetUV3s(std::vector<Vec2> v) { m_Mesh->setUVs(2, std::move(v)); }
  const std::vector<Vec3>& GetVertices() const { return m_Mesh->positions(); }
  const std::vector<int32_t>& GetTriangles() const { return m_Mesh->triangles(); }
  const std::vector<Vec3>& GetNormals() const { return m_Mesh->normals(); }
  const std::vector<Vec4>& GetTangents() const { return m_Mesh->tangents(); }
  std::vector<Vec2> GetUVs() const { return m_Mesh->uvs(0); }
  std::vector<Vec2> GetUV2s() const { return m_Mesh->uvs(1); }
  std::vector<Vec2> GetUV3() const { return m_Mesh->uvs(2); }

  // No ray hits such a mesh.
  virtual bool RayTest(Vec3 raypoint, Vec3 rayDir) const { return false; }

  // Destroys the mesh now.
  void Destroy() override { destroyNow(m_Mesh); }

 protected:
  MeshEx() : m_Mesh(create<platform::Mesh>()) {}
  // Fills the mesh.
  virtual void InitData() = 0;

 private:
  Ref<platform::Mesh> m_Mesh;
};

}  // namespace client
