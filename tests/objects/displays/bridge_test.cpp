// Displays as scripts see them.
#include "app/login/ActionController.h"
#include "core/config/DataConfig.h"
#include "engine/lua/CallBackManager.h"
#include "luabridge/world/PickResultBridge.h"
#include "objects/animation/AnimationEventTree.h"
#include "objects/drops/DropItemHandler.h"
#include "render/BillBoardBehaviour.h"
#include "tests/engine/scripts.h"
#include "tests/objects/displays/display_world.h"

namespace client {
namespace {

// Plays the part of the scripts beside a world of displays. value() evaluates an expression and
// returns what it noted, and told() first lets the queued callbacks run, so tests can compare
// answers and events as text. The empty test body allows it to be a plain member of another
// fixture.
struct Game : Scripts {
  Game() {
    start();
    // Fixes the arguments that tests don't vary. A display starts at x = 1, z = 2; the 7 comes
    // back when it is ready and the 9 when a move ends, which is how the expected texts below tell
    // the callbacks apart.
    run(R"(D = luaBridge.manager.DisplayBridgeManager
           function make(row) return D.CreateDisplayObject(row, 1, 2, 0, 1, false, true, 7, 8, 9, 3, 0, false, false) end)");
  }
  // The manager of callbacks is shared, so what is still queued is delivered while these scripts
  // exist and doesn't turn up in the next test.
  ~Game() override { told(); }
  void TestBody() override {}
  using Scripts::run;
  // All values of the expression, or "error".
  std::string value(const std::string& expression) {
    // A failing call becomes the word "error" instead of ending the script. Notes left over from
    // earlier calls are returned too, so tests collect them first.
    run("if not pcall(function() note(" + expression + ") end) then note 'error' end");
    return notes();
  }
  std::string told() {
    CallBackManager::Inst()->ExecuteAction();
    return notes();
  }
};

class DisplayBridge : public DisplayWorld {
 protected:
  // Only for the first display of a test, as it counts on handle 1. It waits until the display
  // shows and takes the message of its arrival, so a later told() begins with what the test itself
  // caused.
  DisplayObjectVx& hero(int32_t row) {
    game.run("hero = make(" + toText(row) + ")");
    EXPECT_TRUE(runUntil([&] { return game.value("D.IsShowing(hero)") == "true"; }));
    EXPECT_EQ(game.told(), "CallOnInitedDisplayObjectDic 1; intBuffer0=7 uintBuffer0=1");
    return display(1);
  }
  void addLate(int32_t id, eResType type, const Bytes& file) {
    addFile(id, type, file, "", 1);
    // The game's own table is separate from the one that addFile fills, so a file added after the
    // start has to be entered there as well.
    tables.GetOrCreateCsv<AllResinfo_Csv>(eAllCSV::eResinfo)->AddRes(table.GetResInfo(id));
  }
  // Being a member here it ends before the world of the base class, so displays still exist while
  // the last callbacks are delivered.
  Game game;
};

TEST_F(DisplayBridge, FlatPartsFaceTheCameraOfTheLoginScene) {
  SceneObject& board = child(*hero(kPlain).node(), "board");
  board.add<BillBoardBehaviour>();
  // Handles 0 and 999 stand for no display; the loop has to get past them to the hero.
  const std::string turn =
      "for _, h in ipairs {0, 999, hero} do luaBridge.EngineBridge.CommonBridge.UpdateBillBoardCamera(h) end";
  game.run(turn);  // there is no such scene yet
  SceneObject& stage = *SceneObject::make("stage");
  // The camera sits on the stage and turns with it, a quarter round y. A part that faces it then
  // looks along negative x.
  stage.transform().setEuler({0, 90, 0});
  stage.add<ActionController>().selectRoleCamera = &stage.add<Camera>();
  game.run(turn);
  run();
  EXPECT_NEAR(board.transform().forward().x, -1, 1e-4);
  destroyNow(&stage);
  // The board has to get through a frame after its camera is gone.
  run();
}

TEST_F(DisplayBridge, HandlesOfNothingHarmNothing) {
  // Each H is a global that the loop below sets. Lua cuts a call in the middle of a list to one
  // value, so a function without results shows as nil; the 0 at the end keeps the last such call
  // from vanishing. Some calls answer with a default, others raise an error, and scripts may rely
  // on either.
  const std::pair<const char*, const char*> answers[] = {
      {"D.GetDisplayObject(H), D.isNullObj(H), D.GetDisplayHandle(H), D.IsShow(H)", "nil true 0 false"},
      {"D.GetHeadNameHeight(H), D.GetAnimationRate(H), D.GetDirection(H)", "2 1 0"},
      {"D.GetPosValue(H, 1, 2, 3).z, D.GetPosValueXYZ(H, 4, 5, 6)", "3 0 0 0"},
      {"D.GetDefaultEquipByBoneName(H, 99), D.IsDisplayImportant(H)", "nil false"},
      {"D.SetPos(H, 1, 1), D.PlayAnim(H, 1, 0, true), D.SetCastOutline(H, true, nil, {1}, 1), 0", "nil nil nil 0"},
      {"D.AttachByInfo(H, 5, 'nothing', false, 1, true, 0, 0, 0, false)", "false"},
      {"D.AttachByInfo(H, 5, 'sword', false, 1, true, 0, 0, 0, false)", "error"},
      {"D.IsInited(H)", "error"},
      {"D.PassEvent(H, 1, 0, 0, 0, 0)", "error"},
  };
  // None, one that hasn't been given out yet, a large one and a negative one.
  for (const char* handle : {"0", "1", "2048", "-1"}) {
    game.run(std::string("H = ") + handle);
    for (const auto& [call, answer] : answers) EXPECT_EQ(game.value(call), answer) << call << " for " << handle;
  }
  EXPECT_EQ(game.value("make(4711)"), "error");
  // Of all the calls above only one leaves this message in the log.
  EXPECT_EQ(errorsWith("GetDisplayObject 返回空 handler = "), 1);
  EXPECT_EQ(game.value("make(1)"), "1") << "that cost no handle";
}

TEST_F(DisplayBridge, WhoRidesIsPlacedWithHisMount) {
  hero(kPlain);
  game.run("horse = make(" + toText(kPlain) + ")  D.AddRefObject(horse, hero, " +
           toText(int32_t(eBoneName::eRide_link)) + ", false)");
  // Gives the horse time to load and the hero time to be seated.
  run(20);
  // Moving the rider has to take the mount along: the horse ends at the given place on the ground,
  // the hero 2 units above it.
  game.run("D.SetPos(hero, 5, 6)");
  run();
  EXPECT_EQ(game.value("D.GetPosValueXYZ(hero, 0, 0, 0)"), "5 2 6") << "in the saddle";
  EXPECT_EQ(game.value("D.GetPosValueXYZ(horse, 0, 0, 0)"), "5 0 6");
}

TEST_F(DisplayBridge, NumbersOutOfRangeHarmNothing) {
  hero(kWithTree);
  // Each number takes its turn as bone, event, animation, layer, property and so on, below and far
  // beyond what there is. The calls may fail or do nothing, but must leave the hero intact.
  game.run(R"(for _, n in ipairs {-1, 23, 128, 2000000000} do
                D.AttachByInfo(hero, n, 'sword', false, 1, true, 0, 0, 0, false)
                D.DetachObject(hero, n, 'sword')  D.SetAttachVisible(hero, n, 'sword', true)
                D.PassEvent(hero, n, 0, 0, 0, 0)  D.PassEventToBone(hero, n, 1, 0, 0)  D.SetRootAnimClip(hero, n)
                D.PlayAnim(hero, n, 0, true)  D.SetAnimationPercent(hero, n, 0)  D.GetAnimLifeTime(hero, n)
                D.SetLayer(hero, n)  D.SetPropertyValue(hero, n, 1, false)  D.ChangeDisplayMaterial(hero, n, 'sword')
                D.AddRefObject(hero, make(1), n, false)  D.SetUseAnimationEventTree(hero, true, n)
                D.CreateDisplayObject(1, 0, 0, 0, 1, false, true, 0, 0, 0, 0, n, false, false)
              end)");
  // Bad values that were stored would only do harm in a later update, so frames pass before the
  // errors are counted.
  run(40);
  // On a display that exists, these lists raise an error; on a handle of nothing the same function
  // returns quietly.
  EXPECT_EQ(game.value("D.SetCastOutline(hero, true, {1, 1, 1}, {1, 1, 1, 1}, 1)"), "error");
  EXPECT_EQ(errorsWith("a display's update"), 0);
}

TEST_F(DisplayBridge, TellsOfArrivalsAndOfTheEndsOfEvents) {
  const auto tree = std::make_shared<AnimationEventTree>();
  // The smallest tree that can play an event: a root and one child. The parent owns the child,
  // which is filed under its own node number, 5, and points back without owning.
  AnimationEventLeaf& root = *tree->m_allStateRoot.emplace_back(std::make_unique<AnimationEventLeaf>());
  AnimationEventLeaf& strike = *(root.m_childs[5] = std::make_unique<AnimationEventLeaf>());
  root.m_nNodeID = 1;
  strike.m_nNodeID = 5;
  strike.m_parent = &root;
  strike.m_reflectionClipID = {kStrike};
  // The list is read by index, so the empty first place puts this tree at 1.
  AnimationEventTree::s_AllAnimationEventTree = {nullptr, tree};
  AnimationEventNode::s_AllAnimationNodes[5] = std::make_shared<AnimationEventNode>();

  // The way is one unit long, so ten frames are enough to arrive while the strike still plays.
  // That keeps the two messages apart.
  hero(kWithTree).MoveTo({2, 0, 2}, 10);
  game.run("D.PassEvent(hero, 5, 12, 0, 13, 0)");
  run(10);
  EXPECT_EQ(game.told(), "CallOnMoveEndDicWithOutDelay 9 2 0 2");
  EXPECT_EQ(game.value("D.GetCurAniEventLeaf(hero), D.GetPosValueXYZ(hero, 0, 0, 0)"), "5 2 0 2");
  run(30);
  // The event hands back its 12 at the end; the 13 given with it isn't heard.
  EXPECT_EQ(game.told(), "CallOnAEventEndDic 1; intBuffer0=12");
}

TEST_F(DisplayBridge, WhoSetsOutWhileHeLoadsIsReadyBeforeHeArrives) {
  game.run("hero = make(1)");
  // Sent off before its model is there, hence no hero(), which would wait. The two messages must
  // still come in this order, since scripts learn of the display through the first.
  display(1).MoveTo({2, 0, 2}, 100);
  runUntilDisplaysAreThere();
  run(5);
  EXPECT_EQ(game.told(),
            "CallOnInitedDisplayObjectDic 1; intBuffer0=7 uintBuffer0=1; CallOnMoveEndDicWithOutDelay 9 2 0 2");
}

TEST_F(DisplayBridge, APickAnswersTheRecordOfTheDisplay) {
  hero(kPlain);
  Camera& camera = *render.GetMainCamera();
  // The display stands at (1, 0, 2), so the camera looks straight at a point one unit above its
  // feet.
  camera.transform().setPosition({1, 1, -5});
  camera.transform().lookAt({1, 1, 2});
  const Vec3 at = camera.worldToScreen({1, 1, 2});
  const auto met = PickResultBridge::GetPickResult(at);
  ASSERT_TRUE(met);
  // Type 3 with the display's handle, where drop items answer with 14 and their id.
  EXPECT_EQ(std::pair(met->type, met->handleId), std::pair(3, 1));

  game.run("function pick() return D.GetPickResult(" + toText(at.x) + ", " + toText(at.y) + ", 0) end");
  // Both comparisons would also hold if nothing were met, so the last value makes sure that there
  // is a result.
  EXPECT_EQ(game.value("pick() == D.GetPickResultVo(pick()), D.GetPickResultList()[1] == pick(), pick() ~= nil"),
            "true true true");
  game.run("D.SetCanPick(hero, false)");
  // The list must be emptied too and not keep the previous hit.
  EXPECT_EQ(game.value("pick(), #D.GetPickResultList()"), "nil 0");
}

TEST_F(DisplayBridge, AfterADamagedFileOfEventsFiguresStillAppearAndEventsEndAtOnce) {
  // The packing is sound and only the content is nonsense, so the failure comes after unpacking.
  addLate(DataConfig::s_AnimEventID, eResType::eAnimEvent, UtilCompress::CompressInZlib("no events"));
  EXPECT_FALSE(loadNow(DataConfig::s_AnimEventID)->IsLoaded());
  hero(kWithTree);
  game.run("D.PassEvent(hero, 5, 33, 0, 0, 0)");
  run(10);
  // Without a tree there is nothing to play, yet the script gets its 33 back and isn't left
  // waiting.
  EXPECT_EQ(game.told(), "CallOnAEventEndDic 1; intBuffer0=33");

  DisplayObjectInfo* patient = DisplayObjectInfo::Take();
  patient->_displayID = kWithTree;
  // This display holds back until its animation is there. The damaged file must not keep it hidden
  // for ever.
  patient->_bNeedWaitAnim = true;
  DisplayObjectVx& other = display(objects.CreateDisplayObject(patient, 0, {}, {}, {}, {}));
  EXPECT_TRUE(runUntil([&] { return other.IsCreated() && other.visibility().IsVisibleAndShow(); }));
}

TEST_F(DisplayBridge, APickAnswersTheDropItemByItsId) {
  game.run("Drops = luaBridge.manager.DPItemBridgeManager  Drops.CreateItem(5)");
  EXPECT_EQ(errorsWith("DPItemBridgeManager->CreateItem id = 5"), 1) << "its model isn't there yet";
  EXPECT_EQ(game.value("Drops.SetPos(5, 0, 0, 0)"), "error");

  SceneObject& coin = box("coin", {}, Vec3(1), Color::white());
  addLate(DataConfig::s_DropItemID, eResType::eModel,
          WriteTemplate(coin, TemplateForm::Combined, [](const Object&) { return -1; }));
  // The original goes, so a pick can only meet an item made from the file.
  destroyNow(&coin);
  // Done once the model is in the tables, and then waited for, as items can't be created before it
  // has loaded.
  DropItemHandler::Initialization();
  ASSERT_TRUE(runUntil([] { return DropItemHandler::background(); }));
  // Item 6 gets a position that is no number and item -1 one at 1e38. Neither may disturb the pick
  // of item 5 or appear in the list.
  game.run(R"(for id, x in pairs {[5] = 9, [6] = 0 / 0, [-1] = 1e38} do
                Drops.CreateItem(id)
                Drops.SetPos(id, x, 0, 2)
              end)");
  Camera& camera = *render.GetMainCamera();
  camera.transform().setPosition({9, 3, -5});
  camera.transform().lookAt({9, 0, 2});
  const Vec3 at = camera.worldToScreen({9, 0, 2});
  const auto met = PickResultBridge::GetPickResult(at);
  ASSERT_TRUE(met);
  EXPECT_EQ(std::tuple(met->type, met->handleId, met->pos), std::tuple(14, 5, Vec3(9, 0, 2)));
  EXPECT_EQ(game.value("#D.GetPickResultList()"), "1");
  game.run("Drops.Release(5)");
  // A released item can't be met any longer, at the very point where it was.
  EXPECT_FALSE(PickResultBridge::GetPickResult(at));
}

TEST_F(DisplayBridge, EachRequestForACustomResourceGetsItsBytes) {
  // The first file is packed as expected, the second isn't and fails when it is read. Scripts ask
  // by the names in the table below, not by these numbers.
  addLate(3000, eResType::eCustom, UtilCompress::CompressInZlib("riddles"));
  addLate(3001, eResType::eCustom, ByteView("not packed").copy());
  fillTable(*tables.GetOrCreateCsv(eAllCSV::eFeatureInfo), "string,int,string", {"book,3000,", "torn,3001,"});
  // Replaces the receiver with one that notes its calls. The tables are then fetched again so that
  // answers go to it.
  game.run(R"(LuaCustomResourceMgr = noting 'Custom'  CsCallLuaMgr.InitLuaTable()
              ask = luaBridge.manager.CustomResourceBridgeManager.LoadCustomResource)");
  const auto answers = [&](const std::string& code) {
    std::string heard = game.value(code);
    // Scripts run between the managers' phases, before what was let go of has ended.
    for (int i = 0; i < 5000 && heard.find("riddles") == heard.npos; ++i, heard += game.value("")) {
      resources.UpdateForDestroy(0, 0);
      sleepFor(0.001);
      runMainQueue();
      pool.UpdateForCreate(0, 0);
    }
    return heard;
  };
  const std::string one = "Custom.CsCallCustomResLoaded res3000 riddles";
  const int32_t before = Resource::s_uTotalNums;
  // Two requests for one name give two answers. The separator at the end comes from the empty note
  // that value("") adds after them.
  EXPECT_EQ(answers("ask 'book', ask 'book'"), "true true" + one + "; " + one + "; ");
  EXPECT_EQ(answers("ask 'book'"), "true" + one + "; ") << "right after the last one";
  EXPECT_EQ(game.value("ask 'nothing'"), "error");
  // The request is accepted, as the name is known; the failure shows only later, in the log.
  EXPECT_EQ(game.value("ask 'torn'"), "true");
  EXPECT_TRUE(runUntil([&] { return errorsWith("res3001") == 1 && Resource::s_uTotalNums == before + 1; }))
      << "a new file may still bring that one";
}

}  // namespace
}  // namespace client
