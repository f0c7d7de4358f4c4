// The keys of a cutscene's items: what holds from a time on. Times are seconds since the cut began, angles degrees.
// cutscenes/keys has what plays them.
#pragma once

#include <array>
#include <memory>
#include <optional>

#include "cutscenes/data/CutSceneCtrlData.h"
#include "cutscenes/data/CutSceneFields.h"
#include "objects/engine/ObjectEnums.h"

namespace client {

// For the setters that only the editor of cuts has: in the client they change nothing and log this.
void EditorOnly(const char* complaint);

struct CutSceneKeyBase {
  using Family = CutSceneKeyBase;
  virtual ~CutSceneKeyBase() = default;

  float mKeyTime = 0;
  float _inner_coe = 0;                    // the share of the way to the next key that passes in a second
  const CutSceneKeyBase* _Next = nullptr;  // of the same track, and so of the same class
  void setKeyTime(float) const { EditorOnly("CutSceneKeyBase.KeyTime.set Should NOT Use!"); }

  virtual bool HasNext() const { return _Next != nullptr; }
  virtual float GetInterpolateCoe(float fTime) const { return (fTime - mKeyTime) * _inner_coe; }
  virtual void Modify(const CutSceneCtrlData& ctrl) {}

  // Those behind the two above.
  virtual void fields(CutSceneFields& f) = 0;
  // Its links are still those of this one.
  virtual std::unique_ptr<CutSceneKeyBase> Clone() const = 0;
};

template <class Key>
const Key* NextOf(const Key& key) {
  return static_cast<const Key*>(key._Next);
}

// A rest on the way to the next position.
struct CutSceneStopNode {
  float mStopBeginTime = 0, mStopDuration = 0;
  float EndTime() const { return mStopBeginTime + mStopDuration; }
  void setBeginTime(float) const { EditorOnly("CutSceneStopNode.StopBeginTime.set 只有在编辑器可以调用！"); }
  void setDuration(float) const { EditorOnly("CutSceneStopNode.Duration.set 只有在编辑器可以调用！"); }
};

struct CutScenePositionKey : ClonedAs<CutScenePositionKey, CutSceneKeyBase> {
  static constexpr size_t MaxPoint = 3;
  std::vector<Vec3> mData;  // its place, and up to two control points of a Bezier curve to the next key
  eCutSceneTransitionMode mTransitionType{};
  std::vector<CutSceneStopNode> mStopList;
  float mTotalStopTime = 0;

  // A damaged key has none.
  std::optional<Vec3> Place() const { return mData.empty() ? std::nullopt : std::optional(mData[0]); }
  // None, with an error, for one that it hasn't.
  const CutSceneStopNode* GetStopNodeByIndex(int32_t i) const;

  // 0 with stops: whoever plays it takes these into account.
  float GetInterpolateCoe(float fTime) const override;
  void Modify(const CutSceneCtrlData& ctrl) override;
  void fields(CutSceneFields& f) override;
};

struct CutSceneRotateKey : ClonedAs<CutSceneRotateKey, CutSceneKeyBase> {
  eCutSceneDirectionType mDirType{};
  Vec3 mEuler;
  int32_t mLookRoleID = 0;
  Vec3 mLookRoleOffset;  // from the role's feet
  eCutSceneTransitionMode mTransitionType{};
  void setLookRoleID(int32_t) const { EditorOnly("CutSceneRotateKey.LookRoleID.set 只有编辑器中可以调用！"); }

  void Modify(const CutSceneCtrlData& ctrl) override;
  void fields(CutSceneFields& f) override;
};

struct CutSceneScaleKey final : ClonedAs<CutSceneScaleKey, CutSceneKeyBase> {
  Vec3 mScale{1, 1, 1};
  eCutSceneTransitionMode mTransitionType{};
  void fields(CutSceneFields& f) override;
};

struct CutSceneColorKey final : ClonedAs<CutSceneColorKey, CutSceneKeyBase> {
  Color mData = Color::white();
  void fields(CutSceneFields& f) override { f(mData); }
};

struct CutSceneAnimKey final : ClonedAs<CutSceneAnimKey, CutSceneKeyBase> {
  int32_t mAnim = 0;
  float mCrossTime = 0;
  int32_t mHouseID = 0, mHouseAnim = 0;  // the mount's display, and its animation
  std::string mAnimName, mHouseName, mHouseAnimName;
  float mPlayLength = 0;  // a rider gets off after that long; 0: he doesn't
  void fields(CutSceneFields& f) override;
};

struct CutSceneEquipKeyData {
  eCutSceneEquipType mType{};
  eBoneName mBoneName = eBoneName::eWeapon_l;
  int32_t mID = 0;  // a resource, or a display
  std::string mName;
  void setType(eCutSceneEquipType) const { EditorOnly("CutSceneEquipKeyData.Type.set 只有编辑器需要使用！"); }
  void setName(const std::string&) const { EditorOnly("CutSceneEquipKey.Name.set 只能在编辑器中使用！"); }
  void setID(int32_t) const { EditorOnly("CutSceneEquipKey.ID.set 只能在编辑器中使用！"); }
};

struct CutSceneEquipKey final : ClonedAs<CutSceneEquipKey, CutSceneKeyBase> {
  std::vector<CutSceneEquipKeyData> mEquipKeyDatas;
  void fields(CutSceneFields& f) override;
};

// Hands the camera to an animation clip.
struct CutSceneCamAnimClipKey final : ClonedAs<CutSceneCamAnimClipKey, CutSceneKeyBase> {
  std::string mAnimClipDataPath, mAnimationName;
  int32_t mAnimationID = 0;  // its resource
  float mAnimClipTimeLen = 0;
  Vec3 mBeginPos, mEndPos, mBeginAngle, mEndAngle;  // the camera in its first and last frame
  bool mbUseCtrlData = false;                       // the clip is moved and turned by these two
  Vec3 mOffset;
  float mYRotAngle = 0;
  void setbUseCtrlData(bool) const { EditorOnly("CutSceneCamAnimClipKey.bUseCtrlData.set 只有编辑器可以调用！"); }
  void setOffset(Vec3) const { EditorOnly("CutSceneCamAnimClipKey.Offset.set 只有编辑器可以调用！"); }
  void setYRotAngle(float) const { EditorOnly("CutSceneCamAnimClipKey.YRotAngle.set 只有编辑器可以调用！"); }

