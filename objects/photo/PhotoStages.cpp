/*
 * Sets up the camera for the two ways of showing a photo stage, in a render texture or straight on
 * the screen. Each kind puts its own depth and projection into hooks overridden from
 * PhotoStageBase. The screen kind derives its sorting orders and camera depth from m_uLayer, so
 * SetLayer stores that before it refreshes anything.
 */
#include "objects/photo/PhotoStages.h"

#include <algorithm>

#include "core/config/RenderConfig.h"
#include "graphics/TextureManager.h"
#include "objects/displays/DisplayObjectVx.h"
#include "platform/base/rounding.h"

namespace client {

// --- Into a texture

void RenderTargetPhotoStage::SwitchStage(PhotoStageBase& outgoing) {
  // `outgoing` must be of this same kind and hold a texture. It is left without one, and _Active
  // here then keeps the texture taken over instead of creating another.
  m_rTarget = std::exchange(static_cast<RenderTargetPhotoStage&>(outgoing).m_rTarget, nullptr);
  m_rTarget->release();
  m_rTarget->resize(TargetWidth(), TargetHeight());
}

void RenderTargetPhotoStage::_Active(Camera& camera) {
  const std::string name = m_row.m_sStageName + "tar";
  if (!m_rTarget)
    m_rTarget = TextureManager::Inst()->CreateRenderTexture(TargetWidth(), TargetHeight(), 1, 0, 0,
                                                            name + std::to_string(StageWorldType()));
  TextureManager::Inst()->Rename(*m_rTarget, name);  // the number stays while another stage is called alike
  m_cCameraWorld->SetTarget(m_rTarget.get());
  camera.depth = float(StageWorldType() - 8);
}

void RenderTargetPhotoStage::_Deactive() {
  if (m_cCameraWorld->GetCamera()) m_cCameraWorld->SetTarget(nullptr);
  TextureManager::Inst()->RemoveInnerTexture(m_rTarget.get());
}

void RenderTargetPhotoStage::_SetProjection(Camera& camera) {
  camera.orthographicSize = float(TargetHeight()) / m_row.m_fPhotoPixelMetreRate;
}

// --- On the screen

void BackRenderPhotoStage::SetLayer(int32_t layer) {
  // Layer 3 gives 5: the background sorts at 400, and a display at z 2.7 sorts at 498, above it.
  m_uLayer = 8 - layer;
  m_background.SetSortingOrder(m_uLayer * 100 - 100);
  UpdatePlaces();
  _SetCameraData();
}

void BackRenderPhotoStage::_OnPlaced(DisplayObjectVx& display, Vec3 position) {
  display.visibility().SetSortingOrder(m_uLayer * 100 - truncate(position.z));
}

void BackRenderPhotoStage::SetStagePosition(float x, float y) {
  m_vStageScreenPos = {x, y};
  _SetCameraData();
}

void BackRenderPhotoStage::_Active(Camera& camera) { camera.clearMode = ClearMode::Depth; }

void BackRenderPhotoStage::_SetProjection(Camera& camera) {
  camera.depth = 0.5f + float(std::clamp(m_uLayer, -40, 40)) / 100;  // after the main camera, before that of the views
  const Vec2 screen(RenderConfig::Width, RenderConfig::Height);
  // The screen spans 2 units each way, so 512 pixels on a screen 1024 wide give a size of 1.
  // Anything larger than the screen is cut to 2.
  const Vec2 size = 2.f * glm::clamp(Vec2(TargetWidth(), TargetHeight()) / screen, 0.f, 1.f);
  m_background.SetScreenRectangle({m_vStageScreenPos - size / 2.f, size});
  camera.orthographicSize = screen.y / m_row.m_fPhotoPixelMetreRate;
  // Without the reset each call would add its shift to the last one. Applied from the left, the
  // shift is scaled by the clip w, so the picture moves equally far whatever the depth.
  camera.resetProjection();
  Mat4 shift(1);
  shift[3] = Vec4(m_vStageScreenPos, 0, 1);
  camera.setProjection(shift * camera.projection());
}

}  // namespace client
