/*
 * Holds the table of animations in static members, so that one load serves all callers. _Load
 * fills the map by name and then, if s_listAni is empty, builds that list by number from it.
 * GetAnimIndex looks in the map, GetAnimNameByIndex and IsLoop in the list.
 */
#include "resources/tables/AnimationCsv.h"

#include "core/LDebug.h"

namespace client {

void AnimationCsv::ReCreateCSVTitle() {
  using Type = eCsvValueType;
  SetTitle({"动作ID", "动作名", "循环"}, {"AnimID", "AniName", "Loop"},
           {Type::eTypeInt, Type::eTypeString, Type::eTypeBool});
}

void AnimationCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  s_mapAniCSV.clear();
}

void AnimationCsv::ForceReload() {
  CsvWrapper::ForceReload();
  // An empty list is the sign for _Load to build it anew; ClearCsv alone keeps the old one.
  s_listAni.clear();
}

void AnimationCsv::_Load() {
  s_Nums = 1;
  int32_t expected = 0;
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    const auto record = std::make_shared<ANIMATIONDATA>();
    record->uAnimID = m_csv->GetIntData(row, idx_AnimID);
    record->strName = m_csv->GetData(row, idx_AniName);
    record->bLoop = m_csv->GetBoolData(row, idx_Loop);
    if (record->strName.empty()) continue;

    // The first named row sets the start, and each later one must be one higher. With 1, 2, 4, 5
    // both 4 and 5 are logged, but stay in the table.
    expected = s_Nums == 1 ? record->uAnimID : expected + 1;
    if (expected != record->uAnimID) LDebug::Error("animation CSV , ID不连续，ID:", record->uAnimID);
    s_mapAniCSV.set(record->strName, record);
    ++s_Nums;
    if (record->strName == "stand") s_StandIndex = record->uAnimID;
  }
  if (s_listAni.empty()) InitAllAnimation();
}

void AnimationCsv::InitAllAnimation() {
  // s_Nums is one more than the count of named rows: numbers 1 to 3 need four places, and place 0
  // stays empty.
  s_listAni.assign(size_t(s_Nums), nullptr);
  for (const auto& [name, record] : s_mapAniCSV)
    if (size_t(record->uAnimID) < s_listAni.size()) s_listAni[size_t(record->uAnimID)] = record;
  s_MaxAnimationNums = s_Nums;
}

void AnimationCsv::_Save(bool bClearOldData) {
  CsvWrapper::_Save(bClearOldData);
  for (const auto& [name, record] : s_mapAniCSV)
    m_csv->SetData(addRow({record->uAnimID, name, record->bLoop}), idx_Loop, record->bLoop ? "1" : "0");
}

int32_t AnimationCsv::GetAnimIndex(std::string_view str) {
  const Record* record = s_mapAniCSV.find(str);
  return record ? (*record)->uAnimID : 0;
}

std::string AnimationCsv::GetAnimNameByIndex(int32_t uIdx) {
  if (uIdx < 1 || size_t(uIdx) >= s_listAni.size()) {
    LDebug::Warning("anim out of rance!", uIdx);
    return "stand";
  }
  const Record& record = s_listAni[size_t(uIdx)];
  return record ? record->strName : "";
}

bool AnimationCsv::IsLoop(int32_t idx) {
  // A negative number becomes a huge size_t, so the one comparison covers both ends.
  return size_t(idx) < s_listAni.size() && s_listAni[size_t(idx)] && s_listAni[size_t(idx)]->bLoop;
}

}  // namespace client
