// What a player sees while walking about: a figure that moves, its shadow, a fire and lit ground.
// PICTURES=/tmp ./test platform/views writes the picture to /tmp.
#include "platform/base/geometry.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/classes.h"
#include "platform/gfx/particles/particle_renderer.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "tests/platform/gfx/shaders/stage.h"

namespace platform {
namespace {

// Sets up an evening scene from meshes and textures computed here, renders two frames of it and
// tests what their pixels show. Wanderer turns a table of joints into bones, then wraps them in
// tubes whose UVs pick bands of a painted texture. CharacterView adds the land and what stands on
// it; its fire, lantern and trees constants place the objects and also feed the ground's material
// and light picture, so the two stay together. The walk clip finds bones by their paths of names,
// so the names in skeleton, tubes and clip must agree.
constexpr float kTurn = 6.2831853f;

// A wanderer of 14 bones, 1.8 high, who looks along +z. Tubes of flat rings make the body; each takes its colours from
// a band of the texture, where the light from the left is painted, too.
class Wanderer {
 public:
  // The order matters: bones first, because build() looks up names_ and joints_ to weigh each
  // vertex, then the mesh arrays that build() has filled, and normals last, since they need
  // positions and triangles.
  explicit Wanderer(const Ref<Material>& clothes) {
    // Places are those of the joints in the model, not relative to the parent. A parent must stand
    // before its children, because it is looked up among the bones made so far.
    constexpr struct {
      const char *name, *parent;
      Vec3 at;
    } skeleton[] = {
        {"hips", "", {0, 0.95f, 0}},           {"chest", "hips", {0, 1.2f, 0}},
        {"head", "chest", {0, 1.52f, 0}},      {"armL", "chest", {-0.19f, 1.42f, 0}},
        {"foreL", "armL", {-0.25f, 1.16f, 0}}, {"handL", "foreL", {-0.29f, 0.9f, 0}},
        {"armR", "chest", {0.19f, 1.42f, 0}},  {"foreR", "armR", {0.25f, 1.16f, 0}},
        {"handR", "foreR", {0.29f, 0.9f, 0}},  {"legL", "hips", {-0.1f, 0.9f, 0}},
        {"shinL", "legL", {-0.1f, 0.48f, 0}},  {"legR", "hips", {0.1f, 0.9f, 0}},
        {"shinR", "legR", {0.1f, 0.48f, 0}},   {"scarf", "chest", {0, 1.42f, -0.1f}},
    };
    std::vector<Ref<Transform>> bones;
    std::vector<Mat4> bindPoses;
    for (const auto& b : skeleton) {
      Transform& bone = SceneObject::make(b.name)->transform();
      const auto parent = std::find(names_.begin(), names_.end(), b.parent);
      // An unknown parent name, as the empty one of the hips, hangs the bone on the wanderer's own
      // transform. Otherwise names_ and bones share their index, so the place of the name is that
      // of the bone.
      bone.setParent(parent == names_.end() ? &object.transform() : bones[size_t(parent - names_.begin())].get(),
                     Transform::Keep::Local);
      bone.setPosition(b.at);
      names_.push_back(b.name);
      joints_.push_back(b.at);
      bones.emplace_back(&bone);
      // The object still stands unturned at the origin here, so undoing a bone's rest pose is just
      // a shift back by its joint. Moving or turning the wanderer before this loop would break
      // that.
      bindPoses.push_back(translation(-b.at));
    }
    build();
    mesh_->setPositions(positions_);
    mesh_->setUVs(0, uvs_);
    mesh_->setBoneWeights(weights_);
    mesh_->setBindPoses(bindPoses);
    mesh_->setTriangles(triangles_);
    mesh_->recalculateNormals();
    auto& renderer = object.add<SkinnedMeshRenderer>();
    renderer.setSharedMesh(mesh_.get());
    renderer.setBones(bones);
    renderer.setSharedMaterial(clothes.get());
  }

