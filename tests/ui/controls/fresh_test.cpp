// Whatever players and scripts have done to a page of controls, it is like a new one with these values.
#include <set>

#include "platform/object/clone.h"
#include "platform/registry/registry.h"
#include "tests/rounds.h"
#include "tests/ui/controls/control_stage.h"
#include "ui/controls/ButtonEffects.h"
#include "ui/controls/MyUIButton.h"
#include "ui/controls/MyUIIrregularSlider.h"
#include "ui/controls/MyUISlider.h"
#include "ui/controls/MyUITab.h"
#include "ui/controls/UIPopupList.h"
#include "ui/controls/UISlider.h"
#include "ui/controls/UIToggle.h"
#include "ui/text/input/UIInput.h"

using namespace client;

namespace {

// Only the node is given; the other members look up their controls beneath it. The node must stay
// the first member, as the later initialisers use it. This way a cloned node yields its own
// controls and not those of the original.
struct Page {
  SceneObject* node;
  UISlider* volume = node->getInChildren<UISlider>(true);
  std::vector<UIToggle*> choices = node->getAllInChildren<UIToggle>(true);
  MyUIButton* buy = node->getInChildren<MyUIButton>(true);
  MyUISlider* health = node->get<MyUISlider>();
  MyUIIrregularSlider* shield = node->get<MyUIIrregularSlider>();
  MyUITab* tabs = node->get<MyUITab>();
  UIPopupList* server = node->getInChildren<UIPopupList>(true);
  UIInput* name = node->getInChildren<UIInput>(true);
};

// What a page is told in the end.
struct Values {
  float volume = 1;
  size_t choice = 0;
  std::string picture = "up";
  Color colour = Color::white(), ink = Color::white();
  bool buyable = true;
  // These match what begin() sets, so they also hold for a round that never touches health or
  // shield.
  int health = 50, most = 100, shield = 50;
  std::set<int> hiddenTabs;
  int tab = 0;
  std::optional<std::string> server;
  std::string name;
};

// A round makes a page, lets use() act on it at random and takes its look as text. A new page is
// then told the same values, and both looks have to be equal. The pages exist one after the other,
// since they share places on the screen and a toggle group.
struct FreshControls : testing::Test, ControlStage {
  // The controls are built at these places and use() touches them there, so both have to change
  // together.
  static constexpr Vec2 kVolume{-250, 200}, kBuy{0, 200}, kThumb{0, 0}, kChoices{-200, 0}, kTabs{-200, -200},
      kServer{250, 250}, kName{-250, -100};

