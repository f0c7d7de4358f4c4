// CsvWrapperManager: all typed tables by number and name, and the table pack, the one file that holds them.
//
//   CsvWrapperManager::Inst()->AddCSVCreate(eAllCSV::eMap, "map", MapCsv::CreateCSV);
//   std::shared_ptr<MapCsv> maps = CsvWrapperManager::Inst()->GetOrCreateCsv<MapCsv>(eAllCSV::eMap);
//
// Main thread; but the pack may be read on a worker meanwhile.
#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Enum.h"
#include "core/frame/Singleton.h"
#include "core/tables/CsvWrapper.h"
#include "platform/base/ordered_map.h"

namespace client {

// The engine's own tables.
CLIENT_ENUM(eAllCSV, eResinfo = 1, eAnimation = 2, eDisplay = 3, eMap = 4, ePhotoStage = 5, eObjectAnimationResID = 6,
            eResourceReleaseship = 7, eVirtualPoint = 8, eShaderIndex = 9, ePostEffect = 10, eUIInfo = 11,
            eFloatString = 12, eFeatureInfo = 13, eElementInfo = 14, eCutSceneInfo = 15, eScene2DInfo = 16,
            eCoreEnd = 100);  // no table: what any other name gives
struct AllCSV {
  static int32_t String2Type(std::string_view name);
  static int32_t String2Int(std::string_view name) { return String2Type(name); }
  // "" for a number without a table.
  static std::string Type2String(int32_t id);
  // The number itself; throws Error when no table has it.
  static int32_t IntToType(int32_t id);
};

using OnCreateCSV = std::function<std::shared_ptr<CsvWrapper>()>;
using CsvOutString2Type = std::function<int32_t(const std::string& name)>;

class CsvWrapperManager : public SingletonOf<CsvWrapperManager> {
 public:
  // The engine's tables have numbers up to this.
  static constexpr int32_t eCoreEnd = 150;
  // Tells the number of a table that AllCSV doesn't know: of one of the game's, or eAllCSV::eCoreEnd.
  static CsvOutString2Type f_OutCsvString2Type;
  // Logs names in the pack that nobody knows.
  static bool s_CheckCsvData;

  CsvWrapperManager() : SingletonOf(false, eSingletonInitDeclare::eCsvSingleton, eSingletonDeclare::eCsvSingleton) {}
  void InitSingleton() override {}
  void UnInitSingleton() override { m_MapCsv.clear(); }

  // The first registration of a number counts; another is a warning.
  void AddCSVCreate(int32_t id, const std::string& name, OnCreateCSV creator);
  // A new table, or none when nobody registered the number.
  std::shared_ptr<CsvWrapper> CreateCSV(int32_t id) const;
  // The one table of that number, made when it is first asked for. It is filled when the pack is read.
  std::shared_ptr<CsvWrapper> GetOrCreateCsv(int32_t id);
  // None when it is a table of another class.
  template <class T>
  std::shared_ptr<T> GetOrCreateCsv(int32_t id) {
    return std::dynamic_pointer_cast<T>(GetOrCreateCsv(id));
  }
  std::shared_ptr<CsvWrapper> GetorCreateCsvByString(std::string_view name);
  // The number under which the name was registered; one that wasn't throws OutOfRange.
  int32_t GetorCsvTypeByString(std::string_view name) const;
  // Forgets the table; whoever holds it keeps it.
  void RemoveCSV(int32_t id) {
    const std::lock_guard lock(m_lock);
    m_MapCsv.erase(id);
  }

  // Reads the table pack. With forceReload all tables are made and filled anew at once, and it answers true. Otherwise
  // it takes the stream over for LoadCsvByNames, and answers false. A damaged table is logged and left out.
  bool LoadStream(KerrowStream& stream, bool forceReload);
  // Fills the tables of the pack that weren't yet: all of them, or those of these names. When none is left the pack is
  // closed. False without a pack.
  bool LoadCsvByNames();
  bool LoadCsvByNames(const std::vector<std::string>& names);
  // Frees the raw rows of the engine's tables, up to the first table of the game.
  void ClearUnUsedData(int32_t bound = 0);

 private:
  // A table in the pack that waits to be read.
  struct Body {
    std::string name;
    int32_t offset = 0, length = 0;
  };
  void load(int32_t id, KerrowStream& pack, const Body& body, bool forceReload);
  void loadPending(const std::vector<int32_t>& ids);

  std::mutex m_lock;  // guards the next one
  OrderedMap<int32_t, std::shared_ptr<CsvWrapper>> m_MapCsv;
  OrderedMap<int32_t, OnCreateCSV> m_MapCsvCreate;
  OrderedMap<std::string, int32_t> m_mapString2ID;
  std::optional<KerrowStream> m_cacheStream;  // the pack, while tables in it wait
  CsvEx::Texts m_cachePool;                   // its texts
  OrderedMap<int32_t, Body> m_pending;
};

}  // namespace client
