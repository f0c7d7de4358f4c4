// Whatever players and scripts have done to the views: when all is quiet, it looks and takes taps as if only those that
// are open had been opened, in their order.
#include "app/Global.h"
#include "tests/rounds.h"
#include "tests/ui/views/view_world.h"
#include "ui/events/UICamera.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIRoot.h"
#include "ui/panels/UIWidget.h"
#include "ui/tweens/TweenKinds.h"
#include "ui/views/UIPanelTweenExpand.h"
#include "ui/views/UIUtilBridge.h"

namespace client {
namespace {

using Layer = UIShowFacade;

// Registers two sources with the same parts, so that whatever is tied, clipped, nested or growing
// is tried both in a plain page and in a window.
const bool added = [] {
  // Tied to the screen's edges and to a later one, in a region of their own, and within what grows out of nothing as the
  // view opens.
  const std::string parts = R"(
    {"name": "rim", "UIWidget": {
      "leftAnchor": {"target": "#corner"}, "rightAnchor": {"target": "#corner", "relative": 1},
      "bottomAnchor": {"target": "#corner"}, "topAnchor": {"target": "#corner", "relative": 1}}},
    {"name": "corner", "UIWidget": {"mWidth": 20, "mHeight": 20,
      "leftAnchor": {"target": "#..", "relative": 1, "absolute": -20}, "rightAnchor": {"target": "#..", "relative": 1},
      "bottomAnchor": {"target": "#..", "relative": 1, "absolute": -20}, "topAnchor": {"target": "#..", "relative": 1}}},
    {"name": "mark", "UIAnchor": {"side": "eBottomLeft"}, "children": [{"name": "dot", "UIWidget": {}}]},
    {"name": "button", "UIWidget": {"mWidth": 200, "mHeight": 200}, "BoxCollider2DQuick": {"size": [200, 200]}},
    {"name": "inner", "UIPanel": {"mDepth": 5}, "children": [
      {"name": "card", "pos": [40, 0], "UIWidget": {}},
      {"name": "lid", "UIPanel": {"mDepth": 15}, "children": [{"name": "gem", "UIWidget": {}}]}]},
    {"name": "list", "UIPanel": {"mDepth": 3, "mClipping": "eSoftClip", "mAnchorType": "Advanced",
       "leftAnchor": {"target": "#.."}, "rightAnchor": {"target": "#..", "relative": 0.5},
       "bottomAnchor": {"target": "#.."}, "topAnchor": {"target": "#..", "relative": 0.5}}, "children": [
      {"name": "first", "pos": [-300, -200], "UIWidget": {}}, {"name": "last", "pos": [-300, -400], "UIWidget": {}},
      {"name": "outside", "pos": [200, -200], "UIWidget": {}}]},
    {"name": "popup", "pos": [-100, 50], "TweenScale": {"from": [0, 0, 0], "duration": 0.2}, "children": [
      {"name": "frame", "UIWidget": {"mWidth": 300, "mHeight": 100}},
      {"name": "beside", "UIWidget": {"leftAnchor": {"target": "#frame", "relative": 1, "absolute": 10},
         "rightAnchor": {"target": "#frame", "relative": 1, "absolute": 40},
         "bottomAnchor": {"target": "#frame"}, "topAnchor": {"target": "#frame", "relative": 1}}},
      {"name": "badge", "UIAnchor": {"container": "#frame", "side": "eTopRight"}, "children": [
        {"name": "new", "UIWidget": {}}]},
      {"name": "rows", "pos": [-150, 0], "UITable": {"columns": 1}, "children": [
        {"name": "1", "use": "parts/label", "UILabel": {
           "mText": "Rows of text as wide as their page", "mOverflow": "eResizeHeight",
           "leftAnchor": {"target": "#frame"}, "rightAnchor": {"target": "#frame", "relative": 0.5}}},
        {"name": "2", "UIWidget": {"mHeight": 20}}]}]}]})";
  // The parts close the list of children and the object at their end, so what is put before them
  // must leave both open.
  ViewSources::more()["page"] = R"({"UIPanel": {}, "children": [)" + parts;
  // Adds what depends on the size of the screen or blocks what lies below: a blocker, a backdrop
  // and a veil stretched to half the screen.
  ViewSources::more()["window"] =
      R"({"UIPanel": {}, "children": [{"name": "blocker", "use": "parts/blocker"},
          {"name": "backdrop", "UIWidget": {"mWidth": 640, "mHeight": 360},
           "AutoFullScreenBG": {"isForceFullScreen": false}},
          {"name": "veil", "UIWidget": {}, "UIStretch": {"style": "eBoth", "relativeSize": [0.5, 0.5]}},)" +
      parts;
  return true;
}();

