/*
 * Plays the clips of a timeline by comparing one running time with each clip's start and end.
 * play() has every asset make its behaviour, onUpdate() moves the time on, and showTime() tells
 * the behaviours what has changed. pause() keeps the behaviours for the next play(), while stop()
 * drops them; the player stops itself when no clip is on or still to come.
 */
#include "platform/assets/playable.h"

#include <utility>

#include "platform/app/time.h"

namespace platform {

Component* TimelinePlayer::resolve(const std::string& name) const {
  for (const Binding& b : bindings)
    if (b.name == name) return b.target.get();
  return nullptr;
}

void TimelinePlayer::play() {
  if (playing_ || !timeline) return;
  playing_ = true;
  // A list left by pause() means going on, so the time is reset only when there is none.
  if (!graph_) {
    time_ = 0;
    graph_ = std::make_shared<std::vector<Playing>>();
    for (const Timeline::Clip& clip : timeline->clips)
      if (clip.asset)
        if (auto behaviour = clip.asset->makeBehaviour(*this))
          graph_->push_back({clip.start, clip.start + clip.duration, std::move(behaviour)});
  }
  showTime();
}

void TimelinePlayer::pause() {
  playing_ = false;
  if (const auto graph = graph_)
    for (Playing& p : *graph)
      if (std::exchange(p.on, false)) p.behaviour->onPause();
}

void TimelinePlayer::stop() {
  // Behaviours that are on hear onPause() before they are dropped.
  pause();
  graph_ = nullptr;
}

void TimelinePlayer::onStarted() {
  if (playOnStart) play();
}

void TimelinePlayer::onUpdate() {
  if (!playing_) return;
  time_ += deltaTime();
  showTime();
}

void TimelinePlayer::showTime() {
  const auto graph = graph_;
  bool more = false;
  for (Playing& p : *graph) {
    // A clip that a slow frame jumped over is played for one frame.
    const bool inside = time_ >= p.start && (time_ < p.end || !p.begun);
    // With a clip from 1 to 1.1 and a step from 0.9 to 1.3, `begun` is still false, so it plays
    // now and gets onPause() at the next walk.
    if (inside != p.on) {
      p.on = inside;
      p.begun = true;
      inside ? p.behaviour->onPlay() : p.behaviour->onPause();
    }
    if (p.on && playing_) p.behaviour->prepareFrame();
    // The behaviour may have paused, stopped or restarted the player, and then this walk is out of
    // date.
    if (graph != graph_ || !playing_) return;
    more = more || p.on || time_ < p.start;
  }
  if (!more) stop();
}

void SceneReference::describe(ClassOf<SceneReference>& c) {
  c.name("SceneReference");
  c.save("name", &SceneReference::name);
}

void PlayableAsset::describe(ClassOf<PlayableAsset>& c) { c.name("PlayableAsset").base<Object>(); }

void Timeline::Clip::describe(ClassOf<Clip>& c) {
  c.name("Timeline.Clip");
  c.save("asset", &Clip::asset).save("start", &Clip::start).save("duration", &Clip::duration);
}

void Timeline::describe(ClassOf<Timeline>& c) {
  c.name("Timeline").base<Object>();
  c.save("clips", &Timeline::clips);
}

void TimelinePlayer::Binding::describe(ClassOf<Binding>& c) {
  c.name("TimelinePlayer.Binding");
  c.save("name", &Binding::name).save("target", &Binding::target);
}

void TimelinePlayer::describe(ClassOf<TimelinePlayer>& c) {
  c.name("TimelinePlayer").base<Component>();
  c.open("timeline", &TimelinePlayer::timeline).open("playOnStart", &TimelinePlayer::playOnStart);
  c.save("bindings", &TimelinePlayer::bindings);
}

}  // namespace platform
