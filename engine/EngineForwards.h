// EngineForwards: what the engine's managers do for scripts and tools, under one roof. EngineBridge is one. A function
// that takes and gives what scripts have is opened to them in app/ShellClasses.cpp.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "core/config/Enumerations.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "objects/engine/ObjectCallbacks.h"
#include "platform/base/delegate.h"
#include "platform/base/value.h"

namespace platform {
// Declared in their own namespace, because the same names declared inside client would be
// different types. Pointers and references to them are all this header needs, so their full
// headers stay out of it.
class Camera;
class RenderTexture;
class SceneObject;
}  // namespace platform

namespace client {

// Incomplete types are enough below, since these appear only behind pointers, references and
// shared pointers. A caller that reads or creates one must include the header that defines it.
struct CutSceneContext;
class DisplayObjectInfo;
class DPBackground;
class ELEMENTCOMBINE_SUB_DATA;
struct ELEMENT_ANIMATION_INFO_DATA;
struct ELEMENT_PLAY_INFO;
struct SoundRequest;
class ElementCombineLocation;
// Only declared, so the path functions can return a reference to it, but walking through the list
// needs the template's own header.
template <class T>
class BetterList;
// Needed by the delegate type below, which names it only inside a shared pointer, where an
// incomplete type is allowed.
class KerrowStream;
struct PickResultCollection;

using OnDynamicResourceLoaded = Delegate<void(const std::shared_ptr<KerrowStream>&)>;

// A set of static functions without data members, so no object of it is needed and copying or
// destroying one would mean nothing. Since it keeps nothing, two callers share whatever they set:
// a camera angle, a sound group's volume or a mask changed by one is changed for the other. No
// lock is taken in these functions, so they add no protection for calls from several threads.
class EngineForwards {
 public:
  // --- The main camera, and those of other worlds

  static Camera* GetMainCamera();
  static Mat4 GetCameraWorldMatByWorldType(int32_t world);
  static Vec3 GetCameraRotation(int32_t world);
  static void SetCameraBias(Vec3 vPosBias);
  static Vec3 GetCameraBias();
  // Takes a time along with the distance, where SetCameraLookAtDistance takes the distance alone
  // and changes the stored default.
  static void SetCameraDistance(float dis, float time);
  static void RestoreCamera();
  static float GetCameraLookAtDistance();
  static float GetCameraLookAtAngle();
  static float GetCameraRotateAngle();
  // These become the defaults, too, to which RestoreCamera returns.
  static void SetCameraLookAtDistance(float fDis);
  // Unlike the distance, the angle has no rise mixed into it, so the getter returns just what was
  // set.
  static void SetCameraLookAtAngle(float fAngle);
  static void SetCameraRotateAngle(float fAngle);
  static void CameraIsFollow(bool value);
  static void CameraLookAt(Vec3 pos);

  // --- Displays and picking

  static uint32_t CreateDisplayObject(DisplayObjectInfo* createinfo, int32_t useID, const Value& userData,
                                      const OnInitedDisplayObject& okcallback,
                                      const OnDestroyDisplayObject& destoryCallBack, const OnMoveEnd& moveEnd);
  static DisplayObjectVx* GetDisplayObject(uint32_t uHandle);
  static void DeleteDisplayObject(uint32_t uHandle);
  // Valid only while the manager's storage stays as it is, so use it at once and do not store it.
  static std::span<const std::shared_ptr<DisplayObjectVx>> GetAllDisplayObjectVx();
  static void SetDisplayAutoUnShield(bool on);
  static void SetDisplayUseShieldStrategy(bool on);
  static void SetVIPObject(uint32_t uHandle);
  // The result of picking already done, where RayCastPick casts a ray of its own for the point it
  // is given.
  static Value GetPickResult();
  static PickResultCollection& GetPickResultCollection();
  static Value RayCastPick(Vec3 v, eWorldType worldType);
  static void SetMousePos(Vec3 v3);
  // Where the ray through a point of the screen meets that height.
  static Vec3 RayCastGround(float groundHeight, Vec3 pos, eWorldType worldType);
  static DPBackground* GetDropItemManager();
  static int32_t GetResIDByAttachName(const std::string& attachName);

  // --- What is drawn

