/*
 * Answers which state a name means and which clip a state plays. An override takes its states from
 * the controller at the bottom of its chain of bases, while each override on the way may exchange
 * the clip. Callers therefore have to go through machine and clipOf, as longestClip does, to see
 * the result of the whole chain.
 */
#include "platform/gfx/anim/controller.h"

#include <algorithm>

#include "platform/registry/registry.h"

namespace platform {

// Of several states with one name the first is found. A default name that matches no state gives
// -1, it does not fall back to the first state.
int AnimatorLayer::find(std::string_view state) const {
  if (state.empty()) state = defaultState;
  if (state.empty()) return states.empty() ? -1 : 0;
  for (size_t i = 0; i < states.size(); ++i)
    if (states[i].name == state) return int(i);
  return -1;
}

float AnimatorController::longestClip() const {
  float longest = 0;
  for (const AnimatorLayer& layer : machine().layers)
    for (const AnimatorState& state : layer.states)
      if (const AnimationClip* clip = clipOf(state)) longest = std::max(longest, clip->length());
  return longest;
}

// Removing the old entry first leaves at most one for each name set here, and a null clip just
// removes it.
void AnimatorOverride::setClip(std::string_view original, AnimationClip* clip) {
  std::erase_if(clips_, [&](const Replacement& r) { return r.original == original; });
  if (clip) clips_.push_back({std::string(original), clip});
}

// Without a base the override's own layers are the machine.
const AnimatorController& AnimatorOverride::machine() const { return base ? base->machine() : *this; }

// The base decides first, and its result is what the names here are compared with. If the base
// plays "limp" for "run", a replacement in this override has to name "limp". Replacements whose
// clip is empty are passed over.
AnimationClip* AnimatorOverride::clipOf(const AnimatorState& state) const {
  AnimationClip* const original = base ? base->clipOf(state) : state.clip.get();
  if (original)
    for (const Replacement& r : clips_)
      if (r.clip && r.original == original->name()) return r.clip.get();
  // Also reached with null: a state without a clip has no name to match and stays without one.
  return original;
}

void StateBehaviour::describe(ClassOf<StateBehaviour>& c) { c.name("StateBehaviour").base<Object>(); }

void AnimatorTransition::describe(ClassOf<AnimatorTransition>& c) {
  c.name("AnimatorTransition");
  c.open("parameter", &AnimatorTransition::parameter).open("equals", &AnimatorTransition::equals);
  c.open("to", &AnimatorTransition::to).open("fade", &AnimatorTransition::fade);
}

void AnimatorState::describe(ClassOf<AnimatorState>& c) {
  c.name("AnimatorState");
  c.open("name", &AnimatorState::name).open("clip", &AnimatorState::clip);
  c.open("speed", &AnimatorState::speed).open("loop", &AnimatorState::loop);
  c.open("transitions", &AnimatorState::transitions).open("behaviours", &AnimatorState::behaviours);
}

void AnimatorLayer::describe(ClassOf<AnimatorLayer>& c) {
  c.name("AnimatorLayer");
  c.open("states", &AnimatorLayer::states).open("defaultState", &AnimatorLayer::defaultState);
}

void AnimatorController::describe(ClassOf<AnimatorController>& c) {
  c.name("AnimatorController").base<Object>();
  c.open("layers", &AnimatorController::layers);
}

void AnimatorOverride::Replacement::describe(ClassOf<Replacement>& c) {
  c.name("AnimatorOverride.Replacement");
  c.open("original", &Replacement::original).open("clip", &Replacement::clip);
}

void AnimatorOverride::describe(ClassOf<AnimatorOverride>& c) {
  c.name("AnimatorOverride").base<AnimatorController>();
  c.open("base", &AnimatorOverride::base).save("clips", &AnimatorOverride::clips_);
}

}  // namespace platform
