// What each type of element does to the world.
#include <set>

#include "core/config/EngineQualitySet.h"
#include "effects/tracks/ElementTrackFactory.h"
#include "platform/base/text.h"
#include "platform/gfx/render/sorting_group.h"
#include "tests/effects/combines/effect_world.h"

namespace client {
namespace {

// Plays an effect, runs some frames and compares the world with a short sentence about what is
// different. `changes` writes that sentence from the three displays, the effect objects and the
// main camera, and leaves out what is as it was at first, so an empty text means that nothing is
// left. `expectChanges` compares it word for word with a tolerance for numbers. Tests that use the
// same displays for several cases call `putBack` between them, which resets places, headings and
// alpha but no size or visibility. A frame is a sixtieth of a second, so run(30) is half a second.
class Tracks : public EffectWorld {
 protected:
  Tracks() {
    teachSkill();
    addDisplays();
  }

  static std::string text(Vec3 v) { return fixed(v.x, 2) + " " + fixed(v.y, 2) + " " + fixed(v.z, 2); }

  // All that isn't as it was at first.
  std::string changes() {
    std::vector<std::string> all;
    // Places and headings have to agree with `addDisplays` and `putBack`, or figures at rest would
    // be reported as changed.
    for (const auto& [name, handle, place, heading] : {std::tuple("src", src, Vec3(), 90.f),
                                                       {"dest", dest, Vec3(10, 0, 0), 0.f},
                                                       {"item", item, Vec3(0, 0, -8), 0.f}}) {
      // A display that was deleted is passed over, so its absence is not a change.
      DisplayObjectVx* one = objects.GetDisplayObject(handle);
      if (!one) continue;
      const auto note = [&, name = name](bool changed, const std::string& how) {
        if (changed) all.push_back(name + (" " + how));
      };
      const Transform& node = one->node()->transform();
      const Renderer& body = *one->node()->getInChildren<SkinnedMeshRenderer>(true);
      const Material& cloth = *body.sharedMaterial();
      note(lengthSquared(node.position() - place) > 1e-6f, "at " + text(node.position()));
      // Angles are told in tens of degrees so that the tolerance of 0.3 in `expectChanges` means 3
      // degrees: a heading of 180 reads "turns 18.00 tens".
      note(std::abs(node.euler().y - heading) > 0.1f, "turns " + fixed(node.euler().y / 10, 2) + " tens");
      note(node.localScale() != Vec3(1), "size " + fixed(node.localScale().x, 2));
      note(!body.enabled() || !body.object().activeInHierarchy(), "hidden");
      // As a percentage the flash has to be right to the whole number, since the tolerance there
      // is less than 1.
      note(cloth.getFloat("_FlashCol") != 0, "flash " + fixed(cloth.getFloat("_FlashCol") * 100, 0) + " %");
      // In tenths the tolerance comes to 0.03 of alpha: 0.6 is told as 6.0 tenths.
      note(cloth.getColor("_Color").a != 1, "alpha " + fixed(cloth.getColor("_Color").a * 10, 1) + " tenths");
      note(one->look().afterImageEnable(), "echoes");
      note(one->animation().GetCurAnim() == kAttack, "attacks");
      if (const Transform* fan = node.find("fan_open")) note(!fan->object().active(), "folds its fan");
    }
    const std::vector<ObjectWrapper*> shown = effectObjects();
    // With several effects just their number is told; place, size and visibility are told only of
    // a single one.
    if (shown.size() > 1) all.push_back(toText(int32_t(shown.size())) + " effects");
    if (SceneObject* node = shown.size() == 1 ? shown[0]->GetObject() : nullptr) {
      const auto* beam = node->getInChildren<LinkStrips>();
      all.push_back(beam ? "beam " + text(beam->srcPos) + " to " + text(beam->destPos)
                         : "effect at " + text(node->transform().position()));
      if (const float size = node->transform().worldScale().x; std::abs(size - 1) > 1e-3f)
        all.push_back("size " + fixed(size, 2));
      // For a beam it counts only whether its object is active. The others are also asked whether
      // they show.
      if (!node->activeInHierarchy() || !(beam || shown[0]->IsShowing())) all.push_back("hidden");
    }
    const CameraWorld& world = *render.GetCameraWorld(kMain);
    if (world.IsInCameraShake()) all.push_back("camera shakes");
    for (const Transform* child : world.GetCamera()->transform().children())
      if (child->object().active()) all.push_back("on the camera " + text(child->localPosition()));
    // The comma stands between spaces, so it is a word of its own and doesn't stick to a number
    // when the text is split.
    return join(all, " , ");
  }

  // Word for word; numbers may be off by a little more than what something flies in a frame.
  void expectChanges(const std::string& wanted) {
    const std::string are = changes();
    const auto a = splitViews(are, " "), b = splitViews(wanted, " ");
    // What flies at 10 units a second covers 0.17 in a frame, which is within 0.3. A different
    // number of words is a failure too, as the ranges then differ in length.
    const bool alike = std::ranges::equal(a, b, [](std::string_view x, std::string_view y) {
      return x == y || (parseFloat(x) && parseFloat(y) && std::abs(*parseFloat(x) - *parseFloat(y)) <= 0.3f);
    });
    EXPECT_TRUE(alike) << "it is:  " << are << "\nand not: " << wanted;
  }

