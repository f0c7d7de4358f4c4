/*
 * Turns rows of the map table into MAPCSV_STRUCT records and back. Loading reads each row cell by
 * cell, splits the cells that hold several values, and files the record under its map number,
 * where Find and GetMapCsv look it up. Saving walks the same records and builds the cells anew,
 * partly from the parsed numbers and partly from the texts kept beside them. The column list, the
 * reader and the writer share no key but the position, so a new column must go to the same place
 * in all three.
 */
#include "scene/maps/MapCsv.h"

#include "core/LDebug.h"
#include "core/tables/CsvWrapperManager.h"
#include "core/text/StringProxy.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

namespace {

using Type = eCsvValueType;
constexpr Type kInt = Type::eTypeInt, kFloat = Type::eTypeNumber, kText = Type::eTypeString;
// The order here is that of the reads in readRow and of the list in cellsOf; a column moved in one
// place alone shifts the cells behind it.
constexpr struct {
  const char *title, *name;
  Type type;
} kColumns[] = {{"地图ID", "id", kInt},
                {"地图名", "name", kText},
                {"大小", "size", kText},
                {"类型", "type", kInt},
                {"场景配置", "scene", kInt},
                {"地形", "terrain", kInt},
                {"实体策略", "strategy", kInt},
                {"音乐", "sounds", kText},
                {"音乐间隔", "sound_delay", kText},
                {"出生点", "born", kText},
                {"环境特效", "environment", kInt},
                {"阻挡大小", "cell", kText},
                {"分块", "pieces", kText},
                {"可见范围", "visible", kText},
                {"泛光", "bloom", kInt},
                {"环境遮蔽", "ssao", kInt},
                {"角度", "angle", kFloat},
                {"有远景", "is_far_map", kInt},
                {"远景", "far_map", kInt},
                {"远景速度", "far_map_speed", kFloat},
                {"预加载ID", "pre_load_id", kText},
                {"预加载名", "pre_load_name", kText},
                {"默认高度", "height", kFloat},
                {"阴影状态", "shadow_state", kInt}};

void parse(std::string_view text, int32_t& number) { number = StringProxy::String2Int(text); }
void parse(std::string_view text, float& number) { number = StringProxy::String2Float(text); }

// "3_4". With fewer parts the two keep their values.
template <class T>
void parsePair(const std::string& text, const char* separator, T& first, T& second, const char* fault) {
  const std::vector<std::string_view> parts = splitViews(text, separator);
  // More than two parts are reported too, but the first two still count: "3_4_5" gives 3 and 4 and
  // an error, while "3" gives an error and no change.
  if (parts.size() != 2) LDebug::Error(fault);
  if (parts.size() < 2) return;
  parse(parts[0], first);
  parse(parts[1], second);
}

// Empty parts are skipped because cellsOf ends the list with a separator: "12;15;" gives 12 and
// 15.
void MakeSounds(MAPCSV_STRUCT& map) {
  for (const std::string_view id : splitViews(map.strSounds, ";"))
    if (!id.empty()) map.listSounds.push_back(StringProxy::String2Int(id));
  const std::vector<std::string_view> parts = splitViews(map.strSoundDelay, "_");
  // Unlike parsePair, this takes nothing from a cell with too many parts. The warning names the
  // map, so nMapID must be read before this is called.
  if (parts.size() != 2) return LDebug::Warning("MapSoundDelayInfoError---MapID---", map.nMapID);
  parse(parts[0], map.fSoundIntelVal);
  parse(parts[1], map.fSoundBeingDelay);
}

// One character, like "0", stands for none.
void MakePreLoads(MAPCSV_STRUCT& map) {
  if (map.strPreLoadName.size() > 1) map.listPreLoadName = split(map.strPreLoadName, "|");
  if (map.strPreLoadId.size() <= 1) return;
  // An id of 0 is reported but stays in the list.
  for (const std::string_view id : splitViews(map.strPreLoadId, "|"))
    if (map.listPreLoadId.emplace_back(StringProxy::String2Int(id)) == 0)
      LDebug::Error("Error in pre loading resource allocation 。 Please check the map.csv table .pre_load_id. column!");
}

MAPCSV_STRUCT readRow(CsvEx& csv, int32_t row) {
  // A table that is read fast gives its cells once, in order.
  int32_t column = 0;
  // Each call moves on to the next column, so every cell needs exactly one call, in table order.
  // Two of these calls must not be arguments of the same function, since C++ leaves open which
  // runs first.
  const auto whole = [&] { return csv.GetIntData(row, column++); };
  const auto number = [&] { return csv.GetFloatData(row, column++); };
  const auto text = [&] { return csv.GetData(row, column++); };

  MAPCSV_STRUCT map;
  map.nMapID = whole();
  map.strName = text();
  map.strSize = text();
  parsePair(map.strSize, "x", map.iSize_W, map.iSize_H, "map size invalid");
  // Numbers other than 0 and 2 become the standard type, and that is what a later save writes: a 7
  // comes back as eStandard.
  map.uType = MapType::GetMapType(whole());
  map.uSceneCfgResID = whole();
  map.uTerrainResID = whole();
  map.uEntityStrategy = whole();
  map.strSounds = text();
  map.strSoundDelay = text();
  MakeSounds(map);
  map.strBornPoint = text();
  parsePair(map.strBornPoint, "_", map.fBornX, map.fBornY, "出生点数px据错误!");
  map.uEnvEffect = whole();
  parsePair(text(), "_", map.iBlockSize_X, map.iBlockSize_Y,
            csv.IsBytes ? "地图的阻挡范围不px正确请确认大小" : "地图的阻挡px范围不正确请确认大小");
  parsePair(text(), "_", map.uMiniDivW, map.uMiniDivH,
            csv.IsBytes ? "地图格px式不正确请确认大小" : "地图格式不正确请确px认大小");
  parsePair(text(), "_", map.fVisiableR_W, map.fVisiableR_H, "地图可见范围不正确px请确认大小");
  map.uOpenBloom = whole();
  map.uOpenSSAO = whole();
  map.fAngle = number();
  map.uIsFarMap = whole();
  map.uFarMapResID = whole();
  map.fFarMapSpeed = number();
  map.strPreLoadId = text();
  map.strPreLoadName = text();
  MakePreLoads(map);
  map.fDefaultLevelHeight = number();
  map.iMapShadowState = whole();
  return map;
}

// Size, sounds, delays and the other pairs are built from the numbers, so a change to strSize or
// strSounds alone is lost on saving. The preload cells work the other way round: their texts are
// written and the parsed lists ignored.
ValueList cellsOf(const MAPCSV_STRUCT& map) {
  std::string sounds;
  for (const int32_t id : map.listSounds) sounds += toText(id) + ";";
  return {map.nMapID,
          map.strName,
          toText(map.iSize_W) + "x" + toText(map.iSize_H),
          int32_t(map.uType),
          map.uSceneCfgResID,
          map.uTerrainResID,
          map.uEntityStrategy,
          sounds,
          fixed(map.fSoundIntelVal, 4) + "_" + fixed(map.fSoundBeingDelay, 4),
          map.strBornPoint,
          map.uEnvEffect,
          shortest(map.iBlockSize_X) + "_" + shortest(map.iBlockSize_Y),
          toText(map.uMiniDivW) + "_" + toText(map.uMiniDivH),
          shortest(map.fVisiableR_W) + "_" + shortest(map.fVisiableR_H),
          map.uOpenBloom,
          map.uOpenSSAO,
          map.fAngle,
          map.uIsFarMap,
          map.uFarMapResID,
          map.fFarMapSpeed,
          map.strPreLoadId,
          map.strPreLoadName,
          map.fDefaultLevelHeight,
          map.iMapShadowState};
}

}  // namespace

