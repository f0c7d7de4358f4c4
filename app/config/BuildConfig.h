// BuildConfig: what kind of build this is, its versions and the services it talks to. The start-up fills it; scripts
// may read and write all of it. Main thread.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/app/paths.h"
#include "platform/app/system_info.h"

namespace client {

class BuildConfig {
 public:
  static bool IsAndroid() { return runtimePlatform() == RuntimePlatform::Android; }
  static bool IsIos() { return runtimePlatform() == RuntimePlatform::IPhone; }
  static bool IsWindows() { return runtimePlatform() == RuntimePlatform::Windows; }

  // A build for the developers' own network: telemetry is only logged.
  static inline bool isInnerNet = false;
  // A store reviews this build: no telemetry, and the log stays off the console.
  static inline bool InKaoShiTime = false;
  // Which publisher's services the build uses; 0: none.
  static inline int32_t sdkType = 1;
  // The edition: "roredo" and its like are Korean.
  static inline std::string hw_packageName;
  // Where players' log files go.
  static inline std::string uploadLogUrl;
  // The publisher's and the game's id, once the phone told them.
  static inline std::string Pid, Gid;

  static inline std::string appVersionStr = "1";
  static inline int32_t _resVersion = 0, _codeVersion = 0, _tarvicVersion = 0;
  static int32_t resVersion() { return _resVersion; }
  static int32_t codeVersion() { return _codeVersion; }
  static int32_t tarvicVersion() { return _tarvicVersion; }

  // The layout of the server's messages as it was cached last, below the writable root, and the version in force.
  static constexpr const char *MESSAGE_VER = "messagever.txt", *MESSAGE_DATA = "messageLua.json";
  static inline std::string messageVersion;

  // The writable root, without a closing slash.
  static std::string GetWritePath() { return persistentFolder(); }

  // The hosts that serve the game's files.
  static inline std::vector<std::string> cdnIpAddressList;
  // The address with the first of these hosts that it names replaced by the next one, the last by the first.
  static std::string ReplaceNextResUrl(const std::string& url);

  // How scripts get lists, texts and 64-bit numbers: straight into the table's array, from one buffer, as 8 bytes.
  static inline bool UseLuaCSArr = false, UseProtoStringByteBuff = false, UseLongByte = false;
};

}  // namespace client
