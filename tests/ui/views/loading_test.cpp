// Loading templates, their instances and parts, icons, and letting go of all that.
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/thread.h"
#include "tests/rounds.h"
#include "tests/ui/views/view_world.h"
#include "ui/controls/UIButton.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/language/Localization.h"
#include "ui/sprites/UISprite.h"
#include "ui/views/UIIconLoadUtils.h"

namespace client {
namespace {

using Loading = ViewWorld;

// Registers two more sources: one with a hidden page of texts, and one whose icon already refers
// to an atlas.
const bool added = [] {
  ViewSources::more().insert({
      // With a page that isn't shown.
      {"book", R"({"UIPanel": {}, "children": [
        {"name": "page", "active": false, "bind": true, "children": [
          {"name": "who", "use": "parts/label", "bind": "UILabel", "UILabel": {"mText": "Name"}},
          {"name": "other", "use": "parts/label", "bind": "UILabel", "UILabel": {"mText": "Name"}},
          {"name": "field", "use": "parts/input", "bind": "UIInput", "children": [
            {"name": "label", "UILabel": {"mText": "Name"}}]}]}]})"},
      // It needs the first atlas of icons.
      {"armed", R"({"UIPanel": {}, "children": [
        {"name": "icon", "use": "parts/icon", "bind": "UISprite", "UISprite": {"mAtlas": "@items0", "mSpriteName": "axe"}}]})"},
  });
  return true;
}();

// The first callback gets the id of the main path alone, the second comes when everything is
// loaded. Both name the same id for the main path, while another load of that path gets an id of
// its own.
TEST_F(Loading, ReportsTheMainPathAndThenAll) {
  run("res.LoadByPath(hear 'main', hear 'all', false, {'Card', 'plain'}, false, 0)");
  run("res.LoadByPath(0, hear 'other', false, {'card'}, false, 0)");
  ASSERT_TRUE(waitFor("heard.all and heard.other"));
  EXPECT_TRUE(is("#heard.main == 1 and heard.main[1] > 0 and heard.all[1] == heard.main[1]"));
  EXPECT_TRUE(is("heard.other[1] > 0 and heard.other[1] ~= heard.main[1]"));
  EXPECT_EQ(objects.GetUIObjectNums(), 1) << "only the root: instances are made at the first access";
  // Paths are kept in lower case, so 'Card' and 'card' share one cell. Both loads use it, which
  // makes 2, while plain was only brought along and counts 0.
  EXPECT_EQ(value("res.pathDic.card.m_useCount, res.inst.pathDic.plain.m_useCount"), "2 0");

  // All is there: the first report only comes when it is asked for.
  run("res.LoadByPath(hear 'quiet', hear 'again', false, {'card'}, false, 0)");
  // Here the fifth argument is true and the paths are textures, so the ids lead to textures and
  // not to objects.
  run("res.LoadByPath(hear 'loud', hear 'too', true, {'title', 'glow'}, true, 0)");
  ASSERT_TRUE(waitFor("heard.again and heard.too"));
  EXPECT_TRUE(is("not heard.quiet and heard.loud"));
  EXPECT_TRUE(is("res.GetTextureByFindId(heard.too[1]) and res.GetTextureByFindId(heard.too[2])"));
  EXPECT_EQ(errors, std::vector<std::string>());
}

// A failed load gives -1 and is reported at each attempt, so the second try of a name makes two
// messages. A load that is cancelled from outside must still be answered, or its caller would wait
// forever.
TEST_F(Loading, AViewThatFailsIsToldAndHangsNothing) {
  for (const std::string name : {"nowhere", "damaged"})
    for (int time = 0; time < 2; ++time) {
      EXPECT_EQ(open("view", name), -1);
      EXPECT_EQ(errorsWith("\"" + name + "\" can't be loaded"), time + 1);
    }
  // A script takes the load away under the facade.
  run("res.LoadByPath(0, hear 'lost', false, {'card'}, false, 0)");
  // The template is taken away before a frame has passed. The caller is told -1 and, as the next
  // lines show, the same view can be opened afterwards.
  run("luaBridge.manager.UIObjectBridgeManager.DestroyUIByName('card', true)");
  ASSERT_TRUE(waitFor("heard.lost"));
  EXPECT_EQ(value("heard.lost"), "{-1}");
  const int32_t view = open("view", "card");
  ASSERT_GT(view, 0);

  // Or the template of a view that is open.
  const Ref<SceneObject> object = UIResFacade::GetObjByFindId(view);
  // The open instance has to be destroyed by its id even though its template is gone. The
  // reference turns empty once the object no longer exists.
  run("luaBridge.manager.UIObjectBridgeManager.DestroyUIByName('card', true)");
  UIResFacade::DestroyObject(view);
  frame();
  EXPECT_FALSE(object);
}

