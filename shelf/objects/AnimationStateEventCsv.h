// AnimationStateEventCsv: the events of the animation trees as a table, for tools. Loading it registers them.
#pragma once

#include "core/tables/CsvWrapper.h"
#include "platform/base/ordered_map.h"

namespace client {

struct ANIMATIONSTATEEVENT {
  int32_t uID = 0, uBreakLevel = 0;
  std::vector<int32_t> listReleaseID;  // its animations
  int32_t uBreakType = 0, uEndReturn = 0;
  std::string strinfo;
};

class AnimationStateEventCsv final : public CsvWrapper {
 public:
  static constexpr int32_t idx_AniID = 0, idx_First = 1, idx_ReleaseID = 2, idx_SameBreak = 3, idx_EndReturn = 4,
                           idx_info = 5;
  static std::shared_ptr<CsvWrapper> CreateCSV() { return std::make_shared<AnimationStateEventCsv>(); }

  // None when there is no such row.
  const ANIMATIONSTATEEVENT* GetAniCSV(int32_t id) const { return m_mapAniCSV.find(id); }

  void ClearCsv() override;
  void _Load() override;

 private:
  OrderedMap<int32_t, ANIMATIONSTATEEVENT> m_mapAniCSV;
};

}  // namespace client
