// Locked areas, their mask, and how their fog comes and goes. The tour "walk" shows it.
#include "cutscenes/GameStateBackup.h"
#include "objects/sound/SoundSingleton.h"
#include "render/post/CustomDepthTexture.h"
#include "render/post/MapMask.h"
#include "render/post/PostEffectCsv.h"
#include "render/post/PostEffectSingleton.h"
#include "scene/areas/TerrainAreaEffectManager.h"
#include "tests/scene/scene_world.h"

namespace client {
namespace {

// A scene whose map has a few cells with known areas, so that the first three pixels of the fog
// mask can be worked out by hand. The two managers are members of this class and so are destroyed
// before the base class, which is why the destructor unregisters them itself.
class Fog : public SceneWorld {
 protected:
  // The managers, the tables and the map must be in place before go(1), which loads the map with
  // them.
  Fog() {
    for (Singleton* one : std::initializer_list<Singleton*>{&post, &areas}) {
      managers.RegSingleton(one);
      one->InitSingleton();
    }
    fillTable(*tables.GetOrCreateCsv(eAllCSV::ePostEffect), "int,string,string,string", {"15,fog,,"});
    fillTable(*tables.GetOrCreateCsv(eAllCSV::eFeatureInfo), "string,int,string",
              {"area_noise,1000,", "area_cloud1,1000,", "area_terrain1,1000,"});
    // The first pixels of the mask: area 1; half of it area 2; an area that can't be locked.
    addMap(1, sample([](SceneCfg3D& file) {
             TerrainTypeData& types = *file.m_terrainTypeData;
             // The area is the top byte of a cell. One mask pixel covers two by two cells: the
             // first has area 1 alone, the second has area 2 in one column and 0 in the other, the
             // third has 200.
             for (int z = 0; z < 2; ++z)
               for (int x = 0; x < 6; ++x)
                 types.m_uBlock[types.Cell(x, z)] = std::array{1u, 1u, 2u, 0u, 200u, 200u}[x] << 24;
           }));
    EXPECT_TRUE(go(1) && arrive());
  }
  ~Fog() override {
    managers.UnRegSingleton(&areas);
    managers.UnRegSingleton(&post);
  }

  MapMask* fog() const { return areas.GetWorldMapMaskScript(kMain); }
  // One channel of the first three pixels. Call it only while fog() gives a mask.
  std::vector<int> mask(uint8_t Color32::* channel) const {
    const std::vector<Color32> pixels = as<Texture2D>(fog()->texMapMask.get())->getPixels32();
    return {pixels[0].*channel, pixels[1].*channel, pixels[2].*channel};
  }

