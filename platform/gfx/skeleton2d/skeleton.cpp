/*
 * Poses 2D figures, plays and cross-fades their animations, draws each as one mesh and ties scene
 * objects to their bones. In the update an animation's time moves on; in the late update pose()
 * samples it, lets overriding objects replace bones and multiplies the matrices down from the
 * roots. After that the following objects are moved and the vertices written, so both see the
 * finished pose. Skins, clips and bone indices belong to the rig held in rig_, and initialize()
 * renews or drops them when it takes another.
 */
#include "platform/gfx/skeleton2d/skeleton.h"

#include <cmath>
#include <utility>

#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform {

// Read once and then shared; later changes to the texts have no effect. When reading throws,
// nothing is kept and the next call tries again. Bytes win over text.
const std::shared_ptr<const Rig>& SkeletonData::rig() const {
  if (!rig_)
    rig_ = std::make_shared<Rig>(Rig::read(bytes.empty() ? text : std::string(bytes.begin(), bytes.end()), atlas));
  return rig_;
}

// --- The figure

void SkeletonRenderer::initialize(bool overwrite) {
  // Without data nothing is marked as done, so a later call can still succeed.
  if (!data || (rig_ && !overwrite)) return;
  rig_ = data->rig();
  scale_ = data->scale;
  flipX = initialFlipX;
  flipY = initialFlipY;
  // Points into rig_, so it has to be looked up again whenever that is replaced. It is null for a
  // rig without this skin, and then no picture is drawn.
  skin_ = rig_->skins.find("default");
  laidOut_.reset();
  // setSkin() calls initialize(false), which returns at once because rig_ is set by now.
  if (!initialSkinName.empty() && !setSkin(initialSkinName))
    logWarning("the skeleton of " + name() + " has no skin " + initialSkinName);
  object().findOrAdd<MeshFilter>();
  // A copy has its renderer already, whose material may be its own by now.
  if (auto& renderer = object().findOrAdd<MeshRenderer>(); overwrite || !renderer.sharedMaterial())
    renderer.setSharedMaterial(data->material.get());
  // Must come before pose(): an animation drops its tracks here, whose clips belong to the former
  // rig. The joints' indices are renewed before it for the same reason.
  onInitialized();
  for (const Ref<SkeletonUtilityBone>& joint : joints_)
    if (joint) joint->bone_ = rig_->findBone(joint->boneName);
  pose();
}

bool SkeletonRenderer::setSkin(const std::string& name) {
  initialize(false);
  const Rig::Skin* skin = rig_ ? rig_->skins.find(name) : nullptr;
  if (!skin) return false;
  skin_ = skin;
  // Another skin can have other regions and cells under the same picture indices, which the
  // comparison in onLate() would not notice.
  laidOut_.reset();
  return true;
}

int SkeletonRenderer::findBone(std::string_view name) {
  initialize(false);
  return rig_ ? rig_->findBone(name) : -1;
}

// Includes what overriding objects have set. A bone of -1 throws, since as a size_t it lies past
// the end.
Placement SkeletonRenderer::localOf(int bone) const {
  Placement local = pose_.bones.at(size_t(bone));
  local.at *= scale_;
  return local;
}

Placement SkeletonRenderer::placeOf(int bone) const {
  Placement place = Placement::of(places_.at(size_t(bone)));
  place.at *= scale_;
  return place;
}

void SkeletonRenderer::pose() {
  // Writes the whole pose anew, so the changes that joints make below don't add up from frame to
  // frame.
  animate(pose_);
  // Joints that are gone or have moved to another figure are dropped here, so the loops over
  // joints_ that follow a pose need no check for null.
  std::erase_if(joints_, [this](const Ref<SkeletonUtilityBone>& joint) { return !joint || joint->figure_ != this; });
  for (const Ref<SkeletonUtilityBone>& joint : joints_)
    if (joint->isBound() && joint->enabled() && joint->mode == SkeletonUtilityBone::kOverride)
      joint->moveBone(pose_.bones[size_t(joint->bone_)], scale_);

  // Stands in for the parent of the root bones, so that the flip reaches all others through them.
  const Mat3 flip = Placement{.scale = {flipX ? -1 : 1, flipY ? -1 : 1}}.matrix();
  places_.resize(pose_.bones.size());
  for (size_t i = 0; i < places_.size(); ++i) {
    const int parent = rig_->bones[i].parent;
    places_[i] = (parent < 0 ? flip : places_[size_t(parent)]) * pose_.bones[i].matrix();
  }
}

