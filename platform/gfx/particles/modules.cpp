/*
 * Works out where a particle starts, which way it flies and which picture of a texture it shows,
 * and registers the modules' fields by name. ShapeModule::sample() picks a point on the shape,
 * scales it, then bends the direction. It draws from the caller's RandomSequence, so the number
 * and order of its draws affect all later ones. TextureSheetModule::frame() derives its draws from
 * the particle's seed instead, so asking again gives the same picture.
 */
#include "platform/gfx/particles/modules.h"

#include <algorithm>
#include <cmath>

#include "platform/base/geometry.h"
#include "platform/base/rounding.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

float fraction(float v) { return v - std::floor(v); }

Vec3 randomDirection(RandomSequence& random) {
  // An even z and an even angle spread points evenly over the sphere. `side` is the circle's
  // radius at that height, 0.8 for z = 0.6; max() keeps rounding from handing sqrt a negative
  // number.
  const float z = random.nextFloat(-1, 1), angle = random.nextFloat(0, 360) * kDegreesToRadians;
  const float side = std::sqrt(std::max(0.0f, 1 - z * z));
  return {side * std::cos(angle), side * std::sin(angle), z};
}

// How far from the middle, evenly over what lies between the surface and the hollow inside.
float randomRadius(RandomSequence& random, float thickness, float dimensions) {
  // Space grows with a power of the radius, so the draw is even in that power and the root turns
  // it back. Thickness 0.5 in 3 dimensions draws from 0.125 to 1, which gives radii from 0.5 to 1.
  const float inner = std::pow(std::clamp(1 - thickness, 0.0f, 1.0f), dimensions);
  return std::pow(random.nextFloat(inner, 1), 1 / dimensions);
}

// An axis, the longer ones more often.
int randomAxis(RandomSequence& random, Vec3 weights) {
  // Weights 1, 2 and 1 make a line of length 4: a draw below 1 gives x, below 3 y, the rest z. If
  // all weights are 0, z is taken.
  float left = random.nextFloat() * (weights.x + weights.y + weights.z);
  for (int axis = 0; axis < 2; ++axis)
    if ((left -= weights[axis]) < 0) return axis;
  return 2;
}

// PingPong climbs in one round and returns in the next: 0.5 rounds give 0.5, 1 gives 1, 1.5 give
// 0.5 again. Random alone takes a number from the sequence.
float walked(ShapeWalk walk, float spread, RandomSequence& random, float rounds, float share) {
  float at = walk == ShapeWalk::Loop          ? fraction(rounds)
             : walk == ShapeWalk::PingPong    ? 1 - std::fabs(1 - 2 * fraction(rounds / 2))
             : walk == ShapeWalk::BurstSpread ? share
                                              : random.nextFloat();
  // Snaps to multiples of the spread: 0.3 with spread 0.25 becomes 0.25. With spread 0.4, place 1
  // would become 1.2, hence the limit.
  return spread > 0 ? std::min(1.0f, std::floor(at / spread + 0.5f) * spread) : at;
}

}  // namespace

