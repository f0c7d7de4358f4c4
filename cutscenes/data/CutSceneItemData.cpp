/*
 * Holds what the kinds of cutscene items do with their data: store it, list the resources it
 * needs, and move it to another place. The base reads and writes the time span and the key tracks,
 * and each kind adds its own fields behind them. Several fields are in the file only if an earlier
 * one says so, so the order within each field list is part of the format. Once an item is in its
 * cutscene, the camera links its keys with its clips and a role registers itself. The resource
 * lists all go through one helper, which drops empty ids and repeats.
 */
#include "cutscenes/data/CutSceneItemData.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "cutscenes/CutSceneFactory.h"
#include "cutscenes/CutScenesSingleton.h"
#include "cutscenes/data/CutSceneData.h"
#include "effects/combines/ElementCombineSingleton.h"
#include "effects/records/ElementCombineResource.h"
#include "objects/sound/SoundSingleton.h"
#include "objects/tables/DisplayConfigCsv.h"
#include "objects/tables/ObjectAnimationResidCsv.h"
#include "platform/base/log.h"
#include "resources/ResourceSingleton.h"

namespace client {

using enum eCutSceneKeyType;
using enum eCutSceneVersion;

namespace {

// Ids of 0 or below mean no resource, so callers pass the result of a failed lookup without a
// test. An id already listed keeps its entry.
void need(CutSceneNeeds& resList, int32_t id, bool reliedOn = false) {
  if (id > 0 && !resList.contains(id)) resList.set(id, reliedOn);
}

int32_t modelOf(int32_t displayId) {
  const auto row = DisplayConfigCsv::Table()->GetDisplayCSV(displayId);
  return row ? row->_uResID : 0;
}

bool hasPreview() { return CutScenesSingleton::Inst() && CutScenesSingleton::Inst()->IsInPreviewMode(); }

// Lets the key getters log and answer null in one expression.
const CutSceneKeyBase* noKey(const char* where, eCutSceneKeyType type) {
  LDebug::Error(std::string(where) + " invalie type = ", CutSceneKeyType::TypeToString(type));
  return nullptr;
}

// No key, or a key without a place of its own, gives the origin. The key must be of a position
// track, because the cast isn't checked.
Vec3 placeOf(const CutSceneKeyBase* key) {
  return key ? static_cast<const CutScenePositionKey*>(key)->Place().value_or(Vec3()) : Vec3();
}

}  // namespace

// All items

const CutSceneKeyBase* CutSceneItemBaseData::GetHeadKey(eCutSceneKeyType type) const {
  return ContainKey(type) ? m_tracks[type].front().get() : noKey("CutSceneItemBaseData.GetHeadKey", type);
}
const CutSceneKeyBase* CutSceneItemBaseData::GetEndKey(eCutSceneKeyType type) const {
  return ContainKey(type) ? m_tracks[type].back().get() : noKey("CutSceneItemBaseData.GetEndKey", type);
}

CutSceneKeyBase& CutSceneItemBaseData::AddKey(eCutSceneKeyType type) {
  // The factory gets the item as well as the type, because the class of a key depends on both.
  std::unique_ptr<CutSceneKeyBase> key = CutSceneFactory::CreateKeyData(type, *this);
  if (!key) throw OutOfRanceError("the type of a key");
  return m_tracks.add(type, std::move(key));
}

Vec3 CutSceneItemBaseData::GetInitialPos() const {
  if (!ContainKey(ePosition)) LDebug::Warning("CutSceneItemBaseData.GetInitialPos， 没有添加px位置关键帧！");
  // First answers null without an error for a missing track, so only the warning above is logged.
  // GetEntPos relies on the error of GetEndKey instead.
  return placeOf(First<CutSceneKeyBase>(ePosition));
}
Vec3 CutSceneItemBaseData::GetInitialEuler() const {
  if (const auto* key = First<CutSceneRotateKey>(eRotation)) return key->mEuler;
  LDebug::Warning("CutSceneItemBaseData.GetInitialPos， 没有添加旋px转关键帧！");
  return {};
}
Vec3 CutSceneItemBaseData::GetEntPos() const { return placeOf(GetEndKey(ePosition)); }

// Without a preview even a request to switch on stores false, so none waits for a preview that
// starts later.
void CutSceneItemBaseData::setReSortRequest(bool on) { mReSortRequest = on && hasPreview(); }
void CutSceneItemBaseData::setReAnalyseAnimRequest(bool on) { mReAnalyseAnim = on && hasPreview(); }
void CutSceneItemBaseData::setReAnalyseEquipRequest(bool on) { mReAnalyseEquip = on && hasPreview(); }
bool CutSceneItemBaseData::GetAnalyseRequest(int32_t keyType) {
  // Reading takes the request: the first call answers true, the next one false until an editor
  // asks again.
  if (keyType == eAnim) return std::exchange(mReAnalyseAnim, false);
  return keyType == eEquip && std::exchange(mReAnalyseEquip, false);
}

void CutSceneItemBaseData::Modify(const CutSceneCtrlData& ctrl) {
  // Goes over all stored types, also those that the item doesn't play; what a move means is up to
  // each key.
  for (const eCutSceneKeyType type : KeyTypeList())
    for (const auto& key : m_tracks[type]) key->Modify(ctrl);
}

void CutSceneItemBaseData::fields(CutSceneFields& f) {
  f(m_fBegin, m_fEnd);
  // An item that plays no keys has no track count in its file, so nothing may be read here. Giving
  // such a kind a played type would change its format.
  if (PlayedKeyTypes().empty()) return;
  for (int32_t track = 0, tracks = f.count(KeyTypeList().size()); track < tracks; ++track) {
    eCutSceneKeyType type = f.reading ? ePosition : KeyTypeList()[size_t(track)];
    f.member(type, CutSceneKeyType::ToType);
    if (f.reading) m_tracks.clear(type);  // of two tracks of one type the later counts
    // A track has at least one key in the file: a count of 0 is still followed by one, which must
    // be read to stay in step.
    const int32_t keys = std::max(f.count(m_tracks[type].size()), 1);
    for (int32_t i = 0; i < keys; ++i) {
      CutSceneKeyBase& key = f.reading ? AddKey(type) : *m_tracks[type][size_t(i)];
      // Time and coefficient stand before the fields of the key's own class.
      f(key.mKeyTime, key._inner_coe);
      key.fields(f);
    }
  }
}

// The camera

std::span<const eCutSceneKeyType> CameraCutSceneData::PlayedKeyTypes() const {
  // Static, because the span only points at the array and outlives the call.
  static constexpr eCutSceneKeyType types[] = {ePosition, eRotation, eCamClip};
  return types;
}

void CameraCutSceneData::setFov(float v) {
  if (v <= 0)
    LDebug::Error("CameraCutSceneData.Fov.set 无效的数值 ", v);
  else if (m_bOrthographic)
    LDebug::Warning("CameraCutSceneData.Fov.set 当前摄像机已px被设置为正交投影，不需px要设置Fov，应该设置 OrthSize");
  // A warning about the projection doesn't stop the value. With bits 1, setFov(60) gives 3;
  // setFov(-5) then stores 0 and brings the bits back to 1, so the angle is no longer written.
  m_Fov = std::max(v, 0.f);
  mCamProperty = v > 0 ? mCamProperty | eCameraProperty::ebFOV : mCamProperty & ~eCameraProperty::ebFOV;
}

void CameraCutSceneData::setOrthSize(float v) {
  if (v <= 0)
    LDebug::Error("CameraCutSceneData.OrthSize.set 无效的数值 ", v);
  else if (!m_bOrthographic)
    LDebug::Warning("CameraCutSceneData.Fov.set 当前摄像机不px是正交投影，不需要设置OrthSize，应该设置Fov ");
  // The same rule as for the angle, with bit 4 and the projections swapped.
  m_OrthSize = std::max(v, 0.f);
  mCamProperty = v > 0 ? mCamProperty | eCameraProperty::ebOrthSize : mCamProperty & ~eCameraProperty::ebOrthSize;
}

std::pair<CutSceneKeyBase*, CutSceneKeyBase*> CameraCutSceneData::GetNearByPRKey(const CutSceneCamAnimClipKey& clip,
                                                                                 eCutSceneKeyType type) const {
  CutSceneKeyBase* before = nullptr;
  // Needs the keys in order of time. A key at the clip's own time counts as after it: for keys at
  // 0, 2 and 5, a clip at 2 gets 0 and 2, and a clip at 6 gets 5 and none.
  for (const auto& key : m_tracks[type]) {
    if (!(clip.mKeyTime > key->mKeyTime)) return {before, key.get()};
    before = key.get();
  }
  return {before, nullptr};
}

// A key leads into the first clip that follows it; a clip leads to the first key from its time on, unless another clip
// comes before that.
void CameraCutSceneData::ConstructAnimClipLink() {
  const auto link = [this]<class Key>(eCutSceneKeyType type, const Key* CutSceneCamAnimClipKey::* next) {
    // Old links must go first, since the loop below only fills empty ones.
    for (const auto& key : m_tracks[type]) static_cast<CameraKey<Key>&>(*key)._NextClip = nullptr;
    for (const auto& one : m_tracks[eCamClip]) {
      auto& clip = static_cast<CutSceneCamAnimClipKey&>(*one);
      const auto [before, after] = GetNearByPRKey(clip, type);
      // Clips come in order of time, so the first to claim a key is the nearest. With a key at 0
      // and clips at 1 and 3, the key keeps the clip at 1.
      if (auto* key = static_cast<CameraKey<Key>*>(before); key && !key->_NextClip) key->_NextClip = &clip;
      // For a clip at 1 whose next clip is at 4, a key at 3 is linked and a key at 5 isn't. At
      // equal times the next clip wins.
      const bool comesFirst = after && (!clip._Next || clip._Next->mKeyTime > after->mKeyTime);
      clip.*next = comesFirst ? static_cast<const Key*>(after) : nullptr;
    }
  };
  link(ePosition, &CutSceneCamAnimClipKey::nextPos);
  link(eRotation, &CutSceneCamAnimClipKey::nextRot);
}

void CameraCutSceneData::GetResList(CutSceneNeeds& resList) const {
  // Clips are marked as needed before the cut can begin.
  for (auto* clip = First<CutSceneCamAnimClipKey>(eCamClip); clip; clip = NextOf(*clip))
    need(resList, clip->mAnimationID, true);
}

void CameraCutSceneData::Modify(const CutSceneCtrlData& ctrl) {
  CutSceneItemBaseData::Modify(ctrl);
  mCtrlData = ctrl;
}

void CameraCutSceneData::fields(CutSceneFields& f) {
  // Files before version 2 have a string and a number here. Writing such a version puts empty ones
  // in their place.
  if (!f.since(eCutVer2_CamAnimClip)) f.skip<std::string>(), f.skip<int32_t>();
  CutSceneItemBaseData::fields(f);
  // The bits are an int in memory but two bytes in the file; the highest, 64, fits. They come
  // first because they tell which settings follow: 10 is 2 + 8, so only the angle and the far
  // plane are there and the others keep their values.
  auto bits = int16_t(mCamProperty);
  f(bits);
  mCamProperty = bits;
  if (HasProperty(eCameraProperty::ebOrthographic)) f(m_bOrthographic);
  if (HasProperty(eCameraProperty::ebOrthSize)) f(m_OrthSize);
  if (HasProperty(eCameraProperty::ebFOV)) f(m_Fov);
  if (HasProperty(eCameraProperty::eFarClip)) f(m_FarClip);
  if (HasProperty(eCameraProperty::eNearClip)) f(m_NearClip);
  if (HasProperty(eCameraProperty::eColor)) f(m_Color);
}

// Roles

std::span<const eCutSceneKeyType> ObjectCutSceneData::PlayedKeyTypes() const {
  static constexpr eCutSceneKeyType types[] = {eAnim, ePosition, eRotation, eScale, eEquip};
  return types;
}

bool ObjectCutSceneData::IsDynBindMultiPlayer() const { return mCutSceneData->IsDynBindMultiPlayer(mRoleEditId); }

void ObjectCutSceneData::GetResList(CutSceneNeeds& resList) const {
  const int32_t model = mDisplayId >= 1 ? modelOf(mDisplayId) : 0;
  // Without a model the role's animations and equipment aren't listed either.
  if (model < 1) return;
  need(resList, model);

  const auto table = ObjectAnimationResidCsv::Table();
  // In develop mode no clips are looked up, so only the model, houses and equipment are listed.
  const OBJECTANIMTION* clips = GlobalConfig::UseDevelop() ? nullptr : table->GetObjectAnimResIDCSV(model);
  for (auto* key = First<CutSceneAnimKey>(eAnim); key; key = NextOf(*key)) {
    if (clips && key->mAnim > 0) need(resList, clips->ResIdOf(key->mAnim));
    // This id is a display's, so it goes through the display table to its model.
    if (key->mHouseID != 0) need(resList, modelOf(key->mHouseID));
  }
  for (auto* key = First<CutSceneEquipKey>(eEquip); key; key = NextOf(*key))
    for (const CutSceneEquipKeyData& entry : key->mEquipKeyDatas) {
      // For these two types the id is a resource itself; for a display it must first be turned
      // into its model. Detaching needs nothing.
      if (entry.mType == eCutSceneEquipType::eAttachRes || entry.mType == eCutSceneEquipType::eChangePart)
        need(resList, entry.mID);
      if (entry.mType == eCutSceneEquipType::eAttachDisplay) need(resList, modelOf(entry.mID));
    }
}

void ObjectCutSceneData::fields(CutSceneFields& f) {
  CutSceneItemBaseData::fields(f);
  f(mRoleEditId, mDisplayId, mDisplayName);
  if (f.since(eCutVer9_ClonseUse)) f(m_useClone);
  // Only logged: the item stays, but OnAdded won't register it as a role.
  if (mRoleEditId == 0) LDebug::Error("ObjectCutSceneData：：Load Error， 未设置 mCutSceneRoleId");
}

void ObjectCutSceneData::OnAdded() {
  if (mRoleEditId != 0) mCutSceneData->RoleManager().AddRole(*this);
}

// Effects

void ElementCutSceneData::setRole(int32_t& role, int32_t id) {
  if (id != 0) mCutSceneData->RoleManager().CheckRoleEditID(id);
  // The flag rises when the old id was 0: 0 to 7 raises it, 7 to 9 doesn't. It stays up once
  // raised.
  mIsRoleChange |= std::exchange(role, id) == 0;
}

void ElementCutSceneData::GetResList(CutSceneNeeds& resList) const {
  ElementCombineSingleton* effects = ElementCombineSingleton::Inst();
  if (const ElementCombineResource* all = effects ? effects->GetElementCombineResource() : nullptr)
    for (const int32_t id : all->GetElementRefResID(mElementCombineID)) need(resList, id);
}

void ElementCutSceneData::Modify(const CutSceneCtrlData& ctrl) {
  // An end that is bound to a role has no place of its own to move.
  if (mSrcRoleID == 0) ctrl.ModifyPos(mSrcPos);
  if (mDestRoleID == 0) ctrl.ModifyPos(mDestPos);
}

void ElementCutSceneData::fields(CutSceneFields& f) {
  CutSceneItemBaseData::fields(f);
  // The role ids must come before the places, since a place is in the file only where its role is
  // 0.
  f(mElementCombineID, mElementName, mSrcRoleID, mDestRoleID);
  if (mSrcRoleID == 0) f(mSrcPos);
  if (mDestRoleID == 0) f(mDestPos);
}

// Views

std::span<const eCutSceneKeyType> UICutSceneData::PlayedKeyTypes() const {
  static constexpr eCutSceneKeyType types[] = {ePosition, eRotation, eScale, eColor, eUIText1, eUIText2};
  return types;
}

void UICutSceneData::GetResList(CutSceneNeeds& resList) const { need(resList, mUIResID); }

void UICutSceneData::fields(CutSceneFields& f) {
  CutSceneItemBaseData::fields(f);
  f(mUIResID, mUIName);
  if (f.since(eCutVer4_UIUserDefID)) f(mUserDefID);
  // Both complaints leave the item as it is, and they are made on saving too.
  if (mUIName.empty()) LDebug::Error("UICutSceneData.Load  mUIName 为空！");
  if (mUIResID == 0) LDebug::Error("UICutSceneData.Load  mUIResID=0 , UIName = ", mUIName);
}

// Weather, sounds and shakes

void EnvCutSceneData::fields(CutSceneFields& f) {
  CutSceneItemBaseData::fields(f);
  int32_t weather = mWeatherType;
  f(weather);
  mWeatherType = WeatherType::IntToType(weather);
}

void SoundCutSceneData::GetResList(CutSceneNeeds& resList) const {
  if (_mSoundName.empty()) return;
  const int32_t bank = SoundSingleton::Inst()->GetBankResIdByName(_mSoundName);
  // A sound whose bank can't be found is left out and noted in the log, so the cut isn't held up
  // by it.
  if (bank >= 1 && ResourceSingleton::Inst()->HasResource(bank))
    need(resList, bank, true);
  else
    logInfo("获取声音资源的ID异常，请检查 ： " + _mSoundName);
}

void SoundCutSceneData::fields(CutSceneFields& f) {
  CutSceneItemBaseData::fields(f);
  f(_mSoundName, _mSoundVolume, mb2D);
  // The order matters, as the next test needs both mb2D and _mbLoop. A looped 2D sound has both
  // fade times, a 2D sound played once only the fade-in, and a 3D sound only the fade-out.
  if (mb2D) f(_mbLoop, _mFadeInTime);
  if (!bForcePlayOnceIgnoreEndTime()) f(_mFadeOutTime);
}

void ShakeCutSceneData::setUpdateScaleFactor(float v) {
  if (v < 0.1f) LDebug::Warning("ShakeCutSceneData.updateScaleFactor.set 最小取值 0.1f.");
  // 0.05 is raised to 0.1, so time never stands still or runs backwards.
  mfElementUpdateScaleFactor = std::max(v, 0.1f);
}

void ShakeCutSceneData::fields(CutSceneFields& f) {
  CutSceneItemBaseData::fields(f);
  CameraShakeData& s = mShakeData;
  // Only the speeds and decays are in the file. The update factor isn't, so a loaded shake starts
  // with 1.
  f(s._fXSpeed, s._fYSpeed, s._fZSpeed, s._fXDecay, s._fYDecay, s._fZDecay);
}

}  // namespace client