// A callback that asks again at once must not be answered within the same frame, or the two would
// call each other without end.
TEST_F(Loading, WhoeverAsksAgainAtOnceIsToldOnceAFrame) {
  ASSERT_EQ(open("view", "damaged"), -1);  // from now on it counts as failed
  // The script asks for the same name from within its own callback until isOver is set.
  run(R"(
    tries = {damaged = 0, nowhere = 0}
    function ask(name)
      local function told()
        tries[name] = tries[name] + 1
        if not isOver then ask(name) end
      end
      res.LoadByPath(0, CallBacks.add(told), false, {name}, false, 0)
    end
    ask 'damaged' ask 'nowhere'
  )");
  int32_t told = 0;
  OnUIResourceLoaded ask;
  // The function is declared first and filled in afterwards, because it captures itself by
  // reference to pass itself on.
  ask = [&](const Value& loaded, int32_t useId, const Value&) {
    EXPECT_TRUE(loaded.isNone());
    // The request below carries the useId 1, so the sum is the number of reports.
    told += useId;
    objects.CreateUIByName("damaged", 1, {}, ask, 0);
  };
  // The first call is made by hand with the useId 0: it starts the chain without being counted.
  ask({}, 0, {});
  EXPECT_EQ(told, 0);
  EXPECT_EQ(value("tries.damaged, tries.nowhere"), "0 0");
  for (int i = 0; i < 10; ++i) frame();
  EXPECT_EQ(told, 10);
  // The native chain is answered in each of the ten frames. For scripts only a range is checked:
  // more than two answers show that the chain goes on, and ten is the limit of one a frame.
  EXPECT_TRUE(is("tries.damaged > 2 and tries.damaged <= 10 and tries.nowhere > 2 and tries.nowhere <= 10"))
      << value("tries.damaged, tries.nowhere");

  run("isOver = true");
  // Drops the request that the tenth answer has just made. Otherwise this chain would run on into
  // the next frames.
  objects.DestroyUIByName("damaged", nullptr, true);
  for (int i = 0; i < 3; ++i) frame();
  EXPECT_EQ(told, 10);
}

TEST_F(Loading, UnloadSilencesTheNextReport) {
  // Cancelling the first report leaves the second one alone.
  run("main = hear 'main' res.LoadByPath(main, hear 'all', false, {'card'}, false, 0) res.Unload(main)");
  ASSERT_TRUE(waitFor("heard.all"));
  EXPECT_TRUE(is("not heard.main"));

  // Nothing is pending under this id yet. The cancellation is remembered and silences the next
  // load that uses the id.
  UIResFacade::Unload(4711);
  // Replaces the function that takes the reports to scripts by a counter, so that a report is
  // noticed without a registered callback.
  run("told = 0 LuaCallBackMgr.CallLoadCompleteDic = function() told = told + 1 end");
  run("res.LoadByPath(0, 4711, false, {'plain'}, false, 0)");
  // The template is loaded all the same, only its report is left out.
  ASSERT_TRUE(waitFor("res.IsResLoaded 'plain'"));
  run("res.LoadByPath(0, 4711, false, {'book'}, false, 0)");
  ASSERT_TRUE(waitFor("told > 0"));
  // The cancellation is used up by the first load: that of 'book' was reported, that of 'plain'
  // wasn't and leaves no use behind.
  EXPECT_EQ(value("told, res.pathDic.plain.m_useCount"), "1 0");
}

// The open view accounts for one use and the load for a second. Once both reports are cancelled
// only the view's use may remain, whichever was cancelled first.
TEST_F(Loading, WhoCancelsBothReportsKeepsNothing) {
  open("card", "card");
  for (const char* cancelled : {"main all", "all main"}) {
    run("ids = {main = hear 'main', all = hear 'all'} res.LoadByPath(ids.main, ids.all, true, {'card'}, false, 0)");
    EXPECT_EQ(value("res.pathDic.card.m_useCount"), "2");
    run(std::string("for id in ('") + cancelled + "'):gmatch '%a+' do res.Unload(ids[id]) end");
    EXPECT_EQ(value("res.pathDic.card.m_useCount"), "1");
  }
}

