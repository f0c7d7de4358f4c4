// Whatever fingers, pages and scripts have done to a list, it is like a new one with these rows.
#include <set>

#include "tests/rounds.h"
#include "tests/ui/lists/list_stage.h"
#include "tests/ui/lists/list_world.h"
#include "ui/controls/UIScrollBar.h"
#include "ui/lists/items/MyReusableGrid.h"
#include "ui/lists/items/MyTree.h"

namespace client {
namespace {

// Plays random rounds against a list and then holds it against a newly built one that was given
// only the final state. FreshLists does so for fingers, wheel, momentum and scrollbar: make()
// builds a list with its bar, behaviourOf() records numbers before, during and after one drag, and
// end() takes the list down. One list stands at a time, since items, grid and bar are shared, so
// end() must come before the next make(). FreshContents does so for lists filled by scripts, where
// begin() opens a new view and look() turns what it shows into one string to compare.
struct FreshLists : ListStage {
  // A list of `count` rows with a bar.
  UIScrollView& make(int count) {
    // end() has destroyed the rows of the list before, so their pointers have to go before list()
    // makes new ones.
    items.clear();
    UIScrollView& view = list(count);
    grid->hideInactive = grid->keepWithinPanel = true;
    bar = &box("bar", {200, 0}, 0, {20, 300}, &root).add<UIScrollBar>();
    bar->setForegroundWidget(box("thumb", {}, 1, {20, 300}, bar->owner()).get<UIWidget>());
    bar->setFillDirection(eFillDirection::eTopToBottom);
    // The bar is attached only after list() has built the view, so the view has to look for its
    // bars again before it is put at its start.
    view.verticalScrollBar = bar;
    view.CheckScrollbars();
    view.ResetPosition();
    frames(2);
    return view;
  }
  // The bar hangs under the root and not under the view, so destroying the view alone would leave
  // it on the stage.
  void end(UIScrollView& view) {
    destroyNow(bar->owner());
    destroyNow(view.owner());
    frames();
  }
  // A grid that keeps within its panel moves, too.
  float topOf(UIScrollView& view) { return placeOf(view).y + placeOf(*grid).y; }
  // What a player sees of it: its top and region, the bar, whether it is dragged, and the rows.
  void look(UIScrollView& view, std::vector<float>& seen) {
    // Scrolling moves the view one way and its clip offset the other, so their sum tells where the
    // region lies. Fractions and the drag flag are multiplied by 100 to suit kPixel, which is
    // meant for positions: alphas of 0.50 and 0.52 become 50 and 52 and count as different. The
    // bar's value is weighted by its alpha, so what an invisible bar says makes no difference.
    for (const float part : {topOf(view), placeOf(view).y + view.panel()->clipOffset().y, 100 * bar->alpha(),
                             100 * bar->alpha() * bar->Value(), 100 * bar->barSize(), view.isDragging() ? 100.f : 0})
      seen.push_back(part);
    // Each row adds a number, so lists with different numbers of rows give vectors of different
    // length, which are not equal.
    for (const Transform* row : grid->GetChildList()) seen.push_back(row->localPosition().y);
  }
  // As it lies there, under a finger, and after that.
  std::vector<float> behaviourOf(UIScrollView& view) {
    // Three looks of six numbers and one per row make 27 numbers for three rows. The pull moves
    // the list, so its resting place has to be read before this is called.
    std::vector<float> seen;
    look(view, seen);
    pull({0, -60}, {0, 35});
    look(view, seen);
    letGo();
    look(view, seen);
    return seen;
  }

