// Views on their layers: depths, the mask, what slides, and how all fits the screen.
#include "app/Global.h"
#include "components/picking/Collider2DQuick.h"
#include "core/ShellHooks.h"
#include "cutscenes/CutSceneStage.h"
#include "tests/ui/views/view_world.h"
#include "ui/events/UICamera.h"
#include "ui/events/UIEventListener.h"
#include "ui/lists/UIScrollView.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIRoot.h"
#include "ui/sprites/UISprite.h"
#include "ui/views/UIPanelTweenExpand.h"
#include "ui/views/UIUtilBridge.h"
#include "ui/views/UIUtilsFacade.h"

namespace client {
namespace {

// Opens, hides, shows again and closes views, and checks what a player would see. The initialiser
// of `added` registers extra view sources before the tests run; open() brings such a view up under
// a name that scripts can use. The tests then act through `show` or through script code given to
// run(), and read the outcome from the objects or with value(). Many changes take time, so frame()
// and wait() stand between an act and its check. The views share one root with its mask and
// furniture, so the order in which they open decides the depths expected.
class Showing : public ViewWorld {
 protected:
  UIShowFacade& show = UIShowFacade::inst();

  // The path starts below the root and must exist, as the result of the search is used unchecked.
  Transform& node(const std::string& path) { return *show.uirootComponent->transform().find(path); }
  UIPanel& mask() { return *node("photohidelayer/reduceDWLayer").object().get<UIPanel>(); }
  // 0 while it is off.
  float maskAlpha() {
    // The sprite is searched for anew at each call, since the search finds none while the mask is
    // off.
    const UISprite* sprite = mask().object().getInChildren<UISprite>();
    return sprite ? sprite->GetAlpha() : 0;
  }
  // Reads 0 while that side of the furniture is in its place; out of sight, the left side is at
  // -700 and the right side at 700.
  float furnitureX(const std::string& name = "leftTran") {
    return node("photohidelayer/defaultlayer/" + name).localPosition().x;
  }
  // The alpha has to be almost 1, so a view that is still fading in doesn't count. The position
  // isn't looked at: tests that care about it check it themselves.
  static bool shown(int32_t findId) {
    const SceneObject* object = UIResFacade::GetObjByFindId(findId);
    return object && object->active() && object->get<UIPanel>()->GetAlpha() > 0.99f;
  }
};

// A namespace variable is used for its initialiser, which runs before the first test; the value
// itself says nothing.
const bool added = [] {
  // "day" and, in the next view, "night" leave their group to what the part gives, while "east"
  // and "west" both name group 7.
  ViewSources::more()["daytime"] = R"({"UIPanel": {}, "children": [
    {"name": "day", "use": "parts/radio", "bind": "UIToggle", "UIToggle": {"startsActive": true}},
    {"name": "east", "use": "parts/radio", "bind": "UIToggle", "UIToggle": {"startsActive": true, "group": 7}}]})";
  ViewSources::more()["nighttime"] = R"({"UIPanel": {}, "children": [
    {"name": "night", "use": "parts/radio", "bind": "UIToggle", "UIToggle": {"startsActive": true}},
    {"name": "west", "use": "parts/radio", "bind": "UIToggle", "UIToggle": {"startsActive": true, "group": 7}}]})";
  // Two ways to keep to the upper right corner. The anchors of "corner" reach from 20 inside the
  // edges to the edges themselves, so its middle lies 10 inside; "mark" lies right on the corner.
  ViewSources::more()["edges"] = R"({"UIPanel": {}, "children": [
    {"name": "corner", "bind": "UIWidget", "UIWidget": {"mWidth": 20, "mHeight": 20,
      "leftAnchor": {"target": "#..", "relative": 1, "absolute": -20}, "rightAnchor": {"target": "#..", "relative": 1},
      "bottomAnchor": {"target": "#..", "relative": 1, "absolute": -20}, "topAnchor": {"target": "#..", "relative": 1}}},
    {"name": "mark", "bind": true, "UIAnchor": {"side": "eTopRight"}}]})";
  // Here "corner" is anchored to "back" and not to the panel, so its place tells how large the
  // background has become.
  ViewSources::more()["picture"] = R"({"UIPanel": {}, "children": [
    {"name": "window", "bind": true, "children": [
      {"name": "back", "bind": "UIWidget", "UIWidget": {}, "AutoFullScreenBG": {}},
      {"name": "corner", "bind": true, "UIWidget": {"mWidth": 20, "mHeight": 20,
        "leftAnchor": {"target": "#back", "relative": 1, "absolute": -20},
        "rightAnchor": {"target": "#back", "relative": 1},
        "bottomAnchor": {"target": "#back", "relative": 1, "absolute": -20},
        "topAnchor": {"target": "#back", "relative": 1}}}]}]})";
  // The window comes to rest at a height of 20, off the middle, which the background has to make
  // up for.
  ViewSources::more()["drawer"] = R"({"UIPanel": {}, "children": [
    {"name": "window", "bind": true, "TweenPosition": {"from": [-300, 0, 0], "to": [0, 20, 0], "duration": 0.2},
     "children": [{"name": "back", "bind": true, "UIWidget": {}, "AutoFullScreenBG": {}}]}]})";
  // Both children have the same depths, with the inner panel 12 above the outer one, so whichever
  // is on top needs the same room.
  ViewSources::more()["seasons"] = R"({"UIPanel": {}, "children": [
    {"name": "day", "UIPanel": {"mDepth": 3}, "children": [{"name": "sun", "UIPanel": {"mDepth": 15}}]},
    {"name": "night", "UIPanel": {"mDepth": 3}, "children": [{"name": "moon", "UIPanel": {"mDepth": 15}}]}]})";
  ViewSources::more()["hat"] =
      R"({"UIPanel": {"mDepth": 2}, "children": [{"name": "feather", "UIPanel": {"mDepth": 5}}]})";
  // The middle of the clipped region is 30 above the panel's own, and the last row lies far below
  // it, so that there is enough to scroll.
  ViewSources::more()["column"] = R"({"UIPanel": {"mClipping": "eSoftClip", "mClipRange": [0, 30, 100, 100]},
    "UIScrollView": {"movement": "eVertical"}, "children": [
      {"name": "first", "UIWidget": {}},
      {"name": "third", "bind": true, "pos": [0, -200], "UIWidget": {}},
      {"name": "last", "pos": [0, -900], "UIWidget": {}}]})";
  // The same list with its rows going up instead of down.
  ViewSources::more()["tower"] = R"({"UIPanel": {"mClipping": "eSoftClip", "mClipRange": [0, 0, 100, 100]},
    "UIScrollView": {"movement": "eVertical"}, "children": [
      {"name": "first", "UIWidget": {}},
      {"name": "third", "bind": true, "pos": [0, 200], "UIWidget": {}},
      {"name": "last", "pos": [0, 900], "UIWidget": {}}]})";
  return true;
}();

