// CutSceneData: a cutscene as its file has it: some switches, its items, and which of its roles players play.
//
//   CutSceneData data;
//   data.Load(stream);                            // throws for a damaged file
//   const auto moved = data.Clone();
//   moved->Modify({.mOffset = {10, 0, 20}, .mYRotAngle = 90});
#pragma once

#include <map>

#include "core/config/Enumerations.h"
#include "cutscenes/data/CutSceneItemData.h"
#include "cutscenes/data/CutSceneRoleManager.h"

namespace client {

struct CutSceneSettings {
  int16_t mVersion = eCutSceneVersion::eCutVerMax - 1;
  bool mbTrueWorld = false;          // it plays among all that is there; else only the map is seen beside its own
  bool mOnlyCutScene = false;        // not even the map
  bool mbCutSceneSoundOnly = false;  // all other sounds are muted
  bool mbNeedGameUI = false;         // else only its own views are seen
  bool mbFog = true, mbUseTerrainAreaEffect = false;
  bool mbHaveUIItem = false;
  float mTotalTime = 0;
  int32_t mSceneID = 0;
  // Where it plays unless the caller says so.
  bool mbUseInnerCtrlData = false;
  std::optional<CutSceneCtrlData> mInnerCtrlData;

  // The part that an editor plays in a loop; not in the file. A start behind the end, or an end behind the whole, is
  // ignored.
  static constexpr float INV = 0.033333335f;  // seconds a frame
  float mbCutSceneBorderStartFrame = 0, mbCutSceneBorderEndFrame = 0;
  float CutSceneStartTime() const { return mbCutSceneBorderStartFrame * INV; }
  float CutSceneEndTime() const { return mbCutSceneBorderEndFrame * INV; }
  void setCutSceneStartFrame(float frame) {
    if (frame * INV <= CutSceneEndTime()) mbCutSceneBorderStartFrame = frame;
  }
  void setCutSceneEndFrame(float frame) {
    if (frame * INV <= mTotalTime) mbCutSceneBorderEndFrame = frame;
  }

  eWorldType WorldType() const { return mbTrueWorld ? eWorldType::eTrueWorld : eWorldType::eCutSceneWorld; }
};

class CutSceneData : public CutSceneSettings {
 public:
  static constexpr int32_t cMultiPlayerCount = 3;

  CutSceneData() = default;
  CutSceneData(const CutSceneData&) = delete;
  std::unique_ptr<CutSceneData> Clone() const;

  // False, with an error, for a version that is too new: it stays empty.
  bool Load(KerrowStream& stream);
  // In the form of its version.
  void Save(KerrowStream& stream);

  const std::vector<std::unique_ptr<CutSceneItemBaseData>>& Items() const { return mCutSceneItemDatas; }
  void AddItem(std::unique_ptr<CutSceneItemBaseData> item);
  CutSceneRoleManager& RoleManager() { return mRoleManager; }
  CutSceneNeeds GetResList() const;
  std::vector<std::string> GetAllCutSceneSounds() const;
  // Moves all that is in the world. For a clone: the resource's record serves every play.
  void Modify(const CutSceneCtrlData& ctrl);

  // Players are counted from 0, in the order in which the scripts list them. -1 for a role that none plays.
  void BindCutRoleEditID_PlayerIdx(int32_t roleEditID, int32_t playerIdx);
  int32_t GetPlayerIdxByRoleEditID(int32_t roleEditID) const;
  bool IsDynBindMultiPlayer(int32_t cutRoleEditID) const { return mIdxDynBindAsMVP.contains(cutRoleEditID); }

 private:
  void settingFields(CutSceneFields& f);
  void itemFields(CutSceneFields& f);
  void playerFields(CutSceneFields& f);
  bool isRole(int32_t roleEditID) const;

  std::vector<std::unique_ptr<CutSceneItemBaseData>> mCutSceneItemDatas;
  CutSceneRoleManager mRoleManager;
  std::map<int32_t, int32_t> mIdxDynBindAsMVP;  // by role
};

}  // namespace client
