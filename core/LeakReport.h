// The report for whoever looks for a leak: print it before and after what is suspected. Main thread only.
//
//   logInfo(PrintDebugInfo());
#pragma once

#include <string>

namespace client {

// A line for each class of engine objects (scene objects, components, assets): how many were made, how many live.
// LeakTrackers aren't counted themselves; one that leaks shows by the engine objects that it holds.
std::string PrintDebugInfo();

}  // namespace client
