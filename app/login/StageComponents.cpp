/*
 * Reports a figure's clips, moves the endless scenery and switches off shadow passes. Clip events
 * reach CreateRoleAniEnvent, which asks its animator for the current clip and hands the name to
 * OriginSceneManager. LoginSceneCtrl settles its pieces and their length once, on creation, and
 * moves them in every update.
 */
#include "app/login/StageComponents.h"

#include "app/login/OriginSceneManager.h"
#include "platform/app/time.h"
#include "platform/object/find.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

// nullptr without an animator or a current clip; the event is then dropped.
static const AnimationClip* playingClip(const Ref<Animator>& animator) {
  return animator ? animator->now().clip : nullptr;
}

void CreateRoleAniEnvent::OnAniStart() {
  if (const AnimationClip* clip = playingClip(animator)) OriginSceneManager::GetIns().StateEnter(clip->name());
}

void CreateRoleAniEnvent::OnAniEnd() {
  if (const AnimationClip* clip = playingClip(animator)) OriginSceneManager::GetIns().StateExit(clip->name());
}

void CreateRoleAniEnvent::describe(ClassOf<CreateRoleAniEnvent>& c) {
  using E = CreateRoleAniEnvent;
  c.name("CreateRoleAniEnvent").base<Component>().open("animator", &E::animator);
  c.msg("OnAniStart", &E::OnAniStart).msg("OnAniEnd", &E::OnAniEnd);
}

void LoginSceneCtrl::onCreated() {
  if (!firScene) firScene = findActive("firScene");
  if (!secScene) secScene = findActive("secScene");
  // Takes the second piece's z as the length, which fits pieces laid end to end with the first at
  // 0: a second piece at 50 gives 50.
  if (len == 0 && secScene) len = secScene->transform().position().z;
}

void LoginSceneCtrl::onUpdate() {
  if (!firScene || !secScene) return;
  for (Transform* piece : {&firScene->transform(), &secScene->transform()}) {
    const Vec3 moved = piece->position() - Vec3(0, 0, deltaTime() * speed);
    // With len 50, a piece that would pass -50 goes to 50, behind the other, which is near 0 by
    // then. The jump also sets x and y to 0, so the pieces belong on the z axis.
    piece->setPosition(moved.z < -len ? Vec3(0, 0, len) : moved);
  }
}

void LoginSceneCtrl::describe(ClassOf<LoginSceneCtrl>& c) {
  using L = LoginSceneCtrl;
  c.name("LoginSceneCtrl").base<Component>();
  c.open("firScene", &L::firScene).open("secScene", &L::secScene).open("speed", &L::speed).open("len", &L::len);
}

void LoginShadowCloser::onEnabled() {
  // Empty entries and renderers without a material are skipped. Disabling this component doesn't
  // bring the pass back.
  for (const Ref<Renderer>& renderer : _toCloseShadow)
    if (Material* material = renderer ? renderer->sharedMaterial() : nullptr) material->setPassEnabled("SHADOW", false);
}

void LoginShadowCloser::describe(ClassOf<LoginShadowCloser>& c) {
  c.name("LoginShadowCloser").base<Component>().open("_toCloseShadow", &LoginShadowCloser::_toCloseShadow);
}

void OriginCameraAdapt::describe(ClassOf<OriginCameraAdapt>& c) { c.name("OriginCameraAdapt").base<Component>(); }
void StandAct::describe(ClassOf<StandAct>& c) { c.name("StandAct").base<StateBehaviour>(); }
void CameraAttackAct::describe(ClassOf<CameraAttackAct>& c) { c.name("CameraAttackAct").base<StateBehaviour>(); }

}  // namespace client