  static Color paint(Vec2 p) {
    // The eight bands lie above each other; min keeps p.y = 1 in band 7 instead of reaching past
    // the colours. For p.y = 0.7 the product is 5.6: band 5, and 0.6 of the way up it.
    const int band = std::min(int(p.y * 8), 7);
    // Angle runs from minus to plus half a turn with 0 in the middle of the texture. tube() uses
    // the same formula, so p.x = 0.5 is the front of each tube.
    const float along = p.y * 8 - float(band), angle = (p.x - 0.5f) * kTurn;
    const auto near = [&](float x, float y, float w, float h) {
      return glm::length(Vec2((p.x - x) / w, (along - y) / h)) < 1;
    };
    constexpr Color colors[] = {{0.2f, 0.14f, 0.12f, 1},  {0.26f, 0.27f, 0.33f, 1}, {0.16f, 0.38f, 0.42f, 1},
                                {0.18f, 0.42f, 0.46f, 1}, {0.86f, 0.84f, 0.78f, 1}, {0.94f, 0.76f, 0.62f, 1},
                                {0.13f, 0.1f, 0.11f, 1},  {0.72f, 0.18f, 0.15f, 1}};
    Color c = colors[band];
    const Color gold{0.85f, 0.66f, 0.3f, 1}, dark = colors[6];
    if (band == 2 && (along < 0.1f || std::abs(angle) < 0.08f)) c = gold;                       // hem and seam
    // A V that opens upwards: its two arms meet in front at along = 0.3 and stand about 0.77
    // radians to either side at along = 1.
    if (band == 3 && std::abs(std::abs(angle) - (along - 0.3f) * 1.1f) < 0.12f) c = colors[4];  // collar
    // The sleeve tube has seven rings, and the third lies at along = 0.05 + 0.9 * 2 / 6 = 0.35. So
    // the gold trim starts there, with the pale colour below it and that of the coat above.
    if (band == 4 && along > 0.4f) c = colors[3];
    if (band == 4 && along > 0.35f && along < 0.4f) c = gold;
    if (band == 5) {
      // An offset of 0.055 of the way round is about 20 degrees to each side of the front.
      for (float side : {-1, 1}) {
        if (near(0.5f + side * 0.055f, 0.48f, 0.028f, 0.045f)) c = dark;                                 // eyes
        if (std::abs(p.x - 0.5f - side * 0.055f) < 0.034f && std::abs(along - 0.6f) < 0.014f) c = dark;  // brows
      }
      if (near(0.5f, 0.24f, 0.03f, 0.014f)) c = {0.75f, 0.4f, 0.36f, 1};
    }
    // Ranges from 0.66 in the shade to 1.06 at 0.9 radians. The folds are for band 2 only; nine
    // whole waves fit round it, so they meet without a step at the back.
    const float light =
        0.66f + 0.4f * std::max(0.0f, std::cos(angle - 0.9f)) + 0.06f * std::sin(angle * 9) * (band == 2);
    // Blue changes less with the light than red does: at light 0.66 the factors are about 0.65 and
    // 0.66, at 1.06 about 1.01 and 1.06. Lit parts so look warmer than shaded ones.
    return {c.r * light, c.g * light * 0.98f, c.b * (light * 0.9f + 0.06f), 1};
  }

  SceneObject& object = *SceneObject::make("wanderer");

 private:
  struct Ring {
    Vec3 center;
    float width, depth;
  };

