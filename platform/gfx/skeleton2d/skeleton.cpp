#include "platform/gfx/skeleton2d/skeleton.h"

#include "platform/app/time.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/primitives.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace platform {

void SkeletonRenderer::initialize(bool overwrite) {
  if (!data || (object().get<MeshRenderer>() && !overwrite)) return;
  object().findOrAdd<MeshFilter>().setSharedMesh(&sharedMesh(Shape::Quad));
  object().findOrAdd<MeshRenderer>().setSharedMaterial(data->material.get());
}

void SkeletonRenderer::onLate() {
  if (auto* renderer = object().get<MeshRenderer>()) afterUpdate(*renderer);
}

std::shared_ptr<SkeletonTrack> SkeletonAnimation::setAnimation(int, std::string name, bool loops) {
  track_ = std::make_shared<SkeletonTrack>();
  track_->animation = std::move(name);
  track_->loop = loops;
  track_->mixDuration = data ? data->defaultMix : 0;
  return track_;
}

std::shared_ptr<SkeletonTrack> SkeletonAnimation::addAnimation(int track, std::string name, bool loops, float delay) {
  setAnimation(track, std::move(name), loops)->trackTime = -delay;
  return track_;
}

void SkeletonAnimation::update(float seconds) {
  if (track_) track_->trackTime += seconds * timeScale * track_->timeScale;
}

float SkeletonAnimation::lengthOf(std::string_view) const { return 0; }

void SkeletonAnimation::onUpdate() { update(deltaTime()); }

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
  c.save("switches", &SkeletonRenderer::switches).save("valid", &SkeletonRenderer::valid);
}

void SkeletonAnimation::describe(ClassOf<SkeletonAnimation>& c) {
  c.name("SkeletonAnimation").base<SkeletonRenderer>();
  c.open("loop", &SkeletonAnimation::loop).open("timeScale", &SkeletonAnimation::timeScale);
}

void SkeletonUtility::describe(ClassOf<SkeletonUtility>& c) { c.name("SkeletonUtility").base<Component>(); }

void SkeletonUtilityBone::describe(ClassOf<SkeletonUtilityBone>& c) {
  c.name("SkeletonUtilityBone").base<Component>();
  c.save("utility", &SkeletonUtilityBone::utility).save("boneName", &SkeletonUtilityBone::boneName);
  c.save("mode", &SkeletonUtilityBone::mode).save("position", &SkeletonUtilityBone::position);
  c.save("rotation", &SkeletonUtilityBone::rotation).save("scale", &SkeletonUtilityBone::scale);
  c.save("zPosition", &SkeletonUtilityBone::zPosition).save("valid", &SkeletonUtilityBone::valid);
}

}  // namespace platform
