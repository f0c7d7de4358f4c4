/*
 * Checks how clips, animators, animation groups and timelines move a scene object, and how curves
 * are stretched to new ends. The fixture holds one object and one clip, each test adds the
 * component that is to play it, lets time pass with wait and then reads where the object stands.
 * The clip moves 100 units in one second, so a position tells directly how much of the clip has
 * been played. The curve tests at the end need no stage and compare curves written out as text.
 */
#include "platform/gfx/anim/animation.h"

#include <gtest/gtest.h>

#include "engine/Classes.h"
#include "platform/gfx/anim/animator.h"
#include "platform/object/clone.h"
#include "tests/ui/events/touch_stage.h"
#include "ui/controls/UIToggle.h"
#include "ui/tweens/ActiveAnimation.h"
#include "ui/tweens/AnimatedValues.h"
#include "ui/tweens/MyUIAnimationGroup.h"
#include "ui/tweens/TimelineClips.h"
#include "ui/tweens/TweenKinds.h"
#include "ui/tweens/UIPlayOnEvent.h"

using namespace client;

namespace {

// A door whose clip "open" takes it from x = 0 to 100 in a second, and fades it.
struct Animations : testing::Test, TouchStage {
  // Runs once before the first fixture is built, because the constructor already looks a class up
  // with classOf.
  static void SetUpTestSuite() { registerEngineClasses(); }
  SceneObject& door = box("door", {});
  AnimationClip& clip = *create<AnimationClip>();
  int finished = 0;
  const EventCallback count = [this](int32_t) { ++finished; };

  Animations() {
    clip.setName("open");
    // The line runs from value 0 at time 0 to value 100 at time 1, so 0.3 s of the clip gives x =
    // 30.
    clip.bind("", "Transform", "m_LocalPosition.x", Curve::line(0, 0, 1, 100));
    clip.bind("", classOf<AnimatedAlpha>().name(), "alpha", Curve::line(0, 1, 1, 0.5f));
    // The second binding writes to this component, so the object must have one.
    door.add<AnimatedAlpha>();
  }
  Animator& addAnimator(bool loop = false) {
    auto* controller = create<AnimatorController>();
    // The state has the same name as the clip, so that "open" finds it whether an Animation or an
    // Animator plays.
    controller->layers = {{.states = {{.name = "open", .clip = &clip, .loop = loop}}}};
    Animator& animator = door.add<Animator>();
    // Off at first, so that the state doesn't run before a test plays it.
    animator.setEnabled(false);
    animator.setController(controller);
    return animator;
  }
  float x() const { return door.transform().localPosition().x; }

  // The object must already have its Animation or its Animator. Both have to give the same results
  // here.
  void opensTurnsRoundAndHides() {
    auto& play = door.add<UIPlayAnimation>();
    play.clipName = "open";
    play.disableWhenFinished = eDisableCondition::eDisableAfterReverse;
    wait(0.25f);
    // Sampling places the object without playing: 0.3 s gives 30, and the later Sample(0) puts it
    // back before the real run.
    play.Sample(0.3f);
    frames();
    EXPECT_NEAR(x(), 30, 0.01f);
    play.Sample(0);

    // Game time stands from here on, so all that follows must run on real time.
    setTimeScale(0);
    play.PlayForward();
    EventDelegate::AddCallShot(play.onFinished, count);  // a script can't ask before
    wait(1.25f);
    EXPECT_EQ(x(), 100);
    EXPECT_EQ(door.get<UIWidget>()->GetAlpha(), 0.5f);
    EXPECT_EQ(finished, 1);
    // It already stands at the forward end, yet the run starts over from 0: half a second gives
    // 50. The margin of 4 stands for 0.04 s, as a wait ends on a whole frame.
    play.Play(true, false);
    wait(0.5f);
    EXPECT_NEAR(x(), 50, 4);
    // Turns round where it is: from about 50, a quarter of a second leads to 25, and the next half
    // second goes past the beginning.
    play.PlayReverse();
    wait(0.25f);
    EXPECT_NEAR(x(), 25, 4);
    wait(0.5f);
    // The end at x = 100 and the one at 0 count. The forward run that was turned round half-way
    // does not.
    EXPECT_EQ(finished, 2);
    EXPECT_FALSE(door.active());
  }
};

// Writes each key as time:value and a space, so a line from (0, 0) to (1, 1) reads "0:0 1:1 ".
std::string text(const Curve& curve) {
  std::string all;
  for (const CurveKey& k : curve.keys()) all += Value(k.time).text() + ":" + Value(k.value).text() + " ";
  return all;
}

}  // namespace

TEST_F(Animations, AClipPlaysBothWays) {
  door.add<Animation>().addClip(clip);
  opensTurnsRoundAndHides();
}

TEST_F(Animations, AnAnimatorPlaysBothWays) {
  addAnimator();
  opensTurnsRoundAndHides();
}

