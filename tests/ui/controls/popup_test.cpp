/*
 * Opens a drop-down list by taps, keys and a controller, chooses from it and checks its label, its
 * place on the screen, its notices and what is stored. The list is a control on the stage; opening
 * it creates a separate object, found by name, whose items are named by their index. The open list
 * is shared static state, so opening one closes another, and a list that is closed, hidden or
 * destroyed has to give it up. Its object may outlive that for a moment, which is why tests wait
 * before they look for it.
 */
#include "platform/app/prefs.h"
#include "platform/registry/tree.h"
#include "tests/ui/controls/control_stage.h"
#include "ui/controls/Companions.h"
#include "ui/controls/UIPopupList.h"
#include "ui/controls/UIToggle.h"
#include "ui/events/UIKeyNavigation.h"
#include "ui/language/UILocalization.h"

using namespace client;

namespace {

struct Popup : testing::Test, ControlStage {
  UIPopupList& list = addList("servers", {0, 200});

  UIPopupList& addList(const std::string& name, Vec2 at) {
    UIPopupList& added = box(name, at, 0, {200, 40}).add<UIPopupList>();
    added.atlas = &atlas;
    added.backgroundSprite = "up", added.highlightSprite = "over";
    added.trueTypeFont = &Font::builtIn();
    added.fontSize = 30;
    added.items = {"east", "south", "west"};
    // While a notice is given, current is the list that gives it. Choices thus reach news() as
    // plain text, whichever list they come from.
    listen(added.onChange, [] { return UIPopupList::current->value().value_or("none"); });
    return added;
  }
  // Null while no list is open below the root, and also when one hangs in a window with a panel of
  // its own.
  Transform* dropDown() { return root.transform().find("Drop-down List"); }
  Vec2 placeOf(int item) {
    // A point inside the item, 20 right and 15 below its origin, in the root's units as tap()
    // takes them. The list has to be open, since nothing here checks for null.
    return root.transform().toLocal(dropDown()->find(std::to_string(item))->toWorld({20, -15, 0}));
  }
  void open(Vec2 at = {0, 200}) {
    tap(at);
    // The places of items are read after this, once the list has unfolded.
    wait(0.4f);
  }
};

}  // namespace

TEST_F(Popup, ATapOpensItAndAnotherChooses) {
  list.keepValue = true;
  UILabel& shown = label(root);
  list.textLabel = &shown;
  list.setValue("west");
  frames();
  EXPECT_EQ(shown.text(), "west");
  // Drops the notice about "west", so that the next check sees the tap alone.
  news();

  open();
  ASSERT_TRUE(UIPopupList::isOpen());
  // The control ends at 200 - 20 = 180. The first item starts 4 below that, at 176, and the point
  // lies 15 further down.
  EXPECT_NEAR(placeOf(0).y, 161, 0.1);
  tap(placeOf(1));
  EXPECT_EQ(news(), "south");
  EXPECT_EQ(shown.text(), "south");
  wait(0.25f);
  EXPECT_FALSE(dropDown());
}

TEST_F(Popup, ItsLabelFollowsTheLanguageAlsoWhenTheChoiceIsForgotten) {
  const std::string_view table = "KEY,English,German\neast,East,Osten\n";
  UILocalization::LoadCSVByBytes({table.begin(), table.end()});
  UILocalization::setLanguage("English");
  UILabel& shown = label(root);
  shown.setText("Where to?");
  list.textLabel = &shown;
  list.isLocalized = true;
  frames();
  // Nothing is chosen yet, so a change of language must leave the label's own text alone.
  UILocalization::setLanguage("German");
  EXPECT_EQ(shown.text(), "Where to?");
  list.setValue("east");
  EXPECT_EQ(shown.text(), "Osten");
  UILocalization::setLanguage("English");
  EXPECT_EQ(shown.text(), "East");
  // Or while it is hidden.
  list.object().setActive(false);
  UILocalization::setLanguage("German");
  list.object().setActive(true);
  EXPECT_EQ(shown.text(), "Osten");
  EXPECT_EQ(news(), "east") << "nobody chose anew";
  // Stored settings outlast a test; the next one would start in German.
  prefs::remove("Language");
}

