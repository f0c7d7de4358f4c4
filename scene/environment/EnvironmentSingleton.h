// EnvironmentSingleton: gives each zone of a map its weather and its camera, and blends from one to the next as the
// focus moves. It is there when the game has the resource "environment". Scripts ask for a map's weather when they have
// gone there, or for single effects:
//
//   local function weather(...) luaBridge.EngineBridge.CommonBridge.ReflectCallInst('EnvironmentSingleton', 'Inst', nil, ...) end
//   weather('ApplyEnvironment', 1)
//   weather('ApplyEffects', {'rain'})
//   weather('ApplyEffects', nil)                 -- none any more; the camera stays
#pragma once

#include "core/frame/Singleton.h"
#include "scene/environment/ScreenWeather.h"
#include "scene/environment/WorldWeather.h"

namespace platform {
template <class T>
class ClassOf;
}

namespace client {

class KerrowStream;
class Resource;

class EnvironmentSingleton : public SingletonOf<EnvironmentSingleton> {
 public:
  EnvironmentSingleton()
      : SingletonOf(true, eSingletonInitDeclare::eEnvironmentSingleton, eSingletonDeclare::eEnvironmentSingleton) {}

  // Takes an EnvironmentFile in place of the one it has. False, with a log line, for a damaged one, as far as it goes.
  bool Load(KerrowStream& stream);
  bool IsLoaded() const { return m_file.has_value(); }

  // By a map's name or number. With one that the file lacks the weather fades out, and the camera goes back.
  void ApplyEnvironment(const std::string& envName);
  void ApplyEnvironment(int32_t envID);
  // These effects in place of the present ones, until the focus gets into another zone. Those of a map that was only
  // just asked for come after them.
  void ApplyEffects(const EffectNames& names);
  // Told where the particles of the weather are, when that changes.
  Delegate<void(const WeatherPlaces&)> WeatherPosUpdate;

  void InitSingleton() override;
  void OnEngineInitedAndProLoadResLoaded() override;
  void SingletonUpdate(float fTime, float fDTime) override;
  void UnInitSingleton() override;
  static void describe(ClassOf<EnvironmentSingleton>& c);

 private:
  class EnvironmentCameraController {
   public:
    void ApplyEnvironment(const EnvironmentCamera& camera, float time);
    void EndApply() { m_applied = false; }
    // Back to the map's own view.
    void GoHome(float time);
    // Another one has come, with a view of its own, which begins at the usual distance.
    void OnMapSetsCamera();
    void Update(float time);

   private:
    void go(Vec3 view, float time, float seconds);
    Fading<Vec3> m_view{{45, -45, 9}};  // look and rotate angle, height
    Blend m_blend;
    std::optional<Vec3> m_home;  // without it, once it has changed the view on this map
    bool m_applied = false, m_hasMap = false;
  };
  struct Controllers {
    EnvironmentWorldWeatherController world;
    EnvironmentScreenWeatherController screen;
    EnvironmentCameraController camera;
  };

  void OnMapSetsCamera();

  std::shared_ptr<Resource> m_resource;
  std::optional<EnvironmentFile> m_file;
  std::unique_ptr<Controllers> m_controllers;  // once the engine is ready
  std::optional<SceneEnvironment> m_eActiveSceneEnvironment;
  std::optional<int32_t> m_nActiveIndex;  // the zone whose effects were applied
  bool bApply = false;
};

}  // namespace client
