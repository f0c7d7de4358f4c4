#pragma once

namespace platform {

// Makes the classes of this folder known by name; called at start.
void registerAssetClasses();

}  // namespace platform