TEST_F(Loading, ATemplateStaysWhileItIsHeldAndForAWhileAfter) {
  // Templates go one second after their last use, and the load is also held under the uid 7.
  run("luaBridge.EngineBridge.CommonBridge.SetResUnDelay(1) res.LoadByPath(0, hear 'all', false, {'card'}, false, 7)");
  ASSERT_TRUE(waitFor("heard.all"));
  // An id can be given back once. The second attempt finds nothing and says so.
  EXPECT_EQ(value("res.DestroyObject(heard.all[1]), res.DestroyObject(heard.all[1])"), "true false");
  // Longer than the delay, but the uid still holds the template.
  wait(1.5);
  run("res.DestroyResourcesByUid(7)");
  wait(0.8);
  // A new instance after 0.8 of the 1 second stops the countdown, so the template outlives the
  // following wait of 1.5 seconds.
  const int32_t another = UIResFacade::GetNewFindId("card");
  wait(1.5);
  ASSERT_TRUE(UIResFacade::DestroyObject(another));
  // The countdown starts anew when the instance goes: after 0.8 seconds the template is still
  // there, after 1.2 it is gone.
  wait(0.8);
  EXPECT_TRUE(UIResFacade::IsResLoaded("card"));
  wait(0.4);
  EXPECT_FALSE(UIResFacade::IsResLoaded("card") || objects.GetUIResourece("card"));
  // Without a loaded template no instance can be made.
  EXPECT_EQ(UIResFacade::GetNewFindId("card"), -1);
  // The delay is static and would otherwise carry over into other tests.
  UIResFacade::DelayToUnLoad = 30;
}

TEST_F(Loading, ControlsAreCalledBackUnlessTheyCancel) {
  std::vector<int32_t> told;
  const LoadCallBack wanted = [&](int32_t uid) { told.push_back(uid); },
                     cancelled = [&](int32_t) { told.push_back(-1); };
  UIResFacade::inst().ShapeLoad({"CARD"}, cancelled, false);
  UIResFacade::inst().ShapeLoad({"card"}, wanted, false);
  // The callback itself is what identifies the load to be cancelled, so the other load of the same
  // path goes on.
  UIResFacade::inst().UnloadShapeLoad(cancelled);
  ASSERT_TRUE(waitFor("res.IsResLoaded 'card'"));
  // The template is there by now, so the callback is called before ShapeLoad returns, and no frame
  // is needed before the check.
  UIResFacade::inst().ShapeLoad({"card"}, wanted, false);
  ASSERT_EQ(told.size(), 2u);
  // Loads are numbered one after the other. The cancelled one came before both of these, so their
  // numbers are neighbours.
  EXPECT_EQ(told[1], told[0] + 1);
}

TEST_F(Loading, ScriptsLoadAsControlsDo) {
  run("told = {} function wanted(uid) told[#told + 1] = uid end function cancelled() told.wrong = true end");
  run("res.inst:ShapeLoad({'card'}, cancelled, false) res.inst:ShapeLoad({'card'}, wanted, false)");
  // A load without a callback is allowed too.
  run("res.inst:ShapeLoad({'card'}, nil, false) res.inst:UnloadShapeLoad(cancelled)");
  ASSERT_TRUE(waitFor("told[1]"));
  run("res.inst:ShapeLoad({'card'}, wanted, false)");
  // The load without a callback took a number as well: with n for the cancelled one, the wanted
  // ones have n + 1 and n + 3.
  EXPECT_EQ(value("#told, told[2] - told[1], told.wrong"), "2 2 nil");
}

// Scripts may treat the table of cells as their own. Taking a cell out makes the path count as not
// loaded, and storing it brings it back with its uses.
TEST_F(Loading, ScriptsTakeCellsOutAndStoreThemAgain) {
  const int32_t first = open("first", "card");
  run("old = res.pathDic.card res.inst.pathDic.card = nil");
  EXPECT_FALSE(UIResFacade::IsResLoaded("card"));
  // Storing the same cell twice must not double its uses.
  run("res.inst:StoreResCell(old) res.inst:StoreResCell(old)");
  EXPECT_EQ(value("res.pathDic.card.m_useCount"), "1");

  run("res.pathDic = {}");
  open("second", "card");
  // In the meantime the second view has made a new cell for the path. The old one's use is moved
  // over to it, which leaves 0 and 2, so the first view can still give its use back below.
  run("res.inst:StoreResCell(old)");
  EXPECT_EQ(value("old.m_useCount, res.pathDic.card.m_useCount"), "0 2");
  EXPECT_TRUE(UIResFacade::DestroyObject(first));
  EXPECT_EQ(value("res.pathDic.card.m_useCount"), "1");
  // Storing nil is an error that the script can catch.
  EXPECT_EQ(value("(pcall(res.inst.StoreResCell, res.inst, nil))"), "false");
}