TEST_F(Animations, OneThatBeginsWithTheEndOfTheLastIsSeen) {
  auto& animation = door.add<Animation>();
  animation.addClip(clip);
  const auto play = [&](eDirection direction) -> ActiveAnimation& {
    return *ActiveAnimation::PlayAnimNameDirInfo(animation, "open", direction, {},
                                                 eDisableCondition::eDisableAfterForward, false);
  };
  // The second run starts inside the event that ends the first. The first end would hide the door,
  // and must not do so now that a new run has begun.
  EventDelegate::AddCallShot(play(eDirection::eForward).onFinished, [&](int32_t) { play(eDirection::eForward); });
  // One second for the first run and half of the second, hence x near 50 and a door still shown.
  // After 2.25 s in all the second has ended as well and the door is hidden.
  wait(1.5f);
  EXPECT_TRUE(door.active());
  EXPECT_NEAR(x(), 50, 10);
  wait(0.75f);
  EXPECT_FALSE(door.active());
  // A hidden object that is not to be enabled gives no animation at all, only null.
  EXPECT_FALSE(ActiveAnimation::PlayAnimNameDirInfo(animation, "open", eDirection::eForward,
                                                    eEnableCondition::eIgnoreDisabledState, {}, false));
}

TEST_F(Animations, AStateThatLoopsEndsUnlessItMayLoop) {
  Animator& animator = addAnimator(true);
  clip.bind("", "Transform", "m_LocalPosition.y", Curve::constant(0));
  animator.speed = 0.9f;  // no step lands on the very end
  for (const bool mayLoop : {true, false}) {
    auto* playing = ActiveAnimation::PlayAnimtorNameDirInfo(animator, "open", eDirection::eForward, {}, {}, mayLoop);
    EventDelegate::AddCallShot(playing->onFinished, count);
    // At speed 0.9 this is 2.25 rounds of the state. With mayLoop no end is told; without it the
    // first round ends the playing, and finished becomes 1.
    wait(2.5f);
    EXPECT_EQ(finished, !mayLoop);
  }
  // It rests at the end of the clip. Had the state gone on looping, x would be near 25.
  EXPECT_EQ(x(), 100);
}

TEST_F(Animations, AGroupPlaysItsReshapedCurveBesideTheOthers) {
  auto state = std::make_shared<MyUIAnimationStruct>();
  state->animator = &addAnimator();
  state->clipName = "open";
  // Path, type and property are those of the clip's first binding, which is how the reshaped curve
  // finds what it replaces. The last value is the authored curve.
  state->items = {{"", "Transform", "m_LocalPosition.x", eMyUIAnimType::eAllScale, {}, {}, Curve::line(0, 0, 1, 100)}};
  auto& group = door.add<MyUIAnimationGroup>();
  group.m_animations = {std::make_shared<MyUIAnimation>(MyUIAnimation{"slide", {state}})};
  group.PlayUIAnim("slide");
  wait(0.5f);
  // With the time fixed the curve still lasts a second but now climbs to 200, so at 0.75 s x is
  // 150. Starting again would have given 50.
  group.SetUIAnimScaleData("slide", "open", "", "m_LocalPosition.x", {.valTo = 200, .isFixTime = true});
  wait(0.25f);
  EXPECT_NEAR(x(), 150, 0.01f) << "what plays goes on, with its new curve";
  // One end lies below the authored 100 and one above. The alpha curve has no item in the group,
  // and so still ends at 0.5 each time.
  for (const float to : {30.f, 220.f}) {
    group.SetUIAnimScaleData("slide", "open", "", "m_LocalPosition.x", {.valFrom = 20, .valTo = to, .isFixTime = true});
    group.PlayUIAnim("slide");
    wait(1.25f);
    EXPECT_NEAR(x(), to, 0.01f);
    EXPECT_EQ(door.get<UIWidget>()->GetAlpha(), 0.5f);
  }

  // Each copy plays its own animator, and begins with the authored curve.
  const SceneObject& copy = *clone(door, &root.transform());
  EXPECT_EQ(copy.get<MyUIAnimationGroup>()->m_animations[0]->m_animator[0]->animator, copy.get<Animator>());
  EXPECT_EQ(state->animator, door.get<Animator>());
  // With the original gone, the copy can't lean on its animator. The copy ends at the authored
  // 100, though the original was last reshaped to 220.
  destroyNow(&door);
  copy.get<MyUIAnimationGroup>()->PlayUIAnim("slide");
  wait(1.25f);
  EXPECT_NEAR(copy.transform().localPosition().x, 100, 0.01f);
}