// Keeps a plain record of what should be on the screen beside the real views. From that record a
// test can take everything down, open it afresh and compare the two pictures as text.
class FreshViews : public ViewWorld {
 protected:
  // What is needed to open the view once more in the same state. The findId belongs to the present
  // instance and is replaced whenever the page comes again.
  struct Page {
    int32_t findId;
    std::string name, source;
    ViewSettings settings;
    // Becomes false when the view is hidden. Such a page still exists and can be shown again, but
    // is left out when the screen is rebuilt.
    bool open = true;
    std::vector<std::pair<std::string, int32_t>> moved;  // children that were put on top (0) or raised, in this order
  };
  // What was done to the screen around the views.
  struct Around {
    std::set<int32_t> pushedOut, hidden;                 // directions
    // A layer can be hidden in several ways at once, so each pair of layer and way is an entry of
    // its own and is undone on its own.
    std::set<std::pair<int32_t, int32_t>> hiddenLayers;  // and how: 0 moved, 1 by alpha, 2 switched off
  };

  UIShowFacade& show = UIShowFacade::inst();
  std::vector<Page> pages;  // the latest opened last
  Around around;

  FreshViews() {
    open("spare", "page");  // the templates stay loaded
    open("spare2", "window");
    SafeAreaUtils::ResetResolution();  // the first time it measures the window
    fit(90);
    // go() destroys views itself unless they fade. For those that fade, destroying is left to this
    // callback, which is therefore set to res.DestroyObject.
    run("View.hide(spare) View.hide(spare2) UIShowMgr.CallControlDestroyById = res.DestroyObject");
  }

  // These are statics that outlive the fixture. Without this, later tests in the same process
  // would start with the small screen.
  ~FreshViews() override {
    SafeAreaUtils::isUIFitWidth = false;
    SafeAreaUtils::TargetFitWidth = 1280;
    SafeAreaUtils::TargetFitHeight = 720;
    Global::originalScreenSize = {};
  }

  // As on another device, with little to draw.
  void fit(float height) {
    // The width stays 160 and only the height varies: 72 gives 20:9, 90 gives 16:9 and 120 gives
    // 4:3, seen against a design of 160 by 90.
    Global::originalScreenSize = {160, height};
    run("util.SetFitWidthHeight(160, 90, 0)");
  }
  void frames(int count) {
    while (count-- > 0) frame();
  }
  // Sixteen frames are taken as enough for movements, fades and delayed closings to end, so that
  // what is read afterwards is a state of rest.
  void quiet() { frames(16); }

  // Makes a new instance, names it so that its paths in seen() match those of its predecessor,
  // opens it and then repeats the moves of its children. Their order counts, as each move starts
  // from the depths that the earlier ones left.
  void come(Page& page) {
    page.findId = UIResFacade::GetNewFindId(page.source);
    UIResFacade::GetObjByFindId(page.findId)->setName(page.name);
    show.OpenView(page.findId, page.findId, page.settings);
    for (const auto& [child, by] : page.moved) raise(page, child, by);
  }
  // The child has to exist, as the result of the search is used unchecked.
  SceneObject& part(const Page& page, const std::string& name) {
    return UIResFacade::GetObjByFindId(page.findId)->transform().find(name)->object();
  }
  // With 0 the child goes on top, and other values are passed on as a change of its panel's depth.
  // The child then needs a UIPanel of its own, as "inner" and "list" have.
  void raise(const Page& page, const std::string& child, int32_t by) {
    UIToSceneComponent& view = *show.GetView(page.findId);
    by == 0 ? show.PutOnTop(view, part(page, child)) : view.ChangeDepthValue(part(page, child).get<UIPanel>(), by);
  }
  // Starts the popup's growing once more. It ends where opening the view ends too, so nothing
  // about it goes into the record.
  void grow(const Page& page) {
    auto* tween = part(page, "popup").get<TweenScale>();
    tween->ResetToBeginning();
    tween->PlayForward();
  }
  // A killed view, or one that doesn't fade, is destroyed here right after closing. One that fades
  // has to stay until its fading is over and is destroyed by the callback set in the constructor.
  void go(const Page& page, bool killed) {
    show.CloseView(page.findId, false, killed);
    if (killed || !page.settings.fades()) UIResFacade::DestroyObject(page.findId);
  }
  // Turns the number into the two flags: 0 sets the first, 1 the second, and 2 leaves both false.
  void setLayer(int32_t layer, int32_t how, bool visible) { show.SetLayerVisible(layer, visible, how == 0, how == 1); }
  // Puts everything in the record into effect, or takes it back when away is false. The sets are
  // walked in sorted order and not in the order of the steps, so the final picture must not depend
  // on that order.
  void setAround(const Around& all, bool away) {
    for (const int32_t dir : all.pushedOut)
      away ? show.panelTween->PlaySingleDirectionAnim(dir, true) : show.panelTween->RemoveSingleDirectionAnim(dir);
    for (const int32_t dir : all.hidden) show.panelTween->SetDirVisible(dir, !away);
    for (const auto& [layer, how] : all.hiddenLayers) setLayer(layer, how, !away);
  }

