// BillBoardBehaviour: turns its object towards the camera of the world in which it lies.
#pragma once

#include "components/KerrowBehaviour.h"
#include "core/config/Enumerations.h"

namespace platform {
class Camera;
}

namespace client {

class BillBoardBehaviour final : public KerrowBehaviour {
 public:
  // Any, or the axis along which it doesn't turn towards the camera.
  eBillBoardAxisType m_uRotAxis = eBillBoardAxisType::eAxisAny;

  // Faces this camera. Unless it comes from outside, another one follows when the object changes its layer.
  void SetRenderCamera(Camera& cam, bool isOutCamera);

  void onEnabled() override;
  void onLate() override;
  int32_t GetTrueType() const override { return eOutterBehaviour::eBillBoardBehaviour; }
  static void describe(ClassOf<BillBoardBehaviour>& c);

 private:
  Ref<Camera> m_camera;
  int32_t m_layer = 0;  // when the camera was chosen
  bool m_bIsOutCamera = false;
};

}  // namespace client
