// The weather in the world: up to four kinds at once, each as four objects of particles above the four blocks of ground
// that lie nearest to the focus.
#pragma once

#include <array>
#include <memory>

#include "platform/base/delegate.h"
#include "scene/environment/Blend.h"
#include "scene/environment/EnvironmentFile.h"

namespace client {

using WeatherPlaces = std::array<Vec3, 4>;

// The four blocks. One that is still needed keeps its number, so that its rain doesn't jump.
class WeatherBlocks {
 public:
  static constexpr float c_nEnvBlock = 10;

  // A bit for each one that has moved; none when all is as it was. They take the height when the focus enters a block.
  std::optional<uint32_t> Update(Vec2 focus, float height);
  WeatherPlaces middles() const;

 private:
  std::array<std::optional<glm::ivec2>, 4> m_blocks;
  std::optional<glm::ivec2> m_block;  // of the focus
  glm::ivec2 m_side;                  // towards which that lies
  float m_height = 0;
};

class EnvironmentWorldWeatherController {
 public:
  static constexpr size_t c_nMaxEnvironmentNum = 4;
  EnvironmentWorldWeatherController();
  ~EnvironmentWorldWeatherController();

  // The weathers of a set, one by one, and its end. Each fades in as the one that had its turn before fades out; those
  // that nothing takes the place of end at once.
  void ApplyEnvironment(const EnvironmentWorldWeather& weather, float time);
  void EndApply();
  // True when the places have changed.
  bool Update(Vec2 focus, float height, float time);
  WeatherPlaces places() const { return m_blocks.middles(); }

 private:
  class Weather;
  struct Slot {
    std::unique_ptr<Weather> active, last;
  };
  std::array<Slot, c_nMaxEnvironmentNum> m_slots;
  size_t m_count = 0;
  WeatherBlocks m_blocks;
  Blend m_blend;
};

}  // namespace client
