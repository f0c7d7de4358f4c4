// Small components that keep an object of a view fitted: to the screen, whatever its shape; to a place; to a scale.
//
//   {"name": "backdrop", "UITexture": {...}, "AutoFullScreenBG": {"isUpdateAdjust": true}}
//   {"name": "blocker", "UIWidget": {}, "AutoBoxCollider": {}}
#pragma once

#include <optional>

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class UISprite;

// Adjusts before it is seen and when the screen changes; and, if it is told to, when it is created and in every frame.
class ScreenFitter : public StreamDataBehaviour {
 public:
  bool isAwakeAdjust = false, isUpdateAdjust = false;
  virtual void Adjust() = 0;

  void onCreated() override;
  void onEnabled() override;
  void onStarted() override { FitToNewScreen(); }
  void onUpdate() override;
  static void describe(ClassOf<ScreenFitter>& c);

 private:
  void FitToNewScreen();
  void Fit();
  std::optional<Vec2> m_screen;  // to which it was fitted last
};

// A pick box over the whole screen, so that no tap gets past its view.
class AutoBoxCollider final : public ScreenFitter {
 public:
  Ref<UISprite> background;  // may be none

  bool IsThrough() const { return isThrough; }
  void setIsThrough(bool through);
  void SetThrough();
  // The background dims, or shows nothing.
  void SetBg(bool isShowMask);
  void Adjust() override;

  void onCreated() override;
  void onUpdate() override { Adjust(); }  // its view may slide or grow
  static void describe(ClassOf<AutoBoxCollider>& c);

 private:
  bool isThrough = false;
};

// A widget in the screen's middle that covers it; or, not forced, grows from its own size as the screen does.
class AutoFullScreenBG final : public ScreenFitter {
 public:
  bool isForceFullScreen = true, isNeedExtendBg = true;
  Vec2 extendSize{5, 5};

  void Adjust() override;

  void onCreated() override;
  static void describe(ClassOf<AutoFullScreenBG>& c);

 private:
  int32_t originalW = 0, originalH = 0;
};

// In the world mode a child of the interface's root follows a target. Else it can be pinned where it is.
class AutoUpdatePosition final : public StreamDataBehaviour {
 public:
  bool isWorld = false;
  Ref<Transform> target;

  bool IsFixedPos() const { return isFixedPos; }
  void setIsFixedPos(bool fixed);
  void AutoPos();

  void onCreated() override { setIsFixedPos(isFixedPos); }
  void onEnabled() override;
  void onLate() override { AutoPos(); }
  static void describe(ClassOf<AutoUpdatePosition>& c);

 private:
  bool isFixedPos = false;
  Vec3 lastPos;
};

// Keeps a scale; in the world mode as the root measures it, however its parents are scaled.
class AutoUpdateScale final : public StreamDataBehaviour {
 public:
  bool isWorld = true;
  Vec3 fixScale;

  void AutoScale();

  void onLate() override { AutoScale(); }
  static void describe(ClassOf<AutoUpdateScale>& c);
};

// Keeps one object where another is.
class UIBindPosition final : public Component {
 public:
  Ref<SceneObject> bindGO, target;

  void onEnabled() override;
  void onLate() override;
  static void describe(ClassOf<UIBindPosition>& c);
};

struct UIToolUtil {
  // Around the rectangles of all widgets at and below the transform, each taken in its own space; empty without any.
  static Bounds GetTransformBounds(const Transform& tran, bool containInactive);
};

}  // namespace client
