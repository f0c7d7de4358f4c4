// Bakes the light on a map's ground: the sun with the shadows of hills and scenery, the sky where nothing hangs over
// it, and the glow of lamps.
#pragma once

#include "demo/pack/maps/Scenery.h"

namespace client {

// It holds half of the light.
Picture BakeLightmap(const MapSource& map, const Scenery& scenery);

}  // namespace client
