// The items of a cutscene as its file has them: each is a stretch of time, and what is there meanwhile. The camera,
// roles and views also have keys. cutscenes/items has what plays them.
#pragma once

#include <span>

#include "core/records/CameraShakeData.h"
#include "cutscenes/data/CutSceneKeys.h"
#include "platform/base/ordered_map.h"
#include "scene/maps/SceneEnums.h"

namespace client {

class CutSceneData;

// The resources of a cut; true for those without which it can't begin.
using CutSceneNeeds = OrderedMap<int32_t, bool>;

class CutSceneItemBaseData {
 public:
  using Family = CutSceneItemBaseData;
  virtual ~CutSceneItemBaseData() = default;

  CutSceneData* mCutSceneData = nullptr;  // whose it is
  float m_fBegin = 0, m_fEnd = 0;
  void setBeginTime(float) const { EditorOnly("CutSceneItemBaseData.BeginTime.set 编辑器模式下才能调用！"); }
  void setEndTime(float) const { EditorOnly("CutSceneItemBaseData.EndTime.set 编辑器模式下才能调用！"); }
  virtual eCutSceneItemsType ItemType() const = 0;

  // --- Keys

  // The types of keys that it plays; keys of other types are only stored.
  virtual std::span<const eCutSceneKeyType> PlayedKeyTypes() const { return {}; }
  const std::vector<eCutSceneKeyType>& KeyTypeList() const { return m_tracks.types(); }
  bool ContainKey(eCutSceneKeyType type) const { return !m_tracks[type].empty(); }
  // None, with an error, when it has no such keys.
  const CutSceneKeyBase* GetHeadKey(eCutSceneKeyType type) const;
  const CutSceneKeyBase* GetEndKey(eCutSceneKeyType type) const;
  // The first of a chain, or none.
  template <class Key>
  const Key* First(eCutSceneKeyType type) const {
    return ContainKey(type) ? static_cast<const Key*>(GetHeadKey(type)) : nullptr;
  }
  // A new one of the class that this type has here.
  CutSceneKeyBase& AddKey(eCutSceneKeyType type);

  // By its first and last keys.
  Vec3 GetInitialPos() const;
  Vec3 GetInitialEuler() const;
  Vec3 GetEntPos() const;

  // --- What an editor has changed, for its preview. Without a preview nothing is kept.

  std::array<bool, eCutSceneKeyType::eMax> keyChange{};  // by eCutScenePreviewKeyType
  bool ReSortRequest() const { return mReSortRequest; }
  void setReSortRequest(bool on);
  void setReAnalyseAnimRequest(bool on);
  void setReAnalyseEquipRequest(bool on);
  // Takes the request for the keys of animations or of equipment.
  bool GetAnalyseRequest(int32_t keyType);
  void SetAnalyseRequestFalse() { mReAnalyseAnim = mReAnalyseEquip = false; }

  // --- For its cut

  virtual void GetResList(CutSceneNeeds& resList) const {}
  virtual void Modify(const CutSceneCtrlData& ctrl);
  virtual void fields(CutSceneFields& f);
  virtual std::unique_ptr<CutSceneItemBaseData> Clone() const = 0;
  // It was read or copied, and is its cut's now.
  virtual void OnAdded() {}

 protected:
  CutSceneTracks m_tracks;

 private:
  bool mReSortRequest = false, mReAnalyseAnim = false, mReAnalyseEquip = false;
};

template <class Self, eCutSceneItemsType Type>
struct CutSceneItemDataOf : ClonedAs<Self, CutSceneItemBaseData> {
  eCutSceneItemsType ItemType() const override { return Type; }
};

class CameraCutSceneData final : public CutSceneItemDataOf<CameraCutSceneData, eCutSceneItemsType::eCSI_Camera> {
 public:
  // Only those count that have their bit here.
  int32_t mCamProperty = 0;
  bool m_bOrthographic = false;
  float m_Fov = 35, m_OrthSize = 5, m_FarClip = 27, m_NearClip = 0.3f;
  Color m_Color = Color::black();
  std::optional<CutSceneCtrlData> mCtrlData;  // by which it was moved, for its clips

  bool HasProperty(eCameraProperty prop) const { return (mCamProperty & prop) != 0; }
  // With their bits. An angle or a size that isn't above 0 is logged and takes the setting away.
  void setbOrthographic(bool on) { m_bOrthographic = on, mCamProperty |= eCameraProperty::ebOrthographic; }
  void setFarClip(float v) { m_FarClip = v, mCamProperty |= eCameraProperty::eFarClip; }
  void setNearClip(float v) { m_NearClip = v, mCamProperty |= eCameraProperty::eNearClip; }
  void setColor(const Color& v) { m_Color = v, mCamProperty |= eCameraProperty::eColor; }
  void setFov(float v);
  void setOrthSize(float v);

  // Of that type: the last key before the clip and the first one from its time on. Each may be none.
  std::pair<CutSceneKeyBase*, CutSceneKeyBase*> GetNearByPRKey(const CutSceneCamAnimClipKey& clip,
                                                               eCutSceneKeyType type) const;

