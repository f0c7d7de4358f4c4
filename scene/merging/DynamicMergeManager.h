// DynamicMergeManager: makes objects of the items in the merge block of the current 3D scene, and keeps those that are
// given back.
//
// Main thread only; plain groups are joined on a worker.
#pragma once

#include <functional>
#include <memory>

#include "platform/base/math.h"
#include "scene/merging/MergePool.h"

namespace platform {
class Texture;
}

namespace client {

class SceneMergeBlock;
struct MergeDataManager;
struct MergedVertices;
struct MergeObjectData;

// None when the item is damaged, which is logged.
using OnSceneModelMerged = std::function<void(MergeRefrencesPtr)>;

class DynamicMergeManager : public std::enable_shared_from_this<DynamicMergeManager> {
 public:
  // None while there is no such scene.
  static DynamicMergeManager* Inst() { return s_Inst.get(); }
  static void Initialization(const SceneMergeBlock& block);
  static void Release() { s_Inst = nullptr; }

  // The texture that an item needs; 0 when there is no such item.
  static int32_t GetResourceID(const MergeObjectData& item);
  // Gives its object, from the pool or new: within this call, or for a new plain group in a later frame. Never, once
  // the manager is released.
  void Request(const MergeObjectData& item, Texture* texture, OnSceneModelMerged merged);
  MergePool& pool() { return m_pool; }

 private:
  MergeRefrencesPtr GetObject(int32_t index) const;
  MergeRefrencesPtr GetFlashObject(int32_t index) const;
  MergeRefrencesPtr GetGroupObject(int32_t index, MergedVertices vertices) const;
  void GetGroupObjectAsync(int32_t index, OnSceneModelMerged merged);
  MergeRefrencesPtr make(int32_t kind, int32_t index, MergedVertices vertices, const Bounds& bounds) const;

  static inline std::shared_ptr<DynamicMergeManager> s_Inst;
  std::shared_ptr<const MergeDataManager> m_manager;  // may be none
  MergePool m_pool;
};

}  // namespace client
