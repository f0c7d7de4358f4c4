// Drivers take longer than a frame to make a program, which they do when it first draws. So every program that draws is
// noted in a file of the player's, and the next start makes these before anybody plays:
//
//   beginWarmUp(persistentFolder() + "/programs.tsv");
//   while (warmUp(0.005)) co_await nextFrame();
//
// A shader pack brings a first list, its own programs.tsv. The player's is for this pack alone: another one drops it.
#pragma once

#include <cstddef>
#include <string>

namespace platform {

// Takes the list of the newest pack and the player's file, which gets a line for each new program from now on. One that
// can't be read is begun anew. Returns how many programs there are to make.
size_t beginWarmUp(const std::string& file);
// Draws with the next programs, where nobody sees it, until so many seconds are over. Returns how many are left.
size_t warmUp(double seconds);

}  // namespace platform