// The cutscene and the scripts may both ask for the root. In the first round the scripts ask right
// after the cutscene, in the second once the root is there; either way they must be answered, and
// there must be one root.
TEST_F(Showing, AStoryMayNeedTheRootBeforeTheScriptsDo) {
  for (const bool isThere : {false, true}) {
    // Drops what the facade holds, so that each round starts by asking for the root anew.
    objects.UnInitSingleton();
    CutSceneStage::AskForUIRoot();
    if (isThere) ASSERT_TRUE(waitFor("show.inst.uirootComponent"));
    run("heard.root = nil show.InitRoot(hear 'root')");
    ASSERT_TRUE(waitFor("heard.root"));
    EXPECT_GT(open("view", "plain"), 0);
    EXPECT_EQ(UIRoot::list().size(), 1u);
  }
}

TEST_F(Showing, ViewsShareTheirGroupsOfTogglesButForThoseThatThePackerNumbers) {
  const std::string choices = "a.day:GetValue(), b.night:GetValue(), a.east:GetValue(), b.west:GetValue()";
  SceneObject& first = *UIResFacade::GetObjByFindId(open("a", "daytime"));
  frame();
  open("b", "nighttime");
  frame();
  // "day" and "night" don't disturb each other, but "west" opens switched on and, sharing group 7
  // across views, switches "east" off.
  EXPECT_EQ(value(choices), "true true false true");
  run("a.east:SetValue(true)");
  EXPECT_EQ(value(choices), "true true true false");

  open("c", "nighttime");
  frame();
  EXPECT_EQ(value("a.east:GetValue(), c.west:GetValue()"), "false true") << "a view opens with its own choice";
  run("a.east:SetValue(true)");
  // A toggle in a view that is switched off is left out when its group changes, so "east" keeps
  // its value while "west" is chosen, and both are on afterwards.
  first.setActive(false);
  run("c.west:SetValue(true)");
  first.setActive(true);
  EXPECT_EQ(value("a.east:GetValue(), c.west:GetValue()"), "true true") << "and shows again with it";
}

// Follows the depths in one layer while views open, open again, take children and go. The card
// covers 6012 to 6017, since its inner panel lies 5 above its root.
TEST_F(Showing, ViewsOfALayerLieAboveOneAnother) {
  const int32_t first = open("a", "card");
  EXPECT_EQ(value("show.GetObjRootPanelDepth(a.findId), a.inner:depth()"), "6012 6017");
  const int32_t bar = open("bar", "ui_comm_currency_bar"), second = open("b", "plain", "mask = 0.5");
  EXPECT_EQ(show.GetAllMaxDepth(5),
            "\ncard,maxDepth:6017,minDepth:6012\nplain,maxDepth:6029,minDepth:6029"
            "\nui_comm_currency_bar,maxDepth:6028,minDepth:6028");
  // One above the highest depth in use, which is the plain view's 6029.
  EXPECT_EQ(show.GetLayerMaxDepth(5), 6030);
  UIResFacade::DestroyObject(bar);

  // One that is opened again is listed again, until it closes once; a guide gets room.
  show.OpenView(1, first, {.layerType = 5}, 0, true);
  const std::string card = "\ncard,maxDepth:6085,minDepth:6080", plain = "\nplain,maxDepth:6029,minDepth:6029";
  // The last argument of OpenView makes the difference: the card goes to 6080, 51 above the plain
  // view, where other views here come 11 above the one below.
  EXPECT_EQ(show.GetAllMaxDepth(5), card + plain + card);
  // The card is on top now but asks for no mask, so the mask stays one below the plain view.
  EXPECT_EQ(mask().depth(), 6028);
  show.CloseView(first, false, false);
  // A single close takes away both entries of the card.
  EXPECT_EQ(show.GetAllMaxDepth(5), plain);
  show.OpenView(1, first, {.layerType = 5}, 0, true);
  run("show.ChangeDepthValue(a.findId, a.inner.id, 10) show.SetChildDepth(a.findId, b.findId)");
  EXPECT_EQ(value("a.inner:depth(), show.GetUIParentId(a.findId, 201, false) == a.findId"), "6135 true");
  // A child that is put on top each time it shows stays where it is.
  const std::string depth = value("show.GetObjRootPanelDepth(b.findId)");
  run("show.SetChildDepth(a.findId, b.findId) show.SetChildDepth(a.findId, b.findId)");
  EXPECT_EQ(value("show.GetObjRootPanelDepth(b.findId)"), depth);
  UIResFacade::DestroyObject(first);
  UIResFacade::DestroyObject(second);
  // An emptied layer falls back to its base, 6000 for layer 5. The base of 8000 for Alert is why a
  // mask there lies at 8012 in a later test.
  EXPECT_EQ(value("show.GetLayerMaxDepth(5), show.GetLayerMaxDepth(12), show.LayerDepth[show.Alert]"), "6000 0 8000");
  EXPECT_EQ(errors, std::vector<std::string>());
}

