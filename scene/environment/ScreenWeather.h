// The weather on the screen: up to four pictures over the main camera's view, which scroll or play their frames.
#pragma once

#include <array>
#include <memory>

#include "platform/object/ref.h"
#include "scene/environment/Blend.h"
#include "scene/environment/EnvironmentFile.h"

namespace platform {
class SceneObject;
}

namespace client {

class EnvironmentScreenWeatherController {
 public:
  static constexpr size_t c_nMaxEnvironmentNum = 4;
  EnvironmentScreenWeatherController();
  ~EnvironmentScreenWeatherController();

  // The pictures of a set, one by one, and its end. Each fades in as the one that had its turn before fades out; a set
  // without any fades all out twice as fast.
  void ApplyEnvironment(const EnvironmentScreenWeather& weather, float time);
  void EndApply(float time);
  // The picture of this turn covers the whole screen instead of the place that its weather names.
  void SetScrollScreenFull(size_t slot);
  void Update(Vec2 focus, float height, float time, float dTime);

 private:
  class Overlay;
  struct Slot {
    std::unique_ptr<Overlay> incoming, outgoing;
    void Unset();
  };
  Ref<SceneObject> m_root;
  std::array<Slot, c_nMaxEnvironmentNum> m_slots;
  size_t m_count = 0;
  Blend m_blend;
  float m_fChangeTime = 0;  // of the latest picture
};

}  // namespace client
