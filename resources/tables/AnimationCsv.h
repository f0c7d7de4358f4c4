// AnimationCsv: the table "animation": every action that a figure can play, by a number and a name, and whether it
// repeats. What it knows is there for the whole run, for everybody:
//
//   const int32_t run = AnimationCsv::GetAnimIndex("run");
//   if (AnimationCsv::IsLoop(run)) ...
//
// Main thread only.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/tables/CsvWrapper.h"
#include "platform/base/ordered_map.h"

namespace client {

struct ANIMATIONDATA {
  int32_t uAnimID = 1;
  std::string strName;
  bool bLoop = false;
};

class AnimationCsv final : public CsvWrapper {
 public:
  using Record = std::shared_ptr<ANIMATIONDATA>;
  static constexpr int32_t idx_AnimID = 0, idx_AniName = 1, idx_Loop = 2;

  AnimationCsv() { m_bOnlyLoadCsv = false; }
  static std::shared_ptr<CsvWrapper> CreateCSV() { return std::make_shared<AnimationCsv>(); }

  // One more than the highest number, from the first load on: how long an array with a place an animation must be.
  static inline int32_t s_MaxAnimationNums = 0;
  static int32_t GetAnimationCount() { return s_Nums; }

  static int32_t GetAnimIndex(std::string_view str);  // 0 for an unknown name
  static Record GetAniCSV(std::string_view str) { return s_mapAniCSV.get(str); }
  static int32_t GetStandAnimIndex() { return s_StandIndex; }
  // "stand" for a number outside the table, which is logged.
  static std::string GetAnimNameByIndex(int32_t uIdx);
  static bool IsLoop(int32_t idx);
  static bool IsLoop(std::string_view str) { return IsLoop(GetAnimIndex(str)); }

  // What the game sets for single animations: the seconds that one plays at least, and the part of its length at which
  // it starts, which is 0 for all others.
  static void SetMinAnimationTime(int32_t id, float fTime) { s_mapMinAnimationTime.set(id, fTime); }
  static void SetAnimationStartTime(int32_t id, float value) { s_mapAnimationStartTime.set(id, value); }
  static float GetAnimationStartTime(int32_t id) { return s_mapAnimationStartTime.get(id); }

  void ReCreateCSVTitle() override;
  void ClearCsv() override;
  void ForceReload() override;
  void _Load() override;
  void _Save(bool bClearOldData) override;

 private:
  static void InitAllAnimation();

  static inline OrderedMap<std::string, Record> s_mapAniCSV;
  static inline int32_t s_Nums = 1, s_StandIndex = 1;
  static inline std::vector<Record> s_listAni;  // by number; made once, and anew when an update reloads the table
  static inline OrderedMap<int32_t, float> s_mapMinAnimationTime, s_mapAnimationStartTime;
};

}  // namespace client
