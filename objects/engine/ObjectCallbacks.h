// How engine objects and displays tell their owners what happened to them.
#pragma once

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/base/value.h"

namespace client {

class DisplayObjectVx;
class EngineObject;

// It is ready; with m_uUserData and m_UserObject of its record.
using OnCreated = Delegate<void(EngineObject& obj, uint32_t userData, const Value& userObject)>;
using OnDestroy = Delegate<void(EngineObject& obj)>;

// It has arrived; with m_nUseID and m_userData of its record.
using OnMoveEnd = Delegate<void(Vec3 position, int32_t useID, const Value& userData)>;
using OnScaleEnd = Delegate<void()>;
using OnRotateEnd = Delegate<void(float yaw)>;

using OnInitedDisplayObject = Delegate<void(DisplayObjectVx& display, int32_t useID, const Value& userData)>;
using OnDestroyDisplayObject = Delegate<void(DisplayObjectVx& display)>;

}  // namespace client
