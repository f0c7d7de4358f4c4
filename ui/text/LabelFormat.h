// LabelFormat: the font and the rules by which a label sets its text, as its template stores them. It is a base of
// TextWidget, which has the setters.
#pragma once

#include "ui/text/printer/TextSettings.h"

namespace client {

class LabelFormat {
 public:
  eCrispness keepCrispWhenShrunk = eCrispness::eOnDesktop;

  // It has a font.
  bool isValid() const { return mFont || mTrueTypeFont; }
  UIFont* bitmapFont() const;
  // Its own, or the one that its UIFont wraps.
  Font* trueTypeFont() const;
  // Whichever of the two it was given.
  Object* ambigiousFont() const;
  int32_t fontSize() const { return mFontSize; }
  // The size that its glyphs have before they are scaled.
  int32_t defaultFontSize() const;
  FontStyle fontStyle() const { return mFontStyle; }
  // Glyphs are drawn for the screen's pixels and for the shrunk size instead of being scaled.
  bool keepCrisp() const { return keepCrispWhenShrunk == eCrispness::eAlways && trueTypeFont(); }

  eAlignment alignment() const { return mAlignment; }
  // Markup is read.
  bool supportEncoding() const { return mEncoding; }
  eSymbolStyle symbolStyle() const { return mSymbols; }

  int32_t spacingX() const { return mSpacingX; }
  int32_t spacingY() const { return mSpacingY; }
  bool useFloatSpacing() const { return mUseFloatSpacing; }
  float floatSpacingX() const { return mFloatSpacingX; }
  float floatSpacingY() const { return mFloatSpacingY; }
  float effectiveSpacingX() const { return mUseFloatSpacing ? mFloatSpacingX : float(mSpacingX); }
  float effectiveSpacingY() const { return mUseFloatSpacing ? mFloatSpacingY : float(mSpacingY); }

  // What gives way when the text needs more room: its size, its end, or the widget.
  eOverflow overflowMethod() const { return mOverflow; }
  bool shrinkToFit() const { return mOverflow == eOverflow::eShrinkContent; }
  bool overflowEllipsis() const { return mOverflowEllipsis; }
  // 0: any number.
  int32_t maxLineCount() const { return mMaxLineCount; }
  bool multiLine() const { return mMaxLineCount != 1; }

 protected:
  Ref<Font> mTrueTypeFont;
  Ref<UIFont> mFont;
  int32_t mFontSize = 16;
  FontStyle mFontStyle = FontStyle::Normal;
  eAlignment mAlignment = eAlignment::eA_Automatic;
  bool mEncoding = true;
  eSymbolStyle mSymbols = eSymbolStyle::eNormal;
  int32_t mSpacingX = 0, mSpacingY = 0;
  bool mUseFloatSpacing = false;
  float mFloatSpacingX = 0, mFloatSpacingY = 0;
  eOverflow mOverflow = eOverflow::eShrinkContent;
  bool mOverflowEllipsis = false;
  int32_t mMaxLineCount = 0;

  // Of old templates.
  bool mShrinkToFit = false, mMultiline = true;
  int32_t mMaxLineWidth = 0, mMaxLineHeight = 0;
  float mLineWidth = 0;
};

}  // namespace client
