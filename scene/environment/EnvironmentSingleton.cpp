/*
 * Turns the environment file into running weather and camera views. The resource hands its stream
 * to Load, which fills m_file; ApplyEnvironment picks a map's zones from it, and SingletonUpdate
 * looks up the zone of the focus and calls ApplyEffects when it changes. The effects go to three
 * controllers, which exist from OnEngineInitedAndProLoadResLoaded to UnInitSingleton; without them
 * nothing is applied. The camera controller shares the default angles and distance in RenderConfig
 * with the player's settings, and compares them with its own goal to tell whose they are.
 */
#include "scene/environment/EnvironmentSingleton.h"

#include "core/Classes.h"
#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "platform/base/log.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"
#include "resources/ResourceSingleton.h"
#include "scene/SceneSingleton.h"
#include "scene/blocks/BlockIO.h"
#include "scene/maps/MapCsv.h"

namespace client {

namespace {

class EnvironmentResource final : public Resource {
 public:
  using Resource::Resource;
  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return m_read; }

 protected:
  // What is read lives in the singleton; this resource just remembers whether that worked.
  // Destroying it clears the flag and leaves the singleton's file as it is.
  bool _LoadByCustom() override {
    EnvironmentSingleton* environment = EnvironmentSingleton::Inst();
    return m_read = environment && GetStream() && environment->Load(*GetStream());
  }
  void _DestoryRes() override { m_read = false; }

 private:
  bool m_read = false;
};

}  // namespace

void EnvironmentSingleton::describe(ClassOf<EnvironmentSingleton>& c) {
  using E = EnvironmentSingleton;
  c.name("EnvironmentSingleton").open("Inst", &E::Inst);
  c.msg("ApplyEnvironment", static_cast<void (E::*)(int32_t)>(&E::ApplyEnvironment));
  c.msg("ApplyEffects", &E::ApplyEffects);
  FOR_SCRIPTS(IsLoaded);
}

// Its life

void EnvironmentSingleton::InitSingleton() {
  ResourceSingleton::Inst()->RegManager<EnvironmentResource>(eResType::eEnvironment, "environment",
                                                             ResourceManager::kKeep);
  if (RenderSingleton* render = RenderSingleton::Inst())  // tools read the weather without one
    render->mapSetsCamera.add(bind<&EnvironmentSingleton::OnMapSetsCamera>(this));
}

void EnvironmentSingleton::OnEngineInitedAndProLoadResLoaded() {
  if (!m_controllers) m_controllers = std::make_unique<Controllers>();
  if (!m_resource) m_resource = ResourceSingleton::Inst()->LoadResourceByID(DataConfig::s_EnvID, {}, 1);
}

void EnvironmentSingleton::UnInitSingleton() {
  m_controllers.reset();
  if (RenderSingleton* render = RenderSingleton::Inst())
    render->mapSetsCamera.remove(bind<&EnvironmentSingleton::OnMapSetsCamera>(this));
  if (m_resource && ResourceSingleton::Inst()) ResourceSingleton::Inst()->UnLoadResource(m_resource);
  m_resource = nullptr;
}

bool EnvironmentSingleton::Load(KerrowStream& stream) {
  try {
    BlockIO io = BlockIO::Reader(stream);
    // The old file is dropped before reading starts. After a failure m_file still holds what came
    // before the damage, though the result is false.
    m_file.emplace().Layout(io);
    return true;
  } catch (const std::exception& e) {
    logException("reading the environment", e);
    return false;
  }
}

void EnvironmentSingleton::OnMapSetsCamera() {
  if (m_controllers) m_controllers->camera.OnMapSetsCamera();
  m_nActiveIndex.reset();  // its zone's view comes after its own
}

// What is wanted

