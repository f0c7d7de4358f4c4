// Scripts drive controls, and hear of what the player does to them, through a real binder.
#include "engine/lua/CallBackManager.h"
#include "objects/UIObjectSingleton.h"
#include "tests/engine/scripts.h"
#include "tests/ui/controls/control_stage.h"
#include "ui/controls/MyUIButton.h"
#include "ui/controls/MyUITab.h"
#include "ui/controls/UIPopupList.h"
#include "ui/controls/UISlider.h"
#include "ui/controls/UIToggle.h"
#include "ui/lists/MyUIScrollView.h"
#include "ui/lists/Springs.h"
#include "ui/lists/UIWrapContent.h"
#include "ui/lists/items/MyTree.h"
#include "ui/views/PrefabBinder.h"
#include "ui/views/UIResFacade.h"

using namespace client;

namespace {

// The view `f`; its parts are numbered as they are bound.
struct ControlBridges : Scripts, ControlStage {
  UIObjectSingleton templates;
  SceneObject& view = PlumeTools::AddChild_Plume<PrefabBinder>(&root).object();

  template <class T>
  T& bound(T& part) {
    // The id is the size after the append, so the first part bound is 1 and the next 2. Scripts
    // pass these numbers, so reordering the bound() or part() calls in a test changes what its
    // scripts mean. TypeName records the class under which the part was bound.
    auto& variables = view.get<PrefabBinder>()->Variables;
    PrefabVariable& variable = *variables.emplace_back(std::make_shared<PrefabVariable>());
    variable.Id = int32_t(variables.size());
    variable.gObj = part.owner();
    variable.TypeName = classOf<T>().name();
    return part;
  }
  template <class T>
  T& part(Vec2 at = {}) {
    // The part is a box of 100 by 100 around the given place, so a tap at that place lands on it.
    return bound(box("part", at, 0, {100, 100}, &view).add<T>());
  }
  // Makes a cell of the view and leaves its number in the script global f, with the bridges in B.
  // The tests bind their parts before they call this.
  void open() {
    start();
    run("B, f = luaBridge.UIBridge, " + std::to_string(UIResFacade::inst().CreateCellByGameObject(view)));
    frames();
  }
  // The body of a destructor runs before members and bases are destroyed, so the templates end
  // while the view and the stage still exist.
  ~ControlBridges() override { templates.ending(); }

  // Callbacks wait in a queue until ExecuteAction hands them to Lua. A note gives the Lua
  // function, the number of entries and then the buffers, one value for each entry.
  std::string reports() {
    CallBackManager::Inst()->ExecuteAction();
    return notes();
  }
};

}  // namespace

TEST_F(ControlBridges, TogglesAndSlidersReportTouches) {
  part<UIToggle>({-200, 0});
  auto& slider = part<UISlider>();
  slider.setForegroundWidget(&sprite(slider.object()));
  open();
  run("P = B.UIProgressBarBridge B.UIToggleBridge.AddEventHandler(f, 1, 3) P.RegistonDragFinished(f, 2, 4)");
  tap({-200, 0});
  EXPECT_EQ(reports(), "CallEventCallbackDic 1; intBuffer0=3");
  EXPECT_EQ(value("B.UIToggleBridge.GetValue(f, 1)"), "true");
  // The next report names the slider alone, so this Set has to switch the toggle off without
  // calling handler 3.
  run("B.UIToggleBridge.Set(f, 1, false, false) P.SetNumberOfSteps(f, 2, 5)");
  // The slider reaches from -50 to 50, so -20 is 0.3 of the way. Five steps allow 0, 0.25, 0.5,
  // 0.75 and 1, and the nearest is 0.25.
  tap({-20, 0});
  EXPECT_EQ(reports(), "CallOnDragFinishedNotificationDic 1; intBuffer0=4");
  EXPECT_EQ(value("B.UISliderBridge.GetSliderValue(f, 2)"), "0.25");
  EXPECT_EQ(value("B.UISliderBridge.isColliderEnabled(f, 2)"), "true");
  // Part 2 is a slider and not a scroll bar, so asking for it through the other bridge is an
  // error.
  EXPECT_EQ(value("B.UIScrollBarBridge.GetScrollValue(f, 2)"), "error");

  UISprite& fill = sprite(slider.object());
  // The new foreground has not been drawn with the value yet; Update from the script has to fill
  // it to 0.25.
  slider.setForegroundWidget(&fill);
  run("P.Update(f, 2)");
  EXPECT_EQ(fill.drawRegion().z, 0.25f);
}

