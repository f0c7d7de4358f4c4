// What the object system brings along when it starts: its pools, tables, types of resources and factories.
#pragma once

namespace client {

class ObjectSingleton;

void registerObjectSystem(ObjectSingleton& objects);

}  // namespace client
