// SceneData: the light, fog and sky of a login scene, on the template of its data bundle.
#pragma once

#include "core/Platform.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/object/component.h"

namespace client {

class SceneData final : public Component {
 public:
  // To the render settings, and from them.
  void ApplyData();
  void SerilizeData();
  // They are still as it has them.
  bool IsApplied();

  static void describe(ClassOf<SceneData>& c);

 private:
  template <class F>
  void eachSetting(F pair);

  Ref<Material> _skybox;
  Ref<Texture> _cubeMap;
  bool _fog = false;
  Color _ambientColor, _ambientEquatorColor, _ambientGroundColor;
  float _ambientIntensity = 1;
  Color _fogColor;
  float _fogDensity = 0, _fogEndDistance = 300, _fogStartDistance = 0;
  FogMode _fogMode = FogMode::Linear;
  AmbientMode _ambientMode = AmbientMode::Sky;
};

}  // namespace client
