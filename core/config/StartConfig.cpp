#include "core/config/StartConfig.h"

#include <algorithm>

#include "core/Classes.h"
#include "core/config/SplitPackageConst.h"

namespace client {

bool StartConfig::InKaoShiTime() {
  if (_isInKaoShiTime < 0)
    _isInKaoShiTime =
        std::chrono::ceil<std::chrono::days>(std::chrono::system_clock::now()) <= SplitPackageConst::KaoShiEndTime();
  return _isInKaoShiTime == 1;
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
  OPEN_VARIABLES(c, codeVersion, tarvicVersion, csvVersion, resVersion, luaVersion, skinVersion, appVersionStr,
                 minAppVersion, serverVersion, content, tag, language, loadedConfig, _isInKaoShiTime);
  c.fn("InKaoShiTime", &S::InKaoShiTime).fn("IsKaoShiDefault", &S::IsKaoShiDefault).fn("IsKaoShi", &S::IsKaoShi);
  c.fn("CompareServerVersion", &S::CompareServerVersion);
}

}  // namespace client
