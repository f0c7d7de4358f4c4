// Dressed figures at random, part by part or merged: whatever they wore and were told, they look like new ones that
// were told only the last of each.
#include <map>
#include <set>

#include "objects/equipment/DisplayEquipmentMerge.h"
#include "objects/equipment/EquipFeature.h"
#include "tests/objects/equipment/suit_world.h"
#include "tests/rounds.h"

namespace client {
namespace {

using Change = std::function<void(DisplayObjectVx&)>;

// Each figure gets its changes as they come, while its log keeps just the last one under each key.
// In the end a new figure of the same row is given what is in the log, and both must show the same
// materials and the same stripes. Every random action therefore has two sides: what it does to the
// real figure and what it does to the log. An action that leaves the log alone, such as some
// frames or a low memory call, claims that it leaves no trace in the final look.
class FreshSuits : public SuitWorld {
 protected:
  // The rounds set this static at random, so it is put back here for the tests that follow.
  ~FreshSuits() override { DisplayEquipmentMerge::s_bUseParallel = true; }

  struct Figure {
    int32_t row;
    DisplayObjectVx* it;
    // The order of the keys is the order of the replay: "a piece 3", then "look of 3, cloth", then
    // "x alpha", then "y outline". A key with another first letter would be replayed at another
    // time.
    std::map<std::string, Change> told = {};  // the last of each: first the pieces, then how they look

    void tell(const std::string& about, const Change& change) {
      change(*it);
      told[about] = change;
    }
    // Works by prefix: "look of 3" drops the colours and the cloth of that part, "a piece" the
    // pieces of all parts.
    void forget(const std::string& beginning) {
      std::erase_if(told, [&](const auto& one) { return one.first.starts_with(beginning); });
    }
  };

  Figure begin(Round& round, float x) {
    const auto row = round.oneOf<int32_t>({kPlain, kInBlue, kFourParts});
    round.note("row " + toText(row));
    return {row, &suited(row, x)};
  }
  // Those that were never dressed aren't merged, and take no dye.
  DisplayObjectVx& suited(int32_t row, float x) {
    // Both the random figures and the new ones they are compared with come from here, so they
    // start alike.
    DisplayObjectVx& one = request(row, x);
    one.equipment().ChangeEquipment_Engine(0, ePart_body, false);
    return one;
  }

