// MapCsv: the table "map", a row for every map that the game can enter.
//
//   if (MapRow row = MapCsv::Find(mapId)) ...
#pragma once

#include "core/tables/CsvWrapper.h"
#include "platform/base/ordered_map.h"
#include "scene/maps/MAPCSV_STRUCT.h"

namespace client {

class MapCsv final : public CsvWrapper {
 public:
  MapCsv() { m_bOnlyLoadCsv = false; }
  static std::shared_ptr<CsvWrapper> CreateCSV() { return std::make_shared<MapCsv>(); }

  // None when there is no such row: in this table, or in the one of the running game.
  MapRow GetMapCsv(int32_t id) const { return m_mapMapCsv.get(id); }
  static MapRow Find(int32_t id);
  // A row of that number is replaced, with an error.
  void AddMapCsv(int32_t id, std::shared_ptr<MAPCSV_STRUCT> row);
  void RemoveMapCsv(int32_t id) { m_mapMapCsv.erase(id); }

  void ReCreateCSVTitle() override;
  // A float within a cell of several numbers that is none throws BadData.
  void _Load() override;
  void _Save(bool bClearOldData) override;
  void ClearCsv() override;

 private:
  OrderedMap<int32_t, std::shared_ptr<MAPCSV_STRUCT>> m_mapMapCsv;
};

}  // namespace client
