#include "core/config/EngineQualitySet.h"

#include <algorithm>

#include "core/Classes.h"
#include "core/Hooks.h"
#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "platform/gfx/render/samples.h"

namespace client {

void EngineQualitySet::setQLevel(int32_t level) {
  static constexpr struct {
    int32_t *complexObjects, *combines, *elements, *trails;
  } limits[] = {
      {&s_MaxShowComplexObjectNums0, &s_MaxSameTimeElementCombineNums0, &s_MaxSameTimeCreatedEleNum0,
       &s_MaxTrailBehaviour0},
      {&s_MaxShowComplexObjectNums1, &s_MaxSameTimeElementCombineNums1, &s_MaxSameTimeCreatedEleNum1,
       &s_MaxTrailBehaviour1},
      {&s_MaxShowComplexObjectNums2, &s_MaxSameTimeElementCombineNums2, &s_MaxSameTimeCreatedEleNum2,
       &s_MaxTrailBehaviour2},
  };
  s_QLevel = std::clamp(level, 0, 2);
  s_CurQuality = eEngineQuality(s_QLevel);
  s_AllowShadow = true;
  s_OpenRunTimerShadow = s_OpenRunTimerDistortion = s_QLevel == 2;
  allowSamples(s_QLevel == 2);

  const auto& limit = limits[level < 0 ? 1 : s_QLevel];
  s_MaxShowComplexObjectNums = *limit.complexObjects;
  s_MaxTheSameTimeElementCombineNums = *limit.combines;
  s_MaxSameTimeCreatedEleNum = *limit.elements;
  s_MaxTrailBehaviour = *limit.trails;
  if (s_QLevel == 2) s_MaxDistortionObjectNums = 16;
  if (s_QLevel == 0) s_OpenSkeletonSmooth = level == 0;
  if (level < 0) {
    // Counted from the limits of the middle level.
    s_MaxTheSameTimeElementCombineNums = std::max(s_MaxTheSameTimeElementCombineNums - 5, 5);
    s_MaxSameTimeCreatedEleNum = std::max(s_MaxSameTimeCreatedEleNum - 5, 30);
    s_MaxShowComplexObjectNums = std::max(s_MaxShowComplexObjectNums - 3, 6);
    s_MaxTrailBehaviour = std::max(s_MaxTrailBehaviour - 2, 2);
    s_MaxDistortionObjectNums = std::max(s_MaxDistortionObjectNums - 2, 2);
  }

  SetPostEffectQuality();
  hooks().luaQualityLevel(s_QLevel);
}

void EngineQualitySet::SetPostEffectQuality() {
  // Post effects by number, and from which quality on they are allowed.
  static constexpr std::pair<int32_t, eEngineQuality> effects[] = {
      {1, eEngineQuality::eMidQuality},    // bloom
      {2, eEngineQuality::eHighQuality},   // motion blur
      {3, eEngineQuality::eHighQuality},   // distortion
      {7, eEngineQuality::eHighQuality},   // depth of field
      {9, eEngineQuality::eMidQuality},    // bloom plus
      {10, eEngineQuality::eHighQuality},  // scene distortion
      {11, eEngineQuality::eMidQuality},   // glow
      {12, eEngineQuality::eHighQuality},  // depth distortion
  };
  if (s_CurQuality < eEngineQuality::eLowQuality || s_CurQuality > eEngineQuality::eHighQuality) return;
  for (const auto& [effect, quality] : effects)
    hooks().allowPostEffect(eWorldType::eTrueWorld, effect, s_CurQuality >= quality);
}

void EngineQualitySet::setEnableAutoQLevel(bool enable) {
  m_bEnableAutoQLevel = enable;
  s_QLevelDownLastCheckTime = 0;
}

bool EngineQualitySet::CheckEngineState(float fDTime) {
  const bool slow = m_bEnableAutoQLevel && GlobalConfig::GetAvgFps() < s_QLevelDownFPS;
  s_QLevelDownLastCheckTime = slow ? s_QLevelDownLastCheckTime + fDTime : 0;
  if (s_QLevelDownLastCheckTime <= s_QLevelDownTime) return false;
  s_QLevelDownLastCheckTime = 0;
  setQLevel(s_QLevel - 1);
  return true;
}

void EngineQualitySet::describe(ClassOf<EngineQualitySet>& c) {
  c.name("EngineQualitySet")
      .open("QLevel", &QLevel, &setQLevel)
      .open("EnableAutoQLevel", &EnableAutoQLevel, &setEnableAutoQLevel);
  FOR_SCRIPTS(s_MaxShowComplexObjectNums, s_MaxTheSameTimeElementCombineNums, s_MaxSameTimeCreatedEleNum,
              s_MaxTrailBehaviour, s_MaxDistortionObjectNums, s_OpenRunTimerShadow, s_AllowShadow,
              s_OpenRunTimerDistortion, s_OpenSkeletonSmooth, s_OpenRunTimerDissolve, s_OpenUnderClipY, s_LoadSpeed,
              s_InitObjectSpeed, s_InstObjectSpeed, s_DisplayDestroySpeed, s_RayMaxDis, s_MaxAStarDis, s_QLevelDownFPS,
              s_QLevelDownTime);
  c.var("s_CurQuality", &s_CurQuality).fn("SetPostEffectQuality", &SetPostEffectQuality);
  FOR_SCRIPTS(s_MaxShowComplexObjectNums0, s_MaxShowComplexObjectNums1, s_MaxShowComplexObjectNums2,
              s_MaxSameTimeElementCombineNums0, s_MaxSameTimeElementCombineNums1, s_MaxSameTimeElementCombineNums2,
              s_MaxSameTimeCreatedEleNum0, s_MaxSameTimeCreatedEleNum1, s_MaxSameTimeCreatedEleNum2,
              s_MaxTrailBehaviour0, s_MaxTrailBehaviour1, s_MaxTrailBehaviour2, CheckEngineState);
}

}  // namespace client
