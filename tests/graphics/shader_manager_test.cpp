/*
 * Checks ShaderManager against a small shader table and a bundle packed in memory. The fixture
 * fills the table and preloads it, and the tests decide when the bundle arrives, since a lookup by
 * number gives null before that. Shaders then load on demand or as updates walk the table, and the
 * count of loaded ones shows what a step brought in. Other tests cover development mode and the
 * reading of property numbers from a stream.
 */
#include <gtest/gtest.h>

#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "core/streams/KerrowStream.h"
#include "core/tables/CsvWrapperManager.h"
#include "core/tables/ShaderindexCsv.h"
#include "graphics/ShaderManager.h"
#include "platform/assets/bundle.h"
#include "platform/gfx/material/shader_pack.h"
#include "platform/gfx/material/shader_program.h"

using namespace client;

namespace {

// The table names five shaders; the bundle holds all but the last one.
class ShaderManagerTest : public testing::Test {
 protected:
  static constexpr int32_t kSolid = 2, kTwin = 10002, kAlone = 7, kNoPath = 8, kMissing = 9;

  void SetUp() override {
    GlobalConfig::setUseDevelop(false);
    csvs.AddCSVCreate(eAllCSV::eShaderIndex, "shaderindex", ShaderindexCsv::CreateCSV);
    const auto table = csvs.GetOrCreateCsv<ShaderindexCsv>(eAllCSV::eShaderIndex);
    // A row holds the name, the number, the number of the transparent twin (0 for none) and the
    // path. Here nopath has an empty path but a twin that can be loaded.
    for (const SHADERIND& row : {SHADERIND{"t/solid", kSolid, kTwin, "t/solid"},
                                 {"t/twin", kTwin, 0, "t/twin"},
                                 {"t/alone", kAlone, 0, "t/alone"},
                                 {"t/nopath", kNoPath, kAlone, ""},
                                 {"t/missing", kMissing, 0, "t/missing"}})
      table->AddShaderCSV(std::make_shared<SHADERIND>(row));
    shaders.InitSingleton();
    shaders.PreLoadShader();
  }
  // The flag is static and outlives the fixture, so it is put back for the tests that follow.
  void TearDown() override { GlobalConfig::setUseDevelop(true); }

  static Bundle* bundle() {
    const char* manifest =
        "id\tname\ttwin\tfamily\tswitches\tqueue\tstate\ttags\tpasses\tproperties\nfamily\tplain\t\t\t\t\tO\n"
        "-\tt/solid\t\tplain\n-\tt/twin\t\tplain\n-\tt/alone\t\tplain\n-\tt/nopath\t\tplain\n-\tt/stranger\t\tplain\n";
    return Bundle::open(ShaderPack::writeArchive({{"shaders.tsv", manifest}, {"common.glsl", ""}, {"plain.glsl", ""}}),
                        "allshaderes");
  }

  CsvWrapperManager csvs;
  ShaderManager shaders;
};

TEST_F(ShaderManagerTest, LoadsWhatIsAskedForAtOnce) {
  EXPECT_EQ(shaders.GetShader(kSolid), nullptr) << "before the bundle has come";
  EXPECT_EQ(shaders.GetShaderIdByName("t/solid"), kSolid);
  EXPECT_EQ(shaders.GetShaderIdByName("t/stranger"), -1);

  shaders.SetShaderAB(bundle());
  // The same number gave null above, so a lookup that came too early must not be remembered as a
  // failure.
  Shader* solid = shaders.GetShader(kSolid);
  ASSERT_NE(solid, nullptr);
  EXPECT_EQ(solid->name(), "t/solid");
  EXPECT_EQ(shaders.GetShader(kSolid), solid);
  EXPECT_EQ(shaders.GetTransparentShader(solid), shaders.GetShader(kTwin));
  EXPECT_EQ(shaders.GetTransparentShader(shaders.GetShader(kTwin)), nullptr);
  EXPECT_EQ(shaders.GetRtReplaceShader(solid), solid);
  EXPECT_EQ(shaders.GetLoadedShaderNums(), 2) << "with its twin and nothing else";

  // The empty path yields no shader, yet the twin kAlone is still loaded, so the count goes from 2
  // to 3.
  EXPECT_EQ(shaders.GetShader(kNoPath), nullptr);
  EXPECT_EQ(shaders.GetLoadedShaderNums(), 3) << "its twin alone";
  EXPECT_EQ(shaders.GetShader(kMissing), nullptr);
  EXPECT_EQ(shaders.GetShader(12345), nullptr);
  shaders.AddNewShader(Shader::find("t/stranger"));
  EXPECT_EQ(shaders.GetLoadedShaderNums(), 3);
}

TEST_F(ShaderManagerTest, LoadsARowOfTheTableEachFrame) {
  shaders.SetShaderAB(bundle());
  // Solid and its twin give 2, alone makes 3, nopath and missing add nothing, and the sixth update
  // comes after the last of the five rows.
  const int32_t loaded[] = {2, 2, 3, 3, 3, 3};  // the first brings its twin
  for (int32_t count : loaded) {
    shaders.SingletonUpdate(0, 0);
    EXPECT_EQ(shaders.GetLoadedShaderNums(), count);
  }
  EXPECT_EQ(shaders.GetShader(kAlone)->programs().compiledCount(), 0u) << "nobody has drawn with it";
}

TEST_F(ShaderManagerTest, FindsShadersByNameInDevelopmentMode) {
  GlobalConfig::setUseDevelop(true);
  // Opening the bundle is enough here: the fresh manager is never handed the pointer.
  bundle();
  ShaderManager fresh;
  fresh.PreLoadShader();
  EXPECT_NE(fresh.GetShader(kNoPath), nullptr);
  EXPECT_EQ(fresh.GetShaderIdByName("t/missing"), -1);
}

TEST_F(ShaderManagerTest, KnowsThePropertiesOfMaterialFiles) {
  EXPECT_EQ(RenderConfig::s_nArrTexId[1], propertyId("_Texture2"));
  EXPECT_EQ(RenderConfig::s_nEffectSymbol, propertyId("_EffectSymbol"));

  KerrowStream out;
  out.WriteInt(2);
  for (const char* name : {"_Power", "_Range"}) {
    out.WriteASCIIString(name);
    out.WriteInt(5);
  }
  // A marker behind the block: reading it back shows that ReadPropertyData stopped exactly at the
  // end of its entries.
  out.WriteInt(77);
  KerrowStream in(out.PopBuffer());
  EXPECT_TRUE(shaders.ReadPropertyData(in));
  EXPECT_EQ(in.ReadInt(), 77);
  EXPECT_EQ(shaders.m_dicProEngineID2CorvaID.get(5), propertyId("_Range")) << "the later one counts";

  KerrowStream damaged;
  // A count of a billion with no entries behind it has to end in an Error.
  damaged.WriteInt(1000000000);
  KerrowStream bad(damaged.PopBuffer());
  EXPECT_THROW(shaders.ReadPropertyData(bad), Error);
}

}  // namespace
