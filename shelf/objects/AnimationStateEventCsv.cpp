/*
 * Turns the rows of the table into records found by their id. Each row is also registered with
 * AEvent, so loading reaches beyond this object.
 */
#include "shelf/objects/AnimationStateEventCsv.h"

#include "core/text/StringProxy.h"
#include "objects/animation/AEvent.h"
#include "platform/base/text.h"

namespace client {

void AnimationStateEventCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  m_mapAniCSV.clear();
}

void AnimationStateEventCsv::_Load() {
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    ANIMATIONSTATEEVENT event{m_csv->GetIntData(row, idx_AniID), m_csv->GetIntData(row, idx_First)};
    // One cell holds several ids: "12_15_20" gives 12, 15 and 20.
    for (const std::string& id : split(m_csv->GetData(row, idx_ReleaseID), "_"))
      event.listReleaseID.push_back(StringProxy::String2Int(id));
    event.uBreakType = m_csv->GetIntData(row, idx_SameBreak);
    event.uEndReturn = m_csv->GetIntData(row, idx_EndReturn);
    event.strinfo = m_csv->GetData(row, idx_info);
    AEvent::RegNewEvent(event.uID, event.uBreakLevel, event.strinfo);
    m_mapAniCSV.set(event.uID, event);
  }
}

}  // namespace client