// Requests for one template are answered separately, in the order they were made, each with its
// own useId and data.
TEST_F(Loading, EachCallerByNameGetsItsOwnInstanceAndData) {
  std::vector<std::string> told;
  std::vector<Ref<SceneObject>> made;
  const OnUIResourceLoaded note = [&](const Value& loaded, int32_t useId, const Value& data) {
    made.push_back(InstanceAs<SceneObject>(loaded));
    told.push_back(loaded.text() + " " + std::to_string(useId) + " " + data.text());
  };
  EXPECT_FALSE(objects.CreateUIByName("plain", 1, "a", note, 0));
  EXPECT_FALSE(objects.CreateUIEffectByName("plain", 2, "b", note, 0));
  // The template isn't a texture, so this request ends in an error message and its callback isn't
  // called.
  EXPECT_FALSE(objects.CreateUITextureByName("plain", 3, "c", note, 0));
  // Without a callback nobody could receive the instance. That is reported as an error too, which
  // makes the two messages counted below.
  EXPECT_FALSE(objects.CreateUIByName("card", 0, {}, {}, 0));
  ASSERT_TRUE(framesUntil([&] { return !told.empty(); }));
  EXPECT_EQ(told, (std::vector<std::string>{"plain 1 a", "plain 2 b"}));
  EXPECT_EQ(errorsWith("资源不px存在或者不是贴图plain") + errorsWith("没有设置ui资源加载完成后的px处理函数card"), 2);
  // What tells an effect from a plain view here is the UIBlankWidget that it is given.
  EXPECT_TRUE(!made[0]->get<UIBlankWidget>() && made[1]->get<UIBlankWidget>());
  // The instance is handed over switched off and below the root. Showing it is up to the caller.
  EXPECT_TRUE(!made[0]->active() && made[0]->transform().parent()->name() == "uiroot");
}

TEST_F(Loading, WhatScriptsWriteOnAHiddenPageIsNotTranslated) {
  // Sends the words through the same binary form that a language file is read from, and switches
  // the label styles on only if there are words.
  const auto speak = [](const Translations& words) {
    LanguageSingleton::s_UILabelStyleEnable = !words._dicTranslater.empty();
    KerrowStream out;
    words.write(out);
    out.WriteInt(0);
    KerrowStream in(out.PopBuffer());
    Localization::Inst().Load(in);
  };
  speak({._dicTranslater = {{"Name", "名字"}, {"Wolf", "狼"}}});
  open("book", "book");
  // The texts are set while the page is still inactive. 'Wolf' is in the dictionary as well, so a
  // translation when the page wakes up would show.
  run("book.who.text = 'Wolf' book.field:SetValue('Wolf') book.page:SetActive(true)");
  frame();
  EXPECT_EQ(value("book.who:text(), book.field:GetValue()"), "Wolf Wolf");
  // What came with the template and wasn't touched by the script is still translated.
  EXPECT_EQ(value("book.other:text(), book.field:GetDefaultText()"), "名字 名字");
  // The language is shared by the whole process, so it is emptied again.
  speak({});
}

