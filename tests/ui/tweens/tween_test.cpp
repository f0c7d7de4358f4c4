/*
 * Checks the tweens that move, size, colour and fade scene objects, and the play components that
 * start them from buttons, hovering or events. The fixture offers one box with a widget; a test
 * gives it resting tweens, plays them, lets time pass and reads the result. From there the tests
 * go on to whole groups: which tweens belong to one, when its end is told and to whom, and what
 * becomes of objects hidden on the way. The last test plays random sequences and compares the
 * outcome with a simple model.
 */
#include <gtest/gtest.h>

#include "engine/Classes.h"
#include "platform/base/geometry.h"
#include "platform/object/clone.h"
#include "platform/registry/tree.h"
#include "tests/rounds.h"
#include "tests/ui/events/touch_stage.h"
#include "ui/tweens/TweenKinds.h"
#include "ui/tweens/UIPlayOnEvent.h"

using namespace client;

namespace {

struct Tweens : testing::Test, TouchStage {
  static void SetUpTestSuite() { registerEngineClasses(); }
  SceneObject& thing = box("thing", {});
  // Taken from thing, which must therefore be declared first.
  UIWidget& widget = *thing.get<UIWidget>();
  int finished = 0;
  const EventCallback count = [this](int32_t) { ++finished; };

  float x() const { return thing.transform().localPosition().x; }
  // At rest, from 0 to 100.
  template <class T>
  T& resting(float duration) {
    T& tween = thing.add<T>();
    // A tween that stayed enabled would run by itself in the next frames, before the test plays
    // it.
    tween.setEnabled(false);
    // The cast fits each kind of tween: 100 is a number for a width, but for a position a vector
    // with 100 on every axis. The tests then mostly look at x alone.
    tween.from = decltype(T::from)(0);
    tween.to = decltype(T::to)(100);
    tween.duration = duration;
    return tween;
  }
};

}  // namespace

TEST_F(Tweens, WaitRunTurnRoundAndFinishAlsoWhileTheGameStands) {
  auto& tween = resting<TweenPosition>(1);
  tween.delay = 0.25f;
  tween.AddOnFinished(count);
  frames();
  setTimeScale(0);
  tween.PlayForward();
  // Still within the delay of 0.25 s. After another 0.5 s the tween has run for about 0.45 s,
  // which the margin of 7 around 50 allows for.
  wait(0.2f);
  EXPECT_EQ(x(), 0);
  wait(0.5f);
  EXPECT_NEAR(x(), 50, 7);
  // Turned round before it reached 100, so the only end told is the one at 0.
  tween.PlayReverse();
  wait(0.7f);
  EXPECT_EQ(x(), 0);
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(tween.enabled());

  // Now it follows game time, which stands still: even two seconds don't move it.
  tween.ignoreTimeScale = false;
  tween.PlayForward();
  wait(2);
  EXPECT_EQ(x(), 0);
}

TEST_F(Tweens, LoopsAndPingPongsNeverFinish) {
  auto& tween = resting<TweenPosition>(1);
  tween.AddOnFinished(count);
  tween.style = eUITweenerStyle::ePingPong;
  tween.PlayForward();
  // One second up and a quarter back: x is 75, and the direction has become reverse by itself.
  wait(1.25f);
  EXPECT_NEAR(x(), 75, 4);
  EXPECT_EQ(tween.direction(), eDirection::eReverse);
  wait(1);
  // After 2.25 s it is at 25 on its way up. A full second in the loop leads through 100 and 0 back
  // to 25.
  tween.style = eUITweenerStyle::eLoop;
  wait(1);
  EXPECT_NEAR(x(), 25, 4);
  // Backwards from 25 it reaches 0 after a quarter of a second, goes on from 100, and is at 75
  // after another quarter.
  tween.PlayReverse();
  wait(0.5f);
  EXPECT_NEAR(x(), 75, 8);
  EXPECT_EQ(finished, 0);
}

