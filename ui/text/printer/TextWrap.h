// Breaking a text into the lines of its region. Western text breaks between words; from the first eastern character on,
// lines break wherever they are full.
#pragma once

#include <string>

#include "ui/text/printer/TextSettings.h"

namespace client {

struct WrapOptions {
  // What is written where a line is full. The printer breaks full lines by itself, so nothing needs to be.
  enum Breaks {
    Insert,   // a line feed
    AtSpace,  // a line feed in the place of a space, and nothing where there is none: positions in the text stay
  } breaks = Insert;
  bool wrapLineColors = false;  // every line opens and closes its colours, so that it can be shown alone
  bool useEllipsis = false;     // "..." ends a text that is cut
};

struct WrappedText {
  std::u16string text;  // as much as there is room for; a blank for an empty text
  bool fits = false;    // it is all there, and no western word was cut in two
};

WrappedText WrapText(const TextSettings& settings, std::u16string_view text, const WrapOptions& options = {});

}  // namespace client
