// The packer's way from .effect.json files to the game's file.
#include <gtest/gtest.h>
#include <unistd.h>

#include "core/streams/KerrowStream.h"
#include "demo/pack/types/Types.h"
#include "effects/records/ElementCombineResource.h"
#include "effects/records/FlightRecords.h"
#include "platform/app/paths.h"
#include "platform/io/file.h"

namespace client {
namespace {

// Each test writes its source into a folder, packs it from there and looks at the bytes or at the
// error. The destructor deletes the folder, also after a failure.
class EffectSource : public testing::Test {
 protected:
  ~EffectSource() override { deleteFolder(folder); }
  Bytes pack(const std::string& text) {
    // The file is replaced each time, so one test can pack many sources in turn.
    replaceFile(folder + "/arrow.effect.json", text);
    // The first row is the effect to be packed, with the folder of its source. The second has no
    // folder; it is there for its name, so that "bolt" can be found and turned into 30000007.
    const std::vector<SourceRow> rows{{std::make_shared<ResInfo>("element", "", 0, eResType::eElement, 0, 6), folder},
                                      {std::make_shared<ResInfo>("bolt", "", 0, eResType::eEffect, 0, 30000007)}};
    const Sources content({folder});
    PackJob job(rows[0], rows, content);
    return FindPackType(eResType::eElement)->pack(job);
  }

  // The process ID keeps test runs that go on at the same time out of each other's folder.
  const std::string folder = temporaryFolder() + "/effect_source" + std::to_string(getpid());
};

TEST_F(EffectSource, FieldsGoByTheirNamesAndResourcesToo) {
  KerrowStream file(pack(R"({"_uID": 3, "_fLifeTime": 8, "_bNeedSrcHandle": true, "elements": [
    {"_eType": "eFly", "_sResName": "bolt", "_targetBone": "eHead", "_pos": [1, 2, 3],
     "Offset": [[1, 6, 0, 0], [0, 2, 0, 0]]},
    {"_eType": "eColorEx", "_nParentIndex": 1, "_fEndTime": 0.2}]})"));
  // What the packer returns is compressed, and ReadFromStream needs the plain bytes.
  file.UncompressFromZip();
  ElementCombineResource all;
  ASSERT_TRUE(all.ReadFromStream(file));
  const ELEMENTCOMBINE_DATA& combine = *all.GetElementCombineData(3);
  // The source has no _strDesc, so the description comes from the file's name, arrow.
  EXPECT_EQ(std::tie(combine._strDesc, combine._fLifeTime, combine._subData._bNeedSrcHandle, combine._bHasDisplayAnim),
            std::tuple("arrow", 8.f, true, false));
  const auto& flight = dynamic_cast<FLIGHT_LINER_ELEMENTDATA&>(*combine._listElement.at(0));
  // _fSpeed isn't in the source either; 8 is its default.
  EXPECT_EQ(std::tie(flight._uResID, flight._targetBone, flight._pos, flight._fSpeed),
            std::tuple(30000007, eBoneName::eHead, Vec3(1, 2, 3), 8.f));
  // The source gives the key for second 1 first. The one for second 0, with x = 2, has to come out
  // in front.
  EXPECT_EQ(combine.keysOf(0)->offsetFrame._keyFrames.at(0)._value.x, 2);
  // The source gives no link flag, just a parent: the flash hangs on the element with index 1.
  EXPECT_EQ(combine._listElement.at(1)->_nLinkFlag, eEleDataLinkType::eLinkStart);
}

TEST_F(EffectSource, AMistakeIsToldWithItsLine) {
  const std::pair<const char*, const char*> cases[] = {
      {R"("_eType": "eFly", "_fSped": 3)", R"(:4: there is no "_fSped" here, but _eType, )"},
      {R"("_eType": "eFly", "_fSpeed": "fast")", R"(:4: "_fSpeed" is a number)"},
      {R"("_eType": "eFly", "_pos": [1, 2])", R"(:4: "_pos" is [x, y, z])"},
      {R"("_eType": "eFly", "_targetBone": "head")", R"(:4: "_targetBone" is one of eBody, )"},
      {R"("_eType": "eFly", "_sResName": "blot")", R"(:4: resources.csv has no effect or model "blot")"},
      {R"("_eType": "eFly", "_nParentIndex": 7)", ":4: no other element has the index 7"},
      {R"("_eType": "eFly", "Scale": [[0, 1]])", ":4: keys are [[seconds, x, y, z], ...]"},
      {R"("_eType": "eRandomFly", "_uCreatNum": -1)", R"(:4: "_uCreatNum" is out of range)"},
      {R"("_eType": "eHide")", R"(:3: its "_fEndTime" must lie behind)"},
      {R"("_fEndTime": 1)", R"(:3: an element needs its "_eType")"},
      {R"("_eType" "eFly")", ":4: "},
  };
  for (const auto& [element, told] : cases) {
    try {
      pack(std::string(R"({"_uID": 3, "_strDesc": "a \"[\": {",)") +
           "\n\"elements\": [{\"_eType\": \"eFly\", \"_pos\": [0,-1e0,0]},\n{\n" + element + "}]}");
      ADD_FAILURE() << element;
    } catch (const SourceError& e) {
      // The file's name, the line and the beginning of the message are compared; what follows them
      // is free to change.
      EXPECT_NE(std::string(e.what()).find(std::string("arrow.effect.json") + told), std::string::npos) << e.what();
    }
  }
}

}  // namespace
}  // namespace client
