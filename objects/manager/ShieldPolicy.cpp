#include "objects/manager/ShieldPolicy.h"

#include <algorithm>
#include <utility>

#include "core/LDebug.h"
#include "core/config/EngineQualitySet.h"
#include "core/config/GlobalConfig.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"

namespace client {

ShieldPolicy::ShieldPolicy() : mDelDisplayTimeStamp(GlobalConfig::Time_Ms()) {}

// One more may be seen beside the others. Whom a script has shielded takes nobody's place.
bool ShieldPolicy::hasRoomFor(uint32_t uHandle) const {
  int32_t others = 0;
  for (uint32_t other = 1; other < m_counted.size(); ++other)
    if (m_counted[other] && other != uHandle)
      others += !ObjectSingleton::Inst()->GetDisplayObject(other)->visibility().bShield();
  return others < EngineQualitySet::s_MaxShowComplexObjectNums;
}

static bool showsMore() { return ObjectSingleton::s_bUseShieldStrategy && ObjectSingleton::s_bAutoUnshield; }

// A deleted one still has its number, which may be another's by now.
static bool takesPart(uint32_t handle, const DisplayObjectVx& display) {
  return ObjectSingleton::s_bUseShieldStrategy && ObjectSingleton::Inst()->GetDisplayObject(handle) == &display;
}

void ShieldPolicy::CheckShield(uint32_t uHandle, DisplayObjectVx& display, bool bAddToStrategy) {
  DisplayVisibility& visibility = display.visibility();
  if (!takesPart(uHandle, display) || visibility.worldType() != eWorldType::eTrueWorld) return;
  if (bAddToStrategy) m_counted[uHandle] = true;
  if (!m_counted[uHandle] || visibility.IsShieldedByScript()) return;
  if (std::ranges::count(m_setShieldDisHandle, uHandle) > 0) return;
  // One that was shielded when it ceased to count is so still.
  const bool shield = !visibility.ImportantDisplayObject() && !hasRoomFor(uHandle);
  if (shield) m_setShieldDisHandle.push_back(uHandle);
  visibility.SetShieldForCrowd(shield);
}

void ShieldPolicy::CheckUnShield(uint32_t uHandle, DisplayObjectVx& display, bool bRemoveFromStrategy) {
  DisplayVisibility& visibility = display.visibility();
  if (!takesPart(uHandle, display)) return;
  if (visibility.worldType() != eWorldType::eTrueWorld) {
    if (visibility.bShield())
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
  const bool wasSeen = std::erase(m_setShieldDisHandle, uHandle) == 0;
  if (wasSeen && showsMore()) AutoUnShieldDisplay();
}

void ShieldPolicy::OnSetShield(uint32_t uHandle) {
  std::erase(m_setShieldDisHandle, uHandle);
  if (showsMore()) AutoUnShieldDisplay();
}

void ShieldPolicy::OnDisplayDeleted(uint32_t uHandle) {
  mDelDisplayTimeStamp = GlobalConfig::Time_Ms();
  leave(uHandle);
}

void ShieldPolicy::AutoUnShieldDisplay() {
  mbToUnShield = GlobalConfig::Time_Ms() - mDelDisplayTimeStamp < cUnShieldTime;
  while (!mbToUnShield && ShieldCount() > 0 && hasRoomFor(m_setShieldDisHandle.front())) {
    DisplayObjectVx& display = *ObjectSingleton::Inst()->GetDisplayObject(m_setShieldDisHandle.front());
    m_setShieldDisHandle.erase(m_setShieldDisHandle.begin());
    display.visibility().SetShieldForCrowd(false);
  }
}

void ShieldPolicy::Update() {
  const int32_t limit = EngineQualitySet::s_MaxShowComplexObjectNums;
  const bool rose = limit > std::exchange(m_limit, limit);
  if (mbToUnShield || (rose && showsMore())) AutoUnShieldDisplay();
}

void ShieldPolicy::ForceUnShield(DisplayObjectVx* display) {
  if (ObjectSingleton::s_bAutoUnshield)
    return LDebug::Warning(
        "ForceUnShield 只有在禁用了px自动解除屏蔽 ObjectSingleton.s_bAutoUnshield 的情况下，才px可以去调用。");
  if (!display) return LDebug::Warning("ObjectSingleton.ForceUnShield display == null");
  if (!display->visibility().bShield() || display->bWillDestroy()) return;
  display->visibility().SetShield(false);
}

void ShieldPolicy::ClearAllShield() {
  m_counted.reset();
  m_setShieldDisHandle.clear();
}

bool ShieldPolicy::CheckMaskDisplay(DisplayObjectVx& dis) {
  DisplayVisibility& visibility = dis.visibility();
  const uint32_t mask = dis.IsInited() ? visibility.ROVMask() : 0;
  if (mask == 0 || !visibility.IsRoot()) return true;
  const bool visible =
      visibility.IsShow() ? RenderObjectVisiableMask::Admit(mask) : !RenderObjectVisiableMask::IsHidden(mask);
  if (visible != visibility.IsShowing()) visibility.SetVisible(visible);
  return visible;
}

}  // namespace client
