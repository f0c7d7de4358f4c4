// Serves a packed world to clients on this machine, and prepares a client's settings: demo_server WORLD [SETTINGS]
//
// Those who play in WORLD at the same time share one server, which the first of them starts and which ends with the
// last of them; started again, it comes back where its clients look for it. Each has a folder for what he saves and,
// beside it, a file with his settings, whose path is printed as soon as he can play. His own settings count more.
//
// With SETTINGS, a player has a server to himself, adds his settings to this file and saves beside it. Its member
// "startConfig" is added to the start configuration, and each resource is refused as often as "refusals" says.
//
// The program ends with whoever started it, or on a signal.
#include <fcntl.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <memory>
#include <optional>

#include "demo/server/ContentServer.h"
#include "demo/server/GameServer.h"
#include "platform/app/paths.h"
#include "platform/base/json.h"
#include "platform/base/number.h"
#include "platform/base/process.h"
#include "platform/io/file.h"
#include "platform/io/thread.h"

using namespace platform;

namespace {

// Locked until it is destroyed. The lock may be LOCK_SH or LOCK_EX, for which it waits, or with LOCK_NB not.
class LockFile {
 public:
  LockFile(const std::string& path, int how)
      : handle_(open(path.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644)), locked_(flock(handle_, how) == 0) {
    if (handle_ < 0) throw IoError("can't write " + path);
  }
  LockFile(const LockFile&) = delete;
  ~LockFile() { close(handle_); }
  bool locked() const { return locked_; }

 private:
  const int handle_;
  const bool locked_;
};

struct Servers {
  ContentServer files;
  GameServer game;

  Servers(const std::string& world, int port) : files(joinPath(world, "server"), joinPath(world, "reports.txt"), port) {
    game.setGreeting("The gatekeeper", "Welcome to the valley, traveller!");
    const std::string gate = "127.0.0.1:" + std::to_string(game.port());  // both lead into the same valley
    files.serve("/servers.txt", gate + " The eastern gate\n" + gate + " The western gate\n");
  }
};

int portOf(const std::string& address) {
  return parseInt32(address.substr(address.rfind(':') + 1)).value_or(0);  // 0 when there is none
}

// --- Settings

// The members of both; where they differ, those of `above`.
Json joined(Json below, const Json& above) {
  for (const auto& [name, value] : above.members())
    below.set(name, value.isObject() && below[name].isObject() ? joined(below[name], value) : value);
  return below;
}

Json readSettings(const std::string& file) try {
  return fileExists(file) ? parseJson(readText(file)) : Json();
} catch (const BadData& e) {
  throw BadData("the settings file " + file + ": " + e.what());
}
Json usersSettings() {
  const char* file = std::getenv("CLIENT_SETTINGS");
  return readSettings(file ? file : userFolder("XDG_CONFIG_HOME", ".config") + "/client/settings.json");
}

// What a client needs to play at this server, and to save in this folder.
Json settingsFor(const std::string& world, const std::string& player, const std::string& server) {
  const std::string reports = "http://" + server;
  return Json()
      .set("connect", "127.0.0.1:80 > " + server)  // clients ask for the usual port
      .set("folders",
           Json().set("persistent", joinPath(player, "Android/data/files")).set("data", joinPath(world, "data")))
      .set("app", Json().set("name", "云山行"))
      .set("voice", Json().set("server", reports + "/voice"))
      .set("telemetry", Json().set("clicks", reports).set("reports", reports).set("devices", reports));
}

// --- One server for all

constexpr const char* forAll = "--for-all";  // how this program starts itself as that server

std::string addressFile(const std::string& world) { return joinPath(world, "server.txt"); }
bool isServed(const std::string& world) {
  return !LockFile(joinPath(world, "server.lock"), LOCK_EX | LOCK_NB).locked();
}

// Until nobody plays any more.
void serveAll(const std::string& world) {
  setsid();  // the first player's Ctrl+C isn't meant for the others
  // Whoever reads what the first player's program says would wait for the last player.
  for (const int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) dup2(open("/dev/null", O_RDWR), stream);

  const std::string file = addressFile(world);
  std::optional<Servers> servers(std::in_place, world, fileExists(file) ? portOf(readText(file)) : 0);
  replaceFile(file, servers->files.address());
  std::optional<LockFile> served(std::in_place, joinPath(world, "server.lock"), LOCK_EX);
  const LockFile players(joinPath(world, "players.lock"), LOCK_EX);
  // Whoever comes now waits for `players`, and then finds the place free.
  servers.reset();
  served.reset();
}

// The address of the server that is there, or of a new one.
std::string sharedServer(const std::string& world) {
  const LockFile entering(joinPath(world, "entering.lock"), LOCK_EX);  // one after the other
  const std::string program = std::filesystem::read_symlink("/proc/self/exe").string();
  if (!isServed(world)) {
    Process server({program, forAll, world});
    for (; !isServed(world); sleepFor(0.01))
      if (!server.running()) throw IoError("the server can't start in " + world);
  } else if (lastWriteTime(program) > lastWriteTime(addressFile(world))) {
    std::fputs("The server of those who play already is older than this build. It ends with the last of them.\n",
               stderr);
  }
  return readText(addressFile(world));
}

// Where the client saves. Those who play at the same time have a folder each, as if they had a phone each.
struct PlayerFolder {
  std::string path;
  std::unique_ptr<LockFile> lock;

  explicit PlayerFolder(const std::string& world) {
    for (int i = 1; !lock || !lock->locked(); ++i) {
      path = joinPath(world, i == 1 ? "player" : "player" + std::to_string(i));
      lock = std::make_unique<LockFile>(path + ".lock", LOCK_EX | LOCK_NB);
    }
  }
};

// --- One player

sigset_t endingSignals() {
  sigset_t ends;
  sigemptyset(&ends);
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&ends, signal);
  return ends;
}

// Until a signal comes.
void play(const std::string& file, const Json& settings) {
  replaceFile(file, writeJson(settings, JsonStyle::Indented));
  std::printf("%s\n", file.c_str());
  std::fflush(stdout);
  const sigset_t ends = endingSignals();
  int signal = 0;
  sigwait(&ends, &signal);
}

void serveAlone(const std::string& world, const std::string& file) {
  const Json own = readSettings(file);
  Servers servers(world, portOf(own["connect"].text()));
  if (const std::string more = own["startConfig"].text(); !more.empty())
    servers.files.serve("/start_config.txt", readText(joinPath(world, "server/start_config.txt")) + "\n" + more + "\n");
  servers.files.refuse(int(own["refusals"].whole()));
  const Json served = settingsFor(world, joinPath(parentFolder(file), "player"), servers.files.address());
  play(file, joined(own, served));
}

void join(const std::string& world) {
  const LockFile players(joinPath(world, "players.lock"), LOCK_SH);
  const std::string server = sharedServer(world);
  const PlayerFolder player(world);
  play(player.path + ".json", joined(settingsFor(world, player.path, server), usersSettings()));
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 2 && count != 3) {
    std::fputs("usage: demo_server WORLD [SETTINGS]\n", stderr);
    return 2;
  }
  const bool isForAll = std::string_view(arguments[1]) == forAll;
  const sigset_t ends = endingSignals();
  sigprocmask(isForAll ? SIG_UNBLOCK : SIG_BLOCK, &ends, nullptr);  // for all threads: play() waits for them
  try {
    const auto path = [&](int i) { return std::filesystem::absolute(arguments[i]).string(); };
    if (isForAll) {
      serveAll(path(2));
      return 0;
    }
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    count == 3 ? serveAlone(path(1), path(2)) : join(path(1));
    return 0;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
