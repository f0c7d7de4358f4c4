// UILabelMark: the number by which label styles know the label beside it. It applies the current language's style once,
// before scripts see the view, or else when it first wakes.
#pragma once

#include "core/Platform.h"
#include "platform/object/component.h"

namespace client {

class UILabelMark : public Component {
 public:
  int32_t m_hashID = 0;  // of the label's path in its view; 0: none

  // Gives a label of the view at `root` a mark and its style.
  static UILabelMark& addTo(Component& label, const Transform* root);

  // The language has a style for it.
  bool StyleEnable() const;
  void Apply();

  void onCreated() override { start(); }
  static void describe(ClassOf<UILabelMark>& c);

 private:
  void start();

  bool mStarted = false;  // also in copies, whose looks are the scripts'
};

}  // namespace client
