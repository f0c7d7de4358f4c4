// FrameKeyElementData: the keys of one element, in three channels. An effect at a position is moved, turned and sized
// by them (FrameKeyLerpManager); other elements read the offset keys as a curve of their own (KeyCurve).
#pragma once

#include <span>
#include <vector>

#include "effects/records/ELEMENTSTREAMDATA.h"
#include "effects/records/ElementEnums.h"
#include "platform/base/math.h"

namespace client {

// One key.
class FrameKeyVector_3DValueData : public ELEMENTSTREAMDATA {
 public:
  explicit FrameKeyVector_3DValueData(float time = 0, Vec3 value = {}) : _frame(time), _value(value) {}

  float _frame;  // seconds
  Vec3 _value;

  // For editors: the first text is its time. One that is no number throws BadData.
  void SetValue(std::span<const std::string> texts);
  Vec3 GetValue() const { return _value; }
  void fields(ElementFields& f) override;
};

// One channel.
class FrameKeyVector_3DTypeData : public ELEMENTSTREAMDATA {
 public:
  FrameKeyVector_3DTypeData(int32_t id, std::string name, Vec3 usual)
      : _id(id), _name(std::move(name)), _defalutData(0, usual) {}

  std::vector<FrameKeyVector_3DValueData> _keyFrames;  // by time
  float _maxTime = -1;                                 // of the last key, once they were sorted
  // Only stored.
  int32_t _id;
  std::string _name;
  bool _loop = false;
  FrameKeyVector_3DValueData _defalutData;

  void SortKeyFrames();
  void fields(ElementFields& f) override;
};

class FrameKeyElementData : public ELEMENTSTREAMDATA {
 public:
  FrameKeyVector_3DTypeData rotationFrame{eElementKeyType::eRotation, "Rotation", Vec3(0)};  // Euler angles
  FrameKeyVector_3DTypeData scaleFrame{eElementKeyType::eScale, "Scale", Vec3(1)};
  FrameKeyVector_3DTypeData offsetFrame{eElementKeyType::eOffset, "Offset", Vec3(0)};

  // There is a key.
  bool IsNeedSave() const;
  void fields(ElementFields& f) override;
};

// The offset keys of an element as a value that changes with time: straight from key to key, and level before the first
// and behind the last one.
//
//   KeyCurve volume(keys);
//   if (volume.changes()) setVolume(volume.advanceTo(time).x);
class KeyCurve {
 public:
  // The keys may be none, and must outlive it.
  explicit KeyCurve(const FrameKeyElementData* keys = nullptr);

  // It has keys, and the last one's value wasn't yet told.
  bool changes() const { return m_index < m_keys.size(); }
  // The first key's value, and that at a time which is no earlier than the one before. Only while it changes.
  Vec3 first();
  Vec3 advanceTo(float time);

 private:
  std::span<const FrameKeyVector_3DValueData> m_keys;
  size_t m_index = 0;
};

}  // namespace client
