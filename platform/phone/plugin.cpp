/*
 * Answers calls to static plug-in methods from a JSON script. call() looks up the method's entry,
 * takes a fixed value from it or runs a named action, checks the type of the answer and queues the
 * messages that the entry wants sent. Nothing in the queue goes out until sendDueMessages() runs,
 * which also notices a changed window size. Script, queue and brightness settings share the one
 * static state, and the script is loaded on first use unless setScript() came earlier.
 */
#include "platform/phone/plugin.h"

#include <algorithm>
#include <map>
#include <optional>
#include <vector>

#include "platform/app/input.h"
#include "platform/app/lifecycle.h"
#include "platform/app/paths.h"
#include "platform/app/screen.h"
#include "platform/app/settings.h"
#include "platform/app/system_info.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/io/file.h"
#include "platform/object/message.h"

namespace platform::plugin {

namespace {

struct Message {
  std::string to, method, text;
  // A point in time on the clock of unscaledTime(), not a delay.
  double due;
};

struct State {
  std::optional<Json> script;
  std::vector<Message> waiting;  // the next one first
  double brightness = -1;        // -1: the player's own
  bool automaticBrightness = true;
  std::string brightnessWatcher;  // scene object
  int width = 0, height = 0;      // of the display, as the program knows it
} state;

Json changedBy(const std::string& file, Json script) {
  try {
    const Json changes = parseJson(readText(file));
    if (!changes.isObject()) throw BadData("it is no object of methods");
    // Laid over the defaults method by method, so an entry in the file stands for the whole
    // default entry. A file that cannot be read or parsed fails before this loop and leaves the
    // defaults complete.
    for (const auto& [method, entry] : changes.members()) script.set(method, entry);
  } catch (const Error& e) {
    logException("The phone's answers in " + file, e);
  }
  return script;
}

// The reference leads into state.script and must not be kept across a setScript().
const Json& script() {
  if (!state.script) {
    const std::string file = setting("plugin");
    setScript(file.empty() ? defaultScript() : changedBy(file, defaultScript()));
  }
  return *state.script;
}

void sendLater(std::string to, std::string method, std::string text, double after = 0) {
  const double due = unscaledTime() + after;
  // Finds the place behind all messages due at the same time, so those go out in the order in
  // which they were queued.
  const auto place = std::upper_bound(state.waiting.begin(), state.waiting.end(), due,
                                      [](double time, const Message& m) { return time < m.due; });
  state.waiting.insert(place, {std::move(to), std::move(method), std::move(text), due});
}

std::string textOf(const ValueList& arguments, size_t index) {
  // A missing argument reads as empty text, so actions need not check how many they were given.
  return index < arguments.size() ? arguments[index].text() : "";
}

// Only refers to the method name and arguments of the caller, so it must not outlive the call.
struct Call {
  std::string_view method;
  const ValueList& arguments;
  Result kind;
};

constexpr int64_t kilobyte = 1024, megabyte = 1024 * 1024;

// What "do" can name.
const std::map<std::string_view, Value (*)(const Call&)> actions{
    {"log",
     [](const Call& c) -> Value {
       logInfo("plug-in: " + std::string(c.method) + "(" + textOf(c.arguments, 0) + ")");
       return {};
     }},
    {"screenWidth", [](const Call&) -> Value { return windowWidth(); }},
    {"screenHeight", [](const Call&) -> Value { return windowHeight(); }},
    {"freeMemory", [](const Call&) -> Value { return freeMemoryBytes() / kilobyte; }},
    {"usedMemory", [](const Call&) -> Value { return usedMemoryBytes() / kilobyte; }},
    // Scripts take this one as 32 bits.
    {"freeDisk", [](const Call&) -> Value { return freeDiskSpace(persistentFolder()) / megabyte; }},
    {"brightness",
     [](const Call& c) -> Value {
       // One class counts in whole steps, the other in parts of one.
       return c.kind == Result::Float ? Value(float(state.brightness)) : Value(int32_t(state.brightness));
     }},
    {"setBrightness",
     [](const Call& c) -> Value {
       // Without an argument the brightness goes back to the player's own.
       state.brightness = c.arguments.empty() ? -1 : c.arguments[0].number(-1);
       // Queued, so the watcher hears of it in a later sendDueMessages() and not inside this call.
       if (!state.brightnessWatcher.empty()) sendLater(state.brightnessWatcher, "OnBrightnessChange", "");
       return {};
     }},
    {"watchBrightness",
     [](const Call& c) -> Value {
       // There is one watcher at a time: a new name replaces the old one, and an empty one ends
       // the watch.
       state.brightnessWatcher = textOf(c.arguments, 0);
       return {};
     }},
    {"unwatchBrightness",
     [](const Call&) -> Value {
       state.brightnessWatcher.clear();
       return {};
     }},
    {"automaticBrightness", [](const Call&) -> Value { return state.automaticBrightness; }},
    {"startAutomaticBrightness",
     [](const Call&) -> Value {
       state.automaticBrightness = true;
       return {};
     }},
    {"stopAutomaticBrightness",
     [](const Call&) -> Value {
       // Only the flag changes; the brightness stays as it was set.
       state.automaticBrightness = false;
       return {};
     }},
    {"copy",
     [](const Call& c) -> Value {
       input::setClipboard(textOf(c.arguments, 0));
       return {};
     }},
    {"paste", [](const Call&) -> Value { return input::clipboard(); }},
    {"openAddress",
     [](const Call& c) -> Value {
       openAddress(textOf(c.arguments, 0));
       return {};
     }},
    {"restart",
     [](const Call&) -> Value {
       restart();
       return {};
     }},
};

// An action goes before fixed values, and of those the first with a fitting JSON type wins, in the
// order below: an entry with both "int" 5 and "text" "a" answers "a". An entry with none of them
// gives an empty value, enough for a method without a result.
Value answerOf(const Json& entry, const Call& call) {
  if (const Json& name = entry["do"]; name.isText()) {
    const auto action = actions.find(name.text());
    // A wrong action name is an error even if the entry also holds a fixed value.
    if (action == actions.end()) throw CallError("the plug-in's script has no action \"" + name.text() + "\"");
    return action->second(call);
  }
  if (const Json& v = entry["text"]; v.isText()) return v.text();
  if (const Json& v = entry["int"]; v.isNumber()) return int32_t(v.whole());
  if (const Json& v = entry["long"]; v.isNumber()) return v.whole();
  if (const Json& v = entry["bool"]; v.kind() == Json::Kind::Bool) return v.boolean();
  if (const Json& v = entry["float"]; v.isNumber()) return float(v.number());
  return {};
}

bool isOf(const Value& value, Result kind) {
  switch (kind) {
    case Result::None:
      // Any answer will do, since call() drops it.
      return true;
    case Result::Int32:
      return value.as<int32_t>();
    case Result::Int64:
      return value.as<int64_t>();
    case Result::Bool:
      return value.as<bool>();
    case Result::Text:
      return value.as<std::string>();
    case Result::Float:
      return value.as<float>();
  }
  return false;
}

}  // namespace

Value call(std::string_view className, std::string_view method, const ValueList& arguments, Result kind) {
  // Only the method name is looked up. Classes with a method of the same name share its entry, and
  // the class name serves the error texts alone.
  const Json& entry = script()[method];
  const std::string name = std::string(className) + "." + std::string(method);
  if (!entry.isObject()) throw CallError("no static method " + name);
  Value answer = answerOf(entry, {method, arguments, kind});
  // By now an action has run and its effects stay, but no message of the entry has been queued.
  if (!isOf(answer, kind)) throw CallError("no static method " + name + " with this type of result");
  for (const Json& message : entry["send"].items())
    sendLater(message["to"].text("Game"), message["method"].text(), message["text"].text(), message["after"].number());
  return kind == Result::None ? Value() : answer;
}

void setScript(Json script) {
  // Checked before the old script is replaced, so a refused one changes nothing. Messages already
  // waiting stay in the queue either way.
  if (!script.isObject()) throw BadData("the plug-in's script is no JSON object");
  state.script = std::move(script);
}

void sendDueMessages() {
  if (state.width != windowWidth() || state.height != windowHeight()) {
    // The width is 0 until the first pass, which therefore only notes the size. A later change is
    // reported with no delay and goes out in the loop below.
    if (state.width) sendLater("Game", "OnConfigurationChanged", "");
    state.width = windowWidth();
    state.height = windowHeight();
  }
  size_t due = 0;
  // The queue is sorted, so the first message that is not yet due ends the search. With times 1, 2
  // and 5 at time 3, two are posted.
  for (; due < state.waiting.size() && state.waiting[due].due <= unscaledTime(); ++due) {
    Message& m = state.waiting[due];
    post(std::move(m.to), std::move(m.method), std::move(m.text));
  }
  // Removed together after the loop, because the index must stay valid while messages are being
  // posted.
  state.waiting.erase(state.waiting.begin(), state.waiting.begin() + ptrdiff_t(due));
}

}  // namespace platform::plugin
