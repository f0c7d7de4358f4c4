// TweenLetters: brings the letters of its object's label from another pose to their places, one after the other.
//
//   "TweenLetters": {"duration": 0.8, "hoverOver": {"animationOrder": "eALO_Forward", "pos": [0, 30, 0], "alpha": 0}}
#pragma once

#include <memory>
#include <vector>

#include "ui/tweens/UITweener.h"

namespace client {

class UIGeometry;
class UILabel;
class UIWidget;

// How the letters come.
class AnimationProperties : public IUIScriptDataStruct {
 public:
  eAnimationLetterOrder animationOrder = eAnimationLetterOrder::eALO_Random;
  float overlap = 0.5f;  // 0: each waits for the one before; 1: all at once
  // Instead each begins before the first of these shares of the duration and ends after the second.
  bool randomDurations = false;
  Vec2 randomness{0.25f, 0.75f};
  // The pose that they come from; each starts up to `offsetRange` beside it.
  Vec2 offsetRange;
  Vec3 pos, rot, scale{1, 1, 1};
  float alpha = 1;

  AnimationProperties* NewEmpty() const override { return new AnimationProperties; }
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
  bool UnSerializable(KerrowStream& stream) override;
  static void describe(ClassOf<AnimationProperties>& c);
};

// One letter's turn.
class LetterProperties : public IUIScriptDataStruct {
 public:
  float start = 0, duration = 0;
  Vec2 offset;

  LetterProperties* NewEmpty() const override { return new LetterProperties; }
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
  bool UnSerializable(KerrowStream& stream) override;
  static void describe(ClassOf<LetterProperties>& c);
};

class TweenLetters : public UITweener {
 public:
  // For playing forward and back; without one the letters stand still.
  std::shared_ptr<AnimationProperties> hoverOver, hoverOut;

  void Play(bool forward) override;

  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<TweenLetters>& c);

 private:
  void OnUpdate(float factor, bool isFinished) override;
  void OnPostFill(UIWidget& widget, int32_t bufferOffset, UIGeometry& geometry);
  void planLetters(size_t letterCount, const AnimationProperties& how);

  Ref<UILabel> mLabel;
  bool mOut = false;                      // `hoverOut` is in use
  std::vector<LetterProperties> mLetter;  // stay while the text has as many
};

}  // namespace client
