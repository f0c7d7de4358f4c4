/*
 * Starts a program and follows it to its end. Every question about its state leads to collect,
 * which stores the exit code once; from then on ended_ keeps the others from waiting for or
 * signalling an id that the system may have given away again.
 */
#include "platform/base/process.h"

#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>

#include <cerrno>
#include <cstring>

#include "platform/base/error.h"

extern char** environ;

namespace platform {

Process::Process(const std::vector<std::string>& command) {
  if (command.empty()) throw IoError("no program to start");
  std::vector<char*> arguments;
  for (const std::string& a : command) arguments.push_back(const_cast<char*>(a.c_str()));
  arguments.push_back(nullptr);
  const int error = posix_spawnp(&id_, arguments[0], nullptr, nullptr, arguments.data(), environ);
  if (error != 0) throw IoError("cannot start " + command[0] + ": " + strerror(error));
}

bool Process::collect(int options) {
  int status = 0;
  int result;
  do result = waitpid(id_, &status, options);
  while (result < 0 && errno == EINTR);
  if (result == 0) return false;
  // Also set when waitpid fails; the exit code then stays -1.
  ended_ = true;
  // Signal 15 gives 143.
  if (result > 0) exitCode_ = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
  return true;
}

bool Process::running() { return !ended_ && !collect(WNOHANG); }

void Process::end() {
  if (running()) ::kill(id_, SIGTERM);
}

int Process::wait() {
  if (!ended_) collect(0);
  return exitCode_;
}

}  // namespace platform
