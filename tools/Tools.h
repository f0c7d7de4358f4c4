// The developers' tools that are part of the client. None of them runs until it is asked for; see README.md.
#pragma once

namespace client {

// Those that scenes and views may carry; the packer needs no more.
void registerToolClasses();
// At start: scenes and scripts find their classes by name, the engine facade and the log reach the overlays.
void installTools();

}  // namespace client
