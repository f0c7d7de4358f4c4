// Journeys at random: what is there in the end is what a direct journey to the place shows.
#include <set>

#include "core/config/EngineQualitySet.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/object/find.h"
#include "tests/rounds.h"
#include "tests/scene/scene_world.h"

namespace client {
namespace {

class FreshMaps : public SceneWorld {
 protected:
  // Each has a house, from 10 to 12, and trees far away; the second has a wing that names the same roof.
  FreshMaps() {
    const auto grow = [](SceneCfg3D& file) {
      for (int i = 0; i < 3; ++i) addEntity(file, kModel, {200, 0, 8});
      file.m_staticInfoData->m_entityInfo[1].m_qualityLevel = 1;
      EventTriggerObject& inside = file.m_eventTriggerData->m_areas[0].m_objects.emplace_back();
      inside.m_modelIndex = 3;
      inside.m_visibleState = EventTriggerObject::kShownInside;
    };
    addMap(1, sample(grow));
    addMap(2, sample([&](SceneCfg3D& file) {
             grow(file);
             EventTriggerArea wing = file.m_eventTriggerData->m_areas[0];
             wing.m_area = {{{11, 10}, {14, 10}, {11, 12}, {14, 12}}};
             wing.m_left = 11, wing.m_right = 14;
             file.m_eventTriggerData->m_areas.push_back(wing);
             file.m_cameraBlendSkyboxData->m_angle = {40, 0, 0};
             file.m_cameraBlendSkyboxData->m_fFov = 50;
             file.m_renderData->m_bFog = true;
             file.m_renderData->m_fFogBegin = 7;
           }));
  }

  std::string look() const {
    std::multiset<std::string> there;
    for (SceneObject* node : scene.GetAllActiveObj())
      if (node->activeInHierarchy())
        there.insert(node->name() + " at " + std::to_string(int32_t(std::round(node->transform().position().x))));
    std::ostringstream out;
    for (const std::string& one : there) out << one << ", ";
    const RenderSettings& air = renderSettings();
    const Camera& camera = *render.GetMainCamera();
    out << (findActive("GrassModels") ? "grass" : "bare") << ", fog " << air.fog << " " << air.fogStart
        << ", lightmaps " << air.lightmaps.size() << ", camera " << camera.fieldOfView << " "
        << std::round(camera.transform().euler().x);
    return out.str();
  }
};

TEST_F(FreshMaps, ShowWhatADirectJourneyShows) {
  const RenderSettings air = renderSettings();
  forRounds(60, [&](Round& round) {
    int32_t map = 1, level = 2;
    Vec3 eye, player;
    const auto settle = [&] {
      ASSERT_TRUE(arrive());
      lookAt(eye);
      scene.SetFocus(player.x, player.y, player.z);
      run(20);
    };
    const auto setLevel = [&](int32_t to) {
      EngineQualitySet::setQLevel(level = to);
      scene.OnEngineQualityLevelChange(to);
    };
    const auto look = [&] { lookAt(eye = round.oneOf<Vec3>({{8, 0, 8}, {200, 0, 8}, {500, 0, 500}})); };
    const auto walk = [&] {
      player = round.oneOf<Vec3>({{9, 0, 11}, {10.5f, 0, 11}, {11.5f, 0, 11}, {13, 0, 11}});
      scene.SetFocus(player.x, player.y, player.z);
    };
    const auto travel = [&](int32_t to) {
      if (go(to)) map = to;
    };
    setLevel(2), travel(1), look(), walk();
    for (int32_t left = 2 + round.below(12); left > 0; --left)
      round.step({{"to the first", [&] { travel(1); }},
                  {"to the second", [&] { travel(2); }},
                  {"arrive", [&] { arrive(); }},
                  {"look", look},
                  {"walk", walk},
                  {"a frame", [&] { run(); }},
                  {"some frames", [&] { run(9); }},
                  {"quality", [&] { setLevel(round.below(3)); }}});
    settle();
    const std::string shown = this->look();
    scene.UnloadCurrentScene();
    run(2);
    ASSERT_TRUE(go(map));
    settle();
    EXPECT_EQ(shown, this->look()) << "map " << map << ", quality " << level;
    scene.UnloadCurrentScene();
    run(2);
  });
  renderSettings() = air;
}

}  // namespace
}  // namespace client
