/*
 * Checks how raw fingers become the states of TouchManager, such as began, held, moved, ended and
 * clicked. The fixture registers states whose events write their kind and the finger's number into
 * one string, which the tests take and compare. A touch on the stage runs a frame and then steps
 * the manager, so its events are there when the helper returns. The last test goes the other way
 * and feeds made-up touches to the interface.
 */
#include <gtest/gtest.h>

#include "shelf/ui/InputStates.h"
#include "tests/ui/events/touch_stage.h"

using namespace client;

namespace {

struct Fingers : testing::Test, TouchStage {
  std::string raised;
  uint32_t listen(eInputTouchState kind, int32_t finger = -1) {
    auto state = std::make_shared<TouchState>(kind, finger);
    state->m_touchEvent = [this](TouchState& s, Vec3, Vec3, float, float) {
      // Dropping four characters takes off the eTC_ prefix: eTC_Click of finger 0 becomes "Click0
      // ".
      raised += s.m_strDebug.substr(4) + std::to_string(s.m_iOutCollideFingerID) + " ";
      return true;
    };
    return touches.AutoRegTouchState(std::string(enumOf<eInputTouchState>().text(kind)), state);
  }
  std::string take() { return std::exchange(raised, ""); }
};

}  // namespace

TEST_F(Fingers, AreClicksHoldsOrMoves) {
  for (int kind = 1; kind <= 5; ++kind) listen(eInputTouchState(kind));
  down({});
  // 15 pixels are not yet a move, and lifted at 1 the touch is still a click. Further down 20
  // pixels are a move, and then even 10 count, since the finger is moving already.
  move({15, 0});
  up({1, 0});
  EXPECT_EQ(take(), "Began0 Ended0 Click0 ");
  EXPECT_EQ(touches.GetLastClickPos(), Vec3(onScreen({1, 0}), 0));

  down({});
  wait(1);
  move({1, 0});
  move({20, 0});
  move({10, 0});
  up({10, 0});
  EXPECT_EQ(take(), "Began0 Stationary0 Moved0 Moved0 Ended0 ");
  // The step of 1 pixel is left out, and the lift adds its place again.
  EXPECT_EQ(*touches.GetFingerIDkPathPots(0),
            (std::vector{onScreen({}), onScreen({20, 0}), onScreen({10, 0}), onScreen({10, 0})}));

  down({});
  finger(TouchPhase::Cancelled, {});
  down({});
  wait(0.3f);
  up({});
  EXPECT_EQ(take(), "Began0 Ended0 Began0 Ended0 ");

  setManualStep(0.6);
  down({});
  up({});
  EXPECT_EQ(take(), "Began0 Ended0 Click0 ") << "the frame was slow, not the finger";
}

TEST_F(Fingers, TheWorldHearsAMouseThatTheInterfaceFeelsHover) {
  listen(eInputTouchState::eTC_Click);
  box("button", {});
  useMouse();
  take();
  mouse({});
  strike(Key::Mouse0);
  EXPECT_EQ(take(), "Click0 ");
  EXPECT_EQ(heard(), "button.hover(1) button.press(1) button.select(1) button.press(0) button.hover(1) button.click");
}

TEST_F(Fingers, StatesListenToOneFingerUntilTheyAreRemoved) {
  // Fingers are numbered in order of arrival: device number 5 becomes finger 0, and 6 becomes
  // finger 1.
  const uint32_t handle = listen(eInputTouchState::eTC_Began, 1);
  EXPECT_EQ(listen(eInputTouchState::eTC_DoubleClick), 0u);
  down({}, 5);
  down({50, 0}, 6);
  up({50, 0}, 6);
  EXPECT_EQ(touches.GetTouchCount(), 2);
  touches.UnRegTouchState(handle);
  down({50, 0}, 6);
  EXPECT_EQ(take(), "Began1 ");
  EXPECT_FALSE(touches.IsTouched(10));
}

TEST_F(Fingers, AStateThatIsRegisteredTwiceIsRemovedTwice) {
  int heard = 0;
  auto state = std::make_shared<TouchState>(eInputTouchState::eTC_Began);
  state->m_touchEvent = [&](TouchState&, Vec3, Vec3, float, float) { return ++heard, true; };
  touches.AutoRegTouchState("first", state);
  const uint32_t handle = touches.AutoRegTouchState("second", state);
  for (const int expected : {2, 1, 0}) {
    tap({});
    EXPECT_EQ(std::exchange(heard, 0), expected);
    // The one handle serves both registrations, a call for each. The last round calls once more
    // with nothing left.
    touches.UnRegTouchState(handle);
  }
}

TEST_F(Fingers, AHandlerThatAnotherHasEndedHearsNothingFromTheNextStepOn) {
  uint32_t second = 0;
  auto first = std::make_shared<TouchState>(eInputTouchState::eTC_Began);
  // first runs before second and removes it in the middle of a step; that step still reaches
  // second.
  first->m_touchEvent = [&](TouchState&, Vec3, Vec3, float, float) { return touches.UnRegTouchState(second), true; };
  touches.AutoRegTouchState("first", first);
  second = listen(eInputTouchState::eTC_Began);
  down({});
  EXPECT_EQ(take(), "Began0 ");
  down({}, 1);
  EXPECT_EQ(take(), "");
}

TEST_F(Fingers, MadeUpOnesReachTheInterface) {
  box("button", {});
  frames();
  ENGINE_EXT_INPUT::Init();
  ENGINE_EXT_INPUT::touches[0].position = onScreen({});
  UICamera::GetInputTouch = bind<&ENGINE_EXT_INPUT::GetTouch>();
  UICamera::GetInputTouchCount = [] { return 1; };
  frames();
  ENGINE_EXT_INPUT::touches[0].phase = TouchPhase::Ended;
  frames();
  // Both hooks are static and would feed the made-up finger to later tests.
  UICamera::GetInputTouch = nullptr;
  UICamera::GetInputTouchCount = nullptr;
  EXPECT_EQ(heard(), "button.press(1) button.select(1) button.press(0) button.click");
}
