// The file of weathers and camera moods: effects by name, and for each map the zones in which they are wanted.
//
//   EnvironmentFile file;
//   BlockIO io = BlockIO::Reader(stream);          // or Writer
//   file.Layout(io);
#pragma once

#include <map>
#include <string>
#include <variant>
#include <vector>

#include "core/Enum.h"
#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

class BlockIO;

CLIENT_ENUM(eEnvironmentType, eUndefine, eTime, eWorldWeather, eScreenWeather, eAthmosphereFog, eCamera);
struct EnvironmentType {
  // eUndefine, with a line in the log, for one that files don't have.
  static eEnvironmentType EnvironmentInt2Type(int32_t value);
  static int32_t EnvironmentType2Int(eEnvironmentType type) { return EnvironmentInt2Type(type); }
};

CLIENT_ENUM(eEnvScreenType, eNone = 1, eScroll, eUVAnimate);
struct EnvScreenType {
  static eEnvScreenType IntToType(int32_t value) {
    const bool known = value == eEnvScreenType::eScroll || value == eEnvScreenType::eUVAnimate;
    return known ? eEnvScreenType(value) : eEnvScreenType::eNone;
  }
  static int32_t TypeToInt(eEnvScreenType type) { return IntToType(type); }
};

CLIENT_ENUM(eFogModeVx, eLinear = 1, eExponential, eExponentialSquared);
struct FogModeVx {
  static eFogModeVx EnumToMode(eFogModeVx mode) { return mode; }
};

struct IEnvironmentEffect {
  std::string Name;            // for people
  float EffectChangeTime = 2;  // seconds; not stored
};

// Particles around the focus: rain, snow.
struct EnvironmentWorldWeather : IEnvironmentEffect {
  static constexpr eEnvironmentType kType = eEnvironmentType::eWorldWeather;
  std::string PrefabResName;  // empty: it has no id
  int32_t PrefabResId = -1;
  float ParticleStrength = 0;  // a second
  float HeightOffset = 0;      // above the camera
  // Its four objects stray from the middles of their blocks, as far as their size allows.
  bool RandomPosition = false;
  float ObjectSize = 0;
  Vec3 WeatherRotation;

  void Layout(BlockIO& io);
};

// A picture over the view, which scrolls or is a sheet of frames.
struct EnvironmentScreenWeather : IEnvironmentEffect {
  static constexpr eEnvironmentType kType = eEnvironmentType::eScreenWeather;
  std::string ScreenResName;  // empty: it has no id
  int32_t ScreenResId = 0;
  eEnvScreenType eScreenType = eEnvScreenType::eNone;
  Vec4 UVData;  // its middle and half its size on the screen
  bool NeedScroll = false;
  Vec2 ScrollSpeed;
  float UVAnimateSpeed = 0;  // seconds a frame
  Vec4 UVAnimateData;        // columns and rows, and the step from one to the next

  void Layout(BlockIO& io);
};

struct EnvironmentCamera : IEnvironmentEffect {
  static constexpr eEnvironmentType kType = eEnvironmentType::eCamera;
  float CameraLookAngle = 45, CameraRotateAngle = -45, CameraHeight = 9;

  void Layout(BlockIO& io);
};

using EnvironmentEffect = std::variant<EnvironmentWorldWeather, EnvironmentScreenWeather, EnvironmentCamera>;
using EffectNames = std::vector<std::string>;

struct SceneEnvironment {
  struct Zone {
    Rect area;  // in x and z
    EffectNames effects;
  };
  EffectNames m_vDefaultEffect;  // outside all zones
  std::vector<Zone> m_vAreas;

  // The first one that holds the place, or -1.
  int32_t ZoneAt(Vec2 place) const;
  const EffectNames& EffectsOf(int32_t zone) const {
    return zone < 0 ? m_vDefaultEffect : m_vAreas[size_t(zone)].effects;
  }
  void Layout(BlockIO& io);
};

struct EnvironmentFile {
  static constexpr int32_t c_nCurrentVersions = 1;
  std::map<std::string, EnvironmentEffect> m_dEnvironmentEffects;
  std::map<std::string, SceneEnvironment> m_dAllSceneEnvironment;  // by the names of their maps

  // What is damaged throws; what was read before it stays.
  void Layout(BlockIO& io);
};

}  // namespace client
