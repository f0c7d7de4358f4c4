// tools_picture FILE: prints a picture's size and how many different colours it has; ends with 1 when there is only
// one.
#include <cstdio>
#include <cstring>
#include <exception>
#include <set>

#include "platform/base/image.h"
#include "platform/io/file.h"

int main(int count, char** arguments) {
  if (count != 2) {
    std::fputs("usage: tools_picture FILE\n", stderr);
    return 2;
  }
  try {
    const platform::Picture picture = platform::decodePicture(platform::readFile(arguments[1]));
    std::set<uint32_t> colors;
    for (size_t i = 0; i < picture.pixels.size(); i += 4) {
      uint32_t color;
      std::memcpy(&color, &picture.pixels[i], 4);
      colors.insert(color);
    }
    std::printf("%s: %d x %d, %zu colours\n", arguments[1], picture.width, picture.height, colors.size());
    return colors.size() > 1 ? 0 : 1;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 2;
  }
}
