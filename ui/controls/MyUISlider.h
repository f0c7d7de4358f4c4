// MyUISlider: a bar for health or experience. It shows a value against a maximum, grows to a new one, and writes the
// numbers on a label.
//
//   "MyUISlider": {"m_FG": "#bar", "m_lblText": "#numbers", "m_Dir": "Forward"}
//   experience.F_SetValue(80, 100);
//   experience.F_SetValue(20, 200);    // a level up: fills, empties, and grows to a tenth
//
// The bar is a filled sprite, or has its pivot on the left and its full width at first.
#pragma once

#include "core/Enum.h"
#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/controls/BarGrowth.h"

namespace client {

class UILabel;

// Which changes take time: none; all; gains, with a level up when the maximum grows; all but for a gain that makes the
// bar shorter.
CLIENT_ENUM(eUISlideGrowDir, None, Negative, Forward, Both);
// "30/100" or "30%".
CLIENT_ENUM(eUISlideShowType, Data, Percentage);

class MyUISlider : public StreamDataBehaviour {
 public:
  Ref<UISprite> m_FG, m_BG;
  eUISlideGrowDir m_Dir = eUISlideGrowDir::Both;
  float m_GrowTime = 0.8f;   // seconds
  bool isAutoClear = false;  // a bar whose width has grown full is emptied

  Ref<UILabel> m_lblText;
  eUISlideShowType progressType = eUISlideShowType::Data;
  int32_t decimalDigits = 0;  // 2 gives whole per cents

  // Both keep to the bar's end; for the cursor that of a filled bar is its full one.
  Ref<UISprite> cursor;
  int32_t cursor_offset = 0;
  Ref<Transform> effectTrans;

  double m_MaxVal = 0;  // 0: it has shown nothing yet, and the next value comes without growth
  int32_t m_W1 = 0;     // the width for the last value, were it more than the full one

  // At once. It ends a growth that is under way.
  void F_SetValueEx(double val, double maxVal);
  // With growth. One that is under way jumps to its end first.
  void F_SetValue(double val, double maxVal);
  // These two change neither value nor label. The first widens a sized bar; F_SetValueEx(max, max) fills any.
  void F_SetFullVal();
  void F_ClearInfo();
  // Stops the effect and a fill that grows. A width grows on to its end.
  void ClearData();

  bool isFilled() const;
  float GetFillVal() const;  // 1 unless it is
  int32_t V_ImgBaseWidth();
  void setV_ImgBaseWidth(int32_t width);
  Vec2 GetFgSize() const;
  void SetFgSize(Vec2 size);
  Vec2 GetBgSize() const;
  void SetBgSize(Vec2 size);

  void onDestroyed() override {
    m_growth.stop();
    m_markerSteps.stop();
  }
  static void describe(ClassOf<MyUISlider>& c);

 private:
  void change(double val, double maxVal);
  void grow(double share);
  void levelUp();
  void refill();
  void AnimEnd();
  void commit(double val, double maxVal);
  void placeMarkers();
  void followWithMarkers();

  BarGrowth m_growth;
  double m_CurVal = 0;
  int32_t m_ImgBaseWidth = 0;
  int32_t tweenBeginTime = 0;  // milliseconds
  std::optional<float> effectTransStartX;
  EveryFrame m_markerSteps;  // for as long as a growth may take
};

}  // namespace client
