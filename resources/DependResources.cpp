/*
 * Tracks what one resource needs, from numbers to loaded objects. The numbers come from the
 * relationship table or are added by hand; each requested resource then arrives through
 * OnAddNeedResLoaded and goes into two lists. m_listNeedResource holds it until TakeOut or Unload,
 * while m_listWaitFor only serves polling and shrinks as loads end.
 */
#include "resources/DependResources.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/tables/CsvWrapperManager.h"
#include "platform/base/number.h"
#include "resources/ResourceSingleton.h"
#include "resources/tables/ResourceRelationshipCsv.h"

namespace client {

ResourcePtr DependResources::GetNeedResource(int32_t uID) const {
  for (const ResourcePtr& res : m_listNeedResource)
    if (res->ResID() == uID) return res;
  return nullptr;
}

// Numbers already present are returned without a look at the table, so for a list added by hand
// m_rsrcsv stays null. A row without needs gives a pointer to an empty list, not null.
const std::vector<int32_t>* DependResources::GetNeedResources(int32_t nResID) {
  if (!m_listNeedResourceID.empty()) return &m_listNeedResourceID;
  CsvWrapperManager* tables = CsvWrapperManager::Inst();
  const auto table = tables ? tables->GetOrCreateCsv<ResourceRelationshipCsv>(eAllCSV::eResourceReleaseship) : nullptr;
  m_rsrcsv = table ? table->GetRelationship(nResID) : nullptr;
  if (!m_rsrcsv) return nullptr;
  m_listNeedResourceID = table->GetNeedResource(nResID);
  return &m_listNeedResourceID;
}

void DependResources::OnAddNeedResLoaded(const ResourcePtr& res, const Resource& by) {
  if (!res) return LDebug::Error(name() + " 依赖的第" + toText(Count() + 1), "个资源为空");
  // One that is just requesting what it needs, or has done so, may need this one too, and wait for it: were it held
  // here, neither would ever load, nor go.
  if (res->IsRequestingNeeds() || res->DependResource().Holds(by)) {
    // The reference is given back at once, because a resource that isn't in the list is never
    // reached by Unload.
    res->SubRef();
    return;
  }
  m_listNeedResource.push_back(res);
  m_listWaitFor.push_back(res);
}

// Follows needs of needs to any depth. It relies on OnAddNeedResLoaded refusing what would close a
// ring.
bool DependResources::Holds(const Resource& res) const {
  return std::ranges::any_of(m_listNeedResource, [&](const ResourcePtr& held) {
    return held.get() == &res || held->DependResource().Holds(res);
  });
}

std::vector<ResourcePtr> DependResources::TakeOut() {
  // Only numbers read from the table are dropped, as they can be read again; those added by hand
  // would be lost.
  if (m_rsrcsv) m_listNeedResourceID.clear();
  m_listWaitFor.clear();
  m_listAbsent.clear();
  return std::exchange(m_listNeedResource, {});
}

// Works from the back and drops each that has loaded or failed, so a later poll doesn't ask it
// again.
ResourcePtr DependResources::StillLoading() {
  while (!m_listWaitFor.empty()) {
    const ResourcePtr& res = m_listWaitFor.back();
    if (!res->IsLoaded() && !res->IsLoadEnd()) return res;
    m_listWaitFor.pop_back();
  }
  return nullptr;
}

bool DependResources::Lacks(bool whole) const {
  return !m_listAbsent.empty() || std::ranges::any_of(m_listNeedResource, [whole](const ResourcePtr& res) {
    return !res->IsLoaded() || res->Lacks() || (whole && res->IsStandIn());
  });
}

bool DependResources::HasAllByNow(bool whole) const {
  const auto hasCome = [](int32_t id) { return ResourceSingleton::Inst()->HasResource(id); };
  return std::ranges::all_of(m_listAbsent, hasCome) &&
         std::ranges::all_of(m_listNeedResource, [whole](const ResourcePtr& res) {
           return res->IsLoaded() && (!res->Lacks() || res->IsOutdated()) && !(whole && res->IsStandIn());
         });
}

void DependResources::SetLock(bool bLock) {
  for (const ResourcePtr& res : m_listNeedResource) res->SetLockResource(bLock);
}

void DependResources::Unload() {
  m_listWaitFor.clear();
  // The list is emptied before anything is given back, so code that runs during the unloading
  // finds nothing held here.
  const auto held = std::exchange(m_listNeedResource, {});
  if (ResourceSingleton* resources = ResourceSingleton::Inst())
    for (const ResourcePtr& res : held) resources->UnLoadResource(res);
}

}  // namespace client