void EnvironmentSingleton::ApplyEnvironment(const std::string& envName) {
  // For a known map nothing is applied yet: the emptied m_nActiveIndex equals no zone, not even
  // -1, so the next SingletonUpdate applies the effects of wherever the focus is.
  bApply = m_file && m_file->m_dAllSceneEnvironment.contains(envName);
  m_eActiveSceneEnvironment = bApply ? std::optional(m_file->m_dAllSceneEnvironment.at(envName)) : std::nullopt;
  m_nActiveIndex.reset();
  if (bApply) return;
  // Ends the current effects, and with controllers sets bApply again. SingletonUpdate therefore
  // keeps running, which the camera's way home needs.
  ApplyEffects({});
  if (m_controllers) m_controllers->camera.GoHome(GlobalConfig::Time());
}

// An id without a row changes nothing; the current environment goes on.
void EnvironmentSingleton::ApplyEnvironment(int32_t envID) {
  if (const MapRow row = MapCsv::Find(envID)) ApplyEnvironment(row->strName);
}

void EnvironmentSingleton::ApplyEffects(const EffectNames& names) {
  if (!m_controllers) return;
  bApply = true;
  auto& [world, screen, camera] = *m_controllers;
  const float time = GlobalConfig::Time();
  // The last effect of each kind, by its index in the variant. With rain, a camera, rain, the
  // second rain is skipped, as no other world weather came between; with rain, snow, rain all
  // three are applied.
  std::array<const EnvironmentEffect*, std::variant_size_v<EnvironmentEffect>> last{};
  for (const std::string& name : names) {
    if (!m_file || !m_file->m_dEnvironmentEffects.contains(name)) {
      LDebug::Error("没有找到名为" + name + "环境效果");
      continue;
    }
    const EnvironmentEffect* effect = &m_file->m_dEnvironmentEffects.at(name);
    if (std::exchange(last[effect->index()], effect) == effect) continue;  // of its kind it was the last one
    if (const auto* one = std::get_if<EnvironmentWorldWeather>(effect)) world.ApplyEnvironment(*one, time);
    if (const auto* one = std::get_if<EnvironmentScreenWeather>(effect)) screen.ApplyEnvironment(*one, time);
    if (const auto* one = std::get_if<EnvironmentCamera>(effect)) camera.ApplyEnvironment(*one, time);
  }
  // Reached for an empty list too, which is how ApplyEnvironment ends the effects of the map
  // before.
  world.EndApply();
  screen.EndApply(time);
  camera.EndApply();
  if (WeatherPosUpdate) WeatherPosUpdate(world.places());
}

void EnvironmentSingleton::SingletonUpdate(float fTime, float fDTime) {
  if (!bApply || !m_controllers) return;
  const Vec3 focus = SceneSingleton::Inst()->GetFocusPoint();
  const Vec2 at(focus.x, focus.z);
  // Outside all zones ZoneAt gives -1, which is remembered like a zone, so the default effects are
  // applied once and not in each frame.
  if (m_eActiveSceneEnvironment)
    if (const int32_t zone = m_eActiveSceneEnvironment->ZoneAt(at); m_nActiveIndex != zone) {
      ApplyEffects(m_eActiveSceneEnvironment->EffectsOf(zone));
      m_nActiveIndex = zone;
    }
  const float height = Ref<Camera>(RenderSingleton::Inst()->GetMainCamera())->transform().localPosition().y;
  const bool moved = m_controllers->world.Update(at, height, fTime);
  m_controllers->screen.Update(at, height, fTime, fDTime);
  m_controllers->camera.Update(fTime);
  if (moved && WeatherPosUpdate) WeatherPosUpdate(m_controllers->world.places());
}

// The camera

void EnvironmentSingleton::EnvironmentCameraController::ApplyEnvironment(const EnvironmentCamera& camera, float time) {
  const Vec3 view(camera.CameraLookAngle, camera.CameraRotateAngle, camera.CameraHeight);
  // This view is already the goal; going on would start its fade afresh.
  if (m_home && view == m_view.to) return;
  if (std::exchange(m_applied, true)) return LDebug::Error("环境数据出错，摄影机环境效果不能应用超过一份数据");
  go(view, time, camera.EffectChangeTime);
}

