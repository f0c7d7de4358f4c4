// Another program, started by a developers' tool or a test.
#pragma once

#include <string>
#include <vector>

namespace platform {

class Process {
 public:
  // The program (looked up as a shell would) and its arguments, which reach it as they are. Throws IoError.
  explicit Process(const std::vector<std::string>& command);

  bool running();
  // Waits for its end; its exit code, or 128 and more when a signal ended it.
  int wait();
  // Asks it to end, if it is running.
  void end();

 private:
  bool collect(int options);
  int id_;
  int exitCode_ = -1;
  bool ended_ = false;
};

}  // namespace platform
