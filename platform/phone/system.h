// Phone services beside the plug-in that a desktop answers itself.
#pragma once

#include <cstdint>
#include <string>

namespace platform {

// Permissions are granted as soon as they are asked for, for this run.
bool hasPermission(const std::string& name);
void requestPermission(const std::string& name);

// The OpenGL ES version that the program needs, as phones write it: "30002" for 3.2.
std::string requiredGlVersion();

// Bytes the player can still store.
int64_t freeStorage();
// A phone's gallery would now look for new pictures in the folder; a desktop finds them by itself.
inline void scanMedia(const std::string& folder) {}

// Logs an exception that nobody catches, with the player's id, before the program ends.
void reportCrashes();
void setCrashUser(const std::string& id);

}  // namespace platform
