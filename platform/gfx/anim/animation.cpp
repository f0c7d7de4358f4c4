/*
 * Moves a list of states through time and hands those that play to the binder as one pose. Every
 * start goes through start(), which makes the others fade or stop before begin() sets up the new
 * one. Each frame onAdvance() steps the states, starts what is due in the queue, lists the plays
 * and only then ends what is over. The sign of a state's fade rate tells whether it comes or
 * leaves.
 */
#include "platform/gfx/anim/animation.h"

#include <algorithm>
#include <cmath>

#include "platform/base/log.h"
#include "platform/base/spare.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

bool loops(WrapMode wrap) { return wrap == WrapMode::Loop || wrap == WrapMode::PingPong; }

// Where a clip at this speed has nothing left to show.
bool atEnd(const AnimationState& s) { return s.speed > 0 ? s.time >= s.length() : s.speed < 0 && s.time <= 0; }

}  // namespace

// --- AnimationState

float AnimationState::normalizedTime() const { return length() > 0 ? time / length() : 0; }
void AnimationState::setNormalizedTime(float share) { time = share * length(); }

// A state that plays and isn't leaving keeps its time and weight. One that is fading out turns
// round from the weight it has now.
void AnimationState::begin(float fade) {
  if (!enabled || leaving()) {
    // A stopped state rests at weight 1, so without this there would be nothing to fade in.
    if (!enabled) weight = 0;
    if (atEnd(*this)) time = speed < 0 ? length() : 0;
    if (!enabled) fromStart_ = true;
    enabled = true;
  }
  // The rate covers what is still missing: from weight 0.25 with a fade of 0.5 s it is 1.5 a
  // second.
  fadeRate_ = fade > 0 ? (1 - weight) / fade : 0;
  if (fadeRate_ <= 0) weight = 1;
}

// Counts from the present weight, so the fade takes its full time: 0.5 over 0.25 s gives -2 a
// second. Without a fade or any weight the state stops at once.
void AnimationState::leave(float fade) {
  if (fade > 0 && weight > 0)
    fadeRate_ = -weight / fade;
  else
    stop();
}

void AnimationState::stop() {
  enabled = false;
  time = fadeRate_ = 0;
  // Full weight at rest lets a state that is enabled by hand show at once.
  weight = 1;
  ended_ = false;
}

// Moves weight and time by one frame. A round of PingPong is there and back, two lengths: with a
// length of 2, a time of 5 is kept as 1, while 3 stays 3, on the way back.
void AnimationState::step(float seconds, WrapMode wrap, SceneObject& object) {
  // Only the upper end is capped; what falls to 0 or below is left out by listPlays() and stopped
  // by onAdvance().
  weight = std::min(weight + fadeRate_ * seconds, 1.f);
  if (weight == 1 && !leaving()) fadeRate_ = 0;
  // A cycle that is left holds its pose, or the legs of one who has stopped would go on.
  const float way = leaving() && loops(wrap) ? 0 : seconds * speed;
  if (!clip || way == 0) return;
  float until = time + way;
  if (!loops(wrap)) until = std::clamp(until, 0.f, length());
  // `until` goes in before it is wrapped, so a step over the end can still be told from a step
  // back.
  clip->sendEvents(object, time, until, wrap, std::exchange(fromStart_, false));
  // Kept within one round, so that it stays exact for hours.
  if (wrap == WrapMode::PingPong && length() > 0)
    time = until - std::floor(until / (2 * length())) * 2 * length();
  else
    time = timeInClip(until, length(), wrap);
}

void AnimationState::describe(ClassOf<AnimationState>& c) {
  c.name("AnimationState");
  c.open("name", &AnimationState::name).open("clip", &AnimationState::clip);
  c.open("speed", &AnimationState::speed).open("layer", &AnimationState::layer);
  c.open("blendMode", &AnimationState::blendMode).open("wrapMode", &AnimationState::wrapMode);
}

// --- Animation: the list

void Animation::addClip(AnimationClip& clip, const std::string& name) {
  // An existing state is used again, so pointers to it stay good and its speed, layer and blend
  // mode are kept.
  State s = state(name);
  if (!s) s = states_.emplace_back(std::make_shared<AnimationState>());
  s->stop();
  s->name = name;
  s->clip = &clip;
  s->wrapMode = clip.wrapMode;
}

