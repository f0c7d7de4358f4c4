/*
 * Turns numbers from cutscene files into enumeration members, and some members into text for logs.
 * The conversions to members share one range check, which answers a fallback instead of failing,
 * so a reader goes on after a bad number. The caller decides by the complaint it passes whether
 * the number is logged.
 */
#include "cutscenes/data/CutSceneEnums.h"

#include "core/LDebug.h"
#include "platform/registry/types.h"

namespace client {

namespace {

// Both ends belong to the range. A null complaint makes the fallback silent.
template <class E>
E within(int32_t v, E first, E last, E otherwise, const char* complaint) {
  if (v >= first && v <= last) return E(v);
  if (complaint) LDebug::Error(complaint, v);
  return otherwise;
}

std::string nameless(const char* complaint, int32_t t) {
  LDebug::Error(complaint, t);
  return "";
}

}  // namespace

eCutSceneVersion CutSceneVersion::ToType(int32_t v) {
  using enum eCutSceneVersion;
  // The range has one member, so 5 is logged and becomes eCutVer0.
  return v == eCutVer0 ? eCutVer0
                       : within(v, eCutVerMax, eCutVerMax, eCutVer0, "CutSceneVersion.ToType Invalid val = ");
}
std::string CutSceneVersion::TypeToString(int32_t t) {
  if (t == eCutSceneVersion::eCutVer0) return "eCutSceneVersion.eCutVer0";
  if (t == eCutSceneVersion::eCutVerMax) return "eCutSceneVersion.eCutVerMax";
  return nameless("CutSceneVersion.TypeToString Invalid type = ", t);
}

eCutSceneItemsType CutSceneItemsType::IntToType(int32_t v) {
  using enum eCutSceneItemsType;
  // The range ends at eCSI_Shake, so the number of eCSI_NONE itself is logged too.
  return within(v, eCSI_Camera, eCSI_Shake, eCSI_NONE, "CutSceneItemsType.IntToType 无效的 val = ");
}

eCutSceneKeyType CutSceneKeyType::ToType(int32_t v) {
  using enum eCutSceneKeyType;
  // eMax is only the end mark: 9 is eUIText2, while 0 and 10 both become ePosition.
  return within(v, ePosition, eCutSceneKeyType(eMax - 1), ePosition, "CutSceneKeyType.ToType Invalid val = ");
}
std::string CutSceneKeyType::TypeToString(int32_t t) {
  if (t < 1 || t >= eCutSceneKeyType::eMax) return nameless("CutSceneKeyType.TypeToString Invalid type = ", t);
  return "eCutSceneKeyType." + std::string(enumOf<eCutSceneKeyType>().text(t));
}

eCutSceneDirectionType CutSceneDirectionType::IntToType(int32_t v) {
  using enum eCutSceneDirectionType;
  return within(v, eEulerKey, eTargetObject, eEulerKey, "CutSceneDirectionType.IntToType invalid val = ");
}

eCutSceneTransitionMode CutSceneTransitionMode::ToType(int32_t v) {
  using enum eCutSceneTransitionMode;
  return within(v, eSmooth, eLazy, eSmooth, "CamAnimClipInOutType.ToType Invalid val = ");
}
std::string CutSceneTransitionMode::TypeToString(int32_t t) {
  constexpr const char* names[] = {"eSmooth", "eImmediately", "eLazy"};
  // As unsigned, -1 becomes 4294967295, so one comparison catches both ends before the array is
  // read.
  if (uint32_t(t) >= std::size(names)) return nameless("CamAnimClipInOutType.TypeToString Invalid type = ", t);
  return std::string("eCutSceneTransitionMode.") + names[t];
}

eCutSceneEquipType CutSceneEquipType::ToType(int32_t v) {
  using enum eCutSceneEquipType;
  // eNone lies outside the range and is reached as the fallback; a complaint would be logged for
  // every plain 0.
  return within(v, eAttachRes, eChangePart, eNone, nullptr);
}

}  // namespace client
