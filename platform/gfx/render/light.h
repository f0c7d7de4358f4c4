// Light: shines on shaders with the switch LIT. Each object takes the first directional light and the four nearest
// point lights whose mask has its layer.
#pragma once

#include "platform/base/math.h"
#include "platform/object/component.h"

namespace platform {

enum class LightType : int32_t { Directional = 1, Point = 2 };

class Light final : public Component {
 public:
  LightType type = LightType::Point;
  Color color = Color::white();
  float intensity = 1;
  float range = 10;     // point lights
  uint32_t mask = ~0u;  // a bit a layer; 0 lights nothing
  // Stored without effect.
  float bounceIntensity = 1;
  int shadows = 0;

  // Lights that are switched on, in order of creation.
  static const std::vector<Light*>& all();

  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<Light>& c);
};

}  // namespace platform
