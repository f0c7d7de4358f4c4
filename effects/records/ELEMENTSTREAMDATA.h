// ELEMENTSTREAMDATA: base of every record of the effect definitions. A record lists its stored fields once, in
// fields(); reading and writing of all forms go through that list. ElementFields.h shows one.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/Platform.h"

namespace client {

class ElementFields;
class ElementKerrowText;
class KerrowStream;

struct ELEMENT_GLOBAL_DATA {
  // What stands in front of a combine, of an element, of its keys and of each of their channels. Nobody checks it.
  static constexpr std::string_view FLAG_COMBINE = "FLAG_COMBINE", FLAG_LOCUS = "FLAG_LOCUS", FLAG_KEYS = "FLAG_KEYS",
                                    FLAG_KEY_TYPE = "FLAG_KEY_TYPE";
  static constexpr std::string_view s_GameFileName = "element.bytes", s_EditorFileName = "element.ini";

  // The version that is written, and the oldest that is read.
  static constexpr int32_t s_curVersion = 39, s_curCanLoadMinVer = 26;
  // From the head of the file that is being read.
  static inline int32_t s_dataVersion = 1;
  static inline std::string s_extDataFlag;

  // The handle of a request that isn't played because a resource is missing.
  static constexpr uint32_t RES_UNEXITS_FLAGID = 256;
  // The end time of what doesn't end by time.
  static constexpr float MAX_TIME_VALUE = 99999;
  static constexpr int32_t MAX_TRACK_NUM = 12;

  // Seconds after which a request ends, unless it says otherwise.
  static constexpr float s_EngineElementLimitTime = 5.1f;
  // A combine over its limit shows nothing, and those of its tracks last that long.
  static inline bool s_limitUseDefaultTime = true;
  static inline float s_limitDefalutTime = 0.3f;

  // The least and the most that something flies or slides in a frame, and the square of the distance at which it has
  // arrived.
  static constexpr float s_vMinOffset = 0.001f, s_vMaxOffset = 1, s_colliderMinDis = 0.1f;
};

class ELEMENTSTREAMDATA {
 public:
  virtual ~ELEMENTSTREAMDATA() = default;

  // They read the version ELEMENT_GLOBAL_DATA::s_dataVersion and write the newest. Damaged data throws.
  void Load(KerrowStream& stream);
  void LoadFromTxt(ElementKerrowText& text);
  void Save(KerrowStream& stream);
  void SaveToTxt(ElementKerrowText& text);

  virtual void fields(ElementFields& f) = 0;
};

}  // namespace client
