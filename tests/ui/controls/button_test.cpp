/*
 * Checks buttons, their press effects and toggles through touches, mouse input and script calls.
 * The fixture makes one button object with a sprite as its face; tests add the components they
 * need, run frames so that these start, and then compare looks and transforms. Clicks and toggle
 * changes are gathered as text that news() reads and clears. Much of it concerns what counts as
 * the resting look when an object is hidden, copied, moved or pressed again before a tween has
 * ended.
 */
#include "platform/app/prefs.h"
#include "platform/base/geometry.h"
#include "platform/object/clone.h"
#include "tests/ui/controls/control_stage.h"
#include "ui/controls/ButtonEffects.h"
#include "ui/controls/ButtonHelpers.h"
#include "ui/controls/Companions.h"
#include "ui/controls/MyUIButton.h"
#include "ui/controls/UIToggle.h"
#include "ui/tweens/TweenKinds.h"
#include "ui/tweens/UIPlayOnEvent.h"

using namespace client;

namespace {

struct Buttons : testing::Test, ControlStage {
  SceneObject& go = box("button", {}, 10);
  UISprite& face = sprite(go);

  template <class B = UIButton>
  B& addButton() {
    // The colour and sprite changes go to the face, while the component and its click belong to
    // the object around it.
    B& button = go.add<B>();
    button.tweenTarget = face.owner();
    button.pressedSprite = "down";
    button.disabledSprite = "off";
    listen(button.onClick, [] { return UIButton::current->name(); });
    return button;
  }
  UIToggle& addToggle(const std::string& name, float x, int32_t group, bool checked = false) {
    UIToggle& toggle = box(name, {x, 200}).add<UIToggle>();
    toggle.activeSprite = &sprite(toggle.object());
    toggle.group = group;
    toggle.startsActive = checked;
    // News reads as the name with a plus for checked or a minus for unchecked, so "a- b+" is a
    // switch from a to b.
    listen(toggle.onChange, [] { return UIToggle::current->name() + (UIToggle::current->value() ? "+" : "-"); });
    return toggle;
  }
};

}  // namespace

TEST_F(Buttons, AButtonLooksPressedWhileTheFingerIsOnItAndClicksOnlyThere) {
  UIButton& button = addButton();
  frames();
  down({});
  EXPECT_EQ(face.spriteName(), "down");
  EXPECT_EQ(face.color(), button.pressed);
  // Leaving the button with the finger still held already restores the normal sprite, and a
  // release out there must not click.
  move({200, 0});
  EXPECT_EQ(face.spriteName(), "up");
  up({200, 0});
  EXPECT_EQ(news(), "");
  tap({});
  EXPECT_EQ(news(), "button");
  EXPECT_EQ(face.color(), Color::white());

  button.disabledGray = true;
  button.setIsEnabled(false);
  tap({});
  EXPECT_EQ(news(), "");
  EXPECT_EQ(face.spriteName(), "off");
  EXPECT_TRUE(face.grayState());
  // A normal sprite set while the button is disabled is only remembered; it must not replace "off"
  // until the button is enabled.
  button.setNormalSprite("over");
  EXPECT_EQ(face.spriteName(), "off");
  button.setIsEnabled(true);
  EXPECT_EQ(face.spriteName(), "over");
}

TEST_F(Buttons, TheMouseHoversAndOnlyItsLeftButtonClicks) {
  UIButton& button = addButton();
  button.duration = 0.2f;
  useMouse();
  mouse({});
  // The colour fades for 0.2 seconds, so the wait has to be longer for the full hover colour.
  wait(0.3f);
  EXPECT_EQ(face.color(), button.hover);
  strike(Key::Mouse1);
  EXPECT_EQ(news(), "");
  strike(Key::Mouse0);
  EXPECT_EQ(news(), "button");
  EXPECT_EQ(button.state(), eState::eHover);
  // Hiding drops the hover colour at once, without waiting for the fade.
  go.setActive(false);
  EXPECT_EQ(face.color(), Color::white());
  for (const bool on : {false, true}) {  // a script prepares its window
    button.setIsEnabled(on);
    go.setActive(true);
    frames();
    EXPECT_EQ(face.color(), on ? Color::white() : button.disabledColor);
    go.setActive(false);
  }
  go.setActive(true);
  // The button is hidden before the fade to the disabled colour can run. On its return it must
  // have that colour in full, as no frames pass before the check.
  button.setIsEnabled(false);  // as its window closes
  go.setActive(false);
  go.setActive(true);
  EXPECT_EQ(face.color(), button.disabledColor);
}

