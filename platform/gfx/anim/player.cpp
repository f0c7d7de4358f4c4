/*
 * Runs the enabled players from shared slots of the frame. Enabling appends a player to the list
 * and disabling leaves a gap, so that places stay valid while a round walks over them.
 * advanceAll() closes the gaps and moves time on; poseNewcomers() later poses those whose
 * started() was called since.
 */
#include "platform/gfx/anim/player.h"

#include "platform/app/loop.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/registry/registry.h"

namespace platform {

struct AllPlayers {
  std::vector<AnimationPlayer*> running;  // in no order; a gap where one stopped during a round

  static AllPlayers& get() {
    static AllPlayers all;
    return all;
  }

  void add(AnimationPlayer& p) {
    frameSlots().animate.addOnce(bind<&AllPlayers::advanceAll>());
    frameSlots().newPoses.addOnce(bind<&AllPlayers::poseNewcomers>());
    frameSlots().media.addOnce(bind<&AllPlayers::poseNewcomers>());  // those of the late updates
    p.place_ = int(running.size());
    running.push_back(&p);
  }
  void remove(AnimationPlayer& p) {
    if (p.place_ < 0) return;
    running[size_t(p.place_)] = nullptr;
    p.place_ = -1;
  }

  // Those that join meanwhile wait for the next round.
  template <class F>
  void each(F&& call) {
    // The count is taken first and the list indexed anew each time, because a call may add players
    // and so move the vector's memory.
    const size_t count = running.size();
    for (size_t i = 0; i < count; ++i)
      if (AnimationPlayer* p = running[i]) try {
          call(*p);
        } catch (const std::exception& e) {
          logException("animation of " + p->name(), e);
        }
  }
  void closeGaps() {
    std::erase(running, nullptr);
    for (size_t i = 0; i < running.size(); ++i) running[i]->place_ = int(i);
  }

  // fresh_ is cleared before the call, so a started() from inside onAdvance() still gets its pose
  // from poseNewcomers().
  static void advanceAll() {
    get().closeGaps();
    const float seconds = deltaTime();
    get().each([seconds](AnimationPlayer& p) { p.onAdvance(seconds, std::exchange(p.fresh_, false)); });
  }
  static void poseNewcomers() {
    get().each([](AnimationPlayer& p) {
      if (std::exchange(p.fresh_, false)) p.onPose();
    });
  }
};

void AnimationPlayer::onEnabled() { AllPlayers::get().add(*this); }
void AnimationPlayer::onDisabled() { AllPlayers::get().remove(*this); }

void AnimationPlayer::started() {
  fresh_ = true;
  binder_.lookAgain();
}

void AnimationPlayer::describe(ClassOf<AnimationPlayer>& c) { c.name("AnimationPlayer").base<Component>(); }

}  // namespace platform
