// Keys, and the components that wire events without code.
#include <gtest/gtest.h>

#include "platform/object/message.h"
#include "tests/ui/events/touch_stage.h"
#include "ui/events/UIEventListener.h"
#include "ui/events/UIForwarders.h"
#include "ui/events/UIKeyBinding.h"
#include "ui/events/UIKeyNavigation.h"
#include "ui/events/UITooltip.h"
#include "ui/sprites/UISprite.h"
#include "ui/text/UILabel.h"

using namespace client;

namespace {

struct Keys : testing::Test, TouchStage {
  UIKeyNavigation& element(const std::string& name, Vec2 at) { return box(name, at).add<UIKeyNavigation>(); }
  // Striking takes two frames, press and release. An arrow that finds no target leaves the hover
  // alone, so the old name comes back.
  std::string arrow(Key key) {
    strike(key);
    return UICamera::hoveredObject() ? UICamera::hoveredObject()->name() : "";
  }
};
using Wiring = Keys;

}  // namespace

TEST_F(Keys, ArrowsMoveToTheNearestAndReturnClicks) {
  element("start", {0, 0}).startsSelected = true;
  // The straight way to aside is about 149 units, less than the 200 to ahead. Counting its 100
  // sideways twice makes about 228, and so Right prefers ahead.
  element("aside", {110, 100});
  UIKeyNavigation& ahead = element("ahead", {200, 0});
  UIKeyNavigation& secret = element("secret", {-200, 0});
  // An explicit element stays out of the others' search: it lies straight to the left of start,
  // yet Left finds nothing. Nor does it search by itself, so Right from it stays put.
  secret.constraint = eConstraint::eExplicit;
  frames(2);
  EXPECT_EQ(arrow(Key::Left), "start");
  EXPECT_EQ(arrow(Key::Right), "ahead") << "being off to the side counts twice";
  ahead.onDown = secret.owner();
  EXPECT_EQ(arrow(Key::Down), "secret");
  EXPECT_EQ(arrow(Key::Right), "secret");

  heard();
  strike(Key::Return);
  EXPECT_EQ(heard(), "secret.press(1) secret.select(1) secret.press(0) secret.click");
  frames();
  EXPECT_FALSE(UICamera::isOverUI());
}

TEST_F(Keys, AHeldArrowStepsFourTimesASecondAndTabGoesOn) {
  for (int i = 0; i < 7; ++i) element(std::to_string(i), {i * 110 - 330, 0});
  frames();
  key(Key::Right, true);
  // 0.7 seconds are 23 frames, and with the frame of the press 24. That has room for steps at 0,
  // 0.25 and 0.5 seconds, which lead from 0 to 3.
  wait(0.7f);
  key(Key::Right, false);
  EXPECT_EQ(UICamera::hoveredObject()->name(), "3") << "it begins at the first element";
  key(Key::LeftShift, true);
  // Calling OnKey directly puts both calls between the same two frames, so the second is ignored.
  // The held Shift turns Tab around, from 3 to 2.
  UIKeyNavigation::current()->OnKey(Key::Tab);
  UIKeyNavigation::current()->OnKey(Key::Tab);
  EXPECT_EQ(UICamera::hoveredObject()->name(), "2") << "one step a frame";

  UICamera::ignoreControllerInput = true;
  EXPECT_EQ(arrow(Key::Right), "2");
  // The flag is static and would outlive the stage, which doesn't reset it.
  UICamera::ignoreControllerInput = false;
}

TEST_F(Keys, ABindingClicksOnlyWithItsModifier) {
  auto& binding = box("save", {300, 200}).add<UIKeyBinding>();
  binding.keyCode = Key::S;
  binding.modifier = eModifier::eControl;
  input::feedMouse({});
  strike(Key::S);
  EXPECT_EQ(heard(), "");
  key(Key::LeftControl, true);
  strike(Key::S);
  EXPECT_EQ(heard(), "save.press(1) save.press(0) save.click");
  EXPECT_TRUE(UIKeyBinding::IsBound(Key::S));
  EXPECT_EQ(binding.ToString(), "eControl+S");
}

TEST_F(Keys, ArrowsAndReturnStayInTheTopmostWindow) {
  element("start", {0, 0}).startsSelected = true;
  UIKeyNavigation& buy = element("buy", {0, -200});
  frames(2);
  EXPECT_EQ(arrow(Key::Down), "buy");

  SceneObject& window = PlumeTools::AddChildStepLayer(&root);
  window.add<UIPanel>().setDepth(1);
  box("blocker", {}, -1, {800, 600}, &window);
  frames();
  heard();
  strike(Key::Return);
  EXPECT_EQ(heard(), "") << "there is nothing to choose";
  box("yes", {-200, 100}, 0, {100, 100}, &window).add<UIKeyNavigation>();
  box("no", {200, 100}, 0, {100, 100}, &window).add<UIKeyNavigation>();
  EXPECT_EQ(arrow(Key::Right), "no");
  // buy is lower on the screen than no, but its panel is beneath the window, so Down doesn't reach
  // it.
  EXPECT_EQ(arrow(Key::Down), "no");

  UICamera::setHoveredObject(buy.owner());
  window.setActive(false);
  EXPECT_EQ(arrow(Key::Up), "start") << "from where he was";
}

