// Paths from names that come from outside: downloads, archives, messages, scripts.
#pragma once

#include <string>
#include <string_view>

namespace platform {

// The path of `name` below `root`. Backslashes become slashes and leading slashes are dropped; a name that would leave
// the root (".."), names a drive, is empty or ends in a slash throws BadData.
std::string under(std::string_view root, std::string_view name);
// The same in two steps: `folder` may be empty or hold several levels, `name` must be a bare file name.
std::string under(std::string_view root, std::string_view folder, std::string_view name);

}  // namespace platform
