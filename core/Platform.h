// Opens the engine layer's names to everything above it.
#pragma once

namespace platform {}

namespace client {
using namespace platform;
}
