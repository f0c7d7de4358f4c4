// UIButton: runs callbacks when its object is clicked, and shows its state by colour and by picture.
//
//   "UIButton": {"tweenTarget": "#face", "pressedSprite": "button_down", "onClick": [...]},
//   "BoxCollider2DQuick": {"size": [240, 72]}
//
//   buy.setIsEnabled(gold >= price);   // switches the collider, and shows it
#pragma once

#include <string>

#include "ui/base/EventDelegate.h"
#include "ui/controls/UIButtonColor.h"

namespace platform {
class Sprite;
}

namespace client {

class UI2DSprite;
class UISprite;

class UIButton : public UIButtonColor {
 public:
  EventDelegateList onClick;
  static inline UIButton* current = nullptr;  // whose callbacks run; no other's do meanwhile
  bool dragHighlight = false;                 // it looks pressed also under a drag that began elsewhere

  // For a target that is a UISprite, and for a UI2DSprite. Without one for hovering the normal picture shows; without
  // one for another state the picture stays.
  std::string hoverSprite, pressedSprite, disabledSprite;
  Ref<Sprite> hoverSprite2D, pressedSprite2D, disabledSprite2D;
  bool pixelSnap = false;  // the target takes the size of each picture

  std::string normalSprite();
  void setNormalSprite(const std::string& name);
  // The picture that the target has been given is the normal one from now on.
  void noteNormalSprite();
  Sprite* normalSprite2D();
  void setNormalSprite2D(Sprite* sprite);
  // Show a picture until the next state.
  void SetSpriteStr(const std::string& sp);
  void SetSprite(Sprite* sp);

  // Enabled, and so is its collider. Without a collider the setter switches the component.
  bool GetIsEnabled() const override;
  void SetIsEnabled(bool value) override;
  void SetState(eState state, bool immediate) override;

  virtual void OnClick();
  void OnDragOver() override;
  void OnDragOut() override;

  void onEnabled() override;
  static void describe(ClassOf<UIButton>& c);

 protected:
  void OnInit() override;

 private:
  bool followsDrag() const;

  Ref<UISprite> mSprite;
  Ref<UI2DSprite> mSprite2D;
  std::string mNormalSprite;
  Ref<Sprite> mNormalSprite2D;
};

}  // namespace client
