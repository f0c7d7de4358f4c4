/*
 * Lets effect components run for a number of frames, then checks the meshes and material values
 * they made and the pixels of the drawn picture. The fixture gives them a render singleton with an
 * orthographic camera and a fixed step of 1/60 s, so times can be counted in frames. Effects are
 * built on a sleeping object, get their fields set by the test and begin when the object is
 * switched on. Quality limits, time scale and step are shared by the process and have to be put
 * back.
 */
#include "components/GameObjectOption.h"
#include "components/IgnoreRotation.h"
#include "components/behaviours/ChainBehaviour.h"
#include "components/behaviours/CombinedBillBoard.h"
#include "components/behaviours/LinkStrips.h"
#include "components/behaviours/TrailBehaviour.h"
#include "core/config/EngineQualitySet.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"
#include "tests/platform/gfx/shaders/stage.h"

using namespace client;

namespace {

class Behaviours : public ShaderTest {
 protected:
  Behaviours() {
    render.InitSingleton();
    Camera& camera = *render.GetMainCamera();
    camera.transform().setPosition({0, 0, -10});
    camera.transform().setRotation(Quat(1, 0, 0, 0));
    camera.orthographic = true;
    // The view is 8 units high on 64 pixels, so a unit is 8 pixels and the point (x, y) is found
    // at pixel (32 + 8x, 32 + 8y).
    camera.orthographicSize = 4;
    camera.clearMode = ClearMode::Color;
    // As bytes this is 13, 13, 26, the colour that the tests expect where nothing is drawn.
    camera.background = {0.05f, 0.05f, 0.1f, 1};
    setManualStep(1.0 / 60);
  }
  ~Behaviours() override {
    render.UnInitSingleton();
    setManualStep(0);
  }

  template <class T>
  static T& make(const char* shader, const Color& color, Texture* texture) {
    SceneObject& object = *SceneObject::make("effect");
    // Asleep until the test has set its fields, so that the effect doesn't begin without its
    // material or with default values.
    object.setActive(false);
    T& effect = object.add<T>();
    effect.material = shade(shader, texture, color);
    return effect;
  }
  // Moves it from one side to the other, and up and down.
  static void move(Component& effect, int frames) {
    effect.object().setActive(true);
    for (int i = 0; i < frames; ++i) {
      // Forty frames would cross the 6 units from -3 to 3. A call with 30 frames ends at t = 29 /
      // 40 and x = 1.35.
      const float t = float(i) / 40;
      effect.transform().setPosition({-3 + 6 * t, std::sin(t * 6) * 1.5f, 0});
      runFrame();
    }
  }
  static const Mesh& meshOf(const Component& effect) { return *effect.object().get<MeshFilter>()->sharedMesh(); }

