// Figures at random: whatever was done to them, they are seen, stand, play and are tapped like new ones that were told
// only the last of each.
#include <map>
#include <set>

#include "core/config/EngineQualitySet.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "objects/animation/VrnAnimationEvent.h"
#include "platform/gfx/anim/animation.h"
#include "platform/io/file.h"
#include "scene/lights/SceneLightComponents.h"
#include "tests/objects/displays/event_world.h"
#include "tests/rounds.h"

namespace client {
namespace {

using enum eBoneName;
using Change = std::function<void(DisplayObjectVx&)>;

// Two figures, hero and horse, go through random steps. What lasts of each step is kept per
// subject in Figure::told, and what is only lent is taken back by endLoans. The test then makes
// two new figures, replays the lists on them and compares all four through the text that looksOf
// writes. Once twin is set, the same step reaches the old and the new figure at once through
// both(). A new kind of step has to be noted, lent or undone before the comparison, or the new
// figures can't know of it.
class FreshFigures : public EventWorld {
 protected:
  static constexpr int32_t kGiant = 20, kChest = 21, kMany = 120;
  static constexpr uint32_t kCategory = 4;
  inline static const std::vector<int32_t> kRows{kPlain, kArmed,    kGiant,      kChest,
                                                 kMount, kWithTree, kWithPoints, kWithBrokenPart};

  FreshFigures() {
    DISPLAYCONFIG& giant = addRow(kGiant, kHorse);
    giant._fSize = 2;
    giant._fOffHeight = 1;
    giant.MakeShow(eBack, "AID2003");
    addRow(kChest, kShield);  // it has no bones and plays nothing
  }
  // These switches are static and outlive the fixture. A round that a failed ASSERT breaks off
  // never reaches its own resets, and the next test would begin with a hidden category or a crowd
  // of none.
  ~FreshFigures() override {
    RenderObjectVisiableMask::s_ROVMask = 0;
    ObjectSingleton::s_bUseShieldStrategy = true;
    EngineQualitySet::s_MaxShowComplexObjectNums = kMany;
  }

  // Somebody, and what he was told last, by what it is about, in this order.
  struct Figure {
    int32_t row = 0;
    DisplayObjectVx* it = nullptr;
    DisplayObjectVx* twin = nullptr;  // the new one that he is like; what is done to him is done to it, too
    // Each subject stands here at most once, at the place of its latest telling, and the replay
    // keeps this order. Size 3, grey, size 5 leaves grey, size 5.
    std::vector<std::pair<std::string, Change>> told = {};
    std::vector<std::shared_ptr<bool>> shownLater = {};       // an effect hides or shows him for a while
    // Shared because the callback given at creation counts in it, while the Figure itself is
    // handed on by value from begin() to hero or horse.
    std::shared_ptr<int> arrivals = std::make_shared<int>();  // since he was last sent on his way
    bool onHisWay = false;
    // What he is told as soon as anybody hears of him: that he is there, has arrived or ended his strike.
    std::shared_ptr<std::function<void()>> next = std::make_shared<std::function<void()>>();
    // 0 stands for something that ends by itself. changeModel() then drops "play", since a new
    // model doesn't take it up again.
    int32_t repeats = 0;  // the animation, if it does, or if he holds a pose of it
    // It is the key in ends, and -1 if there is no end to wait for.
    int32_t strike = -1;  // the event whose end is still to be told

    void forget(const std::set<std::string>& ended) {
      std::erase_if(told, [&](const auto& one) { return ended.contains(one.first); });
    }
    // Used alone when the figure is already in that state by other means, such as the place he
    // gets from his mount. Otherwise tell() does it and notes it.
    void note(const std::string& about, const Change& change) {
      forget({about});
      told.emplace_back(about, change);
    }
    void both(const Change& change) const {
      change(*it);
      if (twin) change(*twin);
    }
    void tell(const std::string& about, const Change& change) {
      both(change);
      note(about, change);
    }
    bool hasTree() const { return it->DisplayConfig()._nAnimTree > 0; }
    // It captures the pointer to the slot, not what is in it, so a callback made at creation finds
    // what a step puts there much later. The slot is emptied before the call: each action runs
    // once, and may itself put in another.
    std::function<void()> heard() const {
      return [next = next] {
        if (const auto act = std::exchange(*next, nullptr)) act();
      };
    }
    // He is sent somewhere, or stops there at once.
    void send(bool goes) {
      // Together with the count going back to 0 this lets endsAreTold() ask for exactly one
      // arrival, that of the latest way. After a stop there is none to wait for.
      onHisWay = goes;
      *arrivals = 0;
    }
  };
  Figure hero, horse;
  bool rides = false;
  // Not in told, because it means something only on a mount. getOn() sets it back to 0, and the
  // test gives it to the new rider after he has been seated.
  float turnInSaddle = 0;

