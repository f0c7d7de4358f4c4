// Figures of the 2D games at random: whatever was done to them, they look, stand, play and are tapped like new ones
// that were told only the last of each.
#include <set>

#include "objects/features/AttachFeature.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/gfx/skeleton2d/skeleton.h"
#include "tests/objects/flat/flat_world.h"
#include "tests/rounds.h"

namespace client {
namespace {

using enum eBoneName;
using Change = std::function<void(DisplayObjectVx&)>;

// Shakes a hero and a carrier with random changes and then compares them with two new figures that
// get only the last change of each kind. Each change is applied to the old figure at once and
// noted under its name, and the notes are replayed on the new one when it has loaded. Riding and
// the model aren't notes but state of the round, so they are carried over apart. Both pairs are
// compared as text, which shows at once what differs.
template <class World>
class FreshFlat : public World {
 protected:
  struct Figure {
    int32_t row = 0;
    DisplayObjectVx* it = nullptr;
    std::vector<std::pair<std::string, Change>> told = {};  // the last of each, in this order

    // Drops the changes that ended with something else, so that the new figure isn't told of them.
    void forget(const std::set<std::string>& ended) {
      std::erase_if(told, [&](const auto& one) { return ended.contains(one.first); });
    }
    // A change told again moves to the end: place, turn, place leaves turn, place. The replay thus
    // follows the order in which the last ones were made.
    void note(const std::string& about, const Change& change) {
      forget({about});
      told.emplace_back(about, change);
    }
  };

  // Doesn't wait for the figure to load, so changes may also meet one that is still on its way.
  DisplayObjectVx& request(int32_t row) {
    return World::display(World::addDisplay({}, [&](DisplayObjectInfo& info) { info._displayID = row; }));
  }

  // Describes what a player could notice as text, with rounded numbers so that tiny differences
  // don't count. A figure that has no node yet is "nothing".
  static std::string looksOf(DisplayObjectVx& who) {
    std::ostringstream out;
    if (!who.node()) return "nothing";
    const Transform& node = who.node()->transform();
    out << "at" << rounded(node.position()) << ", turned" << rounded(node.localEuler()) << ", size"
        << rounded(node.localScale());
    if (const auto* group = who.node()->get<SortingGroup>(); group && group->enabled())
      out << ", order " << group->sortingOrder;
    // Sorted, so the order of the children doesn't matter, but two parts that look alike still
    // count as two.
    std::multiset<std::string> drawn;
    for (const Renderer* one : who.node()->getAllInChildren<Renderer>()) {
      // Parts that can't be seen are left out, so an old figure may keep switched-off remains that
      // a new one never had.
      if (!one->enabled() || !one->object().activeInHierarchy()) continue;
      std::ostringstream part;
      const Material& look = *one->sharedMaterial();
      part << "\n  " << one->object().name() << (look.shader().name().ends_with("outline") ? " outlined" : "")
           << ", order " << one->sortingOrder << " at" << rounded(one->transform().position()) << ", coloured"
           << rounded(Vec4(look.color())) << " " << look.color().a;
      if (const auto* sprite = dynamic_cast<const SpriteRenderer*>(one)) part << (sprite->flipX ? ", mirrored" : "");
      if (const auto* frames = one->object().template get<Animator>())
        part << ", frames " << frames->now().state << " at " << frames->speed;
      if (const auto* bones = one->object().template get<SkeletonAnimation>(); bones && bones->current())
        part << ", bones " << bones->current()->animation << " at " << bones->current()->timeScale;
      drawn.insert(part.str());
    }
    for (const std::string& one : drawn) out << one;
    out << "\n  plays " << who.animation().GetCurAnim();
    // The ray starts 9 units before the figure's place and runs along z: for a figure at (3, 2, 0)
    // it starts at (3, 2, -9). A tap counts only while the figure is visible.
    const Ray ray(who.motion().GetMapPos() + Vec3(0, 0, -9), {0, 0, 1});
    if (who.visibility().GetDisPlayVisible() && who.visibility().IsPick(ray)) out << ", tapped";
    return out.str();
  }

  // The world is built before this member, so the game type is already that of the world.
  const eBoneName m_bone = GlobalConfig::s_GameType == 0 ? eBack : eBody;  // which doesn't bob