// Putting a child on top must not push its depth up with each turn, or the view would in the end
// grow past the one above it.
TEST_F(Showing, ChildrenThatTakeTurnsOnTopStayBelowTheNextView) {
  UIToSceneComponent& view = *show.GetView(open("a", "seasons"));
  open("b", "plain");
  for (int turn = 0; turn < 9; ++turn) {
    SceneObject& child = view.obj->transform().find(turn % 2 ? "night" : "day")->object();
    show.PutOnTop(view, child);
    // The same in all nine turns. The inner panel is 12 higher, which gives the 6040 in the list
    // below, still under the plain view's 6051.
    EXPECT_EQ(child.get<UIPanel>()->depth(), 6012 + 16);
    EXPECT_EQ(show.GetAllMaxDepth(5), "\nseasons,maxDepth:6040,minDepth:6012\nplain,maxDepth:6051,minDepth:6051");
  }
}

// The depths in the template are 2 and 5. The root goes to 6020, 3 above the card's 6017, and the
// feather keeps its distance of 3, so the view ends at 6023. Doing it twice must not raise either.
TEST_F(Showing, AChildFromItsTemplateKeepsItsDepthsAboveTheView) {
  const int32_t view = open("a", "card");
  run("res.LoadByPath(0, hear 'hat', false, {'hat'}, false, 0)");
  ASSERT_TRUE(waitFor("heard.hat"));
  for (int i = 0; i < 2; ++i) {
    run("show.SetChildDepth(a.findId, heard.hat[1])");
    EXPECT_EQ(value("show.GetObjRootPanelDepth(heard.hat[1])"), "6020");
    EXPECT_EQ(show.GetView(view)->maxDepth(), 6023);
  }
}

// The views open at 6012, 6028 and 6039. The middle one goes, the first is hidden and shown again,
// and neither the gap nor the return moves the remaining two.
TEST_F(Showing, AViewThatComesBackLeavesTheOthersDepthsAlone) {
  const int32_t first = open("a", "card"), second = open("b", "plain");
  open("c", "plain");
  UIResFacade::DestroyObject(second);
  show.HideView(first);
  show.ReShowView(first);
  EXPECT_EQ(show.GetAllMaxDepth(5), "\ncard,maxDepth:6017,minDepth:6012\nplain,maxDepth:6039,minDepth:6039");
}

// A hidden view keeps its place in the order: the second card opens at 6028, although nothing is
// seen at 6012, so the first can return to its old depths.
TEST_F(Showing, AViewThatComesBackTakesNobodysDepths) {
  const int32_t first = open("a", "card");
  show.HideView(first);
  open("b", "card");
  show.ReShowView(first);
  EXPECT_EQ(show.GetAllMaxDepth(5), "\ncard,maxDepth:6017,minDepth:6012\ncard,maxDepth:6033,minDepth:6028");
}

TEST_F(Showing, TheMaskLiesBelowTheTopmostMaskedView) {
  const int32_t lower = open("a", "plain", "mask = 0.5"), upper = open("b", "plain", "mask = 0.8, layer = 'Alert'");
  EXPECT_EQ(std::pair(mask().depth(), maskAlpha()), std::pair(8012, 0.8f));
  // The head layer is moved aside while a mask is on and returns to 0 once the last masked view
  // has gone.
  EXPECT_EQ(node("headlayer").localPosition().x, 5000);
  frame();
  show.HideView(upper);  // with its mask
  // With the upper view hidden, the mask passes to the lower one and takes on its strength.
  EXPECT_EQ(std::pair(shown(upper), maskAlpha()), std::pair(false, 0.5f));
  show.ReShowView(upper);
  frame();
  EXPECT_EQ(std::pair(shown(upper), maskAlpha()), std::pair(true, 0.8f));
  show.HideView(upper);
  show.CloseView(upper, false, false);
  // Closing a view that is already hidden must leave the mask with the lower view.
  EXPECT_EQ(std::pair(mask().depth(), maskAlpha()), std::pair(6012, 0.5f));
  EXPECT_FALSE(show.GetMaskChangeState());
  UIResFacade::DestroyObject(lower);  // while it is open
  EXPECT_EQ(maskAlpha(), 0);
  EXPECT_TRUE(show.GetMaskChangeState());
  EXPECT_EQ(node("headlayer").localPosition().x, 0);
}

