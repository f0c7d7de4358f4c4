#include "platform/base/log.h"

#include <dlfcn.h>
#include <execinfo.h>

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <mutex>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "platform/base/console.h"
#include "platform/base/demangle.h"
#include "platform/base/number.h"
#include "platform/io/thread.h"

namespace platform {

namespace {

struct Line {
  std::string text, stack;
  LogKind kind;
};

struct Console {
  std::atomic<bool> enabled = true, quiet = false;
  std::atomic<void (*)(std::string_view, LogKind)> keeper = nullptr;
  std::mutex mutex;  // guards the file and the waiting lines
  std::unique_ptr<FILE, int (*)(FILE*)> file{nullptr, &fclose};
  std::vector<Line> fromWorkers;
};

// Never destroyed: destructors of other statics may still log.
Console& console() {
  static Console& c = *new Console;
  return c;
}

thread_local std::optional<bool> decided;  // by an OnConsole
bool delivering = false;                   // main thread: a listener is running

void deliver(const Line& line) {
  if (delivering || logged().empty()) return;
  delivering = true;
  struct Reset {
    ~Reset() { delivering = false; }
  } reset;
  try {
    logged()(line.text, line.stack, line.kind);
  } catch (const std::exception& e) {
    logError(std::string("a listener of the log failed: ") + e.what());
  }
}

void write(std::string_view text, LogKind kind) {
  Console& c = console();
  if (!c.enabled) return;
  static constexpr const char* marks[] = {"E ", "A ", "W ", "  ", "X "};
  std::string line = marks[int(kind)];
  line.append(text) += '\n';
  // Finding the names of a stack is slow: information has none, and nobody asks for it without listeners.
  const auto stack = [&] { return kind == LogKind::Info ? std::string() : stackTrace(); };
  const bool shown = !c.quiet || decided.value_or(kind != LogKind::Info);
  {
    std::lock_guard lock(c.mutex);
    if (shown) {
      FILE* out = kind == LogKind::Info ? stdout : stderr;
      fwrite(line.data(), 1, line.size(), out);
      fflush(out);
    }
    if (c.file) {
      fwrite(line.data(), 1, line.size(), c.file.get());
      fflush(c.file.get());
    }
  }
  // What keeper and listeners log is their own matter.
  const struct Undecided {
    std::optional<bool> before = std::exchange(decided, {});
    ~Undecided() { decided = before; }
  } undecided;
  if (const auto keep = c.keeper.load(); keep && !shown) keep(text, kind);
  if (isMainThread()) {
    if (!delivering && !logged().empty()) deliver({std::string(text), stack(), kind});
  } else {
    Line waiting{std::string(text), stack(), kind};
    std::lock_guard lock(c.mutex);
    c.fromWorkers.push_back(std::move(waiting));
  }
}

}  // namespace

void logInfo(std::string_view text) { write(text, LogKind::Info); }
void logWarning(std::string_view text) { write(text, LogKind::Warning); }
void logError(std::string_view text) { write(text, LogKind::Error); }

void logException(std::string_view where, const std::exception& e) {
  std::string line(where);
  if (!line.empty()) line += ": ";
  write(line + e.what() + " (" + demangled(typeid(e).name()) + ")", LogKind::Exception);
}

void fireAll(std::string_view where, const Event<void()>& event) {
  for (const auto& handler : event.handlers()) try {
      handler();
    } catch (const std::exception& e) {
      logException(where, e);
    }
}

void setLogEnabled(bool enabled) { console().enabled = enabled; }
bool logEnabled() { return console().enabled; }

void setQuietConsole(bool quiet) { console().quiet = quiet; }
void setKeeperOfUnshown(void (*keep)(std::string_view, LogKind)) { console().keeper = keep; }

OnConsole::OnConsole(bool shown) : before_(std::exchange(decided, shown)) {}
OnConsole::~OnConsole() { decided = before_; }

void setLogFile(const std::string& path) {
  FILE* file = path.empty() ? nullptr : fopen(path.c_str(), "we");
  {
    std::lock_guard lock(console().mutex);
    console().file.reset(file);
  }
  if (!path.empty() && !file) throw IoError("cannot write the log file " + path);
}

static std::string nameOfCode(void* address) {
  Dl_info info{};
  dladdr(address, &info);
  if (info.dli_sname) return demangled(info.dli_sname);
  // tools find the line from the file and this offset
  const std::string_view path = info.dli_fname ? info.dli_fname : "?";
  return std::string(path.substr(path.rfind('/') + 1)) + "+0x" + hex(uint64_t(address) - uint64_t(info.dli_fbase));
}

std::string stackTrace() {
  // Each look-up reads the whole table of symbols: an error in every frame would cost more than the frame.
  static auto& known = *new std::unordered_map<void*, std::string>;
  static auto& mutex = *new std::mutex;
  void* frames[64];
  const int count = backtrace(frames, 64);
  std::string out;
  const std::lock_guard lock(mutex);
  for (int i = 1; i < count; ++i) {
    std::string& name = known[frames[i]];
    if (name.empty()) name = nameOfCode(frames[i]);
    out.append(name) += '\n';
  }
  return out;
}

LogEvent& logged() {
  static LogEvent& event = *new LogEvent;
  return event;
}

void deliverWorkerLogs() {
  std::vector<Line> lines;
  {
    std::lock_guard lock(console().mutex);
    lines.swap(console().fromWorkers);
  }
  for (const Line& line : lines) deliver(line);
}

}  // namespace platform