  void tellSomething(Round& round, Figure& one) {
    // One of the six values is ePart_end: dress takes it for all parts at once, and the dyes skip
    // it.
    const int32_t part = ePart_body + round.below(6);
    const std::string slot = toText(part);
    const auto v = float(1 + round.below(9));
    const bool on = round.maybe();
    const auto suit = round.oneOf<int32_t>({kBlue, kGreen, kDoll});
    // The figure gets one call, but the log gets an entry for each part it touches. After a change
    // of all parts, a later one of a single part thus replaces only that part's entry. With early
    // false, a change made before the model is there just removes the entry.
    const auto dress = [&](const std::function<void(DisplayObjectVx&, eBoneName)>& change, bool early) {
      // Read before the change, so that the log follows the state in which the figure was told.
      const bool there = one.it->IsCreated();
      change(*one.it, eBoneName(part));
      for (int32_t each = ePart_body; each < ePart_end; ++each) {
        if (part != ePart_end && each != part) continue;
        one.forget("a piece " + toText(each));
        // Captured by value, as this runs in the replay, long after the step and its locals are
        // gone. The same holds for the changes given to tell below.
        if (there || early) one.told["a piece " + toText(each)] = [=](auto& who) { change(who, eBoneName(each)); };
        // New pieces have their own looks; what is told before the model is there counts for any.
        if (there) one.forget("look of " + toText(each));
      }
    };
    round.step({
        {"put on",
         [&] { dress([=](auto& who, auto at) { who.equipment().ChangeEquipment_Engine(suit, at, on); }, true); }},
        // Before the model is there that brings back the piece of its row.
        {"take off", [&] { dress([](auto& who, auto at) { who.equipment().RemoveEquipment(at); }, false); }},
        {"a story dresses him", [&] { one.it->equipment().Lend(eBoneName(part), on ? suit : 0); }},
        {"the story ends", [&] { one.it->equipment().TakeBack(); }},
        {"dye",
         [&] {
           if (part == ePart_end) return;
           // v runs from 1 to 9, so the red lies between 1/9 and 1. The key begins with "look of"
           // and the part, so that a new piece on that part drops it.
           one.tell("look of " + slot + ", colours", [=](auto& who) {
             who.equipment().SetEquipColor(eBoneName(part), 2, {v / 9, 0, 0, 1}, Color::white(), Color::white());
           });
         }},
        {"cloth",
         [&] {
           if (part == ePart_end) return;
           // Has a key of its own, so a part can keep both cloth and colours. "cloth" sorts before
           // "colours" and is replayed first, whichever was told last.
           one.tell("look of " + slot + ", cloth",
                    [=, this](auto& who) { who.equipment().SetEquipMaterial(eBoneName(part), silk.get()); });
         }},
        {"colour",
         [&] {
           one.tell("x colour", [=](auto& who) { on ? who.look().SetColor(0xFF0000) : who.look().ResetColor(); });
         }},
        {"alpha", [&] { one.tell("x alpha", [=](auto& who) { who.look().ForceSetAlpha(on ? 0.5f : 1); }); }},
        {"flash", [&] { one.tell("x flash", [=](auto& who) { who.look().SetSelfFlashLevel(on ? 0.5f : 0); }); }},
        {"grey", [&] { one.tell("x grey", [=](auto& who) { who.look().SetGray(on); }); }},
        {"x-ray", [&] { one.tell("y x-ray", [=](auto& who) { who.look().SetXRayView(on); }); }},
        {"outline",
         [&] { one.tell("y outline", [=](auto& who) { who.SetCastOutline(on, {0, 1, 0, 1}, {0, 1, 0, 1}, 1); }); }},
        {"order", [&] { one.tell("x order", [=](auto& who) { who.visibility().SetSortingOrder(int32_t(v)); }); }},
        {"show", [&] { one.tell("x show", [=](auto& who) { who.visibility().SetShow(on); }); }},
        {"property",
         [&] {
           if (!one.it->IsCreated()) return;  // until then the first one counts
           one.tell("x property", [=](auto& who) { who.look().SetPropertyVec(propertyId("_Tiling"), Vec4(v)); });
         }},
    });
    round.note(slot);
  }

  void step(Round& round, Figure& one) {
    if (round.maybe()) return tellSomething(round, one);
    round.step({
        {"a frame", [&] { run(); }},
        {"some frames", [&] { run(12); }},
        {"a second", [&] { run(60); }},
        {"another model",
         [&] {
           const auto row = round.oneOf<int32_t>({kPlain, kInBlue, kFourParts});
           if (std::exchange(one.row, row) == row) return;
           // Pieces and dyes given to a model that is there go with it. Those told before any
           // model came stay in the log and must show on the new row.
           if (one.it->IsCreated()) one.forget("a piece"), one.forget("look of");
           one.it->ChangeDisplayID(row);
           // X-ray and outline end with the change of the row, created or not, while the "x "
           // entries last.
           one.forget("y ");
         }},
        {"new things flash", [&] { one.it->SetEquipmentFlash(eBoneName(ePart_body + round.below(5))); }},
        {"little memory", [&] { objects.OnLowMemoryCallback(); }},
        {"the cache is emptied", [&] { objects.EquipCache().ReleaseAllResource(); }},
    });
  }

