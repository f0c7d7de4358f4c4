// Equipment that is merged into one mesh.
#include "objects/equipment/MergeEquipFeature.h"
#include "tests/objects/equipment/suit_world.h"

namespace client {
namespace {

// The constructor turns merging on, and the destructor of SuitWorld turns it off again. The tests
// dress dolls and then look at them from outside: seen() gives the stripes, and drawn() gives the
// node names, where a lone "MergerEquip" shows that one mesh has replaced the parts. The letters
// stand for body, helmet, hand, leg and shoes in this order, so "bboog" is a blue body and helmet
// and green shoes on an orange doll. Loading and merging take some frames, so most checks wait for
// a state before they compare.
class MergedSuits : public SuitWorld {
 protected:
  MergedSuits() { GlobalConfig::s_UseCombineEquipment = true; }
  ~MergedSuits() override { DisplayEquipmentMerge::s_bUseParallel = true; }
};

TEST_F(MergedSuits, FivePartsOfThreeSuitsAreDrawnAtOnce) {
  DisplayObjectVx& doll = request(kInBlue);
  doll.equipment().ChangeEquipment("green", ePart_shoes, false);
  runUntilDisplaysAreThere();
  EXPECT_EQ(seen(0, true), "bboog");
  EXPECT_EQ(drawn(doll), "MergerEquip");

  const auto& skin = *doll.node()->getInChildren<SkinnedMeshRenderer>();
  // The merged material holds one value for each part. Blue cloth tiles by 7 and the others by 1,
  // so the first two entries differ from the last three.
  std::vector<Vec4> tiling;
  skin.sharedMaterial()->values.getArray(propertyId("_Tiling"), tiling);
  EXPECT_EQ(tiling, (std::vector<Vec4>{{7, 7, 0, 0}, {7, 7, 0, 0}, {1, 1, 0, 0}, {1, 1, 0, 0}, {1, 1, 0, 0}}));
  // All vertices hang on the spine, which was at x 0. Moving it by 2 takes the whole figure along
  // and leaves the old place empty.
  doll.node()->transform().find("bip001/spine")->setPosition({2, 1, 0});
  run(5);
  EXPECT_EQ(seen() + seen(2), ".....bboog") << "it follows the model's bones";
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(MergedSuits, AChangeFlashesItsPartAndKeepsTheLook) {
  DisplayObjectVx& doll = make(kInBlue);
  doll.SetCastOutline(true, {0, 1, 0, 1}, {0, 1, 0, 1}, 30);
  run();
  // The doll ends at 0.5, so 0.65 is just beside it, where only the green outline can be seen.
  EXPECT_EQ(seen(0.65f), "ggggg");
  doll.equipment().ChangeEquipment("green", ePart_leg, true);
  // The new leg is white while it flashes and green afterwards. The outline has to outlast the
  // merge.
  expectSoon("bbowo");
  expectSoon("bbogo");
  EXPECT_EQ(seen(0.65f), "ggggg");
  doll.SetCastOutline(false, {}, {}, 0);
  run();
  EXPECT_EQ(seen(0.65f), ".....");
  doll.look().SetXRayView(true);
  EXPECT_EQ(seen(), "bbogo");

  // The reference keeps the model alive and lets the test see that the next figure gets the same
  // node. It must come back in plain orange, with no mesh buffer left over from the merge.
  const Ref<SceneObject> model = doll.node();
  remove(doll);
  EXPECT_EQ(make(kPlain).node(), model.get());
  EXPECT_EQ(seen(), "ooooo");
  EXPECT_EQ(EquipMeshBufferManager::Count(), 0u);
}

TEST_F(MergedSuits, AFirstPieceFlashesAlsoWhenItIsCached) {
  for (const bool cached : {false, true}) {
    const SuitResource green(kGreen);
    EXPECT_TRUE(runUntil([&] { return green->IsLoaded(); }));
    // In the second pass the suit is in the cache before the figure asks for it, so the piece can
    // come without a load.
    if (cached) objects.EquipCache().GetOrStore(green);
    DisplayObjectVx& doll = request(kPlain);
    doll.equipment().ChangeEquipment("green", ePart_leg, true);
    EXPECT_TRUE(runUntil([&] { return doll.GetMergeOver() && drawn(doll) == "MergerEquip"; }));
    run(2);
    EXPECT_EQ(seen(), "ooowo") << cached;
    remove(doll);
  }
}

TEST_F(MergedSuits, AppearWithoutAPieceThatDoesNotCome) {
  // A static that is put back by hand at the end. The checks between don't leave the test when
  // they fail; an ASSERT there would skip that line.
  const float usual = std::exchange(EquipFeature::s_waitingTime, 30.f);
  DisplayObjectVx& doll = request(kInBlue);
  EXPECT_TRUE(runUntil([&] { return doll.GetMergeOver(); }));
  run(2);
  EXPECT_TRUE(doll.IsCreated());
  EXPECT_EQ(seen(), "ooooo");
  EquipFeature::s_waitingTime = usual;
}

TEST_F(MergedSuits, APieceThatIsBeingMergedCounts) {
  DisplayObjectVx &doll = make(kPlain), &copy = make(kPlain, 2);
  doll.equipment().ChangeEquipment("green", ePart_leg, false);
  // Waits first until the list of loading pieces has something in it, then until it is empty
  // again. From then on the leg is loaded but may not be merged yet, and the copy must get it all
  // the same.
  for (const bool over : {false, true})
    EXPECT_TRUE(runUntil([&] { return doll.equipment().GetLoadingEquipRes()->empty() == over; }));
  copy.equipment().CopyChangePart(doll);
  // Blue is lent over a green leg that may still be on its way. After TakeBack the green one has
  // to show, not the blue one and not the doll's own.
  doll.equipment().Lend(ePart_leg, kBlue);  // a story dresses it
  run(5);
  doll.equipment().TakeBack();
  expectSoon("ooogo");
  expectSoon("ooogo", 2);
}

TEST_F(MergedSuits, AreDyedAndGetMaterials) {
  DisplayObjectVx& doll = make(kInBlue);
  doll.equipment().SetEquipColor(ePart_body, 2, {0.25f, 0, 0, 1}, Color::white(), Color::white());
  doll.equipment().SetEquipMaterial(
      ePart_shoes, material("cloth", kFlow, paint("cloth", [](Vec2) { return Color{0, 1, 0, 1}; }), Color::white()));
  expectSoon("bboog");
  std::vector<Vec4> colors;
  // Asked again and again, since a part with several colours shows them in turn. The front entry
  // is the body's.
  EXPECT_TRUE(runUntil([&] {
    doll.node()->getInChildren<SkinnedMeshRenderer>()->sharedMaterial()->values.getArray(propertyId("_Color1"), colors);
    return colors.front().x == 0.25f;
  }));
  EXPECT_EQ(drawn(doll), "MergerEquip");
}

TEST_F(MergedSuits, HaveTheirColoursWhateverTheirFigureWearsMeanwhile) {
  for (const bool late : {false, true})  // it is dressed at once, or later
    for (const char look : {'x', 'o', 'f'}) {
      // A late figure is already seen in plain orange when the blue pieces come; the other has
      // them from its row. Both must end as "bbooo".
      DisplayObjectVx& doll = late ? make(kPlain) : request(kInBlue);
      const auto wear = [&](bool on) {
        if (look == 'x') doll.look().SetXRayView(on);
        if (look == 'o') doll.SetCastOutline(on, {0, 1, 0, 1}, {0, 1, 0, 1}, 1);
        if (look == 'f') doll.look().ForceSetAlpha(on ? 0.2f : 1);
      };
      if (!late) EXPECT_TRUE(runUntil([&] { return doll.IsCreated(); }));
      // The look is on while the pieces are merged and is taken off only afterwards. If the merge
      // took over the materials worn meanwhile, the stripes would not come back in their colours.
      wear(true);
      run(2);
      for (const eBoneName part : {ePart_body, ePart_helmet}) doll.equipment().ChangeEquipment("blue", part, false);
      EXPECT_TRUE(runUntil([&] {
        EXPECT_TRUE(!late || doll.node()->active()) << "whoever is seen already stays so";
        return doll.GetMergeOver() && drawn(doll) == "MergerEquip";
      }));
      wear(false);
      expectSoon("bbooo");
      remove(doll);
    }
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(MergedSuits, LeaveAfterImagesInTheirColours) {
  DisplayObjectVx& doll = make(kInBlue);
  expectSoon("bbooo");
  doll.look().setAfterImageMixColor(Color::white());
  doll.look().setAfterImageDuration(1000);
  doll.look().setAfterImageEnable(true);
  run(15);
  doll.MoveTo({2, 0, 0}, 1000);
  run(2);
  // The image stays at 0 and the figure has gone to 2, each in the full colours of the suit.
  EXPECT_EQ(seen(0, true) + seen(2), "bbooobbooo");
}

TEST_F(MergedSuits, ShowWhatTheWholeFigureWasTold) {
  DisplayObjectVx& doll = request(kPlain);
  doll.look().SetSelfFlashLevel(1);
  expectSoon("wwwww");
  doll.equipment().ChangeEquipment("blue", ePart_body, true);
  EXPECT_TRUE(runUntil([&] { return doll.GetMergeOver() && doll.equipment().GetLoadingEquipRes()->empty(); }));
  // Long enough for the flash of the new piece to end. The figure's own level of 1 must still hold
  // then, and only setting it to 0 shows the blue body.
  run(90);
  EXPECT_EQ(seen(), "wwwww") << "also once the new piece flashes no more";
  doll.look().SetSelfFlashLevel(0);
  EXPECT_EQ(seen(), "boooo");
}

TEST_F(MergedSuits, ChangesAndDeletionAtAnyMoment) {
  // From 0 to 7 frames lie between the two changes, and again between the removal and the
  // deletion, so each can meet another stage of loading or merging.
  for (int frames = 0; frames < 8; ++frames) {
    DisplayObjectVx& doll = make(kInBlue);
    doll.equipment().ChangeEquipment("green", ePart_body, false);
    run(frames);
    doll.equipment().ChangeEquipment("green", ePart_hand, false);
    expectSoon("gbgoo");
    doll.equipment().RemoveEquipment(ePart_helmet);
    run(frames);
    remove(doll);
  }
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(MergedSuits, WhatCannotBeMergedIsStillDressed) {
  // This doll has no shoes, so its last stripe stays background. Its pieces must show even without
  // a merge.
  DisplayObjectVx& shoeless = request(kFourParts, 2);
  shoeless.equipment().ChangeEquipment("green", ePart_body, false);
  expectSoon("gooo.", 2);
  shoeless.equipment().ChangeEquipment("blue", ePart_leg, false);
  expectSoon("goob.", 2);

  DisplayObjectVx& doll = make(kInBlue);
  doll.equipment().ChangeEquipment("stranger", ePart_leg, false);
  EXPECT_TRUE(runUntil([&] {
    // Errors logged on worker threads reach the list only when they are delivered.
    deliverWorkerLogs();
    return errorsWith("Can not find bone: tail") == 1;
  }));
  run(5);
  doll.equipment().ChangeEquipment("green", ePart_shoes, false);
  // The stranger's leg is green, but its bone isn't in the doll. The leg thus stays orange, and
  // the next change still works.
  expectSoon("bboog");
}

TEST_F(MergedSuits, OneMergeAFrameTheUrgentFirst) {
  DisplayEquipmentMerge::s_bUseParallel = false;
  using enum eEquipmentCombineTaskPriority;
  std::string order;
  const auto ask = [&](uint32_t handle, eEquipmentCombineTaskPriority priority, bool wait) {
    merges.CombineInitSuit(
        handle, {}, {}, {}, [&, handle](SceneObject*) { order += toText(handle); }, priority, wait, 0);
  };
  ask(1, eEquipmentCombineTaskPriority(7), false);  // as low as any other
  ask(2, eHigh, true);
  ask(3, eMiddle, false);
  ask(4, eLow, false);
  ask(4, eHigh, false);
  ask(5, eHigh, false);
  ask(6, eHigh, false);
  merges.RemoveTaskByHandle(6);
  // Each step ends with a comma, so the text shows which merge fell into which step.
  const auto step = [&](float after) {
    merges.SingletonUpdate(GlobalConfig::Time() + after, 0);
    order += ",";
  };
  // At 0.4 nothing is due yet. From 0.5 on each step merges one: 4, asked twice but merged once at
  // its higher priority, then 5, 3 and 1. Figure 2 waits, even at 9, until its change is asked
  // for, and 6 was removed.
  for (const float after : {0.4f, 0.5f, 0.5f, 0.5f, 0.5f, 9.f}) step(after);
  merges.CombineChangeSuit(2, {}, {});
  step(0);
  EXPECT_EQ(order, ",4,5,3,1,,2,");
}

TEST_F(MergedSuits, EachPartCyclesThroughItsOwnColours) {
  Material& cloth = *create<Material>(shaders.GetShader(22017));
  PlayerColorScript::Effects effects;
  // Each part has the colours 0, 1 and 2, but another count, and the last one a time of 0.
  for (size_t i = 0; i < 5; ++i)
    effects[i] = {{Color{0, 0, 0, 1}, {1, 0, 0, 1}, {2, 0, 0, 1}}, std::array{2, 3, 0, -1, 3}[i], i < 4 ? 1.f : 0};
  SceneObject::make("merged")->add<PlayerColorScript>().init(effects, &cloth);
  std::array<std::set<float>, 5> shown;
  for (int i = 0; i < 200; ++i) {
    run();
    std::vector<Vec4> colors;
    cloth.values.getArray(propertyId("_Color1"), colors);
    for (size_t part = 0; part < 5; ++part) shown[part].insert(colors.at(part).x);
  }
  // A count of 2 shows 0 and 1, while 3 and 0 both show all three. With -1, or with a time of 0,
  // the first colour stays.
  EXPECT_EQ(shown, (std::array<std::set<float>, 5>{{{0, 1}, {0, 1, 2}, {0, 1, 2}, {0}, {0}}}));
}

}  // namespace
}  // namespace client