TEST_F(Buttons, OneThatIsMadeDisabledFindsItsColourAgain) {
  const Color green{0, 1, 0, 1};
  face.setColor(green);
  addButton();
  // A disabled collider makes the button count as disabled. The copy is taken before any frames
  // run here, so it has to paint itself disabled and still keep green as its normal colour.
  go.get<BoxCollider2DQuick>()->setEnabled(false);
  UIButton& copy = *PlumeTools::AddChildPrefab(&root, &go)->get<UIButton>();
  frames();
  EXPECT_EQ(copy.tweenTarget->get<UIWidget>()->color(), copy.disabledColor);
  copy.setIsEnabled(true);
  EXPECT_EQ(copy.tweenTarget->get<UIWidget>()->color(), green);
}

TEST_F(Buttons, ACaptionShiftsAndComesBack) {
  auto& button = addButton<MyUIButton>();
  button.text = &label(go);
  button.text->transform().setLocalPosition({5, 5, 0});
  button.extraSprite = &sprite(go);
  button.bgSprite = &face;
  face.transform().setLocalPosition({20, 0, 0});
  button.pressChange = button.pressBgChange = button.isHideBg = true;
  button.bgPressedOffsetY = -4;
  button.textPressedOffsetX = 2, button.textPressedOffsetY = -2;
  button.UpdateDefaultTextColor({1, 0, 0, 1});
  frames();
  // The face moves after the button has started. The press offset has to be taken from this new
  // place, giving (0, -4) and not (20, -4).
  face.transform().setLocalPosition({});  // to a grid's first cell
  down({});
  EXPECT_EQ(face.transform().localPosition(), Vec3(0, -4, 0));
  EXPECT_FALSE(face.object().active()) << "the first touch shows no hidden background";
  up({});
  down({});
  EXPECT_TRUE(face.object().active());
  // The caption moves from its own place: 5 + 2 = 7 and 5 - 2 = 3.
  EXPECT_EQ(button.text->transform().localPosition(), Vec3(7, 3, 0));
  EXPECT_EQ(button.text->color(), Color::black());
  up({});
  EXPECT_EQ(face.transform().localPosition(), Vec3());
  EXPECT_FALSE(face.object().active());
  EXPECT_EQ(button.text->transform().localPosition(), Vec3(5, 5, 0));
  EXPECT_EQ(button.text->color(), Color(1, 0, 0, 1));
  EXPECT_FALSE(button.extraSprite->object().active());
  button.setIsEnabled(false);
  // The extra sprite belongs to the disabled state, so it was hidden while the button was enabled.
  EXPECT_TRUE(button.extraSprite->object().active());
}

TEST_F(Buttons, AShortTapScalesAllTheWayAndBack) {
  // The start scale equals the pressed factor on purpose. The factor multiplies the start scale,
  // so the smallest value is 0.95 * 0.95 = 0.9025 and the rest is 0.95 again.
  go.transform().setLocalScale(Vec3(0.95f));  // as the pressed factor
  go.add<UIButtonScale>();
  tap({});
  float least = 1;
  // The finger is already up here, yet the scale must still reach its smallest value before it
  // returns; it is sampled after each run of frames to catch that.
  for (int i = 0; i < 20; ++i, frames()) least = std::min(least, go.transform().localScale().x);
  EXPECT_NEAR(least, 0.95f * 0.95f, 0.001f);
  EXPECT_EQ(go.transform().localScale(), Vec3(0.95f));
}

TEST_F(Buttons, AnEffectsOwnLookIsNoRest) {
  go.add<UIButtonScale>();
  frames();
  // This is the scale the effect itself gives when pressed. It must not be taken for a new rest:
  // the press stays at 0.95 instead of 0.9025, and the release goes back to 1.
  go.transform().setLocalScale(Vec3(0.95f));
  down({});
  EXPECT_EQ(go.transform().localScale(), Vec3(0.95f));
  up({});
  wait(0.5f);
  EXPECT_EQ(go.transform().localScale(), Vec3(1));
}

