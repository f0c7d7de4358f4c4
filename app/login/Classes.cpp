/*
 * Enters the login scenes' components, state behaviours and manager in the class registry, each
 * under the name its describe function sets; a class that stored scenes name needs its line here.
 */
#include "app/login/ActionController.h"
#include "app/login/OriginSceneManager.h"
#include "app/login/SceneData.h"
#include "app/login/StageComponents.h"
#include "platform/registry/registry.h"

namespace client {

void registerLoginClasses() {
  registerClass<ActionController>();
  registerClass<CameraAttackAct>();
  registerClass<CreateRoleAniEnvent>();
  registerClass<LoginSceneCtrl>();
  registerClass<LoginShadowCloser>();
  registerClass<OriginCameraAdapt>();
  registerClass<OriginSceneManager>();
  registerClass<SceneData>();
  registerClass<StandAct>();
}

}  // namespace client