TEST_F(Showing, WhatIsClosedMeanwhileIsNotShownLater) {
  const int32_t view = open("a", "plain");
  frame();
  ASSERT_TRUE(shown(view));
  show.HideView(view);
  EXPECT_FALSE(shown(view));
  // Shown and hidden again with no frame between. The wait gives a show that is still pending the
  // time to come through, which it must not.
  show.ReShowView(view);
  show.HideView(view);
  wait(0.5);
  EXPECT_FALSE(shown(view));

  // Moved away instead of switched off, and back.
  const ViewSettings moving{.layerType = 5, .isSetActiveClose = false};
  show.OpenView(1, view, moving);
  wait(0.2);
  show.CloseView(view, false, false);
  // Such a view stays active and is moved far off, so activeSelf alone doesn't tell whether it is
  // closed.
  EXPECT_EQ(value("a:activeSelf(), a:GetLocalPosition()"), "true 10000 10000 0");
  EXPECT_FALSE(shown(view)) << "parts of it may follow the screen";
  run("facade = CCore.UI.UIShowFacade.inst");
  // The first call takes the view off the list of those moved away, so the second finds nothing to
  // remove.
  EXPECT_EQ(value("facade:RemoveFakeCloseUI(a.findId), facade:RemoveFakeCloseUI(a.findId)"), "true false");
  // The first round ends with the view moved away, so the second has to fetch it back although its
  // new settings say that it is to be switched off.
  for (const bool isSwitchedOff : {false, true}) {  // when it closes next
    show.OpenView(1, view, {.layerType = 5, .isSetActiveClose = isSwitchedOff});
    wait(0.2);
    EXPECT_EQ(value("a:activeSelf(), a:GetLocalPosition()"), "true 0 0 0");
    EXPECT_TRUE(shown(view));
    show.CloseView(view, false, false);
  }
}

// Views of all kinds are told to open (O), hide (H), come back (R), close (C), close as if they were hidden (h) or
// close without their fade (K), every 7 frames or, in the second column, every 2. What players see after
// each step, and at the end: the view, "moving", "away" (far off) or "-"; then + while it has a place in its layer's
// order, m for the mask, o while the furniture is out, and d when scripts are told to destroy it.
TEST_F(Showing, ViewsComeAndGo) {
  using S = ViewSettings;
  // Each string has one entry per step and a last one for the end, so 12 for calm and 14 for
  // hurried. In the first row the seventh entry is "view" without +: coming back after a close
  // shows the view but gives it no place in the order.
  const struct {
    S settings;
    std::string calm, hurried;
  } rows[] = {
      {S{}, "view+ - view+ - view+ - view - - view+ view view ", "view+ - view+ - view+ - - - view+ - - view - - "},
      {S{.isShowMask = true}, "view+m - view+m - view+m - viewm - - view+m view view ",
       "view+m - view+m - view+m - - - view+m - - viewm - - "},
      {S{.isDefaultUITween = true}, "view+o - view+o - view+o - viewo - - view+o - - ",
       "view+o - view+o - view+o - - - view+o - - viewo - - "},
      {S{.isSetActiveClose = false}, "view+ away view+ away view+ away view away away view+ view view ",
       "view+ away view+ away view+ away away away view+ away away view away away "},
      {S{.isSelfTween = true, .isDefaultUITween = true}, "view+o - view+o -d view+o - viewo - -d view+o - - ",
       "moving+o moving moving+o - moving+o - - - moving+o moving - movingo moving -d "},
      {S{.isShowMask = true, .isSelfTween = true, .isDefaultUITween = true},
       "view+mo - view+mo -d view+mo - viewmo - -d view+mo - - ",
       "moving+mo moving moving+mo moving moving+mo moving moving - moving+mo moving moving movingmo moving -d "},
  };
  const int32_t view = open("a", "plain");
  // Brings the view to a known start: closed, and without a fade that could run into the first
  // row.
  show.CloseView(view, true, true);
  // The scripts' way to destroy a view is replaced by one that just notes a d, so the same view
  // lasts through all rows.
  run("told = '' UIShowMgr.CallControlDestroyById = function() told = told .. 'd' end");
  const auto seen = [&] {
    const SceneObject& object = *UIResFacade::GetObjByFindId(view);
    const Vec3 at = object.transform().localPosition();
    // The order matters: a view moved away is still active, so the distance is asked before the
    // alpha. What is neither off, far away nor fully in place counts as moving.
    std::string all = !object.active() ? "-" : at.x > 9000 ? "away" : shown(view) && at.y == 0 ? "view" : "moving";
    // There is just one view in this test, so a list that isn't empty means that it has its place.
    if (!show.GetAllMaxDepth(5).empty()) all += '+';
    if (show.GetCurMaskState()) all += 'm';
    if (show.panelTween->isOut()) all += 'o';
    all += value("told");
    // Emptied after each reading, so that a d belongs to the step after which it is seen.
    run("told = ''");
    return all + ' ';
  };
  for (auto [settings, calm, hurried] : rows) {
    // The row was copied by the loop, so its settings can be changed here.
    settings.layerType = UIShowFacade::MainUI;
    const auto play = [&](const std::string& steps, int frames) {
      std::string all;
      for (const char step : steps) {
        if (step == 'O') show.OpenView(1, view, settings);
        if (step == 'H') show.HideView(view);
        if (step == 'R') show.ReShowView(view);
        if (step == 'C' || step == 'h' || step == 'K') show.CloseView(view, step == 'h', step == 'K');
        for (int i = 0; i < frames; ++i) frame();
        all += seen();
      }
      // Longer than the movements take, so the last entry is the state in which everything comes
      // to rest.
      wait(0.5);
      return all + seen();
    };
    EXPECT_EQ(play("OHRCOKRHCOh", 7), calm);
    show.CloseView(view, true, true);
    EXPECT_EQ(play("OCOHRHCKOCHRC", 2), hurried);
  }
}

