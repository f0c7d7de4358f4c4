// Effects at random: afterwards nothing of them is left, and the figures are as if there had been none.
#include <sstream>

#include "core/config/EngineQualitySet.h"
#include "objects/features/AttachFeature.h"
#include "render/post/PostEffect.h"
#include "render/post/PostEffectSingleton.h"
#include "tests/effects/combines/effect_world.h"
#include "tests/rounds.h"

namespace client {
namespace {

// Plays random effects on two figures while scripts move, hide, colour, mount and replace them,
// and then looks for traces. Each figure has a double that gets the same script changes but no
// effect, so a difference between the two comes from an effect. `kinds` tells what may be expected
// of an element, and a `Play` record counts the callbacks of one effect. When the last effect has
// ended, a round checks these counts, then the objects, sounds and camera, and at last compares
// the texts that `looksOf` makes of a figure and its double.
class FreshEffects : public EffectWorld {
 protected:
  static constexpr int32_t kGiant = 8;

  FreshEffects() {
    // Has to come before the hero's row is copied below: the copy takes over the number of the
    // animation tree that this sets.
    teachSkill();
    const auto giant = std::make_shared<DISPLAYCONFIG>(*DisplayConfigCsv::Table()->GetDisplayCSV(kHero));
    giant->_uID = kGiant;
    giant->_fSize = 2;
    tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(giant);
    managers.RegSingleton(&post);
    post.InitSingleton();
    // The offset of 1.5 given here is the one that `blur` counts on after a script has added the
    // post effect and before it sets a value.
    fillTable(*tables.GetOrCreateCsv(eAllCSV::ePostEffect), "int,string,string,string",
              {"7,,,float^offset^1.5&float^depth^5"});
  }
  ~FreshEffects() override { managers.UnRegSingleton(&post); }
  PostEffectSingleton post;

  struct Kind {
    // The text that follows "_eType": in the element. It starts with the name of the type and may
    // go on with further fields.
    const char* element;
    bool moves = false;  // whom it acts on
    bool lasts = true;   // as long as it is to, and so tells the hit in it
    // The figure is not itself again afterwards, so the round replaces both figures and their
    // doubles before it compares them.
    bool kills = false;
  };
  // Flights, blows and charges have `lasts` off: they may arrive, and so end, before the frame of
  // the hit has come.
  const std::vector<Kind> kinds{
      {R"("eAttachBone", "_sResName": "sparks")"},
      {R"("eAttachPos", "_sResName": "sparks", "Offset": [[0, 0, 0, 0], [1, 0, 4, 0]])"},
      {R"("eFollowObject", "_sResName": "sparks")"},
      {R"("eSpiral", "_sResName": "sparks")"},
      {R"("eWeaponRot", "_sResName": "sparks")"},
      {R"("eRandomFly", "_sResName": "sparks")", false, false},
      {R"("eFly", "_sResName": "sparks", "_fSpeed": 20)", false, false},
      {R"("eLinerFly3D", "_sResName": "sparks", "_fSpeed": 20, "_delayDestory": 0.2)", false, false},
      {R"("eSplineFly", "_sResName": "sparks", "_fSpeed": 20)", false, false},
      {R"("eSplineFly3D", "_sResName": "sparks", "_fSpeed": 20)", false, false},
      {R"("eSpecialFly", "_sResName": "sparks")", false, false},
      {R"("eFlyVarySpeed", "_sResName": "sparks", "Offset": [[0, 2, 0, 0], [1, 30, 0, 0]])", false, false},
      {R"("eLinkObject", "_sResName": "link")"},
      {R"("eLightingBolt", "_sResName": "lightning")"},
      {R"("eSound", "_sResName": "whoosh", "_bIs3DSound": false)"},
      {R"("eSound", "_sResName": "whoosh", "_eSoundType": "eLink2Obj")"},
      {R"("eSound", "_sResName": "whoosh")"},
      {R"("eCameraEffect")"},
      {R"("ePostSprite", "_sResName": "sparks")"},
      {R"("eSlowMotion")"},
      {R"("ePostEffect", "_ePostEffectType": "eDepthOfField", "Offset": [[0, 1, 1, 0], [0.3, 3, 9, 0]])"},

      {R"("eAniamtion", "_uAnim": 3)"},
      {R"("eColorEx", "_lightValue": 0.7)"},
      {R"("eAfterImage")"},
      {R"("eHide")"},
      {R"("eHide", "_bShow": true)"},
      {R"("eObjectScale", "_fTargetScale": 2, "_fInScaleTime": 0.1, "_fOutScaleTime": 0.1)"},
      {R"("eAttackedShake", "_fShakeTime": 0.3)", false, false},
      {R"("eObjectRotate")", true},
      {R"("eMove", "_vMoveDir": [0, 0, 1], "_fStartSpeed": 4)", true},
      {R"("eKnockBack")", true, false},
      {R"("eCharge")", true, false},
      {R"("eTeleport")", true},
      {R"("eTeleport", "_eTeleportTarType": "eLink2Obj")", true},
      {R"("eDisplayDead")", true, true, true},
  };