  // Each tube names its band, the bones it may follow and its rings. Neighbouring tubes overlap a
  // little in height, so a bent joint doesn't open a gap. Left and right differ only in their
  // centres, never in the sign of a width, which would turn the faces inside out.
  void build() {
    using Rings = std::vector<Ring>;
    for (float side : {-1.0f, 1.0f}) {
      const std::string s = side < 0 ? "L" : "R";
      const float x = side * 0.1f;
      tube(0, {"shin" + s},
           Rings{{{x, 0, 0.05f}, 0.05f, 0.12f},
                 {{x, 0.05f, 0.05f}, 0.055f, 0.13f},
                 {{x, 0.1f, 0}, 0.055f, 0.075f},
                 {{x, 0.36f, 0}, 0.075f, 0.08f}});
      tube(1, {"leg" + s, "shin" + s},
           Rings{{{x, 0.34f, 0}, 0.065f, 0.07f}, {{x, 0.48f, 0}, 0.068f, 0.072f}, {{x, 0.66f, 0}, 0.05f, 0.05f}});
      // A point on the line of the arm: t = 0 is the shoulder, about 0.48 the elbow and about 0.95
      // the wrist. At t = 0.48 the height is 1.43 - 0.56 * 0.48 = 1.16, that of the fore joint.
      const auto down = [&](float t) { return Vec3(side * (0.18f + 0.12f * t), 1.43f - 0.56f * t, 0); };
      // The first ring is narrow and lies just above the second, wide one, so the cuff is closed
      // from below.
      tube(4, {"arm" + s, "fore" + s},
           Rings{{down(0.88f), 0.03f, 0.035f},
                 {down(0.9f), 0.085f, 0.1f},
                 {down(0.72f), 0.075f, 0.085f},
                 {down(0.5f), 0.058f, 0.06f},
                 {down(0.2f), 0.062f, 0.066f},
                 {down(0), 0.06f, 0.07f},
                 {down(-0.05f), 0.02f, 0.02f}});
      tube(5, {"hand" + s},
           Rings{{down(1.1f), 0.012f, 0.02f}, {down(1.05f), 0.03f, 0.04f}, {down(0.9f), 0.03f, 0.035f}});
    }
    tube(2, {"legL", "legR", "hips"},
         Rings{{{0, 0.42f, 0}, 0.31f, 0.27f},
               {{0, 0.6f, 0}, 0.26f, 0.22f},
               {{0, 0.8f, 0}, 0.2f, 0.165f},
               {{0, 1.02f, 0}, 0.14f, 0.11f}});
    tube(7, {"hips"}, Rings{{{0, 0.98f, 0}, 0.152f, 0.122f}, {{0, 1.08f, 0}, 0.148f, 0.118f}});
    tube(3, {"hips", "chest"},
         Rings{{{0, 1.04f, 0}, 0.14f, 0.11f},
               {{0, 1.2f, 0}, 0.165f, 0.125f},
               {{0, 1.36f, 0}, 0.185f, 0.12f},
               {{0, 1.45f, 0}, 0.13f, 0.09f},
               {{0, 1.49f, 0}, 0.055f, 0.055f}});
    tube(5, {"head"}, ball({0, 1.63f, 0.01f}, {0.088f, 0.125f, 0.1f}));
    tube(6, {"head"}, ball({0, 1.685f, -0.045f}, {0.098f, 0.1f, 0.095f}));
    tube(6, {"head"}, ball({0, 1.8f, -0.05f}, {0.042f, 0.045f, 0.042f}));
    tube(6, {"head", "scarf"},
         Rings{{{0, 1.3f, -0.15f}, 0.02f, 0.012f},
               {{0, 1.45f, -0.13f}, 0.06f, 0.025f},
               {{0, 1.66f, -0.11f}, 0.075f, 0.03f}});
    tube(7, {"head", "scarf"},
         Rings{{{0, 1.45f, 0}, 0.1f, 0.095f}, {{0, 1.5f, 0}, 0.092f, 0.088f}, {{0, 1.54f, 0}, 0.06f, 0.06f}});
    tube(7, {"scarf"},
         Rings{{{0.06f, 1.0f, -0.42f}, 0.075f, 0.008f},
               {{0.05f, 1.2f, -0.27f}, 0.06f, 0.01f},
               {{0.03f, 1.48f, -0.08f}, 0.035f, 0.02f}});
  }
  static std::vector<Ring> ball(Vec3 at, Vec3 size) {
    std::vector<Ring> rings;
    for (int i = 0; i <= 10; ++i) {
      // Half a turn in eleven rings, from the lowest to the highest as tube() needs them. The
      // least radius of 0.01 keeps the end rings from shrinking to a point, where some triangles
      // would have no area.
      const float angle = float(i) / 20 * kTurn, out = std::max(std::sin(angle), 0.01f);
      rings.push_back({at - Vec3(0, size.y * std::cos(angle), 0), size.x * out, size.z * out});
    }
    return rings;
  }

  // From the lowest ring up; vertices follow the bones that are nearest among these.
  void tube(int band, const std::vector<std::string>& bones, const std::vector<Ring>& rings) {
    // Needs at least two rings, as their count less one is a divisor. Rings listed from the top
    // down would reverse the winding of the triangles.
    constexpr int sides = 20;
    for (size_t row = 0; row < rings.size(); ++row)
      for (int i = 0; i <= sides; ++i) {
        const auto at = int32_t(positions_.size());
        // A row has sides + 1 vertices: the first and the last share a place at the back but have
        // u = 0 and u = 1, so the texture closes there without running backwards.
        const float angle = (float(i) / sides - 0.5f) * kTurn, up = float(row) / float(rings.size() - 1);
        const Ring& ring = rings[row];
        positions_.push_back(ring.center + Vec3(std::sin(angle) * ring.width, 0, std::cos(angle) * ring.depth));
        // Only the middle nine tenths of a band are used, which keeps smoothed texture reads off
        // the colours of the bands next to it.
        uvs_.push_back({float(i) / sides, (float(band) + 0.05f + 0.9f * up) / 8});
        weights_.push_back(weigh(bones, positions_.back()));
        // The last row and the last column only close the squares before them and start none of
        // their own.
        if (row + 1 == rings.size() || i == sides) continue;
        // One row further on is 21 vertices. Vertex 0 gives the triangles 0, 1, 21 and 21, 1, 22;
        // those of the next row are named here before they are added.
        const int32_t above = at + sides + 1;
        for (int32_t corner : {at, at + 1, above, above, at + 1, above + 1}) triangles_.push_back(corner);
      }
  }
  // Shares a vertex out among the named bones by closeness, so that the shares add up to 1. The
  // list must not be empty, must fit the slots of a BoneWeight, and each name must be in the
  // skeleton, since its index is used unchecked.
  BoneWeight weigh(const std::vector<std::string>& bones, Vec3 place) const {
    BoneWeight out;
    float sum = 0;
    for (size_t i = 0; i < bones.size(); ++i) {
      out.bone[i] = int32_t(std::find(names_.begin(), names_.end(), bones[i]) - names_.begin());
      // Bones hang down from their joint.
      const Vec3 away = place - joints_[size_t(out.bone[i])];
      // Height is measured to the nearer end of a stretch 0.25 long below the joint; depth doesn't
      // count. The 0.002 prevents a division by zero and caps a raw weight at 500. Straight in
      // front of the knee, at 0.48, the shin gets 500 and the leg, whose stretch ends 0.17 higher,
      // about 32: shares of 94 and 6 percent.
      sum += out.weight[i] = 1 / (0.002f + away.x * away.x + std::pow(std::max(away.y, -away.y - 0.25f), 2.0f));
    }
    for (float& w : out.weight) w /= sum;
    return out;
  }