// Null when there is no skin, the slot shows nothing or the skin lacks the picture. layOutMesh()
// and placeVertices() both skip by this test, which keeps their vertices in step.
const Rig::Picture* SkeletonRenderer::pictureOf(size_t slot) const {
  const int picture = pose_.pictures[slot];
  return skin_ && picture >= 0 && (*skin_)[size_t(picture)].cells > 0 ? &(*skin_)[size_t(picture)] : nullptr;
}

// The vertices of a picture, row by row, as shares of its size.
static void eachVertex(const Rig::Picture& picture, auto take) {
  // Both edges are included, so 2 cells give shares of 0, 0.5 and 1 and 9 vertices. Cells must not
  // be 0, which pictureOf() sees to.
  for (int y = 0; y <= picture.cells; ++y)
    for (int x = 0; x <= picture.cells; ++x) take(Vec2(x, y) / float(picture.cells));
}

// All that changes only with the pictures.
void SkeletonRenderer::layOutMesh() {
  std::vector<Vec2> uvs;
  std::vector<Color> colors;
  std::vector<int32_t> triangles;
  for (size_t slot = 0; slot < rig_->slots.size(); ++slot) {
    const Rig::Picture* picture = pictureOf(slot);
    if (!picture) continue;
    const Rect& uv = picture->uv;
    eachVertex(*picture, [&](Vec2 share) {
      // A row has cells + 1 vertices, so the one above lies that much further on. A single cell
      // gives the triangles 0, 2, 3 and 0, 3, 1; the last column and row begin no square.
      const auto here = int32_t(uvs.size()), above = here + picture->cells + 1;
      if (share.x < 1 && share.y < 1)
        triangles.insert(triangles.end(), {here, above, above + 1, here, above + 1, here + 1});
      uvs.push_back(Vec2(uv.x, uv.y) + share * Vec2(uv.width, uv.height));
    });
    // Fills in just the vertices that this slot has added, with its colour.
    colors.resize(uvs.size(), rig_->slots[slot].color);
  }
  mesh_->clear();
  // Sets the number of vertices, and must do so before uvs is moved away. placeVertices() writes
  // the real positions.
  mesh_->setPositions(std::vector<Vec3>(uvs.size()));
  mesh_->setUVs(0, std::move(uvs));
  mesh_->setColors(std::move(colors));
  mesh_->setTriangles(triangles);
  laidOut_ = pose_.pictures;
}

// Goes through slots and vertices exactly as layOutMesh() did and doesn't check the count, so it
// needs a mesh laid out for the current pictures and skin.
void SkeletonRenderer::placeVertices() {
  Vec3* vertex = mesh_->rewritePositions().data();
  for (size_t slot = 0; slot < rig_->slots.size(); ++slot) {
    const Rig::Picture* picture = pictureOf(slot);
    if (!picture) continue;
    // From the picture over its bone to the figure, in pixels. Shares count from the picture's
    // middle: the first corner of one of 48 by 16 is (-24, -8), or (-0.24, -0.08) units at a scale
    // of 0.01.
    const Mat3 place = places_[size_t(rig_->slots[slot].bone)] * picture->place.matrix();
    eachVertex(*picture, [&](Vec2 share) {
      *vertex++ = {Vec2(place * Vec3((share - 0.5f) * picture->size, 1)) * scale_, -zSpacing * float(slot)};
    });
  }
}

void SkeletonRenderer::onLate() {
  auto* renderer = object().get<MeshRenderer>();
  if (!rig_ || !renderer) return;
  pose();
  for (const Ref<SkeletonUtilityBone>& joint : joints_)
    if (joint->isBound() && joint->enabled() && joint->mode == SkeletonUtilityBone::kFollow) joint->follow();
  if (!mesh_) {
    mesh_ = create<Mesh>();
    object().findOrAdd<MeshFilter>().setSharedMesh(mesh_.get());
    laidOut_.reset();
  }
  // An empty laidOut_ differs from any list, so a reset forces a new layout. While the pictures
  // stay the same, just the positions are rewritten.
  if (laidOut_ != pose_.pictures) layOutMesh();
  placeVertices();
  afterUpdate(*renderer);
}

void SkeletonRenderer::onDestroyed() {
  if (mesh_) destroyNow(mesh_);
}

// --- Its animations

const Rig::Clip* SkeletonAnimation::findClip(const std::string& name) {
  initialize(false);
  return rig_ ? rig_->clips.find(name) : nullptr;
}

float SkeletonAnimation::lengthOf(const std::string& animation) {
  const Rig::Clip* clip = findClip(animation);
  return clip ? clip->length : 0;
}

