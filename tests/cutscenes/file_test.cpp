// The files of cuts, written here byte by byte.
#include <gtest/gtest.h>

#include <sstream>

#include "cutscenes/data/CutSceneData.h"
#include "tests/cutscenes/hand_made_cut.h"

namespace client {
namespace {

using enum eCutSceneKeyType;

// Succeeds only when the loader is content and has also used up the last byte, so a reader that
// stops early fails like one that refuses. What Load throws passes through, and the test of damage
// relies on that.
bool load(CutSceneData& data, Bytes file) {
  KerrowStream in(std::move(file));
  return data.Load(in) && in.GetRest() == 0;
}

// The cast to a reference throws when the item at that place is of another type, and at() throws
// when there is none, so each use also checks the order and the types of the items.
template <class Item>
Item& item(CutSceneData& data, size_t place) {
  return dynamic_cast<Item&>(*data.Items().at(place));
}

TEST(CutFile, EveryVersionIsReadToItsEnd) {
  for (int16_t version = 0; version <= 12; ++version) {
    SCOPED_TRACE(version);
    CutSceneData data;
    ASSERT_TRUE(load(data, handMadeCut(version)));
    EXPECT_EQ(data.mbFog, version < 7);
    EXPECT_EQ(data.mSceneID, version >= 1 ? 42 : 0);
    // Versions 3 to 10 have a single id, 5, so it belongs to player 0. From 11 on there are three,
    // 0, 0 and 5, and the same id is found at 2. Before version 3 nothing is written and the
    // answer is -1.
    EXPECT_EQ(data.GetPlayerIdxByRoleEditID(5), version >= 11 ? 2 : version >= 3 ? 0 : -1);
    auto& camera = item<CameraCutSceneData>(data, 0);
    EXPECT_EQ(Vec2(camera.m_OrthSize, camera.m_Fov), Vec2(4, 50));
    EXPECT_EQ(camera.First<CutSceneCamAnimClipKey>(eCamClip)->mRotOutType, eCutSceneTransitionMode::eLazy);
    EXPECT_EQ(item<ObjectCutSceneData>(data, 1).m_useClone, version < 9);
    EXPECT_EQ(item<UICutSceneData>(data, 3).mUserDefID, version >= 4 ? 6 : 0);
    EXPECT_EQ(item<SoundCutSceneData>(data, 5)._mFadeOutTime, 1.5f);
    // The last of the floats 1 to 6 in the file, so a field left out or read in another order
    // would give another number.
    EXPECT_EQ(item<ShakeCutSceneData>(data, 6).mShakeData._fZDecay, 6);
  }
}

// Floats: 0000003f is 0.5, 0000803f 1, 00000040 2, 00004040 3, 00008040 4.
Bytes fromHex(const std::string& words) {
  // Blanks only part the words for the eye. Two digits make one byte, in the order of the file, so
  // a number has its lowest byte first: 0100 is the int16 1.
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
  // The key's time is 1 and the float behind it 0.5, which works as a rate: (1.5 - 1) * 0.5 =
  // 0.25.
  EXPECT_EQ(camera.GetHeadKey(ePosition)->GetInterpolateCoe(1.5f), 0.25f);
  EXPECT_EQ(camera.First<CutSceneRotateKey>(eRotation)->mDirType, eCutSceneDirectionType::eLevelTangent);
  EXPECT_TRUE(camera.m_bOrthographic && camera.m_Color == Color(1, 0.5f, 0, 1));
  auto& role = item<ObjectCutSceneData>(data, 1);
  EXPECT_EQ(role.First<CutSceneAnimKey>(eAnim)->mCrossTime, 0.5f);
  // The length before the name counts bytes, not characters: 0300 stands before the three bytes of
  // one UTF-8 character.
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
  // A sound that loops has two floats behind its flag, one that plays once has only one, its fade
  // in. Reading two for both would shift all that follows.
  EXPECT_EQ(Vec3(looping._mFadeInTime, looping._mFadeOutTime, once._mFadeInTime), Vec3(1, 2, 3));
  const auto* place = data.Items()[2]->First<CutScenePositionKey>(ePosition);
  EXPECT_TRUE(place->mTransitionType == eCutSceneTransitionMode::eLazy && place->mStopList.at(0).EndTime() == 1.5f);
  const CutSceneEquipKeyData& piece = data.Items()[2]->First<CutSceneEquipKey>(eEquip)->mEquipKeyDatas.at(0);
  EXPECT_TRUE(piece.mBoneName == eBoneName::ePart_helmet && piece.mID == 42);
  EXPECT_EQ(data.GetPlayerIdxByRoleEditID(5), 1);

  // Only a file of the newest version can come back byte for byte, as saving writes that form. The
  // comparison also covers the counts and the order, which the checks of single fields above would
  // miss.
  KerrowStream out;
  data.Save(out);
  EXPECT_EQ(out.PopBuffer(), file);
}

// Two ways to fail: a file that is cut short anywhere, even to nothing, or has an unknown weather
// or item type throws, while a version newer than 12 is merely refused with false. One object
// takes all the attempts and has no items after the last.
TEST(CutFile, DamageFailsTheLoad) {
  CutSceneData data;
  const Bytes whole = handMadeCut(12);
  for (size_t size = 0; size < whole.size(); ++size)
    EXPECT_THROW(load(data, Bytes(whole.begin(), whole.begin() + ptrdiff_t(size))), Error) << size;
  EXPECT_THROW(load(data, handMadeCut(12, 3)), Error) << "the weather";
  EXPECT_THROW(load(data, handMadeCut(12, 1, 7)), Error) << "the type of an item";
  EXPECT_FALSE(load(data, handMadeCut(13)));
  EXPECT_TRUE(data.Items().empty());
}

TEST(CutFile, AMovedCloneHasItsOwnKeysAndLinks) {
  CutSceneData data;
  ASSERT_TRUE(load(data, handMadeCut(12)));
  const auto moved = data.Clone();
  moved->Modify(*data.mInnerCtrlData);
  EXPECT_EQ(data.Items()[0]->GetEntPos(), Vec3(6, 0, 0));
  EXPECT_EQ(moved->RoleManager().GerRoleInfo(5)->mRoleData, moved->Items()[1].get());
  // The pivot is (1, 0, 0), the offset (0, 0, 5) and the angle 90. The effect at (1, 0, 1) is (0,
  // 0, 1) from the pivot, turned (1, 0, 0), and with the offset (1, 0, 5).
  EXPECT_LT(glm::distance(item<ElementCutSceneData>(*moved, 2).mDestPos, Vec3(1, 0, 5)), 1e-5f);

  const auto* key = moved->Items()[0]->First<CutSceneCamPosKey>(ePosition);
  const auto* clip = moved->Items()[0]->First<CutSceneCamAnimClipKey>(eCamClip);
  // Places are at 0, 3 and 6 seconds, flights at 2 and 5, so each links to the next of the other
  // kind. The pointers must lead to the clone's own keys: one left on the original would still
  // show the place that wasn't moved.
  EXPECT_EQ(key->_NextClip, clip);
  EXPECT_EQ(clip->nextPos, key->_Next);
  EXPECT_EQ(NextOf(*key)->_NextClip, clip->_Next);
  EXPECT_LT(glm::distance(*NextOf(*clip)->nextPos->Place(), Vec3(0, 0, 0)), 1e-5f);
}

}  // namespace
}  // namespace client
