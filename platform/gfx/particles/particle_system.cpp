/*
 * Steps a particle effect through time. onLate() calls advance(), which notes the object's place
 * and scale in a Frame; run() cuts the time into short steps, and each step() ages, moves and
 * drops particles before emit() adds new ones. begin() only raises flags: the seed, the clock and
 * the carries are set by the first advance() after it. Births draw from the sequence random_,
 * while what varies during a life comes from the particle's own seed. refresh() comes last, since
 * it works out the sizes, colors and extent that the renderer reads.
 */
#include "platform/gfx/particles/particle_system.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/quaternion.hpp>

#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/base/rounding.h"
#include "platform/gfx/particles/particle_renderer.h"
#include "platform/object/clone.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

constexpr float kLongestStep = 1.0f / 30;
constexpr float kMostAtOnce = 10, kMostWarmUp = 60;  // seconds; what files ask beyond would only hold up the game
constexpr float kMostBirths = 1e5f;                  // in one step
constexpr float kGravity = 9.81f;

// Where a particle's luck counts.
enum Luck : uint32_t { Gravity, Drift, Limit = Drift + 3, Colors, Sizes, Turns = Sizes + 3 };

// The random part comes from the particle's seed and a number for the purpose, not from random_,
// so every step asks with the same pair.
float valueFor(uint32_t seed, const MinMaxCurve& curve, float t, uint32_t luck) {
  return curve.mode == MinMaxCurve::Mode::Constant ? curve.constantMax : curve.evaluate(t, chance(seed, luck));
}

// Uses up luck, luck + 1 and luck + 2, which is why the enum leaves gaps: Drift has 1 to 3, Limit
// 4, Colors 5, Sizes 6 to 8, and Turns starts at 9.
Vec3 sizeFor(uint32_t seed, const AxisCurves& curves, float t, uint32_t luck) {
  const float x = valueFor(seed, curves.x, t, luck);
  if (!curves.separate) return Vec3(x);
  return {x, valueFor(seed, curves.y, t, luck + 1), valueFor(seed, curves.z, t, luck + 2)};
}

Vec3 turnFor(uint32_t seed, const AxisCurves& curves, float t, uint32_t luck) {
  const float z = valueFor(seed, curves.z, t, luck + 2);
  if (!curves.separate) return {0, 0, z};
  return {valueFor(seed, curves.x, t, luck), valueFor(seed, curves.y, t, luck + 1), z};
}

// `speed` after it has lost its share of what is above the limit.
float damped(float speed, float limit, float kept) {
  if (std::fabs(speed) <= limit) return speed;
  return std::copysign(std::max(limit, std::fabs(speed) * kept), speed);
}

// 1, or -1 where the scale mirrors. That of something flat may be a little below 0.
Vec3 sidesOf(Vec3 scale) {
  const auto side = [](float along) { return along < -1e-5f ? -1.0f : 1.0f; };
  return {side(scale.x), side(scale.y), side(scale.z)};
}

}  // namespace

// The system's place during one advance.
struct ParticleSystem::Frame {
  Mat3 fromLocal{1.0f}, fromWorld{1.0f};  // directions into the simulation space
  Vec3 origin{0.0f};                      // there
  Vec3 shapeScale{1.0f};
  Vec3 moved{0.0f};    // of the origin, in the simulation space
  float distance = 0;  // in the world
  float total = 1;     // seconds of this advance
  float later = 0;     // how many of them follow the current step
};

// --- Playing

template <class F>
void ParticleSystem::eachSystem(bool below, F&& call) {
  if (!below || !hasObject()) return call(*this);
  call(*this);
  for (ParticleSystem* system : object().getAllInChildren<ParticleSystem>(true))
    if (system != this) call(*system);
}

void ParticleSystem::begin() {
  emitting_ = fresh_ = true;
  paused_ = false;
}

void ParticleSystem::play(bool below) {
  eachSystem(below, [](ParticleSystem& s) {
    // A system that was stopped and then paused goes on with the particles it has left, without
    // emitting. One that was only stopped begins anew, and its old particles live on beside the
    // new.
    const bool goesOn = s.emitting_ || (s.paused_ && !s.particles_.empty());
    s.paused_ = false;
    if (!goesOn) s.begin();
  });
}

void ParticleSystem::pause(bool below) {
  eachSystem(below, [](ParticleSystem& s) { s.paused_ = true; });
}

void ParticleSystem::stop(bool below) {
  eachSystem(below, [](ParticleSystem& s) { s.emitting_ = s.paused_ = false; });
}

