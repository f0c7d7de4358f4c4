/*
 * Checks the simulation of particles without drawing them: when they are born and die, where they
 * go, and how modules, scales, seeds and playback commands change that. Tables of cases do most of
 * the work; each case changes a plain system from add(), run() advances it in steps of a hundredth
 * of a second, and the particles are compared with values worked out by hand. Particles stand in
 * order of birth, the oldest first, and the tests rely on that. The later tests cover the frame
 * loop, cloning, and the curve and sheet helpers on their own.
 */
#include "platform/gfx/particles/particle_system.h"

#include <gtest/gtest.h>

#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/gfx/particles/particle_renderer.h"
#include "platform/object/clone.h"
#include "platform/object/phases.h"
#include "platform/registry/registry.h"

namespace platform {
namespace {

class ParticleSystemTest : public testing::Test {
 protected:
  ~ParticleSystemTest() override {
    // The world of objects outlives a single test, so each one has to leave it empty.
    destroyEverything();
    freeDeadMemory();
  }

  // One particle a tenth of a second that stays where it is for a second, and no randomness.
  static ParticleSystem& add(Transform* parent = nullptr) {
    SceneObject* object = SceneObject::make("effect");
    object->transform().setParent(parent, Transform::Keep::Local);
    ParticleSystem& s = object->add<ParticleSystem>();
    s.main.startLifetime = 1;
    s.main.startSpeed = 0;
    s.main.useAutoRandomSeed = false;
    s.shape.enabled = false;
    return s;
  }
  // Turned upwards, below something of this scale.
  static void hangBelow(Vec3 scale, ParticleSystem& s) {
    Transform& parent = SceneObject::make("parent")->transform();
    parent.setLocalScale(scale);
    s.transform().setParent(&parent, Transform::Keep::Local);
    // Forward is z, and this turn about x points it up along the parent's y axis.
    s.transform().setLocalEuler({-90, 0, 0});
  }
  static void run(ParticleSystem& s, float seconds) {
    // Adding 0.5 rounds to the nearest step; a product just below a whole number would otherwise
    // lose one. Zero seconds make no step at all.
    for (int i = 0; i < int(seconds * 100 + 0.5f); ++i) s.advance(0.01f);
  }
};

const Curve kRising = Curve::line(0, 0, 1, 1);

TEST_F(ParticleSystemTest, CountsAgesSizesAndColours) {
  // At ten a second the first particle is born at 0.1, not at 0. After 0.55 seconds there are
  // five, with ages from 0.45 down to 0.05. With at most 4 and a lifetime of 1.05, births stop at
  // 0.4 until the first dies at 1.15. The next comes on the regular beat at 1.2, and the births
  // missed in between are not made up for.
  const struct {
    const char* what;
    void (*set)(ParticleSystem&);
    float seconds;
    int count;
    float oldest, youngest;  // ages
    float size = 1;          // of the oldest
    Color32 color = {255, 255, 255, 255};
  } cases[] = {
      {"by time", [](ParticleSystem&) {}, 0.55f, 5, 0.45f, 0.05f},
      {"the old die", [](ParticleSystem&) {}, 3.05f, 10, 0.95f, 0.05f},
      {"after a delay", [](ParticleSystem& s) { s.main.startDelay = 0.3f; }, 0.55f, 2, 0.15f, 0.05f},
      {"one round", [](ParticleSystem& s) { s.main.loop = false, s.main.duration = 0.35f; }, 0.55f, 3, 0.45f, 0.25f},
      {"a rising rate",
       [](ParticleSystem& s) {
         s.main.duration = 1;
         // The rate climbs to 20 over a round of one second, so 10 * t * t particles are due by
         // time t: 9.8 at 0.99, which makes 9. The first comes at 0.316 and the ninth at 0.949,
         // hence ages 0.67 and 0.04.
         s.emission.rateOverTime = {20, kRising};
       },
       0.99f, 9, 0.67f, 0.04f},
      {"a limit", [](ParticleSystem& s) { s.main.maxParticles = 4; }, 0.75f, 4, 0.65f, 0.35f},
      {"a full system waits for room", [](ParticleSystem& s) { s.main.maxParticles = 4, s.main.startLifetime = 1.05f; },
       1.22f, 4, 1.02f, 0.02f},
      {"prewarmed", [](ParticleSystem& s) { s.main.prewarm = true, s.main.startDelay = 3; }, 0.05f, 10, 0.95f, 0.05f},
      {"a burst with cycles in each round",
       [](ParticleSystem& s) {
         s.main.duration = 0.5f;
         s.emission.rateOverTime = 0;
         // Three particles, twice in a round, 0.2 apart: at 0.1 and 0.3, then at 0.6 in the second
         // round. That makes 9 after 0.65 seconds.
         s.emission.bursts = {{0.1f, 3, 3, 2, 0.2f}};
       },
       0.65f, 9, 0.55f, 0.05f},
      {"an endless burst",
       [](ParticleSystem& s) {
         s.emission.rateOverTime = 0;
         // A cycle count of 0 means without end: pairs at 0, 0.25, 0.5 and 0.75 make 8.
         s.emission.bursts = {{0, 2, 2, 0, 0.25f}};
       },
       0.8f, 8, 0.8f, 0.05f},
      {"sizes and colours over lifetime",
       [](ParticleSystem& s) {
         s.main.startSize.x = 4;
         s.main.startColor = Color{1, 1, 0, 1};
         // The oldest is 0.5 old, halfway through its life: 4 * 0.5 * 0.5 = 1.
         s.sizeOverLifetime = {true, {false, {0.5f, kRising}}};
         // Halfway between red and cyan is grey, and the alpha keys give 0.5. Multiplied with the
         // yellow start colour this makes 128, 128, 0, 128. The alpha of 0 in the colour keys has
         // no say.
         s.colorOverLifetime = {true, Gradient({{0, {1, 0, 0, 0}}, {1, {0, 1, 1, 0}}}, {{0, 1}, {1, 0}})};
       },
       0.6f,
       6,
       0.5f,
       0,
       1,
       {128, 128, 0, 128}},
      {"start values follow the round",
       [](ParticleSystem& s) {
         s.main.duration = 1;
         // Start curves are read at the time of birth within the round: the oldest was born at
         // 0.1, so its size is 10 * 0.1 = 1 and its grey 0.1 * 255, about 26.
         s.main.startSize.x = {10, kRising};
         s.main.startColor = Gradient({{0, Color::black()}, {1, Color::white()}}, {});
       },
       0.25f,
       2,
       0.15f,
       0.05f,
       1,
       {26, 26, 26, 255}},
      {"useless values",
       [](ParticleSystem& s) {
         s.main.duration = 0;
         s.main.startLifetime = 0;
         s.emission.rateOverTime = INFINITY;
         // Times that are no number, reversed and huge counts, and negative intervals must neither
         // hang the system nor leave a particle behind.
         s.emission.bursts = {{NAN, 9, -9, 0, 0}, {0, INT32_MAX, INT32_MIN, 0, -1}, {-1e30f, 1, 1, 0, 0}};
       },
       0.02f, 0, 0, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    ParticleSystem& s = add();
    c.set(s);
    run(s, c.seconds);
    const auto& all = s.particles();
    EXPECT_EQ(int(all.size()), c.count);
    // front() and back() must not be called on an empty list.
    if (all.empty()) continue;
    // Births and ages may be off by one step of 0.01, plus a little for rounding.
    EXPECT_NEAR(all.front().age, c.oldest, 0.011f);
    EXPECT_NEAR(all.back().age, c.youngest, 0.011f);
    EXPECT_NEAR(all.front().size.x, c.size, 0.05f);
    const Color32 is = all.front().color;
    EXPECT_NEAR(is.r, c.color.r, 3);
    EXPECT_NEAR(is.g, c.color.g, 3);
    EXPECT_NEAR(is.b, c.color.b, 3);
    EXPECT_NEAR(is.a, c.color.a, 3);
  }
}

TEST_F(ParticleSystemTest, PlacesAndSpeeds) {
  // One particle is born at time 0, lives for 1.5 seconds and is looked at after one. Its place is
  // then its speed as a distance, and falling gives 9.81 / 2 = 4.9.
  const struct {
    const char* what;
    void (*set)(ParticleSystem&);
    Vec3 place, velocity, rotation = Vec3(0.0f);  // in the world, after a second
  } cases[] = {
      {"forwards", [](ParticleSystem& s) { s.main.startSpeed = 2; }, {0, 0, 2}, {0, 0, 2}},
      {"with the object's turn and size",
       [](ParticleSystem& s) {
         s.main.startSpeed = 2;
         s.transform().setEuler({0, 90, 0});
         // The turn sends z to the world's x, and the scale along z triples the way: 2 * 3 = 6.
         s.transform().setLocalScale({1, 1, 3});
       },
       {6, 0, 0},
       {6, 0, 0}},
      {"the same in the world",
       [](ParticleSystem& s) {
         // The particle now holds world values, but the object's turn and scale still act on it at
         // birth, so the results are the same.
         s.main.simulationSpace = ParticleSpace::World;
         s.main.startSpeed = 2;
         s.transform().setEuler({0, 90, 0});
         s.transform().setLocalScale({1, 1, 3});
       },
       {6, 0, 0},
       {6, 0, 0}},
      {"falling",
       [](ParticleSystem& s) {
         s.main.gravityModifier = 1;
         // The object lies on its side, yet gravity keeps to the world's down.
         s.transform().setEuler({0, 0, 90});
       },
       {0, -4.9f, 0},
       {0, -9.81f, 0}},
      {"upwards below something mirrored",
       [](ParticleSystem& s) {
         // In this mode the parent's scale has no part in the movement, so the mirrored parent
         // changes nothing.
         s.main.scalingMode = ParticleScaling::Local;
         s.main.startSpeed = 2;
         hangBelow({1, 1, -1}, s);
       },
       {0, 2, 0},
       {0, 2, 0}},
      {"upwards below something flat",
       [](ParticleSystem& s) {
         s.main.scalingMode = ParticleScaling::Local;
         s.main.startSpeed = 2;
         // Scale 0 along the parent's y would flatten the way up to nothing, and such a matrix has
         // no inverse. The particle must still rise at full speed.
         hangBelow({1, 0, 1}, s);
       },
       {0, 2, 0},
       {0, 2, 0}},
      {"falling below something mirrored",
       [](ParticleSystem& s) {
         s.main.gravityModifier = 1;
         hangBelow({1, 1, -1}, s);
       },
       {0, -4.9f, 0},
       {0, -9.81f, 0}},
      {"carried by a module, in the world",
       [](ParticleSystem& s) {
         // The curve runs over the lifetime of 1.5. After one second it stands at 2/3, so the
         // speed along x is 6 * 2/3 = 4 and the way so far 2. The space is the world's, so the
         // object's turn must not show.
         s.velocityOverLifetime = {true, ParticleSpace::World, {6, kRising}, 0, 1};
         s.transform().setEuler({0, 90, 0});
       },
       {2, 0, 1},
       {4, 0, 1}},
      {"limited",
       [](ParticleSystem& s) {
         s.main.startSpeed = 9;
         // With full damping the speed drops from 9 to the limit of 3 at once.
         s.limitVelocityOverLifetime = {true, false, 3, 1};
       },
       {0, 0, 3},
       {0, 0, 3}},
      {"braked",
       [](ParticleSystem& s) {
         s.main.startSpeed = 9;
         // With a limit of 0 all of the speed is excess, and a twentieth of it goes thirty times a
         // second: 9 * 0.95^30 = 1.93. The loss belongs to time and not to steps; a hundred steps
         // of 0.95 would leave almost nothing.
         s.limitVelocityOverLifetime = {true, false, 0, 0.05f};
       },
       {0, 0, 4.6f},
       {0, 0, 1.93f}},
      {"turning",
       [](ParticleSystem& s) {
         s.main.startRotation.z = 1;
         // With separate axes off, only the last value counts: 1 + 2 * 1 = 3 about z. The 7s must
         // not show.
         s.rotationOverLifetime = {true, {false, 7, 7, 2}};
       },
       {},
       {},
       {0, 0, 3}},
      {"turning about all axes",
       [](ParticleSystem& s) {
         s.rotationOverLifetime = {true, {true, 1, 2, 3}};
       },
       {},
       {},
       {1, 2, 3}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    ParticleSystem& s = add();
    s.main.startLifetime = 1.5f;
    s.emission.rateOverTime = 0;
    s.emission.bursts = {{0, 1, 1}};
    c.set(s);
    run(s, 1);
    ASSERT_EQ(s.particles().size(), 1u);
    const Particle& p = s.particles()[0];
    // Mat3 drops the translation, which a velocity must not get.
    const Vec3 place = transformPoint(s.toWorld(), p.position), velocity = Mat3(s.toWorld()) * p.velocity;
    for (int i = 0; i < 3; ++i) {
      EXPECT_NEAR(place[i], c.place[i], 0.06f) << "place " << i;
      EXPECT_NEAR(velocity[i], c.velocity[i], 0.06f) << "velocity " << i;
      EXPECT_NEAR(p.rotation[i], c.rotation[i], 0.01f) << "rotation " << i;
    }
  }
}

TEST_F(ParticleSystemTest, WhatFallsGoesDownHoweverItIsMirrored) {
  for (int axes = 0; axes < 8; ++axes)
    for (const ParticleSpace space : {ParticleSpace::Local, ParticleSpace::World})
      for (const bool itself : {true, false}) {
        SCOPED_TRACE("axes " + std::to_string(axes) + " space " + std::to_string(int(space)) +
                     (itself ? " of its own scale" : " of its parent's"));
        // The three bits of axes choose which axes are mirrored, so the loop goes through all
        // eight combinations.
        const Vec3 scale(axes & 1 ? -1 : 1, axes & 2 ? -1 : 1, axes & 4 ? -1 : 1);
        ParticleSystem& s = add();
        s.main.simulationSpace = space;
        s.main.gravityModifier = 1;
        hangBelow(itself ? Vec3(1) : scale, s);
        // Replaces the plain turn from hangBelow() with a crooked one, so that no axis lines up
        // with gravity by chance.
        s.transform().setLocalEuler({-90, 30, 20});
        if (itself) s.transform().setLocalScale(scale);
        run(s, 0.5f);
        ASSERT_FALSE(s.particles().empty());
        const Vec3 velocity = Mat3(s.toWorld()) * s.particles()[0].velocity;
        // Falling from rest, the speed is 9.81 times the age. The oldest was born at 0.1 and is
        // 0.4 old, so it falls at about 3.9.
        EXPECT_LT(glm::distance(velocity, {0, -9.81f * s.particles()[0].age, 0}), 0.06f);
      }
}

TEST_F(ParticleSystemTest, ShapesEmitWhereTheySay) {
  // A direction at most 30 degrees off the axis leans sideways by up to sin 30 = 0.5, while its z
  // stays between cos 30 = 0.866 and 1.
  const float tip = std::sin(30 * kDegreesToRadians);
  const struct {
    const char* what;
    ShapeModule shape;
    // The boxes are compared from both sides: samples may not leave them and must also come close
    // to each face. For the edges of a box, a direction from the centre is steepest at the middle
    // of an edge, where (1, 1, 0) has the length 1.414 and each part is 0.707.
    Vec3 low, high;             // around all places
    Vec3 towards, towardsHigh;  // around all directions
  } cases[] = {
      {"sphere", {.kind = ShapeKind::Sphere, .radius = 2}, Vec3(-2), Vec3(2), Vec3(-1), Vec3(1)},
      {"hemisphere", {.kind = ShapeKind::Hemisphere, .radius = 2}, {-2, -2, 0}, Vec3(2), {-1, -1, 0}, Vec3(1)},
      {"cone", {.kind = ShapeKind::Cone, .angle = 30}, {-1, -1, 0}, {1, 1, 0}, {-tip, -tip, 0.866f}, {tip, tip, 1}},
      {"cone's volume",
       {.kind = ShapeKind::ConeVolume, .angle = 0, .length = 3},
       {-1, -1, 0},
       {1, 1, 3},
       {0, 0, 1},
       {0, 0, 1}},
      {"quarter of a circle",
       {.kind = ShapeKind::Circle, .radius = 2, .radiusThickness = 0, .arc = 90},
       {0, 0, 0},
       {2, 2, 0},
       {0, 0, 0},
       {1, 1, 0}},
      {"edge", {.kind = ShapeKind::Edge, .radius = 2}, {-2, 0, 0}, {2, 0, 0}, {0, 1, 0}, {0, 1, 0}},
      {"box", {.kind = ShapeKind::Box, .scale = {2, 4, 6}}, {-1, -2, -3}, {1, 2, 3}, {0, 0, 1}, {0, 0, 1}},
      {"flat box's shell",
       {.kind = ShapeKind::BoxShell, .scale = {2, 0, 6}},
       {-1, 0, -3},
       {1, 0, 3},
       {0, 0, 1},
       {0, 0, 1}},
      {"box's edges, outwards",
       {.kind = ShapeKind::BoxEdge, .scale = Vec3(2), .sphericalDirectionAmount = 1},
       Vec3(-1),
       Vec3(1),
       Vec3(-0.707f),
       Vec3(0.707f)},
      {"in any direction",
       {.kind = ShapeKind::Edge, .radius = 0, .randomDirectionAmount = 1},
       {},
       {},
       Vec3(-1),
       Vec3(1)},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    // A fixed seed, so that a case can't pass on one run and fail on the next.
    RandomSequence random{7};
    // Each range starts inside out, so the first sample replaces both ends.
    Vec3 low(99), high(-99), towards(99), towardsHigh(-99), place, direction;
    for (int i = 0; i < 3000; ++i) {
      c.shape.sample(random, 0, 0, place, direction);
      low = glm::min(low, place), high = glm::max(high, place);
      towards = glm::min(towards, direction), towardsHigh = glm::max(towardsHigh, direction);
      EXPECT_NEAR(glm::length(direction), 1, 1e-4f);
      if (c.shape.kind == ShapeKind::BoxEdge) {
        const Vec3 away = glm::abs(place);
        // A point on an edge has two coordinates exactly on the faces at 1 or -1, and a corner has
        // three. The third is free.
        EXPECT_GE((away.x == 1) + (away.y == 1) + (away.z == 1), 2);
      }
    }
    for (int i = 0; i < 3; ++i) {
      EXPECT_NEAR(low[i], c.low[i], 0.1f) << i;
      EXPECT_NEAR(high[i], c.high[i], 0.1f) << i;
      EXPECT_NEAR(towards[i], c.towards[i], 0.05f) << i;
      EXPECT_NEAR(towardsHigh[i], c.towardsHigh[i], 0.05f) << i;
    }
  }
}

TEST_F(ParticleSystemTest, WalksAlongAnEdge) {
  const struct {
    const char* what;
    ShapeWalk walk;
    float spread;
    // The edge runs from -1 to 1. At speed 3 the walk covers 0.6 of it between bursts, so it
    // stands at 0, 0.6, 1.2 and 1.8. A loop wraps these to 0, 0.6, 0.2 and 0.8; going back and
    // forth folds them to 0, 0.6, 0.8 and 0.2. Twice the share minus 1 is the place. A spread of
    // 0.5 moves each share to the nearest half. A burst of four takes quarters and never reaches
    // the far end.
    std::vector<float> places;  // of four bursts of one, or of one of four
  } cases[] = {
      {"loop", ShapeWalk::Loop, 0, {-1, 0.2f, -0.6f, 0.6f}},
      {"there and back", ShapeWalk::PingPong, 0, {-1, 0.2f, 0.6f, -0.6f}},
      {"in steps", ShapeWalk::PingPong, 0.5f, {-1, 0, 1, -1}},
      {"a burst", ShapeWalk::BurstSpread, 0, {-1, -0.5f, 0, 0.5f}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    ParticleSystem& s = add();
    // A whole new module, which also undoes the enabled = false from add().
    s.shape = {.kind = ShapeKind::Edge, .radiusMode = c.walk, .radiusSpeed = 3, .radiusSpread = c.spread};
    s.emission.rateOverTime = 0;
    s.emission.bursts = {{0, 1, 1, 4, 0.2f}};
    if (c.walk == ShapeWalk::BurstSpread) s.emission.bursts = {{0, 4, 4}};
    run(s, 0.7f);
    ASSERT_EQ(s.particles().size(), 4u);
    for (size_t i = 0; i < 4; ++i) EXPECT_NEAR(s.particles()[i].position.x, c.places[i], 0.02f) << i;
  }
}

TEST_F(ParticleSystemTest, ATrailFollowsTheWay) {
  ParticleSystem& s = add();
  // In the world's space the particles stay behind when the object moves on.
  s.main.simulationSpace = ParticleSpace::World;
  s.emission.rateOverTime = 0;
  s.emission.rateOverDistance = 2;
  // Moving from the origin to 100 before the first advance() must not count as a way, or 200
  // particles would be due.
  s.transform().setPosition({100, 0, 0});
  s.advance(0.1f);
  EXPECT_TRUE(s.particles().empty()) << "its first place is no way";
  s.transform().setPosition({103, 0, 0});
  s.advance(0.1f);
  ASSERT_EQ(s.particles().size(), 6u);
  // Three units at two particles a unit make six, spread along the way from 100.5 to 103 and not
  // heaped up where the object ended.
  for (size_t i = 0; i < 6; ++i) EXPECT_NEAR(s.particles()[i].position.x, 100.5f + float(i) / 2, 0.01f) << i;
}

TEST_F(ParticleSystemTest, TheSameSeedGivesTheSamePicture) {
  // Each call builds a new system, so equal places can come from the seed alone.
  const auto places = [](uint32_t seed) {
    ParticleSystem& s = add();
    s.shape = {.kind = ShapeKind::Sphere};
    s.main.startSpeed = {1, 3};
    s.main.randomSeed = seed;
    run(s, 0.5f);
    std::vector<Vec3> out;
    for (const Particle& p : s.particles()) out.push_back(p.position);
    return out;
  };
  EXPECT_EQ(places(5), places(5));
  EXPECT_NE(places(5), places(6));
}

TEST_F(ParticleSystemTest, PlayPauseStopClear) {
  ParticleSystem& top = add();
  ParticleSystem& below = add(&top.transform());
  const auto counts = [&](float seconds) {
    // Each system is advanced on its own; what they share is the effect of play(), pause(), stop()
    // and clear() on those below.
    run(top, seconds);
    run(below, seconds);
    return std::pair(top.particles().size(), below.particles().size());
  };
  using Pair = std::pair<size_t, size_t>;
  EXPECT_EQ(counts(0.25f), Pair(2, 2));
  top.pause();
  EXPECT_EQ(counts(0.5f), Pair(2, 2));
  // Without the children only the top one goes on, from 0.25 to 0.45, and gets two more. The lower
  // one stays paused.
  top.play(false);
  EXPECT_EQ(counts(0.2f), Pair(4, 2)) << "it went on where it was";
  top.stop();
  // Stopping ends the births, but those alive live on.
  EXPECT_EQ(counts(0.2f), Pair(4, 2));
  top.play();
  // The clock is back at 0, so the first new one is due only after 0.1 seconds.
  EXPECT_EQ(counts(0.05f), Pair(4, 2)) << "from the beginning";
  top.clear();
  EXPECT_EQ(counts(0), Pair(0, 0));
  EXPECT_TRUE(below.playing());

  // A short one that has ended.
  top.main.loop = false;
  // Nine seconds outlast both the round and the last particle, so the system has ended by itself.
  EXPECT_EQ(counts(9).first, 0u);
  EXPECT_FALSE(top.alive());
  top.play();
  EXPECT_EQ(counts(0.15f).first, 1u);

  below.main.playOnAwake = false;
  below.stop();
  below.object().setActive(false);
  // Switching the object off also takes away the particles that were still alive.
  EXPECT_TRUE(below.particles().empty());
  below.object().setActive(true);
  EXPECT_FALSE(below.playing());
  below.object().setActive(false);
  // play() on the parent reaches the inactive child, which remembers it and starts once it is
  // active, although playOnAwake is off.
  top.play();
  below.object().setActive(true);
  EXPECT_EQ(counts(0.15f).second, 1u) << "it was told to play while it was inactive";
}

TEST_F(ParticleSystemTest, FramesAdvanceItBeforeOtherLateUpdates) {
  class Reader : public Component {
   public:
    size_t seen = 0;
    void onLate() override { seen = object().get<ParticleSystem>()->particles().size(); }
    static void describe(ClassOf<Reader>& c) { c.name("Reader").base<Component>(); }
  };
  SceneObject* object = SceneObject::make("effect");
  // The reader joins the object before the system does. In order of joining it would see last
  // frame's particles.
  Reader& reader = object->add<Reader>();
  ParticleSystem& s = object->add<ParticleSystem>();
  s.emission.rateOverTime = 10;
  s.main.simulationSpeed = 2;
  setManualStep(0.11);
  for (size_t frame = 1; frame <= 4; ++frame) {
    beginFrameTime();
    runLatePhase();
    // Each step of 0.11 counts double, so 2.2 particles are due a frame: 2, 4, 6 and 8 whole ones
    // after four frames.
    EXPECT_EQ(reader.seen, frame * 2);
  }
  // The manual step isn't part of any object, so the fixture's cleanup would not take it back.
  setManualStep(0);
}

TEST_F(ParticleSystemTest, ClonesCarryEveryModuleAndStartByThemselves) {
  ParticleSystem& master = add();
  master.object().setActive(false);
  master.main.duration = 7;
  // A range, a curve and a constant on separate axes, so that each kind of value has to survive
  // the copy.
  master.main.startSize = {true, {1, 2}, {3, kRising}, 4};
  master.emission.bursts = {{0.25f, 1, 2, 3, 0.5f}};
  master.shape.kind = ShapeKind::BoxEdge;
  master.colorOverLifetime = {true, Gradient({{0.5f, Color::black()}}, {}, Gradient::Mode::Fixed)};
  master.textureSheet.tilesX = 4;
  master.renderer().lengthScale = 5;
  // The copy must start although its master was paused: settings are carried over, the state of
  // playing is not.
  master.pause();

  SceneObject* copy = clone(master.object());
  copy->setActive(true);
  ParticleSystem& s = *copy->get<ParticleSystem>();
  EXPECT_EQ(s.main.duration, 7);
  EXPECT_EQ(s.main.startSize, master.main.startSize);
  EXPECT_EQ(s.emission.bursts, master.emission.bursts);
  EXPECT_EQ(s.shape.kind, ShapeKind::BoxEdge);
  EXPECT_EQ(s.colorOverLifetime.color, master.colorOverLifetime.color);
  EXPECT_EQ(s.textureSheet.tilesX, 4);
  // The system brings a renderer with it, and copying must not add a second one.
  EXPECT_EQ(copy->getAll<ParticleRenderer>().size(), 1u);
  EXPECT_EQ(s.renderer().lengthScale, 5);
  EXPECT_TRUE(s.playing());
  EXPECT_FALSE(master.playing());
}

TEST_F(ParticleSystemTest, ScaleOfValues) {
  MinMaxCurve constants(2, 4), curve(3, kRising), one(5), inwards(-5, 0);
  // The scale of a range is its larger end. Setting it to 8 doubles both ends, so their ratio
  // stays.
  EXPECT_EQ(constants.scale(), 4);
  constants.setScale(8);
  EXPECT_EQ(constants, MinMaxCurve(4, 8));
  EXPECT_EQ(curve.scale(), 3);
  curve.setScale(6);
  EXPECT_EQ(curve.evaluate(0.5f), 3);
  one.setScale(0);
  // After 0 there is no ratio left to stretch by, so the constant takes the new scale directly.
  one.setScale(2);
  EXPECT_EQ(one, MinMaxCurve(2));
  // The larger end is 0 already, so nothing changes; a ratio of 0 / 0 would have spoiled the -5.
  inwards.setScale(0);
  EXPECT_EQ(inwards, MinMaxCurve(-5, 0));
}

TEST_F(ParticleSystemTest, PicturesOfASheet) {
  const struct {
    const char* what;
    TextureSheetModule sheet;
    float t;
    // Tiles count from the top left, while y runs upwards, so the first of two rows starts at 0.5.
    // With eight tiles, 0.5 gives tile 4, the first of the lower row. At 1 the result stays on
    // tile 7 instead of running past the end. Two cycles at 0.75 make 1.5 rounds, which is tile 4
    // again. A mirrored tile starts at its right side and has a negative width.
    Rect at;
  } cases[] = {
      {"off", {}, 0.5f, {0, 0, 1, 1}},
      {"first", {.enabled = true, .tilesX = 4, .tilesY = 2}, 0, {0, 0.5f, 0.25f, 0.5f}},
      {"in the middle", {.enabled = true, .tilesX = 4, .tilesY = 2}, 0.5f, {0, 0, 0.25f, 0.5f}},
      {"last", {.enabled = true, .tilesX = 4, .tilesY = 2}, 1, {0.75f, 0, 0.25f, 0.5f}},
      {"twice", {.enabled = true, .tilesX = 4, .tilesY = 2, .cycleCount = 2}, 0.75f, {0, 0, 0.25f, 0.5f}},
      {"from the second on",
       {.enabled = true, .tilesX = 4, .frameOverTime = 0, .startFrame = 0.25f},
       0.9f,
       {0.25f, 0, 0.25f, 1}},
      {"a row",
       {.enabled = true, .tilesX = 2, .tilesY = 4, .kind = SheetKind::SingleRow, .randomRow = false, .rowIndex = 1},
       0.5f,
       {0.5f, 0.5f, 0.5f, 0.25f}},
      {"mirrored", {.enabled = true, .tilesX = 2, .flipU = 1}, 0, {0.5f, 0, -0.5f, 1}},
  };
  for (const auto& c : cases) {
    const Rect at = c.sheet.frame(c.t, 1);
    EXPECT_EQ(at, c.at) << c.what << ": " << at.x << " " << at.y << " " << at.width << " " << at.height;
  }
}

}  // namespace
}  // namespace platform