  void putBack() {
    for (const auto& [handle, place] : {std::pair(src, Vec3()), {dest, Vec3(10, 0, 0)}, {item, Vec3(0, 0, -8)}}) {
      display(handle).motion().SetPosXYZ(place.x, place.y, place.z);
      display(handle).motion().SetEuler(0, handle == src ? 90 : 0, 0);
      display(handle).look().ForceSetAlpha(1);
    }
  }
};

TEST_F(Tracks, OneCombineOfEveryType) {
  // Those that don't end by arriving last a second.
  const struct {
    // The columns are checked after 30 frames and after 65 more; an empty end means that all is
    // undone. Take eMove with speed 2 and acceleration 4: after half a second 2 * 0.5 + 4 * 0.25 /
    // 2 = 1.5, after a whole one 2 + 2 = 4. Its direction of length 3 doesn't make it go farther.
    const char *type, *fields, *afterHalfASecond, *atTheEnd = "";
  } cases[] = {
      {"eAttachBone", R"("_sResName": "sparks", "_pos": [0, 1, 0])", "effect at 0 1 0"},
      {"eDissolveAttachBone", R"("_sResName": "sparks", "_bPosBindSource": false)", "effect at 10 0 0"},
      {"eAttachPos", R"("_sResName": "sparks", "_vOffsetCenter": [0, 0, 1], "Scale": [[0, 1, 1, 1], [1, 3, 3, 3]])",
       "effect at 1 0 2 , size 2"},
      {"eDissolveAttachPostion", R"("_sResName": "sparks", "Offset": [[0, 0, 0, 0], [1, 0, 4, 0]])", "effect at 0 2 2"},
      {"eFollowObject", R"("_sResName": "sparks", "_bPosBindSource": false, "_vOffsetCenter": [0, 2, 0])",
       "effect at 10 2 0"},
      {"eSpiral",
       R"("_sResName": "sparks", "_fAngleDefault": 0, "_fAngelSpeed": 3.14, "_fRadiusSpeed": 2, "_fYUpSpeed": 2)",
       "effect at 0 1 2"},
      {"eWeaponRot", R"("_sResName": "sparks", "_fsRevolutionSpeed": 0.5, "_fsObjectScale": 2)",
       "effect at 0 1.5 0 , size 2"},
      {"eRandomFly", R"("_sResName": "sparks")", "4 effects"},
      {"eRandomFly2D", R"("_sResName": "sparks", "_uCreatNum": 3)", "3 effects"},

      {"eFly", R"("_sResName": "sparks", "_fSpeed": 10)", "effect at 4.8 0 0"},
      {"eFlyVarySpeed", R"("_sResName": "sparks", "Offset": [[0, 2, 0, 0], [1, 10, 0, 0]])", "effect at 2 0 0"},
      {"eLinerFly3D", R"("_sResName": "sparks", "_fSpeed": 10, "_vOffsetDest": [0, 10, 0])", "effect at 3.4 3.4 0"},
      {"eThroughFly", R"("_sResName": "sparks", "_fSpeed": 20)", "effect at 1.3 0 -7"},
      {"eSplineFly", R"("_sResName": "sparks", "_fSpeed": 10)", "effect at 4.8 2 0"},
      {"eSplineFly3D", R"("_sResName": "sparks", "_fSpeed": 10, "_fAccSpeed": -8)", "effect at 4.7 1 0"},
      {"eSpecialFly",
       R"("_sResName": "sparks", "_fSinTime": 0.25, "_fSinRadius": 0, "_vRandomStartMax": [0, 0, 0], "_fLinerSpeed": 10)",
       "effect at 2.4 0 0"},
      {"eLinkObject", R"("_sResName": "link")", "beam 0 0 0 to 10 0 0"},
      {"eLightingBolt", R"("_sResName": "lightning", "_eFlightType": "eSrc2Pos")", "beam 0 0 0 to 10 0 4"},

      {"eAniamtion", R"("_uAnim": 3)", "src attacks"},
      {"eColorEx", R"("_lightValue": 0.7)", "src flash 70 %"},
      {"eAfterImage", "", "src echoes"},
      {"eHide", "", "src hidden"},
      {"eInverseVisible", "", "src folds its fan"},
      {"eObjectScale", R"("_fTargetScale": 2, "_fOutScaleTime": 0.25)", "src size 2"},
      {"eDisplayDead", R"("_fDropSpeed": 2, "_fTargetAlpha": 0.2)", "dest at 10 -1 0 , dest alpha 6 tenths",
       "dest at 10 -2 0 , dest alpha 2 tenths"},

      {"eMove", R"("_vMoveDir": [0, 0, 3], "_fStartSpeed": 2, "_fAcceSpeed": 4)", "src at 0 0 1.5", "src at 0 0 4"},
      {"eObjectRotate", R"("_fRotateSpeed": 0.5)", "src turns 18 tens", "src turns 27 tens"},
      {"eKnockBack", R"("_fSpeed": 4, "_fAcceSpeed": 0, "_bFaceToSrc": true)", "dest at 10 0 2 , dest turns -9 tens",
       "dest at 10 0 4 , dest turns -9 tens"},
      {"eKnockBack2D", R"("_fSpeed": 10, "_fAcceSpeed": 0, "_bFaceToSrc": true)", "dest at 5 0 0 , dest turns 9 tens",
       "dest at 0 0 0 , dest turns 9 tens"},
      {"eCharge", R"("_eTargetType": "eLink2Obj", "_fSpeed": 10, "_fAcceSpeed": 0, "_fightedRound": 1)", "src at 5 0 0",
       "src at 8.5 0 0"},
      {"eTeleport", "", "src at 10 0 4 , src turns 6.8 tens , src hidden", "src at 10 0 4 , src turns 6.8 tens"},
      {"eAttackedShake", "", "src at -1 0 0"},
      {"eDropItem", R"("_fDropTime": 1, "_fAmplitude": 4, "_fStartRandomRadiusMax": 0, "_vRotateNum": [0, 0, 0])",
       "item at 2 1.75 0", "item at 4 0 0 , item turns -13.5 tens"},
      {"eDropFly", R"("_fAccSpeed": 0, "_fEndRandomRadiusMin": [0, 0, 0], "_fEndRandomRadiusMax": [0, 0, 0])",
       "item at 0 0 -4", "item at 0 0 -0.3"},

      {"eCameraEffect", "", "camera shakes"},
      {"ePostSprite", R"("_sResName": "sparks")", "on the camera 0 0 10"},
      {"eSound", R"("_sResName": "whoosh")", ""},
      {"eBlur", "", ""},
      {"eDistortion", "", ""},
      {"ePostEffect", "", ""},
      {"eSlowMotion", "", ""},
      {"eSceneLight", "", ""},
      {"eHeadTitle", "", ""},
      {"eFootPrint", "", ""},
  };
  objects.picking().SetMVPObject(src);
  // Gives the source the part that eInverseVisible hides; `changes` reports a fan only for figures
  // that have one.
  child(*display(src).node(), "fan_open");
  std::set<std::string> types;
  for (const auto& one : cases) {
    SCOPED_TRACE(one.type);
    types.insert(one.type);
    const auto combine = [&](const char* more) -> ElementCombineLocation& {
      // 0.99 seconds are 59.4 frames, so the end falls in the 60th frame and isn't left to
      // rounding.
      ElementCombineLocation& wish = request(define(std::string(R"({"_fEndTime": 0.99, "_eType": ")") + one.type + "\"" +
                                                        (*one.fields ? ", " : "") + one.fields + "}",
                                                    more));
      wish._uDropItemHandleID = wish._uItemFlyHandleID = item;
      wish._vDropItemPos = {4, 0, 0};
      wish._uOthers = {item, dest};
      // Otherwise the end of the attack in eAniamtion would put "animation " among the words that
      // are compared below.
      wish._SrcSkillAnimEventEnd = {};
      return wish;
    };
    ElementCombineLocation& once = combine("");
    const bool arrives = effects.GetElementCombineData(once._uElementCombineID)->_listElement[0]->EndTimeIsInvalid();
    // Handle 1 in each case shows that the effects of the case before have given theirs back.
    ASSERT_EQ(play(once), 1u);
    EXPECT_EQ(hear(30), "");
    expectChanges(one.afterHalfASecond);
    // 95 frames in all, well past the second. The hit of an element that arrives comes first, then
    // the end of its track, then that of the whole.
    EXPECT_EQ(hear(65), arrives ? "hit1 track1 end " : "track1 end ");
    expectChanges(one.atTheEnd);
    EXPECT_EQ(effects.ElCombineNums(), 0);
    putBack();

    // Again and again it does the same, also to who was put back meanwhile.
    const uint32_t repeated = play(combine(R"("_bRepeat": true,)"));
    // Waits until the first run is over. As the effect repeats, the track ends but no "end "
    // follows.
    ASSERT_TRUE(runUntil([&] { return heard.ends_with("track1 "); }));
    putBack();
    run(30);
    expectChanges(one.afterHalfASecond);
    effects._DeleteElementCombine(repeated, true);
    // Deleting doesn't take back what has moved a figure, so the places are reset before the world
    // is expected to be as at first.
    putBack();
    EXPECT_TRUE(runUntil([&] { return changes().empty(); }));
    heard.clear();
  }
  // The set counts a type once, so this holds only if the table names as many types as there are
  // without the zero.
  EXPECT_EQ(int32_t(types.size()), ElementType::kCount - 1);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Tracks, ASoundLastsAsLongAsItsElementAndIsThePlayersAlone) {
  for (const std::string how :
       {R"("_bIs3DSound": false)", R"("_eSoundType": "eLink2Pos")", R"("_eSoundType": "eLink2Obj")"})
    for (const uint32_t player : {item, src}) {
      SCOPED_TRACE(how);
      objects.picking().SetMVPObject(player);
      // Half a second is 30 frames: after 15 the sound still plays, after 35 it is over. The
      // source is `src`, so with `item` as the player nothing may be heard.
      play(request(define(R"({"_eType": "eSound", "_fEndTime": 0.5, "_sResName": "whoosh", )" + how + "}")));
      run(15);
      EXPECT_EQ(sounds.GetSoundCount(), size_t(player == src));
      run(20);
      EXPECT_EQ(sounds.GetSoundCount(), 0u);
    }
}

TEST_F(Tracks, ACopyOfThePlayerNeitherShakesHisCameraNorIsHeard) {
  objects.picking().SetMVPObject(src);
  const int32_t hit = define(R"({"_eType": "eSound", "_fEndTime": 0.5, "_sResName": "whoosh", "_bIs3DSound": false},
                                {"_eType": "eCameraEffect", "_fEndTime": 0.5})");
  const auto noticed = [&](uint32_t by) {
    ElementCombineLocation& wish = request(hit);
    wish._uHandleSrc = by;
    play(wish);
    run(15);
    const std::pair now(sounds.GetSoundCount() == 1, render.GetCameraWorld(kMain)->IsInCameraShake());
    run(20);
    return now;
  };
  // The copy goes first and must go unnoticed; the same effect by the player himself then proves
  // that it can be noticed.
  const uint32_t copy = objects.CloneCutSceneObject(src, true, {});
  runUntilDisplaysAreThere();
  EXPECT_EQ(noticed(copy), std::pair(false, false));
  EXPECT_EQ(noticed(src), std::pair(true, true));
}

TEST_F(Tracks, SoundsShareABone) {
  sounds.Collection()->m_soundEventMap.set("swish", sounds.GetEvent("whoosh"));  // of the same bank
  objects.picking().SetMVPObject(src);
  const auto element = [&](const std::string& seconds) {
    return define(R"({"_eType": "eSound", "_sResName": "whoosh", "_eSoundType": "eLink2Obj", "_fEndTime": )" + seconds +
                  "}");
  };
  const int32_t longer = element("1"), shorter = element("0.5");
  for (const char* second : {"swish", "whoosh"}) {
    // The name is changed in the packed data because the packer knows just "whoosh". With "swish"
    // the two sounds differ in their event, with "whoosh" they are the same.
    static_cast<RESOURCE_ELEMENTDATA&>(*effects.GetElementCombineData(shorter)->_listElement[0])._sResName = second;
    play(longer);
    play(shorter);
    // The sounds last 60 and 30 frames. After 24 both play, after 48 only the longer one, after 72
    // none.
    for (const size_t playing : {2u, 1u, 0u}) {
      run(24);
      EXPECT_EQ(sounds.GetSoundCount(), playing) << second;
    }
  }
}

TEST_F(Tracks, AnyTypeOutlivesItsDisplaysAndLeavesTheirHeirsAlone) {
  const auto everyType = [&](const auto& act) {
    for (const auto& [name, type] : enumOf<eElementType>().members) {
      if (type == 0) continue;
      // Creates the data of the type to see whether it has a field for a resource at all. The
      // types for post effects are kept without one even so.
      const bool shows =
          dynamic_cast<RESOURCE_ELEMENTDATA*>(ElementTrackFactory::CreateElementData(int32_t(type)).get());
      const bool post =
          type == eElementType::eBlur || type == eElementType::eDistortion || type == eElementType::ePostEffect;
      const std::string resource = type == eElementType::eSound ? "whoosh" : shows && !post ? "sparks" : "";
      act(define(R"({"_fEndTime": 1, "_eType": ")" + name + (resource.empty() ? "" : R"(", "_sResName": ")") +
                 resource + "\"}"));
    }
  };
  EngineQualitySet::s_MaxTheSameTimeElementCombineNums = 60;
  everyType([&](int32_t id) {
    // One request has its figures, and in `_uOthers` also a 0 and a number that belongs to nobody.
    // The other has neither source nor destination.
    ElementCombineLocation &whole = request(id), &empty = request(id);
    whole._uDropItemHandleID = whole._uItemFlyHandleID = item;
    whole._uOthers = {item, 0, 4711};
    empty._uHandleSrc = empty._uHandleDest = 0;
    play(whole);
    play(empty);
  });
  run(10);
  for (const uint32_t handle : {item, dest, src}) objects.DeleteDisplayObject(handle);
  // New displays take the places of the deleted ones while effects that knew the old ones still
  // run. None of these may touch the heirs in the 320 frames that follow.
  addDisplays();
  run(320);
  expectChanges("");
  EXPECT_EQ(effects.ElCombineNums(), 0);
  EXPECT_EQ(errorsWith("in the effect combine"), 0);
}

TEST_F(Tracks, TheRequestSizesReplacesAndHidesWhatIsShown) {
  const int32_t bone = define(R"({"_eType": "eAttachBone", "_fEndTime": 9, "_sResName": "sparks", "_pos": [0, 1, 0]})"),
                place = define(
                    R"({"_eType": "eAttachPos", "_fEndTime": 9, "_sResName": "link", "_vOffsetCenter": [0, 1, 0]})");
  // On a bone the size is 2 * (1 + 0.5) = 3, and the offset grows with it from 1 to 3. At a place
  // it is 2 + 0.5 = 2.5 and the offset stays 1; the 2 along z is the request's source position.
  for (const auto& [id, shown] : {std::pair(bone, "effect at 0 3 0 , size 3"), {place, "effect at 0 1 2 , size 2.5"}}) {
    ElementCombineLocation& wish = request(id);
    wish._fMultiScale = 2;
    wish._fAddScale = 0.5f;
    // Takes the place of the beam that the second effect names: the text expected is "effect at",
    // not "beam".
    wish._sBindPosResName = "sparks";
    const uint32_t handle = play(wish);
    // Hidden before a single frame has run, so the wish has to be remembered for an object that is
    // shown later.
    effects.SetElementVisible(handle, false);
    run(5);
    expectChanges(shown + std::string(" , hidden"));
    effects.SetElementVisible(handle, true);
    run();
    expectChanges(shown);
    effects._DeleteElementCombine(handle, false);
    expectChanges("");
  }
}

TEST_F(Tracks, ASpriteOnTheScreenIsHiddenWithItsEffect) {
  const uint32_t handle = play(define(R"({"_eType": "ePostSprite", "_fEndTime": 9, "_sResName": "sparks"})"));
  effects.SetElementVisible(handle, false);
  run(5);
  // `changes` lists only the active children of the camera, so a hidden sprite isn't mentioned at
  // all.
  expectChanges("");
  effects.SetElementVisible(handle, true);
  // No frame runs in between: showing it has to work at once.
  expectChanges("on the camera 0 0 10");
  effects._DeleteElementCombine(handle, false);
  expectChanges("");
}

TEST_F(Tracks, AFasterOrSlowerEffectGoesAsFar) {
  const struct {
    const char *element, *halfway, *atTheEnd;
  } cases[] = {
      {R"("eMove", "_vMoveDir": [0, 0, 1], "_fStartSpeed": 4, "_fAcceSpeed": 0)", "src at 0 0 2", "src at 0 0 4"},
      {R"("eObjectRotate", "_fRotateSpeed": 0.5)", "src turns 18 tens", "src turns 27 tens"},
      {R"("eAttachPos", "_sResName": "sparks", "Offset": [[0, 0, 0, 0], [1, 0, 4, 0]])", "effect at 0 2 2", ""},
  };
  for (const float speed : {0.5f, 2.f})
    for (const auto& one : cases) {
      ElementCombineLocation& wish =
          request(define(std::string(R"({"_fEndTime": 0.99, "_eType": )") + one.element + "}"));
      wish._fElementUpdateScaleFactor = speed;
      play(wish);
      // At speed 0.5 the half takes 60 frames, at speed 2 only 15. The way is the same, 2 of 4
      // units for eMove.
      const int half = int(30 / speed);
      run(half);
      expectChanges(one.halfway);
      run(half + 4);
      expectChanges(one.atTheEnd);
      putBack();
    }
}

TEST_F(Tracks, MissilesAndBlowsKeepTheirPaceInAFasterOrSlowerEffect) {
  const struct {
    const char *element, *afterHalfASecond;
  } cases[] = {
      {R"("eAttackedShake", "_fShakeTime": 1)", "src at -1 0 0"},
      {R"("eFly", "_sResName": "sparks", "_fSpeed": 10)", "effect at 4.8 0 0"},
      {R"("eKnockBack", "_fSpeed": 4, "_fAcceSpeed": 0)", "dest at 10 0 2"},
  };
  for (const float speed : {0.5f, 2.f})
    for (const auto& one : cases) {
      // At double speed these two seconds pass in one, so the effect still runs when it is checked
      // after half a second.
      ElementCombineLocation& wish = request(define(std::string(R"({"_fEndTime": 2, "_eType": )") + one.element + "}"));
      wish._fElementUpdateScaleFactor = speed;
      const uint32_t handle = play(wish);
      run(30);
      expectChanges(one.afterHalfASecond);
      effects._DeleteElementCombine(handle, false);
      putBack();
    }
}

// These two go by the frame, not by the time that it took.
TEST_F(Tracks, ASlowDeviceShakesFartherAndMissilesGainSpeedInEachFrame) {
  const int32_t blow = define(R"({"_eType": "eAttackedShake", "_fEndTime": 9, "_fShakeTime": 0.5})"),
                missile = define(R"({"_eType": "eLinerFly3D", "_sResName": "sparks", "_fSpeed": 0, "_fAccSpeed": 1})");
  // The same blow of half a second pushes 1 unit at 60 frames a second and 2 at 30. At 10 it is
  // still 2, so it doesn't go beyond that.
  for (const auto& [perSecond, farthest] : {std::pair(60, 1.f), {30, 2.f}, {10, 2.f}}) {
    const uint32_t handle = play(blow);
    float far = 0;
    int frames = 0;
    do {
      // Only the effects are driven, with a step of the test's own; `run` would bring in frames of
      // another length.
      effects.SingletonUpdate(0, 1 / float(perSecond));
      Vec3 seen;
      display(src).motion().GetPosValue(seen);
      far = std::max(far, -seen.x);
      ++frames;
    } while (lengthSquared(display(src).motion().GetShake()) > 1e-6f && frames < 99);
    EXPECT_NEAR(far, farthest, 0.01f) << perSecond;
    EXPECT_NEAR(frames, perSecond == 10 ? 10 : 30, 1) << perSecond;
    effects._DeleteElementCombine(handle, true);
  }
  for (const float frame : {0.01f, 0.02f}) {
    const uint32_t handle = play(missile);
    // `step` reads the first effect object, so there has to be one that is loaded.
    runUntil([&] { return !effectObjects().empty() && effectObjects()[0]->IsInited(); });
    const auto step = [&] {
      const float from = effectObjects()[0]->GetPos().x;
      effects.SingletonUpdate(0, frame);
      return effectObjects()[0]->GetPos().x - from;
    };
    const float first = step();
    step();
    // The missile starts at speed 0 and gains 1 in each update. Between the first and the third
    // step the speed has grown by 2, so the way grows by 2 * frame, which is 0.02 for a frame of
    // 0.01.
    EXPECT_NEAR(step() - first, 2 * frame, 0.001f);
    effects._DeleteElementCombine(handle, true);
  }
}

TEST_F(Tracks, ASpinEndsTheTurnThatTheFigureWasMaking) {
  // This turn would go on for three seconds. The spin makes half a turn a second, so after half a
  // second he is at 90 + 90 = 180 degrees, provided the old turn no longer pulls him back.
  display(src).motion().RotateByAngle(-90, 3);
  play(define(R"({"_eType": "eObjectRotate", "_fEndTime": 0.99, "_fRotateSpeed": 0.5})"));
  run(30);
  expectChanges("src turns 18 tens");
}

// It gets one try; what moves a figure otherwise waits until he is there.
TEST_F(Tracks, ChargesAndSinkingEndWithoutAModel) {
  for (const auto& [type, ends] : {std::pair("eCharge", true), {"eDisplayDead", true}, {"eKnockBack", false}}) {
    ElementCombineLocation& wish = request(define(std::string(R"({"_fEndTime": 9, "_eType": ")") + type + "\"}"));
    // Not waited for, so the model isn't there yet when the single update below runs.
    wish._uHandleSrc = wish._uHandleDest = addDisplay({3, 3});
    play(wish);
    effects.SingletonUpdate(0, 0.01f);
    EXPECT_EQ(heard.ends_with("end "), ends) << type;
    effects._ClearAllElementCombine(true, true);
    heard.clear();
    objects.DeleteDisplayObject(wish._uHandleSrc);
  }
}

TEST_F(Tracks, AHiddenSpiralGoesOnUnseen) {
  const uint32_t handle = play(define(R"({"_eType": "eSpiral", "_fEndTime": 9, "_sResName": "sparks"})"));
  run(5);
  ASSERT_EQ(effectObjects().size(), 1u);
  const ObjectWrapper& object = *effectObjects()[0];
  for (const bool visible : {false, true}) {
    effects.SetElementVisible(handle, visible);
    EXPECT_EQ(object.IsShowing(), visible);
    // The object stays active while it is hidden, so its hiding is told by IsShowing alone.
    EXPECT_TRUE(object.GetObject()->activeInHierarchy());
  }
}

TEST_F(Tracks, CurvedMissilesAndThoseFromAPlaceMeetWhoRuns) {
  for (const char* missile :
       {R"("eSplineFly")", R"("eSplineFly3D", "_fAccSpeed": -8)", R"("eFly", "_eFlightType": "ePos2Dest")"}) {
    // "_delayDestory" keeps the missile after it has arrived, so its last place can be read.
    const uint32_t handle = play(
        define(std::string(R"({"_fEndTime": 4, "_sResName": "sparks", "_fSpeed": 10, "_delayDestory": 2, "_eType": )") +
               missile + "}"));
    for (int i = 0; i < 80; ++i) {
      // The target walks sideways and is at z = 4 after 60 frames, about when a missile of speed
      // 10 has covered the ten units. The last 20 frames let it settle there.
      display(dest).SetPos(10, std::min(4.f, float(i) / 15));
      run();
    }
    expectChanges("dest at 10 0 4 , effect at 10 0 4");
    effects._DeleteElementCombine(handle, true);
    putBack();
  }
}

TEST_F(Tracks, TheSparksOfTwoBlowsShareABone) {
  const int32_t blow = define(R"({"_eType": "eAttachBone", "_fEndTime": 0.5, "_sResName": "sparks"})");
  play(blow);
  run(15);
  play(blow);
  // The second begins 15 frames after the first and each lasts 30. Counted from the first, the
  // checks fall on frames 27, 39 and 51, while the ends are at 30 and 45.
  for (const size_t burning : {2u, 1u, 0u}) {
    run(12);
    EXPECT_EQ(effectObjects().size(), burning);
  }
}

TEST_F(Tracks, AFlightFollowsItsTargetOrKeepsItsWay) {
  const struct {
    // Speed 500 would be more than 8 units a frame, yet after 61 frames the second case stands at
    // 60, so a step is limited to about one. The third is turned by 90 degrees and flies along -z:
    // 6 units in a second.
    const char *fields, *afterASecond;
  } cases[] = {
      {R"("_fSpeed": 500, "_delayDestory": 2)", "effect at 10 0 10"},
      {R"("_fSpeed": 500, "_bFollowDst": false)", "effect at 60 0 0"},
      {R"("_fSpeed": 6, "Rotation": [[0, 0, 90, 0]])", "effect at 0 0 -6"},
      {R"("_fSpeed": 0, "_eFlightType": "eDest2Src")", "effect at 10 0 0"},
  };
  for (const auto& one : cases) {
    const uint32_t handle =
        play(define(std::string(R"({"_eType": "eFly", "_sResName": "sparks", )") + one.fields + "}"));
    // One frame lets the missile start toward the old place before its target moves away.
    run();
    display(dest).SetPos(10, 10);
    run(60);
    putBack();
    expectChanges(one.afterASecond);
    effects._DeleteElementCombine(handle, true);
    // Deleting tells the end of the track, but neither a hit nor the end of the whole effect.
    EXPECT_EQ(hear(1), "track1 ");
  }
}

TEST_F(Tracks, ASkillsAnimationTellsItsEndAndHasItsOwnSpeed) {
  DisplayAnimation& plays = display(src).animation();
  // The attack has a rate of its own. The skill's factor of 2 replaces it while the skill plays,
  // and an ordinary attack afterwards has to get the 1.5 again.
  plays.SetAnimationRateByID(kAttack, 1.5f);
  const ResourcePtr clip = loadNow(kFirstClip + kAttack);  // frames don't wait for workers
  ElementCombineLocation& wish =
      request(define(R"({"_eType": "eAniamtion", "_fEndTime": 2, "_uAnim": 3, "_nBeAttackTime": 6})"));
  wish._fSrcUpdateScaleFactor = 2;
  play(wish);
  // The hit is on frame 6 at 30 a second, which is the 12th of the frames run here.
  EXPECT_EQ(hear(20), "frame1 ");
  EXPECT_EQ(plays.GetAnimationRate(), 2);
  EXPECT_EQ(hear(20), "animation ");
  display(src).PlayAnim(kAttack, 0, true, 0);
  EXPECT_EQ(plays.GetAnimationRate(), 1.5f);
  resources.UnLoadResource(clip);

  // A script's number is a double.
  display(dest).animation().FastPassEvent(10, double(kAttack), {}, 0);
  EXPECT_TRUE(runUntil([&] { return display(dest).animation().GetCurAnim() == kAttack; }));
}

TEST_F(Tracks, TwoOnOneDisplayTakeTurnsOrShare) {
  // When this returns, the first effect has run 12 frames and the second 6.
  const auto twice = [&](const std::string& element) {
    const int32_t id = define(element);
    const uint32_t first = play(id);
    run(6);
    const uint32_t second = play(id);
    run(6);
    return std::pair(first, second);
  };
  auto [first, second] = twice(R"({"_eType": "eAfterImage", "_fEndTime": 4})");
  effects._DeleteElementCombine(first, false);
  expectChanges("src echoes");
  // Now a script wants the echoes too, so the end of the last effect must not switch them off.
  display(src).look().setAfterImageEnable(true);
  effects._DeleteElementCombine(second, false);
  expectChanges("src echoes");  // those that a script has switched on
  display(src).look().setAfterImageEnable(false);

  // It shrinks by and by; the second finds it as the first left it.
  std::tie(first, second) =
      twice(R"({"_eType": "eObjectScale", "_fEndTime": 4, "_fTargetScale": 0.5, "_fInScaleTime": 1})");
  // From 1 to 0.5 in a second, of which 12 frames or 0.2 seconds have passed: 0.9. If both effects
  // added up, he would be smaller.
  EXPECT_NEAR(display(src).node()->transform().localScale().x, 0.9, 0.01);
  effects._DeleteElementCombine(first, false);
  run(30);
  EXPECT_NEAR(display(src).node()->transform().localScale().x, 0.7, 0.01);
  effects._DeleteElementCombine(second, true);

  std::tie(first, second) = twice(R"({"_eType": "eAttackedShake", "_fEndTime": 4, "_fShakeDistance": 3})");
  expectChanges("src at -1.2 0 0");
  // The first is gone, but the second goes on pushing up to its distance of 3, and only its end
  // brings him back.
  effects._DeleteElementCombine(first, false);
  run(30);
  expectChanges("src at -3 0 0");
  effects._DeleteElementCombine(second, false);
  expectChanges("");

  heard.clear();
  std::tie(first, second) = twice(R"({"_eType": "eCharge", "_fSpeed": 1, "_fAcceSpeed": 0})");
  // The second charge has ended the first, which tells its hit and both ends. One combine is left,
  // the second.
  EXPECT_EQ(hear(0), "hit1 track1 end ");
  EXPECT_EQ(effects.ElCombineNums(), 1);
}

// Half a second after the first the second one begins; each lasts a second.
TEST_F(Tracks, OfTwoThatOverlapTheLastPutsThingsBack) {
  child(*display(src).node(), "fan_open");
  objects.picking().SetMVPObject(src);
  for (const auto& [type, during] : {std::pair(R"("eInverseVisible")", "src folds its fan"),
                                     {R"("eHide")", "src hidden"},
                                     {R"("eColorEx", "_lightValue": 0.7)", "src flash 70 %"},
                                     {R"("eCameraEffect")", "camera shakes"}}) {
    const int32_t id = define(std::string(R"({"_fEndTime": 1, "_eType": )") + type + "}");
    play(id);
    run(30);
    play(id);
    // The first lasts until frame 60, the second from 30 to 90. The checks are at 55, 80 and 105:
    // both run, only the second runs, none runs.
    for (const char* wanted : {during, during, ""}) {
      run(25);
      expectChanges(wanted);
    }
  }
}

TEST_F(Tracks, WhoWhirlsUntilHeIsStoppedStaysAsHeIs) {
  const uint32_t handle =
      play(define(R"({"_eType": "eObjectRotate", "_fRotateSpeed": 0.5})", R"("_bForeverAlive": true,)"));
  run(30);
  expectChanges("src turns 18 tens");
  effects._DeleteElementCombine(handle, true);
  expectChanges("src turns 18 tens");
}

TEST_F(Tracks, EachMissileOfARepeatedRainHasATargetOfItsOwn) {
  const uint32_t handle = play(define(R"({"_eType": "eLinerFly3D", "_sResName": "sparks", "_fSpeed": 60,
      "_bRandomDest": true, "_vOffsetRandDest1": [-5, 0, 0], "_vOffsetRandDest2": [5, 0, 0], "_delayDestory": 0.1})",
                                      R"("_bRepeat": true,)"));
  std::set<float> targets;
  for (int i = 0; i < 120; ++i) {
    run();
    // A missile that has arrived rests at x = 10 for a tenth of a second, so an exact comparison
    // finds it. The random part lies across the flight, so z tells the targets apart.
    for (const ObjectWrapper* missile : effectObjects())
      if (const Vec3 pos = missile->GetPos(); pos.x == 10) targets.insert(pos.z);
  }
  EXPECT_GT(targets.size(), 3u);
  effects._DeleteElementCombine(handle, false);
}