  static void CloseRender();
  // A plain switch as seen from here: two CloseRender calls are not matched against two of these.
  static void OpenRender();
  // The scene alone, while a view covers the figures.
  static void DisableMonsterRendering();
  // Call this after DisableMonsterRendering, and not OpenRender, since this one also shows the
  // effects again.
  static void EnableMonsterRendering();
  static RenderTexture* GetRenderTexture(int32_t worldType);
  static void BlurTexture(RenderTexture& texture, int32_t times);
  // One entry for both directions: b true opens the mask val, false closes it.
  static void OpenOrCloseObjectMask(bool b, uint32_t val);
  static void SetROVCount(uint32_t rovVal, uint32_t count);
  static void DelROVCount(uint32_t rovVal);
  static void SetDefaultShadowHeight(float fHeight);
  // Opening is a request and not a guarantee, since the quality settings can forbid shadows. There
  // is no way to learn from the call whether it took effect.
  static void SetShadow(bool bOpen, uint32_t col, float angle);
  static void Set2DShadowSize(float size);
  // Takes a raw pointer and says nothing to the caller about ownership, so do not assume the
  // object is deleted for you.
  static void Add3DUIObject(SceneObject* obj);
  static void SetTrueWorldUIRoot(SceneObject* uigo);

  // --- The developers' overlays

  static void ToggleShowOverDrawView();
  static void ToggleShowPerformance();
  static void DebugPrintDisplayInfo();
  static void ToggleShowDebugInfo(const std::string& info);

  // --- Photo stages

  static void ActivePhotoStage(int32_t id);
  // Takes the same number that ActivePhotoStage does; the stage functions below call it stageId.
  static void DeactivePhotoStage(int32_t id);
  static void PhotoUseBackground(int32_t stageId, int32_t index);
  static void PhotoSetObjectDirection(int32_t stageId, int32_t posId, float deltaAngle);
  static void PhotoSetDisplayObject(int32_t stageId, DisplayObjectVx* object1, int32_t placeid);
  // Empties by place and not by display, so the caller has to remember which placeid it used.
  static void PhotoResetDisplay(int32_t stageId, int32_t placeid);
  static void PhotoSetLayer(int32_t stageId, int32_t layer);
  static void PhotoSetStagePosition(int32_t stageId, float right, float bottom);
  static void SetPhotoStageCameraTransform(int32_t stageId, Vec3 vPos, Vec3 vDir);
  // vPos and vDir are outputs only; what they hold before the call is not read.
  static void GetPhotoStageCameraTransform(int32_t stageId, Vec3& vPos, Vec3& vDir);
  static eWorldType GetPhotoStageWorldType(int32_t id);
  static RenderTexture* GetPhotoTarget(int32_t id);
  static int32_t GetPhotoHeight(int32_t id);
  static int32_t GetPhotoWidth(int32_t id);

  // --- Effect combines

  static uint32_t CreateElementCombine(ElementCombineLocation* location, bool bAutoDestroy);
  // Takes the handle from CreateElementCombine, not an element ID. The two differ only in sign as
  // types, so the compiler will not stop a mix-up.
  static void DeleteElementCombine(uint32_t ehandle, bool toTargetState);
  static void ClearAllElementCombine(bool bInCludeUnAutoDestroy, bool toTargetState);
  static void SetElementGroupLimit(int32_t group, int32_t limitNum);
  static void ClearElementGroupLimit(int32_t group);
  // Setting a limit again is the only means here to change it, as this class does not clear item
  // limits.
  static void SetElementItemLimit(int32_t elementID, int32_t limitNum);
  static bool GetElementPlayInfo(ELEMENT_PLAY_INFO& outInfo, bool detailInfo);
  static bool GetElementResIsSafe(int32_t elementID, const ElementCombineLocation* location);
  static bool GetElementAnimationInfo(int32_t elementID, ELEMENT_ANIMATION_INFO_DATA& outInfo);
  // Check for null before use, as a pointer is the only sign this function can give that it has
  // nothing for the ID.
  static const ELEMENTCOMBINE_SUB_DATA* GetElementRefHandleInfo(int32_t elementID);

  // --- Resources and animations