  // What a player sees and hears of it.
  static std::string looksOf(DisplayObjectVx& who) {
    std::ostringstream out;
    const Transform& node = who.node()->transform();
    // The search also has to find a body that is switched off, since a hidden figure is described
    // like the others and the result is used without a test for null.
    const Renderer& body = *who.node()->getInChildren<SkinnedMeshRenderer>(true);
    const Material& cloth = *body.sharedMaterial();
    out << "at" << rounded(node.position()) << ", looks" << rounded(node.forward()) << ", size"
        << rounded(node.localScale()) << ", ";
    out << (body.enabled() && body.object().activeInHierarchy() ? "seen" : "hidden");
    out << ", flash " << cloth.getFloat("_FlashCol") << ", alpha " << cloth.getColor("_Color").a << ", plays "
        << who.animation().GetCurAnim() << " at " << who.animation().GetAnimationRate();
    out << (who.look().CastShadow() ? ", has a shadow" : "") << (who.look().afterImageEnable() ? ", echoes" : "");
    // A part that an effect hung on a bone and left there shows up here as a difference from the
    // double.
    who.feature<AttachFeature>().ForeachObject([&](const AttachInfo& part) { out << ", wears " << part.m_uResId; });
    return out.str();
  }
};

TEST_F(FreshEffects, LeaveNothingBehind) {
  // The limit is static and rounds change it, so it is kept here and set back after the last
  // round.
  const int32_t most = EngineQualitySet::s_MaxTheSameTimeElementCombineNums;
  forRounds(60, [&](Round& round) {
    // Each has a double who takes no part.
    uint32_t handles[] = {addDisplay({1, 2}), addDisplay({9, 2}), addDisplay({1, 2}), addDisplay({9, 2})};
    runUntilDisplaysAreThere();
    objects.picking().SetMVPObject(handles[0]);
    objects.picking().SetCameraFollow(false);
    // About one round in four allows a single effect at a time instead of 40. `play` expects a
    // handle other than 0 all the same.
    EngineQualitySet::s_MaxTheSameTimeElementCombineNums = round.below(4) ? 40 : 1;

    struct Play {
      uint32_t handle = 0;
      bool repeats = false, deleted = false, alone = false;  // alone: somebody whom it needs isn't there
      int32_t ends = 0;
      std::map<int32_t, int32_t> tracks, frames, hits;
      std::vector<bool> lasting, arrives;  // of its elements: whether the hit's frame is sure to come; a hit at its end
    };
    std::vector<std::shared_ptr<Play>> plays;
    // These three collect over the round what has to be evened out before figures and doubles can
    // be compared.
    bool moved = false, killed = false, dropped = false;

    // Else the figures stay as they are.
    const auto stop = [&](Play& one, bool toTargetState) {
      // The handle is 0 until EffectWorld::play has returned, so a callback that comes earlier
      // stops nothing. One that has ended is left alone as well, unless it repeats.
      if (one.deleted || one.handle == 0 || (one.ends > 0 && !one.repeats)) return;
      // Set before the call: a callback that comes out of the deletion may ask for the same stop
      // again and then has to find it done.
      one.deleted = true;
      dropped |= !toTargetState;
      effects._DeleteElementCombine(one.handle, toTargetState);
    };
    const auto play = [&] {
      // The record is in the list before the effect starts, so `other` below may turn out to be
      // this very effect.
      const auto one = plays.emplace_back(std::make_shared<Play>());
      std::string elements;
      one->repeats = round.below(8) == 0;
      for (int32_t left = 1 + round.below(3); left > 0; --left) {
        const Kind& kind = round.oneOf(kinds);
        // With begin 4 and 10 frames the hit falls on a frame from 5 to 14, so it comes after the
        // beginning and not after the end.
        const int32_t begin = round.below(10), frames = 3 + round.below(20), hit = begin + 1 + round.below(frames);
        // Only a later element can wait, because the parent it names is number 1, the first in the
        // list.
        const bool bound = round.maybe(), waits = !elements.empty() && round.below(4) == 0;
        moved |= kind.moves;
        killed |= kind.kills;
        one->lasting.push_back(kind.lasts && !waits);
        if (!elements.empty()) elements += ", ";
        // Times are given in seconds at 30 frames each, so begin 6 becomes 0.2, while the hit
        // stays a frame number.
        elements += "{\"_fBeingTime\": " + toText(float(begin) / 30) +
                    ", \"_fEndTime\": " + toText(float(begin + frames) / 30) + ", \"_nBeAttackTime\": " + toText(hit) +
                    (bound ? "" : ", \"_bPosBindSource\": false") + (waits ? ", \"_nParentIndex\": 1" : "") +
                    ", \"_eType\": " + kind.element + "}";
      }
      const int32_t id =
          define(elements, std::string("\"_creatNumWeight\": 1, ") + (one->repeats ? "\"_bRepeat\": true, " : ""));
      // Read from the packed data: an element without a valid end time ends by arriving, and from
      // such a one a hit is expected.
      for (const auto& element : effects.GetElementCombineData(id)->_listElement)
        one->arrives.push_back(element->EndTimeIsInvalid());
      ElementCombineLocation& wish = request(id);
      wish._uHandleSrc = handles[round.below(2)];
      // About one in five has no destination. Its elements may then have nobody to act on, so
      // `alone` drops the demand that the hit's frame is told.
      wish._uHandleDest = round.below(5) ? handles[round.below(2)] : 0;
      one->alone = !wish._uHandleDest;
      wish._fElementUpdateScaleFactor = round.oneOf<float>({0.5f, 1, 1, 2});
      if (round.below(4) == 0) wish._fReduceBlankTime = 0.05f;
      wish._bPreload = round.maybe();
      wish._ElementCombineEnd = [one](auto&) { ++one->ends; };
      // Who hears of an end may stop another effect, or this one.
      const auto other = round.below(6) == 0 ? round.oneOf(plays) : nullptr;
      wish._ElementItemTrackEnd = [=, &stop](int32_t index, auto&, auto) {
        ++one->tracks[index];
        if (other) stop(*other, true);
      };
      // The count is at least 1 after the increment, so as an answer it means true.
      wish._ElementConfigTimeHitTarget = [one](auto, auto&, int32_t index, auto) { return ++one->frames[index]; };
      wish._ElementHitTarget = [one](auto, auto&, int32_t index, auto) { return ++one->hits[index]; };
      round.note(elements + " speed " + toText(wish._fElementUpdateScaleFactor) + " by " +
                 toText(int32_t(wish._uHandleSrc == handles[1])) + " at " +
                 toText(wish._uHandleDest ? int32_t(wish._uHandleDest == handles[1]) : -1));
      one->handle = EffectWorld::play(wish);
      ASSERT_NE(one->handle, 0u);
    };
    const auto anyPlay = [&](const std::function<void(Play&)>& act) {
      if (plays.empty()) return;
      Play& one = *round.oneOf(plays);
      if (one.repeats || one.ends == 0) act(one);
    };
    const auto both = [&](const std::function<void(DisplayObjectVx&)>& change) {
      const int32_t who = round.below(2);
      // The places in `handles` are hero, foe, hero's double, foe's double. With `who` at 1 the
      // change goes to 1 and 3.
      for (const uint32_t handle : {handles[who], handles[who + 2]}) change(display(handle));
    };
    const auto ride = [&](auto act) {
      for (const int i : {0, 2}) act(display(handles[i]), display(handles[i + 1]));
    };
    const auto getOff = [&] { ride([&](auto& hero, auto& foe) { hero.DetachFrom(foe.GetDisplayHandle()); }); };
    // One number serves the script steps of the whole round, scaled to their ranges: 6 gives a
    // flash of 0.6, a turn to 60 and an animation rate of 1.2.
    const float value = float(1 + round.below(9));
    const auto dies = [&](int32_t who) {
      getOff();
      // Effects that still run lose a figure here, so from now on the frame of their hits is no
      // longer demanded.
      for (const auto& one : plays) one->alone |= one->ends == 0;
      for (uint32_t* handle : {&handles[who], &handles[who + 2]}) {
        objects.DeleteDisplayObject(*handle);
        *handle = addDisplay({value, 2});
      }
    };
    using enum ePostEffectType;
    std::optional<float> blur;  // which a script has opened
    // Two to fifteen steps. "play" stands twice in the list to be drawn twice as often as any
    // other step.
    for (int32_t left = 2 + round.below(14); left > 0; --left)
      round.step({
          {"play", play},
          {"play", play},
          {"stop", [&] { anyPlay([&](Play& one) { stop(one, round.below(4) != 0); }); }},
          {"hide the effect",
           [&] { anyPlay([&](Play& one) { effects.SetElementVisible(one.handle, round.maybe()); }); }},
          {"a frame", [&] { run(); }},
          {"some frames", [&] { run(8); }},
          {"a long frame", [&] { setManualStep(0.3), run(), setManualStep(1 / 60.); }},
          {"place", [&] { both([&](auto& one) { one.motion().SetPosXYZ(value, 0, 3); }); }},
          {"turn", [&] { both([&](auto& one) { one.motion().SetDirection(value * 10); }); }},
          {"size", [&] { both([&](auto& one) { one.motion().SetSize(value); }); }},
          {"hide", [&] { both([&](auto& one) { one.visibility().SetShow(false); }); }},
          {"show", [&] { both([&](auto& one) { one.visibility().SetShow(true); }); }},
          {"glow", [&] { both([&](auto& one) { one.look().SetSelfFlashLevel(value / 10); }); }},
          {"fade", [&] { both([&](auto& one) { one.look().ForceSetAlpha(value / 9); }); }},
          {"trail", [&] { both([&](auto& one) { one.look().setAfterImageEnable(value > 5); }); }},
          {"shadow", [&] { both([&](auto& one) { one.look().setCastShadow(value > 5); }); }},
          {"speed",
           [&] {
             // Whoever rides is as fast as his mount.
             both([&](auto& one) { one.m_bBindDisplay ? void() : one.animation().SetAnimationRate(value / 5); });
           }},
          {"blur",
           [&] {
             if (!blur) post.AddPostEffect(kMain, eDepthOfField), blur = 1.5f;
             if (round.maybe()) post.SetFloat(kMain, eDepthOfField, "offset", value), blur = value;
           }},
          {"no blur", [&] { post.RemovePostEffect(kMain, eDepthOfField), blur.reset(); }},
          {"mount",
           [&] { ride([&](auto& hero, auto& foe) { hero.attachments().AttachTo(foe, eBoneName::eEffect, false); }); }},
          {"get off", getOff},
          {"die and come back", [&] { dies(round.below(2)); }},
          {"another model",
           [&] { both([&](auto& one) { one.ChangeDisplayID(one.GetDisplayID() == kHero ? kGiant : kHero); }); }},
      });

    // A repeating effect doesn't end by itself, and the wait below would not be over while one is
    // left.
    for (const auto& one : plays)
      if (one->repeats) stop(*one, true);
    if (round.below(4) == 0) {
      // Has to be noted before the clearing, since an effect that is cleared while it runs isn't
      // expected to tell its end.
      for (const auto& one : plays) one->deleted |= one->ends == 0;
      effects._ClearAllElementCombine(true, true);
    }
    EXPECT_TRUE(runUntil([&] { return effects.ElCombineNums() == 0; }));
    // Done only after the last effect has ended, so that the new figures meet none of them.
    if (killed) dies(0), dies(1);
    runUntilDisplaysAreThere();
    run(3);

    for (const auto& one : plays) {
      if (one->repeats) continue;
      EXPECT_EQ(one->ends, int32_t(!one->deleted));
      for (int32_t i = 1; i <= std::ssize(one->lasting); ++i) {
        EXPECT_EQ(one->tracks[i], 1) << i;
        EXPECT_LE(one->frames[i], 1) << i;
        // An element that arrives hits exactly once if its effect was left alone. If that was
        // deleted, 0 and 1 both pass and 2 fails. Any other element has to stay at 0.
        EXPECT_EQ(one->hits[i], int32_t(one->arrives[size_t(i - 1)] && (!one->deleted || one->hits[i] > 0))) << i;
        if (one->lasting[size_t(i - 1)] && !one->deleted && !one->alone) EXPECT_EQ(one->frames[i], 1) << i;
      }
    }
    EXPECT_EQ(effectObjects().size(), 0u);
    EXPECT_EQ(sounds.GetSoundCount(), 0u);
    EXPECT_FALSE(render.GetCameraWorld(kMain)->IsInCameraShake());
    EXPECT_EQ(render.GetMainCamera()->transform().childCount(), 0u);
    EXPECT_EQ(effects.AllowElementCombineNums(), 0);
    const PostEffect* lens = post.GetPostEffect(kMain, eDepthOfField);
    // The lens that a script opened has to keep the script's value, and without one none may be
    // left over from an effect: both sides are then empty.
    EXPECT_EQ(lens ? lens->GetFloat("offset") : std::nullopt, blur);
    post.RemovePostEffect(kMain, eDepthOfField);
    // In the other half of the rounds riders are compared while they still sit on their mounts.
    if (round.maybe()) getOff();
    // An effect that was stopped without going to its target state leaves the figure as it was at
    // that moment. All four get the same visibility, flash and size, so that only other traces
    // count.
    if (dropped)
      for (const uint32_t handle : handles) {
        display(handle).visibility().SetShow(true);
        display(handle).look().SetSelfFlashLevel(0);
        display(handle)._GetInnerObject()->SetScale(Vec3(1));
      }
    if (moved)
      for (const uint32_t handle : {handles[1], handles[3], handles[0], handles[2]}) {  // mounts first
        display(handle).motion().SetPosXYZ(0, 0, 0);
        display(handle).motion().SetDirection(0);
      }
    for (const int who : {0, 1}) {
      const auto looks = [&](int whose) { return looksOf(display(handles[who + whose])); };
      // The result isn't looked at: if the texts never become alike, the next line fails and shows
      // both.
      runUntil([&] { return looks(0) == looks(2); });  // he ends his blow
      EXPECT_EQ(looks(0), looks(2)) << who;
    }
    getOff();
    for (const uint32_t handle : handles) objects.DeleteDisplayObject(handle);
    run(2);
  });
  EngineQualitySet::s_MaxTheSameTimeElementCombineNums = most;
}

}  // namespace
}  // namespace client
