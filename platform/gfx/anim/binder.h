// Binder: what one player's clips drive. It finds the targets below an object, mixes the clips that play, and writes
// each property once.
#pragma once

#include <span>
#include <vector>

#include "platform/gfx/anim/clip.h"

namespace platform {

struct Field;

class Binder {
 public:
  struct Play {
    const AnimationClip* clip;
    float time;  // within the clip
    float weight = 1;
    int layer = 0;
    bool additive = false;  // adds what has changed since the clip's start
  };
  // Within a layer clips share by weight; what a higher layer leaves goes to the lower ones. A property that nothing
  // else drives takes the clip's value whatever its weight: fading in from nothing starts with the full pose.
  // Additive clips need one that they can add to. Assets don't mix: the heaviest clip of the highest layer has its way.
  void pose(SceneObject& root, std::span<const Play> plays);

  // Children that were missing may have come, others may have been replaced: looks again at the next pose.
  void lookAgain() { look_ = true; }

 private:
  struct Target {
    Ref<Object> object;
    const Track* track;
  };
  struct AssetTarget {
    Ref<Object> object;  // none: nothing to drive
    const Field* field;
  };
  // Where the clip's tracks are among the targets; -1: nothing to drive.
  struct BoundClip {
    int32_t clip;
    uint32_t revision;
    std::vector<int32_t> targets;
    std::vector<AssetTarget> assets;
  };
  struct Write {
    Four values;
    int32_t target;
    uint32_t undriven;  // parts that stay as they are, a bit each
  };
  void sample(SceneObject& root, const Play& play, std::vector<Write>& writes);
  void blend(SceneObject& root, std::span<const Play> plays, std::vector<Write>& writes);
  void putAssets(SceneObject& root, std::span<const Play> plays);
  const BoundClip& bound(const AnimationClip& clip, SceneObject& root);
  AssetTarget assetTarget(const AnimationClip& clip, const AssetTrack& track, SceneObject& root);
  int32_t targetFor(Object* object, const Track* track, size_t likely);
  void forgetWhenIncomplete();

  std::vector<Target> targets_;
  std::vector<BoundClip> clips_;
  bool look_ = false, missing_ = false, posing_ = false;
};

}  // namespace platform
