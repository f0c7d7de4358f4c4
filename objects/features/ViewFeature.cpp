/*
 * Draws a disc around a display, sized by a view range and a fade width. InitSelf takes a hidden
 * disc from a shared pool or builds one, and Update hangs it on the model once there is one. It
 * comes off before the model changes, and Destroy returns it to the pool or, when that is full,
 * destroys it.
 */
#include "objects/features/ViewFeature.h"

#include <cmath>

#include "components/GameObjectOption.h"
#include "core/config/Enumerations.h"
#include "core/math/MathEx.h"
#include "objects/displays/DisplayObjectVx.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {
namespace {

constexpr int32_t kLayer = eCullLayerDefine::eCL_CustomWorld1, kCorners = 100;
constexpr size_t kMostPooled = 50;

// For all balls; they are never freed, since engine objects may not end after the engine.
struct Shared {
  Ref<Mesh> m_ViewMesh;
  std::vector<Ref<SceneObject>> m_ViewObjectPool;
};
Shared& shared() {
  static Shared* const all = new Shared();
  return *all;
}

Mesh* disc() {
  Ref<Mesh>& mesh = shared().m_ViewMesh;
  if (mesh) return mesh.get();
  std::vector<Vec3> positions;
  std::vector<int32_t> triangles;
  for (int32_t i = 0; i < kCorners; ++i) {
    const float angle = float(i) * MathConsts::TwoPI / kCorners;
    positions.emplace_back(0.5f * std::sin(angle), 0.5f * std::cos(angle), 0);
    // Joins two neighbouring corners of the rim to the centre, which is added last and so has
    // index kCorners. The modulo closes the ring: corner 99 is followed by 0.
    triangles.insert(triangles.end(), {i, (i + 1) % kCorners, kCorners});
  }
  positions.emplace_back(0, 0, 0);
  mesh = create<Mesh>();
  mesh->setPositions(positions);
  mesh->setTriangles(triangles);
  return mesh.get();
}

SceneObject* takeViewObject() {
  for (auto& pool = shared().m_ViewObjectPool; !pool.empty();) {
    SceneObject* object = pool.back().get();
    pool.pop_back();
    if (object) return object;
  }
  SceneObject* object = SceneObject::make("viewRange");
  object->setLayer(kLayer);
  object->add<MeshFilter>().setSharedMesh(disc());
  // Each disc has a material of its own, so UpdateViewSize can set _Param for one without changing
  // the others.
  object->add<MeshRenderer>().setMaterial(Material(Shader::find("varnel/2d/effect/view_mask")));
  return object;
}

}  // namespace

bool ViewFeature::InitSelf() {
  m_ViewObject = takeViewObject();
  SetActive(false);
  return true;
}

void ViewFeature::SetActive(bool value) {
  if (m_ViewObject) m_ViewObject->setActive(value);
}

void ViewFeature::Update(float fTime, float fDTime) {
  // takeOff clears the flag, so a new model gets the disc too, with the sizes last asked for.
  if (!m_bHasAttached && IsInited()) UpdateViewSize(m_ViewSize, m_FadeSize);
  // A new layer of the ball goes to all below it, and would show the disc to that layer's cameras.
  if (m_ViewObject && m_ViewObject->layer() != kLayer) m_ViewObject->setLayer(kLayer);
}

void ViewFeature::UpdateViewSize(float viewSize, float fadeSize) {
  m_ViewSize = viewSize;
  m_FadeSize = fadeSize;
  if (!option() || !m_ViewObject) return;
  constexpr float kLeast = 0.0001f;
  // The range counts from the ball's edge on both sides: a view size of 3 and a ball of 2 give a
  // width of 2 * 3 + 2 = 8. kLeast keeps the divisions by ball and rim from meeting a zero.
  const float ball = std::max(m_disyplayobject.motion().GetAbsoluteSize().x, kLeast), width = 2 * viewSize + ball;
  Transform& place = m_ViewObject->transform();
  place.setParent(&option()->transform(), Transform::Keep::Local);
  place.setLocalPosition({});
  place.setLocalEuler({});
  place.setLocalScale(m_disyplayobject.GetAbsoluteScale() * (2 / ball * width));
  m_ViewObject->setLayer(kLayer);
  m_bHasAttached = true;

  // With a width of 8 and a fade of 1, clear is 4 - 1 = 3 and rim is 1, so _Param becomes {3, 1,
  // 3, 0}.
  const float clear = width * 0.5f - fadeSize, rim = std::max(fadeSize, kLeast);
  m_ViewObject->get<Renderer>()->sharedMaterial()->setVector("_Param", {clear, 1 / rim, clear / rim, 0});
}

void ViewFeature::takeOff() {
  if (m_ViewObject) m_ViewObject->transform().setParent(nullptr, Transform::Keep::World);
  m_bHasAttached = false;
}

bool ViewFeature::ResetFeatureBegin(int32_t uDisplayID) {
  takeOff();
  return true;
}

void ViewFeature::Destroy() {
  takeOff();
  SetActive(false);
  // Emptying the member first means that later calls here can't touch a disc which another feature
  // may have taken from the pool.
  if (const Ref<SceneObject> object = std::exchange(m_ViewObject, nullptr)) {
    auto& pool = shared().m_ViewObjectPool;
    pool.size() < kMostPooled ? pool.push_back(object) : destroy(object);
  }
  Feature::Destroy();
}

}  // namespace client
