/*
 * Passes static calls on to the engine's managers, so that callers need not know which singleton
 * does a job. Most bodies are a single call; the rest join two managers, write a static setting,
 * or turn a result into a simpler one. No state is kept here: what a setter changes lives in a
 * manager or in the config classes. The managers must exist before the functions that go through
 * Inst() are called, while those that only write static settings do not depend on them.
 */
#include "engine/EngineForwards.h"

#include "components/picking/RayTests.h"
#include "core/ShellHooks.h"
#include "core/config/EngineQualitySet.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "cutscenes/CutScenesSingleton.h"
#include "effects/combines/ElementCombineSingleton.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "objects/ObjectSingleton.h"
#include "objects/animation/AnimationEventNode.h"
#include "objects/animation/VrnAnimationEvent.h"
#include "objects/drops/DropItemHandler.h"
#include "objects/engine/GameObjectHelper.h"
#include "objects/photo/PhotoSingleton.h"
#include "objects/sound/SoundSingleton.h"
#include "objects/tables/FeatureCsv.h"
#include "objects/video/VideoSingleton.h"
#include "render/RenderSingleton.h"
#include "resources/ResourceSingleton.h"
#include "resources/download/DownLoadHelperManager.h"
#include "resources/tables/AnimationCsv.h"
#include "resources/update/VersionManager.h"
#include "scene/SceneSingleton.h"

