#include <gtest/gtest.h>

#include "tests/platform/app/temp_home.h"
#include "tests/ui/stage.h"
#include "ui/base/PlumeDebug.h"
#include "ui/sprites/UITexture.h"

namespace client {
namespace {

TEST(UIEnums, UnknownNumbersBecomeAMember) {
  EXPECT_EQ(UIEnum::IntToType<eClipping>(2), eClipping::eNone);
  EXPECT_EQ(UIEnum::IntToType<eClipping>(3), eClipping::eSoftClip);
  EXPECT_EQ(UIEnum::IntToType<eLabelModifier>(255), eLabelModifier::eCustom);
  EXPECT_EQ(UIEnum::IntToType<eDirection>(-1), eDirection::eReverse);
  EXPECT_EQ(UIEnum::IntToType<eDirection>(2), eDirection::eToggle);
  EXPECT_EQ(UIEnum::IntToType<eDisableCondition>(-2), eDisableCondition::eDisableAfterForward);
}

TEST(PlumeMaths, NumbersAndColours) {
  using M = PlumeMath;
  EXPECT_EQ(M::RepeatIndex(-1, 4), 3);
  EXPECT_EQ(M::RepeatIndex(5, 0), 0);
  EXPECT_EQ(M::WrapAngle(540), 180);
  EXPECT_EQ(M::WrapAngle(-190), 170);
  EXPECT_EQ(M::RotateTowards(350, 20, 15), 365);
  EXPECT_EQ(M::IntToBinary(5, 10), "00 00000101");
  EXPECT_EQ(M::ColorToInt(Color::white()), -1);
  EXPECT_EQ(M::DecimalToHex24(M::ColorToInt(M::HexToColor(0x12AB0CFF))), "AB0CFF");
  EXPECT_EQ(M::ConvertToPixels({0.5f, 0.5f, 0.25f, 0.25f}, 256, 128, true), (Rect{128, 32, 64, 32}));
  for (int32_t pivot = 0; pivot < 9; ++pivot) EXPECT_EQ(M::GetPivot(M::GetPivotOffset(ePivot(pivot))), pivot);
  // Too wide, it may lie anywhere as long as it covers the area.
  EXPECT_EQ(M::ConstrainRect({-30, 90}, {130, 110}, {0, 0}, {100, 100}), Vec2(0, -10));
  EXPECT_EQ(M::ConstrainRect({10, -5}, {170, 5}, {0, 0}, {100, 100}), Vec2(-10, 5));
  const std::array<Vec2, 4> diamond{Vec2(-2, 0), {0, 2}, {2, 0}, {0, -2}};
  EXPECT_EQ(M::DistanceToRectangle(diamond, {0.5f, 1}), 0);
  EXPECT_FLOAT_EQ(M::DistanceToRectangle(diamond, {2, 2}), std::sqrt(2.0f));
}

TEST(PlumeMaths, SpringsDontDependOnTheFrameRate) {
  float stepped = 0;
  Vec2 velocity(100, 0), way(0.0f), once = velocity;
  for (int i = 0; i < 200; ++i) {
    stepped += (50 - stepped) * 0.008f;
    way += PlumeMath::SpringDampenVec2(velocity, 9, 0.001f);
  }
  EXPECT_NEAR(PlumeMath::SpringLerpFloat(0, 50, 8, 0.2f), stepped, 0.001f);
  EXPECT_NEAR(PlumeMath::SpringDampenVec2(once, 9, 0.2f).x, way.x, 0.05f);
  EXPECT_NEAR(once.x, velocity.x, 0.001f);
  EXPECT_EQ(PlumeMath::SpringLerpStrength(1, 2), PlumeMath::SpringLerpStrength(1, 1));
  EXPECT_FALSE(
      std::isnan(PlumeMath::SpringDampenVec2(once, 0, 0.1f).x + PlumeMath::SpringDampenVec2(once, 2000, 0.1f).x));
}

TEST(PlumeToolBox, DepthsAreRenumbered) {
  UIStage stage(64, 64);
  SceneObject* top = stage.panel->owner();
  UISprite &a = PlumeTools::AddSprite(top, stage.atlas.get(), "frame", 10),
           &b = PlumeTools::AddSprite(top, nullptr, "", 10);
  UIWidget& c = PlumeTools::AddWidget<UIWidget>(top);
  EXPECT_EQ(PlumeTools::GetHierarchy(a.owner()), "UI Root\\Sprite");
  EXPECT_EQ(a.SpriteType(), eUISpriteType::eSliced);
  EXPECT_EQ(c.depth(), 11);
  runFrame();
  const auto depths = [&] { return std::tuple(a.depth(), b.depth(), c.depth()); };
  PlumeTools::NormalizeDepths();
  EXPECT_EQ(depths(), std::tuple(0, 0, 1));
  PlumeTools::BringForward(a.owner());
  EXPECT_EQ(depths(), std::tuple(2, 0, 1));
  const UISprite& fresh = PlumeTools::AddSprite(top, stage.atlas.get(), "frame", 0);
  PlumeTools::BringForward(fresh.owner());
  EXPECT_EQ(fresh.depth(), 3);
  PlumeTools::AddWidgetCollider(a.owner());
  EXPECT_EQ(PlumeTools::CalculateNextDepthIgnoreCollider(top, true), 4);
}

TEST(PlumeToolBox, WhatIsDestroyedInAClosedWindowIsntSeen) {
  UIStage stage(64, 64);
  UIPanel& window = stage.subPanel();
  stage.sprite("white", {}, {64, 64}, &window);
  const auto red = [] { return int(UIStage::draw().pixels[0]); };
  EXPECT_EQ(red(), 255);
  window.object().setActive(false);
  PlumeTools::DestroyChildren(window.transform());
  EXPECT_EQ(red(), 0);
}

TEST(PlumeToolBox, InterfacesAreMadeWhereThereAreNone) {
  UIStage stage(64, 64);
  // A stray widget joins the root of its layer, and gets one of its own on another.
  UIWidget& stray = SceneObject::make("stray")->add<UIWidget>();
  stray.object().setLayer(5);
  UIWidget& foreign = SceneObject::make("foreign")->add<UIWidget>();
  foreign.object().setLayer(9);
  runFrame();
  EXPECT_EQ(stray.panel(), stage.panel.get());
  EXPECT_EQ(stray.parent(), stage.panel.get());
  SceneObject& second = stage.keep(&PlumeTools::GetRoot(foreign.object()));
  EXPECT_EQ(second.getInChildren<Camera>()->cullingMask, 1u << 9);
  EXPECT_EQ(second.getInChildren<Camera>()->clearMode, ClearMode::Depth);

  int inits = 0;
  const auto draw = [&] { return &PlumeTools::Draw<UISprite>("coin", [&](UISprite&) { ++inits; }); };
  EXPECT_EQ(draw(), draw());
  EXPECT_EQ(inits, 1);
  EXPECT_EQ(PlumeTools::GetHierarchy(draw()->owner()), "UI Root\\Immediate Mode GUI\\coin");
  EXPECT_THROW(PlumeTools::Draw<UITexture>("coin"), InvalidCast);

  const SceneObject& deep = stage.keep(PlumeTools::CreateUIRoot(true, 5).owner());
  EXPECT_EQ(deep.name(), "UI Root (3D)");
  EXPECT_FALSE(deep.getInChildren<Camera>()->orthographic);

  const Camera* kept = PlumeTools::FindCameraForLayer(9);
  EXPECT_EQ(PlumeTools::FindCameraForLayer(5), kept);
  destroyNow(&second);
  EXPECT_EQ(PlumeTools::FindCameraForLayer(5), deep.getInChildren<Camera>());
}

TEST(PlumeToolBox, FilesStayInTheirFolder) {
  const TempHome home;
  const Bytes bytes{1, 2, 3};
  EXPECT_TRUE(PlumeTools::Save("notes", bytes));
  EXPECT_EQ(PlumeTools::Load("notes"), bytes);
  EXPECT_TRUE(PlumeTools::Save("notes", std::nullopt));
  EXPECT_EQ(PlumeTools::Load("notes"), std::nullopt);
  EXPECT_FALSE(PlumeTools::Save("../notes", bytes));
}

TEST(PlumeDebugLines, TheLatestAreKept) {
  for (int32_t i = 0; i < 25; ++i) PlumeDebug::Log("step", i, true);
  PlumeDebug::Log("one\ntwo");
  EXPECT_EQ(PlumeDebug::lines().size(), 21u);
  EXPECT_EQ(PlumeDebug::lines().front(), "step, 6, True");
  EXPECT_EQ(PlumeDebug::lines().back(), "two");
  destroyNow(findActive("_Plume Debug"));
}

}  // namespace
}  // namespace client
