#include <gtest/gtest.h>

#include "core/records/SCENE_LIGHT_GLOBAL_DATA.h"

using namespace client;

TEST(SceneLights, ShowTheLastFour) {
  using Lights = SCENE_LIGHT_GLOBAL_DATA;
  std::vector<Lights::Light> lights;
  for (int i = 0; i < 5; ++i) {
    lights.push_back(std::make_shared<SCENE_LIGHT_DATA>());
    lights[size_t(i)]->_worldPos = Vec3(float(i) * 100, 0, 0);
    lights[size_t(i)]->_pos = Vec4(float(i) * 100, 0, 0, 3);
    EXPECT_EQ(Lights::SetData(lights[size_t(i)]), i % 4);
  }
  EXPECT_EQ(Lights::s_lights[0], lights[4]);
  EXPECT_EQ(&Lights::FindLightData(Vec3(105, 10, 0), 2), lights[1].get());
  EXPECT_EQ(Lights::FindLightData(Vec3(105, 0, 0), 1.9f)._pos.w, 0);
  // The slot of one that goes is given to the newest who had none; the next one takes that of the oldest.
  const auto shown = [&](size_t i) { return std::ranges::count(Lights::s_lights, lights[i]) == 1; };
  Lights::RemoveData(lights[3]);
  EXPECT_TRUE(shown(0) && shown(1) && shown(2) && shown(4));
  Lights::SetData(lights[3]);
  EXPECT_TRUE(!shown(0) && shown(1) && shown(2) && shown(3) && shown(4));
  for (const auto& light : lights) {
    EXPECT_TRUE(Lights::s_bUse);
    Lights::RemoveData(light);
  }
  EXPECT_FALSE(Lights::s_bUse);
  EXPECT_EQ(Lights::s_lights[0], SCENE_LIGHT_DATA::Empty());
}