void ParticleSystem::clear(bool below) {
  eachSystem(below, [](ParticleSystem& s) { s.particles_.clear(); });
}

void ParticleSystem::onEnabled() {
  renderer();
  if (main.playOnAwake || emitting_) begin();
}

void ParticleSystem::onDisabled() { particles_.clear(); }

void ParticleSystem::onLate() {
  advance((main.useUnscaledTime ? unscaledDeltaTime() : deltaTime()) * main.simulationSpeed);
}

void ParticleSystem::setSpeed(float times) {
  // Remembered at the first call, so that calls don't pile up: a system made with 1.5 runs at 3
  // after setSpeed(2), however often that is called.
  if (!ownSpeed_) ownSpeed_ = main.simulationSpeed;
  main.simulationSpeed = *ownSpeed_ * times;
}

ParticleRenderer& ParticleSystem::renderer() { return object().findOrAdd<ParticleRenderer>(); }

// --- Space

// Whatever its size counts from, it is mirrored like its object.
Vec3 ParticleSystem::particleScale() const {
  const Vec3 scale = transform().worldScale();
  switch (main.scalingMode) {
    case ParticleScaling::Local:
      return glm::abs(transform().localScale()) * sidesOf(scale);
    case ParticleScaling::Shape:
      return sidesOf(scale);
    default:
      return scale;
  }
}

Mat3 ParticleSystem::axes() const {
  const Mat3 turn = glm::mat3_cast(transform().rotation());
  const Vec3 sides = sidesOf(transform().worldScale());
  return {turn[0] * sides.x, turn[1] * sides.y, turn[2] * sides.z};
}

Mat4 ParticleSystem::toWorld() const {
  if (main.simulationSpace == ParticleSpace::World) return Mat4(1.0f);
  return transformMatrix(transform().position(), transform().rotation(), particleScale());
}

// --- Time

// Files may say 0.
float ParticleSystem::duration() const { return main.duration > 0.01f ? main.duration : 0.01f; }

void ParticleSystem::advance(float seconds) {
  if (paused_ || !alive() || !(seconds >= 0)) return;
  const Transform& at = transform();
  if (fresh_) place_ = at.position();

  Frame frame;
  const Mat3 turn = glm::mat3_cast(at.rotation());
  const Vec3 scale = particleScale(), way = at.position() - place_;
  place_ = at.position();
  if (main.scalingMode == ParticleScaling::Shape) frame.shapeScale = glm::abs(at.worldScale());
  if (main.simulationSpace == ParticleSpace::World) {
    frame.fromLocal = Mat3(turn[0] * scale.x, turn[1] * scale.y, turn[2] * scale.z);
    frame.fromWorld = Mat3(std::fabs(scale.y));  // an effect of twice the size looks the same, also as it falls
    frame.origin = at.position();
    frame.moved = way;
  } else {
    // These axes are of length 1 and at right angles, so the transpose is the inverse. The scale
    // is left to toWorld().
    frame.fromWorld = glm::transpose(axes());
  }

  if (fresh_) {
    fresh_ = false;
    random_.state = main.useAutoRandomSeed ? uint64_t(randomInt(0, INT32_MAX)) : main.randomSeed;
    carryTime_ = carryDistance_ = rounds_ = time_ = 0;
    // Runs up to one round ahead, without the start delay. frame.distance is still 0 here, so this
    // brings no births by distance.
    if (main.prewarm && main.loop)
      run(frame, std::min(duration(), kMostWarmUp));
    else
      time_ = -std::max(0.0f, main.startDelay.evaluate(0, random_.nextFloat()));
  }
  frame.distance = glm::length(way);
  run(frame, std::min(seconds, kMostAtOnce));
  refresh();
}

void ParticleSystem::run(Frame& frame, float seconds) {
  frame.total = std::max(seconds, 1e-6f);
  while (seconds > 0 && alive()) {
    // 0.05 seconds become a step of 0.033 and one of 0.017. The floor in duration() matters here:
    // a looping round of no length would give steps of 0 seconds, and the loop would not end.
    float now = std::min(seconds, kLongestStep);
    // No step crosses the beginning or the end of a round.
    if (emitting_) now = std::clamp(time_ < 0 ? -time_ : duration() - time_, 0.0f, now);
    seconds -= now;
    frame.later = seconds;
    step(frame, now);
  }
}

