#include "platform/gfx/device/screen.h"

#include <SDL.h>

#include "platform/app/window.h"
#include "platform/gfx/device/gl.h"
#include "platform/gfx/device/gl_check.h"
#include "platform/gfx/services.h"
#include "platform/gfx/texture/render_texture.h"
#include "platform/gfx/texture/temp_pool.h"
#include "platform/registry/registry.h"

namespace platform {
namespace {

Ref<RenderTexture> made;
bool shown = true;  // the next drawing starts a new picture

RenderTexture& target() {
  if (!made) {
    made = create<RenderTexture>(screenWidth(), screenHeight(), 24);
    made->setName("screen");
    keepLoaded(*made);
    shown = true;
  } else if (made->width() != screenWidth() || made->height() != screenHeight()) {
    made->release();
    made->resize(screenWidth(), screenHeight());
    shown = true;
  }
  return *made;
}

// Without a window nothing makes the driver draw: it would gather frame after frame in memory, and then stall for as
// long as all of them take. So it draws one frame while the next is prepared.
void drawWithoutWindow() {
  static GLsync lastFrame = nullptr;
  const GLsync thisFrame = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
  glFlush();
  if (lastFrame) {
    constexpr GLuint64 second = 1'000'000'000;
    glClientWaitSync(lastFrame, 0, second);
    glDeleteSync(lastFrame);
  }
  lastFrame = thisFrame;
}

}  // namespace

RenderTexture& screenTarget() {
  RenderTexture& t = target();
  if (shown && t.make()) {
    shown = false;
    GLint before = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    glBindFramebuffer(GL_FRAMEBUFFER, t.glFramebuffer());
    // Clearing obeys these; cameras and the overlay set them for what they draw.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    glStencilMask(~0u);
    glClearColor(0, 0, 0, 1);
    glClearDepthf(1);
    glClearStencil(0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(before));
  }
  return t;
}

void presentScreen() {
  if (SDL_Window* window = nativeWindow(); window && !windowHidden()) {
    SDL_ShowWindow(window);  // with its first picture; later this does nothing
    RenderTexture& t = screenTarget();
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, t.glFramebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    const Rect to = screenInWindow(width, height);
    if (int(to.width) != width || int(to.height) != height) {
      glClearColor(0, 0, 0, 1);
      glClear(GL_COLOR_BUFFER_BIT);
    }
    const bool same = int(to.width) == t.width() && int(to.height) == t.height();
    glBlitFramebuffer(0, 0, t.width(), t.height(), int(to.x), int(to.y), int(to.xMax()), int(to.yMax()),
                      GL_COLOR_BUFFER_BIT, same ? GL_NEAREST : GL_LINEAR);
    SDL_GL_SwapWindow(window);
  } else {
    drawWithoutWindow();
  }
  checkGraphics("the frame");
  shown = true;
  trimTemporaries();
}

Picture readScreen() {
  Picture picture = readTarget(target());
  // What is shown has no holes, whatever blending left in alpha.
  for (size_t i = 3; i < picture.pixels.size(); i += 4) picture.pixels[i] = 255;
  return picture;
}

}  // namespace platform
