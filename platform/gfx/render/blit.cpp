/*
 * Fills whole targets in three ways: by drawing a full-target mesh through a short-lived DrawList,
 * by clearing, or by a framebuffer blit. Each way holds a KeptTarget while it works, so it can be
 * called in the middle of other drawing. Only framebuffer and viewport come back afterwards; the
 * scissor test stays off, and after a draw or clear the colour mask stays fully open.
 */
#include "platform/gfx/render/blit.h"

#include "platform/gfx/device/gl.h"
#include "platform/gfx/device/screen.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/camera_pass.h"
#include "platform/gfx/render/draw_list.h"
#include "platform/gfx/render/view.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

// What blits draw into meanwhile is theirs; whoever called them goes on where it was.
class KeptTarget {
 public:
  KeptTarget() {
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &framebuffer_);
    glGetIntegerv(GL_VIEWPORT, viewport_);
  }
  ~KeptTarget() {
    // GL_FRAMEBUFFER sets the read and the draw binding together, so a separate read framebuffer
    // of the caller's is replaced by its draw framebuffer.
    glBindFramebuffer(GL_FRAMEBUFFER, unsigned(framebuffer_));
    glViewport(viewport_[0], viewport_[1], viewport_[2], viewport_[3]);
  }
  KeptTarget(const KeptTarget&) = delete;

 private:
  int framebuffer_ = 0, viewport_[4] = {};
};

void bindWhole(RenderTexture& target) {
  glBindFramebuffer(GL_FRAMEBUFFER, target.glFramebuffer());
  glViewport(0, 0, target.width(), target.height());
  // Draws and clears obey the scissor box and the colour mask; leftovers of either would spare
  // parts of the target.
  glDisable(GL_SCISSOR_TEST);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

}  // namespace

Material& copyMaterial() {
  static Ref<Material> material;
  if (!material) material = create<Material>(Shader::find("varnel/filter/copy"));
  return *material;
}

void blit(Texture* source, RenderTexture* destination, Material* material, int pass) {
  RenderTexture& target = destination ? *destination : screenTarget();
  if (!target.make()) return;
  const KeptTarget kept;

  // Filters look at the depth of the camera that is being drawn, but cover the whole target themselves.
  const Camera* camera = CameraPass::current();
  CameraBlock block;
  if (camera) block = View(*camera).block(*camera, target);
  block.viewProjection = Mat4(1.0f);
  block.cameraPlanes.w = 0;  // no fog
  block.targetSize = pixelSize(target.width(), target.height());

  PropertySet values;
  // GL leaves it undefined to sample a texture while drawing into it.
  if (source && source != &target) values.setTexture(propertyId("_MainTex"), source);
  DrawList list(block);
  list.add(fullTargetMesh(), material ? *material : copyMaterial(), {.block = &values, .pass = pass, .flat = true});
  bindWhole(target);
  list.draw();
}

void clearColor(RenderTexture* target, const Color& color) {
  const KeptTarget kept;
  bindWhole(target ? *target : screenTarget());
  const float parts[] = {color.r, color.g, color.b, color.a};
  // Takes the colour as an argument, so the value set by glClearColor() stays as it was.
  glClearBufferfv(GL_COLOR, 0, parts);
}

void blitPixels(RenderTexture& from, RenderTexture& to, unsigned bits) {
  const KeptTarget kept;
  // A framebuffer blit is cut by the scissor box too.
  glDisable(GL_SCISSOR_TEST);
  const unsigned source = from.glFramebuffer(), destination = to.glFramebuffer();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, destination);
  // GL accepts depth and stencil bits with GL_NEAREST alone.
  glBlitFramebuffer(0, 0, from.width(), from.height(), 0, 0, to.width(), to.height(), bits, GL_NEAREST);
}

}  // namespace platform
