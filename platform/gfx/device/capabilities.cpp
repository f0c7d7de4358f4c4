/*
 * Answers questions about the graphics driver, either as a struct or as texts by name.
 * graphicsInfo() and graphicsExtension() ask the driver on first use and keep the answers. Both
 * open graphics when needed, so they can throw where there is no usable driver.
 * graphicsCapability() looks into a fixed table first and turns to the driver's answers only after
 * that.
 */
#include "platform/gfx/device/capabilities.h"

#include <unistd.h>

#include <algorithm>
#include <set>

#include "platform/app/settings.h"
#include "platform/base/number.h"
#include "platform/gfx/device/context.h"
#include "platform/gfx/device/gl.h"
#include "platform/gfx/texture/formats.h"

namespace platform {
namespace {

// The driver may answer with null, which must not reach std::string; it becomes an empty text.
std::string text(GLenum what) {
  const auto* answer = reinterpret_cast<const char*>(glGetString(what));
  return answer ? answer : "";
}

int number(GLenum what) {
  // Stays 0 if the driver doesn't know the name, because a failed query leaves the variable alone.
  GLint answer = 0;
  glGetIntegerv(what, &answer);
  return answer;
}

GraphicsInfo ask() {
  // A context must be current before any of the questions below.
  openGraphics();
  GraphicsInfo info;
  info.device = text(GL_RENDERER);
  info.vendor = text(GL_VENDOR);
  info.version = text(GL_VERSION);
  // Pages times page size is the system's memory in bytes, and 2 << 20 is two megabytes, so the
  // result is half of it in megabytes: 8 GB give 4096. The product is made in 64 bits, as it would
  // overflow an int.
  info.memoryMegabytes = int(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGE_SIZE) / (2 << 20));
  info.maxTextureSize = number(GL_MAX_TEXTURE_SIZE);
  // Asked only with the extension, since the name is an error without it; otherwise maxAniso stays
  // 1. graphicsExtension() doesn't call graphicsInfo(), so the static there is not entered again
  // while it is being made.
  if (graphicsExtension("GL_EXT_texture_filter_anisotropic")) info.maxAniso = number(GL_MAX_TEXTURE_MAX_ANISOTROPY_EXT);
  return info;
}

}  // namespace

const GraphicsInfo& graphicsInfo() {
  static const GraphicsInfo info = ask();
  return info;
}

bool graphicsExtension(std::string_view name) {
  openGraphics();
  // Filled once, on the first call. OpenGL ES 3 gives the extensions one by one by index.
  // std::less<> lets a string_view be looked up without making a string.
  static const std::set<std::string, std::less<>> names = [] {
    std::set<std::string, std::less<>> all;
    for (int i = 0, count = number(GL_NUM_EXTENSIONS); i < count; ++i)
      all.insert(reinterpret_cast<const char*>(glGetStringi(GL_EXTENSIONS, GLuint(i))));
    return all;
  }();
  return names.contains(name);
}

std::string graphicsCapability(std::string_view name) {
  // What the renderer never does reads False, whatever the driver could do.
  static constexpr std::pair<std::string_view, bool> fixed[] = {
      {"supportsRawShadowDepthSampling", false},
      {"supportsMotionVectors", false},
      {"supportsRenderToCubemap", false},
      {"supportsImageEffects", true},
      {"supports3DTextures", false},
      {"supports2DArrayTextures", false},
      {"supports3DRenderTextures", false},
      {"supportsCubemapArrayTextures", false},
      {"supportsComputeShaders", false},
      {"supportsInstancing", false},
      {"supportsHardwareQuadTopology", false},
      {"supports32bitsIndexBuffer", true},
      {"supportsSparseTextures", false},
      {"supportsTextureWrapMirrorOnce", false},
      {"usesReversedZBuffer", false},
      {"supportsAsyncCompute", false},
      {"supportsGPUFence", false},
      {"supportsAsyncGPUReadback", false},
      {"supportsShadows", false},
      {"graphicsMultiThreaded", false},
      {"graphicsUVStartsAtTop", false},
  };
  // These answers need no driver, so they also work before graphics can be opened.
  for (const auto& [key, answer] : fixed)
    if (key == name) return toText(answer);
  // From here on each question opens graphics, even one for an unknown name that ends in an empty
  // text.
  const GraphicsInfo& info = graphicsInfo();
  if (name == "copyTextureSupport") return "None";
  if (name == "supportedRenderTargetCount") return "1";
  if (name == "supportsMultisampledTextures") return "0";
  if (name == "npotSupport") return "Full";
  // The smaller of what the driver can do and what the platform allows itself for textures.
  if (name == "maxTextureSize") return std::to_string(std::min(info.maxTextureSize, kMaxTextureSide));
  if (name == "maxCubemapSize") return std::to_string(number(GL_MAX_CUBE_MAP_TEXTURE_SIZE));
  if (name == "graphicsShaderLevel") return std::to_string(info.shaderLevel);
  if (name == "graphicsDeviceVersion") return info.version;
  if (name == "graphicsMemorySize") return std::to_string(info.memoryMegabytes);
  // To try the client as on another phone.
  if (name == "graphicsDeviceName") return setting("device.graphics", info.device);
  if (name == "graphicsDeviceVendor") return info.vendor;
  if (name == "graphicsDeviceID" || name == "graphicsDeviceVendorID") return "0";
  if (name == "graphicsDeviceType") return "OpenGLES3";
  if (name == "supportsASTC_RGBA_8x8") return toText(supports(TextureFormat::ASTC_8x8));
  if (name == "supportsETC2_RGBA8") return toText(supports(TextureFormat::ETC2_RGBA8));
  return "";
}

}  // namespace platform
