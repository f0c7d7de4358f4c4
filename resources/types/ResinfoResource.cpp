/*
 * Reads the start file into the engine's tables and finds the rows of resources. LoadCustom takes
 * the text pool first and then calls readEntry for each entry, which goes to the component orders,
 * the shader properties or the table of its name. The manager remembers the resource with the id
 * s_Resinfo, and CheckResInfo looks into its table.
 */
#include "resources/types/ResinfoResource.h"

#include "components/ComponentConfig.h"
#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "core/tables/CsvWrapperManager.h"
#include "graphics/ShaderManager.h"
#include "platform/base/log.h"
#include "platform/base/number.h"

namespace client {

std::shared_ptr<CsvWrapper> ResinfoResource::GetCsvByName(std::string_view strname) const {
  const int32_t id = AllCSV::String2Type(strname);
  if (id == eAllCSV::eResinfo) return m_csv;
  if (id != eAllCSV::eCoreEnd) return CsvWrapperManager::Inst()->GetOrCreateCsv(id);
  logWarning(std::string(strname) + "未知的csv类型");
  return nullptr;
}

bool ResinfoResource::LoadCustom() {
  m_csv = CsvWrapperManager::Inst()->GetOrCreateCsv<AllResinfo_Csv>(eAllCSV::eResinfo);
  const StreamPtr stream = GetStream();
  if (!stream || stream->Length() == 0) return false;
  // Reset first, so that a reload that throws midway leaves the resource not loaded.
  m_bLoadOk = false;
  // The tables share their texts while the file is read.
  struct Pool {
    // Cleared at both ends, also when an entry throws, so that texts of one file never serve
    // another.
    Pool() { CsvEx::ClearStringPool(); }
    ~Pool() { CsvEx::ClearStringPool(); }
  } pool;
  // From engine version 2 on the pool stands before the entries, so it must be read before their
  // number.
  if (GlobalConfig::s_nEngineVersion > 1) CsvEx::SetStringPool(CsvEx::ReadStringPool(*stream));
  for (int32_t entries = stream->ReadCount(6); entries > 0; --entries) readEntry(*stream);
  SetStream(nullptr);
  m_bLoadOk = true;
  if (!GlobalConfig::UseDevelop()) CsvWrapperManager::Inst()->ClearUnUsedData(100);
  return true;
}

// An entry is a name, the length of what follows, and that. What is known is read as it stands; the length is only good
// for passing the rest.
void ResinfoResource::readEntry(KerrowStream& stream) {
  const std::string entry = stream.ReadString();
  const int32_t length = stream.ReadInt(), begin = stream.GetOffset();
  const auto pass = [&] {
    // In a stream of 100 bytes with begin at 40, a length of 60 leads just to the end, and 61
    // throws.
    if (stream.Overrun() || length < 0 || uint32_t(length) > stream.Length() - uint32_t(begin))
      throw BadData("the entry \"" + entry + "\" can't be passed");
    // Counted from begin and not from the present offset, so it also works after a table was read
    // in part.
    stream.Seek(begin + length);
  };
  if (entry == "executionorder") {  // of components
    for (int32_t n = stream.ReadCount(6); n > 0; --n) {
      const std::string component = stream.ReadString();
      ComponentConfig::SetOrder(component, stream.ReadInt());
    }
    return;
  }
  if (entry == "shaderpropertyinfo") {
    ShaderManager* shaders = ShaderManager::Inst();
    if (!shaders) return pass();
    shaders->ReadPropertyData(stream);
    return;
  }

  const std::shared_ptr<CsvWrapper> table = GetCsvByName(entry);
  if (table && m_bForceReload) table->ForceReload();
  // A table that is loaded already keeps its records, and its entry is skipped.
  if (!table || table->IsLoaded()) return pass();
  table->setIsCombinStr(true);
  table->Csv().FileName = entry;
  std::string fault;
  try {
    const eCsvErrorInfo result = table->LoadStream(stream);
    if (result != eCsvErrorInfo::eNone) fault = CsvErrorInfo::ErrorMessage(result);
  } catch (const std::exception& e) {
    // Exceptions and error codes end in the same text, and are treated alike below.
    fault = e.what();
  }
  table->Destroy();  // the cells; its records stay
  if (fault.empty()) return;
  fault = "table \"" + entry + "\": " + fault;
  // Without the resource table nothing can be found, so its fault ends the load. Another table's
  // fault is only logged, and passing the entry puts the stream at the next one.
  if (table == m_csv) throw BadData(fault);
  LDebug::Error(fault);
  pass();
}

ResourcePtr ResInfoResourceManager::CreateResource(const ResInfoPtr& resInfo) {
  const auto res = std::make_shared<ResinfoResource>(resInfo);
  if (resInfo->m_ResID == DataConfig::s_Resinfo) m_spBaseInfo = res;
  return res;
}

ResInfoPtr ResInfoResourceManager::CheckResInfo(int32_t nRef) {
  const bool loaded = m_spBaseInfo && m_spBaseInfo->IsLoaded();
  // A row of the table goes before a made one. Both ends of the dynamic range belong to it.
  if (ResInfoPtr row = loaded ? m_spBaseInfo->GetResInfoByID(nRef) : nullptr) return row;
  if (nRef < DataConfig::s_DynamicRes || nRef > DataConfig::s_DynamicResEnd) return nullptr;
  auto row = std::make_shared<ResInfo>("dynamic" + toText(nRef), "dynamic", 0, eResType::eDynamic, 0, nRef);
  // Once the table is loaded, later calls find this row there; until then each call makes a new
  // one.
  if (const auto table = GetCsv()) table->AddRes(row);
  return row;
}

}  // namespace client
