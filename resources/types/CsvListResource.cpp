/*
 * Passes the table pack to CsvWrapperManager, on a worker or the main thread as the configuration
 * says.
 */
#include "resources/types/CsvListResource.h"

#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "core/tables/CsvWrapperManager.h"

namespace client {

bool CsvListResource::IsSupportParallel() const { return !GlobalConfig::s_CsvDataLoadByMainThread; }

void CsvListResource::LoadCustomByParallel() {
  try {
    LoadCustom();
  } catch (const std::exception& e) {
    // Rethrown as BadData with the original text at its end, so the cause stays in the message.
    throw BadData(std::string("加载策划表时出现错误") + e.what());
  }
}

bool CsvListResource::LoadCustom() {
  const StreamPtr& stream = GetStream();
  if (!stream || stream->Length() == 0) return false;
  CsvWrapperManager& tables = *CsvWrapperManager::Inst();
  // The stream is closed only if LoadStream returns true; otherwise it stays open.
  if (tables.LoadStream(*stream, m_bForceReload)) stream->Close();
  if (!GlobalConfig::UseDevelop() && GlobalConfig::s_CsvDataLoadAndInit) tables.ClearUnUsedData(100);
  m_Loaded = true;
  return true;
}

}  // namespace client