  static std::string looksOf(DisplayObjectVx& who) {
    std::ostringstream out;
    if (!who.node()) return "nothing";
    std::set<std::string> drawn;  // five parts or the whole suit: it looks the same
    for (const Renderer* one : who.node()->getAllInChildren<Renderer>()) {
      // Skips nodes that are there but not shown, such as a suit's inactive combine_render.
      if (!one->enabled() || !one->object().activeInHierarchy()) continue;
      std::ostringstream part;
      const Material& look = *one->sharedMaterial();
      part << "\n  " << look.shader().name() << (one->grey ? " grey" : "") << " layer " << one->object().layer()
           << " order " << one->sortingOrder << " coloured";
      const auto text = [](Vec4 v) { return toText(v.x) + "," + toText(v.y) + "," + toText(v.z) + "," + toText(v.w); };
      part << " " << text(Vec4(look.color()));
      // Both _Color1 and _Color2 are written as "glows", so red and white give the same text as
      // white and red. A multiset still tells two equal colours from one.
      std::multiset<std::string> glow;  // the two colours come by turns
      for (const char* name : {"_Tiling", "_FlashCol", "_Color1", "_Color2"}) {
        if (!look.hasProperty(name)) continue;
        std::vector<Vec4> byPart;
        // A merged material has an array with a value for each part. Without one, the single value
        // counts as part 0.
        if (!look.values.getArray(propertyId(name), byPart)) byPart = {look.getVector(name)};
        for (size_t i = 0; i < byPart.size(); ++i)
          glow.insert(toText(i) + (name[1] == 'C' ? " glows " : name) + " " + text(byPart[i]));
      }
      for (const std::string& one : glow) part << ", " << one;
      drawn.insert(part.str());
    }
    for (const std::string& one : drawn) out << one;
    return out.str();
  }

  // Yellow is no suit's colour: seen() gives '?' for it, as red 4 and green 2 make 6.
  const Ref<Material> silk =
      material("silk", kFlow, paint("silk", [](Vec2) { return Color{1, 1, 0, 1}; }), Color::white());
};

TEST_F(FreshSuits, LookTheSameMergedOrNot) {
  forRounds(12, [&](Round& round) {
    GlobalConfig::s_UseCombineEquipment = round.maybe();
    DisplayEquipmentMerge::s_bUseParallel = round.maybe();
    round.note(GlobalConfig::s_UseCombineEquipment ? "merged" : "part by part");
    std::vector<Figure> figures{begin(round, -2), begin(round, -0.7f)};
    for (int32_t left = 2 + round.below(16); left > 0; --left) {
      Figure& one = figures[size_t(round.below(2))];
      if (round.below(12) == 0) {
        round.note("end");
        objects.DeleteDisplayObject(one.it->GetDisplayHandle());
        // one refers to the slot in the vector, so this replaces the deleted pointer and the old
        // log together, and the new figure stands in the same place.
        one = begin(round, &one == &figures[0] ? -2 : -0.7f);
      }
      step(round, one);
    }
    for (int i = 0; i < 2; ++i) {
      Figure& one = figures[size_t(i)];
      // The dolls are one unit wide, so the four places -2, -0.7, 0.7 and 2 don't overlap and
      // seen() reads each figure alone.
      const float x = i == 0 ? -2 : -0.7f, freshX = i == 0 ? 0.7f : 2;
      ASSERT_TRUE(runUntil([&] { return one.it->IsCreated(); }));
      objects.OnLowMemoryCallback();
      DisplayObjectVx& fresh = suited(one.row, freshX);
      ASSERT_TRUE(runUntil([&] { return fresh.IsCreated(); }));
      run(3);
      // What a story lent is not in the log, so it has to be gone without a trace before the
      // comparison.
      one.it->equipment().TakeBack();
      for (const auto& [about, change] : one.told) {
        // What concerns the whole figure waits until the pieces are on. The result isn't checked:
        // if the wait runs out, the replay goes on.
        if (about[0] == 'x') runUntil([&] { return fresh.findFeature<EquipFeature>()->ChangeOver(); });
        change(fresh);
      }
      // Only waits, up to 200 times 5 frames, as pieces may still be loading. The assertion below
      // decides.
      for (int left = 200; left > 0 && looksOf(*one.it) != looksOf(fresh); --left) run(5);
      run(70);  // flashes are over
      ASSERT_EQ(looksOf(*one.it) + seen(x), looksOf(fresh) + seen(freshX)) << "figure " << i << " of row " << one.row;
      remove(fresh);
    }
    for (Figure& one : figures) remove(*one.it);
    EXPECT_EQ(errors, std::vector<std::string>());
  });
}

}  // namespace
}  // namespace client
