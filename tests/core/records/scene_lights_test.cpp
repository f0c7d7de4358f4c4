/*
 * Follows five lights through four shared slots and checks which light each slot shows after
 * lights are set and removed. The slots are static, so the test takes its lights out again at the
 * end.
 */
#include <gtest/gtest.h>

#include "core/records/SCENE_LIGHT_GLOBAL_DATA.h"
#include "platform/base/number.h"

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
  // x differs by 5, which 3 + 2 reaches and 3 + 1.9 does not; the 10 in y does not count.
  EXPECT_EQ(&Lights::FindLightData(Vec3(105, 10, 0), 2), lights[1].get());
  EXPECT_EQ(Lights::FindLightData(Vec3(105, 0, 0), 1.9f)._pos.w, 0);
  // The others stay where they are; the slot of one that goes is given to the newest who had none.
  const auto slots = [&] {
    std::string text;
    for (const auto& light : Lights::s_lights) text += toText(std::ranges::find(lights, light) - lights.begin());
    return text;
  };
  EXPECT_EQ(slots(), "4123");
  Lights::RemoveData(lights[0]);
  EXPECT_EQ(slots(), "4123");
  Lights::RemoveData(lights[2]);
  // No light waits for a slot now, so slot 2 stays empty.
  EXPECT_EQ(slots(), "4153") << "5 is none";
  // The slots are taken in turn: after 0, 1, 2, 3, 0 comes 1.
  EXPECT_EQ(Lights::SetData(lights[0]), 1);
  EXPECT_EQ(slots(), "4013") << "1 had to go, and lights again";
  Lights::SetData(lights[2]);
  EXPECT_EQ(slots(), "4023");
  Lights::RemoveData(lights[3]);
  EXPECT_EQ(slots(), "4021");
  for (const auto& light : lights) {
    EXPECT_TRUE(Lights::s_bUse);
    Lights::RemoveData(light);
  }
  EXPECT_FALSE(Lights::s_bUse);
  EXPECT_EQ(Lights::s_lights[0], SCENE_LIGHT_DATA::Empty());
}
