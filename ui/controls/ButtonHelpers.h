// Small components that make their object a kind of button.
#pragma once

#include <string>

#include "ui/events/UIKeyNavigation.h"

namespace client {

class UISprite;

// A click shows or hides an object.
class UIButtonActivate : public StreamDataBehaviour {
 public:
  Ref<SceneObject> target;
  bool state = true;

  void OnClick();
  static void describe(ClassOf<UIButtonActivate>& c);
};

// Key navigation as views of old stored it.
class UIButtonKeys : public UIKeyNavigation {
 public:
  Ref<UIButtonKeys> selectOnClick, selectOnUp, selectOnDown, selectOnLeft, selectOnRight;

  // Each becomes the link of its direction, where there is none yet.
  void Upgrade();
  void onEnabled() override;
  static void describe(ClassOf<UIButtonKeys>& c);
};

// Shows its state by pictures alone. A name that the atlas lacks leaves the picture as it is.
class UIImageButton : public StreamDataBehaviour {
 public:
  Ref<UISprite> target;  // none: the first at or below its object
  std::string normalSprite, hoverSprite, pressedSprite, disabledSprite;
  bool pixelSnap = true;

  // Its collider.
  bool isEnabled() const;
  void setIsEnabled(bool value);
  void UpdateImage();
  void SetSprite(const std::string& name);
  void OnHover(bool isOver);
  void OnPress(bool isPressed);

  void onEnabled() override;
  static void describe(ClassOf<UIImageButton>& c);
};

}  // namespace client