// The six calls leave four errors in all, so not every one of them is logged; what matters as well
// is that they do no other harm to the test.
TEST_F(Showing, WhatCannotBeDoneIsLogged) {
  const int32_t view = open("a", "plain");
  show.CloseView(4711, false, false);
  show.OpenView(1, 4711, {.layerType = 5});
  show.OpenView(1, view, {.layerType = UIShowFacade::DragDrop});
  run("show.SetChildDepth(4711, a.findId) show.HideView(4711) show.PlaySingleDirectionAnim(99, true)");
  EXPECT_EQ(errors.size(), 4u);
}

TEST_F(Showing, TheFurnitureIsOutWhileAFullScreenViewIsOpen) {
  const int32_t first = open("a", "plain", "fullScreen = true"), second = open("b", "plain", "fullScreen = true");
  // False while the furniture is on its way and true again once it rests, as checked after the
  // wait.
  EXPECT_FALSE(shellHooks().canOpAnchors());
  wait(0.5);
  EXPECT_TRUE(shown(first) && shellHooks().canOpAnchors());
  EXPECT_EQ(furnitureX(), -700);

  // Both close, and the first comes back in time.
  run("show.PlaySingleDirectionAnim(2, true) show.PlaySingleDirectionAnim(2, true)");
  show.CloseView(first, false, false);
  show.CloseView(second, false, false);
  frame();
  // Opened again with its own settings while its close is still under way, which must call off
  // both the return of the furniture and its destruction.
  show.OpenView(first, first, *show.GetView(first));
  wait(0.5);
  EXPECT_TRUE(shown(first));
  EXPECT_FALSE(UIResFacade::GetObjByFindId(second)) << "the scripts were told to destroy it";
  EXPECT_EQ(furnitureX(), -700);

  UIResFacade::DestroyObject(first);
  wait(0.5);
  // The left side comes back as no view keeps it out any more. The right side stays at 700,
  // because direction 2 was also sent out by itself.
  EXPECT_EQ(std::pair(furnitureX(), furnitureX("rightTran")), std::pair(0.f, 700.f));
  EXPECT_EQ(value("show.IsPlayingTween(), show.GetAllHideUIDirection(), show.IsAllDefaultUIHide()"), "false {2} false");
  // One removal is enough although the direction was sent out twice: such requests aren't counted.
  run("show.RemoveSingleDirectionAnim(2)");
  wait(0.5);
  EXPECT_EQ(furnitureX("rightTran"), 0);
  EXPECT_EQ(show.panelTween->GetLayerDirectionTran(8, "Left"), &node("photohidelayer/defaultlayer/leftTran"));
  EXPECT_EQ(show.panelTween->GetLayerDirectionTran(8, "Default"), &node("photohidelayer/defaultlayer"));
}

TEST_F(Showing, WhatKeepsToTheScreensEdgesLiesThereWhenAllHasComeIn) {
  const int32_t left = open("furniture", "edges", "layer = 'DefaultUI', direction = 'Left'");
  const int32_t full = open("full", "edges", "fullScreen = true");
  wait(0.5);
  const auto places = [&](const std::string& view) {
    return value(view + ".corner:GetLocalPosition(), " + view + ".mark:GetLocalPosition()");
  };
  // Half the screen is 640 by 360. The mark lies right there, and the middle of the 20 wide corner
  // lies 10 further in on both axes.
  const std::string there = "630 350 0 640 360 0";
  EXPECT_EQ(places("full"), there);

  // Opened and resized while the furniture is out.
  open("late", "edges", "layer = 'DefaultUI', direction = 'Right'");
  wait(0.2);
  ASSERT_EQ(furnitureX("rightTran"), 700);
  // The right side is 700 off its place at this moment, yet the anchors are reckoned as if it were
  // in; otherwise the view would be off by 700 when the furniture returns.
  EXPECT_EQ(places("late"), there);
  UIResFacade::GetObjByFindIdAndComponentID(left, 1)->transform().setLocalPosition({1, 2, 0});
  // A view named by GetShieldUIDs is passed over when the anchors are updated, so the corner stays
  // at 1 2 until the list is empty again.
  run("function UIShowMgr.GetShieldUIDs() return {furniture.findId} end");
  show.UpdateAnchorsWhenFocus();
  EXPECT_EQ(places("furniture"), "1 2 0 640 360 0") << "the player may have moved it";
  run("function UIShowMgr.GetShieldUIDs() return {} end");
  show.UpdateAnchorsWhenFocus();
  EXPECT_EQ(places("furniture"), there);
  setResolution(160, 120, false);
  frame();
  show.MoveAnchors();
  show.UpdateAnchorsWhenFocus();
  frame();
  // The interface keeps its height of 720, so a 4:3 screen is 960 wide. Half of it is 480, less 10
  // for the corner.
  for (const char* view : {"furniture", "late", "full"}) EXPECT_EQ(places(view), "470 350 0 480 360 0") << view;
  show.CloseView(full, false, true);
  wait(0.5);
  EXPECT_EQ(furnitureX(), 0);
}

