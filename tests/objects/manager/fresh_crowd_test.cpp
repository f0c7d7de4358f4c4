// Crowds at random: whatever came, went, mounted and was hidden, as many are seen as there is room for, and each as his
// own switches say.
#include "core/config/EngineQualitySet.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "objects/features/AttachFeature.h"
#include "platform/base/number.h"
#include "tests/objects/object_world.h"
#include "tests/rounds.h"

namespace client {
namespace {

// Plays random steps on a crowd and then checks rules that must hold whatever happened. A step
// adds a figure, turns one of its switches, mounts or ends it, or changes the limits that all
// share. When loading and the wait after deletions are over, check() derives from each figure's
// switches, category and carrier whether it should be seen, and counts who has a place and who
// waits. The limits and masks are static, so they are reset between rounds and at the end.
class FreshCrowds : public ObjectWorld {
 protected:
  static constexpr int32_t kWolf = 8;
  static constexpr uint32_t kCategory = 4, kAll = 100;

  FreshCrowds() {
    // The wolf is a copy of the hero's row under another id, so changing the model needs no
    // further files. The display was made just to read that row, and as the first one it has
    // handle 1.
    const auto row = std::make_shared<DISPLAYCONFIG>(display(addDisplay()).DisplayConfig());
    row->_uID = kWolf;
    tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(row);
    objects.DeleteDisplayObject(1);
    reset();
  }
  ~FreshCrowds() override {
    // reset() sets a count for the category, so the counts are emptied after it and not before.
    reset();
    RenderObjectVisiableMask::s_ROVCount = {};
  }

  void reset() {
    EngineQualitySet::s_MaxShowComplexObjectNums = limit;
    ObjectSingleton::s_bAutoUnshield = ObjectSingleton::s_bUseShieldStrategy = true;
    RenderObjectVisiableMask::s_ROVMask = 0;
    RenderObjectVisiableMask::SetROVCount(kCategory, kAll);
  }

  // A list of its own, so that callers may delete figures while they go through it.
  std::vector<DisplayObjectVx*> all() const {
    std::vector<DisplayObjectVx*> found;
    objects.displays().Each([&](DisplayObjectVx& one) { found.push_back(&one); });
    return found;
  }
  // Null for one on foot, whether he never had the feature or has no carrier now.
  DisplayObjectVx* carrierOf(const DisplayObjectVx& one) const {
    const auto* attach = one.findFeature<AttachFeature>();
    return attach ? objects.GetDisplayObject(attach->AttchToHandle()) : nullptr;
  }

  void getOff(DisplayObjectVx& one) const {
    if (const DisplayObjectVx* carrier = carrierOf(one)) one.DetachFrom(carrier->GetDisplayHandle());
  }

  void step(Round& round) {
    const std::vector<DisplayObjectVx*> here = all();
    // Keeps at least three around, so that mounting and limits have something to work on.
    if (here.size() < 3 || round.below(6) == 0) {
      const bool important = round.below(5) == 0, inCategory = round.maybe();
      round.note(important ? "an important one" : "one more");
      addDisplay({}, [&](DisplayObjectInfo& info) {
        info._ImportDisplayer = important;
        info._uROVMask = inCategory ? kCategory : 0;
      });
      return;
    }
    // Both are drawn from the same list, so they may be one and the same figure.
    DisplayObjectVx &one = *round.oneOf(here), &other = *round.oneOf(here);
    DisplayVisibility& its = one.visibility();
    // One flip serves whichever switch the step picks, and the note shows it as + or -.
    const bool on = round.maybe();
    round.note(toText(one.GetDisplayHandle()) + (on ? " +" : " -"));
    round.step({{"a frame", [&] { run(); }},
                {"some frames", [&] { run(10); }},
                {"ends",
                 [&] {
                   // A rider leaves his carrier before he ends. A carrier may still end with
                   // riders on him.
                   getOff(one);
                   objects.DeleteDisplayObject(one.GetDisplayHandle());
                 }},
                {"show", [&] { its.SetShow(on); }},
                {"visible", [&] { its.SetVisible(on); }},
                {"shield", [&] { its.SetShield(on); }},
                {"important", [&] { its.setImportantDisplayObject(on); }},
                {"the player's", [&] { objects.picking().SetMVPObject(one.GetDisplayHandle()); }},
                {"another model", [&] { one.ChangeDisplayID(on ? kWolf : kHero); }},
                {"world", [&] { its.setWorldType(on ? kMain : eWorldType::eCutSceneWorld); }},
                {"mounts", [&] { one.attachments().AttachTo(other, eBoneName::eHead, false); }},
                {"gets off", [&] { getOff(one); }},
                {"the category", [&] { RenderObjectVisiableMask::s_ROVMask ^= kCategory; }},
                {"the category's limit",
                 [&] { RenderObjectVisiableMask::SetROVCount(kCategory, on ? uint32_t(round.below(4)) : kAll); }},
                {"the limit", [&] { EngineQualitySet::s_MaxShowComplexObjectNums = round.below(5); }},
                {"the policy", [&] { ObjectSingleton::s_bUseShieldStrategy = on; }},
                {"room is used", [&] { ObjectSingleton::s_bAutoUnshield = on; }}});
  }

