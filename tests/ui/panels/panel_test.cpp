/*
 * Changes widgets and panels, lets a frame pass and reads back what the panels made of it: widgets
 * per draw call, render queues, mesh contents, alpha and visibility. Most checks go through
 * runs(), which runs the frame itself, so a change and its check are always one frame apart there.
 * Errors logged during a test gather in a string that has to be empty at the end, and a test that
 * provokes some must take them out first. The fixture also resets the static switches that tests
 * turn on.
 */
#include <gtest/gtest.h>

#include "core/config/GlobalConfig.h"
#include "platform/base/log.h"
#include "platform/gfx/material/shader.h"
#include "platform/object/clone.h"
#include "tests/ui/stage.h"
#include "ui/panels/UICaches.h"
#include "ui/sprites/UITexture.h"
#include "ui/text/UILabel.h"

namespace client {
namespace {

class Panels : public testing::Test {
 protected:
  UIStage stage{400, 300};
  UIPanel& panel = *stage.panel;
  std::string errors;
  // The handler holds a pointer to the fixture, so it has to be removed before the fixture is
  // gone.
  const LogEvent::Handler hear = [this](const std::string& text, const std::string&, LogKind kind) {
    if (kind == LogKind::Error || kind == LogKind::Exception) errors += text + ";";
  };

  // The stage is a member and already built here, so errors logged while it was being made are not
  // collected.
  Panels() { logged().add(hear); }
  ~Panels() override {
    logged().remove(hear);
    EXPECT_EQ(errors, "");
    GlobalConfig::s_bMergerUIDrawCall = UIPanel::s_bUseExSortingModel = false;
  }
  // Without a parent the sprite goes to the stage's own panel, and without an atlas it keeps the
  // one the stage gave it. Sprites that share an atlas can share a draw call.
  UISprite& sprite(const Component* parent = nullptr, UIAtlas* atlas = nullptr) {
    UISprite& made = stage.sprite("white", {}, {10, 10}, parent);
    if (atlas) made.setAtlas(atlas);
    return made;
  }
  // How many widgets each draw call holds after a frame.
  static std::vector<int32_t> runs(const UIPanel& of) {
    runFrame();
    std::vector<int32_t> counts;
    for (const auto& batch : of.batches.drawCalls()) counts.push_back(batch.drawCall->widgetCount);
    return counts;
  }
  // Works only for a widget that was drawn in the last frame; a hidden one has no draw call to
  // follow.
  static const Mesh& meshOf(const UIWidget& widget) {
    return *widget.drawCall()->object().get<MeshFilter>()->sharedMesh();
  }
};
using Runs = std::vector<int32_t>;

// Writes whatever it is told.
class Scribble : public UIWidget {
 public:
  // Any number is allowed, including ones that make no whole quads.
  size_t vertices = 4;
  static void describe(ClassOf<Scribble>& c) { c.name("Test.Scribble").base<UIWidget>(); }

