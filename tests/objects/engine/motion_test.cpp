// Moving, turning and playing animations.
#include "components/picking/PhysicsWorld.h"
#include "engine/EngineBridge.h"
#include "tests/objects/object_world.h"

namespace client {
namespace {

using Motion = ObjectWorld;

TEST_F(Motion, APathIsWalkedOnTheGroundAndItsEndMaySendItOn) {
  // The ground rises by a tenth of x, so 1.5 along the way is 0.15 high and the 7 in the path is
  // ignored. The function is static and is taken away again at the end.
  PhysicsWorld::s_GetHeight = [](eWorldType, float x, float) { return x / 10; };
  DynamicObject& walker = makeReady(kModel);
  std::vector<Vec3> arrivals;
  walker.SetListener(
      [&](Vec3 at, int32_t, const Value&) {
        arrivals.push_back(at);
        // The next walk starts inside the arrival callback, so finishing the old one must not end
        // it. After z = 4 this happens twice, up to z = 6.
        if (arrivals.size() < 3) EXPECT_TRUE(walker.MoveTo(at.x, at.z + 1, 6));
      },
      {}, {});
  const Vec3 path[] = {{3, 7, 0}, {3, 0, 0}, {3, 0, 4}};
  walker.Go(path, 6, 0.1f);
  // A frame is a sixtieth of a second: 15 of them at speed 6 make 1.5.
  run(15);
  EXPECT_NEAR(walker.GetPos().x, 1.5f, 0.01f);
  EXPECT_NEAR(walker.GetPos().y, 0.15f, 0.01f);
  EXPECT_NEAR(walker.GetRotate(), 90, 0.01f);
  walker.SetMoveSpeed(3);
  run(10);
  EXPECT_NEAR(walker.GetPos().x, 2, 0.01f);
  // At speed 3 a second covers 3 units: the last one up to the corner at x = 3 and two more along
  // z.
  run(60);
  EXPECT_NEAR(walker.GetPos().z, 2, 0.01f) << "no time is lost at corners";
  EXPECT_NEAR(walker.GetRotate(), 0, 0.01f);
  run(100);
  EXPECT_EQ(arrivals, (std::vector<Vec3>{{3, 0.3f, 4}, {3, 0, 5}, {3, 0, 6}}));
  EXPECT_EQ(walker.DynamicState(), 0);
  PhysicsWorld::s_GetHeight = {};
}

TEST_F(Motion, NobodyArrivesBeforeHisModelIsThere) {
  // A damaged model is never ready, but its owner still hears of the arrival.
  for (const auto& [model, wanted] : {std::pair(kModel, "ready arrived "), std::pair(kDamaged, "arrived ")})
    for (const bool straight : {true, false}) {
      std::string heard;
      auto& walker = make(model, {}, [&](EngineObject&, uint32_t, const Value&) { heard += "ready "; });
      walker.SetListener([&](Vec3, int32_t, const Value&) { heard += "arrived "; }, {}, {});
      const Vec3 path[] = {{0.01f, 0, 0}};
      // The way is shorter than the 0.1 of a single frame. It would be over before the model is
      // loaded, so the arrival has to be held back.
      straight ? void(walker.MoveTo(0.01f, 0, 6)) : walker.Go(path, 6, 0);
      ASSERT_TRUE(runUntil([&] { return heard.find("arrived") != heard.npos; }));
      run(2);
      EXPECT_EQ(heard, wanted);
      EXPECT_EQ(walker.GetPos(), path[0]);
      remove(walker, false);
    }
}

TEST_F(Motion, WhoWalksRoundACornerStandsOnIt) {
  DynamicObject& walker = makeReady(kEffect);
  const Vec3 path[] = {{0.35f, 0, 0}, {0.35f, 0, 1}};
  walker.Go(path, 6, 0);
  // Three frames cover 0.3. The fourth has 0.1 to go but stops at the corner, 0.05 further on. The
  // fifth adds the saved 0.05 to its own 0.1 and reaches z = 0.15.
  run(3);
  EXPECT_NEAR(walker.GetPos().x, 0.3f, 0.01f);
  run();
  EXPECT_EQ(walker.GetPos(), path[0]);
  run();
  EXPECT_LT(glm::distance(walker.GetPos(), Vec3(0.35f, 0, 0.15f)), 0.01f) << "and no time is lost";
}

TEST_F(Motion, ShortPiecesTakeNoMoreTimeThanALongOne) {
  DynamicObject& walker = makeReady(kEffect);
  std::vector<Vec3> path;
  // 60 pieces of 0.05 make 3 units, or 30 frames at speed 6. One frame has to get through two
  // pieces.
  for (int i = 1; i <= 60; ++i) path.push_back({0.05f * float(i), 0, 0});
  walker.Go(path, 6, 0.2f);
  for (int i = 1; i < 30; ++i) {
    run();
    ASSERT_NEAR(walker.GetPos().x, 0.1f * float(i), 0.051f);  // he stands on the corners
    // The turn may take 0.2 seconds, which is 12 frames. It must be over at the 13th, although new
    // pieces have begun meanwhile.
    if (i == 13) EXPECT_NEAR(walker.GetRotate(), 90, 0.01f) << "nor does his turn";
  }
  run(4);
  EXPECT_EQ(walker.DynamicState(), 0);
  EXPECT_NEAR(walker.GetRotate(), 90, 0.01f);
}

TEST_F(Motion, WhomAJoystickSendsOnInEachFrameLooksWhereHeGoes) {
  DynamicObject& walker = makeReady(kEffect);
  for (const auto& [way, yaw] : {std::pair(Vec3(1, 0, 0), 90.f), {Vec3(0, 0, -1), 180.f}}) {
    for (int i = 0; i < 60; ++i) {
      // The goal is always one unit ahead, so he does not arrive, and each frame starts the path
      // and its turn of 0.1 seconds afresh. The turn must still come to its end.
      const Vec3 path[] = {walker.GetPos() + way};
      walker.Go(path, 6, 0.1f);
      run();
    }
    EXPECT_NEAR(walker.GetRotate(), yaw, 1);
  }
}

TEST_F(Motion, WhoIsThrownOnTheWayGoesOnFromThere) {
  DynamicObject& walker = makeReady(kEffect);
  std::vector<Vec3> arrivals;
  walker.SetListener([&](Vec3 at, int32_t, const Value&) { arrivals.push_back(at); }, {}, {});
  const Vec3 path[] = {{1, 0, 0}, {1, 0, 1}};
  const struct {
    bool straight;
    Vec3 thrownAt;
    float near = 0.1f;
  } cases[] = {{true, {}}, {true, {0.5f, 0, 0.5f}}, {false, {}}, {false, {0.5f, 0, 0}}, {false, {1, 0, 1}, 0}};
  for (const auto& c : cases) {
    walker.SetPos({});
    c.straight ? void(walker.MoveTo(1, 1, 6)) : walker.Go(path, 6, 0);
    while (glm::distance(walker.GetPos(), c.thrownAt) > c.near) run();
    walker.SetPos({3, 0, 0});
    run();
    // One frame later he is 0.1 from where he was put. He has neither jumped back to his old way
    // nor lost the frame.
    EXPECT_NEAR(glm::distance(walker.GetPos(), Vec3(3, 0, 0)), 0.1f, 0.01f);
    if (!c.straight) {
      run();
      // His forward direction must be the one in which he now walks, and not that of the old
      // piece.
      EXPECT_LT(glm::distance(walker.GetMapTurn() * Vec3(0, 0, 1), normalized(walker.GetPos() - Vec3(3, 0, 0))), 0.01f);
    }
    // 40 frames are enough for 4 units; the longest way left, by way of (1, 0, 0), is 3.
    run(40);
    EXPECT_EQ(arrivals, std::vector<Vec3>{Vec3(1, 0, 1)});
    arrivals.clear();
  }
  // Unless he has forgotten where to.
  walker.Go(path, 6, 0);
  run(2);
  const float yaw = walker.GetRotate();
  // With the goal forgotten, the place he is put at counts as his arrival, and he does not turn
  // towards anything.
  walker.StopImp();
  walker.SetPos({0, 0, 5});
  run(2);
  EXPECT_EQ(arrivals, std::vector<Vec3>{Vec3(0, 0, 5)});
  EXPECT_EQ(walker.GetRotate(), yaw);
}

TEST_F(Motion, TurnsTakeTheShorterWay) {
  DynamicObject& object = makeReady(kEffect);
  const struct {
    float from, to, halfWay, end;
  } cases[] = {{-170, 190, -170, -170}, {10, 190, 100, 190}, {-20, 190, -95, -170}, {720 + 170, -170, 180, 190}};
  for (const auto& c : cases) {
    object.SetRot(c.from);
    object.RotateTo(c.to, 1);
    run(30);
    EXPECT_NEAR(object.GetRotate(), c.halfWay, 0.01f) << c.from;
    run(31);
    EXPECT_NEAR(object.GetRotate(), c.end, 0.01f) << c.from;
  }
  // Told again, it begins anew.
  object.SetRot(0);
  // The second turn starts at 45 and has a whole second again, so half of it brings half of the
  // remaining 45: 67.5.
  for (const float halfWay : {45.f, 67.5f}) {
    object.RotateTo(90, 1);
    run(30);
    EXPECT_NEAR(object.GetRotate(), halfWay, 0.01f);
  }
  // No time at all, and no way at all.
  object.RotateTo(-30, 0);
  object.SacleTo(2, 0);
  object.MoveTo(0, 0, 0);
  run();
  EXPECT_EQ(object.GetObject()->transform().localEuler(), Vec3(0, -30, 0));
  EXPECT_EQ(object.GetObject()->transform().localScale(), Vec3(2));
  EXPECT_EQ(object.GetPos(), Vec3(0));
  EXPECT_EQ(object.DynamicState(), 0);
}

class Animations : public ObjectWorld {
 protected:
  // The animation's number, and behind the point how far it is.
  static float pose(const AnimationObject& model) {
    return model.GetObject()->transform().find("bip001/bone1")->localPosition().x;
  }
  AnimationObject& standing() {
    auto& model = makeReady<AnimationObject>(kModel);
    model.SetAniCullingAlwaysType();
    EXPECT_TRUE(runUntil([&] { return model.IsPlayAnimation(kStand); }));
    return model;
  }
  // The first call may just ask for the clip. Once it has been played, the second call starts it
  // again at 0, so the tests can count frames from here. A failed ASSERT leaves this helper and
  // not the test.
  void play(AnimationObject& model, int32_t id) {
    model.PlayAnimationFade(id, 0, true, 0);
    ASSERT_TRUE(runUntil([&] { return model.LastAminEventPlayed(); }));
    model.PlayAnimationFade(id, 0, true, 0);
  }
};

TEST_F(Animations, ClipsAreLoadedWhenTheyAreAskedFor) {
  AnimationObject& model = standing();
  EXPECT_EQ(model.HasAnimationByID(kAttack), 0);
  // The length is known although the model does not have the clip yet. That of the looping kRun is
  // practically endless.
  EXPECT_FLOAT_EQ(model.GetAnimationLifeByAnimID(kAttack), 1);
  EXPECT_GT(model.GetAnimationLifeByAnimID(kRun), 1e6f);
  play(model, kRun);
  model.PlayAnimationFade(kRun, 0, true, 2.25f);
  model.SetAnimationRate(2);
  model.SetAnimationRateByID(kRun, 0.25f);
  // The start of 2.25 is a quarter into the third round. Both rates are multiplied, 2 * 0.25, so
  // half a second adds 0.25 and the pose is 2.5.
  run(30);
  EXPECT_NEAR(pose(model), 2.5f, 0.02f);
  model.PlayAnimationFade(kRun, 0, false, 0);
  EXPECT_NEAR(model.GetAnimPercent(), 0.5f, 0.02f) << "it goes on";

  // Ids without an animation for this model have no length and must not disturb the one that is
  // playing.
  for (const int32_t id : {kUnknownToIt, -1, 1 << 30}) {
    model.PlayAnimationFade(id, 0.2f, true, 0);
    model.SetAnimationRateByID(id, 2);
    EXPECT_EQ(model.GetAnimationLifeByAnimID(id), -1);
    run(2);
    EXPECT_TRUE(model.IsPlayAnimation(kRun));
  }
  AnimationObject& second = standing();
  // Each model has to take up a clip for itself. The first question is answered with no but sets
  // that going, so the second one succeeds.
  EXPECT_FALSE(second.QuestAnimationByAnimID(kRun)) << "also when another one has loaded it";
  EXPECT_TRUE(second.QuestAnimationByAnimID(kRun));
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Animations, OneThatWaitsForItsClipGivesWayToALaterOne) {
  AnimationObject& model = standing();
  model.PlayAnimationFade(kRun, 0, false, 0);
  model.PlayAnimationFade(kStand, 0, false, 0);
  // The clip of kRun arrives after kStand was asked for, and its arrival must not start it any
  // more.
  ASSERT_TRUE(runUntil([&] { return model.HasAnimation(kRun); }));
  run(2);
  EXPECT_TRUE(model.IsPlayAnimation(kStand));
}

TEST_F(Animations, APoseWaitsForModelAndClip) {
  auto& model = make<AnimationObject>(kModel);
  model.SetAnimPercentByAnimName("attack", 0.75f);
  model.StopAnim();  // it stands anyway
  ASSERT_TRUE(runUntil([&] { return model.HasAnimation(kAttack); }));
  // The second round repeats this with model and clip present, where nothing has to wait.
  for (int i = 0; i < 2; ++i) {
    run(20);
    EXPECT_NEAR(pose(model), 3.75f, 0.01f);
    model.PlayAnimationFade(kAttack, 0, false, 0);
    run(30);
    // Playing starts at 0 and not at the pose: half a second from 0.75 would have come round to
    // 0.25.
    EXPECT_NEAR(pose(model), 3.5f, 0.03f) << "it plays when it is told to";
    model.SetAnimPercentByAnimName("attack", 0.75f);
    model.StopAnim();
  }
}

TEST_F(Animations, RunOneAfterAnotherOrStandStill) {
  AnimationObject& model = standing();
  // Both clips are played once, so that loading does not blur the times below.
  play(model, kAttack);
  play(model, kRun);
  model.PlayAnimationQueued(std::make_shared<std::vector<int32_t>>(std::vector{kAttack, kStand}), 0, false);
  run(30);
  EXPECT_NEAR(pose(model), 3.5f, 0.03f);
  // After one and a half seconds attack, one second long, is over, and stand is half through.
  run(60);
  EXPECT_NEAR(pose(model), 1.5f, 0.05f);
  model.PlayAnimationFade(kRun, 0, false, 0);
  run(15);
  EXPECT_NEAR(pose(model), 2.25f, 0.03f) << "it was started last, but before the queue";
  model.SetAnimAutoUpdate(false);
  run(15);
  EXPECT_NEAR(pose(model), 2.25f, 0.03f);
  model.SetAnimAutoUpdate(true);
  // Switching on again starts the clip anew: half a second gives 2.5, where going on from 2.25
  // would give 2.75.
  run(30);
  EXPECT_NEAR(pose(model), 2.5f, 0.03f);
}

TEST_F(Animations, ARiderBeginsInStepWithItsMount) {
  AnimationObject &mount = standing(), &rider = standing();
  rider.SetParentEntityHandle(mount.GetObjectHandle());
  mount.SetAnimationRate(0.5f);
  mount.PlayAnimationFade(kRun, 0, false, 0.25f);
  rider.PlayAnimationFade(kRun, 0, false, 0);
  ASSERT_TRUE(runUntil([&] { return rider.IsPlayAnimation(kRun); }));
  // The rider asked for 0 at its own rate but takes over time and rate of the mount. At rate 1 it
  // would be 0.17 ahead after these frames.
  run(20);
  EXPECT_NEAR(pose(rider), pose(mount), 0.03f);
}

TEST_F(Animations, ARevivedModelPlaysWhatItsNewOwnerAsksFor) {
  AnimationObject& first = standing();
  play(first, kRun);
  // Must not be passed on: at three times the speed the second owner would be one and a half
  // rounds further on.
  first.SetAnimationRate(3);
  remove(first, true);
  auto& second = make<AnimationObject>(kModel);
  second.PlayAnimationFade(kRun, 0, false, 0);
  run(31);
  EXPECT_NEAR(pose(second), 2.5f, 0.03f);
  remove(second, false);
  run();
  ResourceSingleton::UnLoadUnRefResource();
  ResourceSingleton::UnLoadUnRefResource();
  // A clip stays loaded while somebody refers to it, so both owners must have given theirs back by
  // now.
  EXPECT_EQ(resources.GetManager(eResType::eAnim)->GetResourcesNums(), 0);
}

TEST_F(Animations, ARevivedModelHasLostNoPart) {
  AnimationObject& first = standing();
  const Ref<Transform> blade = first.GetObject()->transform().find("mod_chest");
  const Vec3 size = blade->localScale();
  blade->setLocalScale(Vec3(0.1f));  // as a clip would that no other one undoes
  remove(first, true);
  EXPECT_EQ(make<AnimationObject>(kModel).GetObject()->transform().find("mod_chest"), blade.get());
  EXPECT_EQ(blade->localScale(), size);
}

TEST_F(Animations, WithoutACacheNothingThatIsUnusedStays) {
  ObjectFactory& factory = *objects.GetObjectFactory(eObjectType::eModelObject);
  const ResourceManager& models = *resources.GetManager(eResType::eModel);
  remove(standing(), true);
  run();
  ASSERT_EQ(factory.GetCacheObjectNums(), 1);
  // The cached object still holds its model, so the resource cannot go before the object does.
  ASSERT_EQ(models.GetResourcesNums(), 1);
  // Empties the cache at once and is not limited to later removals. The setting is global and is
  // put back at the end.
  EngineBridge::Debug_SetCacheModel(false);
  EXPECT_EQ(factory.GetCacheObjectNums(), 0);
  EXPECT_EQ(models.GetResourcesNums(), 0);
  remove(standing(), true);
  run();
  EXPECT_EQ(factory.GetCacheObjectNums(), 0);
  EngineBridge::Debug_SetCacheModel(true);
}

// A mill, whose clip no table names.
class Props : public ObjectWorld {
 protected:
  // The table names animation 1 and nothing else, so spin can be reached only as the default clip
  // within the template.
  Props() : ObjectWorld(Empty()) {
    fillTable(*tables.GetOrCreateCsv(eAllCSV::eAnimation), "int,string,bool", {"1,stand,1"});
    SceneObject& mill = *SceneObject::make("mill");
    child(mill, "sail");
    const Ref<AnimationClip> spin = create<AnimationClip>();
    spin->setName("spin");
    spin->wrapMode = WrapMode::Loop;
    // The sail moves evenly and without pause, so its x differs between two moments that are two
    // frames apart.
    spin->bind("sail", "Transform", "m_LocalPosition.x", Curve::line(0, 0, 1, 1));
    mill.add<Animation>().addClip(*spin);
    mill.get<Animation>()->setDefaultClip(spin.get());
    addFile(kModel, eResType::eModel, WriteTemplate(mill, TemplateForm::Combined, {}), "", 1);
    loadTable();
    destroyNow(&mill);
  }
};

TEST_F(Props, MoveByThemselvesUntilTheyAreToldOtherwise) {
  const struct {
    const char* told;
    void (*tell)(AnimationObject&);
    bool moves, movesOn;
  } cases[] = {
      {"nothing", [](AnimationObject&) {}, true, true},
      {"to stop", [](AnimationObject& mill) { mill.StopAnim(); }, false, false},
      {"to wait", [](AnimationObject& mill) { mill.SetAnimAutoUpdate(false); }, false, true},
  };
  for (const auto& c : cases)
    for (const bool early : {true, false})
      for (const char* origin : {"new", "from the cache"}) {
        SCOPED_TRACE(std::string(origin) + (early ? ", told early " : ", told ") + c.told);
        auto& mill = make<AnimationObject>(kModel);
        // Told before the model is there, the order has to be kept until the animation exists.
        if (early) c.tell(mill);
        ASSERT_TRUE(runUntil([&] { return mill.IsInited(); }));
        if (!early) c.tell(mill);
        const auto moves = [&] {
          const Transform& sail = *mill.GetObject()->transform().find("sail");
          run(2);
          const float before = sail.localPosition().x;
          run(2);
          return sail.localPosition().x != before;
        };
        EXPECT_EQ(moves(), c.moves);
        // Switching a node on can start its default clip again, which must not override the order
        // to stop or to wait.
        mill.SetActive(false);
        mill.SetActive(true);
        EXPECT_EQ(moves(), c.moves) << "when it is switched on again";
        if (c.movesOn) mill.SetAnimAutoUpdate(true);
        EXPECT_EQ(moves(), c.movesOn);
        // The new mill is cached for the pass that follows. That one is then not kept, so the next
        // case starts with an empty cache again.
        remove(mill, *origin == 'n');
        run();
      }
}

}  // namespace
}  // namespace client