TEST_F(Loading, ScriptsReachCopyAndDestroyPartsByTheirIds) {
  const int32_t card = open("card", "card");
  run("luaBridge.EngineBridge.CommonBridge.ReflectCallInstObj("
      "bridges.PrefabBinderBridge.GetComponent(card.findId, 2, false, false), 'InitializeRoot')");
  // The id 201 lies inside the row, which has a binder of its own. Asked for the root, the search
  // must go on to the binder of the view.
  EXPECT_EQ(PrefabBinderGlobal::GetParentBinderRoot(card, 201, true), UIResFacade::GetBinderByFindId(card))
      << "past the binder of its row";
  // Ids inside an inner binder are built from the binder's id and their own: row 2 and its icon 1
  // make 2 * 100 + 1 = 201.
  EXPECT_EQ(value("card.frame.id, card.row.id, card.row.icon.id, card.row.textNode.id, card.spare.id"),
            "1 2 201 203 3");
  run("card.row.text.text = 'first' copy = card.row:copy() copy.text.text = 'second' copy.localPosition = {0, -40, 0}");
  // Copies get ids from 990001 on and their parts follow the same rule: 990001 * 100 + 1 =
  // 99000101. The two texts show that the copy doesn't write on the original.
  EXPECT_EQ(value("copy.id, copy.icon.id, card.row.text:text(), copy.text:text()"), "990001 99000101 first second");
  // The copy lies 40 below the row, so the row's icon is 40 above the copy's origin.
  EXPECT_EQ(value("copy:InverseTransformPoint(card.row.icon:GetPositionXYZ(0, 0, 0))"), "30 40 0");
  run("second = copy:copy() second.cell.mark.width = 7");  // below an inner binder
  EXPECT_EQ(value("second.id, second.cell.mark:width(), card.row.cell.mark:width()"), "990002 7 100");
  // The copied icon belongs to the copy and not to the row it was copied from.
  EXPECT_EQ(value("copy.icon:IsParentLua(card.findId, copy.id, false), copy.icon:IsParentLua(card.findId, 2, true)"),
            "true false");

  run("binder, f = bridges.PrefabBinderBridge, card.findId");
  EXPECT_EQ(value("binder.FindComponent(f, 0, 'Transform', 'row/icon', false, true)"), "0");
  // The second call finds the component that the first one added and returns the same id. Copies
  // and added components draw their ids from one sequence.
  EXPECT_EQ(value("binder.AddComponent(f, 1, 'CCore.UI.UIBindPosition', true), binder.AddComponent(f, 1, "
                  "'CCore.UI.UIBindPosition', true)"),
            "990003 990003");
  // One that was removed can be added again.
  run("binder.new():DestroyComponent(f, 990003, false, false)");
  EXPECT_EQ(value("binder.AddComponent(f, 1, 'CCore.UI.UIBindPosition', true)"), "990003");
  // The frame gives the earlier removal time to take effect. It must not take the component that
  // was added in its place.
  frame();
  EXPECT_TRUE(PrefabBinderGlobal::IsComponentExist(std::stoi(value("f")), 990003));
  // With both flags set the object goes along with its component. That is the frame with the id 1,
  // which is why reading its width fails further down.
  run("binder.new():DestroyComponent(f, 990003, true, true)");
  EXPECT_EQ(value("binder.CreateSubComponent(f, 0, 'SceneObject', true), binder.IsBinder(f, 2), binder.IsBinder(f, 3)"),
            "990004 true false");
  // Checked before the next lines cause an error on purpose.
  EXPECT_EQ(errors, std::vector<std::string>());

  EXPECT_EQ(value("(pcall(card.frame.width, card.frame))"), "false");
  EXPECT_EQ(errorsWith("gameobject : card,  find error bind variable id : 1mainlayer"), 1);
  run("View.close(card)");
  // After closing, parts and binder can't be reached any more, but the name of the template can
  // still be asked for by the view's id.
  EXPECT_EQ(value("(pcall(copy.text.text, copy.text)), binder.HasBinder(f), binder.GetResNameByFatherId(f)"),
            "false false card");
}

// Following inner binders must end even if a binder lists itself as its own part, here twice under
// the same id.
TEST_F(Loading, ABinderThatBindsItselfEnds) {
  SceneObject& object = *SceneObject::make("loop");
  auto& binder = object.add<PrefabBinder>();
  for (const int32_t id : {1, 1}) {
    const auto& variable = binder.Variables.emplace_back(std::make_shared<PrefabVariable>());
    variable->Id = id;
    variable->gObj = &object;
    variable->TypeName = ComponentType::PrefabBinder;
  }
  const int32_t findId = UIResFacade::inst().CreateCellByGameObject(object);
  EXPECT_EQ(PrefabBinderGlobal::GetBinderByFindId(findId, 1, true), &binder);
  const Ref<SceneObject> kept = &object;
  // Gives up the cell but leaves the object alive, as it was made outside the loader. The test
  // destroys it itself.
  UIResFacade::DestoryStoryObject(findId);
  frame();
  EXPECT_TRUE(kept && !UIResFacade::IsResLoaded(std::to_string(findId)));
  destroyNow(kept);
}

// Lines of a chat come and go without end. Each new one must be found under the id it gets,
// however many were destroyed before, and an object that stays must keep its id.
TEST_F(Loading, ABinderHasIdsForAnyNumberOfCopiesThatGoAgain) {
  auto& binder = SceneObject::make("chat")->add<PrefabBinder>();
  binder.setIsPrefabRoot(true);
  SceneObject& title = *SceneObject::make("title");
  const int32_t titleId = binder.FindComponent(title, "Transform", true);
  for (int i = 0; i < 10'000; ++i) {
    SceneObject* line = SceneObject::make("line");
    const int32_t id = binder.FindComponent(*line, "Transform", true);
    ASSERT_EQ(binder.GetGameObj(id, true), line) << i;
    destroyNow(line);
  }
  EXPECT_EQ(binder.GetGameObj(titleId, true), &title);
  destroyNow(&title);
  destroyNow(binder.owner());
}

