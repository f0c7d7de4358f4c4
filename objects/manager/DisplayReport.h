// All displays as a text for developers: how many there are, and a line each, sorted by why they are seen or not.
#pragma once

#include <string>

namespace client {

std::string DebugPrintDisplay();

}  // namespace client
