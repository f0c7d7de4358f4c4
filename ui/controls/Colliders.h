// The collider by which a control is touched. Each answers none when the object has no such collider.
#pragma once

#include "core/Platform.h"
#include "platform/object/scene_object.h"

namespace client {

// Always none while GlobalConfig::s_bUIUseSelfBoxCollider is off.
Component* quickColliderOf(const SceneObject& go);
// The 3D one, else the 2D one.
Component* engineColliderOf(const SceneObject& go);
// The quick one, else the engine's.
Component* colliderOf(const SceneObject& go);

}  // namespace client
