// Paints the figures of the demo's 2D games: the sheets of the wanderer, the parts of the puff, the ball, and a bush.
//
//   tools_spriteart demo/content/models
#include <cstdio>
#include <exception>
#include <numbers>

#include "platform/io/file.h"
#include "tools/spriteart/Puppet.h"

using namespace art;

namespace {

// --- The wanderer

const Color kSkin = hex(0xffd9b5), kHair = hex(0x3b2f45), kRobe = hex(0x2fa39a), kRed = hex(0xe0483c),
            kGold = hex(0xf2c14e), kLinen = hex(0xf4ecd8), kLeather = hex(0x6b4430);

// A stride of 0 does more than rest the legs: wanderer() then keeps the hips still, lets the body
// breathe instead of bounce, and may blink. main() fills the fields by position, so their order
// matters.
struct Gait {
  const char* name;
  int frames;
  float stride, bounce, lean;  // radians, pixels, pixels ahead for each one up
  // Raises the arm on the side of negative x; a gait listed without it swings both.
  bool waves = false;
};

// Colours the head in the direction n. Taking |n.x| mirrors the features, so one eye and one cheek
// serve for both sides, and n.z > 0 keeps them off the back of the head. The first test that holds
// wins: eye, mouth, cheek, then plain skin.
Color face(Vec3 n, bool blinks) {
  const Vec2 at(std::abs(n.x), n.y);
  const auto within = [&](Vec2 middle, Vec2 half) { return n.z > 0 && glm::length((at - middle) / half) < 1; };
  if (within({0.36f, 0.02f}, blinks ? Vec2(0.15f, 0.03f) : Vec2(0.11f, 0.19f)))
    return !blinks && within({0.34f, 0.1f}, {0.05f, 0.06f}) ? Color::white() : hex(0x2a1f33);
  if (within({0, -0.27f}, {0.1f, 0.05f})) return hex(0xb5493f);
  return within({0.58f, -0.2f}, {0.16f, 0.09f}) ? hex(0xffab9a) : kSkin;
}

// Clear below the hairline, so that the face shows there. The line lies at -0.72 on the back of
// the head and climbs to a scalloped fringe between 0.3 and 0.46 in front. The red band is centred
// on 0.6 and sits higher towards the front, at 0.66 for n.z = 0.5.
Color hair(Vec3 n) {
  const float fringe = 0.3f + 0.16f * std::abs(std::sin(n.x * 6.5f));
  const float edge = glm::mix(-0.72f, fringe, smooth(-0.15f, 0.45f, n.z));
  return n.y < edge ? Color{0, 0, 0, 0} : std::abs(n.y - 0.6f - 0.12f * n.z) < 0.07f ? kRed : kHair;
}

// Poses the figure for one frame from a single angle, round. It makes one full turn in
// gait.frames, so the frame after the last would equal frame 0 and the loop closes. Whatever else
// is driven by round must use whole multiples of it, as the wave and the scarf do with 2 * round.
void wanderer(Puppet& p, const Gait& gait, int frame) {
  const float round = 2 * std::numbers::pi_v<float> * float(frame) / float(gait.frames), step = std::sin(round);
  // A stride lifts the body twice in a round, once for each leg; without one the signed sine gives
  // a single slow breath up and down.
  const float lift = gait.bounce * (gait.stride > 0 ? std::abs(step) : step);
  // Leaning pivots at the height of the hips, 24: when running, the head at 70 is 46 * 0.14 = 6.4
  // pixels ahead.
  const auto body = [&](float x, float y, float z) { return Vec3(x, y + lift, z + (y - 24) * gait.lean); };
  // A swing of 0 hangs straight down, and a positive one points forwards, towards +z.
  const auto down = [](float swing, float length) { return Vec3(0, -std::cos(swing), std::sin(swing)) * length; };

  for (const float side : {-1.f, 1.f}) {
    // The two sides swing in opposition. side * cos(round) is positive just while that leg moves
    // forwards, so the knee bends then and the foot clears the ground.
    const float swing = side * step * gait.stride, bend = std::max(side * std::cos(round), 0.f) * gait.stride * 1.6f;
    // Without a stride the hips ignore the lift, or the feet would slide up and down with the
    // breath. A straight leg ends at 24 - 10 - 10 = 4, which is the radius of the ankle.
    const Vec3 hip(side * 5.5f, gait.stride > 0 ? 24 + lift : 24, 0);
    const Vec3 knee = hip + down(swing + bend * 0.3f, 10), ankle = knee + down(swing - bend, 10);
    p.limb(hip, 5, knee, 4.6f, kLinen);
    p.limb(knee + (ankle - knee) * 0.3f, 4.4f, ankle, 4, kLeather);
    p.limb(ankle, 4, ankle + down(swing - bend + 1.57f, 4), 3.6f, kLeather);

    const Vec3 shoulder = body(side * 10, 47, 0);
    // The minus sign sets each arm against the leg of its own side. The forearm bends further
    // forwards with the stride.
    Vec3 elbow = shoulder + down(-swing, 8) + Vec3(side * 4.5f, 0, 0);
    Vec3 hand = elbow + down(0.25f - swing + gait.stride * 1.2f, 8.5f) + Vec3(side * 1.5f, 0, 0);
    if (gait.waves && side < 0) {
      elbow = shoulder + Vec3(-10, 3, 3);
      // Two waves to a round; the hand moves between 2 and 10 pixels outwards from the elbow.
      hand = elbow + Vec3(-6 - 4 * std::sin(2 * round), 11, 2);
    }
    p.limb(shoulder, 4, elbow, 4.4f, kRobe);
    p.limb(elbow, 4.4f, glm::mix(elbow, hand, 0.55f), 4.6f, kRobe);
    p.ball(hand, 3.7f, kSkin);
  }

  p.limb(body(0, 45, 0), 9.5f, body(0, 36, 0), 10.2f, kRobe);
  // The ball is cut off below n.y = -0.5, at 29 - 6.3 = 22.7, so that the legs come out under the
  // hem instead of being swallowed.
  p.ball(body(0, 29, 0), 12.6f, [](Vec3 n) {
    return n.y < -0.5f ? Color{0, 0, 0, 0} : n.y < -0.28f ? kGold : n.y > 0.32f ? kRed : kRobe;
  });
  p.ball(body(0, 35, 10.5f), 2.6f, kGold);

  // His scarf flies the higher, the faster he is.
  for (int i = 0; i < 24; ++i)
    p.ball(body(8 * std::sin(float(i) * 0.262f), 52, 8 * std::cos(float(i) * 0.262f)), 3.6f, kRed);
  Vec3 scarf = body(0, 51, -11);
  for (int i = 1; i <= 6; ++i) {
    // Each piece hangs from the end of the one before. The negative swing blows it backwards, and
    // subtracting i sends the ripple from the neck to the tip.
    const Vec3 next =
        scarf + down(-0.4f - gait.stride - (0.1f + gait.stride * 0.5f) * std::sin(2 * round - float(i)), 3.2f);
    p.limb(scarf, 3, next, i < 6 ? 3 : 1.8f, kRed);
    scarf = next;
  }
  p.limb(body(-11, 22, -12), 1.9f, body(10, 47, -11), 2.2f, kLeather);
  p.limb(body(10, 47, -11), 1.5f, body(17, 55, -11), 1.6f, kLinen);
  // Crosses the two limbs above nearly at right angles: their ends differ by (7, 8), its own by
  // (6, -5).
  p.limb(body(7.5f, 50, -11), 1.6f, body(13.5f, 45, -11), 1.6f, kGold);

  const Vec3 head = body(0, 70, 1);
  // One blink in the last frame of a gait that neither strides nor waves.
  const bool blinks = gait.stride == 0 && !gait.waves && frame == gait.frames - 1;
  p.ball(head, 18, [&](Vec3 n) { return face(n, blinks); });
  p.ball(head + Vec3(0, 0.5f, -0.5f), 19.6f, hair);
  p.ball(head + Vec3(0, 19.5f, -5), 4.6f, kGold);
  p.ball(head + Vec3(0, 25, -6.5f), 6.2f, kHair);
}

// One column for each frame and one row for each turn of 0, 45, 90, 135 and 180 degrees. A fresh
// Puppet is posed for each cell.
Picture sheet(const Gait& gait) {
  constexpr int kWidth = 96, kHeight = 128, kRows = 5;
  Canvas canvas(kWidth * gait.frames, kHeight * kRows);
  for (int row = 0; row < kRows; ++row)
    for (int frame = 0; frame < gait.frames; ++frame) {
      Puppet puppet(kWidth, kHeight, {48, 14}, 45.f * float(row));
      wanderer(puppet, gait, frame);
      // The canvas counts y upwards, so row 0 goes to the highest offset, 4 * 128 = 512.
      puppet.paintOn(canvas, frame * kWidth, (kRows - 1 - row) * kHeight);
    }
  return canvas.picture();
}

// --- The puff and the ball

// Roughly, but well enough near its edge.
float ovalDistance(Vec2 p, Vec2 middle, Vec2 half) {
  // Exact along the shorter axis, too small along the longer: 8 pixels outside a half size of 16
  // by 10 on the x axis gives (24 / 16 - 1) * 10 = 5. Neither half may be 0.
  return (glm::length((p - middle) / half) - 1) * std::min(half.x, half.y);
}

// Dividing the distance by blur widens the soft edge by that factor.
void oval(Canvas& c, Vec2 middle, Vec2 half, Color color, float blur = 1) {
  c.paint([&](float x, float y) { return faded(color, cover(ovalDistance({x, y}, middle, half) / blur)); });
}

// A glossy sphere with a line around it; its pattern tells the colour of each place from -1 to 1.
void sphere(Canvas& c, Vec2 middle, float radius, Color ink, const std::function<Color(Vec2)>& pattern) {
  // The disc of ink is painted whole and then covered by one 5 pixels smaller, which leaves the
  // line. The radius must therefore be more than 5.
  oval(c, middle, Vec2(radius), ink);
  c.paint([&](float x, float y) {
    const Vec2 p = (Vec2(x, y) - middle) / (radius - 5);
    // Measured from a point up and to the left, so the ink gathers at the lower right.
    const float shade = smooth(0.8f, 1.35f, glm::distance(p, {-0.18f, 0.28f}));
    return faded(mixed(pattern(p), ink, 0.42f * shade), cover((glm::length(p) - 1) * radius));
  });
  oval(c, middle + Vec2(-0.36f, 0.56f) * radius, Vec2(0.2f, 0.13f) * radius, hex(0xffffff, 0.8f), 4);
  oval(c, middle + Vec2(-0.62f, 0.33f) * radius, Vec2(0.055f) * radius, hex(0xffffff, 0.7f), 2);
}

// The rectangles are those of puff.skeleton.json.
Picture puff() {
  const Color ink = hex(0x7a3b16), dark = hex(0x38202a);
  Canvas c(384, 208);
  const Vec2 body(104, 104);
  sphere(c, body, 96, ink, [](Vec2 p) {
    // Here p runs from -1 to 1 rather than in pixels; the factor 14 keeps the belly's edge from
    // blurring over the whole body.
    return mixed(mixed(hex(0xffa62e), hex(0xffd84d), 0.5f + 0.6f * p.y), hex(0xfff3c9),
                 cover(ovalDistance(p, {0, -0.85f}, {0.7f, 0.45f}) * 14));
  });
  for (const float side : {-1.f, 1.f}) oval(c, body + Vec2(side * 56, -14), {16, 10}, hex(0xff6f61, 0.7f), 6);
  c.paint([&](float x, float y) {
    // A ring about y = 96, of which the second factor keeps what lies below y = 90: the smile.
    return faded(dark, line(glm::distance(Vec2(x, y), body + Vec2(0, -8)) - 14, 4.5f) * cover(y - body.y + 14));
  });

  // The wing: four feathers from its root on the left.
  for (const float inset : {0.f, 4.5f})
    for (int i = 3; i >= 0; --i)
      c.paint([&](float x, float y) {
        // Feather 0 is the longest and comes last, on top. length is half of its real length, as
        // boxDistance() takes half sizes.
        const float turn = 0.42f - 0.3f * float(i), length = 66 - 10 * float(i);
        const Vec2 from = Vec2(x, y) - Vec2(226, 141), along(std::cos(turn), std::sin(turn));
        // Turned into the feather's own axes: x along it from the root, y across.
        const Vec2 p(glm::dot(from, along), along.x * from.y - along.y * from.x);
        const float width = 8 + 10 * std::clamp(p.x / (1.6f * length), 0.f, 1.f);
        // The first pass paints the four shapes in ink, the second the same shapes 4.5 pixels
        // smaller in colour. Doing them feather by feather would draw ink over finished feathers.
        const float distance = boxDistance(p, {length, 0}, {length, width}, width) + inset;
        const Color feather = mixed(hex(0xffffff), hex(0xffd9a0), smooth(-5, 0, distance) * 0.9f + 0.08f * float(i));
        return faded(inset > 0 ? feather : ink, cover(distance));
      });

  // The eyes, open and shut.
  for (const float side : {-1.f, 1.f}) {
    const Vec2 open(272 + side * 33, 68), shut(272 + side * 33, 14);
    oval(c, open, {12.5f, 17}, dark);
    oval(c, open + Vec2(-3.5f, 6.5f), {5, 5.5f}, Color::white());
    oval(c, open + Vec2(4.5f, -7), {2.5f, 2.5f}, hex(0xffffff, 0.8f));
    c.paint([&](float x, float y) {
      // Keeps the part of the ring above shut.y + 3, an arch.
      return faded(dark, line(glm::distance(Vec2(x, y), shut) - 13, 5) * cover(shut.y + 3 - y));
    });
  }
  return c.picture();
}

// A marble with a swirl.
Picture ball() {
  Canvas c(200, 200);
  sphere(c, {100, 100}, 96, hex(0x1b3a6b), [](Vec2 p) {
    // Three arms, twisted more towards the rim. sphere() asks for colours outside the ball too,
    // where asin() without the min would give no number.
    const float far = glm::length(p), swirl = std::sin(3 * std::atan2(p.y, p.x) + 5 * std::asin(std::min(far, 1.f)));
    return mixed(mixed(hex(0x57d0f0), hex(0x2f7fe0), far), hex(0xeafcff),
                 smooth(0.35f, 0.5f, swirl) * smooth(0, 0.15f, far));
  });
  return c.picture();
}

// A bush to hide behind.
Picture thicket() {
  Canvas c(384, 256);
  const Color ink = hex(0x1f4a33);
  // Ink for the whole bush first, 5 pixels larger, then the leaves; so the outline runs round the
  // bush and not round each clump.
  for (const float line : {5.f, 0.f})
    for (int i = 0; i < 26; ++i) {
      // Rows of 9, 9 and 8 clumps, the middle row shifted by half a place.
      const float row = float(i / 9), across = (float(i % 9) + 0.5f + 0.5f * float(i / 9 % 2)) / 9;
      const float rise = std::sin(across * std::numbers::pi_v<float>);
      // rise is 0 at the ends and 1 in the middle, which makes a dome. Row 0 is the highest and
      // the lower rows overlap it. Both passes must get the same random numbers, or the ink would
      // not fit its leaves.
      const Vec2 middle(44 + 290 * across, 58 + (2 - row) * 48 * rise + 14 * random(i, 1));
      const float radius = 24 + 14 * rise + 8 * random(i, 2);
      c.paint([&](float x, float y) {
        const Vec2 p = (Vec2(x, y) - middle) / radius;
        // A whole number of lobes, 7, leaves no seam where atan2() jumps; adding i turns each
        // clump differently.
        const float leaves = 0.09f * std::sin(7 * std::atan2(p.y, p.x) + float(i));
        const Color leaf = mixed(hex(0x3f8f4f), hex(0x9fd06a), 0.45f + 0.45f * p.y + 0.12f * (1 - row));
        return faded(line > 0 ? ink : leaf, cover((glm::length(p) - 1 + leaves) * radius - line));
      });
    }
  for (int i = 0; i < 9; ++i) oval(c, {60 + 270 * random(i, 5), 50 + 90 * random(i, 6)}, Vec2(5.5f), hex(0xf0576b));
  return c.picture();
}

}  // namespace

// Returns 2 for wrong arguments, 1 when an exception ends the work, and 0 otherwise. Pictures
// saved before a failure stay replaced.
int main(int argc, char** argv) try {
  if (argc != 2) return std::fputs("usage: tools_spriteart FOLDER_OF_THE_MODELS\n", stderr), 2;
  const auto save = [&](const std::string& name, const Picture& picture) {
    replaceFile(joinPath(argv[1], name + ".png"), encodePng(picture));
  };
  for (const Gait& gait : {Gait{"stand", 8, 0, 0.7f, 0}, Gait{"walk", 8, 0.45f, 0.8f, 0.03f},
                           Gait{"run", 8, 0.85f, 2.2f, 0.14f}, Gait{"wave", 8, 0, 0.7f, 0, true}})
    save(std::string("wanderer/") + gait.name, sheet(gait));
  save("puff/puff_parts", puff());
  save("ball/marble.clamped", ball());
  save("thicket/thicket_leaves.clamped", thicket());
  return 0;
} catch (const std::exception& e) {
  return std::fprintf(stderr, "%s\n", e.what()), 1;
}
