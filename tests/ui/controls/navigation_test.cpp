/*
 * Drives a tab bar, a pager and a pop-up menu with taps at places on the stage and checks which
 * page, tab or menu shows afterwards. Handlers append what they are told to one string, which
 * news() hands over, so a check covers what was told since the one before it, repeats and order
 * included. The steps of a test build on each other: a selection or an open menu is the starting
 * point of the next step.
 */
#include "tests/ui/controls/control_stage.h"
#include "ui/controls/MyMenuList.h"
#include "ui/controls/MyUITab.h"
#include "ui/controls/PageComponent.h"
#include "ui/controls/UIButton.h"
#include "ui/events/UIEventListener.h"
#include "ui/lists/items/MyUIGrid.h"

using namespace client;

namespace {

struct Navigation : testing::Test, ControlStage {
  UIButton& addButton(Vec2 at, float width = 100) {
    UIButton& button = box("button", at, 0, {width, 50}).add<UIButton>();
    button.tweenTarget = sprite(button.object()).owner();
    return button;
  }
  MyUITab& addTabs() {
    auto& tabs = root.add<MyUITab>();
    for (const float width : {100, 80, 60}) {
      // The three buttons start at the same place; the tab bar has to spread them itself, as
      // isSetPos asks.
      tabs.buttons.push_back(&addButton({0, 200}, width));
      tabs.contents.push_back(&sprite(root));
    }
    // Each next button stands one width and one space after the one before: 0, then 0 + 100 + 10 =
    // 110, then 110 + 80 + 10 = 200. The taps below aim at these places.
    tabs.isSetPos = true, tabs.isDelaySetBtnState = false, tabs.tabSpace = 10;
    tabs.selectHandler = [this](int32_t, int32_t index) { told += std::to_string(index); };
    frames();
    return tabs;
  }
  static std::string shown(const MyUITab& tabs) {
    std::string pages;
    for (const auto& content : tabs.contents) pages += content->object().active() ? "x" : ".";
    return pages;
  }
};

}  // namespace

TEST_F(Navigation, ATapSelectsATabOnce) {
  MyUITab& tabs = addTabs();
  // The second tap at 110 meets the tab that is already selected and tells nothing.
  for (const float x : {110, 110, 200}) tap({x, 200});
  EXPECT_EQ(news(), "12");
  EXPECT_EQ(shown(tabs), "..x");
  EXPECT_EQ(tabs.buttons[2]->state(), eState::eDisabled);
  EXPECT_EQ(tabs.buttons[1]->state(), eState::eNormal);

  // There are three tabs, so 7 is out of range and isn't told as such. With EnableSelect off the
  // tap at 110 is silent too, which leaves just the 0.
  tabs.SetIndex(7, false);
  tabs.ResetNoClick();
  tabs.EnableSelect = false;
  tap({110, 200});
  EXPECT_EQ(news(), "0");
}

TEST_F(Navigation, HidingTheSelectedTabClosesTheGapAndSelectsTheNext) {
  MyUITab& tabs = addTabs();
  tabs.ResetNoClick();
  tabs.InActiveTab(0);
  EXPECT_EQ(news(), "1");
  // The second button moves up to 0, and the third follows at 80 + 10 = 90.
  EXPECT_EQ(tabs.buttons[2]->transform().localPosition().x, 90);
  // A tab that comes back takes its place again but not the selection.
  tabs.ActiveTab(0);
  EXPECT_EQ(shown(tabs), ".x.");
  tap({0, 200});
  EXPECT_EQ(shown(tabs), "x..");

  // Two taps before the script has allowed the first one, which it refuses: the tab that shows is selected.
  tabs.setSelectIndex(1);
  tabs.isDelaySetBtnState = true;
  for (const int32_t tapped : {0, 2}) tabs.setSelectIndex(tapped);
  // A refusal goes back to the last tab that was allowed, 1, and not to 0, which was still waiting
  // for its answer.
  tabs.SetCurIndexBtnEnable(false);
  EXPECT_EQ(tabs.selectIndex(), 1);

  // The bar is filled anew, for another page.
  tabs.InActiveTab(1);
  const auto buttons = tabs.buttons;
  const auto contents = tabs.contents;
  tabs.Clear();
  tabs.buttons = buttons, tabs.contents = contents;
  tabs.setSelectIndex(1);
  // The delay is still on, so the choice needs this consent before its page shows.
  tabs.SetCurIndexBtnEnable(true);
  EXPECT_EQ(shown(tabs), ".x.");
}