TEST_F(Buttons, WhoComesBackToAHeldButtonSeesItsReleaseAllTheSame) {
  auto& effect = go.add<UIButtonScale>();
  effect.OnPress(true);
  wait(0.3f);
  // Losing focus resets the scale at once. The release that follows must still start a tween of
  // the usual duration, although the scale is already at rest.
  effect.onFocus(false);
  EXPECT_EQ(go.transform().localScale(), Vec3(1));
  effect.OnPress(false);
  frames();
  EXPECT_TRUE(go.get<TweenScale>()->enabled());
  EXPECT_EQ(go.get<TweenScale>()->duration, effect.duration);
}

TEST_F(Buttons, OffsetRotationAndImageFollowThePressAndRestWhenHidden) {
  go.add<UIButtonOffset>();
  go.add<UIButtonRotation>().pressed = {0, 0, -10};
  auto& image = go.add<UIImageButton>();
  image.normalSprite = "up", image.pressedSprite = "down", image.disabledSprite = "off";
  down({});
  wait(0.1f);
  // Turned by 10 degrees the short way, right().x never falls below cos 10 = 0.985; the long way
  // through 350 degrees would take it far lower.
  EXPECT_GT(go.transform().right().x, 0.98f) << "the short way round";
  wait(0.2f);
  EXPECT_EQ(go.transform().localPosition(), Vec3(2, -2, 0));
  EXPECT_EQ(face.spriteName(), "down");
  go.setActive(false);
  // The finger lifts while the object is hidden. Position, rotation and sprite must nevertheless
  // be at rest as soon as it is shown.
  up({});
  go.setActive(true);
  EXPECT_EQ(go.transform().localPosition(), Vec3());
  EXPECT_NEAR(go.transform().right().x, 1, 1e-5);
  EXPECT_EQ(face.spriteName(), "up");
}

TEST_F(Buttons, AnEffectComesBackToWhereOthersHaveLeftItsTarget) {
  // The scale is still growing from 0 to 1 when the effects are added, so a value caught on the
  // way must not become the scale they return to.
  auto& grow = go.add<TweenScale>();  // as a window's that opens
  grow.from = {}, grow.to = Vec3(1), grow.duration = 0.1f;
  grow.Rewind(true);
  go.add<UIButtonScale>();
  go.add<UIButtonOffset>();
  go.add<UIButtonRotation>().pressed = {0, 0, -10};
  wait(0.2f);
  tap({});
  wait(0.6f);
  EXPECT_EQ(go.transform().localScale(), Vec3(1));

  go.transform().setLocalPosition({300, 0, 0});  // a list was sorted
  go.transform().setLocalScale(Vec3(2));
  go.transform().setLocalRotation(quatFromEuler({0, 0, 90}));
  const auto isThere = [&](float scale = 1) {  // a scale is always that of the start
    // Sums the distances from the expected place and scale. At 90 degrees right().x is 0, so its
    // size tells how far the rotation is off.
    return glm::distance(go.transform().localPosition(), {300, 0, 0}) +
               glm::distance(go.transform().localScale(), Vec3(scale)) + std::abs(go.transform().right().x) <
           1e-3f;
  };
  go.setActive(false);
  go.setActive(true);
  wait(0.3f);
  // Nothing has been pressed since the move, so hiding and showing must leave even the scale of 2
  // as it was set.
  EXPECT_TRUE(isThere(2));
  // The second press comes while the first release is still playing, so the offset place of that
  // moment must not be taken for the rest. The third release is cut short by hiding.
  for (int i = 0; i < 3; ++i) {
    down({300, 0});
    frames(2);
    up({300, 0});
    EXPECT_FALSE(isThere());
    if (i == 1) wait(0.6f);  // the others end by the next tap, and by hiding
  }
  // No frames run between hiding and the check, so the effects must put back position, rotation
  // and scale immediately.
  go.setActive(false);
  EXPECT_TRUE(isThere());
}

TEST_F(Buttons, WhatPopsInLaterOrIsASmallerCopyKeepsItsSizeWhenItIsTapped) {
  go.transform().setLocalScale({1, 0.01f, 1});
  go.add<UIButtonScale>();
  frames();
  // The object was nearly flat when the effect started. The full size it has when tapped is what
  // it must come back to.
  go.transform().setLocalScale(Vec3(1));
  tap({});
  wait(0.6f);
  EXPECT_EQ(go.transform().localScale(), Vec3(1));
  Transform& copy = clone(go, &root.transform())->transform();
  copy.setLocalPosition({200, 0, 0});
  copy.setLocalScale(Vec3(0.2f));
  frames();
  // The copy starts at 0.2 and is resized before its tap. It must return to 0.5, neither to its
  // size at the start nor to that of the original.
  copy.setLocalScale(Vec3(0.5f));
  tap({200, 0});
  wait(0.6f);
  EXPECT_EQ(copy.localScale(), Vec3(0.5f));
}