  // The constructor fills mesh_ from the arrays below. names_ and joints_ have an entry per bone,
  // positions_, uvs_ and weights_ one per vertex, and triangles_ holds indices into the latter.
  Ref<Mesh> mesh_ = create<Mesh>();
  std::vector<std::string> names_;
  std::vector<Vec3> joints_, positions_;
  std::vector<Vec2> uvs_;
  std::vector<BoneWeight> weights_;
  std::vector<int32_t> triangles_;
};

class CharacterView : public ShaderTest {
 protected:
  void SetUp() override {
    registerClass<Transform>();
    registerGraphicsClasses();
    ShaderTest::SetUp();
    setResolution(1280, 720, false);
    presentScreen();
  }
  void TearDown() override {
    // frame() leaves its manual step set, so it is put back before the base class tears down.
    setManualStep(0);
    ShaderTest::TearDown();
  }
  // A whole frame of the game, and what it shows.
  static Picture frame(double seconds) {
    setManualStep(seconds);
    Picture picture;
    // The delegate writes to a local picture by reference, so it has to be removed before the
    // return; a later frame would otherwise write to a dead variable. It keeps a name so that add
    // and remove get the same one.
    const Delegate<void()> take = [&picture] { picture = readScreen(); };
    frameSlots().endOfFrame.add(take);
    runFrame();
    frameSlots().endOfFrame.remove(take);
    return picture;
  }

  // Softly rolling ground that rises into hills behind.
  static float height(float x, float z) {
    // Zero while z is below 7 and x within about 7.8 of the middle. The wanderer, the fire and the
    // stone lantern are put at height 0 and rely on this flat part.
    const float far = glm::smoothstep(7.0f, 26.0f, std::max(std::abs(x) * 0.9f, z));
    // The last factor keeps the land flat for z below -4 too, where the camera stands.
    return far * (1.2f + 5 * noise({x * 0.13f + 40, z * 0.13f + 40})) * glm::smoothstep(-4.0f, 4.0f, z);
  }
  static Ref<Mesh> land() {
    constexpr int side = 80;
    constexpr float size = 80;
    std::vector<Vec3> positions;
    std::vector<Vec2> uvs;
    std::vector<int32_t> triangles;
    for (int row = 0; row <= side; ++row)
      for (int column = 0; column <= side; ++column) {
        const Vec2 uv{float(column) / side, float(row) / side};
        // The land covers x from -40 to 40 and z from -12 to 68. The weight and light pictures in
        // addLand() turn their UVs into places with the same numbers, so a change here has to be
        // made there as well.
        const float x = (uv.x - 0.5f) * size, z = uv.y * size - 12;
        positions.push_back({x, height(x, z), z});
        uvs.push_back(uv);
        // A row has 81 vertices, so the one behind is 81 further on: vertex 0 gives the triangles
        // 0, 81, 82 and 0, 82, 1.
        const int32_t at = int32_t(positions.size()) - 1, up = at + side + 1;
        if (row < side && column < side)
          for (int32_t corner : {at, up, up + 1, at, up + 1, at + 1}) triangles.push_back(corner);
      }
    Ref<Mesh> mesh = create<Mesh>();
    mesh->setPositions(positions);
    mesh->setUVs(0, uvs);
    // The same UVs serve both sets, because the light picture spreads over the whole land just as
    // the weight picture does.
    mesh->setUVs(1, uvs);
    mesh->setTriangles(triangles);
    return mesh;
  }
  // The middle of the path at this depth.
  static float path(float z) { return 0.9f * std::sin(z * 0.32f - 0.4f) * std::min(1.0f, z * 0.1f + 0.6f); }

