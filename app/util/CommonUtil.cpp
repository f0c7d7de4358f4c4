#include "app/util/CommonUtil.h"

#include <algorithm>
#include <cmath>

#include "app/phone/PhoneInterface.h"
#include "core/log/CLog.h"
#include "core/text/StringProxy.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/base/text.h"
#include "platform/gfx/texture/formats.h"
#include "platform/phone/system.h"

namespace client {

std::string CommonUtil::StanderPath(std::string_view path) { return replaceAll(path, "\\", "/"); }

std::string CommonUtil::CombimePath(const std::vector<std::string>& args) {
  std::string path, before;
  for (const std::string& arg : args) {
    const std::string part = StanderPath(arg);
    const bool first = &arg == &args.front(), ends = before.ends_with('/'), starts = part.starts_with('/');
    if (!first && !ends && !starts) path += '/';
    path += !first && ends && starts ? part.substr(1) : part;
    before = part;
  }
  return path;
}

std::string CommonUtil::GetRuleDecimalVal(double curAttrVal, int32_t digits, bool isDigitW) {
  if (std::isnan(curAttrVal)) return "";
  if (curAttrVal <= 9999) return toText(truncateLong(curAttrVal));
  if (curAttrVal <= 99999999) return toText(MathRound(curAttrVal / 1e4, isDigitW ? digits : 0)) + "万";
  return toText(MathRound(curAttrVal / 1e8, digits)) + "亿";
}

double CommonUtil::MathRound(double curVal, int32_t digits) {
  const int32_t scale = int32_t(std::pow(10, std::clamp(digits, 0, 9)));
  return double(std::nearbyint(float(curVal) * float(scale))) / scale;
}

std::string CommonUtil::StrFormat(std::string val, const std::vector<std::string>& reparam) {
  for (size_t i = 0; i < reparam.size(); ++i) val = replaceAll(val, "{" + std::to_string(i) + "}", reparam[i]);
  return val;
}

std::string CommonUtil::StringJoin(const ValueList* arr, bool includeNull) {
  if (!arr && !includeNull) throw NullReference("there is no list to join");
  return StringProxy::ArrToString(arr);
}

bool CommonUtil::RequestPermission(const std::string& val) {
  if (!PhoneInterface::isAndroid()) return true;
  if (hasPermission(val)) {
    CLog::InfoU("HasUserAuthorizedPermission yes   " + val);
    return true;
  }
  CLog::InfoU("RequestUserPermission " + val);
  requestPermission(val);
  const bool granted = hasPermission(val);
  CLog::InfoU("HasUserAuthorizedPermission " + toText(granted));
  return granted;
}

void CommonUtil::ReqStoragePermission() {
  RequestPermission("android.permission.WRITE_EXTERNAL_STORAGE");
  RequestPermission("android.permission.READ_EXTERNAL_STORAGE");
}

std::string CommonUtil::GetOpenGLVer() { return requiredGlVersion(); }

std::string CommonUtil::GetSupportFormat() {
  std::string answer;
  for (const TextureFormat format :
       {TextureFormat::ASTC_4x4, TextureFormat::ASTC_6x6, TextureFormat::ASTC_8x8, TextureFormat::ETC2_RGBA8})
    answer += supports(format) ? '1' : '0';
  return answer;
}

std::string CommonUtil::GetSupportsRenderTextureFormat() { return supports(TargetFormat::Depth) ? "1" : "0"; }

}  // namespace client