// With nothing playing, addAnimation() has begun it already, and a second begin() would make it
// fade from itself. Otherwise it was queued, is cleared away with the rest and begins here.
std::shared_ptr<SkeletonTrack> SkeletonAnimation::setAnimation(int track, std::string name, bool loops) {
  const auto next = addAnimation(track, std::move(name), loops, 0);
  queue_.clear();
  if (next != track_) begin(next);
  return next;
}

std::shared_ptr<SkeletonTrack> SkeletonAnimation::addAnimation(int, std::string name, bool loops, float delay) {
  const Rig::Clip* clip = findClip(name);
  if (!clip) logWarning("the skeleton of " + this->name() + " has no animation " + name);
  const auto next = std::make_shared<SkeletonTrack>(SkeletonTrack{.animation = std::move(name),
                                                                  .loop = loops,
                                                                  .mixDuration = data ? data->defaultMix : 0,
                                                                  .delay = delay,
                                                                  .clip = clip});
  // With no track to wait for it begins at once, whatever its delay.
  track_ ? queue_.push_back(next) : begin(next);
  return next;
}

// Keeps the pose as it is now, an unfinished fade included, so it has to be taken before faded_
// and track_ change. An empty pose doesn't match the number of bones, and animate() then skips the
// fade.
void SkeletonAnimation::begin(std::shared_ptr<SkeletonTrack> next) {
  Rig::Pose now;  // the first one has nothing to fade from
  if (track_ && rig_) animate(now);
  fadesFrom_ = std::move(now);
  faded_ = 0;
  track_ = std::move(next);
}

void SkeletonAnimation::clearTracks() {
  track_ = nullptr;
  queue_.clear();
}

void SkeletonAnimation::update(float seconds) {
  if (!track_) return;
  const float before = track_->trackTime, length = track_->clip ? track_->clip->length : 0;
  track_->trackTime += seconds * timeScale * track_->timeScale;
  faded_ += seconds * timeScale;
  if (queue_.empty()) return;
  // The end of the round that was running before this step: with a length of 2 and a time of 5 it
  // is 6. Taken from the new time, the end would move on just as it is passed.
  const float roundEnd = track_->loop && length > 0 ? (std::floor(before / length) + 1) * length : length;
  if (track_->trackTime < (queue_.front()->delay > 0 ? queue_.front()->delay : roundEnd)) return;
  begin(queue_.front());
  queue_.pop_front();
}

void SkeletonAnimation::animate(Rig::Pose& pose) const {
  const Rig::Clip* clip = track_ ? track_->clip : nullptr;
  float time = clip && std::isfinite(track_->trackTime) ? track_->trackTime : 0;
  // Brings the time into one round: 5 becomes 1 for a length of 2, and -0.5 becomes 1.5. Without a
  // loop the last keys hold.
  if (clip && track_->loop && clip->length > 0) time -= std::floor(time / clip->length) * clip->length;
  rig_->sample(clip, time, pose);
  // Written so that a mixDuration of 0 also returns here, before the division. Pictures don't
  // fade; they change at once.
  if (!track_ || !(faded_ < track_->mixDuration) || fadesFrom_.bones.size() != pose.bones.size()) return;
  // The share of the old pose that is left: 0.05 s into a fade of 0.2 s it is 0.75.
  const float rest = 1 - std::max(faded_, 0.f) / track_->mixDuration;
  for (size_t i = 0; i < pose.bones.size(); ++i) {
    const Placement& from = fadesFrom_.bones[i];
    Placement& bone = pose.bones[i];
    bone.at += (from.at - bone.at) * rest;
    // Goes the shorter way round: from 350 to 10 the difference is -20, not 340.
    bone.turn += std::remainder(from.turn - bone.turn, 360.f) * rest;
    bone.scale += (from.scale - bone.scale) * rest;
  }
}

void SkeletonAnimation::onUpdate() { update(deltaTime()); }

void SkeletonAnimation::onDisabled() {
  if (switches.clearStateOnDisable) clearTracks();
}

// --- Objects at its bones

void SkeletonUtilityBone::join() {
  if (!utility) utility = object().getInParent<SkeletonUtility>(true);
  figure_ = utility ? utility->object().get<SkeletonRenderer>() : nullptr;
  // findBone() initializes the figure if need be, so it doesn't matter which of the two starts
  // first.
  bone_ = figure_ ? figure_->findBone(boneName) : -1;
  // reset() can join again, so the list is searched first to keep each joint in it once.
  if (isBound() && std::ranges::find(figure_->joints_, this, &Ref<SkeletonUtilityBone>::get) == figure_->joints_.end())
    figure_->joints_.emplace_back(this);
}