TEST_F(Tweens, OneWithoutDurationJumpsBothWays) {
  auto& tween = resting<TweenPosition>(0);
  for (const bool forward : {false, true, false}) {
    tween.Play(forward);
    // No frame runs between, so Play itself must set the end value. The first, backward, finds the
    // tween already at its beginning.
    EXPECT_EQ(x(), forward ? 100 : 0);
  }
}

TEST_F(Tweens, MethodsAndCurvesShapeTheFactor) {
  using enum eUITweenerMethod;
  auto& tween = resting<TweenPosition>(1);
  // The values are the factor at a quarter of the way, times 100. Easing in gives 1 - cos(22.5°) =
  // 0.0761, and its steeper form the square of that, 0.0058. Easing out gives sin(22.5°) = 0.3827,
  // and steeper 1 - 0.6173² = 0.6189.
  const struct {
    eUITweenerMethod method;
    bool steeper;
    float atAQuarter;
  } cases[] = {{eLinear, false, 25},       {eEaseIn, false, 7.612f},    {eEaseIn, true, 0.579f},
               {eEaseOut, false, 38.268f}, {eEaseOut, true, 61.892f},   {eEaseInOut, false, 9.085f},
               {eEaseInOut, true, 1.651f}, {eBounceIn, false, 47.266f}, {eBounceOut, false, 2.734f}};
  for (const auto& c : cases) {
    tween.method = c.method;
    tween.steeperCurves = c.steeper;
    tween.Sample(0.25f, false);
    EXPECT_NEAR(x(), c.atAQuarter, 0.01f) << c.method << c.steeper;
  }
  // The method still gives 1 at the end, which the curve turns into 1.5. The position is not held
  // at the end value.
  tween.animationCurve = Curve::line(0, 0, 1, 1.5f);
  tween.Sample(1, false);
  EXPECT_NEAR(x(), 150, 0.01f) << "a curve may overshoot";
}

TEST_F(Tweens, BeginStartsFromWhatIsThereAndLeavesGroupsAlone) {
  auto& grouped = resting<TweenAlpha>(1);
  grouped.tweenGroup = 3;
  TweenAlpha& fade = TweenAlpha::Begin(thing, 0.5f, 0.5f);
  // The object already has a TweenAlpha, but in group 3. Begin must not take that one over, and
  // adds another.
  EXPECT_NE(&fade, &grouped);
  // A chain: its end begins it anew.
  fade.AddOnFinished([&](int32_t) { TweenAlpha::Begin(thing, 0.5f, 0).AddOnFinished(count); });
  // The first run ended at 0.5 s and the second is half-way. It is the same tween, which now
  // starts from the 0.5 it had reached, and only the end of the second run is counted.
  wait(0.75f);
  EXPECT_EQ(fade.from, 0.5f);
  EXPECT_EQ(finished, 0);
  wait(0.5f);
  EXPECT_EQ(widget.GetAlpha(), 0);
  EXPECT_EQ(finished, 1);

  // With no duration, these must take effect within Begin, as no frame follows before they are
  // read.
  TweenColor::Begin(thing, 0, {1, 0, 0, 1});
  TweenWidth::Begin(widget, 0, 30);
  TweenScale::Begin(thing, 0, Vec3(2));
  TweenRotation::Begin(thing, 0, quatFromEuler({0, 0, 90}));
  EXPECT_EQ(widget.color(), (Color{1, 0, 0, 1}));
  EXPECT_EQ(widget.width(), 30);
  // A point one unit along x is doubled by the scale and turned by 90 degrees, and so lands two
  // units up.
  EXPECT_TRUE(approximately(thing.transform().toWorld({1, 0, 0}), root.transform().toWorld({0, 2, 0})));
  TweenOrthoSize::Begin(camera->object(), 0, 3);
  EXPECT_EQ(camera->cachedCamera()->orthographicSize, 3);
}

