/*
 * Makes tracks that let clips drive one property of a renderer's material. addMaterialTracks()
 * puts materialTrack() among the track sources; that one answers for renderer classes and names
 * with the prefix, and nullptr otherwise. The track keeps the property's id, so no name is looked
 * up while it plays.
 */
#include "platform/gfx/anim/material_track.h"

#include <algorithm>

#include "platform/gfx/render/renderer.h"
#include "platform/registry/channel.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

class MaterialTrack : public Track {
 public:
  MaterialTrack(std::string_view property, int parts) : Track(parts), property_(propertyId(property)) {}
  void read(const Object& on, float* values) const override {
    // Reading goes through the shared material; only write() asks for the renderer's own.
    const Material* material = static_cast<const Renderer&>(on).sharedMaterial();
    const Vec4 v = material ? material->getVector(property_) : Vec4(0.0f);
    std::copy_n(&v.x, parts, values);
  }
  void write(Object& on, const float* v) const override {
    Material* material = static_cast<Renderer&>(on).material();
    if (!material) return;
    if (parts == 1)
      material->setFloat(property_, v[0]);
    else
      material->setVector(property_, {v[0], v[1], v[2], v[3]});
  }

 private:
  int property_;
};

std::unique_ptr<Track> materialTrack(const ClassInfo& on, std::string_view property, bool whole) {
  constexpr std::string_view prefix = "material.";
  if (!on.isA(classOf<Renderer>()) || !property.starts_with(prefix)) return nullptr;
  return std::make_unique<MaterialTrack>(property.substr(prefix.size()), whole ? 1 : 4);
}

}  // namespace

void addMaterialTracks() {
  // The static's initialiser runs once, so further calls add no second source.
  static const bool added = (addTrackSource(bind<&materialTrack>()), true);
  (void)added;
}

}  // namespace platform
