// FilterScript: the mask of a guide. A texture over the whole screen dims everything but one widget: its hole is kept
// on that.
//
//   "FilterScript": {"m_Texutre": "#mask", "m_Filter": "#target"}
#pragma once

#include "ui/base/StreamDataBehaviour.h"

namespace client {

class UITexture;
class UIWidget;

class FilterScript : public StreamDataBehaviour {
 public:
  Ref<UITexture> m_Texutre;
  Ref<UIWidget> m_Filter;
  // The picture's size, and that of the clear part in its middle.
  float texW = 128, texH = 128, texFilterW = 115, texFilterH = 115;

  // How many times the hole is larger than the widget.
  float ScaleVal() const { return scaleVal; }
  void setScaleVal(float value);
  void F_RefreshUVArea();

  void onStarted() override { F_RefreshUVArea(); }
  void onUpdate() override { F_RefreshUVArea(); }
  static void describe(ClassOf<FilterScript>& c);

 private:
  void prepareMask();

  float scaleVal = 1.2f;
  int32_t m_preparedTexture = 0;  // its id
};

}  // namespace client
