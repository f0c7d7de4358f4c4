// HardwareConfig: how strong the device is, by the name of its graphics processor.
#pragma once

#include <string>
#include <string_view>

#include "core/Enum.h"
#include "core/Platform.h"

namespace client {

CLIENT_ENUM(DeviceLevel, unknowed, low, normal, high);

class HardwareConfig {
 public:
  // This device's, and that of a given name. An unlisted name counts as the first listed one that it contains.
  static DeviceLevel GetGraphicsDeviceLevel();
  static DeviceLevel GetGraphicsDeviceLevel(std::string_view graphicsDevice);
  static DeviceLevel GetPhoneLevel() { return GetGraphicsDeviceLevel(); }
  static DeviceLevel GetIOSDeviceLevel();
  static DeviceLevel GetIOSDeviceLevel(std::string_view model);

  // 0 low, 1 middle, 2 high: by the graphics processor if it is known, else by clock and memory.
  static int32_t Level(DeviceLevel graphics, int32_t processorMegahertz, int32_t memoryMegabytes);

  // All that is known about the device in one line, "name:value|name:value".
  static std::string GetSystemInfo();
};

}  // namespace client
