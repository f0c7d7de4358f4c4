// Weather, cameras and terrain elements.
#include "core/config/DataConfig.h"
#include "core/text/ElementKerrowText.h"
#include "engine/EngineForwards.h"
#include "platform/gfx/device/screen.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/object/collider.h"
#include "platform/object/find.h"
#include "scene/blocks/BlockIO.h"
#include "scene/environment/EnvironmentSingleton.h"
#include "scene/environment/TerrainElementManagerSingleton.h"
#include "tests/scene/scene_world.h"

namespace client {
namespace {

// It stays at (2, 2) until it is moved; west of 8 it rains, and from x = 12 on there is a zone without anything.
class Environment : public SceneWorld {
 protected:
  // The file is written with the same Layout that reads it, so the bytes follow the format without
  // being spelled out here. It is added to the resources before the singleton starts, and the wait
  // for IsLoaded lets each test apply effects at once.
  Environment() {
    EnvironmentFile file;
    auto& effects = file.m_dEnvironmentEffects;
    // Rain and drizzle share one prefab and differ in strength, so a change between them shows as
    // a moving rate, from 80 to 8.
    effects["rain"] =
        EnvironmentWorldWeather{.PrefabResName = "sparks", .PrefabResId = kEffect, .ParticleStrength = 80};
    effects["drizzle"] =
        EnvironmentWorldWeather{.PrefabResName = "sparks", .PrefabResId = kEffect, .ParticleStrength = 8};
    effects["dolls"] = EnvironmentWorldWeather{.PrefabResName = "hero", .PrefabResId = kModel};
    effects["drops"] = EnvironmentScreenWeather{.ScreenResName = "glow",
                                                .ScreenResId = kTexture,
                                                .eScreenType = eEnvScreenType::eUVAnimate,
                                                .UVAnimateSpeed = 0.25f,
                                                .UVAnimateData = {2, 2, 0.5f, 0.5f}};
    effects["low"] = EnvironmentCamera{.CameraLookAngle = 25};
    effects["high"] = EnvironmentCamera{.CameraLookAngle = 65};
    // The first list holds where no zone does, as between x = 8 and 12. The west zone names rain
    // twice, two cameras and the undefined hail, so one list tries a repeat, a conflict and an
    // unknown name.
    file.m_dAllSceneEnvironment["valley"] = {
        {"drizzle", "high"}, {{{0, 0, 8, 16}, {"rain", "drops", "low", "high", "hail", "rain"}}, {{12, 0, 4, 16}, {}}}};
    KerrowStream out;
    BlockIO io = BlockIO::Writer(out);
    file.Layout(io);
    bytes = out.PopBuffer();

    add(DataConfig::s_EnvID, eResType::eEnvironment, std::string(ByteView(bytes).text()));
    addMap(1, sample());
    managers.RegSingleton(&environment);
    environment.InitSingleton();
    environment.OnEngineInitedAndProLoadResLoaded();
    EXPECT_TRUE(go(1) && arrive() && runUntil([&] { return environment.IsLoaded(); }));
    scene.SetFocusXZ(2, 2);
  }
  // Members are destroyed before the base class, so the singleton has to leave the managers here,
  // while it still exists.
  ~Environment() override { managers.UnRegSingleton(&environment); }

  // Collects the present rate of each active particle system. An empty result means that no
  // weather with particles is showing, be it faded out or still loading.
  static std::vector<float> rates() {
    std::vector<float> all;
    for (ParticleSystem* system : findActiveComponents<ParticleSystem>())
      all.push_back(system->emission.rateOverTime.evaluate(0, 0));
    return all;
  }
  // Null while no overlay is active, so wait for it before reading its material.
  static Material* overlay() {
    SceneObject* object = findActive("ScreenEffect0");
    return object ? object->get<Renderer>()->sharedMaterial() : nullptr;
  }

