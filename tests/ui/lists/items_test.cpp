// The list controls, as scripts drive them.
#include "platform/base/number.h"
#include "tests/ui/lists/list_world.h"
#include "ui/base/PlumeTools.h"
#include "ui/controls/UIScrollBar.h"
#include "ui/events/UICamera.h"
#include "ui/lists/MyUIScrollView.h"
#include "ui/lists/dragging/CommonDragDropItem.h"
#include "ui/lists/items/MyReusableGrid.h"
#include "ui/lists/items/MyTree.h"
#include "ui/lists/items/MyUIGrid.h"
#include "ui/lists/items/MyUITable.h"
#include "ui/sprites/UISprite.h"
#include "ui/text/UILabel.h"

namespace client {
namespace {

// Checks grids, tables, batches, reusing lists, trees and drag and drop by running script code in
// an open view and then reading both the script's variables and the controls behind it. Most tests
// call ask(), which runs code and waits until the shared callback `told` has raised `reports`;
// `ids` and `last` then hold the newest answer. The long list answers per item instead, so its
// tests use makeLongList(), wait for `made` and compare what showing() returns. Since these
// variables are shared by all lists of a test, an answer has to be read before the next one is
// asked for.
class Lists : public ListWorld {
 protected:
  // `last` is the index of the last finished item, counted from 0, while `ids` counts from 1 as
  // scripts do: eight finished items give last = 7 and ids[8]. With none it is -1.
  Lists() {
    run(R"(reports = 0
           told = v.grid:callback(function(findIds, lastReady) ids, last, reports = findIds, lastReady, reports + 1 end)
           function at(i) return bridges.TransformBridge.GetLocalPositionXYZ(ids[i], 0, 0, 0, 0) end
           function shows(findId) return bridges.GameObjectBridge.activeSelf(findId, 0) end)");
  }
  // Until the next report.
  void ask(const std::string& code) {
    // The old count is taken in the same run as the code, so an answer that comes at once is
    // noticed too.
    run("before = reports " + code);
    ASSERT_TRUE(waitFor("reports > before")) << code;
  }
  // Through the demo's List; each item shows its index.
  void makeLongList() {
    // `made` grows only when an item is created, `show` runs whenever one gets an index. The
    // difference tells reuse from new items.
    run(R"(made = 0
           list = require 'Core.List'.new(v.long, 'row', {
             made = function() made = made + 1 end, show = function(item, index) item.text.text = tostring(index) end}))");
  }
  // The indices that show, from the top; each item must lie where its label says.
  std::string showing() {
    // Index 3 has to lie at -200, for rows are 100 high. The number in brackets gives away gaps:
    // "1-5 (4)" would mean that one in between is missing.
    std::set<int> found;
    for (const auto* item : control<MyReusableGrid>("long").object().getAllInChildren<MyUIGridItem>()) {
      const int index = std::stoi(item->object().getInChildren<UILabel>()->text());
      EXPECT_EQ(item->transform().localPosition().y, -100.f * float(index - 1));
      found.insert(index);
    }
    return found.empty()
               ? ""
               : toText(*found.begin()) + "-" + toText(*found.rbegin()) + " (" + toText(int(found.size())) + ")";
  }
};

TEST_F(Lists, AGridMakesPoolsAndUsesItsItemsAgain) {
  // Two requests before the template is there give one answer, for the later one.
  ask("v.grid:SetItemLoadPath 'row' v.grid:SetData(told, 5) v.grid:SetData(told, 8)");
  wait(0.3);
  // The grid has two columns, so the eighth item is in the second one, three rows down: 100, -300.
  EXPECT_EQ(value("reports, #ids, last, at(8)"), "1 8 7 100 -300 0");
  // The fourth item is only hidden, not destroyed, which is why asking for eight again gives the
  // very same ids.
  ask("first = ids v.grid:SetData(told, 3)");
  EXPECT_EQ(value("#ids, shows(first[3]), shows(first[4])"), "3 true false");
  ask("v.grid:SetData(told, 8)");
  EXPECT_EQ(value("ids"), value("first"));
  ask("v.grid:SetData(told, 0)");
  EXPECT_EQ(value("#ids, last"), "0 -1");
  run("v.grid:DoOnDestroy()");
  EXPECT_FALSE(UIResFacade::GetObjByFindId(std::stoi(value("first[1]"))));
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Lists, ATemplateThatWasLetGoIsLoadedAgain) {
  ask("v.grid:SetItemLoadPath 'row' v.grid:SetData(told, 0)");
  run("v.grid:DoClear()");
  // Long enough for a template that nobody uses any more to be unloaded, as the next line makes
  // sure.
  wait(32);
  ASSERT_FALSE(UIResFacade::IsResLoaded("row"));
  // Neither a load that is called off nor one that is replaced leaves it waiting.
  run("v.grid:SetItemLoadPath 'heading' v.grid:DoClear() v.grid:SetItemLoadPath 'card'");
  ask("v.grid:SetItemLoadPath 'row' v.grid:SetData(told, 2)");
  EXPECT_EQ(UIResFacade::inst().GetResCell(std::stoi(value("ids[2]")))->path, "row");
}

TEST_F(Lists, AnotherTemplateHasItemsOfItsOwn) {
  // The second pass finds lists full of 'row' items and has to replace them with 'heading' ones.
  for (const std::string name : {"row", "heading"}) {
    run("list = require 'Core.List'.new(v.long, '" + name + "', {show = function() end}) list:set(2)");
    for (const std::string list : {"grid", "table"}) {
      // The data are asked for before the template is named, so the answer has to wait for the new
      // template.
      ask("v." + list + ":SetData(told, 3) v." + list + ":SetItemLoadPath '" + name + "'");
      // Gives the old items a frame to go; otherwise they could still be counted among the
      // children.
      frame();
      EXPECT_EQ(UIResFacade::inst().GetResCell(std::stoi(value("ids[3]")))->path, name);
      EXPECT_EQ(control<Component>(list).transform().childCount(), 3) << list;
    }
    const auto inLong = control<MyReusableGrid>("long").object().getAllInChildren<MyUIGridItem>();
    ASSERT_EQ(inLong.size(), 2u);
    EXPECT_EQ(UIResFacade::inst().GetResCell(inLong[0]->findId)->path, name);
  }
}

TEST_F(Lists, AMissingTemplateIsReportedWithoutItems) {
  // The script still gets one id per item, each -1, so it is not left waiting for an answer.
  ask("v.grid:SetItemLoadPath 'nowhere' v.grid:SetData(told, 2)");
  EXPECT_EQ(value("ids, last"), "{-1 -1} -1");
  EXPECT_EQ(errors.back(), "MyUIGrid can not load nowhere");
  ask("v.table:SetItemLoadPath 'nowhere' v.table:SetData(told, 1)");
  EXPECT_EQ(value("ids"), "{-1}");
  // Scrolling calls for further rows of the missing template, and yet it is reported once, not
  // again for each row.
  run("v.long:SetItemLoadPath 'nowhere' v.long:SetData(1000, 0, 0, 0)");
  wait(0.2);
  control<MyUIScrollView>("scroller").MoveRelative({0, 150, 0});
  frame();
  EXPECT_EQ(errorsWith("MyReusableGrid can not load nowhere"), 1);
  errors.clear();
}

TEST_F(Lists, ItemsSlideInOneAfterTheOther) {
  // JustOne means that the slide serves a single filling: afterwards GetIsMoveTween() is false
  // again.
  ask("v.grid:SetIsMoveTween(true) v.grid:SetJustOneMoveTween(true) v.grid:SetItemLoadPath 'row' v.grid:SetData(told, "
      "2)");
  // The x of both items, frame by frame. They come from 100 to the right of their places, 0 and
  // 100, and the second runs one frame behind: the first is at 96 when the second is at 200, which
  // then goes to 196.
  for (const char* places :
       {"96 200", "90 196", "83 190", "75 183", "66 175", "56 166", "45 156", "33 145", "18 133", "0 118", "0 100"}) {
    EXPECT_EQ(value("at(1), (at(2))"), places);
    frame();
  }
  EXPECT_EQ(value("at(1), at(2), v.grid:GetIsMoveTween()"), "0 100 false");
}

TEST_F(Lists, ItemsThatArePlacedAnewWhileTheySlideInEndThere) {
  ask("v.table:SetIsMoveTween(true) v.table:SetItemLoadPath 'heading' v.table:SetData(told, 2)");
  // Laid out and filled again in the middle of the slide, and with rows that are now 70 high. The
  // second row has to take its new height at once, while its x goes on from 96 to 0.
  run("v.table:Reposition()");
  ask("v.table:SetData(told, 2)");
  for (Transform* row : control<MyUITable>("table").transform().children())
    row->object().get<UIWidget>()->setHeight(70);
  run("v.table:Reposition()");
  EXPECT_EQ(value("at(2)"), "96 -70 0");
  wait(1);
  EXPECT_EQ(value("at(2)"), "0 -70 0");

  // Hidden items give up their places. Without the first, the second moves to 0, 0 and the fourth
  // to the third place, 0, -100; once it shows again they return to 100, 0 and 100, -100.
  control<MyUIGrid>("grid").hideInactive = true;
  ask("v.grid:SetIsMoveTween(true) v.grid:SetItemLoadPath 'row' v.grid:SetData(told, 4)");
  run("bridges.GameObjectBridge.SetActive(ids[1], 0, false) v.grid:Reposition()");
  wait(1);
  EXPECT_EQ(value("(at(2)), at(4)"), "0 0 -100 0");
  ask("v.grid:SetData(told, 4)");
  run("bridges.GameObjectBridge.SetActive(ids[1], 0, true) v.grid:Reposition()");
  wait(1);
  EXPECT_EQ(value("(at(2)), at(4)"), "100 100 -100 0");
}

TEST_F(Lists, BatchesComeWhenADragNearsTheEnd) {
  ask("v.batches:SetOnceInitCount(10) v.batches:SetItemLoadPath 'row' v.batches:SetData(told, 50)");
  // All 50 ids are known at once, but only the first 20 items are finished.
  EXPECT_EQ(value("#ids, last"), "50 19");
  auto& pager = control<MyUIScrollView>("pager");
  pager.InvalidateBounds();
  // The first drag brings 20 more items. The end is then too far away for the second, so `last`
  // stays at 39.
  for (const char* last : {"39", "39"}) {
    pager.CallonDragFinished();
    EXPECT_EQ(value("last"), last);
  }
  pager.SetDragAmountAndUpdate(0, 1);
  // The start of a drag counts as well as its end. Item 50 is the second in the 25th line, hence
  // 100, -2400.
  pager.CallonDragStarted();
  EXPECT_EQ(value("last, at(50)"), "49 100 -2400 0");
  pager.SetDragAmountAndUpdate(0, 1);
  ask("v.batches:SetData(told, 48)");  // whoever looks at the end still does
  EXPECT_EQ(value("last"), "47");
  EXPECT_EQ(pager.transform().localPosition().y, 2000);
}

TEST_F(Lists, BatchesAlsoComeForWhoScrollsByWheelOrBar) {
  auto& pager = control<MyUIScrollView>("pager");
  // The bar is put beside the pager and not into it, so it does not scroll along with the content.
  auto& bar = PlumeTools::AddChild_Plume<UIScrollBar>(pager.transform().parent()->owner());
  pager.verticalScrollBar = &bar;
  ask("v.batches:SetOnceInitCount(10) v.batches:SetItemLoadPath 'row' v.batches:SetData(told, 50)");
  run("before = reports");
  // No drag takes place here, so the batch comes after a while and has to be waited for. At the
  // end of the list it is the bar's own drag event that brings the rest.
  pager.Scroll(-20);
  ASSERT_TRUE(waitFor("last == 39"));
  pager.SetDragAmountAndUpdate(0, 1);
  bar.CallonDragFinished();
  EXPECT_EQ(value("last"), "49");
}

TEST_F(Lists, ATableHidesNewItemsUntilTheyAreFilled) {
  ask("v.table:SetItemLoadPath 'heading' v.table:SetData(told, 3)");
  // Hidden rows keep the player from seeing a template's own texts before the script has filled
  // them. Reposition() then shows them.
  EXPECT_EQ(value("#ids, shows(ids[1])"), "3 false");
  ask("first = ids v.table:SetData(told, 3)");
  EXPECT_EQ(value("ids"), value("first"));
  run("v.table:Reposition()");
  // Three headings of 40 make a height of 120, and the third begins at -80.
  EXPECT_EQ(value("shows(ids[1]), v.table:GetTableSize(), v.table:GetYOffset(), at(3)"), "true 100 120 0 120 0 -80 0");
  ask("v.table:SetHideInactive(false) v.table:SetData(told, 1)");
  ask("v.table:SetData(told, 3)");
  EXPECT_EQ(value("ids"), value("first"));
  // What showed is used again before what only waited.
  run("v.table:Reposition() v.table:SetHideInactive(true) v.table:SetData(told, 5)");
  // Only the first three of the five rows had been laid out. After two were asked for, the third
  // has to return, not the fourth or fifth.
  ask("v.table:SetData(told, 2)");
  ask("v.table:SetData(told, 3)");
  EXPECT_EQ(value("ids"), value("first"));
}

TEST_F(Lists, ATableMakesRoomForFramesThatAreTiedToTexts) {
  ask("v.table:SetItemLoadPath 'row' v.table:SetData(told, 2)");
  // The frame reaches from the top of the text to 30 below its bottom, so a text of 150 makes it
  // 180 high. The anchors have to be brought up to date before the table measures its rows, or the
  // second row would not come to -180.
  for (const Transform* row : control<MyUITable>("table").transform().children()) {
    UISprite& frame = *row->object().getInChildren<UISprite>(true);
    UILabel& text = *row->object().getInChildren<UILabel>(true);
    frame.UpdateAnchorPoint(AnchorType::Advanced);
    frame.topAnchor->target = frame.bottomAnchor->target = &text.transform();
    frame.bottomAnchor->absolute = -30;
    text.setHeight(150);
  }
  run("v.table:Reposition()");
  EXPECT_EQ(value("at(2)"), "0 -180 0");
}

TEST_F(Lists, ATableUsesTheRowsAgainThatAScriptHasHidden) {
  ask("v.table:SetItemLoadPath 'heading' v.table:SetData(told, 3)");
  // If a hidden row were passed over when the table is filled, each pass would add another one and
  // the count would rise above three.
  for (int i = 0; i < 4; ++i) {
    run("v.table:Reposition() bridges.GameObjectBridge.SetActive(ids[2], 0, false)");
    ask("v.table:SetData(told, 3)");
  }
  EXPECT_EQ(control<MyUITable>("table").transform().childCount(), 3);
}

TEST_F(Lists, AListThatMakesEveryItemRefusesAnAbsurdCount) {
  // Thrown by SetData() itself, even though no template has been named and nothing could be loaded
  // yet.
  EXPECT_THROW(control<MyUITable>("table").SetData(0, INT32_MAX), OutOfRange);
  EXPECT_THROW(control<MyUIGrid>("grid").SetData(0, INT32_MAX), OutOfRange);
}

TEST_F(Lists, AReusingListRefusesAnAbsurdCountOnceItCanReuseNothing) {
  makeLongList();
  // The same count is fine here, since only the rows in sight are made.
  run("list:set(2 ^ 31 - 1)");
  ASSERT_TRUE(waitFor("made > 0"));
  auto& grid = control<MyReusableGrid>("long");
  // With no height all rows lie in one place and all would be in sight, so no item could be used
  // for another. Moving the page makes the list work out its rows again.
  grid.cellHeight = 0;
  control<MyUIScrollView>("scroller").MoveRelative({0, 10, 0});
  EXPECT_THROW(grid.onLate(), OutOfRange);
  EXPECT_THROW(grid.SetData(INT32_MAX), OutOfRange);
  // A refused count must not spoil the list: with a proper height it works as before.
  grid.cellHeight = 100;
  run("list:set(3)");
  EXPECT_EQ(showing(), "1-3 (3)");
}

TEST_F(Lists, AFewItemsShowALongList) {
  makeLongList();
  run("list:set(1000)");  // before the template is there
  ASSERT_TRUE(waitFor("made > 0"));
  EXPECT_EQ(showing(), "1-5 (5)");
  auto& scroller = control<MyUIScrollView>("scroller");
  // 1000 rows of 100 each; extents are half the size.
  EXPECT_NEAR(2 * scroller.bounds().extents.y, 100000, 1);
  // The ways add up. At 150 the region begins within row 2, at 50150 within row 502, and after
  // going back 300, at 49850, within row 499.
  for (const auto [way, indices] : {std::pair{150.f, "2-6 (5)"}, {50000, "502-506 (5)"}, {-300, "499-503 (5)"}}) {
    scroller.MoveRelative({0, way, 0});
    frame();
    EXPECT_EQ(showing(), indices);
  }
  run("list:resize(600)");
  EXPECT_EQ(showing(), "499-503 (5)");
  EXPECT_EQ(control<MyReusableGrid>("long").totalSize(), Vec2(100, 100000));
  // Rows 501 to 503 are gone, so the page is drawn back until the last row ends the list. That
  // takes a frame.
  run("list:resize(500)");
  frame();
  EXPECT_EQ(showing(), "496-500 (5)");
  run("list:set(20)");
  EXPECT_EQ(showing(), "1-5 (5)");
  run("list:scrollTo(20)");
  frame();
  EXPECT_TRUE(is("list:itemAt(20)"));
  run("list:set(3) list:scrollTo(3)");  // they all fit
  frame();
  EXPECT_NEAR(scroller.transform().localPosition().y, 0, 0.01);
  // The wish to scroll to 20 is still open when the list is emptied, and must not be carried out
  // on a list without rows.
  run("list:set(30) list:scrollTo(20) list:set(0)");
  EXPECT_EQ(showing(), "");
  EXPECT_FALSE(scroller.shouldMoveVertically());
  // For all these lengths and places together 16 items were enough.
  EXPECT_EQ(value("made"), "16");
}

TEST_F(Lists, ARowThatComesIntoSightIsDrawnInThatFrameAndStaysWhileItIsHeld) {
  makeLongList();
  run("list:set(1000)");
  ASSERT_TRUE(waitFor("made > 0"));
  frame();
  SceneObject& held = control<MyReusableGrid>("long").object().getInChildren<MyUIGridItem>()->object();
  // Acts as if the mouse held the first row, through its sprite. The state belongs to UICamera and
  // not to the list, so it is taken back below.
  UICamera::GetMouse(0).pressed = &held.getInChildren<UISprite>()->object();
  control<MyUIScrollView>("scroller").MoveRelative({0, 150, 0});
  frame();
  // A row that came into sight has to be in a draw call in this same frame. The held one is left
  // out, since it has been scrolled out of sight.
  for (const auto* back : control<MyReusableGrid>("long").object().getAllInChildren<UISprite>())
    EXPECT_TRUE(back->drawCall() || UICamera::IsPressed(back->owner()))
        << back->transform().parent()->localPosition().y;
  EXPECT_EQ(showing(), "1-6 (6)");
  UICamera::GetMouse(0).pressed = nullptr;
  // A small move makes the list check its rows again, and row 1, no longer held, is given up.
  control<MyUIScrollView>("scroller").MoveRelative({0, 1, 0});
  frame();
  EXPECT_EQ(showing(), "2-6 (5)");
}

TEST_F(Lists, AnyItemCanBeScrolledTo) {
  makeLongList();
  auto& grid = control<MyReusableGrid>("long");
  // The pivot shifts where the rows lie in relation to the grid, so both ends and two places
  // between are tried with each.
  for (const ePivot pivot : {ePivot::eTopLeft, ePivot::eCenter, ePivot::eBottom}) {
    grid.pivot = pivot;
    run("list:set(20)");
    ASSERT_TRUE(waitFor("made > 0"));
    for (const int index : {1, 6, 13, 20}) {
      run("list:scrollTo(" + std::to_string(index) + ")");
      frame();
      EXPECT_TRUE(is("list:itemAt(" + std::to_string(index) + ")")) << int(pivot) << ": " << index;
    }
  }
  SceneObject& page = control<MyUIScrollView>("scroller").object();
  // The wish is made while the page is hidden and has to be kept until it shows.
  page.setActive(false);
  run("list:scrollTo(13)");
  page.setActive(true);
  frame();
  EXPECT_TRUE(is("list:itemAt(13)"));
}

TEST_F(Lists, AScriptMayChangeTheListWhileItIsTold) {
  makeLongList();
  // The list shrinks to two while it is still showing the third of its rows. It must not go on
  // with the old count and show rows that no longer exist.
  run(R"(local fill = list.on.show
         list.on.show = function(item, index) fill(item, index) if index == 3 then list:set(2) end end
         list:set(50))");
  ASSERT_TRUE(waitFor("made > 0"));
  frame();
  EXPECT_EQ(showing(), "1-2 (2)");
}

TEST_F(Lists, ARowThatScrolledOutUntoldShowsWhatTheNextDataSay) {
  makeLongList();
  run("list:set(50)");
  ASSERT_TRUE(waitFor("made > 0"));
  // From here on the script is not told when rows 1 and 2 scroll out, so what it remembers of them
  // is out of date when the same count is set again.
  run("v.long:OnClear()");
  control<MyUIScrollView>("scroller").MoveRelative({0, 250, 0});
  frame();
  run("list:set(50)");
  ASSERT_TRUE(waitFor("list:itemAt(1)"));
  EXPECT_EQ(showing(), "1-5 (5)");
}

TEST_F(Lists, ItemsAndTemplatesEndWithTheirView) {
  makeLongList();
  ask("list:set(2) v.grid:SetItemLoadPath 'heading' v.grid:SetData(told, 2)");
  // Makes sure that the template of the long list has arrived, so that there is something to let
  // go when the view closes.
  ASSERT_TRUE(waitFor("made > 0"));
  run("View.close(v)");
  wait(32);
  EXPECT_FALSE(UIResFacade::IsResLoaded("row"));
  EXPECT_FALSE(UIResFacade::IsResLoaded("heading"));
}

TEST_F(Lists, ATreeHasRowsForWhatIsExpanded) {
  run("res.LoadByPath(0, hear 'rows', false, {'heading', 'row'}, false, 0)");
  ASSERT_TRUE(waitFor("heard.rows"));
  auto& tree = control<MyTree>("tree");
  tree.SetTitleAndItemName("heading", "row");
  const auto node = [](const char* id, const char* parent, bool expand = false) {
    return std::make_shared<MyTreeData>(MyTreeData{.offset = 20, .id = id, .parentID = parent, .expand = expand});
  };
  // Gives the height of each row, "hidden" for one that is put away and "|" where there is no row.
  const auto rowsOf = [&](std::vector<TreeNode> nodes) {
    std::string rows;
    for (const int32_t id : tree.SetData(std::move(nodes))) {
      const SceneObject* row = UIResFacade::GetObjByFindId(id);
      rows += !row ? "| " : row->active() ? toText(int(row->transform().localPosition().y)) + " " : "hidden ";
    }
    return rows;
  };
  // B comes after everything that is open under A, at -140. B itself is closed, so B1 gets no row.
  EXPECT_EQ(rowsOf({node("A", "0", true), node("B", "0"), node("A1", "A", true), node("B1", "B"), node("A11", "A1")}),
            "0 -140 | -60 -100 ");
  auto* item = tree.object().getInChildren<MyTreeItem>();
  // A11 lies two levels below A and is indented by 2 * 20 = 40.
  item->SetData(tree.GetItemData("A11"));
  EXPECT_EQ(item->bg->transform().localPosition().x, 40);
  EXPECT_EQ(item->text->transform().localPosition().x, 50);
  // "0" is the parent of A and also its child, so a walk down the tree would go round forever if
  // it did not notice.
  EXPECT_EQ(rowsOf({node("A", "0", true), node("0", "A", true)}), "0 hidden | -60 hidden ");  // a ring
}

TEST_F(Lists, ATreeThatIsFoldedAtItsEndStaysInSight) {
  run("res.LoadByPath(0, hear 'rows', false, {'heading', 'row'}, false, 0)");
  ASSERT_TRUE(waitFor("heard.rows"));
  auto& tree = control<MyTree>("tree");
  auto& scroller = control<MyUIScrollView>("scroller");
  // The tree is put into the scroller and told of it, so that it can move the page when it becomes
  // shorter.
  tree.transform().setParent(&scroller.transform(), Transform::Keep::Local);
  tree.uiScrollView = &scroller;
  tree.SetTitleAndItemName("heading", "row");
  // First all 30 nodes have rows and the page goes to the end. Then the ten titles are left, and
  // the page has to be back within their bounds by itself: restricting it finds nothing to move.
  for (const bool open : {true, false}) {
    std::vector<TreeNode> nodes;
    for (int i = 0; i < 10; ++i)
      nodes.push_back(std::make_shared<MyTreeData>(MyTreeData{.id = "A" + toText(i), .parentID = "0", .expand = open}));
    for (int i = 0; i < 20; ++i)
      nodes.push_back(std::make_shared<MyTreeData>(MyTreeData{.id = "B" + toText(i), .parentID = "A9"}));
    tree.SetData(std::move(nodes));
    if (open) scroller.SetDragAmountAndUpdate(0, 1);
  }
  EXPECT_FALSE(scroller.RestrictWithinBounds(true));
}

TEST_F(Lists, AListThatIsFilledAnewHasTheItemBackThatWasDragged) {
  ask("v.grid:SetItemLoadPath 'row' v.grid:SetData(told, 4) v.table:SetItemLoadPath 'heading' v.table:SetData(0, 4)");
  frame();
  SceneObject& sky = PlumeTools::AddChildStepLayer(nullptr);
  sky.add<UIDragDropRoot>();
  for (const char* name : {"grid", "table"}) {
    const Transform& list = control<Component>(name).transform();
    auto& item = list.child(1).object().add<UIDragDropItem>();
    item.StartDragging();
    // While it is dragged the item is no child of its list, so a refill can miss it among the
    // children.
    ASSERT_NE(item.transform().parent(), &list);
    // The table has no callback and gives no answer, so only the grid is waited for and a frame is
    // added.
    ask("v.grid:SetData(told, 5) v.table:SetData(0, 5)");
    frame();
    item.StopDragging(nullptr);
    // Five and not six: the item that was away is either used again or put away, but does not show
    // as one too many.
    EXPECT_EQ(std::ranges::count_if(list.children(), [](Transform* child) { return child->object().active(); }), 5);
  }
  destroyNow(&sky);
}

TEST_F(Lists, DropsAndDragsReachTheScripts) {
  // The grid's item carries the number 7 and a callback for drops that hit nothing, the table's a
  // callback for drops on it. A callback on the surface is told the number of the item that was
  // dropped.
  run(R"(D = bridges.UIDragDropItemBridge
         function note(name) return v:callback(function(what) noted = name .. ' ' .. tostring(what) end) end
         D.AddComponent(v.findId, v.grid.id, 0, 0, 7, -1, note 'nowhere')
         D.AddComponent(v.findId, v.table.id, 0, 0, 8, note 'table', -1)
         v.scroller:RegistonDragFinished(note 'first')
         v.scroller:RegistonDragFinished(note 'second'))");
  SceneObject* table = control<Component>("table").owner();
  auto& item = *control<Component>("grid").object().get<CommonDragDropItem>();
  for (const auto& [surface, noted] : {std::pair{table, "table 7"}, {nullptr, "nowhere 7"}}) {
    item.OnDragCloneEndCallBack(item, surface);
    frame();
    EXPECT_EQ(value("noted"), noted);
  }
  // After the second registration the second callback is the one that is noted. A single removal
  // then leaves neither of them, so `noted` stays nil.
  for (const char* noted : {"second nil", "nil"}) {
    run("noted = nil");
    control<MyUIScrollView>("scroller").CallonDragFinished();
    frame();
    EXPECT_EQ(value("noted"), noted);
    run("v.scroller:RemoveonDragFinished(0)");
  }
}

TEST_F(Lists, BridgesFailOrKeepQuietWithoutATarget) {
  // True means that the call returns quietly, false that it raises an error in the script. The
  // object 999 does not exist, and other cases name a component of the wrong kind. Bridges differ
  // in this, as SetData shows for the grid and the table, so the answer of one can not be taken
  // for another.
  const std::pair<const char*, bool> cases[] = {
      {"MyUIGridBridge.SetData(999, 1, 0, 1)", false},
      {"MyUIGridBridge.DoOnDestroy(999, 1)", true},
      {"MyUIGridBridge.DoOnDestroy(v.findId, v.table.id)", false},
      {"MyUIGridExBridge.cellWidth(v.findId, v.batches.id)", true},
      {"MyUITableBridge.SetData(999, 1, 0, 1)", true},
      {"MyReusableGridBridge.ScrollTo(v.findId, v.grid.id, 0)", true},
      {"MyReusableGridBridge.SetItemLoadPath(v.findId, v.grid.id, 'row')", false},
      {"UIDragDropItemBridge.SetRestriction(999, 0, 1)", true},
      {"UIDragDropItemBridge.SetRestriction(999, 1, 1)", false},
      {"UIDragDropItemBridge.AddComponent(v.findId, 0, 999, 1, 0, 0, 0)", false},
      {"UICenterOnSelectBridger.StopSpring(v.findId, v.grid.id)", true},
      {"UIScrollViewBridge.GetMovement(v.findId, v.grid.id)", false},
      {"UIScrollViewBridge.RemoveonDragStarted(999, 1, 0)", true},
  };
  for (const auto& [call, works] : cases)
    EXPECT_EQ(is(std::string("pcall(function() bridges.") + call + " end)"), works) << call;
  errors.clear();
}

}  // namespace
}  // namespace client
