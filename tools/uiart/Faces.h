// The atlas "faces": the chat's animated faces 1 to 30 and its four markers. Frame n of face k is "f" and the four
// digits of (k - 1) * 100 + n.
#pragma once

#include "platform/base/number.h"
#include "tools/uiart/Icons.h"

namespace art {

// Six kinds of eyes and five mouths make the thirty. `beat` goes from 0 up to 1 and back while it plays.
inline Sketch face(int number, float beat) {
  const Vec2 eye(11.5f, 18.5f);
  const Shape arch = disc(eye - Vec2(0, 1.5f), 3).outline(1.6f) & above(17.5f),
              dot = oval(eye, {1.7f, 2.6f - 1.8f * beat});
  const Shape eyes[] = {
      dot.mirrored(16),
      arch.mirrored(16),
      dot | arch.moved({9, 0}),
      heart(eye, 3.4f + beat).mirrored(16),
      (dot | stroke({{8.5f, 23.5f}, {14, 21.5f}}, 1.5f)).mirrored(16),
      (box(eye, {4, 2.8f}, 2) | stroke({{5, 20}, {16, 20}}, 1.4f)).mirrored(16),
  };
  const Shape mouths[] = {
      disc({16, 15}, 6 + beat).outline(1.6f) - above(12),
      oval({16, 13}, {6, 5 + 1.5f * beat}) - above(12.5f),
      oval({16, 10}, {2 + beat, 2.2f + beat}),
      disc({16, 4.5f}, 6 + beat).outline(1.6f) & above(8),
      stroke({{12, 10.5f + beat}, {20, 10.5f - beat}}, 1.6f),
  };
  const Vec2 hop(0, 2 * beat - 1);
  const int look = number % 6;
  Sketch c(32, 32);
  c.solid(disc(Vec2(16) + hop, 13), look == 4 ? Shade{0xE86830, 0xFFC060} : Shade{0xF0A828, 0xFFEC80});
  c.fill(oval({7.5f, 13.5f}, {2.4f, 1.6f}).mirrored(16).moved(hop), {0xFF6050, 0xFF6050, 0.45f});
  c.fill(eyes[look].moved(hop), look == 3 ? Shade{0xE02838, 0xE02838} : Shade{0x40240C, 0x40240C});
  return c.fill(mouths[number % 5].moved(hop), {0x70240C, 0x70240C});
}

inline Sheet facesAtlas() {
  constexpr int frames[] = {8, 2,  12, 2, 4, 5, 2, 2,  4, 2,  4, 2, 8, 4, 13,
                            3, 10, 10, 8, 6, 9, 4, 10, 4, 11, 6, 5, 8, 2, 9};
  Sheet sheet;
  for (int k = 0; k < int(std::size(frames)); ++k)
    for (int n = 0; n < frames[k]; ++n)
      sheet.add("f" + padded(k * 100 + n + 1, 4),
                face(k, 0.5f - 0.5f * std::cos(6.2831853f * float(n) / float(frames[k]))));

  sheet.add("f3001", Sketch(32, 32).solid(
                         (disc({16, 20}, 9) | polygon({{9, 15}, {16, 3}, {23, 15}})) - disc({16, 20}, 3.5f), kMint));
  const Shape waves =
      (disc({8, 16}, 10).outline(2.5f) | disc({8, 16}, 17).outline(2.5f)) & polygon({{6, 16}, {32, -6}, {32, 38}});
  sheet.add("f3101", Sketch(32, 32).solid(waves | disc({8, 16}, 3.5f), kBlue));
  for (const auto& [name, shade] : {std::pair("f3201", kRed), std::pair("f3301", kViolet)})
    sheet.add(name, Sketch(32, 32).solid(box({16, 16}, {10, 13}, 2), shade).solid(disc({16, 19}, 3.5f), kBrass));
  return sheet;
}

}  // namespace art
