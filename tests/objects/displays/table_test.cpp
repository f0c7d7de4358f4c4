/*
 * Turns cells and a whole table given as text into display rows and compares what comes out. Two
 * tests fill a DISPLAYCONFIG by hand and call its parsers directly. The last one builds the table
 * in memory, loads it with LoadByString and looks rows up by id and by resource id.
 */
#include <gtest/gtest.h>

#include "objects/tables/DisplayConfigCsv.h"

namespace client {
namespace {

using enum eBoneName;

TEST(DisplayRow, ReadsTheCellOfABone) {
  DISPLAYCONFIG row;
  // Markers count for the AID before them: 1001 is shown and follows, 1002 is hidden and does not.
  // AID0 adds no id and XYZ is passed over, so two ids remain.
  row.MakeShow(eHead, "0_1.2_0#1_2_1#0_90_0|AID1001|DFTSHOW|DFTSYN|AID0|XYZ|AID1002|DFTHIDE|DFTIND|SO_3_5");
  row.MakeShow(eBack, "AID7");
  row.MakeShow(eBuff, "0");

  EXPECT_EQ(row._mapDefaultDisplay.get(eHead), (std::vector{1001, 1002}));
  EXPECT_EQ(DISPLAYCONFIG::_OffsetToString(row._mapOffsets.get(eHead)), "0_1.2_0#1_2_1#0_90_0");
  EXPECT_EQ(row._SortingOrderToString(eHead), "SO_3_5");
  EXPECT_FALSE(row._mapOffsets.find(eBuff));
  const struct {
    eBoneName bone;
    int32_t index;
    bool shown, follows;
  } flags[] = {{eHead, 0, true, true},
               {eHead, 1, false, false},
               {eHead, 2, true, true},
               {eHead, -1, true, true},
               {eBack, 0, true, false}};
  for (const auto& f : flags) {
    EXPECT_EQ(row.GetAttachShow(f.bone, f.index), f.shown) << f.bone << " " << f.index;
    EXPECT_EQ(row.GetAttachSyn(f.bone, f.index), f.follows) << f.bone << " " << f.index;
  }

  // The cell of eBack holds one id, yet a flag can be set at index 3. Index 2 in between still
  // reads as false.
  row.SetAttachSyn(eBack, true, 3);
  EXPECT_FALSE(row.GetAttachSyn(eBack, 2));
  EXPECT_TRUE(row.GetAttachSyn(eBack, 3));
  row._uResID = 1002;
  row._idxLeg = 9;
  // 1002 is both the row's own resource and an id of eHead, but is listed once, in front.
  EXPECT_EQ(row.GetResUsedByDisplay(), (std::vector{1002, 1001, 7, 9}));
  // An offset needs three parts of three numbers: here a part, a number and a digit are wrong in
  // turn.
  for (const char* damaged : {"0_0_0#1_1_1", "0_0#1_1_1#0_0_0", "a_0_0#1_1_1#0_0_0"})
    EXPECT_THROW(row.MakeShow(eHead, damaged), BadData) << damaged;
}

TEST(DisplayRow, KeepsItsBoxesAndTheirCellTogether) {
  DISPLAYCONFIG row;
  row._strBoundingBox = "0_0_0_2_1_1";
  row.UpdateBoundingBox();
  EXPECT_EQ(row._fBoundRadius, 1);
  EXPECT_EQ(row._vBoundCenter, Vec3(1, 0.5f, 0.5f));
  EXPECT_EQ(row._vPhysicBoundMin, Vec3(-0.5f));

  // Centre and size become corners: 1 + 2 / 2 gives the upper y of 2. The setter also rewrites the
  // cell, so a second row can read both boxes from it.
  row.SetColliderSize({0, 1, 0}, {3, 2, 1});
  DISPLAYCONFIG again;
  again._strBoundingBox = row._strBoundingBox;
  again.UpdateBoundingBox();
  EXPECT_EQ(again._fPhysicBoundRadius, 1.5f);
  EXPECT_EQ(again._vPhysicBoundMax, Vec3(1.5f, 2, 0.5f));
  EXPECT_EQ(again._vBoundMax, Vec3(2, 1, 1));
}

TEST(DisplayTable, LeavesOutOnlyTheDamagedRow) {
  std::string text = "\n控制列";
  for (int line = 0; line < 3; ++line, text += "\n")
    for (int column = 0; column < DisplayConfigCsv::idx_Display_end; ++column)
      text += line == 2 ? ",string" : ",c" + std::to_string(column);
  text += "\n";
  const auto add = [&](const char* id, const char* leftHand, const char* body) {
    text += std::string(",") + id + ",50,note,,2,1,0,3,1,4,0," + leftHand + ",0,0,0,0,0,0,0,0,0,0,,0,hero," + body +
            ",0|5,cap,0,0,1.5\n";
  };
  add("1", "AID8", "coat|12");
  // The offset lacks numbers, which costs row 2 its place. Rows 1 and 3 stay listed under resource
  // 50.
  add("2", "1_2#3", "0");
  add("3", "0", "0");
  DisplayConfigCsv table;
  ASSERT_EQ(table.LoadByString(text), eCsvErrorInfo::eNone);

  EXPECT_FALSE(table.GetDisplayCSV(2));
  EXPECT_EQ(*table.GetDisplayIDByResIDCSV(50), (std::vector{1, 3}));
  const DISPLAYCONFIG& row = *table.GetDisplayCSV(1);
  EXPECT_EQ(std::tuple(row._fSize, row._fNameHeight, row._bNeedShadow, row._nAnimTree, row._fShadowSize),
            std::tuple(2, 3, true, 4, 1.5f));
  EXPECT_EQ(row._mapDefaultDisplay.get(eWeapon_l), std::vector{8});
  EXPECT_EQ(std::tuple(row._strBody, row._idxBody, row._strHelmet, row._idxHelmet, row._strHand, row._idxHand),
            std::tuple("coat", 12, "0", 0, "cap", 0));
}

}  // namespace
}  // namespace client
