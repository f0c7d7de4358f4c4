/*
 * Fills the records from which engine objects are created, starting from a resource id or from a
 * row of the display table. Each path goes through begin, which resolves the resource type and
 * sets the common fields; the callers then add layers, scale, picking, shadows or a collider. A
 * null result means that the resource or row wasn't found, and no record is left to give back.
 */
#include "objects/engine/CreationRecords.h"

#include "components/picking/ColliderShapeParams.h"
#include "components/picking/PhysicsWorld.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "objects/tables/DisplayConfigCsv.h"
#include "objects/tables/VirtualPointCsv.h"
#include "resources/ResourceSingleton.h"

namespace client {

// Id 0 counts as no resource and gives eUnDefine without a log entry; another id that can't be
// resolved is logged.
eResType CheckResType(int32_t uResID) {
  if (uResID == 0) return eResType::eUnDefine;
  const eResType type = ResourceSingleton::Inst()->GetResourceType(uResID);
  if (type == eResType::eUnDefine) LDebug::Error("无法创建px资源因为无法查找到---ID--", uResID);
  return type;
}

eObjectType TransResTypeToObjectType(eResType resType) {
  if (resType == eResType::eModel) return eObjectType::eModelObject;
  if (resType == eResType::eSound) return eObjectType::eSoundObject;
  return resType == eResType::eSkeletonModel2D ? eObjectType::eSkeletonObject2D : eObjectType::eEffectObject;
}

// As what this kind of game shows a resource.
static eObjectType objectTypeInThisGame(eResType resType) {
  const bool balls = GlobalConfig::s_GameType == GlobalConfig::s_GamePelqPelq;
  // Effects are settled first, so in a 2D game of another kind they remain eEffectObject and don't
  // become sprites. A type without a case of its own falls through to ball, sprite or model.
  if (resType == eResType::eEffect) return balls ? eObjectType::eEffectObject2D : eObjectType::eEffectObject;
  if (balls) return resType == eResType::eSkeletonModel2D ? eObjectType::eSkeletonObject2D : eObjectType::eBallObject2D;
  return GlobalConfig::Is2DGame() ? eObjectType::eSpriteObject2D : eObjectType::eModelObject;
}

// A 2D game keeps the ground in x and y, others in x and z. The point (3, 5) with height 2 becomes
// (3, 5, 2) in 2D and (3, 2, 5) otherwise.
static Vec3 overGround(Vec2 at, float height) {
  return GlobalConfig::Is2DGame() ? Vec3(at, height) : Vec3(at.x, height, at.y);
}

// The type is checked before anything is written, so a failure leaves the record as it was.
bool SetResource(ObjectBaseInfo& info, int32_t resId) {
  const eResType type = CheckResType(resId);
  if (type == eResType::eUnDefine) return false;
  info.m_uResID = resId;
  info.m_eResType = type;
  info.m_eObjectType = objectTypeInThisGame(type);
  return true;
}

// What all records have.
static ObjectBaseInfo* begin(int32_t resId, eWorldType world, bool show, Vec3 position, float yaw) {
  ObjectBaseInfo* info = ObjectBaseInfo::Take();
  if (!SetResource(*info, resId)) {
    // The record was taken already, so it has to be returned here; callers just see null.
    ObjectBaseInfo::GiveBack(info);
    return nullptr;
  }
  info->m_bStatic = false;
  info->m_worldType = world;
  info->m_bNeedShow = show;
  info->m_vPos = position;
  info->m_vRotate = {0, yaw, 0};
  return info;
}

ObjectBaseInfo* _CreateCommonBaseInfo(int32_t uResID, eWorldType world, bool bInitShow, Vec3 vDefaultPos, float fDir) {
  ObjectBaseInfo* info = begin(uResID, world, bInitShow, vDefaultPos, fDir);
  if (!info) return nullptr;
  const bool main = world == eWorldType::eTrueWorld;
  // Replaces the type that begin chose for this kind of game with one that depends on the resource
  // alone. A sound, for example, becomes eSoundObject here, where begin would have made it a
  // model, sprite or ball.
  info->m_eObjectType = TransResTypeToObjectType(info->m_eResType);
  info->m_elayer = main ? eLayerDefine::eTransparent : LayerDefine::World2Layer(world);
  info->m_eCulllayer = main ? eCullLayerDefine::eCL_Transparent : CullLayerDefine::World2Layer(world);
  return info;
}

ObjectBaseInfo* _CreateBaseInfoByResID(int32_t id, eWorldType world, bool bInitShow, Vec2 vDefaultPos, float fDir,
                                       float fSize) {
  const bool main = world == eWorldType::eTrueWorld;
  // The physics world is asked for a height in eTrueWorld alone; in other worlds things stand at
  // 0.
  const float height = main ? PhysicsWorld::TryGetHeight(world, vDefaultPos.x, vDefaultPos.y) : 0;
  ObjectBaseInfo* info = begin(id, world, bInitShow, overGround(vDefaultPos, height), fDir);
  if (!info) return nullptr;
  info->m_bCanPick = true;
  info->m_vScale = Vec3(fSize);
  return info;
}

// --- Displays

bool HasDisplayTable() {
  if (CsvWrapperManager::Inst()->GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay)) return true;
  LDebug::Error("无法得到displayconfig严重错误!");
  return false;
}

