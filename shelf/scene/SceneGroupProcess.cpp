/*
 * Replaces the shown entities with those of another group: the old ones are destroyed first, even
 * if the wanted group then isn't found.
 */
#include "shelf/scene/SceneGroupProcess.h"

#include <algorithm>

#include "core/LDebug.h"

namespace client {

void SceneGroupProcess::SwitchGroup(int32_t groupID) {
  ReleaseGroup();
  const std::vector<SceneGroup>& groups = m_collection.m_groups;
  // From the back, so the last of several groups with one ID wins.
  const auto group = std::ranges::find(groups.rbegin(), groups.rend(), groupID, &SceneGroup::m_identity);
  if (group == groups.rend())
    return LDebug::Error("没有找到当前场景组别ID为" + std::to_string(groupID) + "的场景 放弃执行");
  // A deque doesn't move its elements as it grows, so references given to the creator stay good
  // until ReleaseGroup.
  for (const auto& record : group->m_infos) m_creator(-1, true, m_entities.emplace_back(0, record));
}

void SceneGroupProcess::ReleaseGroup() {
  for (SceneEntity& entity : m_entities) m_destroier(entity);
  m_entities.clear();
}

}  // namespace client
