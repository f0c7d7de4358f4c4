// The factories and resource managers of the 2D objects.
#pragma once

namespace client {

class ObjectSingleton;

// Those of sprites and balls in every game; those of skeletons and effects in 2D games.
void register2DObjects(ObjectSingleton& objects);

}  // namespace client
