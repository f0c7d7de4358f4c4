// MergePool: keeps merged objects that have left the view, so that they needn't be merged again when they come back.
// Beyond its size the oldest go, one a frame.
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "core/Platform.h"
#include "platform/object/ref.h"

namespace platform {
class Material;
class Mesh;
class Renderer;
class SceneObject;
}  // namespace platform

namespace client {

// One merged object. Its node, material and mesh end with it.
struct MergeRefrences {
  int32_t m_kind = 0, m_index = -1;  // which item of the merge block it is
  int32_t m_size = 0;
  Ref<SceneObject> m_gameobject;
  Ref<Renderer> m_renderer;
  Ref<Material> m_material;
  Ref<Mesh> m_mesh;

  ~MergeRefrences();
};
using MergeRefrencesPtr = std::unique_ptr<MergeRefrences>;

class MergePool {
 public:
  MergePool();  // as large as suits the device
  explicit MergePool(int64_t maxSize) : m_maxSize(maxSize) {}

  void Push(MergeRefrencesPtr reference);
  // Takes it out; none when it isn't there.
  MergeRefrencesPtr GetBuffer(int32_t kind, int32_t index);
  // Each frame.
  void Update();

 private:
  const int64_t m_maxSize;
  int64_t m_currentSize = 0;
  std::deque<MergeRefrencesPtr> m_timeLine;  // the oldest first
  std::vector<MergeRefrencesPtr> m_deleteBuffer;
};

}  // namespace client
