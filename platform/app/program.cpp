#include "platform/app/program.h"

#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "platform/app/paths.h"
#include "platform/app/prefs.h"
#include "platform/base/crypto.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace platform {
namespace {

// "PID PATH": the process's number keeps programs that this one starts from taking it for theirs.
constexpr const char* handedOn = "CLIENT_INSTALLED_PROGRAM";
std::string ownPrefix() { return std::to_string(getpid()) + " "; }

// "" while the installed program runs.
std::string replacedProgram() {
  const char* value = std::getenv(handedOn);
  return value && std::string_view(value).starts_with(ownPrefix()) ? value + ownPrefix().size() : "";
}

constexpr const char* failed = "failedProgram";  // the preference

struct Note {
  // The state is "new", "tried", "good", or "doubted" for a good one that has started again and has yet to reach the
  // game.
  std::string state, digest, program, version;

  static std::string path() { return persistentFolder() + "/program.txt"; }
  static Note read() {
    const auto lines = fileExists(path()) ? split(readText(path()), "\n") : std::vector<std::string>();
    return lines.size() >= 3 ? Note{lines[0], lines[1], lines[2], lines.size() > 3 ? lines[3] : ""} : Note{};
  }
  void write(const char* newState) const { replaceFile(path(), join({newState, digest, program, version}, "\n")); }
  // What a start makes of the state; nullptr when the program has died too often.
  const char* started() const {
    return state == "good" ? "doubted" : state == "new" || state == "doubted" ? "tried" : nullptr;
  }
  bool isWhole() const { return !program.empty() && md5OfFile(program) == digest; }
};

// It isn't fetched again.
void giveUp(const std::string& version) {
  prefs::setText(failed, version);
  prefs::save();
}

void judge(bool good) try {
  if (replacedProgram().empty()) return;
  const Note note = Note::read();
  if (note.state == "tried" || note.state == "doubted") note.write(good || note.state == "doubted" ? "good" : "new");
} catch (const IoError& e) {
  logException("The downloaded program", e);
}

}  // namespace

std::string installedProgram() {
  if (std::string replaced = replacedProgram(); !replaced.empty()) return replaced;
  std::error_code none;
  return std::filesystem::read_symlink("/proc/self/exe", none).string();
}

void useReplacement(const std::string& path, const std::string& version) {
  std::error_code refused;  // some disks know no rights
  std::filesystem::permissions(path, std::filesystem::perms::owner_all, refused);
  const auto digest = md5OfFile(path);
  if (!digest) throw IoError("there is no program " + path);
  if (::access(path.c_str(), X_OK) != 0) {
    giveUp(version);
    throw IoError("this disk lets no program start: " + path);
  }
  Note{.digest = *digest, .program = path, .version = version}.write("new");
}

std::string replacement() {
  const Note note = Note::read();
  return note.isWhole() ? note.program : "";
}

void dropReplacement() { deleteFile(Note::path()); }
std::string failedVersion() { return prefs::text(failed); }

void keepReplacement() { judge(true); }
void retryReplacement() { judge(false); }

void runReplacement(char** arguments) {
  if (!replacedProgram().empty()) return;
  try {
    const Note note = Note::read();
    if (note.program.empty()) return;
    const char* const started = note.started();
    if (started && note.isWhole()) {
      note.write(started);
      setenv(handedOn, (ownPrefix() + installedProgram()).c_str(), 1);
      std::fflush(nullptr);
      execv(note.program.c_str(), arguments);
      unsetenv(handedOn);
    }
    if (!started || note.isWhole()) giveUp(note.version);
    dropReplacement();
    if (deleteFile(note.program)) logWarning("the downloaded program " + note.program + " doesn't run and is deleted");
  } catch (const IoError& e) {
    logException("The downloaded program", e);
  }
}

void runInstalled(char** arguments) {
  const std::string replaced = replacedProgram();
  unsetenv(handedOn);
  execv(replaced.empty() ? "/proc/self/exe" : replaced.c_str(), arguments);
}

}  // namespace platform