void Animation::removeClip(std::string_view name) {
  // This copy keeps the state alive after it is erased from the list, for the search through the
  // queue.
  const State s = state(name);
  if (!s) return;
  if (default_ == s->clip) default_ = nullptr;
  s->clip = nullptr;
  s->stop();
  std::erase(states_, s);
  std::erase_if(queue_, [&](const Queued& q) { return q.state == s; });
}

Animation::State Animation::state(std::string_view name) const {
  for (const State& s : states_)
    if (s->name == name) return s;
  return nullptr;
}

Animation::State Animation::known(std::string_view name) const {
  State s = state(name);
  if (!s) logWarning("animation of " + this->name() + ": there is no clip " + std::string(name));
  return s;
}

// The state's own mode comes first, then the component's, then Once. Callers therefore never get
// Default.
WrapMode Animation::wrapOf(const AnimationState& state) const {
  if (state.wrapMode != WrapMode::Default) return state.wrapMode;
  return wrapMode != WrapMode::Default ? wrapMode : WrapMode::Once;
}

// --- Playing

void Animation::start(AnimationState& state, float fade, StopMode stop) {
  // Stays true when nothing else is left playing on any layer; the new clip then skips its fade,
  // as there is nothing to blend with.
  bool alone = true;
  for (const State& s : states_) {
    const bool gives = stop == StopMode::All || s->layer == state.layer;
    // What has ended by itself fades out from its last pose, too.
    if (gives && std::exchange(s->ended_, false) && fade > 0 && s.get() != &state)
      s->enabled = true, s->time = s->speed < 0 ? 0 : s->length();
    if (s.get() == &state || !s->enabled) continue;
    // With a fade of 0 this stops the state, so it no longer counts in the next line.
    if (gives) s->leave(fade);
    alone &= !s->enabled;
  }
  state.begin(alone ? 0 : fade);
  renderersOld_ = true;
  started();
}

void Animation::startNow(AnimationState& state, float fade, StopMode stop) {
  // Only direct starts clear the queue. startQueued() calls start() itself, or the first in the
  // queue would throw out those waiting behind it.
  std::erase_if(queue_, [&](const Queued& q) { return stop == StopMode::All || q.state->layer == state.layer; });
  start(state, fade, stop);
}

bool Animation::play(StopMode stop) {
  if (!default_) return false;
  if (!has(default_->name())) addClip(*default_);
  return play(default_->name(), stop);
}

bool Animation::play(std::string_view name, StopMode stop) { return crossFade(name, 0, stop); }

bool Animation::crossFade(std::string_view name, float seconds, StopMode stop) {
  const State s = known(name);
  if (s) startNow(*s, seconds, stop);
  return s != nullptr;
}

Animation::State Animation::playQueued(std::string_view name, QueueMode when, StopMode stop) {
  return crossFadeQueued(name, 0, when, stop);
}

Animation::State Animation::crossFadeQueued(std::string_view name, float seconds, QueueMode when, StopMode stop) {
  State s = known(name);
  if (!s) return s;
  if (when == QueueMode::Now) {
    // begin() lets a playing state go on from where it is; stopped first, it starts over.
    if (s->enabled) s->stop();
    startNow(*s, seconds, stop);
  } else {
    queue_.push_back({s, seconds, stop});
    // With nothing in the way the clip starts here, without waiting for the next frame.
    startQueued();
  }
  return s;
}

// The first in the queue starts when the clips that it replaces have no more left than its fade takes.
void Animation::startQueued() {
  // With a length of 2, a time of 1.8 and speed 2, 0.1 s are left, so a fade of 0.1 s or more is
  // due. A clip that stands still or isn't played Once holds the queue up until it is stopped or
  // leaves.
  const auto isDue = [this](const Queued& next) {
    return std::all_of(states_.begin(), states_.end(), [&](const State& s) {
      if (!s->enabled || s->leaving() || (next.stop == StopMode::SameLayer && s->layer != next.state->layer))
        return true;
      if (wrapOf(*s) != WrapMode::Once || s->speed == 0) return false;
      return (s->speed > 0 ? s->length() - s->time : s->time) / std::abs(s->speed) <= next.fade;
    });
  };
  // Each start changes what the next one has to wait for, so the new front is tested afresh.
  while (!queue_.empty() && isDue(queue_.front())) {
    const Queued next = queue_.front();
    queue_.erase(queue_.begin());
    if (next.state->enabled) next.state->stop();  // once more from its start
    start(*next.state, next.fade, next.stop);
  }
}

