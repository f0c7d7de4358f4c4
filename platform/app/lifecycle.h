// The program's life: focus, pause, memory warnings, its orderly end, and what the system opens for it.
// Components hear of focus, pause and quit by their callbacks.
#pragma once

#include <string>

#include "platform/base/delegate.h"

namespace platform {

// Whether the player's input goes to this program, and whether it is out of sight. Setting them tells the components;
// the window does it.
void setFocused(bool focused);
bool paused();
void setPaused(bool paused);

// Memory runs short: let go of what can be loaded again. Control+F12 fires it too.
Event<void()>& lowMemory();

// Ends like quit(), then starts the program anew with the same arguments.
void restart();
bool restarting();

// Opens a web address in the system's browser when the setting "openLinks" allows it, else logs it. False for anything
// but http and https.
bool openAddress(const std::string& url);

}  // namespace platform