  // Leaves out the topmost node: for the chain root, a, popup, frame it gives "a/popup/frame".
  static std::string pathOf(const Transform& node) {
    const Transform* parent = node.parent();
    return (parent && parent->parent() ? pathOf(*parent) + "/" : "") + node.name();
  }
  // All that is on the screen, from the bottom up, and what gets the taps.
  std::string seen() {
    std::vector<std::pair<int32_t, std::string>> all;
    const Transform& root = show.uirootComponent->transform();
    const Vec2 edge(UIUtilBridge::UIScreenRight, UIUtilBridge::UIScreenTop);
    for (UIWidget* widget : root.object().getAllInChildren<UIWidget>(false)) {
      // A widget without a panel is skipped, also because the panel's depth is read below.
      if (!widget->isVisible() || !widget->panel()) continue;
      const Corners corners = widget->GetWorldCorners();
      // Two opposite corners, in the root's own units and rounded to whole ones, so that tiny
      // differences in the arithmetic don't show up as different places.
      const glm::ivec2 low = glm::round(root.toLocal(corners[0])), high = glm::round(root.toLocal(corners[2]));
      // The origin is the middle of the screen. What lies wholly beyond an edge or only touches it
      // is dropped, so two pictures can't differ in where something rests outside.
      if (low.x >= edge.x || low.y >= edge.y || high.x <= -edge.x || high.y <= -edge.y) continue;
      char line[200];
      std::snprintf(line, sizeof line, "%s %d %d to %d %d, %.2f\n", pathOf(widget->transform()).c_str(), low.x, low.y,
                    high.x, high.y, widget->finalAlpha);
      // The depth is kept for sorting only. It isn't written into the text, as views that were
      // opened afresh may have other depths in the same order.
      all.emplace_back(widget->panel()->depth(), line);
    }
    // Widgets of equal depth are sorted by their text, which makes the result independent of the
    // order in which the tree is walked.
    std::ranges::sort(all);
    std::string text;
    for (const auto& [depth, line] : all) text += line;
    // The points are fractions of the window and are turned into pixels for the raycast: the
    // middle, a place near one corner and one beside the middle. The object that was hit is read
    // only after a hit.
    for (const Vec2& at : {Vec2(0.5f, 0.5f), Vec2(0.1f, 0.1f), Vec2(0.7f, 0.5f)}) {
      const bool hit = UIRaycast::_Raycast(Vec3(at * Vec2(screenWidth(), screenHeight()), 0));
      text += "tap: " + (hit ? pathOf(UIRaycast::mRayHitObject->transform()) : "-") + "\n";
    }
    return text + (show.panelTween->isOut() ? "out" : "") + (show.GetCurMaskState() ? "masked" : "");
  }
};

const int32_t layers[] = {Layer::MainUI, Layer::Alert, Layer::DefaultUI, Layer::NpcTalkUI};

