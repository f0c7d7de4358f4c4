// The records of font files: bitmap fonts, and which characters a font prepares at start.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "core/LeakTracker.h"
#include "platform/base/text.h"
#include "platform/gfx/text/font.h"

namespace platform {
class Texture;
}

namespace client {

// One size of a bitmap font.
struct FontData : LeakTracker {
  using LeakTracker::LeakTracker;
  std::string fontName;
  std::vector<std::string> fontNames;  // other names of it
  int32_t fontSize = 0;
  std::string texName;
  std::vector<std::string> vName;  // the glyphs' names
  std::vector<CharacterInfo> vInfo;
  Ref<Texture> tex;

  bool CheckSize(int32_t size) const { return size == fontSize; }
  bool CheckName(std::string_view name) const {
    return name == fontName || std::find(fontNames.begin(), fontNames.end(), name) != fontNames.end();
  }
  bool CheckFont(std::string_view name, int32_t size) const { return CheckSize(size) && CheckName(name); }
};

struct FontConfigData {
  std::string fontName;
  std::vector<std::string> fontNames;
  int32_t fontSize = 0;
  std::string chars;

  void CacheFont(Font& font) const { font.requestCharacters(toUtf16(chars), fontSize); }
};

}  // namespace client