void SkeletonUtilityBone::reset() {
  join();
  // From the next pose on the bone is read back from this object, so the object first takes the
  // bone's place; otherwise the bone would jump to it. A following object is moved in the late
  // update anyway.
  if (mode != kOverride || !isBound()) return;
  const Placement bone = figure_->localOf(bone_);
  if (rotation) transform().setLocalEuler({0, 0, bone.turn});
  if (position) transform().setLocalPosition({bone.at, 0});
  transform().setLocalScale({bone.scale, 0});
}

// The reverse of localOf(): at 0.01 units a pixel, an object at 0.2 puts the bone at 20. What
// isn't passed on stays as the animation has it.
void SkeletonUtilityBone::moveBone(Placement& bone, float unit) const {
  if (position && unit != 0) bone.at = Vec2(transform().localPosition()) / unit;
  if (rotation) bone.turn = transform().localEuler().z;
  if (scale) bone.scale = Vec2(transform().localScale());
}

void SkeletonUtilityBone::follow() {
  Transform& node = transform();
  // Below another joint's object the place within the parent bone is enough, as that object brings
  // the rest. Otherwise it needs the place within the whole figure.
  const bool nested = node.parent() && node.parent()->object().get<SkeletonUtilityBone>();
  const Placement bone = nested ? figure_->localOf(bone_) : figure_->placeOf(bone_);
  if (position) node.setLocalPosition({bone.at, zPosition ? 0 : node.localPosition().z});
  if (rotation) node.setLocalEuler({0, 0, bone.turn});
  // Just the signs are taken from the bone below: an own scale of (1, 1) and a bone's of (2, -3)
  // give (1, -1). Setting the sign instead of multiplying keeps it from switching back each frame.
  const Vec3 own = node.localScale();
  if (scale)
    node.setLocalScale({bone.scale, 1});
  else if (rotation)  // a mirrored bone also mirrors what keeps its own size
    node.setLocalScale({std::copysign(own.x, bone.scale.x), std::copysign(own.y, bone.scale.y), own.z});
}

void SkeletonData::describe(ClassOf<SkeletonData>& c) {
  c.name("SkeletonData").base<Object>();
  c.save("bytes", &SkeletonData::bytes).save("text", &SkeletonData::text).save("atlas", &SkeletonData::atlas);
  c.save("material", &SkeletonData::material).save("scale", &SkeletonData::scale);
  c.save("defaultMix", &SkeletonData::defaultMix);
}

void SkeletonRenderer::describe(ClassOf<SkeletonRenderer>& c) {
  c.name("SkeletonRenderer").base<Component>();
  c.save("data", &SkeletonRenderer::data).save("initialSkinName", &SkeletonRenderer::initialSkinName);
  c.save("initialFlipX", &SkeletonRenderer::initialFlipX).save("initialFlipY", &SkeletonRenderer::initialFlipY);
  c.save("separatorSlotNames", &SkeletonRenderer::separatorSlotNames).save("zSpacing", &SkeletonRenderer::zSpacing);
  c.save("switches", &SkeletonRenderer::switches)
      .save("order", &SkeletonRenderer::order)
      .save("valid", &SkeletonRenderer::valid);
}

void SkeletonAnimation::describe(ClassOf<SkeletonAnimation>& c) {
  c.name("SkeletonAnimation").base<SkeletonRenderer>();
  c.open("loop", &SkeletonAnimation::loop).open("timeScale", &SkeletonAnimation::timeScale);
}

void SkeletonUtility::describe(ClassOf<SkeletonUtility>& c) { c.name("SkeletonUtility").base<Component>(); }

// The figure and the bone's index aren't listed, as join() finds them again from utility and
// boneName.
void SkeletonUtilityBone::describe(ClassOf<SkeletonUtilityBone>& c) {
  c.name("SkeletonUtilityBone").base<Component>();
  c.save("utility", &SkeletonUtilityBone::utility).save("boneName", &SkeletonUtilityBone::boneName);
  c.save("mode", &SkeletonUtilityBone::mode).save("position", &SkeletonUtilityBone::position);
  c.save("rotation", &SkeletonUtilityBone::rotation).save("scale", &SkeletonUtilityBone::scale);
  c.save("zPosition", &SkeletonUtilityBone::zPosition).save("valid", &SkeletonUtilityBone::valid);
}

}  // namespace platform
