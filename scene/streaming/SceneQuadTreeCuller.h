// SceneQuadTreeCuller: each frame, asks for the objects of the entities whose leaves of the quadtree the camera sees,
// and gives up those of all others. A pass costs what is seen, however large the map is.
#pragma once

#include <limits>
#include <span>
#include <vector>

#include "scene/streaming/SceneEntity.h"

namespace client {

struct QuadTreeNode;

// How many objects of a scene may be made in a frame: any number while it loads, then one. When more than `s_leap` are
// missing, the camera has leapt elsewhere, and the scene loads again.
struct DynamicLoadControl {
  static constexpr int32_t s_allow_max = 1, s_loading_max = std::numeric_limits<int32_t>::max(), s_leap = 16;
  static inline bool s_debugMode = false;  // one from the start
  static inline int32_t s_max = 0, s_loaded = 0;

  static void Initialization() { s_max = s_debugMode ? s_allow_max : s_loading_max; }
  static void OnSceneLoaded() { s_max = s_allow_max; }
  static void Update() { s_loaded = 0; }
  static bool allowCreate() { return s_loaded < s_max; }
};

class SceneQuadTreeCuller {
 public:
  // Tree and entities stay the caller's; the tree names only these.
  SceneQuadTreeCuller(const QuadTreeNode& root, std::span<SceneEntity> entities, CreateSceneObject create,
                      DestroySceneObject destroy);
  // While the camera is away from the player, what he saw stays for when it comes back.
  void Update(bool away = false);

 private:
  void see(SceneEntity& entity);
  void _Culling();
  void _UpdateObject();

  const QuadTreeNode& m_root;
  const std::span<SceneEntity> m_entities;
  const CreateSceneObject m_creator;
  const DestroySceneObject m_destroier;
  const int32_t m_cullQuality;  // the device's level

  std::vector<const QuadTreeNode*> _queue;
  std::vector<SceneEntity*> m_createMap, m_destroyMap;  // seen in this pass, and in the last
  std::vector<SceneEntity*> m_home;                     // seen before the camera went away
  bool m_away = false;
};

}  // namespace client
