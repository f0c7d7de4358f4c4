/*
 * Dresses a model in parts of another figure, changes the look of a scripted object and works out
 * how long an effect lasts. The suit test lists the parts of both figures, then exchanges one and
 * compares mesh, texture, colour and bones. The other tests use one small object each and read the
 * result from its material or from the computed time.
 */
#include "components/GameObjectOption.h"
#include "components/PlayerEffectControl.h"
#include "objects/engine/GameObjectHelper.h"
#include "platform/gfx/render/primitives.h"
#include "tests/objects/object_world.h"

namespace client {
namespace {

using Helper = ObjectWorld;

TEST_F(Helper, APartOfASuitIsPutOnTheModelsSkeleton) {
  SceneObject& model = *makeReady(kModel).GetObject();
  const GameObjectOption& option = *model.get<GameObjectOption>();
  const Figure suit = makeFigure();
  SceneObject& chest = suit.root->transform().find("body")->object();
  chest.setName("red_mod_chest");
  chest.add<PlayerEffectControl>().fSpeed = 4;
  // A second node for the same part is reported once, and the first one, red_mod_chest, is the one
  // that is worn.
  child(*suit.root, "mod_chest_again");
  // The model has no bone called tail. That costs one error, but the bones behind it must keep
  // their indices, so bone3 is still found at 3.
  suit.root->transform().find("bip001/bone1/bone2")->setName("tail");
  suit.cloth->setColor({1, 0, 0, 1});

  GameObjectHelper::SuitParts from, to;
  ASSERT_TRUE(GameObjectHelper::FindAllSuitPart(*suit.root, from) && GameObjectHelper::FindAllSuitPart(model, to));
  const auto change = [&](int32_t part) {
    return GameObjectHelper::ChangeSuit(from, to, part, model, option.m_lisBoneName, option.m_lisBone, true);
  };
  const auto& worn = *to[eBoneName::ePart_body]->get<SkinnedMeshRenderer>();
  // The colour belongs to the wearer and outlasts both changes, while mesh and texture come from
  // the suit.
  const Color color = worn.sharedMaterial()->color();
  EXPECT_FALSE(change(eBoneName::ePart_leg) || change(-1) || change(99));
  ASSERT_TRUE(change(eBoneName::ePart_body));

  EXPECT_EQ(worn.sharedMesh(), chest.get<SkinnedMeshRenderer>()->sharedMesh());
  EXPECT_EQ(worn.sharedMaterial()->mainTexture(), suit.stripes.get());
  EXPECT_EQ(worn.sharedMaterial()->color(), color);
  EXPECT_EQ(worn.bones().at(3), model.transform().find("bip001/bone1/bone2/bone3")) << "behind the missing one";
  EXPECT_EQ(worn.object().get<PlayerEffectControl>()->fSpeed, 4);
  EXPECT_EQ(errorsWith("套装含有相同的部位"), 1);
  EXPECT_EQ(errorsWith("Can not find bone: tail in res mod_chest"), 1);

  // A stiff part in place of a skinned one.
  from[eBoneName::ePart_body] = makePrimitive(Shape::Cube, "mod_chest");
  // The cube has no skin, so the kind of renderer changes, and the option must point to the new
  // one.
  ASSERT_TRUE(change(eBoneName::ePart_body));
  EXPECT_TRUE(GameObjectHelper::GetSoloRenderer(model)->is<MeshRenderer>());
  EXPECT_EQ(option.op()._render, GameObjectHelper::GetSoloRenderer(model));
  EXPECT_EQ(option.op()._render->sharedMaterial()->color(), color);
}

TEST_F(Helper, WhatScriptsMakeIsSeenAlsoWhenItIsColouredAndFades) {
  SceneObject& thing = *GameObjectHelper::CreateGameObject("thing", 0, kMain, 2, 0, true, 0);
  GameObjectOption& option = *thing.get<GameObjectOption>();
  option.op()._render->setSharedMaterial(material("paint", "varnel/plain/texture", nullptr, Color::white()));
  option.SetColor("", {1, 0, 0, 1});
  EXPECT_EQ(option.op()._shareMtrl()->color(), (Color{1, 0, 0, 1}));
  option.SetAlphaWithShader(0.5f);
  EXPECT_GE(option.op()._shareMtrl()->findPass("DEPTH"), 0) << "nobody sees through it to its own back";
}

TEST_F(Helper, AnEffectLastsUntilItsLastParticleIsGone) {
  SceneObject& effect = *SceneObject::make("effect");
  MainModule& main = child(effect, "smoke").add<ParticleSystem>().main;
  main.startDelay = 0.5f;
  main.duration = 2;
  main.startLifetime = 1;
  main.simulationSpeed = 2;
  // Delay, duration and lifetime are added and divided by the speed: (0.5 + 2 + 1) / 2 = 1.75.
  EXPECT_FLOAT_EQ(GameObjectHelper::GetEffectTimeLen(effect), 1.75f);
  main.startLifetime = MinMaxCurve(4, Curve::line(0, 1, 1, 0));
  // The lifetime now falls from 4 to 0 over the 2 seconds. The first particle ends last, at 0 + 4
  // and not at 2 + 0, which gives (0.5 + 4) / 2 = 2.25.
  EXPECT_FLOAT_EQ(GameObjectHelper::GetEffectTimeLen(effect), 2.25f);
}

}  // namespace
}  // namespace client
