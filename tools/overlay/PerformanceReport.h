// The figures of the running game as lines of text, for the debug overlay. The engine must have started.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace client {

// Frames, camera and memory; the place; then how many of everything there are.
std::vector<std::string> PerformanceReport();
// Animated objects, bones and particles.
std::vector<std::string> DevelopmentReport();

// How many resources, displays, effects ... there are, by name.
std::map<std::string, int> ObjectCounts();

// "1小时1分1秒".
std::string RunTimeText(int64_t seconds);

}  // namespace client
