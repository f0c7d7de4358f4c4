// 2D figures whose pictures hang on bones. rig.h tells how one is written down.
//
//   auto& figure = object.add<SkeletonAnimation>();
//   figure.data = bundle.load<SkeletonData>("moth");
//   figure.initialize(true);
//   figure.setAnimation(0, "wave", false);
//   figure.addAnimation(0, "stand", true, 0)->mixDuration = 0.2f;      // afterwards
//
// It is posed in the late update, and drawn as one mesh by a mesh renderer beside it.
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/delegate.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/skeleton2d/rig.h"

namespace platform {

class SkeletonUtilityBone;

// Shared by all figures of a template. In a bundle it is NAME.skeleton.json: the rig's text with the further members
// "atlas", "material" ("@name"), "scale" and "mix".
class SkeletonData final : public Object {
 public:
  std::vector<uint8_t> bytes;  // the rig's text as bytes, or
  std::string text;            // as it is
  std::string atlas;
  Ref<Material> material;  // with the atlas's picture
  float scale = 0.01f;     // units a pixel
  float defaultMix = 0;    // seconds that one animation takes to replace another

  // Read at the first call; throws BadData when it is damaged.
  const std::shared_ptr<const Rig>& rig() const;
  static void describe(ClassOf<SkeletonData>& c);

 private:
  mutable std::shared_ptr<const Rig> rig_;
};

// As files have them. Only clearStateOnDisable has an effect here.
struct SkeletonSwitches {
  bool useClipping = true, immutableTriangles = false, pmaVertexColors = true, clearStateOnDisable = false,
       tintBlack = false, singleSubmesh = false, addNormals = false, calculateTangents = false, logErrors = false,
       disableRenderingOnOverride = true;
};

// Shows a figure at rest.
class SkeletonRenderer : public Component {
 public:
  Ref<SkeletonData> data;
  std::string initialSkinName;  // "": the skin "default"
  bool initialFlipX = false, initialFlipY = false;
  std::vector<std::string> separatorSlotNames;  // stored without effect: it is always one mesh
  float zSpacing = 0;                           // each slot lies that much nearer
  SkeletonSwitches switches;
  int32_t order = 0;  // among the node's scripts
  bool valid = false;

  // Takes the data and the initial values; once it has, only with `overwrite` again. Throws for damaged data.
  void initialize(bool overwrite);
  // False, and it keeps the one that it has, when there is no such skin.
  bool setSkin(const std::string& name);
  bool flipX = false, flipY = false;

  // -1 when there is none.
  int findBone(std::string_view name);
  // Of the last pose, in units: within its parent bone, and within the figure.
  Placement localOf(int bone) const;
  Placement placeOf(int bone) const;

  // After each update, with the renderer that draws the figure: for values of its material.
  Event<void(MeshRenderer&)> afterUpdate;

  void onStarted() override { initialize(false); }
  void onLate() override;
  void onDestroyed() override;
  static void describe(ClassOf<SkeletonRenderer>& c);

 protected:
  virtual void animate(Rig::Pose& pose) const { rig_->sample(nullptr, 0, pose); }
  virtual void onInitialized() {}

  std::shared_ptr<const Rig> rig_;

 private:
  friend class SkeletonUtilityBone;
  void pose();
  const Rig::Picture* pictureOf(size_t slot) const;
  void layOutMesh();
  void placeVertices();

  const Rig::Skin* skin_ = nullptr;
  float scale_ = 1;
  Rig::Pose pose_;
  std::vector<Mat3> places_;  // of the bones, in pixels of the figure
  std::vector<Ref<SkeletonUtilityBone>> joints_;
  Ref<Mesh> mesh_;
  std::optional<std::vector<int>> laidOut_;  // the pictures that the mesh has
};

// An animation that was started or waits for its turn.
struct SkeletonTrack {
  std::string animation;
  bool loop = false;
  float mixDuration = 0, trackTime = 0, timeScale = 1;
  float delay = 0;
  const Rig::Clip* clip = nullptr;  // none for a name that it doesn't have: the figure rests
};

class SkeletonAnimation final : public SkeletonRenderer {
 public:
  bool loop = false;  // stored without effect: each animation is told
  float timeScale = 1;

  // Track 0 is the only one. Either fades from the pose that the figure has when the animation begins.
  // At once; those that wait are dropped.
  std::shared_ptr<SkeletonTrack> setAnimation(int track, std::string name, bool loop);
  // When the one before it has played for `delay` seconds; for 0, when that has come to the end of a round.
  std::shared_ptr<SkeletonTrack> addAnimation(int track, std::string name, bool loop, float delay);
  void clearTracks();
  const SkeletonTrack* current() const { return track_.get(); }
  // Seconds; 0 for one that it doesn't have.
  float lengthOf(const std::string& animation);
  void update(float seconds);

  void onUpdate() override;
  void onDisabled() override;
  static void describe(ClassOf<SkeletonAnimation>& c);

 private:
  void animate(Rig::Pose& pose) const override;
  void onInitialized() override { clearTracks(); }
  const Rig::Clip* findClip(const std::string& name);
  void begin(std::shared_ptr<SkeletonTrack> next);

  std::shared_ptr<SkeletonTrack> track_;
  std::deque<std::shared_ptr<SkeletonTrack>> queue_;
  Rig::Pose fadesFrom_;
  float faded_ = 0;  // seconds
};

// Marks the figure whose bones the objects below it mean.
class SkeletonUtility final : public Component {
 public:
  static void describe(ClassOf<SkeletonUtility>& c);
};

// Moves its object with a bone, or the bone with its object. The object is a child of the figure, or of the object of
// the bone's parent; one that moves its bone is taken for the latter.
class SkeletonUtilityBone final : public Component {
 public:
  static constexpr int kFollow = 0, kOverride = 1;
  Ref<SkeletonUtility> utility;  // none: the nearest above it
  std::string boneName;
  int mode = kFollow;
  bool position = false, rotation = false, scale = false;  // what is passed on
  bool zPosition = false;                                  // following puts it at the figure's depth
  bool valid = false;

  // Looks for its bone; one that moves its bone then stands where that is.
  void reset();
  bool isBound() const { return figure_ && bone_ >= 0; }

  void onStarted() override { join(); }
  static void describe(ClassOf<SkeletonUtilityBone>& c);

 private:
  friend class SkeletonRenderer;
  void join();
  void moveBone(Placement& bone, float unit) const;
  void follow();

  Ref<SkeletonRenderer> figure_;
  int bone_ = -1;
};

}  // namespace platform
