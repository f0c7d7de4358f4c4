// Animation: plays clips by name on its object and everything below it.
//
//   animation.addClip(*run, "run");
//   animation.play("run");
//   animation.crossFade("stand", 0.2f);
//   animation.state("stand")->speed = 0.5f;
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "platform/gfx/anim/player.h"

namespace platform {

class Renderer;

enum class BlendMode : int32_t { Blend = 0, Additive = 1 };
enum class AnimationCulling : int32_t {
  Always = 0,
  // While none of the renderers below is seen, time runs but nothing moves. Objects without any are always moved.
  ByRenderers = 1,
};
// Which others end when a clip starts: those of its layer, or all.
enum class StopMode : int32_t { SameLayer = 0, All = 1 };
enum class QueueMode : int32_t { AfterOthers = 0, Now = 1 };

// One clip in the list, and how it plays. Everything may be changed at any time. A state that is kept after its clip
// was removed moves nothing any more.
class AnimationState {
 public:
  std::string name;
  Ref<AnimationClip> clip;
  bool enabled = false;  // it plays: time runs and the clip takes part in the pose
  float time = 0;        // seconds into the clip
  float speed = 1;       // 0 freezes, below 0 runs back
  float weight = 1;
  int32_t layer = 0;  // higher ones win
  BlendMode blendMode = BlendMode::Blend;
  WrapMode wrapMode = WrapMode::Default;  // the clip's at first; Default: as the component says

  float length() const { return clip ? clip->length() : 0; }
  // As shares of the length; 0 without one.
  float normalizedTime() const;
  void setNormalizedTime(float share);

  static void describe(ClassOf<AnimationState>& c);

 private:
  friend class Animation;
  void begin(float fade);
  void leave(float fade);
  void stop();
  bool leaving() const { return fadeRate_ < 0; }
  void step(float seconds, WrapMode wrap, SceneObject& object);

  float fadeRate_ = 0;     // weight a second; below 0: it ends at weight 0
  bool ended_ = false;     // by itself; its last pose is still to be seen
  bool fromStart_ = true;  // events at the very start are still due
};

class Animation final : public AnimationPlayer {
 public:
  using State = std::shared_ptr<AnimationState>;

  bool playAutomatically = true;  // the default clip, whenever this is switched on
  bool goesOn = false;            // after it was switched off; else that ends what it plays
  WrapMode wrapMode = WrapMode::Default;
  AnimationCulling culling = AnimationCulling::Always;
  bool animatePhysics = false;  // stored without effect

  // A clip of the same name is replaced.
  void addClip(AnimationClip& clip, const std::string& name);
  void addClip(AnimationClip& clip) { addClip(clip, clip.name()); }
  void removeClip(std::string_view name);
  bool has(std::string_view name) const { return state(name) != nullptr; }
  // none for an unknown name.
  State state(std::string_view name) const;
  const std::vector<State>& states() const { return states_; }  // in the order in which they were added

  // May be none; one that is not in the list joins it when it is played.
  AnimationClip* defaultClip() const { return default_.get(); }
  void setDefaultClip(AnimationClip* clip) { default_ = clip; }

  // The default clip; false when there is none.
  bool play(StopMode stop = StopMode::SameLayer);
  // Unknown names are logged and give false or none. What plays already goes on from where it is.
  bool play(std::string_view name, StopMode stop = StopMode::SameLayer);
  bool crossFade(std::string_view name, float seconds, StopMode stop = StopMode::SameLayer);
  // AfterOthers: once the clips before it are over, or so far that the fade ends with them.
  State playQueued(std::string_view name, QueueMode when = QueueMode::AfterOthers, StopMode stop = StopMode::SameLayer);
  State crossFadeQueued(std::string_view name, float seconds, QueueMode when = QueueMode::AfterOthers,
                        StopMode stop = StopMode::SameLayer);

  // Ends and rewinds all clips and forgets what is queued, or ends one. The object keeps its pose.
  void stop();
  void stop(std::string_view name);

  // What fades out doesn't count as playing.
  bool isPlaying() const;
  bool isPlaying(std::string_view name) const;

  // Poses the object as the states say now. Also while this is switched off: then the caller moves the times.
  void sample();

  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<Animation>& c);

 protected:
  void onAdvance(float seconds, bool mustPose) override;
  void onPose() override;

 private:
  struct Queued {
    State state;
    float fade;
    StopMode stop;
  };
  State known(std::string_view name) const;  // with a log line when there is none
  void start(AnimationState& state, float fade, StopMode stop);
  void startNow(AnimationState& state, float fade, StopMode stop);  // what is queued gives way, too
  void playDefault();
  void startQueued();
  WrapMode wrapOf(const AnimationState& state) const;
  void listPlays(std::vector<Binder::Play>& out) const;
  bool seen();

  std::vector<State> states_;
  Ref<AnimationClip> default_;
  std::vector<Queued> queue_;
  std::vector<Ref<Renderer>> renderers_;  // below it, as last looked up
  bool renderersOld_ = true;
  bool defaultDue_ = false;  // was switched on and may still play by itself
};

}  // namespace platform
