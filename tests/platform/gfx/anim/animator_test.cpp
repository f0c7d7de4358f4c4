/*
 * Drives one animator through a controller of two states and reads the result as the bone's x.
 * Time passes by frames, by hand or by seeking, and the expected x follows from the straight lines
 * of the clips. The states' behaviours write into Listener's string, so the order of leaving and
 * entering can be compared as well.
 */
#include "tests/platform/gfx/anim/stage.h"

namespace platform {

namespace {

// One object serves both states. The note on leaving bears no name, so only its place between the
// entries tells which state ended.
class Reporter : public StateBehaviour {
 public:
  void onStateEnter(Animator& a, int layer) override { Listener::heard += "+" + std::string(a.now(layer).state) + " "; }
  void onStateExit(Animator&, int) override { Listener::heard += "- "; }
  static void describe(ClassOf<Reporter>& c) { c.name("Reporter").base<StateBehaviour>(); }
};

class AnimatorTest : public Stage {
 protected:
  // Stand loops at speed 1, attack runs at speed 2 and stops at its end. The way to attack fades
  // over 0.5, the way back doesn't fade.
  AnimatorTest() {
    Ref<StateBehaviour> reporter = create<Reporter>();
    controller.layers = {
        {{{"stand", &clip("stand", 0, 10, 1), 1, true, {{"playState", 1, "attack", 0.5f}}, {reporter}},
          {"attack", &clip("attack", 100, 200, 1), 2, false, {{"playState", 2, "stand", 0}}, {reporter}}},
         ""}};
    animator.setController(&controller);
  }
  // Both members are initialised before the constructor's body, which fills the controller and
  // then hands it over.
  AnimatorController& controller = *create<AnimatorController>();
  Animator& animator = figure.add<Animator>();
};

}  // namespace

TEST_F(AnimatorTest, MovesByParametersAndTellsItsBehaviours) {
  frame(0.25f);
  EXPECT_EQ(x(), 2.5f);
  animator.setInteger("playState", 1);
  frame(0.25f);  // the fade begins
  EXPECT_EQ(animator.now().state, "attack");
  EXPECT_EQ(x(), 5);
  frame(0.25f);
  // Stand is held at the 5 where the fade began. Attack at speed 2 has reached 0.5, so 150, and
  // 0.25 of a 0.5 fade weighs both by half: 77.5.
  EXPECT_NEAR(x(), (5 + 150) / 2.f, 1e-3);
  frame(10);
  EXPECT_EQ(x(), 200);
  EXPECT_EQ(animator.now().at, 1);
  animator.setInteger("playState", 2);
  frame(0.1f);
  // The state entered in this frame shows its start; the 0.1 isn't spent on it.
  EXPECT_EQ(x(), 0);
  EXPECT_EQ(Listener::heard, "+stand - +attack - +stand ");
}

TEST_F(AnimatorTest, PlaysStatesByNameAndIsSteppedByHand) {
  animator.setEnabled(false);
  EXPECT_TRUE(animator.play("attack", 0, 1));
  animator.advance(0);
  EXPECT_EQ(x(), 200);
  // Speed 2 turns this into a step back of 0.25, from 1 to 0.75.
  animator.advance(-0.125f);
  EXPECT_EQ(x(), 175);
  frame(1);
  EXPECT_EQ(x(), 175);
  EXPECT_TRUE(animator.play("stand", -1, {}));  // from the same place
  EXPECT_EQ(animator.now().at, 0.75f);
  EXPECT_TRUE(animator.now().loops);
  EXPECT_TRUE(animator.play("stand", -1, {}));
  EXPECT_EQ(animator.now().at, 0.75f);
  EXPECT_TRUE(animator.play());
  EXPECT_EQ(animator.now().at, 0);
  EXPECT_FALSE(animator.play("fly"));
  EXPECT_FALSE(animator.play("stand", 1));
  animator.advance(-3);
  EXPECT_EQ(animator.now().state, "stand");
  animator.speed = 0;
  animator.advance(0.5f);
  EXPECT_EQ(x(), 0);
}

TEST_F(AnimatorTest, SeeksFromItsDefaultStateWhateverItPlayed) {
  animator.play("attack");
  // Places are absolute, not added up: 0.25 after 0.75 gives 2.5. The last one wraps from 2.5 to
  // 0.5, so x is 5.
  for (const auto& [seconds, expected] : {std::pair(0.75f, 7.5f), {0.25f, 2.5f}, {2.5f, 5.f}}) {
    animator.seek(seconds);
    EXPECT_EQ(x(), expected);
  }
}

TEST_F(AnimatorTest, OverridesShareTheStatesAndChangeTheClips) {
  auto& other = *create<AnimatorOverride>();
  other.base = &controller;
  other.setClip("stand", &clip("swim", 50, 60, 4));
  EXPECT_EQ(other.longestClip(), 4);
  EXPECT_EQ(controller.longestClip(), 1);
  animator.setController(&other);
  frame(2);
  EXPECT_EQ(x(), 55);
  EXPECT_EQ(animator.now().clip->name(), "swim");

  // The copy keeps its own time: it is 2 seconds into swim when the original is 4 seconds in.
  SceneObject* copy = clone(figure);
  frame(2);
  EXPECT_EQ(copy->transform().child(0).localPosition().x, 55);

  // An object that comes back begins with the default state.
  animator.play("attack");
  figure.setActive(false);
  figure.setActive(true);
  EXPECT_EQ(animator.now().state, "stand");
}

TEST_F(AnimatorTest, SurvivesBehavioursThatEndIt) {
  class Breaker : public StateBehaviour {
   public:
    // Takes the controller away while the animator is still entering a state of it. The second
    // frame below then steps an animator without one.
    void onStateEnter(Animator& a, int) override { a.setController(nullptr); }
    static void describe(ClassOf<Breaker>& c) { c.name("Breaker").base<StateBehaviour>(); }
  };
  controller.layers[0].states[1].behaviours = {create<Breaker>()};
  animator.setInteger("playState", 1);
  frame(0.1f);
  frame(0.1f);
  EXPECT_FALSE(animator.play("stand"));
}

}  // namespace platform