MapRow MapCsv::Find(int32_t id) {
  // A missing table and a missing row both end in null, so the caller has one case to check.
  const auto table = CsvWrapperManager::Inst()->GetOrCreateCsv<MapCsv>(eAllCSV::eMap);
  return table ? table->GetMapCsv(id) : nullptr;
}

void MapCsv::AddMapCsv(int32_t id, std::shared_ptr<MAPCSV_STRUCT> row) {
  if (m_mapMapCsv.contains(id)) LDebug::Error("重复px的地图");
  m_mapMapCsv.set(id, std::move(row));
}

void MapCsv::ReCreateCSVTitle() {
  CsvEx::Texts titles, names;
  std::vector<Type> types;
  for (const auto& column : kColumns) {
    titles.push_back(column.title);
    names.push_back(column.name);
    types.push_back(column.type);
  }
  SetTitle(std::move(titles), std::move(names), std::move(types));
}

void MapCsv::_Load() {
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    const auto map = std::make_shared<MAPCSV_STRUCT>(readRow(*m_csv, row));
    // If two rows have the same number the later one wins, without the error that AddMapCsv logs.
    m_mapMapCsv.set(map->nMapID, map);
  }
}

void MapCsv::_Save(bool bClearOldData) {
  CsvWrapper::_Save(bClearOldData);
  for (const auto& [id, map] : m_mapMapCsv) {
    // cellsOf writes the text of the born point, so it is first renewed from the numbers, which
    // may have changed since loading. This alters the record itself and keeps three decimals: 12.5
    // and 7 become "12.500_7.000".
    map->strBornPoint = fixed(map->fBornX, 3) + "_" + fixed(map->fBornY, 3);
    addRow(cellsOf(*map));
  }
}

void MapCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  // Rows are shared, so a map that still holds its own keeps it after this.
  m_mapMapCsv.clear();
}

}  // namespace client
