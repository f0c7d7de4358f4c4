// Things that are dragged, wrapped round and centred lie where they belong, whatever fingers and scripts have done.
#include <set>

#include "tests/rounds.h"
#include "tests/ui/lists/list_stage.h"
#include "ui/base/Spaces.h"
#include "ui/lists/Centring.h"
#include "ui/lists/UIWrapContent.h"
#include "ui/lists/dragging/CommonDragDropItem.h"

namespace client {
namespace {

// Drives random fingers for the tests below. `fingers` holds those that are down, each at its last
// place, so that a finger is lifted where it was. Whatever presses or lifts one has to keep the
// map in step.
struct FreshItems : ListStage {
  // Fingers that come, move and go; `one` may also begin to wait.
  void touch(Round& round, Vec2 within) {
    const int id = round.below(2);
    const auto found = fingers.find(id);
    const auto anyPlace = [&] {
      // Gives -1 to 0.98 times `within` on each axis: a 75 with 400 becomes 0.5 * 400 = 200.
      return Vec2(float(round.below(100)) / 50 - 1, float(round.below(100)) / 50 - 1) * within;
    };
    if (found == fingers.end()) {
      fingers[id] = anyPlace();
      tell(round, id, "down");
      return down(fingers[id], id);
    }
    // Two times out of three a finger that is down moves on, so most drags have several moves
    // before they end.
    if (round.below(3) != 0) {
      found->second = anyPlace();
      tell(round, id, "move");
      return move(found->second, id);
    }
    tell(round, id, "up");
    // The entry goes last, because tell reads the place from it.
    up(found->second, id);
    fingers.erase(found);
  }
  void tell(Round& round, int id, const std::string& what) {
    // Indexing would add a missing finger to the map, so tell may be called only for one that is
    // in it.
    round.note(what + std::to_string(id) + " " + std::to_string(int(fingers[id].x)) + "/" +
               std::to_string(int(fingers[id].y)));
  }
  void letAllGo() {
    // The map is emptied before the first finger is lifted, while the loop runs over the old
    // contents.
    for (const auto& [id, place] : std::exchange(fingers, {})) up(place, id);
  }
  void loseAll() {
    // Losing focus takes the fingers away without an up, so they are only forgotten here and not
    // lifted as well.
    input::feedFocusLost();
    frames();
    fingers.clear();
  }
  std::map<int, Vec2> fingers;
};

TEST_F(FreshItems, LieInTheirGridsWhateverWasDragged) {
  forRounds(40, [&](Round& round) {
    SceneObject& page = node();
    SceneObject& sky = node();
    sky.add<UIDragDropRoot>();
    sky.add<UIPanel>().setDepth(9);
    // Decides what is checked at the end: with containers a card may change its shelf and its
    // place, without them each shelf must keep its order.
    const bool maySettle = round.maybe();
    std::vector<UIGrid*> shelves;
    std::vector<Ref<SceneObject>> cards;
    int made = 0;
    const auto addCard = [&](UIGrid& shelf) {
      SceneObject& card = box("card" + std::to_string(made++), {}, 1, {100, 100}, shelf.owner());
      auto& item = card.add<CommonDragDropItem>();
      item.cloneOnDrag = round.below(4) == 0;
      // The short delay lets a few frames of waiting be enough to pick a card up.
      if (round.below(4) == 0) item.restriction = eRestriction::ePressAndHold, item.pressAndHoldDelay = 0.1f;
      cards.emplace_back(&card);
      shelf.setRepositionNow(true);
    };
    for (const float x : {-250.f, 150.f}) {
      SceneObject& board = box("shelf", {x, 0}, 0, {300, 300}, &page);
      // The grid starts 100 left of and above the middle of a board of 300, so three cards of 100
      // fill a line exactly.
      UIGrid& shelf = node(&board, {-100, 100}).add<UIGrid>();
      shelf.maxPerLine = 3, shelf.cellWidth = shelf.cellHeight = 100;
      if (maySettle) board.add<UIDragDropContainer>().reparentTarget = &shelf.transform();
      for (int i = 0; i < 3; ++i) addCard(shelf);
      shelves.push_back(&shelf);
    }
    frames(2);
    // Takes 5 to 24 steps. The finger is listed four times so that it has more weight than the
    // rest.
    for (int left = 5 + round.below(20); left > 0; --left)
      round.step({
          {"finger", [&] { touch(round, {400, 150}); }},
          {"finger", [&] { touch(round, {400, 150}); }},
          {"finger", [&] { touch(round, {400, 150}); }},
          {"finger", [&] { touch(round, {400, 150}); }},
          {"all fingers are lost", [&] { loseAll(); }},
          {"page", [&] { page.setActive(!page.active()); }},
          {"shelf",
           [&] {
             SceneObject& shelf = round.oneOf(shelves)->object();
             shelf.setActive(!shelf.active());
           }},
          {"a new card",
           [&] {
             if (maySettle) addCard(*round.oneOf(shelves));  // others know their order by their numbers
           }},
          {"a card goes",
           [&] {
             // The Ref in `cards` stays behind as null, which is why each step that picks a card
             // checks it first. A card may have changed shelves, so both are laid out again.
             if (SceneObject* card = round.oneOf(cards).get()) destroyNow(card);
             for (UIGrid* shelf : shelves) shelf->setRepositionNow(true);
           }},
          {"a card may be dragged or not",
           [&] {
             if (SceneObject* card = round.oneOf(cards).get()) {
               auto* item = card->get<CommonDragDropItem>();
               item->interactable = !item->interactable;
             }
           }},
          {"a script has it picked up",
           [&] {
             // May come with no finger on the card, or while another card is on its way.
             if (SceneObject* card = round.oneOf(cards).get()) card->get<CommonDragDropItem>()->Trigger();
           }},
          {"lay out", [&] { round.oneOf(shelves)->Reposition(); }},
          {"wait", [&] { frames(round.below(10)); }},
      });
    // All is shown again before the fingers go, so that cards can return to their grids and be
    // laid out in the second that follows.
    page.setActive(true);
    for (UIGrid* shelf : shelves) shelf->object().setActive(true);
    letAllGo();
    wait(1);
    EXPECT_EQ(UIDragDropItem::draggedItems.size(), 0u);
    EXPECT_EQ(sky.transform().childCount(), 0);
    // Drops the cards that were destroyed, so that the rest can be counted against what the
    // shelves hold.
    std::erase(cards, nullptr);
    size_t found = 0;
    for (UIGrid* shelf : shelves) {
      int last = -1, cell = 0;
      for (const Transform* card : shelf->transform().children()) {
        ++found;
        // Cell 4, for example, is the second of the second line: x is 100 * (4 % 3) = 100, y is
        // -100 * (4 / 3) = -100.
        EXPECT_AT(card->object(), float(100 * (cell % 3)), float(-100 * (cell / 3)));
        ++cell;
        EXPECT_TRUE(card->object().get<BoxCollider2DQuick>()->enabled()) << card->name() << " can't be touched";
        // Skips the four letters of "card": "card12" gives 12.
        const int number = std::stoi(card->name().substr(4));
        EXPECT_TRUE(maySettle || number > last) << card->name() << " lies behind " << last;
        last = number;
      }
    }
    // A card that was lost, or a copy left on a shelf, would make the two differ.
    EXPECT_EQ(found, cards.size());
    destroyNow(&page);
    destroyNow(&sky);
    frames();
  });
}

TEST_F(FreshItems, ThatWrapRoundFillTheirRegionWithTheRightRows) {
  forRounds(30, [&](Round& round) {
    // The last round's items went with their view, so their pointers must not be used again.
    items.clear();
    UIScrollView& view = list(5 + round.below(3));
    view.dragEffect = eDragEffect(round.below(3));
    // The wrapping places the rows itself, and a grid that laid them out would work against it.
    grid->setEnabled(false);
    auto& wrap = grid->object().add<UIWrapContent>();
    // Rows are counted downwards into the negative. Even the shortest range, -7 to 0, has 8 rows,
    // more than the 7 items there can be.
    if (round.maybe()) wrap.minIndex = -7 - round.below(9), wrap.maxIndex = round.below(4);
    wrap.cullContent = round.maybe(), wrap.hideInactive = round.maybe();
    // Equal bounds, as they are when left alone, stand for a list without ends.
    const bool isLimited = wrap.minIndex != wrap.maxIndex;
    std::map<SceneObject*, int> shown;
    // Keeps the last row that each item was told to show, to be compared with where it lies in the
    // end.
    wrap.onInitializeItem = [&](SceneObject* item, int32_t, int32_t row) { shown[item] = row; };
    frames(2);
    for (int left = 3 + round.below(15); left > 0; --left)
      round.step({
          {"finger", [&] { touch(round, {40, 140}); }},
          {"finger", [&] { touch(round, {40, 140}); }},
          {"finger", [&] { touch(round, {40, 140}); }},
          {"wheel", [&] { view.Scroll(float(round.below(7) - 3)); }},
          {"fling", [&] { view.setCurrentMomentum({0, float(round.below(9) - 4) / 10, 0}); }},
          {"all fingers are lost", [&] { loseAll(); }},
          {"page", [&] { view.object().setActive(!view.object().active()); }},
          {"sort", [&] { round.maybe() ? wrap.SortAlphabetically() : wrap.SortBasedOnScrollMovement(); }},
          {"top", [&] { view.ResetPosition(); }},
          {"jump",
           [&] {
             // Jumps up to 20 whole rows at once, far more than there are items. A limited list
             // could be thrown well past its ends, so it is left out.
             if (!isLimited) view.MoveRelative({0, 100 * (round.below(40) - 20), 0});
           }},
          {"wait", [&] { frames(round.below(20)); }},
      });
    view.object().setActive(true);
    letAllGo();
    // Leaves time for throws and springs to run out, since the places are checked at rest.
    wait(4);
    // When the view moves, its clip offset goes the other way by the same amount, so their sum
    // stays near zero.
    EXPECT_LT(glm::length(placeOf(view) + view.panel()->clipOffset()), 0.1f) << "the region has left its place";
    // The region reaches 150 above the middle and the grid starts at 100. With the view at 0 the
    // top is at 50, the upper edge of row 0.
    const float top = 150 - placeOf(view).y - 100;  // of the region, in the grid's space
    std::set<int> rows;
    for (SceneObject* item : items) {
      const int row = int(std::lround(placeOf(*item).y / 100));
      EXPECT_EQ(shown[item], row) << item->name();
      EXPECT_TRUE(!isLimited || (row >= wrap.minIndex && row <= wrap.maxIndex)) << item->name() << " is row " << row;
      // Hidden items must have the right row as well, but they fill no space.
      if (item->active()) rows.insert(row);
    }
    // Looks every 10 units through the 300 of the region. From a top of 50 that is 45 down to
    // -245, which needs rows 0, -1 and -2.
    for (float y = top - 5; y > top - 300; y -= 10)
      EXPECT_TRUE(rows.contains(int(std::lround(y / 100)))) << "nothing at " << y << " below " << top;
    destroyNow(view.owner());
    frames();
  });
}

TEST_F(FreshItems, ThatAreCentredLieInTheMiddle) {
  forRounds(30, [&](Round& round) {
    items.clear();
    const eMovement movement = round.maybe() ? eMovement::eVertical : eMovement::eHorizontal;
    UIScrollView& view = list(3 + round.below(5), movement);
    view.dragEffect = eDragEffect(round.below(3));
    auto& centring = grid->object().add<UICenterOnChild>();
    // Half of the rounds go without a threshold for turning to the next page.
    centring.nextPageThreshold = round.maybe() ? 50 : 0;
    frames(2);
    for (int left = 3 + round.below(15); left > 0; --left)
      round.step({
          {"finger", [&] { touch(round, {140, 140}); }},
          {"finger", [&] { touch(round, {140, 140}); }},
          {"finger", [&] { touch(round, {140, 140}); }},
          {"wheel", [&] { view.Scroll(float(round.below(7) - 3)); }},
          {"all fingers are lost", [&] { loseAll(); }},
          {"page", [&] { view.object().setActive(!view.object().active()); }},
          {"a row comes",
           [&] {
             items.push_back(&box("item", {}, 0, {100, 100}, grid->owner()));
             // A row that came later must scroll the list under a finger like the others.
             items.back()->add<UIDragScrollView>();
             grid->Reposition();
           }},
          {"a row goes",
           [&] {
             // One row has to stay, since there must be something to choose and to centre on.
             if (items.size() < 2) return;
             const size_t i = size_t(round.below(int32_t(items.size())));
             destroyNow(items[i]);
             // `items` holds plain pointers, so the one just destroyed has to go before anything
             // picks from them.
             items.erase(items.begin() + ptrdiff_t(i));
             grid->Reposition();
             centring.Recenter();
           }},
          {"choose", [&] { centring.CenterOnTranform(&round.oneOf(items)->transform()); }},
          {"a script stops it", [&] { view.DisableSpring(); }},
          {"wait", [&] { frames(round.below(20)); }},
      });
    view.object().setActive(true);
    letAllGo();
    // A script may have stopped the spring halfway, so the centring is asked for once more before
    // the check.
    centring.Recenter();
    wait(4);
    int stops = 0;
    // Registered only when all is at rest, so it counts what the tap causes: one stop, even though
    // the list needn't go anywhere. It refers to a local, and the view is destroyed before that
    // goes.
    view.RegistonStoppedMoving([&](int32_t) { ++stops; });
    tap({});
    wait(1);
    EXPECT_EQ(stops, 1);
    ASSERT_TRUE(centring.centeredObject());
    // The fourth column of the matrix is its translation, here the place of the centred row in the
    // view's space.
    const Vec2 place = between(&centring.centeredObject()->transform(), &view.transform())[3];
    EXPECT_LT(glm::length(place - view.panel()->clipOffset()), 1.2f)
        << place.x << ", " << place.y << " in a region at " << view.panel()->clipOffset().x << ", "
        << view.panel()->clipOffset().y;
    destroyNow(view.owner());
    frames();
  });
}

}  // namespace
}  // namespace client