TEST_F(Tweens, AGroupFadesAlsoWhenItWasHiddenAtFirst) {
  SceneObject& page = PlumeTools::AddChildStepLayer(&root);
  UIWidget& widget = PlumeTools::AddWidget<UIWidget>(&page);
  // The page itself was given no widget, and the one below it is inactive. The tweens must find it
  // all the same.
  page.setActive(false);
  TweenAlpha::Begin(page, 0, 0.5f);
  TweenColor::Begin(page, 0, {1, 0, 0, 0.5f});
  EXPECT_EQ(widget.color(), Color(1, 0, 0, 0.5f));
}

TEST_F(Tweens, AnAnchoredWidgetTakesItsAnchorsAlong) {
  SceneObject& frame = box("frame", {});
  widget.SetAnchorGoAbs(&frame, 0, 0, 0, 0);
  // The anchors are applied again in every update, and would pull the widget back to the frame if
  // the tween moved only the transform. The wait runs past the end of the tween to see that it
  // stays at 60.
  widget.updateAnchors = eAnchorUpdate::eOnUpdate;
  TweenPosition::Begin(thing, 0.25f, {60, 0, 0});
  wait(0.5f);
  EXPECT_EQ(x(), 60);
}

TEST_F(Tweens, CurvesAndTransformsLeadTheWay) {
  auto& bezier = resting<TweenBezier>(1);
  bezier.controlPoint = {10, 0, 0};
  bezier.to = {10, 10, 0};
  bezier.Sample(0.5f, false);
  // Half-way, the beginning weighs 1/4, the control point 1/2 and the end 1/4: x = 5 + 2.5 and y =
  // 2.5.
  EXPECT_EQ(thing.transform().localPosition(), Vec3(7.5f, 2.5f, 0));

  SceneObject& slot = box("slot", {200, 0});
  // The flag is set after the start, which is early enough since it matters only at the end. Then
  // the slot is the parent, and x = 0 means standing right on it.
  TweenTransform::BeginNoFrom(thing, 0.25f, &slot.transform()).parentWhenFinished = true;
  wait(0.5f);
  EXPECT_EQ(thing.transform().parent(), &slot.transform());
  EXPECT_NEAR(x(), 0, 0.01f);
}

TEST_F(Tweens, AGroupFinishesOnceWithItsLastTween) {
  resting<TweenWidth>(0);  // is over within its Play
  resting<TweenPosition>(0.5f);
  // In another group than the one played, so the height must remain at the 7 set below.
  resting<TweenHeight>(0.1f).tweenGroup = 1;
  auto& play = box("button", {0, 200}).add<UIPlayTween>();
  play.tweenTarget = &thing;
  play.disableWhenFinished = eDisableCondition::eDisableAfterReverse;
  EventDelegate::AddCallShot(play.onFinished, count);
  widget.setHeight(7);
  frames();
  tap({0, 200});
  wait(0.25f);
  // The width was over at once, but the position still runs. The end of the group waits for it and
  // is told just once.
  EXPECT_EQ(finished, 0);
  wait(0.5f);
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(widget.height(), 7);
  EXPECT_TRUE(thing.active());

  // The next run must do without this tween, and not wait for an end that never comes.
  destroyNow(thing.get<TweenWidth>());
  play.Play(false);
  wait(0.75f);
  EXPECT_FALSE(thing.active());
  // Hidden by the backward run, the object stays hidden: by default, playing doesn't enable it. So
  // this call adds no end, and the three counted are forward, backward and the last forward one.
  play.Play(true);
  EXPECT_FALSE(thing.active());
  play.ifDisabledOnPlay = eEnableCondition::eEnableThenPlay;
  play.Play(true);
  wait(0.75f);
  EXPECT_EQ(x(), 100);
  EXPECT_EQ(finished, 3);
}

