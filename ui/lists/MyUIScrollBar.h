// MyUIScrollBar: a scroll bar whose handle is always a tenth of its track, and hides while the content fits. Its two
// buttons, if it has them, move it by a step, and again and again while they are held.
#pragma once

#include "ui/controls/UIScrollBar.h"

namespace client {

class UIButton;

class MyUIScrollBar : public UIScrollBar {
 public:
  Ref<UIButton> minusBtn, addBtn;
  float btnStep = 0.1f;

  void ForceUpdate() override;

  void minusClickHandler(SceneObject*, int32_t) { step(-1); }
  void addClickHandler(SceneObject*, int32_t) { step(1); }
  void minusPressHandler(SceneObject*, bool pressed, int32_t) { hold(-1, pressed); }
  void addPressHandler(SceneObject*, bool pressed, int32_t) { hold(1, pressed); }

  void onDisabled() override { stopRepeating(); }
  static void describe(ClassOf<MyUIScrollBar>& c);

 protected:
  void OnStart() override;

 private:
  void step(float sign);
  void hold(float sign, bool pressed);
  void startRepeating();
  void repeat() { step(m_heldSign); }
  void stopRepeating();

  float m_heldSign = 0;
  int32_t _intervalId = 0;
};

}  // namespace client
