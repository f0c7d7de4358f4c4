/*
 * Clones scene objects and sees to their removal. RandTransform adds copies at timed turns until
 * it has enough, then moves or replaces them, and it clears its list when it is replayed or
 * destroyed, or when it is disabled while the copies aren't its children. RepeatEffect makes a
 * single copy as it is created. Because that copy may hold further RepeatEffects, the originals in
 * progress are kept on a stack shared by them.
 */
#include "components/fx/Spawners.h"

#include <algorithm>

#include "components/GameObjectOption.h"
#include "components/fx/ControlledEffects.h"
#include "components/fx/EffectCommon.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/base/random.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

// Each axis is drawn by itself between minus and plus its limit. For a box 6 wide the caller
// passes 3, which gives -3 to 3.
Vec3 randomWithin(Vec3 most) { return most * Vec3{randomFloat(-1, 1), randomFloat(-1, 1), randomFloat(-1, 1)}; }

// The list must not be empty, which the callers see to. The result can be null if the chosen
// object is gone.
SceneObject* anyOf(const std::vector<Ref<SceneObject>>& list) {
  return list[size_t(randomInt(0, int32_t(list.size())))].get();
}

void showWithWhole(const SceneObject& maker, const SceneObject& copy) {
  for (Renderer* renderer : copy.getAllInChildren<Renderer>(true)) GameObjectOption::ShowWithWhole(maker, *renderer);
}

// The originals that RepeatEffects are copying just now, one within the other.
std::vector<const SceneObject*> repeating;

// Ties the push to a scope, so the entry is removed on whichever way onCreated is left.
struct Repeating {
  explicit Repeating(const SceneObject& original) { repeating.push_back(&original); }
  ~Repeating() { repeating.pop_back(); }
};

}  // namespace

// --- RandTransform

void RandTransform::clear(bool all) {
  float turn = 0;
  std::erase_if(m_CreateObjList, [&](const Ref<SceneObject>& copy) {
    if (!all && copy && copy->get<OnTimeDestroy>()) return false;
    // The delay grows with each entry removed: at 0.5 seconds they end after 0, 0.5 and 1. Copies
    // that are skipped above use up no turn and stay in the list.
    destroyAfter(copy, m_fDestroyTime * turn++);
    return true;
  });
}

void RandTransform::F_Play() {
  m_fDestroyTime = std::max(0.f, m_fDestroyTime);
  clear(true);
  v_CreateObjNum = std::max(1, v_CreateObjNum);
  // One second for 3 copies makes a turn of a third of a second. The clock starts at a full turn,
  // so the first update in which time passes already makes a copy. The limit of 1 above keeps the
  // division from meeting zero.
  m_fCreateTime = m_CurTime = v_CreateTime / float(v_CreateObjNum);
}

void RandTransform::onUpdate() {
  if (v_ObjList.empty() || !((m_CurTime += deltaTime() * m_fSpeedZoom) > m_fCreateTime)) return;
  m_CurTime = 0;
  std::erase_if(m_CreateObjList, [](const Ref<SceneObject>& copy) { return !copy; });  // some end by themselves
  // The lower limit of 1 matters if the number was set to 0 after F_Play: an empty list then still
  // counts as filling, so anyOf below always has something to choose from.
  const bool filling = std::ssize(m_CreateObjList) < std::max(1, v_CreateObjNum);
  if (v_bRandPosAlways || filling)
    m_place = transform().position() + randomWithin(Vec3(v_xWidth, v_yWidth, v_zWidth) / 2.f);
  // The exchange stands first so that it runs at every turn and marks the angles as drawn. F_Play
  // doesn't reset the mark, so a replay keeps the first angles.
  if (!std::exchange(m_bRotation, true) || v_bRandRotAlways) {
    const Quat own = transform().rotation();  // its parts count as degrees, so it hardly matters
    m_angles = Vec3(own.x, own.y, own.z) + randomWithin({v_xRotMax, v_yRotMax, v_zRotMax});
  }
  if (v_bRandIndexAlways || filling) return addCopy();
  if (const SceneObject* copy = anyOf(m_CreateObjList)) {
    copy->transform().setPosition(m_place);
    copy->transform().rotate(m_angles);
  }
}

