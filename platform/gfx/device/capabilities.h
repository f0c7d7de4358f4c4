// What the graphics driver is and can do. Formats are asked for with supports() of formats.h.
#pragma once

#include <string>
#include <string_view>

namespace platform {

struct GraphicsInfo {
  std::string device;  // "llvmpipe (LLVM 15.0.6, 256 bits)"
  std::string vendor;
  std::string version;            // "OpenGL ES 3.2 Mesa 22.3.6"
  int requiredVersion = 0x30000;  // the ES version that this client needs
  int memoryMegabytes = 0;        // half the system's memory where the driver doesn't tell
  int shaderLevel = 45;
  int maxTextureSize = 0;
  int maxAniso = 1;  // 1: no anisotropic filtering
};
const GraphicsInfo& graphicsInfo();

bool graphicsExtension(std::string_view name);

// Answers for the capability dump, by its names ("supportsImageEffects", "maxTextureSize", ...): "True" and "False",
// numbers, texts. "" for names that are not about graphics.
std::string graphicsCapability(std::string_view name);

}  // namespace platform
