// ErrorTex: the textures that are drawn in place of missing ones: "pink", "transparent", "block" and "white".
#pragma once

#include <string_view>

#include "core/Platform.h"
#include "platform/object/ref.h"

namespace platform {
class Texture;
}

namespace client {

struct ErrorTex {
  static void SetErrorTex(std::string_view strKey, const Ref<Texture>& tex);
  // None when there is none.
  static Ref<Texture> GetErrorTex(std::string_view strKey);
  static void Clear();
};

}  // namespace client
