// For who draws late in a frame: what others have switched on in their late updates hasn't been started yet, and would
// only be whole in the next picture.
#pragma once

namespace platform {

// Calls onStarted where it is due. From within a start it does nothing.
void startNewcomers();

}  // namespace platform
