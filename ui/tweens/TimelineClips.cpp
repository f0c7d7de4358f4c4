#include "ui/tweens/TimelineClips.h"

#include "ui/sprites/UISpriteAnimation.h"
#include "ui/tweens/TweenKinds.h"

namespace client {

namespace {

struct TweenPosPlayable : PlayableBehaviour {
  explicit TweenPosPlayable(TweenPosition* tp) : tp(tp) {}
  void onPlay() override {
    if (!tp) return;
    tp->Rewind(true);
    tp->PlayForward();
  }
  Ref<TweenPosition> tp;
};

struct UISpriteAnimPlayable : PlayableBehaviour {
  explicit UISpriteAnimPlayable(UISpriteAnimation* anim) : anim(anim) {}
  void onPlay() override {
    if (anim) anim->Play();
  }
  void onPause() override {
    if (anim) anim->Pause();
  }
  void prepareFrame() override {
    if (anim) anim->Preview();
  }
  Ref<UISpriteAnimation> anim;
};

}  // namespace

void TweenPosAsset::describe(ClassOf<TweenPosAsset>& c) {
  c.name("TweenPosAsset").base<PlayableAsset>().save("tp", &TweenPosAsset::tp);
}

std::unique_ptr<PlayableBehaviour> TweenPosAsset::makeBehaviour(const TimelinePlayer& player) const {
  return std::make_unique<TweenPosPlayable>(player.resolve<TweenPosition>(tp));
}

void UISpriteAnimAsset::describe(ClassOf<UISpriteAnimAsset>& c) {
  c.name("UISpriteAnimAsset").base<PlayableAsset>().save("anim", &UISpriteAnimAsset::anim);
}

std::unique_ptr<PlayableBehaviour> UISpriteAnimAsset::makeBehaviour(const TimelinePlayer& player) const {
  return std::make_unique<UISpriteAnimPlayable>(player.resolve<UISpriteAnimation>(anim));
}

}  // namespace client