  // All figures get the same category, so the step that flips this bit in s_ROVMask concerns all
  // of them together.
  DisplayObjectVx& request(int32_t row, const OnInitedDisplayObject& there = {}, const OnMoveEnd& arrived = {}) {
    DisplayObjectInfo* info = DisplayObjectInfo::Take();
    info->_displayID = row;
    info->_uROVMask = kCategory;
    return *objects.GetDisplayObject(objects.CreateDisplayObject(info, 0, {}, there, {}, arrived));
  }
  Figure begin(Round& round) {
    const int32_t row = round.oneOf(kRows);
    Figure made{row};
    // Both callbacks hold shared pointers and not the local Figure, which is gone once begin() has
    // returned.
    made.it = &request(
        row, [heard = made.heard()](DisplayObjectVx&, int32_t, const Value&) { heard(); },
        [heard = made.heard(), arrivals = made.arrivals](Vec3, int32_t, const Value&) { ++*arrivals, heard(); });
    round.note("row " + toText(row));
    // Half of them get time to load, the others take their first steps while they are still
    // loading.
    if (round.maybe()) run(30);
    return made;
  }

  // His own place and speed don't count in the saddle.
  bool inSaddle(const Figure& one) const { return rides && &one == &hero; }
  void getOn() {
    if (std::exchange(rides, true)) return;
    turnInSaddle = 0;
    // He has to stand still before his place is read below, or the note would hold a point on a
    // way that he no longer goes.
    hero.both([](auto& one) { one.motion().StopMove(), one.motion().StopRotate(); });
    const Vec3 at = hero.it->motion().GetPos();
    const float yaw = hero.it->motion().GetRotation();
    // Only noted, as he is there already. The new hero is told this on foot, before he is put into
    // the saddle.
    hero.note("place", [=](auto& one) { one.motion().SetPosXYZ(at.x, at.y, at.z); });
    hero.note("turn", [=](auto& one) { one.motion().SetDirection(yaw); });
    // StopMove has broken off his way, so endsAreTold() must not wait for an arrival.
    hero.send(false);
    horse.it->attachments().AddRefObject(hero.it, eRide_link, false);
    if (horse.twin) horse.twin->attachments().AddRefObject(hero.twin, eRide_link, false);
  }
  // He stands where the mount does, and looks the same way.
  void getOff() {
    if (!std::exchange(rides, false)) return;
    // This comes before the horse's place and direction are read, so that the notes hold nothing
    // that an effect or a story only lent.
    endLoans(hero), endLoans(horse);
    const Vec3 at = horse.it->motion().GetPos();
    const float yaw = horse.it->motion().GetRotation();
    horse.it->attachments().RemoveRefObject(hero.it);
    if (horse.twin) horse.twin->attachments().RemoveRefObject(hero.twin);
    // Only noted, because getting off already puts him there. Without these notes the replay would
    // use the place he had before he got on.
    hero.note("place", [=](auto& one) { one.motion().SetPosXYZ(at.x, at.y, at.z); });
    hero.note("turn", [=](auto& one) { one.motion().SetDirection(yaw); });
  }
  // What effects and stories do for a while.
  static void endLoans(Figure& one) {
    *one.next = nullptr;
    // LetGo and the empty shake answer the steps "led by a story" and "shaken". They are called
    // whether or not anything was lent, so endLoans can be used at any time and repeatedly.
    one.both([](auto& who) { who._GetInnerObject()->LetGo(), who.motion().SetShake({}); });
    // The list is emptied first, so nothing is given back twice. With a twin each hiding adds two
    // entries, and after two hidings there are four; only the first is read, and it goes to both
    // figures.
    if (const auto shown = std::exchange(one.shownLater, {}); !shown.empty())
      one.both([&](auto& who) { who.visibility().SetShow(*shown[0]); });
  }

