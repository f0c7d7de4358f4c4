/*
 * Checks how few draws the drop items, blob shadows, combined images and flying numbers take, and
 * which of them an id or a ray finds. A test fills a batch, calls Update or PrepareRender so that
 * the renderers follow, and counts the active ones by the beginning of their names.
 * FreshQuadsAreDrawnAlike instead keeps its own record of what random quads were told, rebuilds
 * the survivors from it in an emptied factory, and compares the two pictures as text.
 */
#include "components/animation/AnimationClipData.h"
#include "core/config/DataConfig.h"
#include "objects/Classes.h"
#include "objects/FloatStringEffectManager.h"
#include "objects/UIObjectFactory.h"
#include "objects/drops/DPBackground.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/object/find.h"
#include "platform/registry/invoke.h"
#include "shelf/objects/UICombineObjectList.h"
#include "tests/allocations.h"
#include "tests/objects/object_world.h"
#include "tests/objects/quads/drawn_quads.h"
#include "tests/rounds.h"

namespace client {
namespace {

class Batches : public ObjectWorld {
 protected:
  Batches() : ObjectWorld(Empty()) {}

  // Each is one draw.
  static int drawn(std::string_view name) {
    // Each comparison adds 0 or 1, so the sum is the number of active renderers with such a name.
    int count = 0;
    for (MeshRenderer* one : findActiveComponents<MeshRenderer>()) count += one->object().name().starts_with(name);
    return count;
  }
  const Ref<Material> material = create<Material>(&Shader::error());
};

TEST_F(Batches, DropItemsFillGroupsOfAHundredAndUseFreedSlotsAgain) {
  DPBackground drops(*create<Mesh>(), *material);
  // 101 items are one more than a group holds, hence two draws. The ids run from 0 in order, so
  // here an item's id is its slot's index as well.
  for (int32_t id = 0; id < 101; ++id) drops.CreateItem(id);
  drops.Update();
  EXPECT_EQ(drawn("MergePool"), 2);

  DPItem& released = *drops.Find(7);
  released.Release();
  EXPECT_THROW(released.Release(), Error);
  drops.Find(3)->Release();
  // Slots come back in the order in which they were freed: 7 went first and is taken first, then
  // 3.
  EXPECT_EQ(drops.CreateItem(200).Index(), 7);
  EXPECT_EQ(drops.CreateItem(201).Index(), 3);

  // The reference is read after the next CreateItem, so a new item must not move those that are
  // there. The second item with id 100 takes the id over and leaves the earlier one with -1.
  const DPItem& earlier = *drops.Find(100);
  drops.CreateItem(100);
  EXPECT_EQ(earlier.ID(), -1) << "nobody could release it any more";
}

TEST_F(Batches, ARayFindsTheDropItemThatItPasses) {
  Mesh& coin = *create<Mesh>();
  // The coin is 0.4 wide around its own x, so the items at x 3 and 4 span 2.8 to 3.2 and 3.8 to
  // 4.2, and a ray at 3.5 meets neither.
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
    // 0 stands for no hit, so no item in this test may have the id 0.
    return picks.m_result ? picks.m_result->_oCustom.shared<DPItem>()->ID() : 0;
  };
  EXPECT_EQ(picked({4.1f, 0.2f, 0}), 6);
  EXPECT_EQ(picked({3.5f, 0.2f, 0}), 0) << "between them";
  // Items 6 and 7 overlap between x 4.0 and 4.2, where both of the next rays run. At 4.05 the
  // middle of 6 is 0.05 away and that of 7 is 0.15; at 4.15 it is the other way round.
  drops.CreateItem(7).SetPosition({4.2f, 0, 9});
  EXPECT_EQ(picked({4.05f, 0.2f, 0}), 6);
  EXPECT_EQ(picked({4.15f, 0.2f, 0}), 7) << "the nearer one of a heap";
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
  // The blobs have been drawn once by now; moving all 200 and preparing them again must allocate
  // nothing.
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
  // At quality 1 the first blob gets 100'000'000; at quality 2 none is made and -1 comes back.
  // RemoveObject is then called with that -1 too and has to bear it.
  for (const auto& [quality, id] : {std::pair(1, 100'000'000), std::pair(2, -1)}) {
    objects.OnEngineQualityLevelChange(quality);
    EXPECT_EQ(factory.CreateCombineObject(eCT_Shadow, Vec4(1)), id) << "the best quality has no blobs";
    factory.RemoveObject(id);
  }
  // A type without a list gives -1. Images can be made only after AddCombineObject, and a second
  // list for the same type is refused.
  EXPECT_EQ(factory.CreateCombineObject(eCT_ImageTrans, Vec4(1)), -1);
  auto images = std::make_unique<UICombineObjectList>(eCT_ImageTrans);
  images->SetTexture(material.get());
  EXPECT_TRUE(factory.AddCombineObject(std::move(images)));
  EXPECT_FALSE(factory.AddCombineObject(std::make_unique<UICombineObjectList>(eCT_ImageTrans)));
  // 161 quads need three draws, so one draw holds at most 80 of them: with 81, two would do.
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
  // Hiding the type touches only the object made with false; the UI one is still drawn.
  factory.SetVisibleByType(eCT_Object, false);
  EXPECT_EQ(drawn("ui_quad_object"), 1);
  factory.RemoveObject(400'000'000);
  for (const int32_t id : {0, -1, 100'000'000, 200'000'010, 400'000'000, 500'000'000})
    EXPECT_FALSE(factory.SetRGBA(id, Vec4(1))) << id;
  for (const int32_t id : {200'000'009, 400'000'001}) EXPECT_TRUE(factory.SetRGBA(id, Vec4(1))) << id;
  if (!findClass("UIObjectFactory")) registerObjectClasses();
  // Only this factory has handed out 400'000'001, so the true shows that Inst leads to the factory
  // made above.
  EXPECT_EQ(access(accessStatic("UIObjectFactory", "Inst"), "SetVertex", {400'000'001, 0.5, 0.5, 1, 1}), Value(true));
  EXPECT_EQ(factory.CreateObject(&Texture2D::white()), 400'000'000);
}

// Whatever was done to the quads of a type: those that are left are drawn as if there had been no others.
TEST_F(Batches, FreshQuadsAreDrawnAlike) {
  using enum eCombineType;
  addFile(DataConfig::s_FootShadowID, eResType::eTex, fileOf(Texture2D::white()));
  loadTable();
  const bool wasEditor = std::exchange(GlobalConfig::s_IsDisplayEditor, true);  // blobs need no map
  // What the factory was told about one quad. An untouched quad is replayed from a default
  // CombinePlaneInfo, so those defaults have to agree with what a new quad shows.
  struct Quad {
    int32_t id;
    eCombineType type;
    bool isUI, isShown = true;
    CombinePlaneInfo is = {};
  };
  UIObjectFactory factory;
  const auto create = [&](eCombineType type, bool isUI) {
    const auto addImages = [&] {
      auto images = std::make_unique<UICombineObjectList>(type);
      images->SetTexture(material.get());
      factory.AddCombineObject(std::move(images));
    };
    if (type == eCT_Object) return factory.CreateObject(&Texture2D::white(), isUI);
    if (type == eCT_Shadow) return factory.CreateShadow(Vec4(0));
    if (!factory.GetCombineObject(type)) addImages();
    return factory.CreateCombineObject(type, Vec4(0));
  };
  const auto drawnNow = [&] {
    factory.PrepareRender();
    // Blobs are sorted because their order among themselves does not count; for the other quads it
    // does. The word between the groups keeps a quad in the wrong batch from comparing equal.
    std::vector<std::string> blobs = drawnQuads("BottomShadow"), all = drawnQuads("ScreenCombine");
    std::ranges::sort(blobs);
    for (const std::vector<std::string>& more : {blobs, drawnQuads("ui_quad")}) {
      all.push_back("and");
      all.insert(all.end(), more.begin(), more.end());
    }
    return all;
  };
  forRounds(60, [&](Round& round) {
    factory.UnInitSingleton();
    std::vector<Quad> quads;
    std::map<eCombineType, bool> shown;
    for (int32_t left = round.below(30); left > 0; --left) {
      const auto type = round.oneOf<eCombineType>({eCT_Shadow, eCT_ImageTrans, eCT_Object});
      const auto v = float(round.below(9));
      // This pointer goes stale once quads grows or shrinks, hence the continue after push_back.
      Quad* one = quads.empty() ? nullptr : &quads[size_t(round.below(int32_t(quads.size())))];
      if (!one || round.below(4) == 0) {
        const bool isUI = round.maybe();
        round.note("new of type " + toText(int32_t(type)));
        quads.push_back({create(type, isUI), type, isUI});
        continue;
      }
      round.step({
          {"vertex", [&] { factory.SetVertex(one->id, one->is.vertex = {v, 1, 2, 3}); }},
          {"place", [&] { factory.SetOffsetXY(one->id, {v, 4}), one->is.SetOffsetXY({v, 4}); }},
          {"size", [&] { factory.SetScaleXY(one->id, {v, 5}), one->is.SetScaleXY({v, 5}); }},
          {"texture", [&] { factory.SetUV(one->id, one->is.uv = {v, 0, 1, 1}); }},
          {"colour", [&] { factory.SetRGBA(one->id, one->is.color = {v, 0, 1, 1}); }},
          {"hide or show one",
           [&] {
             if (one->type == eCT_Object) factory.SetVisibleById(one->id, one->isShown = round.maybe());
           }},
          {"hide or show all of type",
           [&] {
             round.note(toText(int32_t(type)));
             factory.SetVisibleByType(type, shown[type] = round.maybe());
             // Objects have a flag each, and those of the UI are not touched. For the other types
             // the entry in shown covers present and later quads.
             for (Quad& each : quads)
               if (type == eCT_Object && each.type == type && !each.isUI) each.isShown = shown[type];
           }},
          {"remove",
           [&] {
             factory.RemoveObject(one->id);
             quads.erase(quads.begin() + (one - quads.data()));
           }},
          {"end all of a type",
           [&] {
             if (type == eCT_Object) return;
             factory.DestroyByType(type);
             std::erase_if(quads, [&](const Quad& each) { return each.type == type; });
           }},
          {"another quality", [&] { factory.ReleaseUnusedShadows(); }},
          {"a picture", [&] { run(), factory.PrepareRender(); }},
      });
    }
    run(3);
    const std::vector<std::string> before = drawnNow();
    factory.UnInitSingleton();
    for (Quad& one : quads) {
      one.id = create(one.type, one.isUI);
      // The rebuilding calls neither SetOffsetXY nor SetScaleXY, so the vertex has to hold place
      // and size by itself.
      factory.SetVertex(one.id, one.is.vertex);
      factory.SetUV(one.id, one.is.uv);
      factory.SetRGBA(one.id, one.is.color);
      if (one.type == eCT_Object) factory.SetVisibleById(one.id, one.isShown);
    }
    for (const auto& [type, isShown] : shown)
      if (type != eCT_Object) factory.SetVisibleByType(type, isShown);
    run(3);
    EXPECT_EQ(before, drawnNow());
  });
  GlobalConfig::s_IsDisplayEditor = wasEditor;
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
  // 130 are played but only 121 fly. With four digits each they make 484 quads, which at 80 a draw
  // need seven.
  for (int i = 0; i < 130; ++i) numbers.Play(std::vector{1, 1, 1, 1}, clip, eye.position() + eye.forward() * 9.0f);
  numbers.PrepareRender();
  EXPECT_EQ(numbers.GetFloatStringCount(), 121);
  EXPECT_EQ(drawn("ScreenCombineTransSprite"), 7);
  EXPECT_EQ(allocationsOf([&] { numbers.PrepareRender(); }), 0);

  // Thirty frames outlast the clip's 0.2 seconds. The first PrepareRender afterwards clears the
  // draws but still counts the numbers, and the second drops them, so both calls are needed.
  run(30);
  numbers.PrepareRender();
  EXPECT_EQ(drawn("ScreenCombineTransSprite"), 0);
  EXPECT_EQ(numbers.GetFloatStringCount(), 121) << "they count for a frame more";
  numbers.PrepareRender();
  EXPECT_EQ(numbers.GetFloatStringCount(), 0);
}

}  // namespace
}  // namespace client
