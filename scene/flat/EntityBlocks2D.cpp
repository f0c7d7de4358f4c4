/*
 * Carries the entities' extra data, the background, the tile size and the camera of a 2D map
 * between memory and the scene file. Each Layout serves both reading and writing, so the order of
 * its calls is the order in the file. ApplySetting then hands what was read to the camera and to
 * RenderConfig.
 */
#include "scene/flat/EntityBlocks2D.h"

#include "core/LDebug.h"
#include "core/config/RenderConfig.h"
#include "objects/engine/ObjectBaseInfo.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/transform.h"
#include "render/RenderSingleton.h"
#include "scene/blocks/BlockIO.h"
#include "scene/flat/SceneDBType2D.h"

namespace client {

// An ID of 0 means that the name led to no resource. It is logged and the record stays in use.
static void reportMissing(const ObjectBaseInfo& record) {
  if (record.m_uResID == 0) LDebug::Error("Can not find resource by name: ", record.m_strName);
}

void EntityList2D::UpdateResourceID() const {
  for (const auto& record : m_list) reportMissing(*record);
}

void StaticInfo2D::Layout(BlockIO& io) {
  // The enum travels as a plain number, so it goes through a local and is converted back, on a
  // save too.
  int32_t layer = m_layer;
  io(m_visible, layer, m_static);
  m_layer = SortingLayerConvert::IntToType(layer);
}

StaticInfoList2D::StaticInfoList2D() : SceneDataBlock(SceneDBType2D::s_StaticInfo, "layers of entities", {}) {}

void StaticInfoList2D::Layout(BlockIO& io, int32_t) {
  for (auto* infos : {&m_entityInfo, &m_farEntityInfo}) io.list(*infos, 6);
}

// The background

BackgroundData2D::BackgroundData2D() : SceneDataBlock(SceneDBType2D::s_Background, "background", {}) {}

void BackgroundData2D::UpdateResourceID() const {
  if (m_background) reportMissing(*m_background);
}

std::vector<std::string> BackgroundData2D::GetExtendResources() const {
  return m_background ? std::vector{m_background->m_strName} : std::vector<std::string>();
}

void BackgroundData2D::Layout(BlockIO& io, int32_t) {
  // The flag comes first and tells whether a record follows; without a background the block ends
  // after it.
  bool m_useBackground = bool(m_background);
  io(m_useBackground);
  if (!m_useBackground) return;
  LayoutEntityRecord(io, m_background);
  m_staticInfo.Layout(io);
}

// The view

SceneCutData2D::SceneCutData2D()
    : SceneDataBlock(SceneDBType2D::s_SceneCutData, "size of tiles", {}), m_unitPixel(RenderConfig::WidthPixel) {}

void SceneCutData2D::Layout(BlockIO& io, int32_t) {
  io(m_imageSize, m_unitPixel);
  // Tested after the transfer, so that on a load it is the values from the file that are checked.
  BlockIO::Require(m_imageSize > 0 && m_unitPixel > 0, "tiles have no size");
}

CameraSetting2D::CameraSetting2D() : SceneDataBlock(SceneDBType2D::s_CameraSetting, "camera", {}) {}

void CameraSetting2D::Layout(BlockIO& io, int32_t) { io(m_orthographic, m_far, m_position, m_rotation, m_flags); }

void CameraSetting2D::ApplySetting(Camera& camera) const {
  camera.orthographic = RenderConfig::UseOrtho = m_orthographic;
  camera.farPlane = RenderConfig::Far = m_far;
  // Moves that still run are ended before the new place is set below, so that they don't carry the
  // camera away from it.
  RenderSingleton::Inst()->EndCameraMoves();
  camera.orthographicSize = RenderConfig::CameraHeight = RenderConfig::s_fDefaultCameraDis =
      RenderConfig::DefaultCameraOrthoSize;
  // The number comes from the file and may be no ClearMode at all; one below Sky or above Nothing
  // clears to a colour.
  const bool known = m_flags >= int32_t(ClearMode::Sky) && m_flags <= int32_t(ClearMode::Nothing);
  camera.clearMode = known ? ClearMode(m_flags) : ClearMode::Color;
  camera.transform().setPosition(m_position);
  camera.transform().setRotation(m_rotation);
}

}  // namespace client
