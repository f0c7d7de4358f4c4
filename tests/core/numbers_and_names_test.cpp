// Small conversions: texts, 64-bit halves, enumerations, device levels, quality levels.
#include <gtest/gtest.h>

#include "core/Errors.h"
#include "core/GF.h"
#include "core/Hooks.h"
#include "core/config/EngineQualitySet.h"
#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "core/config/HardwareConfig.h"
#include "core/config/RenderConfig.h"
#include "core/math/KerrowLong.h"
#include "core/text/StringProxy.h"
#include "platform/base/text.h"
#include "shelf/core/CacheHelper.h"
#include "shelf/core/KerrowEnum.h"

using namespace client;

namespace {

TEST(StringProxy, ReadsNumbersAndWritesThem) {
  // Only the spelling TRUE gives 1. A fraction or a number past the int32 range gives 0, so the
  // result does not tell a failure from a real zero; String2UInt throws instead.
  const std::pair<const char*, int> numbers[] = {{"TRUE", 1}, {"true", 0}, {" 42 ", 42}, {"4.2", 0}, {"2147483648", 0}};
  for (const auto& [text, value] : numbers) EXPECT_EQ(StringProxy::String2Int(text), value) << text;
  EXPECT_EQ(StringProxy::String2Float("1,000.5"), 1000.5f);
  EXPECT_THROW(StringProxy::String2UInt("-1"), Error);
  EXPECT_EQ(StringProxy::ToFixed(2.5f, 3), "2.500");
  EXPECT_EQ(StringProxy::ToFixed(2.5f, 0), "2.5");
  EXPECT_EQ(StringProxy::ToXString(255, 4), "00FF");
  EXPECT_EQ(StringProxy::ToXString(-1, 2), "FFFFFFFF");
  const ValueList list{1, "a", {}, 2.5f};
  EXPECT_EQ(StringProxy::ArrToString(&list), "[1,a,,2.5]");
  EXPECT_EQ(StringProxy::ArrToString(nullptr), "null");
}

TEST(StringProxy, CutsAndMarksTexts) {
  // The sign goes before the extension if there is one. The dot in ui.d belongs to the folder and
  // must not be taken for the start of an extension.
  for (const char* path : {"ui/icon.png", "ui/icon", "ui.d/icon"})
    EXPECT_EQ(StringProxy::RemoveCloneSign(StringProxy::AppendCloneSign(path)), path);
  EXPECT_EQ(StringProxy::AppendCloneSign("ui/icon.png"), "ui/icon_cloned_asset_.png");
  // Positions count characters, not bytes; the first two take three bytes each in UTF-8.
  EXPECT_EQ(StringProxy::Substring("世界a", 1, 3), "界a");
  EXPECT_EQ(StringProxy::GetAt("世界a", 2), u'a');
  EXPECT_THROW(StringProxy::GetAt("ab", 2), OutOfRanceError);
  EXPECT_EQ(StringProxy::ReplaceOne("a-b-c", "-", ""), "ab-c");
}

TEST(KerrowLong, IsASigned64BitNumberInTwoHalves) {
  EXPECT_EQ(KerrowLong::FromNumber(-128), KerrowLong::MARK);
  EXPECT_EQ(KerrowLong::FromNumber(4294967301.0), KerrowLong(5, 1));
  EXPECT_EQ(KerrowLong::FromNumber(9223372036854775808.0), KerrowLong(0, 0x80000000));
  EXPECT_EQ(KerrowLong::SIGN.ToLong(), -1);
  // The text reads the same bits without a sign, so -1 becomes 2^64 - 1.
  EXPECT_EQ(KerrowLong::SIGN.ToStringByRadix(10), "18446744073709551615");
  EXPECT_EQ(KerrowLong(0, 1).ToStringByRadix(16), "100000000");
  EXPECT_EQ(KerrowLong(255).ToStringByRadix(16), "255");  // below 2^32 always decimal
  // Between two KerrowLong the expected 2 is the bits they share, 110 and 011 giving 010, while
  // Add with a plain number further down is a sum.
  EXPECT_EQ(KerrowLong(6).Add(KerrowLong(3)), KerrowLong(2));

  KerrowLong n(7, 3);
  // Div leaves the quotient in n and returns the remainder: 12884901895 / 7 is 1840700270, rest 5.
  // What remains of the high half has to be carried into the low one.
  EXPECT_EQ(n.Div(7), (3 * 4294967296 + 7) % 7);
  EXPECT_EQ(n.value(), (3 * 4294967296 + 7) / 7);
  n.Mul(7);
  n.Add(0xFFFFFFFF);
  EXPECT_EQ(n.value(), (3 * 4294967296 + 7) / 7 * 7 + 0xFFFFFFFF);
  // Gives the upper half, the value divided by 2^32 and rounded down: 2 * 2^32 + 5 becomes 2, and
  // -5 becomes -1, which reads 4294967295 without a sign.
  EXPECT_EQ(GF::FloorDoubleUint(8589934597.0), 2u);
  EXPECT_EQ(GF::FloorDoubleUint(-5), 4294967295u);
}

TEST(Enumerations, WorldsLayersAndMasks) {
  // Numbers without a type fall back to this world, whereas GetWorldCullMask throws for those it
  // does not know. The two differ in what they know: 15 has no type here but does have a mask.
  for (const int world : {12, 15, 16, 33, -1}) EXPECT_EQ(WorldType::IntToType(world), eWorldType::eNormalPhotoWorld);
  EXPECT_EQ(WorldType::IntToType(13), eWorldType::ePreCameraWorld);
  for (int world = 3; world <= 14; ++world)
    EXPECT_EQ(CullLayerDefine::Layer2World(CullLayerDefine::World2Layer(world)), world);
  EXPECT_EQ(CullLayerDefine::World2Layer(16), eCullLayerDefine::eCL_SceneModel);

  const std::pair<int, int> masks[] = {{0, 275},    {1, 32},      {3, 131344},   {4, 512},    {7, 4096},
                                       {11, 65536}, {13, 524288}, {14, 1048576}, {15, 131072}};
  for (const auto& [world, mask] : masks) EXPECT_EQ(WorldMask::GetWorldCullMask(world), mask) << world;
  for (const int world : {2, 12, 16, 33, -1}) EXPECT_THROW(WorldMask::GetWorldCullMask(world), OutOfRanceError);
}

TEST(Enumerations, TextsAndNumbersThatBecomeDefaults) {
  EXPECT_EQ(SoundGroup::StringToType("Custom0"), 4);
  EXPECT_EQ(SoundGroup::StringToType("custom0"), eSoundGroup::eSG_Max);
  EXPECT_EQ(SoundGroup::GetAllSoundGroupName().substr(56), "Group8_UnGroup_");
  EXPECT_EQ(TexProgram::GetTexString(3, eTexProgram::eClamp, eTexProgram::eNearest), "<2d,point,dxt5,clamp>");
  EXPECT_THROW(TexProgram::GetTexProgramByString("x"), OutOfRanceError);
  // Going to a type and going to a text cover different numbers: 12 has a name but no type. The
  // same holds for 13 among the shader data types below.
  EXPECT_EQ(AnimKeyFrameType::IntToType(12), eAnimKeyFrameType::eUnKnow);
  EXPECT_EQ(AnimKeyFrameType::TypeToString(12), "UVSpeed");
  EXPECT_EQ(ShaderDataType::GetShaderDataTypeByString("matrixArray"), 13);
  EXPECT_EQ(ShaderDataType::GetShaderDataTypeByUint(13), eShaderDataType::eEmpty);
  EXPECT_EQ(VertexType::String2Define("blendindices"), eVertexType::eWeightIndex);
  EXPECT_EQ(GameState::IntToType(4), eGameState::eUnInit);
  EXPECT_EQ(RenderQueue::GetBaseRenderQueue(3500), 3000);
  EXPECT_THROW(BillBoardAxisType::IntToType(5), Error);
  EXPECT_EQ(PlatformDefine::EngineRuntimePlatform(), eEnginePlatform::eAndroid);
}

TEST(HardwareConfig, KnowsGraphicsProcessorsByName) {
  const std::pair<const char*, DeviceLevel> devices[] = {
      {"Adreno (TM) 640", DeviceLevel::high},   {"Adreno (TM) 650", DeviceLevel::unknowed},
      {"PowerVR SGX 544MP2", DeviceLevel::low}, {"PowerVR Rogue GX6430", DeviceLevel::normal},
      {"Mali-G76 MP10", DeviceLevel::high},     {"Mali-G52", DeviceLevel::unknowed}};
  for (const auto& [name, level] : devices) EXPECT_EQ(HardwareConfig::GetGraphicsDeviceLevel(name), level) << name;
  EXPECT_EQ(HardwareConfig::GetIOSDeviceLevel("iPhone10,4"), DeviceLevel::normal);
  EXPECT_EQ(HardwareConfig::GetIOSDeviceLevel("iPhone12,1"), DeviceLevel::unknowed);
  // A known level wins whatever the two numbers are; with an unknown one they decide.
  EXPECT_EQ(HardwareConfig::Level(DeviceLevel::low, 9999, 9999), 0);
  EXPECT_EQ(HardwareConfig::Level(DeviceLevel::unknowed, 2100, 2400), 1);
  const std::string all = HardwareConfig::GetSystemInfo();
  EXPECT_EQ(std::count(all.begin(), all.end(), '|'), 51);
  EXPECT_EQ(all.find(":|"), all.npos) << all;  // all have an answer
}

TEST(EngineQualitySet, LevelsBringTheirLimits) {
  using Q = EngineQualitySet;
  std::vector<int> forbidden;
  hooks().allowPostEffect = [&](int32_t, int32_t effect, bool allow) {
    if (!allow) forbidden.push_back(effect);
  };
  const auto limits = [] {
    return std::vector<int>{Q::QLevel(),
                            Q::s_MaxTheSameTimeElementCombineNums,
                            Q::s_MaxSameTimeCreatedEleNum,
                            Q::s_MaxShowComplexObjectNums,
                            Q::s_MaxTrailBehaviour,
                            Q::s_MaxDistortionObjectNums};
  };
  // Anything above the highest level is held to 2.
  Q::setQLevel(5);
  EXPECT_EQ(limits(), (std::vector<int>{2, 60, 255, 80, 35, 16}));
  EXPECT_TRUE(forbidden.empty());
  Q::setQLevel(1);
  EXPECT_EQ(limits(), (std::vector<int>{1, 50, 200, 50, 25, 16}));
  EXPECT_EQ(forbidden, (std::vector<int>{2, 3, 7, 10, 12}));
  EXPECT_FALSE(Q::s_OpenRunTimerShadow);
  // Lowers the limits from where they stand: 50, 200, 50, 25, 16 less 5, 5, 3, 2, 2. The expected
  // values therefore hold only with level 1 set just before.
  Q::setQLevel(-1);
  EXPECT_EQ(limits(), (std::vector<int>{0, 45, 195, 47, 23, 14}));
  EXPECT_FALSE(Q::s_OpenSkeletonSmooth);
  Q::setQLevel(0);
  EXPECT_EQ(limits(), (std::vector<int>{0, 40, 100, 30, 10, 14}));

  // Falls after more than 20 s of slow frames.
  Q::setQLevel(2);
  // With this limit any ordinary frame is slow. 20 s are not yet more than 20, but 0.1 more are;
  // the level then drops by one and the count starts at zero, so the next 19 s are not enough.
  Q::s_QLevelDownFPS = 1e9f;
  Q::setEnableAutoQLevel(true);
  EXPECT_FALSE(Q::CheckEngineState(20));
  EXPECT_TRUE(Q::CheckEngineState(0.1f));
  EXPECT_EQ(Q::QLevel(), 1);
  EXPECT_FALSE(Q::CheckEngineState(19));
  Q::s_QLevelDownFPS = 0;
  EXPECT_FALSE(Q::CheckEngineState(19));  // one good frame starts the count anew
  Q::s_QLevelDownFPS = 24;
  Q::setEnableAutoQLevel(false);
  Q::setQLevel(2);
  hooks() = {};
}

TEST(RenderConfig, MapPositionsOnlyChangeInSlantedGames) {
  const int width = RenderConfig::Width, height = RenderConfig::Height;
  // Infinite and negative sizes end as 0, since turning infinity into an int would be undefined.
  // Likewise a height of 0 gives the ratio 0 instead of a division by zero.
  RenderConfig::OnSize(-std::numeric_limits<float>::infinity(), -1);
  EXPECT_EQ(RenderConfig::Width, 0);
  RenderConfig::OnSize(1920, 0);
  EXPECT_EQ(RenderConfig::AspectRatio, 0);
  Vec3 v(1, 2, 3);
  RenderConfig::Pos2TrueWorld(v);
  EXPECT_EQ(v, Vec3(1, 2, 3));
  GlobalConfig::s_GameType = 1;
  RenderConfig::OnSize(1920, 1080);
  RenderConfig::Pos2TrueWorld(v);
  // The 1 has become the cosine of 45 degrees, and Pos2MapWorld then has to lead back.
  EXPECT_NEAR(v.x, 0.7071f, 1e-4);
  RenderConfig::Pos2MapWorld(v);
  EXPECT_NEAR(v.z, 3, 1e-4);
  GlobalConfig::s_GameType = 2;
  RenderConfig::OnSize(float(width), float(height));
}

TEST(GlobalConfig, KnowsAddressesAndTheSafeArea) {
  EXPECT_TRUE(GlobalConfigIP::IsIP("10.0.0.1"));
  EXPECT_TRUE(GlobalConfigIP::IsIP("::1"));
  EXPECT_FALSE(GlobalConfigIP::IsIP("cdn.example"));
  GlobalConfig::setPhoneSafeArea({30, 0, 100, 100});
  EXPECT_TRUE(GlobalConfig::s_bHasPhoneSafeArea && GlobalConfig::s_bPhoneSafeAreaChange);
}

}  // namespace

