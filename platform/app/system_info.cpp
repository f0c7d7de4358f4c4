/*
 * Answers questions about the machine and the program from the settings, /proc, SDL, the
 * environment and a few fixed texts. Clock speed and total memory are worked out once and kept in
 * static locals, battery and network answers are renewed after a time through Remembered, and free
 * or used memory is read anew at each call. systemProperty() ties names to these functions and
 * hands other names to graphicsCapability(). The device id is written back into the preferences
 * when it is first made.
 */
#include "platform/app/system_info.h"

#include <SDL.h>
#include <malloc.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <map>
#include <optional>
#include <sstream>
#include <thread>

#include "platform/app/prefs.h"
#include "platform/app/settings.h"
#include "platform/app/time.h"
#include "platform/base/crypto.h"
#include "platform/base/number.h"
#include "platform/gfx/device/capabilities.h"
#include "platform/io/socket.h"

namespace platform {

namespace {

// Empty until setInternetReachable() is called; from then on its value wins over the real answer.
std::optional<bool> pretendsReachable;

// Asking the system takes a while, and scripts ask in every frame.
template <class T>
class Remembered {
 public:
  Remembered(T (*ask)(), double seconds) : ask_(ask), seconds_(seconds) {}
  T operator()() {
    // Real seconds, so a manual clock neither stops nor hurries the renewal. With 30 seconds, an
    // answer from second 12 serves until 42.
    if (const double now = realSeconds(); now >= due_) {
      value_ = ask_();
      due_ = now + seconds_;
    }
    return value_;
  }

