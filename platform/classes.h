#pragma once

namespace platform {

// Makes the classes of all folders here known by name; called once at start.
void registerPlatformClasses();

}  // namespace platform
