/*
 * Joins the parts of a message into one line for the platform's log. Log and Warning check the
 * pass level before they convert anything, so a message held back costs no text; Error has no such
 * check.
 */
#include "core/LDebug.h"

#include <algorithm>

#include "platform/base/log.h"
#include "platform/base/number.h"

namespace client {

std::string LogPart::text() const {
  return std::visit(
      [](const auto& v) -> std::string {
        using T = std::decay_t<decltype(v)>;
        if constexpr (std::is_same_v<T, std::monostate>)
          return "";
        else if constexpr (std::is_same_v<T, std::string_view>)
          return std::string(v);
        else
          return toText(v);
      },
      data_);
}

void LDebug::Log(const LogPart& strPre, const LogPart& strInfo, const LogPart& strEnd, int32_t nLevle) {
  // Levels above 1 count as 1: at pass level 0, level 2 is written and 0 isn't.
  if (s_nLogPassLevel >= std::clamp(nLevle, 0, 1)) return;
  logInfo(strPre.text() + strInfo.text() + strEnd.text());
}

void LDebug::Warning(const LogPart& strPre, const LogPart& strInfo, const LogPart& strEnd, int32_t nLevle) {
  if (s_nLogPassLevel >= std::clamp(nLevle, 0, 1)) return;
  logWarning(strPre.text() + strInfo.text() + strEnd.text());
}

void LDebug::Error(const LogPart& strInfo, const LogPart& strEnd) { logError(strInfo.text() + strEnd.text()); }

}  // namespace client
