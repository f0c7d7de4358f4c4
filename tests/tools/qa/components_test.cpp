#include "platform/lua/collections.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "tests/engine/scripts.h"
#include "tools/qa/TestComponents.h"

using namespace client;

TEST_F(Scripts, ReadAndWriteTheValuesOfATemplate) {
  start();
  SceneObject& door = *SceneObject::make("door");
  MonoParams& params = door.add<MonoParams>();
  params.p_int = 7;
  params.p_go = &door;
  params.p_floats = {0.5f, 2};
  run("function use(p) note(p.p_int, p.p_floats[2]) p.p_string, p.p_ints, p.p_uobj = 'open', {4, 5}, p.p_go end");
  host.lua()->globals().call("use", &params);
  EXPECT_EQ(notes(), "7 2");
  EXPECT_EQ(params.p_uobj.get(), &door);
  EXPECT_EQ(params.p_string, "open");
  EXPECT_EQ(params.p_ints, (std::vector{4, 5}));
  destroyNow(&door);
}

TEST_F(Scripts, TheirCollectionsAreCounted) {
  start();
  run("collectgarbage()");
  const int64_t before = luaCollections();
  run("for i = 1, 3 do collectgarbage() end");
  EXPECT_EQ(luaCollections(), before + 3);
}
