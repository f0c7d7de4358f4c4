// The blocks that tell what a 2D map shows, and how it is looked at. Others name an entity by its place in its list.
#pragma once

#include "objects/engine/ObjectEnums.h"
#include "scene/blocks/EntityBlocks.h"

namespace platform {
class Camera;
}

namespace client {

// The near entities, which come and go with the view. The far ones are only carried along.
class EntityList2D final : public SceneDataBlock {
 public:
  explicit EntityList2D(DBType type) : SceneDataBlock(std::move(type), "entities", {}) {}
  EntityRecords m_list;

  // Logs those that have no resource.
  void UpdateResourceID() const;

 protected:
  void Layout(BlockIO& io, int32_t version) override { LayoutEntityRecords(io, m_list); }
};

// What an entity is beyond its record.
struct StaticInfo2D {
  eSortingLayer m_layer = eSortingLayer::eSceneEntity;
  bool m_visible = true;  // carried for the editor
  bool m_static = true;

  void Layout(BlockIO& io);
};

class StaticInfoList2D final : public SceneDataBlock {
 public:
  StaticInfoList2D();
  std::vector<StaticInfo2D> m_entityInfo, m_farEntityInfo;  // in the order of the two lists

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

// What lies behind everything, and stays with the camera.
class BackgroundData2D final : public SceneDataBlock {
 public:
  BackgroundData2D();
  std::shared_ptr<ObjectBaseInfo> m_background;  // none: the map has none
  StaticInfo2D m_staticInfo;

  void UpdateResourceID() const;
  std::vector<std::string> GetExtendResources() const override;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

// How the pictures of tiles are cut: to a square of so many pixels, so many to a unit.
class SceneCutData2D final : public SceneDataBlock {
 public:
  SceneCutData2D();
  int32_t m_imageSize = 64;
  float m_unitPixel;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

class CameraSetting2D final : public SceneDataBlock {
 public:
  CameraSetting2D();
  bool m_orthographic = true;
  float m_far = 20;
  Vec3 m_position{0, 0, -10};
  Quat m_rotation{1, 0, 0, 0};
  int32_t m_flags = 2;  // a ClearMode: to a colour

  // Also to RenderConfig; the camera's size becomes the default one.
  void ApplySetting(Camera& camera) const;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

}  // namespace client
