// SceneEntity: one thing that stands in a 3D scene. It has an engine object while it is in view.
#pragma once

#include <memory>

#include "platform/base/delegate.h"
#include "scene/blocks/EntityBlocks.h"
#include "scene/maps/SceneEnums.h"

namespace client {

class ObjectWrapper;
struct MergeObjectData;

class SceneEntity {
 public:
  // The record of a merged one gets the texture that it needs as its resource.
  SceneEntity(int32_t index, std::shared_ptr<ObjectBaseInfo> record, const SceneEntityStaticInfo& staticInfo = {});

  int32_t m_index;         // in its list
  int32_t m_qualityLevel;  // the lowest level of devices that show it
  std::shared_ptr<ObjectBaseInfo> m_info;
  std::shared_ptr<MergeObjectData> m_mergeData;  // none unless it is merged
  eStaticEntiyFlag m_gridFlag = eStaticEntiyFlag::eDSEF_INNER;

  // The record for a new object, from the pool.
  ObjectBaseInfo* GetCloneInfo() const;
  uint32_t m_handle = 0;          // of its object
  bool m_refused = false;         // none can be made
  ObjectWrapper* Object() const;  // may still be loading

  bool NeedShow() const { return m_needShow; }
  void SetNeedShow(bool visible);

 private:
  bool m_needShow = true;
};

// How those who know what should be seen ask the scene for an entity's object. False: not now.
using CreateSceneObject = Delegate<bool(int32_t index, bool show, SceneEntity& entity)>;
using DestroySceneObject = Delegate<bool(SceneEntity& entity)>;

}  // namespace client
