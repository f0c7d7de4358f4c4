// MeshLoader: reads a mesh, on any thread, and makes it, on the main thread.
#pragma once

#include <vector>

#include "platform/gfx/mesh/mesh.h"
#include "resources/loaders/ResourceLoaderBase.h"

namespace client {

class MeshLoader final : public ResourceLoaderBase {
 public:
  using ResourceLoaderBase::ResourceLoaderBase;
  ~MeshLoader() override { destroyNow(m_resultMesh); }

  // Makes the mesh at the first call, once all is read. It ends with the loader.
  Mesh* GetResult();

 protected:
  int32_t EndToken() const override { return FLAG_MESH_END_TOKEN; }
  Steps _Parse(int32_t token) override;
  void ParseFinish() override;

 private:
  static constexpr int32_t s_uTimeOut = 1000;  // so many elements are read between two looks at the clock

  void FinishProcess();
  Steps LoadVertices();
  template <class T>
  Steps LoadList(std::vector<T>& list, int32_t count, int32_t weight = 1);
  void read(std::vector<BoneWeight>& list, size_t from, size_t count);
  template <class T>
  void read(std::vector<T>& list, size_t from, size_t count);

  std::string m_sMeshName;
  bool m_bUpdateMesh = true;  // nobody reads the mesh back
  bool m_bHasNor = false, m_bHasUV = false, m_bHasUV2 = false, m_bHasUV3 = false, m_bHasWeight = false,
       m_bHasColor = false;
  int32_t m_uTimeOutCount = 0;

  std::vector<Vec3> m_vertices, m_normals;
  std::vector<Vec2> m_uv, m_uv2, m_uv3;
  std::vector<Color> m_colors;
  std::vector<BoneWeight> m_boneWeight;
  std::vector<Mat4> m_bindPose;
  std::vector<uint16_t> m_triangles;
  Bounds m_bound;
  Ref<Mesh> m_resultMesh;
};

}  // namespace client