 private:
  T (*ask_)();
  const double seconds_;
  // Zero makes the first call ask.
  double due_ = 0;
  T value_{};
};

float askBattery() {
  int percent = -1;
  if (SDL_GetPowerInfo(nullptr, &percent) == SDL_POWERSTATE_NO_BATTERY) return 1;
  // The charge stays -1 when SDL can't tell it, and goes out as it is; 57 becomes 0.57.
  return percent < 0 ? -1 : float(percent) / 100;
}

// The number behind a name at the start of a line, as /proc writes it: "MemTotal:   16316412 kB". The largest counts.
double numberIn(const char* file, std::string_view name) {
  // A file that can't be opened yields no lines, so the answer is 0.
  std::ifstream in(file);
  double found = 0;
  for (std::string line; std::getline(in, line);) {
    const size_t colon = line.find(':');
    if (colon == std::string::npos || !line.starts_with(name)) continue;
    double number = 0;
    // Reading stops at the unit; text that is no number gives 0 and can't win the maximum.
    std::istringstream(line.substr(colon + 1)) >> number;
    found = std::max(found, number);
  }
  return found;
}

}  // namespace

RuntimePlatform runtimePlatform() {
  const std::string name = setting("platform", "android");
  if (name == "android") return RuntimePlatform::Android;
  if (name == "iphone") return RuntimePlatform::IPhone;
  return name == "windows" ? RuntimePlatform::Windows : RuntimePlatform::Other;
}
std::string_view platformName(RuntimePlatform platform) {
  static constexpr std::string_view names[] = {"Other", "Android", "IPhone", "Windows"};
  // The order follows the enum. A negative value turns into a huge size_t, so one comparison
  // catches both ends and gives "Other".
  return names[size_t(platform) < std::size(names) ? size_t(platform) : 0];
}
bool isMobile() {
  return runtimePlatform() == RuntimePlatform::Android || runtimePlatform() == RuntimePlatform::IPhone;
}

std::string appIdentifier() { return setting("app.identifier", "com.pomex.pomex"); }
std::string appVersion() { return setting("app.version", "1.0.0"); }

int processorCount() { return std::max(1, int(std::thread::hardware_concurrency())); }

int processorMegahertz() {
  static const int megahertz = [] {
    double kilohertz = 0;
    // The kernel gives kHz, so 3600000 becomes 3600; without this file the value stays 0 and
    // /proc/cpuinfo decides.
    std::ifstream("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq") >> kilohertz;
    // The second source tells the present clock, which a resting processor lowers; one core at least is awake.
    const int told = int(std::max(kilohertz / 1000, numberIn("/proc/cpuinfo", "cpu MHz")));
    return told > 0 ? told : 2400;
  }();
  return megahertz;
}

int systemMemoryMegabytes() {
  // From kB to MB, cut down: 16316412 gives 15933.
  static const int megabytes = int(numberIn("/proc/meminfo", "MemTotal") / 1024);
  return megabytes;
}
int64_t freeMemoryBytes() { return int64_t(numberIn("/proc/meminfo", "MemAvailable")) * 1024; }
int64_t usedMemoryBytes() { return int64_t(numberIn("/proc/self/status", "VmRSS")) * 1024; }
int64_t heapUsedBytes() {
  const struct mallinfo2 heap = mallinfo2();
  // hblkhd counts the blocks mapped on their own, outside the arenas; both heap sums include it,
  // so they can be compared.
  return int64_t(heap.uordblks + heap.hblkhd);
}
int64_t heapReservedBytes() {
  const struct mallinfo2 heap = mallinfo2();
  return int64_t(heap.arena + heap.hblkhd);
}

std::string deviceModel() { return "Linux PC"; }
std::string deviceName() { return "pc"; }
std::string operatingSystem() {
  utsname system;
  if (uname(&system) != 0) return "Linux";
  return std::string(system.sysname) + " " + system.release + " " + system.machine;
}
std::string deviceId() {
  std::string id = prefs::text("deviceId");
  if (id.empty()) {
    id = newGuid();
    prefs::setText("deviceId", id);
    // Saved at once, so that the next start finds this id instead of making another.
    prefs::save();
  }
  return id;
}
std::string_view processorAbi() {
#if defined(__x86_64__)
  return "x86_64";
#elif defined(__aarch64__)
  return "arm64-v8a";
#else
  return "x86";
#endif
}
float batteryLevel() {
  static Remembered<float> level(&askBattery, 30);
  return level();
}

std::string_view systemLanguage() {
  using namespace std::string_view_literals;
  // The first matching prefix wins, so zh_TW and zh_HK must stand before zh: "zh_TW.UTF-8" is
  // traditional, "zh_CN.UTF-8" falls through to simplified.
  static constexpr std::pair<std::string_view, std::string_view> languages[] = {
      {"zh_TW", "ChineseTraditional"},
      {"zh_HK", "ChineseTraditional"},
      {"zh", "ChineseSimplified"},
      {"en", "English"},
      {"fr", "French"},
      {"de", "German"},
      {"ja", "Japanese"},
      {"ko", "Korean"},
      {"pt", "Portuguese"},
      {"ru", "Russian"},
      {"es", "Spanish"},
      {"th", "Thai"},
      {"tr", "Turkish"},
      {"vi", "Vietnamese"},
      {"id", "Indonesian"},
      {"it", "Italian"},
  };
  // The first variable that is set and not empty decides alone, even when its language isn't in
  // the table.
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* value = std::getenv(variable); value && *value) {
      for (const auto& [code, name] : languages)
        if (std::string_view(value).starts_with(code)) return name;
      // "pl_PL.UTF-8" ends here as Unknown, while C, POSIX and "C.UTF-8" leave the loop and count
      // as English.
      if (value != "C"sv && value != "POSIX"sv && !std::string_view(value).starts_with("C.")) return "Unknown";
      break;
    }
  return "English";  // that of a system without a language
}

bool internetReachable() {
  static Remembered<bool> network(&hasNetwork, 1);
  // hasLocalServer() is asked at each call, the network only when that says no, and then at most
  // once a second.
  return pretendsReachable.value_or(hasLocalServer() || network());
}
void setInternetReachable(bool reachable) { pretendsReachable = reachable; }

std::string systemProperty(std::string_view name) {
  static const std::map<std::string_view, std::string (*)()> own{
      {"batteryLevel", [] { return toText(batteryLevel()); }},
      {"operatingSystem", &operatingSystem},
      {"operatingSystemFamily", [] { return std::string("Linux"); }},
      {"processorFrequency", [] { return toText(processorMegahertz()); }},
      {"processorCount", [] { return toText(processorCount()); }},
      {"systemMemorySize", [] { return toText(systemMemoryMegabytes()); }},
      {"deviceUniqueIdentifier", &deviceId},
      {"deviceName", &deviceName},
      {"deviceModel", &deviceModel},
      {"deviceType", [] { return std::string(isMobile() ? "Handheld" : "Desktop"); }},
      {"supportsAudio", [] { return toText(true); }},
      {"supportsAccelerometer", [] { return toText(false); }},
      {"supportsGyroscope", [] { return toText(false); }},
      {"supportsLocationService", [] { return toText(false); }},
      {"supportsVibration", [] { return toText(false); }},
  };
  const auto found = own.find(name);
  return found != own.end() ? found->second() : graphicsCapability(name);
}

}  // namespace platform
