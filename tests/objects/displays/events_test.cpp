// Figures that are told events, and the companions of their animations.
#include "objects/animation/ConcomitantEffect.h"
#include "tests/objects/displays/event_world.h"

namespace client {
namespace {

// Tells events to figures and checks, some frames later, what they play and what their callbacks
// have reported. The tests go from single events and their interruption to changes of tree, state
// and model, then to riders and hanging things, and last to the companions that animations bring
// along. Many of them count frames of about a sixtieth of a second against clips of half a second
// and a whole one. A test that clears heard looks only at the reports that come after it.
class Events : public EventWorld {};

TEST_F(Events, PlayTheirAnimationsInTurnAndReturnToTheRoot) {
  DisplayObjectVx& hero = figure();
  EXPECT_EQ(doing(hero), is(kIdle, kStand));
  tell(hero, kCombo);
  // After 20 frames, about a third of a second, strike is still playing. After 46 it is fall, and
  // about 0.77 of 1.5 seconds have passed: the process of a half is that of both clips together.
  run(20);
  EXPECT_EQ(doing(hero), is(kCombo, kStrike));
  run(26);
  EXPECT_EQ(doing(hero), is(kCombo, kFall));
  EXPECT_NEAR(hero.animation().GetAnimationProcess(), 0.5f, 0.02f);
  // The change from strike to fall isn't an end. One report comes when the whole event is over.
  EXPECT_EQ(heard, "");
  run(50);
  EXPECT_EQ(doing(hero), is(kIdle, kStand));
  EXPECT_EQ(heard, "end4 ");

  hero.animation().SetRootAnimClip(kWalk);
  // At double speed, 18 frames cover about 0.6 seconds of the clip, enough to finish strike. The
  // root is still the idle event, but now it runs.
  hero.animation().SetAnimationRate(2);
  tell(hero, kSwing);
  run(18);
  EXPECT_EQ(doing(hero), is(kIdle, kRun));
  EXPECT_TRUE(errors.empty()) << errors.front();
}

TEST_F(Events, InterruptByTheirLevelsAndProtection) {
  DisplayObjectVx& hero = figure();
  // The frames matter as much as the levels. After 5 frames swing holds out against a skill and a
  // skill even against dying; after 22 both give way. Hurt gets through to swing at once, and
  // event 0 leads back to the root.
  const struct {
    int32_t first, framesLater, second, wanted;
  } cases[] = {
      {kWalk, 5, kSwing, kSwing},  {kSwing, 5, kWalk, kSwing},  {kSwing, 25, kWalk, kSwing},  {kSwing, 5, kHurt, kHurt},
      {kSwing, 5, kCombo, kCombo}, {kSwing, 5, kSkill, kSwing}, {kSwing, 22, kSkill, kSkill}, {kSkill, 5, kDie, kSkill},
      {kSkill, 22, kHurt, kHurt},  {kWalk, 5, kSkill, kSkill},  {kHurt, 0, kSwing, kHurt},    {kSwing, 0, kHurt, kHurt},
      {kDie, 5, 0, kIdle},         {kWalk, 5, kUnknown, kWalk}, {kWalk, 5, 4711, kWalk},      {kWalk, 5, -1, kWalk},
  };
  for (const auto& c : cases) {
    hero.animation().ReSetEvent(0);
    tell(hero, c.first);
    run(c.framesLater);
    heard.clear();
    tell(hero, c.second);
    run();
    EXPECT_EQ(doing(hero).first, c.wanted) << c.first << " then " << c.second << " after " << c.framesLater;
    // One interruption with the number of the first event is expected in every row, also where
    // that event goes on.
    EXPECT_EQ(heard, "cut" + toText(c.first) + " ");
  }
  // One complaint for each of the numbers 50, 4711 and -1, which have no node.
  EXPECT_EQ(errorsWith("无效的动画事件"), 3);
}

TEST_F(Events, StartAgainOrGoOnWhenTheyAreRepeated) {
  DisplayObjectVx& hero = figure();
  // Both are told again after 20 frames. Two frames later swing must be near its beginning,
  // whereas walk has gone on to 22 frames, about 0.37 seconds.
  for (const auto& [event, seconds] : {std::pair(kSwing, 0.0f), std::pair(kWalk, 0.35f)}) {
    hero.animation().ReSetEvent(0);
    tell(hero, event);
    run(20);
    tell(hero, event);
    run(2);
    EXPECT_NEAR(hero.animation().GetAnimTime(), seconds, 0.04f) << event;
  }
}

// Both events play strike, so the end of the first must not be taken for that of the second.
// Strike lasts about 30 frames, and the counts from 1 to 39 put the change before that moment, on
// it and after it.
TEST_F(Events, TellTheirOwnEndOnce) {
  DisplayObjectVx& hero = figure();
  for (int frames = 1; frames < 40; ++frames) {  // also just when the one before ends
    hero.animation().ReSetEvent(0);
    tell(hero, kSwing);
    run(frames);
    heard.clear();
    tell(hero, kHurt);
    run(2);
    EXPECT_EQ(heard, "cut3 ") << frames;
    run(60);
    EXPECT_EQ(heard, "cut3 end5 ") << frames;
  }
}

// Whoever was first hears of it, and whoever asks for the same event again hears nothing.
TEST_F(Events, ThatStartAgainEndForTheFirstOne) {
  DisplayObjectVx& hero = figure();
  tell(hero, kSwing);
  run(20);
  // Swing would be over after about 30 frames. That 20 more bring no end shows that it began anew,
  // and the end that comes later goes to the callback of the first request.
  hero.animation().FastPassEvent(kSwing, {}, [&](const Value&, int32_t) { heard += "second "; }, 0);
  run(20);
  EXPECT_EQ(heard, "cut3 ") << "from its beginning";
  run(40);
  EXPECT_EQ(heard, "cut3 end3 ");
}

// The first report ends the wait, and the two frames after it add one each. The figure remains in
// the event all the while, so its removal still counts as an interruption.
TEST_F(Events, ThatStayTellTheirEndInEachFrame) {
  DisplayObjectVx& hero = figure();
  tell(hero, kDie, 0.5f);
  ASSERT_TRUE(runUntil([&] { return !heard.empty(); }));
  run(2);
  EXPECT_EQ(heard, "end6 end6 end6 ");
  EXPECT_EQ(doing(hero), is(kDie, kFall));
  remove(hero);
  EXPECT_EQ(heard, "end6 end6 end6 cut6 ");
}

TEST_F(Events, LeaveWhatIsPlayedAtOnce) {
  for (const bool pose : {false, true}) {
    // Taken with request(), so the order comes before the model is there and has to be kept until
    // then.
    DisplayObjectVx& hero = request(kWithTree);
    pose ? hero.animation().SetAnimPercentByAnimId(kFall, 1) : hero.PlayAnim(kFall, 0, true, 0);
    ASSERT_TRUE(runUntil([&] { return hero.animation().GetCurAnim() == kFall; }));
    run(5);
    // The animation changes but the event doesn't: the figure is still idle as far as its tree
    // knows. The same must hold after a change of model, and an event told later takes over again.
    EXPECT_EQ(doing(hero), is(kIdle, kFall));
    hero.ChangeDisplayID(kMount);
    hero.PlayAnim(kRun, 0, true, 0);
    ASSERT_TRUE(runUntil([&] { return hero.animation().GetCurAnim() == kRun; }));
    run(5);
    EXPECT_EQ(doing(hero), is(kIdle, kRun));
    tell(hero, kSwing);
    ASSERT_TRUE(runUntil([&] { return doing(hero) == is(kSwing, kStrike); }));
  }
}

// Whoever waits for the end of an event hears that there will be none.
TEST_F(Events, AreInterruptedWithTheirTreeAndWithTheModel) {
  DisplayObjectVx& hero = figure();
  const std::function<void()> changes[] = {[&] { hero.animation().SetUseAnimationEventTree(false, 0); },
                                           [&] { hero.ChangeDisplayID(kMount); }};
  for (const auto& change : changes) {
    // The first change has switched the tree off, so it is put back before swing is told again.
    hero.animation().SetUseAnimationEventTree(true, 1);
    run(2);
    tell(hero, kSwing);
    run(5);
    heard.clear();
    // No frame runs between the change and the check: the interruption must be reported within the
    // call itself.
    change();
    EXPECT_EQ(heard, "cut3 ");
  }
}

TEST_F(Events, OfANewTreeBeginInTheSameFrame) {
  DisplayObjectVx& hero = figure();
  const auto sitting = std::make_shared<AnimationEventTree>();
  // The root has no number and brings only a clip. One frame after the change of tree, that clip
  // must be playing.
  sitting->m_allStateRoot.emplace_back(std::make_unique<AnimationEventLeaf>())->m_reflectionClipID = {kFall};
  AnimationEventTree::s_AllAnimationEventTree.push_back(sitting);
  hero.animation().SetUseAnimationEventTree(true, 2);
  run();
  EXPECT_EQ(hero.animation().GetCurAnim(), kFall);
}

TEST_F(Events, MayBeFollowedFromWithinTheirCallback) {
  DisplayObjectVx& hero = figure();
  // Walk is told while swing is just ending. The return to the root that follows an end must not
  // undo it.
  hero.animation().FastPassEvent(kSwing, {}, [&](const Value&, int32_t) { tell(hero, kWalk); }, 0);
  run(40);
  EXPECT_EQ(doing(hero), is(kWalk, kRun));
  // Here the callback replaces the model from under the event that is calling it. The new one must
  // still appear.
  hero.animation().FastPassEvent(kSwing, {}, [&](const Value&, int32_t) { hero.ChangeDisplayID(kMount); }, 0);
  EXPECT_TRUE(runUntil([&] { return hero.GetDisplayID() == kMount && isDrawn(hero.node()); }));
}

TEST_F(Events, StartFromTheRootOfTheGamesState) {
  DisplayObjectVx& hero = figure();
  hero.animation().SetCurGameState(1);
  tell(hero, kIdle);
  run();
  EXPECT_EQ(doing(hero), is(kIdle, kRun));
  // The tree has only the states 0 and 1. With any of these two numbers the figure is expected to
  // complain and go on from the root of state 1, which runs.
  for (const int32_t state : {2, -1}) {
    hero.animation().SetCurGameState(state);
    tell(hero, kSwing);
    run(40);
    EXPECT_EQ(doing(hero), is(kIdle, kRun));
  }
  EXPECT_GT(errorsWith("没有对应的动画状态"), 0);

  // The state is set before there is anything to play it and must be remembered until the model
  // has come.
  DisplayObjectVx& recruit = request(kWithTree);  // his model isn't there yet
  recruit.animation().SetCurGameState(1);
  EXPECT_TRUE(runUntil([&] { return recruit.animation().GetCurAnim() == kRun; }));
}

TEST_F(Events, ThatANewTreeRefusesLeaveItPlayingItsRoot) {
  DisplayObjectVx& hero = figure();
  const auto sitting = std::make_shared<AnimationEventTree>();
  sitting->m_allStateRoot.emplace_back(std::make_unique<AnimationEventLeaf>())->m_reflectionClipID = {kFall};
  AnimationEventTree::s_AllAnimationEventTree.push_back(sitting);
  hero.animation().SetUseAnimationEventTree(true, 2);
  // The new tree has no walk below its root. The refusal comes before the first frame and must not
  // keep the root from starting.
  tell(hero, kWalk);
  run();
  EXPECT_EQ(hero.animation().GetCurAnim(), kFall);
}

TEST_F(Events, ReturnToTheirParentWhateverAnyoneDidBefore) {
  enum : int32_t { kRest = 20, kParry, kAnswer };
  // Without a protected time, the rest can be broken off after the three frames below.
  add(kRest, {kStand}, 0).m_fProtectedTime = 0;
  add(kParry, {kStrike}, 0);
  add(kAnswer, {kFall}, 0).m_endReturn = Node::kToParent;
  const auto guard = std::make_shared<AnimationEventTree>();
  AnimationEventLeaf* leaf = &*guard->m_allStateRoot.emplace_back(std::make_unique<AnimationEventLeaf>());
  leaf->m_nNodeID = kRest;
  for (const int32_t event : {kParry, kAnswer}) {
    const auto& inner = leaf->m_childs[event] = std::make_unique<AnimationEventLeaf>();
    inner->m_nNodeID = event;
    // Makes a chain: exchange() gives the new leaf the old one as its parent and steps down to it.
    // Parry thus lies below rest, and answer below parry.
    inner->m_parent = std::exchange(leaf, &*inner);
  }
  AnimationEventTree::s_AllAnimationEventTree.push_back(guard);

  DisplayObjectVx &veteran = figure(), &recruit = figure();
  // The same figure goes twice and then a fresh one, all with the same shared tree. Whatever the
  // first round leaves in it would show in the later ones.
  for (DisplayObjectVx* fighter : {&veteran, &veteran, &recruit}) {
    fighter->animation().SetUseAnimationEventTree(true, 2);
    fighter->animation().SetRootAnimClip(kWalk);
    run(3);
    tell(*fighter, kParry);
    run(25);  // it is protected before
    tell(*fighter, kAnswer);
    ASSERT_TRUE(runUntil([&] { return doing(*fighter) == is(kAnswer, kFall); }));
    // Answer goes back one step, to parry, which plays strike once more. Only when that is over
    // does the figure reach the root, with the clip that was set for it.
    ASSERT_TRUE(runUntil([&] { return doing(*fighter).first == kParry; }));
    EXPECT_EQ(doing(*fighter), is(kParry, kStrike));
    ASSERT_TRUE(runUntil([&] { return doing(*fighter).first == kRest; }));
    EXPECT_EQ(doing(*fighter), is(kRest, kRun));
  }
}

TEST_F(Events, OfSkillsBringTheirOwnAnimation) {
  // The function gets the extra value of the event and returns the animation. The node says
  // strike, but the 4 that is passed along makes it fall.
  AEvent::RegSpecialEvent(kSkill, [](int32_t, const Value& extra) { return int32_t(extra.number()); });
  DisplayObjectVx& hero = figure();
  hero.animation().FastPassEvent(kSkill, int32_t(kFall), {}, 0);
  run();
  EXPECT_EQ(doing(hero), is(kSkill, kFall));
}

// A missing model and a missing tree are different: the first makes the event wait, the second
// drops it. Neither the plain row nor the unknown tree 4711 leaves anything behind for tree 1,
// which plays a walk told afterwards.
TEST_F(Events, WaitForTheModelAndAreDroppedWithoutATree) {
  DisplayObjectVx& hero = request(kWithTree);
  tell(hero, kWalk);
  EXPECT_TRUE(runUntil([&] { return hero.animation().GetCurAnim() == kRun; }));

  DisplayObjectVx& plain = make(kPlain);
  tell(plain, kWalk);
  run(3);
  EXPECT_EQ(heard, "") << "nobody plays it";
  plain.animation().SetUseAnimationEventTree(true, 4711);
  tell(plain, kWalk);
  run(3);
  EXPECT_FALSE(plain.animation().GetCurAniEventLeaf());
  plain.animation().SetUseAnimationEventTree(true, 1);
  tell(plain, kWalk);
  EXPECT_TRUE(runUntil([&] { return plain.animation().GetCurAnim() == kRun; }));
  // After the tree has been switched off by a call, an event is answered with its end at once,
  // without a frame between. On the plain row, which had no tree to begin with, nothing was
  // reported.
  plain.animation().SetUseAnimationEventTree(false, 0);
  heard.clear();
  tell(plain, kWalk);
  EXPECT_EQ(heard, "end2 ") << "a story has switched it off: whoever waits doesn't wait for ever";
}

TEST_F(Events, ReachRidersAndThePartsThatFollow) {
  DisplayObjectVx &horse = figure(kMount), &rider = figure();
  horse.attachments().AddRefObject(&rider, eBoneName::eRide_link, false);
  // This makes the things on the back follow the horse. The sword hangs there first, so that the
  // search for someone to play has to get past a thing without clips.
  horse.attachments().SetAttachSyn(eBoneName::eBack, true, 0);
  attach(horse, eBoneName::eBack, kSword);  // can play nothing, and keeps nobody else from it
  const AttachInfo& wings = attach(horse, eBoneName::eBack, kPuppet);
  ASSERT_TRUE(runUntil([&] { return wings.m_aobj->HasAnimation(kStand); }));

  tell(horse, kWalk);
  ASSERT_TRUE(runUntil([&] { return wings.m_aobj->GetCurAni() == kRun; }));
  EXPECT_EQ(doing(rider), is(kWalk, kRun));
  horse.animation().ReSetEvent(0);
  EXPECT_TRUE(runUntil([&] { return wings.m_aobj->GetCurAni() == kStand; }));
  // Rider and wings play the event too, yet one report is expected and not three.
  heard.clear();
  tell(horse, kSwing);
  run(40);
  EXPECT_EQ(heard, "end3 ") << "only the horse tells";

  DisplayObjectVx& dog = figure();
  // A companion that hangs on no bone must be reached as well as the rider in the saddle.
  horse.attachments().AddRefObject(&dog, eBoneName::eMax_Bone, false);  // on no bone
  tell(horse, kWalk);
  run();
  EXPECT_EQ(doing(dog), is(kWalk, kRun));
}

TEST_F(Events, ReachThoseThingsOfABoneThatTheRowNames) {
  DISPLAYCONFIG& row = addRow(20, kHorse);
  row._nAnimTree = 1;
  // Each part is followed by its own word: the puppet with DFTIND must stay out of it, and the
  // horse with DFTSYN must follow. The order in the string is also that of the list, so things[1]
  // is the horse.
  row.MakeShow(eBoneName::eBack, "AID2000|DFTIND|AID2001|DFTSYN");
  DisplayObjectVx& angel = figure(20);
  const AttachFeature::Parts& things = partsOf(angel, eBoneName::eBack);
  ASSERT_EQ(things.size(), 2u);
  tell(angel, kWalk);
  EXPECT_TRUE(runUntil([&] { return things[1]->m_aobj->GetCurAni() == kRun; }));
  EXPECT_NE(things[0]->m_aobj->GetCurAni(), kRun);
  // What holds for events holds for an animation played directly too.
  angel.PlayAnim(kFall, 0, true, 0);
  EXPECT_TRUE(runUntil([&] { return things[1]->m_aobj->GetCurAni() == kFall; }));
}

TEST_F(Events, ThingsAndRidersGoOnPlayingWhereverTheyHang) {
  DisplayObjectVx &first = figure(), &second = make(kPlain), &horse = make(kMount);
  // Asks the component itself. The right clip could be set and still stand still after being hung
  // elsewhere.
  const auto moves = [](const SceneObject* node) { return node->get<Animation>()->isPlaying(); };
  attach(first, eBoneName::eBack, kHorse);
  const AttachInfo& wings = attach(second, eBoneName::eBack, kHorse);
  ASSERT_TRUE(runUntil([&] { return wings.m_aobj->HasAnimation(kStand); }));
  run(3);
  EXPECT_TRUE(moves(wings.m_ent.get()));
  // The wings move over to the new model. The entry is the same one as before, so the reference
  // stays good, but it has to wait until they are attached again.
  second.ChangeDisplayID(kMount);
  ASSERT_TRUE(runUntil([&] { return second.IsCreated() && wings.IsAttached(); }));
  EXPECT_TRUE(moves(wings.m_ent.get()));

  horse.attachments().AddRefObject(&first, eBoneName::eRide_link, false);
  run(3);
  // Now the one below is replaced. The rider must be put onto the new model and go on moving.
  horse.ChangeDisplayID(kPlain);
  ASSERT_TRUE(runUntil([&] { return horse.IsCreated() && first.node()->transform().parent(); }));
  EXPECT_TRUE(moves(first.node()));
}

TEST_F(Events, CompanionsWithoutAFigureLiveAsLongAsTheirSound) {
  const auto sound = std::make_shared<ConcomitantEffectData>();
  sound->m_AudioID = 1;
  sound->m_fAudioDelayTime = 0.5f;
  ConcomitantEffect companion(0, sound, {});
  // Five steps of half a second make 2.5 seconds, of which the first 0.5 is the delay of the
  // sound. A hundredth more and the companion is done.
  for (int i = 0; i < 5; ++i) EXPECT_TRUE(companion.UpdateState(0.5f)) << i;
  EXPECT_FALSE(companion.UpdateState(0.01f));
  // One that has been destroyed must say so at its next update, whatever time it had left.
  ConcomitantEffect cleared(0, sound, {});
  cleared.Destroy();
  EXPECT_FALSE(cleared.UpdateState(0.01f));
}

TEST_F(Events, StartTheCompanionsOfTheirAnimations) {
  const auto dust = std::make_shared<ConcomitantEffectData>();
  dust->m_uEffectID = kDust;
  dust->m_fEffectDelayTime = 0.1f;
  dust->m_fEDestroyTime = 0.5f;
  dust->m_bFollower = dust->m_bDependObject = true;
  ConcomitantEffectData::s_AlldicConcomitant[7] = dust;
  // Strike names a companion that doesn't exist, and the table ends before fall.
  ConcomitantEffectData::s_AllAnimConcomitant[kPuppet][0] = {{0, 0, 7, 8}, {4, Vec3()}};
  DisplayObjectVx& hero = figure();
  // Searches anew each time, since the effect comes and goes. Don't keep the pointer over a frame.
  const auto effect = [&]() -> ObjectWrapper* {
    for (const auto& [handle, object] : objects._GetObjectMap(false))
      if (object->GetObjectType() == eObjectType::eEffectObject) return &*object;
    return nullptr;
  };
  // The dust is delayed by 0.1 seconds, about 6 frames: after 3 it must not be there, after 9 it
  // must. This works only if no effect is left from before.
  const auto start = [&] {
    hero.PlayAnim(kRun, 0, true, 0);
    run(3);
    EXPECT_FALSE(effect());
    run(6);
    EXPECT_TRUE(effect());
  };

  start();
  // The effect follows its figure, so the ground position 4, 5 must show up in it as 4, 0, 5.
  hero.SetPos(4, 5);
  run();
  EXPECT_EQ(effect()->GetPos(), Vec3(4, 0, 5));
  for (const bool shown : {false, true}) {
    hero.visibility().SetShow(shown);
    run();
    EXPECT_EQ(isDrawn(effect()->GetObject()), shown) << "it is seen with its figure";
  }
  run(30);
  EXPECT_FALSE(effect()) << "its time is over";
  // Neither of the two has a companion to start, but both must put an end to the one that run has
  // brought.
  for (const int32_t other : {kStrike, kFall}) {
    start();
    hero.PlayAnim(other, 0, true, 0);
    run(10);
    EXPECT_FALSE(effect());
  }
  // Companions belong to the animation and not to the event, so they must come without a tree too.
  // The effect takes the layer of the figure's world and goes when the figure is removed.
  hero.animation().SetUseAnimationEventTree(false, 0);
  hero.visibility().setWorldType(eWorldType::eCutSceneWorld);
  start();
  EXPECT_EQ(effect()->GetObject()->layer(), eCullLayerDefine::eCL_CutSceneWorld);
  remove(hero);
  EXPECT_FALSE(effect());
}

}  // namespace
}  // namespace client
