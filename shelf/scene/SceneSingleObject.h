// SceneSingleObject: a piece of a texture with a node of its own, so that it can be sorted among other things.
// SceneMergedManager makes and ends them.
#pragma once

#include "objects/engine/ObjectEnums.h"
#include "platform/object/ref.h"
#include "shelf/scene/PictureQuad.h"

namespace platform {
class Material;
class Mesh;
class SceneObject;
class SortingGroup;
class Texture;
}  // namespace platform

namespace client {

class SceneSingleObject {
 public:
  // The material shows the texture, and stays the caller's.
  SceneSingleObject(const Texture& texture, Material& material, const Rect& sourceRect);
  SceneSingleObject(const SceneSingleObject&) = delete;
  ~SceneSingleObject();

  // To name and to place it. None once its map is gone.
  SceneObject* InnerObject() const { return m_innerObject.get(); }
  int32_t InstanceID() const { return m_innerObject.instanceId(); }
  Bounds GetBounds() const;

  eSortingLayer Layer() const { return m_layer; }
  void setLayer(eSortingLayer layer);
  int32_t Order() const { return m_order; }
  void setOrder(int32_t order);
  // In pixels of the texture; its size follows.
  const Rect& UVRect() const { return m_rect; }
  void setUVRect(const Rect& rect);
  float Alpha() const { return m_alpha; }
  void setAlpha(float alpha);

 private:
  const Vec2 m_textureSize;
  Ref<Mesh> m_mergedMesh;
  Ref<SceneObject> m_innerObject;
  Ref<SortingGroup> m_group;
  Rect m_rect;
  eSortingLayer m_layer = eSortingLayer::eDefault;
  int32_t m_order = 0;
  float m_alpha = 1;
};

}  // namespace client