TEST_F(Tracks, AShortOneEndsNoLongerOne) {
  objects.picking().SetMVPObject(src);
  play(define(
      R"({"_fEndTime": 2, "_eType": "eCameraEffect"}, {"_fEndTime": 2, "_eType": "eColorEx", "_lightValue": 0.3})"));
  run(20);
  play(define(
      R"({"_fEndTime": 0.2, "_eType": "eCameraEffect"}, {"_fEndTime": 0.2, "_eType": "eColorEx", "_lightValue": 0.9})"));
  // The long effect began 20 frames before the short one. After 6 more the short one's flash is
  // seen, after 20 more it is gone and the long one's is back, and after 136 in all both are over.
  for (const auto& [frames, wanted] :
       {std::pair(6, "src flash 90 % , camera shakes"), {20, "src flash 30 % , camera shakes"}, {90, ""}}) {
    run(frames);
    expectChanges(wanted);
  }
}

TEST_F(Tracks, AFlashThatWasBrokenOffEndsWithTheNextOne) {
  const int32_t flash = define(R"({"_fEndTime": 0.2, "_eType": "eColorEx", "_lightValue": 0.7})");
  const uint32_t first = play(flash);
  run(3);
  // Without the target state the flash stays on him. The next effect has to end at no flash, not
  // at the 70 % that it found.
  effects._DeleteElementCombine(first, false);
  expectChanges("src flash 70 %");
  play(flash);
  run(20);
  expectChanges("");
}

