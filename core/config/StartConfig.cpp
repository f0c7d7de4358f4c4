#include "core/config/StartConfig.h"

#include "core/Classes.h"
#include "core/config/SplitPackageConst.h"
#include "platform/base/number.h"

namespace client {

// The day before this file was compiled, whatever the time zone there was.
static std::chrono::sys_days dayBeforeBuild() {
  constexpr std::string_view months = "JanFebMarAprMayJunJulAugSepOctNovDec", date = __DATE__;  // "Mar  9 2027"
  const auto number = [&](size_t at, size_t size) { return parseInt32(trimmed(date.substr(at, size))).value_or(1); };
  const unsigned month = unsigned(months.find(date.substr(0, 3)) / 3 + 1);
  return std::chrono::sys_days(std::chrono::year(number(7, 4)) / month / number(4, 2)) - std::chrono::days(1);
}

bool StartConfig::InKaoShiTime() {
  if (_isInKaoShiTime < 0) _isInKaoShiTime = InKaoShiTimeAt(std::chrono::system_clock::now());
  return _isInKaoShiTime == 1;
}

bool StartConfig::InKaoShiTimeAt(std::chrono::system_clock::time_point now) {
  return now >= dayBeforeBuild() && std::chrono::ceil<std::chrono::days>(now) <= SplitPackageConst::KaoShiEndTime();
}

std::string StartConfig::Value(const std::string& key) {
  for (const std::string_view line : splitViews(content, "\n"))
    if (const auto parts = splitViews(line, "="); parts.size() > 1 && parts[0] == key)
      return std::string(trimmed(parts[1]));
  return "";
}

bool StartConfig::CompareServerVersion(const std::string& a, const std::string& b) {
  const auto plain = [](std::string text) {
    std::erase_if(text, [](char c) { return c == ' ' || c == '\n' || c == '\t'; });
    return text;
  };
  return plain(a) == plain(b);
}

void StartConfig::describe(ClassOf<StartConfig>& c) {
  using S = StartConfig;
  c.name("CCore.Config.StartConfig");
  FOR_SCRIPTS(codeVersion, tarvicVersion, csvVersion, resVersion, luaVersion, skinVersion, appVersionStr, minAppVersion,
              serverVersion, content, tag, language, loadedConfig, _isInKaoShiTime);
  c.fn("InKaoShiTime", &S::InKaoShiTime).fn("IsKaoShiDefault", &S::IsKaoShiDefault).fn("IsKaoShi", &S::IsKaoShi);
  c.fn("CompareServerVersion", &S::CompareServerVersion);
}

}  // namespace client