  // A difference of 1 passes and a difference of 2 fails.
  static constexpr float kPixel = 1.2f;  // lists come to rest on whole ones
  UIScrollBar* bar = nullptr;
};

TEST_F(FreshLists, AreWhatFingersAndScriptsLeaveBehind) {
  forRounds(20, [&](Round& round) {
    const eDragEffect effect = eDragEffect(round.below(3));
    const bool smooth = round.maybe(), keepsStill = round.maybe();
    // makeSo() reads this by reference, so the fresh list gets the height that the last "region"
    // step left, not the 300 of the start.
    float region = 300;
    const auto makeSo = [&](int count) -> UIScrollView& {
      UIScrollView& made = make(count);
      made.dragEffect = effect, made.smoothDragStart = smooth, made.disableDragIfFits = keepsStill;
      made.panel()->setBaseClipRegion({0, 0, 300, region});
      return made;
    };
    UIScrollView& view = makeSo(2 + round.below(9));
    int drags = 0;
    // It works once: hear() empties it before running it, so a change that itself causes an event
    // finds nothing to run and can not call itself without end.
    std::function<void()> then;  // what a script does when it hears of the next event
    const auto hear = [&](int32_t) {
      if (then) std::exchange(then, nullptr)();
    };
    // The count changes before the script's turn, so it stays right whatever the change does to
    // the view. Each start has to be matched by a finish, even when the view is hidden or the
    // finger is lost in between.
    view.RegistonDragStarted([&](int32_t) { ++drags, hear(0); });
    view.RegistonDragFinished([&](int32_t) { --drags, hear(0); });
    view.RegistonDragingMoving([&](Vec2, Vec2, int32_t) { hear(0); });
    view.RegistonMomentumMove(hear);
    view.RegistonStoppedMoving(hear);
    // Holds only the fingers that are down, each with its last place, so that it can be lifted
    // there.
    std::map<int, Vec2> fingers;
    const auto anyPlace = [&] { return Vec2(round.below(80) - 40, round.below(280) - 140); };
    // A finger that is not down is put down, even when a lift was asked for; one that is down
    // moves or is lifted. Thus no finger goes down twice or rises without having been down.
    const auto touch = [&](bool lifts) {
      const int id = round.below(3);
      const auto found = fingers.find(id);
      round.note("finger " + std::to_string(id));
      if (found == fingers.end()) return down(fingers[id] = anyPlace(), id);
      if (!lifts) return move(found->second = anyPlace(), id);
      up(found->second, id);
      fingers.erase(found);
    };
    // What scripts do, kept apart from the fingers' steps because it runs in two ways: directly,
    // or through `then` in the middle of an event of the view.
    const Round::Steps changes{
        {"show or hide a row",
         [&] {
           SceneObject* row = round.oneOf(items);
           row->setActive(!row->active());
           grid->setRepositionNow(true);
         }},
        {"a new row",
         [&] {
           items.push_back(&box("item" + std::to_string(items.size()), {}, 0, {100, 100}, grid->owner()));
           items.back()->add<UIDragScrollView>();
           grid->setRepositionNow(true);
         }},
        {"a row goes",
         [&] {
           // One row has to remain, because items[0] is shown again at the end of the round.
           if (items.size() < 2) return;
           destroyNow(items.back());
           items.pop_back();
           grid->setRepositionNow(true);
         }},
        {"sort",
         [&] {
           // Only the order among the siblings changes. The order in `items` stays, so "a row
           // goes" takes the newest row, wherever it lies.
           round.oneOf(items)->transform().setSiblingIndex(round.below(3));
           grid->setRepositionNow(true);
         }},
        {"fling", [&] { view.setCurrentMomentum({0, float(round.below(9) - 4) / 100, 0}); }},
        {"page", [&] { view.object().setActive(!view.object().active()); }},
        {"region", [&] { view.panel()->setBaseClipRegion({0, 0, 300, region = float(200 + 50 * round.below(4))}); }},
        {"top", [&] { view.ResetPosition(); }},
        {"scroll", [&] { view.SetDragAmountAndUpdate(0, float(round.below(5)) / 4); }},
        {"by the bar", [&] { bar->setValue(float(round.below(5)) / 4); }},
    };
    const auto change = [&] { round.step(changes); };
    // Entries that appear several times are there to be drawn more often: four of the eleven lead
    // to a script's change.
    for (int left = 3 + round.below(12); left > 0; --left)
      round.step({
          {"move", [&] { touch(false); }},
          {"move", [&] { touch(false); }},
          {"lift", [&] { touch(true); }},
          {"wheel", [&] { view.Scroll(float(round.below(7) - 3)); }},
          {"then", change},
          {"then", change},
          {"then", change},
          {"then", change},
          {"who hears of it:", [&] { then = change; }},
          {"all fingers are lost",
           [&] {
             // These fingers are gone without being lifted, so they are forgotten here and get no
             // up() later.
             input::feedFocusLost();
             frames();
             fingers.clear();
           }},
          {"wait", [&] { frames(round.below(20)); }},
      });
    // Lifting the fingers below can still raise events, and a change left waiting would then alter
    // the list while it settles.
    then = nullptr;
    // The page is shown before the fingers are lifted, and one row is made active so that there is
    // something to compare. The wait then lets momentum and springs run out.
    view.object().setActive(true);
    for (const auto& [id, place] : fingers) up(place, id);
    items[0]->setActive(true);
    grid->setRepositionNow(true);
    wait(4);
    EXPECT_EQ(drags, 0) << "begun and not ended";
    // Restricting at once moves a view that lies outside its bounds. If it hardly moves, it had
    // come to rest properly by itself. The bounds are invalidated first so that they are measured
    // from the rows as they are now.
    const float rested = placeOf(view).y;
    view.InvalidateBounds();
    view.RestrictWithinBounds(true);
    EXPECT_NEAR(rested, placeOf(view).y, kPixel) << "a part is out of reach";
    // Row count, top and behaviour have to be read before end() destroys the view and its grid.
    const int rows = int(grid->GetChildList().size());
    const float top = topOf(view);
    const std::vector<float> used = behaviourOf(view);
    end(view);

    UIScrollView& fresh = makeSo(rows);
    // Brings the fresh list to the same top: if the used one rested at 120 and this one starts at
    // 50, it moves by 70.
    fresh.MoveRelative({0, top - topOf(fresh), 0});
    wait(4);
    const std::vector<float> expected = behaviourOf(fresh);
    EXPECT_TRUE(std::ranges::equal(used, expected, [](float a, float b) { return std::abs(a - b) < kPixel; }))
        << testing::PrintToString(used) << "\n"
        << testing::PrintToString(expected);
    end(fresh);
  });
}

// Needs a new view for each half of a round, so components are looked up anew through the ids in
// `v` instead of being kept.
class FreshContents : public ListWorld {
 protected:
  // A view whose lists nobody has touched.
  void begin() {
    run("View.close(v)");
    frame();
    open("v", "lists");
    // ask() notes the count in `last` before the list can answer, and the answer leaves its ids in
    // `ids`. whenTold is emptied before it runs, so the answer to a nested ask() does not start it
    // again. look() tries indices up to 40 in the long list, which is enough because anyCount()
    // gives at most 4 * 8 = 32.
    run(R"(v.batches:SetOnceInitCount(2)
           ids, last, whenTold = {}, {}, nil
           function ask(name, count)
             last[name] = count
             v[name]:SetData(v[name]:callback(function(findIds)
               ids[name] = findIds
               local act = whenTold
               whenTold = nil
               if act then act() end
             end), count)
           end
           function newList(template) list = require 'Core.List'.new(v.long, template, {show = function() end}) end
           function itemLook(findId)
             return show_(bridges.GameObjectBridge.activeSelf(findId, 0),
                          bridges.TransformBridge.GetLocalPositionXYZ(findId, 0, 0, 0, 0))
           end
           function look()
             local all = {}
             for _, name in ipairs {'grid', 'table', 'batches'} do
               table.insert(all, name)
               for _, findId in ipairs(ids[name] or {}) do table.insert(all, itemLook(findId)) end
             end
             table.insert(all, 'long')
             for i = 1, 40 do
               if list:itemAt(i) then table.insert(all, i .. ': ' .. itemLook(list:itemAt(i).findId)) end
             end
             return table.concat(all, ', ')
           end)");
    // The tree gets names of templates and no load path, so both are loaded here, once for all
    // rounds.
    if (std::exchange(hasRows, true)) return;
    run("res.LoadByPath(0, hear 'rows', false, {'heading', 'row'}, false, 0)");
    ASSERT_TRUE(waitFor("heard.rows"));
  }
  template <class T>
  T& part(const std::string& name) {
    // The ids come from the script's current `v`, so a reference from here must not be used after
    // the next begin().
    return *PrefabBinderGlobal::GetComponent<T>(std::stoi(value("v.findId")), std::stoi(value("v." + name + ".id")));
  }
  // What the scripts know, and what is there.
  std::string look() {
    auto& pager = part<MyUIScrollView>("pager");
    // Rows in batches come when a drag ends near the end. Repeating that brings those still due,
    // so both views are compared when filled.
    for (int batch = 0; batch < 10; ++batch) {
      pager.SetDragAmountAndUpdate(0, 1);
      pager.CallonDragFinished();
      frame();
    }
    run("v.grid:Reposition() v.table:Reposition() v.batches:Reposition()");
    wait(0.5);
    std::string all = value("look()");
    // Counts the active items themselves, which also finds a leftover that no script knows, such
    // as a row of a former template.
    for (const char* name : {"grid", "table", "batches", "long"}) {
      int shown = 0;
      for (const Transform* child : part<Component>(name).transform().children())
        shown += child->object().active() && child->object().get<MyUIGridItem>();
      all += ", " + std::string(name) + " shows " + std::to_string(shown);
    }
    // Reused rows may be children in another order than new ones, so they are sorted. Two rows at
    // one place both stay in the multiset and so still show as a difference.
    std::multiset<std::string> rows;
    for (const Transform* row : part<MyTree>("tree").transform().children())
      if (row->object().active())
        rows.insert(std::to_string(int(row->localPosition().y)) +
                    (row->object().get<MyTreeItem>() ? " row" : " title"));
    for (const std::string& row : rows) all += ", " + row;
    const auto& scroller = part<MyUIScrollView>("scroller");
    return all + ", region at " +
           std::to_string(int(std::lround(placeOf(scroller).y + scroller.panel()->clipOffset().y)));
  }
  // No picture shows one item over another.
  void watch(int frames) {
    for (; frames > 0; --frames) {
      frame();
      for (const char* name : {"grid", "table", "batches", "long"}) {
        // Started anew for each list and frame; insert() reports false when an item already lies
        // at that place. Items on a hidden page are left out.
        std::set<std::pair<int, int>> places;
        for (const Transform* child : part<Component>(name).transform().children())
          if (child->object().activeInHierarchy() && child->object().get<MyUIGridItem>())
            EXPECT_TRUE(places.insert({int(child->localPosition().x), int(child->localPosition().y)}).second) << name;
      }
    }
  }
  // Gives up to five titles with up to three rows each, such as "4" followed by "4.2" and "4.1". A
  // row names its title as parent, and titles have the parent "0".
  static std::vector<TreeNode> anyNodes(Round& round) {
    std::vector<TreeNode> nodes;
    for (int i = round.below(6); i > 0; --i) {
      const std::string title = std::to_string(i);
      nodes.push_back(std::make_shared<MyTreeData>(MyTreeData{.id = title, .parentID = "0", .expand = round.maybe()}));
      for (int row = round.below(4); row > 0; --row)
        nodes.push_back(
            std::make_shared<MyTreeData>(MyTreeData{.id = title + "." + std::to_string(row), .parentID = title}));
    }
    return nodes;
  }
  bool hasRows = false;
};

TEST_F(FreshContents, AreWhatScriptsAskedForLast) {
  forRounds(12, [&](Round& round) {
    begin();
    // The last calls, for the fresh ones.
    std::map<std::string, std::string> path, data;
    // Keeps the code as the last of its kind, which is all that is replayed in the fresh view.
    const auto call = [&](std::string& last, const std::string& code) {
      round.note(code);
      run(last = code);
    };
    const auto anyTemplate = [&] { return std::string(round.maybe() ? "'row'" : "'heading'"); };
    // As a product it is often 0 and at most 32, so empty lists come up regularly.
    const auto anyCount = [&] { return std::to_string(round.below(5) * round.below(9)); };
    const auto newList = [&] {
      call(path["long"], "newList(" + anyTemplate() + ")");
      call(data["long"], "list:set(" + anyCount() + ")");
    };
    std::vector<TreeNode> nodes;
    // Sliding items may cross each other, so from then on the round only waits instead of watching
    // for overlaps.
    bool slides = false;
    bool swapped = false;  // the templates for titles and rows
    const auto fillTree = [&] {
      part<MyTree>("tree").SetTitleAndItemName(swapped ? "row" : "heading", swapped ? "heading" : "row");
      part<MyTree>("tree").SetData(nodes);
    };
    const std::vector<std::string> names{"grid", "table", "batches"};
    for (const std::string& name : names) {
      call(path[name], "v." + name + ":SetItemLoadPath(" + anyTemplate() + ")");
      call(data[name], "ask('" + name + "', 3)");
    }
    newList();
    for (int left = 2 + round.below(12); left > 0; --left) {
      const std::string name = round.oneOf(names);
      SceneObject& v = *part<Component>("grid").transform().parent()->owner();
      SceneObject& page = part<MyUIScrollView>("scroller").object();
      // Only the last template and data are replayed. Steps that leave a list unlike these, such
      // as clearing it or hiding a row, therefore ask for the same data again right away.
      round.step({
          {"template", [&] { call(path[name], "v." + name + ":SetItemLoadPath(" + anyTemplate() + ")"); }},
          {"data", [&] { call(data[name], "ask('" + name + "', " + anyCount() + ")"); }},
          {"who is told asks for others",
           [&] { run("whenTold = function() ask('" + round.oneOf(names) + "', " + anyCount() + ") end"); }},
          {"new list", newList},
          {"set", [&] { call(data["long"], "list:set(" + anyCount() + ")"); }},
          {"resize",
           [&] {
             // A resize builds on the set() before it, so both are kept: "list:set(12)" becomes
             // "list:set(12) list:resize(8)". call() overwrites the entry, hence the copy.
             const std::string before = data["long"];
             call(data["long"], "list:resize(" + anyCount() + ")");
             data["long"] = before + " " + data["long"];
           }},
          {"scroll to", [&] { run("list:scrollTo(" + std::to_string(1 + round.below(20)) + ")"); }},
          {"fling",
           [&] { part<MyUIScrollView>("scroller").setCurrentMomentum({0, float(round.below(5) - 2) / 10, 0}); }},
          {"more",
           [&] {
             part<MyUIScrollView>("pager").SetDragAmountAndUpdate(0, float(round.below(3)) / 2);
             part<MyUIScrollView>("pager").CallonDragFinished();
           }},
          {"tree", [&] { nodes = anyNodes(round), fillTree(); }},
          {"tree of other rows", [&] { swapped = !swapped, fillTree(); }},
          {"page", [&] { page.setActive(!page.active()); }},
          {"view", [&] { v.setActive(!v.active()); }},
          {"clear", [&] { run("v." + name + ":DoClear()"), run(data[name]); }},
          {"hide a row of the table",
           [&] {
             run("local row = (ids.table or {})[2] if row then bridges.GameObjectBridge.SetActive(row, 0, false) end");
             run(data["table"]);
           }},
          {"lay out", [&] { run("v." + name + ":Reposition()"); }},
          {"slide in", [&] { slides = true, run("v." + name + ":SetIsMoveTween(true)"), run(data[name]); }},
          {"an item is on its way",
           [&] {
             run("local row = (ids.grid or {})[1]"
                 "if row then pcall(bridges.MyUIGridBridge.StartMoveItem, row, 0, 0.3, 500, 30, -1) end");
             run(data["grid"]);
           }},
          {"wait", [&] { slides ? wait(0.05 * round.below(10)) : watch(round.below(10)); }},
      });
    }
    // Steps may have hidden the view or the page, and both have to show before positions are read.
    part<Component>("grid").transform().parent()->object().setActive(true);
    part<MyUIScrollView>("scroller").object().setActive(true);
    wait(3);
    const float scrolled = placeOf(part<MyUIScrollView>("scroller")).y;
    const std::string used = look();
    // An ask() from whenTold is noted only in the script's `last`, not in `data`. It is read after
    // look(), which may still bring answers, and before begin() empties it.
    for (const std::string& name : names) data[name] = "ask('" + name + "', " + value("last." + name) + ")";

    begin();
    // The template goes first, then its data. The long list is among them, with newList() as its
    // path.
    for (const auto& [name, code] : path) run(code), run(data[name]);
    fillTree();
    wait(1);
    // The scroll position is no part of the replay, so the fresh page is moved by the difference.
    part<MyUIScrollView>("scroller").MoveRelative({0, scrolled - placeOf(part<MyUIScrollView>("scroller")).y, 0});
    wait(2);
    EXPECT_EQ(used, look());
  });
}

}  // namespace
}  // namespace client