TEST_F(Tracks, AnEffectEndsAlsoWhileItsFigureGetsAnotherModel) {
  // The same figure under another number, so that a change of the display has somewhere to go.
  const auto row = std::make_shared<DISPLAYCONFIG>(*DisplayConfigCsv::Table()->GetDisplayCSV(kHero));
  row->_uID = kHero + 1;
  tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(row);
  for (const char* type : {R"("eHide")", R"("eObjectScale", "_fTargetScale": 2)"}) {
    const uint32_t handle = play(define(std::string(R"({"_fEndTime": 9, "_eType": )") + type + "}"));
    run(30);
    EXPECT_NE(changes(), "");
    display(src).m_dirty = true;  // the new model must load
    // Changes to the other of the two numbers, so that the second case is a real change as well.
    display(src).ChangeDisplayID(display(src).GetDisplayID() == kHero ? row->_uID : kHero);
    ASSERT_FALSE(display(src).IsInited());
    // At this moment there is no model to be shown or resized. What the effect takes back has to
    // reach the one that loads afterwards.
    effects._DeleteElementCombine(handle, true);
    runUntilDisplaysAreThere();
    run(3);
    expectChanges("");
  }
}

TEST_F(Tracks, ALargeFigureIsLargeAgainAfterItWasSwollen) {
  display(src)._GetInnerObject()->SetScale(Vec3(2));
  // The targets are factors of the 2 set above, not of what the last effect left: after size 3 a
  // target of 0.5 gives 1 and not 1.5. Without easing in and out the size stays after the end.
  for (const auto& [target, size] : {std::pair("1.5", "src size 3"), {"0.5", "src size 1"}, {"1", "src size 2"}}) {
    play(define(std::string(R"({"_eType": "eObjectScale", "_fEndTime": 0.5, "_bUseInOut": false, "_fTargetScale": )") +
                target + "}"));
    run(40);
    // Size 1 is how figures are at first, so `changes` doesn't mention it.
    expectChanges(size == std::string("src size 1") ? "" : size);
  }
}