  // Each is as his own switches, his carrier and the crowd say.
  struct Count {
    int32_t seen = 0, waiting = 0, musts = 0;
  };
  Count check() const {
    Count count;
    uint32_t admitted = 0, refused = 0;  // by the category
    for (DisplayObjectVx* one : all()) {
      const DisplayVisibility& its = one->visibility();
      const DisplayObjectVx* carrier = carrierOf(*one);
      const bool refusedNow = one->_GetInnerObject()->IsCategoryHidden();
      // What the figure's own switches say, before category and crowd have their word.
      const bool mayBeSeen = its.IsShow() && one->_GetInnerObject()->IsVisible() && !its.IsShieldedByScript();
      const bool wanted = mayBeSeen && !refusedNow;
      if (RenderObjectVisiableMask::IsHidden(its.ROVMask()))
        EXPECT_TRUE(refusedNow) << one->GetDisplayHandle();
      else if (its.ROVMask() != 0 && !carrier && mayBeSeen && !its.IsShieldedForCrowd())
        ++(refusedNow ? refused : admitted);
      // A rider may have been shown after his mount was hidden.
      const bool alone = carrier && its.IsShow() && !carrier->visibility().IsShow();
      // A rider follows his carrier: if the carrier isn't showing, neither is he, save for the
      // case above.
      const bool hidden = its.IsShieldedForCrowd() || (carrier && !alone && !carrier->visibility().IsShowing());
      EXPECT_EQ(its.IsShowing(), wanted && !hidden) << one->GetDisplayHandle();
      const bool must = its.ImportantDisplayObject() || one->GetMVP();
      // The player's figure, important ones and riders are never held back for lack of room.
      EXPECT_FALSE(wanted && (must || carrier) && its.IsShieldedForCrowd()) << one->GetDisplayHandle();
      count.musts += must;
      // Riders and figures in other worlds take no place in the crowd, so they count neither as
      // seen nor as waiting.
      if (!carrier && wanted && its.worldType() == kMain) ++(its.IsShieldedForCrowd() ? count.waiting : count.seen);
    }
    const uint32_t most = RenderObjectVisiableMask::s_ROVCount[kCategory].mMaxCount;
    EXPECT_LE(admitted, most);
    // Nobody may be refused while a place is free: with a limit of 2, one admitted and one refused
    // would fail.
    if (refused > 0) EXPECT_EQ(admitted, most);
    return count;
  }

  // Read before the constructor's body runs, so it is the value from before the test and reset()
  // can already use it.
  const int32_t limit = EngineQualitySet::s_MaxShowComplexObjectNums;
};

TEST_F(FreshCrowds, ShowAsManyAsThereIsRoomFor) {
  forRounds(25, [&](Round& round) {
    for (int32_t left = 5 + round.below(30); left > 0; --left) step(round);
    // The steps may have left these off, and the rules below hold only while the crowd is managed.
    ObjectSingleton::s_bAutoUnshield = ObjectSingleton::s_bUseShieldStrategy = true;
    ASSERT_TRUE(runUntil([&] { return std::ranges::all_of(all(), &DisplayObjectVx::IsCreated); }));
    run(190);  // the last deletion is long ago

    const auto [seen, waiting, musts] = check();
    const int32_t room = EngineQualitySet::s_MaxShowComplexObjectNums;
    // Waiting is right only if the room is full: with room for 3, two seen and one waiting fails.
    // More than 3 may be seen, as important ones and scripts go beyond it.
    if (waiting > 0) EXPECT_GE(seen, room);
    // Scripts may have shown some beyond the limit. With a lower one all are counted anew.
    for (const int32_t limit : {100, 0}) {
      // The limit of 100 lets everybody in first, so that the step down to 0 is a lower limit and
      // brings the new count.
      EngineQualitySet::s_MaxShowComplexObjectNums = limit;
      run(30);  // one after the other takes a free place in the category, and loses it in the crowd
    }
    // With no room left, only those who must be seen may remain. Some of them can be hidden by
    // their own switches, hence not an equality.
    EXPECT_LE(check().seen, musts);
    // Riders get off first, so no figure is deleted while another hangs on it.
    for (DisplayObjectVx* one : all()) one->attachments().DetachAllDis();
    for (const DisplayObjectVx* one : all()) objects.DeleteDisplayObject(one->GetDisplayHandle());
    reset();
  });
}

}  // namespace
}  // namespace client
