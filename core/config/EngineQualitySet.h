// EngineQualitySet: the quality level (0 low, 1 middle, 2 high) and how much of everything it allows.
//
//   EngineQualitySet::setQLevel(1);
//   if (trails < EngineQualitySet::s_MaxTrailBehaviour) ...
#pragma once

#include <cstdint>

#include "core/Enum.h"
#include "core/Platform.h"

namespace platform {
template <class T>
class ClassOf;
}

namespace client {

CLIENT_ENUM(eEngineQuality, eLowQuality, eMidQuality, eHighQuality);

class EngineQualitySet {
 public:
  static int32_t QLevel() { return s_QLevel; }
  // Above 2 counts as 2. Below 0 is level 0 with still lower limits; distortion objects get fewer each time.
  static void setQLevel(int32_t level);

  // Lowers the level by one once the frame rate has stayed low for long; the engine facade asks each frame.
  static bool EnableAutoQLevel() { return m_bEnableAutoQLevel; }
  static void setEnableAutoQLevel(bool enable);
  // True when it did.
  static bool CheckEngineState(float fDTime);

  // Allows the main world the post effects of the present quality.
  static void SetPostEffectQuality();

  // At the same time: complex objects shown, effects, effect elements, trails, distorting objects.
  static inline int32_t s_MaxShowComplexObjectNums = 120;
  static inline int32_t s_MaxTheSameTimeElementCombineNums = 40;
  static inline int32_t s_MaxSameTimeCreatedEleNum = 255;
  static inline int32_t s_MaxTrailBehaviour = 45;
  static inline int32_t s_MaxDistortionObjectNums = 16;
  // What the first four become at each level.
  static inline int32_t s_MaxShowComplexObjectNums0 = 30, s_MaxShowComplexObjectNums1 = 50,
                        s_MaxShowComplexObjectNums2 = 80;
  static inline int32_t s_MaxSameTimeElementCombineNums0 = 40, s_MaxSameTimeElementCombineNums1 = 50,
                        s_MaxSameTimeElementCombineNums2 = 60;
  static inline int32_t s_MaxSameTimeCreatedEleNum0 = 100, s_MaxSameTimeCreatedEleNum1 = 200,
                        s_MaxSameTimeCreatedEleNum2 = 255;
  static inline int32_t s_MaxTrailBehaviour0 = 10, s_MaxTrailBehaviour1 = 25, s_MaxTrailBehaviour2 = 35;

  static inline bool s_OpenRunTimerShadow = true;
  static inline bool s_AllowShadow = false;  // shadows are only switched on when this is true
  static inline bool s_OpenRunTimerDistortion = false;
  static inline bool s_OpenSkeletonSmooth = true;
  static inline bool s_OpenRunTimerDissolve = true;
  static inline bool s_OpenUnderClipY = true;

  // A frame's share: loaded resources told to their users, displays made ready, objects instantiated, displays
  // destroyed.
  static inline int32_t s_LoadSpeed = 8;
  static inline int32_t s_InitObjectSpeed = 4;
  static inline int32_t s_InstObjectSpeed = 1;
  static inline int32_t s_DisplayDestroySpeed = 4;

  static inline float s_RayMaxDis = 40;
  static inline float s_MaxAStarDis = 225;

  // The level falls when the average frame rate stays below the first for more than the second, in seconds.
  static inline float s_QLevelDownFPS = 24;
  static inline float s_QLevelDownTime = 20;

  static void describe(ClassOf<EngineQualitySet>& c);

 private:
  static inline int32_t s_QLevel = 2;
  static inline eEngineQuality s_CurQuality = eEngineQuality::eMidQuality;
  static inline float s_QLevelDownLastCheckTime = 0;
  static inline bool m_bEnableAutoQLevel = false;
};

}  // namespace client
