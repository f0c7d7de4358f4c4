// A downloaded program in the installed one's place.
#include "platform/app/program.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "platform/app/paths.h"
#include "platform/io/file.h"
#include "tests/platform/app/temp_home.h"

using namespace platform;

namespace {

// The exit code of a start in a process of its own; 0 when the installed program goes on.
int startOnce() {
  const pid_t child = fork();
  if (child == 0) {
    char name[] = "client", *arguments[] = {name, nullptr};
    runReplacement(arguments);
    _exit(0);
  }
  int status = 0;
  waitpid(child, &status, 0);
  return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

TEST(Program, OneThatEndsNoFrameHasOneTry) {
  const TempHome home;
  const std::string path = persistentFolder() + "/client";
  for (const auto& [content, first] : {std::pair{"#!/bin/sh\nexit 7\n", 7}, {"no program", 0}}) {
    replaceFile(path, ByteView(std::string_view(content)));
    useReplacement(path);
    EXPECT_EQ(startOnce(), first);
    EXPECT_EQ(startOnce(), 0);
    EXPECT_FALSE(fileExists(path));
    EXPECT_EQ(replacement(), "");
  }
}

}  // namespace
