// DependResources: the resources that one resource needs, as it holds them. The table of relationships names them.
#pragma once

#include <memory>
#include <vector>

#include "core/LeakTracker.h"
#include "resources/Resource.h"

namespace client {

class RESOURCERELATIONSHIP;

class DependResources : public LeakTracker {
 public:
  using LeakTracker::LeakTracker;

  // In the order of the table, without those that this installation doesn't have yet. One that failed to load is among
  // them, and reads as not loaded.
  std::vector<ResourcePtr> m_listNeedResource;
  int32_t Count() const { return int32_t(m_listNeedResource.size()); }
  // None when it needs none of that number.
  ResourcePtr GetNeedResource(int32_t uID) const;

  // The numbers of what the resource nResID needs; none when the table has no row for it.
  const std::vector<int32_t>* GetNeedResources(int32_t nResID);
  // For a resource whose needs don't stand in the table.
  void AddNeedResourceID(int32_t nResID) { m_listNeedResourceID.push_back(nResID); }
  // The table has a row for it, even an empty one.
  bool IsNeedCombine() const { return m_rsrcsv != nullptr; }

  // What was requested for it, or none when that failed: the resource loads without it.
  void OnAddNeedResLoaded(const ResourcePtr& res, const Resource& by);
  // One that this installation doesn't have yet.
  void AddAbsent(int32_t nResID) { m_listAbsent.push_back(nResID); }
  // It is held for this resource, or for one of those that are.
  bool Holds(const Resource& res) const;
  bool IsNeedOtherResourceLoaded() const { return !m_listNeedResource.empty(); }
  // All of them have loaded, or failed; else one that hasn't yet.
  bool HasNeedResourceLoaded() { return !StillLoading(); }
  ResourcePtr StillLoading();
  // All are to be requested anew, by what the table says now. The caller gives back those that were held.
  std::vector<ResourcePtr> TakeOut();

  // One of them isn't there, or lacks something in turn. A new request would get all. With `whole` another picture in
  // the place of a texture doesn't do: who holds that sees the right one later, but who couldn't be read needs its
  // file.
  bool Lacks(bool whole) const;
  bool HasAllByNow(bool whole) const;

  void SetLock(bool bLock);
  // Gives all of them back.
  void Unload();

 private:
  std::vector<int32_t> m_listNeedResourceID, m_listAbsent;
  std::vector<ResourcePtr> m_listWaitFor;  // those that may still be loading
  std::shared_ptr<RESOURCERELATIONSHIP> m_rsrcsv;
};

}  // namespace client
