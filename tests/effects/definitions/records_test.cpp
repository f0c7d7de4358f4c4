/*
 * Builds element files byte by byte and checks what ElementCombineResource reads from them, how it
 * refuses damaged ones and whether what it saves can be read back. The hand-made file has a flight
 * with keys and a flash, with fields that come and go by version. The fixture collects log lines,
 * so a test can also count what a refused file reports. Other tests go through the text form, the
 * length of element types when saved and the names of those types.
 */
#include <gtest/gtest.h>

#include "core/streams/KerrowStream.h"
#include "core/text/ElementKerrowText.h"
#include "effects/records/DisplayRecords.h"
#include "effects/records/ElementCombineResource.h"
#include "effects/records/ElementFields.h"
#include "effects/records/FlightRecords.h"
#include "effects/records/ScreenRecords.h"
#include "effects/tracks/ElementTrackFactory.h"
#include "platform/base/log.h"
#include "tests/hand_made.h"

namespace client {
namespace {

using Type = eElementType;

// A flight with keys, and a flash that waits for it.
Bytes handMade(int version, int flightType = Type::eFly) {
  HandMade f;
  // The version and the text fill the first six bytes and the number of combines the next four, so
  // the first combine begins at byte 10. A test below relies on this.
  f(version, "", 1);
  f("FLAG_COMBINE", 77, "arrow", "skills", 3.5, false, 2, true);
  if (version >= 32) f(false);
  if (version == 33) f(12345);
  if (version >= 34) f(true, false, false, true);
  if (version >= 37) f(0.25);
  // The number of elements that follow, the flight and the flash.
  f(2);

  f("FLAG_LOCUS", flightType, 0.5, 2.5, false, -1, 1, 5, 9, true, true);
  if (version >= 29) f(true);
  if (version >= 31) f(false);
  f(30000001, "bolt", false);
  if (version >= 30) f(false);
  f(Vec3(1, 2, 3), false, 16, true, 7, false);
  if (version >= 27) f(true, 0.75, true);
  f(6, 0.125);
  f(Vec3(), Vec3(), 4, 0, 11.0, false, false, -2.0, Vec3(4, 5, 6), false);

  f("FLAG_LOCUS", int(Type::eColorEx), 0.0, 100000.0, true, 1, 2, 1, -1, true, true);
  if (version >= 29) f(true);
  if (version >= 31) f(true);
  f(true);
  // Before version 35 another number stands in front of the light value, and more fields behind
  // it. The 9 is there to show up in place of 0.875 if a reader gets out of step.
  if (version < 35) f(9.0);
  f(0.875);
  if (version < 35) f(true, true, true, Vec3(), Vec3(), Vec3(), Vec3());

  f(1, "FLAG_KEYS", true);
  const char* key = "FrameKeyVector_3DValueData";
  // A track holds two lists, each behind its count. The second one ends up in _keyFrames: the
  // first key of the scale is expected to be Vec3(2), from the second list, and not Vec3(1).
  f("FLAG_KEY_TYPE", 1, "Rotation", false, 1, key, 0.0, Vec3(), 0);
  f("FLAG_KEY_TYPE", 2, "Scale", false, 1, key, 0.0, Vec3(1), 1, key, 0.5, Vec3(2));
  f("FLAG_KEY_TYPE", 3, "Offset", false, 1, key, 0.0, Vec3(), 0);
  return f.bytes();
}

class ElementFile : public testing::Test {
 protected:
  ElementFile() {
    // The listener holds this fixture's address, so the destructor has to remove it before the
    // next test logs anything.
    logged().add([this](const std::string& text, const std::string&, LogKind) { log.push_back(text); });
  }
  ~ElementFile() override { logged().clear(); }
  bool read(Bytes file) {
    // Clearing first makes the log tell of the last read alone, which the count of lines below
    // needs.
    log.clear();
    KerrowStream in(std::move(file));
    return all.ReadFromStream(in);
  }

