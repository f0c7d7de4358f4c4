// UIAnchor and UIStretch: place and size any object by an area: a widget, a panel, a group of widgets, or the screen.
// Rectangles have anchors of their own, which can do more.
//
//   "UIAnchor": {"side": "eTopRight", "pixelOffset": [-10, -10]}
//   "UIStretch": {"container": "#window", "style": "eFillKeepingRatio", "initialSize": [1024, 512]}
#pragma once

#include <optional>

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/base/UIEnum.h"

namespace platform {
class Camera;
}

namespace client {

class UIRoot;
class UIWidget;

// What the two share: the area, and when they follow it. They do so again when the screen changes.
class UIAreaFollower : public StreamDataBehaviour {
 public:
  Ref<SceneObject> container;     // its widget or panel, else the widgets below it, are the area
  Ref<Camera> uiCamera;           // without a container its pixels are; at first the camera of its layer
  bool runOnlyOnce = true;        // switches itself off once it has followed
  Ref<UIWidget> widgetContainer;  // as views of old named the container

  void ScreenSizeChanged();

  void onCreated() override;
  void onEnabled() override;
  void onStarted() override;
  void onUpdate() override;
  void onDestroyed() override;
  static void describe(ClassOf<UIAreaFollower>& c);

 protected:
  // False when there is nothing to follow yet.
  virtual bool follow() = 0;
  // That of widgets is given in the space of `reference`.
  std::optional<Rect> area(const Transform* reference) const;

  Ref<UIRoot> mRoot;

 private:
  void followLater();

  bool mStarted = false;
};

class UIAnchor : public UIAreaFollower {
 public:
  eSide side = eSide::eCenter;
  Vec2 relativeOffset;  // in shares of the area
  Vec2 pixelOffset;     // in units of the area, which for the screen are its pixels

  void UpdateWindowsAnchors() { onUpdate(); }

  static void describe(ClassOf<UIAnchor>& c);

 protected:
  bool follow() override;
};

// Sizes the widget beside it, else the clip region of the panel, else its scale.
class UIStretch : public UIAreaFollower {
 public:
  eUIStretchStyle style = eUIStretchStyle::eNone;
  Vec2 relativeSize{1, 1};  // in shares of the area
  Vec2 initialSize{1, 1};   // whose proportions are kept
  Vec2 borderPadding;       // taken from the size

  static void describe(ClassOf<UIStretch>& c);

 protected:
  bool follow() override;

 private:
  Vec2 sizeIn(Vec2 room) const;
};

}  // namespace client
