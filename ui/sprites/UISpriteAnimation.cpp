/*
 * Steps a sprite through a list of picture names by real time. RebuildSpriteList fills the list,
 * from the atlas by prefix or from a range of numbers. Each update calls Preview, which turns the
 * elapsed time into steps of frameIndex, and showFrame gives the name at that index to the sprite.
 * Rebuilding alone changes neither the index nor the picture.
 */
#include "ui/sprites/UISpriteAnimation.h"

#include <algorithm>

#include "core/Classes.h"
#include "core/LDebug.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/registry/registry.h"
#include "ui/base/RealTime.h"
#include "ui/sprites/UISprite.h"

namespace client {

namespace {

// The numbers come from scripts and views; no atlas has more pictures, and no screen shows more in a second.
constexpr int32_t kMostFrames = 10000, kMostDigits = 64, kHighestRate = 1000;
constexpr size_t kLongestPrefix = 255;  // each frame holds a copy

}  // namespace

int32_t UISpriteAnimation::StrCompAB(std::string_view a, std::string_view b) {
  return std::clamp(compareNames(a, b), -1, 1);
}

void UISpriteAnimation::setNamePrefix(const std::string& prefix) {
  // exchange stores the new prefix before the rebuild filters by it; an equal prefix costs no
  // rebuild.
  if (std::exchange(mPrefix, prefix) != prefix) RebuildSpriteList();
}

void UISpriteAnimation::RebuildSpriteList() {
  if (!mSprite) mSprite = object().get<UISprite>();
  mSpriteNames.clear();
  if (!useClientData) {
    if (!mSprite || !mSprite->atlas()) return;
    // An empty mPrefix takes every named picture of the atlas, since every name starts with it.
    for (const std::shared_ptr<UISpriteData>& sprite : mSprite->atlas()->spriteList())
      if (sprite && sprite->name.starts_with(mPrefix)) mSpriteNames.push_back(sprite->name);
    std::ranges::stable_sort(mSpriteNames, NameLess());
    return;
  }
  if (clientSpritePrefix.empty())
    return LDebug::Error("UISpriteAnimation使用自定义设px置图集，没有设置图集前缀名称，播放px效果可能异常！！");
  if (clientSpritePrefix.size() > kLongestPrefix)
    return LDebug::Error("UISpriteAnimation: the prefix of its sprites' names is too long");
  // The 64-bit counter can pass the highest int32_t end index without overflow. From 1 to 8 gives
  // eight names; a start behind the end gives none.
  for (int64_t number = clientLoopStartIndex; number <= clientLoopEndIndex && frames() < kMostFrames; ++number)
    mSpriteNames.push_back(clientSpritePrefix + padded(number, std::clamp(clientLoopIndexDigit, 1, kMostDigits)));
}

void UISpriteAnimation::showFrame() {
  // As size_t a negative index becomes huge, so one test covers both ends and an empty list.
  if (!mSprite || size_t(frameIndex) >= mSpriteNames.size()) return;
  mSprite->setSpriteName(mSpriteNames[size_t(frameIndex)]);
  if (mSnap) mSprite->MakePixelPerfect();
}

void UISpriteAnimation::ResetToBeginning() {
  mActive = true;
  frameIndex = 0;
  showFrame();
}

void UISpriteAnimation::Preview() {
  if (!mActive || frames() < 2 || mFPS <= 0) return;
  // After a long stall at most one second is made up for, which bounds the loop below.
  mDelta += std::min(1.0f, RealTime::deltaTime());
  const float rate = 1 / float(std::min(mFPS, kHighestRate));
  // At 10 frames a second, 0.25 s give two steps and leave about 0.05 s for the next update.
  while (rate < mDelta) {
    mDelta -= rate;
    if (++frameIndex >= frames() || frameIndex < 0) {
      frameIndex = 0;
      // Without looping, showFrame is skipped, so the last picture stays although frameIndex is 0
      // again; clearing mDelta ends the loop.
      mActive = mLoop;
    }
    if (mActive)
      showFrame();
    else
      mDelta = 0;
  }
}

void UISpriteAnimation::describe(ClassOf<UISpriteAnimation>& c) {
  using A = UISpriteAnimation;
  c.name("Varnel.CommonSystem.UICommon.UI.UISpriteAnimation").base<StreamDataBehaviour>();
  c.save("mFPS", &A::mFPS).save("mPrefix", &A::mPrefix).save("mLoop", &A::mLoop).save("mSnap", &A::mSnap);
  c.open("frameIndex", &A::frameIndex).open("useClientData", &A::useClientData);
  c.open("clientSpritePrefix", &A::clientSpritePrefix).open("clientLoopIndexDigit", &A::clientLoopIndexDigit);
  c.open("clientLoopStartIndex", &A::clientLoopStartIndex).open("clientLoopEndIndex", &A::clientLoopEndIndex);
  c.open("framesPerSecond", &A::framesPerSecond, &A::setFramesPerSecond).open("loop", &A::loop, &A::setLoop);
  c.open("namePrefix", &A::namePrefix, &A::setNamePrefix).open("isPlaying", &A::isPlaying);
  c.msg("Play", &A::Play).msg("Pause", &A::Pause).msg("ResetToBeginning", &A::ResetToBeginning);
  c.msg("RebuildSpriteList", &A::RebuildSpriteList);
  openField<&A::mSnap>(c, "pixelSnap", &A::mSnap);
  FOR_SCRIPTS(frames, Preview, StrCompAB);
}

}  // namespace client
