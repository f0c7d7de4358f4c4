/*
 * Loads the clips of floating numbers and keeps the table that links effects to them.
 * _LoadByCustom reads into fresh data and stores it only after Read has succeeded, so a throw
 * leaves the resource as it was. The table puts each row into two maps, which are filled and
 * cleared together.
 */
#include "objects/floating/FloatStringResource.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/error.h"

namespace client {

void FloatStringClipData::Read(KerrowStream& lf) {
  m_version = lf.ReadUInt();
  m_ListData.assign(size_t(lf.ReadCount(8)), {});
  for (AnimationClipData& clip : m_ListData) clip.Read(lf);
  // One check after the last clip covers all the reads before it.
  if (lf.Overrun()) throw BadData("the clips of floating numbers are cut off");
}

void FloatStringClipData::Save(KerrowStream& lf) const {
  lf.WriteUInt(m_version);
  lf.WriteUInt(uint32_t(m_ListData.size()));
  for (const AnimationClipData& clip : m_ListData) clip.Save(lf);
}

bool FloatStringResource::_LoadByCustom() {
  if (!GetStream() || GetStream()->Length() == 0) return false;
  const auto clips = std::make_shared<FloatStringClipData>();
  clips->Read(*GetStream());
  m_aAnimationClipData = clips;
  return true;
}

std::shared_ptr<const AnimationClipData> FloatStringResource::FindClip(std::string_view name) const {
  if (!IsLoaded()) return nullptr;
  const auto& clips = m_aAnimationClipData->m_ListData;
  // The search runs from the back, so that the last of several clips with one name is found.
  const auto found = std::ranges::find(clips.rbegin(), clips.rend(), name, &AnimationClipData::_name);
  if (found == clips.rend()) return nullptr;
  // This pointer shares ownership of the whole list while it points at one clip, so the list lives
  // on after _DestoryRes for as long as somebody holds the clip.
  return {m_aAnimationClipData, &*found};
}

void FloatStringResource::DestroyGameObject(const Value&) { LDebug::Warning("调用错误，不应该px有这个调用"); }

void FloatStringCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  m_MapCsv.clear();
  m_mapResNameCSV.clear();
}

void FloatStringCsv::_Load() {
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    const FLOATSTRING_STRUCT one{m_csv->GetData(row, idx_strEffectName), m_csv->GetData(row, idx_strResName)};
    m_MapCsv.set(one.strEffectName, one);
    m_mapResNameCSV.set(one.strResName, one);
  }
}

void FloatStringCsv::_Save(bool bClearOldData) {
  CsvWrapper::_Save(bClearOldData);
  // Rows are written from the map by effect, since effects that share a clip have just one entry
  // in the other.
  for (const auto& [name, one] : m_MapCsv) addRow({name, one.strResName});
}

}  // namespace client
