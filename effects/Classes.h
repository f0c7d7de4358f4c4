// The folder's classes that templates, scripts and tools find by name.
#pragma once

namespace client {

void registerEffectClasses();
// Those of its sub-folders, which that calls.
void registerTemplateComponentClasses();
void registerFxClasses();

}  // namespace client
