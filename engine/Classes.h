// All classes that templates, scripts and tools find by name, but for those of the app around the engine.
#pragma once

namespace client {

void registerEngineClasses();
void registerManagerClasses();  // a part of the former

}  // namespace client
