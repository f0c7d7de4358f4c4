// Makes the figures, props and grounds of the demo world, so that they can be changed by changing a number.
//
//   tools_worldart demo/content
#include <cstdio>
#include <exception>

#include "platform/io/file.h"
#include "tools/worldart/Model.h"

using namespace art;

int main(int count, char** arguments) {
  if (count != 2) {
    std::fputs("usage: tools_worldart CONTENT\n", stderr);
    return 2;
  }
  try {
    const std::string content = arguments[1];
    replaceFile(joinPath(content, "pictures/palette.png"), encodePng(palette()));
    makeFigures(content);
    makeProps(content);
    makeGrounds(content);
    makeMaps(content);
    makeIsle(content);
    return 0;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
