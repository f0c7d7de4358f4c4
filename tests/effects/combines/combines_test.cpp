// The life of combines: order, callbacks, handles, limits, and how scripts see them.
#include "core/config/EngineQualitySet.h"
#include "effects/records/BindingRecords.h"
#include "luabridge/Bridges.h"
#include "luabridge/world/ElementUseInfoBridge.h"
#include "platform/lua/state.h"
#include "platform/object/find.h"
#include "tests/effects/combines/effect_world.h"

namespace client {
namespace {

constexpr const char *kWait = R"({"_eType": "eSlowMotion", "_fEndTime": 0.49})",
                     *kGlow = R"({"_eType": "eAttachPos", "_fEndTime": 1.99, "_sResName": "sparks"})",
                     *kShot = R"({"_eType": "eFly", "_sResName": "sparks", "_fSpeed": 60},
                                 {"_eType": "eColorEx", "_nParentIndex": 1, "_fEndTime": 0.49, "_nBeAttackTime": 6})";

class Combines : public EffectWorld {
 protected:
  Combines() {
    EngineQualitySet::s_MaxTheSameTimeElementCombineNums = 40;
    EngineQualitySet::s_MaxSameTimeCreatedEleNum = 255;
    addDisplays();
  }
};

TEST_F(Combines, ElementsWaitForTheirParents) {
  play(define(std::string(kShot) + R"(,
      {"_eType": "eSlowMotion", "_nParentIndex": 2, "_nLinkFlag": "eLinkEnd", "_fEndTime": 0.3},
      {"_eType": "eHide", "_bEnable": false, "_fEndTime": 9})"));
  EXPECT_EQ(hear(10), "");
  EXPECT_EQ(hear(1), "hit1 track1 ");
  EXPECT_EQ(hear(14), "track3 frame2 ");
  EXPECT_EQ(hear(15), "");
  EXPECT_EQ(hear(1), "track2 end ");

  // A miss stops what would have followed; those that wait for each other wait for the combine's end.
  ElementCombineLocation& miss = request(define(kShot));
  miss._ElementHitTarget = [](uint32_t, ElementCombineLocation&, int32_t, eElementType) { return false; };
  play(miss);
  EXPECT_EQ(hear(11), "track2 track1 end ");
  play(define(R"({"_eType": "eHide", "_nParentIndex": 2, "_nLinkFlag": "eLinkEnd", "_fEndTime": 1},
                 {"_eType": "eHide", "_nParentIndex": 1, "_nLinkFlag": "eLinkEnd", "_fEndTime": 1})",
              R"("_fLifeTime": 0.1,)"));
  EXPECT_EQ(hear(7), "end track1 track2 ");
}

TEST_F(Combines, TheRequestChangesTheirTime) {
  const int32_t id = define(kGlow);
  const struct {
    void (*change)(ElementCombineLocation&);
    int frames;
  } cases[] = {
      {[](ElementCombineLocation&) {}, 120},
      {[](ElementCombineLocation& r) { r._fElementUpdateScaleFactor = 4; }, 30},
      {[](ElementCombineLocation& r) { r._fReduceBlankTime = 1.5f; }, 30},
      {[](ElementCombineLocation& r) { r._fReduceBlankTime = 3; }, 1},
      {[](ElementCombineLocation& r) { r._fOutterLifeTime = 0.24f; }, 15},
      {[](ElementCombineLocation& r) { r.ParseTrackLifeTime("7,10,0,490,0,900"); }, 30},
      {[](ElementCombineLocation& r) { r.ParseTrackLifeTime("0,490,1,x"); }, 120},
      // It gets the request before it back from the pool, as good as new.
      {[](ElementCombineLocation&) {}, 120},
  };
  for (const auto& one : cases) {
    ElementCombineLocation& wish = request(id);
    one.change(wish);
    play(wish);
    int frames = 0;
    for (; effects.ElCombineNums() > 0; ++frames) run();
    EXPECT_EQ(frames, one.frames) << &one - cases;
  }
}

TEST_F(Combines, AHitKeepsItsTimeAlsoWhenItsElementBeginsEarlier) {
  for (const auto& [hit, heardAt] : {std::pair("24", 48), {"42", 60}}) {
    ElementCombineLocation& wish = request(
        define(std::string(R"({"_eType": "eSlowMotion", "_fBeingTime": 0.5, "_fEndTime": 1.5, "_nBeAttackTime": )") +
               hit + "}"));
    wish._fReduceBlankTime = 0.5f;
    play(wish);
    EXPECT_EQ(hear(heardAt - 2), "") << hit;
    EXPECT_TRUE(hear(3).starts_with("frame1 ")) << hit;
    hear(30);
  }
}

TEST_F(Combines, TheyEndOnceRepeatOrLiveForEver) {
  const uint32_t kept = play(define(kWait), false);
  EXPECT_EQ(hear(60), "track1 end ");
  effects._ClearAllElementCombine(false, true);
  EXPECT_EQ(effects.GetCurHandleMax(), kept);
  effects._ClearAllElementCombine(true, true);

  const uint32_t endless = play(define(kGlow, R"("_bForeverAlive": true,)"));
  EXPECT_EQ(hear(400), "");
  effects._DeleteElementCombine(endless, true);
  EXPECT_EQ(hear(0), "track1 ");

  play(define(R"({"_eType": "eFly", "_sResName": "sparks", "_fSpeed": 60})", R"("_bRepeat": true,)"));
  EXPECT_EQ(hear(25), "hit1 track1 hit1 track1 ");
  objects.DeleteDisplayObject(dest);
  run(5);
  heard.clear();
  EXPECT_EQ(hear(20), "");
  EXPECT_TRUE(effectObjects().empty());
}

TEST_F(Combines, AnyCallbackMayDeleteThemOrThrow) {
  const int32_t shot = define(kShot), wait = define(kWait);
  // It is heard, all are deleted, and another one gets the handle.
  const auto interfere = [&](bool throws) {
    return [this, wait, throws, done = std::make_shared<bool>()](auto&&...) {
      if (std::exchange(*done, true)) return true;
      effects._ClearAllElementCombine(true, true);
      play(wait, false);
      if (throws) throw Error("a fault of the caller's");
      return true;
    };
  };
  for (const bool throws : {false, true})
    for (int which = 0; which < 6; ++which) {
      for (int i = 0; i < 2; ++i) {
        ElementCombineLocation& wish = request(shot);
        if (which == 0 || which == 4) wish._ElementHitTarget = interfere(throws);
        if (which == 1) wish._ElementConfigTimeHitTarget = interfere(throws);
        if (which == 2 || which == 5) wish._ElementItemTrackEnd = [act = interfere(throws)](auto&&...) { act(); };
        if (which == 3) wish._ElementCombineEnd = [act = interfere(throws)](auto&) { act(); };
        play(wish);
      }
      run(3);
      if (which == 4) objects.DeleteDisplayObject(std::exchange(dest, addDisplay({10, 0})));
      if (which == 5) effects._DeleteElementCombine(effects.GetCurHandleMax(), true);
      run(60);
      EXPECT_GE(effects.ElCombineNums(), 1) << which;
      EXPECT_TRUE(effectObjects().empty()) << which;
      effects._ClearAllElementCombine(true, true);
      EXPECT_EQ(effects.ElCombineNums(), 0) << which;
    }
}

TEST_F(Combines, HandlesAndWhatIsRefused) {
  const int32_t id = define(kWait);
  ElementCombineLocation& lost = request(id);
  lost._vDestPos.z = NAN;
  EXPECT_EQ(play(lost), 0u);
  EXPECT_EQ(play(99), 0u);
  EXPECT_EQ(errors, std::vector<std::string>{"ElementData can not find ID:99"});

  EngineQualitySet::s_MaxSameTimeCreatedEleNum = 100;
  for (uint32_t i = 1; i <= 101; ++i) ASSERT_EQ(play(id), i);
  EXPECT_EQ(play(id), 0u);
  const auto important = [&] {
    ElementCombineLocation& wish = request(id);
    wish._ImportElementCombine = true;
    return play(wish);
  };
  for (uint32_t i = 102; i <= 255; ++i) ASSERT_EQ(important(), i);
  EXPECT_EQ(important(), 0u);
  for (const uint32_t handle : {5u, 255u, 9u, 9u, 0u, 256u, UINT32_MAX}) effects._DeleteElementCombine(handle, true);
  EXPECT_EQ(effects.GetCurHandleMax(), 254u);
  for (const uint32_t handle : {9u, 255u, 5u}) EXPECT_EQ(important(), handle);
  effects._ClearAllElementCombine(false, true);

  // More elements than a combine has tracks.
  const auto many = effects.GetElementCombineData(id);
  many->_listElement.resize(14, many->_listElement[0]);
  heard.clear();
  play(id);
  EXPECT_EQ(hear(31).size(), 12 * strlen("track1 ") + strlen("end "));
}

TEST_F(Combines, OverTheirLimitsTheyShowNothingButStillHit) {
  const int32_t shot = define(kShot, R"("_creatNumWeight": 1,)"), sparks = define(kGlow, R"("_creatNumWeight": 1,)");
  fillTable(*tables.GetOrCreateCsv(eAllCSV::eElementInfo), "int,string,int,int", {"1,shot,9,3", "2,sparks,2,3"});
  const auto isShown = [&](int32_t id, eWorldType world = kMain) {
    ElementCombineLocation& wish = request(id);
    wish._WorldType = world;
    play(wish);
    return !wish._bIsLimitState;
  };
  effects._SetElementGroupLimit(3, 2);
  EXPECT_TRUE(isShown(sparks) && isShown(sparks));
  EXPECT_FALSE(isShown(sparks));
  EXPECT_EQ(ElementUseInfoBridge::GetStringInfo(),
            "元素打印:{ 当前地图元素总数 <color=#00ff00>3</color>: [第3组元素上限2，已显示个数 <color=#00ff00>2</color>"
            "(元素id：,<color=#ff0000>2_2</color>,)...]; }");
  EXPECT_FALSE(isShown(shot));
  EXPECT_EQ(hear(17), "");
  EXPECT_EQ(effectObjects().size(), 2u);
  EXPECT_EQ(hear(2), "track1 end hit1 track1 ");

  EXPECT_TRUE(isShown(sparks, eWorldType::eCutSceneWorld));
  effects._ClearElementGroupLimit(0);
  EXPECT_TRUE(isShown(shot));
  EngineQualitySet::s_MaxTheSameTimeElementCombineNums = effects.AllowElementCombineNums();
  EXPECT_FALSE(isShown(shot));

  effects._ClearAllElementCombine(true, false);
  ELEMENT_PLAY_INFO info;
  ASSERT_TRUE(effects._GetCurrentElementPlayInfo(info, false));
  EXPECT_EQ(info.CreatWeightCount + info.groupInfo->get(3)->_hasCreatNum + info.itemInfo->get(1)->_hasCreatNum, 0);

  // A missile that waits for another element hits, too.
  heard.clear();
  EngineQualitySet::s_MaxTheSameTimeElementCombineNums = 0;
  EXPECT_FALSE(isShown(define(R"({"_eType": "eSlowMotion", "_fEndTime": 0.2},
                                 {"_eType": "eFly", "_sResName": "sparks", "_nParentIndex": 1})")));
  EXPECT_EQ(hear(40), "track1 hit2 track2 end ");
  // But sparks that wait for another element keep their time.
  EXPECT_FALSE(isShown(define(R"({"_eType": "eSlowMotion", "_fEndTime": 0.2},
                                 {"_eType": "eAttachPos", "_sResName": "sparks", "_nParentIndex": 1, "_fEndTime": 1})")));
  EXPECT_EQ(hear(60), "track1 ");
  EXPECT_EQ(hear(15), "track2 end ");
  EXPECT_FALSE(isShown(define(R"({"_eType": "eFly", "_sResName": "sparks"})", R"("_bRepeat": true,)")));
  EXPECT_EQ(hear(40), "hit1 track1 hit1 track1 ") << "and one that is shot again and again";
}

TEST_F(Combines, OneThatLacksAResourceIsOnlyAnsweredUntilThatHasCome) {
  const int32_t id = define(R"({"_eType": "eFly", "_sResName": "absent", "_nBeAttackTime": 2},
                               {"_eType": "eAniamtion", "_fEndTime": 1})",
                            R"("_bHasDisplayAnim": false,)");
  EXPECT_EQ(effects.GetElementsNeedResIDs({id, 77, id}), (std::vector{kAbsent, kAbsent}));
  GlobalConfig::s_bHasExtraPack = true;
  EXPECT_EQ(play(id), 256u);
  EXPECT_EQ(hear(0), "");
  EXPECT_EQ(hear(1), "frame0 hit0 track0 animation track1 end ");
  GlobalConfig::s_bExtraPackDownloaded = true;
  EXPECT_EQ(play(id), 1u);
}

TEST_F(Combines, LongFramesLoseNoHit) {
  const int32_t id =
      define(R"({"_eType": "eAttachPos", "_fEndTime": 0.5, "_nBeAttackTime": 14, "_sResName": "sparks"})");
  const int32_t most = EngineQualitySet::s_MaxTheSameTimeElementCombineNums;
  for (const bool limited : {false, true}) {
    if (limited) EngineQualitySet::s_MaxTheSameTimeElementCombineNums = 0;
    for (const float frame : {0.02f, 0.05f, 0.1f, 0.2f, 0.3f, 0.6f}) {
      play(id);
      for (float t = 0; t < 1.3f; t += frame) effects.SingletonUpdate(t, frame);
      EXPECT_EQ(hear(0), "frame1 track1 end ") << frame;
    }
  }
  EngineQualitySet::s_MaxTheSameTimeElementCombineNums = most;
}

TEST_F(Combines, ADamagedEffectFailsAloneAndItsCombineStillEnds) {
  const int32_t id = define(std::string(kShot) + "," + kGlow, R"("_fLifeTime": 3,)");
  dynamic_cast<RESOURCE_ELEMENTDATA&>(*effects.GetElementCombineData(id)->_listElement[0])._uResID = kDamaged;
  play(id);
  runUntil([&] { return effects.ElCombineNums() == 0; });
  EXPECT_EQ(heard, "hit1 track1 frame2 track2 track3 end ");
  EXPECT_GT(errorsWith("res2002"), 0);

  const int32_t lost = define(R"({"_eType": "eAttachBone", "_fEndTime": 1, "_sResName": "sparks"})");
  dynamic_cast<RESOURCE_ELEMENTDATA&>(*effects.GetElementCombineData(lost)->_listElement[0])._uResID = 0;
  play(lost);
  EXPECT_EQ(errorsWith("绑定骨骼所px需资源id信息资源表中无px法找到sparks"), 1);
}

TEST_F(Combines, ScriptsHoldHandlesThatCannotGoStale) {
  define(kGlow);
  LuaState lua;
  bindBridges(lua);
  lua.run(R"(
    local effects = luaBridge.manager.ElementBridgeManager
    local function play(id)
      return effects.CreateElementCombine(id, 0, 0, 1, 2, 3, 0, 0, 0, 0, 0, false, 0, 0, 0, 1, 1, 1, false, 0,
                                          nil, '', '', '', false, '', 0, 0, 0, 0, 0, true, 1, 1, 1, 0, nil)
    end
    local first = play(1)
    effects.DeleteElementCombine(first, true)
    assert(play(1) == first + 1000 and play(2) == 0)
    effects.DeleteElementCombine(first, true)
    effects.DeleteElementCombine(0, true)
    assert(not pcall(effects.DeleteElementCombine, 1600, true))
    assert(effects.GetElementName(1) == 'one')
  )",
          "test");
  run(2);
  ASSERT_EQ(effectObjects().size(), 1u);
  EXPECT_EQ(effectObjects()[0]->GetPos(), Vec3(1, 2, 3));

  // Its handle may be somebody else's by now.
  effects._DeleteElementCombine(1, true);
  ASSERT_EQ(play(1), 1u);
  lua.run("luaBridge.manager.ElementBridgeManager.DeleteElementCombine(2001, true)", "test");
  EXPECT_EQ(effects.ElCombineNums(), 1);
}

TEST_F(Combines, AMissileThroughSeveralPassesOverTheDead) {
  ElementCombineLocation& wish = request(define(
      R"({"_eType": "eThroughFly", "_fEndTime": 9, "_sResName": "sparks", "_fSpeed": 20, "_eFlightType": "eSrc2Dest"})"));
  wish._uOthers = {item, dest};
  play(wish);
  run(20);
  ASSERT_EQ(effectObjects().size(), 1u);
  EXPECT_LT(effectObjects()[0]->GetPos().z, -4);
  // On its way to the first that one dies.
  objects.DeleteDisplayObject(std::exchange(item, 0));
  run(20);
  ASSERT_EQ(effectObjects().size(), 1u);
  EXPECT_GT(effectObjects()[0]->GetPos().x, 3);
  run(60);
  EXPECT_EQ(effects.ElCombineNums(), 0);
}

TEST_F(Combines, ChangesOfTheMapInMidEffectLeaveNothingBehind) {
  for (const int32_t id : {1, 2}) addMap(id, sample());
  const int32_t ids[] = {define(kGlow), define(kShot),
                         define(R"({"_eType": "eAttachBone", "_fEndTime": 1, "_sResName": "sparks"},
                                   {"_eType": "eLinkObject", "_fEndTime": 1, "_sResName": "link"},
                                   {"_eType": "ePostSprite", "_fEndTime": 1, "_sResName": "sparks"},
                                   {"_eType": "eAfterImage", "_fEndTime": 1},
                                   {"_eType": "eKnockBack", "_fEndTime": 1, "_fSpeed": 1},
                                   {"_eType": "eCameraEffect", "_fEndTime": 1})")};
  const auto playAll = [&] {
    for (const int32_t id : ids) EXPECT_NE(play(id), 0u);
  };
  const auto noFigures = [&] {
    for (uint32_t* handle : {&src, &dest, &item})
      if (*handle) objects.DeleteDisplayObject(std::exchange(*handle, 0));
  };
  const auto newFigures = [&] {
    noFigures();
    addDisplays();
    objects.picking().SetMVPObject(src);
    objects.picking().SetCameraFollow(false);
  };
  const auto counts = [&] {
    EXPECT_TRUE(arrive());
    EXPECT_TRUE(runUntil([&] { return effects.ElCombineNums() == 0; }));
    noFigures();  // each keeps the meshes of its echoes, and the bones that effects have asked for
    run(30);
    objects.OnLowMemoryCallback();
    for (int i = 0; i < 5; ++i) sleepFor(0.005), run(), ResourceSingleton::UnLoadUnRefResource();
    return livingObjects() + toText(Resource::s_uTotalNums) + " resources, " + toText(objects.GetObjectsNum()) +
           " objects, " + toText(GlobalConfig::s_RenderObjectNums) + " instances";
  };
  newFigures();
  go(2);
  arrive();
  go(1);
  arrive();
  playAll();
  const std::string first = counts();

  newFigures();
  for (int round = 0; round < 10; ++round) {
    playAll();
    run(round * 3);
    ASSERT_GT(effects.ElCombineNums(), 0);
    go(2);
    if (round % 3 == 0) effects._ClearAllElementCombine(false, true);  // as scripts may
    if (round % 4 == 1) newFigures();
    if (round % 2 == 0) arrive();
    playAll();
    run(round);
    go(1);
  }
  EXPECT_EQ(counts(), first);
  EXPECT_EQ(errors, std::vector<std::string>());
}

}  // namespace
}  // namespace client
