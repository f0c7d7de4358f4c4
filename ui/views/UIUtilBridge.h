// UIUtilBridge: the screen's measures in the units of the interface, and a few helpers. Scripts get many more under
// this name: see luabridge/nodes/UIUtilBridge.cpp.
#pragma once

#include "core/Platform.h"
#include "platform/object/scene_object.h"

namespace client {

struct UIUtilBridge {
  // From the screen's middle. UIShowFacade::MoveAnchors sets them.
  static inline float UIScreenLeft = 0, UIScreenRight = 0, UIScreenTop = 360, UIScreenBottom = -360;
  static inline float UIScreenLeftWithNotch = 0, UIScreenRightWithNotch = 0, UIScreenNotchWidth = 0;
  static inline float Pixel2Plume = 1;  // units for a pixel of the display
  // An interface that fits the width is made wider by the notch. For tests the notch can be kept on the left.
  static inline bool UseNotchView = true, _EditorTestAnchor = false;

  // The usable part of the picture, in pixels.
  static int32_t GetScreenWidth();
  static int32_t GetScreenHeight();

  // Its own sprite, or all at and below it; and all labels there.
  static void makeGoGrayByGO(SceneObject* go, bool isGray, bool includeChild, bool includeLabel);

  // The nearest ancestor whose name ends like those of layers, or nullptr.
  static Transform* GetLayerParent(const Transform& node);
  static inline std::string layerName = "layer";
};

}  // namespace client
