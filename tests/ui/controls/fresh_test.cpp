// Whatever players and scripts have done to a page of controls, it is like a new one with these values.
#include <set>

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

using namespace client;

namespace {

struct Page {
  SceneObject* node;
  UISlider* volume;
  std::vector<UIToggle*> choices;
  MyUIButton* buy;
  MyUISlider* health;
  MyUIIrregularSlider* shield;
  MyUITab* tabs;
  UIPopupList* server;
};

struct FreshControls : testing::Test, ControlStage {
  static constexpr Vec2 kVolume{-250, 200}, kBuy{0, 200}, kThumb{0, 0}, kChoices{-200, 0}, kTabs{-200, -200},
      kServer{250, 250};

  template <class B = UIButton>
  B& addButton(SceneObject& parent, Vec2 at) {
    B& button = box("button", at, 0, {100, 50}, &parent).template add<B>();
    button.tweenTarget = sprite(button.object()).owner();
    button.pressedSprite = "down", button.disabledSprite = "off";
    return button;
  }
  Page make() {
    Page page{.node = &PlumeTools::AddChildStepLayer(&root)};
    SceneObject& track = box("volume", kVolume, 0, {200, 40}, page.node);
    page.volume = &track.add<UISlider>();
    page.volume->setForegroundWidget(&sprite(track, {200, 40}));
    page.volume->thumb = &box("thumb", kThumb, 5, {40, 40}, &track).transform();
    EventDelegate::AddEventDelegate(page.volume->onChange, EventDelegate(&label(track), "SetCurrentPercent"));
    for (int i = 0; i < 3; ++i) {
      UIToggle& toggle = box("choice", kChoices + Vec2(150 * i, 0), 0, {100, 100}, page.node).add<UIToggle>();
      toggle.activeSprite = &sprite(toggle.object());
      toggle.group = 1, toggle.startsActive = i == 0;
      EventDelegate::AddCallShot(toggle.onChange, [&told = label(toggle.object())](int32_t) {
        told.setText(UIToggle::current->value() ? "on" : "off");
      });
      page.choices.push_back(&toggle);
    }
    page.buy = &addButton<MyUIButton>(*page.node, kBuy);
    page.buy->text = &label(page.buy->object());
    page.buy->pressChange = page.buy->disabledChange = true;
    page.buy->textPressedOffsetY = -5, page.buy->textPressed = {1, 0, 0, 1};
    page.buy->object().add<UIButtonScale>();
    page.health = &page.node->add<MyUISlider>();
    page.health->m_FG = &sprite(*page.node, {200, 10}, {0, 280});
    page.health->m_lblText = &label(*page.node);
    page.health->effectTrans = &sprite(*page.node, {10, 10}).transform();
    page.health->m_GrowTime = 0.5f;
    page.shield = &page.node->add<MyUIIrregularSlider>();
    page.shield->firstBG = &sprite(*page.node, {200, 10}, {0, 260});
    page.shield->m_GrowTime = 0.5f;
    page.shield->SetStageNum({50}, {0.5, 0.5}, 100);
    page.tabs = &page.node->add<MyUITab>();
    for (int i = 0; i < 3; ++i) {
      page.tabs->buttons.push_back(&addButton(*page.node, kTabs + Vec2(150 * i, 0)));
      page.tabs->contents.push_back(&sprite(*page.node, {50, 50}, {300, 100}));
    }
    page.tabs->selectHandler = [&told = label(*page.node)](int32_t, int32_t tab) { told.setText(std::to_string(tab)); };
    page.server = &box("server", kServer, 0, {200, 40}, page.node).add<UIPopupList>();
    page.server->atlas = &atlas;
    page.server->backgroundSprite = "up", page.server->highlightSprite = "over";
    page.server->trueTypeFont = &Font::builtIn(), page.server->fontSize = 30;
    page.server->items = {"east", "south", "west"};
    page.server->textLabel = &label(page.server->object());
    page.server->keepValue = true;
    page.tabs->isSetPos = true, page.tabs->isDelaySetBtnState = false, page.tabs->tabSpace = 10;
    frames(2);
    page.tabs->setSelectIndex(0);
    page.health->F_SetValue(50, 100);
    page.shield->F_SetValueEx(50, 0);
    frames(2);
    return page;
  }
  // All that is drawn of it.
  static std::string lookOf(const Page& page) {
    std::string look;
    const auto add = [&](float value) { look += " " + std::to_string(int(std::floor(value + 0.37f))); };
    for (UIWidget* widget : page.node->getAllInChildren<UIWidget>()) {
      if (!widget->enabled()) continue;
      look += "\n" + widget->name();
      const Corners corners = widget->GetWorldCorners();
      for (const Vec3 corner : {corners[0], corners[2]}) {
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
};

}  // namespace

TEST_F(FreshControls, AreWhatPlayersAndScriptsLeaveBehind) {
  forRounds(15, [&](Round& round) {
    const Page page = make();
    page.tabs->isDelaySetBtnState = round.maybe();
    std::map<int, Vec2> fingers;
    int health = 50, most = 100, shield = 50;
    std::string picture = "up";
    Color colour = Color::white(), ink = Color::white();
    std::set<int> hiddenTabs;
    const std::vector<Vec2> places{kVolume,
                                   kVolume + Vec2(60, 0),
                                   kBuy,
                                   kChoices,
                                   kChoices + Vec2(150, 0),
                                   kTabs,
                                   kTabs + Vec2(110, 0),
                                   kTabs + Vec2(220, 0),
                                   kServer,
                                   kServer - Vec2(0, 40),
                                   kServer - Vec2(0, 70),
                                   kServer - Vec2(0, 100)};
    for (int left = 3 + round.below(12); left > 0; --left)
      round.step({
          {"finger",
           [&] {
             const int id = round.below(2);
             const auto found = fingers.find(id);
             if (found == fingers.end()) return down(fingers[id] = round.oneOf(places), id);
             if (round.maybe()) return move(found->second = round.oneOf(places), id);
             up(found->second, id);
             fingers.erase(found);
           }},
          {"tap",
           [&] {
             if (fingers.empty()) tap(round.oneOf(places));
           }},
          {"volume", [&] { page.volume->setValue(float(round.below(5)) / 4); }},
          {"choice", [&] { round.oneOf(page.choices)->setValue(true); }},
          {"picture", [&] { page.buy->setNormalSprite(picture = round.maybe() ? "up" : "over"); }},
          {"colour",
           [&] {
             colour = {1, float(round.below(2)), 0, 1};
             page.buy->setDefaultColor(colour);
           }},
          {"caption's colour", [&] { page.buy->UpdateDefaultTextColor(ink = {0, 1, float(round.below(2)), 1}); }},
          {"buyable", [&] { page.buy->setIsEnabled(!page.buy->isEnabled()); }},
          {"blow", [&] { page.health->F_SetValue(health = 25 * round.below(5), most); }},
          {"another level",
           [&] { page.health->F_SetValue(health = 25 + 25 * round.below(4), most = round.maybe() ? 100 : 200); }},
          {"another monster",
           [&] { page.health->F_SetValueEx(health = 25 + 25 * round.below(4), most = round.maybe() ? 100 : 200); }},
          {"the next monster",
           [&] {
             page.health->F_ClearInfo();
             frames(round.below(4));
             page.health->F_SetValue(health = 25 * round.below(5), most = 100);
           }},
          {"shield", [&] { page.shield->F_SetValue(shield = 25 * round.below(5), 0); }},
          {"another shield", [&] { page.shield->F_SetValueEx(shield = 25 * round.below(5), 0); }},
          {"tab", [&] { page.tabs->setSelectIndex(round.below(3)); }},
          {"the tab is allowed or refused",
           [&] {
             if (page.tabs->isDelaySetBtnState) page.tabs->SetCurIndexBtnEnable(round.maybe());
           }},
          {"a tab comes or goes",
           [&] {
             const int tab = round.below(3);
             if (hiddenTabs.erase(tab)) return page.tabs->ActiveTab(tab);
             if (hiddenTabs.size() < 2) hiddenTabs.insert(tab), page.tabs->InActiveTab(tab);
           }},
          {"server", [&] { page.server->setValue(round.maybe() ? "south" : "west"); }},
          {"servers", [&] { page.server->items = {"north", round.maybe() ? "south" : "west"}; }},
          {"page", [&] { page.node->setActive(!page.node->active()); }},
          {"wait", [&] { frames(round.below(12)); }},
      });
    page.node->setActive(true);
    for (const auto& [id, place] : fingers) up(place, id);
    if (page.tabs->isDelaySetBtnState) {
      page.tabs->SetCurIndexBtnEnable(true);
      page.tabs->SetIndex(page.tabs->selectIndex(), true);  // its handler may have heard of one that was refused
    }
    UIPopupList::Close();
    if (!page.server->value()) page.server->setValue("west");  // its label still showed one that is there no more
    wait(1.5f);
    const std::string used = lookOf(page);
    const float volume = page.volume->Value();
    const auto choice = std::ranges::find_if(page.choices, &UIToggle::value) - page.choices.begin();
    const int tab = page.tabs->selectIndex();
    const bool buyable = page.buy->isEnabled();
    const std::optional<std::string> server = page.server->value();
    destroyNow(page.node);
    ASSERT_LT(choice, 3);

    const Page fresh = make();
    fresh.volume->setValue(volume);
    fresh.choices[size_t(choice)]->setValue(true);
    fresh.buy->setNormalSprite(picture);
    fresh.buy->setDefaultColor(colour);
    fresh.buy->UpdateDefaultTextColor(ink);
    fresh.buy->setIsEnabled(buyable);
    fresh.health->F_SetValueEx(health, most);
    fresh.shield->F_SetValueEx(shield, 0);
    for (const int hidden : hiddenTabs) fresh.tabs->InActiveTab(hidden);
    fresh.tabs->setSelectIndex(tab);
    fresh.server->setValue(server);
    wait(1.5f);
    EXPECT_EQ(used, lookOf(fresh));
    destroyNow(fresh.node);
  });
}
