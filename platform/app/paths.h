// The program's folders, without a closing slash. Each can be moved by a setting: "folders.data", "folders.assets",
// "folders.persistent", "folders.temporary". Any thread.
#pragma once

#include <string>

namespace platform {

// What the program was installed with; read-only. By default "data" beside the program.
std::string dataFolder();
// "assets/NAME": what belongs to the program itself. In the working folder, as in a checkout, or beside the program.
std::string ownFolder(const std::string& name);
// Files that stream from the installation, in dataFolder() as plain files.
std::string assetsFolder();
// Downloads, saved files, logs. The path holds the word "Android", as on a phone: the gallery lies above it.
// Both writable folders are made when they are asked for.
std::string persistentFolder();
// May be emptied at any time when the program is not running.
std::string temporaryFolder();

// One of the user's folders by the desktop's convention: what the environment names, else the one below the home.
std::string userFolder(const char* variable, const char* belowHome);

}  // namespace platform
