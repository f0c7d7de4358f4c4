// The machine's other fonts, for signs that a font lacks.
#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H

#include <string>

namespace platform {

// Reads the list of fonts on a thread, so that the first sign needn't wait for it.
void findOtherFonts();
// The one that has the sign and is most like the family; nullptr when none can draw it. It stays open.
FT_Face otherFontWith(char32_t sign, const std::string& family, FT_Library library);

}  // namespace platform
