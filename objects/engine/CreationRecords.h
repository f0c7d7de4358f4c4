// The usual creation records. Each is the caller's until ObjectSingleton::_CreateBaseObject takes it; none, with a log
// line, when the resource or the display's row doesn't exist.
//
//   ObjectBaseInfo* info = _CreateCommonBaseInfo(resId, eWorldType::eTrueWorld, true, position, yaw);
//   const uint32_t handle = ObjectSingleton::Inst()->_CreateBaseObject(onReady, info);   // 0 for none
#pragma once

#include "objects/engine/ObjectBaseInfo.h"

namespace client {

class DISPLAYCONFIG;

// An effect, a sound or a model at a point of the world; it can't be picked.
ObjectBaseInfo* _CreateCommonBaseInfo(int32_t uResID, eWorldType world, bool bInitShow, Vec3 vDefaultPos, float fDir);
// A resource on the ground.
ObjectBaseInfo* _CreateBaseInfoByResID(int32_t id, eWorldType world, bool bInitShow, Vec2 vDefaultPos, float fDir,
                                       float fSize);
// The main object of a display. m_uUserData is the display's id, m_UserObject its DISPLAYCONFIG and m_UserObject1 its
// VIRTUALPOINT, if it has one.
ObjectBaseInfo* _CreateBaseInfo(int32_t uDisplay, eWorldType world, bool bInitShow, Vec2 vDefaultPos, float fDir,
                                float fSize);
// The same for one that hangs on another display: at height 0, without shadow, and it can't be picked.
ObjectBaseInfo* _CreateEquipBaseInfo(int32_t uDisplay, eWorldType world, bool bInitShow, Vec2 vDefaultPos, float fDir);

// Makes it a record of that resource, as this kind of game shows it; false, and nothing changes, when there is none.
bool SetResource(ObjectBaseInfo& info, int32_t resId);

// What a ball touches others with is as large as its row says.
void SetBallCollider(ObjectBaseInfo& info, const DISPLAYCONFIG& row);

// False, with an error, when the game has no table of displays.
bool HasDisplayTable();
// eUnDefine when there is no such resource, which is logged unless the number is 0.
eResType CheckResType(int32_t uResID);
eObjectType TransResTypeToObjectType(eResType resType);

}  // namespace client
