/*
 * Creates tables on demand from registered creators and fills them from packs. LoadStream first
 * walks a pack and notes where each body lies; a forced load then reads the bodies at once, any
 * other keeps stream, texts and places until LoadCsvByNames asks for them. While bodies are read,
 * the texts of the pack stand in the one string pool that all raw tables share, so two packs must
 * not be read at the same time. m_lock guards the map of created tables, not the loading.
 */
#include "core/tables/CsvWrapperManager.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"

namespace client {

namespace {

// Number 1 first.
constexpr std::string_view kNames[] = {"resinfo",
                                       "animation",
                                       "displayconfig",
                                       "map",
                                       "photostage",
                                       "objectanimationresid",
                                       "resourcereleaseship",
                                       "virtualpoint",
                                       "shaderindex",
                                       "posteffect",
                                       "uiinfo",
                                       "floatstring",
                                       "featureinfo",
                                       "elementinfo",
                                       "cutsceneinfo",
                                       "scene2dinfo"};

// The texts of a pack are the tables' string pool while it is read.
class PoolScope {
 public:
  explicit PoolScope(CsvEx::Texts& pool) : pool_(pool), before_(CsvEx::SetStringPool(std::move(pool))) {}
  // Hands the texts back to the caller's list, which is empty in between; so a waiting pack can
  // lend the same texts to one load after another.
  ~PoolScope() { pool_ = CsvEx::SetStringPool(std::move(before_)); }

