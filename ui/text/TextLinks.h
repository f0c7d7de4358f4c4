// What stands around a character of a text with markup: its link, "[url=address]shown[/url]", or its word.
#pragma once

#include <optional>
#include <string>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

// The address of the link.
std::optional<std::string> linkAt(std::u16string_view text, int index);
// The whole text with that link in another colour.
std::optional<std::string> withLinkColored(std::u16string_view text, int index, const Color& color);
// Without its tags. Commas and full stops end a word too.
std::optional<std::string> wordAt(std::u16string_view text, int index);

}  // namespace client
