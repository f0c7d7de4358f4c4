/*
 * Plays the clips of a model with bones, singly or as a queue, and puts the model back into its
 * made pose when it is revived. The play methods store what was asked for together with its fade,
 * and _StartPlay takes up the last single animation from there after _StopPlay. m_isPlaying keeps
 * _StartPlay from starting a clip over one that was already begun.
 */
#include "objects/animation/ModelObject.h"

#include <cmath>
#include <utility>

#include "core/config/GlobalConfig.h"
#include "platform/gfx/anim/animation.h"
#include "resources/Resource.h"
#include "resources/tables/AnimationCsv.h"

namespace client {

constexpr float kShortestFade = 0.001f;

ModelObject::ModelObject(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify)
    : AnimationObject(handle, info, type, std::move(notify)) {
  m_bHasBones = true;
}

// Clips may have moved nodes that no other clip touches. What others hang on it comes behind its own nodes.
static void placeAsMade(const Transform& made, const Transform& used) {
  // The smaller count spares what was added: of the children a, b and a hung sword, a and b are
  // set.
  for (size_t i = 0; i < std::min(made.children().size(), used.children().size()); ++i) {
    const Transform& from = *made.children()[i];
    Transform& to = *used.children()[i];
    // A name that differs means that the two orders no longer match, so the rest of this level
    // stays as it is.
    if (from.name() != to.name()) return;
    to.setLocalPosition(from.localPosition());
    to.setLocalRotation(from.localRotation());
    to.setLocalScale(from.localScale());
    placeAsMade(from, to);
  }
}

void ModelObject::RealRevive() {
  if (m_Object && m_res && m_res->m_go) placeAsMade(m_res->m_go->transform(), m_Object->transform());
  SetReviveMatProperty();
}

void ModelObject::__PlayAnim(int32_t nameid, float fFade, float offset) {
  if (!m_anim) return;
  m_fadetime = fFade;
  m_bLastIsQueued = false;
  const bool again = std::exchange(m_animIdx, nameid) == nameid;
  const std::string name = AnimationCsv::GetAnimNameByIndex(nameid);
  const Animation::State state = m_anim->state(name);
  if (again) m_anim->stop();
  // A clip can't fade into itself, so one asked for twice in a row is stopped and played anew. At
  // a speed of 2, a fade of 0.2 is passed on as 0.4.
  if (!again && state && fFade >= kShortestFade)
    m_anim->crossFade(name, fFade * state->speed, StopMode::All);
  else
    m_anim->play(name, StopMode::All);
  // An offset beyond the end wraps: 2.5 in a clip of 2 seconds starts at 0.5. A length of 0 is
  // kept from fmod, which would give NaN.
  if (state) state->time = state->length() > 0 ? std::fmod(offset, state->length()) : 0;
  m_isPlaying = true;
  __NotityAnimStart(nameid);
}

void ModelObject::__PlayAnimQueued(const AnimList& names, float fFade) {
  if (!m_anim) return;
  m_fadetime = fFade;
  m_bLastIsQueued = true;
  const bool again = std::exchange(m_animIdxList, names) == names;
  if (again) m_anim->stop();
  for (size_t i = 0; i < names->size(); ++i) {
    const std::string name = AnimationCsv::GetAnimNameByIndex((*names)[i]);
    const Animation::State state = m_anim->state(name);
    // The first clip of a new list starts at once and stops the others. When the same list comes
    // again, everything was stopped above, so its first clip is queued too.
    const bool first = i == 0 && !again;
    const QueueMode when = first ? QueueMode::Now : QueueMode::AfterOthers;
    const StopMode stop = first ? StopMode::All : StopMode::SameLayer;
    if (!again && state && fFade >= kShortestFade)
      m_anim->crossFadeQueued(name, fFade * state->speed, when, stop);
    else
      m_anim->playQueued(name, when, stop);
  }
  m_isPlaying = true;
  __NotityAnimStart(m_animIdx);
}

void ModelObject::_StartPlay() {
  if (m_isPlaying || !m_bAutoUpdateAnim || !m_anim) return;
  if (m_animIdx == 0) return playByItself();
  m_anim->crossFade(AnimationCsv::GetAnimNameByIndex(m_animIdx), m_fadetime, StopMode::All);
  m_isPlaying = true;
}

void ModelObject::_StopPlay() {
  AnimationObject::_StopPlay();
  m_isPlaying = false;
}

ModelObjectFactory::ModelObjectFactory() : ObjectFactory(eObjectType::eModelObject, "skeletionobj") {
  setcacheMax(GlobalConfig::s_CacheModel ? GlobalConfig::s_nModelCacheMax : 0);
}

ObjectPtr ModelObjectFactory::CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) {
  info->m_uDownWeigth = 3;
  return std::make_shared<ModelObject>(handle, info, eObjectType::eModelObject, notify);
}

}  // namespace client
