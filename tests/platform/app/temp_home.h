// A fresh folder for what a test writes, gone with it.
#pragma once

#include <stdlib.h>

#include <string>

#include "platform/app/prefs.h"
#include "platform/app/settings.h"
#include "platform/io/file.h"

struct TempHome {
  std::string path;
  const bool mine;
  // One may stand inside another.
  const std::string outerFiles = platform::setting("folders.persistent"),
                    outerTemporary = platform::setting("folders.temporary");
  // A path is that of another program's, which it stays.
  explicit TempHome(const char* others = nullptr) : mine(!others) {
    char name[] = "/tmp/client-test-XXXXXX";
    path = mine ? mkdtemp(name) : others;
    platform::setSetting("folders.persistent", path + "/files");
    platform::setSetting("folders.temporary", path + "/temporary");
    platform::prefs::reload();
  }
  ~TempHome() {
    platform::setSetting("folders.persistent", outerFiles);
    platform::setSetting("folders.temporary", outerTemporary);
    if (!outerFiles.empty()) platform::prefs::reload();
    if (mine) platform::deleteFolder(path);
  }
  TempHome(const TempHome&) = delete;
};