  void tellSomething(Round& round, Figure& one) {
    // A whole number from 1 to 9, which each change scales as it needs. With 5 the order is 5, the
    // speed 2.5, the turn 50 degrees and the kind of shadow 5 % 3 = 2.
    const auto v = float(1 + round.below(9));
    const bool on = round.maybe(), poses = round.below(4) == 0;
    const auto color = round.oneOf<uint32_t>({0xFF0000, 0x00FF80, 0xFFFFFF});
    const auto clip = int32_t(1 + round.below(4)), suit = round.oneOf<int32_t>({0, kPuppet, kHorse});
    // The changes capture by value: they are kept in told and run again on the new figure long
    // after this call has returned. A reference to a local would dangle by then.
    const std::vector<std::pair<const char*, Change>> things{
        {"size", [=](auto& one) { one.motion().SetSize(v); }},
        {"height", [=](auto& one) { one.motion().SetHeightOffset(v); }},
        {"colour", [=](auto& one) { on ? one.look().SetColor(color) : one.look().ResetColor(); }},
        {"night",
         [=](auto& one) {
           on ? void(one.look().SetVecColorScale(0.5f, 0.5f, 0.5f, 1)) : one.look().UseDefaultColorScale();
         }},
        {"alpha", [=](auto& one) { one.look().ForceSetAlpha(on ? 0.5f : 1); }},
        {"flash", [=](auto& one) { one.look().SetSelfFlashLevel(on ? 0.5f : 0); }},
        {"grey", [=](auto& one) { one.look().SetGray(on); }},
        {"x-ray", [=](auto& one) { one.look().SetXRayView(on); }},
        {"outline", [=](auto& one) { one.SetCastOutline(on, {0, 1, 0, 1}, {0, 1, 0, 1}, 8); }},
        {"shadow", [=](auto& one) { one.look().setCastShadow(on); }},
        {"show", [=](auto& one) { one.visibility().SetShow(on); }},
        {"visible", [=](auto& one) { one.visibility().SetVisible(on); }},
        {"shield", [=](auto& one) { one.visibility().SetShield(on); }},
        {"layer",
         [=](auto& one) {
           // Off means the layer of the world he is in when the change runs, not of the one he was
           // in when it was drawn, as another step may send him to another camera.
           one.visibility().SetLayer(on ? eCullLayerDefine::eCL_UI
                                        : CullLayerDefine::World2Layer(one.visibility().worldType()));
         }},
        {"order", [=](auto& one) { one.visibility().SetSortingOrder(int32_t(v)); }},
        {"pick", [=](auto& one) { one.visibility().SetCanPick(on); }},
        {"collider", [=](auto& one) { one.visibility().SetNeedCollider(on); }},
        {"light", [=](auto& one) { one.look().SetHeadLightData({0, v, 0}, Color::white(), v, 1, on); }},
        {"property", [=](auto& one) { one.look().SetPropertyValue(propertyId("_Shine"), v); }},
        {"kind of shadow", [=](auto& one) { one.look().ForceSetShadowModel(int32_t(v) % 3); }},
        {"important", [=](auto& one) { one.visibility().setImportantDisplayObject(on); }},
        {"weight", [=](auto& one) { one.visibility().setPickWeight(int32_t(v)); }},
        {"suit", [=](auto& one) { one.equipment().ChangeEquipment_Engine(suit, ePart_body, false); }},
        {"head",
         [=](auto& one) {
           if (on)
             one.attachments().AttachByInfo(DisplayAttachInfo::NewEmpty_Engine(eHead, kShield, false, 0));
           else
             one.attachments().DetachObject_Engine(eHead, kShield, false);
         }},
        {"its colour",
         [=](auto& one) {
           on ? one.attachments().SetAttachObjectColor(eHead, "shield", v / 9, 0, 1)
              : one.attachments().ResetAttachObjectColor(eHead, "shield");
         }},
        {"its size", [=](auto& one) { one.attachments().SetScaleOffset(eHead, Vec3(v)); }},
        {"its place", [=](auto& one) { one.attachments().SetPositionOffset(eHead, Vec3(v)); }},
        {"its turn", [=](auto& one) { one.attachments().SetRotationOffset(eHead, {0, v * 10, 0}); }},
        {"its show", [=](auto& one) { one.attachments().SetAttachVisible(eHead, "shield", on); }},
        {"play",
         [=](auto& one) {
           one.animation().ReSetEvent(0);  // one that waits would have the last word
           // One time in four it is a held pose at a share of the clip, from 1/9 up to 1,
           // otherwise the clip is played.
           poses ? one.animation().SetAnimPercentByAnimId(clip, v / 9) : one.PlayAnim(clip, 0, true, 0);
         }},
        {"place",
         [=](auto& one) {
           // A way he is still on ends first, for a new goal as well as for being put somewhere.
           one.motion().StopMove();
           on ? one.MoveTo({v, 0, 4}, 6) : one.motion().SetPosXYZ(v, 0, 3);
         }},
        {"turn", [=](auto& one) { on ? one.motion().RotateByAngle(v * 10, 0.3f) : one.motion().SetDirection(v * 10); }},
        {"speed", [=](auto& one) { one.animation().SetAnimationRate(v / 2); }},
        {"speed of standing", [=](auto& one) { one.animation().SetAnimationRateByID(kStand, v / 2); }},
        {"speed of running", [=](auto& one) { one.animation().SetAnimationRateByID(kRun, v / 2); }},
    };
    const auto& [about, change] = round.oneOf(things);
    static const std::set<std::string> onFoot{"place", "turn", "speed", "speed of standing", "speed of running"};
    if (inSaddle(one) && onFoot.contains(about)) return;
    if (std::string_view(about) == "property" && !one.it->IsCreated()) return;  // until then the first one counts
    // What hangs on the head has a look of its own, as long as it hangs there.
    const bool hatted = !partsOf(*one.it, eHead).empty();
    // The shield is put on only if there is none and taken off only if there is one, and its own
    // looks are changed only while it hangs. With a shield there, on == hatted holds for another
    // "put on" and the step does nothing.
    if (std::string_view(about) == "head" ? on == hatted : std::string_view(about).starts_with("its ") && !hatted)
      return;
    // A new shield starts without the looks of the old one. Left in the list, these notes would
    // also come before "head" in the replay, when the new figure has nothing there yet.
    if (std::string_view(about) == "head") one.forget({"its colour", "its size", "its place", "its turn", "its show"});
    round.note((&one == &horse ? "horse's " : "") + std::string(about));
    // This has to come before tell(), or an arrival that is heard of within MoveTo would be wiped
    // out again.
    if (std::string_view(about) == "place") one.send(on);
    if (std::string_view(about) == "play") {
      // A pose or a looping clip goes on with another model, a clip that ends does not. Playing
      // also breaks off an event, so its end is no longer awaited.
      one.repeats = poses || AnimationCsv::IsLoop(clip) ? clip : 0, one.strike = -1;
      if (rides && &one == &horse && one.it->GetFeature(eFeatureType::eFT_AnimationEvent) &&
          hero.hasTree()) {  // who is with it goes back to the root, too
        // Noted and not told, since the horse's own change below already does this to its rider.
        hero.note("play", [](auto& who) { who.animation().ReSetEvent(0); });
        hero.repeats = 0, hero.strike = -1;
      }
    }
    one.tell(about, change);
  }

