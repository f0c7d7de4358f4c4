// What scripts reach by name of the helpers and managers of this folder that have no description of their own.
#include "core/Classes.h"
#include "effects/combines/ElementCombineLocation.h"
#include "effects/combines/ElementLimitConfigCsv.h"
#include "effects/records/ELEMENTSTREAMDATA.h"
#include "effects/records/ElementEnums.h"

namespace client {

HELPER_FOR_SCRIPTS(EleDataLinkType, IntToType)

DESCRIBE(ELEMENT_GLOBAL_DATA) {
  c.name("ELEMENT_GLOBAL_DATA");
  // The identifiers have to match the members letter for letter, s_limitDefalutTime included.
  FOR_SCRIPTS(FLAG_COMBINE, FLAG_LOCUS, FLAG_KEYS, FLAG_KEY_TYPE, s_GameFileName, s_EditorFileName, s_curVersion,
              s_curCanLoadMinVer, s_dataVersion, s_extDataFlag, RES_UNEXITS_FLAGID, MAX_TIME_VALUE, MAX_TRACK_NUM,
              s_EngineElementLimitTime, s_limitUseDefaultTime, s_limitDefalutTime, s_vMinOffset, s_vMaxOffset,
              s_colliderMinDis);
  // The table is static, so the addresses handed to c.var below stay valid after the function has
  // returned. The numbers have gaps, from 31 to 36 and from 36 to 38, so a version can't be worked
  // out from its place in the list.
  static constexpr std::pair<const char*, int32_t> versions[] = {
      {"VERSION_TWENTYSIXTH", 26},  {"VERSION_TWENTYSEVENTH", 27},   {"VERSION_TWENTYEIGHTH", 28},
      {"VERSION_TWENTYNINGHT", 29}, {"VERSION_THIRTIETH", 30},       {"VERSION_THIRTIETYONE", 31},
      {"VERSION_THIRTIETYSIX", 36}, {"VERSION_THIRTIETYEIGHTH", 38}, {"VERSION_THIRTIETYNINGHT", 39}};
  // Binding by reference matters: a copy would give c.var the address of a local that is gone
  // after its pass.
  for (const auto& [name, version] : versions) c.var(name, &version);
  // Nothing asks for these.
  static constexpr bool editorState = false;
  // Static for the same reason as the table: its address is given away.
  static constexpr float framePieceTime = 0.05f;
  static const std::string curFlag;
  c.var("s_isEditorState", &editorState).var("s_framePieceTime", &framePieceTime).var("s_extCurFlag", &curFlag);
}

HELPER_FOR_SCRIPTS(ElementCombineUtil, GetResId)

HELPER_FOR_SCRIPTS(ElementKeyType, IntToType)

HELPER_FOR_SCRIPTS(ElementKeyValueType, IntToType)

HELPER_FOR_SCRIPTS(ElementLimitConfigCsv, idx_ElementID, idx_ElementName, idx_Limit, idx_Group)

HELPER_FOR_SCRIPTS(FlightType, IntToType)

HELPER_FOR_SCRIPTS(LinkExtType, IntToType)

HELPER_FOR_SCRIPTS(LinkTargetType, IntToType)

HELPER_FOR_SCRIPTS(SpecialFlyType, IntToType)

void registerEffectHelpers() {
  // The list repeats the ten types described above; a further description needs its entry here as
  // well.
  registerStandIns<EleDataLinkType, ELEMENT_GLOBAL_DATA, ElementCombineUtil, ElementKeyType, ElementKeyValueType,
                   ElementLimitConfigCsv, FlightType, LinkExtType, LinkTargetType, SpecialFlyType>();
}

}  // namespace client
