/*
 * Answers which font a label prints with and the size its glyphs start from; a UIFont that wraps a
 * dynamic font counts as both kinds.
 */
#include "ui/text/LabelFormat.h"

#include "ui/text/fonts/UIFont.h"

namespace client {

UIFont* LabelFormat::bitmapFont() const { return mFont.get(); }

Font* LabelFormat::trueTypeFont() const {
  if (mTrueTypeFont) return mTrueTypeFont.get();
  return mFont ? mFont->dynamicFont() : nullptr;
}

Object* LabelFormat::ambigiousFont() const {
  if (mFont) return mFont.get();
  return mTrueTypeFont.get();
}

int32_t LabelFormat::defaultFontSize() const {
  if (trueTypeFont()) return mFontSize;
  return mFont ? mFont->defaultSize() : 16;
}

}  // namespace client