TEST_F(Tracks, WhoRidesKeepsHisSeat) {
  for (const uint32_t rider : {src, dest}) display(rider)._GetInnerObject()->SetParent(display(item).node());
  // On the mount they are no longer where `changes` expects them, so the text of the seated
  // figures is what later ones are compared with.
  const std::string seated = changes();
  for (const char* type : {"eKnockBack", "eMove", "eCharge", "eTeleport"}) {
    ElementCombineLocation& wish = request(define(std::string(R"({"_fEndTime": 0.5, "_eType": ")") + type + "\"}"));
    play(wish);
    run(40);
    display(src).motion().SetEuler(0, 90, 0);  // he may turn
    EXPECT_EQ(changes(), seated) << type;
  }
  for (const uint32_t rider : {src, dest}) display(rider)._GetInnerObject()->SetParent(nullptr);
}

// Only what is seen of him is shaken.
TEST_F(Tracks, WhoIsMovedWhileABlowShakesHimStaysThere) {
  const int32_t blow = define(R"({"_eType": "eAttackedShake", "_fEndTime": 2, "_fShakeTime": 0.5})");
  DisplayObjectVx &hero = display(src), &horse = display(item);
  const auto shakenMeanwhile = [&](const std::function<void()>& move) {
    play(blow);
    run(10);
    EXPECT_GT(lengthSquared(hero.motion().GetShake()), 0.1f);
    move();
    // With the 10 frames before, this is a second, twice as long as the shake. What is told then
    // is where `move` has put him.
    run(50);
    const std::string now = changes();
    putBack();
    return now;
  };
  // Compared as a plain string, without tolerance: not even a small rest of the shake may stay in
  // his place.
  EXPECT_EQ(shakenMeanwhile([&] { hero.SetPos(0, 6); }), "src at 0.00 0.00 6.00");
  // Twelve units at speed 12 take just the 60 frames that the blow is watched for, so the shake
  // may not have delayed the walk.
  hero.MoveTo({0, 0, 12}, 12);
  EXPECT_EQ(shakenMeanwhile([] {}), "src at 0.00 0.00 12.00");
  hero.attachments().AttachTo(horse, eBoneName::eHead, false);
  run(2);
  ASSERT_TRUE(hero._GetInnerObject()->HasParent());
  // He gets off while he is shaken and has to stand where the horse is, with its heading of 0.
  EXPECT_EQ(shakenMeanwhile([&] { hero.DetachFrom(item); }), "src at 0.00 0.00 -8.00 , src turns 0.00 tens");
}

