/*
 * Opens cut scenes, written as JSON into a test world, in the preview that editors use, and checks
 * what can then be seen. A preview is sought forwards and backwards, which must give the same pose
 * and displays from either side. Closing it, or starting a real cut, must hand the game back. The
 * last part changes the preview's data directly to check the order in which dependent items are
 * updated.
 */
#include "cutscenes/preview/CutSceneViewer.h"
#include "cutscenes/preview/ItemPreviews.h"
#include "tests/cutscenes/cut_world.h"

namespace client {
namespace {

class Previews : public CutWorld {
 protected:
  CutScenePreview& open(const std::string& members) {
    write("a", members);
    CutSceneViewer::Open("a");
    EXPECT_TRUE(runUntil([] { return CutSceneViewer::Preview() != nullptr; }));
    return *CutSceneViewer::Preview();
  }
};

TEST_F(Previews, AnyTimeLooksTheSameFromBothSides) {
  CutScenePreview& preview = open(R"("seconds": 4, "camera": {"way": [{"at": [0, 1, -5]}]},
    "roles": [{"name": "one", "display": 7, "until": 3, "way": [{"at": [2, 0, 0]}],
      "plays": [{"animation": "run"}, {"time": 1.5, "animation": "attack", "mount": 7, "mountAnimation": "run"}],
      "equipment": [{"time": 1, "on": [{"bone": "v_head", "display": 7}]},
                    {"time": 2.5, "off": [{"bone": "v_head", "display": 7}]}]}])");
  BaseItemPreview& role = *preview.ItemPreviews()[1];
  const auto pose = [&] {
    return role.DisplayObj() ? role.InnerObj()->transform().find("bip001/bone1")->localPosition().x : 0;
  };
  // A clip takes the bone from its number to one more; previews are 0.2 seconds ahead.
  const std::tuple<float, float, size_t> moments[] = {
      {2, 3.7f, 3}, {0.5f, 2.7f, 1}, {2, 3.7f, 3}, {1.1f, 2.3f, 2}, {3, 4, 2}};
  // At 2 the preview shows 2.2, which is 0.7 into the attack that began at 1.5, so the bone is at
  // 3.7. At 1.1 it shows 1.3, and the looping run gives 2.3. At 3 the attack has ended and holds
  // 4; the role and its mount are left, as the head piece went at 2.5.
  for (const auto& [time, expected, displays] : moments) {
    CutSceneViewer::Seek(time);
    EXPECT_TRUE(runUntil([&] { return std::abs(pose() - expected) < 0.001f; })) << time << ": " << pose();
    run(20);
    EXPECT_NEAR(pose(), expected, 0.001f) << time;
    EXPECT_EQ(figures().size(), displays) << time;
  }
  EXPECT_AT(role.InnerObj()->transform().position(), 2, 0, 0);
  EXPECT_AT(camera().position(), 0, 1, -5);
  CutSceneViewer::Seek(3.1f);
  run();
  EXPECT_FALSE(role.InnerObj()->active());

  CutSceneViewer::Close();
  run(5);
  EXPECT_TRUE(figures().empty() && !cuts.IsInPreviewMode());
  EXPECT_TRUE(&camera().object() == render.GetMainWorldScene() && camera().object().active());
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Previews, ACutThatBeginsClosesItAndFindsTheGameAsItWas) {
  open(R"("seconds": 1, "roles": [{"name": "one", "display": 7}])");
  write("b", R"("seconds": 0.2, "camera": {})");
  start("b");
  reach(0.1f);
  EXPECT_TRUE(!CutSceneViewer::Preview() && figures().empty());
  CutSceneViewer::Close();
  finish();
  EXPECT_TRUE(objects.picking().EnableLookAndPick() && render.GetMainCamera()->object().active());
}

TEST_F(Previews, RolesComeBeforeWhatDependsOnThem) {
  CutScenePreview& preview = open(R"("seconds": 1, "effects": [{"effect": 1, "source": "b", "target": "b"}], "roles": [
    {"name": "a", "display": -1, "turns": [{"look": "b"}]}, {"name": "b", "display": -1, "turns": [{"angles": [0, 0, 0]}]}])");
  EXPECT_EQ(preview.UpdateSort().front(), 1u);

  auto& turn =
      const_cast<CutSceneRotateKey&>(*preview.mData->Items()[1]->First<CutSceneRotateKey>(eCutSceneKeyType::eRotation));
  turn.mDirType = eCutSceneDirectionType::eTargetObject;
  turn.mLookRoleID = 1;
  // Now a looks at b and b at a, so no order suits both: sorting reports false and the items keep
  // their plain order.
  EXPECT_FALSE(preview.ReSortByRelation());
  EXPECT_EQ(preview.UpdateSort(), std::vector<size_t>({0, 1, 2}));

  preview.SortStrategy();
  EXPECT_EQ(preview.mGraphEdgeStart, std::vector<size_t>({0, 1, 1}));
  EXPECT_EQ(preview.mGraphEdgeEnd, std::vector<size_t>({1, 0, 2}));

  // An editor breaks the circle with a role that stands in for "a".
  ObjectCutSceneData standIn;
  standIn.mRoleEditId = 9;
  preview.mReplacement[1] = 9;
  preview.AddVirtualObjItem(std::make_unique<ObjectPreview>(standIn, preview));
  EXPECT_TRUE(preview.IsSortUsed() && preview.UpdateSort().front() == 3);
  preview.SortStrategy();
  EXPECT_EQ(preview.ItemPreviews().size(), 3u);
  // From 0 the parents lead over 1 to 2, which is its own parent and so the root. From 3 they lead
  // to 4 and back to 3, which must throw instead of going round for ever.
  preview.mParentUnion = {1, 2, 2, 4, 3};
  EXPECT_EQ(preview.FindParent(0), 2u);
  EXPECT_THROW(preview.FindParent(3), OutOfRange);

  static_cast<ObjectCutSceneData&>(*preview.mData->Items()[0]).mDisplayId = kHero;
  run();
  EXPECT_TRUE(preview.mNeedReStructure && figures().size() == 1) << "an editor has given it a display";
}

}  // namespace
}  // namespace client
