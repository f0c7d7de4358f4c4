// ContentServer: gives clients on this machine the files of a folder, whole or in part, and takes their reports.
//
//   ContentServer server("build/demo/server", "build/demo/reports.txt");      // as long as it lives
//   server.serve("/servers.txt", "127.0.0.1:9000");
//
// Reports are counted, not kept: each adds a line with its address to the file. Voice messages below /voice are
// kept as long as it lives.
#pragma once

#include <memory>
#include <string>

class ContentServer {
 public:
  // It takes a free port when it can't have that one.
  ContentServer(const std::string& folder, const std::string& reports, int port = 0);
  ~ContentServer();
  int port() const { return port_; }
  std::string address() const { return "127.0.0.1:" + std::to_string(port_); }

  // A file that isn't in the folder, or in place of one that is.
  void serve(const std::string& path, const std::string& text);
  // Refuses each resource so many times before it gives it.
  void refuse(int times);

 private:
  struct State;
  std::unique_ptr<State> state_;
  int port_ = 0;
};