  template <class B = UIButton>
  B& addButton(SceneObject& parent, Vec2 at) {
    B& button = box("button", at, 0, {100, 50}, &parent).template add<B>();
    button.tweenTarget = sprite(button.object()).owner();
    button.pressedSprite = "down", button.disabledSprite = "off";
    return button;
  }
  // Builds the page in code and hands it to begin(), which adds the callbacks and first values
  // that a script would give.
  Page make() {
    SceneObject& page = PlumeTools::AddChildStepLayer(&root);
    SceneObject& track = box("volume", kVolume, 0, {200, 40}, &page);
    UISlider& volume = track.add<UISlider>();
    volume.setForegroundWidget(&sprite(track, {200, 40}));
    volume.thumb = &box("thumb", kThumb, 5, {40, 40}, &track).transform();
    EventDelegate::AddEventDelegate(volume.onChange, EventDelegate(&label(track), "SetCurrentPercent"));
    for (int i = 0; i < 3; ++i) {
      UIToggle& toggle = box("choice", kChoices + Vec2(150 * i, 0), 0, {100, 100}, &page).add<UIToggle>();
      toggle.activeSprite = &sprite(toggle.object());
      toggle.group = 1, toggle.startsActive = i == 0;
      label(toggle.object());
    }
    MyUIButton& buy = addButton<MyUIButton>(page, kBuy);
    buy.text = &label(buy.object());
    buy.pressChange = buy.disabledChange = true;
    buy.textPressedOffsetY = -5, buy.textPressed = {1, 0, 0, 1};
    buy.object().add<UIButtonScale>();
    MyUISlider& health = page.add<MyUISlider>();
    health.m_FG = &sprite(page, {200, 10}, {0, 280});
    health.m_lblText = &label(page);
    health.effectTrans = &sprite(page, {10, 10}).transform();
    health.m_GrowTime = 0.5f;
    MyUIIrregularSlider& shield = page.add<MyUIIrregularSlider>();
    shield.firstBG = &sprite(page, {200, 10}, {0, 260});
    shield.m_GrowTime = 0.5f;
    MyUITab& tabs = page.add<MyUITab>();
    for (int i = 0; i < 3; ++i) {
      tabs.buttons.push_back(&addButton(page, kTabs + Vec2(150 * i, 0)));
      tabs.contents.push_back(&sprite(page, {50, 50}, {300, 100}));
    }
    label(page).setName("tab");
    UIPopupList& server = box("server", kServer, 0, {200, 40}, &page).add<UIPopupList>();
    server.atlas = &atlas;
    server.backgroundSprite = "up", server.highlightSprite = "over";
    server.trueTypeFont = &Font::builtIn(), server.fontSize = 30;
    server.textLabel = &label(server.object());
    server.keepValue = true;
    UIInput& name = box("name", kName, 0, {200, 40}, &page).add<UIInput>();
    name.label = &label(name.object());
    name.label->setText("your name"), name.activeTextColor = {0, 1, 0, 1};
    // The tabs space their buttons themselves: 100 wide plus 10 between makes 110, not the 150
    // they were built with. The touch places in use() count on that.
    tabs.isSetPos = true, tabs.tabSpace = 10;
    return begin({&page});
  }
  // As a script does it, also for copies.
  Page begin(const Page& page) {
    for (UIToggle* toggle : page.choices)
      EventDelegate::AddCallShot(toggle->onChange, [](int32_t) {
        // The label is found through the current toggle, so the callback holds no pointer to a
        // particular page.
        UIToggle::current->object().getInChildren<UILabel>(true)->setText(UIToggle::current->value() ? "on" : "off");
      });
    // Found by name below this node, so that a copy's handler writes to the copy's own label.
    UILabel* told = page.node->transform().find("tab")->object().get<UILabel>();
    page.tabs->selectHandler = [told](int32_t, int32_t tab) { told->setText(std::to_string(tab)); };
    // Without the delay the first selection below takes effect at once instead of waiting for an
    // answer.
    page.tabs->isDelaySetBtnState = false;
    page.shield->SetStageNum({50}, {0.5, 0.5}, 100);
    page.server->items = {"east", "south", "west"};
    // The controls get frames to start in before the first values are set.
    frames(2);
    page.tabs->setSelectIndex(0);
    page.health->F_SetValue(50, 100);
    page.shield->F_SetValueEx(50, 0);
    frames(2);
    return page;
  }
  // Brings a page to the given values through the calls a script would use, then waits until its
  // tweens are over.
  void tell(const Page& page, const Values& values) {
    page.volume->setValue(values.volume);
    // Checking one is enough, as the group unchecks the others.
    page.choices[values.choice]->setValue(true);
    page.buy->setNormalSprite(values.picture);
    page.buy->setDefaultColor(values.colour);
    page.buy->UpdateDefaultTextColor(values.ink);
    page.buy->setIsEnabled(values.buyable);
    page.health->F_SetValueEx(values.health, values.most);
    page.shield->F_SetValueEx(values.shield, 0);
    for (int tab = 0; tab < 3; ++tab)
      values.hiddenTabs.contains(tab) ? page.tabs->InActiveTab(tab) : page.tabs->ActiveTab(tab);
    // The selection comes after the tabs were shown or hidden, so it is made among the final ones.
    page.tabs->setSelectIndex(values.tab);
    page.server->setValue(values.server);
    page.name->setValue(values.name);
    // Well beyond the 0.5 seconds that health and shield take to grow.
    wait(1.5f);
  }
  // All that is drawn of it.
  static std::string lookOf(const Page& page) {
    std::string look;
    // Moves the rounding border away from whole and half numbers, where tiny float differences
    // would flip the result: 49.9999 and 50.0001 both give 50, 12.4999 and 12.5 both give 12.
    const auto add = [&](float value) { look += " " + std::to_string(int(std::floor(value + 0.37f))); };
    for (UIWidget* widget : page.node->getAllInChildren<UIWidget>()) {
      if (!widget->enabled()) continue;
      look += "\n" + widget->name();
      const Corners corners = widget->GetWorldCorners();
      for (const Vec3& corner : {corners[0], corners[2]}) {
        // Places are relative to the page, and two opposite corners are enough to show position
        // and size.
        const Vec3 place = page.node->transform().toLocal(corner);
        add(place.x), add(place.y);
      }
      const Color ink = widget->color();
      for (const float part : {ink.r, ink.g, ink.b, ink.a}) add(100 * part);
      if (const auto* drawn = as<UISprite>(widget)) look += " " + drawn->spriteName();
      if (const auto* text = as<UILabel>(widget)) look += " " + text->text();
    }
    return look;
  }
  // What players and scripts do to it.
  void use(Round& round, const Page& page, Values& values) {
    page.tabs->isDelaySetBtnState = round.maybe();
    const std::vector<Vec2> places{kVolume,
                                   kVolume + Vec2(60, 0),
                                   kBuy,
                                   kChoices,
                                   kChoices + Vec2(150, 0),
                                   kTabs,
                                   kTabs + Vec2(110, 0),
                                   kTabs + Vec2(220, 0),
                                   kName,
                                   kServer,
                                   kServer - Vec2(0, 40),
                                   kServer - Vec2(0, 70),
                                   kServer - Vec2(0, 100)};
    // This gives 3 to 14 steps.
    for (int left = 3 + round.below(12); left > 0; --left)
      round.step({
          {"finger",
           [&] {
             // Two fingers at most. One that isn't down yet is put down; one that is down either
             // moves or lifts, with its last place kept in the map.
             const int id = round.below(2);
             const auto found = fingers.find(id);
             if (found == fingers.end()) return down(fingers[id] = round.oneOf(places), id);
             if (round.maybe()) return move(found->second = round.oneOf(places), id);
             // The finger lifts where it was last, so the entry is erased only after its place has
             // been used.
             up(found->second, id);
             fingers.erase(found);
           }},
          {"tap",
           [&] {
             // Tapping waits until no finger is held, so that it can't mix with a press that is
             // still going on.
             if (fingers.empty()) tap(round.oneOf(places));
           }},
          {"volume", [&] { page.volume->setValue(float(round.below(5)) / 4); }},
          {"choice", [&] { round.oneOf(page.choices)->setValue(true); }},
          {"picture", [&] { page.buy->setNormalSprite(values.picture = round.maybe() ? "up" : "over"); }},
          {"colour",
           [&] {
             values.colour = {1, float(round.below(2)), 0, 1};
             page.buy->setDefaultColor(values.colour);
           }},
          {"caption's colour",
           [&] { page.buy->UpdateDefaultTextColor(values.ink = {0, 1, float(round.below(2)), 1}); }},
          {"buyable", [&] { page.buy->setIsEnabled(!page.buy->isEnabled()); }},
          {"blow", [&] { page.health->F_SetValue(values.health = 25 * round.below(5), values.most); }},
          {"another level",
           [&] {
             page.health->F_SetValue(values.health = 25 + 25 * round.below(4), values.most = round.maybe() ? 100 : 200);
           }},
          {"another monster",
           [&] {
             page.health->F_SetValueEx(values.health = 25 + 25 * round.below(4),
                                       values.most = round.maybe() ? 100 : 200);
           }},
          {"the next monster",
           [&] {
             page.health->F_ClearInfo();
             // Between none and three frames pass, so the new value arrives at different moments
             // after the clearing.
             frames(round.below(4));
             page.health->F_SetValue(values.health = 25 * round.below(5), values.most = 100);
           }},
          {"shield", [&] { page.shield->F_SetValue(values.shield = 25 * round.below(5), 0); }},
          {"another shield", [&] { page.shield->F_SetValueEx(values.shield = 25 * round.below(5), 0); }},
          {"tab", [&] { page.tabs->setSelectIndex(round.below(3)); }},
          {"the tab is allowed or refused",
           [&] {
             // An answer makes sense only while the tabs wait for one.
             if (page.tabs->isDelaySetBtnState) page.tabs->SetCurIndexBtnEnable(round.maybe());
           }},
          {"a tab comes or goes",
           [&] {
             const int tab = round.below(3);
             // A hidden tab comes back; otherwise one is hidden, but never a third, so that one
             // always remains to be selected.
             if (values.hiddenTabs.erase(tab)) return page.tabs->ActiveTab(tab);
             if (values.hiddenTabs.size() < 2) values.hiddenTabs.insert(tab), page.tabs->InActiveTab(tab);
           }},
          {"server", [&] { page.server->setValue(round.maybe() ? "south" : "west"); }},
          {"servers", [&] { page.server->items = {"north", round.maybe() ? "south" : "west"}; }},
          {"name", [&] { page.name->setValue(round.maybe() ? "Anna" : ""); }},
          {"page", [&] { page.node->setActive(!page.node->active()); }},
          {"wait", [&] { frames(round.below(12)); }},
      });
  }
  void letGo() {
    // The map is emptied before the first finger lifts, and the loop runs over the old contents.
    for (const auto& [id, place] : std::exchange(fingers, {})) up(place, id);
  }

