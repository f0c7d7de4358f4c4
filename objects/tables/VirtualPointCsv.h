// VirtualPointCsv: the table "virtualpoint": for a display the points that things hang on although its model has no
// such bone. A row is the display's id and a cell for each of six bones: "0" for none, or "x_y_z_rx_ry_rz_follow",
// where follow is 1 for the position, 2 for the rotation and 3 for both.
#pragma once

#include <array>

#include "objects/engine/ObjectEnums.h"
#include "objects/tables/ObjectTable.h"

namespace client {

class VIRTUALPOINT {
 public:
  static constexpr int32_t kSlots = 6;
  // eBody, with an error, for another number; 8 for another bone.
  static eBoneName Index2BoneName(int32_t slot);
  static int32_t BoneName2Index(eBoneName bone);

  int32_t _uID = 0;

  // A cell that isn't as it should be is logged, and no point.
  void FromString(int32_t slot, std::string_view cell);
  int32_t GetValidCount() const;
  // False and zero for a bone that is no point of this display.
  bool IsValid(eBoneName bone) const { return pointOf(bone).valid; }
  Vec3 GetOriginPosition(eBoneName bone) const { return pointOf(bone).offset; }
  Vec3 GetOriginEuler(eBoneName bone) const { return pointOf(bone).euler; }
  bool IsPositionEnabled(eBoneName bone) const { return pointOf(bone).followsPosition; }
  bool IsRotationEnabled(eBoneName bone) const { return pointOf(bone).followsRotation; }

 private:
  struct Point {
    bool valid = false, followsPosition = false, followsRotation = false;
    Vec3 offset, euler;
  };
  Point pointOf(eBoneName bone) const;

  std::array<Point, kSlots> m_points;
};

class VirtualPointCsv final : public ObjectTable<VirtualPointCsv, eAllCSV::eVirtualPoint> {
 public:
  using Record = std::shared_ptr<VIRTUALPOINT>;
  static constexpr int32_t idx_ID = 0, idx_max = 7;

  // None when there is no such row.
  Record GetVirtualPoint(int32_t id) const { return m_mapVirtualPoint.get(id); }
  void AddVirtualPoint(const Record& row) {
    if (row) m_mapVirtualPoint.set(row->_uID, row);
  }
  void RemoveVirtualPoint(int32_t id) { m_mapVirtualPoint.erase(id); }

  void ClearCsv() override;
  void _Load() override;

 private:
  OrderedMap<int32_t, Record> m_mapVirtualPoint;
};

}  // namespace client
