/*
 * Holds returned objects in order of arrival, counts their sizes, and moves the oldest to a delete
 * buffer, which Update empties bit by bit so that the destruction is spread over frames.
 */
#include "scene/merging/MergePool.h"

#include <algorithm>

#include "core/config/GlobalConfig.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/object/scene_object.h"

namespace client {

MergeRefrences::~MergeRefrences() {
  destroyNow(m_gameobject);
  destroyNow(m_material);
  destroyNow(m_mesh);
}

static int64_t sizeFor(int32_t deviceLevel) { return (deviceLevel == 2 ? 128 : deviceLevel == 1 ? 64 : 16) << 20; }

MergePool::MergePool() : MergePool(sizeFor(GlobalConfig::GetDeviceLevel())) {}

void MergePool::Push(MergeRefrencesPtr reference) {
  if (reference->m_gameobject) reference->m_gameobject->setActive(false);
  m_currentSize += reference->m_size;
  m_timeLine.push_back(std::move(reference));
  // With a limit of 100, pushing 50 onto 60 drops the 60. An object larger than the limit drops
  // all, itself included.
  for (; m_currentSize > m_maxSize && !m_timeLine.empty(); m_timeLine.pop_front()) {
    m_currentSize -= m_timeLine.front()->m_size;
    m_deleteBuffer.push_back(std::move(m_timeLine.front()));
  }
}

MergeRefrencesPtr MergePool::GetBuffer(int32_t kind, int32_t index) {
  // Entries whose node is already gone are passed over.
  const auto found = std::ranges::find_if(
      m_timeLine, [&](const auto& one) { return one->m_kind == kind && one->m_index == index && one->m_gameobject; });
  if (found == m_timeLine.end()) return nullptr;
  MergeRefrencesPtr reference = std::move(*found);
  m_timeLine.erase(found);
  m_currentSize -= reference->m_size;
  return reference;
}

void MergePool::Update() {
  if (!m_deleteBuffer.empty()) m_deleteBuffer.pop_back();
}

}  // namespace client
