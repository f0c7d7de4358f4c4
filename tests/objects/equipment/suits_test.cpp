// Displays that are dressed part by part.
#include "objects/displays/DisplayAttachInfo.h"
#include "objects/equipment/CombineEquipFeature.h"
#include "tests/objects/equipment/suit_world.h"

namespace client {
namespace {

// Dresses a figure from suits piece by piece or whole, and checks what is drawn. A test asks for a
// change through the equipment or look of a display, lets frames pass where something must load,
// and reads the colours as letters in the order body, helmet, hand, leg, shoes, with o for the
// plain model and a dot for a part the model lacks. drawn() tells whether the separate parts or
// one combined mesh are shown. Static settings changed on the way are put back, since they outlive
// the test.
class Suits : public SuitWorld {};

TEST_F(Suits, PiecesComeAndGoAndAWholeSuitIsOneMesh) {
  DisplayObjectVx& doll = make(kPlain);
  DisplayEquipment& wears = doll.equipment();
  EXPECT_TRUE(wears.ChangeEquipment("green", ePart_helmet, false));
  EXPECT_TRUE(wears.ChangeEquipment("blue", ePart_helmet, false));
  // Blue took the slot of green before loading began, so green is no longer among what the doll
  // needs.
  EXPECT_EQ(wears.GetNeededResID(), (std::vector<int32_t>{kDoll, kBlue}));
  expectSoon("obooo");
  EXPECT_FALSE(objects.EquipCache().HasRes(kGreen)) << "it was replaced before it began to load";

  wears.ChangeEquipment("blue", ePart_end, false);
  EXPECT_EQ(seen(), "bbbbb") << "a cached suit is shown at once";
  EXPECT_EQ(drawn(doll), "combine_render");

  // The green helmet breaks up the one mesh, and putting on the blue body while green still loads
  // must not bring the mesh back.
  wears.ChangeEquipment("green", ePart_helmet, false);
  run();
  wears.ChangeEquipment("blue", ePart_body, false);
  EXPECT_EQ(drawn(doll), kAllParts) << "one of them loads";
  wears.RemoveEquipment(ePart_helmet);

  wears.ChangeEquipment("blue", ePart_helmet, false);
  // Hand, leg and shoes are still those of the whole blue suit, so taking off the body leaves a
  // single plain letter: obbbb.
  wears.RemoveEquipment(ePart_body);
  expectSoon("obbbb");
  EXPECT_EQ(drawn(doll), kAllParts);
  const SceneObject& body = doll.node()->transform().find("mod_chest")->object();
  EXPECT_FALSE(body.get<PlayerEffectControl>());
  EXPECT_EQ(body.get<Renderer>()->sharedMaterial()->getVector("_Tiling").x, 1) << "nothing of the suit is left";

  // With the body the blue suit is complete again, but with the switch off it stays in parts. The
  // switch can go back before the check because the choice was made when the piece was put on.
  CombineEquipFeature::CombineCase = false;
  wears.ChangeEquipment("blue", ePart_body, false);
  CombineEquipFeature::CombineCase = true;
  EXPECT_EQ(drawn(doll), kAllParts);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Suits, ADyedPartIsSeenInAWholeSuit) {
  DisplayObjectVx& doll = make(kPlain);
  // Green 0 makes the leg magenta, green 1 makes it white. One combined mesh can't show a leg in a
  // colour of its own.
  const auto dye = [&](float green) { doll.look().SetMaterialProperty("mod_leg", "_Color", {1, green, 1, 1}); };
  doll.equipment().ChangeEquipment("green", ePart_end, false);
  expectSoon("ggggg");
  EXPECT_EQ(drawn(doll), "combine_render");
  dye(0);
  EXPECT_EQ(drawn(doll), kAllParts);
  // The dye belongs to the figure and not to the cloth, so it outlasts the change of suit and
  // keeps the new one in parts too.
  doll.equipment().ChangeEquipment("blue", ePart_end, false);
  expectSoon("bbbbb");
  EXPECT_EQ(drawn(doll), kAllParts);
  dye(1);
  doll.equipment().ChangeEquipment("green", ePart_end, false);
  EXPECT_EQ(drawn(doll), "combine_render");
  doll.look().SetMaterialProperty("combine_render", "_Color", {1, 0, 1, 1});
  EXPECT_EQ(drawn(doll), "combine_render") << "the whole suit is dyed";
  doll.look().SetVecColor(1, 0, 0);
  EXPECT_EQ(drawn(doll), "combine_render");
  // White kept the suit whole before, but the figure is now red, so a white leg differs from the
  // rest and needs its own mesh.
  dye(1);
  EXPECT_EQ(drawn(doll), kAllParts) << "a part in its first colour";
}

TEST_F(Suits, ItAppearsDressedAndEarlyWishesWinOverItsRow) {
  DisplayObjectVx& doll = request(kInBlue);
  // The display isn't there yet, so the answer is false, but the wish is kept: the row's blue
  // helmet comes out green.
  EXPECT_FALSE(doll.equipment().ChangeEquipment("green", ePart_helmet, false));
  doll.equipment().SetEquipColor(ePart_body, 3, Color::black(), Color::white(), Color::white());
  runUntilDisplaysAreThere();
  EXPECT_EQ(seen(), "bgooo");
  EXPECT_EQ(doll.node()->getInChildren<PlayerEffectControl>()->nColorNumber, 3);

  DisplayObjectVx& copy = request(kPlain, 2);
  // The copy isn't there yet either, so it must remember what it took over until its model has
  // come.
  copy.equipment().CopyChangePart(doll);
  expectSoon("bgooo", 2);
}

TEST_F(Suits, AreDyedWheneverTheyAreTold) {
  // Reads the red of the first glow colour. Blue cloth has none, so 0 means undyed and another
  // value is the dye.
  const auto glowOf = [](const DisplayObjectVx& one, const char* node) {
    const Renderer* shown = one.node()->transform().find(node)->object().get<Renderer>();
    return shown->sharedMaterial()->getVector("_Color1").x;
  };
  const auto dye = [](DisplayObjectVx& one, float red) {
    one.equipment().SetEquipColor(ePart_body, 2, {red, 0, 0, 1}, Color::white(), Color::white());
  };
  DisplayObjectVx& doll = make(kInBlue);
  dye(doll, 0.25f);
  EXPECT_EQ(glowOf(doll, "mod_chest"), 0.25f);

  // A double wears the same, and so does a whole suit, also one whose pieces are still to come.
  DisplayObjectVx& copy = make(kPlain, 2);
  copy.equipment().CopyChangePart(doll);
  EXPECT_EQ(glowOf(copy, "mod_chest"), 0.25f);
  doll.look().SetPropertyVec(propertyId("_Tiling"), Vec4(3));
  doll.equipment().ChangeEquipment("blue", ePart_end, false);
  EXPECT_EQ(drawn(doll), "combine_render");
  EXPECT_EQ(glowOf(doll, "combine_render"), 0) << "new pieces have their own colours";
  const SceneObject& whole = doll.node()->transform().find("combine_render")->object();
  EXPECT_EQ(whole.get<Renderer>()->sharedMaterial()->getVector("_Tiling"), Vec4(3)) << "and the figure keeps its own";
  // Dyeing the body leaves the suit whole, and the colour lands on the combined mesh, which has no
  // separate body.
  dye(doll, 0.5f);
  EXPECT_EQ(drawn(doll), "combine_render");
  EXPECT_EQ(glowOf(doll, "combine_render"), 0.5f);
  doll.equipment().ChangeEquipment("green", ePart_body, false);
  doll.equipment().ChangeEquipment("green", ePart_hand, false);
  Material* cloth = material("cloth", kFlow, paint("cloth", [](Vec2) { return Color{1, 0.4f, 0, 1}; }), Color::white());
  // The cloth may be set before the green glove has come and must still win: the third letter is
  // the orange of the cloth, not g.
  doll.equipment().SetEquipMaterial(ePart_hand, cloth);
  expectSoon("gbobb");

  // One mesh has one material.
  copy.equipment().ChangeEquipment("blue", ePart_end, false);
  copy.equipment().SetEquipMaterial(ePart_leg, cloth);
  EXPECT_EQ(seen(2), "bbbob");
  // Holding the model keeps its address from being given to a new one, so the comparison below is
  // meaningful. A model that wore a foreign material must not serve the next figure.
  const Ref<SceneObject> model = copy.node();
  remove(copy);
  EXPECT_NE(make(kPlain, 2).node(), model.get());
}

TEST_F(Suits, OnlyTwoOrThreeColoursWaitForTheirPiece) {
  for (const int32_t count : {1, 2, 3, 4}) {
    DisplayObjectVx& doll = request(kInBlue);
    doll.equipment().SetEquipColor(ePart_body, count, Color::black(), Color::white(), Color::white());
    runUntilDisplaysAreThere();
    // With 1 or 4 colours the early dye is dropped, and the piece arrives in the suit's own blue.
    const Color expected = count == 2 || count == 3 ? Color::black() : Color{0, 0, 1, 1};
    EXPECT_EQ(doll.node()->getInChildren<PlayerEffectControl>()->Color1, expected) << count;
    remove(doll);
  }
}

TEST_F(Suits, AFigureGlowsWithTheMaterialOfASuit) {
  DisplayObjectVx& doll = make(kPlain);
  doll.ChangeDisplayMaterial("blue", ePart_body);
  ASSERT_TRUE(runUntil([&] { return doll.node()->getInChildren<PlayerEffectControl>(); }));
  run(2);
  const Material& cloth = *doll.option()->GetRenderer("")->sharedMaterial();
  const Vec4 blue(0, 0, 1, 1);  // by turns with white
  EXPECT_TRUE(cloth.getVector("_Color1") == blue || cloth.getVector("_Color2") == blue);

  // The last one asked for stays, also with another model.
  for (const auto& [suit, part] : {std::pair("blue", ePart_leg), std::pair("green", ePart_body)}) {
    doll.ChangeDisplayMaterial(suit, part);
    run(2);
  }
  const auto isGreen = [&] { return doll.option()->GetRenderer("")->sharedMaterial()->getVector("_Tiling").x == 1; };
  ASSERT_TRUE(runUntil(isGreen));
  doll.ChangeDisplayID(kFourParts);
  runUntilDisplaysAreThere();
  run(2);
  EXPECT_TRUE(isGreen());
}

TEST_F(Suits, WhatCannotBeLoadedIsToldOnceAndHoldsNothingUp) {
  DisplayObjectVx& doll = request(kPlain);
  EXPECT_FALSE(doll.equipment().ChangeEquipment("unknown", ePart_body, false));
  doll.equipment().ChangeEquipment("lost", ePart_helmet, false);
  doll.equipment().ChangeEquipment("broken", ePart_hand, false);
  doll.equipment().ChangeEquipment("sparkle", ePart_leg, false);
  doll.equipment().ChangeEquipment("green", ePart_shoes, false);
  // None of these numbers is a part that can be worn. No blue letter may show up in the picture,
  // and the display must still appear.
  for (const int32_t slot : {-1, 0, 16, 23, 4711}) doll.equipment().ChangeEquipment("blue", eBoneName(slot), false);
  runUntilDisplaysAreThere();
  // Ten more frames give a failed load time to be reported again, which the counts below would
  // show.
  run(10);
  EXPECT_EQ(seen(), "oooog");
  for (const char* text : {"suit resource: 4711", "suit resource: 2005", "非模px型"})
    EXPECT_EQ(errorsWith(text), 1) << text;
  remove(doll);
}

TEST_F(Suits, TheNextOwnerOfAModelFindsItAsItWas) {
  DisplayObjectVx& first = make(kInBlue);
  const Ref<SceneObject> model = first.node();
  first.look().SetXRayView(true);
  first.equipment().ChangeEquipment("blue", ePart_leg, true);
  first.equipment().ChangeEquipment("green", ePart_shoes, true);  // deleted before it has come
  run();
  remove(first);
  DisplayObjectVx& second = make(kPlain);
  // The model is handed on, so the suit, the flash, the x-ray shader and the green shoes still on
  // their way must not show on the second figure.
  EXPECT_EQ(second.node(), model.get());
  EXPECT_EQ(seen(), "ooooo");
  EXPECT_EQ(second.option()->GetShader("")->name(), kFlow);

  second.equipment().ChangeEquipment("blue", ePart_end, false);
  // Changing the row takes the suit off. The first model has four parts, hence the dot, and the
  // figure made next must be plain as well.
  second.ChangeDisplayID(kFourParts);
  make(kPlain, 2);
  EXPECT_EQ(seen() + seen(2), "oooo.ooooo");
}

TEST_F(Suits, XRayShowsThroughOthersButNotThroughItsOwnParts) {
  DisplayObjectVx& doll = make(kPlain);
  doll.look().SetXRayView(true);
  auto& wall = child(*SceneObject::make("scenery"), "wall", {0, 4.5f, -3}).add<MeshRenderer>();
  wall.object().add<MeshFilter>().setSharedMesh(PrimitiveFactory::CreateCubeMesh());
  wall.setSharedMaterial(material("paint", kSolid, nullptr, {0, 1, 0, 1}));
  wall.sharedMaterial()->setRenderQueue(2100);  // drawn later
  for (const auto& [name, z] : {std::pair("mod_chest", -1.f), {"mod_glove", 1.f}}) {
    Mesh& mesh = *doll.node()->transform().find(name)->object().get<SkinnedMeshRenderer>()->sharedMesh();
    // Corners at 0 and 2 go to 1 and the others to 2, so chest and glove cover the same height as
    // the helmet and lie over one another.
    for (Vec3& at : mesh.rewritePositions())
      at = {at.x, at.y == 0 || at.y == 2 ? 1 : 2, z};  // before and behind the helmet
  }
  const Picture picture = Pictures::drawFrame();
  // This is the plain orange, 0.4 of 255 being 102. An x-ray tint here would mean that a part
  // shines through its neighbour.
  Pictures::expectPixels(picture, {{"three parts behind one another", 120, 80, {255, 102, 0}}});
  // The wall is pure green and the cloth has no blue either, so blue at this pixel comes from the
  // x-ray view.
  EXPECT_GT(Pictures::pixel(picture, 120, 200).b, 80);
}

TEST_F(Suits, WhatIsWornOutlivesTheCache) {
  // With no room in the cache, blue has to leave it once the first figure is gone, though the
  // second still wears it.
  const int32_t size = std::exchange(GlobalConfig::s_SuitModelNum, 0);
  make(kInBlue, -2);
  DisplayObjectVx& doll = make(kInBlue);  // from the cache
  remove(display(1));
  GlobalConfig::s_SuitModelNum = size;
  EXPECT_EQ(objects.EquipCache().count(), 1);
  EXPECT_FALSE(objects.EquipCache().HasRes(kBlue));
  const ResourcePtr blue = resources.GetResource(kBlue);
  // Gives back what the line above took, so that the count leaves out the test itself.
  resources.UnLoadResource(blue);
  EXPECT_EQ(blue->GetRef(), 2) << "the manager's and the doll's";
  remove(doll);
  run();
  EXPECT_EQ(blue->GetRef(), 1);
}

TEST_F(Suits, TheLeastUsedSuitLeavesTheCache) {
  const int32_t size = std::exchange(GlobalConfig::s_SuitModelNum, 1);
  EquipData& cache = objects.EquipCache();
  for (const int32_t id : {kDoll, kDoll, kBlue, kGreen}) {
    const SuitResource res(id);
    runUntil([&] { return res->IsLoaded(); });
    cache.GetOrStore(res);
  }
  GlobalConfig::s_SuitModelNum = size;
  // With a size of 1 two entries remain: the doll, asked for twice, and the newcomer green. Blue,
  // asked for once, makes room.
  EXPECT_TRUE(cache.HasRes(kDoll) && !cache.HasRes(kBlue) && cache.HasRes(kGreen));
}

TEST_F(Suits, NewThingsFlashForASecond) {
  DisplayObjectVx& doll = make(kInBlue);
  doll.equipment().ChangeEquipment("blue", ePart_leg, true);
  run();
  EXPECT_EQ(seen(0, true), "bbowo");
  doll.look().LendFlashLevel(1);  // by a blow
  doll.look().LendFlashLevel({});
  EXPECT_EQ(seen(), "bbowo") << "it goes on when another flash ends";
  // A run step is a sixtieth of a second, so 61 steps end just after the flash.
  run(61);
  EXPECT_EQ(seen(), "bbobo");
  doll.equipment().ChangeEquipment("blue", ePart_end, true);
  run();
  EXPECT_EQ(seen(), "wwwww");
  run(61);
  doll.SetEquipmentFlash(ePart_hand);
  run();
  EXPECT_EQ(seen(), "wwwww") << "the whole suit is what is seen";

  // One that gets off doesn't stay white.
  DisplayObjectVx &mount = make(kPlain, 2), &rider = make(kFourParts, 2);
  mount.attachments().AddRefObject(&rider, eRide_link, true);
  const auto level = [&] { return rider.option()->op()._shareMtrl()->getFloat("_FlashCol"); };
  EXPECT_TRUE(runUntil([&] { return level() > 0.9f; }));
  // No frame passes before the next check, so detaching itself has to reset the level.
  rider.DetachFrom(mount.GetDisplayHandle());
  EXPECT_EQ(level(), 0);
}

}  // namespace
}  // namespace client
