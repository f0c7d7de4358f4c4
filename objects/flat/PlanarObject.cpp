/*
 * Moves, turns and animates objects that stay in the xy plane. A move is handed to DynamicObject
 * and then stretched to the speed asked for. Each clip goes through __PlayAnim, which keeps its id
 * in m_animIdx; _StartPlay uses that id to start the clip again when the player stands still.
 */
#include "objects/flat/PlanarObject.h"

#include <utility>

#include "components/GameObjectOption2D.h"
#include "core/LDebug.h"
#include "core/config/RenderConfig.h"
#include "platform/gfx/anim/animation.h"
#include "resources/tables/AnimationCsv.h"

namespace client {

PlanarObject::PlanarObject(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify)
    : AnimationObject(handle, info, type, std::move(notify)) {
  m_bPlanar = true;
}

bool PlanarObject::MoveTo(float x, float y, float speed) {
  if (m_DynamicState & STATE_MOVING) {
    LDebug::Warning(alreadyMoving(), "请先stop");
    return false;
  }
  DynamicObject::MoveTo(x, y, speed);
  // With a run speed of 4 and a speed of 2 the factor is 2, so the move takes twice as long.
  if (speed > 0) m_fRunTime *= m_fRunSpeed / speed;  // the least speed is for those who tell none
  return true;
}

// x and y are a point to look at, not a direction; the third number is ignored.
void PlanarObject::SetDirection(float x, float y, float) {
  Vec3 point(x, y, 0);
  RenderConfig::Pos2TrueWorld(point);
  SetRot(yawOf(point - (IsInited() && !m_led ? GetWorldPos() : GetPos())));
}

void PlanarObject::turnAboutZ(Transform* node, float angle) {
  if (node) node->setLocalEuler({Vec2(node->localEuler()), angle});
}

void PlanarObject::__PlayAnim(int32_t nameid, float, float) {
  constexpr float kShortestFade = 0.001f;
  if (!m_anim) return;
  const std::string name = AnimationCsv::GetAnimNameByIndex(nameid);
  // The id is stored and compared in one step. The same clip asked for again is stopped and played
  // without a fade, so that it restarts instead of fading into itself.
  const bool again = std::exchange(m_animIdx, nameid) == nameid;
  if (again) m_anim->stop();
  if (!again && m_fadetime >= kShortestFade)
    m_anim->crossFade(name, m_fadetime, StopMode::All);
  else
    m_anim->play(name, StopMode::All);
  __NotityAnimStart(nameid);
}

void PlanarObject::_StartPlay() {
  if (m_animIdx != 0 && m_anim && !m_anim->isPlaying()) __PlayAnim(m_animIdx, 0, 0);
}

void PlanarObject::RealRevive() {
  SetReviveMatProperty();
  if (auto* option = dynamic_cast<GameObjectOption2D*>(GetOption())) option->RenewSortingGroup();
}

}  // namespace client