TEST_F(Tweens, AMenuFoldsTogetherAfterAQuickTapAndWithWhatWasHiddenMeanwhile) {
  std::vector<SceneObject*> icons;
  for (int i = 0; i < 3; ++i) {
    icons.push_back(&PlumeTools::AddChildStepLayer(&thing));
    auto& slide = icons.back()->add<TweenPosition>();
    slide.setEnabled(false);
    // The icons start after 0, 0.2 and 0.4 s and take 0.1 each, so all are done after 0.5 s. The
    // 0.8 s that places waits is enough for any run.
    slide.to = {100, 0, 0}, slide.duration = 0.1f, slide.delay = 0.2f * float(i);
  }
  auto& play = box("button", {0, 200}).add<UIPlayTween>();
  play.tweenTarget = &thing, play.includeChildren = true;
  const auto places = [&] {
    wait(0.8f);
    std::string all;
    for (const SceneObject* icon : icons) all += std::to_string(int(icon->transform().localPosition().x)) + " ";
    return all;
  };
  play.playDirection = eDirection::eToggle;
  icons[0]->setActive(false);
  play.Play(true);
  EXPECT_EQ(places(), "0 100 100 ");
  icons[0]->setActive(true);
  // The icon that was hidden never opened. It must follow the others' direction and stay at 0,
  // instead of toggling by itself to 100.
  play.Play(true);
  EXPECT_EQ(places(), "0 0 0 ");
  for (const auto direction : {eDirection::eToggle, eDirection::eForward}) {
    play.playDirection = direction;
    play.Play(true);
    // At this moment the first icon has arrived, the second is moving and the third still waits
    // for its delay. Closing must bring all three back, also the one that hadn't begun.
    wait(0.25f);
    play.Play(false);
    EXPECT_EQ(places(), "0 0 0 ");
    play.Play(true);
    EXPECT_EQ(places(), "100 100 100 ");
    icons[1]->setActive(false);
    play.Play(false);
    wait(0.8f);
    // It was inactive while the others closed. Once shown it must fold up without another Play.
    icons[1]->setActive(true);
    EXPECT_EQ(places(), "0 0 0 ");
    play.Play(true);
    EXPECT_EQ(places(), "100 100 100 ");
    play.Play(false);
    EXPECT_EQ(places(), "0 0 0 ");
  }

  UIPlayTween& close = thing.add<UIPlayTween>();
  close.includeChildren = true, close.playDirection = eDirection::eReverse;
  play.playDirection = eDirection::eToggle;
  play.Play(true);
  EXPECT_EQ(places(), "100 100 100 ");
  // This icon stays hidden to the end of the test, so it keeps its 100 in all the results that
  // follow.
  icons[0]->setActive(false);
  close.Play(true);
  EXPECT_EQ(places(), "100 0 0 ");
  // The toggle goes by where the tweens are and not by its own last run, after which it would have
  // closed.
  play.Play(true);
  EXPECT_EQ(places(), "100 100 100 ") << "another button had closed it";
  play.tweenTarget = icons[1];
  play.Play(true);
  EXPECT_EQ(places(), "100 0 100 ");
  play.tweenTarget = icons[2];
  play.Play(true);
  EXPECT_EQ(places(), "100 0 0 ") << "each target goes its own way";
  auto& last = *icons[2]->get<TweenPosition>();
  // Its delay of 0.4 s is not over after two frames, so the second Toggle still finds it at its
  // beginning and sends it forward once more.
  last.Toggle();
  frames(2);
  last.Toggle();
  EXPECT_EQ(places(), "100 0 100 ") << "from its beginning it only goes forward";
}

