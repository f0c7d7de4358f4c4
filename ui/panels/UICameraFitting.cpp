/*
 * Fits cameras to the screen. UIOrthoCamera sets the visible height with its updates, so that a
 * unit covers one pixel at a world scale of 1, while UIViewport cuts a camera's viewport to the
 * screen rectangle between two transforms. UISnapshotPoint has only its description here.
 */
#include "ui/panels/UICameraFitting.h"

#include "platform/gfx/render/camera.h"
#include "ui/base/PlumeTools.h"

namespace client {

void UIOrthoCamera::onStarted() {
  if (Camera* cam = object().get<Camera>()) cam->orthographic = true;
}

void UIOrthoCamera::onUpdate() {
  // The orthographic size is half the visible height: a viewport of height 1 on a screen 1080
  // pixels high gives 540 at scale 1.
  if (Camera* cam = object().get<Camera>())
    cam->orthographicSize = cam->viewport().height * PlumeTools::GetScreenSize().y * 0.5f * transform().worldScale().y;
}

void UIOrthoCamera::describe(ClassOf<UIOrthoCamera>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UIOrthoCamera").base<StreamDataBehaviour>();
}

void UIViewport::onStarted() {
  if (!sourceCamera) sourceCamera = Camera::main();
}

void UIViewport::onLate() {
  Camera* cam = object().get<Camera>();
  if (!cam || !sourceCamera || !topLeft || !bottomRight) return;
  // The camera is switched with topLeft's object, and comes back on here once that is shown again.
  cam->setEnabled(topLeft->object().activeInHierarchy());
  if (!cam->enabled()) return;
  const Vec2 screen = PlumeTools::GetScreenSize();
  const Vec2 first = Vec2(sourceCamera->worldToScreen(topLeft->position())) / screen;
  const Vec2 last = Vec2(sourceCamera->worldToScreen(bottomRight->position())) / screen;
  // Screen y grows upwards, so the lower edge comes from bottomRight. Shares of (0.25, 0.75) and
  // (0.75, 0.25) give the viewport {0.25, 0.25, 0.5, 0.5}, and half of fullSize below, which keeps
  // the contents at the same scale on the screen.
  cam->setViewport({first.x, last.y, last.x - first.x, first.y - last.y});
  cam->orthographicSize = fullSize * (first.y - last.y);
}

void UIViewport::describe(ClassOf<UIViewport>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UIViewport").base<StreamDataBehaviour>();
  c.open("sourceCamera", &UIViewport::sourceCamera).open("fullSize", &UIViewport::fullSize);
  c.open("topLeft", &UIViewport::topLeft).open("bottomRight", &UIViewport::bottomRight);
}

void UISnapshotPoint::describe(ClassOf<UISnapshotPoint>& c) {
  using P = UISnapshotPoint;
  c.name("Varnel.CommonSystem.UICommon.Internal.UISnapshotPoint").base<StreamDataBehaviour>();
  c.open("isOrthographic", &P::isOrthographic).open("nearClip", &P::nearClip).open("farClip", &P::farClip);
  c.open("fieldOfView", &P::fieldOfView).open("orthoSize", &P::orthoSize).open("thumbnail", &P::thumbnail);
}

}  // namespace client
