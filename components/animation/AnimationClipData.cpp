/*
 * Reads and writes animations as untagged fields in a fixed order, so each Save must mirror its
 * Read field for field. The records nest, and one stream is passed down through them: a component
 * holds states, a state holds clips, a clip holds curves and a curve holds two lists of keys. A
 * list is a count followed by its records.
 */
#include "components/animation/AnimationClipData.h"

#include "core/streams/KerrowStream.h"

namespace client {

namespace {

// The least number of bytes one record can take, for ReadCount. A key is six floats and an int,
// 28. The others count 2 bytes for an empty string, 1 for a bool and 4 for the count of an empty
// list: a curve is 3 * 2 + 4 * 4 + 4 + 1 + 4 = 31. A clip's 21 leaves out the looping flag, which
// version 1 lacks. Adapt these when a field is added or removed.
constexpr uint32_t kKeySize = 28, kSmallestCurve = 31, kSmallestClip = 21, kSmallestState = 39;

std::vector<CurveKey> readKeys(KerrowStream& stream) {
  std::vector<CurveKey> keys(size_t(stream.ReadCount(kKeySize)));
  for (CurveKey& key : keys) {
    for (float* part : {&key.time, &key.value, &key.inTangent, &key.outTangent, &key.inWeight, &key.outWeight})
      *part = stream.ReadFloat();
    key.weightedMode = stream.ReadInt();
  }
  return keys;
}

void saveKeys(KerrowStream& stream, const std::vector<CurveKey>& keys) {
  stream.WriteInt(int32_t(keys.size()));
  for (const CurveKey& key : keys) {
    for (float part : {key.time, key.value, key.inTangent, key.outTangent, key.inWeight, key.outWeight})
      stream.WriteFloat(part);
    stream.WriteInt(key.weightedMode);
  }
}

template <class T>
void readAll(KerrowStream& stream, uint32_t smallest, std::vector<T>& records) {
  // Replaces the whole vector, so reading into a record twice doesn't append to the earlier
  // contents.
  records = std::vector<T>(size_t(stream.ReadCount(smallest)));
  for (T& record : records) record.Read(stream);
}

template <class T>
void saveAll(KerrowStream& stream, const std::vector<T>& records) {
  stream.WriteInt(int32_t(records.size()));
  for (const T& record : records) record.Save(stream);
}

}  // namespace

void AnimationCurveData::Read(KerrowStream& stream) {
  _path = stream.ReadString();
  _mainName = stream.ReadString();
  const int32_t mainType = stream.ReadInt();
  // Unknown types become 0, so a file that held 7 is saved again with 0.
  _mainType = mainType == 1 || mainType == 2 ? mainType : 0;
  _propertyName = stream.ReadString();
  stream.ReadInt();  // a property type that nobody uses
  _postWrapMode = stream.ReadInt();
  _preWrapMode = stream.ReadInt();
  _keyFrame = readKeys(stream);
  _hasInsetKey = stream.ReadBool();
  // This list is in the stream whatever _hasInsetKey says, so it is read even when the flag is
  // false.
  _insertKeys = readKeys(stream);
}

void AnimationCurveData::Save(KerrowStream& stream) const {
  stream.WriteString(_path);
  stream.WriteString(_mainName);
  stream.WriteInt(_mainType);
  stream.WriteString(_propertyName);
  // Fills the slot that Read skips; without it every later field would be read four bytes off.
  stream.WriteInt(0);
  stream.WriteInt(_postWrapMode);
  stream.WriteInt(_preWrapMode);
  saveKeys(stream, _keyFrame);
  stream.WriteBool(_hasInsetKey);
  saveKeys(stream, _insertKeys);
}

void AnimationClipData::Read(KerrowStream& stream) {
  const int32_t version = stream.ReadInt();
  stream.ReadString();  // for extensions
  _name = stream.ReadString();
  _frameRate = stream.ReadFloat();
  _legacy = stream.ReadBool();
  _wrapMode = stream.ReadInt();
  readAll(stream, kSmallestCurve, _curves);
  // The version is tested first so that nothing is read for version 1; a read there would eat the
  // first byte of whatever follows the clip.
  _isLooping = version >= 2 && stream.ReadBool();
}

void AnimationClipData::Save(KerrowStream& stream) const {
  // Read doesn't keep the version it found, so a clip loaded as version 1 is saved as version 2,
  // with its looping flag.
  stream.WriteInt(s_AnimationClipVersion);
  stream.WriteString("");
  stream.WriteString(_name);
  stream.WriteFloat(_frameRate);
  stream.WriteBool(_legacy);
  stream.WriteInt(_wrapMode);
  saveAll(stream, _curves);
  stream.WriteBool(_isLooping);
}

void AnimationStateData::Read(KerrowStream& stream) {
  _name = stream.ReadString();
  _enabled = stream.ReadBool();
  _layer = stream.ReadInt();
  for (float* part : {&_normalizedSpeed, &_normalizedTime, &_speed, &_time, &_weight}) *part = stream.ReadFloat();
  _blendMode = stream.ReadInt();
  _wrapMode = stream.ReadInt();
  readAll(stream, kSmallestClip, _clip);
}

void AnimationStateData::Save(KerrowStream& stream) const {
  stream.WriteString(_name);
  stream.WriteBool(_enabled);
  stream.WriteInt(_layer);
  for (float part : {_normalizedSpeed, _normalizedTime, _speed, _time, _weight}) stream.WriteFloat(part);
  stream.WriteInt(_blendMode);
  stream.WriteInt(_wrapMode);
  saveAll(stream, _clip);
}

void AnimationData::Read(KerrowStream& stream) {
  stream.ReadInt();     // its version; there is only one
  stream.ReadString();  // for extensions
  _name = stream.ReadString();
  _selectClipName = stream.ReadString();
  _animatePhysics = stream.ReadBool();
  _cullingType = stream.ReadInt();
  _playAutomatically = stream.ReadBool();
  _wrapMode = stream.ReadInt();
  readAll(stream, kSmallestState, _states);
}

void AnimationData::Save(KerrowStream& stream) const {
  stream.WriteInt(s_CUR_VERSION);
  stream.WriteString("");
  stream.WriteString(_name);
  stream.WriteString(_selectClipName);
  stream.WriteBool(_animatePhysics);
  stream.WriteInt(_cullingType);
  stream.WriteBool(_playAutomatically);
  stream.WriteInt(_wrapMode);
  saveAll(stream, _states);
}

}  // namespace client
