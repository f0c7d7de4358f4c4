// People and beasts. All people share a skeleton and its clips, and so do all beasts.
#include "tools/worldart/Model.h"

namespace art {

namespace {

using enum Paint;
// The left side is the negative one: -1 gives names in _l and negative x, 1 gives names in _r.
constexpr float kSides[] = {-1, 1};
std::string of(const char* bone, float side) { return std::string(bone) + (side < 0 ? "_l" : "_r"); }

// --- People: 1.8 high, with a head that can be seen from above

std::vector<Bone> personBones() {
  // Places are measured from the ground in the rest pose, not from the parent: fore_l stands at
  // 1.09 although its parent arm_l is at 1.33. Each bone comes after its parent in the list. The
  // clips find bones by these names, so a name changed here must be changed there too.
  std::vector<Bone> bones{{"bip001", "", {0, 0, 0}},
                          {"hips", "bip001", {0, 0.88f, 0}},
                          {"chest", "hips", {0, 1.1f, 0}},
                          {"head", "chest", {0, 1.42f, 0}},
                          {"v_head", "head", {0, 1.8f, 0}},
                          {"scarf", "chest", {0, 1.38f, -0.12f}},
                          {"v_back", "chest", {0.15f, 1.42f, -0.18f}, {62, -98, 0}},  // a sword lies across the back
                          {"v_effect", "chest", {0, 1.15f, 0}},
                          {"v_effect1", "chest", {0, 1.2f, 0.45f}},
                          {"v_effect2", "hips", {0, 0.88f, 0}},
                          {"v_buff", "bip001", {0, 0.02f, 0}},
                          {"v_head_buff", "bip001", {0, 2.05f, 0}},
                          {"v_photo1", "bip001", {0, 1.55f, 0}},
                          {"v_photo2", "bip001", {0, 0.95f, 0}}};
  for (const float s : kSides)
    bones.insert(bones.end(), {{of("arm", s), "chest", {s * 0.2f, 1.33f, 0}},
                               {of("fore", s), of("arm", s), {s * 0.255f, 1.09f, 0}},
                               {of("hand", s), of("fore", s), {s * 0.305f, 0.87f, 0}},
                               {of("v_weapon", s), of("hand", s), {s * 0.315f, 0.81f, 0.01f}},
                               {of("v_shoulder", s), "chest", {s * 0.22f, 1.42f, 0}},
                               {of("leg", s), "hips", {s * 0.1f, 0.84f, 0}},
                               {of("shin", s), of("leg", s), {s * 0.1f, 0.46f, 0}},
                               {of("foot", s), of("shin", s), {s * 0.1f, 0.09f, 0}}});
  bones.push_back({"v_weapon", "hand_r", {0.315f, 0.81f, 0.01f}});
  return bones;
}

// Chooses the case in head(), which has one for each of these and no default, so a new value needs
// its own case there.
enum class Top { Knot, Buns, StrawHat, Helmet, Cap, Mask };

struct Look {
  const char* name;
  Paint coat, trim, sash, trousers, boots, hair;
  Top top;
  float hem;     // how far above the ground the coat ends
  float sleeve;  // how wide at the wrist
  // The scarf bone exists in everyone, so the clips can turn it whether or not a scarf is drawn.
  bool scarf = false, guards = false, beard = false;
  Paint skin = Skin;
};

// on() names the bones that carry the pieces after it, until the next on(). A piece moved past one
// of these calls would follow other bones.
void chest(Shape& s, const Look& look) {
  // The lower the hem, the wider the skirt of the coat: a hem at 0.52 gives 0.17 + 0.43 * 0.2 =
  // 0.256, one at 0.2 gives 0.32.
  const float flare = 0.17f + (0.95f - look.hem) * 0.2f;
  s.on({"hips", "leg_l", "leg_r"});
  s.tube(look.coat,
         {{{0, look.hem, 0}, flare, flare * 0.86f},
          {{0, (look.hem + 0.9f) / 2, 0}, (flare + 0.2f) / 2, (flare + 0.14f) / 2},
          {{0, 0.88f, 0}, 0.18f, 0.14f},
          {{0, 1, 0}, 0.14f, 0.11f}},
         12);
  // Starts 0.02 below the hem and 0.012 further out, so the border covers the coat's edge instead
  // of lying in the same surface.
  s.tube(look.trim,
         {{{0, look.hem - 0.02f, 0}, flare + 0.012f, flare * 0.86f + 0.012f},
          {{0, look.hem + 0.05f, 0}, flare, flare * 0.86f}},
         12);
  s.on({"hips", "chest"});
  s.tube(look.coat,
         {{{0, 0.98f, 0}, 0.14f, 0.11f},
          {{0, 1.14f, 0}, 0.17f, 0.13f},
          {{0, 1.3f, 0}, 0.19f, 0.125f},
          {{0, 1.38f, 0}, 0.14f, 0.09f},
          {{0, 1.42f, 0}, 0.05f}},
         12);
  // The skirt ends at 1.0 and the upper coat starts at 0.98. The sash runs from 0.93 to 1.04 and
  // is wider than both, so it hides the seam.
  s.on({"hips"}).tube(look.sash, {{{0, 0.93f, 0}, 0.172f, 0.138f}, {{0, 1.04f, 0}, 0.16f, 0.128f}}, 12);
  s.ball(Gold, {0, 0.985f, 0.135f}, {0.04f, 0.04f, 0.02f}, 6);
  s.limb(look.sash, {0.07f, 0.95f, 0.14f}, {0.1f, 0.68f, 0.205f}, {0.025f, 0.035f}, 4, 0.3f);
  for (const float side : kSides) {
    s.on({"chest"}).limb(look.trim, {-side * 0.02f, 1.1f, 0.125f}, {side * 0.085f, 1.37f, 0.095f}, {0.018f, 0.024f}, 4,
                         0.6f);
    const Vec3 shoulder(side * 0.19f, 1.37f, 0), wrist(side * 0.3f, 0.9f, 0);
    s.on({of("arm", side), of("fore", side)});
    // The widths run from the wrist up to the shoulder, like the two ends given. Only the first
    // two depend on the look, so wide sleeves still fit the same shoulder.
    s.limb(look.coat, wrist, shoulder, {look.sleeve, (look.sleeve + 0.06f) / 2, 0.06f, 0.066f, 0.07f, 0.04f});
    s.limb(look.trim, wrist - (shoulder - wrist) * 0.02f, glm::mix(wrist, shoulder, 0.1f),
           {look.sleeve + 0.008f, look.sleeve + 0.002f});
    if (look.guards)
      s.on({of("arm", side)}).ball(look.trim, shoulder + Vec3(side * 0.03f, -0.02f, 0), {0.11f, 0.07f, 0.1f}, 8);
  }
  if (look.guards) s.on({"chest"}).ball(Silver, {0, 1.22f, 0.07f}, {0.14f, 0.13f, 0.085f}, 8);
  // All below is the scarf alone; pieces for everyone belong above this line.
  if (!look.scarf) return;
  s.on({"chest"}).tube(look.sash,
                       {{{0, 1.36f, 0}, 0.125f, 0.115f}, {{0, 1.41f, 0}, 0.12f, 0.11f}, {{0, 1.46f, 0}, 0.07f}});
  // The loose end hangs on the scarf bone, which at 1.38 is close to the upper end, so the clips
  // swing it from the neck.
  s.on({"scarf"}).limb(look.sash, {0.04f, 0.9f, -0.22f}, {0.02f, 1.41f, -0.11f}, {0.075f, 0.06f, 0.04f}, 6, 0.22f);
}

void head(Shape& s, const Look& look) {
  s.on({"head"}).ball(look.skin, {0, 1.57f, 0.01f}, {0.125f, 0.145f, 0.13f}, 12);
  // The hair is a larger ball, set higher and further back. In front it ends at z -0.03 + 0.138 =
  // 0.108, behind the face at 0.14, so the face stays free.
  s.ball(look.hair, {0, 1.615f, -0.03f}, {0.14f, 0.135f, 0.138f}, 12);
  for (const float side : kSides) {
    s.ball(Ink, {side * 0.048f, 1.565f, 0.126f}, {0.015f, 0.022f, 0.008f}, 6);
    s.limb(look.hair, {side * 0.11f, 1.55f, 0.075f}, {side * 0.02f, 1.715f, 0.075f}, {0.005f, 0.04f, 0.03f},
           6);  // fringe
  }
  if (look.beard) s.limb(look.hair, {0, 1.27f, 0.17f}, {0, 1.51f, 0.09f}, {0.005f, 0.05f, 0.06f}, 6, 0.7f);
  switch (look.top) {
    case Top::Knot:
      s.tube(Gold, {{{0, 1.73f, -0.05f}, 0.042f}, {{0, 1.775f, -0.055f}, 0.038f}}, 6);
      s.ball(look.hair, {0, 1.8f, -0.06f}, Vec3(0.052f), 6);
      s.limb(look.hair, {0, 1.42f, -0.22f}, {0, 1.8f, -0.1f}, {0.005f, 0.045f, 0.05f, 0.025f}, 6);
      break;
    case Top::Buns:
      for (const float side : kSides) {
        s.ball(look.hair, {side * 0.125f, 1.72f, -0.03f}, Vec3(0.062f), 8);
        s.ball(Blossom, {side * 0.14f, 1.68f, 0.03f}, Vec3(0.028f), 6);
      }
      break;
    case Top::StrawHat:
      s.tube(Straw,
             {{{0, 1.665f, -0.01f}, 0.33f},
              {{0, 1.68f, -0.01f}, 0.33f},
              {{0, 1.77f, -0.01f}, 0.13f},
              {{0, 1.85f, -0.01f}, 0}},
             12);
      break;
    case Top::Helmet:
      s.tube(Silver, {{{0, 1.62f, -0.015f}, 0.16f},
                      {{0, 1.72f, -0.015f}, 0.135f},
                      {{0, 1.79f, -0.015f}, 0.05f},
                      {{0, 1.86f, -0.015f}, 0.01f}});
      s.tube(Gold, {{{0, 1.61f, -0.015f}, 0.172f}, {{0, 1.645f, -0.015f}, 0.162f}});
      s.limb(Red, {0, 1.68f, -0.24f}, {0, 1.88f, -0.01f}, {0.005f, 0.05f, 0.045f, 0.02f}, 6);
      break;
    case Top::Cap:
      s.tube(look.coat, {{{0, 1.68f, -0.02f}, 0.13f}, {{0, 1.8f, -0.03f}, 0.1f}, {{0, 1.86f, -0.04f}, 0.075f}}, 8);
      s.box(Gold, {0, 1.76f, -0.09f}, {0.46f, 0.035f, 0.02f}).ball(Jade, {0, 1.73f, 0.1f}, Vec3(0.025f), 6);
      break;
    case Top::Mask:
      // Two bands with a gap from 1.535 to 1.63 between them. The eyes, at 1.565 and reaching
      // 0.022 up and down, look out through it.
      s.tube(look.sash, {{{0, 1.41f, 0.04f}, 0.06f}, {{0, 1.48f, 0.015f}, 0.122f}, {{0, 1.535f, 0.012f}, 0.136f}});
      s.tube(look.sash, {{{0, 1.63f, -0.015f}, 0.152f}, {{0, 1.675f, -0.02f}, 0.14f}});
      break;
  }
}

void hands(Shape& s, const Look& look) {
  for (const float side : kSides)
    s.on({of("hand", side)})
        .ball(look.guards ? Leather : look.skin, {side * 0.313f, 0.835f, 0.005f}, {0.043f, 0.065f, 0.05f}, 6);
}

void legs(Shape& s, const Look& look) {
  for (const float side : kSides)
    s.on({of("leg", side), of("shin", side)})
        .limb(look.trousers, {side * 0.1f, 0.28f, 0}, {side * 0.09f, 0.86f, 0},
              {0.058f, 0.076f, 0.078f, 0.075f, 0.06f});
}

// Shaft and foot overlap between 0.06 and 0.11, around the foot bone at 0.09, so the joint stays
// closed when the ankle bends. The trousers end at 0.28, inside the shaft.
void shoes(Shape& s, const Look& look) {
  for (const float side : kSides) {
    const float x = side * 0.1f;
    s.on({of("shin", side)}).limb(look.boots, {x, 0.06f, 0}, {x, 0.33f, 0}, {0.054f, 0.06f, 0.072f});
    s.tube(look.trim, {{{x, 0.31f, 0}, 0.076f}, {{x, 0.34f, 0}, 0.078f}}, 8);
    s.on({of("foot", side)})
        .tube(look.boots,
              {{{x, 0, 0.04f}, 0.058f, 0.125f}, {{x, 0.05f, 0.04f}, 0.06f, 0.125f}, {{x, 0.11f, 0}, 0.05f, 0.06f}}, 8);
  }
}

// Turns are in degrees, and bones left out keep their rest pose. The strokes, hit, die and wave
// set out from this pose, and stand adds its breathing to it.
Pose atEase() {
  return {{{"arm_l", {3, 0, -3}},
           {"arm_r", {3, 0, 3}},
           {"fore_l", {-14, 0, 0}},
           {"fore_r", {-20, 0, 0}},
           {"hand_r", {35, 0, 0}},
           {"leg_l", {0, -8, -3}},
           {"leg_r", {0, 8, 3}}}};
}

// `pace` 0.5 walks and 1 runs.
Pose stride(float t, float pace) {
  // One cycle holds two steps. The terms are waves over whole turns of t, so the end joins the
  // start and the clip can repeat.
  Pose p;
  for (const float side : kSides) {
    const float step = t + (side < 0 ? 0 : 0.5f), swing = wave(step);
    // Negative turns bring a leg forwards. The added 10 shifts the swing that way: at a run it
    // goes from -54 in front to 34 behind, at a walk from -27 to 17.
    p.turn[of("leg", side)] = {-pace * (44 * swing + 10), 0, 0};
    // Cut off at 0 so that the knee never bends backwards; at a run it goes from 14 to 86.
    p.turn[of("shin", side)] = {pace * (14 + 72 * std::max(0.0f, wave(step + 0.33f))), 0, 0};
    p.turn[of("foot", side)] = {pace * -12 * swing, 0, 0};
    p.turn[of("arm", side)] = {pace * 46 * swing, 0, side * 6};
    // With pace squared the elbows stay fairly open at a walk, between -19.5 and -27.5, and fold
    // at a run, between -54 and -86.
    p.turn[of("fore", side)] = {-pace * pace * (62 - 16 * swing) - 8, 0, 0};
  }
  p.turn["hand_r"] = {55 * pace, 0, 0};
  p.turn["hips"] = {pace * pace * 6, pace * 7 * wave(t), 0};
  p.turn["chest"] = {pace * pace * 9, pace * -16 * wave(t), 0};
  // Undoes most of what hips and chest add below it. Of the twist, 7 - 16 + 8 leaves -1, so the
  // face keeps to the way ahead while the shoulders turn.
  p.turn["head"] = {pace * pace * -10, pace * 8 * wave(t), 0};
  p.turn["scarf"] = {pace * pace * 42 + 9 * pace * wave(2 * t), 0, 8 * wave(t)};
  // Twice per cycle, once for each step. The sign differs, so the body is low at a run where it is
  // high at a walk.
  p.shift["hips"] = {0, -0.03f * pace + (pace > 0.7f ? -0.035f : 0.018f) * wave(2 * t + 0.25f), 0};
  return p;
}

// Feet apart, the left one in front.
Pose lunge(float depth, Pose above) {
  // insert leaves alone the bones that are already in the pose, so whatever the caller gives for a
  // leg or the scarf wins over the values here. The shift of the hips is replaced.
  above.turn.insert({{"leg_l", {-38 * depth, 0, -5}},
                     {"shin_l", {36 * depth, 0, 0}},
                     {"leg_r", {18 * depth, 0, 6}},
                     {"shin_r", {22 * depth, 0, 0}},
                     {"foot_r", {-30 * depth, 0, 0}},
                     {"scarf", {30 * depth, 0, 0}}});
  // With the square a shallow lunge hardly sinks: 0.0077 at a depth of 0.3, 0.085 at 1.
  above.shift["hips"] = {0, -0.085f * depth * depth, 0.1f * depth};
  return above;
}

// Each clip is a function from t, 0 at its start and 1 at its end, to a pose; the seconds only
// stretch it.
void personClips(Model& m) {
  m.clip("stand", 2.4f, [](float t) {
    Pose p = atEase();
    p.turn["chest"] = {1.5f * wave(t), 0, 0};
    p.turn["head"] = {-1.5f * wave(t), 4 * wave(t + 0.2f), 0};
    p.turn["scarf"] = {5 + 4 * wave(t + 0.3f), 0, 5 * wave(t)};
    for (const float side : kSides) p.turn[of("arm", side)].z += side * 1.5f * wave(t + 0.1f);
    p.shift["hips"] = {0, -0.006f + 0.005f * wave(t), 0};
    return p;
  });
  m.clip("walk", 1, [](float t) { return stride(t, 0.5f); });
  m.clip("run", 0.65f, [](float t) { return stride(t, 1); });
  // From ease through two poses and back.
  const auto stroke = [&](const char* name, float seconds, const Pose& ready, const Pose& done) {
    // Captured by value, because ready and done are temporaries that end with the call to
    // stroke(). The blow falls between 0.3 and 0.48 and is held until 0.66: in an attack of 0.7
    // seconds, from 0.21 to 0.34 and held to 0.46.
    m.clip(name, seconds, [=](float t) {
      return posed(t, {{0, atEase()}, {0.3f, ready}, {0.48f, done}, {0.66f, done}, {1, atEase()}});
    });
  };
  stroke("attack", 0.7f,
         lunge(0.3f, {{{"chest", {-10, 30, 0}},
                       {"head", {0, -24, 0}},
                       {"arm_r", {-150, 0, 20}},
                       {"fore_r", {-45, 0, 0}},
                       {"hand_r", {20, 0, 0}},
                       {"arm_l", {-35, 0, -15}},
                       {"fore_l", {-50, 0, 0}}}}),
         lunge(1, {{{"chest", {20, -28, 0}},
                    {"head", {-12, 22, 0}},
                    {"arm_r", {-58, 0, -8}},
                    {"fore_r", {-6, 0, 0}},
                    {"hand_r", {68, 0, 0}},
                    {"arm_l", {40, 0, -22}},
                    {"fore_l", {-35, 0, 0}}}}));
  stroke("attack2", 0.7f,
         lunge(0.4f, {{{"chest", {6, -55, 0}},
                       {"head", {0, 45, 0}},
                       {"arm_r", {-80, -45, 0}},
                       {"fore_r", {-35, 0, 0}},
                       {"hand_r", {70, 0, 0}},
                       {"arm_l", {20, 0, -20}}}}),
         lunge(1, {{{"chest", {10, 48, 0}},
                    {"head", {-6, -40, 0}},
                    {"arm_r", {-85, 40, 0}},
                    {"hand_r", {80, 0, 0}},
                    {"arm_l", {-20, 0, -55}},
                    {"fore_l", {-30, 0, 0}}}}));
  stroke("cast", 0.9f,
         lunge(0.2f, {{{"chest", {-14, -25, 0}},
                       {"head", {-6, 20, 0}},
                       {"arm_l", {25, 0, -30}},
                       {"fore_l", {-115, 0, 0}},
                       {"arm_r", {-60, 0, 10}},
                       {"fore_r", {-60, 0, 0}}}}),
         lunge(0.9f, {{{"chest", {10, 28, 0}},
                       {"head", {-6, -24, 0}},
                       {"arm_l", {-95, -24, 0}},
                       {"hand_l", {-50, 0, 0}},
                       {"arm_r", {35, 0, 25}},
                       {"hand_r", {60, 0, 0}}}}));
  const Pose struck{{{"chest", {-22, 8, 0}},
                     {"head", {-18, 0, 0}},
                     {"arm_l", {-30, 0, -28}},
                     {"arm_r", {-30, 0, 28}},
                     {"fore_l", {-40, 0, 0}},
                     {"fore_r", {-40, 0, 0}},
                     {"leg_l", {-20, 0, 0}},
                     {"shin_l", {22, 0, 0}},
                     {"shin_r", {10, 0, 0}}},
                    {{"hips", {0, -0.03f, -0.1f}}}};
  // On the back, with the hips at 0.88 - 0.72 = 0.16 above the ground, a little more than half the
  // depth of the body, so that it lies on the ground and not in it.
  const Pose fallen{{{"hips", {-88, 0, 0}},
                     {"head", {6, 30, 0}},
                     {"arm_l", {0, 0, -60}},
                     {"arm_r", {0, 0, 48}},
                     {"hand_r", {85, 0, 0}},
                     {"leg_l", {-18, 0, -10}},
                     {"shin_l", {38, 0, 0}},
                     {"leg_r", {0, 0, 10}},
                     {"scarf", {-12, 0, 0}}},
                    {{"hips", {0, -0.72f, -0.45f}}}};
  m.clip("hit", 0.4f, [=](float t) { return posed(t, {{0, atEase()}, {0.25f, struck}, {1, atEase()}}); });
  // Has no key back to ease, unlike hit: the clip ends with the body on the ground.
  m.clip("die", 1, [=](float t) { return posed(t, {{0, atEase()}, {0.2f, struck}, {0.75f, fallen}}); });
  // The origin is the saddle, or in stories, where the horse stands at the rider's place, the ground below it.
  const auto riding = [&](const char* name, float saddle) {
    m.clip(name, 0.6f, [=](float t) {
      // The hips are at 0.88 at rest, so this shift puts them 0.1 above the given saddle height.
      Pose p{{{"chest", {8 + 3 * wave(t), 0, 0}},
              {"head", {-6, 0, 0}},
              {"hand_r", {70, 0, 0}},
              {"scarf", {28 + 8 * wave(t), 0, 0}}},
             {{"hips", {0, saddle - 0.78f, 0}}}};
      for (const float side : kSides)
        p.turn.insert({{of("leg", side), {-48, side * 16, side * 26}},
                       {of("shin", side), {62, 0, 0}},
                       {of("arm", side), {-28, 0, -side * 10}},
                       {of("fore", side), {-48, 0, 0}}});
      return p;
    });
  };
  riding("ride", 0);
  // Must match the horse's v_ride_link: back + girth * 1.05 = 1.08 + 0.315 = 1.395. A horse of
  // another height needs another number here.
  riding("mounted", 1.395f);
  m.clip("wave", 1.6f, [](float t) {
    // Built anew for each t, so the forearm goes on waving while the keys hold this pose from 0.2
    // to 0.8; 3 * t gives three waves over the whole clip.
    Pose up = atEase();
    up.turn["arm_l"] = {-15, 0, -115};
    up.turn["fore_l"] = {0, 0, -42 + 26 * wave(3 * t)};
    up.turn["head"] = {0, 0, 6};
    return posed(t, {{0, atEase()}, {0.2f, up}, {0.8f, up}, {1, atEase()}});
  });
}

enum class Made { Whole, InParts, Suit };  // parts can be changed for those of a suit, which has no clips

// A whole figure goes into one mesh, skin. Otherwise each part is built in its own mod_ mesh and
// then also added to combine_render, so the model holds its pieces twice, apart and joined. All
// get the same skeleton, which lets the parts of a suit fit another's bones.
Model& person(Model& m, const Look& look, Made made) {
  m.bones = personBones();
  // This reference is held while the loop asks for more meshes, so mesh() must not move those it
  // has already handed out.
  Shape& whole = m.mesh(made == Made::Whole ? "skin" : "combine_render", made == Made::Whole ? "figure" : "suit");
  for (const auto& [name, shape] : {std::pair{"mod_chest", &chest},
                                    {"mod_helmet", head},
                                    {"mod_glove", hands},
                                    {"mod_leg", legs},
                                    {"mod_shoes", shoes}}) {
    Shape& part = made == Made::Whole ? whole : m.mesh(name, "suit");
    shape(part, look);
    // In a whole figure, part is whole itself, and adding it would double the mesh.
    if (&part != &whole) whole.add(part);
  }
  if (made != Made::Suit) personClips(m);
  return m;
}

// --- Beasts

struct Beast {
  const char* name;
  Paint fur, pale, mane;
  // back is the height of the hips, length the distance from the middle to rump and withers, girth
  // the radius of the body, leg the thickness near the foot. The wolf's rump is thus at z -0.36
  // and its withers at 0.36.
  float back, length, girth, leg;  // heights and half lengths
  Vec3 head;
  float snout;
  // Stands for more than the saddle: it also chooses between the horse's and the wolf's head,
  // neck, feet and eyes in beast().
  bool saddled;
};

void beastClips(Model& m, const Beast& b) {
  // Both moving clips copy this function and with it b, so they don't depend on the caller's Beast
  // living on.
  const auto gait = [b](float t, float pace) {
    Pose p;
    for (const float side : kSides)
      for (const bool front : {true, false}) {
        // A gallop moves the legs in pairs, a walk crosswise.
        const float step = t + (front ? 0 : 0.5f) + (side < 0 ? 0 : pace > 0.7f ? 0.12f : 0.5f);
        p.turn[of(front ? "arm" : "leg", side)] = {-42 * pace * wave(step), 0, 0};
        p.turn[of(front ? "fore" : "shin", side)] = {62 * pace * std::max(0.0f, wave(step + 0.25f)), 0, 0};
      }
    const float bound = pace > 0.7f ? 1 : 0.15f;
    p.turn["hips"] = {-5 * bound * wave(t), 0, 0};
    p.turn["neck"] = {14 * pace * pace + 7 * bound * wave(t), 0, 0};
    p.turn["tail"] = {35 * pace + 10 * wave(t + 0.3f), 0, 0};
    // Scaled by the height of the back, so that large and small beasts bound alike. The horse at a
    // run goes from 0.022 above its rest height to 0.065 below.
    p.shift["hips"] = {0, b.back * bound * (0.04f * wave(t + 0.15f) - 0.02f), 0};
    return p;
  };
  m.clip("stand", 2.4f, [](float t) {
    return Pose{
        {{"neck", {3 * wave(t), 0, 0}}, {"head", {0, 7 * wave(t + 0.2f), 0}}, {"tail", {0, 0, 14 * wave(2 * t)}}},
        {{"hips", {0, 0.005f * wave(2 * t), 0}}}};
  });
  m.clip("walk", 1, [=](float t) { return gait(t, 0.45f); });
  m.clip("run", 0.6f, [=](float t) { return gait(t, 1); });
  const Pose crouch{{{"hips", {8, 0, 0}},
                     {"neck", {22, 0, 0}},
                     {"head", {-22, 0, 0}},
                     {"arm_l", {-35, 0, 0}},
                     {"arm_r", {-35, 0, 0}},
                     {"leg_l", {-25, 0, 0}},
                     {"leg_r", {-25, 0, 0}},
                     {"shin_l", {30, 0, 0}},
                     {"shin_r", {30, 0, 0}}},
                    {{"hips", {0, -0.04f, -0.2f}}}};
  const Pose leap{{{"hips", {-20, 0, 0}},
                   {"neck", {30, 0, 0}},
                   {"arm_l", {-60, 0, 0}},
                   {"arm_r", {-50, 0, 0}},
                   {"leg_l", {45, 0, 0}},
                   {"leg_r", {45, 0, 0}},
                   {"tail", {50, 0, 0}}},
                  {{"hips", {0, 0.05f, 0.5f}}}};
  // Rolled onto the side. The shift brings the hips down to the height of the girth, 1.08 - 0.78 =
  // 0.3 for the horse, so the flank rests on the ground.
  const Pose fallen{{{"hips", {0, 0, 86}}, {"neck", {28, 0, 0}}, {"arm_l", {-25, 0, 0}}, {"leg_r", {20, 0, 0}}},
                    {{"hips", {0, b.girth - b.back, 0}}}};
  m.clip("attack", 0.7f, [=](float t) { return posed(t, {{0, {}}, {0.3f, crouch}, {0.5f, leap}, {1, {}}}); });
  m.clip("hit", 0.4f, [=](float t) { return posed(t, {{0, {}}, {0.25f, crouch}, {1, {}}}); });
  m.clip("die", 1, [=](float t) { return posed(t, {{0, {}}, {0.2f, crouch}, {0.7f, fallen}}); });
}

Model& beast(Model& m, const Beast& b) {
  const float g = b.girth;
  const Vec3 rump(0, b.back, -b.length), withers(0, b.back + g * 0.15f, b.length),
      tail = rump + Vec3(0, g * 0.5f, -g * 0.75f);
  m.bones = {{"bip001", "", {0, 0, 0}},
             {"hips", "bip001", rump},
             {"neck", "hips", withers},
             {"head", "neck", b.head},
             {"v_head", "head", b.head + Vec3(0, g, 0)},
             {"tail", "hips", tail},
             {"v_ride_link", "hips", {0, b.back + g * 1.05f, 0}},
             {"v_effect", "hips", {0, b.back, 0}},
             {"v_buff", "bip001", {0, 0.02f, 0}},
             {"v_head_buff", "bip001", {0, b.head.y + 0.5f, 0}}};
  // Front legs are arm and fore at z +length, back legs leg and shin at -length; gait() relies on
  // these names. The _end bones mark the ground below the feet and carry no piece of the mesh.
  for (const float side : kSides)
    for (const auto& [upper, lower, z] : {std::tuple{"arm", "fore", b.length}, {"leg", "shin", -b.length}})
      m.bones.insert(m.bones.end(), {{of(upper, side), "hips", {side * g * 0.58f, b.back, z}},
                                     {of(lower, side), of(upper, side), {side * g * 0.58f, b.back * 0.42f, z}},
                                     {of(lower, side) + "_end", of(lower, side), {side * g * 0.58f, 0, z}}});

  Shape& s = m.mesh("skin", "figure");
  // The trunk reaches past rump and withers by nearly a girth: the wolf's goes from z -0.54 to
  // 0.54, although its legs stand at 0.36 either way. A saddled beast's nose droops more, by 0.55
  // of the snout against 0.15.
  const Vec3 beyond(0, 0, g * 0.95f), nose = b.head + Vec3(0, -b.snout * (b.saddled ? 0.55f : 0.15f), b.snout);
  s.on({"hips"}).limb(b.fur, rump - beyond, withers + beyond,
                      {g * 0.4f, g * 0.92f, g * 0.92f, g * 0.88f, g, g * 1.02f, g * 0.5f}, 10, 1.1f);
  s.on({"neck"}).limb(b.fur, withers, b.head, {g * 0.9f, g * 0.68f, g * 0.48f});
  if (b.saddled)
    s.limb(b.mane, withers + Vec3(0, g * 0.7f, -g * 0.6f), b.head + Vec3(0, g * 0.5f, -g * 0.2f),
           {0.03f, 0.06f, 0.06f, 0.04f}, 6, 2.4f);
  else
    s.ball(b.pale, withers + Vec3(0, 0, g * 0.55f), Vec3(g * 0.85f), 8);
  s.on({"head"}).ball(b.fur, b.head, Vec3(g * (b.saddled ? 0.52f : 0.72f)), 8);
  s.limb(b.saddled ? b.fur : b.pale, b.head, nose, {g * 0.48f, g * 0.38f, g * (b.saddled ? 0.3f : 0.2f)});
  s.ball(b.saddled ? b.pale : Ink, nose, Vec3(g * (b.saddled ? 0.31f : 0.16f)), 6);
  s.on({"tail"}).limb(b.mane, tail + Vec3(0, -b.back * 0.6f, -b.back * 0.35f), tail,
                      {0.01f, g * 0.34f, g * 0.36f, g * 0.15f}, 6);
  for (const float side : kSides) {
    const Vec3 ear = b.head + g * Vec3(side * 0.32f, 0.35f, -0.1f);
    s.on({"head"}).limb(b.mane, ear, ear + Vec3(side * 0.03f, 0.17f, 0), {0.055f, 0.035f, 0}, 5);
    s.ball(b.saddled ? Ink : Gold,
           b.head + g * (b.saddled ? Vec3(side * 0.42f, 0.08f, 0.28f) : Vec3(side * 0.36f, 0.26f, 0.53f)), Vec3(0.026f),
           6);
    for (const auto& [upper, lower, z] : {std::tuple{"arm", "fore", b.length}, {"leg", "shin", -b.length}}) {
      // The leg is drawn from the foot up, so the widths below grow towards the body. It starts at
      // 0.04, inside the hoof or paw, which covers 0 to 0.1.
      const Vec3 foot(side * g * 0.58f, 0.04f, z);
      s.on({of(upper, side), of(lower, side)})
          .limb(b.fur, foot, {foot.x, b.back, z},
                {b.leg, b.leg * 0.9f, b.leg * 1.1f, b.leg * 1.7f, b.leg * 2.3f, b.leg * 2});
      s.on({of(lower, side)})
          .tube(b.saddled ? Ink : b.pale,
                {{{foot.x, 0, z + 0.02f}, b.leg * 1.35f, b.leg * 1.6f}, {{foot.x, 0.1f, z}, b.leg * 1.1f}}, 8);
    }
  }
  if (b.saddled) {
    // Centred on z 0, where v_ride_link is, with the gold pieces before and behind the rider.
    s.on({"hips"}).limb(Red, {0, b.back + 0.04f, -0.26f}, {0, b.back + 0.05f, 0.26f}, {g * 0.97f, g * 0.95f, g * 1.03f},
                        10, 1.08f);
    for (const float z : {-0.2f, 0.22f}) s.ball(Gold, {0, b.back + g * 1.12f, z}, {0.13f, 0.08f, 0.05f}, 6);
  }
  beastClips(m, b);
  return m;
}

}  // namespace

// Saves each figure under its own name in the content folder. The rows of both tables follow the
// order of the fields in Look and Beast, so a field added in the middle shifts them all.
void makeFigures(const std::string& content) {
  // clang-format off
  const std::pair<Look, Made> people[] = {
      {{"hero",          Jade,  White, Red,   Slate,   Leather, Ink,   Top::Knot,     0.52f, 0.07f,  true},              Made::InParts},
      {{"suit_guard",    Night, Gold,  Red,   Slate,   Ink,     Ink,   Top::Helmet,   0.6f,  0.055f, true, true},        Made::Suit},
      {{"suit_festival", Red,   Gold,  Night, White,   Ink,     Ink,   Top::Cap,      0.3f,  0.125f},                    Made::Suit},
      {{"farmer",        Ochre, Straw, Night, Leather, Straw,   Ink,   Top::StrawHat, 0.68f, 0.06f,  false, false, false, Tan}, Made::Whole},
      {{"maid",          Plum,  White, Straw, White,   Red,     Ink,   Top::Buns,     0.2f,  0.11f},                     Made::Whole},
      {{"gatekeeper",    White, Night, Night, Slate,   Ink,     Silver, Top::Knot,    0.16f, 0.13f,  false, false, true}, Made::Whole},
      {{"bandit",        Slate, Leather, Red, Ink,     Leather, Ink,   Top::Mask,     0.66f, 0.055f, false, true, false, Tan}, Made::Whole},
  };
  const Beast beasts[] = {
      {"wolf",  Fur,      White, Slate, 0.62f, 0.36f, 0.19f, 0.042f, {0, 0.86f, 0.64f}, 0.27f, false},
      {"horse", Chestnut, White, Ink,   1.08f, 0.52f, 0.3f,  0.055f, {0, 1.76f, 0.95f}, 0.38f, true},
  };
  // clang-format on
  for (const auto& [look, made] : people) {
    Model m;
    saveModel(person(m, look, made), content, look.name);
  }
  for (const Beast& one : beasts) {
    Model m;
    saveModel(beast(m, one), content, one.name);
  }

  // Weapons are held at their origin. They point forwards; the staff leans back, so that it stands upright in a hand at
  // ease.
  Model sword, axe, staff, fan;
  sword.mesh("sword", "figure")
      .limb(Leather, {0, 0, -0.1f}, {0, 0, 0.08f}, {0.02f, 0.02f}, 6)
      .ball(Gold, {0, 0, -0.11f}, Vec3(0.03f), 6)
      .box(Gold, {0, 0, 0.09f}, {0.04f, 0.17f, 0.035f})
      .limb(Silver, {0, 0, 0.1f}, {0, 0, 0.88f}, {0.012f, 0.012f, 0.012f, 0.011f, 0.011f, 0.01f, 0}, 6, 3.6f);
  axe.mesh("axe", "figure")
      .limb(Wood, {0, 0, -0.18f}, {0, 0, 0.72f}, {0.02f, 0.017f, 0.02f}, 6)
      .ball(Gold, {0, 0, -0.18f}, Vec3(0.028f), 6)
      .tube(Silver,
            {{{0, -0.23f, 0.58f}, 0.003f, 0.17f},
             {{0, -0.12f, 0.58f}, 0.014f, 0.085f},
             {{0, 0.06f, 0.58f}, 0.026f, 0.05f}},
            4);
  // All parts of the staff lie on this one line through the origin. The weapon bone is 0.81 above
  // the ground, so 0.78 downwards keeps the foot of the staff just clear of it.
  const Vec3 up = glm::normalize(Vec3(0.08f, 1, -0.32f));
  staff.mesh("staff", "figure")
      .limb(Bark, up * -0.78f, up * 0.92f, {0.016f, 0.02f, 0.024f}, 6)
      .limb(Gold, up * 0.87f, up * 0.97f, {0.025f, 0.06f}, 6)
      .ball(Ice, up * 1.03f, Vec3(0.075f), 8);
  // Seven iron leaves, the outer ones with a rib of gold.
  Shape& leaves = fan.mesh("fan", "figure");
  // Turned by 22 degrees each, the leaves spread over 132, from -66 to 66. The steps of 0.002
  // sideways lay them on one another instead of all in one plane.
  for (int i = -3; i <= 3; ++i)
    leaves.placed({0.002f * float(i), 0, 0}, {float(i) * 22, 0, 0}, [&] {
      // i % 2 is -1 for odd negative numbers, which also counts as true, so -3, -1, 1 and 3 are
      // white and the three between them jade.
      leaves.limb(i % 2 ? White : Jade, {0, 0, 0.12f}, {0, 0, 0.42f}, {0.0022f, 0.006f}, 4, 13)
          .limb(std::abs(i) == 3 ? Gold : Silver, {0, 0, -0.06f}, {0, 0, 0.44f}, {0.008f, 0.006f}, 4);
    });
  leaves.ball(Red, Vec3(0), Vec3(0.022f), 6);
  for (const auto& [model, name] : {std::pair{&sword, "sword"}, {&axe, "axe"}, {&staff, "staff"}, {&fan, "fan"}})
    saveModel(*model, content, name);
}

}  // namespace art
