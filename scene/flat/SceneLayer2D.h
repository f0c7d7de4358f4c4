// SceneLayer2D: the nodes below which the objects of a 2D map lie, one for each sorting layer. All that lies below them
// ends with it.
#pragma once

#include <array>
#include <string_view>

#include "core/Platform.h"
#include "objects/engine/ObjectEnums.h"
#include "platform/object/ref.h"

namespace platform {
class SceneObject;
class SortingGroup;
}  // namespace platform

namespace client {

class ObjectWrapper;

// One of the engine's sorting layers.
struct SortingLayer2D {
  // The default one for a number that is none.
  static SortingLayer2D GetSortingLayer(int32_t layer);
  void SetSortingGroup(SortingGroup& group) const;

  std::string_view m_name;
};

class SceneLayer2D {
 public:
  SceneLayer2D();
  SceneLayer2D(const SceneLayer2D&) = delete;
  ~SceneLayer2D() { Destroy(); }
  void Destroy();

  // Below the layer that its record names.
  void SetParent(const ObjectWrapper& object) const;
  void SetParent(SceneObject& node, eSortingLayer layer) const { put(node, size_t(layer)); }
  // For nodes that sort themselves.
  void SetOther(SceneObject& node) const { put(node, m_set.size() - 1); }
  // Takes it out of its layer, and into its factory's cache.
  static void DeleteObject(ObjectWrapper& object);

 private:
  void put(SceneObject& node, size_t place) const;

  Ref<SceneObject> m_root;
  std::array<Ref<SceneObject>, 6> m_set;  // by eSortingLayer; then the others
};

}  // namespace client
