/*
 * Checks how a shader table is listed, searched by id and written back, and how ShaderIds turns
 * one shader id into that of a variant. Two rows share an id on purpose, to show which lookups
 * keep both and which keep the later. There is no fixture, so each test puts the static switches
 * it changes back by hand.
 */
#include <gtest/gtest.h>

#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "core/tables/ShaderindexCsv.h"

using namespace client;

TEST(ShaderindexCsv, ListsItsShaders) {
  ShaderindexCsv csv;
  ASSERT_EQ(
      csv.LoadByString("c\n控制列,名字,id,transparent,path\n,matname,matid,transid,path\n,string,int,int,string\n\n"
                       ",fx/glow,16001,0,a\n,Hidden/blur,12003,0,b\n,plain,2,10002,c\n,later,2,0,d\n"),
      eCsvErrorInfo::eNone);
  // The list drops the folder from a name and leaves out shaders under Hidden, but shows both rows
  // with id 2. The ids below include all four rows.
  EXPECT_EQ(csv.GetAllShader(), "16001^glow;2^plain;2^later;");
  EXPECT_EQ(csv.GetShaderIDs(), (std::vector<int32_t>{16001, 12003, 2, 2}));
  EXPECT_EQ(csv.GetShaderCSV(2)->strPath, "d");
  EXPECT_EQ(csv.ShaderIDtoName(12003), "Hidden/blur");
  EXPECT_EQ(csv.ShaderIDtoName(9), "");

  // Into the raw rows and back.
  csv._Save(true);
  // Saving goes by id, so four rows become three and "plain" gives way to "later", as the reloaded
  // list shows.
  EXPECT_EQ(csv.GetFileNums(), 3);
  csv.ForceReload();
  csv.ReCreateCSVTitle();
  KerrowStream out;
  csv.Csv().SaveStreamBytes(out);
  KerrowStream in(out.PopBuffer());
  ShaderindexCsv again;
  GlobalConfig::s_bOpenFastCsvRead = true;
  EXPECT_EQ(again.LoadStream(in), eCsvErrorInfo::eNone);
  GlobalConfig::s_bOpenFastCsvRead = false;
  EXPECT_EQ(again.GetAllShader(), "16001^glow;2^later;");
}

TEST(ShaderIds, HaveTheirVariants) {
  using Ids = ShaderIds;
  // Pairs a function with one input, so variants of different kinds share one table. An expected 0
  // means that there is no such variant.
  struct Case {
    int32_t (*variant)(int32_t);
    int32_t id, expected;
  };
  const Case cases[] = {
      {Ids::NomalShader2ShadowMapShader, 6, 25},
      {Ids::NomalShader2ShadowMapShader, 9, 0},
      {Ids::NomalShader2AcceptShadowShader, 8, 11},
      {Ids::NomalShader2ShadowTexIndex, 9, 0},
      {Ids::NomalShader2ShadowTexIndex, 12, 5},
      {Ids::NomalShader2TransparentShader, 8, 10008},
      {Ids::NomalShader2TransparentAlphaTestShader, 1, 11000},
      {Ids::NomalShader2TransparentAlphaTestShader, 2, 11002},
      {Ids::GetDistortionMapShaderIdByNormalShader, 5, 17005},
      {Ids::GetDistortionMapShaderIdByNormalShader, 10002, 17005},
      {Ids::GetDistortionMapShaderIdByNormalShader, 10007, 17002},
      {Ids::DisplayShader2OutlineShader, 30305, 30501},
      {Ids::ParticleShader2MergerShader, 16005, 22001},
      {Ids::SpriteShader2OutlineShader, 1, 0},
  };
  for (const auto& [variant, id, expected] : cases) EXPECT_EQ(variant(id), expected) << id;
  // With this switch on, the same ids lead to other shadow shaders: 6 gives 27 instead of 25, and
  // 8 gives 15 instead of 11.
  RenderConfig::s_bUsePSSM = true;
  EXPECT_EQ(Ids::NomalShader2ShadowMapShader(6), 27);
  EXPECT_EQ(Ids::NomalShader2AcceptShadowShader(8), 15);
  RenderConfig::s_bUsePSSM = false;
  // No rows are loaded, so the group has to come from the id alone.
  const ShaderindexCsv csv;
  EXPECT_EQ(csv.GetGroupString(10999), "");
  EXPECT_EQ(csv.GetGroupString(10001), "Transparent");
}
