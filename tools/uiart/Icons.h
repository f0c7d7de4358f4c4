// The atlases "items0" and "items1": things of a bag, 64 pixels each.
#pragma once

#include "tools/uiart/Shapes.h"

namespace art {

// Each pair is the low colour and the high one. The faces take their markers' colours from here
// too, so a change shows in both places.
inline constexpr Shade kSteel{0x7890A4, 0xF0F8FF}, kWood{0x5C3618, 0xB07A44}, kBrass{0xB07820, 0xFFE28A},
    kRed{0x9A1E1E, 0xFF7058}, kBlue{0x1C4CA8, 0x6CC4FF}, kGreen{0x1E7A3C, 0x90E878}, kViolet{0x54289C, 0xD094FF},
    kPaper{0xD4B888, 0xFFF6DC}, kMint{0x1F8E7C, 0xA8F8DC};

// Paints with shapes that stand upright, turned about the middle.
struct Icon : Sketch {
  // The turn is applied to each shape as it is painted, so it has to be known before the first
  // part. Parts are painted from back to front: a later one covers those before it.
  explicit Icon(float turn = 0) : Sketch(64, 64), turn(turn) {}
  // Returns an Icon, so that part and mark can follow one another. What Sketch itself paints, such
  // as a direct fill, is not turned.
  Icon& part(const Shape& shape, Shade shade) {
    solid(shape.turned(turn, middle()), shade);
    return *this;
  }
  Icon& mark(const Shape& shape, uint32_t color, float alpha = 0.7f) {
    // The same colour at both ends makes the mark flat, unlike a part with its shade.
    fill(shape.turned(turn, middle()), {color, color, alpha});
    return *this;
  }
  float turn;
};

inline Sheet gearAtlas() {
  Sheet sheet;
  // Shapes may leave the range 0 to 64 before the turn, because a diagonal is longer than a side.
  // The tip at y = 69 is 37 from the middle; turned by 45 degrees, that is about 26 in each
  // direction, within the 32 there are.
  for (const auto& [name, blade] : {std::pair("sword", kSteel), std::pair("jade_sword", kMint)})
    sheet.add(name, Icon(-45)
                        .part(polygon({{27, 16}, {37, 16}, {37, 60}, {32, 69}, {27, 60}}), blade)
                        .mark(stroke({{32, 18}, {32, 60}}, 1.2f), 0x40586C)
                        .part(box({32, 7}, {2.6f, 9}), kRed)
                        .part(box({32, 16}, {11, 2.8f}, 2.5f) | disc({32, -2}, 4), kBrass));
  sheet.add("spear", Icon(-45)
                         .part(box({32, 20}, {2, 26}, 2), kWood)
                         .part(polygon({{32, 47}, {24, 33}, {32, 37}, {40, 33}}), kRed)
                         .part(polygon({{32, 44}, {38, 53}, {32, 71}, {26, 53}}), kSteel));
  // The box keeps the right side of a disc, and two smaller discs bite into it from above and
  // below, which leaves a narrow neck and a wide edge.
  sheet.add("axe", Icon(-30)
                       .part(box({30, 31}, {2.6f, 28}, 2), kWood)
                       .part((disc({33, 44}, 21) & box({42, 44}, {18, 22})) - disc({31, 66}, 15) - disc({31, 22}, 15),
                             kSteel));
  // The box keeps the part of a large ring right of x = 21 as the bow. At y = 59 the ring stands
  // at 8 + sqrt(31² - 27²), about 23, so the string at 22 meets its ends.
  sheet.add("bow", Icon(45)
                       .mark(stroke({{22, 5}, {22, 59}}, 1.3f), 0xF0E8D0, 1)
                       .part(disc({8, 32}, 31).outline(4.5f) & box({42, 32}, {21, 30}), kWood)
                       .part(stroke({{12, 32}, {50, 32}}, 2) | polygon({{49, 28}, {59, 32}, {49, 36}}), kSteel));
  // The ring is cut off above 60 and so stays open at the top; the ball is painted later and sits
  // inside it.
  sheet.add("staff", Icon(-40)
                         .part(box({32, 22}, {2.3f, 26}, 2), kWood)
                         .part(disc({32, 54}, 10).outline(3) - above(60), kBrass)
                         .part(disc({32, 55}, 6.5f), kViolet));
  // A wedge with a right angle at its foot cuts the leaf out of a disc. The outer ribs at 44
  // degrees therefore run just inside its edges.
  const Shape leaf = disc({32, 14}, 38) & polygon({{32, 12}, {-8, 52}, {32, 80}, {72, 52}});
  Icon fan;
  // The coloured band lies between the radii 31 and 38, and shrinking it by 1 leaves a thin line
  // of paper on both sides.
  fan.part(leaf - disc({32, 14}, 12), kPaper).mark((leaf - disc({32, 14}, 31)).grown(-1), 0x2E8F8A);
  for (const float rib : {-44, -22, 0, 22, 44})
    fan.mark(stroke({{32, 8}, {32, 50}}, 1.6f).turned(rib, {32, 13}), 0x7A4A20, 0.9f);
  sheet.add("fan", fan.part(disc({32, 13}, 3), kRed));
  // Two discs overlap in a lens with a point above and one below. The box ends at y = 55 and cuts
  // the upper point to a straight edge.
  const Shape shield = disc({8, 40}, 45) & disc({56, 40}, 45) & box({32, 30}, {30, 25});
  sheet.add("shield", Icon()
                          .part(shield.moved({0, 2}), kBrass)
                          .part(shield.moved({0, 2}).grown(-5), kBlue)
                          .part(star({32, 36}, 10, 4, 4), kBrass));
  sheet.add("helmet",
            Icon()
                .part(oval({32, 53}, {4, 8}), kRed)
                .part((disc({32, 28}, 20) | box({32, 19}, {20, 10}, 3)) - box({32, 13}, {11, 14}, 4), kSteel)
                .part(box({32, 30}, {21, 2.6f}, 2) | polygon({{28, 30}, {32, 18}, {36, 30}, {32, 44}}), kBrass));
  // Half a robe is drawn and mirrored about x = 32. Its inner edge is at 33, past the axis, so the
  // halves overlap and no seam shows.
  sheet.add("robe",
            Icon()
                .part(polygon({{33, 54}, {23, 56}, {5, 38}, {11, 27}, {21, 37}, {16, 7}, {33, 7}}).mirrored(32), kRed)
                .mark(stroke({{25, 55}, {32, 42}}, 3).mirrored(32), 0xFFF6DC, 1)
                .part(box({32, 30}, {12, 2.6f}), kBrass));
  sheet.add("boots", Icon()
                         .part(box({26, 34}, {10, 20}, 2) | box({34, 17}, {19, 7}, 7), kWood)
                         .part(box({26, 52}, {12, 4}, 2), kPaper)
                         .part(box({34, 10}, {19, 2}, 1.5f), kSlate));
  sheet.add("ring", Icon()
                        .part(disc({32, 25}, 14).outline(6), kBrass)
                        .part(polygon({{32, 35}, {43, 48}, {38, 55}, {26, 55}, {21, 48}}), kRed));
  sheet.add("pendant", Icon()
                           .part(stroke({{32, 60}, {32, 8}}, 2) | polygon({{32, 16}, {26, 3}, {38, 3}}), kRed)
                           .part(disc({32, 34}, 11).outline(12), kMint));
  return sheet;
}

inline Sheet goodsAtlas() {
  Sheet sheet;
  const Shape flask = disc({32, 24}, 18) | box({32, 44}, {6, 9});
  // Each colour gives two pictures, a potion and a gem.
  for (const auto& [name, shade] : {std::pair("red", kRed), {"blue", kBlue}, {"green", kGreen}, {"violet", kViolet}}) {
    Icon potion;
    // The liquid is the flask shrunk by 2.5, the thickness of the glass, and ends at y = 31. Its
    // shade is turned over, so the light colour lies below. The fill isn't turned, which makes no
    // difference with a turn of 0, and it ends the chain of Icon calls, so the next line starts
    // again from potion.
    potion.part(flask, {0x6C8CA0, 0xD4ECF4}).fill(flask.grown(-2.5f) - above(31), {shade.high, shade.low});
    sheet.add(std::string("potion_") + name,
              potion.mark(oval({23, 28}, {2.5f, 5}), 0xFFFFFF).part(box({32, 54}, {7.5f, 4}, 2), kWood));
    const Shape table = polygon({{32, 9}, {40, 39}, {32, 52}, {24, 39}});
    sheet.add(std::string("gem_") + name, Icon()
                                              .part(polygon({{32, 8}, {56, 39}, {45, 53}, {19, 53}, {8, 39}}), shade)
                                              .mark(table, 0xFFFFFF, 0.25f)
                                              .mark(stroke({{10, 39}, {54, 39}}, 1.2f), 0xFFFFFF, 0.5f));
  }
  // The square hole is 6 from middle to side; the marked square at 9 frames it, and the marked
  // ring follows the rim.
  sheet.add("coin", Icon()
                        .part(disc({32, 32}, 24) - box({32, 32}, {6, 6}), kBrass)
                        .mark(disc({32, 32}, 18.5f).outline(1.4f) | box({32, 32}, {9, 9}).outline(1.4f), 0x7A4A10));
  // A wide oval cut from above by a wider one leaves a boat whose ends rise. The cut reaches down
  // to 56 - 24 = 32 in the middle, where the mound painted before stands out behind it.
  sheet.add(
      "ingot",
      Icon().part(oval({32, 36}, {14, 12}), kBrass).part(oval({32, 40}, {28, 26}) - oval({32, 56}, {42, 24}), kBrass));
  sheet.add("scroll",
            Icon(-15)
                .part(box({32, 32}, {16, 20}), kPaper)
                .mark(stroke({{24, 42}, {24, 22}}, 2).mirrored(32) | stroke({{32, 42}, {32, 28}}, 2), 0x40301C)
                .part(box({32, 52}, {21, 3.5f}, 3) | box({32, 12}, {21, 3.5f}, 3), kWood));
  // Pages and cover have the same size but are set apart by 3 each way, so the paper shows at the
  // right and below.
  sheet.add("book", Icon(-10)
                        .part(box({34, 30}, {18, 23}, 2), kPaper)
                        .part(box({31, 33}, {18, 23}, 2), kBlue)
                        .mark(box({40, 41}, {4, 11}), 0xFFF6DC, 1)
                        .mark(stroke({{19, 11}, {19, 55}}, 1.4f), 0xFFF6DC));
  const Shape blade = oval({32, 42}, {7, 16});
  // One blade, lowered by 8, turned about the foot and mirrored, makes the side leaves. The
  // upright blade comes after them and lies in front.
  sheet.add("herb", Icon()
                        .part(stroke({{32, 6}, {32, 30}}, 3), kGreen)
                        .part(blade.moved({0, -8}).turned(52, {32, 18}).mirrored(32), kGreen)
                        .part(blade, kGreen)
                        .mark(stroke({{32, 28}, {32, 52}}, 1), 0x14502C));
  sheet.add("peach", Icon()
                         .part(disc({32, 30}, 20) | polygon({{18, 44}, {35, 57}, {46, 44}}), {0xFFE0B0, 0xFF6C80})
                         .mark(disc({14, 32}, 23).outline(1.2f) & box({36, 36}, {8, 16}), 0xB03C50, 0.5f)
                         .part(oval({21, 12}, {12, 5}).turned(-15, {21, 12}).mirrored(32), kGreen));
  sheet.add("gourd", Icon(-15)
                         .part(box({32, 56}, {3, 5}, 1), kWood)
                         .part(disc({32, 20}, 16) | disc({32, 43}, 11), {0xB86018, 0xFFC860})
                         .part(box({32, 34}, {8, 2}, 2) | stroke({{38, 34}, {48, 27}}, 2.5f), kRed));
  sheet.add("key", Icon(-45).part(disc({32, 52}, 9).outline(5) | box({32, 22}, {2.6f, 22}, 1) |
                                      box({38, 5}, {6, 2.4f}) | box({37, 14}, {5, 2.4f}),
                                  kBrass));
  // The lid is a rounded box of which only the part above 33 is kept, so its upper corners are
  // round and its lower edge is straight. The body reaches to 34, which leaves no gap between
  // them.
  sheet.add("chest", Icon()
                         .part(box({32, 22}, {24, 12}, 2), kWood)
                         .part(box({32, 34}, {24, 17}, 11) & above(33), kWood)
                         .part(box({17, 30}, {2.4f, 20}).mirrored(32) | box({32, 32}, {5, 6}, 2), kBrass));
  sheet.add("pouch", Icon()
                         .part(oval({32, 24}, {22, 17}) | polygon({{32, 30}, {46, 55}, {32, 52}, {18, 55}}), kRed)
                         .part(box({32, 42}, {10, 2.2f}, 2), kBrass)
                         .mark(disc({32, 23}, 7).outline(2), 0xFFE28A, 1));
  // The brass box reaches 20 up and down from the middle and the red oval 16.5, so the oval hides
  // all of the box but a cap at each end.
  sheet.add("lantern", Icon()
                           .part(stroke({{32, 61}, {32, 3}}, 2) | box({32, 34}, {9, 20}, 2), kBrass)
                           .part(oval({32, 34}, {22, 16.5f}), kRed)
                           .mark(oval({32, 34}, {11, 16}).outline(1.2f), 0xFFE28A));
  return sheet;
}

}  // namespace art
