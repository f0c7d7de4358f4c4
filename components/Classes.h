// The folder's classes that templates, scripts and tools find by name.
#pragma once

namespace client {

void registerComponentClasses();
// Those of its sub-folders, which that calls.
void registerFxClasses();
void registerPickingClasses();
void registerIdleClasses();

}  // namespace client
