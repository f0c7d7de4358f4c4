// What stands about in the world. Each has its foot at the origin and its front towards -z, where the camera is.
#include "tools/worldart/Model.h"

namespace art {

namespace {

using enum Paint;
constexpr float kSides[] = {-1, 1};

// Lit by its shader, on one side.
Shape& solid(Model& m, const std::string& name, float rough = 0) {
  Shape& s = m.mesh(name, "prop");
  s.manner = {.faceted = true, .rough = rough, .paintedLight = false};
  return s;
}
// Sways in the wind; its light is painted.
Shape& leafy(Model& m, const std::string& name) {
  Shape& s = m.mesh(name, "leaves");
  s.manner.faceted = true;
  return s;
}
// Shines by itself.
Shape& glowing(Model& m) {
  Shape& s = m.mesh("light", "glowing");
  s.manner.paintedLight = false;
  return s;
}

// Hipped and hollow, with eaves that turn up. `half` is from the middle to the eaves.
void roof(Shape& s, Vec3 foot, Vec2 half, float height) {
  // An oblong roof ends in a ridge, a square one in a point. half.x has to exceed 0.8 * half.y:
  // the house's 3.3 by 2.7 leaves 1.14.
  const float ridge = half.x - half.y * 0.8f;
  std::vector<Ring> rings{{foot, half.x * 0.9f, half.y * 0.9f}};
  // The share of the way from eaves to ridge. The power of 1.6 makes the height rise slowly at
  // first and steeply later, which hollows the slope; 0.96 stops just short of closing it.
  for (const float in : {0.0f, 0.25f, 0.55f, 0.96f})
    rings.push_back({foot + Vec3(0, height * (0.1f + 0.9f * std::pow(in, 1.6f)), 0),
                     glm::mix(half.x, half.x == half.y ? 0 : ridge, in), half.y * (1 - in)});
  s.tube(Tile, rings, 4);
  const float thick = std::min(half.y * 0.06f, 0.11f);
  for (const float x : kSides) {
    for (const float z : kSides) {
      // These are the corners of the four-sided tube above, whose width and depth are half its
      // edges. Roughness would move tube and beams apart, so the shape should have none.
      const auto corner = [&](size_t i) { return rings[i].center + Vec3(x * rings[i].width, 0, z * rings[i].depth); };
      for (size_t i = 1; i + 1 < rings.size(); ++i) s.limb(Night, corner(i), corner(i + 1), {thick, thick}, 5);
      s.limb(Gold, corner(1), corner(1) + Vec3(x, 1.3f, z) * thick * 2.2f, {thick, 0}, 5);
    }
  }
  if (half.x != half.y)
    s.box(Night, rings.back().center, {rings.back().width * 2 + thick * 4, thick * 2.6f, thick * 2.4f});
}

// Plastered walls between red posts, on a stone base.
void walls(Shape& s, Vec2 half, float from, float to) {
  s.box(Plaster, {0, (from + to) / 2, 0}, {half.x * 2, to - from, half.y * 2});
  s.box(Bark, {0, to - 0.12f, 0}, {half.x * 2 + 0.1f, 0.24f, half.y * 2 + 0.1f});
  for (const float x : kSides)
    for (const float z : kSides)
      s.limb(Red, {x * half.x, from, z * half.y}, {x * half.x, to, z * half.y}, {0.13f, 0.12f}, 6);
}

void window(Shape& frame, Shape& light, Vec3 at, float yaw, Vec2 size) {
  // Pane and bars belong to two shapes with different materials, so the placement is given twice.
  // The bars are 0.1 deep against 0.06 and stand out by 0.02 on either side.
  light.placed(at, {0, yaw, 0}, [&] { light.box(Lamp, {}, {size.x, size.y, 0.06f}); });
  frame.placed(at, {0, yaw, 0}, [&] {
    for (const float share : {-0.5f, -0.17f, 0.17f, 0.5f})
      frame.box(Bark, {share * size.x, 0, 0}, {0.05f, size.y, 0.1f});
    for (const float share : {-0.5f, 0.0f, 0.5f})
      frame.box(Bark, {0, share * size.y, 0}, {size.x + 0.05f, 0.05f, 0.1f});
  });
}

void fir(Model& m) {
  Shape& s = solid(m, "fir", 0.07f).limb(Bark, {0, -0.3f, 0}, {0, 1.6f, 0}, {0.24f, 0.15f}, 6);
  // The tiers start at 1, 1.95, 2.9 and 3.85 and shrink from 1.5 to 0.6. Each later one starts
  // below the tip of the one before, so no trunk shows between them.
  for (int i = 0; i < 4; ++i) {
    const float y = 1 + 0.95f * float(i), out = 1.5f - 0.3f * float(i);
    // The first ring lies higher than the second, so the underside is drawn in and the rim hangs
    // down.
    s.tube(i % 2 ? Pine : Fir,
           {{{0, y + 0.15f, 0}, out * 0.4f}, {{0, y, 0}, out}, {{0, y + 0.7f, 0}, out * 0.48f}, {{0, y + 1.7f, 0}, 0}},
           8);
  }
}

void broadTree(Model& m, const char* name, Paint dark, Paint light) {
  Shape& s = leafy(m, name).limb(Bark, {0, -0.3f, 0}, {0.1f, 2.4f, 0}, {0.36f, 0.22f, 0.19f, 0.16f}, 6);
  const Vec4 clumps[] = {{0, 3.7f, 0, 1.4f},
                         {-1.15f, 2.9f, 0.3f, 1.05f},
                         {1.2f, 3, -0.2f, 1.1f},
                         {0.2f, 2.8f, 1.1f, 0.95f},
                         {-0.2f, 2.75f, -1.05f, 0.9f}};
  for (const Vec4& c : clumps) s.limb(Bark, {0.05f, 1.6f, 0}, Vec3(c), {0.13f, 0.07f}, 5);
  // Set only now, so that trunk and branches keep their outline and the leaves alone stray.
  s.manner.rough = 0.13f;
  for (const Vec4& c : clumps) s.ball(c.w > 1.08f ? light : dark, Vec3(c), Vec3(1, 0.78f, 1) * c.w, 7);
}

void bush(Model& m) {
  Shape& s = leafy(m, "bush");
  s.manner.rough = 0.06f;
  s.ball(Leaf, {0, 0.35f, 0}, {0.62f, 0.52f, 0.62f}, 7).ball(Pine, {0.5f, 0.22f, 0.2f}, {0.45f, 0.38f, 0.45f}, 6);
  s.ball(Lime, {-0.42f, 0.2f, -0.22f}, {0.4f, 0.34f, 0.4f}, 6);
}

void rock(Model& m) {
  solid(m, "rock", 0.13f)
      .ball(Stone, {0, 0.35f, 0}, {0.9f, 0.75f, 0.75f}, 7)
      .ball(Fur, {0.8f, 0.1f, -0.35f}, {0.45f, 0.36f, 0.42f}, 6);
}

void house(Model& m) {
  Shape &s = solid(m, "house"), &light = glowing(m);
  s.box(Stone, {0, 0.05f, 0}, {5.8f, 0.6f, 4.6f}).box(Stone, {0, 0, -2.5f}, {1.8f, 0.34f, 0.6f});
  walls(s, {2.5f, 1.9f}, 0.35f, 2.9f);
  s.box(Bark, {0, 1.35f, -1.9f}, {1.3f, 2.1f, 0.1f});
  for (const float side : kSides) {
    // Wall, frame and door leaves end at z = -1.9, -1.95 and -1.98; on one plane they would
    // flicker. The two leaves keep a gap of 0.04 between them.
    s.box(Red, {side * 0.28f, 1.3f, -1.93f}, {0.52f, 1.9f, 0.1f}).ball(Gold, {side * 0.1f, 1.3f, -2}, Vec3(0.05f), 5);
    for (const float z : kSides) window(s, light, {side * 1.55f, 1.75f, z * 1.9f}, 0, {1, 0.9f});
    window(s, light, {side * 2.5f, 1.75f, 0}, 90, {1.4f, 0.9f});
  }
  // The roof's foot lies 0.1 below the top of the walls, so no gap opens between them.
  roof(s, {0, 2.8f, 0}, {3.3f, 2.7f}, 1.9f);
}

void well(Model& m) {
  Shape& s = solid(m, "well");
  // The rings climb the outside, cross the rim at 0.7 and go down inside to 0.4, so the tube's
  // upper end closes the shaft as its floor.
  s.tube(Stone, {{{0, -0.1f, 0}, 0.85f}, {{0, 0.7f, 0}, 0.78f}, {{0, 0.7f, 0}, 0.58f}, {{0, 0.4f, 0}, 0.58f}}, 9);
  s.tube(Water, {{{0, 0.4f, 0}, 0.6f}, {{0, 0.5f, 0}, 0.6f}}, 9);
  for (const float side : kSides) s.box(Wood, {side * 0.72f, 1.3f, 0}, {0.12f, 1.5f, 0.12f});
  s.limb(Bark, {-0.85f, 1.55f, 0}, {0.85f, 1.55f, 0}, {0.06f, 0.06f}, 6)
      .limb(Straw, {0, 1.1f, 0}, {0, 1.55f, 0}, {0.015f, 0.015f}, 5);
  s.limb(Wood, {0, 0.88f, 0}, {0, 1.12f, 0}, {0.11f, 0.15f}, 7);
  roof(s, {0, 2, 0}, {1.15f, 0.8f}, 0.55f);
}

// 2 long, along x.
void fence(Model& m) {
  Shape& s = solid(m, "fence", 0.012f);
  for (const float x : {-0.95f, 0.0f, 0.95f})
    s.tube(Bark, {{{x, -0.1f, 0}, 0.06f}, {{x, 0.9f, 0}, 0.055f}, {{x, 1, 0}, 0}}, 4);
  // The rails are 0.05 longer than the fence's 2, so that pieces set end to end overlap.
  for (const float y : {0.35f, 0.7f}) s.box(Wood, {0, y, -0.06f}, {2.05f, 0.1f, 0.04f});
}

void mill(Model& m) {
  Shape &s = solid(m, "mill"), &light = glowing(m);
  s.box(Stone, {0, 0.5f, 0}, {3.6f, 1.6f, 3.6f});
  walls(s, {1.6f, 1.6f}, 1.3f, 4.6f);
  s.box(Bark, {1.8f, 0.95f, 0}, {0.12f, 1.9f, 1});
  for (const float side : kSides) window(s, light, {side * 1.6f, 3.2f, 0}, 90, {1, 0.9f});
  roof(s, {0, 4.5f, 0}, {2.1f, 2.1f}, 1.9f);
  const Vec3 hub(0, 3.7f, -2.5f);
  s.limb(Bark, hub, hub + Vec3(0, 0, 1), {0.12f, 0.12f}, 6);

  Shape& sails = solid(m, "sails").ball(Red, hub, Vec3(0.26f), 6);
  // The clip turns the node around its origin, so this has to be the hub that the sails are built
  // around.
  sails.origin = hub;
  // Inside placed, y runs from the hub along the arm and the cloth lies towards +x, so after the
  // quarter turns the sails all face the same way round.
  for (int i = 0; i < 4; ++i)
    sails.placed(hub, {0, 0, 90 * float(i)}, [&] {
      sails.box(Bark, {0, 1.45f, 0}, {0.1f, 2.9f, 0.1f}).box(White, {0.38f, 1.8f, 0.03f}, {0.7f, 2.1f, 0.03f});
      for (const float y : {0.75f, 1.45f, 2.15f, 2.85f}) sails.box(Wood, {0.36f, y, 0}, {0.78f, 0.05f, 0.06f});
    });
  // The name is that of the mesh. save takes 181 keys, 2 degrees apart, so the way from key to key
  // is clear, and the last pose looks like the first, which lets the clip repeat.
  m.clip("turn", 9, [](float t) { return Pose{{{"sails", {0, 0, 360 * t}}}}; });
}

// One walks through it along z; 4 wide between its posts.
void gate(Model& m) {
  Shape &s = solid(m, "gate"), &light = glowing(m);
  for (const float side : kSides) {
    s.box(Stone, {side * 2.2f, 0.2f, 0}, {0.8f, 0.7f, 0.8f})
        .limb(Red, {side * 2.2f, 0.5f, 0}, {side * 2.2f, 4.3f, 0}, {0.24f, 0.2f}, 8);
    s.limb(Gold, {side * 1.5f, 2.5f, 0}, {side * 1.5f, 3.3f, 0}, {0.025f, 0.015f}, 5);
    light.ball(Lamp, {side * 1.5f, 2.85f, 0}, {0.22f, 0.27f, 0.22f}, 8);
  }
  s.box(Red, {0, 3.4f, 0}, {5.4f, 0.28f, 0.24f}).box(Jade, {0, 4.15f, 0}, {5.2f, 0.34f, 0.4f});
  // The dark panel is smaller but 0.04 thicker than the gold one, so it stands out on both faces
  // and leaves a gold border.
  s.box(Gold, {0, 3.78f, 0}, {1.3f, 0.66f, 0.28f}).box(Night, {0, 3.78f, 0}, {1.14f, 0.5f, 0.32f});
  roof(s, {0, 4.3f, 0}, {3.2f, 1}, 0.85f);
}

void crystal(Model& m) {
  solid(m, "crystal", 0.07f).ball(Slate, {0, 0.05f, 0}, {0.7f, 0.3f, 0.65f}, 7);
  Shape& light = glowing(m);
  // Replaces the manner set by glowing: painted light is on again, so that the facets differ in
  // brightness.
  light.manner = {.faceted = true};
  const Vec3 tips[] = {
      {0.05f, 1.7f, 0}, {0.7f, 1, 0.2f}, {-0.6f, 1.1f, -0.15f}, {0.1f, 0.75f, -0.6f}, {-0.2f, 0.8f, 0.55f}};
  // The tip also decides the foot, a fifth as far out, and the thickness. A height of 1.7 gives r
  // = 0.238; the crystal widens up to three quarters of its length, then closes to a point.
  for (const Vec3& tip : tips) {
    const float r = tip.y * 0.14f;
    light.limb(tip.y < 0.9f ? Violet : Ice, tip * Vec3(0.2f, 0, 0.2f), tip, {r * 0.7f, r * 0.85f, r, r * 1.05f, 0}, 5);
  }
}

void stoneLamp(Model& m) {
  Shape& s = solid(m, "stonelamp");
  s.tube(Stone,
         {{{0, -0.1f, 0}, 0.32f},
          {{0, 0.14f, 0}, 0.3f},
          {{0, 0.24f, 0}, 0.13f},
          {{0, 0.78f, 0}, 0.11f},
          {{0, 0.9f, 0}, 0.27f},
          {{0, 0.97f, 0}, 0.27f}},
         6);
  s.tube(Stone,
         {{{0, 1.24f, 0}, 0.42f},
          {{0, 1.32f, 0}, 0.2f},
          {{0, 1.47f, 0}, 0.07f},
          {{0, 1.54f, 0}, 0.09f},
          {{0, 1.64f, 0}, 0}},
         6);
  glowing(m).tube(Lamp, {{{0, 0.97f, 0}, 0.17f}, {{0, 1.24f, 0}, 0.18f}}, 6);
}

// The tower of the loading screen.
void pagoda(Model& m) {
  Shape &s = solid(m, "pagoda"), &light = glowing(m);
  s.box(Stone, {0, -0.3f, 0}, {5.2f, 1.6f, 5.2f});
  for (int storey = 0; storey < 5; ++storey) {
    // Storeys are 2.3 apart and each is 0.26 narrower to a side. The second starts at 2.8, inside
    // the first roof, which reaches from 2.4 to about 3.44, so the walls seem to grow out of it.
    const float y = 0.5f + 2.3f * float(storey), half = 1.9f - 0.26f * float(storey);
    walls(s, {half, half}, y, y + 2);
    // The pane lies half a storey's width from the axis, so quarter turns put one on each wall.
    for (const float yaw : {0, 90, 180, 270})
      light.placed({0, y + 1.2f, 0}, {0, yaw, 0}, [&] { light.box(Lamp, {0, 0, half}, {half * 0.6f, 0.7f, 0.06f}); });
    roof(s, {0, y + 1.9f, 0}, Vec2(half + 0.85f), storey < 4 ? 1.1f : 1.5f);
  }
  s.limb(Gold, {0, 12.8f, 0}, {0, 15, 0}, {0.2f, 0.08f, 0.2f, 0.06f, 0.12f, 0.03f, 0}, 6);
}

}  // namespace

void makeProps(const std::string& content) {
  const auto save = [&](const char* name, auto shape, const std::string& materials = "") {
    Model m;
    shape(m);
    // Prefixed after shaping, so the props need not know of it: the fir's "prop" becomes
    // "tall_prop", and a mesh of lights changes in the same way.
    for (Shape& one : m.shapes()) one.material = materials + one.material;
    saveModel(m, content, name);
  };
  save("bush", bush);
  save("rock", rock);
  save("fence", fence);
  save("crystal", crystal);
  save("stonelamp", stoneLamp);
  // A figure behind these may show its silhouette.
  const std::string tall = "tall_";
  save("fir", fir, tall);
  save("oak", [](Model& m) { broadTree(m, "oak", Leaf, Lime); }, tall);
  save("cherry", [](Model& m) { broadTree(m, "cherry", Plum, Blossom); }, tall);
  save("house", house, tall);
  save("well", well, tall);
  save("mill", mill, tall);
  save("gate", gate, tall);
  save("pagoda", pagoda, tall);
}

}  // namespace art