 private:
  CsvEx::Texts& pool_;
  CsvEx::Texts before_;
};

int32_t numberOf(const std::string& name) {
  const int32_t id = AllCSV::String2Int(name);
  // eCoreEnd stands for "not a core table"; only then is the hook asked, so it can't give a core
  // name another number.
  return id == eAllCSV::eCoreEnd && CsvWrapperManager::f_OutCsvString2Type
             ? CsvWrapperManager::f_OutCsvString2Type(name)
             : id;
}

}  // namespace

int32_t AllCSV::String2Type(std::string_view name) {
  // Numbers are places plus one: "animation" at place 1 is table 2.
  for (size_t i = 0; i < std::size(kNames); ++i)
    if (name == kNames[i]) return int32_t(i) + 1;
  return eAllCSV::eCoreEnd;
}
std::string AllCSV::Type2String(int32_t id) {
  return id >= 1 && id <= int32_t(std::size(kNames)) ? std::string(kNames[size_t(id - 1)]) : "";
}
int32_t AllCSV::IntToType(int32_t id) {
  if (Type2String(id).empty()) throw Error("未知的csv文件---" + std::to_string(id));
  return id;
}

CsvOutString2Type CsvWrapperManager::f_OutCsvString2Type;
bool CsvWrapperManager::s_CheckCsvData = false;

void CsvWrapperManager::AddCSVCreate(int32_t id, const std::string& name, OnCreateCSV creator) {
  // The first creator stays, and the name of the refused one isn't registered either.
  if (m_MapCsvCreate.contains(id)) return LDebug::Warning("重复px的csv标志ID--", id);
  m_MapCsvCreate.set(id, std::move(creator));
  m_mapString2ID.set(name, id);
}

std::shared_ptr<CsvWrapper> CsvWrapperManager::CreateCSV(int32_t id) const {
  const OnCreateCSV* creator = m_MapCsvCreate.find(id);
  return creator ? (*creator)() : nullptr;
}

std::shared_ptr<CsvWrapper> CsvWrapperManager::GetOrCreateCsv(int32_t id) {
  {
    const std::lock_guard lock(m_lock);
    if (const auto* table = m_MapCsv.find(id)) return *table;
  }
  auto table = CreateCSV(id);  // without the lock: it may ask for other tables
  if (!table) return nullptr;
  const std::lock_guard lock(m_lock);
  // Another thread may have created the same table meanwhile, so the answer comes from the map and
  // not from the local pointer.
  return *m_MapCsv.add(id, std::move(table)).first;
}

std::shared_ptr<CsvWrapper> CsvWrapperManager::GetorCreateCsvByString(std::string_view name) {
  const int32_t* id = m_mapString2ID.find(name);
  return id ? GetOrCreateCsv(*id) : nullptr;
}

int32_t CsvWrapperManager::GetorCsvTypeByString(std::string_view name) const {
  const int32_t* id = m_mapString2ID.find(name);
  if (!id) throw OutOfRange("no table is registered as \"" + std::string(name) + "\"");
  return *id;
}

// The table can't read beyond its body, whatever stands in it.
void CsvWrapperManager::load(int32_t id, KerrowStream& pack, const Body& body, bool forceReload) {
  const auto table = GetOrCreateCsv(id);
  if (!table) return;
  pack.Seek(body.offset);
  KerrowStream stream = KerrowStream::Over(pack.ReadView(uint32_t(body.length)));
  // A damaged table is logged and goes no further, so that the other tables of the pack are still
  // read.
  try {
    if (forceReload) table->ForceReload();
    // Flag and name belong to the raw table, which Destroy drops below, so they are set anew for
    // each load.
    table->setIsCombinStr(true);
    table->Csv().FileName = body.name;
    const eCsvErrorInfo result = table->LoadStream(stream);
    if (result != eCsvErrorInfo::eNone)
      LDebug::Error("table \"" + body.name + "\": ", CsvErrorInfo::ErrorMessage(result));
  } catch (const std::exception& e) {
    LDebug::Error("table \"" + body.name + "\": ", e.what());
  }
  table->Destroy();
}

bool CsvWrapperManager::LoadStream(KerrowStream& stream, bool forceReload) {
  CsvEx::Texts texts;
  if (GlobalConfig::s_nEngineVersion > 1) texts = CsvEx::ReadStringPool(stream);
  OrderedMap<int32_t, Body> bodies;
  for (int32_t tables = stream.ReadCount(6); tables > 0; --tables) {  // each has a name and a length at least
    const std::string name = stream.ReadString();
    if (GlobalConfig::UseDevelop()) LDebug::Warning(name, " being parse csv!");
    const int32_t id = numberOf(name);
    if (id == eAllCSV::eCoreEnd && s_CheckCsvData) LDebug::Error(name, "未知的csv类型");
    if (forceReload) RemoveCSV(id);
    // Created already in this walk, so a table can be asked for while its rows still wait.
    GetOrCreateCsv(id);
    // The length is read before the offset is taken, so the offset is that of the first byte of
    // the body.
    const int32_t length = stream.ReadInt(), offset = stream.GetOffset();
    stream.ReadView(uint32_t(length));
    // Left out only after its body was passed; otherwise the next name would be read from the
    // middle of it.
    if (id == 0 || id == eAllCSV::eCoreEnd) continue;
    // Of a table that is named twice, a forced load takes the later one.
    if (forceReload || !bodies.contains(id)) bodies.set(id, Body{name, offset, length});
  }
  // Checked before a body is read and before the waiting pack is replaced, so a pack that is cut
  // short leaves that one as it was.
  if (stream.Overrun()) throw OutOfRanceError("the table pack is cut short: ");

  if (forceReload) {
    const PoolScope scope(texts);
    for (const auto& [id, body] : bodies) load(id, stream, body, true);
    return true;
  }
  m_cacheStream = std::move(stream);
  m_cachePool = std::move(texts);
  m_pending = std::move(bodies);
  // Not a failure: the bodies wait for LoadCsvByNames.
  return false;
}

void CsvWrapperManager::loadPending(const std::vector<int32_t>& ids) {
  {
    // The scope must end before m_cachePool is cleared below, or its destructor would put the
    // texts back.
    const PoolScope scope(m_cachePool);
    for (const int32_t id : ids) {
      // The stream is there whenever a body waits, because it is dropped only once m_pending is
      // empty.
      if (const Body* body = m_pending.find(id))
        load(id, *m_cacheStream, *body, false);
      else
        LDebug::Warning("the table pack has no table ", id, " that waits");
      // Also after a failed load, so a damaged table isn't tried again.
      m_pending.erase(id);
    }
  }
  if (!m_pending.empty()) return;
  m_cacheStream.reset();
  m_cachePool = {};
}

bool CsvWrapperManager::LoadCsvByNames() {
  if (!m_cacheStream) {
    LDebug::Warning("LoadCsvByNames stream is null");
    return false;
  }
  while (!m_pending.empty()) {
    // A copy of the number, as loadPending erases the entry; that erasing is also what ends the
    // loop.
    const int32_t id = m_pending.begin()->first;
    LDebug::Log("load iType ", id, {}, 0);
    loadPending({id});
  }
  // Matters for a pack without tables: the loop never runs, and this call lets the stream go.
  loadPending({});
  return true;
}

bool CsvWrapperManager::LoadCsvByNames(const std::vector<std::string>& names) {
  if (!m_cacheStream) {
    LDebug::Warning("LoadCsvByNames stream is null");
    return false;
  }
  for (const std::string& name : names) {
    const int32_t id = numberOf(name);
    LDebug::Log("load csvName ", name, {}, 2);
    if (id < 1 || id == eAllCSV::eCoreEnd)
      LDebug::Warning("csvName ", name, " not find type");
    else
      loadPending({id});
  }
  loadPending({});
  return true;
}

void CsvWrapperManager::ClearUnUsedData(int32_t) {
  const std::lock_guard lock(m_lock);
  for (const auto& [id, table] : m_MapCsv) {
    // The walk ends at the first number above eCoreEnd; the tables from there on keep their raw
    // rows.
    if (id > eCoreEnd) return;
    table->UnLoadUnuse();
  }
}

}  // namespace client