TEST_F(Tweens, AnEndIsToldByWhoHasPlayedThatWayAlsoWithinAnother) {
  resting<TweenPosition>(0.5f);
  SceneObject& lamp = box("lamp", {0, -200});
  lamp.add<TweenWidth>().duration = 0;
  std::string told;
  const auto addPlay = [&](SceneObject& target, const char* name) -> UIPlayTween& {
    auto& play = box(name, {0, 200}).add<UIPlayTween>();
    play.tweenTarget = &target;
    // The name is captured by value, since the callback outlives this call. The literal it points
    // to stays valid.
    EventDelegate::AddCallShot(play.onFinished, [&told, name](int32_t) { told += std::string(name) + " "; });
    return play;
  };
  UIPlayTween &open = addPlay(thing, "opened"), &close = addPlay(thing, "closed"), &light = addPlay(lamp, "lit");
  close.playDirection = eDirection::eReverse;
  // Registered after the callback that notes "opened". The lamp's tween has no duration and ends
  // within this Play, so "lit" is told while the first event is still being handled.
  EventDelegate::AddCallShot(open.onFinished, [&](int32_t) { light.Play(true); });
  frames();
  open.Play(true);
  wait(0.2f);
  // Both buttons play the same tween. The end belongs to the one that closed it, and the opening
  // that was broken off is not told.
  close.Play(true);
  wait(0.5f);
  EXPECT_EQ(std::exchange(told, ""), "closed ");
  open.Play(true);
  wait(0.7f);
  EXPECT_EQ(told, "opened lit ");
}

TEST_F(Tweens, HoveringLastsWhileThePointerIsOnAChild) {
  auto& grow = resting<TweenAlpha>(0.1f);
  grow.from = 0.5f, grow.to = 1;
  thing.add<UIPlayTween>().trigger = eTrigger::eOnHover;
  box("child", {100, 0}, 1, {100, 100}, &thing);
  useMouse();
  // At 0 the pointer is on the object itself, at 100 on its child, at 300 on neither. Only the
  // last may fade it back to 0.5.
  for (const auto& [at, alpha] : {std::pair{0, 1.f}, {100, 1.f}, {300, 0.5f}}) {
    mouse({at, 0});
    wait(0.25f);
    EXPECT_EQ(widget.GetAlpha(), alpha) << at;
  }
}

TEST_F(Tweens, LeavingPlaysOnlyAfterTheObjectWasHovered) {
  resting<TweenPosition>(0.1f);
  auto& play = thing.add<UIPlayTween>();
  play.trigger = eTrigger::eOnHoverFalse;
  play.playDirection = eDirection::eReverse;  // and so it plays forward
  useMouse();
  frames();
  // Switching the component off and on must not pass for the pointer leaving.
  play.setEnabled(false);
  play.setEnabled(true);
  // The pointer is first outside, then on the object, then outside again. Only the third step is a
  // leaving.
  for (const auto& [at, x] : {std::pair{300, 0.f}, {0, 0.f}, {300, 100.f}}) {
    mouse({at, 0});
    wait(0.25f);
    // The loop's x hides the fixture's method of that name, hence this->.
    EXPECT_EQ(this->x(), x) << at;
  }
}

TEST_F(Tweens, AViewWiresThemWithoutCode) {
  // The button's finish event names its target as "#2", the id of the disabled tween on the child
  // "lamp", and calls PlayForward on it. So a click toggles the scale, and its end moves the lamp
  // to 9.
  SceneObject* original = readTree(parseJson(R"({"name": "drawer", "layer": 5, "components": [
    {"type": "Varnel.CommonSystem.Proxy.UPhysics.BoxCollider2DQuick", "fields": {"size": [50, 50]}},
    {"type": "Varnel.CommonSystem.UICommon.Interaction.UIPlayTween", "fields": {"playDirection": "eToggle",
      "onFinished": [{"mTarget": "#2", "mMethodName": "PlayForward"}]}},
    {"type": "Varnel.CommonSystem.UICommon.Tweening.TweenScale", "enabled": false,
     "fields": {"to": [2, 2, 1], "duration": 0.1, "method": "eEaseOut"}}],
    "children": [{"name": "lamp", "components": [{"id": 2, "enabled": false,
      "type": "Varnel.CommonSystem.UICommon.Tweening.TweenPosition", "fields": {"to": [9, 0, 0], "duration": 0}}]}]})"));
  // It stands in the middle, where the taps go, and could take them instead of the drawer.
  destroyNow(&thing);
  const Transform& drawer = clone(*original, &root.transform())->transform();
  for (const float scale : {2.f, 1.f}) {
    frames();
    tap({});
    wait(0.5f);
    EXPECT_EQ(drawer.localScale().x, scale);
  }
  // The event in the clone must reach the clone's own lamp, not that of the original.
  EXPECT_EQ(drawer.child(0).localPosition().x, 9);
  destroyNow(original);
}

