// The folder's classes that scripts and tools find by name.
#pragma once

namespace client {

void registerEffectClasses();

}  // namespace client
