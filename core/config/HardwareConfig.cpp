#include "core/config/HardwareConfig.h"

#include <utility>

#include "platform/app/system_info.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/gfx/device/capabilities.h"

namespace client {

namespace {

// The names of each level, each followed by a bar. Where a device's name contains several, the first counts.
constexpr std::pair<DeviceLevel, std::string_view> graphicsDevices[] = {
    {DeviceLevel::low,
     "adreno (tm) 130|adreno (tm) 200|adreno (tm) 203|adreno (tm) 205|adreno (tm) 220|adreno (tm) 225|"
     "adreno (tm) 302|adreno (tm) 304|adreno (tm) 305|adreno (tm) 306|adreno (tm) 308|adreno (tm) 320|"
     "adreno (tm) 405|adreno (tm) 505|sgx 530|sgx 535|sgx 540|sgx 543|powervr sgx 544mp|sgx 544|sgx 545|g6110|"
     "powervr rogue g6200|g6230|powervr rogue g6430|mali-400 mp|mali-450 mp|mali-t604|mali-t658|mali-t622|"
     "mali-t624|mali-t628|mali-t678|mali-t720|mali-t760|mali-t820|mali-t830|mali-t860|mali-g51|"},
    {DeviceLevel::normal,
     "adreno (tm) 330|adreno (tm) 418|adreno (tm) 506|adreno (tm) 508|adreno (tm) 509|adreno (tm) 510|"
     "powervr rogue gx6250|gx6400|gx6650|gx6430|gx6850|ge8100|mali-t880|mali-g31|mali-g71|"},
    {DeviceLevel::high,
     "adreno (tm) 420|adreno (tm) 430|adreno (tm) 512|adreno (tm) 530|adreno (tm) 540|adreno (tm) 605|"
     "adreno (tm) 610|adreno (tm) 615|adreno (tm) 616|adreno (tm) 630|adreno (tm) 640|adreno (tm) 547|gt7600|"
     "gt7800|gt7600 plus|gt7200|gt7400 plus|series8xe|mali-g72|mali-g76|"},
};

constexpr std::pair<DeviceLevel, std::string_view> iosModels[] = {
    {DeviceLevel::low,
     "iphone3,1|iphone3,2|iphone3,3|iphone4,1|iphone5,1|iphone5,2|iphone5,3|iphone5,4|iphone6,1|iphone6,2|ipad1,1|"
     "ipad1,2|ipad2,1|ipad2,2|ipad2,3|ipad2,4|ipad2,5|ipad2,6|ipad2,7|ipad3,1|ipad3,2|ipad3,3|ipad3,4|ipad3,5|"
     "ipad3,6|ipad4,1|ipad4,2|ipad4,4|ipad4,5|ipad4,6|ipad4,7|ipad4,8|ipad4,9|"},
    {DeviceLevel::normal,
     "iphone7,1|iphone7,2|iphone8,1|iphone8,2|iphone8,4|ipad5,1|ipad5,2|ipad5,3|ipad5,4|ipad6,3|ipad6,4|ipad6,7|"
     "ipad6,8|ipad6,11|ipad6,12|iphone9,4|iphone10,4|iphone11,4|"},
    {DeviceLevel::high,
     "iphone9,1|iphone9,2|iphone9,3|iphone10,1|iphone10,2|iphone10,3|iphone10,5|iphone10,6|iphone11,2|iphone11,6|"
     "iphone11,8|ipad7,1|ipad7,2|ipad7,3|ipad7,4|"},
};

constexpr std::string_view capabilities[] = {
    "supportsRawShadowDepthSampling",
    "supportsMotionVectors",
    "supportsRenderToCubemap",
    "supportsImageEffects",
    "supports3DTextures",
    "supports2DArrayTextures",
    "supports3DRenderTextures",
    "supportsCubemapArrayTextures",
    "copyTextureSupport",
    "supportsComputeShaders",
    "supportsInstancing",
    "supportsHardwareQuadTopology",
    "supports32bitsIndexBuffer",
    "supportsSparseTextures",
    "supportedRenderTargetCount",
    "supportsMultisampledTextures",
    "supportsTextureWrapMirrorOnce",
    "usesReversedZBuffer",
    "npotSupport",
    "maxTextureSize",
    "maxCubemapSize",
    "supportsAsyncCompute",
    "supportsGPUFence",
    "supportsAsyncGPUReadback",
    "supportsShadows",
    "graphicsMultiThreaded",
    "graphicsShaderLevel",
    "graphicsDeviceVersion",
    "batteryLevel",
    "operatingSystem",
    "operatingSystemFamily",
    "processorFrequency",
    "processorCount",
    "systemMemorySize",
    "deviceUniqueIdentifier",
    "deviceName",
    "supportsAccelerometer",
    "deviceModel",
    "supportsLocationService",
    "supportsVibration",
    "supportsAudio",
    "deviceType",
    "graphicsMemorySize",
    "graphicsDeviceName",
    "graphicsDeviceVendor",
    "graphicsDeviceID",
    "graphicsDeviceVendorID",
    "graphicsDeviceType",
    "graphicsUVStartsAtTop",
    "supportsGyroscope",
    "supportsASTC_RGBA_8x8",
    "supportsETC2_RGBA8",
};

}  // namespace

DeviceLevel HardwareConfig::GetGraphicsDeviceLevel() {
  return GetGraphicsDeviceLevel(graphicsCapability("graphicsDeviceName"));
}

DeviceLevel HardwareConfig::GetGraphicsDeviceLevel(std::string_view graphicsDevice) {
  const std::string name = toLower(graphicsDevice);
  for (const auto& [level, names] : graphicsDevices)
    for (const std::string_view known : splitViews(names, "|", Empty::Drop))
      if (name.find(known) != name.npos) return level;
  return DeviceLevel::unknowed;
}

DeviceLevel HardwareConfig::GetIOSDeviceLevel() { return GetIOSDeviceLevel(deviceModel()); }

DeviceLevel HardwareConfig::GetIOSDeviceLevel(std::string_view model) {
  const std::string name = toLower(model);
  for (const auto& [level, names] : iosModels)
    for (const std::string_view known : splitViews(names, "|", Empty::Drop))
      if (name == known) return level;
  logInfo("unknowed model name:" + std::string(model));
  return DeviceLevel::unknowed;
}

int32_t HardwareConfig::Level(DeviceLevel graphics, int32_t processorMegahertz, int32_t memoryMegabytes) {
  if (graphics != DeviceLevel::unknowed) return graphics - 1;
  if (processorMegahertz >= 2000 && memoryMegabytes > 2499) return 2;
  return processorMegahertz >= 1800 && memoryMegabytes > 1999 ? 1 : 0;
}

std::string HardwareConfig::GetSystemInfo() {
  std::string all;
  for (const std::string_view name : capabilities) {
    if (!all.empty()) all += '|';
    all.append(name).append(":").append(systemProperty(name));
  }
  return all;
}

}  // namespace client
