// A fixture for everything that sends web requests: the scene object "Game", a server that may misbehave, and what the
// console showed.
#pragma once

#include "platform/app/paths.h"
#include "platform/app/settings.h"
#include "platform/base/log.h"
#include "platform/io/file.h"
#include "platform/io/main_queue.h"
#include "platform/io/thread.h"
#include "tests/local_server.h"
#include "tests/platform/object/world.h"

namespace platform {

class WebWorld : public World {
 protected:
  using Request = LocalServer::Request;
  using Answer = LocalServer::Answer;

  WebWorld() { logged().add(listener); }
  ~WebWorld() override { logged().remove(listener); }

  static bool waitFor(auto done) {
    for (int i = 0; i < 10'000 && !done(); ++i) {  // the machine may be busy
      sleepFor(0.005);
      frame([] { runMainQueue(); });
    }
    return done();
  }
  static void waitUntil(const bool& done) {
    EXPECT_TRUE(waitFor([&] { return done; }));
  }
  bool shown(const std::string& text) const { return console.find(text) != std::string::npos; }

  SceneObject& game = *SceneObject::make("Game");
  LocalServer server;
  std::string console;

 private:
  const LogEvent::Handler listener = [this](const std::string& text, const std::string&, LogKind) {
    console += text + "\n";
  };
};

}  // namespace platform
