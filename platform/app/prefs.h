// Preferences: small values that outlive the program, in one file that only its user may read. Main thread. Who plays
// twice at the same time finds in it what either has changed.
// They reach the disk some seconds after a change, when the program loses the focus and when it ends.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace platform::prefs {

// The stored value; `otherwise` when there is none or it is of another type.
std::string text(std::string_view name, std::string_view otherwise = "");
int32_t number(std::string_view name, int32_t otherwise = 0);
float decimal(std::string_view name, float otherwise = 0);

void setText(std::string_view name, std::string_view value);
void setNumber(std::string_view name, int32_t value);
void setDecimal(std::string_view name, float value);

bool has(std::string_view name);
void remove(std::string_view name);
void removeAll();

// Writes the file if something changed; the old one stays whole until the new one is. Throws IoError.
void save();
// The same for callers that have nobody to tell.
void saveOrLog();
// Lets a worker write what has waited long enough; the frame loop calls it.
void saveInTime();
// Forgets what was not saved and reads the file again.
void reload();

}  // namespace platform::prefs
