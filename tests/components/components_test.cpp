// Levels of detail, dissolving, glowing, and the small components of scenes.
#include <gtest/gtest.h>

#include "components/EffectLODCollect.h"
#include "components/EffectLODCollectExt.h"
#include "components/ParticleDissolutionBehaviour.h"
#include "components/PlayerEffectControl.h"
#include "platform/app/loop.h"
#include "platform/gfx/render/primitives.h"
#include "resources/templates/IEngineGameObjectResource.h"
#include "scene/behaviours/SceneBehaviours.h"
#include "tests/loading/figure.h"

namespace client {
namespace {

// Both kinds of detail level are static and reach every effect that lives, so the destructor sets
// them back for the tests that follow.
class Components : public TemplateWorld {
 protected:
  ~Components() override {
    EffectLODCollect::SetEffectLOD(4);
    EffectLODCollectExt::SetEffectLOD(2);
    EffectLODCollectExt::SetEffectLODConfig(true, 1, 1, 1, {0.35f, 0.6f, 1}, {});
  }
  static void run(int frames) {
    while (frames-- > 0) runFrame();
  }
  // Names only the direct children that are switched on, in their order and each followed by a
  // space, so one comparison covers both choice and order.
  static std::string shown(const SceneObject& parent) {
    std::string names;
    for (const Transform* node : parent.transform().children())
      names += node->object().active() ? node->name() + " " : "";
    return names;
  }
};

TEST_F(Components, InstancesAreThinnedOutByTheLevel) {
  SceneObject& source = *SceneObject::make("burst");
  SceneObject& group = child(source, "pre_eff_fire");
  // Sizes and order disagree on purpose of the cases below: the last leaves are not the largest,
  // and the merger is the largest but stands in the middle.
  const std::pair<const char*, float> leaves[] = {{"d", 1}, {"c", 2}, {"merger", 5}, {"a", 4}, {"b", 3}};
  for (const auto& [name, size] : leaves) {
    SceneObject& leaf = *makePrimitive(Shape::Cube, name);
    leaf.get<Renderer>()->setSharedMaterial(material("plain", kSolid, nullptr, Color::white()));
    leaf.transform().setParent(&group.transform(), Transform::Keep::Local);
    leaf.transform().setLocalScale(Vec3(size));
  }
  child(child(group, "lod2_smoke"), "puff");
  manage<IEngineGameObjectResource>(eResType::eModel, "model");
  addFile(kFigure, eResType::eModel, WriteTemplate(source, TemplateForm::Combined, [](auto&) { return -1; }), "", 1);
  loadTable();
  const ResourcePtr effect = loadNow(kFigure);
  // The test adds no component for the thinning itself; the instance that is made from the
  // template has to bring it.
  const Value instance = effect->InstantiateGameObjectAndCombine(0);
  SceneObject& fire = InstanceAs<SceneObject>(instance)->transform().find("pre_eff_fire")->object();
  run(1);
  EXPECT_EQ(shown(fire), "d c merger a b lod2_smoke ");

  const struct {
    bool on;
    // With a share of 0.35, two of the five leaves stay for types 1 and 2. A least of 3 keeps
    // three, and one of 9 keeps all five, as there are no more. lod2_smoke shows only when
    // thinning is off.
    int32_t least, type, variant;
    const char* shown;
  } cases[] = {{true, 1, 1, 1, "a b "},
               {true, 1, 1, 2, "d merger "},
               {true, 1, 2, 1, "d c "},
               {true, 1, 2, 2, "merger a "},
               {true, 3, 3, 1, "d c b "},
               {true, 1, 4, 1, "d c b "},
               {true, 9, 1, 1, "d c merger a b "},
               {false, 1, 1, 1, "d c merger a b lod2_smoke "}};
  // The level picks the share, and level 0 takes the first, so one entry is enough in the lists
  // below.
  EffectLODCollectExt::SetEffectLOD(0);
  for (const auto& c : cases) {
    EffectLODCollectExt::SetEffectLODConfig(c.on, c.least, c.type, c.variant, {0.35f}, {3 * 9 * 10000});
    EXPECT_EQ(shown(fire), c.shown) << c.type << " " << c.variant;
  }

  // One that sleeps catches up.
  fire.setActive(false);
  // The last case left everything shown. Finding only two leaves after waking proves that a change
  // made during the sleep was taken up.
  EffectLODCollectExt::SetEffectLODConfig(true, 1, 1, 1, {0.35f}, {});
  fire.setActive(true);
  EXPECT_EQ(shown(fire), "a b ");
  effect->DestroyGameObject(instance);
  resources.UnLoadResource(effect);
}

TEST_F(Components, TheEffectsOfAModelAreSwitchedAsWholes) {
  SceneObject& model = *SceneObject::make("model");
  for (const char* name : {"body", "mod_eff_a", "pre_eff_lod2"}) child(model, name);
  auto& details = model.add<EffectLODCollect>();
  EffectLODCollect::SetEffectLOD(1);
  run(1);
  EXPECT_EQ(shown(model), "body pre_eff_lod2 ");
  // No frame runs before the next check: a new level must reach living components at once.
  EffectLODCollect::SetEffectLOD(0);
  EXPECT_EQ(shown(model), "body ");
  details.setIgnoreLod(true);
  EXPECT_EQ(shown(model), "body mod_eff_a pre_eff_lod2 ");
}

TEST_F(Components, ParticlesWithoutAPatternDissolveFromTheirRim) {
  setResolution(128, 128, false);
  addCamera();
  SceneObject& puff = *SceneObject::make("puff");
  puff.setActive(false);
  // A single burst without speed, rate or shape gives one large particle that stands still, so
  // fixed pixels can be watched.
  auto& particles = puff.add<ParticleSystem>();
  particles.main.startSpeed = 0;
  particles.main.startSize.x = 8;
  particles.main.startLifetime = 1;
  particles.emission.rateOverTime = 0;
  particles.emission.bursts.push_back({});
  particles.shape.enabled = false;
  particles.renderer().maxParticleSize = 1;
  // Opaque in the middle and fading to nothing at the rim, so the outer pixel at 104 has less
  // alpha than the centre and must go dark first.
  Texture2D* disc = paint("disc", [](Vec2 p) { return Color{1, 1, 1, std::max(0.f, 1 - glm::length(p - 0.5f) * 2)}; });
  particles.renderer().setSharedMaterial(
      material("puff", "varnel/particle/particle_add_dissolution", disc, Color::white()));
  puff.add<ParticleDissolutionBehaviour>();
  puff.setActive(true);
  const auto lit = [](int x) { return Pictures::pixel(Pictures::drawFrame(), x, 64).r > 60; };
  run(3);
  EXPECT_TRUE(lit(64) && lit(104));
  run(30);
  EXPECT_TRUE(lit(64));
  EXPECT_FALSE(lit(104));
}

TEST_F(Components, AWallGlintsWhereItFacesItsLight) {
  setResolution(128, 128, false);
  addCamera();
  SceneObject& wall = *makePrimitive(Shape::Quad, "wall");
  wall.transform().setLocalScale(Vec3(8));
  wall.get<Renderer>()->setSharedMaterial(
      material("stone", "varnel/scenelight/surface_cutout_spark", nullptr, {0.4f, 0.4f, 0.4f, 1}));
  auto& helper = wall.add<LightSparkHelper>();
  helper.LightObj = SceneObject::make("lamp");
  const auto glintsFrom = [&](float z) {
    helper.LightObj->transform().setPosition({0, 0, z});
    // Gives the helper frames to pass the lamp's new place on before the picture is drawn.
    run(2);
    return Pictures::pixel(Pictures::drawFrame(), 64, 64).r > 150;
  };
  EXPECT_TRUE(glintsFrom(-3));
  EXPECT_FALSE(glintsFrom(3));
  // The lamp stays behind the wall; only the side that counts is changed, and the glint comes
  // back.
  helper.UseFront = false;
  EXPECT_TRUE(glintsFrom(3));
}

TEST_F(Components, AGlowTakesItsColoursInTurn) {
  SceneObject& robe = *makePrimitive(Shape::Cube, "robe");
  auto& glow = robe.add<PlayerEffectControl>();
  glow.SetControllerColor(3, {1, 0, 0, 1}, {2, 0, 0, 1}, {3, 0, 0, 1});
  run(2);
  glow.ReSetIndex();
  std::vector<float> pairs;
  for (int i = 0; i < 4; ++i, run(30)) {
    const Material& worn = *robe.get<Renderer>()->sharedMaterial();
    // Packs the two colours into one number: red 1 and 2 give 12. The pairs then go 2 and 3, 3 and
    // 1, and begin again.
    pairs.push_back(worn.getColor("_Color1").r * 10 + worn.getColor("_Color2").r);
  }
  EXPECT_EQ(pairs, (std::vector<float>{12, 23, 31, 12}));
}

TEST_F(Components, DesignersHelpers) {
  const Ref<SceneObject> wall = makePrimitive(Shape::Cube, "wall");
  auto& size = wall->add<MeshSize>();
  size.F_InitMesh();
  for (const float width : {2, 6}) size.setV_Size({width, 1, 1});
  // Half of 6. Had the second size been applied on top of the first, the width would be 12 and
  // this 6.
  EXPECT_EQ(wall->get<Renderer>()->bounds().extents.x, 3);
  // The cube's mesh is shared by all cubes, so resizing the wall must work on a mesh of its own.
  EXPECT_EQ(sharedMesh(Shape::Cube).bounds().extents.x, 0.5f);

  auto& camera = SceneObject::make("camera")->add<CameraLock>();
  camera.SetTarget(wall.get());
  camera.Dis = 4;
  camera.RotateY = 90;
  auto& obstacle = wall->add<ObstacleDisappear>();
  // The second call has to start the wait anew: the wall still stands after 160 frames, but is
  // gone 92 frames after that call.
  for (int twice = 0; twice < 2; ++twice) {
    obstacle.F_PlayDestroy("");
    run(80);
  }
  EXPECT_TRUE(wall);
  run(12);
  EXPECT_FALSE(wall);
  // Turned by 90 degrees about y the camera looks along x, so 4 units back from the wall is (-4,
  // 0, 0). It keeps this place although its target no longer exists.
  EXPECT_TRUE(approximately(camera.transform().position(), {-4, 0, 0}));
}

}  // namespace
}  // namespace client
