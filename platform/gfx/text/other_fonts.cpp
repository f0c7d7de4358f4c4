/*
 * Finds a font file on the machine that can draw a sign, through fontconfig, and opens it with
 * FreeType. findOtherFonts() starts the reading of the font list on a thread; otherFontWith()
 * waits for that, asks for the best match and keeps one face for each file and face index it was
 * led to.
 */
#include "platform/gfx/text/other_fonts.h"

#include <fontconfig/fontconfig.h>

#include <future>
#include <map>
#include <memory>
#include <tuple>

namespace platform {
namespace {

template <auto free>
struct Free {
  void operator()(auto* what) const { free(what); }
};
using Pattern = std::unique_ptr<FcPattern, Free<&FcPatternDestroy>>;
using Signs = std::unique_ptr<FcCharSet, Free<&FcCharSetDestroy>>;

struct File {
  std::string path;
  int face = 0;
  bool operator<(const File& other) const { return std::tie(path, face) < std::tie(other.path, other.face); }
};

// The file of the best font, whether or not it has the sign.
File bestMatch(char32_t sign, const std::string& family) {
  const Signs signs(FcCharSetCreate());
  FcCharSetAddChar(signs.get(), sign);
  const Pattern wanted(FcPatternCreate());
  FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(family.c_str()));
  FcPatternAddCharSet(wanted.get(), FC_CHARSET, signs.get());
  // Glyphs are coverage only, at any size.
  FcPatternAddBool(wanted.get(), FC_SCALABLE, FcTrue);
  FcPatternAddBool(wanted.get(), FC_COLOR, FcFalse);
  // fontconfig wants both substitutions before a match: they add the configured rules and fill in
  // what the pattern leaves open.
  FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
  FcDefaultSubstitute(wanted.get());

  FcResult result;
  const Pattern found(FcFontMatch(nullptr, wanted.get(), &result));
  FcChar8* path = nullptr;
  File file;
  if (!found || FcPatternGetString(found.get(), FC_FILE, 0, &path) != FcResultMatch) return file;
  FcPatternGetInteger(found.get(), FC_INDEX, 0, &file.face);
  // The path belongs to the found pattern, which is freed on return, so it is copied.
  file.path = reinterpret_cast<const char*>(path);
  return file;
}

// The machine's list of fonts, which is read on a thread.
struct List {
  ~List() {
    // FcFini() must not run while the thread is still in FcInit().
    read.wait();
    FcFini();
  }
  const std::future<FcBool> read = std::async(std::launch::async, &FcInit);
};
const List& list() {
  static const List one;
  return one;
}

}  // namespace

void findOtherFonts() { list(); }

FT_Face otherFontWith(char32_t sign, const std::string& family, FT_Library library) {
  list().read.wait();
  static std::map<File, FT_Face> opened;
  const File file = bestMatch(sign, family);
  // A file that fails to open stays in the map as nullptr, so it is tried only once.
  const auto [at, isNew] = opened.try_emplace(file);
  if (isNew && FT_New_Face(library, file.path.c_str(), file.face, &at->second)) at->second = nullptr;
  const FT_Face face = at->second;
  // The best match may still lack the sign, so the face itself is asked.
  return face && FT_IS_SCALABLE(face) && FT_Get_Char_Index(face, sign) ? face : nullptr;
}

}  // namespace platform
