// What scripts see of the records and objects of this folder that they are given.
#include "core/Records.h"
#include "cutscenes/CutSceneContext.h"
#include "cutscenes/CutScenes.h"
#include "cutscenes/CutScenesResource.h"
#include "cutscenes/data/CutSceneCtrlData.h"
#include "cutscenes/data/CutSceneData.h"

namespace client {

// The pivot, the offset and the angle bear the same names in CutSceneContext below, so scripts
// address them alike in both.
RECORD_FOR_SCRIPTS(CutSceneCtrlData, mCutScenePivot, mOffset, mYRotAngle)

RECORD_FOR_SCRIPTS(CutSceneContext, mCallBackCutID, mCallBackIDEnd, mCallBackIDStart, mCallBackResLoadedID,
                   mCutScenePivot, mOffset, mResWaitTime, mSucceedingCut, mSucceedingCutContext, mYRotAngle,
                   mbAutoDelete, mbUseCtrlData)

DESCRIBE_RECORD(CutSceneData, void) {
  using C = CutSceneData;
  c.name("CutSceneData");
  // These are opened under their C++ names, so renaming one of them here changes what scripts have
  // to write.
  FOR_SCRIPTS(BindCutRoleEditID_PlayerIdx, cMultiPlayerCount, GetAllCutSceneSounds, GetPlayerIdxByRoleEditID, INV,
              IsDynBindMultiPlayer, mVersion, mbCutSceneBorderEndFrame, mbCutSceneBorderStartFrame, mbFog,
              CutSceneStartTime, CutSceneEndTime)
  c.open("Version", &C::mVersion).open("IsFog", &C::mbFog).open("IsTrueWold", &C::mbTrueWorld);
  c.open("bCutSceneSoundOnly", &C::mbCutSceneSoundOnly).open("bOnlyCutScene", &C::mOnlyCutScene);
  c.open("bNeedGameUI", &C::mbNeedGameUI).open("bUseTerrainAreaEffect", &C::mbUseTerrainAreaEffect);
  c.open("TotalTime", &C::mTotalTime).open("SceneID", &C::mSceneID).open("IsNeedUIRoot", &C::mbHaveUIItem);
  c.open("WorldType", &C::WorldType);
  c.open("ItemCount", +[](C& data) { return int32_t(data.Items().size()); });
  // Reading takes the field, but writing goes through setCutSceneStartFrame, so a script's change
  // takes the same path as a call of that setter. The end frame below works alike.
  c.open(
      "CutSceneStartFrame", +[](C& data) { return data.mbCutSceneBorderStartFrame; },
      +[](C& data, float frame) { data.setCutSceneStartFrame(frame); });
  c.open(
      "CutSceneEndFrame", +[](C& data) { return data.mbCutSceneBorderEndFrame; },
      +[](C& data, float frame) { data.setCutSceneEndFrame(frame); });
}

// Init, CheckActive, Update and Clear aren't opened: their order is kept by CutScenesSingleton.
RECORD_FOR_SCRIPTS(CutScenes, ActivePermition, Context, CurrentTime, CutSceneName, ID, IsActive, IsAllResLoaded,
                   IsInLoop, IsPause, Resume, Stop)

RECORD_FOR_SCRIPTS_OF(CutScenesResource, Resource, Data)

void registerCutSceneRecords() {
  // Lists each type described above; a new description needs its entry here too, or this function
  // doesn't register it.
  registerRecords<CutSceneCtrlData, CutSceneContext, CutSceneData, CutScenes, CutScenesResource>();
}

}  // namespace client
