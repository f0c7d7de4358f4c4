// The writable folder of this test program: one for all its tests, because some of what they test lives as long as the
// program.
#pragma once

#include <gtest/gtest.h>

#include <memory>

#include "tests/platform/app/temp_home.h"

struct AppHome : testing::Environment {
  void SetUp() override { home = std::make_unique<TempHome>(); }
  void TearDown() override { home = nullptr; }
  static const std::string& folder() { return home->path; }
  static inline std::unique_ptr<TempHome> home;
};
inline testing::Environment* const appHome = testing::AddGlobalTestEnvironment(new AppHome);