  // How often whoever waits for an event has heard of its end.
  std::map<int32_t, int> ends;
  void tellEvent(Round& round, Figure& one) {
    if (!one.hasTree()) return;
    const auto event = round.oneOf<int32_t>({kWalk, kSwing, kCombo, kHurt});
    // Nothing is ever erased from ends, so its size is a number not yet used, also across rounds.
    const auto id = int32_t(ends.size());
    ends[id] = 0;
    const auto pass = [=, this, heard = one.heard()](DisplayObjectVx& who, bool waits) {
      who.animation().ReSetEvent(0);
      who.animation().PassEvent(UseEventData::Take(
          {._nEvent = event,
           ._onAnimEnd =
               waits ? OnAEventEnd([=, this](const Value&, int32_t which) { ++ends[which], heard(); }) : OnAEventEnd(),
           ._exrn = id}));
    };
    // The id is part of the change, so the replay on the new figure counts under the same key.
    // That is why two ends are expected later.
    one.tell("play", [=](auto& who) { pass(who, true); });
    one.repeats = event == kWalk ? kRun : 0;
    one.strike = one.repeats ? -1 : id;
    if (rides && &one == &horse && hero.hasTree()) {
      // Without a listener: the new hero is told this while he isn't riding yet and gets an event
      // of his own. Its end would be a third one beside those of the two horses.
      hero.note("play", [=](auto& who) { pass(who, false); });
      hero.repeats = one.repeats;
      hero.strike = -1;
    }
  }

