/*
 * Checks what a renderer makes of its materials, mesh and settings, and how long private materials
 * live. The first test follows materials by instance id, which can still be looked up when the
 * object is gone. The others draw frames and compare pixels, often changing one setting between
 * two pictures to show its effect.
 */
#include "platform/gfx/render/renderer.h"

#include "platform/object/clone.h"
#include "tests/platform/gfx/render/scene.h"

namespace platform {
namespace {

class RendererTest : public SceneTest {};

TEST_F(RendererTest, PrivateMaterialsAreCopiedOnceAndEndWithTheirRenderer) {
  const Ref<Material> shared = material(kRed);
  MeshRenderer& a = add(Shape::Quad, {}, Vec3(1), shared);
  MeshRenderer& b = add(Shape::Quad, {}, Vec3(1), shared);
  EXPECT_EQ(a.sharedMaterial(), shared.get());
  // The first call makes a private copy and puts it in the place of the shared material. Later
  // calls return that copy, and b keeps the shared one.
  Material* own = a.material();
  EXPECT_NE(own, shared.get());
  EXPECT_EQ(a.material(), own);
  EXPECT_EQ(a.sharedMaterial(), own);
  EXPECT_EQ(b.sharedMaterial(), shared.get());

  // What is given is copied, and nobody sees it change. The copy before ends, unless it is given again.
  const Ref<Material> given = material(kGreen), before = own;
  // Kept as a number, because the copy itself ends when b is given another one below.
  const int32_t ended = b.material()->instanceId();
  Material& copy1 = a.setMaterial(*given);
  // b gets a copy of a's copy, so the white must not show in either copy1 or the material given
  // first.
  b.setMaterial(copy1).setColor(Color::white());
  EXPECT_EQ(a.material(), &copy1);
  EXPECT_EQ(copy1.color(), given->color());
  EXPECT_EQ(findObject(ended), nullptr);
  EXPECT_TRUE(before) << "somebody holds it";
  // The renderer gets back the copy it already owns. It must not end it on the way, and the copy
  // still counts as private.
  a.setSharedMaterial(&copy1);
  EXPECT_EQ(a.material(), &copy1);
  b.setSharedMaterial(nullptr);
  EXPECT_EQ(b.material(), nullptr);

  // A clone shares even the private one and keeps it alive.
  a.setSharedMaterial(shared.get());
  const int32_t copy = a.material()->instanceId();
  // The clone uses a's copy without owning it, so asking the clone for its material copies once
  // more.
  MeshRenderer& c = *clone(a.object())->get<MeshRenderer>();
  EXPECT_EQ(c.sharedMaterial()->instanceId(), copy);
  EXPECT_NE(c.material()->instanceId(), copy);
  c.setSharedMaterial(a.sharedMaterial());
  // The copy has to outlast the renderer it was made for, as c still uses it.
  destroyNow(&a.object());
  EXPECT_EQ(c.sharedMaterial()->instanceId(), copy);
  const int32_t last = c.material()->instanceId();
  destroyNow(&c.object());
  runFrame();
  EXPECT_EQ(findObject(last), nullptr);
  EXPECT_TRUE(given);

  // One that somebody still holds ends once he doesn't, also when its renderer never woke.
  SceneObject* asleep = SceneObject::make("asleep");
  // Done before the component is added, so it never wakes, and ending the copy can't depend on
  // that.
  asleep->setActive(false);
  Ref<Material> held = &asleep->add<MeshRenderer>().setMaterial(*given);
  const int32_t id = held.instanceId();
  destroyNow(asleep);
  runFrame();
  EXPECT_TRUE(held);
  held = nullptr;
  runFrame();
  EXPECT_EQ(findObject(id), nullptr);
}

TEST_F(RendererTest, BlocksWinOverTheMaterialForTheirRendererOnly) {
  addCamera();
  const Ref<Material> shared = material(kRed);
  MeshRenderer& left = add(Shape::Quad, {-2, 0, 0}, Vec3(2), shared);
  add(Shape::Quad, {2, 0, 0}, Vec3(2), shared);
  PropertySet block;
  block.setColor(propertyId("_Color"), {0, 0, 1, 1});
  // Both quads have one material, so writing the colour into it would turn both blue.
  left.setPropertyBlock(&block);
  expectPixels(drawFrame(), {{"by its block", 16, 32, kBlue}, {"by the material", 48, 32, kRed}});
  left.setPropertyBlock(nullptr);
  expectPixels(drawFrame(), {{"by the material again", 16, 32, kRed}});
}

// Like objects go to the driver together, 64 at a time.
TEST_F(RendererTest, EachOfManyLikeObjectsKeepsItsPlaceAndLook) {
  addCamera();
  const Ref<Material> shared = material(kRed);
  std::vector<MeshRenderer*> all;
  // The quads are 2 pixels wide and 4 apart. Number 200 is in column 8 and row 12, so its middle
  // is at 8 * 4 + 2 = 34 and 12 * 4 + 2 = 50, and pixel 32 lies in the gap beside it.
  for (int i = 0; i < 256; ++i)
    all.push_back(&add(Shape::Quad, {float(i % 16) / 2 - 3.75f, float(i / 16) / 2 - 3.75f, 0}, Vec3(0.25f), shared));
  // A mirrored object, and one with a block further down, differ in the midst of many like ones.
  // Those around them must keep their place and colour.
  all[150]->transform().setLocalScale({-0.25f, 0.25f, 0.25f});
  PropertySet block;
  block.setColor(propertyId("_Color"), {0, 0, 1, 1});
  all[200]->setPropertyBlock(&block);
  const Picture picture = drawFrame();
  for (int i = 0; i < 256; ++i)
    expectPixels(picture, {{"its middle", i % 16 * 4 + 2, i / 16 * 4 + 2, i == 200 ? kBlue : kRed},
                           {"beside it", i % 16 * 4, i / 16 * 4, {0, 0, 0}}});
}

TEST_F(RendererTest, HooksChangeOneMaterialForEachDraw) {
  addCamera();
  const Ref<Material> shared = material(kWhite);
  for (float x : {-2.0f, 2.0f})
    add(Shape::Quad, {x, 0, 0}, Vec3(2), shared).beforeRender.add([](Renderer& r, Camera&) {
      // Both draws use this one material. If they were put together, or its colour read before the
      // hook ran, the quads could not differ.
      r.sharedMaterial()->setColor(r.transform().position().x < 0 ? Color{1, 0, 0, 1} : Color{0, 1, 0, 1});
    });
  expectPixels(drawFrame(), {{"first", 16, 32, kRed}, {"second", 48, 32, kGreen}});
}

TEST_F(RendererTest, LightmapsComeByIndexUnlessTheMaterialBringsItsOwn) {
  addCamera();
  const auto plain = [](Color32 color) {
    Texture2D* texture = create<Texture2D>(1, 1);
    texture->setPixels32({&color, 1});
    texture->apply();
    return texture;
  };
  const Ref<Texture2D> half = plain({64, 64, 64, 255}), red = plain({128, 0, 0, 255});
  // The second entry is there but empty. It has to look like no lightmap at all, just as index
  // 65535 beyond the end of the list does.
  renderSettings().lightmaps = {{half}, {nullptr}};
  const auto quad = [](float x, int index) -> MeshRenderer& {
    MeshRenderer& r = addQuad({x, 0, 0}, {1, 1}, kWhite, "varnel/surface/diffuse");
    r.lightmapIndex = index;
    return r;
  };
  quad(-3, 0);
  quad(-1, 65535);
  quad(1, 1);
  quad(3, 0).sharedMaterial()->setTexture("_LightMap", red.get());
  // A lightmap counts double: 64 gives 128, and 128 gives full red. By its index the last quad
  // would be grey, so red shows that the material's own texture wins.
  expectPixels(drawFrame(), {{"by index", 8, 32, {128, 128, 128}},
                             {"none", 24, 32, kWhite},
                             {"an empty one", 40, 32, kWhite},
                             {"the material's", 56, 32, {255, 0, 0}}});
}

TEST_F(RendererTest, FogGreyAndTheShadowPass) {
  Camera& camera = addCamera();
  MeshRenderer& near = addQuad({-2, 0, -3}, {2, 2}, kRed);
  addQuad({2, 0, 5}, {2, 2}, kRed);
  near.grey = 1;
  RenderSettings& s = renderSettings();
  s.fog = true;
  s.fogMode = FogMode::Linear;
  s.fogStart = 0;
  s.fogEnd = 20;
  s.fogColor = {0, 0, 1, 1};
  // Grey comes before fog. Red weighs 0.299, so 255 becomes 76, and 0.9 of that is 69. The fog's
  // tenth then adds about 25 to blue alone, which makes 94.
  expectPixels(drawFrame(), {{"grey, 2 of 20 away", 16, 32, {69, 69, 94}}, {"10 of 20 away", 48, 32, {128, 0, 128}}});
  s.fog = false;

  // Light from the upper left behind the camera lays the shadow on the ground at height -2.
  near.grey = 0;
  near.transform().setPosition({0, 1, 0});
  camera.background = Color::white();
  camera.transform().setPosition({0, 5, -5});
  camera.transform().setEuler({45, 0, 0});
  // From the quad's middle (0, 1, 0) the light falls 3 to the height of -2 and so goes 3 right and
  // 3 forward. That point, (3, -2, 3), is at pixel 56, 37 for this camera.
  near.material()->setVector("_SDirection", {1, -1, 1, -2});
  near.material()->setPassEnabled("SHADOW", false);
  expectPixels(drawFrame(), {{"no shadow", 56, 37, kWhite}});
  // Brings back the pass that was switched off as "SHADOW". The shadow leaves 0.65 of white, 166
  // of 255.
  near.material()->setPassEnabled("Vertex", true);
  expectPixels(drawFrame(), {{"shadow", 56, 37, {166, 166, 166}}});
}

TEST_F(RendererTest, InterfaceMeshesShowBothSidesAndTurnGreyByTheirCoordinates) {
  addCamera();
  Mesh* mesh = create<Mesh>();
  mesh->setPositions({{-4, -1, 0}, {0, -1, 0}, {0, 1, 0}, {-4, 1, 0}, {0, -1, 0}, {4, -1, 0}, {4, 1, 0}, {0, 1, 0}});
  mesh->setColors(std::vector<Color>(8, {1, 0, 0, 0.5f}));
  // Adding 20 to the second coordinate asks for grey: the half red of 128 becomes 128 * 0.299,
  // about 38.
  mesh->setUVs(0, std::vector<Vec2>{{0, 0}, {1, 0}, {1, 1}, {0, 1}, {0, 20}, {1, 20}, {1, 21}, {0, 21}});
  // The left half runs clockwise and the right half the other way, so both show only if neither
  // side is left out.
  mesh->setTriangles(std::vector<int32_t>{2, 1, 0, 0, 3, 2, 4, 5, 6, 6, 7, 4});
  addQuad({}, {1, 1}, kWhite, "Unlit/Transparent Colored").object().get<MeshFilter>()->setSharedMesh(mesh);
  expectPixels(drawFrame(), {{"half red", 16, 32, {128, 0, 0}}, {"the same in grey", 48, 32, {38, 38, 38}}});
}

TEST_F(RendererTest, ReplacementShadersAnswerByTag) {
  Camera& camera = addCamera();
  camera.setReplacement(Shader::find("Hidden/varnel/other/overdraw"), "RenderType");
  addQuad({-2, 0, 0}, {2, 2}, kRed);
  addQuad({-2, 0, 1}, {2, 2}, kRed);
  addQuad({2, 0, 0}, {2, 2}, kRed, kClear);
  addQuad({0, 3, 0}, {2, 1}, kRed, "varnel/sky/gradient").sharedMaterial();
  const Picture picture = drawFrame();
  // One layer adds about 26, 10 and 5. The quad behind the other counts too, so depth must not
  // reject it here.
  expectPixels(picture, {{"drawn twice", 16, 32, {51, 20, 10}}, {"drawn once", 48, 32, {26, 10, 5}}});
  // Only the last value of the tag is known to this one.
  camera.setReplacement(Shader::find("varnel/filter/copy"), "RenderType");
  expectPixels(drawFrame(), {{"transparent is not drawn", 48, 32, kBlack}});
  camera.resetReplacement();
  expectPixels(drawFrame(), {{"as it is", 16, 32, kRed}});
}

TEST_F(RendererTest, LooseMeshesLastOneFrame) {
  Camera& camera = addCamera();
  const Ref<Material> red = material(kRed);
  // Asked for once, so the next frame draws it and the one after that must not.
  drawMesh(sharedMesh(Shape::Quad), Mat4(1.0f), *red, 3);
  expectPixels(drawFrame(), {{"once", 32, 32, kRed}});
  expectPixels(drawFrame(), {{"gone", 32, 32, kBlack}});
  camera.cullingMask = 1;
  // Mask 1 holds layer 0 alone, so a mesh for layer 3 is passed over.
  drawMesh(sharedMesh(Shape::Quad), Mat4(1.0f), *red, 3);
  expectPixels(drawFrame(), {{"on another layer", 32, 32, kBlack}});
}

}  // namespace
}  // namespace platform