TEST_F(Showing, AFullScreenBackgroundSlidesWithItsWindow) {
  run("util.SetFitWidthHeight(160, 90, 0)");
  const int32_t view = open("a", "picture");
  frame();
  const int wide = std::stoi(value("a.back:width()"));
  EXPECT_GE(wide, 1285);
  // The corner lies 10 inside the edge of the background, not of the screen: with a width of 1285
  // that is 642 - 10 = 632.
  EXPECT_EQ(value("a.corner:GetLocalPosition()"), std::to_string(wide / 2 - 10) + " 352 0") << "at the first picture";
  for (const int width : {160, 120}) {
    // Stands for a window caught in the middle of its slide. If the background were centred on the
    // screen now, it would be 1280 off once the window is back.
    run("a.window.localPosition = {-1280, 0, 0}");
    show.HideView(view);
    setResolution(width, width == 160 ? 90 : 120, false);
    frame();
    show.MoveAnchors();
    show.ReShowView(view);
    frame();
    EXPECT_EQ(value("a.back:GetLocalPosition()"), "0 0 0") << width;
  }
  open("b", "drawer");
  wait(0.5);
  // At rest the two heights cancel out, 20 and -20, so the background is centred on the screen
  // although its window isn't.
  EXPECT_EQ(value("b.window:GetLocalPosition()") + ", " + value("b.back:GetLocalPosition()"), "0 20 0, 0 -20 0");
}

TEST_F(Showing, FurnitureThatIsHiddenOrLeftAloneComesBackToo) {
  const int32_t first = open("a", "plain"), second = open("b", "plain");
  // Index 1 exempts the left side, so the first view sends out the right one alone; -1, set
  // further down, exempts neither.
  ViewSettings settings{.layerType = UIShowFacade::MainUI, .isDefaultUITween = true, .noTweenDirIndex = 1};
  show.OpenView(first, first, settings);
  wait(0.5);
  EXPECT_EQ(std::pair(furnitureX(), furnitureX("rightTran")), std::pair(0.f, 700.f));
  settings.noTweenDirIndex = -1;
  show.OpenView(second, second, settings);
  wait(0.5);
  EXPECT_EQ(furnitureX(), -700);
  show.CloseView(second, false, false);
  wait(0.5);
  // The second view gives both sides back, but the first is still open and still wants the right
  // one out.
  EXPECT_EQ(std::pair(furnitureX(), furnitureX("rightTran")), std::pair(0.f, 700.f));

  // Direction 2 is hidden at the moment when it should slide in; it must be in its place when it
  // is visible again.
  show.panelTween->SetDirVisible(2, false);
  show.CloseView(first, false, false);
  wait(0.5);
  show.panelTween->SetDirVisible(2, true);
  wait(0.5);
  EXPECT_EQ(furnitureX("rightTran"), 0);
}

// The collider belongs to the window but has to cover the screen, so each frame it undoes the
// window's shift and scale. At a scale of 0.5 and a shift of 200 it is twice the screen's size and
// offset by -400.
TEST_F(Showing, ABlockerCoversTheScreenWhileItsWindowMovesAndGrows) {
  const int32_t view = open("a", "plain");
  const auto& box = *UIResFacade::GetObjByFindIdAndComponentID(view, 1)->get<BoxCollider2DQuick>();
  run("util.SetFitWidthHeight(1280, 720, " + std::to_string(SafeAreaUtils::UI_Fit_Scale) + ")");
  // The two values are distances from the middle, hence the doubling.
  const Vec2 screen(2 * UIUtilBridge::UIScreenRight, 2 * UIUtilBridge::UIScreenTop);
  ASSERT_GT(screen.y, 700);
  for (const float scale : {0.f, 0.5f, 1.f}) {
    Transform& window = UIResFacade::GetObjByFindId(view)->transform();
    window.setLocalPosition({200, 0, 0});
    window.setLocalScale(Vec3(scale));
    frame();
    // At a scale of 0 there is no size to compare with, but the frame has run, and the next scale
    // shows that the collider recovers from it.
    if (scale == 0) continue;
    EXPECT_LT(glm::length(box.size - screen / scale), 0.1f);
    EXPECT_LT(glm::length(box.offset - Vec2(-200 / scale, 0)), 0.1f);
  }
}