void ShapeModule::sample(RandomSequence& random, float rounds, float share, Vec3& position, Vec3& direction) const {
  // Set before the test, since a disabled shape still has to give a start: the origin, towards +z.
  position = Vec3(0.0f);
  direction = {0, 0, 1};
  if (!enabled) return;
  const auto aroundArc = [&] {
    const float angle = walked(arcMode, arcSpread, random, rounds, share) * arc * kDegreesToRadians;
    return Vec3(std::cos(angle), std::sin(angle), 0);
  };
  switch (kind) {
    case ShapeKind::Sphere:
    case ShapeKind::Hemisphere:
      direction = randomDirection(random);
      if (kind == ShapeKind::Hemisphere) direction.z = std::fabs(direction.z);
      position = direction * radius * randomRadius(random, radiusThickness, 3);
      break;
    case ShapeKind::Cone:
    case ShapeKind::ConeVolume: {
      const Vec3 side = aroundArc();
      // The tilt grows from the axis outwards: at angle 25 and half the radius it is 12.5 degrees.
      const float out = randomRadius(random, radiusThickness, 2), tilt = angle * out * kDegreesToRadians;
      position = side * radius * out;
      direction = side * std::sin(tilt) + Vec3(0, 0, std::cos(tilt));
      // The length is measured along the particle's own slanted path, not along z.
      if (kind == ShapeKind::ConeVolume) position += direction * length * random.nextFloat();
      break;
    }
    case ShapeKind::Circle:
      direction = aroundArc();
      position = direction * radius * randomRadius(random, radiusThickness, 2);
      break;
    case ShapeKind::Edge:
      position.x = radius * (2 * walked(radiusMode, radiusSpread, random, rounds, share) - 1);
      direction = {0, 1, 0};
      break;
    case ShapeKind::Box:
    case ShapeKind::BoxShell:
    case ShapeKind::BoxEdge: {
      for (int i = 0; i < 3; ++i) position[i] = random.nextFloat(-0.5f, 0.5f);
      const auto toSide = [](float& v) { v = v < 0 ? -0.5f : 0.5f; };
      // Negative scales mirror the box, but weights must not be negative. For the shell they are
      // the areas of the faces: scale (1, 2, 3) gives x 6, y 3 and z 2. The sign already drawn
      // picks one of the two faces.
      const Vec3 s = glm::abs(scale);
      if (kind == ShapeKind::BoxShell) toSide(position[randomAxis(random, {s.y * s.z, s.x * s.z, s.x * s.y})]);
      if (kind == ShapeKind::BoxEdge) {
        // This axis keeps its drawn place; the other two go to a side, which leaves a point on an
        // edge.
        const int along = randomAxis(random, s);
        for (int i = 0; i < 3; ++i)
          if (i != along) toSide(position[i]);
      }
      break;
    }
  }
  position *= scale;

  // A blend can cancel out, as halfway between opposite directions; the old direction then stays.
  const auto turnTo = [&direction](Vec3 to, float amount) {
    if (const Vec3 turned = normalized(lerp(direction, to, amount)); turned != Vec3(0.0f)) direction = turned;
  };
  if (sphericalDirectionAmount > 0) turnTo(normalized(position), sphericalDirectionAmount);
  if (randomDirectionAmount > 0) turnTo(randomDirection(random), randomDirectionAmount);
}

float ShapeModule::walkSpeed(float t) const {
  const bool edge = kind == ShapeKind::Edge;
  // The same choice as in sample(): an edge walks by the radius settings, an arc by the arc ones.
  // Random and BurstSpread ignore `rounds`, so they have no speed.
  const ShapeWalk walk = edge ? radiusMode : arcMode;
  if (walk != ShapeWalk::Loop && walk != ShapeWalk::PingPong) return 0;
  return (edge ? radiusSpeed : arcSpeed).evaluate(t);
}

Rect TextureSheetModule::frame(float t, uint32_t seed) const {
  if (!enabled) return {0, 0, 1, 1};
  const int columns = std::max(tilesX, 1), rows = std::max(tilesY, 1);
  const int frames = kind == SheetKind::SingleRow ? columns : columns * rows;
  // The numbers 20 to 24 keep this particle's draws apart; using one twice would tie two
  // properties to the same luck.
  const float over = frameOverTime.evaluate(t, chance(seed, 20)) * float(cycleCount);
  const float turns = startFrame.evaluate(t, chance(seed, 21)) + over;
  // At the end of a round stands its last picture, not the next round's first.
  const float turn = turns > 0 && turns == std::floor(turns) ? 1 : fraction(turns);
  // The small addition lifts products that rounding left just below a whole frame. The clamp turns
  // a full round of 8 frames into frame 7.
  const int frame = std::clamp(floorToInt(turn * float(frames) + 1e-4f), 0, frames - 1);
  int row = frame / columns;
  if (kind == SheetKind::SingleRow)
    row =
        randomRow ? std::min(floorToInt(chance(seed, 22) * float(rows)), rows - 1) : std::clamp(rowIndex, 0, rows - 1);

  const float width = 1 / float(columns), height = 1 / float(rows);
  // Rows count from the top, y from the bottom: with 4 by 2 tiles, frame 5 is column 1 of row 1,
  // at x 0.25, y 0, width 0.25, height 0.5.
  Rect at{float(frame % columns) * width, 1 - float(row + 1) * height, width, height};
  // Mirroring starts at the far edge with a negative size: x 0.25, width 0.25 becomes x 0.5, width
  // -0.25. The flip in v builds on this result, so both can apply.
  if (flipU > 0 && chance(seed, 23) < flipU) at = {at.xMax(), at.y, -width, at.height};
  if (flipV > 0 && chance(seed, 24) < flipV) at = {at.x, at.yMax(), at.width, -height};
  return at;
}

// --- What is stored

void AxisCurves::describe(ClassOf<AxisCurves>& c) {
  c.name("ParticleSystem.AxisCurves").open("separate", &AxisCurves::separate);
  c.open("x", &AxisCurves::x).open("y", &AxisCurves::y).open("z", &AxisCurves::z);
}