TEST_F(Tracks, WhatAScriptSetsWhileAnEffectLastsStays) {
  DisplayVisibility& visibility = display(src).visibility();
  for (const char* type : {R"("eHide")", R"("eTeleport", "_bAutoRotate": false, "_fightedRound": 99,
                                              "_eTeleportTarType": "eLink2Obj")"}) {
    play(define(std::string(R"({"_fEndTime": 0.5, "_eType": )") + type + "}"));
    run(10);
    // The effect hides him already, so this changes nothing to be seen. It matters at the end of
    // the effect after 30 frames, which must not show him again.
    visibility.SetShow(false);
    run(40);
    expectChanges("src hidden");
    visibility.SetShow(true);
    expectChanges("");
  }
  play(define(R"({"_fEndTime": 1, "_eType": "eObjectScale", "_fTargetScale": 2, "_fOutScaleTime": 0.25})"));
  run(20);
  // Set while the effect holds him at double size. Its end must leave the 3 alone and not go back
  // to the size from before.
  display(src)._GetInnerObject()->SetScale(Vec3(3));
  run(60);
  expectChanges("src size 3");
}

TEST_F(Tracks, OfTwoBlowsThatThrowAFigureTheLaterDecides) {
  const int32_t blow = define(R"({"_eType": "eKnockBack", "_fSpeed": 6, "_fAcceSpeed": 0})");
  // The first throw would go along x to 16 and has about 2 units behind it when the second comes.
  // He ends at the second's place, and both still tell a hit and their ends.
  for (const Vec3& to : {Vec3(16, 0, 0), Vec3(13, 0, 3)}) {
    ElementCombineLocation& wish = request(blow);
    wish._vDestPos = to;
    play(wish);
    run(20);
  }
  EXPECT_EQ(hear(70), "hit1 track1 end hit1 track1 end ");
  expectChanges("dest at 13 0 3");
}

