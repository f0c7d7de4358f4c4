// What the program is told about the machine and about itself. Game quality follows some of the numbers.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace platform {

// What the program takes itself to be running on; by the setting "platform" ("android", "iphone", "windows"). Asset
// forms and phone services hang on it, so a Linux machine answers Android.
enum class RuntimePlatform : int32_t { Other, Android, IPhone, Windows };
RuntimePlatform runtimePlatform();
std::string_view platformName(RuntimePlatform platform);  // "Android"
bool isMobile();

// Settings "app.identifier" and "app.version".
std::string appIdentifier();
std::string appVersion();

int processorCount();
int processorMegahertz();
int systemMemoryMegabytes();
int64_t freeMemoryBytes();  // what new programs could still take
int64_t usedMemoryBytes();  // by this program
// Of the program's own heap: in use, and held in total.
int64_t heapUsedBytes();
int64_t heapReservedBytes();

std::string deviceModel();
std::string deviceName();  // not the machine's own name, which is nobody's business
std::string operatingSystem();
// A random id made at the first question and kept in the preferences.
std::string deviceId();
std::string_view processorAbi();  // "x86_64"
float batteryLevel();             // 0..1, -1 when unknown; a machine without one counts as full
// "English", "ChineseSimplified", ...; "Unknown" when the environment names none of the known ones.
std::string_view systemLanguage();
// There is a network, or this program has reached a server on its own machine.
bool internetReachable();
void setInternetReachable(bool reachable);  // from now on, for tests

// One answer of the capability dump by its name ("processorCount", "supportsShadows"); "" for an unknown name.
std::string systemProperty(std::string_view name);

}  // namespace platform