// The view has brought the atlas items0 with it, but the gourd is in items1. Having one atlas must
// not be taken for having them all.
TEST_F(Loading, AnIconWaitsForItsAtlasWhenAViewHasBroughtAnother) {
  open("armed", "armed");
  run("armed.icon:showItem 'gourd'");
  EXPECT_TRUE(waitFor("armed.icon:spriteName() == 'gourd'"));
}

TEST_F(Loading, AnIconStaysOnAButtonThatIsTapped) {
  auto& button = UIResFacade::GetObjByFindIdAndComponentID(open("card", "card"), 1)->add<UIButton>();
  // The button works on the same sprite that receives the icon. On returning to its normal state
  // it must not put back the picture it started with.
  button.tweenTarget = button.owner();
  frame();
  run("card.frame:showItem 'gourd'");
  ASSERT_TRUE(waitFor("card.frame:spriteName() == 'gourd'"));
  for (const eState state : {eState::ePressed, eState::eNormal}) button.SetState(state, true);
  EXPECT_EQ(value("card.frame:spriteName()"), "gourd");
}

// The name set by hand is newer than the wish for the bow, which is still waiting for its atlas.
// The row's icon wishes for the same picture and so shows when that atlas has arrived.
TEST_F(Loading, AnIconThatComesLateCoversNoNewerPicture) {
  open("card", "card");
  run("card.frame:showItem 'bow' card.frame.spriteName = 'empty' card.row.icon:showItem 'bow'");
  ASSERT_TRUE(waitFor("card.row.icon:spriteName() == 'bow'"));
  EXPECT_EQ(value("card.frame:spriteName()"), "empty");
}

// Mixes wishes for icons, names set directly and vanishing atlases at random. Whatever a sprite
// was told last must be what it shows in the end.
TEST_F(Loading, FreshSpritesShowTheSameIcons) {
  open("card", "card");
  // Shorter than the 0.3 seconds of a step, so that atlases can go in the middle of a round.
  UIResFacade::DelayToUnLoad = 0.2f;
  forRounds(10, [&](Round& round) {
    std::map<std::string, std::string> told;  // the last picture of each sprite
    for (int32_t left = round.below(15); left > 0; --left) {
      const std::string sprite = round.oneOf<std::string>({"card.frame", "card.row.icon"});
      const std::string icon = round.oneOf<std::string>({"sword", "axe", "gourd", "bow"});
      round.note(sprite + " " + icon);
      // Listed twice so that it is picked more often.
      round.step({{"icon", [&] { run(sprite + ":showItem '" + icon + "'"), told[sprite] = icon; }},
                  {"icon", [&] { run(sprite + ":showItem '" + icon + "'"), told[sprite] = icon; }},
                  {"name", [&] { run(sprite + ".spriteName = '" + icon + "'"), told[sprite] = icon; }},
                  {"its atlas goes",
                   [&] {
                     run(std::string("res.AddIconTypeAtlas(-1, 'items") + (round.maybe() ? "0')" : "1')"));
                     // A picture may go with its atlas, so nothing is expected of the sprites
                     // until they are told something new.
                     told.clear();
                   }},
                  {"a frame", [&] { frame(); }},
                  {"time passes", [&] { wait(0.3); }}});
    }
    for (const auto& [sprite, icon] : told)
      EXPECT_TRUE(waitFor(sprite + ":spriteName() == '" + icon + "'")) << sprite << value(sprite + ":spriteName()");
    // Waits beyond the delay for unloading: the picture must also stay after atlases that nobody
    // needs have gone.
    wait(0.5);
    for (const auto& [sprite, icon] : told) EXPECT_EQ(value(sprite + ":spriteName()"), icon) << sprite;
  });
  UIResFacade::DelayToUnLoad = 30;
}