TEST_F(Showing, AClickAnywhereIsToldOnce) {
  // Registers the function with the scripts; the number that comes back is what OpenView takes as
  // its callback.
  const std::string callback = value("CallBacks.add(function() taps = (taps or 0) + 1 end)");
  show.OpenView(1, open("a", "plain"), {.layerType = UIShowFacade::Alert}, std::stoi(callback));
  auto& catcher = *node("photohidelayer/alertlayer/eventLayer").object().get<UIEventListener>();
  catcher.OnPress(true);
  ASSERT_TRUE(catcher.object().active());
  catcher.OnPress(false);
  // A tap brings a press, a release and a click. They must count as one, after which the catcher
  // switches itself off.
  catcher.OnClick();
  frame();
  EXPECT_EQ(value("taps"), "1");
  EXPECT_FALSE(catcher.object().active());
}

// Each view's handler writes its own name, so `back` tells which one was asked. With both hidden,
// View.back() finds no one and returns false.
TEST_F(Showing, AHiddenViewLeavesTheBackKeyToTheOneBelow) {
  for (const std::string name : {"a", "b"})
    open(name, "plain", "mask = true, onBack = function() back = '" + name + "' end");
  run("View.hide(b) View.back()");
  EXPECT_EQ(value("back, View.isWindowOpen()"), "a true");
  run("View.hide(a)");
  EXPECT_EQ(value("View.back(), View.isWindowOpen()"), "false false");
  run("View.show(a) View.show(b) View.back()");
  EXPECT_EQ(value("back"), "b");
}

// Two parts of the card's row are hung into another view. They still follow the row when it is
// switched off and go when the card closes, but a copy of the row has no hold on them.
TEST_F(Showing, AllThatWasMovedOutOfAPartEndsWithItsView) {
  open("a", "card");
  const Transform& hall = UIResFacade::GetObjByFindId(open("b", "plain"))->transform();
  // The moved parts are added at the end, so they are the children from this index on.
  const int own = hall.childCount();
  run("for _, part in ipairs {a.row.icon, a.row.text} do "
      "util.BindActiveAndChangeParent(a.findId, part.id, b.findId, 0, false) end");
  run("a.row:copy():SetActive(false)");
  for (const int i : {0, 1}) EXPECT_TRUE(hall.child(own + i).object().active()) << "a copy has no part in them";
  run("a.row:SetActive(false)");
  for (const int i : {0, 1}) EXPECT_FALSE(hall.child(own + i).object().active());
  run("View.close(a)");
  frame();
  EXPECT_EQ(hall.childCount(), own);
}

TEST_F(Showing, TheRootAndABlockerFollowTheScreen) {
  const int32_t view = open("a", "plain");
  const auto& box = *UIResFacade::GetObjByFindIdAndComponentID(view, 1)->get<BoxCollider2DQuick>();
  const Transform& catcher = node("photohidelayer/alertlayer/eventLayer");
  catcher.object().setActive(true);
  const auto& catching = *catcher.find("coliderWidget")->object().get<UIWidget>();
  const float narrowest = SafeAreaUtils::UI_Fit_Scale;
  // Going to 4 and back shows that the collider shrinks again as well as grows.
  for (const float scale : {narrowest, 4.f, narrowest}) {
    run("util.SetFitWidthHeight(1280, 720, " + std::to_string(scale) + ")");
    frame();
    // The box's numbers go through the scripts too, so both sides are written in the same form.
    EXPECT_EQ(value(std::to_string(box.size.x / 2) + ", " + std::to_string(box.size.y / 2)),
              value("util.UIScreenRight, util.UIScreenTop"));
    EXPECT_TRUE(float(catching.width()) >= box.size.x && float(catching.height()) >= box.size.y);
  }
  setResolution(200, 100, false);
  Global::originalScreenSize = {2880, 1440};
  SafeAreaUtils::isUIFitWidth = false;
  SafeAreaUtils::SetNotchHeight(100);
  // The changes above take effect with this call, which works out the edges anew.
  shellHooks().refitInterface();
  // At 2:1 the interface is 1440 by 720, so the edges are at 720 and 360. The notch of 100 is
  // measured on the original 2880, which makes 50 here: -720 + 50 = -670. The right side has no
  // notch.
  EXPECT_EQ(value("util.UIScreenLeft, util.UIScreenTop, util.UIScreenLeftWithNotch, util.GetLeftAdpateAnchor(), "
                  "util.GetRightAdpateAnchor()"),
            "-720 360 -670 -670 720");
  // The notch is shared by the whole program, so it is set back.
  SafeAreaUtils::SetNotchHeight(0);
  setResolution(1920, 1080, false);
  shellHooks().refitInterface();
  EXPECT_FLOAT_EQ(UICamera::s_touchFoucsRadius, 2 * 11 / 1080.f);
}