  RenderSingleton render;
  const Ref<Texture2D> soft = paint(32, [](Vec2 p) {
    // Opaque along the middle row and clear at the upper and lower edge, which gives a ribbon soft
    // borders.
    const float a = 1 - std::abs(p.y - 0.5f) * 2;
    return Color{1, 1, 1, a};
  });
};

TEST_F(Behaviours, TrailsFollowTheirObjects) {
  auto& trail = make<TrailBehaviour>("varnel/other/trail_add", {1, 0.6f, 0.2f, 1}, soft.get());
  trail.Time = 1;
  trail.segementNum = 50;
  trail.minVertexDistance = 0.05f;
  move(trail, 30);
  EXPECT_EQ(trail.segementNum, 40) << "the most there are";
  const Picture picture = drawFrame();
  expectSmallPixels(picture, {});
  // Where it was ten frames ago, and where it will be.
  EXPECT_GT(at(picture, 32 + int(8 * (-3 + 6 * 0.45f)), 32 + int(8 * 1.5f * std::sin(0.45f * 6))).r, 120);
  // Pixel 56 is x = 3, the end of the way, while the trail has only come to x = 1.35.
  EXPECT_LT(at(picture, 56, 32).r, 30);

  trail.transform().setPosition({-3, 3, 0});
  int without = 0;
  for (int i = 0; i < 4; ++i) {
    runFrame();
    without += !trail.object().get<MeshFilter>()->sharedMesh();
  }
  // Exactly one of the four frames has no mesh. None would mean a streak across the jump, and more
  // would mean that the trail doesn't recover.
  EXPECT_EQ(without, 1) << "after such a jump it begins anew";
}

TEST_F(Behaviours, OnlySoManyTrailsAreDrawn) {
  // The limit is static, so the old value is kept and restored at the end. The checks between are
  // EXPECTs, which go on after a failure; an ASSERT could skip the restoring.
  const int32_t most = std::exchange(EngineQualitySet::s_MaxTrailBehaviour, 2);
  std::vector<TrailBehaviour*> trails;
  for (int i = 0; i < 3; ++i) {
    trails.push_back(&make<TrailBehaviour>("varnel/other/trail_add", Color::white(), soft.get()));
    trails.back()->object().setActive(true);
  }
  EXPECT_TRUE(trails[1]->object().get<MeshFilter>());
  EXPECT_FALSE(trails[2]->object().get<MeshFilter>());
  trails[0]->object().setActive(false);
  // The first trail has given up its place, and the third asks for one again when it is enabled.
  trails[2]->setEnabled(false);
  trails[2]->setEnabled(true);
  EXPECT_TRUE(trails[2]->object().get<MeshFilter>());
  EngineQualitySet::s_MaxTrailBehaviour = most;
}

TEST_F(Behaviours, ARibbonIsHiddenWithItsWhole) {
  auto& trail = make<TrailBehaviour>("varnel/other/trail_add", Color::white(), soft.get());
  SceneObject &whole = *SceneObject::make("sword"), &part = *SceneObject::make("glow");
  part.transform().setParent(&whole.transform(), Transform::Keep::Local);
  trail.transform().setParent(&part.transform(), Transform::Keep::Local);
  auto& option = whole.add<GameObjectOption>();
  option._nextOri = {&part.add<GameObjectOption>()};
  for (GameObjectOption* one : {&option, option._nextOri[0].get()}) one->Optimize();
  // Hidden before the trail wakes, so the ribbon's renderer, which is looked up only afterwards,
  // has to take over the hidden state when it begins.
  option.setVisible(false);
  trail.object().setActive(true);
  const auto* ribbon = trail.object().get<MeshRenderer>();
  EXPECT_FALSE(ribbon->enabled());
  // Later changes must pass from the sword through the glow's option down to the ribbon.
  for (const bool seen : {true, false}) {
    option.setVisible(seen);
    EXPECT_EQ(ribbon->enabled(), seen);
  }
}

TEST_F(Behaviours, ATrailThatEndsByItselfIsThereTheNextTimeOnlyInATemplate) {
  // A Ref reads as null once its object is destroyed, which is how the test sees that this trail
  // has gone.
  const Ref<TrailBehaviour> alone = &make<TrailBehaviour>("varnel/other/trail_add", Color::white(), soft.get());
  auto& trail = make<TrailBehaviour>("varnel/other/trail_add", Color::white(), soft.get());
  for (TrailBehaviour* one : {alone.get(), &trail}) {
    one->AutoDestruct = true;
    one->Time = 0.2f;
  }
  move(*alone, 6);
  EXPECT_TRUE(alone);
  // With the 6 frames before, this makes 18 frames or 0.3 s, more than the trail's 0.2 s.
  for (int i = 0; i < 12; ++i) runFrame();
  EXPECT_FALSE(alone);
  SceneObject& sword = *SceneObject::make("sword");
  sword.add<GameObjectOption>();
  trail.transform().setParent(&sword.transform(), Transform::Keep::Local);
  for (int slash = 0; slash < 2; ++slash) {
    move(trail, 6);
    EXPECT_TRUE(trail.object().get<MeshFilter>()->sharedMesh());
    // It goes on moving, yet its time is over and the mesh must be gone. Under the sword's option
    // the object itself stays, and switching it off and on has to start a new trail.
    move(trail, 12);
    EXPECT_FALSE(trail.object().get<MeshFilter>()->sharedMesh());
    trail.object().setActive(false);
  }
}

TEST_F(Behaviours, SmokeWindsAndThinsOut) {
  auto& smoke = make<SmokeTrailBehaviour>("varnel/other/smoke_trail", {0.8f, 0.8f, 0.8f, 1}, soft.get());
  smoke.Time = 2;
  smoke.segementNum = 20;
  smoke.WidthShakeStrong = 0.3f;
  smoke.SegmentAlphaDecline = 0.5f;
  smoke.WidthDecline = 0.02f;
  smoke.billBoard = true;
  move(smoke, 35);
  expectSmallPixels(drawFrame(), {});
  const Mesh& mesh = meshOf(smoke);
  const float first = mesh.tangents()[0].w;
  EXPECT_GT(first, 0);
  EXPECT_LT(first, 0.5f) << "thinner than it was";
  EXPECT_LT(mesh.colors32()[0].a, mesh.colors32()[20].a) << "the oldest fades first";
  // 200 frames are 3.3 s, well over the smoke's 2 s. Its mesh stays, unlike that of a plain trail,
  // and only the width held in the tangents falls to 0.
  for (int i = 0; i < 200; ++i) runFrame();
  EXPECT_EQ(meshOf(smoke).tangents()[0].w, 0) << "gone";
}

TEST_F(Behaviours, BeamsJoinTwoPoints) {
  const auto across = paint(32, [](Vec2 p) {
    const float a = 1 - std::abs(p.x - 0.5f) * 2;
    return Color{1, 1, 1, a};
  });
  auto& bolt = make<LightingBoltBehaviour>("varnel/other/lightning", {0.5f, 0.7f, 1, 1}, across.get());
  // Each entry describes one strip, so the bolt has two and the link one.
  bolt.segementNum = {25, 8};
  bolt.uvSpeed = {1, 1};
  bolt.randomWidth = {{0.3f, 0.5f}, {0.2f, 0.3f}};
  bolt.randomCenterPos = {{0.4f, 0.6f}, {0.4f, 0.6f}};
  bolt.randomY = {0.3f, 0.2f};
  bolt.height = {0, 0.5f};
  auto& link = make<LinkTargetBehaviour>("varnel/other/link", {0.4f, 1, 0.4f, 1}, across.get());
  link.segementNum = {25};
  // Ranges with equal ends leave nothing to chance, so the link's pixels can be checked. The bolt
  // varies, and only its counts and values are.
  link.randomWidth = {{0.4f, 0.4f}};
  link.randomCenterPos = {{0.5f, 0.5f}};
  link.randomRotate = {{90, 90}};
  link.randomInterval = 60;
  for (LinkStrips* beam : std::initializer_list<LinkStrips*>{&bolt, &link}) {
    beam->object().setActive(true);
    // The bolt runs at y = 2 and the link at y = -2, which is pixel row 16. Row 32 between them
    // must stay empty.
    beam->srcPos = {-3, beam == &link ? -2 : 2, 0};
    beam->destPos = beam->srcPos + Vec3(6, 0, 0);
  }
  for (int i = 0; i < 5; ++i) runFrame();
  const Picture picture = drawFrame();
  expectSmallPixels(picture, {{"nothing between them", 32, 32, {13, 13, 26}}});
  EXPECT_GT(at(picture, 32, 16).g, 150) << "the link";
  EXPECT_EQ(bolt.segementNum[0], 20) << "the most there are";
  // A strip of n segments has n + 1 points with two vertices each: the bolt's 20 and 8 give 60.
  // The link keeps all its 25, which gives 52.
  EXPECT_EQ(meshOf(bolt).vertexCount(), 2 * (21 + 9));
  EXPECT_EQ(meshOf(link).vertexCount(), 2 * 26);
  std::vector<Vec4> info;
  ASSERT_TRUE(bolt.object().get<MeshRenderer>()->sharedMaterial()->values.getArray(propertyId("_LineInfo"), info));
  EXPECT_EQ(info.at(2), Vec4(1, 0, 0, 0.5f)) << "a beam that isn't there";
  std::vector<Vec4> turns;
  ASSERT_TRUE(link.object().get<MeshRenderer>()->sharedMaterial()->values.getArray(propertyId("_RotMatrix"), turns));
  // A roll of 90 degrees about x turns the y axis, the second column, into (0, 0, 1).
  EXPECT_NEAR(turns.at(1).z, 1, 1e-5f) << "it rolls about its way from the beginning";

  link.destPos += Vec3(0, 0.02f, 0);
  for (int i = 0; i < 3; ++i) runFrame();
  const auto direction = [&] { return link.object().get<MeshRenderer>()->sharedMaterial()->getVector("_Direction").y; };
  EXPECT_EQ(direction(), 0) << "too little to matter";
  link.destPos += Vec3(0, 0.05f, 0);
  // The scale is shared by the process and is set back before the check.
  setTimeScale(0);
  for (int i = 0; i < 3; ++i) runFrame();
  setTimeScale(1);
  EXPECT_GT(direction(), 0) << "also while the game stands still";
}

TEST_F(Behaviours, ChainsGrowAndFaceTheCamera) {
  SceneObject& object = *SceneObject::make("chain");
  object.setActive(false);
  auto& chain = object.add<ChainBehaviour>();
  chain.mMaterial = {shade("varnel/other/chain_alpha_uvanim", soft.get(), {1, 0.8f, 0.3f, 1})};
  chain.srcPos = {-3, -1, 0};
  chain.destPos = {3, -1, 0};
  object.setActive(true);
  for (int i = 0; i < 3; ++i) runFrame();
  EXPECT_NEAR(object.transform().localScale().z, 1, 1e-3f) << "after a sixth of its time";
  SceneObject& copy = *clone(object);
  // The chain makes a child to draw with, and cloning copies that child too. A clone that simply
  // made another would have two.
  EXPECT_EQ(copy.transform().childCount(), 1) << "a clone has its own picture";
  // Destroyed at once, or the copy would appear in the picture below.
  destroyNow(&copy);
  // At a sixth in 3 frames the growth takes 18, and by now 23 have passed. The z scale is then the
  // whole length, from x = -3 to 3.
  for (int i = 0; i < 20; ++i) runFrame();
  EXPECT_FLOAT_EQ(object.transform().localScale().z, 6);
  const Picture picture = drawFrame();
  expectSmallPixels(picture, {{"above it", 32, 40, {13, 13, 26}}});
  EXPECT_GT(at(picture, 32, 24).r, 150);
  EXPECT_GT(at(picture, 54, 24).r, 150) << "up to its end";
}

// Places the camera when the game does.
struct CameraMan final : Component {
  void onLate() override { Camera::main()->transform().setEuler({0, 90, 0}); }
  // The high order lets the camera turn late in the frame, after components of lower order had
  // their onLate.
  static void describe(ClassOf<CameraMan>& c) { c.name("CameraMan").base<Component>().order(10000); }
};

TEST_F(Behaviours, MergedPicturesTurnWithTheCamera) {
  MeshRenderer& quad = addQuad({0, 0, 0}, {1, 1}, {255, 0, 0});
  auto& boards = quad.object().add<CombinedBillBoard>();
  boards.m_arrPos = {{1, 2, 3}, {4, 5, 6}};
  render.GetMainCamera()->object().setTag("MainCamera");
  const auto turn = [&] {
    runFrame();
    std::vector<Vec4> turns;
    quad.sharedMaterial()->values.getArray(propertyId("_TransMatrix"), turns);
    // Each place has a matrix of four columns, so index 4 begins the second. An array that was
    // never set gives zeros, which fail the checks without throwing.
    return turns.empty() ? Vec4(0.0f) : turns.at(4);  // the x axis of the second
  };
  const Vec4 before = turn();
  EXPECT_NEAR(before.x, -1, 1e-5f) << "towards the camera";
  registerClass<CameraMan>();
  quad.object().add<CameraMan>();
  quad.transform().setPosition({7, 8, 9});
  // A camera turned by 90 degrees about y takes the axis (-1, 0, 0) to (0, 0, 1). Boards that had
  // read the camera too early would still show the old one.
  EXPECT_NEAR(turn().z, 1, 1e-5f) << "in the same frame";
  EXPECT_EQ(quad.transform().position(), Vec3(0)) << "its places are in the world";
}

TEST_F(Behaviours, ParticlesBeginWhereTheirUnturnedBoneHasThem) {
  SceneObject &figure = *SceneObject::make("figure"), &puff = *SceneObject::make("puff");
  figure.transform().setEuler({0, 90, 0});
  auto& bone = SceneObject::make("bone")->add<IgnoreRotation>();
  bone.transform().setParent(&figure.transform(), Transform::Keep::Local);
  puff.transform().setParent(&bone.transform(), Transform::Keep::Local);
  puff.transform().setLocalPosition({1, 0, 0});
  auto& particles = puff.add<ParticleSystem>();
  particles.main.simulationSpace = ParticleSpace::World;
  particles.main.startSpeed = 0;
  // Without speed and shape the particle stays exactly where it was emitted. In world space it
  // keeps that place, so the bone has to be unturned before the burst. With the figure's turn it
  // would be at (0, 0, -1).
  particles.shape.enabled = false;
  particles.emission.bursts.push_back({});
  runFrame();
  ASSERT_FALSE(particles.particles().empty());
  EXPECT_LT(glm::distance(particles.particles()[0].position, Vec3(1, 0, 0)), 1e-4f);
}

}  // namespace
