/*
 * Finds the camera layer for a new display and copies its record from an attachment or another
 * record.
 */
#include "objects/displays/DisplayObjectInfo.h"

#include "objects/displays/DisplayAttachInfo.h"
#include "objects/tables/DISPLAYCONFIG.h"

namespace client {

// Only the true world asks the row, by whether it needs a shadow. Photo and custom worlds keep
// their distance from the first one: eSmallPhotoWorld + 2 gives eCL_SmallPhotoWorld + 2, so both
// enums must stay in step.
eCullLayerDefine DisplayObjectInfo::GetCullLayer(const DISPLAYCONFIG& discfg) const {
  if (_world == eWorldType::eTrueWorld)
    return discfg._bNeedShadow ? eCullLayerDefine::eCL_Default : eCullLayerDefine::eCL_Transparent;
  if (_world == eWorldType::eCutSceneWorld) return eCullLayerDefine::eCL_CutSceneWorld;
  if (_world == eWorldType::eDynamicSceneWorld) return eCullLayerDefine::eCL_SceneModel;
  // The photo worlds and the custom ones have their layers in the same order.
  if (_world >= eWorldType::eSmallPhotoWorld && _world <= eWorldType::eCustomWorld3)
    return eCullLayerDefine(eCullLayerDefine::eCL_SmallPhotoWorld + int32_t(_world - eWorldType::eSmallPhotoWorld));
  return eCullLayerDefine::eCL_Default;
}

void DisplayObjectInfo::CopyFrom(const DisplayAttachInfo& disInfo) {
  _bone = disInfo.ebone;
  _displayID = disInfo.uResID;
  _world = disInfo.world;
  _fSize = disInfo.fScale;
  _bNeedFlash = disInfo.bNeedFlash;
}

void DisplayObjectInfo::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  auto* copy = dynamic_cast<DisplayObjectInfo*>(other);
  if (!copy) return;
  copy->_displayID = _displayID;
  copy->_bDefaultShow = _bDefaultShow;
  copy->_world = _world;
  copy->_vPos = _vPos;
  copy->_fDir = _fDir;
  copy->_fSize = _fSize;
  copy->_bone = _bone;
  copy->_uMatId = _uMatId;
  // The answer to a pick belongs to one display, so a plain copy starts without it; _CloneTo puts
  // it back afterwards.
  copy->_PickResulf = {};
}

void DisplayObjectInfo::_CloneTo(DisplayObjectInfo* displayObjInfo) const {
  // Copying onto itself has to stop here, or CloneTo would empty _PickResulf before it is copied.
  if (!displayObjInfo || displayObjInfo == this) return;
  CloneTo(displayObjInfo, false);
  displayObjInfo->_PickResulf = _PickResulf;
  displayObjInfo->_handle = _handle;
  displayObjInfo->_bAutoStart = _bAutoStart;
  displayObjInfo->_ImportDisplayer = _ImportDisplayer;
  displayObjInfo->_uROVMask = _uROVMask;
}

}  // namespace client
