/*
 * Keeps the timed keys of an element and plays its offset keys as a curve. Each fields() hands its
 * members to ElementFields in a fixed order, which is the layout of the stored data. KeyCurve
 * holds only a span and an index that moves forward, so the keys must be sorted before it starts
 * and must not be added to or removed while it is in use.
 */
#include "effects/keys/FrameKeyElementData.h"

#include <algorithm>

#include "effects/records/ElementFields.h"
#include "platform/base/error.h"
#include "platform/base/geometry.h"
#include "platform/base/number.h"

namespace client {

void FrameKeyVector_3DValueData::SetValue(std::span<const std::string> texts) {
  const std::optional<float> time = texts.empty() ? std::nullopt : parseFloat(texts.front());
  if (!time) throw BadData("the time of a key is no number");
  _frame = *time;
}

void FrameKeyVector_3DValueData::fields(ElementFields& f) {
  f.marker(f.form == ElementFields::Form::Text ? "KeyItem" : "FrameKeyVector_3DValueData");
  ELEMENT_FIELD(_frame);
  ELEMENT_FIELD(_value);
}

// The sort is stable: of two keys at one time, the later in the list stays behind and wins from
// that time on.
void FrameKeyVector_3DTypeData::SortKeyFrames() {
  std::ranges::stable_sort(_keyFrames, {}, &FrameKeyVector_3DValueData::_frame);
  if (!_keyFrames.empty()) _maxTime = _keyFrames.back()._frame;
}

void FrameKeyVector_3DTypeData::fields(ElementFields& f) {
  f.marker(ELEMENT_GLOBAL_DATA::FLAG_KEY_TYPE);
  ELEMENT_FIELD(_id);
  ELEMENT_FIELD(_name);
  ELEMENT_FIELD(_loop);
  f.unused(int32_t(1));
  _defalutData.fields(f);
  f.list(_keyFrames);
}

bool FrameKeyElementData::IsNeedSave() const {
  return !rotationFrame._keyFrames.empty() || !scaleFrame._keyFrames.empty() || !offsetFrame._keyFrames.empty();
}

void FrameKeyElementData::fields(ElementFields& f) {
  f.marker(ELEMENT_GLOBAL_DATA::FLAG_KEYS);
  // A local flag, as reading may replace it. When it is false the channels are left out, and a
  // reader keeps those it has.
  bool hasKeys = IsNeedSave();
  ELEMENT_FIELD(hasKeys);
  if (!hasKeys) return;
  rotationFrame.fields(f);
  scaleFrame.fields(f);
  offsetFrame.fields(f);
}

KeyCurve::KeyCurve(const FrameKeyElementData* keys) {
  if (keys) m_keys = keys->offsetFrame._keyFrames;
}

Vec3 KeyCurve::first() {
  // A single key puts the index at 1, the size, so changes() is false at once.
  m_index = m_keys.size() == 1;
  return m_keys.front()._value;
}

Vec3 KeyCurve::advanceTo(float time) {
  while (m_index + 1 < m_keys.size() && time >= m_keys[m_index]._frame && time >= m_keys[m_index + 1]._frame) ++m_index;
  const FrameKeyVector_3DValueData& from = m_keys[m_index];
  if (m_index + 1 == m_keys.size()) {
    // The index reaches the size here, which ends changes().
    ++m_index;
    return from._value;
  }
  // Behind the test for `from`, time lies before `to`, so the divisor is above zero. Keys at 1 and
  // 3 give (2 - 1) / (3 - 1) = 0.5 at time 2.
  const FrameKeyVector_3DValueData& to = m_keys[m_index + 1];
  return time <= from._frame ? from._value
                             : lerp(from._value, to._value, (time - from._frame) / (to._frame - from._frame));
}

}  // namespace client