// The table is checked before Table() is used. Both a missing table and an unknown id are logged
// here and give null, so callers needn't log them again.
static DisplayConfigCsv::Row findRow(int32_t uDisplay) {
  if (!HasDisplayTable()) return nullptr;
  const DisplayConfigCsv::Row row = DisplayConfigCsv::Table()->GetDisplayCSV(uDisplay);
  if (!row) LDebug::Error("error displayid---", uDisplay);
  return row;
}

// Passes null through, so it can be wrapped directly around a call that may fail. The row itself
// is kept in the record as user object, and virtual points are added if the display has them.
// Whether the row needs a shadow decides both layers.
static ObjectBaseInfo* ofRow(ObjectBaseInfo* info, const DisplayConfigCsv::Row& row) {
  if (!info) return nullptr;
  info->m_uUserData = row->_uID;
  info->m_UserObject = row;
  if (const auto points = VirtualPointCsv::Table()->GetVirtualPoint(row->_uID)) info->m_UserObject1 = points;
  info->m_elayer = row->_bNeedShadow ? eLayerDefine::eDefault : eLayerDefine::eTransparent;
  info->m_eCulllayer = row->_bNeedShadow ? eCullLayerDefine::eCL_Default : eCullLayerDefine::eCL_Transparent;
  return info;
}

void SetBallCollider(ObjectBaseInfo& info, const DISPLAYCONFIG& row) {
  const auto circle = std::make_shared<ColliderShapeCircleParams>();
  circle->Radius = row._fPhysicBoundRadius;
  info.m_ColliderParams = circle;
}

ObjectBaseInfo* _CreateBaseInfo(int32_t uDisplay, eWorldType world, bool bInitShow, Vec2 vDefaultPos, float fDir,
                                float fSize) {
  const DisplayConfigCsv::Row row = findRow(uDisplay);
  if (!row) return nullptr;
  ObjectBaseInfo* info = ofRow(_CreateBaseInfoByResID(row->_uResID, world, bInitShow, vDefaultPos, fDir, fSize), row);
  // The row exists at this point, so the failure lies with its resource.
  if (!info) {
    LDebug::Error("生成形象失败，请检查px资源是否存在，displayobjectId--", uDisplay);
    return nullptr;
  }
  info->m_bCastShadow = info->m_bReceShadow = row->_bNeedShadow;
  // The collider's radius comes from the row, so it can't be set by the functions that know just a
  // resource id.
  if (GlobalConfig::s_GameType == GlobalConfig::s_GamePelqPelq) SetBallCollider(*info, *row);
  return info;
}

// Goes to begin directly, so unlike _CreateBaseInfo it asks for no ground height and leaves scale,
// picking and shadow flags as the fresh record has them.
ObjectBaseInfo* _CreateEquipBaseInfo(int32_t uDisplay, eWorldType world, bool bInitShow, Vec2 vDefaultPos, float fDir) {
  const DisplayConfigCsv::Row row = findRow(uDisplay);
  return row ? ofRow(begin(row->_uResID, world, bInitShow, overGround(vDefaultPos, 0), fDir), row) : nullptr;
}

}  // namespace client
