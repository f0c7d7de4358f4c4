// The demo's own views, which have most kinds of components between them.
#include "platform/object/clone.h"
#include "tests/ui/views/view_world.h"
#include "ui/base/PlumeTools.h"
#include "ui/sprites/UISprite.h"
#include "ui/text/ChatFaceLabel.h"
#include "ui/text/UILabel.h"

using namespace client;

namespace {

// Names of the views that are registered, opened and closed. Each one also serves as the name
// under which its view is opened.
constexpr const char* kViews[] = {"alert", "bag",      "bag_item", "curtain",     "gallery",
                                  "login", "portrait", "talk",     "ui_chat_face"};

// Runs while statics are initialised, before a test begins. Indexing the map is enough to give it
// an entry for each name.
const bool added = [] {
  for (const char* name : kViews) ViewSources::more()[name];
  return true;
}();

using DemoViews = ViewWorld;

}  // namespace

// The count after ten rounds is the yardstick, so what is made once and kept, such as caches,
// doesn't count as a leak. Growth in the ninety rounds after that does.
TEST_F(DemoViews, AHundredRoundsLeaveNothingBehind) {
  std::string afterTen;
  for (int round = 1; round <= 100; ++round) {
    for (const std::string name : kViews) ASSERT_NE(open(name, name), -1) << name;
    run("gallery.tabs:SetSelectIndex(" + std::to_string(round % 7) + ", false)");
    run("login.server:AddItem 'gate' login.server:Show()");
    frame();
    frame();
    for (const std::string name : kViews) run("View.close(" + name + ")");
    // Leaves the closed views time to go before their objects are counted.
    wait(0.2);
    if (round == 10) afterTen = livingObjects();
  }
  EXPECT_EQ(livingObjects(), afterTen);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(DemoViews, ACopiedMessageGivesItsFacesBack) {
  run("View.load('ui_chat_face', function(findId) faces = findId end)");
  ASSERT_TRUE(waitFor("faces"));
  UILabel& label = PlumeTools::AddWidget<UILabel>(UIResFacade::GetObjByFindId(open("talk", "talk")));
  label.setTrueTypeFont(&Font::builtIn());
  ChatFaceLabel& chat = label.object().add<ChatFaceLabel>();
  chat.label = &label;
  chat.SetTxt("#f01");
  const SceneObject& copy = *clone(label.object(), label.transform().parent());
  EXPECT_TRUE(copy.getInChildren<UISprite>());
  // A text without a face takes the sprite from the copy alone. If the copy still pointed at the
  // original's label or sprites, the last check would fail.
  copy.get<ChatFaceLabel>()->SetTxt("well");
  EXPECT_FALSE(copy.getInChildren<UISprite>());
  EXPECT_TRUE(label.object().getInChildren<UISprite>());
}