TEST_F(Tracks, WhoChargesStrikesWithinHisReachAndNeverStepsBack) {
  const int32_t charge =
      define(R"({"_eType": "eCharge", "_eTargetType": "eLink2Obj", "_fSpeed": 10, "_fightedRound": 4})");
  // From 0 he stops near 3.3, well before the target at 10. From 9 he is within reach already and
  // has to strike where he stands.
  for (const auto& [start, strikes] : {std::pair(0.f, 3.3f), {9.f, 9.f}}) {
    display(src).motion().SetPosXYZ(start, 0, 0);
    display(src).motion().SetDirection(0);
    play(charge);
    float before = start;
    // Runs until a callback is heard. The place is read only in frames before that, so it may lack
    // the last one, about 0.17 units, which the tolerance of 0.2 covers.
    while (hear(1).empty()) {
      const float now = display(src).motion().GetPos().x;
      EXPECT_GE(now, before);
      before = now;
    }
    EXPECT_NEAR(before, strikes, 0.2f);
    EXPECT_NEAR(display(src).motion().GetDirection(), 90, 0.1f);
  }
  expectChanges("src at 9 0 0");
}

TEST_F(Tracks, In2DGamesCurvedMissilesAndLootGoUpAndDown) {
  // Type 0 is the one under which the game counts as 2D. It is static, so the old value is put
  // back at the end.
  const int32_t before = std::exchange(GlobalConfig::s_GameType, 0);
  ElementCombineLocation& shot = request(define(
      R"({"_eType": "eSplineFly", "_sResName": "sparks", "_fSpeed": 5, "_fCricle": 0, "_eFlightType": "eSrc2Pos"})"));
  shot._vDestPos = {0, 5, 0};
  play(shot);
  run(30);
  ASSERT_EQ(effectObjects().size(), 1u);
  // Straight up at 5 units a second, half a second long: 2.5.
  EXPECT_NEAR(effectObjects()[0]->GetPos().y, 2.5f, 0.3f);

  // The item lies on the ground, so a height above 19 after two frames shows that the drop starts
  // from the source.
  display(src).motion().SetPosXYZ(0, 20, 0);
  ElementCombineLocation& drop = request(define(R"({"_eType": "eDropItem"})"));
  drop._uDropItemHandleID = item;
  play(drop);
  run(2);
  EXPECT_GT(display(item).motion().GetPos().y, 19);

  // What is shown around somebody goes with him when scripts put him before or behind the others.
  effects._ClearAllElementCombine(true, false);
  play(define(R"({"_eType": "eFollowObject", "_fEndTime": 9, "_sResName": "sparks"})"));
  for (const int32_t order : {90, -30, 0}) {
    display(src).visibility().SetSortingOrder(order);
    run(2);
    ASSERT_EQ(effectObjects().size(), 1u);
    EXPECT_EQ(effectObjects()[0]->GetObjectBaseInfo()->m_nSortingOrder, order + 1) << "it covers him";
  }

  // And what hangs on the camera lies over the figures.
  play(define(R"({"_eType": "ePostSprite", "_fEndTime": 9, "_sResName": "sparks"})"));
  run(2);
  const auto* sorted = render.GetMainCamera()->object().getInChildren<SortingGroup>();
  EXPECT_TRUE(sorted && sorted->sortingLayer == SortingLayer::idOf("Top Most"));
  GlobalConfig::s_GameType = before;
}

TEST_F(Tracks, WhoIsPutElsewhereWhileHeIsThrownOrSinksStaysThere) {
  for (const char* type : {R"("eKnockBack", "_fSpeed": 4)", R"("eDisplayDead", "_fDropSpeed": 2)"}) {
    play(define(std::string(R"({"_fEndTime": 0.5, "_eType": )") + type + "}"));
    run(10);
    display(dest).motion().SetPosXYZ(3, 0, 7);
    run(40);
    const Vec3 place = display(dest).motion().GetPos();
    // The height is left out because sinking changes it. The other two have to be exactly what the
    // script has set.
    EXPECT_EQ(Vec2(place.x, place.z), Vec2(3, 7)) << type;
  }
}

TEST_F(Tracks, WhoGoesForARiderStaysOnTheGround) {
  DynamicObject& rider = *display(dest)._GetInnerObject();
  rider.SetParent(display(item).node());
  // The seat is above the ground. Who goes for the rider has to take over his place but not this
  // height.
  rider.SetPos({0, 1.3f, 0});
  for (const char* type : {R"("eCharge", "_fSpeed": 20, "_eTargetType")", R"("eTeleport", "_eTeleportTarType")"}) {
    play(define(std::string(R"({"_fEndTime": 0.9, "_eType": )") + type + R"(: "eLink2Obj"})"));
    run(60);
    const Vec3 place = display(src).motion().GetPos();
    // The mount stands at z = -8, so below -5 he has really gone there and not stayed at the
    // origin.
    EXPECT_LT(place.z, -5);
    EXPECT_EQ(place.y, 0);
    putBack();
    // `putBack` has moved the rider too, so his seat is set again for the next case.
    rider.SetPos({0, 1.3f, 0});
  }
  rider.SetParent(nullptr);
}

TEST_F(Tracks, AChargeUpTheScreenOfA2DGameTakesItsTime) {
  const int32_t before = std::exchange(GlobalConfig::s_GameType, 0);
  display(dest).motion().SetPosXYZ(0, 10, 0);
  play(define(R"({"_eType": "eCharge", "_eTargetType": "eLink2Obj", "_fSpeed": 10})"));
  run(20);
  const float height = display(src).motion().GetPos().y;
  // At a steady 10 units a second it would be 3.3 after 20 frames. The bounds rule out both that
  // he stands still and that he jumps to the target at once.
  EXPECT_TRUE(height > 1 && height < 8) << height;
  EXPECT_EQ(display(src).motion().GetRotation(), 0);
  GlobalConfig::s_GameType = before;
}

