/*
 * Lends the camera two textures of the screen's size before it culls, and brings the colour one to
 * the screen after it has rendered. Refresh makes the pair, Release destroys it, and the callbacks
 * decide when either is due.
 */
#include "render/post/CustomDepthTexture.h"

#include "core/Classes.h"
#include "platform/app/screen.h"
#include "platform/gfx/material/shader.h"
#include "platform/gfx/texture/render_texture.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

void CustomDepthTexture::describe(ClassOf<CustomDepthTexture>& c) {
  c.name("CustomDepthTexture").base<Component>();
  FOR_SCRIPTS(colorRT);
}

// Listeners are told last, when both textures are there and the old ones are gone.
void CustomDepthTexture::Refresh() {
  Release();
  depthRT = create<RenderTexture>(screenWidth(), screenHeight(), 24, TargetFormat::Depth);
  depthRT->setName("MainDepthBuffer");
  colorRT = create<RenderTexture>(screenWidth(), screenHeight(), 0, TargetFormat::DefaultHDR);
  colorRT->setName("MainColorBuffer");
  onColorRTChanged(colorRT.get());
}

void CustomDepthTexture::Release() {
  destroyNow(colorRT);
  destroyNow(depthRT);
}

void CustomDepthTexture::onDisabled() {
  // The camera lets go of the buffers before they are destroyed. One with a target of its own is
  // left as it is.
  if (Camera* camera = object().get<Camera>(); camera && !camera->target()) camera->setTargetBuffers(nullptr, nullptr);
  Release();
}

void CustomDepthTexture::onBeforeCull(Camera& camera) {
  // With no colorRT yet, this makes the first pair.
  if (!colorRT || colorRT->width() != screenWidth() || colorRT->height() != screenHeight()) Refresh();
  // Somebody who takes a picture gives the camera a target for the while.
  if (!camera.target()) camera.setTargetBuffers(colorRT.get(), depthRT.get());
  static const int lastDepth = propertyId("_LastDepthTexture");
  setGlobalTexture(lastDepth, depthRT.get());
}

void CustomDepthTexture::onAfterRender(Camera& camera) {
  // This picture was meant for the camera's own target, so the screen gets nothing.
  if (camera.target()) return;
  for (Component* one : object().components())
    if (auto* filter = dynamic_cast<CameraCallbacks*>(one); filter && one->enabled() && filter->filtersImage())
      return;  // the last filter brings it to the screen
  blit(colorRT.get(), nullptr);
}

}  // namespace client