  void changeModel(Figure& one, int32_t row) {
    if (std::exchange(one.row, row) == row) return;
    // hasTree() reads the row that the display has now, so it must be asked before ChangeDisplayID
    // and again after it.
    const bool hadTree = one.hasTree();
    // These come from the new row or model from now on. All forgetting is done before the change,
    // because what he is told during it has to stay in the list.
    one.forget({"size", "height", "outline", "x-ray", "suit"});
    one.strike = -1;
    if (one.repeats == 0) one.forget({"play"});
    one.both([=](auto& who) { who.ChangeDisplayID(row); });  // whoever hears of it may tell him something
    if (hadTree != one.hasTree())                            // events are for those with a tree
      one.tell("play", [](auto& who) { who.PlayAnim(kRun, 0, true, 0); }), one.repeats = kRun;
  }

  void step(Round& round, Figure& one) {
    // Two steps in three change a single property. The rest are events, other models, riding,
    // loans and the passing of time.
    if (round.below(3) != 0) return tellSomething(round, one);
    const auto v = float(1 + round.below(9));
    round.step({
        {"a frame", [&] { run(); }},
        {"some frames", [&] { run(12); }},
        {"another model", [&] { changeModel(one, round.oneOf(kRows)); }},
        {"whoever hears of him tells him something",
         [&, later = std::make_shared<Round>(uint64_t(round.below(9999)), false)] {
           if (one.twin) return;  // they aren't heard of at once
           *one.next = [=, this, &one] {
             // It may run many steps later, so it draws from a Round of its own whose seed was
             // fixed beforehand. How long something loads then has no influence on the order of
             // the round's own draws. The figure is a member of the fixture, so the reference to
             // it still holds.
             later->maybe() ? tellSomething(*later, one) : changeModel(one, later->oneOf(kRows));
           };
         }},
        {"event", [&] { tellEvent(round, one); }},
        {"another camera",
         [&, world = round.oneOf<eWorldType>({eWorldType::eTrueWorld, eWorldType::eSmallPhotoWorld})] {
           if (hero.it->visibility().worldType() == world) return;
           // A new world brings its own layer, so one that was told before no longer counts. Both
           // figures change together, since a mount takes its rider along.
           for (Figure* each : {&hero, &horse}) each->forget({"layer"});
           for (Figure* each : {&hero, &horse})
             each->tell("camera", [=](auto& who) { who.visibility().setWorldType(world); });
         }},
        {"get on", [&] { getOn(); }},
        {"get off", [&] { getOff(); }},
        {"turn in the saddle",
         [&] {
           // While one of them loads there may be no seat to turn in. The angle is remembered only
           // if it was really applied.
           if (rides && hero.it->node() && hero.it->node()->transform().parent())
             hero.both([&](auto& who) { who.motion().SetEuler(0, turnInSaddle = v * 10, 0); });
         }},
        {"category", [&] { RenderObjectVisiableMask::s_ROVMask ^= kCategory; }},
        {"the crowd", [&] { EngineQualitySet::s_MaxShowComplexObjectNums = round.maybe() ? kMany : 0; }},
        {"hidden by an effect",
         [&] { one.both([&](auto& who) { one.shownLater.push_back(who.visibility().ShowMeanwhile(false)); }); }},
        {"shaken", [&] { one.both([=](auto& who) { who.motion().SetShake({v, 0, 1}); }); }},
        {"led by a story", [&] { one.both([=](auto& who) { who._GetInnerObject()->Lead({{v, 9, 9}, {0, v, 0}}); }); }},
        {"let go", [&] { endLoans(one); }},
    });
  }