  // Fingers that are down, with their last places. The map lives as long as the fixture, so
  // letGo() must empty it before the next round.
  std::map<int, Vec2> fingers;
};

}  // namespace

TEST_F(FreshControls, AreWhatPlayersAndScriptsLeaveBehind) {
  forRounds(15, [&](Round& round) {
    const Page page = make();
    Values values;
    use(round, page, values);
    // The page is shown before the fingers lift, so the controls are active when the releases
    // come.
    page.node->setActive(true);
    letGo();
    if (page.tabs->isDelaySetBtnState) {
      // A selection may still wait for its answer. It is granted here, so that the page is
      // compared in a settled state.
      page.tabs->SetCurIndexBtnEnable(true);
      page.tabs->SetIndex(page.tabs->selectIndex(), true);  // its handler may have heard of one that was refused
    }
    // A selected input and an open list look different from those of a new page, so both are
    // closed before the look is taken.
    page.name->setIsSelected(false);
    UIPopupList::Close();
    if (!page.server->value()) page.server->setValue("west");  // its label still showed one that is there no more
    wait(1.5f);
    const std::string used = lookOf(page);
    values.volume = page.volume->Value();
    // If no toggle is checked the search ends at 3, which the assertion below catches before
    // tell() would use it as an index.
    values.choice = size_t(std::ranges::find_if(page.choices, &UIToggle::value) - page.choices.begin());
    values.tab = page.tabs->selectIndex();
    values.buyable = page.buy->isEnabled();
    values.server = page.server->value();
    values.name = page.name->Value();
    // The used page goes before the new one is made, because toggles of both would be in group 1.
    destroyNow(page.node);
    ASSERT_LT(values.choice, 3u);

    const Page fresh = make();
    tell(fresh, values);
    EXPECT_EQ(used, lookOf(fresh));
    destroyNow(fresh.node);
  });
}