  // Makes a picture go on across its borders.
  static Vec2 mirrored(Vec2 p) { return 1.0f - glm::abs(p * 2.0f - 1.0f); }

  void addLand() {
    const auto grass = paint(
        256,
        [](Vec2 p) {
          // The picture is repeated 16 times over the land. Mirrored, both borders read the same
          // noise, as p = 0 and p = 1 both become 0, and no seams show.
          p = mirrored(p);
          const float n = 0.45f + 0.35f * noise(p * 24.0f) + 0.35f * noise(p * 90.0f);
          return Color{0.3f * n + 0.03f, 0.42f * n, 0.21f * n, 1};
        },
        true);
    const auto stones = paint(
        256,
        [](Vec2 p) {
          p = mirrored(p);
          const Vec2 cell = p * 10.0f + Vec2(noise(p * 14.0f), noise(p * 14.0f + 9.0f)) * 0.6f;
          // Every second row is shifted by half a stone, as in a wall. The result is the distance
          // from the stone's middle, 0.5 at its border.
          const Vec2 in = glm::abs(glm::fract(cell + Vec2(0.5f * float(int(cell.y) % 2), 0)) - 0.5f);
          // With its edges given in falling order the step goes down: 1 up to 0.4 from the middle,
          // 0 at 0.5, where only the dark joint is left.
          const float gap = glm::smoothstep(0.5f, 0.4f, std::max(in.x, in.y));
          const float n = (0.5f + 0.5f * noise(glm::floor(cell) * 3.7f)) * (0.8f + 0.3f * noise(p * 80.0f));
          return Color{0.6f * n * gap + 0.12f, 0.56f * n * gap + 0.13f, 0.52f * n * gap + 0.1f, 1};
        },
        true);
    const auto weights = paint(512, [](Vec2 p) {
      const float x = (p.x - 0.5f) * 80, z = p.y * 80 - 12;
      // Stones have full weight up to 0.95 from the middle of the path and none from 1.25. The
      // noise added to the distance frays that border.
      const float away = std::abs(x - path(z)) + 0.35f * noise({x * 2.5f, z * 2.5f});
      return Color{glm::smoothstep(1.25f, 0.95f, away), 0, 0, 1};
    });
    // Dusk: half is full light. Trees keep what is below them dark.
    const auto light = paint(512, [](Vec2 p) {
      const Vec2 at{(p.x - 0.5f) * 80, p.y * 80 - 12};
      float l = 0.4f + 0.05f * noise(at * 0.4f);
      // A tree holds x, z and size, so its y is a depth here. One of size 1.5 darkens the ground
      // out to 2.25, down to 45 percent of the light near its middle, and where trees overlap
      // their factors multiply.
      for (const Vec3& tree : trees)
        l *= 1 - 0.55f * glm::smoothstep(1.5f * tree.z, 0.3f, glm::length(at - Vec2(tree.x + 0.4f, tree.y - 0.2f)));
      return Color{l * 0.92f, l, l * 1.12f, 1};
    });
    Lightmap map;
    map.color = light;
    renderSettings().lightmaps = {map};

    const Ref<Material> soil = shade("Hidden/scene_light/sl_ground_surface", grass.get());
    soil->setTexture("_Texture2", stones.get());
    soil->setTexture("_WeightMap", weights.get());
    soil->setTextureScale(propertyId("_MainTex"), {16, 16});
    soil->setTextureScale(propertyId("_Texture2"), {14, 14});
    // The centres come from the same constants as the objects, so moving the fire or the lantern
    // moves these as well.
    soil->setVector("_centerPos0", {fire.x, 0, fire.z, 4});
    soil->setColor("_maskColor0", {1, 0.55f, 0.2f, 1.5f});
    soil->setVector("_centerPos1", {lantern.x, 0, lantern.z, 3});
    soil->setColor("_maskColor1", {1, 0.8f, 0.45f, 0.8f});
    MeshRenderer& ground = show(land(), soil);
    // Picks the only entry of the list of lightmaps set above.
    ground.lightmapIndex = 0;
  }

  // Lit by the evening sky on one side.
  static Ref<Material> evening(Color color, Texture* texture = nullptr) {
    // Trees, stone lantern and fire bowl all take their material from here, so a change to the
    // light colours or the direction reaches them together.
    const Ref<Material> m = shade("Hidden/varnel/scenelight/shadow_branch_opaque", texture, color);
    m->setColor("_lightingColor", {1, 0.86f, 0.72f, 1});
    m->setColor("_shadowColor", {0.36f, 0.42f, 0.56f, 1});
    m->setVector("_rotX", {0.8f, 0.5f, -0.4f, 0});
    return m;
  }

