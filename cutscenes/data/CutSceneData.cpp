/*
 * Reads, writes, copies and moves a cutscene. Loading and saving run through the same three field
 * lists, so file order is kept in one place: settings, then items, then players' roles. AddItem is
 * the one door for items, whether read or cloned: it sets the owner and calls OnAdded, through
 * which roles reach the role manager. Binding a player checks the role there, so the items must be
 * in first.
 */
#include "cutscenes/data/CutSceneData.h"

#include "core/LDebug.h"
#include "cutscenes/CutSceneFactory.h"
#include "platform/base/number.h"

namespace client {

using enum eCutSceneVersion;

std::unique_ptr<CutSceneData> CutSceneData::Clone() const {
  auto copy = std::make_unique<CutSceneData>();
  static_cast<CutSceneSettings&>(*copy) = *this;
  // Cloning through AddItem gives each copy its new owner and fills the copy's role manager, which
  // isn't copied itself.
  for (const auto& item : mCutSceneItemDatas) copy->AddItem(item->Clone());
  copy->mIdxDynBindAsMVP = mIdxDynBindAsMVP;
  return copy;
}

// The file

bool CutSceneData::Load(KerrowStream& stream) {
  // An object may be loaded again, so items, roles and bindings of an earlier load go first.
  mCutSceneItemDatas.clear();
  mRoleManager.Clear();
  mIdxDynBindAsMVP.clear();
  mVersion = stream.ReadShort();
  if (mVersion >= eCutVerMax) {
    LDebug::Error("CutSceneData.Load 使用老版本的剧情代码（version=" + toText(eCutVerMax - 1) +
                  "），读取新版本的剧情文件 ver = " + toText(int32_t(mVersion)) + "\n出现该错误说明代码版本太老！");
    return false;
  }
  CutSceneFields f(stream, true, mVersion);
  settingFields(f);
  // A NaN or an infinite length is refused before the items are read.
  if (!std::isfinite(mTotalTime)) throw BadData("the cutscene has no length");
  itemFields(f);
  playerFields(f);
  return true;
}

void CutSceneData::Save(KerrowStream& stream) {
  // The version leads, as Load needs it to choose the fields. A cutscene loaded as version 5 is
  // saved as version 5, without the fields that came later.
  stream.WriteShort(mVersion);
  CutSceneFields f(stream, false, mVersion);
  settingFields(f);
  itemFields(f);
  playerFields(f);
}

void CutSceneData::settingFields(CutSceneFields& f) {
  f(mbTrueWorld, mbCutSceneSoundOnly, mbNeedGameUI);
  if (f.since(eCutVer7_FogConfig)) f(mbFog);
  if (f.since(eCutVer8_OnlyCutScene)) f(mOnlyCutScene);
  if (f.since(eCutVer12_TerrainAreaEffect)) f(mbUseTerrainAreaEffect);
  f(mTotalTime, mbHaveUIItem);
  if (f.since(eCutVer1_ScreenID)) f(mSceneID);

  bool hasCtrl = mInnerCtrlData.has_value();
  f(mbUseInnerCtrlData, hasCtrl);
  // When reading, this drops a placement left from an earlier load; when writing, there is none.
  if (!hasCtrl) return mInnerCtrlData.reset();
  CutSceneCtrlData& ctrl = f.reading ? mInnerCtrlData.emplace() : *mInnerCtrlData;
  f(ctrl.mCutScenePivot, ctrl.mOffset, ctrl.mYRotAngle);
}

void CutSceneData::itemFields(CutSceneFields& f) {
  for (int32_t i = 0, count = f.count(mCutSceneItemDatas.size()); i < count; ++i) {
    eCutSceneItemsType type = f.reading ? eCutSceneItemsType::eCSI_NONE : mCutSceneItemDatas[size_t(i)]->ItemType();
    f.member(type, CutSceneItemsType::IntToType);
    if (!f.reading) {
      mCutSceneItemDatas[size_t(i)]->fields(f);
      continue;
    }
    std::unique_ptr<CutSceneItemBaseData> item = CutSceneFactory::CreateItemData(type);
    if (!item) throw BadData("the cutscene has an item of an unknown type");  // which has no length to skip
    item->fields(f);
    // Only after its fields: OnAdded looks at the role ID and the keys just read.
    AddItem(std::move(item));
  }
}

// For each player his role, or 0.
void CutSceneData::playerFields(CutSceneFields& f) {
  // Three slots from version 11 on, one for versions 3 to 10, none before.
  const int32_t players = f.since(eCutVer11_DynBindMVP3) ? cMultiPlayerCount : f.since(eCutVer3_DynBindMVP) ? 1 : 0;
  for (int32_t player = 0; player < players; ++player) {
    int32_t role = 0;
    // The map goes from role to player, the file from player to role. With {7: 0, 9: 2} the slots
    // are 7, 0, 9.
    for (const auto& [itsRole, its] : mIdxDynBindAsMVP)
      if (its == player) role = itsRole;
    f(role);
    if (f.reading && role > 0) BindCutRoleEditID_PlayerIdx(role, player);
  }
}

// Its items

void CutSceneData::AddItem(std::unique_ptr<CutSceneItemBaseData> item) {
  item->mCutSceneData = this;
  mCutSceneItemDatas.emplace_back(std::move(item))->OnAdded();
}

CutSceneNeeds CutSceneData::GetResList() const {
  CutSceneNeeds resList;
  for (const auto& item : mCutSceneItemDatas) item->GetResList(resList);
  return resList;
}

std::vector<std::string> CutSceneData::GetAllCutSceneSounds() const {
  std::vector<std::string> names;
  for (const auto& item : mCutSceneItemDatas)
    if (const auto* sound = dynamic_cast<const SoundCutSceneData*>(item.get())) names.push_back(sound->_mSoundName);
  return names;
}

void CutSceneData::Modify(const CutSceneCtrlData& ctrl) {
  for (const auto& item : mCutSceneItemDatas) item->Modify(ctrl);
}

// Players

bool CutSceneData::isRole(int32_t roleEditID) const {
  const bool known = mRoleManager.CheckRoleEditID(roleEditID);
  if (!known) LDebug::Error("无效的RoleEditID ", roleEditID);
  return known;
}

void CutSceneData::BindCutRoleEditID_PlayerIdx(int32_t roleEditID, int32_t playerIdx) {
  if (playerIdx < 0 || playerIdx >= cMultiPlayerCount)
    return LDebug::Error("multiPlayer Idx Out of Range! ", playerIdx);
  if (isRole(roleEditID)) mIdxDynBindAsMVP[roleEditID] = playerIdx;
}

int32_t CutSceneData::GetPlayerIdxByRoleEditID(int32_t roleEditID) const {
  // The test for no bindings comes first, so that a cutscene without players logs no error here.
  if (mIdxDynBindAsMVP.empty() || !isRole(roleEditID)) return -1;
  return IsDynBindMultiPlayer(roleEditID) ? mIdxDynBindAsMVP.at(roleEditID) : -1;
}

}  // namespace client
