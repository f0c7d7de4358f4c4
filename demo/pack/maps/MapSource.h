// MapSource: what the folder of a map says. The content's README explains it for those who make maps.
//
// Places are (x, z) in units from the map's corner; turns are degrees, clockwise from above. Every picture covers the
// whole map, with +z at its top.
#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/image.h"
#include "platform/base/math.h"
#include "scene/blocks/PlantBlockData.h"
#include "scene/blocks/TriggerBlocks.h"

namespace client {

// A picture of a map; one that isn't there is 0 everywhere.
class MapPicture {
 public:
  MapPicture() = default;
  MapPicture(const std::string& file, Vec2 mapSize);

  const Picture& picture() const { return picture_; }
  // A channel of the pixel that covers the place, 0 to 255.
  int cell(Vec2 place, int channel = 0) const;
  // The first channel between the pixels, of which the outer ones lie on the map's edges.
  float smooth(Vec2 place) const;
  int pixel(int x, int y, int channel) const;  // outside: the nearest one

 private:
  Picture picture_;
  Vec2 mapSize_{1, 1};
};

// Throws when one of these files is missing and another is called nearly so: a map can do without them, so that slip
// would show in nothing but the map.
void CheckPictures(const std::string& folder, const std::set<std::string>& known);

// A rectangle on the ground.
struct MapPatch {
  Vec2 at, size{1, 1};
  float turn = 0;

  Vec2 toMap(Vec2 fromMiddle) const;
  bool contains(Vec2 place) const;
};

// How a model stands on the map.
struct PropStyle {
  std::string model;   // or an effect
  int32_t merge = -1;  // an eMergeKind
  bool far = false;
  int32_t quality = 0;
  float lift = 0;               // above the ground
  std::optional<float> block;   // a radius; none: what it covers near the ground
  Color glow = Color::black();  // what it sheds on the ground
  float glowRange = 0;
};

struct Placement : PropStyle {
  std::string name;
  Vec2 at;
  float turn = 0, size = 1;
};

struct MapSource {
  static constexpr int kTile = 16;  // the ground comes and goes in squares of this side
  static constexpr float kCell = 0.5f;
  static constexpr float kLevel = 0.1f;  // ground that is off the floor by more is scenery

  // Throws SourceError.
  explicit MapSource(const std::string& folder);

  const std::string folder;
  int32_t id = 0;
  glm::ivec2 size{64, 64};
  Vec2 start;
  bool shadows = true;

  struct {
    float fov = 40, far = 120, pitch = 35, turn = 0;
  } camera;
  struct {
    Color color = Color::black();  // also what lies behind everything when there is no sky
    float from = 0, to = 0;
  } fog;
  std::string sky;  // a material
  struct {
    Color sun = {0.5f, 0.5f, 0.5f, 1}, shade = {0.5f, 0.5f, 0.5f, 1};  // level ground in the sun has their sum
    float turn = 0, pitch = 45;                                        // where the sun stands
    int32_t pixels = 512;                                              // of the lightmap's side
  } light;
  struct {
    Color color = Color::white();
    float range = 0, strength = 1;
  } headLight;

  // --- The ground

  std::vector<std::string> grounds;  // up to four textures
  float groundRepeat = 4;            // units
  struct Water {
    std::string material;
    float level = -0.3f;
  };
  std::optional<Water> water;
  std::vector<DetailPrototypeVx> grasses;
  int32_t grassDistance = 40;
  float wind = 0.1f;
  MapPicture heights, weights, areas, grass, blocks;

  float heightAt(Vec2 place) const;
  Vec3 towardsSun() const;
  glm::ivec2 tiles() const { return (size + kTile - 1) / kTile; }

  // --- What stands on it

  struct Scatter : PropStyle {
    std::string where;  // a picture: the brighter, the likelier
    int32_t channel = 0, count = 0, seed = 1;
    Vec2 sizes{1, 1};
    float apart = 1;  // from all that stands already
  };
  struct Trigger : MapPatch {
    std::string entity;
    EventTriggerObject action;
  };
  struct Door : MapPatch {
    int32_t id = 0;
  };
  std::vector<Placement> entities;
  std::vector<Scatter> scatters;
  std::vector<Trigger> triggers;
  std::vector<Door> doors;
  std::vector<MapPatch> walls;
  std::vector<std::vector<Vec2>> roads;  // they meet where they have a place in common
  std::vector<std::shared_ptr<InteractiveItem>> interactives;
};

}  // namespace client
