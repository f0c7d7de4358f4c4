// The program's own file, and a downloaded one that runs in its place from the next start on.
//
//   main():           runReplacement(arguments);      // doesn't return when there is a good one
//   after an update:  useReplacement(path);           // then the program starts anew
//
// A note in persistentFolder() names the replacement and its MD5. One that has changed since, or that died before
// keepReplacement() was called, is deleted at the next start, and the installed program runs again. One that has been
// kept before may die so once, but not twice in a row.
#pragma once

#include <string>

namespace platform {

// Also while a replacement runs.
std::string installedProgram();

// Throws IoError when there is no such file, or when it lies on a disk that lets no program start. The version is for
// failedVersion().
void useReplacement(const std::string& path, const std::string& version = "");
// The one that the next start would run; "" when there is none, or it isn't as it was.
std::string replacement();
void dropReplacement();
// That of the last one that died too early or couldn't be started: it isn't worth another download. "" when none did.
std::string failedVersion();

// The start-up is over: a replacement that runs has proven itself.
void keepReplacement();
// The program ends in order: one that hasn't proven itself yet gets another start.
void retryReplacement();

void runReplacement(char** arguments);
// Starts the installed program in this process's place; returns only when that fails.
void runInstalled(char** arguments);

}  // namespace platform