// Does random steps to the views and to the record alike, notes the picture, then takes everything
// down, opens only what the record says and expects the same picture.
TEST_F(FreshViews, LieAsIfTheyHadJustBeenOpened) {
  forRounds(25, [&](Round& round) {
    int32_t count = 0;
    // Hands over the page in the vector itself and not a copy, because some steps work out its
    // index from its address. Without pages the step does nothing.
    const auto some = [&](const std::function<void(Page&)>& act) {
      if (pages.empty()) return;
      const size_t i = size_t(round.below(int32_t(pages.size())));
      round.note(pages[i].name);
      act(pages[i]);
    };
    // Moves the page to the end and keeps the others in order: of a, b, c, d with b chosen it
    // leaves a, c, d, b. Afterwards the reference means another page, so this has to be the last
    // use of it.
    const auto toTop = [&](const Page& page) {
      const auto at = pages.begin() + (&page - pages.data());
      std::rotate(at, at + 1, pages.end());
    };
    // Picks settings that may change when a view is opened again. Layer, position and direction
    // aren't touched. The mask's alpha is one of 0.2, 0.4, 0.6 and 0.8.
    const auto choose = [&](Page& page) {
      ViewSettings& s = page.settings;
      if (s.layerType != Layer::DefaultUI) {
        if ((s.isShowMask = round.maybe())) s.maskAlpha = 0.2f * float(1 + round.below(4));
        if ((s.isDefaultUITween = round.maybe())) s.isSelfTween = round.maybe();
        // The steps below push directions 1 and 2 only, so 9 is an exception that meets none of
        // them.
        s.noTweenDirIndex = s.isDefaultUITween && round.maybe() ? round.oneOf<int32_t>({1, 2, 9}) : -1;
      }
      s.isSetActiveClose = round.below(4) != 0;
      s.isInitActive = round.below(6) != 0;
      round.note(page.name + " on " + std::to_string(s.layerType) + " " + s.aniDir + (s.isShowMask ? " mask" : "") +
                 (s.isDefaultUITween ? " full" : "") +
                 (s.noTweenDirIndex > 0 ? " but " + std::to_string(s.noTweenDirIndex) : "") +
                 (s.isSelfTween ? " fades" : "") + (s.isSetActiveClose ? "" : " moves") +
                 (s.isInitActive ? "" : " inactive"));
    };
    const auto another = [&] {
      // Keeps at most five pages at a time.
      if (pages.size() > 4) return;
      // The letter comes from a counter that isn't turned back when a page closes, so no two pages
      // of a round share a name.
      Page page{0, std::string(1, char('a' + count++)), round.maybe() ? "page" : "window", {}};
      page.settings.layerType = layers[round.below(4)];
      page.settings.posX = float(100 * round.below(3));
      if (round.maybe()) page.settings.aniDir = round.maybe() ? "Left" : "Right";
      choose(page);
      // Has to come before the page is copied into the vector, as it fills in the findId.
      come(page);
      pages.push_back(page);
    };
    for (int32_t left = 1 + round.below(3); left > 0; --left) another();
    for (int32_t left = 2 + round.below(12); left > 0; --left) {
      round.step({
          {"open", another},
          {"hide", [&] { some([&](Page& page) { show.HideView(page.findId), page.open = false; }); }},
          {"show", [&] { some([&](Page& page) { show.ReShowView(page.findId), page.open = true; }); }},
          {"open again",
           [&] {
             some([&](Page& page) {
               // Half of the time the view gets other settings while it exists. The moves of its
               // children stay in the record, as opening again is expected to keep them.
               if (round.maybe()) choose(page);
               show.OpenView(page.findId, page.findId, page.settings);
               page.open = true;
               toTop(page);
             });
           }},
          {"to the top", [&] { some([&](Page& page) { show.SetPanelToTopDepth(page.findId), toTop(page); }); }},
          {"close",
           [&] {
             some([&](Page& page) {
               go(page, round.below(4) == 0);
               // The index is worked out from the address, so the page is erased only after its
               // last use.
               pages.erase(pages.begin() + (&page - pages.data()));
             });
           }},
          {"push a direction",
           [&] {
             const int32_t dir = 1 + round.below(2);
             // The step is a switch: if the direction was already in the set, insert reports
             // false, and the direction is taken out and brought back instead.
             const bool out = around.pushedOut.insert(dir).second;
             if (!out) around.pushedOut.erase(dir);
             out ? show.panelTween->PlaySingleDirectionAnim(dir, true)
                 : show.panelTween->RemoveSingleDirectionAnim(dir);
           }},
          {"push none", [&] { show.panelTween->RemoveAllSingleDirectionAnim(), around.pushedOut.clear(); }},
          {"hide a direction",
           [&] {
             const int32_t dir = 1 + round.below(2);
             const bool away = around.hidden.insert(dir).second;
             if (!away) around.hidden.erase(dir);
             show.panelTween->SetDirVisible(dir, !away);
           }},
          {"hide a layer",
           [&] {
             const auto [at, away] = around.hiddenLayers.insert({layers[round.below(4)], round.below(3)});
             // The entry is used through its iterator, so it is erased only afterwards.
             setLayer(at->first, at->second, !away);
             if (!away) around.hiddenLayers.erase(at);
           }},
          {"grow", [&] { some([&](Page& page) { grow(page); }); }},
          {"put a child on top",
           [&] {
             some([&](Page& page) {
               const std::string child = round.maybe() ? "inner" : "list";
               // Going on top makes earlier moves of this child pointless, so they are replaced by
               // a single one at the end of the list.
               std::erase_if(page.moved, [&](const auto& move) { return move.first == child; });
               page.moved.emplace_back(child, 0);
               raise(page, child, 0);
             });
           }},
          {"raise a child",
           [&] {
             some([&](Page& page) {
               // Raises by 1, 3, 5 or 7. They add up, so earlier ones stay in the list and are
               // repeated one by one.
               page.moved.emplace_back(round.maybe() ? "inner" : "list", 1 + 2 * round.below(4));
               raise(page, page.moved.back().first, page.moved.back().second);
             });
           }},
          {"another screen", [&] { fit(round.oneOf<float>({72, 90, 120})); }},
          {"focus", [&] { show.CanOpAnchors() ? show.UpdateAnchorsWhenFocus() : void(); }},
      });
      // Either none to three frames, so that the next step falls into a running movement, or
      // eight.
      frames(round.maybe() ? round.below(4) : 8);
    }
    // Who comes back keeps his depths, until another one is put on top.
    for (const int32_t layer : layers) {
      // Searched from the back, this finds the page of the layer that was opened or put on top
      // last, even if it is hidden now.
      const auto last =
          std::ranges::find(pages.rbegin(), pages.rend(), layer, [](const Page& p) { return p.settings.layerType; });
      if (last != pages.rend()) show.SetPanelToTopDepth(last->findId);
    }
    quiet();
    const std::string now = seen();

    for (const Page& page : pages) go(page, true);
    setAround(around, false);
    quiet();
    // Hidden pages are dropped only after they too have been closed and destroyed.
    std::erase_if(pages, [](const Page& page) { return !page.open; });
    for (Page& page : pages) come(page);
    quiet();
    // The surroundings are changed only after the pages have come to rest, whereas in the steps
    // above both were mixed in any order.
    setAround(around, true);
    quiet();
    EXPECT_EQ(now, seen());

    for (const Page& page : pages) go(page, true);
    // Empties the record for the next round while what it held is being undone.
    setAround(std::exchange(around, {}), false);
    pages.clear();
    quiet();
  });
  EXPECT_EQ(errors, std::vector<std::string>());
}

