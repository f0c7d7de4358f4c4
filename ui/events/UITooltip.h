// UITooltip: the one window that shows a text at the pointer. It fades in, and out again when the object that asked for
// it loses its tooltip.
//
//   void Item::OnTooltip(bool show) { UITooltip::Show(show ? description : ""); }
#pragma once

#include <string>
#include <vector>

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"

namespace platform {
class Camera;
}

namespace client {

class UILabel;
class UISprite;
class UIWidget;

class UITooltip : public StreamDataBehaviour {
 public:
  // No text hides it. Without a window these do nothing.
  static void Show(const std::string& text);
  static void ShowText(const std::string& text) { Show(text); }
  static void Hide() { Show(""); }
  static bool isVisible() { return mInstance && mInstance->mTarget == 1; }

  Ref<Camera> uiCamera;  // none: that of its layer
  Ref<UILabel> text;
  Ref<UISprite> background;      // is fitted round the text; both have their pivot at the top left
  Ref<SceneObject> tooltipRoot;  // the anchors below it follow a move
  float appearSpeed = 10;
  bool scalingTransitions = true;

  void onCreated() override;
  void onDestroyed() override;
  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<UITooltip>& c);

 protected:
  virtual void SetAlpha(float value);
  virtual void SetText(const std::string& tooltipText);

 private:
  void fitBackground();
  void placeAt(Vec2 pointer);

  static inline Ref<UITooltip> mInstance;  // the latest of those that live
  Ref<SceneObject> mTooltip;               // whose it is
  float mTarget = 0, mCurrent = 0;
  Vec3 mPos;
  Vec2 mSize;
  std::vector<Ref<UIWidget>> mWidgets;
};

}  // namespace client
