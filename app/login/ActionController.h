// ActionController: runs the stage of a login scene, with which its references are stored. Scripts reach it through
// OriginSceneManager.
//
// Of the stage's two roots one is shown. Below the one for creating a role stand the figures, hidden until their key is
// selected; the other is an empty set, into which scripts put displays. Taps don't pick those, as the world's camera
// looks elsewhere, so a view needs buttons over them; and below quality 2 they cast a shadow only after
// `ForceSetShadowModel` with 1, called by name. A figure that gives way is moved aside, so the clip with which it
// enters must tell its place; and it keeps its parameters, so scripts set `playState` back to 0 right after each
// Select, or a state that waits for another value ends as it begins.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/gfx/anim/animator.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/light.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/routine.h"

namespace client {

// A figure of the stage.
struct OriginSceneActionVO {
  int32_t key = 0;
  Ref<Animator> animator;                        // on the figure; its child "effect" is off until a clip shows it
  std::string cameraAttackAnim, RoleAttackAnim;  // the states that its selection plays
  std::string cameraRestAnim, cameraStandAnim, RoleRestAnim, RoleStandAnim;  // only stored
  static void describe(ClassOf<OriginSceneActionVO>& c);
};

class ActionController final : public Component {
 public:
  std::vector<OriginSceneActionVO> actionVOList;
  Ref<Animator> _cameraCratePlayer;                // moves the camera; it has a state "stand"
  Ref<SceneObject> createPlayerGo, chosePlayerGo;  // the roots; their floors lie at the heights 0.64 and 0.06
  Ref<SceneObject> SceneObj;                       // the scenery
  Ref<MeshRenderer> SubPackageBg;                  // shows a publisher's picture in its place
  Ref<Light> LightGo;                              // shadows fall along its right axis
  Ref<Camera> selectRoleCamera, createRoleCamera;
  int32_t CurrentAnimatorKey = 0;  // -1: none

  // One of OriginSceneConst.
  void ChangeRoot(int32_t type);
  // The figure enters in the next frame, unless it is the selected one.
  void Select(int32_t key);
  // A state that is playing goes on.
  void PlayRoleAnima(const std::string& name);
  void PlayCameraAnim(const std::string& name);
  // A parameter of the selected figure.
  void SetIntState(int32_t stateN, const std::string& stateName);
  // The address of a picture to stand before, with a camera that holds still; "" brings the scenery back.
  void InitSubPackage(const std::string& name);
  // Stops the figures and the camera, before the scene goes.
  void Destory();

  void onCreated() override;
  void onDestroyed() override;
  static void describe(ClassOf<ActionController>& c);

 private:
  const OriginSceneActionVO* selected() const;  // nullptr without a figure
  static Routine enter(ActionController& me);
  void spareWeakDevice();
  void resetAllState();
  void prepareFigures(Vec4 shadow);
  void SetOpenShadow(Renderer& renderer, Vec4 shadow) const;
  void LoadTextureComplete(Texture2D* picture);

  int32_t _deviceLevel = 2;
  std::string subpackagename;
  Ref<Texture2D> subbg;
};

}  // namespace client
