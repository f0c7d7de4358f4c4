// Web addresses as text.
#pragma once

#include <string>
#include <string_view>

namespace platform {

bool isWebAddress(std::string_view text);  // http or https

// Everything but letters, digits and "-_.~" as %XX, for names and values in a query.
std::string escapeUrl(std::string_view text);
// The same, but "/" stays: for the names of files below an address.
std::string escapeUrlPath(std::string_view path);
// %XX becomes the byte that it means; a "%" without two digits stays.
std::string unescapeUrl(std::string_view text);
// A whole address that was put together from names: only what no address may hold, like blanks, is escaped in its path.
std::string cleanUrl(std::string_view url);
// For the log: what stands behind the "?" may be a secret.
std::string withoutQuery(std::string_view url);

}  // namespace platform
