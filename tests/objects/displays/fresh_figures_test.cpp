// Figures at random: whatever was done to them, they are seen, stand, play and are tapped like new ones that were told
// only the last of each.
#include <map>
#include <set>

#include "core/config/EngineQualitySet.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "platform/gfx/anim/animation.h"
#include "tests/objects/displays/display_world.h"
#include "tests/rounds.h"

namespace client {
namespace {

using enum eBoneName;
using Change = std::function<void(DisplayObjectVx&)>;

class FreshFigures : public DisplayWorld {
 protected:
  static constexpr int32_t kGiant = 20, kMany = 120;
  static constexpr uint32_t kCategory = 4;
  inline static const std::vector<int32_t> kRows{kPlain, kArmed, kGiant};

  FreshFigures() {
    DISPLAYCONFIG& giant = addRow(kGiant, kHorse);
    giant._fSize = 2;
    giant._fOffHeight = 1;
    giant.MakeShow(eBack, "AID2003");
  }
  ~FreshFigures() override {
    RenderObjectVisiableMask::s_ROVMask = 0;
    ObjectSingleton::s_bUseShieldStrategy = true;
    EngineQualitySet::s_MaxShowComplexObjectNums = kMany;
  }

  // Somebody, and what he was told last, by what it is about.
  struct Figure {
    int32_t row = 0;
    DisplayObjectVx* it = nullptr;
    std::map<std::string, Change> told = {};

    void tell(const char* about, const Change& change) {
      change(*it);
      told[about] = change;
    }
  };

  DisplayObjectVx& request(int32_t row) {
    DisplayObjectInfo* info = DisplayObjectInfo::Take();
    info->_displayID = row;
    info->_uROVMask = kCategory;
    return *objects.GetDisplayObject(objects.CreateDisplayObject(info, 0, {}, {}, {}, {}));
  }

  // What one can be told. Whoever has another model keeps all but a few of these.
  static std::vector<std::pair<const char*, Change>> thingsToTell(Round& round) {
    const auto v = float(1 + round.below(9));
    const bool on = round.maybe();
    const auto color = round.oneOf<uint32_t>({0xFF0000, 0x00FF80, 0xFFFFFF});
    const auto clip = int32_t(1 + round.below(4)), suit = round.oneOf<int32_t>({0, kPuppet, kHorse});
    return {
        {"place", [=](auto& one) { one.motion().SetPosXYZ(v, 0, 3); }},
        {"turn", [=](auto& one) { one.motion().SetDirection(v * 10); }},
        {"size", [=](auto& one) { one.motion().SetSize(v); }},
        {"height", [=](auto& one) { one.motion().SetHeightOffset(v); }},
        {"colour", [=](auto& one) { on ? one.look().SetColor(color) : one.look().ResetColor(); }},
        {"night",
         [=](auto& one) {
           on ? void(one.look().SetVecColorScale(0.5f, 0.5f, 0.5f, 1)) : one.look().UseDefaultColorScale();
         }},
        {"alpha", [=](auto& one) { one.look().ForceSetAlpha(on ? 0.5f : 1); }},
        {"grey", [=](auto& one) { one.look().SetGray(on); }},
        {"x-ray", [=](auto& one) { one.look().SetXRayView(on); }},
        {"outline", [=](auto& one) { one.SetCastOutline(on, {0, 1, 0, 1}, {0, 1, 0, 1}, 8); }},
        {"show", [=](auto& one) { one.visibility().SetShow(on); }},
        {"visible", [=](auto& one) { one.visibility().SetVisible(on); }},
        {"shield", [=](auto& one) { one.visibility().SetShield(on); }},
        {"order", [=](auto& one) { one.visibility().SetSortingOrder(int32_t(v)); }},
        {"pick", [=](auto& one) { one.visibility().SetCanPick(on); }},
        {"weight", [=](auto& one) { one.visibility().setPickWeight(int32_t(v)); }},
        {"speed", [=](auto& one) { one.animation().SetAnimationRate(v / 2); }},
        {"speed of standing", [=](auto& one) { one.animation().SetAnimationRateByID(kStand, v / 2); }},
        {"speed of running", [=](auto& one) { one.animation().SetAnimationRateByID(kRun, v / 2); }},
        {"play", [=](auto& one) { one.PlayAnim(clip, 0, true, 0); }},
        {"suit", [=](auto& one) { one.equipment().ChangeEquipment_Engine(suit, ePart_body, false); }},
        {"head",
         [=](auto& one) {
           if (on)
             one.attachments().AttachByInfo(DisplayAttachInfo::NewEmpty_Engine(eHead, kShield, false, 0));
           else
             one.attachments().DetachObject_Engine(eHead, kShield, false);
         }},
    };
  }

