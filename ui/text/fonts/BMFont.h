// BMFont: the glyphs of a bitmap font, rectangles cut from one picture.
#pragma once

#include <unordered_map>
#include <vector>

#include "ui/base/IUIScriptDataStruct.h"

namespace client {

class BMGlyph : public IUIScriptDataStruct {
 public:
  int32_t index = 0;                            // its character
  int32_t x = 0, y = 0, width = 0, height = 0;  // pixels of the picture, from its top left
  int32_t offsetX = 0, offsetY = 0;             // from the pen, and down from the top of the line
  int32_t advance = 0;
  int32_t channel = 0;           // 0 or 15; in a packed font 1, 2, 4 or 8 for blue, green, red or alpha
  std::vector<int32_t> kerning;  // pairs: the character before, and how far this one moves after it

  int32_t GetKerning(int32_t previous) const;
  void SetKerning(int32_t previous, int32_t amount);
  // Cuts off what lies outside; the rest is printed where it was.
  void Trim(int32_t xMin, int32_t yMin, int32_t xMax, int32_t yMax);

  bool UnSerializable(KerrowStream& stream) override;
  LeakTracker* NewEmpty() const override { return new BMGlyph; }
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
  static void describe(ClassOf<BMGlyph>& c);
};

class BMFont : public IUIScriptDataStruct {
 public:
  bool isValid() const { return !mSaved.empty(); }
  int32_t glyphCount() const { return int32_t(mSaved.size()); }
  const std::vector<std::shared_ptr<BMGlyph>>& glyphs() const { return mSaved; }

  int32_t charSize() const { return mSize; }
  void setCharSize(int32_t size) { mSize = size; }
  int32_t baseOffset() const { return mBase; }
  void setBaseOffset(int32_t offset) { mBase = offset; }
  // The size of the picture.
  int32_t texWidth() const { return mWidth; }
  void setTexWidth(int32_t width) { mWidth = width; }
  int32_t texHeight() const { return mHeight; }
  void setTexHeight(int32_t height) { mHeight = height; }
  // The picture's name in an atlas.
  const std::string& spriteName() const { return mSpriteName; }
  void setSpriteName(std::string name) { mSpriteName = std::move(name); }

  // Of two glyphs for one character the later counts.
  BMGlyph* GetGlyph(int32_t character, bool createIfMissing = false);
  void Clear();
  void Trim(int32_t xMin, int32_t yMin, int32_t xMax, int32_t yMax);

  // Appends the glyphs that it reads.
  bool UnSerializable(KerrowStream& stream) override;
  LeakTracker* NewEmpty() const override { return new BMFont; }
  // Unlike other records, it copies its glyphs with `bShallowCopy` and shares them without.
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
  static void describe(ClassOf<BMFont>& c);

 private:
  int32_t mSize = 16, mBase = 0, mWidth = 0, mHeight = 0;
  std::string mSpriteName;
  std::vector<std::shared_ptr<BMGlyph>> mSaved;
  std::unordered_map<int32_t, BMGlyph*> mDict;  // made at the first question
};

}  // namespace client
