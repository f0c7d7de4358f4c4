// Grids, tables, springs and the small helpers of panels.
#include "tests/ui/lists/list_stage.h"
#include "ui/controls/UIProgressBar.h"
#include "ui/lists/PanelHelpers.h"
#include "ui/lists/Springs.h"
#include "ui/lists/UITable.h"
#include "ui/tweens/TweenKinds.h"

namespace client {
namespace {

using Layout = ListStage;

// Builds small trees of nodes and boxes, lets frames or seconds pass, and compares the places that
// grids, tables, springs and panel helpers give with numbers worked out by hand. Places are local
// and read in child order, so sorting shows as places out of order, not as reordered children. A
// box is placed by its middle: one of 20 x 20 in the first cell of a table without padding lies at
// 10, -10.
std::vector<Vec2> placesBelow(const Component& parent) {
  std::vector<Vec2> places;
  for (const Transform* child : parent.transform().children()) places.emplace_back(child->localPosition());
  return places;
}

TEST_F(Layout, AGridFillsItsCells) {
  using enum eArrangement;
  // Two cells per line make three rows that reach from 0, 0 to 100, -100, so the centre pivot adds
  // -50, 50. A maximum of 0 puts the five into one line, 400 long from first to last, and the
  // right pivot shifts it by -400.
  const struct {
    eArrangement arrangement;
    int maxPerLine;
    ePivot pivot;
    std::vector<Vec2> places;
  } cases[] = {
      {eHorizontal, 2, ePivot::eTopLeft, {{0, 0}, {100, 0}, {0, -50}, {100, -50}, {0, -100}}},
      {eHorizontal, 2, ePivot::eCenter, {{-50, 50}, {50, 50}, {-50, 0}, {50, 0}, {-50, -50}}},
      {eHorizontal, 0, ePivot::eRight, {{-400, 0}, {-300, 0}, {-200, 0}, {-100, 0}, {0, 0}}},
      {eVertical, 2, ePivot::eBottomLeft, {{0, 50}, {0, 0}, {100, 50}, {100, 0}, {200, 50}}},
      {eCellSnap, 0, ePivot::eTopLeft, std::vector<Vec2>(5, {200, 50})},
      {eCellSnap, 0, ePivot::eCenter, std::vector<Vec2>(5, {200, 50})},
  };
  for (const auto& [arrangement, maxPerLine, pivot, places] : cases)
    for (const bool smoothly : {false, true}) {
      UIGrid& g = node().add<UIGrid>();
      frames();
      g.arrangement = arrangement, g.maxPerLine = maxPerLine, g.pivot = pivot, g.animateSmoothly = smoothly;
      g.cellWidth = 100, g.cellHeight = 50;
      // eCellSnap goes by where a child lies: 250 is midway between two columns and goes to 200,
      // 60 goes to 50. The five therefore end at one place, with either pivot.
      for (int i = 0; i < 5; ++i) node(g.owner(), {250, 60});
      // The second pass starts from children that are already in place; a pivot shift added to
      // their old places would show here.
      for (int twice = 0; twice < 2; ++twice) {
        g.setRepositionNow(true);
        wait(1);
        EXPECT_EQ(placesBelow(g), places) << int(arrangement) << ' ' << int(pivot) << ' ' << smoothly;
      }
    }
}

TEST_F(Layout, AGridSortsSkipsAndTells) {
  UIGrid& g = node().add<UIGrid>();
  g.sorting = eSorting::eAlphabetic, g.hideInactive = true;
  // Case doesn't count in the order: a, B and c get 0, 200 and 400, though by character codes B
  // would come first. The name "0" would sort before them, but an inactive child takes no cell and
  // keeps its 7, 7.
  SceneObject &c = box("c", {}, 0, {9, 9}, g.owner()), &b = box("B", {}, 0, {9, 9}, g.owner());
  SceneObject &a = box("a", {}, 0, {9, 9}, g.owner()), &hidden = box("0", {7, 7}, 0, {9, 9}, g.owner());
  hidden.setActive(false);
  std::vector<int32_t> told;
  g.onReposition = [&](int32_t id) { told.push_back(id); };
  StreamDataBehaviour::s_DicReposition.set(g.object(), 5);
  frames(3);
  EXPECT_EQ(told, std::vector{5});
  EXPECT_EQ(placesBelow(g), (std::vector<Vec2>{{400, 0}, {200, 0}, {0, 0}, {7, 7}}));
  EXPECT_EQ(g.GetChild(0), &a.transform());
  EXPECT_EQ(g.GetChild(3), nullptr);
  EXPECT_FALSE(g.RemoveChild(&hidden.transform()));
  // No frame passes before the next check, so removing has to close the gap at once: c goes from
  // 400 to 200.
  EXPECT_TRUE(g.RemoveChild(&b.transform()));
  EXPECT_AT(c, 200, 0);
}

TEST_F(Layout, ATableGivesEachRowAndColumnItsLargest) {
  const struct {
    int columns;
    eUITableDirection direction;
    ePivot alignment;
    std::vector<Vec2> places;
    // The place where the next cell would begin, positive in both directions. With two columns the
    // third cell is 60 + 2 * 2 = 64 wide, and the row above it 60 + 2 * 3 = 66 high.
    Vec2 offset;
  } cases[] = {
      {0, eUITableDirection::eDown, ePivot::eTopLeft, {{22, -13}, {96, -33}, {180, -23}}, {212, 0}},
      {2, eUITableDirection::eDown, ePivot::eTopLeft, {{22, -13}, {116, -33}, {32, -89}}, {64, 66}},
      {2, eUITableDirection::eUp, ePivot::eBottomRight, {{42, 13}, {116, 33}, {32, 89}}, {64, 66}},
  };
  for (const auto& [columns, direction, alignment, places, offset] : cases) {
    UITable& table = node().add<UITable>();
    table.columns = columns, table.direction = direction, table.cellAlignment = alignment, table.padding = {2, 3};
    // With two columns the first is as wide as its widest box, 60. The second box then lies at 64
    // + 2 + 50 = 116, and the third at -(66 + 3 + 20) = -89. Aligned to the bottom right, the
    // first box ends at 62, so its middle is at 42.
    for (const Vec2& size : {Vec2(40, 20), Vec2(100, 60), Vec2(60, 40)}) box("", {}, 0, size, table.owner());
    frames();
    for (size_t i = 0; i < 3; ++i) EXPECT_AT(table.transform().child(int(i)), places[i].x, places[i].y) << " " << i;
    EXPECT_LT(glm::length(Vec2(table.xOffset(), table.yOffset()) - offset), 0.1f);
  }
}

TEST_F(Layout, ATableThatIsFilledOnAHiddenPageIsLaidOutWhenThatAppears) {
  SceneObject& page = node();
  UITable& table = node(&page).add<UITable>();
  table.columns = 1;
  frames();
  page.setActive(false);
  SceneObject &first = box("", {}, 0, {20, 20}, table.owner()), &second = box("", {}, 0, {20, 20}, table.owner());
  // The table is inactive here, so the request has to outlast the hidden time and be met once the
  // page shows.
  table.Reposition();
  page.setActive(true);
  frames();
  EXPECT_AT(first, 10, -10);
  EXPECT_AT(second, 10, -30);
}

TEST_F(Layout, ATableFollowsAGrowingChild) {
  UITable& table = node().add<UITable>();
  table.columns = 1;
  SceneObject &first = box("", {}, 0, {20, 20}, table.owner()), &second = box("", {}, 0, {20, 20}, table.owner());
  // With updateTable the table is laid out along with the tween: at a height of 100 the second box
  // lies at -(100 + 10).
  TweenHeight::Begin(*first.get<UIWidget>(), 0.2f, 100).updateTable = true;
  wait(0.5f);
  EXPECT_AT(second, 10, -110);
}

// Pop-ups open by growing, and hidden layers are tiny: what lies in them must not be measured as it is then.
TEST_F(Layout, AWindowThatGrowsOutOfNothingIsLaidOutAsAtItsFullSize) {
  for (const float scale : {1.f, 0.f, 0.00001f}) {
    SceneObject& window = node();
    window.transform().setLocalScale(Vec3(scale));
    UITable& table = node(&window, {30, 0}).add<UITable>();
    table.columns = 1;
    SceneObject &first = box("", {}, 0, {20, 20}, table.owner()), &second = box("", {}, 0, {20, 20}, table.owner());
    SceneObject &title = box("", {0, 100}, 0, {200, 40}, &window), &frame = box("", {}, 0, {10, 10}, &window);
    // 8 beyond the title on both sides makes 200 + 16 = 216. At a scale of 0 no size can be got
    // back from world corners, as they fall together.
    frame.get<UIWidget>()->SetAnchorGoAbs(&title, -8, -8, 8, 8);
    SceneObject& thumb = box("", {}, 0, {10, 10}, &window);
    auto& bar = title.add<UIProgressBar>();
    bar.setForegroundWidget(title.get<UIWidget>());
    bar.thumb = &thumb.transform();
    frames();
    EXPECT_AT(first, 10, -10);
    EXPECT_AT(second, 10, -30);
    EXPECT_AT(frame, 0, 100);
    EXPECT_EQ(frame.get<UIWidget>()->width(), 216);
    EXPECT_AT(thumb, 100, 100);
  }
}

TEST_F(Layout, WhatIsPlacedBySizesWaitsForThoseThatAnchorsGive) {
  SceneObject& page = box("", {0, 0}, 0, {500, 60});
  const auto asLargeAsThePage = [&](SceneObject& object) -> SceneObject& {
    UIWidget& widget = *object.get<UIWidget>();
    widget.UpdateAnchorPoint(AnchorType::Unified);
    for (const auto& anchor : {widget.leftAnchor, widget.rightAnchor, widget.bottomAnchor, widget.topAnchor})
      anchor->target = &page.transform();
    return object;
  };
  UITable &outer = node().add<UITable>(), &table = node(outer.owner()).add<UITable>();
  outer.columns = table.columns = 1;
  int told = 0;
  outer.onReposition = [&](int32_t) { ++told; };
  // The row has no size of its own. It is as high as the box in it, which gets the page's 60 only
  // from its anchors: next lies at -(60 + 10), and last, below an inner table of 80, at -90.
  SceneObject &row = node(table.owner()), &next = box("", {}, 0, {20, 20}, table.owner());
  SceneObject& last = box("", {}, 0, {20, 20}, outer.owner());
  asLargeAsThePage(box("", {}, 0, {20, 20}, &row));
  SceneObject &track = asLargeAsThePage(box("", {}, 0, {20, 20})), &thumb = box("", {}, 0, {10, 10});
  auto& bar = node().add<UIProgressBar>();
  bar.setForegroundWidget(track.get<UIWidget>());
  bar.thumb = &thumb.transform();
  auto& background = *box("", {}).get<UIWidget>();  // behind the table, in the tree as well
  background.object().add<EnvelopContent>().targetRoot = &outer.transform();
  frames();
  EXPECT_AT(next, 10, -70);
  EXPECT_AT(last, 10, -90);
  // One layout before the anchors have given their sizes and one after; more would mean that the
  // nested tables keep setting each other off.
  EXPECT_EQ(told, 2);
  EXPECT_AT(thumb, 250, 0);
  EXPECT_EQ(background.GetLocalSize(), Vec2(500, 100));
  page.get<UIWidget>()->setWidth(300);
  track.get<UIWidget>()->UpdateAnchors();
  frames();
  EXPECT_AT(thumb, 150, 0);
}

TEST_F(Layout, ASpringArrivesOnceAndMayGoOn) {
  SceneObject& card = node();
  int arrivals = 0;
  SpringPosition::Begin(card, {100, 0, 0}, 13).onFinished = [&] {
    ++arrivals;
    EXPECT_EQ(placeOf(*SpringPosition::current), Vec2(100, 0));
    // Starts the same card's spring from within its own callback. The new run must neither be
    // switched off by the end of the old one nor call the old callback, so arrivals stays 1.
    SpringPosition::Begin(card, {0, 50, 0}, 13);
  };
  wait(2);
  EXPECT_EQ(arrivals, 1);
  EXPECT_EQ(placeOf(card), Vec2(0, 50));
  EXPECT_FALSE(card.get<SpringPosition>()->enabled());

  // So near that no step is large enough for a float.
  card.transform().setLocalPosition({460.00003f, 0, 0});
  // Neighbouring floats near 460 are about 0.00003 apart, so the rest of the way is a single one
  // of them and a fraction of it rounds to nothing. The spring has to end nevertheless.
  SpringPosition::Begin(card, {460, 0, 0}, 13);
  frames(3);
  EXPECT_FALSE(card.get<SpringPosition>()->enabled());
}

TEST_F(Layout, HelpersOfPanels) {
  UIScrollView& view = list(1);
  UIPanel& region = *view.panel();
  auto& bar = view.object().add<MyProgressBar>();
  // The region slides left by the part that isn't filled: 30 of 120 leaves 0.75 * 300 = 225. More
  // than the most counts as full, and with a most of 0 only a value of 0 counts as empty.
  for (const auto [value, most, offset] : {std::array{30.f, 120.f, -225.f}, {9, 3, 0}, {0, 0, -300}, {1, 0, 0}}) {
    bar.F_Set(value, most);
    EXPECT_EQ(region.clipOffset().x, offset);
  }

  auto& behind = node(view.owner()).add<AutoPanelCenterPosition>();
  auto& rows = view.object().add<MyScrollViewControl>();
  // Row 18 would be at 18 * 50 = 900, but the last five of 20 rows begin at 15 * 50 = 750. The
  // second call must not add to the first.
  for (const int32_t row : {18, 18}) rows.F_SetRowTop(20, row, 50, 5);
  frames();
  EXPECT_AT(view, 0, 750);
  EXPECT_AT(behind, 0, -750);

  auto& envelope = box("frame", {}).add<EnvelopContent>();
  envelope.targetRoot = &box("content", {40, 20}, 0, {60, 80}).transform();
  // The content reaches from 10 to 70 across. The pads are added to its edges with their sign, so
  // it becomes 0 to 80, with its middle still at 40.
  envelope.padLeft = -10, envelope.padRight = 10;
  frames();
  EXPECT_AT(envelope, 40, 20);
  EXPECT_EQ(envelope.object().get<UIWidget>()->GetLocalSize(), Vec2(80, 80));
}

}  // namespace
}  // namespace client