TEST_F(Loading, IconsComeFromTheAtlasThatHasThem) {
  open("card", "card");
  // Names two sprites: the icon of the row, 201, and the spare one, 3. Only one of them is to be
  // visible at a time.
  run("function icon(name) res.SetItemIcon(card.findId, 201, name, 0, true, card.findId, 3) end");
  const std::string state =
      "card.row.icon:spriteName(), card.row.icon:activeSelf(), card.spare:spriteName(), card.spare:activeSelf()";
  // Both wishes are made before an atlas is there. The bow on the frame shows when loading is
  // done.
  run("icon 'sword' icon 'gourd' card.frame:showItem 'bow'");
  ASSERT_TRUE(waitFor("card.frame:spriteName() == 'bow'"));
  EXPECT_EQ(value(state), "gourd true star false") << "the last wish counts; what comes late goes on the first sprite";
  run("icon 'gourd'");
  // Now that the atlases are loaded, an icon of items1 goes on the second sprite and the first one
  // is switched off.
  EXPECT_EQ(value(state), "gourd false gourd true");
  EXPECT_EQ(value("card.spare:getAtlasName(), card.spare:width(), card.spare:GetLocalPosition()"), "items1 64 30 0 0");
  // An unknown name brings the first sprite back with its old picture and hides the second.
  run("icon 'no such thing'");
  EXPECT_EQ(value(state), "gourd true gourd false") << "never both";
  run("icon 'axe'");
  EXPECT_EQ(value(state), "axe true gourd false");
  run("icon 'no such thing'");
  EXPECT_EQ(value(state), "axe true gourd false");
  // Checked before the unknown type below causes its error.
  EXPECT_EQ(errors, std::vector<std::string>());

  run("res.SetItemIcon(card.findId, 201, 'axe', 9, true, -1, -1) res.DelayToUnLoad = 0");
  EXPECT_EQ(errorsWith("of the type 9"), 1);
  // Takes both atlases out of use. With a delay of 0 they are unloaded soon after.
  run("res.AddIconTypeAtlas(-1, 'items1') res.AddIconTypeAtlas(-1, 'items0')");
  wait(0.2);
  EXPECT_FALSE(UIResFacade::IsResLoaded("items0") || UIResFacade::IsResLoaded("items1"));
  UIResFacade::DelayToUnLoad = 30;
}

