// The interface's classes that templates, scripts and tools find by name. Each sub-folder has its list in its own
// Classes.cpp.
#pragma once

namespace client {

void registerUIClasses();

void registerUIBaseClasses();
void registerPanelClasses();
void registerSpriteClasses();
void registerTextClasses();
void registerLanguageClasses();
void registerEventClasses();
void registerTweenClasses();
void registerControlClasses();
void registerListClasses();
void registerViewClasses();

}  // namespace client
