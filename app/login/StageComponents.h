// The small components that login scenes carry beside their ActionController.
#pragma once

#include <vector>

#include "core/Platform.h"
#include "platform/gfx/anim/animator.h"
#include "platform/gfx/render/renderer.h"

namespace client {

// On a figure: its clips call these two by their events, and the scripts hear the clip's name.
class CreateRoleAniEnvent final : public Component {
 public:
  Ref<Animator> animator;
  void OnAniStart();
  void OnAniEnd();
  static void describe(ClassOf<CreateRoleAniEnvent>& c);
};

// Scenery that passes for ever: two pieces move along -z, and the one that is through goes behind the other.
class LoginSceneCtrl final : public Component {
 public:
  Ref<SceneObject> firScene, secScene;  // none: the objects of these names
  float speed = 1;
  float len = 0;  // of a piece; 0: where the second begins

  void onCreated() override;
  void onUpdate() override;
  static void describe(ClassOf<LoginSceneCtrl>& c);
};

// Takes the shadow from these renderers' materials, for all who share them.
class LoginShadowCloser final : public Component {
 public:
  std::vector<Ref<Renderer>> _toCloseShadow;
  void onEnabled() override;
  static void describe(ClassOf<LoginShadowCloser>& c);
};

// Stored scenes and controllers name these three, which do nothing.
class OriginCameraAdapt final : public Component {
 public:
  static void describe(ClassOf<OriginCameraAdapt>& c);
};
class StandAct final : public StateBehaviour {
 public:
  static void describe(ClassOf<StandAct>& c);
};
class CameraAttackAct final : public StateBehaviour {
 public:
  static void describe(ClassOf<CameraAttackAct>& c);
};

}  // namespace client
