/*
 * Limits how many complex displays of the true world are seen at once. A display joins through
 * CheckShield, which hides it if there is no room; m_counted marks by handle who takes part, and
 * m_setShieldDisHandle lists those hidden for the crowd, the longest waiting in front. Every
 * listed handle is also a counted one. Places that become free are filled from the front, and
 * Update catches up with changes of the limit, the switch and the player's figure.
 */
#include "objects/manager/ShieldPolicy.h"

#include <algorithm>
#include <utility>

#include "core/LDebug.h"
#include "core/config/EngineQualitySet.h"
#include "core/config/GlobalConfig.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/features/AttachFeature.h"

namespace client {

// Starting with the present time makes the first unshielding wait as if something had just been
// deleted.
ShieldPolicy::ShieldPolicy() : mDelDisplayTimeStamp(GlobalConfig::Time_Ms()) {}

// One more may be seen beside the others. Whom a script has shielded takes nobody's place.
bool ShieldPolicy::hasRoomFor(uint32_t uHandle) const {
  // The asked one is left out, so the answer is the same whether it is counted yet or not. With a
  // limit of 3, two others in sight leave room and three don't.
  int32_t others = 0;
  for (uint32_t other = 1; other < m_counted.size(); ++other)
    if (m_counted[other] && other != uHandle)
      others += !ObjectSingleton::Inst()->GetDisplayObject(other)->visibility().IsShielded();
  return others < EngineQualitySet::s_MaxShowComplexObjectNums;
}

static bool showsMore() { return ObjectSingleton::s_bUseShieldStrategy && ObjectSingleton::s_bAutoUnshield; }

// A deleted one still has its number, which may be another's by now.
static bool hasHandle(uint32_t handle, const DisplayObjectVx& display) {
  return ObjectSingleton::Inst()->GetDisplayObject(handle) == &display;
}

// The player's own and important ones; and who carries one of these.
static bool mustBeSeen(const DisplayObjectVx& display) {
  // Riders are asked the same question in turn, so whoever carries a carrier of the player must be
  // seen too.
  bool must = display.visibility().ImportantDisplayObject() || display.GetMVP();
  if (const auto* attach = display.findFeature<AttachFeature>())
    attach->ForeachRider([&](const DisplayObjectVx& rider) { must = must || mustBeSeen(rider); });
  return must;
}

bool ShieldPolicy::isOff() {
  // Asking has a side effect: it notes that changes went by unhandled, which makes Update count
  // anew once the strategy is on again.
  if (!ObjectSingleton::s_bUseShieldStrategy) m_missed = true;
  return !ObjectSingleton::s_bUseShieldStrategy;
}

void ShieldPolicy::CheckShield(uint32_t uHandle, DisplayObjectVx& display, bool bAddToStrategy) {
  DisplayVisibility& visibility = display.visibility();
  if (!hasHandle(uHandle, display) || visibility.worldType() != eWorldType::eTrueWorld) return;
  if (isOff()) return;
  if (bAddToStrategy) m_counted[uHandle] = true;
  if (!m_counted[uHandle] || visibility.IsShieldedByScript()) return;
  // One already waiting keeps its place in the list; only the paths that unshield take it out.
  if (std::ranges::count(m_setShieldDisHandle, uHandle) > 0) return;
  // One that was shielded when it ceased to count is so still.
  const bool shield = !mustBeSeen(display) && !hasRoomFor(uHandle);
  if (shield) m_setShieldDisHandle.push_back(uHandle);
  visibility.SetShieldForCrowd(shield);
}

void ShieldPolicy::CheckUnShield(uint32_t uHandle, DisplayObjectVx& display, bool bRemoveFromStrategy) {
  DisplayVisibility& visibility = display.visibility();
  if (!hasHandle(uHandle, display) || isOff()) return;
  if (visibility.worldType() != eWorldType::eTrueWorld) {
    if (visibility.IsShielded())
      LDebug::Warning(
          "ObjectSingleton.CheckUnShield Error！ 可能是在px创建形象时 worldType 默认为 TrueWorld ，然后又修改了 "
          "worldType 导致的。");
  } else if (bRemoveFromStrategy) {
    leave(uHandle);
  } else if (std::erase(m_setShieldDisHandle, uHandle) > 0) {
    visibility.SetShieldForCrowd(false);
  }
}

void ShieldPolicy::leave(uint32_t uHandle) {
  if (!m_counted[uHandle]) return;
  m_counted[uHandle] = false;
  // Nothing erased means it wasn't waiting, so its going may have freed a place. One that was
  // hidden for the crowd took none.
  const bool wasSeen = std::erase(m_setShieldDisHandle, uHandle) == 0;
  if (wasSeen && showsMore()) AutoUnShieldDisplay();
}

void ShieldPolicy::OnSetShield(uint32_t uHandle) {
  // It stops waiting but remains counted, so hasRoomFor goes by its present shield state.
  std::erase(m_setShieldDisHandle, uHandle);
  if (showsMore()) AutoUnShieldDisplay();
}

void ShieldPolicy::OnDisplayDeleted(uint32_t uHandle) {
  // Set before leave, which may try to unshield at once. Each deletion restarts the wait, so a
  // whole series of them is followed by one round of showing.
  mDelDisplayTimeStamp = GlobalConfig::Time_Ms();
  leave(uHandle);
}

void ShieldPolicy::AutoUnShieldDisplay() {
  // While the wait lasts, the flag stays set and Update tries again.
  mbToUnShield = GlobalConfig::Time_Ms() - mDelDisplayTimeStamp < cUnShieldTime;
  // Room is judged anew after each one shown. With a limit of 5, three in sight and four waiting,
  // two are shown and two go on waiting.
  while (!mbToUnShield && ShieldCount() > 0 && hasRoomFor(m_setShieldDisHandle.front()))
    show(m_setShieldDisHandle.front());
}

// Takes the handle by value, because callers pass an element of the very list it is erased from.
void ShieldPolicy::show(uint32_t uHandle) {
  std::erase(m_setShieldDisHandle, uHandle);
  ObjectSingleton::Inst()->GetDisplayObject(uHandle)->visibility().SetShieldForCrowd(false);
}

void ShieldPolicy::countAnew() {
  const ObjectSingleton& objects = *ObjectSingleton::Inst();
  m_counted.reset();
  objects.displays().Each(
      [&](DisplayObjectVx& one) { m_counted[one.GetDisplayHandle()] = one.visibility().inPolicy(); });
  // Being counted is tested first, since only then is there surely a display to ask. The others
  // keep their order of waiting.
  std::erase_if(m_setShieldDisHandle, [&](uint32_t handle) {
    return !m_counted[handle] || !objects.GetDisplayObject(handle)->visibility().IsShieldedForCrowd();
  });
}

void ShieldPolicy::Update() {
  const ObjectSingleton& objects = *ObjectSingleton::Inst();
  const int32_t limit = EngineQualitySet::s_MaxShowComplexObjectNums;
  // While the strategy is off, the note is left standing; the first update after that reads and
  // clears it.
  const bool missed = !isOff() && std::exchange(m_missed, false);
  if (missed) countAnew();
  // The exchange stands on the left so that the new limit is stored each time. Only a lower limit
  // needs new checks, made from the highest handle down: with ten in sight and a limit of 6, the
  // four highest are hidden unless they must be seen. A higher limit is served by the last line.
  if (limit < std::exchange(m_limit, limit) || missed)
    for (uint32_t handle = m_counted.size(); --handle > 0;)
      if (m_counted[handle]) CheckShield(handle, *objects.GetDisplayObject(handle), false);
  // Meanwhile one may have become the player's, or carry him.
  for (size_t i = m_setShieldDisHandle.size(); i-- > 0;)
    if (mustBeSeen(*objects.GetDisplayObject(m_setShieldDisHandle[i]))) show(m_setShieldDisHandle[i]);
  if (mbToUnShield || (showsMore() && ShieldCount() > 0)) AutoUnShieldDisplay();
}

void ShieldPolicy::ForceUnShield(DisplayObjectVx* display) {
  if (ObjectSingleton::s_bAutoUnshield)
    return LDebug::Warning(
        "ForceUnShield 只有在禁用了px自动解除屏蔽 ObjectSingleton.s_bAutoUnshield 的情况下，才px可以去调用。");
  if (!display) return LDebug::Warning("ObjectSingleton.ForceUnShield display == null");
  // Having nothing to lift, or a display that is leaving, is no mistake and gives no warning.
  if (!display->visibility().IsShielded() || display->bWillDestroy()) return;
  display->visibility().SetShield(false);
}

// Only the bookkeeping is forgotten; displays that are shielded stay so.
void ShieldPolicy::ClearAllShield() {
  m_counted.reset();
  m_setShieldDisHandle.clear();
}

// False only for a root display whose object is hidden by category. Without an object the answer
// is true. The visibility is told the fresh category before the object is asked.
bool ShieldPolicy::CheckMaskDisplay(DisplayObjectVx& dis) {
  DynamicObject* object = dis._GetInnerObject();
  if (!object) return true;
  dis.visibility().SetCategoryHidden(object->AskCategory());
  return !object->IsCategoryHidden() || !dis.visibility().IsRoot();
}

}  // namespace client
