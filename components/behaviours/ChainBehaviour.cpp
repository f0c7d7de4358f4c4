/*
 * Draws a chain by stretching one shared unit strip through the transform of its own object. The
 * pictures are children made at the first enabling; they follow the parent, so onLate only sets
 * the parent's scale, place and turn from the two ends. mTime starts again at each enabling and
 * drives the growth.
 */
#include "components/behaviours/ChainBehaviour.h"

#include <algorithm>

#include "components/GameObjectOption.h"
#include "core/Classes.h"
#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"

namespace client {

namespace {

// One unit along z, one wide along y. All chains show it.
Mesh* stripMesh() {
  static Ref<Mesh> mesh;
  if (mesh) return mesh.get();
  mesh = create<Mesh>();
  // z runs from 0 to 1, so scaling it stretches the strip away from srcPos; y is centred, so the
  // width grows to both sides.
  mesh->setPositions({{0, -0.5f, 0}, {0, 0.5f, 0}, {0, -0.5f, 1}, {0, 0.5f, 1}});
  mesh->setUVs(0, std::vector<Vec2>{{0, 1}, {0, 0}, {1, 1}, {1, 0}});
  mesh->setTriangles(std::vector<int32_t>{0, 1, 2, 1, 3, 2});
  return mesh.get();
}

}  // namespace

void LinkBehaviourBase::describe(ClassOf<LinkBehaviourBase>& c) {
  c.name("Varnel.CommonSystem.Proxy.Component.LinkBehaviourBase").base<KerrowBehaviour>();
  c.open("srcPos", &LinkBehaviourBase::srcPos).open("destPos", &LinkBehaviourBase::destPos);
}

void ChainBehaviour::describe(ClassOf<ChainBehaviour>& c) {
  using C = ChainBehaviour;
  c.name("Varnel.CommonSystem.Proxy.Component.ChainBehaviour").base<LinkBehaviourBase>();
  c.order(10001);  // when the managers have placed the camera
  c.open("mSubChainNum", &C::mSubChainNum).open("mWidth", &C::mWidth).open("mLinkTime", &C::mLinkTime);
  c.open("mMaterial", &C::mMaterial).save("m_pictures", &C::m_pictures);
  FOR_SCRIPTS(MAX_SUB_CHAIN);
}

void ChainBehaviour::onEnabled() {
  // Pictures that exist are used again, so a later change of mSubChainNum doesn't alter them.
  if (m_pictures.empty()) _CreateSubObjects();
  for (const Ref<SceneObject>& picture : m_pictures)
    if (auto* renderer = picture ? picture->get<MeshRenderer>() : nullptr)
      GameObjectOption::ShowWithWhole(object(), *renderer);
  mTime = 0;
}

void ChainBehaviour::_CreateSubObjects() {
  for (int32_t i = 0; i < std::min(mSubChainNum, MAX_SUB_CHAIN); ++i) {
    SceneObject* picture = SceneObject::make(name());
    picture->setLayer(object().layer());
    picture->transform().setParent(&transform(), Transform::Keep::Local);
    picture->add<MeshFilter>().setSharedMesh(stripMesh());
    picture->add<MeshRenderer>().setSharedMaterial(size_t(i) < mMaterial.size() ? mMaterial[size_t(i)].get() : nullptr);
    m_pictures.push_back(picture);
  }
}

void ChainBehaviour::onLate() {
  mTime += deltaTime();
  RenderSingleton* render = RenderSingleton::Inst();
  const Camera* camera = render ? render->GetCameraOfLayer(object().layer()) : nullptr;
  const Vec3 way = destPos - srcPos;
  const float length = glm::length(way);
  // Ends that meet give no direction to look along, so the transform stays as it was; mTime has
  // gone on nevertheless.
  if (!camera || length < 0.0001f) return;
  // With length 6, mLinkTime 0.3 and mTime 0.1 the strip is 2 long. An mLinkTime of 0 gives the
  // full length at once, without a division.
  transform().setLocalScale({1, mWidth, mTime < mLinkTime ? length * mTime / mLinkTime : length});
  transform().setPosition(srcPos);
  // The up vector is square to both the way and the line to the camera, so the width lies across
  // the view.
  transform().lookAt(destPos, glm::cross(normalized(camera->transform().position() - srcPos), way));
}

}  // namespace client
