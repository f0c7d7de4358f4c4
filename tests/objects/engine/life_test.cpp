// Loading, sleeping, reviving and ending.
#include "components/GameObjectOption.h"
#include "components/fx/Spawners.h"
#include "core/config/ShaderIds.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "objects/engine/StaticObject.h"
#include "shelf/objects/CameraEffect.h"
#include "tests/objects/object_world.h"

namespace client {
namespace {

using EngineObjects = ObjectWorld;

// Goes through the option without a check, so the object must have its node already.
Renderer& rendererOf(const ObjectWrapper& object) { return *object.GetOption()->op()._render; }

TEST_F(EngineObjects, WhatIsSetWhileLoadingCountsOnceItIsThere) {
  int told = 0;
  DynamicObject& model = make(kModel, {1, 0, 2}, [&](EngineObject& object, uint32_t, const Value&) {
    EXPECT_TRUE(object.IsInited());
    ++told;
  });
  // The setters from here on run before the node is there. Their values have to be kept by the
  // object and applied when the resource arrives.
  model.SetHeightOffset(0.5f);
  model.SetScaleXYZ(2, 2, 2);
  model.SetLogicSizeXYZ(1, 3, 1);
  model.SetRot(90);
  model.SetVecColor(0.5f, 0.25f, 0.5f);
  model.SetVecColorScale(2, 1, 1, 1);
  model.ForceSetAlpha(0.5f);
  model.SetSortingOrder(4);
  model.SetShield(true);
  ASSERT_TRUE(runUntil([&] { return told > 0; }));
  // Three more frames would show a ready callback that is called again.
  run(3);

  EXPECT_EQ(told, 1);
  const Transform& node = model.GetObject()->transform();
  // The height offset is added to y, so 0 becomes 0.5. The scale below is the product of both
  // sizes: 2 * 3 = 6 in y.
  EXPECT_EQ(node.position(), Vec3(1, 0.5f, 2));
  EXPECT_EQ(node.localScale(), Vec3(2, 6, 2));
  EXPECT_EQ(node.localEuler(), Vec3(0, 90, 0));
  // The first argument of SetVecColorScale multiplies the whole colour: 0.5, 0.25 and 0.5 times 2.
  // The alpha of 0.5 comes from ForceSetAlpha and is not scaled.
  EXPECT_EQ(rendererOf(model).sharedMaterial()->color(), (Color{1, 0.5f, 1, 0.5f}));
  EXPECT_EQ(rendererOf(model).sortingOrder, 4);
  EXPECT_FALSE(model.IsShowing());
  model.SetShield(false);
  EXPECT_TRUE(model.IsShowing());
  EXPECT_EQ(model.GetBone(eBoneName::eHead)->name(), "v_head");
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(EngineObjects, AFrameTakesOnlyItsShare) {
  // Brings the resource in beforehand, so that the frame below is spent on making objects and not
  // on loading.
  makeReady(kEffect);
  std::vector<DynamicObject*> all;
  for (int i = 0; i < 10; ++i) all.push_back(&make(kEffect));
  all.back()->SetImportObjectWrapper(true);
  run();
  // A frame serves three waiting objects. The marked one, though last in line, comes on top of
  // them and is the only one that is also inited by then.
  EXPECT_EQ(std::ranges::count_if(all, [](auto* one) { return one->GetRes() != nullptr; }), 3 + 1);
  EXPECT_EQ(std::ranges::count_if(all, &DynamicObject::IsInited), 1);
  EXPECT_TRUE(runUntil([&] { return std::ranges::all_of(all, &DynamicObject::IsInited); }));
}

TEST_F(EngineObjects, TheNextOwnerFindsNothingOfTheLast) {
  for (const int32_t resId : {kModel, kEffect}) {
    DynamicObject& first = makeReady(resId);
    // A Ref tests false once its object is destroyed, which is how this and later tests tell a
    // cached node from a lost one.
    const Ref<SceneObject> node = first.GetObject(), carrier = SceneObject::make("carrier");
    const Shader* shader = &rendererOf(first).sharedMaterial()->shader();
    const Color color = rendererOf(first).sharedMaterial()->color();
    int left = 0, arrived = 0;
    first.AddDestroyNotify([&](EngineObject&) { ++left; });
    first.SetListener([&](Vec3, int32_t, const Value&) { ++arrived; }, {}, {});
    // This walk is cut off by the removal. Its arrival must not be told later, when the node
    // belongs to somebody else, so arrived stays 0.
    first.MoveTo(0.5f, 0, 6);
    first.SetParent(carrier.get());
    first.SetHeightOffset(2);
    first.SetVecColor(1, 0, 0);
    first.ForceSetAlpha(0.5f);
    first.SetCastOutline(true, Color::white(), Color::white(), 2);
    first.SetCastGray(true);
    first.SetSortingOrder(9);
    first.setPickWeight(99);
    first.setUpdateScale(3);
    first.SetNeedShow(false);
    const uint32_t handle = first.GetObjectHandle();
    remove(first, true);
    // The carrier ends after the removal. The node outlives it only if it was taken off its parent
    // on the way into the cache.
    destroyNow(carrier);
    ASSERT_TRUE(node && !node->active());

    int told = 0;
    DynamicObject& second = make(resId, {5, 0, 5}, [&](EngineObject&, uint32_t, const Value&) { ++told; });
    // The old handle must lead nowhere, although the node behind it is about to be used again.
    EXPECT_EQ(objects._GetObject(handle, false), nullptr);
    run();
    EXPECT_EQ(told, 1);
    run(20);
    // Proves that the node was really revived. With a fresh one the checks below would say nothing
    // about leftovers.
    ASSERT_EQ(second.GetObject(), node.get());
    EXPECT_TRUE(node->activeInHierarchy() && second.IsShowing());
    EXPECT_EQ(node->transform().position(), Vec3(5, 0, 5));
    EXPECT_EQ(&rendererOf(second).sharedMaterial()->shader(), shader);
    EXPECT_EQ(rendererOf(second).sharedMaterial()->color(), color);
    EXPECT_EQ(rendererOf(second).grey, 0);
    EXPECT_EQ(rendererOf(second).sortingOrder, 0);
    EXPECT_EQ(second.PickWeight(), 20);
    if (const auto* particles = node->get<ParticleSystem>()) EXPECT_EQ(particles->main.simulationSpeed, 1);
    remove(second, false);
    // The notification belonged to the first owner: it ran at his end and not again at the end of
    // the second.
    EXPECT_EQ(left, 1);
    EXPECT_EQ(arrived, 0);
  }
}

TEST_F(EngineObjects, AnEffectsSpeedIsAlsoThatOfTheTemplatesWithin) {
  DynamicObject& effect = makeReady(kEffect);
  SceneObject& part = *SceneObject::make("part");
  auto& option = part.add<GameObjectOption>();
  auto& particles = *(option.op()._particle = &part.add<ParticleSystem>());
  // The part's own speed is a factor of its own: a scale of 3 gives 6.
  particles.main.simulationSpeed = 2;  // its own
  effect.GetOption()->_nextOri = {&option};
  // The 0 in the middle matters: afterwards the speed must be 2 again, so it has to come from the
  // remembered value and not from the current one, which would stay 0.
  for (const float speed : {3, 0, 1}) {
    effect.setUpdateScale(speed);
    EXPECT_EQ(particles.main.simulationSpeed, 2 * speed);
  }
}

TEST_F(EngineObjects, AnEffectWhosePartsEndByThemselvesIsWholeTheNextTime) {
  for (const bool ended : {false, true}) {
    DynamicObject& effect = makeReady(kEffect);
    const Ref<SceneObject> node = effect.GetObject();
    SceneObject& spark = child(*node, "spark");
    effect.GetOption()->CheckChild("spark")->_render = &spark.add<MeshRenderer>();
    // The 20 frames below last a third of a second: longer than 0.1, so the spark is gone in one
    // pass, and shorter than 9, so it is still there in the other.
    spark.add<OnTimeDestroy>().v_DestroyTime = ended ? 0.1f : 9;
    run(20);
    remove(effect, true);
    run();
    // In both cases the node is destroyed and not cached, since its next owner might get it
    // without the spark.
    EXPECT_FALSE(node) << ended;
  }
}

TEST_F(EngineObjects, TheCacheGivesTheNewestAndDropsTheOldestOfOthers) {
  // The threshold is global, so it is raised just while setcacheMax runs and put back at once.
  const float threshold = std::exchange(GlobalConfig::s_MemorySizeThreshold, 1e9f);
  ObjectFactory& factory = *objects.GetObjectFactory(eObjectType::eModelObject);
  factory.setcacheMax(2);
  GlobalConfig::s_MemorySizeThreshold = threshold;
  const auto asModel = [&](int32_t resId) -> ObjectWrapper& {
    ObjectBaseInfo* info = _CreateCommonBaseInfo(resId, kMain, true, {}, 0);
    // The type is changed by hand so that effects, too, go to the factory whose cache is limited
    // here.
    info->m_eObjectType = eObjectType::eModelObject;
    ObjectWrapper& object = *objects._GetObject(objects._CreateBaseObject({}, info), false);
    EXPECT_TRUE(runUntil([&] { return object.IsInited(); }));
    return object;
  };
  ObjectWrapper &a = asModel(kModel), &b = asModel(kModel), &early = asModel(kEffect), &late = asModel(kEffect);
  const Ref<SceneObject> older = a.GetObject(), newer = b.GetObject(), refused = early.GetObject();
  for (const ObjectWrapper* one : {&a, &b, &early}) remove(*one, true);
  run();
  // Two nodes of kModel fill the cache, so the effect that comes third is destroyed instead of
  // pushing one of them out.
  EXPECT_TRUE(older && newer && !refused);

  setManualStep(0.25);
  // 4 * 181 steps of 0.25 make 181 seconds. After that long, an effect that comes in does push out
  // the oldest node of the other resource.
  run(4 * 181);
  remove(late, true);
  run();
  EXPECT_TRUE(!older && newer);
  // Of one resource the node that was put away last is handed out first.
  EXPECT_EQ(asModel(kModel).GetObject(), newer.get());
  objects.OnLowMemoryCallback();
  EXPECT_EQ(objects.ObjectCacheNums(), 0);
}

TEST_F(EngineObjects, OneThatIsDeletedWhileAllAreUpdatedStaysUntilThatIsOver) {
  const DynamicObject& other = makeReady(kEffect);
  const uint32_t handle = other.GetObjectHandle();
  bool told = false;
  // The ready callback runs in the middle of the update and removes an older object, its own and
  // one just made. The update loop must survive all three.
  make(kModel, {}, [&](EngineObject& self, uint32_t, const Value&) {
    remove(other, true);
    remove(self, true);
    remove(make(kModel), true);
    // The handle still finds the removed object here, because the deletion waits for the end of
    // the update. Otherwise told would stay false and the wait below would fail.
    told = objects._GetObject(handle, false);
  });
  ASSERT_TRUE(runUntil([&] { return told; }));
  EXPECT_EQ(objects.GetObjectsNum() + objects.ObjectCacheNums(), 0);
  EXPECT_TRUE(objects.GetObjectFactory(eObjectType::eModelObject)->GetObjectMap().empty());
}

TEST_F(EngineObjects, FailuresStayAlone) {
  // None of these handles belongs to an object, and deleting them must simply do nothing.
  for (const uint32_t handle : {0u, 1u << 31, ~0u}) objects._DeleteObject(handle, false, true);
  // A creation that fails answers with handle 0, both for this resource id and for the type set
  // below.
  EXPECT_EQ(objects._CreateBaseObject({}, _CreateCommonBaseInfo(4711, kMain, true, {}, 0)), 0u);
  ObjectBaseInfo* homeless = _CreateCommonBaseInfo(kModel, kMain, true, {}, 0);
  homeless->m_eObjectType = eObjectType::eMultilayerMapObject;
  EXPECT_EQ(objects._CreateBaseObject({}, homeless), 0u);

  DynamicObject &damaged = make(kDamaged), &good = make(kModel);
  // The exception of one owner is logged once and goes no further: last, which was made after it,
  // still becomes ready.
  make(kModel, {}, [](EngineObject&, uint32_t, const Value&) { throw Error("its owner's fault"); });
  const DynamicObject& last = make(kModel);
  EXPECT_TRUE(runUntil([&] { return damaged.IsLoadFailed() && good.IsInited() && last.IsInited(); }));
  EXPECT_EQ(errorsWith("its owner's fault"), 1);

  // One that never asked for its resource ends unheard, and stays harmless.
  const auto unborn = objects.Share<DynamicObject>(make(kModel).GetObjectHandle(), false);
  int ended = 0;
  unborn->AddRealDestroyNotify([&](EngineObject&) { ++ended; });
  remove(*unborn, true);
  unborn->Destroy();
  unborn->SetPos({1, 2, 3});
  unborn->SetVecColor(0, 0, 0);
  EXPECT_EQ(unborn->AddBone(eBoneName::eBack, nullptr), nullptr);
  EXPECT_EQ(ended, 0);

  // Its node ends with somebody else's.
  destroyNow(good.GetObject());
  good.MoveTo(1, 1, 1);
  good.SetScaleXYZ(2, 2, 2);
  good.SetCastOutline(true, {}, {}, 1);
  run(2);
  remove(good, true);
  EXPECT_EQ(objects.ObjectCacheNums(), 0);
}

TEST_F(EngineObjects, EffectsOfACategoryAreLimited) {
  std::vector<DynamicObject*> all;
  for (int i = 0; i < 5; ++i) all.push_back(&makeReady(kEffect)), all.back()->setROVMask(8);
  // Two frames pass before the counting, so that a changed limit or mask has taken effect.
  const auto showing = [&] { return run(2), std::ranges::count_if(all, &DynamicObject::IsShowing); };
  RenderObjectVisiableMask::SetROVCount(8, 3);
  EXPECT_EQ(showing(), 3);
  ObjectBaseInfo* info = _CreateCommonBaseInfo(kEffect, kMain, true, {}, 0);
  // This one has its category from the start. It loads during the 40 frames below while the limit
  // of 3 is already used up, and must not flash up in even one of them.
  info->m_uROV = 8;
  const auto* late = objects._GetObject<DynamicObject>(objects._CreateBaseObject({}, info), false);
  for (int i = 0; i < 40; ++i) {
    run();
    EXPECT_FALSE(late->IsShowing()) << i;
  }
  remove(*late, false);
  // An open mask hides the whole category, whatever the limit is.
  RenderObjectVisiableMask::OpenMask(8);
  EXPECT_EQ(showing(), 0);
  // The effect goes through the cache and comes back without the mask value 8, so the open mask
  // does not reach it.
  remove(*all[0], true);
  all[0] = &makeReady(kEffect);
  EXPECT_EQ(showing(), 1) << "the revived one has no category";
  // Mask and limit are static and would outlast this test. With both gone, the four others show
  // again as well.
  RenderObjectVisiableMask::CloseMask(8);
  RenderObjectVisiableMask::DelROVCount(8);
  EXPECT_EQ(showing(), 5);
}

TEST_F(EngineObjects, FiguresOfOneModelHaveTheirOwnShadows) {
  const DynamicObject &a = makeReady(kModel), &b = makeReady(kModel);
  a.GetOption()->SetOpenShadow({1, -1, 0, 2});
  b.GetOption()->SetOpenShadow({1, -1, 0, 5});
  // Both figures come from one model. If they shared a material, this would switch off the shadow
  // pass of a, too, and its w would be 5 instead of 2.
  b.GetOption()->SetCloseShadow();
  EXPECT_TRUE(rendererOf(a).sharedMaterial()->passEnabled("Vertex"));
  EXPECT_EQ(rendererOf(a).sharedMaterial()->getVector("_SDirection").w, 2);
}

TEST_F(EngineObjects, MergedFiguresFadeWithAndWithoutOutline) {
  setResolution(320, 160, false);
  // The picture has to come from the camera added below, whose black background the comparison of
  // brightness relies on.
  render.GetMainCamera()->setEnabled(false);
  addCamera().background = Color::black();
  for (int i = 0; i < 4; ++i) {
    // The figures stand at x = -6, -2, 2 and 6. The last two have an outline, and the second and
    // fourth are half transparent.
    DynamicObject& figure = makeReady(kModel, {float(i) * 4 - 6, -2, 0});
    figure.SetScaleXYZ(3, 1, 1);
    figure.GetOption()->SetAllShader(shaders.GetShader(ShaderIds::SHADER_MERGE_PLAYER));
    figure.SetCastOutline(i >= 2, {0, 1, 0, 1}, {0, 1, 0, 1}, 3);
    figure.ForceSetAlpha(i % 2 == 1 ? 0.5f : 1);
  }
  const Picture picture = Pictures::drawFrame();
  Pictures::expectPixels(picture, {});
  // Each figure has a quarter of the 320 pixels, and the sample is taken in its middle: 40, 120,
  // 200 and 280.
  const auto red = [&](int i) { return int(Pictures::pixel(picture, 40 + i * 80, 44).r); };
  for (const int solid : {0, 2}) {
    EXPECT_GT(red(solid), 60);
    // Over black, an alpha of 0.5 leaves half of the red that the solid neighbour shows.
    EXPECT_NEAR(red(solid + 1), red(solid) / 2, 8);
  }
}

// The node simply follows IsActive(), which is how a delay or a switch becomes visible to the test
// below. Falling asleep changes nothing.
struct Prop final : StaticObject {
  using StaticObject::StaticObject;
  void _SetActive() override { m_Object->setActive(IsActive()); }
  void _SetSleep() override {}
};
// Registered under the type that the test writes into its infos, so that creation ends up here.
struct PropFactory final : ObjectFactory {
  PropFactory() : ObjectFactory(eObjectType::eSceneEffect3D, "props") {}
  ObjectPtr CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) override {
    return std::make_shared<Prop>(handle, notify, GetFactoryType(), info);
  }
};

TEST_F(EngineObjects, StaticOnesComeWithTheirResourceAndGoWithTheirFactory) {
  objects.AddObjectFactory(std::make_unique<PropFactory>());
  const auto add = [&](const OnCreated& ready = {}) {
    ObjectBaseInfo* info = ObjectBaseInfo::Take();
    info->m_uResID = kModel;
    info->m_eObjectType = eObjectType::eSceneEffect3D;
    return objects._GetObject(objects._CreateBaseObject(ready, info), true);
  };
  // Deletes itself in its own ready callback while two others wait for the same resource, which
  // must still reach them.
  add([&](EngineObject& self, uint32_t, const Value&) { objects._DeleteObject(self.GetObjectHandle(), true, false); });
  ObjectWrapper *a = add(), *b = add();
  b->SetDelay(100, 100);
  ASSERT_TRUE(runUntil([&] { return a->IsInited(); }));
  // The delayed one is inited together with the other. The delay holds back its showing and not
  // its loading.
  EXPECT_TRUE(b->IsInited() && !b->GetObject()->active());
  // Eight frames of a sixtieth of a second make about 133 milliseconds, which is past the delay of
  // 100.
  run(8);
  EXPECT_TRUE(b->GetObject()->active());

  // So do effects among them: a fire, a waterfall.
  DynamicObject &fire = make(kEffect), &hidden = make(kEffect);
  fire.SetDelay(100, 100);
  // Switched off before its node exists, and still off after its arrival and the waiting time.
  hidden.SetActive(false);
  ASSERT_TRUE(runUntil([&] { return fire.IsInited() && hidden.IsInited(); }));
  EXPECT_FALSE(fire.GetObject()->active());
  run(8);
  EXPECT_TRUE(fire.GetObject()->active() && !hidden.GetObject()->active());
  remove(fire, false);
  remove(hidden, false);
  // The two props are not removed by hand: their factory takes them along, and the count must
  // reach 0.
  objects.RemoveObjectFactory(eObjectType::eSceneEffect3D);
  EXPECT_EQ(objects.GetObjectsNum(), 0);
}

TEST_F(EngineObjects, CameraEffectsAreSwitchedAlsoWhileLoading) {
  SceneObject& eye = *SceneObject::make("eye");
  eye.transform().setEuler({0, 90, 0});
  CameraEffect effects(eye);
  effects.ActiveCameraEffect(true, kModel);
  // Switched off before the resource has come, so its later arrival must not leave an instance
  // behind.
  effects.ActiveCameraEffect(false, kModel);
  // Switching on what is already on must not make a second instance.
  for (int twice = 0; twice < 2; ++twice) effects.ActiveCameraEffect(true, kEffect);
  const auto instances = [](int32_t id) { return Resource::GetMapGame2Resource().get(id); };
  ASSERT_TRUE(runUntil([&] { return instances(kEffect) > 0; }));
  run(10);
  EXPECT_EQ(instances(kEffect), 1);
  EXPECT_EQ(instances(kModel), 0);
}

TEST(CreationRecord, IsReadAsItWasWrittenOrNotAtAll) {
  KerrowStream out, again;
  const auto ints = [&](std::initializer_list<int32_t> all) {
    for (const int32_t number : all) out.WriteInt(number);
  };
  out.WriteInt(1);
  // The three numbers of a vector are alike, so a look at x is enough to tell position 1, scale 2,
  // rotation 3 and lower bound 4 apart.
  for (const float each : {1, 2, 3, 4, 5}) out.WriteVector3(Vec3(each));
  // The values differ where they can, so that a swapped order is noticed: 200 is the shader, and
  // the 0, 1, 0 behind it are start, shadow and visibility.
  for (const int32_t byte : {1, 200, 0, 1, 0}) out.WriteOneByteByInt(byte);
  out.WriteInt(20000001);
  out.WriteString("fir");
  ints({6, 7});
  out.WriteString("by the lake");
  ints({2, 8, 4, 1, 3});
  for (const bool flag : {false, true}) out.WriteBool(flag);
  // 20 is the longest delay and 40 the first light index. The 2 turns up as the index of the first
  // light map entry.
  ints({10, 20, 30, 40, 1, 2, 0, 0, 0, 0});
  const Bytes file = out.PopBuffer();

  KerrowStream in(file);
  ObjectBaseInfo read;
  read.Load(in);
  EXPECT_EQ(std::tuple(read.m_vPos.x, read.m_vScale.x, read.m_vRotate.x, read.m_visibleBoundMin.x),
            std::tuple(1, 2, 3, 4));
  EXPECT_EQ(std::tuple(read.m_uShaderID, read.m_bAutoStart, read.m_bCastShadow, read.m_bVisbile, read.m_bNeedDelay),
            std::tuple(200, false, true, false, true));
  EXPECT_EQ(std::tuple(read.m_strResName, read.m_uUserData, read.m_nDelayMax, read.m_nLightIndex1),
            std::tuple("fir", 6, 20, 40));
  EXPECT_TRUE(read.m_eResType == eResType::eEffect && read.m_eObjectType == eObjectType::eSceneEffect3D &&
              read.m_elayer == eLayerDefine::eTransparent && read.m_worldType == eWorldType::eCutSceneWorld);
  EXPECT_EQ(read.m_vLightMapInfos.at(0).m_idx, 2);
  // Saving must give the same bytes again, which also covers the fields that are not compared one
  // by one.
  read.Save(again);
  EXPECT_EQ(again.PopBuffer(), file);
  // Cuts the record at each length from 0 to one byte short. An incomplete record has to throw and
  // must not pass as a shorter one.
  for (size_t length = 0; length < file.size(); ++length) {
    KerrowStream cut(Bytes(file.begin(), file.begin() + ptrdiff_t(length)));
    EXPECT_THROW(ObjectBaseInfo().Load(cut), Error) << length;
  }
}

}  // namespace
}  // namespace client
