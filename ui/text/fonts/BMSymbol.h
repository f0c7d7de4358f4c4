// BMSymbol: characters such as ":)" that a bitmap font prints as a sprite of its atlas.
#pragma once

#include <string>

#include "platform/base/math.h"
#include "ui/base/IUIScriptDataStruct.h"

namespace client {

class UIAtlas;

class BMSymbol : public IUIScriptDataStruct {
 public:
  // MarkAsChanged after changing them.
  std::string sequence, spriteName;

  // Looks the sprite up, unless it was found before; false while the atlas, its texture or the sprite is missing.
  bool Validate(UIAtlas* atlas);
  void MarkAsChanged();

  // The sequence as the printer reads it.
  const std::u16string& units() const;
  size_t length() const { return units().size(); }

  // Once it is valid: in pixels, like a glyph's.
  int32_t offsetX() const { return mOffsetX; }
  int32_t offsetY() const { return mOffsetY; }
  int32_t width() const { return mWidth; }
  int32_t height() const { return mHeight; }
  int32_t advance() const { return mAdvance; }
  const Rect& uvRect() const { return mUV; }

  bool UnSerializable(KerrowStream& stream) override;
  LeakTracker* NewEmpty() const override { return new BMSymbol; }
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
  static void describe(ClassOf<BMSymbol>& c);

 private:
  mutable std::u16string mUnits;
  bool mIsValid = false;
  int32_t mOffsetX = 0, mOffsetY = 0, mWidth = 0, mHeight = 0, mAdvance = 0;
  Rect mUV;
};

}  // namespace client