void ParticleSystem::step(const Frame& frame, float seconds) {
  size_t kept = 0;
  for (Particle& p : particles_) {
    p.age += seconds;
    if (!(p.age < p.lifetime)) continue;
    move(p, frame, seconds);
    Particle& place = particles_[kept++];
    if (&place != &p) place = p;
  }
  particles_.resize(kept);

  if (!emitting_) return;
  const float from = time_;
  time_ += seconds;
  // Comes after the others have moved, since emitOne() moves its particle itself, and after time_
  // has gone on, since births are counted back from the step's end.
  if (from >= 0) emit(frame, from, seconds);
  if (time_ < duration()) return;
  time_ = 0;
  emitting_ = main.loop;
}

// --- Births

void ParticleSystem::emit(const Frame& frame, float from, float seconds) {
  const float t = from / duration();
  rounds_ += shape.walkSpeed(t) * seconds;
  const auto amount = [&](const MinMaxCurve& rate) { return rate.evaluate(t, random_.nextFloat()); };
  emitEvenly(frame, carryTime_, amount(emission.rateOverTime) * seconds, seconds);
  // The way is shared out by time: of 3 units in an advance of 0.06 seconds, a step of 0.02
  // seconds gets 1.
  emitEvenly(frame, carryDistance_, amount(emission.rateOverDistance) * frame.distance * seconds / frame.total,
             seconds);

  for (const Burst& burst : emission.bursts) {
    const float interval = std::max(burst.repeatInterval, 0.01f), first = std::max(0.0f, burst.time);
    // Begins near the step instead of at the first cycle. With first 0, interval 0.5 and from 1.2
    // it starts at cycle 2, skips its time of 1.0 and looks at 1.5 next.
    for (int cycle = std::max(0, floorToInt((from - first) / interval));
         burst.cycleCount <= 0 || cycle < burst.cycleCount; ++cycle) {
      const float at = first + float(cycle) * interval;
      // A step owns the times from its beginning up to, but not including, its end, so a burst on
      // the border of two steps fires once.
      if (!(at < time_)) break;
      if (at < from) continue;
      // Both ends count: 10 to 12 gives more = 2, and a random number times 3 is cut to 0, 1 or 2.
      // The min covers a random number of exactly 1.
      const int more = std::max(0, burst.maxCount - burst.minCount);
      const int count = burst.minCount + std::min(more, floorToInt(random_.nextFloat() * float(more + 1)));
      for (int i = 0; i < std::min(count, int(kMostBirths)); ++i)
        if (!emitOne(frame, time_ - at, float(i) / float(count))) break;
    }
  }
}

// `amount` particles spread over the step; what is less than one waits for the next.
void ParticleSystem::emitEvenly(const Frame& frame, float& carry, float amount, float seconds) {
  if (!(amount > 0)) return;
  // A carry of 0.4 and an amount of 2 over 0.03 seconds make 2.4: two particles, 0.021 and 0.006
  // seconds old at the step's end, with 0.4 left to carry.
  carry = std::min(carry + amount, kMostBirths);
  while (carry >= 1) {
    carry -= 1;
    // Without room the backlog is dropped, so it doesn't burst out once others have died.
    if (!emitOne(frame, std::min(1.0f, carry / amount) * seconds, 0)) carry = 0;
  }
}

// A particle that was born `age` seconds before the step's end. False when there is no room for another one.
bool ParticleSystem::emitOne(const Frame& frame, float age, float share) {
  if (particles_.size() >= size_t(std::max(0, main.maxParticles))) return false;
  Particle p;
  p.seed = random_.next();
  const float t = std::max(0.0f, time_ - age) / duration();
  const auto value = [&](const MinMaxCurve& curve) { return curve.evaluate(t, random_.nextFloat()); };

  p.lifetime = value(main.startLifetime);
  if (!(age < p.lifetime)) return true;
  Vec3 direction;
  shape.sample(random_, rounds_ - shape.walkSpeed(t) * age, share, p.position, direction);
  // Born where the object was at that moment. If it moved 2 units in an advance of 0.04 seconds, a
  // particle born 0.01 seconds before the end starts a quarter of the way, 0.5 units, behind the
  // present place.
  p.position = frame.origin + frame.fromLocal * (frame.shapeScale * p.position) -
               frame.moved * ((frame.later + age) / frame.total);
  p.ownVelocity = frame.fromLocal * (direction * value(main.startSpeed));
  const uint32_t luck = random_.next();
  p.startSize = sizeFor(luck, main.startSize, t, 0);
  p.rotation = turnFor(luck, main.startRotation, t, 3);
  if (shape.enabled && shape.alignToDirection) p.rotation += eulerFromQuat(lookRotation(direction)) * kDegreesToRadians;
  p.startColor = main.startColor.evaluate(t, random_.nextFloat());
  // Set before move(), which reads the age; the move then carries the particle from its birth to
  // the step's end.
  p.age = age;
  move(p, frame, age);
  particles_.push_back(p);
  return true;
}

