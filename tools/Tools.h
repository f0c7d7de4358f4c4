// The developers' tools that are part of the client. None of them runs until it is asked for; see README.md.
#pragma once

namespace client {

// At start: scenes and scripts find their classes by name, the engine facade and the log reach the overlays.
void installTools();

}  // namespace client