TEST_F(Buttons, EffectsThatShareATargetDontShrinkIt) {
  SceneObject& other = box("other", {200, 0});
  go.add<UIButtonScale>().tweenTarget = &face.transform();
  down({});
  wait(0.3f);
  // The second effect starts while the face is held at its pressed scale, which it must not adopt
  // as its rest.
  other.add<UIButtonScale>().tweenTarget = &face.transform();
  frames();
  up({});
  // The taps alternate without a wait, so the tweens of both effects overlap on one target. A
  // wrong rest would shrink the face a little more with each tap.
  for (const float x : {0, 200, 0, 200}) tap({x, 0});
  wait(1);
  EXPECT_EQ(face.transform().localScale(), Vec3(1));
}

TEST_F(Buttons, ItsNormalLookIsThatOfItsStartOrOfItsProperties) {
  auto& button = addButton<MyUIButton>();
  UILabel& caption = label(go);
  button.text = &caption;
  button.pressChange = true;
  frames();
  const Color red{1, 0, 0, 1}, green{0, 1, 0, 1};
  // These three are set on the sprite directly, not through the button, so the tap brings back the
  // look from the button's start.
  face.setSpriteName("over");  // a mark that vanishes with the tap
  face.setColor(green);
  face.setGrayState(true);
  tap({});
  EXPECT_EQ(face.spriteName(), "up");
  EXPECT_EQ(face.color(), Color::white());
  EXPECT_FALSE(face.grayState());

  button.setNormalSprite("over");
  button.setDefaultColor(green);
  button.UpdateDefaultTextColor(red);
  // These have no properties.
  caption.setEffectColor(green);
  // The effect colour and the place are changed on the caption itself and must survive the
  // presses, unlike the direct changes to the face above.
  caption.transform().setLocalPosition({9, 0, 0});
  // The second pass shows that the first press has not stored its pressed look as the normal one.
  for (int i = 0; i < 2; ++i) {
    down({});
    EXPECT_EQ(face.spriteName(), "down");
    EXPECT_EQ(caption.color(), Color::black());
    // Setting the normal colour while the finger is down must still leave green after the release.
    button.setDefaultColor(green);
    up({});
    EXPECT_EQ(face.spriteName(), "over");
    EXPECT_EQ(face.color(), green);
    EXPECT_EQ(caption.color(), red);
    EXPECT_EQ(caption.effectColor(), green);
    EXPECT_EQ(caption.transform().localPosition(), Vec3(9, 0, 0));
  }
}

TEST_F(Buttons, AGroupKeepsOneToggleChecked) {
  UIToggle &a = addToggle("a", -200, 1, true), &b = addToggle("b", 0, 1);
  addToggle("box", 200, 0);
  frames();
  // At the start each toggle reports its state once, the unchecked ones too.
  EXPECT_EQ(news(), "a+ b- box-");
  EXPECT_EQ(b.activeSprite->GetAlpha(), 0);
  tap({0, 200});
  // The second tap hits the toggle that is already checked. Its group may not become empty, so
  // nothing is reported.
  tap({0, 200});
  EXPECT_EQ(news(), "a- b+");
  wait(0.25f);
  EXPECT_EQ(a.activeSprite->GetAlpha(), 0);
  EXPECT_EQ(b.activeSprite->GetAlpha(), 1);
  EXPECT_EQ(UIToggle::GetActiveToggle(1), &b);

  b.optionCanBeNone = true;
  a.validator = [](bool state) { return !state; };
  // The tap on b now unchecks it, the validator refuses to check a, and the ungrouped box goes on
  // and off again.
  for (const float x : {0, -200, 200, 200}) tap({x, 200});
  EXPECT_EQ(news(), "b- box+ box-");
}

