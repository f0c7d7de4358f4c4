#include "render/BillBoardBehaviour.h"

#include "core/Classes.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"

namespace client {

void BillBoardBehaviour::describe(ClassOf<BillBoardBehaviour>& c) {
  c.name("Varnel.RenderSystem.BillBoardBehaviour").base<KerrowBehaviour>();
  c.order(10001);  // when the managers have placed the camera
  c.open("m_uRotAxis", &BillBoardBehaviour::m_uRotAxis);
  FOR_SCRIPTS(SetRenderCamera);
}

void BillBoardBehaviour::SetRenderCamera(Camera& cam, bool isOutCamera) {
  m_camera = &cam;
  m_bIsOutCamera = isOutCamera;
}

void BillBoardBehaviour::onEnabled() {
  m_camera = nullptr;
  m_bIsOutCamera = false;
  m_layer = object().layer();
  const RenderSingleton* render = RenderSingleton::Inst();
  if (!render) return;
  const eWorldType world = CullLayerDefine::LayerID2World(m_layer);
  m_camera = render->GetCamera(world);
  if (!m_camera) LDebug::Error("公告板脚px本异常，请先创建好该px世界相机！！", WorldType::TypeToString(world));
}

void BillBoardBehaviour::onLate() {
  if (!m_bIsOutCamera && m_layer != object().layer()) onEnabled();
  if (!m_camera || !GlobalConfig::Is3DGame()) return;
  RenderSingleton* render = RenderSingleton::Inst();
  // A cutscene that shows the map looks at it with a camera of its own.
  const bool ofMap = !m_bIsOutCamera && render && m_camera == render->GetMainCamera();
  const Transform& eye = (ofMap ? *render->GetCurActiveSceneCamera() : *m_camera).transform();
  Vec3 back = -eye.forward(), up(0, 1, 0);
  if (RenderSingleton::IsFromAbove(eye.forward())) {  // what is up in the picture lies along the ground
    if (m_uRotAxis == eBillBoardAxisType::eAxisY)
      back = -eye.up();
    else
      up = eye.up();
  }
  // Scripts may set any number.
  if (m_uRotAxis >= eBillBoardAxisType::eAxisX && m_uRotAxis <= eBillBoardAxisType::eAxisZ)
    back[m_uRotAxis - eBillBoardAxisType::eAxisX] = 0;
  transform().lookAt(transform().position() + back, up);
}

}  // namespace client
