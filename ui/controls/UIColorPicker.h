// UIColorPicker: paints the UITexture beside it with all hues, from black below to white above, and lets the player
// pick one.
//
//   "UITexture": {"mWidth": 200, "mHeight": 120}, "UIColorPicker": {"selectionWidget": "#ring"}, and a collider
#pragma once

#include "platform/base/math.h"
#include "ui/base/EventDelegate.h"

namespace platform {
class Texture2D;
}

namespace client {

class UITexture;
class UIWidget;

class UIColorPicker : public StreamDataBehaviour {
 public:
  Color value = Color::white();
  Ref<UIWidget> selectionWidget;  // is moved to the picked point
  EventDelegateList onChange;
  static inline UIColorPicker* current = nullptr;  // whose callbacks run

  // The colour at a point of the picture; both run from 0 to 1.
  static Color Sample(float x, float y);
  // These pick: what is under the pointer, a point, and a colour, for which the nearest point is marked and answered.
  void Sample();
  void Select(Vec2 point);
  Vec2 Select(Color color);

  void OnPress(bool pressed);
  void OnDrag();
  void OnPan(Vec2 delta);

  void onStarted() override;
  void onDestroyed() override;
  static void describe(ClassOf<UIColorPicker>& c);

 private:
  Vec2 pointOfPixel(int32_t index) const;
  void picked(Vec2 point, Color color);

  Ref<UITexture> mUITex;
  Ref<Texture2D> mTex;
  Vec2 mPos;
  int32_t mWidth = 0, mHeight = 0;
};

}  // namespace client
