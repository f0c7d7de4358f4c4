// DisplayObjectInfo: what a new display shall be. The object manager gives the record back to its pool.
//
//   DisplayObjectInfo* info = DisplayObjectInfo::Take();
//   info->_displayID = 7;
//   info->_vPos = {10, 20};
//   const uint32_t handle = ObjectSingleton::Inst()->CreateDisplayObject(info, 0, {}, onReady, nullptr, nullptr);
#pragma once

#include "core/config/Enumerations.h"
#include "core/pools/PoolManager.h"
#include "objects/engine/ObjectEnums.h"
#include "platform/base/value.h"

namespace client {

class DISPLAYCONFIG;
class DisplayAttachInfo;

struct DisplayRequest {
  int32_t _displayID = 0;
  eWorldType _world = eWorldType::eTrueWorld;
  Vec2 _vPos;  // on the ground
  float _fDir = 0, _fSize = 1;
  bool _bDefaultShow = true;
  bool _bAutoStart = true;        // its animation starts by itself
  bool _ImportDisplayer = false;  // it is never hidden for the crowd's sake
  bool _bNeedWaitAnim = false;    // it appears once its first animation has started
  uint32_t _uROVMask = 0;         // its category, see RenderObjectVisiableMask
  int32_t _ShaderID = 6, _uMatId = 0;
  Value _PickResulf;  // what a pick that meets it answers

  // For one that hangs on another display:
  uint32_t _handle = 0;  // 0 until it is made
  eBoneName _bone = eBoneName::eBack;
  bool _bNeedFlash = true;
};

class DisplayObjectInfo final : public PoolObject, public DisplayRequest {
 public:
  static constexpr int32_t kPoolSize = 64;  // for whoever registers the pool

  DisplayObjectInfo() : PoolObject(ePoolObjectType::eDisplayInfo) {}
  static DisplayObjectInfo* Take() {
    return PoolManager::Inst()->New<DisplayObjectInfo>(ePoolObjectType::eDisplayInfo);
  }

  // The layer on which the camera of its world sees it.
  eCullLayerDefine GetCullLayer(const DISPLAYCONFIG& discfg) const;
  void CopyFrom(const DisplayAttachInfo& disInfo);

  void Initialize() override { static_cast<DisplayRequest&>(*this) = {}; }
  void Destroy() override { _handle = 0; }
  LeakTracker* NewEmpty() const override { return Take(); }
  // What, where and how large; the second copies whose it is, too.
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
  void _CloneTo(DisplayObjectInfo* displayObjInfo) const;
};

using DisplayObjectInfoPool = Pool<DisplayObjectInfo>;

}  // namespace client
