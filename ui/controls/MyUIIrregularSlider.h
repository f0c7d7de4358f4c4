// MyUIIrregularSlider: two bars side by side, for a value and for what would be added to it. The way to the maximum is
// cut into stages, each with its own share of the length.
//
//   slider.SetStageNum({100}, {0.5, 0.5}, 1000);   // the first 100 take half of it
//   slider.F_SetValueEx(0, 0);                     // or the first growth begins at the length that the view gives it
//   slider.F_SetValue(50, 500);
#pragma once

#include <vector>

#include "ui/controls/MyUISlider.h"

namespace client {

class MyUIIrregularSlider : public StreamDataBehaviour {
 public:
  Ref<UISprite> firstBG, secondBG;
  bool isNeedSecondBg = false;
  float m_GrowTime = 0.8f;   // seconds for each bar; filled ones take half
  bool isAutoClear = false;  // a bar whose width has grown full is emptied

  Ref<UILabel> m_lblText;  // shows the sum
  eUISlideShowType progressType = eUISlideShowType::Data;
  int32_t decimalDigits = 0;

  double m_MaxVal = 0;
  double m_CurVal = 0, m_CurSecondVal = 0;  // new ones count when the bars have grown

  // The upper ends of the stages, ascending, and their shares. The maximum ends the last one.
  void SetStageNum(std::vector<double> stageList, std::vector<double> stageRateList, double maxVal);
  // How much of the length a value takes.
  float fractionOf(double value) const;

  void F_SetValueEx(double val, double secondVal);
  // The first bar grows, then the second. Nothing happens unless the first value changes.
  void F_SetValue(double val, double secondVal);

  int32_t V_ImgBaseWidth();
  int32_t V_SecondImgBaseWidth();

  void onDestroyed() override { m_growth.stop(); }
  static void describe(ClassOf<MyUIIrregularSlider>& c);

 private:
  void placeSecond(float firstFraction);
  void AnimEnd();
  void growSecond();
  void secondEnded();
  void commit(double val, double secondVal);

  BarGrowth m_growth;
  std::vector<double> stageNumList, curStageRateList;
  double nextVal = 0, nextSecondVal = 0;
  int32_t m_ImgBaseWidth = 0, m_SecondImgBaseWidth = 0;
  int32_t tweenBeginTime = 0;  // milliseconds

  // Only stored.
  Ref<UISprite> cursor;
  int32_t cursor_offset = 0;
};

}  // namespace client
