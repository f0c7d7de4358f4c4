// SplitPackageConst: constants of this edition, and the addresses of its services. The hosts are settings, each like
// "https://login.example"; a service without one has no address:
//   services.product    the product's servers             services.login    the login service
//   voice.server        speech recognition                telemetry.*       see ClickStreamMgr.h
#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"

namespace platform {
template <class T>
class ClassOf;
}

namespace client {

struct SplitPackageConst {
  static inline const std::string PACKAGE_NAME = "pomex", TemboCode = "pomex", IMEI_GAME_TISHEN = "mainland",
                                  UPLOAD_ERRO_URL, KaoShiServerVersion;
  static inline const bool IsMyMiniGame = false;
  static inline bool IsMiniSplite = false;
  static inline std::vector<std::string> LOADING_STRING;

  static std::string HTTPS_HOST();
  static std::string TemboURL();
  static std::string BSD_URL();
  static std::string CLICK_URL();
  static std::string IMEI_URL();
  static std::string VOICE_SERVER_URL();

  // Until then a store reviews the build: the setting "package.reviewEnd", like "2027-3-1". Long ago without one.
  static std::chrono::sys_days KaoShiEndTime();

  static void describe(ClassOf<SplitPackageConst>& c);
};

// The words that keys of the configuration are made of.
struct SplitPackageStrConst {
  static inline const std::string ST1 = "download", ST2 = "purchase", ST3 = "payment", ST4 = "downloadARes",
                                  ST5 = "version", ST6 = "Version", ST7 = "lua", ST8 = "res";
  static void describe(ClassOf<SplitPackageStrConst>& c);
};

// EncryptStrGlobal: hides texts and files of a build from a casual glance. Each has its key, a setting; without one
// nothing changes.
struct EncryptStrGlobal {
  // Base64 of a text scrambled with the byte "package.textKey", and back; throws BadData.
  static std::string EncryptStr(const std::string& s);
  static std::string DecryptStr(const std::string& s);

  // A build's table of scrambled texts, empty in this one, and an entry of it; nothing outside the table. An entry that
  // was asked for has moved to the plain ones.
  static inline std::vector<std::string> SRC_STR, TAR_STR;
  static int32_t ALL_LEN() { return int32_t(SRC_STR.size()); }
  static std::optional<std::string> GetStr(int32_t i);

  // With the text "package.key"; twice gives back the first.
  static void PackXorBytes(Bytes& bytes);
  static void PackXorFile(const std::string& path);
};

}  // namespace client