namespace client {
namespace {

// Picking is reached through ObjectSingleton, so the mouse, ray and camera-follow calls need that
// manager to exist, too.
ObjectPicking& picking() { return ObjectSingleton::Inst()->picking(); }
// These helpers dereference Inst() at once, so the manager must exist by then. They ask again at
// each call and keep no reference, so there is nothing here to renew if a manager is replaced.
CutScenesSingleton& cuts() { return *CutScenesSingleton::Inst(); }
PhotoSingleton& photos() { return *PhotoSingleton::Inst(); }
VersionManager& versions() { return *VersionManager::Inst(); }
SoundSingleton& sounds() { return *SoundSingleton::Inst(); }
VideoSingleton& videos() { return *VideoSingleton::Inst(); }
// The collection can be null, and then the voice functions below throw instead of reaching through
// the null pointer. This holds for StopVoice and GetVoiceVolume too, so a caller that stops or
// polls the voice early must be ready for the exception. The other sound functions use sounds()
// and do not make this check.
SoundCollection& voices() {
  if (!sounds().Collection()) throw Error("the sound configuration has not loaded");
  return *sounds().Collection();
}

}  // namespace

// --- The main camera, and those of other worlds

Camera* EngineForwards::GetMainCamera() { return RenderSingleton::Inst()->GetMainCamera(); }
// The world number is handed on without a range check; the same holds for GetCameraRotation and
// GetRenderTexture.
Mat4 EngineForwards::GetCameraWorldMatByWorldType(int32_t world) {
  return RenderSingleton::Inst()->_GetCameraWorldMatByWorldType(world);
}
Vec3 EngineForwards::GetCameraRotation(int32_t world) {
  return RenderSingleton::Inst()->GetCameraRotationByType(world);
}
void EngineForwards::SetCameraBias(Vec3 vPosBias) { RenderSingleton::Inst()->SetCameraBias(vPosBias); }
Vec3 EngineForwards::GetCameraBias() { return RenderSingleton::Inst()->GetCameraBias(); }
// Distance and time go to RenderSingleton as they are; unlike in SetCameraLookAtDistance, nothing
// is written to RenderConfig here.
void EngineForwards::SetCameraDistance(float dis, float time) { RenderSingleton::Inst()->SetCameraDistance(dis, time); }
void EngineForwards::RestoreCamera() { RenderSingleton::Inst()->RestoreCamera(); }
float EngineForwards::GetCameraLookAtDistance() {
  // CameraHeight includes the rise, so it is taken off again to give the distance that
  // SetCameraLookAtDistance received. With a height of 12 and a rise of 2 the answer is 10. The
  // rise is read now, not remembered from the setter: had it grown to 3 since, with the height
  // unchanged, the answer would be 9.
  return RenderConfig::CameraHeight - RenderSingleton::Inst()->GetCameraRise();
}
// Reads the config alone, so it answers without a RenderSingleton, as does GetCameraRotateAngle.
float EngineForwards::GetCameraLookAtAngle() { return RenderConfig::CameraLookAngle; }
float EngineForwards::GetCameraRotateAngle() { return RenderConfig::CameraRotateAngle; }
void EngineForwards::SetCameraLookAtDistance(float fDis) {
  // The height is the distance plus the present rise: a distance of 10 with a rise of 2 stores 12.
  // Without the rise, GetCameraLookAtDistance would return 8, since it subtracts it.
  RenderConfig::CameraHeight = fDis + RenderSingleton::Inst()->GetCameraRise();
  // The default keeps the bare distance, 10 in that example, so it does not carry the rise of the
  // moment.
  RenderConfig::s_fDefaultCameraDis = fDis;
}
void EngineForwards::SetCameraLookAtAngle(float fAngle) {
  // The live angle and the default are written together; changing the live one alone would let
  // RestoreCamera bring back the older angle.
  RenderConfig::CameraLookAngle = fAngle;
  RenderConfig::s_fDefaultCameraLookAngle = fAngle;
}
void EngineForwards::SetCameraRotateAngle(float fAngle) {
  // Both values move together here as well. The angle is stored as given, without wrapping, so 370
  // stays 370.
  RenderConfig::CameraRotateAngle = fAngle;
  RenderConfig::s_fDefaultCameraRotate = fAngle;
}
// Following and the look-at point go to picking, not to RenderSingleton like the bias and the
// distance.
void EngineForwards::CameraIsFollow(bool value) { picking().SetCameraFollow(value); }
void EngineForwards::CameraLookAt(Vec3 pos) { picking().SetCameraLookAt(pos); }

// --- Displays and picking

uint32_t EngineForwards::CreateDisplayObject(DisplayObjectInfo* createinfo, int32_t useID, const Value& userData,
                                             const OnInitedDisplayObject& okcallback,
                                             const OnDestroyDisplayObject& destoryCallBack, const OnMoveEnd& moveEnd) {
  // The handle returned is what GetDisplayObject and DeleteDisplayObject take.
  return ObjectSingleton::Inst()->CreateDisplayObject(createinfo, useID, userData, okcallback, destoryCallBack,
                                                      moveEnd);
}
DisplayObjectVx* EngineForwards::GetDisplayObject(uint32_t uHandle) {
  // A raw pointer gives no share in the display's lifetime. Keep the handle and look the display
  // up again, rather than hold the pointer past a deletion.
  return ObjectSingleton::Inst()->GetDisplayObject(uHandle);
}
void EngineForwards::DeleteDisplayObject(uint32_t uHandle) { ObjectSingleton::Inst()->DeleteDisplayObject(uHandle); }
std::span<const std::shared_ptr<DisplayObjectVx>> EngineForwards::GetAllDisplayObjectVx() {
  // The span is a view and copies nothing. A loop that creates or deletes displays should first
  // copy the shared pointers it needs, as the storage under the span may change.
  return ObjectSingleton::Inst()->GetAllDisplayObject();
}
// A static flag, so it can be set before ObjectSingleton exists; the same goes for the shield
// strategy below.
void EngineForwards::SetDisplayAutoUnShield(bool on) { ObjectSingleton::s_bAutoUnshield = on; }
void EngineForwards::SetDisplayUseShieldStrategy(bool on) { ObjectSingleton::s_bUseShieldStrategy = on; }
// What is called VIP here is called MVP in the picking code; both names stand for the one handle.
void EngineForwards::SetVIPObject(uint32_t uHandle) { picking().SetMVPObject(uHandle); }
Value EngineForwards::GetPickResult() { return picking().GetRayObjectResult(); }
// Gives the collection by reference, where GetPickResult gives a Value, so a later pick may change
// what the caller sees through it.
PickResultCollection& EngineForwards::GetPickResultCollection() { return picking().GetPickResultCollection(); }
// Picking takes the world first and the vector second, the reverse of this function.
Value EngineForwards::RayCastPick(Vec3 v, eWorldType worldType) { return picking().RayCastPick(worldType, v); }
void EngineForwards::SetMousePos(Vec3 v3) { picking().SetMousePos(v3); }
Vec3 EngineForwards::RayCastGround(float groundHeight, Vec3 pos, eWorldType worldType) {
  // The screen point is first turned into a camera ray of the given world, and that ray is then
  // cast against groundHeight. The caller names the height and no terrain is looked up here; the
  // terrain's own height comes from GetTerrainHeight.
  return GoundRayCastProxy::Raycast(groundHeight, GameObjectHelper::CameraRayDirty(pos, worldType));
}
DPBackground* EngineForwards::GetDropItemManager() { return DropItemHandler::background(); }
int32_t EngineForwards::GetResIDByAttachName(const std::string& attachName) {
  // The name is looked up in the feature table, and the feature ID found there is what serves as
  // the resource ID.
  return FeatureCsv::Table()->GetFeatureIdByName(attachName);
}

// --- What is drawn

void EngineForwards::CloseRender() { RenderSingleton::Inst()->CloseRender(); }
void EngineForwards::OpenRender() { RenderSingleton::Inst()->OpenRender(); }
void EngineForwards::DisableMonsterRendering() {
  // Two managers have to be told: RenderSingleton is limited to the scene, and the effect combines
  // of the true world are hidden separately. The effects of other worlds are not touched here.
  RenderSingleton::Inst()->OnlyRenderScene();
  ElementCombineSingleton::Inst()->SetElementWorldHideState(eWorldType::eTrueWorld, true);
}
void EngineForwards::EnableMonsterRendering() {
  // This is the same call that OpenRender makes, so it also answers an earlier CloseRender; no
  // count is kept here of who closed what.
  RenderSingleton::Inst()->OpenRender();
  // Pairs with the hiding in DisableMonsterRendering. OpenRender in this class has no such line,
  // so it is no substitute for this function.
  ElementCombineSingleton::Inst()->SetElementWorldHideState(eWorldType::eTrueWorld, false);
}
RenderTexture* EngineForwards::GetRenderTexture(int32_t worldType) {
  return RenderSingleton::Inst()->GetRenderTexture(worldType);
}
void EngineForwards::BlurTexture(RenderTexture& texture, int32_t times) {
  // A static function of RenderSingleton, so no instance is needed. The caller's own texture is
  // passed on, without a copy.
  RenderSingleton::BlurTexture(texture, times);
}
void EngineForwards::OpenOrCloseObjectMask(bool b, uint32_t val) {
  // Either branch gets the same val, so a mask is closed with the value that opened it.
  b ? RenderObjectVisiableMask::OpenMask(val) : RenderObjectVisiableMask::CloseMask(val);
}
void EngineForwards::SetROVCount(uint32_t rovVal, uint32_t count) {
  RenderObjectVisiableMask::SetROVCount(rovVal, count);
}
void EngineForwards::DelROVCount(uint32_t rovVal) { RenderObjectVisiableMask::DelROVCount(rovVal); }
// Stores the setting only; no manager is told of the change here.
void EngineForwards::SetDefaultShadowHeight(float fHeight) { GlobalConfig::s_DefaultShadowHeight = fHeight; }
void EngineForwards::SetShadow(bool bOpen, uint32_t col, float angle) {
  // The quality setting has the last word: with bOpen true and s_AllowShadow false the shadow
  // stays off. The two are combined once, at this call, so after a change of s_AllowShadow the
  // function must be called again to take account of it.
  EngineQualitySet::s_OpenRunTimerShadow = bOpen && EngineQualitySet::s_AllowShadow;
  // Colour and angle are passed on even when the shadow is off, and for the true world only.
  RenderSingleton::Inst()->SetShadowColor(eWorldType::eTrueWorld, col, angle);
}
void EngineForwards::Set2DShadowSize(float size) {
  RenderSingleton::Inst()->SetShadowSize(eWorldType::eTrueWorld, size);
}
void EngineForwards::Add3DUIObject(SceneObject* obj) {
  // World and layer are fixed: the object joins the UI layer of the true world. This class has no
  // counterpart that takes it out again.
  RenderSingleton::Inst()->AppendRenderObject(obj, eWorldType::eTrueWorld, eLayerDefine::eUI);
}
void EngineForwards::SetTrueWorldUIRoot(SceneObject* uigo) {
  RenderSingleton::Inst()->SetWorldUIRoot(eWorldType::eTrueWorld, uigo);
}

// --- The developers' overlays

void EngineForwards::ToggleShowOverDrawView() { shellHooks().toggleOverdraw(); }
// The overlays are reached through shellHooks(), so this code does not depend on how the shell
// shows them.
void EngineForwards::ToggleShowPerformance() { shellHooks().togglePerformance(); }
void EngineForwards::DebugPrintDisplayInfo() { shellHooks().printDisplayInfo(); }
void EngineForwards::ToggleShowDebugInfo(const std::string& info) { shellHooks().toggleDebugInfo(info); }

// --- Photo stages

void EngineForwards::ActivePhotoStage(int32_t id) { photos().ActiveStage(id); }
void EngineForwards::DeactivePhotoStage(int32_t id) { photos().DeactiveStage(id); }
void EngineForwards::PhotoUseBackground(int32_t stageId, int32_t index) { photos().UseBackground(stageId, index); }
void EngineForwards::PhotoSetObjectDirection(int32_t stageId, int32_t posId, float deltaAngle) {
  photos().SetDirection(stageId, posId, deltaAngle);
}
void EngineForwards::PhotoSetDisplayObject(int32_t stageId, DisplayObjectVx* object1, int32_t placeid) {
  photos().SetDisplayObject(stageId, object1, placeid);
}
// Names the place by the placeid that PhotoSetDisplayObject was given.
void EngineForwards::PhotoResetDisplay(int32_t stageId, int32_t placeid) { photos().ResetDisplay(stageId, placeid); }
void EngineForwards::PhotoSetLayer(int32_t stageId, int32_t layer) { photos().SetLayer(stageId, layer); }
void EngineForwards::PhotoSetStagePosition(int32_t stageId, float right, float bottom) {
  photos().SetStagePosition(stageId, right, bottom);
}
void EngineForwards::SetPhotoStageCameraTransform(int32_t stageId, Vec3 vPos, Vec3 vDir) {
  // Position and rotation are two separate calls on the stage. vDir is used as a rotation, not as
  // a point to look at.
  photos().SetStageCameraPosition(stageId, vPos);
  photos().SetStageCameraRotate(stageId, vDir);
}
void EngineForwards::GetPhotoStageCameraTransform(int32_t stageId, Vec3& vPos, Vec3& vDir) {
  // Both outputs are overwritten, in the same position and rotation order that
  // SetPhotoStageCameraTransform takes them, so a pair read here can be handed back there.
  vPos = photos().GetStageCameraPosition(stageId);
  vDir = photos().GetStageCameraRotate(stageId);
}
// The type found here can be given to functions that ask for an eWorldType, such as RayCastPick,
// to work in that stage's world.
eWorldType EngineForwards::GetPhotoStageWorldType(int32_t id) { return photos().GetStageWorldType(id); }
RenderTexture* EngineForwards::GetPhotoTarget(int32_t id) { return photos().GetTarget(id); }
int32_t EngineForwards::GetPhotoHeight(int32_t id) { return photos().GetHeight(id); }
int32_t EngineForwards::GetPhotoWidth(int32_t id) { return photos().GetWidth(id); }

// --- Effect combines

uint32_t EngineForwards::CreateElementCombine(ElementCombineLocation* location, bool bAutoDestroy) {
  // DeleteElementCombine takes the handle returned here. The element IDs used by the item limit
  // and the queries below are a different number.
  return ElementCombineSingleton::Inst()->_CreateElementCombine(location, bAutoDestroy);
}
void EngineForwards::DeleteElementCombine(uint32_t ehandle, bool toTargetState) {
  ElementCombineSingleton::Inst()->_DeleteElementCombine(ehandle, toTargetState);
}
void EngineForwards::ClearAllElementCombine(bool bInCludeUnAutoDestroy, bool toTargetState) {
  ElementCombineSingleton::Inst()->_ClearAllElementCombine(bInCludeUnAutoDestroy, toTargetState);
}
void EngineForwards::SetElementGroupLimit(int32_t group, int32_t limitNum) {
  ElementCombineSingleton::Inst()->_SetElementGroupLimit(group, limitNum);
}
void EngineForwards::ClearElementGroupLimit(int32_t group) {
  ElementCombineSingleton::Inst()->_ClearElementGroupLimit(group);
}
// An item limit goes by element ID and a group limit by group. Only the group limit has a function
// in this class to clear it.
void EngineForwards::SetElementItemLimit(int32_t elementID, int32_t limitNum) {
  ElementCombineSingleton::Inst()->_SetElementItemLimit(elementID, limitNum);
}
bool EngineForwards::GetElementPlayInfo(ELEMENT_PLAY_INFO& outInfo, bool detailInfo) {
  // The manager gets outInfo by reference, so the caller provides the storage and reads it after
  // the call; GetElementAnimationInfo works the same way.
  return ElementCombineSingleton::Inst()->_GetCurrentElementPlayInfo(outInfo, detailInfo);
}
bool EngineForwards::GetElementResIsSafe(int32_t elementID, const ElementCombineLocation* location) {
  return ElementCombineSingleton::Inst()->_JudgeElementResIsSafe(elementID, location);
}
bool EngineForwards::GetElementAnimationInfo(int32_t elementID, ELEMENT_ANIMATION_INFO_DATA& outInfo) {
  return ElementCombineSingleton::Inst()->_GetElementAnimationInfo(elementID, outInfo);
}
const ELEMENTCOMBINE_SUB_DATA* EngineForwards::GetElementRefHandleInfo(int32_t elementID) {
  // The pointer is for reading only, and the caller must not delete what it points to.
  return ElementCombineSingleton::Inst()->_GetElementRefHandleInfo(elementID);
}

// --- Resources and animations

bool EngineForwards::HasResource(int32_t resID) { return ResourceSingleton::Inst()->HasResource(resID); }
bool EngineForwards::IsUIDataLoaded() { return ResourceSingleton::Inst()->IsUIDataLoaded(); }
float EngineForwards::GetUIDataLoadProgress() { return ResourceSingleton::Inst()->GetUIDataLoadProgress(); }
void EngineForwards::SetToughLoadUI(bool value) { ResourceSingleton::Inst()->SetToughLoadUI(value); }
// This one goes to the animation table and the next to the animation events, so for the same id
// the two minimum times are set by separate calls.
void EngineForwards::SetMinAnimationTime(int32_t id, float fTime) { AnimationCsv::SetMinAnimationTime(id, fTime); }
void EngineForwards::SetMinAnimationTimeByEvent(int32_t id, float fTime) {
  AnimationEventNode::SetMinAnimationTime(id, fTime);
}
// Takes no id: the ratio is one value for the animation events as a whole.
void EngineForwards::SetAnimationEndFadeRatio(float value) { VrnAnimationEvent::SetEndFadeRatio(value); }
void EngineForwards::SetStartAnimationPercentage(int32_t id, float sTime) {
  // No scaling is done here; sTime reaches the table as given.
  AnimationCsv::SetAnimationStartTime(id, sTime);
}

// --- Downloads and updates; VersionManager.h names the callbacks' arguments

void EngineForwards::SetFileServerIP(const std::string& str) { GlobalConfigIP::s_IPAddress = str; }
// True forbids and false allows again. The flag is static, so it can be set before a download
// manager exists, and nothing here cancels a download already running.
void EngineForwards::SetStopUseHttpDownLoad(bool bImpStop) { DownLoadHelperManager::s_bStopHttps = bImpStop; }
bool EngineForwards::DownDynamicResource(const std::string& strLocalCache, const std::vector<std::string>& strHttpUrl,
                                         bool bCanStop, const OnDynamicResourceLoaded& notify) {
  // The data comes through notify as a shared stream, so a receiver can keep it by copying the
  // pointer.
  return ResourceSingleton::Inst()->DownHttpDyResource(strLocalCache, strHttpUrl, bCanStop, notify);
}
void EngineForwards::CheckJiZai(const Delegate<void(bool, int32_t)>& callback) { versions().CheckJiZai(callback); }
void EngineForwards::CheckResUpdate(const Delegate<void(bool, int32_t, int32_t)>& callback,
                                    const std::vector<std::string>& vResIDAndVersion, int32_t cdnTopVersion,
                                    bool forceDownLoadResA, const Delegate<void(const std::string&)>& onError) {
  // Nothing is returned: the outcome comes through callback and an error through onError.
  versions().CheckResUpdate(callback, vResIDAndVersion, cdnTopVersion, forceDownLoadResA, onError);
}
void EngineForwards::StartResUpdate(const Delegate<void()>& onSuccess,
                                    const Delegate<void(int32_t, float, int32_t, float)>& onProgress,
                                    const Delegate<void(const std::string&)>& onError) {
  versions().StartResUpdate(onSuccess, onProgress, onError);
}
void EngineForwards::CheckExtraUpdate(int32_t version, const Delegate<void(bool, int32_t, int32_t, int32_t)>& callback,
                                      int32_t cdnTopVersion) {
  // Takes no onError, unlike CheckResUpdate, so the callback is the only way back to the caller.
  versions().CheckExtraUpdate(version, callback, cdnTopVersion);
}
void EngineForwards::StartExtraUpdate(const Delegate<void()>& onSuccess,
                                      const Delegate<void(int32_t, float, int32_t, float)>& onProgress,
                                      const Delegate<void(const std::string&)>& onError) {
  // The three delegates have the same types as in StartResUpdate, so one set of handlers fits
  // both.
  versions().StartExtraUpdate(onSuccess, onProgress, onError);
}
// errorStr is the caller's own string, passed by reference for the text that goes with the bool.
bool EngineForwards::PauseExtraUpdate(std::string& errorStr) { return versions().PauseExtraUpdate(errorStr); }
bool EngineForwards::RestartExtraUpdate(std::string& errorStr) { return versions().RestartExtraUpdate(errorStr); }

// --- The device, and how much the program may do

void EngineForwards::SetPhoneSafeArea(const Rect& area) { GlobalConfig::setPhoneSafeArea(area); }
int32_t EngineForwards::GetDeviceLevel() { return GlobalConfig::GetDeviceLevel(); }
// Tells the limit and does not enforce it; the caller compares its own count with it.
int32_t EngineForwards::MaxShowComplexObjectNums() { return EngineQualitySet::s_MaxShowComplexObjectNums; }
// The value is stored without a check, so zero or a negative distance would be kept as it is.
void EngineForwards::SetMaxAStarDis(float dis) { EngineQualitySet::s_MaxAStarDis = dis; }
void EngineForwards::SetThreadPoolPriority(eWorkerThreadType poolType, ThreadPriority tp) {
  ThreadPoolSingleton::Inst()->SetThreadPoolPriority(poolType, tp);
}

// --- Sound, and the player's voice

bool EngineForwards::CheckSound(const std::string& strSoundName) {
  // A sound counts as present when the bank that holds it is. A name whose bank number is 0 or
  // less gives false without asking ResourceSingleton; a name with bank 7 gives whatever
  // HasResource(7) says.
  const int32_t bank = sounds().GetBankResIdByName(strSoundName);
  return bank > 0 && ResourceSingleton::Inst()->HasResource(bank);
}
int32_t EngineForwards::SoundPlay2DNew(const SoundRequest& soundParam) { return sounds().Play2DSound(soundParam); }
// Needs the handle that SoundPlay2DNew returned.
void EngineForwards::SoundStop(int32_t handle, float fFadeOut, bool bEndDestroy) {
  sounds().Stop(handle, fFadeOut, bEndDestroy);
}
void EngineForwards::SoundSetGroupMute(int32_t sg, bool bMute) { sounds().SetGroupMute(sg, bMute); }
void EngineForwards::SoundSetGroupVolume(int32_t sg, float fValue) { sounds().SetGroupVolume(sg, fValue); }
float EngineForwards::SoundGetGroupVolume(int32_t sg) { return sounds().GetGroupVolume(sg); }
void EngineForwards::SetSoundGroupVCAPath(int32_t sg, const std::string& path) {
  sounds().SetSoundGroupVCAPath(sg, path);
}
void EngineForwards::ActiveSnapshot(const std::string& name) { sounds().ActiveSnapshot(name); }
// A snapshot is ended by name and not by a handle, so the caller must pass the string it gave to
// ActiveSnapshot.
void EngineForwards::DeactiveSnapshot(const std::string& name) { sounds().DeactiveSnapshot(name); }
void EngineForwards::RecordVoice(int32_t iRecordSec, int32_t channels, int32_t frequency) {
  voices().RecordVoice(iRecordSec, channels, frequency);
}
float EngineForwards::GetVoiceVolume() { return voices().GetVoiceVolume(); }
// The vector is returned by value and belongs to the caller. It holds floats alone, without the
// channel count or frequency that PlayVoice asks for.
std::vector<float> EngineForwards::StopRecordVoice() { return voices().StopRecordVoice(); }
bool EngineForwards::PlayVoice(const std::vector<float>& arrVoice, int32_t channel, int32_t frequency, float playVolume,
                               const Delegate<void()>& onStop) {
  // The collection's answer is reduced to a yes or no: 0 gives false, and anything else gives
  // true. The number itself is not passed on, and StopVoice does not ask for one.
  return voices().PlayVoice(arrVoice, channel, frequency, playVolume, onStop) != 0;
}
void EngineForwards::StopVoice() { voices().StopPlayVoice(); }

// --- Videos; none of them loops, and handle 0 is the latest

uint32_t EngineForwards::VideoPlay(int32_t iRsId, const Delegate<void(EngineObject&)>& onEnd, bool atOnce) {
  // The closing false is the loop flag, for which callers have no parameter.
  return videos().VideoCreate(iRsId, onEnd, atOnce, false);
}
void EngineForwards::VidePause(uint32_t uHandle) { videos().VideoPause(uHandle); }
void EngineForwards::VideResume(uint32_t uHandle) { videos().VideoResume(uHandle); }
void EngineForwards::VideStop(uint32_t uHandle) { videos().VideoStop(uHandle); }
bool EngineForwards::VideoGetMute(uint32_t uHandle) { return videos().VideoGetMute(uHandle); }
// The manager wants the handle first, this function the flag first. A bool and a uint32_t convert
// into each other silently, so passing them on in the same order would still compile: a call with
// true and handle 5 would then reach handle 1.
void EngineForwards::VideoSetMute(bool bMute, uint32_t uHandle) { videos().VideoSetMute(uHandle, bMute); }
float EngineForwards::VideoGetVolume(uint32_t uHandle) { return videos().VideoGetVolume(uHandle); }
// Handle and volume change places here, too. A volume of 0.5 taken for a handle would become 0,
// which means the latest video.
void EngineForwards::VideoSetVolume(float fVolume, uint32_t uHandle) { videos().VideoSetVolume(uHandle, fVolume); }

// --- Maps

bool EngineForwards::UnloadCurrentScene() { return SceneSingleton::Inst()->UnloadCurrentScene(); }
bool EngineForwards::IsLoaded(int32_t iSceneID) { return SceneSingleton::Inst()->IsLoaded(iSceneID); }
float EngineForwards::GetLoadProgress(bool needResourcesLoaded) {
  return SceneSingleton::Inst()->LoadPercentage(needResourcesLoaded);
}
float EngineForwards::GetMapResourcePercent() { return SceneSingleton::Inst()->GetMapResourcePercent(); }
void EngineForwards::AddOnSceneInitCallback(const Delegate<void()>& init) {
  // Only adds to the event; for a scene that is already up, nothing is called from here.
  SceneSingleton::Inst()->m_onSceneInit.add(init);
}
void EngineForwards::RemoveOnSceneInitCallback(const Delegate<void()>& init) {
  // Removal goes by the delegate itself and not by a token, so the caller has to keep what it
  // added.
  SceneSingleton::Inst()->m_onSceneInit.remove(init);
}
float EngineForwards::GetTerrainHeight(eWorldType world, float x, float z) {
  // The world comes first, then x and z; the height found is the coordinate between them.
  return SceneSingleton::Inst()->GetHeight(world, x, z);
}
bool EngineForwards::RayMap(float mouseX, float mouseY, Vec3& posw, Rect& worldrect) {
  // The answer has three parts: the bool, and the position and rectangle that the manager receives
  // by reference.
  return SceneSingleton::Inst()->RayMap(mouseX, mouseY, posw, worldrect);
}
const BetterList<Vec3>& EngineForwards::GetPath(float x0, float y0, float x1, float y1) {
  return SceneSingleton::Inst()->GetPath(x0, y0, x1, y1);
}
const BetterList<Vec3>& EngineForwards::GetLimitedAStarPath(float x0, float y0, float x1, float y1, int32_t step) {
  return SceneSingleton::Inst()->GetLimitedAStarPath(x0, y0, x1, y1, step);
}
// Writes the manager's field directly, so nothing else is done at the moment of the change.
void EngineForwards::UseLogicCheck(bool status) { SceneSingleton::Inst()->useLogicCheck = status; }
void EngineForwards::UseDynamicBlock(int32_t blockID) { SceneSingleton::Inst()->SetDynamicBlock(blockID); }
// Takes no block ID, so a caller cannot name the one block it wants undone.
void EngineForwards::ClearDynamicBlock() { SceneSingleton::Inst()->ClearDynamicBlock(); }

// --- Accepted, and without effect

void EngineForwards::SwitchSceneGroup(int32_t) {}
// The bodies in this group are empty, so calling them changes nothing. Code must not count on
// OnResize, for one, to pass on a new size; EngineBridge::ScaleViewPort is what tells the managers
// of it in the orthographic view.
void EngineForwards::ClearSceneGroup() {}
void EngineForwards::UseCustomCamera() {}
void EngineForwards::OnResize() {}
void EngineForwards::OnCreateRenderObject() {}
void EngineForwards::OnDestroyRenderObject() {}
void EngineForwards::OnAttachRenderObject() {}
void EngineForwards::OnDetachRenderObject() {}
void EngineForwards::SwitchGameInput(bool) {}
void EngineForwards::SetListenerView() {}
void EngineForwards::SetListenerFrameEnd() {}
void EngineForwards::_PerformanceInfo() {}
// The one function of the group with a result, and that is a default-constructed Value at each
// call.
Value EngineForwards::GetEngineView() { return Value(); }

// --- Cutscenes

void EngineForwards::ActiveCutScenes(const std::string& cutName, std::shared_ptr<CutSceneContext> context) {
  // The context comes by value and is moved on, which saves one more change of its reference
  // count. A caller that still needs the context keeps its own shared pointer.
  cuts().ActiveCutScenes(cutName, std::move(context));
}
// ActiveCutScenes returns nothing, so the manager's check result has to be asked for separately,
// here.
int32_t EngineForwards::ActiveCutSceneResult() { return cuts().GetCheckResult(); }
void EngineForwards::JumpToCut(const std::string& cutName, std::shared_ptr<CutSceneContext> context) {
  cuts().JumpToCut(cutName, std::move(context));
}
void EngineForwards::SetSucceedingCut(const std::string& cutName, std::shared_ptr<CutSceneContext> context) {
  cuts().SetSucceedingCut(cutName, std::move(context));
}
// The flag tells the manager whether the cut given to SetSucceedingCut is to be stopped as well.
void EngineForwards::StopCutScene(bool bStopSucceedingCut) { cuts().Stop(bStopSucceedingCut); }
void EngineForwards::PauseCutScene() { cuts().Pause(); }
void EngineForwards::ResumeCutScene() { cuts().Resume(); }
bool EngineForwards::IsInCutSceneMode() { return cuts().IsInCutSceneMode(); }
void EngineForwards::LoadCutSceneResource(const std::string& cutName, int32_t callbackID,
                                          const Delegate<void(const std::string&, int32_t)>& onResLoaded) {
  // The delegate takes a name and a number, so one handler can serve several loads and tell them
  // apart.
  cuts().LoadCutSceneResource(cutName, callbackID, onResLoaded);
}
void EngineForwards::LoadCutSceneListResource(const std::vector<std::string>& cutNames, int32_t callbackID,
                                              const Delegate<void(const std::string&, int32_t)>& onResLoaded) {
  cuts().LoadCutSceneListResource(cutNames, callbackID, onResLoaded);
}
// Goes by the same cutName as LoadCutSceneResource. StopCutScene makes no such call here, so a
// caller that loaded a cut ahead should also see to its release.
void EngineForwards::DestoryCutSceneResource(const std::string& cutName) { cuts().DestoryCutSceneResource(cutName); }
void EngineForwards::DestoryCutSceneListResource(const std::vector<std::string>& cutNames) {
  cuts().DestoryCutSceneListResource(cutNames);
}

}  // namespace client