TEST_F(Animations, AToggleOnAHiddenPageShowsItsSideWhenThatAppears) {
  Animation& animation = door.add<Animation>();
  animation.addClip(clip);
  animation.setDefaultClip(&clip);
  // Otherwise the default clip could start by itself as the page appears, and hide what the toggle
  // did.
  animation.playAutomatically = false;
  auto& toggle = box("toggle", {0, 200}).add<UIToggle>();
  toggle.activeAnimation = &animation;
  frames();
  for (const bool checked : {true, false}) {
    root.setActive(false);
    toggle.setValue(checked);
    // Read without any frame between: on a hidden page the door must jump to its side at once, to
    // 100 for checked and 0 for unchecked. The frames after the page appears must leave it there.
    EXPECT_EQ(x(), checked ? 100 : 0);
    root.setActive(true);
    frames(3);
    EXPECT_EQ(x(), checked ? 100 : 0);
  }
}

TEST_F(Animations, ATimelinePlaysATweenAtItsTime) {
  auto& tween = door.add<TweenPosition>();
  tween.setEnabled(false);
  tween.to = {80, 0, 0};
  tween.duration = 0.25f;
  auto* asset = create<TweenPosAsset>();
  asset->tp.name = "door";
  auto& player = root.add<TimelinePlayer>();
  player.timeline = create<Timeline>();
  // The tween's clip begins at 0.5 s. The other has nothing bound to it, and must not disturb the
  // first.
  player.timeline->clips = {{asset, 0.5f, 1}, {create<UISpriteAnimAsset>(), 0, 1}};
  // The binding is found by the name that the asset carries in tp.name.
  player.bindings = {{"door", &tween}};
  wait(0.4f);
  EXPECT_EQ(x(), 0);
  // Now 0.9 s have passed. The tween began at 0.5 and took 0.25, so it is over.
  wait(0.5f);
  EXPECT_EQ(x(), 80);
}

TEST(CurveShaping, Stretches) {
  const Curve rising = Curve::line(0, 0, 1, 1), hump({{0, 2}, {1, 3}, {2, 2}});
  // With the speed fixed, the time gives way: 20 units at the curve's 1 unit a second take 20
  // seconds.
  EXPECT_EQ(text(stretchCurve(rising, {.valFrom = 10, .valTo = 30, .isFixSpeed = true})), "0:10 20:30 ");
  // Only the distance between valFrom and valTo counts, while the direction stays that of the
  // curve: 20 units upwards from 30 end at 50. The tangent grows with it, from 1 to 20.
  const Curve faster = stretchCurve(rising, {.valFrom = 30, .valTo = 10, .isFixTime = true});
  EXPECT_EQ(text(faster), "0:30 1:50 ");
  EXPECT_EQ(faster.keys()[0].outTangent, 20);
  // Times double and the rise of 1 becomes 3, so the top is at 2 + 3 = 5. With the speed fixed, as
  // in the next case, speedScale is ignored and twice the time gives twice the rise, 2 + 2 = 4.
  EXPECT_EQ(text(stretchCurve(hump, {.timeScale = 2, .speedScale = 3})), "0:2 2:5 4:2 ");
  EXPECT_EQ(text(stretchCurve(hump, {.isFixSpeed = true, .timeScale = 2, .speedScale = 3})), "0:2 2:4 4:2 ");
  // Time and speed can't both be kept, and the result is a curve without keys.
  EXPECT_EQ(text(stretchCurve(hump, {.isFixTime = true, .isFixSpeed = true})), "");
}

TEST(CurveShaping, ExtendsBySections) {
  const Curve steps({{0, 0}, {1, 1}, {2, 2}, {3, 3}}), flat({{0, 1}, {1, 1}});
  const auto standard = [](const Curve& curve, std::vector<MyUIAnimationSectionStruct> sections) {
    return extendStandardCurve(curve, {true, sections});
  };
  // Both sections name key 2, and the later one decides: it goes to 5. Key 3 keeps its own rise of
  // 1 and so moves to 6.
  EXPECT_EQ(text(standard(steps, {{.extendKey = 2, .isFixTime = true, .valTo = 9}, {2, true, false, 5}})),
            "0:0 1:1 2:5 3:6 ");
  // The section up to key 1 lasts three times as long at the same speed, and so ends at 3. The
  // keys behind it move along by 2 in both time and value.
  const Curve longer = standard(steps, {{.extendKey = 1, .isFixSpeed = true, .timeScale = 3}});
  EXPECT_EQ(text(longer), "0:0 3:3 4:4 5:5 ");
  // The times come from the longer curve, 0, 3, 4 and 5, and the values from steps. Only the last
  // rise is doubled, from 2 to 4.
  EXPECT_EQ(text(extendCurveAlong(longer, steps, {false, {{.extendKey = 3, .speedScale = 2}}})), "0:0 3:1 4:2 5:4 ");
  // No key lies before the first, a flat section has no speed, and the standard curve may be the shorter.
  EXPECT_EQ(text(standard(flat, {{.isFixSpeed = true, .timeScale = 2}, {1, false, true, 4}})), "0:1 1:4 ");
  // The first curve has times for two keys only, 0 and 5. The other two follow at their old
  // distance of one second.
  EXPECT_EQ(text(extendCurveAlong(Curve({{0, 0}, {5, 0}}), steps, {})), "0:0 5:1 6:2 7:3 ");
}
