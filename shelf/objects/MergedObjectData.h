// What merging needs of one scene object: its mesh in the space and the numbering of the merged one, and the values of
// its material. An object without a mesh is logged, and has no vertices. Main thread only.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/scene_object.h"

namespace client {

struct MergedObjectData {
  // It is the object `nMergeID` of its group, and its vertices begin at `nStratPoint`. A static mesh is taken into the
  // world, and its second UVs into the lightmap; a skinned one stays as it is.
  MergedObjectData(SceneObject& object, int32_t nMergeID, int32_t nStratPoint, bool bSkinned, bool bLightmap);

  std::string _strObjName;
  int32_t _nMergeID, nStratPoint;
  int32_t _nVertNum = 0, _nTrianglesNum = 0;  // the second counts indices
  bool bSkinned = false;
  Ref<Renderer> originRenderer;
  Ref<Mesh> originMesh;

  std::vector<Vec3> vertices, normals;
  std::vector<Vec2> uv, uv2, uv3;  // the third is _nMergeID, twice
  std::vector<int32_t> triangles;
  std::vector<BoneWeight> boneWeight;
  std::vector<Mat4> binePoses;
  Vec4 _vLightmapOffset;
  int32_t _nLightmapIndex = 0;

  // --- Read on request; what the object lacks stays none or zero

  void RetrieveColor() { _vColor = RetrieveVector("_Color"); }
  Vec4 _vColor;
  void RetrieveCustomData();
  Vec4 _vLightingColor, _vShadowColor, _vRotX;
  float _fShadowIntensity = 0, _fAmbientIntensity = 0;
  void RetriveTexture() { _texture = texture("_MainTex"); }
  void RetriveTexture2() { _texture2 = texture("_Texture2"); }
  Ref<Texture2D> _texture, _texture2;
  void RetrieveBone();
  std::vector<std::string> boneNames;
  Vec4 RetrieveVector(std::string_view property) const;
  float RetrieveFloat(std::string_view property) const { return RetrieveVector(property).x; }

 protected:
  // Takes the mesh as it is.
  MergedObjectData(SceneObject& object, int32_t nMergeID, int32_t nStratPoint, bool bSkinned);
  const Material* material() const { return originRenderer ? originRenderer->sharedMaterial() : nullptr; }
  bool has(std::string_view property) const { return material() && material()->hasProperty(property); }
  void ConvertVertices(const Transform& transform);
  void number();

 private:
  Texture2D* texture(std::string_view property) const;
};

// The same for a part of an effect, with its place and what its particle material says.
struct MergedEffectObjectData : MergedObjectData {
  // A billboard that is taken into the world is turned straight first, and left so.
  MergedEffectObjectData(SceneObject& object, int32_t nMergeID, int32_t nStratPoint, bool bWorldPosition,
                         bool bBillBoard);

  bool bWorldPosition, bBillBoard;
  bool _bVisible;
  std::vector<Color> color;
  Vec3 _vLocalTrans, _vLocalRot, _vLocalSca, _vPosition;  // the last in the world
  Quat _qLocalRot;
  Mat4 _mTransMatrix;
  Vec4 _vUVTrans, _vUV2Trans, _vTintColor;
  Vec3 _vScrollSpeed;
  float _fMultiplier = 2;
  int32_t _nRenderQueue = 3000;
  bool bHaveTexTwo = false;
};

}  // namespace client
