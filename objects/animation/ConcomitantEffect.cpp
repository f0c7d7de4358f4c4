/*
 * Plays what goes along with an animation: an effect object, a sound, a material resource and a
 * camera shake, timed by one clock per companion. When a figure starts an animation, Companions
 * ends those that don't go on, looks up the record by model, current state and animation number,
 * and has the manager create the new companion. Both lists share it, and it must be given its
 * figure before its first update, since effect and shake need one. Each advance moves the clock; a
 * companion that reports its end is taken off both lists and destroyed, which gives back whatever
 * it started.
 */
#include "objects/animation/ConcomitantEffect.h"

#include <algorithm>

#include "components/GameObjectOption.h"
#include "core/LDebug.h"
#include "core/math/MathEx.h"
#include "objects/ObjectSingleton.h"
#include "objects/animation/ConcomitantEffectData.h"
#include "objects/engine/DynamicObject.h"
#include "objects/sound/SoundSingleton.h"
#include "platform/object/scene_object.h"
#include "render/CameraWorld.h"
#include "render/RenderSingleton.h"
#include "resources/ResourceSingleton.h"

namespace client {
namespace {

CameraWorld* cameraOf(eWorldType world) {
  return RenderSingleton::Inst() ? RenderSingleton::Inst()->GetCameraWorld(world).get() : nullptr;
}

}  // namespace

// One companion

ConcomitantEffect::ConcomitantEffect(int32_t animId, std::shared_ptr<const ConcomitantEffectData> data, Vec3 position)
    : LeakTracker(data->m_strName), m_plusdata(std::move(data)), m_nCurAnim(animId), m_position(position) {
  const ConcomitantEffectData& d = *m_plusdata;
  // It lasts as long as its longest part, and a part that the record lacks counts 0. An effect
  // with delay 0.5 and life 2 beside a sound with delay 0 and life 3 gives max(2.5, 3) = 3.
  m_fMaxTime = std::max({d.m_uEffectID != 0 ? d.m_fEffectDelayTime + d.m_fEDestroyTime : 0,
                         d.m_AudioID != 0 ? d.m_fAudioDelayTime + d.m_fADestroyTime : 0,
                         d.m_uMatID != 0 ? d.m_fMaterialDelayDestroyTime : 0, d.m_uShake == 1 ? d.m_fShakeEndTime : 0});
}

void ConcomitantEffect::SetDependObject(DynamicObject& object) {
  if (m_skeobj) LDebug::Error("ccevent has binded");
  // Takes the notice off a figure bound before, which would otherwise still call here when it is
  // destroyed.
  forgetFigure();
  m_skeobj = &object;
  if (m_plusdata->m_bDependObject) object.AddDestroyNotify(bind<&ConcomitantEffect::OnDependObjectDestroy>(this));
}

void ConcomitantEffect::forgetFigure() {
  if (m_skeobj && m_plusdata->m_bDependObject)
    m_skeobj->RemoveDestroyNotify(bind<&ConcomitantEffect::OnDependObjectDestroy>(this));
  m_skeobj = nullptr;
}

void ConcomitantEffect::OnDependObjectDestroy(EngineObject& object) {
  // With the figure cleared, forgetFigure won't touch it again when Destroy comes.
  m_skeobj = nullptr;
  m_fMaxTime = -1;  // it ends at its next update
}

// False means over, and the caller then deletes it. The parts run before the time is checked, so
// they still see the step that passes the end; a time of exactly the maximum goes on.
bool ConcomitantEffect::UpdateState(float dt) {
  if (m_fMaxTime < 0) return false;
  m_fCurTime += dt;
  updateEffect();
  updateSound();
  updateMaterial();
  updateShake();
  return m_fCurTime <= m_fMaxTime;
}

void ConcomitantEffect::updateEffect() {
  const ConcomitantEffectData& data = *m_plusdata;
  if (!m_skeobj || data.m_uEffectID == 0 || m_fCurTime < data.m_fEffectDelayTime) return;
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  // The flag lets it be created once only. Its end is looked at from the next update on, even if
  // one long step has covered the whole life.
  if (!std::exchange(m_bCreatedEffect, true)) {
    ObjectBaseInfo* info = ObjectBaseInfo::Take();
    info->m_uResID = data.m_uEffectID;
    info->m_eObjectType = eObjectType::eEffectObject;
    info->m_bStatic = false;
    info->m_bAutoStart = true;
    info->m_elayer = eLayerDefine::eTransparent;
    info->m_vPos = m_position;
    info->m_worldType = m_skeobj->GetWorldType();
    info->m_eCulllayer = CullLayerDefine::World2Layer(info->m_worldType);
    // Only the figure's turn about the vertical axis is taken, from its turned forward vector, and
    // given in degrees.
    info->m_vRotate = {0, MathEx::CalYRotateByVectorXZ(m_skeobj->GetMapTurn() * Vec3(0, 0, 1)) * kRadiansToDegrees, 0};
    m_EffHandle = objects._CreateBaseObject({}, info);
  } else if (m_fCurTime >= data.m_fEffectDelayTime + data.m_fEDestroyTime) {
    deleteEffect();
  }
  ObjectWrapper* effect = objects._GetObject(m_EffHandle, false);
  if (!effect) return;
  // A follower is moved at each update; any other stays at the record's position. Hiding along
  // with the figure applies to both.
  if (data.m_bFollower) effect->SetPos(m_skeobj->GetMapPos());
  const SceneObject* figure = m_skeobj->GetObject();
  effect->SetCarrierHidden(!figure || !figure->activeInHierarchy() || !m_skeobj->GetOption()->visible());
}

void ConcomitantEffect::deleteEffect() {
  // The handle is zeroed before the call, so a later deleteEffect, as from Destroy, does nothing.
  if (m_EffHandle != 0) ObjectSingleton::Inst()->_DeleteObject(std::exchange(m_EffHandle, 0), false, true);
}

void ConcomitantEffect::updateSound() {
  const ConcomitantEffectData& data = *m_plusdata;
  if (data.m_strAudioName.empty() || m_fCurTime < data.m_fAudioDelayTime) return;
  if (!std::exchange(m_bCreatedAudio, true))
    m_AudioHandle = SoundSingleton::Inst()->Play2DSound({.uResName = data.m_strAudioName,
                                                         .uResId = data.m_AudioID,
                                                         .autoDestroy = true,
                                                         .group = eSoundGroup::eSG_Group3});
  else if (m_fCurTime >= data.m_fAudioDelayTime + data.m_fADestroyTime)
    endSound();
}

void ConcomitantEffect::endSound() {
  // Only a positive handle is a sound to end, and the sound system may be gone already.
  if (const int32_t handle = std::exchange(m_AudioHandle, 0); handle > 0 && SoundSingleton::Inst())
    SoundSingleton::Inst()->DestorySound(handle);
}

void ConcomitantEffect::updateMaterial() {
  // Waits for the clock to have moved, then loads once; the resource is held until Destroy.
  if (m_plusdata->m_uMatID != 0 && m_fCurTime > 0 && !std::exchange(m_bReplaceMaterial, true))
    m_res = ResourceSingleton::Inst()->LoadResourceByID(m_plusdata->m_uMatID, {}, 2);
}

void ConcomitantEffect::updateShake() {
  if (m_fCurTime >= m_plusdata->m_fShakeEndTime) return stopShake();
  // The flag comes last in the condition, so it is set only when a shake is really due. stopShake
  // relies on that to leave a camera alone that this companion hasn't shaken.
  if (!m_skeobj || m_plusdata->m_uShake != 1 || std::exchange(m_bStartShake, true)) return;
  // The world is remembered because the stop may come when the figure is gone or has changed
  // worlds.
  m_shaken = m_skeobj->GetWorldType();
  if (CameraWorld* camera = cameraOf(m_shaken)) camera->StartShakeDuration(1.5f, 0.5f, 0);
}

void ConcomitantEffect::stopShake() {
  if (CameraWorld* camera = std::exchange(m_bStartShake, false) ? cameraOf(m_shaken) : nullptr) camera->StopShake();
}

// Can be called again without harm: each step clears its handle or flag.
void ConcomitantEffect::Destroy() {
  m_fMaxTime = -1;  // its figure may still ask for an update
  forgetFigure();
  endSound();
  deleteEffect();
  stopShake();
  if (m_res) ResourceSingleton::Inst()->UnLoadResource(std::exchange(m_res, nullptr));
}

// All of them

ConcomitantEffectManager* ConcomitantEffectManager::Inst() {
  static ConcomitantEffectManager manager;
  return &manager;
}

ConcomitantEffectManager::Companion ConcomitantEffectManager::CreateCCME(int32_t animId, int32_t companionId,
                                                                         const ConDataExt& placement) {
  const auto& records = ConcomitantEffectData::s_AlldicConcomitant;
  const auto record = records.find(companionId);
  // A negative animation number becomes huge as size_t and is refused by the same comparison as
  // one beyond the positions.
  if (companionId == 0 || record == records.end() || size_t(animId) >= placement.Pos.size()) return nullptr;
  return m_dicConcomitantEffect.emplace_back(
      std::make_shared<ConcomitantEffect>(animId, record->second, placement.Pos[size_t(animId)]));
}

void ConcomitantEffectManager::DeleteCCME(const Companion& companion) {
  // Destroyed only if it was still listed, so one that ClearAllConcomitantEffect has ended isn't
  // destroyed again. The reference must not be to an entry of this list, as erasing moves the
  // entries.
  if (std::erase(m_dicConcomitantEffect, companion)) companion->Destroy();
}

void ConcomitantEffectManager::ClearAllConcomitantEffect() {
  // The list is emptied before the first Destroy. Figures may still hold these companions; their
  // next UpdateState returns false and drops them.
  for (const Companion& companion : std::exchange(m_dicConcomitantEffect, {})) companion->Destroy();
}

// Those of one figure

void Companions::endThose(auto isOver) {
  // The manager lets go of each one first; m_playing still owns it until the erase is done.
  std::erase_if(m_playing, [&](const ConcomitantEffectManager::Companion& companion) {
    if (!isOver(*companion)) return false;
    ConcomitantEffectManager::Inst()->DeleteCCME(companion);
    return true;
  });
}

void Companions::AnimationStarted(DynamicObject& figure, int32_t animId) {
  // The old ones are ended before any lookup, so a model without records still gets rid of them.
  // With m_bConEffectPlay set all of them end, else those that AnimationChange refuses.
  endThose([&](const ConcomitantEffect& playing) {
    return ConcomitantEffect::m_bConEffectPlay || !playing.AnimationChange(animId);
  });

  ConcomitantEffectManager& manager = *ConcomitantEffectManager::Inst();
  const auto& models = ConcomitantEffectData::s_AllAnimConcomitant;
  const auto model = models.find(figure.GetResID());
  if (model == models.end()) return;
  const auto state = model->second.find(manager.ConComitantCurState);
  if (state == model->second.end() || size_t(animId) >= state->second.Anim.size()) return;
  if (const auto companion = manager.CreateCCME(animId, state->second.Anim[size_t(animId)], state->second)) {
    companion->SetDependObject(figure);
    m_playing.push_back(companion);
  }
}

void Companions::advance(float dt) {
  endThose([&](ConcomitantEffect& playing) { return !playing.UpdateState(dt); });
}

void Companions::Clear() {
  endThose([](const ConcomitantEffect&) { return true; });
}

}  // namespace client
