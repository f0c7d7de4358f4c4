#include "core/config/SplitPackageConst.h"

#include "core/Classes.h"
#include "core/streams/FileUtils.h"
#include "platform/app/settings.h"
#include "platform/base/number.h"
#include "platform/io/file.h"

namespace client {
namespace {

std::string service(const char* name, const char* path) {
  const std::string host = setting(name);
  return host.empty() ? "" : host + path;
}

void scramble(Bytes& bytes) {
  const auto key = uint8_t(settingNumber("package.textKey"));
  for (size_t i = 0; i < bytes.size(); i += 2) bytes[i] ^= key;
}

}  // namespace

std::string SplitPackageConst::HTTPS_HOST() { return setting("services.product"); }
std::string SplitPackageConst::TemboURL() { return service("services.login", "/v1/pomex/mainland/client"); }
std::string SplitPackageConst::BSD_URL() { return service("telemetry.reports", "/pomex-client"); }
std::string SplitPackageConst::CLICK_URL() { return service("telemetry.clicks", "/click"); }
std::string SplitPackageConst::IMEI_URL() { return setting("telemetry.devices"); }
std::string SplitPackageConst::VOICE_SERVER_URL() { return service("voice.server", "/server_api"); }

static std::string reviewEnd() { return setting("package.reviewEnd", "1949-10-1"); }

std::chrono::sys_days SplitPackageConst::KaoShiEndTime() {
  const std::vector<std::string> parts = split(reviewEnd(), "-");
  const auto part = [&](size_t i) { return parts.size() == 3 ? parseInt32(parts[i]).value_or(0) : 0; };
  const auto date = std::chrono::year(part(0)) / part(1) / part(2);
  return date.ok() ? std::chrono::sys_days(date) : std::chrono::sys_days();
}

void SplitPackageStrConst::describe(ClassOf<SplitPackageStrConst>& c) {
  c.name("CCore.Config.SplitPackageStrConst");
  FOR_SCRIPTS(ST1, ST2, ST3, ST4, ST5, ST6, ST7, ST8);
}

void SplitPackageConst::describe(ClassOf<SplitPackageConst>& c) {
  using S = SplitPackageConst;
  c.name("CCore.Config.SplitPackageConst");
  FOR_SCRIPTS(PACKAGE_NAME, TemboCode, IMEI_GAME_TISHEN, UPLOAD_ERRO_URL, KaoShiServerVersion, IsMyMiniGame,
              IsMiniSplite, LOADING_STRING);
  c.open("KaoShiEndTime", &reviewEnd);
  c.open("HTTPS_HOST", &S::HTTPS_HOST).open("TemboURL", &S::TemboURL).open("BSD_URL", &S::BSD_URL);
  c.open("CLICK_URL", &S::CLICK_URL).open("IMEI_URL", &S::IMEI_URL).open("VOICE_SERVER_URL", &S::VOICE_SERVER_URL);
}

std::string EncryptStrGlobal::EncryptStr(const std::string& s) {
  if (settingNumber("package.textKey") == 0) return s;
  Bytes bytes(s.begin(), s.end());
  scramble(bytes);
  return FileUtils::BytesToBase64String(bytes);
}

std::string EncryptStrGlobal::DecryptStr(const std::string& s) {
  if (settingNumber("package.textKey") == 0) return s;
  Bytes bytes = FileUtils::Base64StringToBytes(s);
  scramble(bytes);
  return {bytes.begin(), bytes.end()};
}

std::optional<std::string> EncryptStrGlobal::GetStr(int32_t i) {
  if (i < 0 || i >= ALL_LEN()) return {};
  TAR_STR.resize(SRC_STR.size());
  std::string& scrambled = SRC_STR[size_t(i)];
  if (!scrambled.empty()) TAR_STR[size_t(i)] = DecryptStr(scrambled);
  scrambled.clear();
  return TAR_STR[size_t(i)];
}

void EncryptStrGlobal::PackXorBytes(Bytes& bytes) {
  const std::string key = setting("package.key");
  if (key.empty()) return;
  for (size_t i = 0; i < bytes.size(); ++i) bytes[i] ^= uint8_t(key[i % key.size()]);
}

void EncryptStrGlobal::PackXorFile(const std::string& path) {
  if (setting("package.key").empty() || !fileExists(path)) return;
  Bytes bytes = readFile(path);
  PackXorBytes(bytes);
  replaceFile(path, bytes);
}

}  // namespace client
