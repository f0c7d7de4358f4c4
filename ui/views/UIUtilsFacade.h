// UIUtilsFacade: moving objects of the interface below others, and placing a panel at an edge of the screen.
#pragma once

#include "core/Enum.h"
#include "core/Platform.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"

namespace client {

CLIENT_ENUM(eUIPositionFacadeType, eCustom, eCenter, eLeft, eTop, eRight, eBottom, eLeftTop, eRightTop, eLeftBottm,
            eRightBottom);

struct UIUtilsFacade {
  // Unturned and unscaled; with isResetPos at its parent's origin.
  static void ResetTransform(Transform& t, bool isResetPos);
  // The child keeps its place in the world, is reset as above and takes the parent's layer.
  static void SetTransformParent(Transform& child, Transform& parent, bool isResetPos);
  static void SetGameObjectParent(SceneObject& child, SceneObject& parent, bool isResetPos) {
    SetTransformParent(child.transform(), parent.transform(), isResetPos);
  }
  static void SetChildLayerByParentLayer(SceneObject& child, SceneObject& parent);
  // For all below it too.
  static void SetLayer(SceneObject* obj, int32_t layer);
  static void SetGameObjectParentActive(SceneObject& child, bool isActive);

  // Where a panel lies by this rule, an eUIPositionFacadeType; with setTranPos it is put there. The two numbers are
  // its margins to the screen's edges, for eCustom its place, which alone may be one of the world.
  static Vec3 UIPanelLayout(Transform& targetSprite, int32_t uType, float posX, float posY, bool isLocal,
                            bool setTranPos);

  static void describe(ClassOf<UIUtilsFacade>& c);
};

}  // namespace client
