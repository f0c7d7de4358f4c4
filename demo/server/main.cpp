// Serves a packed world to clients on this machine: demo_server WORLD [SETTINGS]
//
// It takes free ports and tells the installation in WORLD/data/settings.json where they are; started again, it comes
// back where its clients look for it. With SETTINGS it adds that and the installation's place to this file instead, and
// the player saves beside it. Its member "startConfig" is added to the start configuration. It ends with whoever
// started it, or on a signal.
#include <fcntl.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <cstdio>
#include <exception>
#include <filesystem>

#include "demo/server/ContentServer.h"
#include "demo/server/GameServer.h"
#include "platform/base/json.h"
#include "platform/base/number.h"
#include "platform/io/file.h"

using namespace platform;

// Where the client saves. Those who play at the same time have a folder each, as if they had a phone each.
static std::string playerFolder(const std::string& world) {
  for (int i = 1;; ++i) {
    const std::string folder = joinPath(world, i == 1 ? "player" : "player" + std::to_string(i));
    const int lock = open((folder + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
    if (lock < 0) throw IoError("can't write to " + world);
    if (flock(lock, LOCK_EX | LOCK_NB) == 0) return folder;  // locked until this program ends
    close(lock);
  }
}

// Where the server before this one gave its files; 0 when there was none.
static int formerPort(const std::string& settings) {
  const std::string connect = fileExists(settings) ? parseJson(readText(settings))["connect"].text() : "";
  return parseInt32(connect.substr(connect.rfind(':') + 1)).value_or(0);
}

int main(int count, char** arguments) {
  if (count != 2 && count != 3) {
    std::fputs("usage: demo_server WORLD [SETTINGS]\n", stderr);
    return 2;
  }
  sigset_t ends;
  sigemptyset(&ends);
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&ends, signal);
  sigprocmask(SIG_BLOCK, &ends, nullptr);  // for all threads: they are waited for below
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  try {
    const std::string world = std::filesystem::absolute(arguments[1]).string();
    const bool alone = count == 3;
    const std::string file =
        alone ? std::filesystem::absolute(arguments[2]).string() : joinPath(world, "data/settings.json");
    ContentServer files(joinPath(world, "server"), joinPath(world, "reports.txt"), formerPort(file));
    GameServer game;
    game.setGreeting("The gatekeeper", "Welcome to the valley, traveller!");
    const std::string gate = "127.0.0.1:" + std::to_string(game.port());  // both lead into the same valley
    files.serve("/servers.txt", gate + " The eastern gate\n" + gate + " The western gate\n");

    // Clients ask for the usual port.
    const std::string reports = "http://" + files.address();
    const std::string player = alone ? joinPath(parentFolder(file), "player") : playerFolder(world);
    // A client never looks at a login scene again once it has its copy, but authors want to see their changes.
    deleteFolder(joinPath(player, "Android/data/files/scenes"));
    Json settings = alone && fileExists(file) ? parseJson(readText(file)) : Json();
    if (const std::string more = settings["startConfig"].text(); !more.empty())
      files.serve("/start_config.txt", readText(joinPath(world, "server/start_config.txt")) + "\n" + more + "\n");
    settings.set("connect", "127.0.0.1:80 > " + files.address());
    Json folders = Json().set("persistent", joinPath(player, "Android/data/files"));
    if (alone) folders.set("data", joinPath(world, "data"));
    settings.set("folders", std::move(folders));
    settings.set("app", Json().set("name", "云山行"));
    settings.set("voice", Json().set("server", reports + "/voice"));
    settings.set("telemetry", Json().set("clicks", reports).set("reports", reports).set("devices", reports));
    replaceFile(file, writeJson(settings, JsonStyle::Indented));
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
