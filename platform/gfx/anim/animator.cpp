/*
 * Runs one state of the controller on each layer and blends two while a fade lasts. begin() gives
 * layers their default state, advance() steps them, follows transitions and poses at the end.
 * play() and transitions change the state through enter(), which tells the behaviours; seek() sets
 * the places directly and tells nobody. A place is kept as a share of the clip's length, not in
 * seconds.
 */
#include "platform/gfx/anim/animator.h"

#include <algorithm>
#include <cmath>

#include "platform/base/log.h"
#include "platform/base/spare.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace platform {

void Animator::setController(AnimatorController* controller) {
  if (controller == this->controller()) return;
  controller_ = controller;
  override_ = nullptr;
  // The runs hold indexes into the old controller's states, so they must go before begin() enters
  // the new defaults.
  runs_.clear();
  begin();
}

// Its states are the controller's, so what plays goes on.
void Animator::setOverride(AnimatorOverride* clips) { override_ = clips; }

// A layer or state out of range, such as the -1 that stands for none, gives nullptr, so callers
// may pass a run's numbers unchecked.
const AnimatorState* Animator::stateOf(size_t layer, int state) const {
  if (!controller()) return nullptr;
  const auto& layers = controller()->machine().layers;
  if (layer >= layers.size() || state < 0 || size_t(state) >= layers[layer].states.size()) return nullptr;
  return &layers[layer].states[size_t(state)];
}

// Layers without a state go to their default one, once the object is active: behaviours want to see it whole.
void Animator::begin() {
  if (!controller() || !hasObject() || !object().activeInHierarchy()) return;
  runs_.resize(controller()->machine().layers.size());
  for (size_t i = 0; i < runs_.size(); ++i) {
    if (runs_[i].state >= 0) continue;
    const int state = controller()->machine().layers[i].find({});
    if (state >= 0) enter(i, state, 0, 0);
  }
}

void Animator::tell(size_t layer, int state, void (StateBehaviour::*what)(Animator&, int)) {
  const AnimatorState* s = stateOf(layer, state);
  if (!s) return;
  // Goes through a copy, since a behaviour may change the list. The try is inside the loop, so one
  // that throws doesn't keep the others from being told.
  for (const Ref<StateBehaviour>& b : std::vector(s->behaviours)) try {
      if (b) ((*b).*what)(*this, int(layer));
    } catch (const std::exception& e) {
      logException("state " + s->name + " of " + name(), e);
    }
}

void Animator::enter(size_t layer, int state, float at, float fade) {
  Run& run = runs_[layer];
  const int left = run.state;
  // The right side is built before it is assigned, so `lastAt` still gets the old place. Only one
  // former state is kept: a new change during a fade drops the older one.
  run = {.state = state, .at = at, .last = fade > 0 ? left : -1, .lastAt = run.at, .fade = fade, .fadeLeft = fade};
  started();
  // They may do anything, this included.
  tell(layer, left, &StateBehaviour::onStateExit);
  // The exit calls may have cleared the runs or entered another state; then this one is no longer
  // announced. `run` must not be used after them either.
  if (layer < runs_.size() && runs_[layer].state == state) tell(layer, state, &StateBehaviour::onStateEnter);
}

bool Animator::play(std::string_view name, int layer, std::optional<float> at) {
  begin();
  const size_t layers = controller() ? controller()->machine().layers.size() : 0;
  // begin() does nothing while the object is inactive; with the runs made here, a state can be
  // chosen before that, and begin() later keeps it.
  runs_.resize(layers);
  for (size_t i = 0; i < layers; ++i) {
    // A negative layer means the first one that knows the name.
    if (layer >= 0 && size_t(layer) != i) continue;
    const Run& run = runs_[i];
    const int state = name.empty() && run.state >= 0 ? run.state : controller()->machine().layers[i].find(name);
    if (state < 0) continue;
    // The state that already runs is entered again only when a place is given. A new state without
    // one takes over the share of the old: left at 0.4, it starts at 0.4.
    if (at || state != run.state) enter(i, state, at.value_or(run.at), 0);
    return true;
  }
  logWarning("animator of " + this->name() + ": there is no state " + std::string(name));
  return false;
}

// An empty name stands for the present state, and the given place 0 makes play() enter it again,
// with its behaviours told.
void Animator::restart() {
  for (size_t i = 0; i < runs_.size(); ++i)
    if (runs_[i].state >= 0) play({}, int(i), 0);
}

Animator::Now Animator::now(int layer) const {
  if (layer < 0 || size_t(layer) >= runs_.size()) return {};
  const Run& run = runs_[size_t(layer)];
  const AnimatorState* s = stateOf(size_t(layer), run.state);
  if (!s) return {};
  AnimationClip* clip = controller()->clipOf(*s);
  return {s->name, run.at, clip ? clip->length() : 0, s->loop, clip};
}

