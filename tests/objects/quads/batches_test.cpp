#include "effects/animation/AnimationClipData.h"
#include "objects/FloatStringEffectManager.h"
#include "objects/drops/DPBackground.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/object/find.h"
#include "tests/objects/object_world.h"

namespace client {
namespace {

class Batches : public ObjectWorld {
 protected:
  // Each is one draw.
  static int drawn(std::string_view name) {
    int count = 0;
    for (MeshRenderer* one : findActiveComponents<MeshRenderer>())
      count += one->object().name().starts_with(name);
    return count;
  }
  const Ref<Material> material = create<Material>(&Shader::error());
};

TEST_F(Batches, DropItemsFillGroupsOfAHundredAndUseFreedSlotsAgain) {
  DPBackground drops(*create<Mesh>(), *material);
  for (int32_t id = 0; id < 101; ++id) drops.CreateItem(id);
  drops.Update();
  EXPECT_EQ(drawn("MergePool"), 2);

  DPItem& released = *drops.Find(7);
  released.Release();
  EXPECT_THROW(released.Release(), Error);
  drops.Find(3)->Release();
  EXPECT_EQ(drops.CreateItem(200).Index(), 7);
  EXPECT_EQ(drops.CreateItem(201).Index(), 3);

  drops.CreateItem(100);  // once more: the earlier one must go
  drops.Find(100)->Release();
  drops.Update();
  EXPECT_EQ(drawn("MergePool"), 1);
}

TEST_F(Batches, AFullSkyOfNumbersTakesSevenDraws) {
  FloatStringEffectManager numbers;
  numbers.SetUIAtlas(std::vector<AtlasInfo>{{1, {8, 8}, {0, 0, 1, 1}}}, material.get());
  const auto clip = std::make_shared<AnimationClipData>();
  clip->_curves = {{._propertyName = "m_LocalPosition.y", ._keyFrame = {{0, 0}, {0.2f, 0.1f}}}};
  const Transform& eye = render.GetMainCamera()->transform();
  for (int i = 0; i < 130; ++i) numbers.Play(std::vector{1, 1, 1, 1}, clip, eye.position() + eye.forward() * 9.0f);
  numbers.PrepareRender();
  EXPECT_EQ(numbers.GetFloatStringCount(), 121);
  EXPECT_EQ(drawn("ScreenCombineTransSprite"), 7);

  run(30);
  numbers.PrepareRender();
  EXPECT_EQ(numbers.GetFloatStringCount(), 0);
  EXPECT_EQ(drawn("ScreenCombineTransSprite"), 0);
}

}  // namespace
}  // namespace client
