// SceneGroupProcess: shows the entities of one group of a scene at a time. Maps don't use it by themselves.
#pragma once

#include <deque>

#include "scene/streaming/SceneEntity.h"

namespace client {

class SceneGroupProcess {
 public:
  // The groups stay the caller's.
  SceneGroupProcess(const SceneGroupCollection& groups, CreateSceneObject create, DestroySceneObject destroy)
      : m_collection(groups), m_creator(std::move(create)), m_destroier(std::move(destroy)) {}

  // One that isn't there is logged, and none is shown.
  void SwitchGroup(int32_t groupID);
  void ReleaseGroup();

 private:
  const SceneGroupCollection& m_collection;
  const CreateSceneObject m_creator;
  const DestroySceneObject m_destroier;
  std::deque<SceneEntity> m_entities;
};

}  // namespace client
