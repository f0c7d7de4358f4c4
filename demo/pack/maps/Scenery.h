// Scenery: all that stands on a map, placed by hand or scattered, with the shapes of its models.
#pragma once

#include <map>

#include "demo/pack/PackJob.h"
#include "demo/pack/maps/MapSource.h"
#include "scene/blocks/SceneMergeBlock.h"

namespace client {

// A model or an effect, as far as a map needs to know it.
struct Prop {
  // What one renderer draws, in the model's own space.
  struct Part {
    StaticMeshData mesh;
    std::string texture;
    Vec4 color;
    bool twoTone = false, solid = true, first = false;  // drawn before others
  };
  const SourceRow* resource = nullptr;
  std::vector<Part> parts;
  Bounds bounds;
  std::optional<MapPatch> foot;  // what it covers where a figure would walk
  LightMapInfoCollection nodes;  // for those of its materials that show small lights
};

// One copy of it.
struct Standing : Placement {
  const Prop* prop = nullptr;
  Vec3 position;

  Mat4 matrix() const;
  Bounds bounds() const;
  // Whether a figure can't stand there, nor so near.
  bool covers(Vec2 place, float margin = 0) const;
  float reach() const;             // no place farther away is covered
  float glowAt(Vec2 place) const;  // the share of its glow that gets there
};

class Scenery {
 public:
  Scenery(PackJob& job, const MapSource& map);
  const std::vector<Standing>& all() const { return all_; }

 private:
  const Prop& prop(const std::string& name);
  void place(const Placement& one);
  void scatter(const MapSource::Scatter& rule);

  PackJob& job_;
  const MapSource& map_;
  std::map<std::string, Prop> props_;
  std::vector<Standing> all_;
  size_t byHand_ = 0;
};

}  // namespace client
