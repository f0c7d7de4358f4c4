/*
 * Plays clips on a small figure and checks where its bone is after each frame. The first test runs
 * a table of cases, each a list of frames that share one Animation, so a frame starts from what
 * the ones before it left. The others cover rotations, events, targets that don't exist, clips
 * that switch off their own player, and copies. All of them build on Stage, whose frame() lets
 * time pass and runs the given act within it.
 */
#include "platform/base/geometry.h"
#include "tests/platform/gfx/anim/stage.h"

namespace platform {

namespace {

using Act = void (*)(Animation&);

// An act comes too late for its own frame's time. {1, play walk, 0} leaves walk at its start, and
// the 0.25 s of the next frame bring it to 10 * 0.25 = 2.5.
struct Step {
  float seconds;  // the frame's length
  Act act;        // within it, after the clips have moved
  float x;        // of the bone at its end
};
struct Case {
  const char* what;
  std::vector<Step> steps;
};

// Has no captures and so turns into the plain function pointer that Act is.
constexpr Act nothing = [](Animation&) {};

// Joins the figure and bone of Stage with the table, so each case begins with a fresh figure.
class AnimationTest : public Stage, public testing::WithParamInterface<Case> {};

}  // namespace

// walk 0 to 10 in 1 s, hit 100 in 1 s, stand 20 to 40 in 2 s again and again, sway the same there and back.
TEST_P(AnimationTest, MovesTheBone) {
  auto& animation = figure.add<Animation>();
  animation.addClip(clip("walk", 0, 10, 1));
  animation.addClip(clip("hit", 100, 100, 1));
  animation.addClip(clip("stand", 20, 40, 2, WrapMode::Loop));
  animation.addClip(clip("sway", 20, 40, 2, WrapMode::PingPong));
  int number = 0;
  for (const Step& step : GetParam().steps) {
    frame(step.seconds, [&] { step.act(animation); });
    // Times and weights add up in floats, hence the tolerance.
    EXPECT_NEAR(x(), step.x, 1e-3) << "in frame " << number;
    ++number;
  }
}

// The wanted numbers follow from the clips. At 1.5 s stand is at 20 + 20 * 1.5 / 2 = 35. At 2.5 s
// it has wrapped to 0.5 s and gives 25, and 200 s more are whole rounds. sway turns back instead:
// 2.5 s mirrors to 1.5 s and gives 35 again. In a fade over 0.4 s the new clip weighs 0.25 after
// 0.1 s, which mixes hit at 100 and stand at 21. A queued fade of 0.5 s starts when hit has 0.5 s
// left, so both end together.
INSTANTIATE_TEST_SUITE_P(
    Clips, AnimationTest,
    testing::ValuesIn(std::vector<Case>{
        {"PlaysOnceAndKeepsItsLastPose",
         {{1, [](Animation& a) { a.play("walk"); }, 0},
          {0.25f, nothing, 2.5f},
          {0.5f, [](Animation& a) { EXPECT_TRUE(a.isPlaying("walk")); }, 7.5f},
          {0.5f, [](Animation& a) { EXPECT_FALSE(a.isPlaying()); }, 10},
          {1, [](Animation& a) { EXPECT_EQ(a.state("walk")->time, 0); }, 10}}},
        {"PlayingWhatPlaysGoesOn",
         {{1, [](Animation& a) { a.play("walk"); }, 0},
          {0.5f, [](Animation& a) { a.play("walk"); }, 5},
          {0.25f, nothing, 7.5f}}},
        {"Loops",
         {{1, [](Animation& a) { a.play("stand"); }, 20}, {1.5f, nothing, 35}, {1, nothing, 25}, {200, nothing, 25}}},
        {"GoesThereAndBack",
         {{1, [](Animation& a) { a.play("sway"); }, 20}, {1.5f, nothing, 35}, {1, nothing, 35}, {1, nothing, 25}}},
        {"SpeedFreezesAndTurns",
         {{1, [](Animation& a) { a.play("walk"); }, 0},
          {0.5f, [](Animation& a) { a.state("walk")->speed = 0; }, 5},
          {0.4f, [](Animation& a) { a.state("walk")->speed = -2; }, 5},
          {0.2f, nothing, 1},
          {0.2f, [](Animation& a) { EXPECT_FALSE(a.isPlaying()); }, 0}}},
        {"BackwardsFromTheEnd",
         {{1, [](Animation& a) { a.state("walk")->speed = -1, a.play("walk"); }, 10}, {0.25f, nothing, 7.5f}}},
        {"FadesOver",
         {{1, [](Animation& a) { a.play("hit"); }, 100},
          {0.25f, [](Animation& a) { a.crossFade("stand", 0.4f); }, 100},
          {0.1f, [](Animation& a) { EXPECT_FALSE(a.isPlaying("hit")); }, 100 * 0.75f + 21 * 0.25f},
          {0.1f, nothing, 100 * 0.5f + 22 * 0.5f},
          {0.2f, [](Animation& a) { EXPECT_FALSE(a.state("hit")->enabled); }, 24}}},
        {"FadesOverFromTheLastPoseOfWhatHasEnded",
         {{1, [](Animation& a) { a.play("walk"); }, 0},
          {1, [](Animation& a) { EXPECT_FALSE(a.isPlaying()); a.crossFade("stand", 0.4f); }, 10},
          {0.1f, nothing, 10 * 0.75f + 21 * 0.25f},
          {0.3f, [](Animation& a) { EXPECT_FALSE(a.state("walk")->enabled); }, 24}}},
        {"ACycleThatIsLeftHoldsItsPose",
         {{1, [](Animation& a) { a.play("stand"); }, 20},
          {0.5f, [](Animation& a) { a.crossFade("hit", 0.4f); }, 25},
          {0.2f, nothing, 25 * 0.5f + 100 * 0.5f}}},
        {"FadesInFromNothingWithTheWholePose",
         {{1, [](Animation& a) { a.crossFade("stand", 0.4f); }, 20}, {0.1f, nothing, 21}}},
        {"QueuesOneAfterTheOther",
         {{1,
           [](Animation& a) { a.playQueued("walk"), a.playQueued("hit"), a.playQueued("walk"), a.playQueued("stand"); },
           0},
          {0.75f, nothing, 7.5f},
          {0.25f, nothing, 100},
          {1, nothing, 0},
          {0.5f, nothing, 5},
          {0.5f, nothing, 20},
          {1, nothing, 30}}},
        {"QueuedFadeEndsWithTheClipBefore",
         {{1, [](Animation& a) { a.play("hit"), a.crossFadeQueued("stand", 0.5f); }, 100},
          {0.5f, nothing, 100},
          {0.25f, nothing, 100 * 0.5f + 22.5f * 0.5f},
          {0.25f, nothing, 25}}},
        {"QueuedNowStartsAnewAndEndsTheQueue",
         {{1, [](Animation& a) { a.play("walk"), a.playQueued("hit"); }, 0},
          {0.5f, [](Animation& a) { a.playQueued("walk", QueueMode::Now, StopMode::All); }, 0},
          {1, nothing, 10},
          {0.1f, [](Animation& a) { EXPECT_FALSE(a.isPlaying()); }, 10}}},
        {"HigherLayersWinAndLeaveTheRest",
         {{1, [](Animation& a) { a.state("hit")->layer = 1, a.play("stand"), a.play("hit"); }, 100},
          {0.5f, [](Animation& a) { a.state("hit")->weight = 0.25f, a.sample(); }, 100 * 0.25f + 25 * 0.75f},
          {0.5f, nothing, 100 * 0.25f + 30 * 0.75f},
          {0.5f, nothing, 35}}},
        {"AddsToOthers",
         {{1,
           [](Animation& a) {
             // The layer of its own keeps walk and stand from stopping each other. After 0.5 s
             // stand gives 25, and walk adds its 5 on top.
             a.state("walk")->blendMode = BlendMode::Additive, a.state("walk")->layer = 1;
             a.play("stand"), a.play("walk");
           },
           20},
          {0.5f, nothing, 25 + 5}}},
        {"SteppedByHandWhileSwitchedOff",
         {{1,
           [](Animation& a) {
             // While the component is off, frames don't move the bone. sample() sets the pose at
             // once, and 0.3 of the clip's length gives 3.
             a.setEnabled(false), a.play("walk"), a.state("walk")->setNormalizedTime(0.3f), a.sample();
           },
           3},
          {1,
           [](Animation& a) {
             // Still playing although the component is off and a frame of one second has passed:
             // its time stood still, so the walk hasn't reached its end.
             EXPECT_TRUE(a.isPlaying("walk"));
             // Exactly the clip's length, which must give the last pose and not an empty one.
             a.state("walk")->time = 1;
             a.sample();
           },
           10},
          {1, [](Animation& a) { a.stop(), a.state("hit")->clip->sample(a.object(), 0.1f); }, 100}}},
        {"OffAndOnBeginsAnew",
         {{1, [](Animation& a) { a.setDefaultClip(a.state("stand")->clip.get()), a.play("walk"); }, 0},
          {0.5f, [](Animation& a) { a.object().setActive(false), a.object().setActive(true); }, 20},
          {0.5f, [](Animation& a) { a.playAutomatically = false, a.setEnabled(false), a.setEnabled(true); }, 25},
          {0.5f, [](Animation& a) { EXPECT_FALSE(a.isPlaying()); }, 25}}},
    }),
    [](const auto& info) { return std::string(info.param.what); });

class ClipTest : public Stage {};

TEST_F(ClipTest, EulerCurvesTurnInTheEnginesOrder) {
  // The turn about z comes first, then x, then y. With 90 degrees about x and y, the z axis goes
  // to (0, -1, 0), where the turn about y leaves it. In the other order it would end at (1, 0, 0).
  const struct {
    Vec3 degrees, axis, becomes;
  } cases[] = {
      {{90, 90, 0}, {0, 0, 1}, {0, -1, 0}}, {{90, 90, 0}, {0, 1, 0}, {1, 0, 0}}, {{0, 90, 90}, {1, 0, 0}, {0, 1, 0}}};
  for (const auto& c : cases) {
    auto& turn = *create<AnimationClip>();
    for (int i = 0; i < 3; ++i)
      turn.bind("", "Transform", std::string("localEuler.") + "xyz"[i], Curve::constant(c.degrees[i]));
    // Sets the pose straight from the clip, without an Animation. The empty path used above means
    // the figure itself.
    turn.sample(figure, 0);
    const Vec3 is = figure.transform().rotation() * c.axis;
    EXPECT_LT(glm::length(is - c.becomes), 1e-5f) << is.x << " " << is.y << " " << is.z;
  }
}

TEST_F(ClipTest, RotationsFadeTheShortWay) {
  const Quat turned = quatFromAxis(90, Vec3(0, 1, 0));
  const auto holding = [](const char* name, Quat q) {
    auto* c = create<AnimationClip>();
    c->setName(name);
    // Each curve holds its value for ten seconds, so neither clip ends during the fade.
    for (int i = 0; i < 4; ++i)
      c->bind("bone", "Transform", std::string("m_LocalRotation.") + "xyzw"[i],
              Curve::line(0, (&q.x)[i], 10, (&q.x)[i]));
    return c;
  };
  auto& animation = figure.add<Animation>();
  animation.addClip(*holding("straight", Quat(1, 0, 0, 0)));
  // Opposite signs on all four parts mean the same rotation, but a plain mix with them goes the
  // long way round: halfway it would stand at -135 degrees and not at 45.
  animation.addClip(*holding("turned", -turned));  // the same rotation
  animation.play("straight");
  animation.crossFade("turned", 1);
  // Half of the one-second fade, so the bone is turned by 45 degrees and both parts of its forward
  // direction are the root of a half.
  frame(0.5f);
  const Vec3 forward = bone.transform().forward();
  EXPECT_NEAR(forward.x, std::sqrt(0.5f), 1e-5);
  EXPECT_NEAR(forward.z, std::sqrt(0.5f), 1e-5);
}

TEST_F(ClipTest, EventsCallComponentsOnceEachTimeTheyArePassed) {
  // The events lie at 0, 0.5 and 1. The second case stops at 0.5, 1.25 and 1.5 s: the first frame
  // passes start and hard, the next one end and start, the last one hard. In the third case 30 s
  // pass many rounds in a single frame, yet each event is heard once for that frame. Backwards the
  // order is reversed, and at speed 0 nothing is passed.
  const struct {
    WrapMode wrap;
    float speed;
    std::vector<float> frames;
    const char* heard;
  } cases[] = {
      {WrapMode::Once, 1, {0.25f, 0.25f, 0.5f, 0.5f}, "start hard end "},
      {WrapMode::Loop, 1, {0.5f, 0.75f, 0.25f}, "start hard end start hard "},
      {WrapMode::Loop, 1, {0.5f, 30}, "start hard end start hard "},
      {WrapMode::Once, -1, {0.25f, 0.5f, 0.5f}, "end hard start "},
      {WrapMode::Once, 0, {1, 1}, ""},
  };
  figure.add<Listener>();
  auto& animation = figure.add<Animation>();
  for (const auto& c : cases) {
    AnimationClip& attack = clip("attack", 0, 1, 1, c.wrap);
    // Added out of order on purpose: they must be heard by their time, not in the order they were
    // added.
    attack.addEvent(1, "OnEnd");
    attack.addEvent(0, "OnStart");
    attack.addEvent(0.5f, "OnHit", "hard");
    animation.addClip(attack);
    // Belongs to the state and not the clip, so it can be set only once the clip has been added.
    animation.state("attack")->speed = c.speed;
    animation.play();
    animation.play("attack");
    // What was heard is shared by all listeners and rounds, so each round starts from an empty
    // record.
    Listener::heard.clear();
    for (float seconds : c.frames) frame(seconds);
    animation.stop();
    // Hands over what is still waiting before the comparison, so that no event slips into the next
    // round.
    deliverPosts();
    EXPECT_EQ(Listener::heard, c.heard);
  }
}

TEST_F(ClipTest, WhatCannotBeAnimatedIsLeftOut) {
  AnimationClip& odd = clip("odd", 5, 5, 1);
  // These targets can't be found, but they must not stop the clip's good curve, which still brings
  // the bone to 5.
  odd.bind("bone", "NoSuchClass", "power", Curve::constant(1));
  odd.bind("missing", "Transform", "m_LocalPosition.x", Curve::constant(1));
  odd.bind("bone", "Animator", "speed", Curve::constant(1));
  auto& animation = figure.add<Animation>();
  animation.addClip(odd);
  // An unknown name is answered with false and no error.
  EXPECT_FALSE(animation.play("odder"));
  animation.play("odd");
  frame(0.1f);
  EXPECT_EQ(x(), 5);

  // A child that comes later is found when the clip starts again.
  SceneObject* late = SceneObject::make("missing");
  // Paths start at the object that has the Animation, so the child must hang directly on the
  // figure to be found as "missing".
  late->transform().setParent(&figure.transform(), Transform::Keep::Local);
  animation.play("odd");
  frame(0.1f);
  EXPECT_EQ(late->transform().localPosition().x, 1);
}

// A clip may switch off, or end, the very object that plays it.
TEST_F(ClipTest, AClipMayEndItsOwnPlayer) {
  AnimationClip& off = clip("off", 0, 10, 1);
  // The infinite slope makes a step: the value stays 1 until 0.5 s and is then 0, with nothing in
  // between. At 0.25 s the figure is on, at 0.75 s off.
  off.bind("", "SceneObject", "active", Curve({{0, 1, 0, INFINITY}, {0.5f, 0, 0, 0}}));
  auto& animation = figure.add<Animation>();
  animation.addClip(off);
  animation.play("off");
  frame(0.25f);
  EXPECT_TRUE(figure.active());
  frame(0.5f);
  EXPECT_FALSE(figure.active());
  EXPECT_FALSE(animation.isPlaying());
  // One more frame after the player has gone, to show that nothing still tries to move it.
  frame(0.25f);
}

TEST_F(ClipTest, ACopyHasItsOwnStates) {
  auto& animation = figure.add<Animation>();
  AnimationClip& stand = clip("stand", 20, 40, 2, WrapMode::Loop);
  animation.addClip(stand);
  animation.setDefaultClip(&stand);
  // Set before the copy is made, so that the copy can show it takes over the state's settings.
  animation.state("stand")->speed = 0.5f;
  SceneObject* copy = clone(figure);
  auto& second = *copy->get<Animation>();
  ASSERT_TRUE(second.has("stand"));
  EXPECT_EQ(second.state("stand")->speed, 0.5f);
  // The states are separate, so a change to one figure doesn't reach the other; the clip itself is
  // shared.
  EXPECT_NE(second.state("stand"), animation.state("stand"));
  EXPECT_EQ(second.state("stand")->clip, &stand);
  // Nobody calls play(): the default clip starts by itself. One second at half speed is 0.5 s of
  // stand, so the bone is at 25.
  frame(1);
  EXPECT_EQ(copy->transform().child(0).localPosition().x, 25);

  const auto kept = second.state("stand");
  second.removeClip("stand");
  EXPECT_FALSE(second.has("stand"));
  // kept still refers to the state that was removed. Switching it on must have no effect: if it
  // still played, the bone would go on to 30.
  kept->enabled = true;
  frame(1);
  EXPECT_EQ(copy->transform().child(0).localPosition().x, 25);
}

}  // namespace platform