void EnvironmentSingleton::EnvironmentCameraController::GoHome(float time) {
  if (m_home && *m_home != m_view.to) go(Vec3(*m_home), time, EnvironmentCamera().EffectChangeTime);
}

void EnvironmentSingleton::EnvironmentCameraController::go(Vec3 view, float time, float seconds) {
  using C = RenderConfig;
  // Views hold look angle, rotation and distance as x, y and z. The distance is without the
  // camera's rise, which Update adds again.
  const Vec3 now(C::CameraLookAngle, C::CameraRotateAngle, C::CameraHeight - RenderSingleton::Inst()->GetCameraRise());
  // What the player has set meanwhile is his.
  const Vec3 usual(C::s_fDefaultCameraLookAngle, C::s_fDefaultCameraRotate,
                   C::s_fDefaultCameraDis > 0 ? C::s_fDefaultCameraDis : now.z);
  if (!m_home) m_home = usual;
  // A default that differs from the last goal was set by someone else and becomes the new home.
  // With home 9 and last goal 12, a default of 12 leaves home at 9, while one of 10 makes it 10.
  for (int i = 0; i < 3; ++i)
    if (usual[i] != m_view.to[i]) (*m_home)[i] = usual[i];
  // Whoever has brought the camera near, for a talk, sends it back to these.
  C::s_fDefaultCameraLookAngle = view.x;
  C::s_fDefaultCameraRotate = view.y;
  C::s_fDefaultCameraDis = view.z;
  // Must come before FadeTo, which starts from now. Until a map has set the camera, the fade
  // starts from the controller's own last view instead.
  if (m_hasMap) m_view.now = now;
  m_view.FadeTo(view);
  m_blend.Start(time, seconds);
}

void EnvironmentSingleton::EnvironmentCameraController::OnMapSetsCamera() {
  m_hasMap = true;
  m_blend.Stop();
  // Home is forgotten, so the next change takes it from the defaults of that moment. Of the old
  // home just the distance is put back below.
  const std::optional<Vec3> home = std::exchange(m_home, std::nullopt);
  float& distance = RenderConfig::s_fDefaultCameraDis;
  if (!home || (distance != m_view.now.z && distance != m_view.to.z)) return;  // the player has set his own
  distance = home->z;
  if (RenderSingleton::Inst()->IsCameraAway()) return;
  RenderConfig::CameraHeight = distance + RenderSingleton::Inst()->GetCameraRise();
  RenderSingleton::Inst()->UpdateMainCameraPos();
}

void EnvironmentSingleton::EnvironmentCameraController::Update(float time) {
  const std::optional<float> progress = m_blend.Update(time);
  if (!progress) return;
  // Whoever leads it away leads it back to the new angle and distance.
  if (!RenderSingleton::Inst()->IsCameraHome()) m_view.from.x = m_view.to.x, m_view.from.z = m_view.to.z;
  // The step is taken even if parts of it go unused. Rotation is written wherever the camera is,
  // look angle and height only while it is home. Halfway from 9 to 12 with a rise of 1, the height
  // becomes 11.5.
  const Vec3 view = m_view.Step(*progress), &to = m_view.to;
  // What the player sets meanwhile stays.
  using C = RenderConfig;
  if (C::s_fDefaultCameraRotate == to.y) C::CameraRotateAngle = view.y;
  if (!RenderSingleton::Inst()->IsCameraHome()) return;
  if (C::s_fDefaultCameraLookAngle == to.x) C::CameraLookAngle = view.x;
  if (C::s_fDefaultCameraDis == to.z) C::CameraHeight = view.z + RenderSingleton::Inst()->GetCameraRise();
}

}  // namespace client