  Bytes bytes;
  EnvironmentSingleton environment;
};

TEST_F(Environment, BlendsFromZoneToZone) {
  environment.ApplyEnvironment("valley");
  // Half of a blend of about 120 frames: 42.5 is the middle between 60 and the 25 of "low". Had
  // "high" won, the angle would be near 62.5 instead.
  run(61);
  EXPECT_NEAR(RenderConfig::CameraLookAngle, 42.5f, 0.5f);
  EXPECT_EQ(errorsWith("没有找到名为hail"), 1);
  EXPECT_EQ(errorsWith("摄影机环境效果不能应用超过一份数据"), 1);
  // Prefab and texture arrive some frames later than the camera blend begins, so the full strength
  // is checked after a further wait.
  ASSERT_TRUE(runUntil([&] { return overlay() && !rates().empty(); }));
  run(70);
  EXPECT_EQ(rates(), std::vector(4, 80.f));
  EXPECT_EQ(overlay()->getFloat("_alpha"), 1);
  // The set drops repeated offsets: four entries mean that the 2 by 2 sheet was stepped through
  // cell by cell, without offsets in between.
  std::set<std::pair<float, float>> frames;
  for (int i = 0; i < 61; ++i, run()) {
    const Vec2 offset = overlay()->getTextureOffset(propertyId("_MainTex"));
    frames.emplace(offset.x, offset.y);
  }
  EXPECT_EQ(frames.size(), 4u);
  const auto drawnWith = [](float alpha) {
    overlay()->setFloat("_alpha", alpha);
    frameSlots().draw();
    const Picture picture = readScreen();
    presentScreen();
    return picture.pixels;
  };
  // The scene isn't run between these draws. Two equal pictures at alpha 0 show that nothing else
  // changes, without which the difference at alpha 1 would prove nothing.
  const auto without = drawnWith(0);
  EXPECT_TRUE(drawnWith(0) == without);
  EXPECT_FALSE(drawnWith(1) == without);

  scene.SetFocusXZ(10, 2);
  // About 30 frames on, the overlay is halfway out, while the rate has gone a quarter of its way:
  // 80 - 72 / 4 = 62.
  run(31);
  EXPECT_NEAR(overlay()->getFloat("_alpha"), 0.5f, 0.05f);
  EXPECT_NEAR(rates().at(0), 62, 1);
  // Set in the middle of the blend, this distance must survive the blend's end.
  EngineForwards::SetCameraLookAtDistance(14);
  run(95);
  EXPECT_FALSE(overlay());
  EXPECT_EQ(RenderConfig::CameraLookAngle, 65);
  EXPECT_EQ(RenderConfig::CameraHeight, 14) << "the player's own";

  scene.SetFocusXZ(13, 2);
  run();
  // One frame inside the empty zone is enough to leave no active particle system, whereas the
  // camera keeps its angle even after the length of a full blend.
  EXPECT_TRUE(rates().empty());
  run(130);
  EXPECT_EQ(RenderConfig::CameraLookAngle, 65) << "no other view is asked for";
}

TEST_F(Environment, BeginsItsViewsAtOneOfItsOwnUntilAMapHasSetTheCamera) {
  // Starting the singleton anew forgets the view that the map gave. Halfway to 25 the angle is now
  // 35, so the blend began at 45, not at 60.
  environment.UnInitSingleton();
  environment.OnEngineInitedAndProLoadResLoaded();
  environment.ApplyEffects({"low"});
  run(61);
  EXPECT_NEAR(RenderConfig::CameraLookAngle, 35, 0.5f);
  EXPECT_EQ(RenderConfig::CameraRotateAngle, -45);
  run(70);
  RenderConfig::CameraRotateAngle = 10;  // as the player turns it
  // A repeated list must not begin a new blend, which would take the angle back from the player's
  // 10 to -45.
  environment.ApplyEffects({"low"});
  run(130);
  EXPECT_EQ(RenderConfig::CameraRotateAngle, 10) << "the same again does nothing";
}

TEST_F(Environment, ShowsAZonesEffectsUntilOthersAreAskedFor) {
  environment.ApplyEnvironment("valley");
  environment.ApplyEffects({});  // too early: the valley's come with the next frame
  ASSERT_TRUE(runUntil([&] { return !rates().empty(); }));
  // This time the zone's effects are already showing. The focus hasn't left the zone, so the zone
  // doesn't ask for them again and the empty list holds.
  environment.ApplyEffects({});
  run(130);
  EXPECT_TRUE(rates().empty() && !overlay());
  scene.SetFocusXZ(10, 2);
  EXPECT_TRUE(runUntil([&] { return !rates().empty(); })) << "the next zone has its own";
}

TEST_F(Environment, LetsAWeatherFadeOnWhenTheNextIsAskedForAgain) {
  const auto dolls = [] { return findActiveComponents<Animation>().size(); };
  // The scene may have animations of its own, so the dolls are counted as an increase: four, one
  // for each weather block.
  const size_t others = dolls();
  environment.ApplyEffects({"dolls"});
  ASSERT_TRUE(runUntil([&] { return dolls() == others + 4; }));
  // The 60 frames run after each request. The second one comes while the dolls are fading and must
  // neither remove them early nor keep them beyond the 70 frames that follow.
  for (int twice = 0; twice < 2; ++twice, run(60)) environment.ApplyEffects({"rain"});
  EXPECT_EQ(dolls(), others + 4);
  run(70);
  EXPECT_EQ(dolls(), others);
}

TEST_F(Environment, EndsOnAMapWithoutWeather) {
  environment.ApplyEnvironment("valley");
  ASSERT_TRUE(runUntil([&] { return overlay() && !rates().empty(); }));
  // Set while the valley's blend is still running: if that blend went on after the change of map,
  // it would overwrite the 60.
  RenderConfig::CameraLookAngle = 60;  // the next map's
  environment.ApplyEnvironment("cave");
  run(130);
  EXPECT_TRUE(rates().empty() && !overlay());
  EXPECT_EQ(RenderConfig::CameraLookAngle, 60);
  environment.ApplyEnvironment("valley");
  run(130);
  EXPECT_EQ(RenderConfig::CameraLookAngle, 25) << "and the first one has its view again";
}

TEST_F(Environment, RefusesAFileThatIsCut) {
  // Tries lengths from 0 up in steps of 7, all below the full size. Load has to answer false for
  // each, wherever the cut falls.
  for (size_t size = 0; size < bytes.size(); size += 7) {
    KerrowStream in = KerrowStream::Over(ByteView(bytes.data(), size));
    EXPECT_FALSE(environment.Load(in)) << size;
  }
}

TEST(EnvironmentFiles, KeepWhatComesBeforeAnUnknownEffect) {
  KerrowStream out;
  const auto effect = [&](const char* name, int32_t type) {
    out.WriteString(name);
    out.WriteInt(type);
    for (const float value : {30.f, 40.f, 8.f}) out.WriteFloat(value);
    out.WriteString("");
  };
  // Type 5 is read as a camera, whose first float is the look angle; type 4 is the unknown one.
  // The comma operator keeps the writes in order.
  for (const int32_t number : {1, 3}) out.WriteInt(number);  // the version, the effects
  effect("near", 5), effect("mist", 4), effect("far", 5);
  out.WriteInt(0);
  EnvironmentFile file;
  KerrowStream in(out.PopBuffer());
  BlockIO io = BlockIO::Reader(in);
  // Reading stops at "mist" with an error, so "far" behind it is not reached, but "near" stays in
  // the file object.
  EXPECT_THROW(file.Layout(io), Error);
  ASSERT_EQ(file.m_dEnvironmentEffects.size(), 1u);
  EXPECT_EQ(std::get<EnvironmentCamera>(file.m_dEnvironmentEffects.at("near")).CameraLookAngle, 30);
}

TEST(WeatherBlocks, MoveOnlyWhenTheyAreNoLongerNeeded) {
  WeatherBlocks blocks;
  // The returned bits tell which of the four blocks moved, the lowest bit standing for the first;
  // at the start all of them are placed. The blocks are 10 wide, with their middles at 5, 15, 25
  // and so on.
  EXPECT_EQ(blocks.Update({35, 35}, 9), 0b1111u);
  EXPECT_EQ(blocks.middles(), (WeatherPlaces{{{35, 9, 35}, {35, 9, 25}, {25, 9, 35}, {25, 9, 25}}}));
  EXPECT_FALSE(blocks.Update({31, 31}, 5));
  // At x = 36 the blocks with middle 25 go over to 45 and the two at 35 stay, hence the bits 2 and
  // 3. A new height alone, as in the update before, sets no bit.
  EXPECT_EQ(blocks.Update({36, 31}, 5), 0b1100u);
  EXPECT_EQ(blocks.Update({41, 29}, 5), 0u);
  EXPECT_EQ(blocks.middles(), (WeatherPlaces{{{35, 5, 35}, {35, 5, 25}, {45, 5, 35}, {45, 5, 25}}}));
}

TerrainElementData bush() {
  TerrainElementData data{.m_ID = 3, ._uResID = 2000, ._sResName = "bush", .mType = eTerrainElementType::eTET_Fog};
  const auto quad = std::make_shared<ColliderShapeQuadParams>();
  quad->size = {2, 2};
  data.m_ColliderParam = quad;
  return data;
}

using TerrainElements = SceneWorld;

TEST_F(TerrainElements, ArePlacedSizedAndCoverCircles) {
  KerrowStream out;
  out.WriteInt(2), out.WriteString("npc"), out.WriteInt(1);
  bush().Save(out);
  add(DataConfig::s_TerrainElementID, eResType::eTerrainElement, std::string(out.GetBuffer().text()));
  addMap(1, sample());
  TerrainElementManagerSingleton elements;
  managers.RegSingleton(&elements);
  elements.InitSingleton();
  // Before its file is loaded an element can't be made, and 0 stands for none.
  EXPECT_EQ(elements.CreateTerrainElementObject({3}), 0u);
  loadNow(DataConfig::s_TerrainElementID);

  // The first object took number 1. The next one gets 2, so a deleted object's number isn't given
  // out again.
  elements.DeleteTerrainElementObject(elements.CreateTerrainElementObject({3}));
  ASSERT_EQ(elements.CreateTerrainElementObject({.m_TerrainElementId = 3, .m_vPosition = {10, 5, 0}}), 2u);
  TerrainElementObject& element = *elements.GetTerrainElementObject(2);
  ASSERT_TRUE(runUntil([&] { return element.HasInited(); }));
  run();
  EXPECT_TRUE(elements.viewMask()->created());

  SceneObject& ball = *SceneObject::make("ball");
  ball.transform().setPosition({11, 5, 0});
  auto& circle = ball.add<CircleCollider2D>();
  EXPECT_FALSE(element.IsCoverd(circle));
  // The size is absolute: 4 over the quad's own 2 gives a scale of 2. The quad then reaches from x
  // = 8 to 12 instead of 9 to 11, and the circle around x = 11 lies within it.
  element.SetAbsoluteSize(4);
  run();
  EXPECT_EQ(element.innerObject()->GetLogicSize(), Vec3(2));
  EXPECT_TRUE(element.IsCoverd(circle));
  EXPECT_FALSE(element.IsCoverd(ball.add<BoxCollider2D>()));
  managers.UnRegSingleton(&elements);
}

TEST(TerrainElementFiles, AreReadInBothFormsOrRefused) {
  TerrainElementResource file;
  ElementKerrowText text, in;
  text.WriteInt(2), text.WriteString("npc"), text.WriteInt(1), text.WriteString("-"), text.WriteInt(9);
  text.WriteString("{"), bush().SaveToTxt(text), text.WriteString("}");
  in.setText(text.Text());
  ASSERT_TRUE(file.ReadFromeTxt(in));
  EXPECT_EQ(file.GetTerrainElementData(9)->m_ColliderParam->mType, eColliderShapeType::CST_Quad);

  // All reads go into the same file object, so a count of 1 after the text form also shows that
  // reading replaces the former elements.
  const auto read = [&](int32_t version, int32_t count) {
    KerrowStream out;
    out.WriteInt(version), out.WriteString("npc"), out.WriteInt(count);
    out.WriteInt(4), out.WriteInt(0), out.WriteString(""), out.WriteBool(false);
    KerrowStream stream(out.PopBuffer());
    file.ReadFromStream(stream);
    return file.count();
  };
  EXPECT_EQ(read(1, 1), 1);
  EXPECT_EQ(read(3, 1), 0);
  // The count promises far more elements than the stream holds. The read must end with an error
  // and leave the file marked as not loaded.
  EXPECT_THROW(read(1, INT32_MAX), Error);
  EXPECT_FALSE(file.IsLoaded());
}

}  // namespace
}  // namespace client
