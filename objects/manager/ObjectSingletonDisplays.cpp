// Making and deleting displays and anchors.
#include <utility>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObject3D.h"
#include "objects/displays/DisplayObjectInfo.h"
#include "objects/displays/EmptyDisplayObject.h"
#include "objects/engine/CreationRecords.h"
#include "objects/flat/DisplayObjectPelq.h"
#include "objects/tables/DISPLAYCONFIG.h"
#include "platform/base/log.h"
#include "platform/base/number.h"

namespace client {

// The kind of display that this kind of game has. It takes the record.
static std::shared_ptr<DisplayObjectVx> CreateObjectWithConMsg(uint32_t handle, ObjectBaseInfo* objInfo,
                                                               const OnMoveEnd& moveEnd,
                                                               const OnInitedDisplayObject& initedNotify,
                                                               const OnDestroyDisplayObject& destroyNotify) {
  // This one type is tested before the wider question, so its own class is chosen even where
  // Is2DGame would hold too.
  if (GlobalConfig::s_GameType == GlobalConfig::s_GamePelqPelq)
    return std::make_shared<DisplayObjectPelq>(handle, objInfo, moveEnd, initedNotify, destroyNotify);
  if (GlobalConfig::Is2DGame())
    return std::make_shared<DisplayObject2D>(handle, objInfo, moveEnd, initedNotify, destroyNotify);
  return std::make_shared<DisplayObject3D>(handle, objInfo, moveEnd, initedNotify, destroyNotify);
}

// Reserves a number without a display behind it. When the table is full, 0 is logged and passed on
// to the caller.
uint32_t ObjectSingleton::issueHandle() {
  const uint32_t handle = m_displays.Issue();
  if (handle == 0) LDebug::Error("out of rance display total numbers");
  return handle;
}

// Takes over the record in any case: it goes back to the pool if no handle is left, otherwise to
// the new display. The returned pointer is owned by the table and is null only when the table is
// full.
DisplayObjectVx* ObjectSingleton::addDisplay(ObjectBaseInfo* info, const OnInitedDisplayObject& ready,
                                             const OnDestroyDisplayObject& destroyed, const OnMoveEnd& moveEnd) {
  const uint32_t handle = issueHandle();
  if (handle == 0) {
    ObjectBaseInfo::GiveBack(info);
    return nullptr;
  }
  try {
    m_displays.Put(handle, CreateObjectWithConMsg(handle, info, moveEnd, ready, destroyed));
  } catch (const std::exception&) {
    // The number was issued before construction, because the display is told its handle there. If
    // that throws, the number would otherwise stay taken for nothing.
    m_displays.Free(handle);
    throw;
  }
  return m_displays.Get(handle);
}

uint32_t ObjectSingleton::CreateDisplayObject(DisplayObjectInfo* createinfo, int32_t useID, const Value& userData,
                                              const OnInitedDisplayObject& okcallback,
                                              const OnDestroyDisplayObject& destoryCallBack, const OnMoveEnd& moveEnd) {
  if (!createinfo) return 0;
  // Gives the request back to its pool on every way out, exceptions included. The pick result is
  // cleared first so that the pooled request doesn't hold on to it. Callers must not touch the
  // request after the call.
  const struct Taken {
    DisplayObjectInfo* request;
    ~Taken() {
      request->_PickResulf = {};
      PoolManager::Inst()->Delete(request);
    }
  } taken{createinfo};
  const DisplayObjectInfo& request = *createinfo;
  ObjectBaseInfo* info = _CreateBaseInfo(request._displayID, request._world, request._bDefaultShow, request._vPos,
                                         request._fDir, request._fSize);
  // The caller still gets a handle, though no display stands behind it. It occupies a number until
  // DeleteDisplayObject frees it.
  if (!info) return issueHandle();
  info->m_nUseID = useID;
  info->m_userData = userData;
  // Relies on _CreateBaseInfo having left the DISPLAYCONFIG row in m_UserObject, as the layer
  // depends on both the request and the row.
  info->m_eCulllayer = request.GetCullLayer(*info->m_UserObject.shared<DISPLAYCONFIG>());
  info->m_uShaderID = request._ShaderID;
  info->m_bAutoStart = request._bAutoStart;
  info->m_uROV = request._uROVMask;
  info->m_bNeedWaitAnim = request._bNeedWaitAnim;

  // Whatever is to be in the record has to be set before this call, which hands it over. The
  // settings below belong to the display's visibility and need the display to exist.
  DisplayObjectVx* display = addDisplay(info, okcallback, destoryCallBack, moveEnd);
  if (!display) return 0;
  display->visibility().setPickResultObj(request._PickResulf);
  display->visibility().setImportantDisplayObject(request._ImportDisplayer);
  return display->GetDisplayHandle();
}

// Here the request stays the caller's, unlike in CreateDisplayObject, which gives it back to the
// pool.
uint32_t ObjectSingleton::CreateDisplayObjectToEquip(const DisplayObjectInfo& createinfo,
                                                     const OnInitedDisplayObject& okcallback,
                                                     const OnDestroyDisplayObject& destoryCallBack,
                                                     const OnMoveEnd& moveEnd) {
  ObjectBaseInfo* info = _CreateEquipBaseInfo(createinfo._displayID, createinfo._world, createinfo._bDefaultShow,
                                              createinfo._vPos, createinfo._fDir);
  if (!info) return issueHandle();
  info->m_uMatId = createinfo._uMatId;
  info->m_uROV = createinfo._uROVMask;
  DisplayObjectVx* display = addDisplay(info, okcallback, destoryCallBack, moveEnd);
  if (!display) return 0;
  display->m_bBindDisplay = true;
  return display->GetDisplayHandle();
}

void ObjectSingleton::DeleteDisplayObject(uint32_t uHandle) {
  if (uHandle == 0) return;
  if (!m_displays.Get(uHandle)) {
    m_displays.Free(uHandle);  // that of a display that couldn't be made
    return logWarning("DeleteDisplay not exist : " + toText(uHandle) + " 。 " + toText(DisplayObjectVxNums()));
  }
  // The handle may be given again while it takes its leave.
  m_shield.OnDisplayDeleted(uHandle);
  m_picking.OnDisplayDeleted(uHandle);
  // From here on the handle finds nothing, and this pointer keeps the display alive through its
  // leave. The shield policy expects a display behind each handle it counts, so it was told before
  // the slot is emptied.
  const std::shared_ptr<DisplayObjectVx> display = m_displays.Free(uHandle);
  try {
    display->WillDestroy();
  } catch (const std::exception& e) {
    // A failing leave is only logged, so the display still reaches the destroy queue.
    logException("the leave of a display", e);
  }
  m_destroyQueue.Add(display);
}

// Among several displays with the same id the lowest handle wins. If there is none, the answer is
// not 0 but the size of the table, one more than the highest possible handle.
uint32_t ObjectSingleton::LookUpObjectWithDisplayId(int32_t displayId) const {
  for (uint32_t handle = 1; handle <= m_displays.Highest(); ++handle)
    if (const DisplayObjectVx* display = m_displays.Get(handle); display && display->GetDisplayID() == displayId)
      return handle;
  return uint32_t(m_displays.All().size());
}

// --- Copies for cutscenes

uint32_t ObjectSingleton::CloneCutSceneObject(uint32_t uTempHandle, bool isTrueWorld,
                                              const OnInitedDisplayObject& okcallback) {
  DisplayObjectVx* original = GetDisplayObject(uTempHandle);
  if (!original) return 0;
  ObjectBaseInfo* info = ObjectBaseInfo::Take();
  // The record is still ours when cloning fails, so it has to go back to the pool here.
  if (!original->CloneObjBaseInfo(info)) {
    ObjectBaseInfo::GiveBack(info);
    return 0;
  }
  info->m_bShield = false;  // the copy has its own place in the crowd
  DisplayObjectVx* copy = addDisplay(info, okcallback, {}, {});
  if (!copy) return 0;
  // Runs last because it needs a finished copy to write to; the record alone carried only what the
  // display was built from.
  original->CloneSelf(*copy, isTrueWorld);
  return copy->GetDisplayHandle();
}

void ObjectSingleton::AddCopyForCutScene(uint32_t uHandle, bool isTrueWorld) {
  DisplayObjectVx* copy = GetDisplayObject(uHandle);
  if (!copy) return;
  if (!isTrueWorld) {
    copy->visibility().setWorldType(eWorldType::eCutSceneWorld);
    copy->visibility().SetLayer(eCullLayerDefine::eCL_CutSceneWorld);
  }
  // Kept as a weak pointer rather than a handle: it doesn't prolong the copy's life, and a freed
  // number may meanwhile belong to another display.
  m_CopyForCutScene.push_back(m_displays.All()[uHandle]);
}

void ObjectSingleton::DeleteCopyForCutScene() {
  // The list is emptied before the first deletion, so a change to it meanwhile can't disturb the
  // loop. A copy that is already leaving may still be alive, but its handle is no longer its own,
  // so it is skipped.
  for (const auto& kept : std::exchange(m_CopyForCutScene, {}))
    if (const auto copy = kept.lock(); copy && !copy->bWillDestroy()) DeleteDisplayObject(copy->GetDisplayHandle());
}

// --- Anchors

uint32_t ObjectSingleton::CreateEmptyDisplayObject(eWorldType world, Vec3 vPos, Vec3 vDir, float fSize) {
  // Anchors are numbered in a table of their own, so an anchor and a display can have the same
  // handle. The two kinds must not be mixed up.
  const uint32_t handle = m_emptyDisplays.Issue();
  if (handle == 0)
    LDebug::Error("out of rance emptydisplay total numbers");
  else
    m_emptyDisplays.Put(handle, std::make_shared<EmptyDisplayObject>(handle, world, vPos, vDir, fSize));
  return handle;
}

void ObjectSingleton::DeleteEmptyDisplayObject(uint32_t uHandle) {
  // An unknown handle is ignored silently. Free empties the slot first, and the pointer it hands
  // out keeps the anchor alive until Destroy returns.
  if (m_emptyDisplays.Get(uHandle)) m_emptyDisplays.Free(uHandle)->Destroy();
}

}  // namespace client
