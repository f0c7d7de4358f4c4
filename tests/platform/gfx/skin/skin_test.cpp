/*
 * Checks skinned meshes by comparing two ways to the same shape: the renderer draws a strip bent
 * by its bones, and bake() writes the bent strip into a plain mesh that is drawn in its place.
 * Both pictures have to match byte for byte. Other tests compare baked positions with values
 * worked out by hand, follow the bounds, and play a clip on a figure beside its clone. The
 * fixture's constructor ties mesh, bones and renderer together, and the tests then move the bones
 * or replace the weights.
 */
#include "platform/base/geometry.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/classes.h"
#include "platform/gfx/skin/bake.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/object/clone.h"
#include "tests/platform/gfx/render/scene.h"

namespace platform {

namespace {

// A strip of height 2 on two bones, the second begins in its middle. Its outer half follows the second alone.
class SkinTest : public SceneTest {
 protected:
  SkinTest() {
    registerClass<Transform>();
    registerGraphicsClasses();
    upper.transform().setParent(&lower.transform(), Transform::Keep::Local);
    upper.transform().setLocalPosition({0, 1, 0});
    lower.transform().setParent(&figure.transform(), Transform::Keep::Local);
    std::vector<Vec3> positions;
    std::vector<BoneWeight> weights;
    std::vector<int32_t> triangles;
    for (int row = 0; row <= 4; ++row) {
      for (float x : {-0.5f, 0.5f}) positions.emplace_back(x, float(row) * 0.5f, 0);
      // Rows 0 to 4 give 0, 0, 0.5, 1, 1: the middle row is shared half and half, and the clamp
      // keeps row 0 from getting -0.5.
      const float above = std::clamp(float(row - 1) * 0.5f, 0.f, 1.f);
      weights.insert(weights.end(), 2, {{0, 1}, {1 - above, above}});
      const int32_t i = row * 2;
      // Two triangles for each pair of rows, both clockwise with x to the right and y up. The last
      // row has none above it.
      if (row < 4) triangles.insert(triangles.end(), {i, i + 2, i + 1, i + 1, i + 2, i + 3});
    }
    strip->setPositions(positions);
    strip->setNormals(std::vector<Vec3>(positions.size(), Vec3(0, 0, -1)));
    strip->setUVs(0, std::vector<Vec2>(positions.size(), Vec2(0.5f, 0.5f)));
    strip->setTriangles(triangles);
    strip->setBoneWeights(weights);
    // Each bind pose undoes its bone's place at rest. The upper bone rests at y = 1, hence the -1;
    // with another value the strip would be out of shape before any bone turns.
    strip->setBindPoses({Mat4(1.0f), translation({0, -1, 0})});
    renderer.setSharedMesh(strip.get());
    renderer.setBones({&lower.transform(), &upper.transform()});
    renderer.rootBone = &lower.transform();
    renderer.setSharedMaterial(material(kRed).get());
  }
  static Picture draw() {
    beginFrameTime();
    return drawFrame();
  }

