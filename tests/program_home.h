// Where a test program writes: the first thing in its main(). What lives as long as the program, like the player's log,
// stays there also when a test had a home of its own meanwhile, and no test touches what a player of this machine has.
#pragma once

#include <cstdlib>

#include "core/log/CLog.h"
#include "platform/app/paths.h"
#include "tests/platform/app/temp_home.h"

class ProgramHome {
 public:
  ProgramHome() : home_(std::getenv(shared_)) {
    setenv(shared_, home_.path.c_str(), 1);
    client::CLogConfig::LOG_OUTPUT_PATH = platform::persistentFolder();
  }
  ~ProgramHome() { client::CLog::Dispose(); }  // its threads may log until the very end

 private:
  // For the copies of itself that it starts for death tests: they end without cleaning up.
  static constexpr const char* shared_ = "CLIENT_TEST_HOME";
  const TempHome home_;
};