  std::span<const eCutSceneKeyType> PlayedKeyTypes() const override;
  void GetResList(CutSceneNeeds& resList) const override;
  void Modify(const CutSceneCtrlData& ctrl) override;
  void fields(CutSceneFields& f) override;
  void OnAdded() override { ConstructAnimClipLink(); }

 private:
  void ConstructAnimClipLink();
};

// A role, and the display that plays it unless a player does.
struct ObjectCutSceneData final : CutSceneItemDataOf<ObjectCutSceneData, eCutSceneItemsType::eCSI_Object> {
  int32_t mRoleEditId = 0, mDisplayId = 0;
  std::string mDisplayName;
  bool m_useClone = true;  // a player's role is played by a copy of him

  bool IsDynBindMultiPlayer() const;

  std::span<const eCutSceneKeyType> PlayedKeyTypes() const override;
  void GetResList(CutSceneNeeds& resList) const override;
  void fields(CutSceneFields& f) override;
  void OnAdded() override;
};

// An effect combine between two roles; for role 0, the place.
struct ElementCutSceneData final : CutSceneItemDataOf<ElementCutSceneData, eCutSceneItemsType::eCSI_Element> {
  int32_t mElementCombineID = 0;
  std::string mElementName;
  int32_t mSrcRoleID = 0, mDestRoleID = 0;
  Vec3 mSrcPos, mDestPos;

  // For editors: they warn of a role that the cut hasn't, and note when a place becomes a role.
  void setSrcRoleID(int32_t id) { setRole(mSrcRoleID, id); }
  void setDestRoleID(int32_t id) { setRole(mDestRoleID, id); }
  bool mIsRoleChange = false;

  void GetResList(CutSceneNeeds& resList) const override;
  void Modify(const CutSceneCtrlData& ctrl) override;
  void fields(CutSceneFields& f) override;

 private:
  void setRole(int32_t& role, int32_t id);
};

struct UICutSceneData final : CutSceneItemDataOf<UICutSceneData, eCutSceneItemsType::eCSI_UI> {
  int32_t mUIResID = 0;
  std::string mUIName;
  int32_t mUserDefID = 0;  // by which scripts know it
  void setUIName(const std::string&) const { EditorOnly("UICutSceneData.UIName.set Should Not Happen！"); }
  void setUserDefID(int32_t) const { EditorOnly("UICutSceneData.UserDefID.set Should Not Happen！"); }
  void setGoLabel1(const std::string&) const { EditorOnly("UICutSceneData.PathLabel1.set 编辑器才能调用！"); }
  void setGoLabel2(const std::string& path) const { setGoLabel1(path); }

  std::span<const eCutSceneKeyType> PlayedKeyTypes() const override;
  void GetResList(CutSceneNeeds& resList) const override;
  void Modify(const CutSceneCtrlData&) override {}  // it is on the screen
  void fields(CutSceneFields& f) override;
};

// Only stored.
struct EnvCutSceneData final : CutSceneItemDataOf<EnvCutSceneData, eCutSceneItemsType::eCSI_Env> {
  eWeatherType mWeatherType{};
  void fields(CutSceneFields& f) override;
};

struct SoundCutSceneData final : CutSceneItemDataOf<SoundCutSceneData, eCutSceneItemsType::eCSI_Sound> {
  std::string _mSoundName;
  float _mSoundVolume = 0.3f;
  bool mb2D = true, _mbLoop = false;
  float _mFadeInTime = 0, _mFadeOutTime = 0;
  void setSoundName(const std::string&) const {
    EditorOnly("SoundCutSceneData.SoundName.set 只有编辑器才可以调用这个函数！");
  }
  void setSoundVolume(float) const { EditorOnly("SoundCutSceneData.SoundVolume.set 只有编辑器才可以调用这个函数!"); }
  void setbLoop(bool) const { EditorOnly("SoundCutSceneData.SoundVolume.set 只有编辑器才可以调用这个函数!"); }
  void setFadeInTime(float) const { EditorOnly("SoundCutSceneData.FadeInTime.set 只有编辑器才可以调用这个函数!"); }
  void setFadeOutTime(float) const { EditorOnly("SoundCutSceneData._mFadeOutTime.set 只有编辑器才可以调用这个函数!"); }

  // It plays to its own end, whenever the item ends.
  bool bForcePlayOnceIgnoreEndTime() const { return mb2D && !_mbLoop; }

  void GetResList(CutSceneNeeds& resList) const override;
  void fields(CutSceneFields& f) override;
};

struct ShakeCutSceneData final : CutSceneItemDataOf<ShakeCutSceneData, eCutSceneItemsType::eCSI_Shake> {
  CameraShakeData mShakeData{._bIsShakeFocus = true};
  float mfElementUpdateScaleFactor = 1;  // how fast its time runs

  void setUpdateScaleFactor(float v);  // 0.1 at least
  void fields(CutSceneFields& f) override;
};

}  // namespace client
