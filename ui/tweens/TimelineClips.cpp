/*
 * Connects timeline clips to a position tween, a sprite animation and a slider. When an asset is
 * asked for its behaviour, it resolves its reference once, and the behaviour keeps the component;
 * from then on the timeline's callbacks drive it. Each callback checks the component first, so an
 * unresolved reference leaves the clip idle.
 */
#include "ui/tweens/TimelineClips.h"

#include "ui/controls/MyUISlider.h"
#include "ui/sprites/UISpriteAnimation.h"
#include "ui/tweens/TweenKinds.h"

namespace client {

namespace {

struct TweenPosPlayable : PlayableBehaviour {
  explicit TweenPosPlayable(TweenPosition* tp) : tp(tp) {}
  void onPlay() override {
    if (!tp) return;
    // Rewound first, so that a clip played again starts over instead of going on from where the
    // tween stands.
    tp->Rewind(true);
    tp->PlayForward();
  }
  Ref<TweenPosition> tp;
};

struct UISpriteAnimPlayable : PlayableBehaviour {
  explicit UISpriteAnimPlayable(UISpriteAnimation* anim) : anim(anim) {}
  void onPlay() override {
    if (!anim) return;
    if (anim->frames() == 0) anim->RebuildSpriteList();  // one that is switched off hasn't started
    anim->Play();
  }
  void onPause() override {
    if (anim) anim->Pause();
  }
  // One that is switched on runs by itself.
  void prepareFrame() override {
    if (anim && !anim->activeAndEnabled()) anim->Preview();
  }
  Ref<UISpriteAnimation> anim;
};

struct MyUISliderPlayable : PlayableBehaviour {
  explicit MyUISliderPlayable(MyUISlider* tp) : tp(tp) {}
  void onPlay() override {
    if (tp) growAnew(tp->isFilled() ? 100 : tp->V_ImgBaseWidth());
  }
  void onPause() override {
    if (!tp) return;
    // Must be read before ClearData. Passing the same number twice makes the value equal to the
    // maximum, which leaves the slider full however far it had come.
    const double reached = tp->isFilled() ? tp->GetFillVal() : double(tp->m_W1);
    tp->ClearData();
    tp->F_SetValueEx(reached, reached);
  }
  void prepareFrame() override {
    // A round is over when the fill is at least 1, or when the foreground is exactly `m_W1` wide;
    // the next starts at once from empty.
    if (tp && tp->m_FG && (tp->isFilled() ? tp->GetFillVal() >= 1 : tp->GetFgSize().x == float(tp->m_W1)))
      growAnew(100);
  }
  // Callers have to check `tp` first.
  void growAnew(double full) const {
    tp->F_SetValueEx(0, full);
    tp->F_SetValue(full, full);
  }
  Ref<MyUISlider> tp;
};

}  // namespace

void TweenPosAsset::describe(ClassOf<TweenPosAsset>& c) {
  c.name("TweenPosAsset").base<PlayableAsset>().open("tp", &TweenPosAsset::tp);
}

std::unique_ptr<PlayableBehaviour> TweenPosAsset::makeBehaviour(const TimelinePlayer& player) const {
  return std::make_unique<TweenPosPlayable>(player.resolve<TweenPosition>(tp));
}

void UISpriteAnimAsset::describe(ClassOf<UISpriteAnimAsset>& c) {
  c.name("UISpriteAnimAsset").base<PlayableAsset>().open("anim", &UISpriteAnimAsset::anim);
}

std::unique_ptr<PlayableBehaviour> UISpriteAnimAsset::makeBehaviour(const TimelinePlayer& player) const {
  return std::make_unique<UISpriteAnimPlayable>(player.resolve<UISpriteAnimation>(anim));
}

void MyUISliderAsset::describe(ClassOf<MyUISliderAsset>& c) {
  c.name("MyUISliderAsset").base<PlayableAsset>().open("tp", &MyUISliderAsset::tp);
}

std::unique_ptr<PlayableBehaviour> MyUISliderAsset::makeBehaviour(const TimelinePlayer& player) const {
  return std::make_unique<MyUISliderPlayable>(player.resolve<MyUISlider>(tp));
}

}  // namespace client
