/*
 * Names voice files by a running number under the write path, and passes playback events to the
 * event manager if there is one.
 */
#include "app/voice/IRecorder.h"

#include "core/config/BuildConfig.h"
#include "engine/lua/EventMgr.h"

namespace client {

std::string IRecorder::Folder() { return BuildConfig::GetWritePath() + "/gme_voice/"; }

// After UINT32_MAX comes 1, so 0 is never given.
uint32_t IRecorder::GetRecordFileId() { return m_RecordFileId = m_RecordFileId == UINT32_MAX ? 1 : m_RecordFileId + 1; }

std::string IRecorder::GetFilePath(uint32_t& id) {
  id = GetRecordFileId();
  return Folder() + std::to_string(id) + ".silk";
}

void IRecorder::Raise(const char* event, const std::string& url) {
  if (EventMgr* events = EventMgr::Inst()) events->RaiseEventString(event, url);
}

}  // namespace client
