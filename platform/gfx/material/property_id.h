// Names of shader properties as numbers: the same for the whole run, never negative.
#pragma once

#include <string>
#include <string_view>

namespace platform {

int propertyId(std::string_view name);
const std::string& propertyName(int id);

}  // namespace platform
