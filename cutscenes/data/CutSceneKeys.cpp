/*
 * Moves, stores and links the keys of a cut. A key's fields method hands its values to
 * CutSceneFields one after the other, for reading as well as for writing, so their order is the
 * order of the data and since() guards what older versions lack. Modify turns and shifts a key by
 * the cut's control data. CutSceneTracks owns the keys and chains those of one type through _Next,
 * which players follow from the head.
 */
#include "cutscenes/data/CutSceneKeys.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "platform/base/number.h"

namespace client {

using enum eCutSceneVersion;

void EditorOnly(const char* complaint) { LDebug::Error(complaint); }

// Data from before this version holds no mode, so the key keeps the one it has.
static void transition(CutSceneFields& f, eCutSceneTransitionMode& mode) {
  if (f.since(eCutVer6_TranstionMode)) f.member(mode, CutSceneTransitionMode::ToType);
}

const CutSceneStopNode* CutScenePositionKey::GetStopNodeByIndex(int32_t i) const {
  // A negative index becomes a huge size_t and fails the same test as one past the end.
  if (size_t(i) < mStopList.size()) return &mStopList[size_t(i)];
  LDebug::Error("CutScenePositionKey.GetStopNodeByIndex Invalid!");
  return nullptr;
}

float CutScenePositionKey::GetInterpolateCoe(float fTime) const {
  // Without stops it is the share of the way: a key at 2 s with _inner_coe 0.5 gives 0.5 at 3 s.
  return mStopList.empty() ? CutSceneKeyBase::GetInterpolateCoe(fTime) : 0;
}

void CutScenePositionKey::Modify(const CutSceneCtrlData& ctrl) {
  // Control points move along with the place, or the curve would still bend towards the old spot.
  for (Vec3& point : mData) ctrl.ModifyPos(point);
}

void CutScenePositionKey::fields(CutSceneFields& f) {
  const int32_t points = f.list(mData, [&](Vec3& point) { f(point); });
  // Zero points or more than three are only logged; the fields behind them are still taken.
  if (points <= 0 || size_t(points) > MaxPoint) LDebug::Error("CutScenePositionKey.Load Invalid point num = ", points);
  transition(f, mTransitionType);
  f.list(mStopList, [&](CutSceneStopNode& stop) { f(stop.mStopBeginTime, stop.mStopDuration); });
  if (f.since(eCutVer5_StopTime)) f(mTotalStopTime);
}

void CutSceneRotateKey::Modify(const CutSceneCtrlData& ctrl) {
  // The other direction types hold no heading of their own in mEuler. The sum isn't wrapped: 350
  // and 20 give 370.
  if (mDirType == eCutSceneDirectionType::eEulerKey) mEuler.y += ctrl.mYRotAngle;
}

void CutSceneRotateKey::fields(CutSceneFields& f) {
  // Must come first, as the type decides which of the next fields are present.
  f.member(mDirType, CutSceneDirectionType::IntToType);
  if (mDirType == eCutSceneDirectionType::eTargetObject) f(mLookRoleID, mLookRoleOffset);
  if (mDirType == eCutSceneDirectionType::eEulerKey) f(mEuler);
  transition(f, mTransitionType);
}

void CutSceneScaleKey::fields(CutSceneFields& f) {
  f(mScale);
  transition(f, mTransitionType);
}

void CutSceneAnimKey::fields(CutSceneFields& f) {
  f(mAnim, mAnimName, mCrossTime, mHouseID, mHouseAnim, mHouseName, mHouseAnimName);
  if (f.since(eCutVer10_AnimPlayLength)) f(mPlayLength);
}

void CutSceneEquipKey::fields(CutSceneFields& f) {
  f.list(mEquipKeyDatas, [&](CutSceneEquipKeyData& entry) {
    f.member(entry.mType, CutSceneEquipType::ToType);
    f.member(entry.mBoneName, BoneName::IntToType);
    f(entry.mName, entry.mID);
  });
}

// The clip itself is moved by the object that the camera hangs on meanwhile.
void CutSceneCamAnimClipKey::Modify(const CutSceneCtrlData& ctrl) {
  ctrl.ModifyPos(mBeginPos);
  ctrl.ModifyPos(mEndPos);
  mBeginAngle.y += ctrl.mYRotAngle;
  mEndAngle.y += ctrl.mYRotAngle;
}

void CutSceneCamAnimClipKey::fields(CutSceneFields& f) {
  f(mAnimClipDataPath, mAnimationName, mAnimationID, mAnimClipTimeLen, _inner_coe_pos, _inner_coe_rot);
  f(mBeginPos, mEndPos, mBeginAngle, mEndAngle, mbUseCtrlData, mOffset, mYRotAngle);
  for (eCutSceneTransitionMode* out : {&mPosOutType, &mRotOutType}) {
    // Unlike in transition(), both modes are present in older data too, each behind a 16-bit value
    // that has to be passed over.
    if (!f.since(eCutVer6_TranstionMode)) f.skip<int16_t>();
    f.member(*out, CutSceneTransitionMode::ToType);
  }

  if (mAnimationName.empty() || mAnimClipTimeLen <= 0)
    LDebug::Warning("CutSceneCamAnimClipKey.Load Empty AnimationClip Info. name = ", mAnimationName,
                    " , timeLen = " + toText(mAnimClipTimeLen));
  // Checks the resource only after all fields are through, and only with the engine running.
  if (!GlobalConfig::s_EngineInited || mAnimationID >= 1) return;
  const std::string complaint = "CutSceneCamAnimClipKey.Load AnimationClip ResID = 0 , name = " + mAnimationName;
  if (GlobalConfig::UseDevelop())
    LDebug::Warning(complaint);
  else
    LDebug::Error(complaint, ",需要在编辑器中启动引擎的情况下重新保存该文件，或者重新打包资源。");
}

void CutSceneUITextKey::fields(CutSceneFields& f) {
  bool typewriter = mTypeWriterInfo.has_value();
  // When writing, the flag tells whether there is an info; when reading, it is overwritten and
  // decides whether one follows.
  f(mText, mbAdd, typewriter);
  if (!typewriter) return;
  CutSceneTypewriterInfo& t = f.reading ? mTypeWriterInfo.emplace() : *mTypeWriterInfo;
  f(t.mCharsPerSecond, t.mFadeInTime, t.mDelayOnPeriod, t.mDelayOnComma, t.mDelayOnNewLine);
}

// Tracks

CutSceneTracks::CutSceneTracks(const CutSceneTracks& other) {
  // Clones still point at the other object's keys; add() links them anew among themselves.
  for (const eCutSceneKeyType type : other.m_types)
    for (const auto& key : other[type]) add(type, key->Clone());
}

// Doesn't sort: callers add in order of time. The raw links survive growth of the vector, since
// each key has its own allocation.
CutSceneKeyBase& CutSceneTracks::add(eCutSceneKeyType type, std::unique_ptr<CutSceneKeyBase> key) {
  Track& track = m_tracks.at(size_t(type));
  key->_Next = nullptr;
  if (track.empty())
    m_types.push_back(type);
  else
    track.back()->_Next = key.get();
  return *track.emplace_back(std::move(key));
}

void CutSceneTracks::clear(eCutSceneKeyType type) {
  m_tracks.at(size_t(type)).clear();
  // Keeps types() free of empty tracks; a type added again later goes to the end of the order.
  std::erase(m_types, type);
}

}  // namespace client
