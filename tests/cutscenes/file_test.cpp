// The files of cuts, written here byte by byte.
#include <gtest/gtest.h>

#include <sstream>

#include "cutscenes/data/CutSceneData.h"

namespace client {
namespace {

using enum eCutSceneKeyType;

void put(KerrowStream& out, auto... values) {
  const auto one = [&]<class T>(T v) {
    if constexpr (std::is_same_v<T, const char*>)
      out.WriteString(v);
    else
      out.Write(ByteView(&v, sizeof v));
  };
  (one(values), ...);
}

// One item of each type and one key of each type, in the form of that version.
Bytes fileOf(int16_t version, int32_t weather = 1, int16_t lastType = 6) {
  KerrowStream out;
  using S = int16_t;
  const auto since = [&](int first, auto... values) { version >= first ? put(out, values...) : void(); };
  const auto until = [&](int last, auto... values) { version <= last ? put(out, values...) : void(); };
  const auto place = [&](float time, Vec3 at) {
    put(out, time, 0.5f, S(1), at), since(6, S(2)), put(out, S(1), 2.f, 0.5f), since(5, 0.5f);
  };
  put(out, version, false, true, false), since(7, false), since(8, true), since(12, true);
  put(out, 9.f, true), since(1, 42), put(out, true, true, Vec3(1, 0, 0), Vec3(0, 0, 5), 90.f, S(7));

  put(out, S(0)), until(1, "old", 1), put(out, 0.f, 9.f, S(2), S(1), S(3));
  for (const float time : {0.f, 3.f, 6.f}) place(time, {time, 0, 0});
  put(out, S(7), S(2));
  for (const float time : {2.f, 5.f}) {
    put(out, time, 0.f, "path", "clip", 77, 1.f, 0.2f, 0.3f, Vec3(), Vec3(), Vec3(), Vec3(), true, Vec3(), 0.f);
    until(5, S(9)), put(out, S(1)), until(5, S(9)), put(out, S(2));
  }
  put(out, S(6), 4.f, 50.f);

  put(out, S(1), 0.f, 9.f, S(4), S(3), S(0), 0.f, 0.f, S(3), 5, Vec3(0, 1, 0)), since(6, S(0));
  put(out, S(2), S(1), 0.f, 0.f, Vec3(2)), since(6, S(1));
  put(out, S(5), S(1), 0.f, 0.f, 3, "attack", 0.2f, 7, 1, "horse", "stand"), since(10, 2.f);
  put(out, S(6), S(1), 0.f, 0.f, S(1), S(7), S(16), "sword", 19);
  put(out, 5, 7, "hero"), since(9, false);

  put(out, S(2), 0.f, 9.f, 3, "heal", 5, 0, Vec3(1, 0, 1));
  put(out, S(3), 0.f, 9.f, S(2), S(4), S(1), 0.f, 0.f, Color::white(), S(8), S(1), 0.f, 0.f, "text", false, true, 1.f,
      2.f, 3.f, 4.f, 5.f, 88, "view");
  since(4, 6);
  put(out, S(4), 0.f, 9.f, weather);
  put(out, S(5), 0.f, 9.f, "wind", 0.5f, false, 1.5f);
  put(out, lastType, 0.f, 9.f, 1.f, 2.f, 3.f, 4.f, 5.f, 6.f);
  if (version >= 11) put(out, 0, 0, 5);
  if (version >= 3 && version < 11) put(out, 5);
  return out.PopBuffer();
}

bool load(CutSceneData& data, Bytes file) {
  KerrowStream in(std::move(file));
  return data.Load(in) && in.GetRest() == 0;
}

template <class Item>
Item& item(CutSceneData& data, size_t place) {
  return dynamic_cast<Item&>(*data.Items().at(place));
}

TEST(CutFile, EveryVersionIsReadToItsEnd) {
  for (int16_t version = 0; version <= 12; ++version) {
    SCOPED_TRACE(version);
    CutSceneData data;
    ASSERT_TRUE(load(data, fileOf(version)));
    EXPECT_EQ(data.mbFog, version < 7);
    EXPECT_EQ(data.mSceneID, version >= 1 ? 42 : 0);
    EXPECT_EQ(data.GetPlayerIdxByRoleEditID(5), version >= 11 ? 2 : version >= 3 ? 0 : -1);
    auto& camera = item<CameraCutSceneData>(data, 0);
    EXPECT_EQ(Vec2(camera.m_OrthSize, camera.m_Fov), Vec2(4, 50));
    EXPECT_EQ(camera.First<CutSceneCamAnimClipKey>(eCamClip)->mRotOutType, eCutSceneTransitionMode::eLazy);
    EXPECT_EQ(item<ObjectCutSceneData>(data, 1).m_useClone, version < 9);
    EXPECT_EQ(item<UICutSceneData>(data, 3).mUserDefID, version >= 4 ? 6 : 0);
    EXPECT_EQ(item<SoundCutSceneData>(data, 5)._mFadeOutTime, 1.5f);
    EXPECT_EQ(item<ShakeCutSceneData>(data, 6).mShakeData._fZDecay, 6);
  }
}

// Floats: 0000003f is 0.5, 0000803f 1, 00000040 2, 00004040 3, 00008040 4.
Bytes fromHex(const std::string& words) {
  Bytes bytes;
  std::istringstream in(words);
  for (std::string word; in >> word;)
    for (size_t i = 0; i < word.size(); i += 2) bytes.push_back(uint8_t(std::stoi(word.substr(i, 2), nullptr, 16)));
  return bytes;
}

TEST(CutFile, AnOldOneInPlainBytes) {
  CutSceneData data;
  ASSERT_TRUE(load(data, fromHex("0100 01 00 01 00008040 00 07000000 01 00 0200 "   // header; two items
                                 "0000 0200 6162 09000000 00000000 00008040 0200 "  // camera; two tracks
                                 "0100 0000 0000803f 0000003f "                     // a place, counted as none
                                 "0100 0000803f 00000040 00004040 0000 "            // one point, no rests
                                 "0300 0100 00000000 00000000 0200 "                // a turn along the ground
                                 "2100 01 0000803f 0000003f 00000000 0000803f "     // orthographic, colour
                                 "0100 0000803f 00000040 0100 "                     // role; one track
                                 "0500 0100 00000000 00000000 03000000 0100 78 "    // animation 3, "x"
                                 "0000003f 00000000 00000000 0000 0000 "            // its fade; no mount
                                 "05000000 07000000 0300 e78b90")));                // role 5, display 7
  EXPECT_TRUE(data.mbTrueWorld && data.mbNeedGameUI && data.mbFog && !data.mInnerCtrlData);
  EXPECT_EQ(Vec2(data.mTotalTime, data.mSceneID), Vec2(4, 7));
  auto& camera = item<CameraCutSceneData>(data, 0);
  EXPECT_EQ(camera.GetInitialPos(), Vec3(1, 2, 3));
  EXPECT_EQ(camera.GetHeadKey(ePosition)->GetInterpolateCoe(1.5f), 0.25f);
  EXPECT_EQ(camera.First<CutSceneRotateKey>(eRotation)->mDirType, eCutSceneDirectionType::eLevelTangent);
  EXPECT_TRUE(camera.m_bOrthographic && camera.m_Color == Color(1, 0.5f, 0, 1));
  auto& role = item<ObjectCutSceneData>(data, 1);
  EXPECT_EQ(role.First<CutSceneAnimKey>(eAnim)->mCrossTime, 0.5f);
  EXPECT_TRUE(role.mDisplayId == 7 && role.mDisplayName == "狐" && data.RoleManager().Has(5));
}

TEST(CutFile, TheNewestInPlainBytesIsWrittenAsItWasRead) {
  const Bytes file = fromHex(
      "0c00 00 01 00 00 01 01 00008040 00 00000000 01 01 "                     // header
      "0000803f 00000000 00000000 00000000 00000000 00000040 00004040 0300 "   // moved and turned; three items
      "0500 00000000 00008040 0100 61 0000003f 01 01 0000803f 00000040 "       // a sound that loops
      "0500 00000000 00008040 0100 62 0000003f 01 00 00004040 "                // one that doesn't
      "0100 00000000 00008040 0200 0100 0100 00000000 00000000 "               // role; two tracks; a place
      "0100 0000803f 0000803f 0000803f 0200 0100 0000803f 0000003f 0000003f "  // held, with a rest
      "0600 0100 00000000 00000000 0100 0500 1200 0100 73 2a000000 "           // the helmet of the suit 42
      "05000000 07000000 0000 00 "                                             // role 5, no copy
      "00000000 05000000 00000000");                                           // the second player's
  CutSceneData data;
  ASSERT_TRUE(load(data, file));
  EXPECT_TRUE(data.mbCutSceneSoundOnly && !data.mbFog && data.mOnlyCutScene && data.mbUseTerrainAreaEffect);
  EXPECT_EQ(data.mInnerCtrlData, (CutSceneCtrlData{{1, 0, 0}, {0, 0, 2}, 3}));
  const auto &looping = item<SoundCutSceneData>(data, 0), &once = item<SoundCutSceneData>(data, 1);
  EXPECT_EQ(Vec3(looping._mFadeInTime, looping._mFadeOutTime, once._mFadeInTime), Vec3(1, 2, 3));
  const auto* place = data.Items()[2]->First<CutScenePositionKey>(ePosition);
  EXPECT_TRUE(place->mTransitionType == eCutSceneTransitionMode::eLazy && place->mStopList.at(0).EndTime() == 1.5f);
  const CutSceneEquipKeyData& piece = data.Items()[2]->First<CutSceneEquipKey>(eEquip)->mEquipKeyDatas.at(0);
  EXPECT_TRUE(piece.mBoneName == eBoneName::ePart_helmet && piece.mID == 42);
  EXPECT_EQ(data.GetPlayerIdxByRoleEditID(5), 1);

  KerrowStream out;
  data.Save(out);
  EXPECT_EQ(out.PopBuffer(), file);
}

TEST(CutFile, DamageFailsTheLoad) {
  CutSceneData data;
  const Bytes whole = fileOf(12);
  for (size_t size = 0; size < whole.size(); ++size)
    EXPECT_THROW(load(data, Bytes(whole.begin(), whole.begin() + ptrdiff_t(size))), Error) << size;
  EXPECT_THROW(load(data, fileOf(12, 3)), Error) << "the weather";
  EXPECT_THROW(load(data, fileOf(12, 1, 7)), Error) << "the type of an item";
  EXPECT_FALSE(load(data, fileOf(13)));
  EXPECT_TRUE(data.Items().empty());
}

TEST(CutFile, AMovedCloneHasItsOwnKeysAndLinks) {
  CutSceneData data;
  ASSERT_TRUE(load(data, fileOf(12)));
  const auto moved = data.Clone();
  moved->Modify(*data.mInnerCtrlData);
  EXPECT_EQ(data.Items()[0]->GetEntPos(), Vec3(6, 0, 0));
  EXPECT_EQ(moved->RoleManager().GerRoleInfo(5)->mRoleData, moved->Items()[1].get());
  EXPECT_LT(glm::distance(item<ElementCutSceneData>(*moved, 2).mDestPos, Vec3(1, 0, 5)), 1e-5f);

  const auto* key = moved->Items()[0]->First<CutSceneCamPosKey>(ePosition);
  const auto* clip = moved->Items()[0]->First<CutSceneCamAnimClipKey>(eCamClip);
  EXPECT_EQ(key->_NextClip, clip);
  EXPECT_EQ(clip->nextPos, key->_Next);
  EXPECT_EQ(NextOf(*key)->_NextClip, clip->_Next);
  EXPECT_LT(glm::distance(*NextOf(*clip)->nextPos->Place(), Vec3(0, 0, 0)), 1e-5f);
}

}  // namespace
}  // namespace client
