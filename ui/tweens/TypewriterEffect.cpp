/*
 * Types a label's text by writing ever longer parts of it back into the label, on unscaled time.
 * Enabling only raises mReset; the next onUpdate takes the text from the label, reveals what is
 * due and writes it. Each own write notes the label's timesSet, so a different count means that
 * somebody else has set a text, and typing begins anew with that one. At the end the label gets
 * its first text back whole, and then the listeners are told.
 */
#include "ui/tweens/TypewriterEffect.h"

#include <algorithm>

#include "core/Classes.h"
#include "platform/base/text.h"
#include "platform/registry/registry.h"
#include "ui/lists/UIScrollView.h"
#include "ui/text/UILabel.h"
#include "ui/text/printer/Markup.h"
#include "ui/text/printer/PlumeText.h"

namespace client {

namespace {

// Each would show what follows it.
std::u16string withoutAlphaTags(std::u16string_view text) {
  std::u16string out;
  while (!text.empty()) {
    // What isn't a tag goes over one code unit at a time; other tags are kept whole, as they may
    // change the room that the text takes.
    const Tag tag = ParseSymbol(text, 0);
    const size_t length = tag ? tag.length : 1;
    if (tag.kind != Tag::Alpha) out += text.substr(0, length);
    text.remove_prefix(length);
  }
  return out;
}

}  // namespace

void TypewriterEffect::describe(ClassOf<TypewriterEffect>& c) {
  using T = TypewriterEffect;
  c.name("Varnel.CommonSystem.UICommon.Interaction.TypewriterEffect").base<StreamDataBehaviour>();
  c.open("charsPerSecond", &T::charsPerSecond).open("fadeInTime", &T::fadeInTime);
  c.open("delayOnPeriod", &T::delayOnPeriod).open("delayOnNewLine", &T::delayOnNewLine);
  c.open("keepFullDimensions", &T::keepFullDimensions).open("scrollView", &T::scrollView);
  c.open("onFinished", &T::onFinished);
  c.msg("ResetToBeginning", &T::ResetToBeginning).msg("Finish", &T::Finish);
  FOR_SCRIPTS(current, isActive);
}

void TypewriterEffect::ResetToBeginning() {
  // First, so that the label has its whole text again: onUpdate below would otherwise take the
  // half-typed one as the text to type.
  Finish();
  if (!activeAndEnabled()) return;  // it begins when it appears
  onEnabled();
  onUpdate();
}

void TypewriterEffect::Finish() {
  // Each text is told as finished once: tellFinished clears this, so disabling after the end does
  // nothing more.
  if (!mActive) return;
  // A text that somebody has set meanwhile is the next one to type, and stays.
  if (!mReset && mLabel && mLabel->timesSet() == mLastSet) showAll();
  if (keepFullDimensions && scrollView) scrollView->UpdatePosition();
  tellFinished();
}

void TypewriterEffect::onUpdate() {
  if (!mActive) return;
  // This raises mReset, so the block below takes the new text in the same update.
  if (mLabel && mLabel->timesSet() != mLastSet) onEnabled();  // somebody has set the next text
  if (std::exchange(mReset, false)) {
    mLabel = object().get<UILabel>();
    mFullText = mLabel ? toUtf16(mLabel->processedText()) : u"";
    mText = mLabel ? mLabel->text() : "";
    mLastSet = mLabel ? mLabel->timesSet() : 0;
    mCurrentOffset = 0;
    mFade.clear();
    if (keepFullDimensions && scrollView) scrollView->UpdatePosition();
  }
  // An empty text doesn't finish by itself: it stays active until a text is set or Finish is
  // called.
  if (mFullText.empty() || !mLabel) return;

  const size_t before = mCurrentOffset;
  while (mCurrentOffset < mFullText.size() && mNextChar <= unscaledTime()) revealNext();
  const bool isAll = mCurrentOffset >= mFullText.size();
  if (isAll) {
    showAll();
  } else if (mCurrentOffset != before || !mFade.empty()) {
    for (FadeEntry& entry : mFade) entry.alpha += unscaledDeltaTime() / fadeInTime;
    // Written as "not less than 1" so that a NaN, as from 0 / 0 once fadeInTime has been set to 0,
    // is dropped too.
    std::erase_if(mFade, [](const FadeEntry& entry) { return !(entry.alpha < 1); });
    show();
  }
  // With keepFullDimensions the size is there from the start, and the view was told of it at the
  // reset.
  if (mCurrentOffset != before && !keepFullDimensions && fadeInTime == 0 && scrollView) scrollView->UpdatePosition();
  if (isAll) tellFinished();
}

// One character, with the tags before it.
void TypewriterEffect::revealNext() {
  const size_t first = mCurrentOffset;
  if (mLabel->supportEncoding())
    while (const Tag tag = ParseSymbol(mFullText, mCurrentOffset)) mCurrentOffset += tag.length;
  // The first half of a surrogate pair, such as 0xD83D. Both halves must come together, as one
  // alone is no character.
  const bool isPair = mCurrentOffset < mFullText.size() && (mFullText[mCurrentOffset] & 0xFC00) == 0xD800;
  mCurrentOffset = std::min(mCurrentOffset + (isPair ? 2 : 1), mFullText.size());

  // Keeps the division below valid; the corrected value stays in the field.
  charsPerSecond = std::max(charsPerSecond, 1);
  // Counted from when this character was due, not from now, so slow frames don't slow the typing.
  // At 20 per second, with the first at 10.00, a frame at 10.12 reveals those due at 10.05 and
  // 10.10.
  mNextChar = (mNextChar == 0 ? unscaledTime() : mNextChar) + 1.0 / charsPerSecond + pauseAfter(first);
  if (fadeInTime > 0) mFade.push_back({first, mCurrentOffset});
}

float TypewriterEffect::pauseAfter(size_t index) const {
  const char16_t c = mFullText[index];
  if (c == '\n') return delayOnNewLine;
  // A point within a word or number, as in 3.5, makes no pause.
  const bool endsWord = index + 1 == mFullText.size() || mFullText[index + 1] <= ' ';
  return endsWord && (c == '.' || c == '!' || c == '?') ? delayOnPeriod : 0;
}

void TypewriterEffect::show() {
  const std::u16string_view full = mFullText;
  const bool markup = mLabel->supportEncoding();  // without it tags would be read as letters
  // While characters fade, the plain part ends before the first of them; the loop below adds each
  // group under its own alpha.
  std::string shown = toUtf8(full.substr(0, markup && !mFade.empty() ? mFade.front().index : mCurrentOffset));
  if (markup)
    for (const FadeEntry& entry : mFade)
      shown +=
          "[" + PlumeText::EncodeAlpha(entry.alpha) + "]" + toUtf8(full.substr(entry.index, entry.end - entry.index));
  // The rest follows with alpha 0, so it takes its room unseen. An alpha tag within it would end
  // that.
  if (markup && keepFullDimensions) shown += "[00]" + toUtf8(withoutAlphaTags(full.substr(mCurrentOffset)));
  write(shown);
}

void TypewriterEffect::showAll() {
  mCurrentOffset = mFullText.size();
  mFade.clear();
  write(mText);
}

void TypewriterEffect::write(const std::string& text) {
  mLabel->setText(text);
  // Read after the write, or onUpdate would take its own write for somebody's next text.
  mLastSet = mLabel->timesSet();
}

void TypewriterEffect::tellFinished() {
  mActive = false;  // first: a callback may begin the next text
  const AsCurrent<TypewriterEffect> sender(current, this);
  EventDelegate::Execute(onFinished);
}

}  // namespace client
