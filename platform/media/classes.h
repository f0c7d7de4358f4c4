#pragma once

namespace platform {

// Makes the classes of this folder known by name and teaches bundles to read sounds; called at start.
void registerMediaClasses();

}  // namespace platform