TEST_F(Popup, ItOpensUpwardsNearTheBottomAndStaysOnTheScreen) {
  list.transform().setLocalPosition({350, -250, 0});
  open({350, -250});
  // The control covers -270 to -230 and the screen ends at -300, so three items have no room below
  // and even the last one lies above the control.
  EXPECT_GT(placeOf(2).y, -230);
  // 200 wide around 350 would reach 450. The screen ends at 400, so the left edge moves to 200.
  EXPECT_EQ(dropDown()->localPosition().x, 200);
  tap(placeOf(2));
  EXPECT_EQ(news(), "west");
  // Without keepValue the choice is told and then forgotten.
  EXPECT_FALSE(list.value()) << "it isn't kept";
}

TEST_F(Popup, ItStaysOnTheScreenInAWindowBesideTheMiddleToo) {
  root.get<UIRoot>()->scalingStyle = eScaling::eConstrained;
  root.get<UIRoot>()->manualHeight = 300;  // two pixels for each unit
  SceneObject& window = PlumeTools::AddChildStepLayer(&root);
  window.transform().setLocalPosition({60, 0, 0});
  window.add<UIPanel>().setDepth(1);
  list.transform().setParent(&window.transform(), Transform::Keep::Local);
  list.transform().setLocalPosition({100, 0, 0});
  PlumeTools::MarkParentAsChanged(window);
  frames();
  // The control is at 60 + 100 = 160 units, which is 320 pixels.
  open({320, 0});
  // Half the screen is 200 units here, and the control reaches from 60 to 260. Moved left by 60,
  // the list starts at 0 on the screen, which is -60 inside the window.
  EXPECT_EQ(window.transform().find("Drop-down List")->localPosition().x, -60);
}

TEST_F(Popup, APageThatScrollsCutsNothingOff) {
  SceneObject& page = PlumeTools::AddChildStepLayer(&root);
  UIPanel& panel = page.add<UIPanel>();
  panel.setClipping(eClipping::eSoftClip);
  // The page shows 170 to 230, and the list opens below 180, so inside this panel nearly all of it
  // would be cut away.
  panel.setBaseClipRegion({0, 200, 300, 60});
  list.transform().setParent(&page.transform(), Transform::Keep::Local);
  PlumeTools::MarkParentAsChanged(page);
  frames();
  open();
  ASSERT_TRUE(dropDown()) << "it is in no panel that cuts";
  const Vec2 before = placeOf(2);
  page.transform().setLocalPosition({0, 10, 0});  // the page still glides
  frames(2);
  EXPECT_NEAR(placeOf(2).y, before.y + 10, 0.1);
  tap(placeOf(2));
  EXPECT_EQ(news(), "west");
}

TEST_F(Popup, ItFollowsItsItemsWhileItIsOpen) {
  open();
  list.items = {"Carl", "Dora"};
  frames();
  tap(placeOf(1));
  EXPECT_EQ(news(), "Dora");
  wait(0.4f);
  open();
  list.items.clear();
  frames(2);
  // Two frames may be too few for the object to vanish, so it is enough that it is gone or that no
  // list is current any more.
  EXPECT_FALSE(dropDown() && UIPopupList::current);
}

TEST_F(Popup, ATapElsewhereClosesItAndAnotherListTakesOver) {
  UIPopupList& other = addList("other", {-250, 200});
  open();
  // Nothing lies here, so the tap closes the list, and the wait in open() covers its fading.
  open({300, -200});
  EXPECT_FALSE(dropDown());
  open();
  open({-250, 200});
  EXPECT_EQ(UIPopupList::current, &other);
  EXPECT_EQ(other.source, other.owner());
  EXPECT_EQ(news(), "");
  // The control goes while its list is open. The list hangs on the root, so it doesn't go along by
  // itself and has to be closed.
  destroy(other.owner());
  wait(0.25f);
  EXPECT_FALSE(dropDown());
}

