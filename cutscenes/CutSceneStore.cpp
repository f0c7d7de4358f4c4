/*
 * Keeps one entry for each cut, keyed by its resource id. An entry starts with a file; when that
 * is loaded, OnRequestCutRes makes the cut from it and has the cut load what it shows, after which
 * tellWaiting calls those who wait. Get serves plays and preloads alike and removes an entry that
 * has failed. Preloads are also counted by name, apart from the entries, so giving one back and
 * dropping the cut are two steps.
 */
#include "cutscenes/CutSceneStore.h"

#include <set>

#include "core/LDebug.h"
#include "cutscenes/CutScenes.h"
#include "cutscenes/CutScenesResource.h"
#include "objects/tables/CutSceneCsv.h"
#include "platform/base/log.h"
#include "resources/ResourceSingleton.h"

namespace client {

int32_t CutSceneStore::IdOf(const std::string& cutName) { return CutSceneCsv::Table()->GetResIdByName(cutName); }

CutSceneStore::Found CutSceneStore::Get(int32_t id, int32_t weight, const CutSceneContextPtr& context) {
  if (id == 0) return {.lost = true};
  if (!m_entries.contains(id)) {
    const ResourcePtr file = CutScenes::Ask(id, bind<&CutSceneStore::OnRequestCutRes>(this), weight);
    if (!file) return {.lost = true};
    // The entry must be there before OnRequestCutRes, which takes the context from it. Weight and
    // context count only for the call that makes the entry; later ones are ignored.
    m_entries[id] = {.file = file, .context = context};
    if (file->IsLoaded()) OnRequestCutRes(file);
  }
  if (!m_entries.contains(id)) return {.lost = true};  // whoever was told of what it shows has let it go
  // Copied before Drop, so the caller's result outlives the entry. After that the next Get asks
  // for the file again.
  const Found found{m_entries.at(id).cut, m_entries.at(id).isLost()};
  if (found.lost) Drop(id);
  return found;
}

// A loaded file is turned into a cut, so one that has ended without a cut has failed or was of the
// wrong kind.
bool CutSceneStore::Entry::isLost() const { return cut ? cut->IsLost() : file->IsLoadEnd(); }

void CutSceneStore::DropLost(int32_t id) {
  if (const auto found = m_entries.find(id); found != m_entries.end() && found->second.isLost()) Drop(id);
}

void CutSceneStore::OnRequestCutRes(const ResourcePtr& res) {
  const int32_t id = res->ResID();
  const auto file = std::dynamic_pointer_cast<CutScenesResource>(res);
  if (!file) return LDebug::Error("CutScenesSingleton: this resource is no cutscene: ", id);
  const auto cut = std::make_shared<CutScenes>(file, m_entries[id].context);
  m_entries[id].file = nullptr;
  m_entries[id].cut = cut;
  // The cut is stored first, because this may call back at once and those called may use the
  // store. The local pointer keeps the cut alive if they drop it.
  cut->LoadAllNeedResource([this, id] { tellWaiting(id); });
}

void CutSceneStore::tellWaiting(int32_t id) {
  // The list is emptied before the calls, so a callback may preload or drop cuts. False sorts
  // before true: a list, then two single requests are told as single, single, list.
  if (m_entries.contains(id))
    for (const auto& [ofList, tell] : std::exchange(m_entries[id].waiting, {})) tell();
}

void CutSceneStore::Drop(int32_t id) {
  // The entry leaves the map before anything is released; its waiting callbacks go with it.
  if (const auto dropped = m_entries.extract(id))
    ResourceSingleton::Inst()->UnLoadResource(dropped.mapped().file, bind<&CutSceneStore::OnRequestCutRes>(this));
}

void CutSceneStore::Clear() {
  while (!m_entries.empty()) Drop(m_entries.begin()->first);
  mPreloadCutNames.clear();
}

// Loading ahead

void CutSceneStore::Preload(const std::string& cutName, int32_t callbackID, const OnCutSceneResLoaded& onResLoaded,
                            bool ofList) {
  const int32_t id = IdOf(cutName);
  if (id == 0)
    return LDebug::Warning("CutScenesSingleton.LoadCutSceneResource CutSceneInfo.csv has no resource for ", cutName);
  // Counted even when the cut turns out to be lost or nobody wants to be told.
  ++mPreloadCutNames[cutName];
  DropLost(id);
  const Found found = Get(id, 0);
  if (found.lost || !onResLoaded) return;
  if (found.cut && found.cut->IsAllResLoaded()) return onResLoaded(cutName, callbackID);
  m_entries[id].waiting.emplace(ofList, [=] { onResLoaded(cutName, callbackID); });
}

void CutSceneStore::PreloadList(const std::vector<std::string>& cutNames, int32_t callbackID,
                                const OnCutSceneResLoaded& onAllLoaded) {
  constexpr float kMostKilobytes = 15360;
  if (cutNames.empty()) return LDebug::Warning("CutSceneSingleton.LoadCutSceneListResource List is empty");

  OnCutSceneResLoaded onOne;
  if (onAllLoaded)
    onOne = [onAllLoaded, left = std::set(cutNames.begin(), cutNames.end()).size()](const std::string&,
                                                                                    int32_t id) mutable {
      if (--left == 0) onAllLoaded("", id);
    };
  std::set<std::string> seen;
  float sum = 0;
  for (const std::string& name : cutNames) {
    // With a callback, {"a", "b", "a"} sets left to 2 and "a" is preloaded once. Without one the
    // repeat is preloaded too, so "a" has to be taken back twice.
    if (onAllLoaded && !seen.insert(name).second) {
      LDebug::Log("CutScenesSingleton.LoadCutSceneListResource the list repeats a name,", " cutName = ", name);
      continue;
    }
    Preload(name, callbackID, onOne, true);
    const auto table = CutSceneCsv::Table();
    // Only a warning, loading goes on. The sum is of this call alone: sizes of 9000 and 7000 make
    // 16000 and warn at the second name.
    if (const CUTSCENEINFO* row = table->mapName2Csv.find(name); row && (sum += row->totalResSize) > kMostKilobytes)
      LDebug::Warning(name, ": the resources of the preloaded cutscenes are over the limit (15MB). ", sum);
  }
}

int32_t CutSceneStore::TakePreload(const std::string& cutName) {
  const int32_t id = IdOf(cutName);
  if (id == 0) return 0;
  const auto count = mPreloadCutNames.find(cutName);
  if (count == mPreloadCutNames.end()) return logInfo("this cutscene is released but not preloaded: " + cutName), 0;
  // After two preloads the first call leaves a count of 1, the second removes the name, and a
  // third gets 0.
  if (--count->second == 0) mPreloadCutNames.erase(count);
  return id;
}

}  // namespace client
