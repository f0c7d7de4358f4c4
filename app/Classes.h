// The folder's classes that templates, scripts and tools find by name.
#pragma once

namespace client {

void registerAppClasses();
void registerShellClasses();  // a part of the former

}  // namespace client
