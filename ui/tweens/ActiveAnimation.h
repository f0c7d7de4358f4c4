// ActiveAnimation: plays an element's animation or animator forward or back, by the unscaled clock, and tells of its
// end. The first play adds it to the element.
//
//   if (auto* playing = ActiveAnimation::PlayAnimNameDir(animation, "open", eDirection::eForward))
//     EventDelegate::AddCallShot(playing->onFinished, bind<&Chest::opened>(this));   // each play empties the list
#pragma once

#include <string>

#include "ui/base/EventDelegate.h"
#include "ui/base/UIEnum.h"

namespace platform {
class Animation;
class Animator;
}  // namespace platform

namespace client {

class ActiveAnimation : public StreamDataBehaviour {
 public:
  // All answer none for an inactive element, unless they may activate it or ignore that. No name is the default clip.
  // With `loopEnable` a state that loops never ends.
  static ActiveAnimation* PlayAnimNameDirInfo(Animation& anim, const std::string& clipName, eDirection playDirection,
                                              eEnableCondition enableBeforePlay, eDisableCondition disableCondition,
                                              bool loopEnable);
  static ActiveAnimation* PlayAnimtorNameDirInfo(Animator& anim, const std::string& clipName, eDirection playDirection,
                                                 eEnableCondition enableBeforePlay, eDisableCondition disableCondition,
                                                 bool loopEnable);
  static ActiveAnimation* PlayAnimNameDir(Animation& anim, const std::string& clipName, eDirection playDirection) {
    return PlayAnimNameDirInfo(anim, clipName, playDirection, eEnableCondition::eDoNothing,
                               eDisableCondition::eDoNotDisable, false);
  }
  static ActiveAnimation* PlayAnimDir(Animation& anim, eDirection playDirection) {
    return PlayAnimNameDir(anim, "", playDirection);
  }

  // On what it played last. What is still on its way turns round where it is.
  void PlayNameDir(const std::string& clipName, eDirection playDirection);
  // Jump to the end and to the start of the last play; the end is told in the next frame.
  void Finish();
  void Reset();
  bool isPlaying() const;
  float playbackTime() const;  // of an animator: 0..1

  EventDelegateList onFinished;
  static inline ActiveAnimation* current = nullptr;  // whose callbacks run; no other's do meanwhile
  // Where there are no callbacks: a message for the end.
  Ref<SceneObject> evenReceiver;
  std::string callWhenFinished;

  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<ActiveAnimation>& c);

 private:
  static ActiveAnimation& prepare(SceneObject& element, eDisableCondition disableCondition, bool loopEnable);
  ActiveAnimation* begin(const std::string& clipName, eDirection playDirection);
  void playAnimation(const std::string& clipName);
  void jumpTo(bool end);
  bool advanceAnimation(float seconds);
  bool advanceAnimator(float seconds);
  void end();

  Ref<Animation> mAnim;
  Ref<Animator> mAnimator;
  std::string mClip;  // the animator's state
  eDirection mLastDirection = eDirection::eToggle;
  eDirection mDisableDirection = eDirection::eToggle;  // an end in this one deactivates the element
  bool mNotify = false, mLoopEnable = false;
};

}  // namespace client
