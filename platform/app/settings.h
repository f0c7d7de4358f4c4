// Settings of this installation: one JSON object, read before anything else starts. The file is named by the
// environment's CLIENT_SETTINGS, else ~/.config/client/settings.json; without a file every setting has its default.
//
//   {"input": "mouse", "fullScreen": true, "folders": {"data": "/srv/client/data"}}     // setting("folders.data")
#pragma once

#include <string>
#include <string_view>

namespace platform {

std::string setting(std::string_view name, std::string_view otherwise = "");
bool settingFlag(std::string_view name, bool otherwise = false);
double settingNumber(std::string_view name, double otherwise = 0);

// For tests and for programs that bring their own values; an empty text goes back to the file's value.
void setSetting(std::string_view name, std::string_view value);
// Adds the values of another file; those already there stay. A missing file changes nothing, a broken one throws
// BadData.
void loadSettings(const std::string& path);

}  // namespace platform
