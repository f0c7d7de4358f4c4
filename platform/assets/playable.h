// Timelines: clips that drive components of the scene for a while, each beginning at its own time.
//
// A kind of clip is a pair: an asset that stands in the timeline and a behaviour that it makes for each playing:
//
//   struct GlowClip : PlayableAsset {
//     SceneReference lamp;
//     std::unique_ptr<PlayableBehaviour> makeBehaviour(const TimelinePlayer& player) const override {
//       return std::make_unique<Glow>(player.resolve<Lamp>(lamp));   // none when the player names no such component
//     } ...
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/object/component.h"
#include "platform/registry/registry.h"

namespace platform {

class TimelinePlayer;

// What the timeline calls.
class PlayableBehaviour {
 public:
  virtual ~PlayableBehaviour() = default;
  virtual void onPlay() {}        // the clip begins or goes on
  virtual void onPause() {}       // it pauses or ends
  virtual void prepareFrame() {}  // each frame while it plays
};

// Names a component that the player of a timeline provides.
struct SceneReference {
  std::string name;
  static void describe(ClassOf<SceneReference>& c);
};

class PlayableAsset : public Object {
 public:
  virtual std::unique_ptr<PlayableBehaviour> makeBehaviour(const TimelinePlayer& player) const = 0;
  static void describe(ClassOf<PlayableAsset>& c);
};

class Timeline final : public Object {
 public:
  struct Clip {
    Ref<PlayableAsset> asset;
    float start = 0, duration = 1;
    static void describe(ClassOf<Clip>& c);
  };
  std::vector<Clip> clips;
  static void describe(ClassOf<Timeline>& c);
};

// Plays a timeline in game time. Disabling it stops it.
class TimelinePlayer final : public Component {
 public:
  struct Binding {
    std::string name;
    Ref<Component> target;
    static void describe(ClassOf<Binding>& c);
  };
  Ref<Timeline> timeline;
  std::vector<Binding> bindings;
  bool playOnStart = true;

  void play();  // from the beginning, or on from where it paused
  void pause();
  void stop();
  bool playing() const { return playing_; }
  float time() const { return time_; }

  template <class T>
  T* resolve(const SceneReference& reference) const {
    return as<T>(resolve(reference.name));
  }

  void onStarted() override;
  void onUpdate() override;
  void onDisabled() override { stop(); }
  static void describe(ClassOf<TimelinePlayer>& c);

 private:
  struct Playing {
    float start, end;
    std::unique_ptr<PlayableBehaviour> behaviour;
    bool begun = false, on = false;
  };
  Component* resolve(const std::string& name) const;
  void showTime();

  std::shared_ptr<std::vector<Playing>> graph_;  // shared with the call that walks it: a behaviour may stop the player
  bool playing_ = false;
  float time_ = 0;
};

}  // namespace platform
