/*
 * Reads and writes the environment file with one set of Layout methods, so the order of the fields
 * in them is the format. EnvironmentFile::Layout goes first through the effects, where a type
 * number decides which struct follows, then through the scenes, which refer to effects by name.
 * Those names are not checked here.
 */
#include "scene/environment/EnvironmentFile.h"

#include <algorithm>

#include "core/LDebug.h"
#include "platform/base/error.h"
#include "platform/base/number.h"
#include "scene/blocks/BlockIO.h"

namespace client {

void EnvironmentWorldWeather::Layout(BlockIO& io) {
  io(PrefabResName);
  if (!PrefabResName.empty()) io(PrefabResId);
  io(ParticleStrength, HeightOffset, RandomPosition, WeatherRotation, ObjectSize, Name);
}

void EnvironmentScreenWeather::Layout(BlockIO& io) {
  io(ScreenResName);
  if (!ScreenResName.empty()) io(ScreenResId);
  // The enum travels as a plain number; on the way back an unknown one becomes eNone.
  int32_t type = eScreenType;
  io(type, NeedScroll, ScrollSpeed, UVAnimateSpeed, UVAnimateData, Name, UVData);
  eScreenType = EnvScreenType::IntToType(type);
}

void EnvironmentCamera::Layout(BlockIO& io) { io(CameraLookAngle, CameraRotateAngle, CameraHeight, Name); }

int32_t SceneEnvironment::ZoneAt(Vec2 place) const {
  const auto found = std::ranges::find_if(m_vAreas, [&](const Zone& zone) { return zone.area.contains(place); });
  return found == m_vAreas.end() ? -1 : int32_t(found - m_vAreas.begin());
}

void SceneEnvironment::Layout(BlockIO& io) {
  const auto names = [&](EffectNames& list) { io.list(list, 2, [&](std::string& name) { io(name); }); };
  names(m_vDefaultEffect);
  io.list(m_vAreas, 20, [&](Zone& zone) {
    io(zone.area);
    names(zone.effects);
  });
}

eEnvironmentType EnvironmentType::EnvironmentInt2Type(int32_t value) {
  for (const auto type : {eEnvironmentType::eWorldWeather, eEnvironmentType::eScreenWeather, eEnvironmentType::eCamera})
    if (value == type) return type;
  LDebug::Error("不支持的环境类型 " + toText(value));
  return eEnvironmentType::eUndefine;
}

static EnvironmentEffect CreateNewEffect(eEnvironmentType type) {
  if (type == eEnvironmentType::eWorldWeather) return EnvironmentWorldWeather();
  if (type == eEnvironmentType::eScreenWeather) return EnvironmentScreenWeather();
  if (type == eEnvironmentType::eCamera) return EnvironmentCamera();
  throw BadData("不支持的环境类型 eUndefine");
}

// A count, then each one's name and itself.
template <class T, class Each>
static void layoutTable(BlockIO& io, std::map<std::string, T>& table, const Each& each) {
  // Works on a copy, since the keys of a map can't be changed in place. When reading, entries go
  // into the table one by one, so those before a damaged one stay. A name that the table held
  // beforehand counts as a duplicate too, so reading needs an empty table; when writing, the
  // failed insert is expected.
  std::vector<std::pair<std::string, T>> entries(table.begin(), table.end());
  io.list(entries, 10, [&](auto& entry) {
    io(entry.first);
    each(entry.second);
    BlockIO::Require(table.insert(entry).second || !io.reading(), "a name is there twice");
  });
}

void EnvironmentFile::Layout(BlockIO& io) {
  int32_t version = c_nCurrentVersions;
  io(version);
  layoutTable(io, m_dEnvironmentEffects, [&](EnvironmentEffect& effect) {
    int32_t type = std::visit([](const auto& one) { return one.kType; }, effect);
    io(type);
    // The variant must hold the right struct before visit picks a Layout. An unknown number
    // becomes eUndefine, for which CreateNewEffect throws, and that ends the reading.
    if (io.reading()) effect = CreateNewEffect(EnvironmentType::EnvironmentInt2Type(type));
    std::visit([&](auto& one) { one.Layout(io); }, effect);
  });
  layoutTable(io, m_dAllSceneEnvironment, [&](SceneEnvironment& scene) { scene.Layout(io); });
}

}  // namespace client