  ElementCombineResource all;
  std::vector<std::string> log;
};

TEST_F(ElementFile, EveryVersionIsReadAsItWasWritten) {
  // These are the versions that are accepted; 25 and 40, right outside, are among the damaged
  // files below.
  for (int version = 26; version <= 39; ++version) {
    SCOPED_TRACE(version);
    ASSERT_TRUE(read(handMade(version)));
    const ELEMENTCOMBINE_DATA& combine = *all.GetElementCombineData(77);
    EXPECT_EQ(std::tie(combine._strDesc, combine._fLifeTime, combine._creatNumWeight, combine._bRepeat),
              std::tuple("arrow", 3.5f, 2, true));
    // Where a version lacks a field its default has to stand, and the written value differs from
    // it so that both cases can be told apart: _fMinBlankTime is 5.1 up to version 36 and 0.25
    // from 37.
    EXPECT_EQ(combine._bHasDisplayAnim, version < 32);
    EXPECT_EQ(combine._subData._bNeedDestPosition, version >= 34);
    EXPECT_EQ(combine._subData._fMinBlankTime, version >= 37 ? 0.25f : 5.1f);

    const auto& flight = dynamic_cast<FLIGHT_LINER_ELEMENTDATA&>(*combine._listElement.at(0));
    // The file gives the flight an end of 2.5 and the flash one of 100000, but both are read as
    // 99999.
    EXPECT_EQ(std::tie(flight._fBeingTime, flight._fEndTime, flight._nBeAttackTime), std::tuple(0.5f, 99999.f, 9));
    EXPECT_EQ(flight._nLinkFlag, eEleDataLinkType::eLinkStart);
    EXPECT_EQ(flight._bRotBindSource, version >= 29);
    EXPECT_EQ(flight._bUpdateScaleEnable, version < 31);
    EXPECT_EQ(flight._bCanReplaceByClinet, version < 30);
    EXPECT_EQ(flight._fScaleDelta, version >= 27 ? 0.75f : 0);
    EXPECT_EQ(flight.srcBone(), eBoneName::eWeapon_r);
    EXPECT_EQ(flight.targetBone(), eBoneName::eBody);
    EXPECT_EQ(
        std::tie(flight._delayDestory, flight._eFlightType, flight._fSpeed, flight._fAccSpeed, flight._vOffsetTarget),
        std::tuple(0.125f, eFlightType::eDest2Src, 11.f, -2.f, Vec3(4, 5, 6)));

    const auto& flash = dynamic_cast<COLOR_ELEMENTDATA&>(*combine._listElement.at(1));
    EXPECT_EQ(std::tie(flash._fEndTime, flash._lightValue), std::tuple(99999.f, 0.875f));
    EXPECT_EQ(combine.keysOf(0)->scaleFrame._keyFrames.at(0)._value, Vec3(2));
    // There is one block of keys for two elements: an element behind the end of the list of keys
    // gets null.
    EXPECT_EQ(combine.keysOf(1), nullptr);
    EXPECT_EQ(all.GetElementRefResID(77), std::vector{30000001});
  }
}

TEST_F(ElementFile, ADamagedOneIsRefusedWithOneLine) {
  const Bytes whole = handMade(39);
  std::vector<Bytes> damaged{handMade(25), handMade(40), handMade(39, 0), handMade(39, 99)};
  // Each shorter beginning of the file, from the empty one to the one that lacks a single byte.
  for (size_t size = 0; size < whole.size(); ++size)
    damaged.emplace_back(whole.begin(), whole.begin() + ptrdiff_t(size));
  // The head promises INT32_MAX combines and the file ends there. This has to fail as the others
  // do, not by making room for them all.
  damaged.push_back(HandMade()(39, "", INT32_MAX).bytes());
  for (const Bytes& file : damaged) {
    // A good file is loaded before each damaged one, so the empty state checked below shows that a
    // refused read also drops what was there.
    ASSERT_TRUE(read(whole));
    EXPECT_FALSE(read(file)) << file.size();
    EXPECT_FALSE(all.IsLoaded());
    EXPECT_EQ(all.count(), 0);
    EXPECT_EQ(log.size(), 1u) << file.size();
  }
  read(handMade(39, 99));
  EXPECT_EQ(log.at(0), "element.bytes is damaged: combine 77: there is no type of element 99");

  // Whatever a byte becomes, the reader comes back.
  for (size_t at = 0; at < whole.size(); ++at) {
    Bytes changed = whole;
    // Seven bits flip, so the byte is sure to change. Some changes still leave a readable file;
    // hence the result is compared with IsLoaded instead of being expected to be false.
    changed[at] ^= 0x7F;
    EXPECT_EQ(read(changed), all.IsLoaded());
  }
}

TEST_F(ElementFile, OneThatIsThereTwiceCountsTwice) {
  Bytes file = handMade(39);
  const Bytes combine(file.begin() + 10, file.end());
  // The count goes from 1 to 2, and the same combine, with the same ID 77, is appended behind the
  // first.
  file[6] = 2;
  file.insert(file.end(), combine.begin(), combine.end());
  ASSERT_TRUE(read(file));
  EXPECT_EQ(all.count(), 2);
  // There is no 4711 to remove, yet the count is 1 afterwards, as both combines share one ID.
  all.RemoveCombine(4711);
  EXPECT_EQ(all.count(), 1);
}

// Gives every field a value of its own.
struct Filler final : ElementFields {
  Filler() : ElementFields(Form::Named, true, 39) {}
  using ElementFields::operator();
  void operator()(const char*, bool& value) override { value = !value; }
  void operator()(const char*, int32_t& value) override { value = ++last; }
  // The largest value shows whether an unsigned number survives both forms without turning
  // negative.
  void operator()(const char*, uint32_t& value) override { value = UINT32_MAX; }
  // Quarters are exact in binary and short in decimal, so the way through text loses nothing: 5
  // becomes 1.25.
  void operator()(const char*, float& value) override { value = float(++last) / 4; }
  void operator()(const char* name, std::string& value) override {}
  void member(const char*, int32_t& number, const EnumInfo&) override { number = 1; }
  int32_t last = 0;
};

Bytes saved(ElementCombineResource& all) {
  KerrowStream out;
  EXPECT_TRUE(all.SaveToStream(out));
  return out.PopBuffer();
}

TEST_F(ElementFile, AllTypesComeBackFromBothFormsAndFromACopy) {
  ASSERT_TRUE(all.TryCreateEC(5, "everything", ""));
  const auto combine = all.GetElementCombineData(5);
  Filler filler;
  // Types count from 1; 0 is no type, as the damaged files above show.
  for (int32_t type = 1; type < ElementType::kCount; ++type) {
    combine->_listElement.push_back(ElementTrackFactory::CreateElementData(type));
    combine->_listElement.back()->fields(filler);
  }
  combine->_listKeys.emplace_back().offsetFrame._keyFrames.emplace_back(2, Vec3(1, 2, 3));
  // These bytes are the yardstick for the rest of the test: comparing them compares all that is
  // saved, without naming a field.
  const Bytes file = saved(all);

  ElementKerrowText written, text;
  ASSERT_TRUE(all.SaveToTxt(written));
  text.setText(written.Text());
  ASSERT_TRUE(all.ReadFromeTxt(text));
  // Nothing may be left over, or the writer and the reader disagree about a field.
  EXPECT_FALSE(text.ReadAvailable());
  EXPECT_EQ(saved(all), file);

  ASSERT_TRUE(read(file));
  EXPECT_EQ(saved(all), file);

  const auto copy = combine->Clone();
  // Changed after the copy was made: if the copy shared its elements, the -1 would show in the
  // bytes saved below.
  combine->_listElement[0]->_fBeingTime = -1;
  all.RemoveCombine(5);
  all.AddCombine(5, copy);
  EXPECT_EQ(saved(all), file);
}

TEST_F(ElementFile, EachTypeIsAsLongAsOtherWritersMakeIt) {
  // Lengths in bytes build on one another: bone is 37, position 47, flight 45 and straight 100.
  constexpr int resource = 8, bone = resource + 29, position = resource + 39, flight = bone + 8, straight = flight + 55;
  // Behind the fields of all elements, by type from 1.
  constexpr int sizes[] = {bone,
                           position,
                           bone + 5,
                           straight,
                           bone + 8,
                           13,
                           16,
                           12,
                           5,
                           24,
                           2,
                           25,
                           straight + 16,
                           20,
                           bone + 28,
                           resource + 4,
                           resource + 4,
                           resource + 56,
                           resource,
                           resource,
                           resource,
                           flight + 100,
                           0,
                           8,
                           bone + 16,
                           28,
                           22,
                           bone + 8,
                           20,
                           bone + 33,
                           position + 25,
                           flight + 61,
                           9,
                           bone + 42,
                           13,
                           flight + 100,
                           13,
                           bone + 16,
                           resource + 4,
                           position + 6,
                           straight,
                           bone,
                           position,
                           straight};
  for (int32_t type = 1; type <= int32_t(std::size(sizes)); ++type) {
    KerrowStream out;
    ElementTrackFactory::CreateElementData(type)->Save(out);
    // The common fields take 45 bytes, so type 1 is 45 + 37 = 82 long and type 23, with nothing of
    // its own, 45. A field added to or taken from a type shifts all that follows it in a file, and
    // shows here.
    EXPECT_EQ(int(out.Length()), 45 + sizes[type - 1]) << ElementType::Type2String(type);
  }
}

TEST_F(ElementFile, TheTextFormHasOdditiesOfItsOwn) {
  ElementKerrowText text;
  text.setText(
      "36;;1;;0;;FLAG_COMBINE;9;flash;;2.5;False;0;False;True;true;false;false;false;1;"
      "FLAG_LOCUS;9;0;1;True;-1;1;-1;-1;True;True;True;True;"
      "True;7;0.25;False;False;False;0;0;0;0;0;0;0;0;0;0;0;0;0;");
  ASSERT_TRUE(all.ReadFromeTxt(text));
  const auto combine = all.GetElementCombineData(9);
  // The text says 2.5 and 5 is read, whereas the binary form above keeps its 3.5.
  EXPECT_EQ(combine->_fLifeTime, 5);
  // In this form a number, here 7, still stands before the light value in version 36; the binary
  // form has had none there since 35.
  EXPECT_EQ(dynamic_cast<COLOR_ELEMENTDATA&>(*combine->_listElement.at(0))._lightValue, 0.25f);

  // A semicolon parts the tokens, so a description that contains one can't be written as text.
  combine->_strDesc = "a;b";
  EXPECT_FALSE(all.SaveToTxt(text));
  ElementKerrowText wrong;
  wrong.setText("39;;1;;0;;FLAG_COMBINE;nine");
  EXPECT_FALSE(all.ReadFromeTxt(wrong));
  EXPECT_TRUE(log.back().starts_with("读取文件异常\n")) << log.back();

  ElementKerrowText cut;  // right behind a combine
  cut.setText("31;;1;;0;;FLAG_COMBINE;7;;;1;True;0;True;0;0");
  EXPECT_FALSE(all.ReadFromeTxt(cut));
  // The read fails, but the combine that was complete stays; a refused binary file leaves none.
  EXPECT_TRUE(all.GetElementCombineData(7));
}

TEST(ElementKerrowText, KeepsAnyNumberOfTokensButNoListThatItCannotCount) {
  ElementKerrowText out, in;
  for (int i = 0; i <= ElementKerrowText::S_LIST_MAX_VALUE; ++i) out.WriteInt(i);
  // The refused list may leave no token behind, since the reads below expect the vectors right
  // after the numbers.
  EXPECT_THROW(out.WriteVectorInt(std::vector<int32_t>(40000)), OutOfRange);
  out.WriteVectorVec3(std::vector{Vec3(1, 2.5f, 3)});
  out.WriteInt(70000);
  // The added separator makes one more empty token: the first ReadString gets it and the second
  // runs off the end.
  in.setText(out.Text() + ";");
  for (int i = 0; i <= ElementKerrowText::S_LIST_MAX_VALUE; ++i) ASSERT_EQ(in.ReadInt(), i);
  EXPECT_EQ(in.ReadVectorVec3(), std::vector{Vec3(1, 2.5f, 3)});
  // A short keeps the low 16 bits: 70000 - 65536 = 4464.
  EXPECT_EQ(in.ReadShort(), 4464);
  EXPECT_EQ(in.ReadString(), "");
  EXPECT_THROW(in.ReadString(), OutOfRange);
}

TEST(ElementType, NamesAndLists) {
  // The name that is given out isn't accepted back: StringToInt knows this type as
  // eInverseVisible. For type 44 it takes the name without the e.
  EXPECT_EQ(ElementType::Type2String(Type::eInverseVisible), "Inserve");
  EXPECT_EQ(ElementType::StringToInt("Inserve"), -1);
  EXPECT_EQ(ElementType::StringToInt("eInverseVisible"), 23);
  EXPECT_EQ(ElementType::StringToInt("SplineFly3D"), 44);
  EXPECT_FALSE(ElementType::Action3DContains(Type::eAttackedShake));
  EXPECT_TRUE(ElementType::Action2DContains(Type::eKnockBack2D) && !ElementType::Action3DContains(Type::eKnockBack2D));
}

}  // namespace
}  // namespace client
