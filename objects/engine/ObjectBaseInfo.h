// ObjectBaseInfo: the creation record of an engine object: what to show, where and how. The object keeps it and writes
// every change into it first, so that nothing is lost while the resource is still loading.
//
//   ObjectBaseInfo* info = ObjectBaseInfo::Take();          // or one of CreationRecords.h
//   info->m_uResID = 20000001;
//   info->m_bStatic = false;
//   uint32_t handle = ObjectSingleton::Inst()->_CreateBaseObject(onReady, info);   // takes it, also when it fails
//
// It is also the record of an entity in a map's file.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/config/Enumerations.h"
#include "core/pools/PoolManager.h"
#include "graphics/LightmapInfo.h"
#include "objects/engine/ObjectEnums.h"
#include "platform/base/value.h"
#include "resources/tables/ResType.h"

namespace client {

class ResInfo;
struct ColliderShapeParamsBase;

// A scene entity's place among the meshes that are merged at run time.
struct MergeObjectData {
  int32_t m_dataIndex = -1;  // within its group
  bool m_merged = false;
  int32_t m_mergedGroup = 0;  // 0 to 2
};

// The fields that a clone takes over.
struct ObjectDescription {
  // --- What
  int32_t m_uResID = 0;
  std::string m_strResName, m_strName;
  eResType m_eResType = eResType::eModel;
  eObjectType m_eObjectType = eObjectType::eModelObject;  // chooses the factory
  int32_t m_uDownWeigth = 2;                              // 0 is fetched first, 5 last
  bool m_bStatic = true;
  bool m_bAutoUpdate = true, m_bAutoStart = false;
  bool m_bUseAnimTree = false;
  int32_t m_nAnimTree = 0;
  bool m_bEquiped = false;  // it has the parts of a suit
  std::shared_ptr<MergeObjectData> m_mergeData;

  // --- Where
  eWorldType m_worldType = eWorldType::eTrueWorld;
  Vec3 m_vPos;       // within its parent, if it has one
  Vec3 m_vWorldPos;  // as last read
  Vec3 m_vRotate;    // degrees; y is the yaw
  Vec3 m_vScale{1, 1, 1};
  Vec3 m_visibleBoundMin, m_visibleBoundMax{1, 1, 1};
  eLayerDefine m_elayer = eLayerDefine::eDefault;
  eCullLayerDefine m_eCulllayer = eCullLayerDefine::eCL_Default;
  eSortingLayer m_sortingLayer = eSortingLayer::eDefault;
  int32_t m_nSortingOrder = 0;  // 0: the resource's

  // --- Whether it is seen: by its node, its owner, the system, the limit of figures, and its category
  bool m_bActive = true, m_bNeedShow = true, m_bVisbile = true, m_bShield = false;
  uint32_t m_uROV = 0;
  bool m_bCanPick = false;

  // --- How it looks
  int32_t m_uShaderID = 0;  // 0: the resource's
  int32_t m_uMatId = 0;
  float m_fAlpha = 1;
  bool m_bCastShadow = false, m_bReceShadow = false, m_bTransparent = true;
  int32_t m_nLightIndex0 = -1, m_nLightIndex1 = -1;
  std::vector<LightmapInfo> m_vLightMapInfos;  // of its renderers

  // --- The owner's; see ObjectCallbacks.h
  Value m_UserObject, m_UserObject1;
  int32_t m_uUserData = 0, m_uUserData1 = 0;
  int32_t m_nUseID = 0;
};

// The fields that stay with the original.
struct ObjectDetails {
  static constexpr int32_t s_CurVersion = 1;
  int32_t m_nVersion = s_CurVersion;
  Vec4 m_vColor{1, 1, 1, 1}, m_vColorScale{1, 1, 1, 1};
  Vec4 m_vScaledColor{1, 1, 1, 1};  // as last applied
  bool IsTinted() const { return Vec3(m_vColor) != Vec3(1) || Vec3(m_vColorScale) != Vec3(1); }
  uint32_t m_XRayColor = 0xFFFFFF;
  bool m_bCastGray = false, m_bIsSwitchMesh = false;
  bool m_bNeedCollider = false;
  Vec3 m_physicBoundMin, m_physicBoundMax{1, 1, 1};
  std::shared_ptr<ColliderShapeParamsBase> m_ColliderParams;
  eSoundGroup m_soundGroup = eSoundGroup::eSG_UnGroup;
  bool m_bUseDefaultModel = false;
  bool m_bFullObject = false;  // its clips are in the model
  bool m_bNeedWaitAnim = false;
  bool m_bNeedDelay = false;
  int32_t m_nDelayMin = 0, m_nDelayMax = 0;  // milliseconds before it becomes active
  Value m_userData;                          // for the end of a move
  // Its animations' speed, that of some of them, and the root of its event tree.
  float m_fAnimationRate = 1;
  std::map<int32_t, float> m_clipRates;
  int32_t m_nGameState = 0;
};

class ObjectBaseInfo final : public PoolObject, public ObjectDescription, public ObjectDetails {
 public:
  static constexpr int32_t kPoolSize = 1024;

  ObjectBaseInfo() : PoolObject(ePoolObjectType::eObjectBaseInfo) {}
  // From the pool and back; they work without one, too.
  static ObjectBaseInfo* Take();
  static void GiveBack(ObjectBaseInfo* info);

  ObjectBaseInfo* NewEmpty() const override { return Take(); }
  ObjectBaseInfo* Clone(bool bShallowCopy = false) const override {
    return static_cast<ObjectBaseInfo*>(PoolObject::Clone(bShallowCopy));
  }
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
  // As a new one, but not transparent and with the lights 0.
  void Initialize() override;
  // Lets go of what it holds for others.
  void Destroy() override;

  void UpdateResInfo(const ResInfo& row);
  // As a map's file has it. Loading throws BadData when it is cut short.
  void Load(KerrowStream& stream);
  void Save(KerrowStream& stream) const;
};

}  // namespace client
