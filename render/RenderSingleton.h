// RenderSingleton: the camera worlds, and where the main camera stands: at some distance from the point it looks at.
//
//   RenderSingleton& render = *RenderSingleton::Inst();
//   render.SetLookAtPos(hero);
//   render.UpdateMainCameraPos();                            // RenderConfig holds distance and angles
//   Camera* camera = render.GetCamera(eWorldType::eTrueWorld);
//
// What is drawn in place of missing textures lies in ErrorTex. Main thread only.
#pragma once

#include <array>
#include <memory>

#include "core/frame/Singleton.h"
#include "core/records/DISPLAYCAMERADATA.h"
#include "platform/base/delegate.h"
#include "render/CameraWorld.h"

namespace client {

class RenderSingleton : public SingletonOf<RenderSingleton> {
 public:
  RenderSingleton();

  // --- Camera worlds by their number. Numbers from 33 on throw OutOfRanceError; the main world is always there.

  // Takes the place of another one, which goes on.
  void AddCameraWorld(std::shared_ptr<CameraWorld> cworld);
  const std::shared_ptr<CameraWorld>& GetCameraWorld(int32_t world) const;
  Camera* GetCamera(int32_t world) const;
  Camera* GetMainCamera() const { return GetCamera(eWorldType::eTrueWorld); }
  SceneObject* GetMainWorldScene() const { return GetCameraWorld(eWorldType::eTrueWorld)->GetRoot(); }
  // Throws NullReference for a world without a camera.
  Mat4 _GetCameraWorldMatByWorldType(int32_t world) const { return Ref<Camera>(GetCamera(world))->cameraToWorld(); }
  Vec3 GetCameraRotationByType(int32_t type) const;  // local degrees; 0 and an error when there is none
  Vec3 GetRayOrg(int32_t world);                     // the camera's local position, or the last one that was asked for

  // An object is in a world by its culling layer alone. So AddScene only switches it, and no world takes one into a
  // list: the others throw AbstractMethodError, or answer false for a world that isn't there.
  static void AddScene(bool bActive, SceneObject& obj, int32_t world) { obj.setActive(bActive); }
  bool AppendRenderObject(SceneObject* obj, int32_t world, int32_t layer) const;
  bool InsertRenderObject(SceneObject* obj, int32_t world, int32_t layer) const {
    return AppendRenderObject(obj, world, layer);
  }
  // Scripts may still ask for these. The first two have no effect; the last logs that it has none.
  void SetWorldUIRoot(int32_t world, SceneObject* uigo) {}
  void SetShadowColor(int32_t world, uint32_t col, float angle) {}
  void SetShadowSize(int32_t world, float size);

  // Whose view decides what of the scene is loaded and drawn: the main camera's, or a cutscene's.
  Camera* GetCurActiveSceneCamera();
  // Whoever sees what lies in that layer; none when its world has no camera.
  Camera* GetCameraOfLayer(int32_t layer);
  void SetCurActiveSceneCamera(Camera* cam);

  // A map has given the main camera settings of its own.
  Event<void()> mapSetsCamera;
  // Gives the main camera the planes, the angle and the size of RenderConfig.
  void UpdateConfig();
  // 3D pictures off and on, or the scene without figures.
  void CloseRender();
  void OpenRender();
  void OnlyRenderScene();
  static inline bool m_bRender3D = true;
  // A picture of what a world's camera sees, which the caller owns; none for a world that isn't there.
  RenderTexture* GetRenderTexture(int32_t worldType) const;
  // One to five times, in place.
  static void BlurTexture(RenderTexture& texture, int32_t times);

  // --- The main camera. It moves to its new place with UpdateMainCameraPos.