void Animation::stop() {
  queue_.clear();
  // This also clears the mark of those that ended by themselves, so no later fade brings their
  // last pose back.
  for (const State& s : states_) s->stop();
}

void Animation::stop(std::string_view name) {
  if (const State s = state(name)) s->stop();
}

bool Animation::isPlaying() const {
  return std::any_of(states_.begin(), states_.end(), [](const State& s) { return s->enabled && !s->leaving(); });
}

bool Animation::isPlaying(std::string_view name) const {
  const State s = state(name);
  return s && s->enabled && !s->leaving();
}

// --- Each frame

void Animation::listPlays(std::vector<Binder::Play>& out) const {
  for (const State& s : states_)
    if (s->enabled && s->weight > 0 && s->clip)
      out.push_back({s->clip.get(), timeInClip(s->time, s->length(), wrapOf(*s)), s->weight, s->layer,
                     s->blendMode == BlendMode::Additive});
}

void Animation::sample() {
  Spare<Binder::Play> pose;
  listPlays(pose);
  if (hasObject()) binder_.pose(object(), pose);
}

bool Animation::seen() {
  const auto gone = [](const Ref<Renderer>& r) { return !r; };
  // A new lookup is needed after each start and as soon as one of the renderers is gone.
  if (renderersOld_ || std::any_of(renderers_.begin(), renderers_.end(), gone)) {
    const auto found = object().getAllInChildren<Renderer>(true);
    renderers_.assign(found.begin(), found.end());
    renderersOld_ = false;
  }
  // A clip may be what switches them on.
  bool any = false;
  for (const Ref<Renderer>& r : renderers_) {
    if (!r->activeAndEnabled()) continue;
    if (r->visible()) return true;
    // Only active renderers can hold the pose back; when all are switched off, the object is
    // moved.
    any = true;
  }
  return !any;
}

void Animation::onAdvance(float seconds, bool mustPose) {
  playDefault();
  for (const State& s : states_)
    if (s->enabled) s->step(seconds, wrapOf(*s), object());
  // Comes before the finished states are stopped, so that the next clip can fade from them and is
  // already in this frame's pose.
  startQueued();
  Spare<Binder::Play> pose;
  listPlays(pose);  // also the last of what ends now
  for (const State& s : states_) {
    const bool left = s->leaving();
    // A leaving state ends when its weight is used up, any other only at the end of a clip played
    // Once.
    if (!s->enabled || (left ? s->weight > 0 : wrapOf(*s) != WrapMode::Once || !atEnd(*s))) continue;
    s->stop();
    // Must follow stop(), which clears the mark. Only an end by itself sets it, for start() to
    // fade from later.
    s->ended_ = !left;
  }
  if (!pose.empty() && (mustPose || culling == AnimationCulling::Always || seen())) binder_.pose(object(), pose);
}

void Animation::onPose() {
  playDefault();
  sample();
}

void Animation::onEnabled() {
  AnimationPlayer::onEnabled();
  defaultDue_ = playAutomatically;
  // Without a default clip the request stays open, and the first frame or pose tries again.
  if (default_) playDefault();
}

// Whoever adds this to an active object gives it clips only afterwards, so there is time until the first pose.
void Animation::playDefault() {
  // The request is used up even when something else plays, so the default clip can't cut in later.
  if (std::exchange(defaultDue_, false) && !isPlaying()) play();
}

void Animation::onDisabled() {
  AnimationPlayer::onDisabled();
  if (!goesOn) stop();
}

void Animation::describe(ClassOf<Animation>& c) {
  c.name("Animation").base<AnimationPlayer>();
  c.open("playAutomatically", &Animation::playAutomatically).open("wrapMode", &Animation::wrapMode);
  c.open("culling", &Animation::culling).open("animatePhysics", &Animation::animatePhysics);
  c.save("states", &Animation::states_).save("defaultClip", &Animation::default_);
}

}  // namespace platform