// What glides and grows takes its time.
TEST_F(FreshViews, AreNeverSeenAnywhereElse) {
  // After each step, whatever is seen in one of the next sixteen frames must lie where it was
  // before the step or where it is at the end. A place in between would be a flash of a
  // half-finished layout.
  forRounds(35, [&](Round& round) {
    // Cuts each line at its comma, which drops the alpha: "a/dot 0 0 to 10 10, 0.50" becomes
    // "a/dot 0 0 to 10 10". Fading is thus allowed, and lines with the popup are left out because
    // it grows.
    const auto places = [&] {
      std::set<std::string> all;
      std::istringstream lines(seen());
      for (std::string line; std::getline(lines, line);)
        if (line.find("popup") == line.npos) all.insert(line.substr(0, line.find(',')));
      return all;
    };
    std::set<std::string> before = places();
    for (int32_t left = 4 + round.below(8); left > 0; --left) {
      Page* page = pages.empty() ? nullptr : &pages[size_t(round.below(int32_t(pages.size())))];
      const auto another = [&] {
        // The countdown gives each page of the round its own letter. Adding to the vector can move
        // the pages, so the chosen pointer isn't used after this step.
        pages.push_back({0, std::string(1, char('a' + left)), round.maybe() ? "page" : "window", {}});
        ViewSettings& s = pages.back().settings;
        s.layerType = layers[round.below(4)];
        s.posX = float(100 * round.below(3));
        if (round.maybe()) s.aniDir = round.maybe() ? "Left" : "Right";
        s.isSetActiveClose = round.maybe();
        come(pages.back());
      };
      if (!page) {
        another();
      } else {
        round.note(page->name);
        round.step({
            {"open", another},
            {"hide", [&] { show.HideView(page->findId); }},
            {"show", [&] { show.ReShowView(page->findId); }},
            {"open again", [&] { show.OpenView(page->findId, page->findId, page->settings); }},
            {"to the top", [&] { show.SetPanelToTopDepth(page->findId); }},
            {"another screen", [&] { fit(round.oneOf<float>({72, 90, 120})); }},
        });
      }
      std::vector<std::set<std::string>> pictures;
      // The frames are collected first and judged afterwards, as the final places are known only
      // with the last one.
      for (int i = 0; i < 16; ++i) frame(), pictures.push_back(places());
      for (size_t i = 0; i < pictures.size(); ++i)
        for (const std::string& place : pictures[i])
          EXPECT_TRUE(before.contains(place) || pictures.back().contains(place)) << "picture " << i << ": " << place;
      // The state of rest after this step is the starting point for the next.
      before = pictures.back();
    }
    for (const Page& page : pages) go(page, true);
    pages.clear();
    quiet();
  });
}

}  // namespace
}  // namespace client
