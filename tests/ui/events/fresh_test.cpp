// Whatever fingers have done while things came, went and listened no more, none stays pressed, and a tap is a tap.
#include <map>
#include <sstream>

#include "tests/rounds.h"
#include "tests/ui/events/touch_stage.h"

using namespace client;

namespace {

struct FreshPointers : testing::Test, TouchStage {
  // What began and hasn't ended, by object: "a.press", "a.drag", "a.over".
  std::map<std::string, bool> open;

  void listen() {
    std::istringstream all(heard());
    for (std::string notice; all >> notice;) {
      const std::string name = notice.substr(0, notice.find('.')), what = notice.substr(name.size() + 1);
      if (what.starts_with("press")) open[name + ".press"] = what == "press(1)";
      if (what == "start" || what == "end") open[name + ".drag"] = what == "start";
    }
  }
  // Who is hidden or has gone hears no more.
  void forget(const std::string& name) {
    listen();
    std::erase_if(open, [&](const auto& entry) { return entry.first.starts_with(name + "."); });
  }
};

}  // namespace

TEST_F(FreshPointers, LetGoOfAll) {
  const std::vector<Vec2> places{{-200, 0}, {0, 0}, {200, 0}, {0, 200}};
  forRounds(100, [&](Round& round) {
    SceneObject& page = PlumeTools::AddChildStepLayer(&root);
    std::vector<Ref<SceneObject>> things;
    const auto add = [&](Vec2 at) {
      SceneObject& thing = box("thing" + std::to_string(things.size()), at, round.below(4), {180, 100}, &page);
      thing.get<Collider2DQuick>()->isThrough = round.below(3) == 0;
      things.emplace_back(&thing);
    };
    for (const Vec2 at : places) add(at);
    frames();
    std::map<int, Vec2> fingers;
    const auto finger = [&] {
      const int id = round.below(3);
      const auto found = fingers.find(id);
      if (found == fingers.end()) return down(fingers[id] = round.oneOf(places), id);
      if (round.below(3) != 0) return move(found->second = round.oneOf(places) + Vec2(round.below(40), 0), id);
      up(found->second, id);
      fingers.erase(found);
    };
    for (int left = 3 + round.below(20); left > 0; --left) {
      round.step({
          {"finger", finger},
          {"finger", finger},
          {"finger", finger},
          {"finger", finger},
          {"hide or show",
           [&] {
             SceneObject* thing = round.oneOf(things).get();
             if (!thing) return;
             thing->setActive(!thing->active());
             forget(thing->name());
           }},
          {"one goes",
           [&] {
             if (SceneObject* thing = round.oneOf(things).get()) forget(thing->name()), destroyNow(thing);
           }},
          {"another comes", [&] { add(round.oneOf(places)); }},
          {"listen or not", [&] { UICamera::ignoreAllEvents = !UICamera::ignoreAllEvents; }},
          {"all fingers are lost",
           [&] {
             input::feedFocusLost();
             frames();
             fingers.clear();
           }},
          {"wait", [&] { frames(round.below(40)); }},
      });
      listen();
    }
    for (const auto& [id, place] : fingers) up(place, id);
    UICamera::ignoreAllEvents = false;
    frames(2);
    listen();
    for (const auto& [what, is] : open) EXPECT_FALSE(is) << what;
    EXPECT_EQ(UICamera::CountInputSources(), 0);
    EXPECT_EQ(UICamera::dragCount(), 0);
    EXPECT_FALSE(UICamera::isOverUI());
    wait(0.5f);
    heard();
    const SceneObject& button = box("button", {0, -200});
    frames();
    tap({0, -200});
    EXPECT_NE(heard().find("button.press(0) button.click"), std::string::npos);
    destroyNow(&page);
    destroyNow(button.transform().owner());
    frames();
    heard();
    open.clear();
  });
}