void MainModule::describe(ClassOf<MainModule>& c) {
  using M = MainModule;
  c.name("ParticleSystem.Main");
  c.open("duration", &M::duration).open("loop", &M::loop).open("prewarm", &M::prewarm);
  c.open("startDelay", &M::startDelay).open("startLifetime", &M::startLifetime).open("startSpeed", &M::startSpeed);
  c.open("startSize", &M::startSize).open("startRotation", &M::startRotation).open("startColor", &M::startColor);
  c.open("gravityModifier", &M::gravityModifier).open("simulationSpace", &M::simulationSpace);
  c.open("simulationSpeed", &M::simulationSpeed).open("useUnscaledTime", &M::useUnscaledTime);
  c.open("scalingMode", &M::scalingMode).open("playOnAwake", &M::playOnAwake);
  c.open("emitterVelocityMode", &M::emitterVelocityMode).open("maxParticles", &M::maxParticles);
  c.open("useAutoRandomSeed", &M::useAutoRandomSeed).open("randomSeed", &M::randomSeed);
}

void Burst::describe(ClassOf<Burst>& c) {
  c.name("ParticleSystem.Burst").open("time", &Burst::time);
  c.open("minCount", &Burst::minCount).open("maxCount", &Burst::maxCount);
  c.open("cycleCount", &Burst::cycleCount).open("repeatInterval", &Burst::repeatInterval);
}

void EmissionModule::describe(ClassOf<EmissionModule>& c) {
  c.name("ParticleSystem.Emission").open("rateOverTime", &EmissionModule::rateOverTime);
  c.open("rateOverDistance", &EmissionModule::rateOverDistance).open("bursts", &EmissionModule::bursts);
}

void ShapeModule::describe(ClassOf<ShapeModule>& c) {
  using M = ShapeModule;
  // The registered name is independent of the member's: `kind` goes by shapeType here.
  c.name("ParticleSystem.Shape").open("enabled", &M::enabled).open("shapeType", &M::kind);
  c.open("radius", &M::radius).open("radiusThickness", &M::radiusThickness);
  c.open("angle", &M::angle).open("arc", &M::arc).open("length", &M::length);
  c.open("arcMode", &M::arcMode).open("arcSpeed", &M::arcSpeed).open("arcSpread", &M::arcSpread);
  c.open("radiusMode", &M::radiusMode).open("radiusSpeed", &M::radiusSpeed).open("radiusSpread", &M::radiusSpread);
  c.open("scale", &M::scale).open("alignToDirection", &M::alignToDirection);
  c.open("randomDirectionAmount", &M::randomDirectionAmount);
  c.open("sphericalDirectionAmount", &M::sphericalDirectionAmount);
}

void VelocityModule::describe(ClassOf<VelocityModule>& c) {
  using M = VelocityModule;
  c.name("ParticleSystem.VelocityOverLifetime").open("enabled", &M::enabled).open("space", &M::space);
  c.open("x", &M::x).open("y", &M::y).open("z", &M::z);
}

void LimitVelocityModule::describe(ClassOf<LimitVelocityModule>& c) {
  using M = LimitVelocityModule;
  c.name("ParticleSystem.LimitVelocityOverLifetime").open("enabled", &M::enabled);
  c.open("separateAxes", &M::separateAxes).open("limit", &M::limit).open("dampen", &M::dampen);
}

void ColorModule::describe(ClassOf<ColorModule>& c) {
  c.name("ParticleSystem.ColorOverLifetime");
  c.open("enabled", &ColorModule::enabled).open("color", &ColorModule::color);
}

void AxesModule::describe(ClassOf<AxesModule>& c) {
  c.name("ParticleSystem.AxesOverLifetime");
  c.open("enabled", &AxesModule::enabled).open("curves", &AxesModule::curves);
}

void TextureSheetModule::describe(ClassOf<TextureSheetModule>& c) {
  using M = TextureSheetModule;
  c.name("ParticleSystem.TextureSheetAnimation").open("enabled", &M::enabled);
  // `kind` is registered as animation here, and the tile counts as numTilesX and numTilesY.
  c.open("numTilesX", &M::tilesX).open("numTilesY", &M::tilesY).open("animation", &M::kind);
  c.open("useRandomRow", &M::randomRow).open("rowIndex", &M::rowIndex);
  c.open("frameOverTime", &M::frameOverTime).open("startFrame", &M::startFrame).open("cycleCount", &M::cycleCount);
  c.open("flipU", &M::flipU).open("flipV", &M::flipV);
}

}  // namespace platform
