/*
 * Turns text and plain numbers into effect types and throws for those that it doesn't accept.
 */
#include "render/post/PostEffectType.h"

#include "core/Errors.h"
#include "core/LDebug.h"

namespace client {

ePostEffectType PostEffectType::StringToType(std::string_view text) {
  if (text == s_AllTypes[0]) return ePostEffectType::eSceneDistortion;
  LDebug::Error("there is no post effect called ", text);
  throw OutOfRanceError("post effect " + std::string(text));
}

ePostEffectType PostEffectType::GetPostEffectByUint(int32_t value) {
  using enum ePostEffectType;
  // Accepts 1 to 15 except 11 (eGlow) and 13 (eGaussianBlur), and also 50, 51 and 100.
  if ((value >= eBloom && value <= eMapMask && value != eGlow && value != eGaussianBlur) || value == eTest ||
      value == eTestGray || value == eScreenTest)
    return ePostEffectType(value);
  throw OutOfRanceError("post effect " + std::to_string(value));
}

}  // namespace client