  Ref<Mesh> strip = create<Mesh>();
  SceneObject &figure = *SceneObject::make("figure"), &lower = *SceneObject::make("lower"),
              &upper = *SceneObject::make("upper");
  // Declared after figure, because members are initialized in this order and it is added to that
  // object.
  SkinnedMeshRenderer& renderer = figure.add<SkinnedMeshRenderer>();
};

}  // namespace

// The shader skins with two or four bones a vertex; with very many bones the processor does.
TEST_F(SkinTest, WhatIsDrawnIsWhatIsBaked) {
  addCamera();
  upper.transform().setLocalEuler({0, 0, 60});
  const std::vector<BoneWeight> two = strip->boneWeights();
  std::vector<BoneWeight> four = two, many = two;
  // The same shares spread over four entries: 0.5 and 0.5 become 0.5, 0, 0.25, 0.25, so the shape
  // stays the same while four entries a vertex are in use.
  for (BoneWeight& w : four) w = {{0, 0, 1, 1}, {w.weight[0], 0, w.weight[1] / 2, w.weight[1] / 2}};
  four[0] = {};  // no bone holds it
  // This entry has weight 0 and moves nothing; its high index alone makes the bones very many.
  many[0].bone[3] = 200;
  for (const std::vector<BoneWeight>& weights : {two, four, many}) {
    strip->setBoneWeights(weights);
    const Picture drawn = draw();
    const Ref<Mesh> baked = create<Mesh>();
    bake(renderer, *baked);
    renderer.setEnabled(false);
    // The strip has to be gone here, or the comparison below could pass without the baked mesh
    // being drawn.
    EXPECT_NE(draw().pixels, drawn.pixels);
    // The figure stands at the origin unturned, so the identity puts the baked mesh where the
    // renderer was.
    drawMesh(*baked, Mat4(1.0f), *renderer.sharedMaterial(), 0);
    EXPECT_EQ(draw().pixels, drawn.pixels);
    renderer.setEnabled(true);
  }
}

TEST_F(SkinTest, VerticesFollowTheirBones) {
  figure.transform().setPosition({5, 0, 0});
  upper.transform().setLocalEuler({0, 0, 90});  // the upper half lies to the left
  Ref<Mesh> baked = create<Mesh>();
  bake(renderer, *baked);
  const std::vector<Vec3>& p = baked->positions();
  EXPECT_TRUE(approximately(p[0], Vec3(-0.5f, 0, 0)));
  // Vertex 8 rests at (-0.5, 2), which is (-0.5, 1) from the upper bone. A quarter turn makes that
  // (-1, -0.5), and the bone's own y of 1 gives (-1, 0.5). The figure's x of 5 is not in it, as
  // baked positions are relative to the renderer.
  EXPECT_TRUE(approximately(p[8], Vec3(-1, 0.5f, 0)));
  EXPECT_TRUE(approximately(p[9], Vec3(-1, 1.5f, 0)));
  EXPECT_TRUE(approximately(baked->normals()[9], Vec3(0, 0, -1)));
  // Half and half between where both bones want it.
  EXPECT_TRUE(approximately(p[4], (Vec3(-0.5f, 1, 0) + Vec3(0, 0.5f, 0)) * 0.5f));
  EXPECT_EQ(baked->triangles(), strip->triangles());
  EXPECT_TRUE(baked->boneWeights().empty());

  // What no bone holds, and what a missing bone held, follows the renderer.
  figure.transform().setLocalScale({2, 2, 2});
  std::vector<BoneWeight> weights = strip->boneWeights();
  weights[0] = {};
  weights[9] = {{0, 0, 0, 1}, {0, 0, 0, 1}};
  strip->setBoneWeights(weights);
  // Bone 1 is now missing, so vertex 9 gets only the figure's scale: (0.5, 2) becomes (1, 4).
  renderer.setBones({&lower.transform()});
  bake(renderer, *baked);
  EXPECT_TRUE(approximately(baked->positions()[0], Vec3(-1, 0, 0)));
  EXPECT_TRUE(approximately(baked->positions()[9], Vec3(1, 4, 0)));
  // Ten weights match the ten vertices, so the negative bone is what gets refused.
  EXPECT_THROW(strip->setBoneWeights(std::vector<BoneWeight>(10, {{-1}, {1}})), OutOfRange);

  // A mesh that once had weights and normals.
  strip->clear();
  strip->setPositions({{1, 2, 3}});
  // The target still holds ten vertices from the last bake; a single one may be left.
  bake(renderer, *baked);
  EXPECT_EQ(baked->positions(), (std::vector<Vec3>{{2, 4, 6}}));
}

TEST_F(SkinTest, ABentStripEqualsItsBakedMesh) {
  addCamera();
  Ref<Mesh> baked = create<Mesh>();
  const struct {
    const char* what;
    Vec3 scale;
  } cases[] = {{"plain", {1, 1, 1}}, {"scaled", {1.5f, 1, 1}}, {"mirrored", {-1, 1, 1}}};
  for (const auto& c : cases) {
    figure.transform().setLocalScale(c.scale);
    figure.transform().setPosition({0.5f, -1, 0});
    figure.transform().setEuler({0, 20, 10});
    upper.transform().setLocalEuler({0, 0, 60});
    renderer.setEnabled(true);
    const Picture skinned = draw();
    expectPixels(skinned, {{c.what, 34, 27, kRed}, {"the corner is empty", 2, 2, kBlack}});

    renderer.setEnabled(false);
    bake(renderer, *baked);
    // The scale is 1 here because baked positions already contain the figure's scale. Passing it
    // again would apply it twice.
    drawMesh(*baked, transformMatrix(figure.transform().position(), figure.transform().rotation(), Vec3(1.0f)),
             *renderer.sharedMaterial(), 0);
    EXPECT_EQ(draw().pixels, skinned.pixels) << c.what;
  }
}

TEST_F(SkinTest, BoundsFollowTheRootBone) {
  // Bounds are written as middle and half size: the strip is 1 wide and 2 high.
  EXPECT_EQ(renderer.bounds(), (Bounds{{0, 1, 0}, {0.5f, 1, 0}}));
  renderer.setLocalBounds({{0, 0, 0}, {1, 1, 1}});
  lower.transform().setLocalPosition({0, 3, 0});
  figure.setActive(false);
  EXPECT_EQ(renderer.bounds(), (Bounds{{0, 3, 0}, {1, 1, 1}}));
  // Without a root bone the box goes with the renderer's own object, which is still at the origin,
  // and no longer with the lower bone at y = 3.
  renderer.rootBone = nullptr;
  EXPECT_EQ(renderer.bounds(), (Bounds{{0, 0, 0}, {1, 1, 1}}));
}

// A clip bends one figure; its copy stands beside it on bones of its own.
TEST_F(SkinTest, AnAnimatedFigureAndItsCopy) {
  Camera& camera = addCamera();
  figure.transform().setPosition({-2, -1, 0});
  SceneObject& copy = *clone(figure);
  copy.transform().setPosition({2, -1, 0});
  copy.get<SkinnedMeshRenderer>()->setSharedMaterial(material(kGreen).get());

  auto* bend = create<AnimationClip>();
  // Paths start at the object that has the Animation, so the empty path in the next binding means
  // the figure itself.
  bend->bind("lower/upper", "Transform", "localEuler.z", Curve::line(0, 0, 1, 90));
  bend->bind("", "SkinnedMeshRenderer", "material._Color.b", Curve::line(0, 0, 1, 1));
  auto& animation = figure.add<Animation>();
  animation.culling = AnimationCulling::ByRenderers;
  animation.addClip(*bend, "bend");
  animation.play("bend");
  const auto frame = [](float seconds) {
    // The step has to be set before the frame's time begins, and the clips have to move the bones
    // before the poses are renewed and drawn.
    setManualStep(seconds);
    beginFrameTime();
    frameSlots().animate();
    frameSlots().newPoses();
    return drawFrame();
  };
  expectPixels(frame(0.001f), {{"upright", 16, 38, kRed}, {"its copy", 48, 38, kGreen}});
  // Time is now 0.999, just short of the clip's end at 1. The upper half lies from x = -2 to -3,
  // which is pixel 16 down to 8, and full blue on red gives magenta.
  expectPixels(
      frame(0.998f),
      {{"bent to the left", 10, 32, kMagenta}, {"nothing above", 18, 38, kBlack}, {"the copy stands", 48, 38, kGreen}});
  // Nobody sees it: time runs on, the bones stay.
  animation.stop();
  animation.play("bend");
  figure.setLayer(9);
  // Mask 1 shows layer 0 alone, so the figure on layer 9 is out of sight.
  camera.cullingMask = 1;
  frame(0.1f);
  // Read after one hidden frame, so that a last move from when the figure was still seen does not
  // count.
  const Quat before = upper.transform().localRotation();
  frame(0.1f);
  frame(0.1f);
  EXPECT_EQ(upper.transform().localRotation(), before);
  EXPECT_GT(animation.state("bend")->time, 0.2f);
  // The step is not held by the fixture, so it is put back here.
  setManualStep(0);
}

}  // namespace platform
