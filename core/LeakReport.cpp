/*
 * Turns the platform's census into text, one line for each entry below a heading.
 */
#include "core/LeakReport.h"

#include "platform/object/census.h"

namespace client {

std::string PrintDebugInfo() {
  std::string text = "All alive tracker : \n";
  for (const auto& [name, count] : platform::census())
    text += name + "TotalNums--" + std::to_string(count.made) + "\tAliveNums--" + std::to_string(count.alive) + "\n";
  return text;
}

}  // namespace client