TEST_F(Popup, ItGoesWithItsView) {
  open();
  root.setActive(false);
  EXPECT_FALSE(UIPopupList::isOpen());
  wait(0.25f);
  // Showing the view again must not bring the old list back.
  root.setActive(true);
  EXPECT_FALSE(dropDown());
  open();
  destroy(&root);
  frames();
  EXPECT_FALSE(UIPopupList::isOpen());
}

TEST_F(Popup, KeysMoveTheHighlight) {
  open();
  // Three Downs against two Ups leave the highlight on index 1, "south", and the tap on the
  // control then takes it.
  for (const Key key : {Key::Up, Key::Down, Key::Down, Key::Down, Key::Up}) list.OnNavigate(key);
  tap({0, 200});
  EXPECT_EQ(news(), "south");
  wait(0.4f);
  open();
  list.OnKey(Key::Escape);
  EXPECT_FALSE(UIPopupList::isOpen());
}

TEST_F(Popup, DataStayWithTheirItems) {
  list.keepValue = true;
  list.AddItemData("north", 4);
  // "north" moves from index 3 to 2, and its 4 has to move along.
  list.RemoveItem("east");
  list.setValue("north");
  EXPECT_EQ(list.data(), Value(4));
  list.RemoveItemByData(4);
  EXPECT_EQ(list.items, (std::vector<std::string>{"south", "west"}));
}

TEST_F(Popup, AControllerOpensItAndChoosesWithoutLeavingIt) {
  for (int i = 0; i < 25; ++i) list.AddItem(std::to_string(i));  // so many that they cover their control
  list.object().add<UIKeyNavigation>().startsSelected = true;
  box("below", {0, -200}).add<UIKeyNavigation>();
  frames();
  strike(Key::Joystick0);
  ASSERT_TRUE(UIPopupList::isOpen());
  // Down has to move the highlight and not the selection, which could otherwise go to the control
  // below.
  strike(Key::Down);
  wait(0.4f);
  strike(Key::Joystick0);
  EXPECT_EQ(news(), "south");
}

TEST_F(Popup, AViewStoresItsFirstChoiceAndASavedOneWins) {
  const SceneObject* view = readTree(parseJson(R"({"name": "quality", "components": [
      {"type": "Varnel.CommonSystem.UICommon.Interaction.UIPopupList",
       "fields": {"items": ["low", "high"], "mSelectedItem": "low", "keepValue": true}},
      {"type": "Varnel.CommonSystem.UICommon.Interaction.UISavedOption", "fields": {"keyName": "quality"}}]})"));
  // Both copies come from a view that says "low". The first finds nothing stored and keeps it; the
  // second finds the "high" that was set on the first.
  for (const char* expected : {"low", "high"}) {
    UIPopupList& copy = *PlumeTools::AddChildPrefab(&root, view)->get<UIPopupList>();
    frames();
    EXPECT_EQ(copy.value(), expected);
    copy.setValue("high");
  }
  prefs::remove("quality");
}

TEST_F(Popup, OneBesideAToggleIsStoredOnWhenItsKeeperIsSwitchedOff) {
  SceneObject& object = box("size", {});
  auto& list = object.add<UIPopupList>();
  auto& toggle = object.add<UIToggle>();
  auto& saved = object.add<UISavedOption>();
  frames();
  // With a list and a toggle on one object, the keeper attends to the list and leaves the toggle
  // alone.
  EXPECT_TRUE(toggle.onChange.empty());
  saved.setEnabled(false);
  list.setValue("big");
  // No key name was given, so the key is made from the object's name.
  EXPECT_EQ(prefs::text("Plume State: size"), "big");
  prefs::remove("Plume State: size");
}