TEST_F(Tweens, FreshOnesEndLikeThoseThatWerePlayedToAndFro) {
  resting<TweenPosition>(0.3f).to = {100, 0, 0};
  resting<TweenScale>(0.2f).to = Vec3(2);  // from nothing
  SceneObject& page = PlumeTools::AddChildStepLayer(&root);
  thing.transform().setParent(&page.transform(), Transform::Keep::Local);
  forRounds(100, [&](Round& round) {
    const auto atTheEnd =
        round.oneOf<eDisableCondition>({eDisableCondition::eDoNotDisable, eDisableCondition::eDisableAfterForward,
                                        eDisableCondition::eDisableAfterReverse});
    const auto ifHidden = round.maybe() ? eEnableCondition::eEnableThenPlay : eEnableCondition::eDoNothing;
    struct Button {
      UIPlayTween* play;
      // Ends told since this button's last play that counted.
      int ends = 0;
    };
    std::vector<Button> buttons;
    for (int i = 0; i < 2; ++i) {
      buttons.push_back({&box("button", {0, 200}).add<UIPlayTween>()});
      buttons.back().play->tweenTarget = &thing;
      buttons.back().play->disableWhenFinished = atTheEnd;
      buttons.back().play->ifDisabledOnPlay = ifHidden;
      buttons.back().play->resetOnPlay = round.below(4) == 0;
    }
    // A loop of its own, because the callbacks hold references into the vector, which must no
    // longer grow.
    for (Button& button : buttons) EventDelegate::AddCallShot(button.play->onFinished, [&](int32_t) { ++button.ends; });
    thing.setActive(true);
    Button* last = nullptr;
    bool isOpen = false;
    const auto play = [&](bool open) {
      Button& button = buttons[size_t(round.below(2))];
      // A play on something hidden counts only if it may enable it. Otherwise nothing starts, and
      // the model keeps the button and direction it had.
      if (thing.activeInHierarchy() || ifHidden == eEnableCondition::eEnableThenPlay) {
        last = &button;
        isOpen = open;
        button.ends = 0;
      }
      button.play->Play(open);
      // Checked right after Play, where an end told twice for one run would show.
      EXPECT_LE(buttons[0].ends, 1);
      EXPECT_LE(buttons[1].ends, 1);
    };
    play(round.maybe());
    for (int left = 1 + round.below(10); left > 0; --left)
      round.step({
          {"open", [&] { play(true); }},
          {"close", [&] { play(false); }},
          {"page", [&] { page.setActive(!page.active()); }},
          {"hide or show it",
           [&] {
             // Hidden by hand only if the end itself never hides it. Otherwise thing.active()
             // below could not tell which of the two had done it.
             if (atTheEnd == eDisableCondition::eDoNotDisable) thing.setActive(!thing.active());
           }},
          {"wait", [&] { frames(round.below(14)); }},
      });
    // Whatever is still hidden comes back, and a second is ample for tweens of 0.3 and 0.2 s to
    // reach their ends.
    page.setActive(true);
    if (atTheEnd == eDisableCondition::eDoNotDisable) thing.setActive(true);
    wait(1);
    EXPECT_EQ(last->ends, 1);
    EXPECT_NEAR(x(), isOpen ? 100 : 0, 0.01);
    EXPECT_NEAR(thing.transform().localScale().x, isOpen ? 2 : 0, 0.01);
    // This relies on the values of the enum: 1 for hiding after forward, -1 after reverse and
    // neither for not at all. So the object is hidden just when the last run went the way that
    // hides.
    EXPECT_EQ(thing.active(), int(atTheEnd) != (isOpen ? 1 : -1));
    // The object and its tweens live on into the next round, but the buttons must go, or the old
    // ones would still react to its ends.
    for (const Button& button : buttons) destroyNow(button.play->owner());
  });
}