// Scripts and controls load, lose interest and let go in any order: each hears once of what he wants, and nothing stays
// that nobody holds.
TEST_F(Loading, FreshLoadsAreToldOnceAndLeaveNothing) {
  using Res = UIResFacade;
  const std::vector<std::string> views{"card", "plain", "book"}, pictures{"title", "glow"};
  // listen() counts the reports for a key and keeps their ids. haveAll() checks that each id kept
  // still leads to an object or a texture.
  run("told, got = {}, {} function listen(key) return CallBacks.add(function(ids) "
      "told[key], got[key] = (told[key] or 0) + 1, ids end, true) end "
      "function haveAll() for _, ids in pairs(got) do for _, id in ipairs(ids) do "
      "if not (res.GetObjByFindId(id) or res.GetTextureByFindId(id)) then return false end end end return true end");
  // Either a script's load, known by its key, or a control's, known by its callback.
  struct Load {
    std::string key;                                               // of a script's
    // Shared with the callback, as the vector may move the Load to another place when it grows.
    std::shared_ptr<int32_t> told = std::make_shared<int32_t>(0);  // of a control's
    LoadCallBack back;
    bool wanted = true;
  };
  // Goes on counting through all rounds, so a late report of an earlier round can't be taken for
  // one of a new load.
  int32_t last = 0;
  forRounds(20, [&](Round& round) {
    std::vector<Load> loads;
    std::vector<int32_t> held;  // by controls
    bool lost = false;
    const auto some = [&](const std::vector<std::string>& of) {
      std::vector<std::string> paths;
      for (const std::string& path : of)
        if (round.maybe()) paths.push_back(path);
      // An empty choice becomes the full list, so a load has at least one path.
      if (paths.empty()) paths = of;
      round.note(join(paths, " "));
      return paths;
    };
    const auto load = [&] {
      const bool isPicture = round.below(4) == 0;
      const std::vector<std::string> paths = some(isPicture ? pictures : views);
      const std::string key = toText(++last);
      // Loads of several views use their key as the uid too, so that letGo() can release them by
      // it. The others pass 0.
      run("id" + key + " = listen(" + key + ") res.LoadByPath(0, id" + key + ", false, {'" + join(paths, "', '") +
          "'}, " + (isPicture ? "true, 0)" : "false, " + (paths.size() > 1 ? key : "0") + ")"));
      loads.push_back({.key = key});
    };
    const auto control = [&] {
      Load& one = loads.emplace_back();
      // Half of the controls let go from within the report itself, the others keep the uid for
      // later.
      one.back = [&held, told = one.told, leaves = round.maybe()](int32_t uid) {
        ++*told;
        leaves ? Res::inst().ExeDestroyResourcesByUid(uid, true) : held.push_back(uid);
      };
      // The callback must be complete before this, as it can be called at once when the views are
      // loaded.
      Res::inst().ShapeLoad(some(views), one.back, false);
    };
    const auto tellings = [&](const Load& one) {
      return one.back ? *one.told : std::stoi(value("told[" + one.key + "] or 0"));
    };
    const auto loseInterest = [&] {
      if (loads.empty()) return;
      Load& one = loads[size_t(round.below(int32_t(loads.size())))];
      // Who has already been told can't lose interest any more. Without this the count expected at
      // the end would be wrong.
      if (!one.wanted || tellings(one) > 0) return;
      one.wanted = false;
      one.back ? Res::inst().UnloadShapeLoad(one.back) : run("res.Unload(id" + one.key + ")");
    };
    const auto letGo = [&] {
      // The list is emptied as it is read, so that no uid is given back twice.
      for (const int32_t uid : std::exchange(held, {})) Res::inst().ExeDestroyResourcesByUid(uid, true);
      run("for key, ids in pairs(got) do for _, id in ipairs(ids) do res.DestroyObject(id) end got[key] = nil end");
      for (const Load& one : loads)
        if (!one.back) Res::DestroyResourcesByUid(std::stoi(one.key));
    };
    for (int32_t left = round.below(15); left > 0; --left)
      round.step({{"load", load},
                  {"load", load},
                  {"a control loads", control},
                  {"lose interest", loseInterest},
                  {"lose interest", loseInterest},
                  {"look", [&] { run("for _, ids in pairs(got) do res.GetObjByFindId(ids[1]) end"); }},
                  {"let go", letGo},
                  {"unload it behind their back",
                   [&] {
                     // The ids may lead nowhere from now on, so haveAll() isn't required in this
                     // round. The number of reports still is.
                     lost = true;
                     run("luaBridge.manager.UIObjectBridgeManager.DestroyUIByName('" + round.oneOf(views) + "', true)");
                   }},
                  {"a frame", [&] { frame(); }},
                  {"time passes", [&] { wait(1); }}});
    // Exactly one report for who still wants it, and none for who doesn't.
    const auto isTold = [&](const Load& one) { return tellings(one) == int32_t(one.wanted); };
    // Loading runs beside the frames, so each frame is followed by a short sleep. The limit ends
    // the loop if a report never comes.
    for (int32_t i = 0; i < 1000 && !std::ranges::all_of(loads, isTold); ++i) frame(), sleepFor(0.001);
    // Time for a report that would be one too many.
    wait(0.5);
    for (const Load& one : loads) EXPECT_EQ(tellings(one), int32_t(one.wanted)) << one.key;
    EXPECT_TRUE(lost || is("haveAll()"));
    letGo();
    // With a short delay and a longer wait, a template or texture that is still loaded must be
    // held by someone, though everybody has let go.
    Res::DelayToUnLoad = 0.1f;
    wait(1);
    // Later rounds run with one second, so that templates can also go while their steps are under
    // way.
    Res::DelayToUnLoad = 1;
    for (const auto& all : {views, pictures})
      for (const std::string& path : all) EXPECT_FALSE(Res::IsResLoaded(path) || objects.GetUIResourece(path)) << path;
  });
  Res::DelayToUnLoad = 30;
}

// Odd rounds open the view with a mask, even ones in a layer with a direction. Each round also
// makes a copy, an icon and a click handler, which have to go with the view.
TEST_F(Loading, AHundredRoundsLeaveNothingBehind) {
  std::string afterTen;
  for (int round = 1; round <= 100; ++round) {
    open("card", "card", round % 2 ? "mask = true, fullScreen = true" : "layer = 'DefaultUI', direction = 'Left'");
    run("card.row.text.text = 'round' card.row:copy().icon:showItem 'coin' card.frame:onClick(function() end)");
    ASSERT_TRUE(waitFor("res.IsResLoaded 'items1'"));
    frame();
    run("View.close(card)");
    // Closing takes effect later, so the view's own cell has to be gone before anything is
    // counted.
    ASSERT_TRUE(waitFor("not res.inst:GetResCell(card.findId)"));
    frame();
    if (round == 10) afterTen = livingObjects();
  }
  EXPECT_EQ(livingObjects(), afterTen);
  EXPECT_EQ(errors, std::vector<std::string>());
}

}  // namespace
}  // namespace client
