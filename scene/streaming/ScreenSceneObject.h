// A map shown as flat pictures on the screen, placed around the focus by their shader. Records give sizes in
// m_uUserData1: the width in its upper half, the height in the lower one.
#pragma once

#include "objects/engine/ObjectFactory.h"
#include "objects/engine/StaticObject.h"

namespace platform {
class Material;
class Texture;
}  // namespace platform

namespace client {

class ScreenQuad;

// What the terrain object leaves for the pieces, until its map is unloaded.
struct SceneObjectMaskBridge {
  static inline std::weak_ptr<Resource> m_terrainRes;  // the picture of the whole map
  static inline Vec2 m_terrainSize;
};

// One piece. Until its own picture has come it shows its part of the whole one.
class ScreenSceneObject : public StaticObject {
 public:
  ScreenSceneObject(uint32_t handle, OnCreated notify, ObjectBaseInfo* info)
      : StaticObject(handle, std::move(notify), eObjectType::eSceneObject, info) {}

  // Shows the mask, if there is a whole picture and nothing is shown yet.
  void initMask();
  virtual void OnFoucsChange(float x, float z);
  void OnHalfWHChange();

 protected:
  Vec2 size() const;
  bool _GetGameObjectByRes(const ResourcePtr& res) override;
  void _UpdateObjectInfo(const ResourcePtr& res) override;
  void _ReSetResInfo(const ResourcePtr& res) override;
  void _DestroyInnerObject() override;
  void _SetSleep() override;
  void _SetActive() override {}
  void __InnerSetPos() override {}
  void __InnerSetScale() override {}
  void __InnerSetRot() override {}
  void __InnerSetEuler() override {}

 private:
  void show(const ResourcePtr& picture, Vec2 scale, Vec2 offset);
  void dropPicture();
  void place();  // around where the scene is looked at

  std::shared_ptr<ScreenQuad> m_mesh;
  Ref<Material> m_material;
  ResourcePtr m_picture;  // the mask, or its own
  Value m_texture;
};

// The whole map, and the part of it that the screen shows. It draws nothing itself.
class TerrainObject final : public ScreenSceneObject {
 public:
  using ScreenSceneObject::ScreenSceneObject;

  void OnFoucsChange(float x, float z) override;
  void SetHalfWH(float w, float h) { m_half = {w, h}; }
  // From pixels, counted from the top left; false outside the screen. The rectangle begins at its top, and its height
  // is negative.
  bool MouseToWorldPos(float x, float y, Vec3& worldPos, Rect& rect) const;

 protected:
  bool _GetGameObjectByRes(const ResourcePtr& res) override;
  void _ReSetResInfo(const ResourcePtr& res) override;

 private:
  Vec2 m_half;
  Rect m_Rect;
};

class SceneObjectFactory final : public ObjectFactory {
 public:
  SceneObjectFactory() : ObjectFactory(eObjectType::eSceneObject, "sceneobj") { setcacheMax(4); }

 protected:
  ObjectPtr CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) override;
};

class TerrainObjectFactory final : public ObjectFactory {
 public:
  TerrainObjectFactory() : ObjectFactory(eObjectType::eTerrainObject, "terrainobj") { setcacheMax(2); }

 protected:
  ObjectPtr CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) override {
    return std::make_shared<TerrainObject>(handle, notify, info);
  }
};

}  // namespace client