  void addTrees() {
    const auto needles = paint(64, [](Vec2 p) {
      const float n = 0.7f + 0.3f * noise({p.x * 60, p.y * 6}) - 0.25f * noise(p * 12.0f);
      return Color{n, n, n, 1};
    });
    const Ref<Material> green = evening({0.24f, 0.4f, 0.27f, 1}, needles.get()),
                        bark = evening({0.34f, 0.25f, 0.19f, 1});
    // Points are radius and height. The trunk starts 0.3 below its origin, so no gap shows where
    // the ground slopes.
    const Ref<Mesh> trunk = turned({{0.16f, -0.3f}, {0.1f, 1}, {0.05f, 2}}, 8);
    std::vector<Vec2> crown;
    for (int i = 0; i < 4; ++i) {
      // Each of the four tiers sits 0.62 higher and is 0.21 narrower than the one below. Its rim
      // hangs lower than its inner start: the first goes from radius 0.475 at 0.74 out to 0.95 at
      // 0.6, then in again to 0.589 at 1.
      const float y = 0.7f + 0.62f * float(i), out = 0.95f - 0.21f * float(i);
      crown.insert(crown.end(), {{out * 0.5f, y + 0.04f}, {out, y - 0.1f}, {out * 0.62f, y + 0.3f}});
    }
    crown.push_back({0, 3.5f});
    const Ref<Mesh> cone = turned(crown, 11);
    for (const Vec3& tree : trees)
      for (const auto& [mesh, material] : {std::pair{trunk, bark}, {cone, green}}) {
        MeshRenderer& r = show(mesh, material, {tree.x, height(tree.x, tree.y), tree.y});
        r.transform().setLocalScale(Vec3(tree.z));
        // An angle taken from the place turns each tree differently, yet the same way in each run.
        r.transform().setEuler({0, tree.x * 77, 0});
      }
  }

  void addStoneLantern() {
    const Ref<Mesh> stone = turned({{0.3f, 0},
                                    {0.3f, 0.12f},
                                    {0.13f, 0.2f},
                                    {0.11f, 0.75f},
                                    {0.26f, 0.85f},
                                    {0.26f, 0.92f},
                                    {0.17f, 0.93f},
                                    {0.17f, 1.2f},
                                    {0.4f, 1.2f},
                                    {0.08f, 1.42f},
                                    {0.09f, 1.5f},
                                    {0, 1.58f}},
                                   6);
    show(stone, evening({0.52f, 0.52f, 0.55f, 1}), lantern);
    const auto window = paint(32, [](Vec2 p) {
      // Six panes side by side, one for each side of the lantern: bright over the middle 68
      // percent, with a frame of a quarter of that brightness.
      const float a = std::abs(p.x * 6 - std::floor(p.x * 6) - 0.5f) < 0.34f ? 1 : 0.25f;
      return Color{a, 0.8f * a, 0.42f * a, 1};
    });
    // Six sides like the stone, and 0.008 further out than its wall of 0.17, so the window lies
    // just in front of it.
    show(turned({{0.178f, 0.96f}, {0.178f, 1.17f}}, 6), shade("varnel/surface/diffuse", window.get()), lantern);
  }

  static ParticleSystem& effect(const char* shader, Texture* texture, Vec3 at) {
    ParticleSystem& s = SceneObject::make("effect")->add<ParticleSystem>();
    s.transform().setPosition(at);
    s.transform().setEuler({-90, 0, 0});  // upwards
    // Prewarmed, the effect is in full swing in the first frame, and without a random seed of its
    // own each run gives the same picture.
    s.main.prewarm = true;
    s.main.useAutoRandomSeed = false;
    s.renderer().setSharedMaterial(shade(shader, texture).get());
    return s;
  }

