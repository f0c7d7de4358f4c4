/*
 * Log calls end in write, which builds one line and sends it to the console and the log file, then
 * to the journal hook, then to the listeners. targetsOf picks the places from the kind of the line
 * and the origin of the thread, which LogAs changes for a scope. On the main thread listeners hear
 * a line at once; one from another thread waits in fromWorkers until deliverWorkerLogs runs.
 * Stacks are gathered as bare addresses, which withNames turns into names.
 */
#include "platform/base/log.h"

#include <dlfcn.h>
#include <execinfo.h>
#include <fcntl.h>

#include <algorithm>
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
#include "platform/base/text.h"
#include "platform/io/thread.h"

namespace platform {

namespace {

struct Line {
  std::string text, stack;
  LogKind kind;
};

// The atomics let a logging thread read the switches and hooks without taking the mutex.
struct Console {
  std::atomic<bool> enabled = true, quiet = false;
  std::atomic<void (*)(std::string_view, const std::string&)> journal = nullptr;
  std::atomic<std::string (*)()> scripts = nullptr;
  std::mutex mutex;  // guards the file and the waiting lines
  std::unique_ptr<FILE, int (*)(FILE*)> file{nullptr, &fclose};
  std::vector<Line> fromWorkers;
};

// Never destroyed: destructors of other statics may still log.
Console& console() {
  static Console& c = *new Console;
  return c;
}

thread_local LogOrigin origin = LogOrigin::Program;

// The origin is still Listener in the catch block, so the error logged there reaches no listener
// and a failing one cannot set itself off again.
void deliver(const Line& line) {
  if (logged().empty()) return;
  const LogAs listener(LogOrigin::Listener);
  try {
    logged()(line.text, line.stack, line.kind);
  } catch (const std::exception& e) {
    logError(std::string("a listener of the log failed: ") + e.what());
  }
}

// The caller's stack, a line a frame.
std::string addresses() {
  void* frames[64];
  const int count = backtrace(frames, 64);
  std::string out;
  // Frame 0 is this function itself. Stacks deeper than 64 frames are cut.
  for (int i = 1; i < count; ++i) out.append("0x").append(hex(uint64_t(frames[i]))) += '\n';
  return out;
}

void print(FILE* out, const std::string& line) {
  fwrite(line.data(), 1, line.size(), out);
  fflush(out);
}

void write(std::string_view text, LogKind kind) {
  Console& c = console();
  if (!c.enabled) return;
  // Unless the console is quiet, information goes there too, whatever the origin.
  const uint8_t targets = targetsOf(kind, origin) | (c.quiet ? 0 : ToConsole);
  static constexpr const char* marks[] = {"E ", "A ", "W ", "  ", "X "};
  std::string line = marks[int(kind)];
  // Loaded once, so that the pointer tested is the pointer called even if setScripts changes it in
  // between.
  const auto scripts = c.scripts.load();
  const bool isTraced = text.find("stack traceback:") != text.npos;  // by a script, where it went wrong
  const std::string script = kind == LogKind::Error && scripts && !isTraced ? scripts() : "";
  line.append(text).append("\n").append(script);
  disarm(line);
  {
    // Held for the output alone: scripts() ran before it and the journal runs after it, so a hook
    // that logs does not wait for a mutex that its own thread holds.
    std::lock_guard lock(c.mutex);
    if (targets & ToConsole) print(kind == LogKind::Info ? stdout : stderr, line);
    if (c.file) print(c.file.get(), line);
  }
  // Warnings keep bare addresses, which spares them the look-up of names; withNames can still be
  // applied to them later.
  const std::string stack = kind == LogKind::Info ? "" : kind == LogKind::Warning ? addresses() : script + stackTrace();
  if (const auto journal = c.journal.load(); journal && targets & ToJournal) {
    const LogAs own(LogOrigin::Journal);
    journal(text, stack);
  }
  if (!(targets & ToListeners)) return;
  if (isMainThread()) return deliver({std::string(text), stack, kind});
  std::lock_guard lock(c.mutex);
  c.fromWorkers.push_back({std::string(text), stack, kind});
}

}  // namespace

// An Error by Routine skips the console but still goes to the journal. What the journal logs
// itself does not return to it, which would recurse.
uint8_t targetsOf(LogKind kind, LogOrigin by) {
  const bool shown = by == LogOrigin::Answer || (kind != LogKind::Info && by != LogOrigin::Routine);
  uint8_t targets = ToFile;
  if (shown) targets |= ToConsole;
  if (by != LogOrigin::Journal && (kind == LogKind::Error || kind == LogKind::Exception)) targets |= ToJournal;
  if (by < LogOrigin::Listener) targets |= ToListeners;
  return targets;
}

// Below Listener the inner scope wins. From Listener on the origin can only rise, so a listener
// that opens a scope of its own cannot send lines back to the listeners.
LogAs::LogAs(LogOrigin mine) : before_(origin) {
  origin = before_ < LogOrigin::Listener ? mine : std::max(before_, mine);
}
LogAs::~LogAs() { origin = before_; }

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

// A terminal would obey control codes, so each byte of one becomes '?' and the length stays: ESC
// "[31m" turns into "?[31m". A '\r' survives only right before '\n'.
void disarm(std::string& line) {
  for (size_t i = 0; i < line.size(); ++i) {
    const auto byte = uint8_t(line[i]), next = uint8_t(i + 1 < line.size() ? line[i + 1] : 0);
    if (byte == 0xC2 && next >= 0x80 && next < 0xA0)  // the codes from U+0080 to U+009F
      line[i] = line[i + 1] = '?';
    else if (byte == 0x7F || (byte < 0x20 && byte != '\n' && byte != '\t' && !(byte == '\r' && next == '\n')))
      line[i] = '?';
  }
}

void setQuietConsole(bool quiet) { console().quiet = quiet; }
void setJournal(void (*write)(std::string_view, const std::string&)) { console().journal = write; }
void setScripts(std::string (*stack)()) { console().scripts = stack; }

// The former file is closed by reset, also when the new one cannot be opened; the exception comes
// after that, with no log file set.
void setLogFile(const std::string& path) {
  const int handle = path.empty() ? -1 : ::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  FILE* file = handle < 0 ? nullptr : fdopen(handle, "w");
  {
    std::lock_guard lock(console().mutex);
    console().file.reset(file);
  }
  if (!path.empty() && !file) throw IoError("cannot write the log file " + path);
}

// Without a symbol the offset from the load address is given, as the address itself may differ in
// the next run: 0x5234 in a library loaded at 0x5000 ends in "+0x234".
static std::string nameOfCode(void* address) {
  Dl_info info{};
  dladdr(address, &info);
  if (info.dli_sname) return demangled(info.dli_sname);
  // tools find the line from the file and this offset
  const std::string_view path = info.dli_fname ? info.dli_fname : "?";
  return std::string(path.substr(path.rfind('/') + 1)) + "+0x" + hex(uint64_t(address) - uint64_t(info.dli_fbase));
}

std::string stackTrace() { return withNames(addresses()); }

std::string withNames(std::string_view stack) {
  // Each look-up reads the whole table of symbols: an error in every frame would cost more than the frame.
  static auto& known = *new std::unordered_map<uint64_t, std::string>;
  static auto& mutex = *new std::mutex;
  const std::lock_guard lock(mutex);
  std::string out;
  for (const std::string_view line : splitViews(stack, "\n", Empty::Drop)) {
    const auto address = line.starts_with("0x") ? parseHex(line.substr(2)) : std::nullopt;
    // A new entry starts empty, which marks a name not yet looked up. Lines that are no address
    // pass through unchanged.
    std::string* const name = address ? &known[*address] : nullptr;
    if (name && name->empty()) *name = nameOfCode(reinterpret_cast<void*>(*address));
    out.append(name ? *name : line) += '\n';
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
    // Taken out under the lock but delivered without it, so listeners may use the log freely.
    // Lines that arrive meanwhile wait for the next call.
    lines.swap(console().fromWorkers);
  }
  for (const Line& line : lines) deliver(line);
}

}  // namespace platform
