// SceneMergedBackground: any number of pieces of one texture, drawn as one mesh.
//
//   background.SetMergedTexture(texture);
//   background.CreateObject({0, 0, 64, 64}).SetPosition({3, 4});
//   background.Update();                       // once a frame
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "platform/object/ref.h"
#include "shelf/scene/PictureQuad.h"

namespace platform {
class Material;
class Mesh;
class SceneObject;
class Texture;
}  // namespace platform

namespace client {

class SceneMergedBackground;

// One piece. It stays its background's, and serves another after Destroy.
class SceneMergedObject2D {
 public:
  SceneMergedObject2D(int32_t index, SceneMergedBackground& parent) : m_index(index), m_parent(parent) {}
  virtual ~SceneMergedObject2D() = default;
  void Destroy();

  int32_t Index() const { return m_index; }
  bool Enable() const { return m_enable; }  // it is in use
  Vec2 Position() const { return m_position; }
  Vec2 Scale() const { return m_scale; }
  Quat Rotation() const { return m_rotation; }
  Bounds GetBounds() const { return m_quad.bounds({m_position, 0}, m_scale); }

  void SetPosition(Vec2 position) { place(position, m_scale, m_rotation); }
  void SetScale(Vec2 scale) { place(m_position, scale, m_rotation); }
  void SetRotation(Quat rotation) { place(m_position, m_scale, rotation); }
  // In pixels of the texture; its size follows.
  virtual void SetSourceRect(const Rect& rect);
  void SetAlpha(float alpha);

 private:
  friend SceneMergedBackground;
  void place(Vec2 position, Vec2 scale, Quat rotation);
  size_t vertex(size_t corner) const { return 4 * size_t(m_index) + corner; }

  const int32_t m_index;
  SceneMergedBackground& m_parent;
  bool m_enable = false;
  PictureQuad m_quad;
  Vec2 m_position, m_scale;
  Quat m_rotation{1, 0, 0, 0};
};

// For backgrounds with pieces or a material of their own kind.
class SceneMergedObjectFactory {
 public:
  virtual ~SceneMergedObjectFactory() = default;
  virtual std::unique_ptr<SceneMergedObject2D> CreateObject(int32_t index, SceneMergedBackground& parent) const;
  virtual Material* CreateBaseMaterial() const;  // it ends with the background
};

class SceneMergedBackground {
 public:
  // It is drawn while the camera sees the area from (0, 0) to that size.
  SceneMergedBackground(float width, float height, std::shared_ptr<const SceneMergedObjectFactory> factory = nullptr);
  SceneMergedBackground(const SceneMergedBackground&) = delete;
  ~SceneMergedBackground();

  SceneObject* node() const { return m_gameobject.get(); }
  // Before pieces are cut from it.
  void SetMergedTexture(Texture& texture);

  // At (0, 0). The piece that has been free for the longest; their number doubles when there is none.
  SceneMergedObject2D& CreateObject(const Rect& sourceRect);
  // Does nothing for one that isn't in use.
  void DestroyObject(int32_t index);
  void Clear();
  // Shows what has changed.
  void Update();

 private:
  friend SceneMergedObject2D;
  void grow(size_t count);

  const std::shared_ptr<const SceneMergedObjectFactory> m_merged_object_factory;
  const Bounds m_bounds;
  Ref<Mesh> m_mergedMesh;
  Ref<Material> m_innerMaterial;
  Ref<SceneObject> m_gameobject;
  Vec2 m_textureSize{1, 1};

  std::vector<std::unique_ptr<SceneMergedObject2D>> m_merged_object;
  std::deque<int32_t> m_useableIndecies;
  // Four for each piece.
  std::vector<Vec3> m_merged_vertices;
  std::vector<Vec4> m_merged_uv, m_merged_uv2;
  bool m_changed = false;
};

}  // namespace client