TEST_F(ControlBridges, AButtonThatIsSwitchedOnAgainLooksSo) {
  auto& buy = part<UIButton>();
  const UISprite& drawn = sprite(buy.object());
  buy.tweenTarget = drawn.owner();
  buy.disabledSprite = "off";
  open();
  // Off and on again within one script, with no frame between, must still bring back the normal
  // sprite.
  run("B.ComponentBridge.enabledSet(f, 1, false, true) B.ComponentBridge.enabledSet(f, 1, true, true)");
  EXPECT_EQ(drawn.spriteName(), "up");

  run("B.ComponentBridge.SetColliderEnable(f, 1, false)");
  // Switching the view off and on makes the button choose its look afresh, and with its collider
  // disabled that is the disabled sprite.
  view.setActive(false);
  view.setActive(true);
  EXPECT_EQ(drawn.spriteName(), "off");
  run("B.ComponentBridge.SetColliderEnable(f, 1, true)");
  EXPECT_EQ(drawn.spriteName(), "off") << "a grey one may be tapped, to tell why it is grey";
}

TEST_F(ControlBridges, APopupListKeepsItsValueOnlyWhenAsked) {
  part<UIPopupList>();
  open();
  // RemoveItem takes out the first match only: a, b, a becomes b, a.
  run("L = B.UIPopupListBridge L.SetItems(f, 1, {'a', 'b', 'a'}) L.RemoveItem(f, 1, 'a') L.AddEventHandler(f, 1, 5)");
  // A refused list must leave the old items in place, as the next line checks.
  EXPECT_EQ(value("L.SetItems(f, 1, nil)"), "error");
  EXPECT_EQ(value("table.concat(L.GetItems(f, 1))"), "ba");
  // Without SetKeepValue the value is gone once it has been set, yet the handler still hears of
  // it.
  run("L.SetValue(f, 1, 'b') L.Close(0, 0)");
  EXPECT_EQ(value("L.GetValue(f, 1) == nil"), "true");
  EXPECT_EQ(reports(), "CallEventCallbackDic 1; intBuffer0=5");
  // Three calls make one report: with the value kept, setting 'b' again changes nothing, and nil
  // adds no entry either.
  run("L.SetKeepValue(f, 1, true) L.SetValue(f, 1, 'b') L.SetValue(f, 1, 'b') L.SetValue(f, 1, nil)");
  EXPECT_EQ(reports(), "CallEventCallbackDic 1; intBuffer0=5");
}

TEST_F(ControlBridges, ScriptsBuildATabBarOfButtons) {
  part<MyUITab>({0, 200});
  // The comma operator works from left to right, so the button on the left is part 2 and the one
  // on the right is part 3.
  part<MyUIButton>({-200, 0}), part<MyUIButton>({200, 0});
  // Part 4 is a sprite and no button, which the failing tab calls below rely on.
  bound(sprite(view));
  open();
  // An index of -1 appends, so parts 2 and 3 become tabs 0 and 1, and the tap on part 3 reports
  // index 1.
  run("T = B.MyUITabBridge T.SetTab(f, 1, f, 2, -1) T.SetTab(f, 1, f, 3, -1) T.SetSelectHandler(f, 1, 8)");
  tap({200, 0});
  EXPECT_EQ(reports(), "CallTabSelectHandlerDic 1; intBuffer0=8 intBuffer1=1");
  // These run in order on the state after the tap: the chosen tab's button is disabled, an object
  // that is no tab has index -1, and a tab can't be put at 5 when there are two. PlayUIAnim gives
  // nil or false for an animation it can't play, so the 'or' supplies the word.
  const std::pair<const char*, const char*> cases[] = {
      {"B.UIButtonBridge.GetIsEnabled(f, 3)", "false"},
      {"T.GetTabIndex(f, 1, f, 4)", "-1"},
      {"T.SetTab(f, 1, f, 2, 5)", "error"},
      {"T.SetTab(f, 1, f, 4, -1)", "error"},
      {"B.MyUIButtonBridge.SetExtraSprite(f, 2, 'up')", "error"},
      {"B.MyUIButtonBridge.GetTextDisabled(f, 2).r", "0.5"},
      {"B.UIAtlasBridge.GetAtlas(f, 2) == nil", "true"},
      {"B.UIAtlasBridge.GetListOfSprites(f, 2)", "error"},
      {"B.UIAtlasBridge.GetRandomSprite(f, 4, 'do')", "down"},
      {"B.MyUIAnimationGroupBridge.PlayUIAnim(f, 2, 'x') or 'quiet'", "quiet"},
  };
  for (const auto& [expression, result] : cases) EXPECT_EQ(value(expression), result) << expression;
}

