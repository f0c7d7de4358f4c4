// Clips with which a timeline drives parts of a view. Each names its component by a reference that the timeline's
// player resolves; one that names none does nothing.
#pragma once

#include "core/Platform.h"
#include "platform/assets/playable.h"

namespace client {

// Plays a TweenPosition from its beginning.
class TweenPosAsset final : public PlayableAsset {
 public:
  SceneReference tp;
  std::unique_ptr<PlayableBehaviour> makeBehaviour(const TimelinePlayer& player) const override;
  static void describe(ClassOf<TweenPosAsset>& c);
};

// Runs a UISpriteAnimation while it lasts.
class UISpriteAnimAsset final : public PlayableAsset {
 public:
  SceneReference anim;
  std::unique_ptr<PlayableBehaviour> makeBehaviour(const TimelinePlayer& player) const override;
  static void describe(ClassOf<UISpriteAnimAsset>& c);
};

// Has a MyUISlider grow from empty to full again and again while it lasts, and leaves it full.
class MyUISliderAsset final : public PlayableAsset {
 public:
  SceneReference tp;
  std::unique_ptr<PlayableBehaviour> makeBehaviour(const TimelinePlayer& player) const override;
  static void describe(ClassOf<MyUISliderAsset>& c);
};

}  // namespace client