  static bool HasResource(int32_t resID);
  static bool IsUIDataLoaded();
  static float GetUIDataLoadProgress();
  static void SetToughLoadUI(bool value);
  static void SetMinAnimationTime(int32_t id, float fTime);
  // The time goes to the animation events and not to the animation table, which
  // SetMinAnimationTime writes.
  static void SetMinAnimationTimeByEvent(int32_t id, float fTime);
  static void SetAnimationEndFadeRatio(float value);
  static void SetStartAnimationPercentage(int32_t id, float sTime);

  // --- Downloads and updates; VersionManager.h names the callbacks' arguments

  static void SetFileServerIP(const std::string& str);
  static void SetStopUseHttpDownLoad(bool bImpStop);
  // notify has the type OnDynamicResourceLoaded, so it gets a shared pointer to a stream and not
  // the bytes themselves.
  static bool DownDynamicResource(const std::string& strLocalCache, const std::vector<std::string>& strHttpUrl,
                                  bool bCanStop, const OnDynamicResourceLoaded& notify);
  static void CheckJiZai(const Delegate<void(bool, int32_t)>& callback);
  // The callback takes three arguments and that of CheckExtraUpdate four, so the two checks cannot
  // share a handler.
  static void CheckResUpdate(const Delegate<void(bool, int32_t, int32_t)>& callback,
                             const std::vector<std::string>& vResIDAndVersion, int32_t cdnTopVersion,
                             bool forceDownLoadResA, const Delegate<void(const std::string&)>& onError);
  // Comes without a version or a list of resources: what to fetch is not told here, but is for
  // VersionManager to know.
  static void StartResUpdate(const Delegate<void()>& onSuccess,
                             const Delegate<void(int32_t, float, int32_t, float)>& onProgress,
                             const Delegate<void(const std::string&)>& onError);
  static void CheckExtraUpdate(int32_t version, const Delegate<void(bool, int32_t, int32_t, int32_t)>& callback,
                               int32_t cdnTopVersion);
  static void StartExtraUpdate(const Delegate<void()>& onSuccess,
                               const Delegate<void(int32_t, float, int32_t, float)>& onProgress,
                               const Delegate<void(const std::string&)>& onError);
  // Pausing and restarting exist for the extra update only; the update begun by StartResUpdate has
  // no such pair in this class.
  static bool PauseExtraUpdate(std::string& errorStr);
  static bool RestartExtraUpdate(std::string& errorStr);

  // --- The device, and how much the program may do

  static void SetPhoneSafeArea(const Rect& area);
  static int32_t GetDeviceLevel();
  // A reading of the quality settings at the time of the call, so ask again rather than keep the
  // number.
  static int32_t MaxShowComplexObjectNums();
  static void SetMaxAStarDis(float dis);
  static void SetThreadPoolPriority(eWorkerThreadType poolType, ThreadPriority tp);

  // --- Sound, and the player's voice

  static bool CheckSound(const std::string& strSoundName);  // whether its bank is on the device
  // Keep the handle returned: SoundStop cannot find the sound without it.
  static int32_t SoundPlay2DNew(const SoundRequest& soundParam);
  static void SoundStop(int32_t handle, float fFadeOut, bool bEndDestroy);
  static void SoundSetGroupMute(int32_t sg, bool bMute);
  static void SoundSetGroupVolume(int32_t sg, float fValue);
  static float SoundGetGroupVolume(int32_t sg);
  static void SetSoundGroupVCAPath(int32_t sg, const std::string& path);
  static void ActiveSnapshot(const std::string& name);
  static void DeactiveSnapshot(const std::string& name);
  // This and the other voice functions throw while the sound configuration is missing, so they
  // need it loaded first.
  static void RecordVoice(int32_t iRecordSec, int32_t channels, int32_t frequency);
  static float GetVoiceVolume();
  static std::vector<float> StopRecordVoice();
  // Channel and frequency must be those of the recording. Samples taken at 16000 a second for 2
  // seconds make 32000 per channel; played at 8000 they would last 4 seconds. A false result means
  // the sound collection answered 0.
  static bool PlayVoice(const std::vector<float>& arrVoice, int32_t channel, int32_t frequency, float playVolume,
                        const Delegate<void()>& onStop);
  static void StopVoice();

