// A test scene takes the place of the game: `client --scene FILE`. See platform/assets/scenes.h for the file; its "@"
// references are files beside it.
#pragma once

#include <string>

namespace client {

// It is there in the next frame, with gizmos drawn; one that can't be loaded ends the program with 1. Throws IoError
// for a file that isn't there.
void StartTestScene(const std::string& file);

}  // namespace client