  // Nothing of him or his twin loads.
  static bool isThere(const Figure& one) {
    bool there = true;
    one.both([&](auto& who) {
      // A part, a suit or a clip that is still loading may come to the old and the new figure in
      // different frames, so the test asks for equal pictures at once only if this holds.
      there = there && who.IsCreated() && who.template feature<AttachFeature>().IsAllAttached() &&
              who.equipment().GetLoadingEquipRes().value_or(std::vector<int32_t>()).empty();
      for (const int32_t clip : {kStand, kRun, kStrike, kFall})
        there =
            there && (who.GetAnimationObject()->QuestAnimationByAnimID(clip) || who.DisplayConfig()._uResID == kShield);
    });
    return there;
  }

  // All that can be seen, or found out by a tap, goes into one text, so a failed comparison shows
  // at once what differs. Numbers pass through rounded().
  static std::string looksOf(DisplayObjectVx& who) {
    std::ostringstream out;
    if (!who.node()) return "nothing";
    const Transform& node = who.node()->transform();
    out << "at" << rounded(node.position()) << ", looks" << rounded(node.forward()) << ", size"
        << rounded(node.localScale());
    // The order of children depends on when each part came, and that doesn't count. Sorting
    // removes it, while two equal parts still count as two.
    std::multiset<std::string> drawn;
    for (const Renderer* one : who.node()->getAllInChildren<Renderer>()) {
      if (!one->enabled() || !one->object().activeInHierarchy()) continue;
      std::ostringstream part;
      const Material& look = *one->sharedMaterial();
      const Transform& place = one->transform();
      part << "\n  " << one->object().name() << " at" << rounded(place.position()) << ", looks"
           << rounded(place.forward()) << ", size" << rounded(place.worldScale()) << ", ";
      part << look.shader().name() << (one->grey ? ", grey" : "") << ", coloured" << rounded(Vec4(look.color())) << " "
           << look.color().a << ", white " << look.getFloat("_FlashCol") << ", shine " << look.getFloat("_Shine")
           << ", layer " << one->object().layer() << ", order " << one->sortingOrder;
      drawn.insert(part.str());
    }
    for (const std::string& one : drawn) out << one;
    for (const SceneLightInfo* light : who.node()->getAllInChildren<SceneLightInfo>())
      out << "\n  a light at" << rounded(light->transform().position()) << " " << light->LightRange;
    if (const SceneObject* point = who._GetBoneObject(eEffect2))
      out << "\n  point" << rounded(point->transform().position());
    out << "\n  plays " << who.animation().GetCurAnim();
    if (!who.m_bBindDisplay)
      out << " at " << who.animation().GetAnimationRate();  // riders begin as fast as their mount
    const auto* player = who.node()->get<Animation>();
    out << (player && player->isPlaying() ? "" : " no more");
    if (const AnimationEventLeaf* leaf = who.animation().GetCurAniEventLeaf()) out << " for event " << leaf->m_nNodeID;
    // From 9 in front of his place on the map and 1 above it, straight along z. For somebody at
    // (3, 0, 5) it starts at (3, 1, -4).
    const Ray ray(who.motion().GetMapPos() + Vec3(0, 1, -9), {0, 0, 1});
    const bool tapped = who.visibility().GetDisPlayVisible() && who.visibility().IsPick(ray);
    out << (tapped ? ", tapped" : "") << ", weighs " << who.visibility().PickWeight();
    const auto& shadow = who.feature<ShadowFeature>();
    if (who.visibility().GetDisPlayVisible())
      out << (!shadow.Actived() ? ", no shadow" : shadow.IsSoftShadow() ? ", a shadow" : ", a blob");
    return out.str();
  }
};

TEST_F(FreshFigures, AreLikeNewOnesWithTheLastOfEach) {
  forRounds(24, [&](Round& round) {
    // The first ones leave their models to the second.
    for (int32_t lives = 1 + round.below(2); lives > 0; --lives) {
      hero = begin(round), horse = begin(round), rides = false;
      // Between 2 and 17 steps, each for one of the two.
      for (int32_t left = 2 + round.below(16); left > 0; --left) step(round, round.maybe() ? hero : horse);
      if (lives == 1) break;
      round.note("end");
      // A rider can't be removed while he hangs on his mount, so he gets off first.
      if (rides) getOff();
      remove(*hero.it), remove(*horse.it);
    }
    // Loans are not in told, so the new figures couldn't have them.
    endLoans(hero), endLoans(horse);
    EngineQualitySet::s_MaxShowComplexObjectNums = kMany;
    // Kept to be set again once the new ones are mounted, so that a hidden category is compared as
    // well.
    const uint32_t mask = std::exchange(RenderObjectVisiableMask::s_ROVMask, 0);  // nobody gets on unseen
    ASSERT_TRUE(runUntil([&] { return hero.it->IsCreated() && horse.it->IsCreated(); }));

    objects.OnLowMemoryCallback();  // so that the new ones' models are new, too
    // Nor does it count who was there first.
    DisplayObjectVx &newHorse = request(horse.row), &newHero = request(hero.row);
    ASSERT_TRUE(runUntil([&] { return newHero.IsCreated() && newHorse.IsCreated(); }));
    run(3);
    // Both lists are replayed before the new hero mounts, because his place and turn are those of
    // somebody on foot.
    for (const auto& [about, change] : hero.told) change(newHero);
    for (const auto& [about, change] : horse.told) change(newHorse);
    if (rides) newHorse.attachments().AddRefObject(&newHero, eRide_link, false);
    ObjectSingleton::s_bUseShieldStrategy = false;  // from now on nobody is one too many
    objects.displays().Each([](DisplayObjectVx& one) { one.visibility().SetShieldForCrowd(false); });
    run(10);
    // Only after some frames in the saddle, as his turn there is relative to the mount.
    if (rides) newHero.motion().SetEuler(0, turnInSaddle, 0);
    RenderObjectVisiableMask::s_ROVMask = mask;
    run();
    const auto both = [](DisplayObjectVx& one, DisplayObjectVx& other) {
      return looksOf(one) + "\nhorse " + looksOf(other);
    };
    const auto compare = [&](const char* when) {
      // Clips and effects need time to fall into step, so up to 200 frames may pass. The ASSERT
      // then prints both texts if they never met.
      for (int left = 200; left > 0 && both(*hero.it, *horse.it) != both(newHero, newHorse); --left) run();
      ASSERT_EQ(both(*hero.it, *horse.it), both(newHero, newHorse))
          << when << ", rows " << hero.row << " " << horse.row;
    };
    compare("as they are");
    const auto endsAreTold = [&] {
      for (const Figure* one : {&hero, &horse}) {
        if (one->onHisWay) EXPECT_TRUE(runUntil([&] { return *one->arrivals == 1; }));
        if (one->strike < 0) continue;
        // The result of the wait is ignored on purpose, since the check below reports the count.
        // It fails for a missing end as well as for a third one.
        runUntil([&] { return ends[one->strike] >= 2; });
        EXPECT_EQ(ends[one->strike], 2) << "he and the new one";
      }
    };
    endsAreTold();
    // From now on the same is done to both, and from the next picture on they look alike.
    run(130);  // all strikes are over
    hero.twin = &newHero, horse.twin = &newHorse;
    const auto nothingLoads = [&] { return isThere(hero) && isThere(horse); };
    for (int32_t left = round.below(6); left > 0; --left) {
      for (int frames = 200; frames > 0 && !nothingLoads(); --frames) run();
      step(round, round.maybe() ? hero : horse);
      // Asked before the next frame: if the step itself made something load, the two may differ
      // for a while and compare() waits for them. Otherwise a single frame has to do.
      const bool now = nothingLoads();
      run();
      if (now)
        ASSERT_EQ(both(*hero.it, *horse.it), both(newHero, newHorse)) << "in the next picture";
      else
        compare("with what they got");
    }
    endsAreTold();
    // The category and the three switches below are lifted together. Hidden figures say little in
    // looksOf, so a difference that was hidden until now shows here.
    RenderObjectVisiableMask::s_ROVMask = 0;
    for (DisplayObjectVx* one : {hero.it, horse.it, &newHero, &newHorse}) {
      one->visibility().SetShow(true);
      one->visibility().SetVisible(true);
      one->visibility().SetShield(false);
    }
    compare("all shown");

    if (rides) getOff(), newHorse.attachments().RemoveRefObject(&newHero);
    for (DisplayObjectVx* one : {hero.it, horse.it, &newHero, &newHorse}) remove(*one);
    objects.OnLowMemoryCallback();
    ObjectSingleton::s_bUseShieldStrategy = true;
  });
}

}  // namespace
}  // namespace client