TEST_F(Navigation, APagerStopsOrWrapsAtItsEndsAndAlwaysLeadsBack) {
  auto& pager = root.add<PageComponent>();
  pager.frontButton = &addButton({-100, 0}), pager.nextButton = &addButton({100, 0});
  pager.frontButton->onClick.push_back(std::make_shared<EventDelegate>(&pager, "FrontButtonEvent"));
  pager.nextButton->onClick.push_back(std::make_shared<EventDelegate>(&pager, "NextButtonEvent"));
  pager.pageShowLabel = &label(root);
  pager.SetHandler([&] { told += pager.pageShowLabel->text() + " "; });
  pager.setIsBorderGray(true);
  // Page 0 here and page 1 below both open the first page, as the labels 1/2 and 1/5 tell.
  pager.PageSetting(0, 2, false);
  // Scripts hear of each page, also of the last, where the button is disabled.
  UIEventListener::Get(pager.nextButton->object()).RegistonClick([&](SceneObject*, int32_t) { told += "next "; });
  // The first tap finds no page before the first, and the third none after the last. The second
  // one tells the page and then the listener, although reaching the last page has just disabled
  // the button.
  for (const float x : {-100, 100, 100, -100}) tap({x, 0});
  EXPECT_EQ(news(), "1/2 2/2 next 1/2 ");
  // Hiding and showing the button must not wash out the gray it has on the first page.
  for (const bool shown : {false, true}) pager.frontButton->object().setActive(shown);
  EXPECT_TRUE(pager.frontButton->tweenTarget->get<UIWidget>()->grayState());

  pager.setIsBorderGray(false);
  // With wrapping on, going back from the first page leads to 5/5.
  pager.PageSetting(1, 5, true);
  tap({-100, 0});
  EXPECT_EQ(news(), "1/5 5/5 ");
}

TEST_F(Navigation, AMenuStaysForTapsOnItFollowsItsTriggerAndClosesOtherwise) {
  auto& menu = PlumeTools::AddChild_Plume<MyMenuList>(&root);
  menu.myUIGrid = &PlumeTools::AddChild_Plume<MyUIGrid>(menu.owner());
  sprite(menu.myUIGrid->object(), {100, 120}).setRawPivot(ePivot::eTopLeft);
  menu.BG = &sprite(menu.object());
  menu.triggerObj = {&box("portrait", {-200, 100})};
  frames();

  menu.AgainstMenuActive(Vec3(onScreen({}), 0));
  // The background is 5 units higher than the grid's 120.
  EXPECT_EQ(menu.BG->height(), 125);
  // Both taps fall on the grid, which reaches from 0 to 100 across and from 0 down to -120.
  tap({50, -100});
  tap({60, -50});
  EXPECT_TRUE(menu.object().active());
  tap({-200, 100});
  // A tap on the trigger moves the menu to the finger, 4 units to its right.
  EXPECT_NEAR(menu.transform().localPosition().x, -196, 0.01);
  tap({300, 0});
  EXPECT_FALSE(menu.object().active());
  // The tap beside it has closed the menu, so the first call opens it and the next ones alternate.
  for (const bool shows : {true, false, true}) {
    menu.AgainstMenuActive({});
    EXPECT_EQ(menu.object().active(), shows);
  }

  // Another one's handler hides it with a tap that would have kept it.
  const auto other = std::make_shared<TouchState>();
  other->m_touchEvent = [&](TouchState&, Vec3, Vec3, float, float) { return menu.MenuActive(false), true; };
  const uint32_t handle = touches.AutoRegTouchState("other", other);
  menu.MenuActiveEX(true, Vec3(onScreen({}), 0));
  tap({50, -100});
  EXPECT_FALSE(menu.object().active());
  // If it stayed registered, this handler would also hide the menu at the last tap below.
  touches.UnRegTouchState(handle);

  // The grid gets more items while the menu shows, near the corner of the screen.
  menu.MenuActiveEX(true, Vec3(onScreen({390, -290}), 0));
  sprite(menu.myUIGrid->object(), {100, 200}).setRawPivot(ePivot::eTopLeft);
  frames();
  EXPECT_EQ(menu.BG->height(), 205);
  const Bounds shown = menu.BG->CalculateBounds(&root.transform());
  EXPECT_LE(shown.max().x, 400);
  EXPECT_GE(shown.min().y, -300);

  menu.triggerObj.clear();
  tap({300, 0});
  EXPECT_TRUE(menu.object().active()) << "without a trigger it takes no taps";
}
