// DisplayAttachInfo: a request to hang an object or another display on a bone. The display gives it back to its pool.
//
//   DisplayAttachInfo* sword = DisplayAttachInfo::NewEmpty_Engine(eBoneName::eWeapon_r, resId, false, 0);
//   sword->fScale = 1.5f;
//   display.attachments().AttachByInfo(sword);
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/config/Enumerations.h"
#include "objects/engine/ObjectEnums.h"
#include "platform/base/delegate.h"
#include "platform/base/value.h"

namespace platform {
class SceneObject;
}

namespace client {

// Both are called once, when the object hangs on its bone.
using OnObjectCreated = Delegate<void(uint32_t engineHandle)>;
using OnGameObjectCreated = Delegate<void(SceneObject& node, const Value& data)>;

struct AttachRequest {
  eBoneName ebone = eBoneName::eMax_Bone;
  int32_t uResID = 0;  // or the id of the display
  std::string strResName;
  bool bIsDisplay = false, bIsSound = false, bIsUI = false;
  bool bShares = false;  // others may hang the same there; whoever asked for it takes it off himself
  eObjectType eObject = eObjectType::eMaxObjectTypeNums;  // another type than the resource's

  Vec3 vpos;
  float fScale = 1;
  bool bUseDisplaySize = false;     // times the carrier's radius
  bool bFollowAbsoluteSize = true;  // times the carrier's absolute scale
  bool bIsScaleOffset = false;      // always fScaleDelta larger than the carrier's absolute size
  float fScaleDelta = 0, fAbsMin = -1, fAbsMax = -1;

  bool bDefaultShow = true, bNeedFlash = false;
  eWorldType world = eWorldType::eTrueWorld;  // of a display
  uint32_t uRov = 0;                          // its category, see RenderObjectVisiableMask
  int32_t iSortingOrder = 0;

  float fPlaySpeed = 1;
  bool bAutoPlay = true, bSyncAnimation = false;
  bool bNeedRotation = false;  // a 2D object turns with its carrier

  OnObjectCreated onCreated;
  OnGameObjectCreated onGobjCreated;
  Value gobjCreatedData = 0;
};

// Base of the records that DisplayAttachInfoPool keeps.
class DisplayPoolData {
 public:
  virtual ~DisplayPoolData() = default;
  // When it is handed out again.
  virtual void Initialize() { m_bDestroy = false; }
  // Gives it back; it must not be used any more.
  virtual void Destroy();

 private:
  bool m_bDestroy = false;
};

class DisplayAttachInfo final : public DisplayPoolData, public AttachRequest {
 public:
  // An object by its name in the feature table, or the display `id`.
  static DisplayAttachInfo* NewEmpty(eBoneName bone, const std::string& name, bool bDisplay, uint32_t rov, int32_t id);
  // An object by its resource, or a display by its id.
  static DisplayAttachInfo* NewEmpty_Engine(eBoneName bone, int32_t id, bool bDisplay, uint32_t rov);
  DisplayAttachInfo* Clone() const;
  // All but what and where.
  void CloneTo(DisplayAttachInfo& other) const;

  void Destroy() override;
};

// Requests live for the length of a call, so it keeps only a few.
class DisplayAttachInfoPool {
 public:
  static DisplayAttachInfoPool& s_pool();
  DisplayAttachInfo* Create();
  // Ends it when the pool is full.
  void PushToPool(DisplayPoolData* data);

 private:
  static constexpr size_t m_maxNum = 2;
  std::vector<std::unique_ptr<DisplayPoolData>> m_datas;
};

}  // namespace client
