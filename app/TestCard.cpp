/*
 * Draws a test picture over the whole screen from plain rectangles and texts, anew at each call of
 * onGui. It keeps nothing between calls: sizes, time and touches are read afresh, so the picture
 * follows a resized screen. The background is drawn first because it is opaque and would hide
 * whatever came before it.
 */
#include "app/TestCard.h"

#include <cmath>

#include "platform/app/input.h"
#include "platform/app/time.h"
#include "platform/app/wall_clock.h"
#include "platform/base/number.h"
#include "platform/gfx/services.h"
#include "platform/registry/registry.h"

namespace client {

void TestCard::describe(ClassOf<TestCard>& c) { c.name("TestCard").base<Component>(); }

void TestCard::onGui() {
  const float width = float(screenWidth()), height = float(screenHeight());
  // The unit for texts and small shapes: a screen 1080 pixels high gives 60.
  const float line = height / 18;
  overlay::quad({0, 0, width, height}, {0.09f, 0.10f, 0.13f, 1});

  // Full and half colours, then a row from black to white.
  static constexpr Color colors[] = {{1, 1, 1, 1}, {1, 1, 0, 1}, {0, 1, 1, 1}, {0, 1, 0, 1},
                                     {1, 0, 1, 1}, {1, 0, 0, 1}, {0, 0, 1, 1}};
  // A fraction is kept, so that the seven bars together fill the width: 1920 pixels give about
  // 274.3 each.
  const float bar = width / float(std::size(colors));
  for (size_t i = 0; i < std::size(colors); ++i) {
    const Color& c = colors[i];
    overlay::quad({bar * float(i), height * 0.7f, bar, height * 0.3f}, c);
    overlay::quad({bar * float(i), height * 0.62f, bar, height * 0.08f}, {c.r / 2, c.g / 2, c.b / 2, 1});
  }
  constexpr int greys = 16;
  for (int i = 0; i < greys; ++i) {
    // Divided by 15 and not by 16, so the last of the sixteen steps is full white: 0 gives 0, 15
    // gives 1.
    const float grey = float(i) / (greys - 1);
    overlay::quad({width * float(i) / greys, height * 0.54f, width / greys, height * 0.08f}, {grey, grey, grey, 1});
  }

  overlay::text({0, height * 0.38f, width, line * 2}, "没有找到游戏世界", {.size = line * 1.4f});
  overlay::text({0, height * 0.31f, width, line}, "There is no game world here yet.",
                {.size = line * 0.7f, .color = {0.7f, 0.75f, 0.8f, 1}});

  // A bar that fills in four seconds shows that frames follow one another.
  const Rect frame{width * 0.25f, height * 0.2f, width * 0.5f, line * 0.5f};
  // The remainder is taken before the value is narrowed to float, which keeps the motion smooth
  // after a long run. At 10 s the remainder is 2 and the bar half full.
  const float share = float(std::fmod(unscaledTime(), 4.0)) / 4;
  overlay::quad(frame, {0.2f, 0.22f, 0.27f, 1});
  overlay::quad({frame.x, frame.y, frame.width * share, frame.height}, {0.95f, 0.7f, 0.25f, 1});
  overlay::text({line, line / 2, width - 2 * line, line},
                toText(screenWidth()) + " x " + toText(screenHeight()) + "    " + timeText("yyyy-MM-dd HH:mm:ss"),
                {.size = line * 0.6f, .color = {0.7f, 0.75f, 0.8f, 1}, .alignX = -1});

  for (int i = 0; i < input::touchCount(); ++i) {
    const Touch& touch = input::touch(i);
    // Half a line is taken off both ways, so the square's centre lies on the touch.
    overlay::quad({touch.position.x - line / 2, touch.position.y - line / 2, line, line}, {1, 1, 1, 0.6f});
    overlay::text({touch.position.x - line, touch.position.y + line / 2, line * 2, line}, toText(touch.finger),
                  {.size = line * 0.7f});
  }
}

}  // namespace client
