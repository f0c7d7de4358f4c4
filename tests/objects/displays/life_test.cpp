// A display from its request to its end, and what hangs on it meanwhile.
#include "components/picking/PhysicsWorld.h"
#include "core/config/DataConfig.h"
#include "engine/Classes.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "objects/UIObjectFactory.h"
#include "objects/features/PhysicsFeature.h"
#include "objects/features/VPFeature.h"
#include "objects/floating/Image3D.h"
#include "objects/quads/CombinePlaneObjectListBase.h"
#include "platform/app/screen.h"
#include "platform/registry/invoke.h"
#include "platform/registry/registry.h"
#include "render/CameraWorld.h"
#include "tests/objects/displays/display_world.h"

namespace client {
namespace {

using enum eBoneName;

class Displays : public DisplayWorld {
 protected:
  // Some tests put in lambdas that refer to their own locals. Left in these static hooks, they
  // would be called by the next test after those locals are gone.
  ~Displays() override {
    PhysicsWorld::s_GetHeight = nullptr;
    PhysicsWorld::s_GetPath = nullptr;
  }
  static bool isMet(DisplayObjectVx& display) {
    // The ray starts 9 in front of the node and 1 above it and runs along z. It follows the node
    // and not the place on the map, so a rider is looked for in the saddle. The display must have
    // a node.
    return display.visibility().IsPick(Ray(display.node()->transform().position() + Vec3(0, 1, -9), {0, 0, 1}));
  }
  void mount(DisplayObjectVx& horse, DisplayObjectVx& rider) {
    // A seat is taken over the next frames, so the checks after it would come too early without
    // these.
    horse.attachments().AddRefObject(&rider, eRide_link, false);
    run(3);
  }
  static bool rides(DisplayObjectVx& rider, DisplayObjectVx& horse) {
    // It has to be this horse's own bone, and the rider has to be drawn. Both need their nodes, or
    // there is nothing to look at.
    return rider.node()->transform().parent() == &horse._GetBoneObject(eRide_link)->transform() &&
           isDrawn(rider.node());
  }
};

TEST_F(Displays, AppearOnlyWithAllThatHangsOnThem) {
  DisplayObjectVx& hero = request(kArmed);
  int ready = 0, ended = 0;
  hero.AddCreatedCallBack([&](DisplayObjectVx&, int32_t, const Value&) { ++ready; });
  const OnDestroyDisplayObject onEnd = [&](DisplayObjectVx&) { ++ended; };
  hero.AddDestoryNotify(onEnd);
  // The same listener twice on purpose: it must be told only once, hence the single end expected
  // below.
  hero.AddDestoryNotify(onEnd);
  // The entry exists from the request on, before its model does. Being a reference, it shows the
  // node as soon as that comes.
  const AttachInfo& sword = *partsOf(hero, eWeapon_r).at(0);

  // The wait ends in the first frame in which either of them is drawn, and in that very frame both
  // have to be. A figure without its sword for a single frame would fail here.
  ASSERT_TRUE(runUntil([&] { return isDrawn(hero.node()) || isDrawn(sword.m_ent.get()); }));
  EXPECT_TRUE(isDrawn(hero.node()) && isDrawn(sword.m_ent.get()));
  EXPECT_EQ(sword.m_ent->transform().parent()->name(), "v_weapon_r");
  EXPECT_TRUE(hero.GetFeature(eFeatureType::eFT_EquitFlash));
  remove(hero);
  EXPECT_EQ(std::tuple(ready, ended, objects.GetObjectsNum()), std::tuple(1, 1, 0));
  EXPECT_TRUE(errors.empty()) << errors.front();
}

TEST_F(Displays, DontWaitForWhatWillNeverCome) {
  DisplayObjectVx& hero = request(kWithBrokenPart);
  // What becomes of this part isn't asked, only that the hero is drawn all the same. A bone that
  // doesn't exist is refused at once instead.
  hero.attachments().AttachByInfo(DisplayAttachInfo::NewEmpty_Engine(eRide_link, 4711, true, 0));
  EXPECT_FALSE(hero.attachments().AttachByInfo(DisplayAttachInfo::NewEmpty_Engine(eBoneName(99), kSword, false, 0)));
  EXPECT_TRUE(runUntil([&] { return isDrawn(hero.node()); }));
}

TEST_F(Displays, ThatAreDeletedWhileTheyLoadTellNobody) {
  make(kPlain);  // so that the next one's model is there before its end
  DisplayObjectVx& hero = request(kArmed);
  hero.AddCreatedCallBack([](DisplayObjectVx&, int32_t, const Value&) { ADD_FAILURE(); });
  remove(hero);
  // Long enough for a load that was already under way to come back and call somebody. Afterwards
  // only the plain one is left, without the hero or his sword.
  run(10);
  EXPECT_EQ(objects.GetObjectsNum(), 1);
}

TEST_F(Displays, HandTheirSwitchesOnToTheirParts) {
  DisplayObjectVx& hero = make(kArmed);
  const SceneObject* sword = partsOf(hero, eWeapon_r)[0]->m_ent.get();
  DisplayVisibility& visibility = hero.visibility();
  // Each row holds a switch, the value that hides, and a free bone. SetShield works the other way
  // round, so there true hides. A bone of its own for each round is needed because the same part
  // isn't taken twice on one bone.
  const std::tuple<void (DisplayVisibility::*)(bool), bool, eBoneName> switches[] = {
      {&DisplayVisibility::SetShow, false, eHead},
      {&DisplayVisibility::SetVisible, false, eBack},
      {&DisplayVisibility::SetShield, true, eBuff}};
  for (const auto& [set, hides, bone] : switches) {
    (visibility.*set)(hides);
    // This part comes while its figure is hidden. It has to take over the hidden state at once and
    // must appear later with the others.
    const SceneObject* late = attach(hero, bone, kShield).m_ent.get();
    run();
    EXPECT_FALSE(isDrawn(hero.node()) || isDrawn(sword) || isDrawn(late)) << bone;
    (visibility.*set)(!hides);
    run();
    EXPECT_TRUE(isDrawn(hero.node()) && isDrawn(sword) && isDrawn(late)) << bone;
  }
}

TEST_F(Displays, KeepEachPartsOffsetToThemselves) {
  DisplayObjectVx& hero = make(kPlain);
  DisplayAttachInfo* shield = DisplayAttachInfo::NewEmpty(eWeapon_r, "shield", false, 0, 0);
  shield->vpos = {0, 0, 3};
  shield->fScale = 2;
  uint32_t told = 0;
  shield->onCreated = [&](uint32_t handle) { told = handle; };
  DisplayAttachInfo* again = shield->Clone();
  EXPECT_TRUE(hero.attachments().AttachByInfo(shield));
  // The same part on the same bone is refused, even through another info object.
  EXPECT_FALSE(hero.attachments().AttachByInfo(again));
  attach(hero, eWeapon_r, kSword);
  attach(hero, eWeapon_r, kDust);
  ASSERT_TRUE(runUntil([&] { return told != 0; }));

  const AttachFeature::Parts& parts = partsOf(hero, eWeapon_r);
  EXPECT_EQ(told, parts[0]->m_obj->GetObjectHandle());
  EXPECT_EQ(parts[0]->m_ent->transform().localPosition(), Vec3(0, 0, 3));
  EXPECT_EQ(parts[0]->m_ent->transform().localScale(), Vec3(2));
  // The sword on the same bone keeps to the bone itself, and the shield's offset isn't written
  // into the row's config either.
  EXPECT_EQ(parts[1]->m_ent->transform().localPosition(), Vec3(0));
  EXPECT_FALSE(hero.DisplayConfig()._mapOffsets.find(eWeapon_r));

  EXPECT_TRUE(hero.attachments().DetachObject(eWeapon_r, "dust", false));
  EXPECT_FALSE(hero.attachments().DetachObject(eWeapon_r, "dust", false));
  // Taking off the dust changed the order: the shield was first and is now second. Neither an
  // index nor a reference to an entry may be kept across a detach.
  EXPECT_EQ(std::tuple(parts.size(), parts[0]->m_uResId, parts[1]->m_uResId), std::tuple(2, kSword, kShield));
}

TEST_F(Displays, LetAPartBeTakenOffByWhoeverHearsOfIt) {
  DisplayObjectVx& hero = make(kPlain);
  bool told = false;
  DisplayAttachInfo* dust = DisplayAttachInfo::NewEmpty_Engine(eHead, kDust, false, 0);
  // The part goes away in the middle of its own notification, so whoever calls this can't rely on
  // it afterwards. Nothing of it may remain in the hero's list or among the displays.
  dust->onCreated = [&](uint32_t) { told = hero.attachments().DetachAllObject(eHead); };
  hero.attachments().AttachByInfo(dust);
  ASSERT_TRUE(runUntil([&] { return told; }));
  EXPECT_TRUE(hero.option()->_next.empty());
  EXPECT_EQ(objects.GetObjectsNum(), 1);
}

TEST_F(Displays, LetAPartBeChangedByWhoeverHearsOfIt) {
  DisplayObjectVx& hero = make(kPlain);
  Ref<SceneObject> shown;
  DisplayAttachInfo* shield = DisplayAttachInfo::NewEmpty(eWeapon_r, "shield", false, 0, 0);
  shield->onGobjCreated = [&](SceneObject& node, const Value&) {
    shown = &node;
    node.transform().setLocalScale(Vec3(5));
  };
  hero.attachments().AttachByInfo(shield);
  ASSERT_TRUE(runUntil([&] { return bool(shown); }));
  // Two more frames, in which the attachment must not put its own scale over the one set in the
  // callback.
  run(2);
  EXPECT_EQ(shown->transform().localScale(), Vec3(5));
}

TEST_F(Displays, RideAndGetOffAgain) {
  DisplayObjectVx &horse = make(kMount, {5, 0}), &hero = make(kArmed), &other = make(kPlain);
  mount(horse, hero);
  EXPECT_TRUE(rides(hero, horse));
  // The horse stands at x 5 and the saddle is 2 above it.
  EXPECT_EQ(hero.node()->transform().position(), Vec3(5, 2, 0));
  EXPECT_TRUE(isDrawn(partsOf(hero, eWeapon_r)[0]->m_ent.get()));
  EXPECT_FALSE(isMet(hero));
  // Three displays, but a rider doesn't count beside his mount. He counts again as soon as he is
  // off, which makes 3.
  EXPECT_EQ(objects.shield().ShieldStrategyCount(), 2);

  EXPECT_FALSE(other.attachments().AttachTo(horse, eRide_link, false)) << "the place is taken";
  EXPECT_FALSE(horse.attachments().AttachTo(hero, eRide_link, false)) << "it would carry itself";
  // It isn't the other one that carries him, so nothing is detached, and the count below stays at
  // 2.
  EXPECT_FALSE(hero.DetachFrom(other.GetDisplayHandle()));
  EXPECT_EQ(objects.shield().ShieldStrategyCount(), 2);

  horse.attachments().RemoveRefObject(&hero);
  run(2);
  EXPECT_FALSE(hero.node()->transform().parent());
  EXPECT_TRUE(isDrawn(hero.node()) && isMet(hero) && hero.visibility().IsRoot());
  EXPECT_EQ(objects.shield().ShieldStrategyCount(), 3);

  EXPECT_EQ(hero.motion().GetPos(), Vec3(5, 0, 0)) << "he stands where he got off";

  // He was on his way.
  hero.MoveTo({9, 0, 0}, 1);
  mount(horse, hero);
  run(30);
  // His way to x 9 ended when he mounted. Half a minute's worth of steps isn't needed to see it,
  // 30 frames would already have carried him out of the saddle.
  EXPECT_EQ(hero.node()->transform().position(), Vec3(5, 2, 0));
  horse.ChangeDisplayID(kWithBrokenPart);
  EXPECT_FALSE(isMet(hero)) << "he waits unseen for the next mount";
  // He gets off while the horse still has no new model.
  horse.attachments().RemoveRefObject(&hero);

  // On and off within one frame.
  hero.motion().SetPosXYZ(9, 0, 0);
  // He was at x 9 and the horse is at x 5. Getting on counts even without a frame in between, so
  // he ends up at the horse's place.
  horse.attachments().AddRefObject(&hero, eRide_link, false);
  horse.attachments().RemoveRefObject(&hero);
  run(3);
  EXPECT_FALSE(hero.node()->transform().parent());
  EXPECT_EQ(hero.motion().GetPos(), Vec3(5, 0, 0)) << "where he would stand had he been seen in the saddle";
}

TEST_F(Displays, RidersAnswerAndTurnAsOnTheMap) {
  DisplayObjectVx &horse = make(kMount, {8, 3}), &hero = make(kPlain);
  // The horse looks along x, so an angle on the map and one relative to the saddle differ by 90
  // degrees, and a mix-up would show.
  horse.motion().SetDirection(90);
  mount(horse, hero);
  Vec3 place;
  hero.motion().GetPosValue(place);
  EXPECT_EQ(place, hero.node()->transform().position());

  const auto expectFacing = [&](Vec3 way, float angle) {
    run(2);
    EXPECT_LT(glm::distance(hero.node()->transform().forward(), way), 0.001f) << angle;
    EXPECT_NEAR(hero.motion().GetDirection(), angle, 0.01f);
  };
  // From (8, 3) the point (8, 9) lies straight along z, which is angle 0 on the map although the
  // mount looks to 90.
  hero.motion().RotateTo({8, 0, 9}, 0);
  expectFacing({0, 0, 1}, 0);
  hero.motion().RotateByDir({-1, 0, 0}, 0);
  expectFacing({-1, 0, 0}, -90);
  // 45 degrees lies halfway between z and x, whatever the horse's own direction.
  hero.motion().SetDirection(45);
  expectFacing(normalized(Vec3(1, 0, 1)), 45);
}

TEST_F(Displays, VirtualPointsGrowAndRiseWithTheirFigure) {
  DisplayObjectVx& hero = make(kWithPoints);
  const AttachInfo& dust = attach(hero, eBuff, kDust);
  hero.motion().SetSize(2);
  hero.motion().SetHeightOffset(5);
  run();
  // The point is 2 in front of the figure. Size 2 makes that 4, while the height of 5 is added
  // without being scaled.
  EXPECT_LT(glm::distance(dust.m_ent->transform().position(), Vec3(0, 5, 4)), 0.001f);
}

TEST_F(Displays, AreWhereTheirMountIs) {
  addFile(DataConfig::s_FootShadowID, eResType::eTex, fileOf(Texture2D::white()));
  loadTable();
  UIObjectFactory blobs;
  // The ground is 1 high everywhere, so the horse stands at (5, 1, 3) and its rider, 2 above it,
  // at (5, 3, 3).
  PhysicsWorld::s_GetHeight = [](eWorldType, float, float) { return 1.f; };
  DisplayObjectVx &horse = make(kMount, {5, 3}), &hero = make(kWithPoints);
  const AttachInfo& dust = attach(hero, eBuff, kDust);
  objects.picking().SetMVPObject(hero.GetDisplayHandle());
  horse.motion().SetDirection(90);
  mount(horse, hero);
  hero.look().ForceSetShadowModel(ShadowFeature::kFake);
  // A missing quad counts as all zeros, so the checks below can ask for "no blob" in the same way
  // as for a place.
  const auto blob = [&] {
    run();
    const CombinePlaneInfo* quad = blobs.GetCombineObject(eCombineType::eCT_Shadow)->pool().GetDataById(0);
    return quad ? quad->vertex : Vec4(0);
  };

  EXPECT_EQ(hero.node()->transform().position(), Vec3(5, 3, 3)) << "the camera leaves him in the saddle";
  Vec3 middle;
  ASSERT_TRUE(render.GetCameraWorld(kMain)->GetScreenPosByWorldPos({5, 1, 3}, middle));
  EXPECT_NEAR(middle.x, screenWidth() / 2.f, 1);
  // With the mount turned to 90 the point 2 in front of him lies along x, at 5 + 2 = 7.
  EXPECT_LT(glm::distance(dust.m_ent->transform().position(), Vec3(7, 3, 3)), 0.001f);
  EXPECT_EQ(Image3DPlace(&hero, eMax_Bone), Vec3(5, 3, 3));
  EXPECT_EQ(blob(), Vec4(5, 3, 1, 1));

  // An effect moves the horse after all displays had their turn.
  managers.OnFrame();
  horse.motion().SetPosXYZ(6, 1, 3);
  // Only the late part of the frame runs after the move. What hangs on the rider and his blob have
  // to follow there, or they would trail one picture behind.
  managers.LateUpdate();
  EXPECT_EQ(blobs.GetCombineObject(eCombineType::eCT_Shadow)->pool().GetDataById(0)->vertex, Vec4(6, 3, 1, 1));
  EXPECT_LT(glm::distance(dust.m_ent->transform().position(), Vec3(8, 3, 3)), 0.001f);
  horse.motion().SetPosXYZ(5, 1, 3);

  // A blob vanishes with its figure, and leaves its place to others.
  hero.option()->SetROV(8);
  // The rider's category is masked out, which must take away his blob and also free its place in
  // the pool.
  RenderObjectVisiableMask::OpenMask(8);
  hero.visibility().setIsRoot(true);
  EXPECT_EQ(blob(), Vec4(0));
  EXPECT_EQ(blobs.GetCombineObject(eCombineType::eCT_Shadow)->pool().GetRenderCount(), 0);
  RenderObjectVisiableMask::CloseMask(8);
  run();
  // Only the horse's node is switched off. The rider hangs below it and isn't seen either, so his
  // blob must go as well.
  horse.node()->setActive(false);
  EXPECT_EQ(blob(), Vec4(0));
  horse.node()->setActive(true);
  for (const bool leavesIt : {false, true}) {
    // With this switch the blob stays although its figure is shielded. The last pass leaves it on,
    // so a shielded figure's blob is there for the check below.
    ObjectSingleton::sForceShowShadowWhenShield = leavesIt;
    hero.visibility().SetShield(true);
    EXPECT_EQ(blob(), leavesIt ? Vec4(5, 3, 1, 1) : Vec4(0));
  }
  // Enough other shadows to compete for the places.
  for (int32_t seen = 0; seen < 100; ++seen) blobs.CreateShadow({9, 9, 1, 1});
  EXPECT_EQ(blob(), Vec4(0)) << "the shielded one gives way";
}

// The rider is updated before his horse.
TEST_F(Displays, AppearOnTheirMountWithAllTheyCarry) {
  DisplayObjectVx &hero = make(kArmed), &horse = make(kMount);
  for (DisplayObjectVx* one : {&hero, &horse}) one->option()->SetROV(8);
  // Both are masked out while he mounts, so the seat is taken unseen. After the mask is closed a
  // single frame has to bring rider and sword together.
  RenderObjectVisiableMask::OpenMask(8);
  run(2);
  horse.attachments().AddRefObject(&hero, eRide_link, false);
  run(2);
  RenderObjectVisiableMask::CloseMask(8);
  run();
  EXPECT_TRUE(isDrawn(hero.node()) && isDrawn(partsOf(hero, eWeapon_r)[0]->m_ent.get()));
}

TEST_F(Displays, VanishWholeOnACarrierThatIsntSeen) {
  DisplayObjectVx &horse = make(kMount), &hero = make(kArmed);
  const SceneObject* sword = partsOf(hero, eWeapon_r)[0]->m_ent.get();
  // The mount is hidden before anybody sits on it, so the rider must take over a state that was
  // set earlier and pass it on to his sword.
  horse.visibility().SetVisible(false);
  mount(horse, hero);
  EXPECT_FALSE(hero.visibility().IsShowing() || isDrawn(sword));
  horse.visibility().SetVisible(true);
  run();
  EXPECT_TRUE(hero.visibility().IsShowing() && isDrawn(sword));
}

// Each was hidden by a script, or only with its carrier.
TEST_F(Displays, StayHiddenByThemselvesAndNoLongerThanTheirCarrier) {
  DisplayObjectVx &horse = make(kMount), &hero = make(kArmed);
  const SceneObject *sword = partsOf(hero, eWeapon_r)[0]->m_ent.get(),
                    *shield = attach(hero, eBack, kShield).m_ent.get();
  hero.attachments().SetAttachVisible(eWeapon_r, "sword", false);
  const auto seen = [&] {
    run(2);
    return std::tuple(hero.visibility().IsShowing(), isDrawn(sword), isDrawn(shield));
  };
  // Rider, sword and shield in this order. The sword was hidden by a script and has to stay so
  // throughout, also in the state that counts as whole.
  const std::tuple whole(true, false, true), none(false, false, false);
  EXPECT_EQ(seen(), whole);
  mount(horse, hero);
  EXPECT_EQ(seen(), whole);
  hero.equipment().ChangeEquipment("sword", ePart_body, false);  // its first one

  for (const auto set : {&DisplayVisibility::SetShow, &DisplayVisibility::SetVisible}) {
    (horse.visibility().*set)(false);
    EXPECT_EQ(seen(), none);
    EXPECT_FALSE(hero.visibility().IsDisplayReallyShow(false));
    // IsShow tells only what SetShow has said. The carrier's SetShow reaches the rider's own
    // answer, its SetVisible doesn't, though he is unseen in both cases.
    EXPECT_EQ(hero.visibility().IsShow(), set != &DisplayVisibility::SetShow);
    // He gets off a hidden horse and is seen at once, since it was only the horse that hid him.
    horse.attachments().RemoveRefObject(&hero);
    EXPECT_EQ(seen(), whole) << "he got off";
    (hero.visibility().*set)(false);
    // Now he is hidden himself before he mounts. Showing the horse again must not overrule that.
    mount(horse, hero);
    (horse.visibility().*set)(true);
    EXPECT_EQ(seen(), none) << "he is hidden himself";
    (hero.visibility().*set)(true);
    EXPECT_EQ(seen(), whole);
  }
  horse.visibility().SetShield(true);
  EXPECT_EQ(seen(), none);
  // The shield of the mount reaches its rider as well, but leaves his show switch alone.
  EXPECT_TRUE(hero.visibility().bShield() && hero.visibility().IsShow());
  horse.visibility().SetShield(false);
  EXPECT_EQ(seen(), whole);
  EXPECT_FALSE(hero.visibility().bShield());

  horse.visibility().SetShow(false);
  hero.visibility().SetShow(true);
  EXPECT_EQ(seen(), whole) << "the last word counts";
  EXPECT_TRUE(hero.visibility().IsShow() && !horse.visibility().IsShowing());
  // The horse is hidden already, yet the call counts again and overrules the show that the rider
  // was given in between.
  horse.visibility().SetShow(false);
  EXPECT_EQ(seen(), none);
}

// The row hides it at first, then it is the scripts' affair; copies have it as their figure does.
TEST_F(Displays, ShowWhatTheirRowHidesOnceAScriptWantsIt) {
  constexpr int32_t kSheathed = 50;
  addRow(kSheathed, kPuppet).MakeShow(eWeapon_r, "AID2002|DFTHIDE");
  DisplayObjectVx& hero = make(kSheathed);
  const auto carries = [&](DisplayObjectVx& display) {
    run(3);
    return !partsOf(display, eWeapon_r).empty() && isDrawn(partsOf(display, eWeapon_r)[0]->m_ent.get());
  };
  // Makes a copy with the figure's parts, waits until it is drawn, looks at its weapon and removes
  // it again, so each call starts from the figure's present state.
  const auto copyCarries = [&] {
    DisplayObjectVx& copy = *objects.GetDisplayObject(objects.CloneCutSceneObject(hero.GetDisplayHandle(), true, {}));
    copy.attachments().CopyAttachFeatureByInfo(hero);
    EXPECT_TRUE(runUntil([&] { return isDrawn(copy.node()); }));
    const bool does = carries(copy);
    remove(copy);
    return does;
  };
  EXPECT_FALSE(carries(hero));
  for (const bool shown : {false, true, false}) {
    hero.attachments().SetAttachVisible(eWeapon_r, "sword", shown);
    EXPECT_EQ(std::pair(carries(hero), copyCarries()), std::pair(shown, shown));
    // Off and on without a frame in between. Showing the figure again must not bring back a part
    // that is hidden for itself.
    hero.visibility().SetShow(false);
    hero.visibility().SetShow(true);
    EXPECT_EQ(carries(hero), shown);
  }
  hero.attachments().SetAttachVisible(eWeapon_r, "sword", true);
  // The row still names the sword, but the figure no longer has it, so its copy must not get it
  // from the row.
  hero.attachments().DetachObject(eWeapon_r, "sword", false);
  EXPECT_FALSE(copyCarries());
}

TEST_F(Displays, TakeAllThatHangsOnThemToAnotherCamera) {
  DisplayObjectVx &horse = make(kWithPoints), &hero = make(kArmed);
  const SceneObject *dust = attach(horse, eBuff, kDust).m_ent.get(), *sword = partsOf(hero, eWeapon_r)[0]->m_ent.get();
  mount(horse, hero);
  // There and back again, so each part has to change its layer twice. Only the horse is told, the
  // rider and both parts have to follow.
  for (const eWorldType world : {eWorldType::eSmallPhotoWorld, eWorldType::eTrueWorld}) {
    horse.visibility().setWorldType(world);
    for (const SceneObject* node : std::initializer_list<const SceneObject*>{horse.node(), hero.node(), dust, sword})
      EXPECT_EQ(node->layer(), CullLayerDefine::World2Layer(world)) << node->name();
    EXPECT_EQ(hero.visibility().worldType(), world);
  }
}

TEST_F(Displays, RunAsFastAsTheirMountUntilTheyGetOff) {
  DisplayObjectVx &horse = make(kPlain), &hero = make(kPlain);
  horse.animation().SetAnimationRateByID(kRun, 2);
  // Plays the clip on both, waits until both really play it and gives their rates, the horse's
  // first.
  const auto rates = [&](int32_t animation) {
    for (DisplayObjectVx* one : {&horse, &hero}) one->PlayAnim(animation, 0, true, 0);
    EXPECT_TRUE(
        runUntil([&] { return horse.animation().IsPlayAnim(animation) && hero.animation().IsPlayAnim(animation); }));
    return std::pair(horse.animation().GetAnimationRate(), hero.animation().GetAnimationRate());
  };
  // His own rate, which doesn't count in the saddle but has to be there again once he is off.
  hero.animation().SetAnimationRate(0.5f);
  mount(horse, hero);
  // Changing to and fro several times would show a rate that is multiplied anew at each change: 2,
  // then 4, then 8.
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(rates(kRun), std::pair(2.f, 2.f));
    EXPECT_EQ(rates(kStand), std::pair(1.f, 1.f));
  }
  horse.animation().SetAnimationRateByID(kRun, 3);
  EXPECT_EQ(rates(kRun), std::pair(3.f, 3.f));
  horse.attachments().RemoveRefObject(&hero);
  EXPECT_EQ(rates(kRun), std::pair(3.f, 0.5f));
  EXPECT_EQ(rates(kStand), std::pair(1.f, 0.5f));
}

TEST_F(Displays, StayHiddenAndTintedWithAnotherModel) {
  DisplayObjectVx& ghost = make(kPlain);
  ghost.look().SetColor(0xFF0000);
  ghost.visibility().SetVisible(false);
  ghost.ChangeDisplayID(kMount);
  EXPECT_TRUE(runUntil([&] { return ghost.IsCreated(); }));
  // Some frames with the new model in place, in which it might wrongly appear.
  run(3);
  EXPECT_FALSE(isDrawn(ghost.node()));
  ghost.visibility().SetVisible(true);
  EXPECT_TRUE(isDrawn(ghost.node()));
  EXPECT_EQ(ghost.option()->op()._shareMtrl()->color(), (Color{1, 0, 0, 1}));
}

TEST_F(Displays, AreReadyAtOnceWithAModelFromTheCache) {
  // Leaves its model in the cache, so the change below has nothing to load.
  remove(make(kMount));
  DisplayObjectVx& hero = make(kPlain);
  std::string heard;
  // Added when the plain model is already there, so what is heard comes from the change alone.
  hero.AddCreatedCallBack([&](DisplayObjectVx& one, int32_t, const Value&) {
    heard += one.IsInited() ? "ready " : "not yet ";
  });
  EXPECT_TRUE(hero.ChangeDisplayID(kMount));
  // Checked before any frame has run: the callback came within ChangeDisplayID, and the display
  // was already complete then. After three frames it still must have come only once.
  EXPECT_EQ(heard, "ready ");
  run(3);
  EXPECT_EQ(heard, "ready ");
  EXPECT_TRUE(isDrawn(hero.node()));
}

TEST_F(Displays, GoOnTheirWayWithAnotherModel) {
  Vec3 end;
  DisplayObjectInfo* info = DisplayObjectInfo::Take();
  info->_displayID = kPlain;
  const OnMoveEnd onArrival = [&](Vec3 at, int32_t, const Value&) { end = at; };
  DisplayObjectVx& hero = *objects.GetDisplayObject(objects.CreateDisplayObject(info, 0, 1, {}, {}, onArrival));
  hero.MoveTo({2, 0, 0}, 6);
  hero.motion().RotateByAngle(90, 0.3f);
  run(10);
  hero.ChangeDisplayID(kMount);
  run(5);
  // 15 frames at speed 6 have brought him from 0 to 1.5, a sixtieth of a second each. The frames
  // after the change count like the others, so his way didn't pause for the model.
  EXPECT_NEAR(hero.motion().GetPos().x, 1.5f, 0.1f);
  ASSERT_TRUE(runUntil([&] { return end.x > 0; }));
  EXPECT_EQ(std::tuple(end, hero.motion().GetPos(), hero.motion().GetRotation()),
            std::tuple(Vec3(2, 0, 0), Vec3(2, 0, 0), 90.f));
}

TEST_F(Displays, KeepWhatTheyAreToldWhileTheyLoad) {
  PhysicsWorld::s_GetHeight = [](eWorldType, float, float) { return 3.f; };
  DisplayObjectVx &horse = make(kMount), &ghost = request(kPlain), &mute = request(kPlain), &rider = request(kPlain),
                  &statue = request(kPlain), &armed = request(kArmed);
  ghost.visibility().SetVisible(false);
  ghost.visibility().SetLayer(eCullLayerDefine::eCL_UI);
  ghost.visibility().EnablePhysicsFeature(false);
  ghost.animation().SetAnimationRate(0.5f);
  ghost.animation().SetAnimationRateByID(kStand, 0.5f);
  // He has no such animation, and has to end up standing instead of waiting for it.
  mute.PlayAnim(4711, 0, true, 0);
  statue.animation().SetAnimAutoUpdate(false);
  armed.attachments().SetScaleOffset(eWeapon_r, Vec3(3));
  horse.attachments().AddRefObject(&rider, eRide_link, false);
  // Everybody is to be put on the ground anew, which is 3 high. The rider is left out, his place
  // within the saddle has to stay zero.
  objects.DisplayObjectPosDirty();
  EXPECT_TRUE(runUntil([&] { return mute.animation().GetCurAnim() == kStand; }));
  ASSERT_TRUE(runUntil([&] { return rider.node() && rides(rider, horse); }));
  run(3);
  EXPECT_EQ(rider.node()->transform().localPosition(), Vec3());
  for (const int32_t row : {kPlain, kArmed}) {
    ghost.ChangeDisplayID(row);
    ASSERT_TRUE(runUntil([&] { return ghost.IsCreated() && ghost.animation().GetCurAnim() == kStand; }));
    run(3);
    EXPECT_FALSE(isDrawn(ghost.node()));
    EXPECT_EQ(ghost.findFeature<PhysicsFeature>() != nullptr, row == kArmed);  // a new model brings its own
    EXPECT_EQ(ghost.node()->layer(), eCullLayerDefine::eCL_UI);
    // The rate for all and the one for standing multiply, 0.5 * 0.5 = 0.25. Both were told before
    // the first model came and hold for each later one.
    EXPECT_EQ(ghost.animation().GetAnimationRate(), 0.25f);
  }
  ghost.visibility().SetVisible(true);
  run();
  EXPECT_TRUE(isDrawn(ghost.node()));

  EXPECT_EQ(partsOf(armed, eWeapon_r)[0]->m_ent->transform().localScale(), Vec3(3));
  // With the automatic update off nothing was ever started. Turning it on makes him stand without
  // being told to.
  EXPECT_EQ(statue.animation().GetCurAnim(), 0);
  statue.animation().SetAnimAutoUpdate(true);
  EXPECT_TRUE(runUntil([&] { return statue.animation().GetCurAnim() == kStand; }));
}

TEST_F(Displays, StandStillAlsoWithAnotherModel) {
  // Once played directly and once through an animation tree, since both have to stop and go on in
  // the same way.
  for (const int32_t row : {kPlain, kWithTree}) {
    DisplayObjectVx& statue = make(row);
    const auto shares = [&] { return statue.GetAnimationObject()->playing().pose; };
    statue.PlayAnim(kRun, 0, true, 0);
    ASSERT_TRUE(runUntil([&] { return statue.animation().IsPlayAnim(kRun); }));
    run(12);
    statue.animation().SetAnimAutoUpdate(false);
    const float share = shares().share;
    // The clip has to be well under way, or a pose that fell back to its beginning would pass for
    // the same one.
    EXPECT_GT(share, 0.1f);
    statue.ChangeDisplayID(kMount);
    ASSERT_TRUE(runUntil([&] { return statue.IsCreated() && statue.animation().GetCurAnim() == kRun; }));
    // Time in which the share must not move on. The new model has to hold the exact pose of the
    // old one, not just the same clip.
    run(20);
    EXPECT_EQ(std::tuple(shares().animation, shares().share, shares().waits), std::tuple(kRun, share, false));
    const auto& player = *statue.node()->get<Animation>();
    EXPECT_FALSE(player.isPlaying());
    statue.animation().SetAnimAutoUpdate(true);
    run(2);
    EXPECT_TRUE(player.isPlaying() && statue.animation().IsPlayAnim(kRun));
    remove(statue);
  }
}

TEST_F(Displays, ThatBeganAsAnEffectPlayTheAnimationsOfTheirNewModel) {
  DisplayObjectVx& egg = make(kEgg);
  EXPECT_FALSE(egg.GetAnimationObject());
  egg.ChangeDisplayID(kPlain);
  // Asked for right after the change, when there may be no animation object yet. The wish has to
  // last until there is one.
  egg.PlayAnim(kRun, 0, true, 0);
  EXPECT_TRUE(runUntil([&] { return egg.animation().IsPlayAnim(kRun); }));
}

TEST_F(Displays, EndWithTheirCarrierButNotWithTheirRider) {
  DisplayObjectVx &horse = make(kMount), &first = make(kArmed);
  mount(horse, first);
  remove(first);
  // The rider is removed while he still hangs on the horse, which is reported as an error. It
  // stays the only one of this test.
  EXPECT_EQ(errorsWith("被挂接的形象不能直接销毁"), 1);
  DisplayObjectVx& second = make(kPlain);  // has the first one's handle
  run(3);
  // The horse must not take the newcomer for its lost rider because of the equal handle.
  EXPECT_FALSE(second.node()->transform().parent());

  mount(horse, second);
  horse.attachments().AttachByInfo(DisplayAttachInfo::NewEmpty_Engine(eWeapon_r, kPlain, true, 0));
  // The rider and the attached figure are both in the list now.
  ASSERT_TRUE(runUntil([&] { return horse.option()->_next.size() == 2; }));
  horse.visibility().SetVisible(false);
  horse.visibility().ResetVisibleCondition();
  run(2);
  EXPECT_TRUE(horse.visibility().IsShowing()) << "it doesn't wait for a display that is there";
  remove(horse);
  // Removing the carrier takes along the rider and the attached figure, and that is no error: the
  // count is still 1 from before.
  EXPECT_EQ(std::tuple(objects.DisplayObjectVxNums(), objects.GetObjectsNum(), errors.size()), std::tuple(0, 0, 1));
}

TEST_F(Displays, CarryWhatScriptsAskForByName) {
  // Classes stay registered for the whole program, and another test may have done it before.
  if (!findClass("DisplayAttachInfo")) registerEngineClasses();
  const Value hero(make(kPlain).shared_from_this());
  const Value sword = accessStatic("DisplayAttachInfo", "NewEmpty", {int32_t(eWeapon_r), "sword", false, 0, 0});
  access(sword, "fScale", {2.0});
  EXPECT_EQ(access(hero, "AttachByInfo", {sword}), Value(true));
  EXPECT_EQ(access(hero, "AttachByInfo", {sword}), Value(false)) << "only once";
  // The scale set by name before attaching has arrived in the part.
  EXPECT_EQ(partsOf(display(1), eWeapon_r).at(0)->m_fSize, 2);
}

TEST_F(Displays, KeepWhatIsTheirsThroughAChangeOfTheModel) {
  int arrivals = 0;
  DisplayObjectInfo* info = DisplayObjectInfo::Take();
  info->_displayID = kArmed;
  info->_PickResulf = 7;
  // Adds the number given at creation, which is 1, so the sum shows both that the data came along
  // and that it came once.
  const OnMoveEnd onArrival = [&](Vec3, int32_t, const Value& data) { arrivals += int(data.number()); };
  DisplayObjectVx& hero = *objects.GetDisplayObject(objects.CreateDisplayObject(info, 0, 1, {}, {}, onArrival));
  const AttachInfo& shield = attach(hero, eBack, kShield);
  DisplayObjectVx& rider = make(kPlain);
  mount(hero, rider);
  hero.look().SetGray(true);
  hero.look().SetHeadLightData({0, 3, 0}, Color::white(), 5, 1, true);
  // Holds the old node beyond the change, to see below that the light has moved and wasn't copied.
  const Ref<SceneObject> old = hero.node();

  // A row that doesn't exist is refused, and the figure keeps everything for the real change that
  // follows.
  EXPECT_FALSE(hero.ChangeDisplayID(4711));
  ASSERT_TRUE(hero.ChangeDisplayID(kMount));
  // Neither the shield nor the rider may float in the air while there is no model to carry them.
  EXPECT_FALSE(isDrawn(shield.m_ent.get()) || isDrawn(rider.node()));
  ASSERT_TRUE(runUntil([&] { return isDrawn(hero.node()) && isDrawn(rider.node()); }));
  EXPECT_TRUE(partsOf(hero, eWeapon_r).empty()) << "that was the old row's";
  EXPECT_TRUE(isDrawn(shield.m_ent.get()) && shield.m_ent->transform().isChildOf(hero.node()->transform()));
  EXPECT_TRUE(rides(rider, hero) && hero.option()->_bGray && isMet(hero));
  EXPECT_TRUE(hero.node()->transform().find("HeadSceneLight") && !old->transform().find("HeadSceneLight"));
  EXPECT_EQ(hero.visibility().PickResultObj(), Value(7));
  EXPECT_EQ(objects.shield().ShieldStrategyCount(), 1);
  hero.MoveTo({1, 99, 0}, 10);
  // A distance of 1 at speed 10 takes 6 frames. Four more would show a second arrival.
  run(10);
  EXPECT_EQ(arrivals, 1);

  classOf<DisplayObjectVx>();
  const Value asScriptsHoldIt = Value(rider.shared_from_this());
  // Scripts pass numbers as doubles, so the row has to be converted on the way.
  ASSERT_EQ(access(asScriptsHoldIt, "ChangeDisplayID", {double(kArmed)}), Value(true));
  access(asScriptsHoldIt, "SetSizeXYZ", {2.0, 2.0, 2.0});
  EXPECT_EQ(rider.motion().GetSize(), 2);
  EXPECT_TRUE(runUntil([&] { return rider.node() && rides(rider, hero); }));
}

TEST_F(Displays, AreCopiedWithoutTiesToTheOriginal) {
  DisplayObjectVx& hero = make(kArmed);
  attach(hero, eBack, kShield);
  hero.look().setAfterImageDuration(3);
  int ended = 0;
  hero.AddDestoryNotify([&](DisplayObjectVx&) { ++ended; });
  const auto clone = [&] { return objects.CloneCutSceneObject(hero.GetDisplayHandle(), true, {}); };
  // The copy ends first, and whoever listens for the hero's end must not hear of that.
  remove(*objects.GetDisplayObject(clone()));
  run(3);
  EXPECT_EQ(ended, 0) << "what listens to the hero goes on";
  DisplayObjectVx& copy = *objects.GetDisplayObject(clone());
  copy.attachments().CopyAttachFeatureByInfo(hero);
  // The original goes while the copy's parts may still be loading, so they must not depend on it.
  remove(hero);
  ASSERT_TRUE(runUntil([&] { return isDrawn(partsOf(copy, eBack).at(0)->m_ent.get()); }));
  // The row and the copying could each bring a sword, but there must be only one.
  EXPECT_EQ(partsOf(copy, eWeapon_r).size(), 1);
  EXPECT_EQ(copy.look().afterImageDuration(), 3);
}

TEST_F(Displays, StandOnTheGroundAndWalkTheWorldsWays) {
  float ground = 2;
  // It refers to the local, so changing the variable moves the ground at once.
  PhysicsWorld::s_GetHeight = [&](eWorldType, float, float) { return ground; };
  PhysicsWorld::s_GetPath = [](float, float, float x, float z, PhysicsWorld::Path& path) {
    path.Add({x, 0, 0});
    path.Add({x, 0, z});
    return x > 0;
  };
  DisplayObjectVx& hero = make(kPlain);
  // Nobody notices the new height by himself. DisplayObjectPosDirty makes the figures ask again in
  // the next frame.
  ground = 5;
  objects.DisplayObjectPosDirty();
  run();
  EXPECT_EQ(hero.motion().GetPos().y, 5);

  // The hook fills in corners but returns false for an x that isn't above 0. The answer decides,
  // and the corners are dropped.
  EXPECT_EQ(hero.motion().Go({-1, 0, 1}, 10, 0).Count, 0);
  EXPECT_EQ(hero.motion().Go({1, 0, 2}, 10, 0).Count, 2);
  run(30);
  // The way is 1 along x and 2 along z, 3 in all. At speed 10 that takes 18 of the 30 frames. The
  // height comes from the ground and not from the corners, which have 0.
  EXPECT_EQ(hero.motion().GetPos(), Vec3(1, 5, 2));

  objects.DisplayObjectPosDirty();
  hero.motion().SetPosXYZ(0, 9, 0);
  run();
  // A height given after the mark wins over the ground.
  EXPECT_EQ(hero.motion().GetPos().y, 9);
}

TEST_F(Displays, CarryThingsOnVirtualPoints) {
  DisplayObjectVx& hero = make(kWithPoints, {3, 0});
  const AttachInfo& dust = attach(hero, eBuff, kDust);
  hero.motion().SetDirection(90);
  run();
  // The point is 2 in front of him, and he looks along x, so the dust is at 3 + 2 = 5.
  EXPECT_LT(glm::distance(dust.m_ent->transform().position(), Vec3(5, 0, 0)), 0.001f);

  // These references turn empty when their object is destroyed, which tells the point from the
  // model.
  const Ref<SceneObject> point = hero._GetBoneObject(eBuff), model = hero.node();
  remove(hero);
  DisplayObjectVx& next = make(kPlain);
  // The next figure gets the very same node back from the cache. The virtual point belonged to the
  // old row and must not come along with it.
  EXPECT_EQ(next.node(), model.get());
  EXPECT_FALSE(point || next._GetBoneObject(eBuff));
}

}  // namespace
}  // namespace client