TEST(StringProxy, SplitsIntoSoManyPieces) {
  const auto pieces = [](const char* text, const char* at, bool dropEmpty, int32_t count) {
    return join(StringProxy::SplitExt(text, at, dropEmpty, count), "|");
  };
  // Each character of the second text separates by itself. The count limits the pieces, and the
  // last keeps the rest with its separators: with 2 these are a and ,b;c,. Dropped empty pieces do
  // not use up the count.
  EXPECT_EQ(pieces("a,,b;c,", ",;", false, 9), "a||b|c|");
  EXPECT_EQ(pieces("a,,b;c,", ",;", false, 2), "a|,b;c,");
  EXPECT_EQ(pieces(",a,,b;c,", ",;", true, 2), "a|b;c,");
  EXPECT_EQ(pieces("a \tb ", "", true, 9), "a|b");
  // The full-width comma and colon begin with the same two bytes in UTF-8, so the text must be cut
  // by whole characters.
  EXPECT_EQ(pieces("开门，张三：好", "，、", false, 9), "开门|张三：好");
  EXPECT_EQ(pieces("a", ",", false, 0), "");
}

TEST(CacheHelper, LendsFourBuffers) {
  EXPECT_EQ(CacheHelper::GetValidByteCacheIndex(512001), -1);
  // A buffer stays lent until it is unlocked, so the fifth request finds none and gets -1, as a
  // size above 512000 does even while buffers are free.
  for (const int32_t index : {0, 1, 2, 3, -1}) EXPECT_EQ(CacheHelper::GetValidByteCacheIndex(512000), index);
  CacheHelper::UnLockByteCache(2);
  EXPECT_EQ(CacheHelper::GetValidByteCacheIndex(1), 2);
  EXPECT_EQ(CacheHelper::GetByteCache(2).size(), 512000u);
  for (const int32_t index : {0, 1, 2, 3}) CacheHelper::UnLockByteCache(index);
}

TEST(KerrowEnum, TellsOfANumberThatItsClassGaveTwice) {
  struct Member : KerrowEnum {
    Member(const char* of, int32_t val) : KerrowEnum(of, val) {}
  };
  std::string console;
  const LogEvent::Handler hear = [&](const std::string& text, const std::string&, LogKind) { console += text; };
  logged().add(hear);
  GlobalConfig::setUseDebug(true);
  // A number may recur in another class: Season 1 stays quiet, and only the second Weather 1 is
  // reported.
  const Member sun("Weather", 1), spring("Season", 1), rain("Weather", 1);
  logged().remove(hear);
  EXPECT_EQ(console, "枚举有重复的数据定义Weather");
}
