// Animator: moves through the states of a controller and poses its object and everything below it.
//
//   animator.setController(&controller);   // the default states begin
//   animator.setInteger("playState", 1);   // transitions follow at the next step
//   animator.play("attack");
#pragma once

#include <optional>

#include "platform/gfx/anim/controller.h"
#include "platform/gfx/anim/player.h"

namespace platform {

class Animator final : public AnimationPlayer {
 public:
  // Every layer goes to its default state when another one is set. May be none.
  AnimatorController* controller() const { return override_ ? override_.get() : controller_.get(); }
  void setController(AnimatorController* controller);
  // Plays it in the controller's place, as long as it is there. Copies of the animator play the controller.
  void setOverride(AnimatorOverride* clips);

  float speed = 1;

  // The state begins at `at`, a share of its length; none goes on from where the layer's current state is. "" is the
  // current state, or the default one. Layer -1 is the first that has the state. Unknown names are logged.
  bool play(std::string_view state = {}, int layer = -1, std::optional<float> at = 0.f);
  // Steps by hand and poses, also back and by 0; switch the component off meanwhile, it would go on by itself.
  void advance(float seconds);
  // Poses it as it is that long after its default states began, without their events.
  void seek(float seconds);
  // Every layer begins its current state again.
  void restart();

  // What a layer is in; an empty one for a layer that has no state.
  struct Now {
    std::string_view state;
    float at = 0;      // share of the length: 0 to 1, also when it loops
    float length = 0;  // seconds
    bool loops = false;
    AnimationClip* clip = nullptr;
  };
  Now now(int layer = 0) const;

  void setInteger(std::string_view parameter, int32_t value);
  int32_t integer(std::string_view parameter) const;  // 0 until it is set

  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<Animator>& c);

 protected:
  void onAdvance(float seconds, bool mustPose) override;
  void onPose() override;

 private:
  // A layer's way through its states.
  struct Run {
    int state = -1;
    float at = 0;
    bool fromStart = true;  // events at the very start are still due
    int last = -1;          // fades out
    float lastAt = 0, fade = 0, fadeLeft = 0;
  };
  const AnimatorState* stateOf(size_t layer, int state) const;
  void begin();
  void enter(size_t layer, int state, float at, float fade);
  void step(size_t layer, float seconds);
  void tell(size_t layer, int state, void (StateBehaviour::*what)(Animator&, int));

  Ref<AnimatorController> controller_;
  Ref<AnimatorOverride> override_;
  std::vector<Run> runs_;  // by layer
  std::vector<std::pair<std::string, int32_t>> integers_;
};

}  // namespace platform
