// 2D figures that come with a skeleton: the types and calls that the rest of the client works with. The skeleton itself
// is not read; a figure shows its whole atlas on one quad and stands still, while its tracks keep time.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/delegate.h"
#include "platform/gfx/render/renderer.h"

namespace platform {

// Shared by all figures of a template.
class SkeletonData final : public Object {
 public:
  std::vector<uint8_t> bytes;  // binary data, or
  std::string text;            // text
  std::string atlas;
  Ref<Material> material;  // with the atlas's picture
  float scale = 0.01f;     // units a pixel
  float defaultMix = 0;    // seconds that one animation takes to replace another
  static void describe(ClassOf<SkeletonData>& c);
};

// Stored without effect.
struct SkeletonSwitches {
  bool useClipping = true, immutableTriangles = false, pmaVertexColors = true, clearStateOnDisable = false,
       tintBlack = false, singleSubmesh = false, addNormals = false, calculateTangents = false, logErrors = false,
       disableRenderingOnOverride = true;
};

class SkeletonRenderer : public Component {
 public:
  Ref<SkeletonData> data;
  std::string initialSkinName;
  bool initialFlipX = false, initialFlipY = false;
  std::vector<std::string> separatorSlotNames;
  float zSpacing = 0;
  SkeletonSwitches switches;
  bool valid = false;

  // Shows the figure; once it does, only with `overwrite` again.
  void initialize(bool overwrite);
  // After each update, with the renderer that draws the figure: for values of its material.
  Event<void(MeshRenderer&)> afterUpdate;

  void onStarted() override { initialize(false); }
  void onLate() override;
  static void describe(ClassOf<SkeletonRenderer>& c);
};

// An animation that was started.
struct SkeletonTrack {
  std::string animation;
  bool loop = false;
  float mixDuration = 0, trackTime = 0, timeScale = 1;
};

class SkeletonAnimation final : public SkeletonRenderer {
 public:
  bool loop = false;
  float timeScale = 1;

  // Track 0 is the only one.
  std::shared_ptr<SkeletonTrack> setAnimation(int track, std::string name, bool loop);
  std::shared_ptr<SkeletonTrack> addAnimation(int track, std::string name, bool loop, float delay);
  void update(float seconds);
  float lengthOf(std::string_view animation) const;

  void onUpdate() override;
  static void describe(ClassOf<SkeletonAnimation>& c);

 private:
  std::shared_ptr<SkeletonTrack> track_;
};

class SkeletonUtility final : public Component {
 public:
  static void describe(ClassOf<SkeletonUtility>& c);
};

// Would move its object with a bone (0) or the bone with the object (1). There are no bones to find.
class SkeletonUtilityBone final : public Component {
 public:
  Ref<SkeletonUtility> utility;
  std::string boneName;
  int mode = 0;
  bool position = false, rotation = false, scale = false, zPosition = false, valid = false;
  void reset() {}
  static void describe(ClassOf<SkeletonUtilityBone>& c);
};

}  // namespace platform
