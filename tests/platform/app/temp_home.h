// A fresh folder for what a test writes, gone with it.
#pragma once

#include <stdlib.h>

#include <string>

#include "platform/app/prefs.h"
#include "platform/app/settings.h"
#include "platform/io/file.h"

struct TempHome {
  std::string path;
  TempHome() {
    char name[] = "/tmp/client-test-XXXXXX";
    path = mkdtemp(name);
    platform::setSetting("folders.persistent", path + "/files");
    platform::setSetting("folders.temporary", path + "/temporary");
    platform::prefs::reload();
  }
  ~TempHome() {
    platform::setSetting("folders.persistent", "");
    platform::setSetting("folders.temporary", "");
    platform::deleteFolder(path);
  }
  TempHome(const TempHome&) = delete;
};
