// SceneLighting: the lamps and the sky of a 3D scene, from its building until its end.
#pragma once

#include "scene/maps/HeldResource.h"

namespace client {

class SceneCfg3D;

class SceneLighting {
 public:
  // The file must outlive it.
  explicit SceneLighting(const SceneCfg3D& file);
  SceneLighting(const SceneLighting&) = delete;
  ~SceneLighting();

  // Each frame: puts up the sky once it has come.
  void Update();

 private:
  void _AddLights();
  void _UseSkybox();

  const SceneCfg3D& m_file;
  int32_t m_nPointLightNum = 0;
  HeldResource m_sky;
  bool m_skyWaits = false;
};

}  // namespace client
