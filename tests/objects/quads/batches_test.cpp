#include "components/animation/AnimationClipData.h"
#include "core/config/DataConfig.h"
#include "objects/FloatStringEffectManager.h"
#include "objects/UIObjectFactory.h"
#include "objects/drops/DPBackground.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/object/find.h"
#include "shelf/objects/UICombineObjectList.h"
#include "tests/allocations.h"
#include "tests/objects/object_world.h"

namespace client {
namespace {

class Batches : public ObjectWorld {
 protected:
  Batches() : ObjectWorld(Empty()) {}

  // Each is one draw.
  static int drawn(std::string_view name) {
    int count = 0;
    for (MeshRenderer* one : findActiveComponents<MeshRenderer>()) count += one->object().name().starts_with(name);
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

TEST_F(Batches, ARayFindsTheDropItemThatItPasses) {
  Mesh& coin = *create<Mesh>();
  coin.setPositions({{-0.2f, 0, 0}, {0.2f, 0, 0}, {0, 0.4f, 0}});
  coin.setTriangles(std::vector{0, 1, 2});
  coin.recalculateBounds();
  DPBackground drops(coin, *material);
  drops.CreateItem(5).SetPosition({3, 0, 9});
  drops.CreateItem(6).SetPosition({4, 0, 9});
  const auto picked = [&](Vec3 from) {
    PickResultCollection picks;
    picks.Reset(kMain, {from, {0, 0, 1}});
    drops.AddPickResults(picks);
    return picks.m_result ? picks.m_result->_oCustom.shared<DPItem>()->ID() : 0;
  };
  EXPECT_EQ(picked({4.1f, 0.2f, 0}), 6);
  EXPECT_EQ(picked({3.5f, 0.2f, 0}), 0) << "between them";
  EXPECT_EQ(picked({3, 0.2f, 10}), 0) << "behind the eye";
  EXPECT_EQ(picked({0, 0, -5}), 0) << "free slots lie at the origin";
}

TEST_F(Batches, TwoHundredBlobsTakeOneDraw) {
  addFile(DataConfig::s_FootShadowID, eResType::eTex, fileOf(Texture2D::white()));
  loadTable();
  const bool wasEditor = std::exchange(GlobalConfig::s_IsDisplayEditor, true);  // it needs no map
  UIObjectFactory factory;
  std::vector<int32_t> blobs;
  for (int i = 0; i < 200; ++i) blobs.push_back(factory.CreateShadow({i, 0, 1, 1}));
  EXPECT_EQ(blobs[0], 100'000'000);
  EXPECT_TRUE(runUntil([&] { return factory.PrepareRender(), drawn("BottomShadowObject") == 1; }));
  EXPECT_EQ(allocationsOf([&] {
              for (const int32_t blob : blobs) factory.SetVertex(blob, {1, 2, 1, 1});
              factory.PrepareRender();
            }),
            0);
  GlobalConfig::s_IsDisplayEditor = wasEditor;
}

TEST_F(Batches, TheFactoryFindsEachQuadByItsId) {
  using enum eCombineType;
  UIObjectFactory factory;
  EXPECT_EQ(factory.CreateCombineObject(eCT_ImageTrans, Vec4(1)), -1);
  auto images = std::make_unique<UICombineObjectList>(eCT_ImageTrans);
  images->SetTexture(material.get());
  EXPECT_TRUE(factory.AddCombineObject(std::move(images)));
  EXPECT_FALSE(factory.AddCombineObject(std::make_unique<UICombineObjectList>(eCT_ImageTrans)));
  for (int i = 0; i < 161; ++i) ASSERT_EQ(factory.CreateCombineObject(eCT_ImageTrans, Vec4(1)), 200'000'000 + i);
  factory.PrepareRender();
  EXPECT_EQ(drawn("ScreenCombineTransSprite"), 3);

  for (int i = 10; i < 161; ++i) factory.RemoveObject(200'000'000 + i);
  const auto busy = livingObjects();
  for (int frame = 0; frame < 1000; ++frame) factory.PrepareRender();
  EXPECT_EQ(drawn("ScreenCombineTransSprite"), 1);
  EXPECT_LT(livingObjects(), busy) << "idle draws are given up";

  EXPECT_EQ(factory.CreateObject(&Texture2D::white(), false), 400'000'000);
  EXPECT_EQ(factory.CreateObject(&Texture2D::white(), true), 400'000'001);
  factory.SetVisibleByType(eCT_Object, false);
  EXPECT_EQ(drawn("ui_quad_object"), 1);
  factory.RemoveObject(400'000'000);
  for (const int32_t id : {0, -1, 100'000'000, 200'000'010, 400'000'000, 500'000'000})
    EXPECT_FALSE(factory.SetRGBA(id, Vec4(1))) << id;
  for (const int32_t id : {200'000'009, 400'000'001}) EXPECT_TRUE(factory.SetRGBA(id, Vec4(1))) << id;
  EXPECT_EQ(factory.CreateObject(&Texture2D::white()), 400'000'000);
}

TEST_F(Batches, AFullSkyOfNumbersTakesSevenDraws) {
  FloatStringEffectManager numbers;
  const Ref<Texture2D> digits = create<Texture2D>(8, 8);
  material->setShader(Shader::find("Unlit/Transparent Colored"));
  material->setMainTexture(digits.get());
  numbers.SetUIAtlas(std::vector<AtlasInfo>{{1, {8, 8}, {0, 0, 1, 1}}}, material.get(), eCombineType::eCT_ImageTrans);
  EXPECT_EQ(digits->filterMode(), FilterMode::Point) << "or one shows the edges of its neighbours";
  const auto clip = std::make_shared<AnimationClipData>();
  clip->_curves = {{._propertyName = "m_LocalPosition.y", ._keyFrame = {{0, 0}, {0.2f, 0.1f}}}};
  const Transform& eye = render.GetMainCamera()->transform();
  for (int i = 0; i < 130; ++i) numbers.Play(std::vector{1, 1, 1, 1}, clip, eye.position() + eye.forward() * 9.0f);
  numbers.PrepareRender();
  EXPECT_EQ(numbers.GetFloatStringCount(), 121);
  EXPECT_EQ(drawn("ScreenCombineTransSprite"), 7);
  EXPECT_EQ(allocationsOf([&] { numbers.PrepareRender(); }), 0);

  run(30);
  numbers.PrepareRender();
  EXPECT_EQ(numbers.GetFloatStringCount(), 0);
  EXPECT_EQ(drawn("ScreenCombineTransSprite"), 0);
}

}  // namespace
}  // namespace client