// --- Lives

void ParticleSystem::move(Particle& p, const Frame& frame, float seconds) const {
  const float t = p.age / p.lifetime;
  if (const float g = valueFor(p.seed, main.gravityModifier, std::max(0.0f, time_) / duration(), Gravity); g != 0)
    p.ownVelocity -= frame.fromWorld[1] * (kGravity * g * seconds);

  Vec3 drift(0.0f);
  if (const VelocityModule& v = velocityOverLifetime; v.enabled) {
    drift = {valueFor(p.seed, v.x, t, Drift), valueFor(p.seed, v.y, t, Drift + 1), valueFor(p.seed, v.z, t, Drift + 2)};
    drift = (v.space == ParticleSpace::World ? frame.fromWorld : frame.fromLocal) * drift;
  }
  // drift stays out of ownVelocity; added there, it would build up with every step.
  p.velocity = p.ownVelocity + drift;

  if (const LimitVelocityModule& l = limitVelocityOverLifetime; l.enabled) {
    const float limit = std::max(0.0f, valueFor(p.seed, l.limit, t, Limit));
    const float speed = glm::length(p.velocity);
    if (speed > limit) {
      // dampen is the share lost in 1/30 second, whatever the step: 0.2 over 1/60 second keeps 0.8
      // to the power of 0.5 = 0.894, and two such steps keep 0.8.
      const float kept = std::pow(std::clamp(1 - l.dampen, 0.0f, 1.0f), 30 * seconds);
      if (l.separateAxes)
        for (int i = 0; i < 3; ++i) p.velocity[i] = damped(p.velocity[i], limit, kept);
      else
        p.velocity *= damped(speed, limit, kept) / speed;
      // Without this the loss would be forgotten at the next step, which makes velocity anew from
      // ownVelocity.
      p.ownVelocity = p.velocity - drift;
    }
  }
  p.position += p.velocity * seconds;
  if (rotationOverLifetime.enabled) p.rotation += turnFor(p.seed, rotationOverLifetime.curves, t, Turns) * seconds;
}

// What others see of the particles between two advances.
void ParticleSystem::refresh() {
  extent_ = {};
  if (particles_.empty()) return;
  // Starts from a particle and not from 0, or the box would also take in the origin.
  extent_.low = extent_.high = particles_[0].position;
  float fastest = 0;
  for (Particle& p : particles_) {
    const float t = p.age / p.lifetime;
    p.size = p.startSize;
    if (sizeOverLifetime.enabled) p.size *= sizeFor(p.seed, sizeOverLifetime.curves, t, Sizes);
    Color c = p.startColor;
    if (colorOverLifetime.enabled) {
      const Color by = colorOverLifetime.color.evaluate(t, chance(p.seed, Colors));
      c = {c.r * by.r, c.g * by.g, c.b * by.b, c.a * by.a};
    }
    p.color = toBytes(c);
    extent_.low = glm::min(extent_.low, p.position);
    extent_.high = glm::max(extent_.high, p.position);
    extent_.size = std::max({extent_.size, std::fabs(p.size.x), std::fabs(p.size.y), std::fabs(p.size.z)});
    fastest = std::max(fastest, glm::dot(p.velocity, p.velocity));
  }
  extent_.speed = std::sqrt(fastest);
}

void ParticleSystem::describe(ClassOf<ParticleSystem>& c) {
  using S = ParticleSystem;
  c.name("ParticleSystem").base<Component>().order(-100);  // other late updates see what will be drawn
  c.open("main", &S::main).open("emission", &S::emission).open("shape", &S::shape);
  c.open("velocityOverLifetime", &S::velocityOverLifetime);
  c.open("limitVelocityOverLifetime", &S::limitVelocityOverLifetime);
  c.open("colorOverLifetime", &S::colorOverLifetime).open("sizeOverLifetime", &S::sizeOverLifetime);
  c.open("rotationOverLifetime", &S::rotationOverLifetime).open("textureSheetAnimation", &S::textureSheet);
  // A copy takes over the speed already multiplied, so it needs ownSpeed_ too: a speed of 3 made
  // from 1.5 would otherwise become 6 at the copy's own setSpeed(2).
  copiesKnow(c, &S::ownSpeed_);
}

}  // namespace platform
