// The atlas "common": frames, buttons and all that controls are made of. What is white is meant to be tinted.
#pragma once

#include "tools/uiart/Shapes.h"

namespace art {

// The line that folds back in each corner of a frame.
inline Shape foldedLine(const Sketch& sketch, float margin) {
  // The middle doubles as half the size: 128 by 160 with a margin of 22.5 gives half = (41.5,
  // 57.5), a frame from 22.5 to 105.5 across.
  const Vec2 half = sketch.middle() - margin, middle = sketch.middle();
  return {[=](Vec2 p) {
    // Measured inward from the nearest corner, so one square from 0 to 12 serves all four corners.
    // Two of its sides lie on the frame's own line, and the other two make the fold.
    const Vec2 corner = half - glm::abs(p - middle);
    const float along = std::abs(boxDistance(p, middle, half, 0)),
                fold = std::abs(boxDistance(corner, {6, 6}, {6, 6}, 0));
    // The distance to the nearer line less 0.5 is negative within half a pixel of it, which makes
    // a line one pixel wide.
    return std::min(along, fold) - 0.5f;
  }};
}

inline void addFrames(Sheet& sheet) {
  for (const bool head : {true, false}) {
    Sketch c(128, 160);
    const Shape body = c.plate(14, 12);
    // The plate stands 14 in from the edges, just enough for a shadow that reaches 13 and is moved
    // down by 1.
    c.glow(body.moved({0, -1}), hex(0x000000, 0.7f), 13).fill(body, {0x122433, 0x1E3A4C, 0.97f});
    if (head)
      c.fill(body & above(90), {0x1A3044, 0x43868A}).fill(box({64, 90}, {42, 0.5f}), {0xD8B878, 0xD8B878, 0.8f});
    c.rim(body, kDimGold, 2).fill(foldedLine(c, 22.5f), {0x8A6530, 0xF2D9A0, 0.55f});
    // The border must hold what may not stretch. y grows upward: a top border of 74 reaches down
    // to 160 - 74 = 86 and so takes in the head, which begins at 90. The folds end at 22.5 + 12 =
    // 34.5, inside the 40 of the other sides.
    sheet.add(head ? "window" : "frame", c, {40, head ? 74 : 40, 40, 40});
  }
  Sketch inset(48, 48);
  sheet.add("inset",
            inset.fill(inset.plate(1, 8), {0x0A1622, 0x060F18, 0.7f}).rim(inset.plate(1, 8), {0x3C5A6C, 0x1B3040}, 1),
            {14});
  Sketch plate(48, 48);
  sheet.add("plate",
            plate.fill(plate.plate(1, 8), {0x1C3446, 0x27485C}).rim(plate.plate(1, 8), {0x2C4A5E, 0x4E7488}, 1), {14});
  Sketch chosen(48, 48);
  sheet.add("highlight",
            chosen.fill(chosen.plate(1, 8), {0x2E8F8A, 0x3FA79B, 0.45f}).rim(chosen.plate(1, 8), kGold, 1.5f), {14});
  Sketch tip(64, 64);
  tip.glow(tip.plate(8, 8), hex(0x000000, 0.7f), 8).fill(tip.plate(8, 8), {0x0A1622, 0x12283A, 0.96f});
  sheet.add("tooltip", tip.rim(tip.plate(8, 8), kDimGold, 1.2f), {20});

  Sketch ribbon(192, 40);
  ribbon.paint([](float x, float y) {
    // The edges stand in falling order, so strength is full up to 30 from the middle and gone at
    // 96. The border of 70 leaves x from 70 to 122 to stretch, at most 26 from the middle, where
    // strength is even. The rule below keeps to the same: 8 against 10.
    const float strength = smooth(96, 30, std::abs(x - 96));
    return faded(y < 1.5f || y > 38.5f ? hex(0xE8C888, 0.9f) : hex(0x081420, 0.78f), strength);
  });
  sheet.add("ribbon", ribbon, {70, 4});
  Sketch rule(128, 4);
  rule.paint([](float x, float y) { return hex(0xE8C888, smooth(64, 10, std::abs(x - 64)) * line(y - 2, 1.4f)); });
  sheet.add("rule", rule, {56, 0});
  Sketch weave(32, 32);
  // One pixel larger than the picture on each side, so that no softened edge shows where tiles
  // meet. The diamond's corners touch the middles of the sides, which joins its lines to those of
  // the next tile.
  weave.fill(weave.plate(-1, 0), {0x16303F, 0x16303F});
  sheet.add("tile", weave.fill(polygon({{16, 0}, {32, 16}, {16, 32}, {0, 16}}).outline(1.2f) | disc({16, 16}, 2),
                               {0x2F6068, 0x2F6068}));
}

// Adds a light that starts sharply at half height, is strongest there and weakens towards the top.
// Multiplying by cover keeps it inside the shape, and the rim comes last so that the light doesn't
// wash over it.
inline Sketch glossy(int width, int height, const Shape& shape, Shade shade, Shade edge = kGold, float gloss = 0.2f) {
  Sketch c(width, height);
  c.fill(shape, shade).paint([&](float x, float y) {
    const float h = y / float(height);
    return hex(0xFFFFFF, gloss * smooth(0.49f, 0.53f, h) * smooth(1.1f, 0.5f, h) * cover(shape({x, y})));
  });
  return c.rim(shape, edge, 1.8f);
}

inline void addButtons(Sheet& sheet) {
  // A radius equal to half the height makes the ends half circles. They take x from 2 to 28 and
  // from 44 to 70, so a border of 30 keeps them round while the 12 pixels between stretch.
  const Shape pill = box({36, 28}, {34, 26}, 26), round = disc({26, 26}, 24);
  const Shade grey{0x5C6670, 0x9AA4AC};
  // A shade runs from its low colour to its high one. "button_pressed" puts the lighter colour
  // first, the reverse of "button_hover", and has little gloss, so that it looks sunk.
  const std::tuple<const char*, Shade, Shade, float> buttons[] = {
      {"button", kJade, kGold, 0.22f},
      {"button_hover", {0x28857E, 0x55C4B5}, kGold, 0.26f},
      {"button_pressed", {0x27776F, 0x144F4C}, kDimGold, 0.05f},
      {"button_disabled", {0x39434C, 0x56626C}, grey, 0.1f},
      {"button_dark", kSlate, kGold, 0.2f},
      {"button_gold", {0xB0701E, 0xEBB64E}, kGold, 0.25f},
      {"button_red", {0x7A2420, 0xC4553E}, kGold, 0.2f},
      {"button_send", {0x7A2420, 0xC4553E}, kGold, 0.2f},  // languages letter it
  };
  for (const auto& [name, shade, edge, gloss] : buttons)
    sheet.add(name, glossy(72, 56, pill, shade, edge, gloss), {30, 0});
  sheet.add("round", glossy(52, 52, round, kJade));
  sheet.add("round_dark", glossy(52, 52, round, kSlate));

  // Reaches from y = -23 to 47: the lower corners and the lower rim fall outside the picture,
  // which leaves a flat, open foot.
  const Shape tab = box({32, 12}, {31, 35}, 12);
  sheet.add("tab", glossy(64, 48, tab, {0x14242F, 0x2C4252}, {0x3C5A6C, 0x5E8094}, 0.06f), {16, 16, 16, 2});
  sheet.add("tab_on", glossy(64, 48, tab, kJade, kGold, 0.14f), {16, 16, 16, 2});

  for (const bool on : {false, true}) {
    Sketch field(48, 48);
    field.fill(field.plate(1, 9), {0x10222F, 0x060F18, 0.95f})
        .rim(field.plate(1, 9), on ? kGold : Shade{0x5E8094, 0x3C5A6C}, 1.5f);
    sheet.add(on ? "field_on" : "field", field, {14});
  }
  // The "_on" pictures hold the mark alone and have the size of their well, so they are to be laid
  // over it, not shown in its place. With an inset of 2 and a radius of 16, the 32 pixels of the
  // radio's plate become a circle.
  for (const bool square : {true, false}) {
    Sketch well(36, 36), mark(36, 36);
    const Shape edge = well.plate(2, square ? 7 : 16);
    sheet.add(square ? "toggle" : "radio", well.fill(edge, {0x16293A, 0x081420}).rim(edge, kDimGold, 1.6f));
    mark.solid(square ? stroke({{10, 19}, {16, 11}, {28, 27}}, 5) : disc({18, 18}, 8), {0x2FA898, 0x9CF5DC});
    sheet.add(square ? "toggle_on" : "radio_on", mark);
  }
}

inline void addBars(Sheet& sheet) {
  Sketch back(48, 20);
  sheet.add("bar_back", back.fill(back.plate(1, 9), {0x16293A, 0x081420, 0.92f}).rim(back.plate(1, 9), kDimGold, 1.4f),
            {12, 0});
  const std::pair<const char*, Shade> fills[] = {{"bar", {0x1F7E78, 0x6FDCC8}},
                                                 {"bar_gold", {0xC0801E, 0xFFE08A}},
                                                 {"bar_red", {0x9A2620, 0xF47C5E}},
                                                 {"bar_blue", {0x1E58A8, 0x74BCF8}}};
  // A radius of 6 on a height of 12 gives round ends, which the border of 7 keeps from stretching.
  for (const auto& [name, shade] : fills) {
    Sketch fill(32, 12);
    sheet.add(name, fill.fill(fill.plate(0, 6), shade).fill(box({16, 8.5f}, {12, 1}, 1), {0xFFFFFF, 0xFFFFFF, 0.3f}),
              {7, 0});
  }
  Sketch thumb(40, 40);
  thumb.glow(disc({20, 19}, 13), hex(0x000000, 0.7f), 6).solid(disc({20, 20}, 13), kGold);
  sheet.add("thumb", thumb.solid(disc({20, 20}, 6), {0x1F8E84, 0x7FE8D4}));
  Sketch track(12, 32), slider(12, 32);
  sheet.add("scroll_back", track.fill(box({6, 16}, {3, 15}, 3), {0x050D16, 0x050D16, 0.7f}), {5, 8});
  sheet.add("scroll_thumb", slider.fill(slider.plate(1, 5), {0xB8904C, 0xE8CC90}), {5, 8});

  Sketch pad(160, 160), knob(72, 72);
  pad.fill(disc({80, 80}, 76), {0x081420, 0x16293A, 0.5f}).rim(disc({80, 80}, 76), {0x8A6530, 0xF2D9A0, 0.8f}, 2);
  // A single triangle with its tip at y = 144, turned about the middle of the pad, gives the four
  // arrows.
  for (const float turn : {0, 90, 180, 270})
    pad.fill(polygon({{72, 134}, {88, 134}, {80, 144}}).turned(turn, {80, 80}), {0xE8C888, 0xE8C888, 0.7f});
  sheet.add("stick_back", pad);
  sheet.add(
      "stick",
      knob.glow(disc({36, 35}, 28), hex(0, 0.6f), 7).solid(disc({36, 36}, 28), kGold).solid(disc({36, 36}, 23), kJade));
}

inline void addSlots(Sheet& sheet) {
  Sketch slot(80, 80), chosen(88, 88), rank(80, 80);
  slot.paint([&](float x, float y) {
    // Lighter in the middle and darker outwards, half mixed at a distance of 25. The plate's cover
    // serves as opacity and cuts the corners.
    return faded(mixed(hex(0x27485C), hex(0x0A1824), glm::length(Vec2(x, y) - 40.f) / 50),
                 cover(slot.plate(2, 9)({x, y})));
  });
  sheet.add("slot", slot.rim(slot.plate(2, 9), {0x3C5A6C, 0x6C90A4}, 1.6f), {14});
  // Eight pixels larger than the slot, to leave room for the glow. Centred over it, the line's
  // plate is 88 - 10 = 78 wide against the slot's 80 - 4 = 76, so it lies one pixel further out.
  chosen.glow(chosen.plate(7, 9).outline(1), hex(0xFFD98A, 0.9f), 7)
      .rim(chosen.plate(5, 10), {0xFFD98A, 0xFFF6E0}, 2.5f);
  sheet.add("slot_on", chosen, {22});
  rank.paint([&](float x, float y) {
    // The distance is negative inside. The tint begins 16 pixels in and grows to 0.4 at the edge,
    // so the middle stays clear for what lies in the slot. The border of 22 covers 2 + 16 = 18 and
    // keeps the fade from stretching.
    const float d = rank.plate(2, 9)({x, y});
    return hex(0xFFFFFF, 0.4f * smooth(-16, 0, d) * cover(d));
  });
  sheet.add("slot_rank", rank.rim(rank.plate(2, 9), kWhite, 2), {22});
}

inline void addSigns(Sheet& sheet) {
  const Shape lens = disc({14, 18}, 8).outline(3.5f) | stroke({{20, 12}, {27, 5}}, 4.5f);
  const Shape lock = (box({16, 11}, {10, 8}, 2) | box({16, 19}, {6, 9}, 6).outline(3)) - disc({16, 11}, 2.5f);
  // The disc cuts the star's eight points, which reach to 17, at 13.5 and so makes blunt teeth of
  // them.
  const Shape gear = (star({16, 16}, 17, 9, 8) & disc({16, 16}, 13.5f)) - disc({16, 16}, 4.5f);
  const std::pair<const char*, Shape> signs[] = {
      {"arrow", stroke({{12, 6}, {22, 16}, {12, 26}}, 5)},
      {"arrow_down", polygon({{8, 21}, {24, 21}, {16, 10}}).grown(1.5f)},
      {"close", stroke({{8, 8}, {24, 24}}, 4.5f).mirrored(16)},
      {"plus", box({16, 16}, {11, 2.5f}, 2) | box({16, 16}, {2.5f, 11}, 2)},
      {"minus", box({16, 16}, {11, 2.5f}, 2)},
      {"search", lens},
      {"lock", lock},
      {"gear", gear},
      {"star", star({16, 15}, 13, 6).grown(1)},
      {"person", disc({16, 22}, 6) | (oval({16, 4}, {11, 11}) & above(4))},
      {"speech", box({16, 19}, {13, 9}, 6) | polygon({{9, 12}, {17, 12}, {8, 4}})},
  };
  for (const auto& [name, shape] : signs) sheet.add(name, Sketch(32, 32).solid(shape, kGold));
  sheet.add("badge", Sketch(24, 24).solid(disc({12, 12}, 9.5f), {0xB82A20, 0xFF7A5C}));

  // The shape begins below the picture and covers it whole, without a softened lower edge.
  sheet.add("white", Sketch(8, 8).fill(above(-1), kWhite), {2});
  sheet.add("rounded", Sketch(32, 32).fill(box({16, 16}, {15, 15}, 9), kWhite), {12});
  sheet.add("row", Sketch(24, 24).fill(box({12, 12}, {11, 11}, 6), kWhite), {8});
  sheet.add("disc", Sketch(96, 96).fill(disc({48, 48}, 47), kWhite));
  sheet.add("ring", Sketch(96, 96).rim(disc({48, 48}, 47), kWhite, 7));
  sheet.add("glow", Sketch(64, 64).glow(disc({32, 32}, 8), Color::white(), 24));
  // The two that AutoBoxCollider switches between.
  sheet.add("comm_sp_0099", Sketch(8, 8).fill(above(-1), {0x050D16, 0x050D16, 0.7f}), {2});
  // Nothing is painted, but size and border equal those of its partner, so a switch changes only
  // the look.
  sheet.add("comm_sp_empty", Sketch(8, 8), {2});

  // A flip-book: spin_1 to spin_8.
  for (int frame = 0; frame < 8; ++frame) {
    Sketch c(48, 48);
    for (int dot = 0; dot < 8; ++dot) {
      // Falls from 1 to 1/8, and the radius with it from 5 to about 2.4.
      const float fresh = 1 - float(dot) / 8;
      // In the next frame dot 1 stands where dot 0 stood in this one, so the dots form a fading
      // trail. Eight steps of 45 degrees close the circle, and spin_8 leads back to spin_1 without
      // a jump.
      c.fill(disc({24, 41}, 2 + 3 * fresh).turned(45.f * float(dot - frame), {24, 24}), {0x59C2B8, 0xFFE3A0, fresh});
    }
    sheet.add("spin_" + std::to_string(frame + 1), c);
  }
}

inline Sheet commonAtlas() {
  Sheet sheet;
  // The functions go through one list, so a further one must have the same signature.
  for (const auto add : {addFrames, addButtons, addBars, addSlots, addSigns}) add(sheet);
  return sheet;
}

}  // namespace art
