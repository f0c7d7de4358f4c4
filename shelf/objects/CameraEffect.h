// CameraEffect: effects that stand ten units in front of a camera, switched on and off by their resource.
#pragma once

#include "platform/base/ordered_map.h"
#include "platform/object/scene_object.h"
#include "resources/Resource.h"

namespace client {

class CameraEffect final : public LeakTracker {
 public:
  explicit CameraEffect(SceneObject& camObj) : m_camRoot(&camObj) {}
  ~CameraEffect() override { Destroy(); }

  // It appears when it has loaded.
  void ActiveCameraEffect(bool bIsActive, int32_t nResourceID);
  // Switches all off.
  void Destroy() override;

 private:
  struct Shown {
    ResourcePtr res;
    Ref<SceneObject> node;  // none while it loads
  };
  void _CreateCameraEffect(int32_t nResourceID);
  void _DeleteCameraEffect(int32_t nResourceID);
  void OnEffectLoaded(const ResourcePtr& res);

  Ref<SceneObject> m_camRoot;
  OrderedMap<int32_t, Shown> m_listCameraEffectNodes;
};

}  // namespace client
