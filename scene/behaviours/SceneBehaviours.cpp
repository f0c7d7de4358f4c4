/*
 * Small components for scene objects that work independently of one another: they feed a light
 * direction to materials, remove an object after a delay, scale a mesh, place a camera before a
 * target, or just hold data. Some act on each update, others only when a message or a setter
 * reaches them. The describe functions set the names under which fields and methods can be reached
 * from outside.
 */
#include "scene/behaviours/SceneBehaviours.h"

#include "core/Classes.h"
#include "platform/app/time.h"
#include "platform/base/number.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

void LightSparkHelper::onStarted() {
  // Collected once, so renderers added later are not served. The materials are the shared ones, so
  // whatever else uses them gets the light direction too.
  for (const Renderer* renderer : object().getAllInChildren<Renderer>())
    if (renderer->sharedMaterial()) _vmat.push_back(renderer->sharedMaterial());
}

void LightSparkHelper::onUpdate() {
  if (!LightObj) return;
  // The fourth component is 0 with UseFront and 1 without. The vector keeps its length, which is
  // the distance to the light.
  const Vec4 toLight(LightObj->transform().position() - transform().position(), UseFront ? 0 : 1);
  for (const Ref<Material>& material : _vmat)
    if (material) material->setVector("_LightDir", toLight);
}

void LightSparkHelper::describe(ClassOf<LightSparkHelper>& c) {
  c.name("LightSparkHelper").base<KerrowBehaviour>();
  c.open("LightObj", &LightSparkHelper::LightObj).open("UseFront", &LightSparkHelper::UseFront);
}

// The time counts from the latest call, so a second one before the end starts the delay anew.
void ObstacleDisappear::F_PlayDestroy(const std::string&) {
  m_toDestroy = true;
  m_time = 0;
}

void ObstacleDisappear::onUpdate() {
  // Time adds up only once the message has come. With frames of 0.5 s, the third update destroys
  // the whole object, not just this component.
  if (m_toDestroy && (m_time += deltaTime()) >= 1.5f) destroy(&object());
}

void ObstacleDisappear::describe(ClassOf<ObstacleDisappear>& c) {
  c.name("ObstacleDisappear").base<Component>().msg("F_PlayDestroy", &ObstacleDisappear::F_PlayDestroy);
}

void MeshSize::onCreated() {
  if (auto* filter = object().get<MeshFilter>()) m_Mesh = filter->mesh();
  UpdateSize();
}

// Takes the positions that UpdateSize scales from. Without them the vertex counts differ and the
// mesh keeps its shape.
void MeshSize::F_InitMesh() {
  const auto* filter = object().get<MeshFilter>();
  if (filter && filter->sharedMesh()) m_vVertex = filter->sharedMesh()->positions();
}

void MeshSize::setV_Size(Vec3 size) {
  v_Size = size;
  UpdateSize();
}

void MeshSize::UpdateSize() {
  if (v_Size == v_OldSize || !m_Mesh) return;
  v_OldSize = v_Size;
  if (m_vVertex.size() != size_t(m_Mesh->vertexCount())) return;
  const std::span<Vec3> vertices = m_Mesh->rewritePositions();
  // Scales the kept positions, not the present ones, so sizes don't pile up: 2 and then 3 gives
  // three times the original, not six.
  for (size_t i = 0; i < vertices.size(); ++i) vertices[i] = m_vVertex[i] * v_Size;
  m_Mesh->recalculateBounds();
}

void MeshSize::describe(ClassOf<MeshSize>& c) {
  c.name("MeshSize").base<Component>();
  c.save("v_Size", &MeshSize::v_Size).save("m_vVertex", &MeshSize::m_vVertex);
  // Writing V_Size goes through the setter and so rescales the mesh, which writing the bare v_Size
  // does not.
  c.open("V_Size", &MeshSize::V_Size, &MeshSize::setV_Size).msg("F_InitMesh", &MeshSize::F_InitMesh);
  FOR_SCRIPTS(UpdateSize);
}

// The name "gate" with index 3 gives "gate_3".
std::string TriggerMessager::Key() const { return m_triggerAreaName + "_" + toText(m_triggerAreaIndex); }

void TriggerMessager::describe(ClassOf<TriggerMessager>& c) {
  c.name("TriggerMessager").base<Component>().open("Key", &TriggerMessager::Key);
  c.open("m_triggerAreaIndex", &TriggerMessager::m_triggerAreaIndex);
  c.open("m_triggerAreaName", &TriggerMessager::m_triggerAreaName);
}

void InteractiveMessager::describe(ClassOf<InteractiveMessager>& c) {
  c.name("InteractiveMessager").base<Component>().open("Key", &InteractiveMessager::Key);
  c.open("m_infoIndex", &InteractiveMessager::m_infoIndex);
}

void CameraLock::SetTarget(SceneObject* target) { m_target = target; }

void CameraLock::LockSight() {
  if (!m_target) return;
  const Vec3 target = m_target->transform().position();
  Transform& own = transform();
  // For a target at (0, 0, 10) and a Dis of 4 the camera starts at (0, 0, 6) and looks at (0, 0.8,
  // 10). The turns then go around the target itself, not the point looked at.
  own.setPosition(target - Vec3(0, 0, Dis));
  own.lookAt(target + Vec3(0, 0.8f, 0));
  // The order of the two turns matters: swapped, they would lead to another view.
  own.rotateAround(target, {1, 0, 0}, RotateX);
  own.rotateAround(target, {0, 1, 0}, RotateY);
}

void CameraLock::describe(ClassOf<CameraLock>& c) {
  c.name("CameraLock").base<Component>().msg("SetTarget", &CameraLock::SetTarget);
  c.open("m_target", &CameraLock::m_target).open("Dis", &CameraLock::Dis);
  c.open("RotateX", &CameraLock::RotateX).open("RotateY", &CameraLock::RotateY);
  FOR_SCRIPTS(LockSight);
}

void GrassData::describe(ClassOf<GrassData>& c) {
  using Self = GrassData;
  c.name("GrassData").base<KerrowBehaviour>();
  c.open("detailObjectDistance", &Self::detailObjectDistance).open("detailObjectDensity", &Self::detailObjectDensity);
  c.open("grassLevel", &Self::grassLevel).open("grassBlock", &Self::grassBlock).open("FixedGrass", &Self::FixedGrass);
  c.open("randomDirection", &Self::randomDirection).open("direction", &Self::direction);
  c.open("lightMap", &Self::lightMap);
  // Reaches the same field as "direction", under a second name. The plus signs turn the lambdas
  // into plain function pointers.
  c.open("Direction", +[](Self& grass) { return grass.direction; }, +[](Self& grass, Vec2 v) { grass.direction = v; });
  c.open("lightMapOffset", &Self::lightMapOffset).open("lightMapTiling", &Self::lightMapTiling);
}

}  // namespace client
