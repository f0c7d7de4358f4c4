// AnimatorController: the states that an Animator moves between. An AnimatorOverride is the same machine with other
// clips. Both are shared by all animators that use them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/gfx/anim/clip.h"

namespace platform {

class Animator;

// Told when an animator enters and leaves the states it is attached to. One serves all animators of the controller.
class StateBehaviour : public Object {
 public:
  virtual void onStateEnter(Animator& animator, int layer) {}
  virtual void onStateExit(Animator& animator, int layer) {}
  static void describe(ClassOf<StateBehaviour>& c);
};

// Leaves its state as soon as the parameter has this value.
struct AnimatorTransition {
  std::string parameter;
  int32_t equals = 0;
  std::string to;
  float fade = 0;  // seconds
  static void describe(ClassOf<AnimatorTransition>& c);
};

struct AnimatorState {
  std::string name;
  Ref<AnimationClip> clip;
  float speed = 1;
  bool loop = false;                            // otherwise it stays at its end
  std::vector<AnimatorTransition> transitions;  // the first that holds is taken
  std::vector<Ref<StateBehaviour>> behaviours;
  static void describe(ClassOf<AnimatorState>& c);
};

struct AnimatorLayer {
  std::vector<AnimatorState> states;
  std::string defaultState;  // "": the first
  // -1 when there is none; "" is the default state.
  int find(std::string_view state) const;
  static void describe(ClassOf<AnimatorLayer>& c);
};

class AnimatorController : public Object {
 public:
  std::vector<AnimatorLayer> layers;  // later ones win where they drive the same property

  virtual const AnimatorController& machine() const { return *this; }
  virtual AnimationClip* clipOf(const AnimatorState& state) const { return state.clip.get(); }
  // The length of the longest clip.
  float longestClip() const;

  static void describe(ClassOf<AnimatorController>& c);
};

class AnimatorOverride final : public AnimatorController {
 public:
  Ref<AnimatorController> base;
  // Instead of the clip of this name; none goes back to it.
  void setClip(std::string_view original, AnimationClip* clip);

  const AnimatorController& machine() const override;
  AnimationClip* clipOf(const AnimatorState& state) const override;
  static void describe(ClassOf<AnimatorOverride>& c);

 private:
  struct Replacement {
    std::string original;
    Ref<AnimationClip> clip;
    static void describe(ClassOf<Replacement>& c);
  };
  std::vector<Replacement> clips_;
};

}  // namespace platform
