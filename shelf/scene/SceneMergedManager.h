// SceneMergedManager: what a game adds to the current 2D map by itself: backgrounds of many pieces, single pieces, and
// animated objects. The client makes none; a game that wants it does:
//
//   SceneMergedManager extras;
//   SceneMergedBackground& stars = extras.background(extras.CreateNewBackground(200, 200));
//   ...each frame:
//   extras.Update();
//
// Their nodes end with that map, or with this.
#pragma once

#include <map>

#include "shelf/scene/SceneMergedBackground.h"
#include "shelf/scene/SceneSingleObject.h"

namespace client {

class ObjectBaseInfo;
class ObjectWrapper;
class SceneLayer2D;

class SceneMergedManager {
 public:
  static constexpr size_t s_backgroundMax = 5;

  // Throws NullReference without a 2D map.
  SceneMergedManager();
  SceneMergedManager(const SceneMergedManager&) = delete;
  ~SceneMergedManager();
  void Update();
  // The backgrounds stay, without pieces.
  void ClearAll();

  // --- Backgrounds, by their numbers. One too many, and a number of none, throw OutOfRange.

  int32_t CreateNewBackground(float width, float height,
                              std::shared_ptr<const SceneMergedObjectFactory> factory = nullptr);
  int32_t BackgroundCount() const { return int32_t(m_backgrounds.size()); }
  SceneMergedBackground& background(int32_t index) const;
  void ClearMergedObject();

  // --- Single pieces; those of one texture share a material

  SceneSingleObject& CreateSingleObject(Texture& texture, const Rect& sourceRect);
  void DestroySingleObject(const SceneSingleObject& quad) { m_singleMap.erase(quad.InstanceID()); }
  void ClearSingleObject() { m_singleMap.clear(); }

  // --- Animated objects, in the layers that their records name

  // Of a copy of the record. None when that names no resource.
  ObjectWrapper* CreateDynamicObject(const ObjectBaseInfo& info);
  // One that somebody else made ends with these, too.
  void AddDynamicObject(const ObjectWrapper& object);
  void DestroyDynamicObject(ObjectWrapper* object);
  void ClearDynamicObject();

 private:
  std::shared_ptr<SceneLayer2D> m_layer;
  std::vector<std::unique_ptr<SceneMergedBackground>> m_backgrounds;
  std::map<int32_t, std::unique_ptr<SceneSingleObject>> m_singleMap;  // by the ids of their nodes
  std::map<int32_t, Ref<Material>> m_singlePool;                      // by the ids of their textures
  std::map<uint32_t, bool> m_dynamicMap;                              // by handle: whether it is a static one
};

}  // namespace client
