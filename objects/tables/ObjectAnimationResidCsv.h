// ObjectAnimationResidCsv: the table "objectanimationresid": for each model the clips of its animations. A row is the
// model's resource, a description, a remark, and a resource for each animation from 1 on.
#pragma once

#include "objects/tables/ObjectTable.h"

namespace client {

struct OBJECTANIMTION {
  // The animations that are loaded ahead with a display.
  static constexpr int32_t IDX_OBJECT_ANIMATION_STAND = 1, IDX_OBJECT_ANIMATION_RUN = 7,
                           IDX_OBJECT_ANIMATION_FLYIDLE = 12, IDX_OBJECT_ANIMATION_FLYRUN = 13,
                           IDX_OBJECT_ANIMATION_EMPTYHANDRUN = 44;

  int32_t _uID = 0;
  std::string _strDesc;
  std::vector<int32_t> _listID;  // by animation

  // 0 when it has none.
  int32_t ResIdOf(int32_t animation) const { return uint32_t(animation) < _listID.size() ? _listID[animation] : 0; }
  // "0_12;1_hero;2_0;3_5001".
  std::string ToString() const;
};

class ObjectAnimationResidCsv final : public ObjectTable<ObjectAnimationResidCsv, eAllCSV::eObjectAnimationResID> {
 public:
  static constexpr int32_t idx_id = 0, idx_desc = 1, idx_error = 2, idx_AnimBegin = 3;

  // None when there is no such row.
  const OBJECTANIMTION* GetObjectAnimResIDCSV(int32_t id) const { return m_mapObjectAnim.find(id); }
  void AddObjectAnimResIDCSV(const OBJECTANIMTION& row) { m_mapObjectAnim.set(row._uID, row); }

  // The columns are those of the animations that AnimationCsv has now.
  void ReCreateCSVTitle() override;
  void ClearCsv() override;
  void _Load() override;
  void _Save(bool bClearOldData) override;

 private:
  OrderedMap<int32_t, OBJECTANIMTION> m_mapObjectAnim;
};

}  // namespace client
