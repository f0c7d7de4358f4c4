/*
 * Keeps the camera worlds in an array by number, and works out where the main camera stands.
 * SetLookAtPos adds the biases to a focus point, and UpdateMainCameraPos places the camera around
 * that point by the angles and the height in RenderConfig. SingletonUpdate advances the running
 * changes of bias, angle and distance by writing m_vCameraBias and RenderConfig; the camera itself
 * follows only with the next SetLookAtPos and UpdateMainCameraPos. RenderConfig::CameraHeight is
 * shared with other writers, so distance() compares it with the last value seen here before it is
 * used.
 */
#include "render/RenderSingleton.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "core/config/ShaderIds.h"
#include "core/math/MathEx.h"
#include "core/tables/CsvWrapperManager.h"
#include "graphics/PrimitiveFactory.h"
#include "graphics/ShaderManager.h"
#include "platform/gfx/material/material.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/CameraFrustumCuller.h"
#include "render/post/PostEffectSingleton.h"
#include "resources/types/ErrorTex.h"

namespace client {

RenderSingleton::RenderSingleton()
    : SingletonOf(true, eSingletonInitDeclare::eRenderSingleton, eSingletonDeclare::eRenderSingleton) {
  RenderConfig::s_vConstVary = {1, 0, 0.5f, 2};
}

void RenderSingleton::InitSingleton() {
  // Has to come first: GetMainCamera reads the slot that this fills.
  AddCameraWorld(std::make_shared<CameraWorld>(eWorldType::eTrueWorld));
  GetMainCamera()->orthographic = RenderConfig::UseOrtho;
  CameraFrustumCuller::SetCamera(GetMainCamera());
  RenderConfig::ValildVisibleHeightScale = RenderConfig::ValildVisibleWidthtScale = 1;
  PrimitiveFactory::InitPrimitiveMesh();
}

void RenderSingleton::UnInitSingleton() {
  ErrorTex::Clear();
  if (CsvWrapperManager* tables = CsvWrapperManager::Inst()) tables->RemoveCSV(eAllCSV::eShaderIndex);
  // Destroyed explicitly, because somebody else may still share the pointer and keep the object
  // alive.
  for (const auto& world : m_vCameras)
    if (world) world->Destroy();
  m_vCameras = {};
}

void RenderSingleton::PrepareRender() {
  // Counts on even when nothing is rendered below.
  ++RenderConfig::RenderFrame;
  if (!m_bStage3DOK || !m_bRender3D) return;
  for (const auto& world : m_vCameras)
    if (world) world->Render();
}

// Camera worlds

void RenderSingleton::AddCameraWorld(std::shared_ptr<CameraWorld> cworld) {
  // Read before the next line moves cworld away and leaves it empty.
  const eWorldType world = cworld->World();
  m_vCameras.at(size_t(world)) = std::move(cworld);
  if (PostEffectSingleton* post = PostEffectSingleton::Inst()) post->OnNewCamera(world);
}

const std::shared_ptr<CameraWorld>& RenderSingleton::GetCameraWorld(int32_t world) const {
  // The cast turns a negative number into a huge one, so a single comparison catches both ends. A
  // slot within the range may still be empty.
  if (size_t(world) >= m_vCameras.size()) throw OutOfRanceError("相机世界" + std::to_string(world));
  return m_vCameras[size_t(world)];
}
Camera* RenderSingleton::GetCamera(int32_t world) const {
  const auto& found = GetCameraWorld(world);
  return found ? found->GetCamera() : nullptr;
}

Vec3 RenderSingleton::GetCameraRotationByType(int32_t type) const {
  if (const Camera* camera = GetCamera(type)) return camera->transform().localEuler();
  GetCameraWorld(type) ? LDebug::Error("相机为空") : LDebug::Error("找不到该类型相机", WorldType::TypeToString(type));
  return {};
}
Vec3 RenderSingleton::GetRayOrg(int32_t world) {
  // One value is kept for all worlds: after a question about world 0, one about a world without a
  // camera gets the answer of world 0.
  if (const Camera* camera = GetCamera(world)) m_vRayOrg = camera->transform().localPosition();
  return m_vRayOrg;
}

bool RenderSingleton::AppendRenderObject(SceneObject*, int32_t world, int32_t) const {
  if (GetCameraWorld(world)) throw AbstractMethodError();
  return false;
}
void RenderSingleton::SetShadowSize(int32_t, float) { LDebug::Error("the size of shadows can't be set yet"); }

Camera* RenderSingleton::GetCurActiveSceneCamera() {
  // Falls back to the main camera when none is set, and remembers it.
  if (!m_curActiveSceneCam) m_curActiveSceneCam = GetMainCamera();
  return m_curActiveSceneCam.get();
}
Camera* RenderSingleton::GetCameraOfLayer(int32_t layer) {
  const eWorldType world = CullLayerDefine::LayerID2World(layer);
  // Layers of the main world are seen by the active scene camera, which may be a cutscene's and
  // not the main one.
  return world == eWorldType::eTrueWorld ? GetCurActiveSceneCamera() : GetCamera(world);
}
void RenderSingleton::SetCurActiveSceneCamera(Camera* cam) {
  m_curActiveSceneCam = cam;
  // The culler has to follow, or it would go on testing against the previous camera's view.
  CameraFrustumCuller::SetCamera(cam);
}

void RenderSingleton::UpdateConfig() {
  Camera& camera = *Ref<Camera>(GetMainCamera());
  if (RenderConfig::UseOrtho) {
    camera.orthographicSize = RenderConfig::ValildVisibleHeight;
    camera.setViewport({0, 0, 1, 1});
  } else {
    camera.fieldOfView = RenderConfig::FOV;
  }
  camera.farPlane = RenderConfig::Far;
  camera.nearPlane = RenderConfig::Near;
}

void RenderSingleton::setMainMask(uint32_t mask) {
  if (Camera* camera = GetMainCamera()) camera->cullingMask = mask;
}
void RenderSingleton::CloseRender() {
  m_bRender3D = false;
  setMainMask(eWorldMask::eIgonreRayCast);
}
void RenderSingleton::OpenRender() {
  m_bRender3D = true;
  // The mask is made anew from the world's default, so one that OnlyRenderScene had set before
  // CloseRender doesn't come back.
  setMainMask(uint32_t(WorldMask::GetWorldCullMask(eWorldType::eTrueWorld)));
}
void RenderSingleton::OnlyRenderScene() { setMainMask(eWorldMask::eWater | eWorldMask::eSceneModel); }

RenderTexture* RenderSingleton::GetRenderTexture(int32_t worldType) const {
  if (const auto& world = GetCameraWorld(worldType)) return world->GetRenderTexture();
  LDebug::Warning("找不到目标cameraWorld");
  return nullptr;
}

void RenderSingleton::BlurTexture(RenderTexture& texture, int32_t times) {
  if (times < 1) return;
  if (times > 5) {
    LDebug::Warning("模糊次数px上限为5次");
    times = 1;
  }
  auto* material = create<Material>(ShaderManager::Inst()->GetShader(ShaderIds::SHADER_DOF_GUSSIAN));
  // A texture of 1024 by 512 gets a target of 512 by 256; the lower bound of 1 is for textures one
  // pixel wide or high.
  const TemporaryTarget half(std::max(1, texture.width() / 2), std::max(1, texture.height() / 2), 0, texture.format());
  while (times-- > 0) {
    // Each round goes out to the small target with an offset along x and back with one along y, so
    // the result ends in the texture itself.
    material->setVector("_Offsets", {1, 0, 0, 0});
    blit(&texture, half.get(), material);
    material->setVector("_Offsets", {0, 1, 0, 0});
    blit(half.get(), &texture, material);
  }
  destroy(material);
}

// The main camera

void RenderSingleton::SetLookAtPos(Vec3 p) {
  // Kept without the biases, so that the setters below can form the sum again when one of them
  // changes.
  m_vLookAtPos = p;
  m_vFocusPos = p + m_vFocusPosBias + m_vCameraBias + m_vCameraShakeBias;
}
void RenderSingleton::SetLookAtPosBias(Vec3 v) {
  m_vFocusPosBias = v;
  SetLookAtPos(m_vLookAtPos);
}
void RenderSingleton::SetCameraShakeBias(Vec3 v) {
  m_vCameraShakeBias = v;
  SetLookAtPos(m_vLookAtPos);
}

void RenderSingleton::UpdateMainCameraPos() {
  Transform& camera = Ref<SceneObject>(GetMainWorldScene())->transform();
  const float pitch = RenderConfig::CameraLookAngle * MathConsts::DEGREES_TO_RADIANS;
  const float yaw = RenderConfig::CameraRotateAngle * MathConsts::DEGREES_TO_RADIANS;
  // The vector away has length 1. With pitch 45 and yaw 0, ahead is (0, 0, 1) and away about (0,
  // 0.71, -0.71), so a CameraHeight of 10 puts the camera 7.1 above and 7.1 behind the focus.
  const Vec3 ahead(-std::sin(yaw), 0, std::cos(yaw)), away = Vec3(0, std::sin(pitch), 0) - ahead * std::cos(pitch);
  camera.setLocalPosition(m_vFocusPos + away * RenderConfig::CameraHeight);
  GetCameraWorld(eWorldType::eTrueWorld)->Placed();
  m_vFocusPosOffset = m_vFocusPos + m_vCameraEffectPosOffset + Vec3(0, RenderConfig::LookPosHeightOffset, 0);
  // From a pitch of about 84.3 degrees, whose sine is 0.995, the view is nearly parallel to the
  // world's up, so ahead serves as up instead.
  camera.lookAt(m_vFocusPosOffset, IsFromAbove(-away) ? ahead : Vec3(0, 1, 0));
  RenderConfig::s_vTimes = {GlobalConfig::Time(), GlobalConfig::DTime(), GlobalConfig::SinTime, GlobalConfig::CosTime};
  // Called through a copy, so the callback may replace itself while it runs.
  if (const auto callback = m_OnCameraUpdateed) callback();
}

void RenderSingleton::SetCameraBiasAndDis(const DISPLAYCAMERADATA& data) {
  m_isAway = true;
  moveTo(data, data._speed);
}

void RenderSingleton::RestoreCamera() {
  m_isAway = false;
  moveTo(home(), m_srcCmr._speed);
  // Set after moveTo, which clears it through SetCameraDistance. A move that is over at once has
  // switched m_disRun off and leaves this false.
  m_comesHome = m_disRun.on;
}

DISPLAYCAMERADATA RenderSingleton::home() const {
  using C = RenderConfig;
  // Without a default distance the present one is kept: a height of 12 with a rise of 2 gives 10.
  const float distance = C::s_fDefaultCameraDis > 0 ? C::s_fDefaultCameraDis : C::CameraHeight - m_fCameraRise;
  return {._dis = distance, ._angle = C::s_fDefaultCameraLookAngle};
}

// Another area may have another view than the one that it set out for.
void RenderSingleton::followHome() {
  if (!m_comesHome) return;
  m_dstCmr = home();
  m_fCmrDisDst = m_dstCmr._dis;
}

void RenderSingleton::moveTo(const DISPLAYCAMERADATA& target, float speed) {
  m_srcCmr = {m_vCameraBias, RenderConfig::CameraHeight, RenderConfig::CameraLookAngle, speed};
  m_dstCmr = target;
  // The way of the bias sets the time for everything: 6 units at speed 3 take 2 seconds, for angle
  // and distance too. If the bias doesn't change, the length is 0 and the move ends below at once.
  const float length = glm::distance(target._bias, m_vCameraBias) / (speed > 0 ? speed : 0.001f);
  m_biasRun = {true, 0, length};
  SetCameraDistance(target._dis, length);
  // After SetCameraDistance, which clears it.
  m_keepsSize = true;
  if (!(length > 0)) EndCameraMoves();
}

void RenderSingleton::SetCameraDistance(float dis, float time) {
  m_comesHome = m_keepsSize = false;
  m_fCmrDisSrc = distance();
  m_fCmrDisDst = dis;
  m_disRun = {true, 0, time};
}

void RenderSingleton::EndCameraMoves() {
  // First, so that a camera on its way home lands on the defaults of now.
  followHome();
  if (std::exchange(m_biasRun.on, false)) turnTo(m_dstCmr);
  if (std::exchange(m_disRun.on, false)) stepBack(m_fCmrDisDst);
  m_comesHome = false;
}

void RenderSingleton::turnTo(const DISPLAYCAMERADATA& data) {
  m_vCameraBias = data._bias;
  RenderConfig::CameraLookAngle = data._angle;
}

void RenderSingleton::stepBack(float dis) {
  setDistance(dis);
  // A move between equal distances leaves the orthographic size alone; a plain SetCameraDistance
  // sets it in any case.
  if (!m_keepsSize || m_fCmrDisSrc != m_fCmrDisDst) Ref<Camera>(GetMainCamera())->orthographicSize = dis;
}

// Without the rise. When somebody has set another one meanwhile, its change ends.
float RenderSingleton::distance() {
  // If 12 was last seen with a rise of 2 and CameraHeight is now 17, the distance becomes 15 and
  // the running change stops.
  if (std::exchange(m_fCameraHeight, RenderConfig::CameraHeight) != RenderConfig::CameraHeight) {
    m_fCmrDisNow = m_fCameraHeight - m_fCameraRise;
    m_disRun.on = false;
  }
  return m_fCmrDisNow;
}

void RenderSingleton::setDistance(float dis) {
  m_fCmrDisNow = dis;
  // Both are written together, or distance() would take this for somebody else's change.
  m_fCameraHeight = RenderConfig::CameraHeight = dis + m_fCameraRise;
}

void RenderSingleton::SetCameraRise(float units) {
  // Read while the old rise still holds; then a rise from 0 to 2 at distance 10 lifts the height
  // from 10 to 12.
  const float now = distance();
  m_fCameraRise = units;
  setDistance(now);
}

float RenderSingleton::Run::step(float dTime) {
  time += dTime;
  on = time < length;
  // The last step gives exactly 1, so a change ends on its target. A length of 0 ends at the first
  // step, without a division.
  return on ? time / length : 1;
}

void RenderSingleton::SingletonUpdate(float, float fDTime) {
  followHome();
  if (m_biasRun.on) {
    DISPLAYCAMERADATA now;
    DISPLAYCAMERADATA::SimpleLerp(m_srcCmr, m_dstCmr, now, m_biasRun.step(fDTime));
    turnTo(now);
  }
  // Asked before the test below, since a height set from outside switches m_disRun off.
  distance();
  if (m_disRun.on) stepBack(lerp(m_fCmrDisSrc, m_fCmrDisDst, m_disRun.step(fDTime)));
  m_comesHome &= m_disRun.on;
  CameraFrustumCuller::Update();
}

}  // namespace client
