// CommonUtil: paths and texts put together, large numbers in short, and what the device can do.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/base/error.h"
#include "platform/base/value.h"

namespace client {

struct CommonUtil {
  // Joined with one "/" at each seam, and "/" for every "\".
  static std::string CombimePath(const std::vector<std::string>& args);
  static std::string StanderPath(std::string_view path);

  // Up to 9999 the whole part; above that ten thousands ("12.3万"), with decimals if `isDigitW`, or hundred millions
  // ("1.5亿"). "" for not-a-number.
  static std::string GetRuleDecimalVal(double curAttrVal, int32_t digits, bool isDigitW);
  // To this many decimals, in single precision and half to even.
  static double MathRound(double curVal, int32_t digits);

  // "{0}" becomes the first text, then "{1}" the second, also where the first brought one, and so on.
  static std::string StrFormat(std::string val, const std::vector<std::string>& reparam = {});
  // "[a,b,c]", or "null" for no list at all if `includeNull`; else that is an error.
  static std::string StringJoin(const ValueList* arr, bool includeNull);

  static void ReqStoragePermission();
  // True when it is granted already; the player answers a first request later.
  static bool RequestPermission(const std::string& val);
  // "30002" for 3.2.
  static std::string GetOpenGLVer();
  // "1" or "0" for each: ASTC 4x4, 6x6, 8x8, ETC2 with alpha.
  static std::string GetSupportFormat();
  // The same for depth pictures.
  static std::string GetSupportsRenderTextureFormat();
};

struct MyContainerProxy {
  // The first elements of one list over the first ones of the other; throws OutOfRange when either is shorter.
  template <class T>
  static void ArrayCopyTo(const std::vector<T>& sourceArray, std::vector<T>& destinationArray, int32_t length) {
    if (length < 0 || size_t(length) > std::min(sourceArray.size(), destinationArray.size()))
      throw OutOfRange("a list is shorter than what is to be copied");
    std::copy_n(sourceArray.begin(), length, destinationArray.begin());
  }
};

}  // namespace client