void Animator::setInteger(std::string_view parameter, int32_t value) {
  for (auto& [name, v] : integers_)
    if (name == parameter) return void(v = value);
  integers_.emplace_back(parameter, value);
}

int32_t Animator::integer(std::string_view parameter) const {
  for (const auto& [name, v] : integers_)
    if (name == parameter) return v;
  // A parameter that was never set counts as 0, so a transition that waits for 0 can fire from the
  // start.
  return 0;
}

void Animator::step(size_t layer, float seconds) {
  Run& run = runs_[layer];
  const AnimatorState* state = stateOf(layer, run.state);
  if (!state) return;
  // A fade runs down even when time runs backwards, and the state's own speed doesn't change it.
  run.fadeLeft = std::max(run.fadeLeft - std::abs(seconds), 0.f);
  if (run.fadeLeft == 0) run.last = -1;

  const AnimationClip* clip = controller()->clipOf(*state);
  const float length = clip ? clip->length() : 0, way = seconds * state->speed;
  if (way != 0) {
    const WrapMode wrap = state->loop ? WrapMode::Loop : WrapMode::Hold;
    // From share to seconds and back: at 0.75 of a 2 s loop, a step of 1 s leads from 1.5 to 2.5,
    // which wraps to 0.5 and is kept as 0.25.
    const float from = run.at * length, until = from + way;
    if (clip)
      clip->sendEvents(object(), from, state->loop ? until : std::clamp(until, 0.f, length), wrap,
                       std::exchange(run.fromStart, false));
    run.at = length > 0 ? timeInClip(until, length, wrap) / length : way > 0;
  }

  // Tested at every step, wherever the clip is; the first match that leads to another state wins.
  // Without the test for the present state, a parameter that keeps its value would enter it anew
  // each frame.
  for (const AnimatorTransition& t : state->transitions) {
    if (integer(t.parameter) != t.equals) continue;
    const int to = controller()->machine().layers[layer].find(t.to);
    if (to < 0 || to == run.state) continue;
    return enter(layer, to, 0, t.fade);
  }
}

void Animator::advance(float seconds) {
  begin();
  for (size_t i = 0; i < runs_.size(); ++i) step(i, seconds * speed);
  onPose();
}

void Animator::seek(float seconds) {
  begin();
  for (size_t i = 0; i < runs_.size(); ++i) {
    // Begins at the default state without a fade, and with the events of the start marked as done.
    runs_[i] = {.state = controller() ? controller()->machine().layers[i].find({}) : -1, .fromStart = false};
    const Now start = now(int(i));
    if (start.length <= 0) continue;
    // A length above 0 means that now() found a state, so the pointer is good here. With both
    // speeds 1, 5 s into a 2 s loop give 1 s, a share of 0.5.
    const float time = seconds * speed * stateOf(i, runs_[i].state)->speed;
    runs_[i].at = timeInClip(time, start.length, start.loops ? WrapMode::Loop : WrapMode::Hold) / start.length;
  }
  onPose();
}

void Animator::onAdvance(float seconds, bool) { advance(seconds); }

void Animator::onPose() {
  if (!controller() || !hasObject()) return;
  Spare<Binder::Play> plays;
  for (size_t i = 0; i < runs_.size(); ++i) {
    const Run& run = runs_[i];
    const auto add = [&](int state, float at, float weight) {
      const AnimatorState* s = stateOf(i, state);
      const AnimationClip* clip = s ? controller()->clipOf(*s) : nullptr;
      if (clip && weight > 0) plays.push_back({clip, at * clip->length(), weight, int(i)});
    };
    // enter() sets `last` only with a fade above 0, so this never divides by 0. With 0.1 s left of
    // 0.4 s the new state weighs 0.75 and the old one, held where it was left, 0.25.
    const float share = run.last >= 0 ? 1 - run.fadeLeft / run.fade : 1;
    add(run.state, run.at, share);
    add(run.last, run.lastAt, 1 - share);
  }
  binder_.pose(object(), plays);
}

void Animator::onEnabled() {
  AnimationPlayer::onEnabled();
  begin();
}

// Switched off alone, it keeps its place for whoever steps it by hand. An object that comes back begins anew.
void Animator::onDisabled() {
  AnimationPlayer::onDisabled();
  // Still enabled here means that the object went inactive, not this component.
  if (enabled()) runs_.clear();
}

void Animator::describe(ClassOf<Animator>& c) {
  c.name("Animator").base<AnimationPlayer>();
  c.open("speed", &Animator::speed);
  c.save("controller", &Animator::controller_);
}

}  // namespace platform
