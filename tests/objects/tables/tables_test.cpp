/*
 * Tests tables of objects and scenes: a round trip through the packed form, rows with damaged
 * cells, and lookups by name and by id. Most rows are given as text through fillTable, with the
 * column types first. Two of the tables are taken from the fixture's table manager, because the
 * static lookups that are tested take no table as an argument.
 */
#include "objects/tables/CutSceneCsv.h"
#include "objects/tables/Scene2DCsv.h"
#include "objects/tables/VirtualPointCsv.h"
#include "tests/objects/object_world.h"

namespace client {
namespace {

using Tables = ObjectWorld;
using enum eBoneName;

TEST_F(Tables, ClipsSurviveThePack) {
  ObjectAnimationResidCsv written, read;
  written.ReCreateCSVTitle();
  written.AddObjectAnimResIDCSV({12, "hero", {0, 5001, 0, 5003}});
  written.AddObjectAnimResIDCSV({13, "", {0, 6001}});
  written._Save(true);
  KerrowStream out;
  written.Csv().SaveStreamBytes(out);
  KerrowStream in(out.PopBuffer());
  ASSERT_EQ(read.LoadStream(in), eCsvErrorInfo::eNone);
  // Each cell is written as its column and its value. The four ids given fill columns 2 to 5, and
  // the rest up to 8 are padded with 0.
  EXPECT_EQ(read.GetObjectAnimResIDCSV(12)->ToString(), "0_12;1_hero;2_0;3_5001;4_0;5_5003;6_0;7_0;8_0");
  EXPECT_EQ(read.GetObjectAnimResIDCSV(13)->ResIdOf(kStand), 6001);
}

TEST_F(Tables, DamagedCellsCostOnlyThemselves) {
  VirtualPointCsv points;
  // A cell holds a position, three angles and a flag: 3 turns on position and rotation, 1 only the
  // position, 4 neither, yet the point is valid. A lone "0" is an empty point and no damage;
  // "1_2_3" is too short and "x" isn't a number, which makes the two errors.
  fillTable(points, "int,string,string,string,string,string,string",
            {"7,0_1_0_0_90_0_3,0,1_2_3,0_0_0_0_0_0_4,0_x_0_0_0_0_1,0_2_0_0_0_0_1"});
  const VIRTUALPOINT& row = *points.GetVirtualPoint(7);
  EXPECT_EQ(row.GetValidCount(), 3);
  EXPECT_EQ(errorsWith("damaged virtual point"), 2);
  EXPECT_EQ(row.GetOriginEuler(eClavicle_l), Vec3(0, 90, 0));
  EXPECT_TRUE(row.IsRotationEnabled(eClavicle_l) && row.IsPositionEnabled(eRide_link) && row.IsValid(eEffect1));
  EXPECT_FALSE(row.IsRotationEnabled(eRide_link) || row.IsPositionEnabled(eEffect1) || row.IsValid(eHead));

  fillTable(*tables.GetOrCreateCsv(eAllCSV::eFeatureInfo), "string,int,string",
            {"robe,1,1;2;3;4;x;6;0.5", "short,2,9", "plain,3,"});
  ModelColorData colors;
  EXPECT_TRUE(ModelColorDataCollector::GetModelColorData("robe", colors));
  // The "x" costs only its own value, which becomes 0; the 0.5 two places later is still read.
  EXPECT_EQ(std::tuple(colors.changeCol1, colors.changeCol2, colors.baseColorIntensityOffset), std::tuple(4, 0, 0.5f));
  // The same record is filled again, so the 4 from "robe" must not shine through a row that is too
  // short or empty.
  EXPECT_TRUE(ModelColorDataCollector::GetModelColorData("short", colors) && colors.changeCol1 == 0);
  EXPECT_FALSE(ModelColorDataCollector::GetModelColorData("plain", colors) || colors.flowCol1 != 0);
}

TEST_F(Tables, ScenesAreFoundByName) {
  CutSceneCsv cuts;
  fillTable(cuts, "string,int,number,number", {"intro,1,2,3", "Finale,2,0,0", "intro,3,0,0"});
  // Of two rows with one name the later wins here. The name asked for is lowered but the table's
  // isn't, so "Finale" gives 0.
  EXPECT_EQ(cuts.GetResIdByName("Intro"), 3);
  EXPECT_EQ(cuts.GetResIdByName("Finale"), 0);
  EXPECT_EQ(cuts.GetCutNameByResID(2) + cuts.GetCutNameByResID(9), "Finalenullres");

  fillTable(*tables.GetOrCreateCsv(eAllCSV::eScene2DInfo), "string,int", {"pond,1", "pond,2"});
  // Here the first of two equal names wins, unlike with the cut scenes.
  EXPECT_EQ(Scene2DCsv::GetResourceIdByName("pond"), 1);
  EXPECT_EQ(Scene2DCsv::GetResourceNameById(2), "pond");
}

}  // namespace
}  // namespace client