  // --- Videos; none of them loops, and handle 0 is the latest

  static uint32_t VideoPlay(int32_t iRsId, const Delegate<void(EngineObject&)>& onEnd, bool atOnce);
  // Takes the handle that VideoPlay returned, or 0.
  static void VidePause(uint32_t uHandle);
  static void VideResume(uint32_t uHandle);
  static void VideStop(uint32_t uHandle);
  static bool VideoGetMute(uint32_t uHandle);
  // The flag comes before the handle, though VideoGetMute and the pausing functions begin with the
  // handle. Arguments in the wrong order compile without an error, so check the order at each
  // call.
  static void VideoSetMute(bool bMute, uint32_t uHandle);
  static float VideoGetVolume(uint32_t uHandle);
  // Here, too, the value comes first and the handle second.
  static void VideoSetVolume(float fVolume, uint32_t uHandle);

  // --- Maps

  static bool UnloadCurrentScene();
  // Asks about one scene by its ID, while the progress functions take no ID.
  static bool IsLoaded(int32_t iSceneID);
  static float GetLoadProgress(bool needResourcesLoaded);
  static float GetMapResourcePercent();
  static void AddOnSceneInitCallback(const Delegate<void()>& init);
  // Whoever is about to be destroyed should remove its callback first, or the event would go on
  // holding a delegate to it.
  static void RemoveOnSceneInitCallback(const Delegate<void()>& init);
  static float GetTerrainHeight(eWorldType world, float x, float z);
  static bool RayMap(float mouseX, float mouseY, Vec3& posw, Rect& worldrect);
  // These two share one list, which the next call overwrites.
  static const BetterList<Vec3>& GetPath(float x0, float y0, float x1, float y1);
  // A caller that needs both routes copies the first list before it asks for the second.
  static const BetterList<Vec3>& GetLimitedAStarPath(float x0, float y0, float x1, float y1, int32_t step);
  static void UseLogicCheck(bool status);
  static void UseDynamicBlock(int32_t blockID);
  static void ClearDynamicBlock();

  // --- Accepted, and without effect

  static void SwitchSceneGroup(int32_t);
  static void ClearSceneGroup();
  static void UseCustomCamera();
  // Does nothing, like the rest of this group, so a change of size has to reach the managers in
  // another way.
  static void OnResize();
  static void OnCreateRenderObject();
  static void OnDestroyRenderObject();
  static void OnAttachRenderObject();
  static void OnDetachRenderObject();
  static void SwitchGameInput(bool);
  static void SetListenerView();
  static void SetListenerFrameEnd();
  static void _PerformanceInfo();
  // Gives an empty Value, so a caller must not expect a view in it.
  static Value GetEngineView();

  // --- Cutscenes

  static void ActiveCutScenes(const std::string& cutName, std::shared_ptr<CutSceneContext> context);
  static int32_t ActiveCutSceneResult();
  // The context is a shared pointer taken by value: pass a copy to go on using it, or move it in
  // to give it up.
  static void JumpToCut(const std::string& cutName, std::shared_ptr<CutSceneContext> context);
  // Names the cut that is to follow; StopCutScene takes a flag that says whether to stop this one,
  // too.
  static void SetSucceedingCut(const std::string& cutName, std::shared_ptr<CutSceneContext> context);
  static void StopCutScene(bool bStopSucceedingCut);
  static void PauseCutScene();
  static void ResumeCutScene();
  static bool IsInCutSceneMode();
  static void LoadCutSceneResource(const std::string& cutName, int32_t callbackID,
                                   const Delegate<void(const std::string&, int32_t)>& onResLoaded);
  // Takes one callbackID for the whole list, so the name in the delegate is what can tell the cuts
  // apart.
  static void LoadCutSceneListResource(const std::vector<std::string>& cutNames, int32_t callbackID,
                                       const Delegate<void(const std::string&, int32_t)>& onResLoaded);
  static void DestoryCutSceneResource(const std::string& cutName);
  // The counterpart of LoadCutSceneListResource, and it takes the names again, so the caller keeps
  // its list until then.
  static void DestoryCutSceneListResource(const std::vector<std::string>& cutNames);
};

}  // namespace client
