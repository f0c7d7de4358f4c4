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

void addProgram(const std::string& path, std::string_view content) {
  replaceFile(path, ByteView(content));
  useReplacement(path, "3");
}

TEST(Program, OneThatDiesBeforeTheGameIsThereHasOneTry) {
  const TempHome home;
  const std::string path = persistentFolder() + "/client";
  for (const auto& [content, first] : {std::pair{"#!/bin/sh\nexit 7\n", 7}, {"no program", 0}}) {
    addProgram(path, content);
    prefs::removeAll();
    EXPECT_EQ(failedVersion(), "");
    EXPECT_EQ(startOnce(), first);
    EXPECT_EQ(startOnce(), 0);
    EXPECT_FALSE(fileExists(path));
    EXPECT_EQ(replacement(), "");
    prefs::reload();
    EXPECT_EQ(failedVersion(), "3") << "nobody should fetch it again";
  }
}

TEST(Program, OneThatReachedTheGameStays) {
  const TempHome home;
  const std::string path = persistentFolder() + "/client";
  addProgram(path, "#!/bin/sh\nexit 7\n");
  // What the replacement calls while it runs; this process plays its part.
  const auto running = [](void (*call)()) {
    setenv("CLIENT_INSTALLED_PROGRAM", (std::to_string(getpid()) + " client").c_str(), 1);
    call();
    unsetenv("CLIENT_INSTALLED_PROGRAM");
  };
  EXPECT_EQ(startOnce(), 7);
  running(retryReplacement);  // left while it was loading
  EXPECT_EQ(startOnce(), 7);
  running(keepReplacement);
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(startOnce(), 7) << "whatever becomes of it later";
    running(i == 0 ? retryReplacement : keepReplacement);
  }
  // It can't read what it has saved itself.
  EXPECT_EQ(startOnce(), 7);
  EXPECT_EQ(startOnce(), 7);
  EXPECT_EQ(startOnce(), 0);
  EXPECT_FALSE(fileExists(path));
}

}  // namespace