  // After its end: how and how fast the camera gets to the next keys, or else to the next clip.
  eCutSceneTransitionMode mPosOutType{}, mRotOutType{};
  float _inner_coe_pos = 0, _inner_coe_rot = 0;
  const CutScenePositionKey* nextPos = nullptr;
  const CutSceneRotateKey* nextRot = nullptr;

  float ClipTimeEnd() const { return mKeyTime + mAnimClipTimeLen; }
  bool HasNext() const override { return _Next || nextPos || nextRot; }
  float GetInterpolateCoe(float) const override { return 0; }
  void Modify(const CutSceneCtrlData& ctrl) override;
  void fields(CutSceneFields& f) override;
};

// A key of the camera, which may lead into a clip and not to the next key.
template <class Key>
struct CameraKey final : ClonedAs<CameraKey<Key>, Key> {
  const CutSceneCamAnimClipKey* _NextClip = nullptr;
  bool HasNext() const override { return _NextClip || this->_Next; }
};
using CutSceneCamPosKey = CameraKey<CutScenePositionKey>;
using CutSceneCamRotKey = CameraKey<CutSceneRotateKey>;

struct CutSceneTypewriterInfo {
  float mCharsPerSecond = 0, mFadeInTime = 0, mDelayOnPeriod = 0, mDelayOnComma = 0, mDelayOnNewLine = 0;
  void setCharsPerSecond(float) const { EditorOnly("CutSceneTypewriterInfo.CharsPerSecond.set 编辑器才可以用！"); }
  void setFadeInTime(float) const { EditorOnly("CutSceneTypewriterInfo.FadeInTime.set 编辑器才可以用！"); }
  void setDelayOnPeriod(float) const { EditorOnly("CutSceneTypewriterInfo.DelayOnPeriod.set 编辑器才可以用！"); }
  void setDelayOnComma(float) const { EditorOnly("CutSceneTypewriterInfo.DelayOnComma.set 编辑器才可以用！"); }
  void setDelayOnNewLine(float) const { EditorOnly("CutSceneTypewriterInfo.DelayOnNewLine.set 编辑器才可以用！"); }
};

// Only stored: scripts write the texts of story views.
struct CutSceneUITextKey final : ClonedAs<CutSceneUITextKey, CutSceneKeyBase> {
  std::string mText;
  bool mbAdd = false;
  std::optional<CutSceneTypewriterInfo> mTypeWriterInfo;
  void setText(const std::string&) const { EditorOnly("CutSceneUITextKey.Text.set 编辑器下才可以用。"); }
  void setAddMode(bool) const { EditorOnly("CutSceneUITextKey.AddMode.set 编辑器下才可以使用！"); }
  void setIsUseTypewriter(bool) const { EditorOnly("CutSceneUITextKey.IsUseTypewriter.set 编辑器下才可以使用！"); }
  void fields(CutSceneFields& f) override;
};

// The keys of one item: a chain for each type, in the order of their times.
class CutSceneTracks {
 public:
  using Track = std::vector<std::unique_ptr<CutSceneKeyBase>>;

  CutSceneTracks() = default;
  CutSceneTracks(const CutSceneTracks& other);

  // Those that have keys, in the order in which they are played.
  const std::vector<eCutSceneKeyType>& types() const { return m_types; }
  const Track& operator[](eCutSceneKeyType type) const { return m_tracks.at(size_t(type)); }
  // Behind the others of its type.
  CutSceneKeyBase& add(eCutSceneKeyType type, std::unique_ptr<CutSceneKeyBase> key);
  void clear(eCutSceneKeyType type);

 private:
  std::vector<eCutSceneKeyType> m_types;
  std::array<Track, eCutSceneKeyType::eMax> m_tracks;
};

}  // namespace client