  Figure begin(Round& round) {
    const int32_t row = round.oneOf(kRows);
    Figure made{row, &request(row)};
    round.note("row " + toText(row));
    if (round.maybe()) run(30);
    return made;
  }

  void step(Round& round, Figure& one) {
    if (round.below(4) != 0) {
      const auto things = thingsToTell(round);
      const auto& [about, change] = round.oneOf(things);
      round.note(about);
      return one.tell(about, change);
    }
    round.step({{"a frame", [&] { run(); }},
                {"some frames", [&] { run(12); }},
                {"another model",
                 [&] {
                   const int32_t row = round.oneOf(kRows);
                   if (std::exchange(one.row, row) == row) return;
                   one.it->ChangeDisplayID(row);
                   for (const char* ends : {"size", "height", "outline", "x-ray", "suit", "play"}) one.told.erase(ends);
                 }},
                {"category", [&] { RenderObjectVisiableMask::s_ROVMask ^= kCategory; }},
                {"the crowd", [&] { EngineQualitySet::s_MaxShowComplexObjectNums = round.maybe() ? kMany : 0; }}});
  }

  static void put(std::ostream& out, const char* name, Vec3 v) {
    out << name;
    for (const float one : {v.x, v.y, v.z}) out << " " << std::round(one * 100) / 100 + 0.f;
    out << ", ";
  }
  static std::string looksOf(DisplayObjectVx& who) {
    std::ostringstream out;
    if (!who.node()) return "nothing";
    const Transform& node = who.node()->transform();
    put(out, "at", node.position()), put(out, "looks", node.forward()), put(out, "size", node.localScale());
    std::multiset<std::string> drawn;
    for (const Renderer* one : who.node()->getAllInChildren<Renderer>()) {
      if (!one->enabled() || !one->object().activeInHierarchy()) continue;
      std::ostringstream part;
      const Material& look = *one->sharedMaterial();
      part << "\n  " << one->object().name(), put(part, " at", one->transform().position());
      part << look.shader().name() << " " << look.renderQueue() << (one->grey ? ", grey, " : ", ");
      put(part, "coloured", Vec3(Vec4(look.color())));
      part << look.color().a << ", layer " << one->object().layer() << ", order " << one->sortingOrder;
      drawn.insert(part.str());
    }
    for (const std::string& one : drawn) out << one;
    out << "\n  plays " << who.animation().GetCurAnim() << " at " << who.animation().GetAnimationRate();
    const auto* player = who.node()->get<Animation>();
    out << (player && player->isPlaying() ? "" : " no more");
    const Ray ray(who.motion().GetMapPos() + Vec3(0, 1, -9), {0, 0, 1});
    const bool tapped = who.visibility().GetDisPlayVisible() && who.visibility().IsPick(ray);
    out << (tapped ? ", tapped" : "") << ", weighs " << who.visibility().PickWeight();
    return out.str();
  }
};

TEST_F(FreshFigures, AreLikeNewOnesWithTheLastOfEach) {
  forRounds(100, [&](Round& round) {
    // The first one leaves his model to the second.
    Figure hero;
    for (int32_t lives = 1 + round.below(2); lives > 0; --lives) {
      hero = begin(round);
      for (int32_t left = 2 + round.below(12); left > 0; --left) step(round, hero);
      if (lives == 1) break;
      round.note("end");
      remove(*hero.it);
    }
    EngineQualitySet::s_MaxShowComplexObjectNums = kMany;
    ObjectSingleton::s_bUseShieldStrategy = false;
    ASSERT_TRUE(runUntil([&] { return hero.it->IsCreated(); }));

    objects.OnLowMemoryCallback();  // so that the new one's model is new, too
    DisplayObjectVx& fresh = request(hero.row);
    ASSERT_TRUE(runUntil([&] { return fresh.IsCreated(); }));
    run(3);
    for (const auto& [about, change] : hero.told) change(fresh);
    run(10);
    for (int left = 200; left > 0 && looksOf(*hero.it) != looksOf(fresh); --left) run();
    EXPECT_EQ(looksOf(*hero.it), looksOf(fresh)) << "row " << hero.row;
    remove(*hero.it);
    remove(fresh);
    objects.OnLowMemoryCallback();
    RenderObjectVisiableMask::s_ROVMask = 0;
    ObjectSingleton::s_bUseShieldStrategy = true;
  });
}

}  // namespace
}  // namespace client
