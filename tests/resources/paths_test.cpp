/*
 * Checks how a resource row turns into a file extension, a local path, a download address or a
 * scrambled name, and which rows may be read from a stream. Rows are built in place and the
 * answers compared as strings; no resource is loaded. The answers also depend on static settings,
 * which the fixture sets up before a test and resets after it.
 */
#include <gtest/gtest.h>

#include <map>

#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "resources/Resource.h"
#include "resources/tables/EncryptResInfo.h"
#include "shelf/resources/InnerResourceDefine.h"

using namespace client;

namespace {

// The destructor puts back what the tests change, such as the platform, which the extension test
// leaves on eWebGLAndroid. The two path roots are not put back but set anew by the constructor. A
// test that changes a further static has to reset it here.
struct Paths : testing::Test {
  Paths() {
    ResType::Init();
    GlobalConfig::setUseDevelop(false);
    ResInfo::s_readonlyPath = "/installed/";
    ResInfo::s_writablePath = "/downloads/";
    Resource::s_FilePath = "https://host:443/game";
  }
  ~Paths() override {
    GlobalConfig::setUseDevelop(true);
    GlobalConfig::s_mapResID2Version.reset();
    PlatformDefine::setEngineRuntimePlatform(eEnginePlatform::eAndroid);
    EncryptResInfo::s_PackResKey.clear();
    Resource::s_FilePath.clear();
  }
};

TEST_F(Paths, ExtensionsFollowTypePlatformAndMode) {
  struct Case {
    eResType type;
    const char *device, *web, *source;
  };
  const Case cases[] = {{eResType::eTex, ".assetbundle", ".px", ".png"},
                        {eResType::eBone, ".px", ".px", ".err"},
                        {eResType::eDynamic, ".zip", ".zip", ".bytes"},
                        {eResType::eFont, ".assetbundle", ".bytes", ".ttf"},
                        {eResType::eShader, ".assetbundle", ".bytes", ".bytes"},
                        {eResType::eTerrain, ".px", ".px", ".err"},
                        {eResType::eOriginScene, ".assetbundle", ".assetbundle", ".assetbundle"}};
  for (const Case& c : cases) {
    PlatformDefine::setEngineRuntimePlatform(eEnginePlatform::eAndroid);
    EXPECT_EQ(ResType::Type2ExtString(c.type), c.device);
    EXPECT_EQ(ResType::Type2ExtString(c.type, true), c.source);
    PlatformDefine::setEngineRuntimePlatform(eEnginePlatform::eWebGLAndroid);
    EXPECT_EQ(ResType::Type2ExtString(c.type), c.web);
    // Terrain has extensions, but its word does not lead back to it; the other listed types
    // survive the round trip.
    EXPECT_EQ(ResType::String2Type(ResType::Type2String(c.type), false),
              c.type == eResType::eTerrain ? eResType::eUnDefine : c.type);
  }
  EXPECT_EQ(ResType::String2Type("Tex", false), eResType::eUnDefine);
  for (const int32_t unused : {-1, int32_t(eResType::eTerrain), int32_t(eResType::eFontConfig), 40})
    EXPECT_EQ(ResType::IntToResType(unused), eResType::eUnDefine) << unused;
  EXPECT_EQ(ResType::MemberName(eResType::eOriginMovie), "eOriginMovie");
}

TEST_F(Paths, ARowKnowsWhereItsFileIsLookedFor) {
  ResInfo row("sword", "tex/", 5, eResType::eTex, 0, 40000001);
  EXPECT_EQ(row.GetFullPath(), "/installed/tex/sword.assetbundle");
  EXPECT_EQ(row.GetWritablePath(), "/downloads/tex/sword_v5.assetbundle");
  row.m_bIsFirstRes = false;  // it comes with the extra package
  EXPECT_EQ(row.GetFullPath(), "https://host:443/game/StreamingAssets/tex/sword_v5.assetbundle");
  ResInfo unversioned("sword", "tex/", 0, eResType::eTex, 0, 40000001);
  unversioned.m_bIsFirstRes = false;
  EXPECT_EQ(unversioned.GetFullPath(), "https://host:443/game/StreamingAssets/tex/sword.assetbundle");

  // The map wins over the row's own version: 5 gives way to 7 for this id.
  GlobalConfig::s_mapResID2Version = OrderedMap<int32_t, int32_t>{{40000001, 7}};  // patched on its own
  EXPECT_EQ(row.GetWritablePath(), "/downloads/tex/sword_v7.assetbundle");
  // 9 is more than 7, so it is used and also kept in the row: with the map gone the path still
  // says 9, not 5.
  EXPECT_EQ(row.GetWritablePathWithMaxVersion(9), "/downloads/tex/sword_v9.assetbundle");
  // -1 cannot raise the row's own 0, and the map's 7 for the same id plays no part.
  EXPECT_EQ(unversioned.GetWritablePathWithMaxVersion(-1), "/downloads/tex/sword_v0.assetbundle");
  GlobalConfig::s_mapResID2Version.reset();
  EXPECT_EQ(row.GetWritablePath(), "/downloads/tex/sword_v9.assetbundle") << "it stays";
}

TEST_F(Paths, RowsThatLeadOutOfTheirFolderAreRefused) {
  const std::pair<const char*, const char*> bad[] = {
      {"../", "x"}, {"tex/", "../../x"}, {"tex\\..\\..\\", "x"}, {"c:/", "x"}, {"tex/", ""}};
  for (const auto& [url, name] : bad) {
    const ResInfo row(name, url, 1, eResType::eTex, 0, 1);
    EXPECT_FALSE(row.IsSafe()) << url << name;
    // Writing takes a bad row as it is; the check that throws is in reading.
    KerrowStream out;
    row.WriteToStream(out);
    KerrowStream in(out.PopBuffer());
    ResInfo read("", "", 0, eResType::eTex, 0, 0);
    EXPECT_THROW(read.LoadFromStream(in), BadData);
  }
  // Dots within a name are no step upwards, so this row is accepted. The row it is read into
  // starts with other values, so a match must come from the stream.
  ResInfo row("a..b", "tex/", 3, eResType::eAnim, 4, 5);
  row.m_ResExr = 6;
  row.m_MD5 = "AB";
  row.m_ExtString = "more";
  KerrowStream out;
  row.WriteToStream(out);
  KerrowStream in(out.PopBuffer());
  ResInfo read("", "", 0, eResType::eTex, 0, 0);
  read.LoadFromStream(in);
  EXPECT_EQ(read.ToString(), row.ToString());
}

TEST_F(Paths, ScrambledNamesTellNothingAndStayDistinct) {
  ResInfo row("sword", "tex/", 5, eResType::eBone, 0, 1);
  // A twin, so that the scrambled answer cannot be one the first row kept from before there was a
  // key.
  ResInfo same("sword", "tex/", 5, eResType::eBone, 0, 1);
  EXPECT_EQ(row.GetChangedShortPath(), "tex/sword.px");  // no key
  EncryptResInfo::s_PackResKey = "a key";
  const std::string path = same.GetChangedShortPath();
  EXPECT_EQ(std::count(path.begin(), path.end(), '/'), 1);
  for (const char* telling : {"tex", "sword", ".", "px"}) EXPECT_EQ(path.find(telling), path.npos) << path;
  // Each part between slashes is encoded by itself and an empty part stays empty, so all four
  // slashes keep their place.
  EXPECT_EQ(EncryptResInfo::GetEncodeUrl("/a//b/"),
            "/" + EncryptResInfo::GetEncodeStr("a") + "//" + EncryptResInfo::GetEncodeStr("b") + "/");
  EXPECT_EQ(EncryptResInfo::GetEncodeStr(""), "");
  // The first two letters take up four characters, and the plain rest starts at index 4.
  EXPECT_EQ(EncryptResInfo::PxEncodeStr("pack_desc.px", "20080512").substr(4), "ck_desc.px");

  std::map<std::string, std::string> seen;
  for (const ResInfoPtr& info : InnerResourceDefine::GetAllInnerResourceInfo(true)) {
    const std::string plain = info->GetShortPath();
    EXPECT_TRUE(seen.emplace(info->GetChangedShortPath(), plain).second) << plain;
  }
  // Without this an empty list would pass the loop unnoticed.
  EXPECT_FALSE(seen.empty());
}

}  // namespace