  void addFire() {
    constexpr const char* adds = "varnel/particle/particle_add_color_vertex_colored";
    show(turned(
             {{0.1f, 0}, {0.2f, 0.04f}, {0.06f, 0.12f}, {0.06f, 0.42f}, {0.34f, 0.62f}, {0.38f, 0.72f}, {0.3f, 0.68f}},
             12),
         evening({0.3f, 0.24f, 0.22f, 1}), fire);
    const auto spot = glow();

    // A single large particle from one burst, without speed, shape or steady emission: a still
    // glow round the fire.
    ParticleSystem& halo = effect(adds, spot.get(), fire + Vec3(0, 1, 0.1f));
    halo.main.startSpeed = 0;
    halo.main.startLifetime = 10;
    halo.main.startSize.x = 3.4f;
    halo.main.startColor = Color{0.5f, 0.22f, 0.06f, 1};
    halo.shape.enabled = false;
    halo.emission.rateOverTime = 0;
    halo.emission.bursts = {{0, 1, 1}};

    ParticleSystem& flames = effect(adds, spot.get(), fire + Vec3(0, 0.72f, 0));
    flames.main.startLifetime = {0.5f, 1};
    flames.main.startSpeed = {0.8f, 1.5f};
    flames.main.startSize.x = {0.25f, 0.55f};
    // Flames live 0.75 seconds on average, so about 68 burn at a time.
    flames.emission.rateOverTime = 90;
    flames.shape = {.radius = 0.22f, .angle = 3};
    flames.sizeOverLifetime = {true, {false, {1, Curve::line(0, 1, 1, 0.1f)}}};
    // Alpha starts and ends at 0, so flames neither pop up nor vanish at once, while their colour
    // cools from yellow to dark red.
    flames.colorOverLifetime = {
        true, Gradient({{0, {1, 0.7f, 0.3f, 1}}, {0.4f, {1, 0.34f, 0.08f, 1}}, {1, {0.5f, 0.05f, 0, 1}}},
                       {{0, 0}, {0.12f, 0.5f}, {1, 0}})};
    flames.renderer().renderMode = ParticleRenderMode::Stretched;
    flames.renderer().lengthScale = 1.7f;

    ParticleSystem& sparks = effect(adds, spot.get(), fire + Vec3(0, 0.8f, 0));
    sparks.main.startLifetime = {0.8f, 1.8f};
    sparks.main.startSpeed = {1.2f, 2.6f};
    sparks.main.startSize.x = {0.02f, 0.045f};
    sparks.main.startColor = Color{1, 0.62f, 0.25f, 1};
    // Negative gravity lets the sparks speed up slightly on their way up.
    sparks.main.gravityModifier = -0.02f;
    sparks.emission.rateOverTime = 26;
    sparks.shape = {.radius = 0.15f, .angle = 14};
    sparks.renderer().renderMode = ParticleRenderMode::Stretched;
    sparks.renderer().velocityScale = 0.03f;
  }