  void UpdateMainCameraPos();
  // Whether this direction leads down so steeply that the world's up no longer tells what is up in the picture.
  static bool IsFromAbove(Vec3 forward) { return forward.y < -0.995f; }
  // Called each time that it has moved.
  void _SetCameraUpdateed(Delegate<void()> callback) { m_OnCameraUpdateed = std::move(callback); }
  void SetLookAtPos(Vec3 p);
  void SetLookAtPosXZ(float x, float z) { m_vFocusPos = {x, 0, z}; }
  // Offsets of the point that it looks at: of the game, of a move, and of a shake.
  void SetLookAtPosBias(Vec3 v);
  void SetLookAtHeightBias(float h) { SetLookAtPosBias({0, h, 0}); }
  Vec3 GetLookAtPosBias() const { return m_vFocusPosBias; }
  float GetLookAtHeightBias() const { return m_vFocusPosBias.y; }
  void SetCameraBias(Vec3 v) { m_vCameraBias = v; }  // counts from the next SetLookAtPos
  Vec3 GetCameraBias() const { return m_vCameraBias; }
  void SetCameraShakeBias(Vec3 v);
  Vec3 GetCameraShakeBias() const { return m_vCameraShakeBias; }
  // Turns the camera without moving it.
  void SetCameraEffectPosOffset(Vec3 v) { m_vCameraEffectPosOffset = v; }
  void SetCameraEffectPosOffsetXYZ(float x, float y, float z) { m_vCameraEffectPosOffset = {x, y, z}; }
  Vec3 GetCameraEffectPosOffset() const { return m_vCameraEffectPosOffset; }
  Vec3 FocusPosOffset() const { return m_vFocusPosOffset; }  // where it looks

  // Changes bias, distance and angle, as fast as the bias moves; and back to the defaults.
  void SetCameraBiasAndDis(const DISPLAYCAMERADATA& data);
  void RestoreCamera();
  // Changes the distance alone, in that many seconds. Of two changes the later one counts.
  void SetCameraDistance(float dis, float time);
  // For a while so much is added to CameraHeight, whatever that is. Who sets it anew adds what it has risen.
  void SetCameraRise(float units);
  float GetCameraRise() const { return m_fCameraRise; }
  // What is on its way is there at once.
  void EndCameraMoves();
  bool IsCameraAway() const { return m_isAway; }  // it hasn't been restored since it was moved
  bool IsCameraHome() const { return !m_isAway && !m_comesHome; }

  void InitSingleton() override;
  void UnInitSingleton() override;
  void SingletonUpdate(float fTime, float fDTime) override;
  void PrepareRender() override;
  void OnEngineInitedAndProLoadResLoaded() override { m_bStage3DOK = true; }

 private:
  DISPLAYCAMERADATA home() const;
  void followHome();
  void moveTo(const DISPLAYCAMERADATA& target, float speed);
  void turnTo(const DISPLAYCAMERADATA& data);
  void stepBack(float dis);
  float distance();
  void setDistance(float dis);
  void setMainMask(uint32_t mask);

  std::array<std::shared_ptr<CameraWorld>, eWorldType::eMaxWorld> m_vCameras;
  Ref<Camera> m_curActiveSceneCam;
  bool m_bStage3DOK = false;  // the engine has started
  Vec3 m_vRayOrg;
  Delegate<void()> m_OnCameraUpdateed;

  Vec3 m_vLookAtPos;
  Vec3 m_vFocusPosBias{0, 0.986f, 0}, m_vCameraBias, m_vCameraShakeBias;
  Vec3 m_vFocusPos;  // the sum of these four
  Vec3 m_vCameraEffectPosOffset, m_vFocusPosOffset;

  // Running changes: from, to, seconds since the start and in all.
  struct Run {
    bool on = false;
    float time = 0, length = 0;
    // How far it is, from 0 to 1; ends there.
    float step(float dTime);
  };
  Run m_biasRun, m_disRun;
  DISPLAYCAMERADATA m_srcCmr, m_dstCmr;
  float m_fCmrDisSrc = 0, m_fCmrDisDst = 0, m_fCmrDisNow = 0;  // without the rise
  float m_fCameraRise = 0, m_fCameraHeight = 0;                // RenderConfig's, as it was last seen
  bool m_isAway = false, m_comesHome = false;
  bool m_keepsSize = false;  // a move that keeps the distance leaves an orthographic camera the map's size
};

}  // namespace client