TEST_F(Tracks, WhoGetsAnotherModelKeepsWhatIsAroundHim) {
  const auto row = std::make_shared<DISPLAYCONFIG>(*DisplayConfigCsv::Table()->GetDisplayCSV(kHero));
  row->_uID = kHero + 1;
  tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(row);
  for (const char* effect : {R"("eLinkObject", "_sResName": "link")", R"("eFly", "_sResName": "sparks", "_fSpeed": 1)",
                             R"("eFollowObject", "_sResName": "sparks", "_bPosBindSource": false)"}) {
    const uint32_t handle = play(define(std::string(R"({"_fEndTime": 9, "_eType": )") + effect + "}"));
    run(10);
    display(dest).m_dirty = true;  // the new model must load
    display(dest).ChangeDisplayID(display(dest).GetDisplayID() == kHero ? row->_uID : kHero);
    ASSERT_FALSE(display(dest).IsInited());
    // One update while the figure has no model: the effect must neither end nor lose its object
    // because of that.
    effects.SingletonUpdate(0, 0.01f);
    runUntilDisplaysAreThere();
    run(2);
    // One object, not none and not two: the effect has kept its own and hasn't made another for
    // the new model.
    EXPECT_EQ(effectObjects().size(), 1u) << effect;
    effects._DeleteElementCombine(handle, true);
  }
}

TEST_F(Tracks, AMissileThatComesAgainBeginsWhereItsFigureIsByNow) {
  const auto row = std::make_shared<DISPLAYCONFIG>(*DisplayConfigCsv::Table()->GetDisplayCSV(kHero));
  row->_uID = kHero + 1;
  tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(row);
  const uint32_t handle =
      play(define(R"({"_eType": "eFly", "_sResName": "sparks", "_fSpeed": 50})", R"("_bRepeat": true,)"));
  run(5);
  display(src).motion().SetPosXYZ(0, 0, 8);
  display(src).m_dirty = true;  // the new model must load
  display(src).ChangeDisplayID(row->_uID);
  // Less than half a second in all, but ten units at speed 50 take only 0.2. The next round then
  // has to wait for the model, so no missile is there.
  for (int i = 0; i < 30; ++i) effects.SingletonUpdate(0, 0.016f);  // the first one arrives meanwhile
  EXPECT_TRUE(effectObjects().empty());
  runUntilDisplaysAreThere();
  ASSERT_TRUE(runUntil([&] { return !effectObjects().empty(); }));
  // The figure now stands at z = 8. The new missile is already on its way to z = 0 when it is
  // seen, hence a bound somewhat lower.
  EXPECT_GT(effectObjects()[0]->GetPos().z, 6);
  effects._DeleteElementCombine(handle, true);
}

TEST_F(Tracks, NothingWaitsForAModelThatNeverComes) {
  const auto row = std::make_shared<DISPLAYCONFIG>(*DisplayConfigCsv::Table()->GetDisplayCSV(kHero));
  row->_uID = kHero + 1;
  // No resource is added under this number, so the display never gets a model. The effects have to
  // end all the same, and within a second.
  row->_uResID = 999999;
  tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)->AddDisplayCSV(row);
  display(src).ChangeDisplayID(row->_uID);
  for (const char* type : {"eCharge", "eKnockBack"}) {
    heard.clear();
    play(define(std::string(R"({"_fEndTime": 0.1, "_eType": ")") + type + "\"}"));
    EXPECT_NE(hear(60).find("end"), std::string::npos) << type;
  }
}

TEST_F(Tracks, AMissileFliesFromPlaceToPlace) {
  ElementCombineLocation& wish =
      request(define(R"({"_eType": "eFly", "_sResName": "sparks", "_fSpeed": 10, "_eFlightType": "ePos2Dest"})"));
  // Without figures only the two positions in the request are left to fly between.
  wish._uHandleSrc = wish._uHandleDest = 0;
  play(wish);
  run(20);
  EXPECT_TRUE(changes().starts_with("effect at ")) << changes();
}

TEST_F(Tracks, ATeleportThatNeverLandsGivesBackTheVisibilityThatItFound) {
  const int32_t id =
      define(R"({"_eType": "eTeleport", "_fEndTime": 1, "_eTeleportTarType": "eLink2Obj", "_fightedRound": 20})");
  for (const bool shown : {true, false}) {
    display(src).visibility().SetShow(shown);
    const uint32_t handle = play(id);
    run(5);
    expectChanges("src hidden");
    // Dropped without the target state, and before the landing. Even so he has to be shown or
    // hidden as he was before the effect.
    effects._DeleteElementCombine(handle, false);
    expectChanges(shown ? "" : "src hidden");
  }
}

TEST_F(Tracks, ADropWaitsForWhoDropsIt) {
  ElementCombineLocation& wish = request(define(
      R"({"_eType": "eDropItem", "_fDropTime": 1, "_fAmplitude": 4, "_fStartRandomRadiusMax": 0, "_vRotateNum": [0, 0, 0]})"));
  wish._uDropItemHandleID = item;
  wish._vDropItemPos = {4, 0, 0};
  wish._uHandleSrc = addDisplay();
  play(wish);
  // The source has no model in this update, so the item must not move yet.
  effects.SingletonUpdate(0, 0.01f);
  expectChanges("");
  EXPECT_EQ(hear(30), "");
  // Halfway in place after the 30 frames, half of the one second that a drop takes: the time spent
  // waiting before them hasn't been counted.
  expectChanges("item at 2 1.75 0");
}

TEST_F(Tracks, LootIsThrownAsSoonAsItIsThere) {
  ElementCombineLocation& wish = request(define(
      R"({"_eType": "eDropItem", "_fEndTime": 9, "_fDropTime": 1, "_fAmplitude": 4, "_fStartRandomRadiusMax": 0})"));
  const uint32_t coin = wish._uDropItemHandleID = addDisplay({4, 0});
  wish._vDropItemPos = {4, 0, 0};
  play(wish);
  ASSERT_FALSE(display(coin).IsInited());
  // The coin is still loading. The effect must not end without having thrown it, so nothing may be
  // heard.
  effects.SingletonUpdate(0, 0.01f);
  EXPECT_EQ(hear(0), "");
  ASSERT_TRUE(runUntil([&] { return display(coin).IsInited(); }));
  run(20);
  EXPECT_EQ(hear(0), "");
  // A third of the way through its second the coin is in the air, so the throw began only when it
  // was there.
  EXPECT_GT(display(coin).motion().GetPos().y, 0.5f);
  EXPECT_TRUE(runUntil([&] { return !heard.empty(); }));
  EXPECT_LT(lengthSquared(display(coin).motion().GetPos() - Vec3(4, 0, 0)), 0.01f);
}

TEST_F(Tracks, LootSpinsAboutItsMiddleHoweverLargeItIsAndHoweverItLay) {
  display(item).motion().SetSize(2);
  display(item).motion().SetEuler(0, 0, 90);
  run();
  ElementCombineLocation& wish =
      request(define(R"({"_eType": "eDropItem", "_fDropTime": 1, "_fStartRandomRadiusMax": 0, "_vRotateNum": [1, 1, 0]})"));
  wish._uDropItemHandleID = item;
  wish._vDropItemPos = {4, 0, 0};
  play(wish);
  const Renderer& shown = *display(item).node()->getInChildren<Renderer>();
  // How far the middle of the picture lies from the node while the item is at rest. Taken off
  // later, it leaves the path of the middle alone.
  const Vec3 beside = shown.bounds().center - display(item).node()->transform().position();
  for (int i = 1; i < 6; ++i) {
    run(10);
    const Vec3 center = shown.bounds().center - beside;
    // Ten frames are a sixth of the drop, so the middle has to advance evenly by 4 / 6. If the
    // item turned about its node instead, the middle would swing around this line.
    EXPECT_NEAR(center.x, 4 * i / 6.f, 0.1f);
    EXPECT_NEAR(center.z, 0, 0.05f);
  }
}

}  // namespace
}  // namespace client