TEST_F(Buttons, AToggleThatWasHiddenKnowsOfLaterChoices) {
  UIToggle &a = addToggle("a", -200, 1, true), &b = addToggle("b", 0, 1);
  frames();
  a.object().setActive(false);
  // The hidden toggle has to lose its check too, and its mark must be gone without a fade when it
  // is shown.
  tap({0, 200});
  a.object().setActive(true);
  EXPECT_FALSE(a.value());
  EXPECT_EQ(a.activeSprite->GetAlpha(), 0);

  // Both are hidden, and a script checks one.
  a.object().setActive(false);
  b.object().setActive(false);
  a.setValue(true);
  // The one that was checked earlier is shown first. It must not win the group back from the
  // script's later choice.
  for (UIToggle* toggle : {&b, &a}) toggle->object().setActive(true);
  EXPECT_EQ(UIToggle::GetActiveToggle(1), &a);
  EXPECT_FALSE(b.value());
}

TEST_F(Buttons, AScriptsChoiceAtTheStartWinsOverTheViews) {
  addToggle("low", -200, 1, true);
  UIToggle& high = addToggle("high", 0, 1);
  addToggle("best", 200, 1, true);
  // This comes before the toggles have started. Both startsActive marks must yield, and the news
  // shows that no toggle reports a state in between.
  high.setValue(true);
  frames();
  EXPECT_EQ(news(), "low- high+ best-");
  EXPECT_EQ(UIToggle::GetActiveToggle(1), &high);
}

TEST_F(Buttons, AToggleThatIsSwitchedWhileHiddenShowsItsNewSide) {
  UIToggle& toggle = addToggle("music", 0, 0);
  auto& slide = sprite(toggle.object()).object().add<TweenPosition>();
  slide.to = {50, 0, 0}, slide.duration = 0.1f;
  // The tween is off at first, so that only the toggle's change sets it going.
  slide.setEnabled(false);
  auto& play = toggle.object().add<UIPlayTween>();
  play.trigger = eTrigger::eOnActivate, play.tweenTarget = slide.owner(), play.resetIfDisabled = true;
  frames();
  for (const bool on : {true, false}) {
    // The tweened sprite is a child of the toggle and is hidden with it, so the switch happens
    // while neither is active.
    toggle.object().setActive(false);
    toggle.setValue(on);
    toggle.object().setActive(true);
    wait(0.25f);
    EXPECT_EQ(slide.transform().localPosition().x, on ? 50 : 0);
  }
}

TEST_F(Buttons, AToggleSwitchesObjectsPlaysTweensAndIsRemembered) {
  UIToggle& toggle = addToggle("music", 0, 0);
  toggle.object().add<UISavedOption>();
  toggle.object().add<UIToggledObjects>().deactivate = {face.owner()};
  auto& slide = go.add<TweenPosition>();
  slide.to = {50, 0, 0}, slide.duration = 0.1f;
  slide.setEnabled(false);
  auto& play = toggle.object().add<UIPlayTween>();
  play.trigger = eTrigger::eOnActivate, play.tweenTarget = &go;
  frames();
  tap({0, 200});
  wait(0.25f);
  EXPECT_FALSE(face.object().active());
  EXPECT_EQ(go.transform().localPosition().x, 50);
  EXPECT_EQ(prefs::number("Plume State: music"), 1);

  UIToggle& later = addToggle("music", 200, 0);
  later.object().add<UISavedOption>();
  frames();
  // The second toggle has the same name and so finds the stored 1, although it was made unchecked.
  EXPECT_TRUE(later.value());
  // The stored choice outlives the test's objects and would check a later toggle of this name.
  prefs::remove("Plume State: music");
}

TEST_F(Buttons, ControlsMayBeDestroyedByTheirOwnCallbacks) {
  UIButton& button = addButton();
  button.duration = 0.2f;
  go.add<UIButtonScale>();
  // The button's object, with its fade and scale effect, is destroyed in the middle of its own
  // click. The listener from addButton() was attached earlier and still reports.
  EventDelegate::AddCallShot(button.onClick, [&](int32_t) { destroyNow(&go); });
  UIToggle &a = addToggle("a", -200, 1, true), &b = addToggle("b", 0, 1);
  frames();
  // While b is being chosen, the callback of a destroys it. The news therefore ends with "a-", no
  // "b+" follows, and the list of toggles must not keep b.
  EventDelegate::AddCallShot(a.onChange, [&](int32_t) { destroyNow(b.owner()); });
  news();
  tap({});
  tap({0, 200});
  EXPECT_EQ(news(), "button a-");
  EXPECT_EQ(UIToggle::list, std::vector{&a});
}
