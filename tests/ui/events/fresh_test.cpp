// Whatever fingers have done while things came, went and listened no more, none stays pressed, and a tap is a tap.
#include <map>
#include <sstream>

#include "tests/rounds.h"
#include "tests/ui/events/touch_stage.h"

using namespace client;

namespace {

// Plays random rounds of pointer input mixed with changes to what can be touched, and keeps a
// ledger of notices that come in pairs. After a round the pointers are let go, and whatever is
// still open in the ledger is something that was left pressed, dragged or hovered.
struct FreshPointers : testing::Test, TouchStage {
  // What began and hasn't ended, by object: "a.press", "a.drag", "a.over".
  std::map<std::string, bool> open;
  // The notice that begins, the one that ends, and the name for both in the ledger.
  static constexpr const char* kPairs[][3] = {
      {"press(1)", "press(0)", "press"}, {"select(1)", "select(0)", "select"},
      {"hover(1)", "hover(0)", "hover"}, {"tooltip(1)", "tooltip(0)", "tooltip"},
      {"start", "end", "drag"},          {"over", "out", "over"}};

  void listen() {
    std::istringstream all(heard());
    for (std::string notice; all >> notice;) {
      // "thing1.press(1)" splits at its first dot into "thing1" and "press(1)", which sets
      // "thing1.press" to true; "press(0)" sets it to false. Notices that fit no pair, such as a
      // click, leave the ledger as it is.
      const std::string name = notice.substr(0, notice.find('.')), what = notice.substr(name.size() + 1);
      for (const auto& [begin, end, pair] : kPairs)
        if (what.starts_with(begin) || what.starts_with(end)) open[name + "." + pair] = what.starts_with(begin);
    }
  }
  // Who is hidden or has gone hears no more.
  void forget(const std::string& name) {
    // What was heard until now has to be entered first. Otherwise the next listen() would bring
    // the erased entries back.
    listen();
    // The dot keeps "thing1" from taking "thing10" along.
    std::erase_if(open, [&](const auto& entry) { return entry.first.starts_with(name + "."); });
  }
  void play(bool byMouse);
};

}  // namespace

