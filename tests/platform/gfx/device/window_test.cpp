/*
 * Runs a real window in a child process, once to show a picture and once to read a virtual
 * controller. The children report through their exit code or through stderr, and the death tests
 * compare that with what is expected.
 */
#include "platform/app/window.h"

#include <SDL.h>

#include <cstdio>
#include <cstdlib>

#include "platform/app/input.h"
#include "platform/gfx/device/gl.h"
#include "tests/picture_test.h"

using namespace platform;

namespace {

// A window that no display shows. It needs a process of its own: there is one context a process.
[[noreturn]] void presentIntoWindow() {
  // SDL reads this when video starts, so it must be set before the window opens.
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  openWindow(128, 64, false, "test");
  setResolution(64, 32, false);
  overlay::quad({0, 0, 32, 8}, {1, 0, 0, 1});
  frameSlots().draw();
  frameSlots().present();
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  const auto red = [](int x, int y) {
    uint8_t pixel[4] = {};
    glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
    return pixel[0] > 200;
  };
  // The window is twice the screen's size, so the 32 by 8 quad covers 64 by 16 pixels. The last
  // probe would be red if the picture were upside down.
  const bool scaled = red(60, 12) && !red(68, 12) && !red(60, 20) && !red(60, 60);
  _exit(checkGraphics("presenting") && scaled ? 0 : 1);
}

TEST(WindowDeathTest, ShowsTheScreenScaledAndUpright) {
  // Starts the program afresh for the child, so it inherits no context from earlier tests.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(presentIntoWindow(), testing::ExitedWithCode(0), "");
}

[[noreturn]] void playWithAController() {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  // An offscreen window may have no focus, and without this SDL drops controller events then.
  SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
  openWindow(128, 64, false, "test");
  const auto tell = [] {
    pumpWindow();
    input::beginFrame();
    std::fprintf(stderr, "<%g %g %d>", input::axis("Horizontal"), input::axis("Vertical"), input::held(Key::Joystick0));
  };
  const int device = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, 6, 15, 0);
  // Besides reporting the idle state, this pumps the event of the new device. SDL finds a joystick
  // by its instance only once it is opened.
  tell();
  SDL_Joystick* pad = SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(device));
  SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_A, 1);
  SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_DPAD_DOWN, 1);
  // The same 14'000 gives 0 before the 20'000 and 1 after it: a lean takes more to begin than to
  // hold.
  for (const Sint16 lean : {14'000, 20'000, 14'000, -20'000}) {
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTX, lean);
    tell();
  }
  // The buttons are still down here, so the zeros that follow come from the removal alone.
  SDL_JoystickDetachVirtual(device);
  tell();
  _exit(0);
}

TEST(WindowDeathTest, AControllerSteersAndConfirmsAndLetsGoWhenItIsPulledOut) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(playWithAController(), testing::ExitedWithCode(0), "<0 0 0><0 -1 1><1 -1 1><1 -1 1><-1 -1 1><0 0 0>");
}

}  // namespace