TEST_F(Keys, OnlyTheTopmostWindowHearsAKey) {
  SceneObject& window = PlumeTools::AddChildStepLayer(&root);
  window.add<UIPanel>().setDepth(1);
  for (SceneObject* close : {&box("below", {}), &box("above", {}, 0, {100, 100}, &window)})
    close->add<UIKeyBinding>().keyCode = Key::B;
  frames();
  strike(Key::B);
  EXPECT_EQ(heard(), "above.press(1) above.press(0) above.click");
  // It is closed by the key itself.
  key(Key::B, true);
  // The window goes between press and release of one key. What that stroke leaves in the ears is
  // dropped; the next full one must reach below.
  window.setActive(false);
  key(Key::B, false);
  heard();
  strike(Key::B);
  EXPECT_EQ(heard(), "below.press(1) below.press(0) below.click");
}

TEST_F(Wiring, AListenerRunsItsPassesInOrderWithTheObjectsIds) {
  SceneObject& button = box("button", {});
  auto& listener = UIEventListener::Get(button);
  std::string ran;
  const auto noting = [&](const char* name) -> UI::VoidDelegate {
    return [&ran, name](SceneObject*, int32_t id) { ran += name + std::to_string(id) + " "; };
  };
  // It removes itself while the pass is running; the click handler behind it must still get its
  // turn in that same click.
  UI::VoidDelegate once = [&](SceneObject*, int32_t) { ran += "once ", listener.RemoveonClick(once); };
  const UI::VoidDelegate click = noting("click");
  listener.RegistonAfterClick(noting("after"));
  listener.RegistonClick(once);
  listener.RegistonClick(click);
  // The same delegate again adds nothing: a tap gives a single click7.
  listener.RegistonClick(click);
  listener.RegistonBeforeClick(noting("before"));
  listener.RegistonDragEnd(noting("end"));
  // The id reaches the click pass; the passes before and after it get 0.
  StreamDataBehaviour::s_DicClickID.set(button, 7);
  frames();
  tap({});
  tap({});
  EXPECT_EQ(std::exchange(ran, ""), "before0 once click7 after0 before0 click7 after0 ");
  listener.RemoveonAfterClick(nullptr);
  send(button, "OnClick");
  EXPECT_EQ(std::exchange(ran, ""), "before0 click7 ");
  EXPECT_EQ(StreamDataBehaviour::s_UserID, 7) << "of the last that was told";

  // With its collider off the button refuses a click but still hears the end of a drag, so a drag
  // already under way can finish.
  button.get<Collider2DQuick>()->setEnabled(false);
  send(button, "OnClick");
  send(button, "OnDragEnd");
  EXPECT_EQ(ran, "end0 ");
}

TEST_F(Wiring, TriggersForwardersAndMessages) {
  SceneObject &source = box("source", {}), &target = box("target", {200, 0});
  box("child", {}, 0, {1, 1}, &target);
  auto& forward = source.add<UIForwardEvents>();
  forward.target = &target;
  forward.onClick = true;
  auto& back = target.add<UIForwardEvents>();
  back.target = &source;
  // The two forward to each other. A click goes from source to target and back once, and must end
  // there instead of circling.
  back.onClick = true;
  auto& message = source.add<UIButtonMessage>();
  message.target = &target;
  message.functionName = "OnDrop";
  message.trigger = eUIButtonMessageTrigger::eOnRelease;
  message.includeChildren = true;
  source.add<UIEventTrigger>().onPress.push_back(std::make_shared<EventDelegate>(&back, "OnLongPress"));
  frames();
  tap({});
  EXPECT_EQ(heard(),
            "source.press(1) target.long source.select(1) source.press(0) target.drop(source) child.drop(source) "
            "source.click target.click source.click");
}

TEST_F(Wiring, TheTooltipStaysOnTheScreenAndLeavesWithItsObject) {
  auto& tooltip = PlumeTools::AddChild_Plume<UITooltip>(&root);
  // Closing the later one mustn't leave Show without a tooltip: the first has to answer below.
  destroyNow(PlumeTools::AddChild_Plume<UITooltip>(&root).owner());  // a view's own, which was closed again
  tooltip.background = &PlumeTools::AddWidget<UISprite>(tooltip.owner());
  UILabel& label = *(tooltip.text = &PlumeTools::AddWidget<UILabel>(tooltip.owner()));
  label.setTrueTypeFont(&Font::builtIn());
  label.setOverflowMethod(eOverflow::eResizeFreely);
  label.setRawPivot(ePivot::eTopLeft);
  // This offset is the padding; counted on both sides it gives the (20, 12) below.
  label.transform().setLocalPosition({10, -6, 0});
  SceneObject& item = box("item", {390, -290});
  UIEventListener::Get(item).RegistonTooltip(
      [](SceneObject*, bool show, int32_t) { UITooltip::Show(show ? "Sword" : ""); });
  useMouse();
  mouse({390, -290});
  wait(2.5f);
  ASSERT_TRUE(UITooltip::isVisible());
  EXPECT_EQ(label.GetAlpha(), 1);
  const Vec2 size = label.printedSize() + Vec2(20, 12);
  EXPECT_EQ(Vec2(tooltip.background->width(), tooltip.background->height()), size);
  // The item is 10 units from the lower right corner, so the tooltip is pushed back until it fits.
  // A size of (100, 32) would put it at (300, -268).
  EXPECT_EQ(Vec2(tooltip.transform().localPosition()), Vec2(400 - size.x, size.y - 300));

  destroyNow(&item);
  // The mouse stays where it is; the loss of the item alone has to fade the text out.
  wait(1.5f);
  EXPECT_EQ(label.GetAlpha(), 0);
}