void FreshPointers::play(bool byMouse) {
  const std::vector<Vec2> places{{-200, 0}, {0, 0}, {200, 0}, {0, 200}};
  forRounds(100, [&](Round& round) {
    SceneObject& page = PlumeTools::AddChildStepLayer(&root);
    std::vector<Ref<SceneObject>> things;
    const auto add = [&](Vec2 at) {
      // Things that are destroyed keep their slot as an empty reference, so the count only rises
      // within a round and no name comes twice.
      SceneObject& thing = box("thing" + std::to_string(things.size()), at, round.below(4), {180, 100}, &page);
      thing.get<Collider2DQuick>()->isThrough = round.below(3) == 0;
      things.emplace_back(&thing);
    };
    for (const Vec2& at : places) add(at);
    frames();
    // The last place of each finger that is down, since it has to be lifted where it is.
    std::map<int, Vec2> fingers;
    // A finger that is up goes down. One that is down moves two times out of three and is lifted
    // otherwise.
    const auto finger = [&] {
      const int id = round.below(3);
      const auto found = fingers.find(id);
      if (found == fingers.end()) return down(fingers[id] = round.oneOf(places), id);
      if (round.below(3) != 0) return move(found->second = round.oneOf(places) + Vec2(round.below(40), 0), id);
      up(found->second, id);
      fingers.erase(found);
    };
    const Vec2 corner = -0.45f * kScreen;
    bool isDown = false;  // the left button
    const auto useMouse = [&] {
      if (round.maybe()) return mouse(round.oneOf(places));
      key(Key::Mouse0, isDown = !isDown);
    };
    const auto point = [&] { byMouse ? useMouse() : finger(); };
    const auto one = [&](const std::function<void(SceneObject&)>& act) {
      // The slot may belong to a thing that is gone; then this step does nothing.
      if (SceneObject* thing = round.oneOf(things).get()) act(*thing);
    };
    const Round::Steps changes{
        {"hide or show",
         [&] {
           one([&](SceneObject& thing) {
             // Forgotten after the switch, so that notices sent while it is being hidden are
             // dropped too.
             thing.setActive(!thing.active());
             forget(thing.name());
           });
         }},
        {"one goes", [&] { one([&](SceneObject& thing) { forget(thing.name()), destroyNow(&thing); }); }},
        {"another comes", [&] { add(round.oneOf(places)); }},
        {"one moves",
         [&] { one([&](SceneObject& thing) { thing.transform().setLocalPosition(Vec3(round.oneOf(places), 0)); }); }},
        {"one can be touched or not",
         [&] {
           one([](SceneObject& thing) {
             auto* collider = thing.get<Collider2DQuick>();
             collider->setEnabled(!collider->enabled());
           });
         }},
        {"one is selected", [&] { one([](SceneObject& thing) { UICamera::setSelectedObject(&thing); }); }},
        {"listen or not", [&] { UICamera::ignoreAllEvents = !UICamera::ignoreAllEvents; }},
        {"the camera listens or not", [&] { camera->setEnabled(!camera->enabled()); }},
        {"one finger or several", [&] { camera->allowMultiTouch = !camera->allowMultiTouch; }},
    };
    for (int left = 3 + round.below(20); left > 0; --left) {
      // The pointer stands in this list four times and the changes twice, which makes them more
      // frequent than the rare events below.
      round.step({
          {"finger", point},
          {"finger", point},
          {"finger", point},
          {"finger", point},
          {"", [&] { round.step(changes); }},
          {"", [&] { round.step(changes); }},
          {"who hears the next notice:", [&] { NoticeEar::then = [&] { round.step(changes); }; }},
          {"all fingers are lost",
           [&] {
             input::feedFocusLost();
             frames();
             // The pointers are gone without an up, so lifting them later would be an end without
             // a beginning.
             fingers.clear(), isDown = false;
           }},
          {"wait", [&] { frames(round.below(40)); }},
      });
      listen();
    }
    // Let go before the switches below are set back: a release has to count even while the camera
    // is off or events are ignored.
    for (const auto& [id, place] : fingers) up(place, id);
    if (isDown) key(Key::Mouse0, false);
    UICamera::ignoreAllEvents = false;
    camera->allowMultiTouch = true;
    camera->setEnabled(true);
    // The function refers to this round's local variables and must not outlive them.
    NoticeEar::then = nullptr;
    frames(2);
    // A mouse is always somewhere, so it has to leave the things before nothing is hovered.
    if (byMouse) mouse(corner);
    EXPECT_EQ(UICamera::CountInputSources(), 0);
    EXPECT_EQ(UICamera::dragCount(), 0);
    EXPECT_FALSE(UICamera::isOverUI());
    EXPECT_FALSE(touches.IsAnyTouched());
    wait(0.5f);
    listen();
    // Placed where no thing can lie, and made after the wait, to show that an ordinary tap still
    // works after all that went before.
    const SceneObject& button = box("button", {0, -200});
    frames();
    if (byMouse) {
      mouse({0, -200});
      strike(Key::Mouse0);
    } else {
      tap({0, -200});
    }
    // Copied before listen() takes the notices, because the click belongs to no pair and would be
    // lost.
    const std::string atTheEnd = NoticeEar::heard;
    EXPECT_NE(atTheEnd.find("button.click"), std::string::npos) << atTheEnd;
    listen();
    for (const auto& [what, is] : open)
      if (byMouse || !what.ends_with("hover"))  // what a script selects twice is hovered
        EXPECT_EQ(is, what == "button.select" || what == "button.hover") << what;
    destroyNow(&page);
    // The button isn't on the page, so it has to go separately.
    destroyNow(button.transform().owner());
    frames();
    // Clears away what the destruction caused; the next round uses the same names again and must
    // start with an empty ledger.
    heard();
    open.clear();
  });
}

TEST_F(FreshPointers, LetGoOfAll) { play(false); }

TEST_F(FreshPointers, LetGoOfAllAsAMouse) {
  // Switches the stage to a mouse before the first round.
  useMouse();
  play(true);
}
