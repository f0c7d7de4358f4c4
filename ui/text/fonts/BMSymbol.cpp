/*
 * Pairs a character sequence with a sprite name and keeps what is worked out from them: the
 * sprite's place and measures, found by Validate, and the sequence in UTF-16, made by units.
 * MarkAsChanged makes both be worked out again; reading and copying call it themselves.
 */
#include "ui/text/fonts/BMSymbol.h"

#include "core/Classes.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/math.h"
#include "platform/base/text.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "ui/base/PlumeMath.h"
#include "ui/sprites/UIAtlas.h"

namespace client {

bool BMSymbol::Validate(UIAtlas* atlas) {
  if (!atlas) return false;
  // After a success neither the atlas nor the name is compared again, so another atlas counts only
  // after MarkAsChanged.
  if (mIsValid) return true;
  if (spriteName.empty()) return false;
  const auto sprite = atlas->GetSprite(spriteName);
  const Texture* texture = atlas->texture();
  if (!sprite || !texture) return false;
  mUV = PlumeMath::ConvertToTexCoords({float(sprite->x), float(sprite->y), float(sprite->width), float(sprite->height)},
                                      texture->width(), texture->height());
  mOffsetX = sprite->paddingLeft;
  mOffsetY = sprite->paddingTop;
  mWidth = sprite->width;
  mHeight = sprite->height;
  // The padding on both sides counts: 2 and 3 around a width of 20 advance the pen by 25.
  mAdvance = sprite->paddingLeft + sprite->width + sprite->paddingRight;
  return mIsValid = true;
}

void BMSymbol::MarkAsChanged() {
  mIsValid = false;
  mUnits.clear();
}

const std::u16string& BMSymbol::units() const {
  if (mUnits.empty()) mUnits = toUtf16(sequence);
  return mUnits;
}

bool BMSymbol::UnSerializable(KerrowStream& stream) {
  sequence = stream.ReadString();
  spriteName = stream.ReadString();
  MarkAsChanged();
  return !stream.Overrun();
}

void BMSymbol::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  LeakTracker::CloneTo(other, bShallowCopy);
  if (auto* symbol = dynamic_cast<BMSymbol*>(other)) {
    // Just the two strings are copied; the copy looks up its sprite itself.
    symbol->sequence = sequence;
    symbol->spriteName = spriteName;
    symbol->MarkAsChanged();
  }
}

void BMSymbol::describe(ClassOf<BMSymbol>& c) {
  c.name("Varnel.CommonSystem.UICommon.Internal.BMSymbol").base<IUIScriptDataStruct>();
  c.open("sequence", &BMSymbol::sequence).open("spriteName", &BMSymbol::spriteName);
  FOR_SCRIPTS(Validate, MarkAsChanged, length, offsetX, offsetY, width, height, advance, uvRect);
}

}  // namespace client