 protected:
  void OnFill(UIGeometry& filled) override {
    filled.verts.resize(vertices);
    filled.uvs.resize(vertices);
    filled.cols.resize(vertices);
  }
};

TEST_F(Panels, NeighboursThatLookAlikeShareADrawCall) {
  UIAtlas& other = stage.makeAtlas();
  UISprite &first = sprite(), &second = sprite(), &third = sprite(nullptr, &other), &fourth = sprite();
  // In drawing order the atlases are A, A, B, A. The last A can't join the first two, because B
  // has to be drawn between them.
  EXPECT_EQ(runs(panel), (Runs{2, 1, 1}));
  // Moved to the end, B no longer parts the others: A, A, A, B.
  third.setDepth(10);
  EXPECT_EQ(runs(panel), (Runs{3, 1}));
  second.SetAlpha(0);
  EXPECT_EQ(runs(panel), (Runs{2, 1}));
  EXPECT_EQ(second.drawCall(), nullptr);
  second.SetAlpha(1);
  third.object().setActive(false);
  EXPECT_EQ(runs(panel), (Runs{3}));
  // The third is inactive by now, so the order is A, B, A.
  second.setAtlas(&other);
  EXPECT_EQ(runs(panel), (Runs{1, 1, 1}));
  destroyNow(first.owner());
  // A name the atlas doesn't have leaves nothing to draw, so only the second sprite remains.
  fourth.setSpriteName("unknown");
  EXPECT_EQ(runs(panel), (Runs{1}));
}

TEST_F(Panels, OnlyWhatChangesIsUploaded) {
  // An atlas of its own gives the moving sprite its own mesh, so the two revisions can be told
  // apart.
  UISprite &still = sprite(), &moving = sprite(nullptr, &stage.makeAtlas());
  int moves = 0, updates = 0;
  runFrame();
  moving.onChange.add([&] { ++moves; });
  panel.onGeometryUpdated.add([&] { ++updates; });
  const uint32_t stillBefore = meshOf(still).revision(), movingBefore = meshOf(moving).revision();

  // A shift this small doesn't count as a move, and moving the panel leaves the widget where it
  // was relative to it.
  moving.transform().setLocalPosition({0.0005f, 0, 0});
  panel.transform().setLocalPosition({0.25f, 0, 0});  // they move with it
  runFrame();
  EXPECT_EQ(meshOf(moving).revision(), movingBefore);
  EXPECT_EQ(moves + updates, 0);

  moving.transform().setLocalPosition({7, 0, 0});
  runFrame();
  // Vertices are relative to the panel: centre 7 less half the width of 10 puts the left edge at
  // 2.
  EXPECT_NEAR(meshOf(moving).positions()[0].x, 2, 0.001f);
  EXPECT_EQ(meshOf(still).revision(), stillBefore);
  EXPECT_EQ(std::pair(moves, updates), std::pair(1, 1));
}

// Scripts run after the widgets' own update.
class LateChanger : public Component {
 public:
  std::function<void()> change;
  void onLate() override { change(); }
  static void describe(ClassOf<LateChanger>& c) { c.name("Test.LateChanger").base<Component>().order(10000); }
};

TEST_F(Panels, ALateChangeOfAtlasLeavesNoFrameEmpty) {
  UISprite& shown = sprite();
  UIAtlas& other = stage.makeAtlas();
  runFrame();
  // The atlas changes after the widgets were updated in that frame, yet the draw call must hold
  // the sprite and the new texture in the same frame.
  panel.object().add<LateChanger>().change = [&] { shown.setAtlas(&other); };
  EXPECT_EQ(runs(panel), Runs{1});
  EXPECT_EQ(stage.drawCall(panel).mainTexture(), other.texture());
}

TEST_F(Panels, ListenersMayTakeWidgetsAndPanelsAway) {
  UIPanel& sub = stage.subPanel();
  // Held as Ref because the listeners destroy some of these sprites while the vector still lists
  // them.
  std::vector<Ref<UISprite>> all;
  for (int i = 0; i < 6; ++i) all.push_back(&sprite(&sub));
  runFrame();
  // The listener destroys its own widget and others before and after it, then refreshes the panel
  // that is calling it. Sprites 2 and 3 are left.
  all[1]->onChange.add([&] {
    for (size_t i : {0, 1, 4, 5}) destroyNow(all[i]->owner());
    sub.Refresh();
  });
  all[1]->setWidth(30);
  EXPECT_EQ(runs(sub), Runs{2});
  // This time the whole panel goes while it is updating its widgets.
  all[2]->onChange.add([&] { destroyNow(sub.owner()); });
  all[2]->setWidth(30);
  runFrame();
  EXPECT_TRUE(UIDrawCall::activeList().empty());
}

TEST_F(Panels, QueuesFollowTheDepths) {
  UIAtlas& other = stage.makeAtlas();
  UIPanel &empty = stage.subPanel(), &fixed = stage.subPanel(), &last = stage.subPanel();
  for (const UIPanel* each : {&panel, &fixed, &last}) {
    sprite(each);
    sprite(each, &other);
  }
  empty.setDepth(1), fixed.setDepth(2), last.setDepth(3);
  runFrame();
  // Queues are handed out in order of depth, one per draw call. The stage's panel takes 3000 and
  // 3001, the empty one takes none, fixed takes 3002 and 3003, and last 3004 and 3005.
  EXPECT_EQ(empty.startingRenderQueue, 3002);
  EXPECT_EQ(stage.drawCall(last, 1).finalRenderQueue(), 3005);
  EXPECT_EQ(stage.drawCall(last).sortingOrder(), 3);
  EXPECT_EQ(UIPanel::nextUnusedDepth(), 4);

  fixed.renderQueue = eUIPanelRenderQueue::eExplicit;
  fixed.startingRenderQueue = 3100;
  fixed.setSortingOrder(50);
  runFrame();
  // Both draw calls of an explicit panel share its queue, and the next panel goes on one above it,
  // at 3101.
  EXPECT_EQ(stage.drawCall(fixed, 1).finalRenderQueue(), 3100);
  EXPECT_EQ(stage.drawCall(fixed).sortingOrder(), 50);
  EXPECT_EQ(last.startingRenderQueue, 3101);
}

TEST_F(Panels, AnEffectSlotKeepsItsPlaceBetweenDrawCalls) {
  UIPanel::s_bUseExSortingModel = true;
  sprite().setDepth(0);
  auto& slot = stage.widget<UIBlankWidget>({}, {2, 2});
  slot.setDepth(5);
  const SortingGroup& group = slot.object().add<SortingGroup>();
  sprite().setDepth(10);
  // The two sprites look alike, but the slot at depth 5 lies between them and parts the run. It
  // takes a queue of its own: 3000, then 3001 for the slot, then 3002.
  EXPECT_EQ(runs(panel), (Runs{1, 1}));
  EXPECT_EQ(group.sortingOrder, 3001);
  EXPECT_EQ(stage.drawCall(panel, 1).renderQueue(), 3002);
  // Depth 7 is above the slot, so this sprite joins the one at 10.
  sprite().setDepth(7);
  EXPECT_EQ(runs(panel), (Runs{1, 2}));
}

TEST_F(Panels, WhatIsOutsideAnyRegionIsNotDrawn) {
  UIPanel& outer = stage.subPanel({}, {100, 100});
  UIPanel& inner = stage.subPanel({}, {300, 300}, &outer);
  UISprite &near = sprite(&inner), &far = sprite(&inner);
  // At 120 it is inside the inner region, which reaches 150, but outside the outer one, which
  // reaches 50.
  far.transform().setLocalPosition({120, 0, 0});
  EXPECT_EQ(runs(inner), Runs{1});
  EXPECT_EQ(inner.clipCount(), 2);
  EXPECT_TRUE(near.isVisible() && !far.isVisible());
  // The outer region now spans x 60 to 160, which leaves out the near sprite and takes in the far
  // one.
  outer.setClipOffset({110, 0});
  EXPECT_EQ(runs(inner), Runs{1});
  EXPECT_TRUE(!near.isVisible() && far.isVisible());
  outer.setClipping(eClipping::eConstrainButDontClip);
  EXPECT_EQ(runs(inner), Runs{2});
  // The box from (0, -10) to (20, 60) has to fit into x 60 to 160 and y -50 to 50. It moves right
  // by 60 to reach the left edge, and down by 10 because its top is above 50.
  EXPECT_EQ(outer.CalculateConstrainOffset({0, -10}, {20, 60}), Vec3(60, -10, 0));
}

TEST_F(Panels, AlphaComesDownThroughPanelsAndWidgets) {
  UIPanel& outer = stage.subPanel();
  UIPanel& inner = stage.subPanel({}, {}, &outer);
  UISprite& parent = sprite(&inner);
  UISprite& child = sprite(&parent);
  // The panels' alphas multiply to 0.0009, too little for anything to be drawn.
  outer.SetAlpha(0.03f), inner.SetAlpha(0.03f), parent.SetAlpha(0.5f);
  EXPECT_EQ(runs(inner), Runs{});
  // Values above 1 count as 1, as the 0.4 below shows: 1 * 0.8 * 0.5. As a byte that is 102.
  outer.SetAlpha(7);
  EXPECT_EQ(runs(inner), Runs{2});
  inner.SetAlpha(0.8f);
  runFrame();
  EXPECT_FLOAT_EQ(child.finalAlpha, 0.4f);
  EXPECT_EQ(meshOf(child).colors32().back().a, 102);
}

TEST_F(Panels, AWidgetMayGoBelowItsFormerChildWhichWasNotTold) {
  UISprite& parent = sprite();
  UISprite& child = sprite(&parent);
  runFrame();
  child.transform().setParent(parent.transform().parent(), Transform::Keep::World);
  parent.transform().setParent(&child.transform(), Transform::Keep::World);
  // Only the parent is told. If the child kept its old link, each would be above the other, and a
  // walk up to the root would not end.
  parent.ParentHasChanged();
  child.SetAlpha(0.5f);
  runFrame();
  EXPECT_EQ(parent.root(), child.root());
  EXPECT_FLOAT_EQ(parent.finalAlpha, 0.5f);
}

TEST_F(Panels, APanelMayGoBelowOneOfItsFormerPanelsWhichWereNotTold) {
  UIPanel& outer = stage.subPanel({});
  UIPanel& inner = stage.subPanel({}, {}, &outer);
  sprite(&outer);
  runFrame();
  inner.transform().setParent(&panel.transform(), Transform::Keep::World);
  outer.transform().setParent(&inner.transform(), Transform::Keep::World);
  // Tells outer and not inner, whose remembered parent panel is still outer. Inner has to let go
  // of it, or the two would form a ring.
  PlumeTools::MarkParentAsChanged(outer.object());
  EXPECT_EQ(runs(outer), Runs{1});
  EXPECT_EQ(outer.parentPanel(), &inner);
  EXPECT_NE(inner.parentPanel(), &outer);
}

TEST_F(Panels, AWidgetThatIsMovedJoinsItsNewPanel) {
  UIPanel& other = stage.subPanel({30, 0});
  UISprite& moved = sprite();
  runFrame();
  moved.transform().setParent(&other.transform(), Transform::Keep::World);
  PlumeTools::MarkParentAsChanged(moved.object());
  EXPECT_EQ(runs(panel), Runs{});
  EXPECT_EQ(runs(other), Runs{1});
  // The sprite stays at 0 in the world, which is -30 in the new panel, and its left edge is 5
  // further left.
  EXPECT_NEAR(meshOf(moved).positions()[0].x, -35, 0.001f);
  other.setDepth(3), moved.setDepth(5);
  // The panel's depth counts in steps of 10000: 3 * 10000 + 5.
  EXPECT_EQ(moved.raycastDepth(), 30005);
}

TEST_F(Panels, LongRunsAreSplitAndBrokenOnesReported) {
  std::vector<Scribble*> all;
  for (int i = 0; i < 2; ++i) {
    all.push_back(&stage.widget<Scribble>({}, {10, 10}));
    all.back()->SetMaterial(stage.atlas->spriteMaterial());
  }
  const auto write = [&](size_t first, size_t second) {
    all[0]->vertices = first, all[1]->vertices = second;
    // The vertex count is a plain field, so the widgets must be told that they have to be filled
    // again.
    for (Scribble* each : all) each->MarkAsChanged();
    return runs(panel);
  };
  // 64996 vertices still fit into one draw call, while 65000 in the next line are split.
  EXPECT_EQ(write(64992, 4), Runs{2});
  EXPECT_EQ(write(64992, 8), (Runs{1, 1}));
  EXPECT_EQ(errors, "");
  write(65000, 6);
  // Taking the text out also empties it for the check at the end of the test.
  EXPECT_EQ(std::exchange(errors, ""),
            "Too many vertices on one panel: 65000;UIWidgets must fill the buffer with 4 vertices per quad. Found 6;");
  all[1]->isRectRender = false;
  write(4, 12);
  EXPECT_EQ(stage.drawCall(panel, 1).triangles(), 8);
}

TEST_F(Panels, EveryWidgetOfADrawCallHearsOfItsDrawing) {
  UISprite &first = sprite(), &second = sprite();
  std::string heard;
  first.addOnRender([&](Material& material) { heard += std::to_string(material.renderQueue()); });
  runFrame();
  second.setOnRender([&](Material&) { heard += "b"; });
  runFrame();
  first.object().setActive(false);
  runFrame();
  // The first frame adds 3000, the second 3000 and b, and the third only b, since the first sprite
  // is inactive by then.
  EXPECT_EQ(heard, "30003000bb");
}

TEST_F(Panels, MergedDrawCallsHoldEightTextures) {
  GlobalConfig::s_bMergerUIDrawCall = true;
  std::vector<UISprite*> all;
  for (int i = 0; i < 8; ++i) all.push_back(&sprite(nullptr, &stage.makeAtlas()));
  // Uses a texture the merged draw call already has, so it joins as the ninth widget without
  // needing a ninth texture.
  UISprite& again = sprite(nullptr, all[3]->atlas());
  sprite();
  sprite(nullptr, &stage.makeAtlas("Unlit/Premultiplied Colored"));
  auto& texture = stage.widget<UITexture>({}, {10, 10});
  texture.SetMainTexture(stage.atlas->texture());
  // The stage's atlas would be the ninth texture and starts a new draw call; the premultiplied
  // shader and the UITexture each get their own.
  EXPECT_EQ(runs(panel), (Runs{9, 1, 1, 1}));
  // The texture's place is carried in u, in steps of 2: the fourth atlas has index 3, which adds
  // 6.
  EXPECT_FLOAT_EQ(meshOf(again).uvs4(0).back().x, again.geometry.uvs.back().x + 6);
  EXPECT_EQ(texture.drawCall()->name(), "un_support_mer_");

  // One that comes and goes needs no rebuild.
  const UIDrawCall* before = again.drawCall();
  all[5]->SetAlpha(0);
  EXPECT_EQ(runs(panel), (Runs{8, 1, 1, 1}));
  all[5]->SetAlpha(1);
  EXPECT_EQ(runs(panel), (Runs{9, 1, 1, 1}));
  EXPECT_EQ(all[5]->drawCall(), before);

  panel.setClipping(eClipping::eTextureMask);
  // Nothing is merged under a texture mask, and with no two neighbours alike, each of the 12
  // widgets has its own draw call.
  EXPECT_EQ(runs(panel).size(), 12u);
}

TEST_F(Panels, LightsShareAMergedDrawCallWithTexts) {
  GlobalConfig::s_bMergerUIDrawCall = true;
  const UISprite& light = sprite(nullptr, &stage.makeAtlas("Unlit/Transparent Colored Add"));
  // Looked up anew at each call, since the draw call and its material may change between frames.
  const auto shader = [&] { return light.drawCall()->object().get<MeshRenderer>()->sharedMaterial()->shader().name(); };
  EXPECT_EQ(runs(panel), Runs{1});
  EXPECT_EQ(shader(), "Hidden/Merger/Transparent Colored Add");
  auto& label = stage.widget<UILabel>({}, {40, 20});
  label.setTrueTypeFont(&Font::builtIn());
  label.setText("light");
  EXPECT_EQ(runs(panel), Runs{2});
  // Once a text joins, the additive shader no longer fits everything in the draw call, and the
  // general one takes over.
  EXPECT_EQ(shader(), "Hidden/Merger/Transparent Colored");
}

TEST_F(Panels, ShaderVariantsAreKnownByTheirPlainName) {
  // A clip count or a clip mark at the end is dropped together with the Hidden prefix, but the
  // number in "Level 0" belongs to the name and stays.
  for (const auto& [variant, plain] : {std::pair{"Hidden/Unlit/Transparent Colored 2", "Unlit/Transparent Colored"},
                                       {"Hidden/Unlit/Text (SoftClip)", "Unlit/Text"},
                                       {"GUI/Text Shader", "Unlit/Text"},
                                       {"Level 0", "Level 0"}})
    EXPECT_EQ(UIDrawCall::NormalizeShaderName(variant), plain);
  // An unknown name is reported as an error and falls back to a default shader.
  EXPECT_EQ(stage.keep(&UIDrawCallMaterialCache::GetDefaultMaterial("none")).shader().name(),
            "Unlit/T2/Transparent Colored_T2");
  EXPECT_EQ(std::exchange(errors, ""), "未知的ui shader类型!none;");
}

TEST_F(Panels, OpeningAndDestroyingLeavesNothingBehind) {
  UIPanel& original = stage.subPanel({}, {100, 100});
  sprite(&original).SetAnchorGoAbs(original.owner(), 5, 5, -5, -5);
  sprite(&original, &stage.makeAtlas());
  // The original stays inactive as a template, so only its copies are drawn.
  original.object().setActive(false);
  const auto rounds = [&](int count) {
    for (int i = 0; i < count; ++i) {
      SceneObject& copy = *PlumeTools::AddChildPrefab(panel.owner(), original.owner());
      copy.setActive(true);
      EXPECT_EQ(runs(*copy.get<UIPanel>()), (Runs{1, 1}));
      // The anchor must point at the copy; one that still held the original would follow the wrong
      // panel.
      EXPECT_EQ(copy.getInChildren<UISprite>()->leftAnchor->target, &copy.transform());
      PlumeTools::Destroy(&copy);
      runFrame();
    }
    return livingObjects();
  };
  // Two rounds come first so that whatever is kept for reuse exists already. Ten more must not
  // change the list of living objects.
  const std::string afterTwo = rounds(2);
  EXPECT_EQ(rounds(10), afterTwo);
  panel.setEnabled(false);
  EXPECT_TRUE(UIDrawCall::inactiveList().empty());
}

}  // namespace
}  // namespace client