TEST_F(ControlBridges, TreeRowsAreFoundOnTheRootAndListsMustFit) {
  // The row sits on the view itself and is never bound, so it has no number; ids of 0 and below
  // lead scripts to the root.
  auto& row = view.add<MyTreeItem>();
  row.text = &label(view);
  part<MyTree>();
  open();
  // A row that has been given no data yet can't say whether it is expanded.
  EXPECT_EQ(value("B.MyTreeItemBridge.GetTreeItemExpand(f, 0)"), "error");
  run("B.MyTreeItemBridge.SetMyTreeData(f, 0, 20, 'a', 'b', 2, 'Wolves', true)");
  EXPECT_EQ(row.text->text(), "Wolves");
  EXPECT_EQ(value("B.MyTreeItemBridge.GetTreeItemExpand(f, -3)"), "true");
  // The fourth list has one entry where the others have two. Empty lists do match, and give -1 as
  // their first result.
  EXPECT_EQ(value("B.MyTreeBridge.SetData(f, 1, {0, 0}, {'a', 'b'}, {'0', '0'}, {'A'}, {true, true})"), "error");
  EXPECT_EQ(value("B.MyTreeBridge.SetData(f, 1, {}, {}, {}, {}, {})[1]"), "-1");
}

TEST_F(ControlBridges, ASpringStaysWithinTheContentAndAnEndlessListReportsItsItems) {
  UIPanel& window = PlumeTools::AddChild_Plume<UIPanel>(&view);
  window.setClipping(eClipping::eSoftClip);
  window.setBaseClipRegion({0, 0, 200, 200});
  window.setClipSoftness({0, 0});
  // The scroll view is part 1 and the wrapped content, bound next, is part 2.
  bound(window.object().add<MyUIScrollView>()).movement = eMovement::eVertical;
  auto& wrap = bound(PlumeTools::AddChild_Plume<UIWrapContent>(window.owner()));
  wrap.cullContent = false, wrap.minIndex = -2;
  for (int i = 0; i < 3; ++i) sprite(wrap.object(), {100, 100}, {0, -100 * i});
  open();

  // The items reach from 50 down to -250 and the window from 100 to -100. The top edges meet at an
  // offset of 50 and the bottom edges at 150, so 80 stays as it is while 900 and -900 are brought
  // to those limits.
  for (const auto& [offset, y] : {std::pair("80", 80), {"900", 150}, {"-900", 50}}) {
    run(std::string("B.MyUIScrollViewBridge.StartSpringPanel(f, 1, 33, ") + offset + ")");
    EXPECT_NEAR(glm::distance(window.object().get<SpringPanel>()->target, Vec3(0, y, 0)), 0, 0.01) << offset;
  }
  run("CCore.UI.UIUtilBridge.SetPanelOffsetByItem(f, 1, f, 2, 0)");
  EXPECT_FALSE(window.object().get<SpringPanel>()->enabled()) << "the item that it shows stays there";
  // Sorting initializes the items again, which gives one entry for each of the three.
  run("W = B.UIWrapContentBridge W.RegOnInitializeItem(f, 2, 9) W.SortAlphabetically(f, 2)");
  // The first 15 characters are the function and the count; the buffers are left out of the
  // comparison.
  EXPECT_EQ(reports().substr(0, 15), "CallParam2Dic 3");
  run("W.UnRegOnInitializeItem(f, 2) W.SortAlphabetically(f, 2)");
  EXPECT_EQ(reports(), "");
}