  void addShadow(Vec3 at) {
    const auto dark = paint(64, [](Vec2 p) {
      // Opacity is 0.6 near the middle and falls to 0 at a distance of 0.5, so the borders of the
      // square don't show.
      return Color{0.02f, 0.02f, 0.05f, 0.6f * glm::smoothstep(0.5f, 0.08f, glm::length(p - 0.5f))};
    });
    const Ref<Material> m = shade("varnel/other/blob_shadow", dark.get());
    // The array has one entry, for slot 0, and the quad below therefore has height 0.
    m->values.setVectorArray(propertyId("_PosOffset"), std::vector<Vec4>{{at.x, at.z, 1.3f, 1.1f}});
    Ref<Mesh> quad = create<Mesh>();  // its height is the number of its slot
    quad->setPositions({{-0.5f, 0, -0.5f}, {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {0.5f, 0, -0.5f}});
    quad->setUVs(0, std::vector<Vec2>{{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    quad->setTriangles(std::vector<int32_t>{0, 1, 2, 0, 2, 3});
    // Lifted a little, so that it doesn't lie in the same plane as the flat ground.
    show(quad, m, {0, 0.01f, 0});
  }

  static constexpr Vec3 fire{1.75f, 0, 0.7f}, lantern{-2.1f, 0, 2.6f};
  // Place on the ground, and size.
  static inline const std::vector<Vec3> trees{{-4.6f, 4.5f, 1.5f}, {-6.4f, 7.5f, 1.8f},  {4.6f, 5.6f, 1.6f},
                                              {7.4f, 7.6f, 1.9f},  {-3.2f, 9.5f, 1.4f},  {3, 11.5f, 1.5f},
                                              {-9.5f, 12, 2},      {10.5f, 13.5f, 2.1f}, {5.8f, 15, 1.7f},
                                              {-6, 16.5f, 1.9f},   {-13, 18, 2.2f},      {14, 20, 2.2f}};
};

// A step of a walk, each bone as it swings to both sides.
Ref<AnimationClip> walk() {
  Ref<AnimationClip> clip = create<AnimationClip>();
  const auto swing = [&](const char* bone, const char* property, float first, float second) {
    // Ending on the first value lets the loop go on without a jump; one round takes a second.
    // Paths start below the object that carries the Animation.
    clip->bind(bone, "Transform", property, Curve({{0, first}, {0.5f, second}, {1, first}}));
  };
  // The right leg has the same values in reverse, half a round later, and each arm swings against
  // the leg of its side.
  swing("hips/legL", "localEuler.x", -28, 26);
  swing("hips/legR", "localEuler.x", 26, -28);
  swing("hips/legL/shinL", "localEuler.x", 8, 38);
  swing("hips/legR/shinR", "localEuler.x", 38, 8);
  swing("hips/chest", "localEuler.y", -8, 8);
  // Cancels the turn of the chest: -8 - 2 and 8 - 18 both give -10, so the head keeps its
  // direction while the shoulders swing.
  swing("hips/chest/head", "localEuler.y", -2, -18);
  swing("hips/chest/armL", "localEuler.x", 30, -28);
  swing("hips/chest/armR", "localEuler.x", -28, 30);
  swing("hips/chest/armL/foreL", "localEuler.x", -20, -45);
  swing("hips/chest/armR/foreR", "localEuler.x", -45, -20);
  swing("hips/chest/scarf", "localEuler.x", 28, 18);
  clip->wrapMode = WrapMode::Loop;
  return clip;
}

TEST_F(CharacterView, AWandererPassesAFire) {
  Camera& camera = addCamera();
  camera.orthographic = false;
  camera.fieldOfView = 38;
  camera.clearMode = ClearMode::Sky;
  camera.farPlane = 200;
  camera.transform().setPosition({0.2f, 1.75f, -5.2f});
  // Has to follow setPosition, as the direction is worked out from where the camera stands.
  camera.transform().lookAt({0.25f, 1.15f, 0});
  const Ref<Material> sky = shade("varnel/sky/gradient");
  sky->setColor("_SkyColor", {0.13f, 0.2f, 0.38f, 1});
  sky->setColor("_HorizonColor", {0.93f, 0.62f, 0.45f, 1});
  renderSettings().skybox = sky;
  renderSettings().fog = true;
  renderSettings().fogMode = FogMode::Linear;
  // The wanderer, about 5 away, stays clear of the fog, while the far end of the land, over 70
  // away, is lost in it.
  renderSettings().fogStart = 8;
  renderSettings().fogEnd = 52;
  renderSettings().fogColor = {0.66f, 0.5f, 0.5f, 1};
  addLand();
  addTrees();
  addStoneLantern();
  addFire();

  const auto clothes = paint(512, &Wanderer::paint, true);
  clothes->setAnisoLevel(8);
  Wanderer wanderer(shade("varnel/3d/normal/opaque/texture_outline", clothes.get()));
  Material& m = *wanderer.object.get<SkinnedMeshRenderer>()->sharedMaterial();
  m.setColor("_OutLineColor1", {0.07f, 0.06f, 0.1f, 1});
  m.setColor("_OutLineColor2", {0.1f, 0.07f, 0.08f, 1});
  m.setFloat("_OutLineWidth", 0.9f);
  const Vec3 place{-0.35f, 0, 0.1f};
  wanderer.object.transform().setPosition(place);
  // Half a turn would face him along -z, to the camera's side; 28 degrees more show him at an
  // angle.
  wanderer.object.transform().setEuler({0, 208, 0});
  addShadow(place);
  const Ref<AnimationClip> clip = walk();
  auto& animation = wanderer.object.add<Animation>();
  animation.addClip(*clip, "walk");
  animation.play("walk");

  // The second step is half of the clip's round, so the limbs go from near one end of their swing
  // to near the other, where the pictures differ most.
  const Picture before = frame(0.02), picture = frame(0.5);
  expectPixels(before, {});
  expectPixels(picture, {});
  const auto at = [&](Vec3 place) {
    const Vec3 p = camera.worldToScreen(place);
    return pixel(picture, int(p.x), int(p.y));
  };
  const Color32 coat = at(place + Vec3(0, 0.75f, 0)), flames = at(fire + Vec3(0, 0.95f, 0));
  EXPECT_GT(coat.b, coat.r + 30) << "the coat";
  EXPECT_GT(flames.r, 230) << "the flames";
  EXPECT_GT(flames.r, flames.b + 60);
  // Compares with open ground beside it rather than with a fixed value, so a change of the overall
  // light doesn't fail the test.
  EXPECT_LT(at(place + Vec3(0.12f, 0, 0)).g, at(place + Vec3(0.8f, 0, 0)).g * 0.8f) << "the shadow";
  EXPECT_GT(at(fire + Vec3(0.6f, 0, 0)).r, at(fire + Vec3(0, 0, 5)).r + 40) << "ground near the fire";
  int moved = 0;
  // The box holds him from his feet to about the waist and leaves out the fire on the right. Of
  // its 45 * 50 = 2250 samples more than 100 must change.
  for (int x = 440; x < 620; x += 4)
    for (int y = 130; y < 330; y += 4) moved += std::abs(pixel(before, x, y).g - pixel(picture, x, y).g) > 20;
  EXPECT_GT(moved, 100) << "legs and arms have moved";
}

}  // namespace
}  // namespace platform
