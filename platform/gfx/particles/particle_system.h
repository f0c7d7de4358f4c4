// ParticleSystem: emits particles and moves them. The ParticleRenderer beside it, which it brings along, draws them.
// Values may be changed at any time, also while it runs; those of a particle's birth count for the next ones.
#pragma once

#include <optional>
#include <vector>

#include "platform/gfx/particles/modules.h"
#include "platform/object/component.h"

namespace platform {

class ParticleRenderer;

struct Particle {
  Vec3 position, velocity;  // in the simulation space
  Vec3 rotation;            // radians
  float age = 0, lifetime = 0;
  Vec3 size;      // now
  Color32 color;  // now
  Vec4 custom;    // for shaders: ParticleRenderer::customStream
  uint32_t seed = 0;

  float remaining() const { return lifetime - age; }

 private:
  friend class ParticleSystem;
  Vec3 ownVelocity;  // without what the module adds
  Vec3 startSize;
  Color startColor;
};

// How a system emits, moves and paints them.
struct ParticleModules {
  MainModule main;
  EmissionModule emission;
  ShapeModule shape;
  VelocityModule velocityOverLifetime;
  LimitVelocityModule limitVelocityOverLifetime;
  ColorModule colorOverLifetime;
  AxesModule sizeOverLifetime, rotationOverLifetime;
  TextureSheetModule textureSheet;
};

class ParticleSystem final : public Component, public ParticleModules {
 public:
  // Each for the systems below it too, unless told otherwise. On inactive objects play() counts from the moment when
  // they become active.
  void play(bool below = true);   // goes on after a pause, else from the beginning; does nothing while it plays
  void pause(bool below = true);  // everything stands still
  void stop(bool below = true);   // emits no more; what is there lives on
  void clear(bool below = true);  // removes all particles

  // So many times as fast as it was made.
  void setSpeed(float times);

  bool playing() const { return emitting_ && !paused_; }  // emits, or will after its delay
  bool paused() const { return paused_; }
  bool alive() const { return emitting_ || !particles_.empty(); }
  float time() const { return time_; }  // since this round began; below 0 while it is delayed

  // In the order of their births. The list is the system's until the next frame; particles may be changed.
  std::vector<Particle>& particles() { return particles_; }
  const std::vector<Particle>& particles() const { return particles_; }

  ParticleRenderer& renderer();

  // From the simulation space to the world, and how much larger particles are there.
  Mat4 toWorld() const;
  Vec3 particleScale() const;
  Mat3 axes() const;  // the object's in the world, of length 1; mirrored like it
  // In the simulation space: around all positions, the largest size and the highest speed.
  struct Extent {
    Vec3 low, high;
    float size = 0, speed = 0;
  };
  const Extent& extent() const { return extent_; }

  // Lets this much of its time pass; every frame does it, before the late updates of other components.
  void advance(float seconds);

  void onEnabled() override;
  void onDisabled() override;
  void onLate() override;
  static void describe(ClassOf<ParticleSystem>& c);

 private:
  struct Frame;
  void begin();
  void run(Frame& frame, float seconds);
  void step(const Frame& frame, float seconds);
  void emit(const Frame& frame, float from, float seconds);
  void emitEvenly(const Frame& frame, float& carry, float amount, float seconds);
  bool emitOne(const Frame& frame, float age, float share);
  void move(Particle& p, const Frame& frame, float seconds) const;
  void refresh();
  float duration() const;
  template <class F>
  void eachSystem(bool below, F&& call);

  std::optional<float> ownSpeed_;
  std::vector<Particle> particles_;
  Extent extent_;
  RandomSequence random_;
  bool emitting_ = false, paused_ = false;
  bool fresh_ = false;                       // nothing has happened since begin()
  float time_ = 0;                           // of this round
  float carryTime_ = 0, carryDistance_ = 0;  // parts of particles that are still to come
  float rounds_ = 0;                         // of the shape's walk
  Vec3 place_;                               // in the world, when it last advanced
};

}  // namespace platform