TEST_F(FreshControls, AreWhatCopiesOfUsedOnesBecome) {
  forRounds(15, [&](Round& round) {
    const Page page = make();
    Values values;
    use(round, page, values);
    // The copy is taken in whatever state use() has left, with presses, tweens and a hidden page
    // included.
    SceneObject* node = clone(*page.node, &root.transform());
    destroyNow(page.node);
    node->setActive(true);
    // What use() recorded is dropped. Members not named here get their defaults, such as the
    // picture "up", 100 as the most health and no hidden tabs.
    values = {.volume = float(round.below(5)) / 4,
              .choice = size_t(round.below(3)),
              .colour = {1, float(round.below(2)), 0, 1},
              .buyable = round.maybe(),
              .health = 25 * round.below(5),
              .tab = round.below(3),
              .server = "west",
              .name = round.maybe() ? "Bert" : ""};
    // The copy is given its callbacks, list items and first values in the same way as a new page.
    const Page copy = begin({node});
    // These fingers went down on the page that is now destroyed; their release must not disturb
    // the copy.
    letGo();
    tell(copy, values);
    const std::string look = lookOf(copy);
    destroyNow(node);

    const Page fresh = make();
    tell(fresh, values);
    EXPECT_EQ(look, lookOf(fresh));
    destroyNow(fresh.node);
  });
}