void RandTransform::addCopy() {
  const SceneObject* original = anyOf(v_ObjList);
  if (!original) return;
  // A copy of something above this object would contain this component as well, and that would
  // copy again. Emptying the list makes onUpdate return early from then on, so the error isn't
  // logged at every turn.
  if (transform().isChildOf(original->transform())) {
    logError(EffectCommon::F_GetPath(object()) + " would copy itself without end");
    return v_ObjList.clear();
  }
  SceneObject& copy = *clone(*original);
  copy.transform().rotate(m_angles);
  if (v_bHangCurObj) copy.transform().setParent(&transform(), Transform::Keep::World);
  // The place is in world coordinates, so it is set once the parent is settled.
  copy.transform().setPosition(m_place);
  // With 3 of 3 present the oldest goes before the new one is added, so the number stays 3. The
  // check for an empty list protects front() when the wanted number is 0 or less.
  if (!m_CreateObjList.empty() && std::ssize(m_CreateObjList) >= v_CreateObjNum) {
    destroy(m_CreateObjList.front());
    m_CreateObjList.erase(m_CreateObjList.begin());
  }
  m_CreateObjList.emplace_back(&copy);
  showWithWhole(object(), copy);
}

void RandTransform::describe(ClassOf<RandTransform>& c) {
  using C = RandTransform;
  c.name("FX.EffectMake.RandTransform").base<BaseEffect>().open("v_ObjList", &C::v_ObjList);
  c.open("v_CreateObjNum", &C::v_CreateObjNum).open("v_CreateTime", &C::v_CreateTime);
  c.open("v_xWidth", &C::v_xWidth).open("v_yWidth", &C::v_yWidth).open("v_zWidth", &C::v_zWidth);
  c.open("v_xRotMax", &C::v_xRotMax).open("v_yRotMax", &C::v_yRotMax).open("v_zRotMax", &C::v_zRotMax);
  c.open("v_bHangCurObj", &C::v_bHangCurObj).open("v_bRandIndexAlways", &C::v_bRandIndexAlways);
  c.open("v_bRandPosAlways", &C::v_bRandPosAlways).open("v_bRandRotAlways", &C::v_bRandRotAlways);
  c.open("m_fDestroyTime", &C::m_fDestroyTime);
}

// --- The others

void RepeatEffect::onCreated() {
  if (m_Effect || !m_CopyEffect) return;
  const SceneObject& original = *m_CopyEffect;
  // Catches two kinds of loop: an original above this object, and a chain. If A holds a repeat of
  // B and B one of A, then A is still on the stack when the copy of B asks for it.
  if (transform().isChildOf(original.transform()) || std::ranges::count(repeating, &original))
    return logError(EffectCommon::F_GetPath(object()) + " would copy itself without end");
  const Repeating mark(original);
  m_Effect = clone(original, &transform());
  Transform& place = m_Effect->transform();
  place.setLocalPosition({});
  place.setLocalRotation(Quat(1, 0, 0, 0));
  place.setLocalScale(Vec3(1));
  showWithWhole(object(), *m_Effect);
  if (auto* delay = m_Effect->get<DelayEffect>()) {
    destroyNow(delay);  // its update in this frame might still switch the copy off
    m_Effect->setActive(true);
  }
  auto* animation = m_Effect->get<AniEffect>();
  if (auto* control = object().getInParent<EffectControl>(true); control && animation) {
    control->AddBaseEffect(animation);
    animation->F_SetSpeedZoom(control->m_fSpeed);  // it may have played long ago
    animation->F_Play();
  }
}

void RepeatEffect::describe(ClassOf<RepeatEffect>& c) {
  c.name("FX.EffectMake.RepeatEffect").base<Component>();
  c.open("m_CopyEffect", &RepeatEffect::m_CopyEffect).open("m_Effect", &RepeatEffect::m_Effect);
}

void OnTimeDestroy::onStarted() { destroyAfter(&object(), v_DestroyTime); }

void OnTimeDestroy::describe(ClassOf<OnTimeDestroy>& c) {
  c.name("FX.Effect.OnTimeDestroy").base<Component>().open("v_DestroyTime", &OnTimeDestroy::v_DestroyTime);
}

void RepeatMark::describe(ClassOf<RepeatMark>& c) {
  c.name("FX.EffectMake.RepeatMark").base<Component>().open("m_CopyEffect", &RepeatMark::m_CopyEffect);
}

void EffectDelayDataHandler::describe(ClassOf<EffectDelayDataHandler>& c) {
  c.name("EffectDelayDataHandler").base<Component>().open("m_belongSet", &EffectDelayDataHandler::m_belongSet);
}

}  // namespace client
