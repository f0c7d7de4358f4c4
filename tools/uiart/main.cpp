// Paints the atlases of the demo's interface, in the style of the start screens: a folder each, with its atlas.json.
//
//   tools_uiart demo/content/atlases
#include <cstdio>
#include <exception>

#include "platform/base/text.h"
#include "platform/io/file.h"
#include "tools/uiart/Controls.h"
#include "tools/uiart/Faces.h"
#include "tools/uiart/Icons.h"

using namespace art;

static void write(const std::string& folder, const Sheet& sheet) {
  std::vector<std::string> borders;
  for (const auto& [name, canvas, edges] : sheet.sprites) {
    replaceFile(joinPath(folder, name + ".png"), encodePng(canvas.picture()), false);
    const std::string numbers =
        join({toText(edges.left), toText(edges.top), toText(edges.right), toText(edges.bottom)}, ", ");
    if (edges.left || edges.top) borders.push_back("  \"" + name + "\": [" + numbers + "]");
  }
  if (!borders.empty())
    replaceFile(joinPath(folder, "atlas.json"),
                "// Written by tools_uiart.\n{\"borders\": {\n" + join(borders, ",\n") + "\n}}\n", false);
}

int main(int count, char** arguments) {
  if (count != 2) {
    std::fputs("usage: tools_uiart FOLDER\n", stderr);
    return 2;
  }
  try {
    write(joinPath(arguments[1], "common"), commonAtlas());
    write(joinPath(arguments[1], "items0"), gearAtlas());
    write(joinPath(arguments[1], "items1"), goodsAtlas());
    write(joinPath(arguments[1], "faces"), facesAtlas());
    return 0;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
