/*
 * Copies what merging needs out of one scene object. The protected constructor takes the mesh as
 * it is, and the public ones then move the copies into the world, shift the indices and write the
 * merge id into uv3. The shared mesh itself isn't changed. Material values are read by property
 * name through RetrieveVector, which copes with a missing material.
 */
#include "shelf/objects/MergedObjectData.h"

#include "core/LDebug.h"
#include "platform/base/geometry.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/registry/registry.h"

namespace client {

MergedObjectData::MergedObjectData(SceneObject& object, int32_t nMergeID, int32_t nStratPoint, bool bSkinned)
    : _strObjName(object.name()), _nMergeID(nMergeID), nStratPoint(nStratPoint), bSkinned(bSkinned) {
  // A static object keeps its mesh in a filter beside the renderer, while a skinned renderer holds
  // its own.
  if (!bSkinned) {
    originRenderer = object.get<MeshRenderer>();
    if (const auto* filter = object.get<MeshFilter>()) originMesh = filter->sharedMesh();
  } else if (auto* skinned = object.get<SkinnedMeshRenderer>()) {
    originRenderer = skinned;
    originMesh = skinned->sharedMesh();
  }
  if (!originMesh) {
    LDebug::Error("the mesh is null , gameObject.name = ", object.name());
    return;
  }
  vertices = originMesh->positions();
  triangles = originMesh->triangles();
  uv = originMesh->uvs(0);
  uv2 = originMesh->uvs(1);
  _nVertNum = int32_t(vertices.size());
  _nTrianglesNum = int32_t(triangles.size());
}

MergedObjectData::MergedObjectData(SceneObject& object, int32_t nMergeID, int32_t nStratPoint, bool bSkinned,
                                   bool bLightmap)
    : MergedObjectData(object, nMergeID, nStratPoint, bSkinned) {
  if (bLightmap && originRenderer) {
    _vLightmapOffset = originRenderer->lightmapScaleOffset;
    _nLightmapIndex = originRenderer->lightmapIndex;
  }
  if (!originMesh) return;
  normals = originMesh->normals();
  // A skinned mesh ends here, with local positions, unshifted indices and an empty uv3.
  if (bSkinned) {
    boneWeight = originMesh->boneWeights();
    binePoses = originMesh->bindPoses();
    return;
  }
  ConvertVertices(object.transform());
  number();
  for (Vec3& normal : normals) normal = transformDirection(object.transform().localToWorld(), normal);
  // The offset's x and y scale and its z and w shift: (0.5, 0.5, 0.25, 0) takes (1, 1) to (0.75,
  // 0.5).
  for (Vec2& at : uv2) at = at * Vec2(_vLightmapOffset) + Vec2(_vLightmapOffset.z, _vLightmapOffset.w);
  // Channels the mesh lacks are filled up to the vertex count, so that one index fits all of them.
  // This comes after the loops above, so the filled entries aren't transformed.
  normals.resize(vertices.size());
  uv.resize(vertices.size());
  uv2.resize(vertices.size());
}

void MergedObjectData::ConvertVertices(const Transform& transform) {
  for (Vec3& vertex : vertices) vertex = transformPoint(transform.localToWorld(), vertex);
}

void MergedObjectData::number() {
  // Indices must point into the merged vertex list: with a start of 100, the triangle 0, 1, 2
  // becomes 100, 101, 102.
  for (int32_t& index : triangles) index += nStratPoint;
  uv3.assign(vertices.size(), Vec2(float(_nMergeID)));
}

Vec4 MergedObjectData::RetrieveVector(std::string_view property) const {
  return material() ? material()->getVector(property) : Vec4();
}

Texture2D* MergedObjectData::texture(std::string_view property) const {
  return material() ? as<Texture2D>(material()->getTexture(property)) : nullptr;
}

void MergedObjectData::RetrieveCustomData() {
  _vLightingColor = RetrieveVector("_lightingColor");
  _vShadowColor = RetrieveVector("_shadowColor");
  _vRotX = RetrieveVector("_rotX");
  _fShadowIntensity = RetrieveFloat("_shadowColorIntensity");
  _fAmbientIntensity = RetrieveFloat("_ambientColorIntensity");
}

void MergedObjectData::RetrieveBone() {
  boneNames.clear();
  // A missing bone still gets an entry, so that places in boneNames match those in the renderer's
  // list.
  if (const auto* skinned = as<SkinnedMeshRenderer>(originRenderer.get()))
    for (const Ref<Transform>& bone : skinned->bones()) boneNames.push_back(bone ? bone->name() : "");
}

MergedEffectObjectData::MergedEffectObjectData(SceneObject& object, int32_t nMergeID, int32_t nStratPoint,
                                               bool bWorldPosition, bool bBillBoard)
    : MergedObjectData(object, nMergeID, nStratPoint, false),
      bWorldPosition(bWorldPosition),
      bBillBoard(bBillBoard),
      _bVisible(originRenderer && originRenderer->enabled() && object.active()) {
  Transform& transform = object.transform();
  _vLocalTrans = transform.localPosition();
  _qLocalRot = transform.localRotation();
  _vLocalRot = transform.localEuler();
  _vLocalSca = transform.localScale();
  _mTransMatrix = transformMatrix(_vLocalTrans, _qLocalRot, _vLocalSca);
  _vPosition = transform.position();

  _vUVTrans = RetrieveVector("_MainTex_ST");
  _vTintColor = RetrieveVector(has("_TintColor") ? "_TintColor" : "_Color");
  // Asked for first, because reading a missing property would overwrite the field's default, such
  // as the multiplier of 2.
  if (has("_Scroll_X_Y_2X_2Y")) _vScrollSpeed = RetrieveVector("_Scroll_X_Y_2X_2Y");
  if (has("_MMultiplier")) _fMultiplier = RetrieveFloat("_MMultiplier");
  if (material()) _nRenderQueue = material()->renderQueue();
  RetriveTexture();
  if ((bHaveTexTwo = has("_Texture2"))) {
    _vUV2Trans = RetrieveVector("_Texture2_ST");
    RetriveTexture2();
  }

  // Must come before ConvertVertices, which uses the transform as it then stands. The local values
  // and the matrix above were taken earlier and keep the old rotation.
  if (bWorldPosition && bBillBoard) transform.setLocalRotation({1, 0, 0, 0});
  if (bWorldPosition) ConvertVertices(transform);
  number();
  if (originMesh) color = originMesh->colors();
}

}  // namespace client
