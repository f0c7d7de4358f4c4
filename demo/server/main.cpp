// Serves a packed world to clients on this machine: demo_server WORLD
//
// It takes free ports and tells the installation in WORLD/data/settings.json where they are. It ends with whoever
// started it, or on a signal.
#include <signal.h>
#include <sys/prctl.h>

#include <cstdio>
#include <exception>
#include <filesystem>

#include "demo/server/ContentServer.h"
#include "demo/server/GameServer.h"
#include "platform/base/json.h"
#include "platform/io/file.h"

using namespace platform;

int main(int count, char** arguments) {
  if (count != 2) {
    std::fputs("usage: demo_server WORLD\n", stderr);
    return 2;
  }
  sigset_t ends;
  sigemptyset(&ends);
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&ends, signal);
  sigprocmask(SIG_BLOCK, &ends, nullptr);  // for all threads: they are waited for below
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  try {
    const std::string world = std::filesystem::absolute(arguments[1]).string();
    ContentServer files(joinPath(world, "server"), joinPath(world, "reports.txt"));
    GameServer game;
    game.setGreeting("The gatekeeper", "Welcome to the valley, traveller!");
    files.serve("/servers.txt", "127.0.0.1:" + std::to_string(game.port()) + "\n");

    // Clients ask for the usual port.
    const std::string reports = "http://" + files.address();
    Json settings;
    settings.set("connect", "127.0.0.1:80 > " + files.address());
    settings.set("folders", Json().set("persistent", joinPath(world, "player/Android/data/files")));
    settings.set("telemetry", Json().set("clicks", reports).set("reports", reports).set("devices", reports));
    replaceFile(joinPath(world, "data/settings.json"), writeJson(settings, JsonStyle::Indented));
    std::printf("serving %s at %s\n", arguments[1], files.address().c_str());
    std::fflush(stdout);

    int signal = 0;
    sigwait(&ends, &signal);
    return 0;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