  PostEffectSingleton post;
  TerrainAreaEffectManager areas;
};

TEST_F(Fog, LiesOverWhatIsLockedUntilTheMapIsLeft) {
  const CustomDepthTexture* buffers = areas.TryCreateWorldCustomDepthTex(kMain);
  ASSERT_TRUE(buffers);
  EXPECT_FALSE(buffers->enabled());
  // A set bit means open. Bit 31 of the fourth word is 3 * 32 + 31 = 127, so of the 128 indices
  // only that one is not locked.
  areas.SetAreaStates(0, 0, 0, 1u << 31);
  // 200 and -1 lie outside the 128 bits, and telling their state must change nothing.
  areas.SetAreaState(200, false, false, false);
  areas.SetAreaState(-1, false, false, false);
  EXPECT_TRUE(areas.GetAreaIsLock(0) && areas.GetAreaIsLock(126));
  EXPECT_FALSE(areas.GetAreaIsLock(127) || areas.GetAreaIsLock(200));
  ASSERT_TRUE(runUntil([&] { return fog(); }));
  // Red is what is locked: the whole of the first pixel, half of the second (255 / 2 = 127), and
  // nothing where the area can't be locked.
  EXPECT_EQ(mask(&Color32::r), (std::vector{255, 127, 0}));
  EXPECT_TRUE(fog()->texNoise && fog()->texCloud && fog()->texGroud);
  EXPECT_TRUE(buffers->enabled());

  // Leaving the map must take the mask off the camera, drop the buffers and give back the textures
  // that were loaded for it.
  scene.UnloadCurrentScene();
  run(2);
  EXPECT_FALSE(fog() || areas.GetAreaIsLock(1));
  EXPECT_FALSE(buffers->enabled() || buffers->colorRT);
  EXPECT_FALSE(render.GetMainCamera()->object().get<MapMask>());
  EXPECT_EQ(Resource::GetMapGame2Resource().get(kTexture), 0);

  // And comes again, also when its areas are told while the map loads, and right after it was switched off.
  ASSERT_TRUE(go(1));
  run();
  areas.SetAreaStates(1, 0, 0, 0);
  ASSERT_TRUE(arrive() && runUntil([&] { return fog(); }));
  areas.Debug_EnableCustomDepth(false);
  ASSERT_TRUE(runUntil([&] { return fog(); }));
  areas.Debug_EnableCustomDepth(true);
  areas.SetAreaState(2, false, false, false);
  run(2);
  ASSERT_TRUE(fog());
  EXPECT_EQ(mask(&Color32::r), (std::vector{0, 127, 0}));

  // And when a script opens the effect that it has closed.
  post.RemovePostEffect(kMain, ePostEffectType::eMapMask);
  // Removed and added with no frame between them, so the new effect has to get its material
  // although the old one has only just gone.
  post.AddPostEffect(kMain, ePostEffectType::eMapMask);
  run();
  ASSERT_TRUE(fog());
  EXPECT_TRUE(fog()->GetMaterial());
}

TEST_F(Fog, VanishesAndPutsTheCameraBackAlsoWhenTwoAreasOpen) {
  areas.SetAreaStates(1, 0, 0, 0);
  ASSERT_TRUE(runUntil([&] { return fog(); }));
  const float far = render.GetMainCamera()->farPlane, usual = RenderConfig::CameraHeight;
  areas.SetAreaState(1, true, true, true);
  EXPECT_EQ(mask(&Color32::r), (std::vector{0, 127, 0}));
  // An area that opens moves from red to green, and green is what is still vanishing.
  EXPECT_EQ(mask(&Color32::g), (std::vector{255, 0, 0}));
  run(57);
  EXPECT_NEAR(RenderConfig::CameraHeight, usual + 4.2f, 0.1f);
  // 0.6 * 0.685^1.2 is about 0.381.
  EXPECT_NEAR(fog()->GetMaterial()->getVector("_VanishCoe").w, 0.6f * std::pow(0.685f, 1.2f), 0.01f);

  areas.SetAreaStates(1, 0, 0, 0);
  areas.SetAreaState(1, true, false, false);
  areas.SetAreaState(2, true, false, false);
  EXPECT_EQ(mask(&Color32::g), (std::vector{255, 127, 0})) << "two that open together vanish together";
  // The second opening comes while the camera is still lifted. It has to go on from that height:
  // ten frames later it is lower than here but still more than 3 above the usual.
  const float risen = RenderConfig::CameraHeight;
  run(10);
  EXPECT_TRUE(RenderConfig::CameraHeight < risen && RenderConfig::CameraHeight > usual + 3)
      << "and the camera sinks on";
  areas.SetAreaStates(3, 0, 0, 0);

  // As a script may set them meanwhile; and a story that begins now gives back the usual view.
  SoundSingleton sounds;
  // Taken while the camera is still away from its usual view, yet Restore() below must give the
  // usual far plane and not the one of this moment.
  GameStateBackup story;
  render.GetMainCamera()->farPlane = far + 50;
  RenderConfig::CameraLookAngle = 50;
  RenderConfig::CameraHeight += 1;
  areas.SetAreaState(2, true, false, true);
  run(185);
  // Only the lift is taken back, so the 1 that was added on the way stays. The angle and far plane
  // set meanwhile stay as well.
  EXPECT_NEAR(RenderConfig::CameraHeight, usual + 1, 0.001f);
  EXPECT_EQ(RenderConfig::CameraLookAngle, 50);
  EXPECT_EQ(render.GetMainCamera()->farPlane, far + 50);
  story.Restore();
  EXPECT_EQ(render.GetMainCamera()->farPlane, far);
}

}  // namespace
}  // namespace client
