// Animations as the system's own files hold them: curves, clips, and the component that plays them. Reading touches no
// engine object and may happen on a worker; AnimationDataParseUtil makes engine objects of what was read.
//
// Damaged data throws OutOfRanceError.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/curve.h"

namespace client {

class KerrowStream;

// How one property changes over time.
struct AnimationCurveData {
  std::string _path;          // of the child below the animated object; "" is the object itself
  std::string _mainName;      // the animated component's class
  std::string _propertyName;  // "m_LocalPosition.x"
  std::vector<CurveKey> _keyFrame;
  int32_t _mainType = 0;                        // 1 a transform, 2 a material, 0 others
  int32_t _postWrapMode = 0, _preWrapMode = 0;  // CurveWrap
  bool _hasInsetKey = false;
  std::vector<CurveKey> _insertKeys;  // kept by the tools that write them

  void Read(KerrowStream& stream);
  void Save(KerrowStream& stream) const;
};

struct AnimationClipData {
  static constexpr int32_t s_AnimationClipVersion = 2;
  std::string _name;
  float _frameRate = 60;
  bool _legacy = false;
  int32_t _wrapMode = 0;  // WrapMode
  bool _isLooping = false;
  std::vector<AnimationCurveData> _curves;

  void Read(KerrowStream& stream);
  void Save(KerrowStream& stream) const;
};

// A clip in the list of a component, and how it plays.
struct AnimationStateData {
  std::string _name;
  bool _enabled = true;
  int32_t _layer = 0;
  float _normalizedSpeed = 1, _normalizedTime = 0, _speed = 1, _time = 0, _weight = 1;
  int32_t _blendMode = 0, _wrapMode = 0;
  std::vector<AnimationClipData> _clip;  // the first one counts

  void Read(KerrowStream& stream);
  void Save(KerrowStream& stream) const;
};

struct AnimationData {
  static constexpr int32_t s_CUR_VERSION = 1;
  std::string _name;
  std::string _selectClipName;  // the one that plays by itself
  bool _animatePhysics = false, _playAutomatically = false;
  int32_t _cullingType = 0, _wrapMode = 0;
  std::vector<AnimationStateData> _states;

  void Read(KerrowStream& stream);
  void Save(KerrowStream& stream) const;
};

}  // namespace client
