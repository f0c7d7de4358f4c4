#include "resources/types/ErrorTex.h"

#include "platform/base/ordered_map.h"
#include "platform/gfx/texture/texture.h"

namespace client {

namespace {

// Created at the first call, so it exists whenever it is used.
OrderedMap<std::string, Ref<Texture>>& textures() {
  static OrderedMap<std::string, Ref<Texture>> all;
  return all;
}

}  // namespace

void ErrorTex::SetErrorTex(std::string_view strKey, const Ref<Texture>& tex) { textures().set(strKey, tex); }
Ref<Texture> ErrorTex::GetErrorTex(std::string_view strKey) { return textures().get(strKey); }
void ErrorTex::Clear() { textures().clear(); }

}  // namespace client
