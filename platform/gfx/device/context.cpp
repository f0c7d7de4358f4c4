/*
 * Opens the process's OpenGL ES context on first need: in the native window if there is one,
 * otherwise through EGL without any surface. Opening also hooks the overlay and presentScreen()
 * into the frame. Beside that it keeps the count of graphics memory and, in debug builds, logs
 * driver errors and names groups of draws for recording tools.
 */
#include "platform/gfx/device/context.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <SDL.h>
#include <malloc.h>

#include <cstdlib>
#include <string>

#include "platform/app/loop.h"
#include "platform/app/window.h"
#include "platform/base/error.h"
#include "platform/base/log.h"
#include "platform/gfx/device/capabilities.h"
#include "platform/gfx/device/gl.h"
#include "platform/gfx/device/gl_check.h"
#include "platform/gfx/device/screen.h"
#include "platform/gfx/text/overlay.h"

namespace platform {
namespace {

bool isOpen = false;
int64_t memory = 0;

void require(bool ok, const char* what) {
  // The number is EGL's code in decimal: 12289 is 0x3001, EGL_NOT_INITIALIZED.
  if (!ok) throw Error(std::string("No graphics: ") + what + " failed (" + std::to_string(eglGetError()) + ")");
}

void openAlone() {
  // The same pictures on every machine, whatever hardware it has.
  setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);
  const auto displayOf =
      reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
  require(displayOf, "eglGetPlatformDisplayEXT");
  const EGLDisplay display = displayOf(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
  require(display != EGL_NO_DISPLAY && eglInitialize(display, nullptr, nullptr), "eglInitialize");
  require(eglBindAPI(EGL_OPENGL_ES_API), "eglBindAPI");
  // The surface type defaults to windows, which a display without surfaces need not offer; 0 asks
  // for no kind at all.
  const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, 0, EGL_NONE};
  EGLConfig config;
  EGLint count = 0;
  // Finding no match still counts as success, hence the look at count.
  require(eglChooseConfig(display, wanted, &config, 1, &count) && count > 0, "eglChooseConfig");
  const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 0, EGL_NONE};
  const EGLContext context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
  require(context != EGL_NO_CONTEXT, "eglCreateContext");
  require(eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context), "eglMakeCurrent");
}

void openInWindow(SDL_Window* window) {
  // SDL also makes the new context current.
  if (!SDL_GL_CreateContext(window)) throw Error(std::string("No graphics: ") + SDL_GetError());
  SDL_GL_SetSwapInterval(0);  // the frame loop keeps the rate
}

// Drivers take and free memory for every draw. Handing it back to the system each time can triple a frame's cost.
void keepFreedMemory() {
  // Blocks below 8 MB then come from the heap instead of a mapping of their own, and the heap's
  // free end goes back to the system only above 32 MB. Setting these also stops glibc from
  // adjusting the thresholds by itself.
  mallopt(M_MMAP_THRESHOLD, 8 << 20);
  mallopt(M_TRIM_THRESHOLD, 32 << 20);
}

}  // namespace

void openGraphics() {
  if (isOpen) return;
  // Before the context, so that the driver's first allocations follow these limits too.
  keepFreedMemory();
  if (SDL_Window* window = nativeWindow())
    openInWindow(window);
  else
    openAlone();
  // Set only after success: when opening throws, the next call tries again. It comes before the
  // hooks below, so that an openGraphics() from there returns at once.
  isOpen = true;
  // Rows of pixels lie close together in memory. With the default of 4, a row of three RGB pixels
  // would be taken as 12 bytes instead of 9.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  overlay::joinFrame();
  frameSlots().present.add(bind<&presentScreen>());
}

int64_t graphicsMemory() { return memory; }
// A plain sum of what callers report, with a negative change for memory given back; the driver is
// not asked.
void countGraphicsMemory(int64_t change) { memory += change; }

#ifndef NDEBUG
bool checkGraphics(const char* where) {
  bool ok = true;
  // A lost context answers with errors for ever.
  for (int i = 0; i < 16; ++i) {
    const GLenum error = glGetError();
    if (error == GL_NO_ERROR) break;
    const char* name = error == GL_INVALID_ENUM                    ? "invalid enumeration"
                       : error == GL_INVALID_VALUE                 ? "invalid value"
                       : error == GL_INVALID_OPERATION             ? "invalid operation"
                       : error == GL_INVALID_FRAMEBUFFER_OPERATION ? "incomplete target"
                       : error == GL_OUT_OF_MEMORY                 ? "out of memory"
                                                                   : "unknown error";
    logError(std::string("Graphics driver: ") + name + " in " + where);
    ok = false;
  }
  return ok;
}

namespace {

struct GroupCalls {
  PFNGLPUSHDEBUGGROUPKHRPROC push = nullptr;
  PFNGLPOPDEBUGGROUPKHRPROC pop = nullptr;

  GroupCalls() {
    // Without the extension both pointers stay null and known() is false, so groups do nothing.
    if (!graphicsExtension("GL_KHR_debug")) return;
    const auto find = [](const char* name) {
      // The functions must come from whichever library made the context, as openGraphics() chose
      // it.
      return nativeWindow() ? SDL_GL_GetProcAddress(name) : reinterpret_cast<void*>(eglGetProcAddress(name));
    };
    push = reinterpret_cast<PFNGLPUSHDEBUGGROUPKHRPROC>(find("glPushDebugGroupKHR"));
    pop = reinterpret_cast<PFNGLPOPDEBUGGROUPKHRPROC>(find("glPopDebugGroupKHR"));
  }
};

const GroupCalls& groupCalls() {
  static const GroupCalls calls;
  return calls;
}

}  // namespace

bool GraphicsGroup::known() { return groupCalls().push && groupCalls().pop; }
void GraphicsGroup::begin(const std::string& name) {
  // A length of -1 means that the text ends at its zero.
  groupCalls().push(GL_DEBUG_SOURCE_APPLICATION_KHR, 0, -1, name.c_str());
}
GraphicsGroup::~GraphicsGroup() {
  // Asks the same as the constructor did, and the answer never changes, so each push gets its pop.
  if (known()) groupCalls().pop();
}
#endif

}  // namespace platform
