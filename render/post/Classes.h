// The post effects' classes for the registry.
#pragma once

namespace client {

void registerPostEffectClasses();

}  // namespace client
