/*
 * Starts effects, views, sounds and camera shakes for a cut, and ends them with their items. Start
 * asks the singleton or camera world in charge and keeps a handle, a resource or a number, by
 * which Destroy finds the thing again. Effects and shakes can end or be replaced in the meantime,
 * so their items check that what they find is still their own. Sounds also put their handle into a
 * list that belongs to the whole cut.
 */
#include "cutscenes/items/SmallItems.h"

#include "core/LDebug.h"
#include "cutscenes/CutScenesSingleton.h"
#include "cutscenes/keys/TransformKeys.h"
#include "effects/combines/ElementCombineLocation.h"
#include "effects/combines/ElementCombineSingleton.h"
#include "objects/sound/EngineSound.h"
#include "objects/sound/SoundSingleton.h"
#include "platform/base/text.h"
#include "render/RenderSingleton.h"
#include "resources/ResourceSingleton.h"

namespace client {

// Effects

bool ElementItem::Start(float) {
  ElementPlayWishes wishes{._uElementCombineID = _Data.mElementCombineID,
                           ._WorldType = WorldType(),
                           ._vSrcPos = _Data.mSrcPos,
                           ._vDestPos = _Data.mDestPos,
                           ._ImportElementCombine = true,
                           ._fOutterLifeTime = 1000};
  // False for a role that isn't on stage.
  const auto take = [this](int32_t roleId, uint32_t& handle, Vec3& place, float& heading) {
    // Id 0 means that no role is named, so the position from the item's data stays.
    if (roleId == 0) return true;
    const CutSceneRoleInfo* role = RoleManager().GerRoleInfo(roleId);
    if (!role || !role->mGameObject) return false;
    handle = role->mDisplayObject.handle();
    place = role->mGameObject->transform().position();
    // A role without a display has handle 0: it gives the effect a place, but no heading.
    if (handle != 0) heading = role->mGameObject->transform().localEuler().y;
    return true;
  };
  // If a named role isn't on stage, the item still counts as started, but runs without an effect
  // and keeps handle 0.
  if (!take(_Data.mSrcRoleID, wishes._uHandleSrc, wishes._vSrcPos, wishes._fYSrcPosRotate) ||
      !take(_Data.mDestRoleID, wishes._uHandleDest, wishes._vDestPos, wishes._fYDestPosRotate))
    return true;

  ElementCombineSingleton& effects = *ElementCombineSingleton::Inst();
  ElementCombineLocation* request = ElementCombineLocation::New();
  static_cast<ElementPlayWishes&>(*request) = std::move(wishes);
  mHandle = effects._CreateElementCombine(request, true);
  // Handle 0 means that no effect was made of the request, so it goes back to the pool here.
  if (mHandle == 0) PoolManager::Inst()->Delete(request);
  m_combine = effects.Share(mHandle);
  return true;
}

void ElementItem::Destroy() {
  // The handle alone isn't enough. If this effect had handle 7 and ended, 7 may belong to another
  // one by now; Share(7) then gives that other one, the comparison fails, and it is left alone.
  if (const auto own = m_combine.lock(); own && own == ElementCombineSingleton::Inst()->Share(mHandle))
    ElementCombineSingleton::Inst()->_DeleteElementCombine(mHandle, true);
}

// Views

bool UIItem::Start(float) {
  mGameObject = SceneObject::make("_Fake " + _Data.mUIName);
  mUIResource = ResourceSingleton::Inst()->LoadResourceByID(_Data.mUIResID, bind<&UIItem::OnLoaded>(this), 1);
  if (!mUIResource) return LDebug::Error("UIItem.Start 根据资源ID加载px资源失败，resID = ", _Data.mUIResID), false;
  if (mUIResource->IsLoaded()) OnLoaded(mUIResource);
  return true;
}

void UIItem::OnLoaded(const ResourcePtr& res) {
  SceneObject* view = mCutScenes.UILayer().Instantiate(*res, mCutScenes.Data());
  // Without a view the placeholder stays, and mbFake remains true for Destroy.
  if (!view) return;
  // The pose has to be copied before the next line destroys the placeholder.
  ObjectPose(mGameObject.get()).PutOn(*view);
  destroy(std::exchange(mGameObject, view));
  view->setActive(true);
  mbFake = false;
  const CutSceneContext& context = mCutScenes.Context();
  // Comes last because a stop leads to Destroy, which needs mGameObject and mbFake to describe the
  // real view already.
  OnUICreated{context.funUICreated}(context.mCallBackCutID, _Data.mUserDefID, *view);  // which may stop the cut
}

void UIItem::Destroy() {
  const CutSceneContext& context = mCutScenes.Context();
  // Runs after the callback, which still gets a living view, and also when the callback throws a
  // std::exception. View and resource are then released before the exception goes on to the
  // caller.
  const auto letGo = [this] {
    if (!mbFake) mUIResource->DestroyGameObject(Ref<Object>(mGameObject));
    destroy(mGameObject);
    ResourceSingleton::Inst()->UnLoadResource(mUIResource, bind<&UIItem::OnLoaded>(this));
  };
  try {
    if (!mbFake && mGameObject && _Data.mUserDefID > 0)
      context.funUIDestroyed(context.mCallBackCutID, _Data.mUserDefID, *mGameObject);
  } catch (const std::exception&) {
    letGo();
    throw;
  }
  letGo();
}

// Sounds

bool SoundItem::Start(float) {
  SoundSingleton& sounds = *SoundSingleton::Inst();
  const int32_t bank = sounds.GetBankResIdByName(_Data._mSoundName);
  if (bank < 1 || !ResourceSingleton::Inst()->HasResource(bank)) return false;
  // A looping sound is requested without autoDestroy, so it relies on the Stop in Destroy.
  const SoundRequest request{
      .uResName = _Data._mSoundName,
      .fVolumeOrigin = _Data._mSoundVolume,
      .fFadeIn = _Data._mFadeInTime,
      .loop = _Data._mbLoop,
      .autoDestroy = !_Data._mbLoop,
      .group = mCutScenes.Data().mbCutSceneSoundOnly ? eSoundGroup::eSG_Group8 : eSoundGroup::eSG_Group1};
  if (_Data.mb2D) {
    mCutScenes.sounds.push_back(_mHandle = sounds.Play2DSound(request));
    return true;
  }

  // The item has no place of its own.
  const auto sound = sounds.Create3DSound(request);
  sound->Group = request.group;
  sound->setSoundVector(Ref<SceneObject>(CutSceneStage::WorldOf(mCutScenes.Data()).GetRoot())->transform().position());
  sound->BindSound(sounds.GetEvent(toLower(_Data._mSoundName)), bank);
  mCutScenes.sounds.push_back(_mHandle = sound->Handle());
  return true;
}

void SoundItem::Destroy() {
  // A sound that is to play once regardless of the end time is neither stopped nor taken off the
  // cut's list.
  if (_mHandle <= 0 || _Data.bForcePlayOnceIgnoreEndTime()) return;
  std::erase(mCutScenes.sounds, _mHandle);
  SoundSingleton::Inst()->Stop(_mHandle, _Data._mFadeOutTime, true);
}

// Shakes

bool ShakeCutSceneItem::Start(float) {
  shake(0);
  return true;
}

void ShakeCutSceneItem::shake(float since) {
  CameraShakeData data = _Data.mShakeData;
  // The item's span replaces the duration in the data: from 3 to 5 the shake lasts 2 seconds. If
  // it has to begin again at 4.5, UpdateItem passes 1.5 as since, and it goes on from there
  // instead of from its start.
  data._fDuration = _Data.m_fEnd - _Data.m_fBegin;
  CameraWorld& world = CutSceneStage::WorldOf(mCutScenes.Data());
  world.StartShake(data, _Data.mfElementUpdateScaleFactor);
  m_shake = world.CurrentShake();
  if (since > 0) world.SetShakeTime(since);
  // If the shake has already died away at this point, UpdateItem must not take its absence for the
  // end of another shake and start it again at every update.
  m_faded = !world.IsInCameraShake();
}

bool ShakeCutSceneItem::UpdateItem(float fTime) {
  if (!CutSceneItem::UpdateItem(fTime)) return false;
  if (!HasStarted()) return true;
  const CameraWorld& world = CutSceneStage::WorldOf(mCutScenes.Data());
  // A shorter one had taken its place.
  if (!m_faded && !world.IsInCameraShake()) shake(fTime - _Data.m_fBegin);
  // Last update's turn is taken back before a new one is added; otherwise the turns would pile up.
  steady(world);
  // The flag is read and cleared only while this item's shake is the current one. If it was set,
  // this update adds no turn.
  if (world.CurrentShake() != m_shake || std::exchange(CutScenesSingleton::Inst()->isShake, false)) return true;
  Transform& camera = Ref<SceneObject>(world.GetRoot())->transform();
  m_before = camera.rotation();
  TurnByShake(camera);
  m_turned = camera.rotation();
  return true;
}

// Turns the camera back, unless somebody else has turned it since.
void ShakeCutSceneItem::steady(const CameraWorld& world) const {
  // If the camera still has exactly the rotation that UpdateItem left, it returns to m_before. If
  // a key has set another one since, that one stands. Both values begin as the identity, so a call
  // before the first turn changes nothing.
  Transform& camera = Ref<SceneObject>(world.GetRoot())->transform();
  if (camera.rotation() == m_turned) camera.setRotation(m_before);
}

void ShakeCutSceneItem::Destroy() {
  const auto& world = RenderSingleton::Inst()->GetCameraWorld(WorldType());
  if (!world || !HasStarted()) return;
  steady(*world);
  // A later shake has another number and isn't stopped.
  if (world->CurrentShake() == m_shake) world->StopShake();
}

}  // namespace client
