// Paints the atlases of the demo's interface, in the style of the start screens: a folder each, with its atlas.json.
//
//   tools_uiart demo/content/atlases
#include <cstdio>
#include <exception>

#include "platform/base/text.h"
#include "platform/io/file.h"
#include "tools/art/Ink.h"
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
    // Sprites added without borders carry {0}, which the defaults of Borders spread to all four
    // sides, so they get no entry.
    if (edges.left || edges.top) borders.push_back("  \"" + name + "\": [" + numbers + "]");
  }
  if (!borders.empty())
    replaceFile(joinPath(folder, "atlas.json"),
                "// Written by tools_uiart.\n{\"borders\": {\n" + join(borders, ",\n") + "\n}}\n", false);
}

// What pops up in a fight. It is white; its clips colour it.
static Sheet fightAtlas(Font& font) {
  constexpr uint32_t rim = 0x2A1408;
  Sheet sheet;
  const auto add = [&](const std::string& name, const std::u16string& text) {
    const Ink ink(font, text, 45, 1);
    Canvas canvas(ink.width() + 4, 52);
    // The dark layer, grown by 4, has to come first: the white one, grown by 1.4, goes over it and
    // leaves a dark rim showing.
    for (const auto& [color, by] : {std::pair(art::hex(rim), 4.f), std::pair(art::hex(0xFFFFFF), 1.4f)})
      canvas.paint([&](float x, float y) { return faded(color, ink.grown(int(x) - 2, int(y) - 9, by)); });
    sheet.add("fight_word_" + name, canvas);
  };
  add("miss", u"Miss");
  const Shape minus = box({12, 24.5f}, {9, 3.5f}, 1);  // the font's is a mere hyphen
  // The bar spans x 3 to 21, so grown by 3 it just fills the canvas from 0 to 24.
  sheet.add("fight_word_number_-", Sketch(24, 52).fill(minus.grown(3), {rim, rim}).fill(minus, kWhite));
  for (const char sign : std::string("+0123456789")) add(std::string("number_") + sign, {char16_t(sign)});
  return sheet;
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
    // For demo/content/atlases this is demo/content/fonts/text.otf. Only the fight words need it,
    // so the four other atlases are already written if it fails.
    Font* font = Font::fromBytes(readFile(joinPath(arguments[1], "../fonts/text.otf")), "text");
    if (!font) throw Error("fonts/text.otf is no font");
    write(joinPath(arguments[1], "pre_fightword"), fightAtlas(*font));
    return 0;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
