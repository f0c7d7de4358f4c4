// Names of shader properties as numbers: the same for the whole run, never negative. Main thread only.
#pragma once

#include <string>
#include <string_view>

namespace platform {

int propertyId(std::string_view name);
const std::string& propertyName(int id);

// The vector that holds a texture's scale (xy) and offset (zw): "_MainTex_ST" for "_MainTex".
int scaleOffsetId(int texture);

}  // namespace platform