TEST_F(Showing, PanelsArePlacedByRules) {
  UIPanel& panel = *UIResFacade::GetObjByFindId(open("a", "plain"))->get<UIPanel>();
  panel.setClipping(eClipping::eSoftClip);
  panel.setBaseClipRegion({0, 7, 400, 300});
  panel.setClipOffset({5, 0});
  panel.transform().setLocalPosition({1.5f, 2.5f, 3});
  // Indexed by rule. The region is 400 by 300 with its middle at 5, 7. At the left that gives -640
  // + 200 - 5 + 10 = -435, at the top 360 - 150 - 7 - 20 = 183. An axis that a rule leaves alone
  // keeps the panel's own value without its fraction, 1 or 2. The last rule is unknown and gives
  // zero.
  const Vec3 places[] = {{10, 20, 0},    {-5, -7, 0},   {-435, 2, 0},    {1, 183, 0},    {425, 2, 0}, {1, -197, 0},
                         {-435, 183, 0}, {425, 183, 0}, {-435, -197, 0}, {425, -197, 0}, {0, 0, 0}};
  // Twice the pixels must not change a thing, since places are in units of the interface.
  for (const int pixels : {1, 2}) {
    setResolution(1280 * pixels, 720 * pixels, false);
    for (int32_t rule = 0; rule <= 10; ++rule)
      EXPECT_EQ(UIUtilsFacade::UIPanelLayout(panel.transform(), rule, 10, 20, true, false), places[rule]) << rule;
  }
  panel.setClipping(eClipping::eConstrainButDontClip);
  EXPECT_EQ(UIUtilsFacade::UIPanelLayout(panel.transform(), eUIPositionFacadeType::eCenter, 0, 0, true, false), Vec3());
  // One that doesn't clip is as large as the screen.
  panel.setClipping(eClipping::eNone);
  for (const int percent : {50, 100, 200}) {
    setResolution(1280 * percent / 100, 720 * percent / 100, false);
    EXPECT_EQ(UIUtilsFacade::UIPanelLayout(panel.transform(), eUIPositionFacadeType::eRightTop, 10, 20, true, false),
              Vec3(-10, -20, 0));
    frame();
    // Half the resolution keeps 640 by 360, while twice the resolution doubles both.
    EXPECT_EQ(panel.drawCallClipRange, Vec4(0, 0, 640, 360) * std::max(1.f, float(percent) / 100));
  }
}

TEST_F(Showing, AListFindsTheItemThatItIsSentTo) {
  SceneObject& list = *UIResFacade::GetObjByFindId(open("a", "column"));
  frame();
  for (const bool atTop : {false, true}) {
    if (atTop) list.get<UIScrollView>()->ResetPosition();  // without the room above the first row
    const float top = list.transform().localPosition().y;
    for (int again = 0; again < 2; ++again) {
      run("util.SetPanelOffsetByItem(a.findId, 0, a.findId, a.third.id, -10)");
      // The row lies at -200 and the distance asked for is -10, so the list goes up by 210. It is
      // reckoned from the top and not from where the list is, so a second call changes nothing.
      EXPECT_FLOAT_EQ(list.transform().localPosition().y, top + 210);
    }
  }
  // Rows that go up begin at the bottom.
  SceneObject& tower = *UIResFacade::GetObjByFindId(open("b", "tower"));
  frame();
  for (int again = 0; again < 2; ++again) {
    run("util.SetPanelOffsetByItem(b.findId, 0, b.findId, b.third.id, -10)");
    // The same sum with the row at 200: the list goes down by 200 - 10 = 190.
    EXPECT_FLOAT_EQ(tower.transform().localPosition().y, -190);
  }
}

TEST_F(Showing, ThingsFlyShakeAndGuide) {
  open("a", "card");
  const int32_t guide = open("guide", "plain", "layer = 'Tip'");
  frame();
  const Transform& sky = node("dragdroplayer");
  run("util.FlyToPosTweenClone(a.findId, 201, a.findId, 1) "
      "util.FlyToPosTweenArrClone({a.findId, a.findId, a.findId}, {201, 1, 3}, a.findId, 2)");  // 3 is hidden
  run("util.ShakeGo(a.findId, 1, 1)");
  wait(0.25);
  EXPECT_TRUE(is("a.frame:GetLocalScale().x > 1.1"));
  wait(1);
  EXPECT_EQ(value("a.frame:GetLocalScale()"), "1 1 1");
  // After 1.25 seconds the first clone, which flies for 1, has gone. Of the three that fly for 2,
  // the hidden one was left out, so two remain.
  EXPECT_EQ(sky.childCount(), 2);
  wait(1.5);
  EXPECT_EQ(sky.childCount(), 0);

  run("util.SetGuidePanelParent(guide.findId, 0, a.findId, 201, true)");
  EXPECT_EQ(value("show.GetObjRootPanelDepth(guide.findId), guide:GetLocalPosition()"), "6062 30 0 0");
  run("util.SetFunctionGuidePanelParent(guide.findId, 0, true, a.findId, 201)");
  EXPECT_EQ(value("show.GetObjRootPanelDepth(guide.findId), guide:GetPathLua()"), "6900 /uiroot/photohidelayer/plain");
  run("util.FlyToPosTween(guide.findId, 0, 1, 1)");
  wait(1);
  // Without "Clone" in the call the thing itself flies, and it is destroyed on arrival.
  EXPECT_FALSE(UIResFacade::GetObjByFindId(guide));
  EXPECT_EQ(
      value("util.AngleOffset(1, 1, -1, 0), util.AngleOffset(1, 0, 0, -1), util.GetBoxCollider2DSize(a.findId, 1)"),
      "45 90 {0 0}");
  run("util.FlyToPosTween(a.findId, 201, 1, 1)");
  wait(1);
  EXPECT_EQ(sky.childCount(), 0);
  EXPECT_EQ(errors, std::vector<std::string>());
}

}  // namespace
}  // namespace client
