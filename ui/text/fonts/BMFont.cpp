/*
 * Reads, edits and copies the glyphs of a bitmap font. The font owns them in mSaved and finds them
 * through mDict, an index of bare pointers that GetGlyph builds when it is empty. Code that
 * changes the list in another way has to empty the index, or it would miss glyphs or point to
 * freed ones. One table of names and members serves both the reading of a glyph and its
 * description for scripts.
 */
#include "ui/text/fonts/BMFont.h"

#include <algorithm>

#include "core/Classes.h"
#include "core/streams/KerrowStream.h"
#include "platform/registry/registry.h"

namespace client {
namespace {

// In the order of the stream.
constexpr std::pair<const char*, int32_t BMGlyph::*> kGlyphNumbers[] = {
    {"index", &BMGlyph::index},
    {"x", &BMGlyph::x},
    {"y", &BMGlyph::y},
    {"width", &BMGlyph::width},
    {"height", &BMGlyph::height},
    {"offsetX", &BMGlyph::offsetX},
    {"offsetY", &BMGlyph::offsetY},
    {"advance", &BMGlyph::advance},
    {"channel", &BMGlyph::channel},
};

// Moves the offset along with the start, so that what is left stays in place. Start 0, size 10 and
// offset 1, cut to 2 and 8, become start 2, size 6 and offset 3.
void trimAxis(int32_t& start, int32_t& size, int32_t& offset, int32_t least, int32_t most) {
  const int32_t end = start + size, cut = std::max(least - start, 0);
  start += cut;
  offset += cut;
  size -= cut + std::max(end - most, 0);
}

}  // namespace

// A previous character of 0 means that there is none. In {65, -1, 86, -2} the answer for 86 is -2.
// The first matching pair counts, and a lone number at the end is passed over.
int32_t BMGlyph::GetKerning(int32_t previous) const {
  if (previous != 0)
    for (size_t i = 0; i + 1 < kerning.size(); i += 2)
      if (kerning[i] == previous) return kerning[i + 1];
  return 0;
}

// Changes the same pair that GetKerning finds and appends one only when there is none, so it never
// makes duplicates.
void BMGlyph::SetKerning(int32_t previous, int32_t amount) {
  for (size_t i = 0; i + 1 < kerning.size(); i += 2)
    if (kerning[i] == previous) {
      kerning[i + 1] = amount;
      return;
    }
  kerning.insert(kerning.end(), {previous, amount});
}

void BMGlyph::Trim(int32_t xMin, int32_t yMin, int32_t xMax, int32_t yMax) {
  trimAxis(x, width, offsetX, xMin, xMax);
  trimAxis(y, height, offsetY, yMin, yMax);
}

bool BMGlyph::UnSerializable(KerrowStream& stream) {
  for (const auto& [name, number] : kGlyphNumbers) this->*number = stream.ReadInt();
  kerning.resize(size_t(stream.ReadCount(4)));
  for (int32_t& value : kerning) value = stream.ReadInt();
  return !stream.Overrun();
}

void BMGlyph::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  if (auto* glyph = dynamic_cast<BMGlyph*>(other)) *glyph = *this;
  LeakTracker::CloneTo(other, bShallowCopy);
}

void BMGlyph::describe(ClassOf<BMGlyph>& c) {
  c.name("Varnel.CommonSystem.UICommon.Internal.BMGlyph").base<IUIScriptDataStruct>();
  for (const auto& [name, number] : kGlyphNumbers) c.open(name, number);
  c.open("kerning", &BMGlyph::kerning);
  FOR_SCRIPTS(GetKerning, SetKerning, Trim);
}

BMGlyph* BMFont::GetGlyph(int32_t character, bool createIfMissing) {
  // Empty means not built yet, as after reading or copying. It is filled before a new glyph is
  // added below, since an index with just that one would pass for complete.
  if (mDict.empty())
    for (const auto& glyph : mSaved)
      if (glyph) mDict[glyph->index] = glyph.get();
  if (const auto found = mDict.find(character); found != mDict.end()) return found->second;
  if (!createIfMissing) return nullptr;
  BMGlyph* glyph = mSaved.emplace_back(std::make_shared<BMGlyph>()).get();
  glyph->index = character;
  return mDict[character] = glyph;
}

void BMFont::Clear() {
  mDict.clear();
  mSaved.clear();
}

void BMFont::Trim(int32_t xMin, int32_t yMin, int32_t xMax, int32_t yMax) {
  for (const auto& glyph : mSaved)
    if (glyph) glyph->Trim(xMin, yMin, xMax, yMax);
}

bool BMFont::UnSerializable(KerrowStream& stream) {
  for (int32_t* number : {&mSize, &mBase, &mWidth, &mHeight}) *number = stream.ReadInt();
  mSpriteName = stream.ReadString();
  // Glyphs are appended, so the next GetGlyph has to index old and new ones together. After a
  // failure those read so far stay in the list.
  mDict.clear();
  // The argument is 4 * (9 + 1) = 40: four for each number in the table and for the kerning count
  // that follows them.
  for (int32_t left = stream.ReadCount(4 * (std::size(kGlyphNumbers) + 1)); left > 0; --left)
    if (!mSaved.emplace_back(std::make_shared<BMGlyph>())->UnSerializable(stream)) return false;
  return !stream.Overrun();
}

void BMFont::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  if (auto* font = dynamic_cast<BMFont*>(other)) {
    *font = *this;
    // The assignment has also copied the index, whose pointers lead to this font's glyphs. The
    // copy builds its own from its own list.
    font->mDict.clear();
    for (auto& glyph : font->mSaved)
      if (glyph && bShallowCopy) glyph.reset(static_cast<BMGlyph*>(glyph->Clone()));
  }
  LeakTracker::CloneTo(other, bShallowCopy);
}

void BMFont::describe(ClassOf<BMFont>& c) {
  c.name("Varnel.CommonSystem.UICommon.Internal.BMFont").base<IUIScriptDataStruct>();
  c.save("mSize", &BMFont::mSize).save("mBase", &BMFont::mBase);
  c.save("mWidth", &BMFont::mWidth).save("mHeight", &BMFont::mHeight);
  c.save("mSpriteName", &BMFont::mSpriteName).save("mSaved", &BMFont::mSaved);
  c.open("charSize", &BMFont::charSize, &BMFont::setCharSize);
  c.open("baseOffset", &BMFont::baseOffset, &BMFont::setBaseOffset);
  c.open("texWidth", &BMFont::texWidth, &BMFont::setTexWidth);
  c.open("texHeight", &BMFont::texHeight, &BMFont::setTexHeight);
  c.open("spriteName", &BMFont::spriteName, &BMFont::setSpriteName);
  c.msg(
      "GetGlyph", +[](BMFont& font, int32_t character, bool createIfMissing) {
        const BMGlyph* glyph = font.GetGlyph(character, createIfMissing);
        // Scripts get the shared pointer from the list, so a glyph they keep outlives Clear. For a
        // missing glyph `held` is never dereferenced.
        const auto held = std::ranges::find(font.mSaved, glyph, &std::shared_ptr<BMGlyph>::get);
        return glyph ? *held : nullptr;
      });
  FOR_SCRIPTS(isValid, glyphCount, glyphs, Clear, Trim);
}

}  // namespace client