  void shake(const std::function<std::vector<std::pair<const char*, Change>>(float)>& more) {
    forRounds(60, [&](Round& round) {
      Figure hero, carrier;
      for (Figure* one : {&hero, &carrier}) {
        one->row = round.oneOf<int32_t>({World::kHero, World::kSecond});
        one->it = &request(one->row);
      }
      round.note("rows " + toText(hero.row) + " " + toText(carrier.row));
      bool rides = false;
      bool hasSat = false;  // on another model
      // True only once the hero really hangs on the carrier. While either is loading he may ride
      // by request and still have no parent.
      const auto sits = [&] { return rides && hero.it->node() && hero.it->node()->transform().parent(); };
      const auto stand = [](Figure& one) {
        one.it->PlayAnim(World::kStand, 0, true, 0);
        one.note("play", [](auto& who) { who.PlayAnim(World::kStand, 0, true, 0); });
      };
      // The hero stays where his carrier is, so the carrier's place and angle become his notes.
      // They are copied now, as the carrier may move on later.
      const auto getOff = [&] {
        if (!rides) return;
        // Must come before rides is cleared, since sits() reads it. The flag remembers a seat
        // taken before a change of model and is used up here.
        const bool sat = std::exchange(hasSat, false) || sits();
        rides = false;
        hero.it->DetachFrom(0);
        const Vec3 at = carrier.it->motion().GetMapPos();
        const float angle = carrier.it->motion().GetRotation();
        hero.note("place", [=](auto& one) { one.SetPos(at.x, at.y); });
        if (sat) stand(hero);  // or he would go on as his carrier
        hero.note("turn", [=](auto& one) { one.motion().SetDirection(angle); });
      };
      const auto tell = [&] {
        Figure& one = round.maybe() ? hero : carrier;
        const auto v = float(1 + round.below(9));
        const bool on = round.maybe();
        const eBoneName bone = m_bone;
        // The changes are kept and replayed after this call has ended, so they capture by value.
        // That is also why the bone is copied into a local.
        std::vector<std::pair<const char*, Change>> things{
            {"place",
             [=](auto& who) {
               // Ends a walk that is under way, which would otherwise carry the figure away from
               // the place set here.
               who.motion().StopMove();
               on ? who.MoveTo({v, 1, 0}, 9) : who.SetPos(v, 2);
             }},
            {"turn", [=](auto& who) { who.motion().SetDirection(v * 45); }},
            {"play", [=](auto& who) { who.PlayAnim(on ? World::kRun : World::kStand, 0, true, 0); }},
            {"speed", [=](auto& who) { who.animation().SetAnimationRate(v / 2); }},
            {"colour", [=](auto& who) { on ? who.look().SetColor(0xFF0000) : who.look().ResetColor(); }},
            {"alpha", [=](auto& who) { who.look().ForceSetAlpha(on ? 0.5f : 1); }},
            {"outline", [=](auto& who) { who.SetCastOutline(on, {0, 1, 0, 1}, {0, 1, 0, 1}, 2); }},
            {"show", [=](auto& who) { who.visibility().SetShow(on); }},
            {"visible", [=](auto& who) { who.visibility().SetVisible(on); }},
            {"order", [=](auto& who) { who.visibility().SetSortingOrder(int32_t(v)); }},
            {"back",
             [=](auto& who) {
               if (on)
                 who.attachments().AttachByInfo(DisplayAttachInfo::NewEmpty_Engine(bone, World::kOther, false, 0));
               else
                 who.attachments().DetachObject_Engine(bone, World::kOther, false);
             }},
        };
        // Two entries may share a name. They then replace each other in the notes, as both set the
        // same thing.
        for (const auto& thing : more(v)) things.push_back(thing);
        const auto& [about, change] = round.oneOf(things);
        static const std::set<std::string_view> onFoot{"place", "turn", "play", "speed", "order"};
        // A rider takes these from his carrier. They are skipped without a note, or the new hero
        // would be told something the old one never was.
        if (rides && &one == &hero && onFoot.contains(about)) return;
        // Balls take their leader's animation only as they join it, and marbles only stand.
        if ((rides || one.row == World::kSecond) && GlobalConfig::s_GameType != 0 && std::string_view(about) == "play")
          return;
        round.note((&one == &carrier ? "carrier's " : "") + std::string(about));
        change(*one.it);
        one.note(about, change);
      };
      const auto changeModel = [&](Figure& one) {
        // Asked before the change, because the new model may not be seated at once. It matters for
        // either figure, as the hero may lose his seat with his carrier's model too.
        hasSat |= sits();
        one.row = one.row == World::kHero ? World::kSecond : World::kHero;
        one.it->ChangeDisplayID(one.row);
        // Size and outline don't outlast a change of model, so the new figure must not get them.
        // The other notes do.
        one.forget({"size", "outline"});
        if (GlobalConfig::s_GameType != 0) stand(one);  // each ball has animations of its own
      };
      for (int32_t left = 2 + round.below(14); left > 0; --left)
        round.step({{"", tell},
                    {"", tell},
                    {"", tell},
                    {"", tell},
                    {"a frame", [&] { World::run(); }},
                    {"some frames", [&] { World::run(20); }},
                    {"get on",
                     [&] {
                       // A second request while riding does nothing. Getting on isn't noted; the
                       // flag alone makes the new pair ride at the end.
                       if (std::exchange(rides, true)) return;
                       hero.it->motion().StopMove();
                       hero.it->attachments().AttachTo(*carrier.it, m_bone, false);
                     }},
                    {"get off", getOff},
                    {"another model", [&] { changeModel(round.maybe() ? hero : carrier); }}});

      const auto there = [&](DisplayObjectVx& a, DisplayObjectVx& b) {
        return World::runUntil([&] { return a.IsCreated() && b.IsCreated(); });
      };
      ASSERT_TRUE(there(*hero.it, *carrier.it));
      World::objects.OnLowMemoryCallback();  // so that the new ones' models are new, too
      DisplayObjectVx &newHero = request(hero.row), &newCarrier = request(carrier.row);
      ASSERT_TRUE(there(newHero, newCarrier));
      // The new figures are told everything when they are ready, whereas the old ones may have
      // heard it while loading. Both ways must lead to the same looks.
      World::run(3);
      for (const auto& [about, change] : hero.told) change(newHero);
      for (const auto& [about, change] : carrier.told) change(newCarrier);
      // Comes after the replay, so that the carrier's place and animation win over those the hero
      // had before he got on.
      if (rides) newHero.attachments().AttachTo(newCarrier, m_bone, false);
      // Walks and growths need time to arrive. The result is dropped, because the comparisons
      // below fail with both texts if the looks never meet.
      World::runUntil(
          [&] { return looksOf(*hero.it) == looksOf(newHero) && looksOf(*carrier.it) == looksOf(newCarrier); });
      EXPECT_EQ(looksOf(*hero.it), looksOf(newHero)) << "hero";
      EXPECT_EQ(looksOf(*carrier.it), looksOf(newCarrier)) << "carrier";

      // The next round starts without figures, and the two frames let these end.
      for (DisplayObjectVx* one : {hero.it, carrier.it, &newHero, &newCarrier})
        World::objects.DeleteDisplayObject(one->GetDisplayHandle());
      World::run(2);
    });
  }
};

using FreshSprites = FreshFlat<Sprites>;
TEST_F(FreshSprites, AreLikeNewOnesWithTheLastOfEach) {
  shake([](float v) {
    return std::vector<std::pair<const char*, Change>>{{"size", [=](auto& one) { one.motion().SetSize(v); }}};
  });
}

using FreshBalls = FreshFlat<Balls>;
// Balls have changes of their own, which need the derived type. The wrapper casts when the change
// runs, and a figure of another type would throw there.
TEST_F(FreshBalls, AreLikeNewOnesWithTheLastOfEach) {
  const auto ball = [](const std::function<void(DisplayObjectPelq&)>& change) -> Change {
    return [change](DisplayObjectVx& one) { change(dynamic_cast<DisplayObjectPelq&>(one)); };
  };
  shake([&](float v) {
    return std::vector<std::pair<const char*, Change>>{
        // A growth that is on its way would have the last word.
        {"diameter", ball([=](auto& one) { one.SetAbsoluteSizeTo(v, v, v, 0), one.SetAbsoluteSize(v, v, v); })},
        {"diameter", ball([=](auto& one) { one.SetAbsoluteSizeTo(v, v, v, 0.3f); })},
        {"view", ball([=](auto& one) { one.SetViewSize(v, 1), one.SetViewEnable(v > 4); })},
        {"warp", ball([=](auto& one) { one.SetWarpParams({0, 1}, v, 0), one.ChangeWarpState(v > 4); })},
    };
  });
}

}  // namespace
}  // namespace client
