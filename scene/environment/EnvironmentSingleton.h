// EnvironmentSingleton: gives each zone of a map its weather and its camera, and blends from one to the next as the
// focus moves. The facade doesn't make it; a game that wants it does:
//
//   engine.AddSingleton(&environment);             // it loads the resource "environment" when the engine is ready
//   environment.ApplyEnvironment(mapId);           // with each map, once that file has come
#pragma once

#include "core/frame/Singleton.h"
#include "scene/environment/ScreenWeather.h"
#include "scene/environment/WorldWeather.h"

namespace client {

class KerrowStream;
class Resource;

class EnvironmentSingleton : public SingletonOf<EnvironmentSingleton> {
 public:
  EnvironmentSingleton()
      : SingletonOf(true, eSingletonInitDeclare::eEnvironmentSingleton, eSingletonDeclare::eEnvironmentSingleton) {}

  // Takes an EnvironmentFile in place of the one it has. False, with a log line, for a damaged one.
  bool Load(KerrowStream& stream);
  bool IsLoaded() const { return m_file.has_value(); }

  // By a map's name or number. With one that the file lacks everything stands still as it is.
  void ApplyEnvironment(const std::string& envName);
  void ApplyEnvironment(int32_t envID);
  // These effects in place of the present ones, until the focus gets into another zone.
  void ApplyEffects(const EffectNames& names);
  // Told where the particles of the weather are, when that changes.
  Delegate<void(const WeatherPlaces&)> WeatherPosUpdate;

  void InitSingleton() override;
  void OnEngineInitedAndProLoadResLoaded() override;
  void SingletonUpdate(float fTime, float fDTime) override;
  void UnInitSingleton() override;

 private:
  class EnvironmentCameraController {
   public:
    void ApplyEnvironment(const EnvironmentCamera& camera, float time);
    void EndApply() { m_applied = false; }
    void Update(float time);

   private:
    Fading<Vec3> m_view{{45, -45, 9}};  // look and rotate angle, height
    Blend m_blend;
    bool m_applied = false;
  };
  struct Controllers {
    EnvironmentWorldWeatherController world;
    EnvironmentScreenWeatherController screen;
    EnvironmentCameraController camera;
  };

  std::shared_ptr<Resource> m_resource;
  std::optional<EnvironmentFile> m_file;
  std::unique_ptr<Controllers> m_controllers;  // once the engine is ready
  std::optional<SceneEnvironment> m_eActiveSceneEnvironment;
  std::optional<int32_t> m_nActiveIndex;  // the zone whose effects were applied
  bool bApply = false;
};

}  // namespace client
