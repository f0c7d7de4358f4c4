/*
 * Checks which render queue and sorting order renderers get among UI panels, and how helper
 * components show, move and tint objects. Most tests hang a renderer below a sprite or a panel,
 * add the component that ties it there, run a frame and read the result. The frame is needed
 * before each reading of an order, also after a panel's order or a renderer's parent has changed.
 */
#include <gtest/gtest.h>

#include "tests/ui/stage.h"
#include "ui/panels/ChangeEffectRenderQ.h"
#include "ui/views/UIEffects.h"
#include "ui/views/UIMaterial.h"

namespace client {
namespace {

class EffectsInViews : public testing::Test {
 protected:
  UIStage stage{64, 64};
  // All renderers of a test start with this one material, so it shows whether a component writes
  // to it or elsewhere.
  Material& shared = stage.keep(create<Material>(Shader::find("varnel/particle/particle_add_color")));

  MeshRenderer& effect(const Component& parent) {
    auto& renderer = PlumeTools::AddChild_Plume<MeshRenderer>(parent.owner());
    renderer.setSharedMaterial(&shared);
    return renderer;
  }
};

TEST_F(EffectsInViews, FollowTheirSpriteOrTheirPanel) {
  UIPanel& panel = stage.subPanel();
  panel.renderQueue = eUIPanelRenderQueue::eStartAt;
  panel.startingRenderQueue = 3010;
  MeshRenderer &behindSprite = effect(stage.sprite("white", {}, {8, 8}, &panel)), &alone = effect(panel);
  behindSprite.object().add<UILayer>();
  alone.object().add<UILayer>();
  alone.object().add<UIEffectSortOrderBind>().orderOffset = 2;
  runFrame();
  // One more than the panel's start of 3010. The two queues differ at the same time, so the
  // renderers can't both still use the shared material.
  EXPECT_EQ(behindSprite.sharedMaterial()->renderQueue(), 3011);
  EXPECT_EQ(alone.sharedMaterial()->renderQueue(), 3500);
  // The panel has no order set yet and counts as 1, to which the offset of 2 is added. With 7 set
  // it becomes 9.
  EXPECT_EQ(alone.sortingOrder, 3);
  panel.setSortingOrder(7);
  runFrame();
  EXPECT_EQ(alone.sortingOrder, 9);
  EXPECT_EQ(behindSprite.sortingOrder, 7) << "the order counts before the queue";

  // It is dragged to a panel above.
  UIPanel& above = stage.subPanel();
  above.setSortingOrder(20);
  alone.transform().setParent(&above.transform(), Transform::Keep::Local);
  runFrame();
  EXPECT_EQ(alone.sortingOrder, 22);
  // It must leave before that panel is destroyed, or it would be destroyed along with it.
  alone.transform().setParent(&panel.transform(), Transform::Keep::Local);
  destroyNow(above.owner());
  runFrame();
  EXPECT_EQ(alone.sortingOrder, 9);

  UIPanel& named = stage.subPanel();
  named.setSortingOrder(30);
  // A named panel goes before the parent: the renderer still lies under the panel with order 7,
  // but gets 30 + 2.
  alone.object().get<UIEffectSortOrderBind>()->m_TargetPanel = &named;
  runFrame();
  EXPECT_EQ(alone.sortingOrder, 32);
}

TEST_F(EffectsInViews, AreDrawnAboveTheirPanel) {
  // With order 0 the panel counts by its place, here 1, which gives 1 + 3. An order that is set
  // counts as it is: 10 + 3.
  for (const auto [order, wanted] : {std::pair(0, 4), {10, 13}}) {
    UIPanel& panel = stage.subPanel();
    panel.setSortingOrder(order);
    MeshRenderer& spark = effect(panel);
    panel.object().add<ChangeEffectRenderQ>().SetStep(3);
    runFrame();
    EXPECT_EQ(spark.sortingOrder, wanted);
  }
}

TEST_F(EffectsInViews, AreDrawnAboveTheirPanelWhereverThatLies) {
  UIPanel& panel = stage.subPanel();
  stage.sprite("white", {}, {8, 8}, &panel);
  MeshRenderer& spark = effect(panel);
  spark.object().add<ChangeEffectRenderQ>();
  for (int others = 0; others < 3; ++others) {
    runFrame();
    EXPECT_EQ(panel.mDCSortOrder, others + 1);
    EXPECT_EQ(spark.sortingOrder, others + 2);
    UIPanel& below = stage.subPanel();
    // Depths of -1 and then -2 put each new panel beneath the former ones, and its sprite gives it
    // something to draw. So the tested panel moves up by one with each pass, to 1, 2 and 3, and
    // the effect stays one above it.
    below.setDepth(-others - 1);
    stage.sprite("white", {}, {8, 8}, &below);
  }
}

TEST_F(EffectsInViews, AMovedObjectComesAndGoesWithItsFormerParent) {
  SceneObject& former = PlumeTools::AddChildStepLayer(stage.panel->owner());
  const Ref<SceneObject> moved = SceneObject::make("moved");
  moved->transform().setPosition({1, 0, 0});
  auto& binder = former.add<UIActiveBinderComponent>();
  binder.SetTarget(moved.get());
  former.setActive(false);
  // It is switched on while its former parent is hidden, so it must wait until that one is shown.
  binder.SetValue(true);
  EXPECT_FALSE(moved->active());
  former.transform().setPosition({0, 2, 0});
  former.setActive(true);
  EXPECT_TRUE(moved->active());
  // Its own 1 to the right is kept, and the 2 upwards that the parent moved later are added.
  EXPECT_EQ(moved->transform().position(), Vec3(1, 2, 0));
  binder.SetValue(false);
  EXPECT_FALSE(moved->active());
  // Unlike destroyNow, this takes effect only as frames run. The moved object has to go too, after
  // which the reference tests false.
  destroy(&former);
  runFrame();
  runFrame();
  EXPECT_FALSE(moved);
}

TEST_F(EffectsInViews, OnlyTheSharedAlphaReachesOthers) {
  MeshRenderer& renderer = effect(*stage.panel);
  auto& material = renderer.object().add<UIMaterial>();
  material.SetMainTexAlpha(0.5f);
  material.SetAlphaPropertyBlock(0.25f);
  material.SetMainTexOffset(1, 2);
  Vec4 ofBlock;
  ASSERT_TRUE(renderer.propertyBlock()->get(propertyId("_Color"), ofBlock));
  // 0.5 went into the shared material, 0.25 only into the block of this renderer.
  EXPECT_EQ(Vec2(shared.color().a, ofBlock.w), Vec2(0.5f, 0.25f));
  EXPECT_EQ(material.GetMainTexOffset(), Vec2(1, 2));
  EXPECT_EQ(shared.getTextureOffset(propertyId("_MainTex")), Vec2(0.0f));
}

}  // namespace
}  // namespace client
