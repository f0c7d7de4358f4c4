// What a particle system is made of: plain records, a module each. Stored files hold the numbers of the enumerations,
// so a number never changes its meaning.
#pragma once

#include <vector>

#include "platform/base/random.h"
#include "platform/gfx/particles/min_max.h"

namespace platform {

// Where positions and speeds count: in the system's own space, which takes its particles along, or in the world.
enum class ParticleSpace : int32_t { Local = 0, World = 1 };
// Whose scale makes particles larger: the object's with all above it, its own alone, or none. Shape: the emitter alone
// grows.
enum class ParticleScaling : int32_t { Hierarchy = 0, Local = 1, Shape = 2 };
// Objects have no bodies here: both mean how the transform moves.
enum class EmitterVelocity : int32_t { Transform = 0, Body = 1 };
enum class ShapeKind : int32_t {
  Sphere = 0,
  Hemisphere = 2,
  Cone = 4,  // from its base
  Box = 5,
  ConeVolume = 8,
  Circle = 10,
  Edge = 12,
  BoxShell = 15,
  BoxEdge = 16,
};
// How the places along an arc or an edge follow one another. BurstSpread: a burst fills it evenly.
enum class ShapeWalk : int32_t { Random = 0, Loop = 1, PingPong = 2, BurstSpread = 3 };
enum class SheetKind : int32_t { Whole = 0, SingleRow = 1 };
enum class ParticleRenderMode : int32_t {
  Billboard = 0,
  Stretched = 1,   // along its flight
  Horizontal = 2,  // flat on the ground
  Vertical = 3,    // upright, turned to the camera
  Mesh = 4,
  None = 5,
};
// What billboards and meshes face: along the camera's view, the world's axes, the system's, the eye, their flight.
enum class ParticleAlignment : int32_t { View = 0, World = 1, Local = 2, Facing = 3, Velocity = 4 };
// Who is drawn first; None: as they were born.
enum class ParticleSort : int32_t { None = 0, Distance = 1, OldestInFront = 2, YoungestInFront = 3 };

// Unless separate, sizes take x for every axis, and rotations turn about z alone.
struct AxisCurves {
  bool separate = false;
  MinMaxCurve x, y, z;
  bool operator==(const AxisCurves&) const = default;
  static void describe(ClassOf<AxisCurves>& c);
};

// Start values are taken at the system's time / duration, everything "over lifetime" at a particle's age / lifetime.
struct MainModule {
  float duration = 5;  // seconds
  bool loop = true;
  bool prewarm = false;  // a loop begins as if one duration had passed
  MinMaxCurve startDelay, startLifetime = 5, startSpeed = 5;
  AxisCurves startSize{false, 1, 1, 1};
  AxisCurves startRotation;  // radians
  MinMaxGradient startColor;
  MinMaxCurve gravityModifier;  // of 9.81 downwards
  ParticleSpace simulationSpace = ParticleSpace::Local;
  float simulationSpeed = 1;
  bool useUnscaledTime = false;
  ParticleScaling scalingMode = ParticleScaling::Hierarchy;
  bool playOnAwake = true;  // whenever it is switched on
  EmitterVelocity emitterVelocityMode = EmitterVelocity::Transform;
  int32_t maxParticles = 1000;
  bool useAutoRandomSeed = true;
  uint32_t randomSeed = 0;  // otherwise
  static void describe(ClassOf<MainModule>& c);
};

struct Burst {
  float time = 0;
  int32_t minCount = 30, maxCount = 30;
  int32_t cycleCount = 1;  // 0: for ever
  float repeatInterval = 0.01f;
  bool operator==(const Burst&) const = default;
  static void describe(ClassOf<Burst>& c);
};

struct EmissionModule {
  MinMaxCurve rateOverTime = 10;  // a second
  MinMaxCurve rateOverDistance;   // a unit moved
  std::vector<Burst> bursts;
  static void describe(ClassOf<EmissionModule>& c);
};

// Where particles begin and fly to. +z is the way of cones, boxes and of a system without shape; circles lie in xy, an
// edge along x shoots to y.
struct ShapeModule {
  bool enabled = true;
  ShapeKind kind = ShapeKind::Cone;
  float radius = 1;
  float radiusThickness = 1;    // 0: from the surface only
  float angle = 25, arc = 360;  // degrees
  float length = 5;             // of a cone's volume
  ShapeWalk arcMode = ShapeWalk::Random, radiusMode = ShapeWalk::Random;
  MinMaxCurve arcSpeed = 1, radiusSpeed = 1;  // rounds a second
  float arcSpread = 0, radiusSpread = 0;      // keeps steps of this share between the places; 0: anywhere
  Vec3 scale{1, 1, 1};
  bool alignToDirection = false;  // turns particles the way they fly
  float randomDirectionAmount = 0, sphericalDirectionAmount = 0;

  // A place and a direction of unit length. `rounds` is how far a walk has come, `share` the place within a burst.
  void sample(RandomSequence& random, float rounds, float share, Vec3& position, Vec3& direction) const;
  // How the walk goes on, rounds a second; 0 for those that don't.
  float walkSpeed(float t) const;
  static void describe(ClassOf<ShapeModule>& c);
};

struct VelocityModule {
  bool enabled = false;
  ParticleSpace space = ParticleSpace::Local;
  MinMaxCurve x, y, z;
  static void describe(ClassOf<VelocityModule>& c);
};

// Above the limit, speed loses the share `dampen` every 1/30 s.
struct LimitVelocityModule {
  bool enabled = false;
  bool separateAxes = false;  // the limit holds for each
  MinMaxCurve limit = 1;
  float dampen = 1;
  static void describe(ClassOf<LimitVelocityModule>& c);
};

struct ColorModule {
  bool enabled = false;
  MinMaxGradient color;
  static void describe(ClassOf<ColorModule>& c);
};

// Sizes are multiplied, rotations go on in radians a second.
struct AxesModule {
  bool enabled = false;
  AxisCurves curves;
  static void describe(ClassOf<AxesModule>& c);
};

// Pictures in a texture, counted in rows from the top left.
struct TextureSheetModule {
  bool enabled = false;
  int32_t tilesX = 1, tilesY = 1;
  SheetKind kind = SheetKind::Whole;
  bool randomRow = true;  // of a single row
  int32_t rowIndex = 0;
  MinMaxCurve frameOverTime{1, Curve::line(0, 0, 1, 1)}, startFrame;  // shares of all frames
  int32_t cycleCount = 1;
  float flipU = 0, flipV = 0;  // the share of particles that are mirrored

  // The part of the texture at this age; a particle's seed stands for its luck.
  Rect frame(float t, uint32_t seed) const;
  static void describe(ClassOf<TextureSheetModule>& c);
};

// A particle's luck in one of its properties: the same at every age.
inline float chance(uint32_t seed, uint32_t property) {
  return RandomSequence{uint64_t(property) << 32 | seed}.nextFloat();
}

}  // namespace platform
