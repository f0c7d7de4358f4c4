// UILabelMark: the number by which label styles know the label beside it. It applies the current language's style when
// it wakes.
#pragma once

#include "core/Platform.h"
#include "platform/object/component.h"

namespace client {

class UILabelMark : public Component {
 public:
  int32_t m_hashID = 0;  // of the label's path in its view; 0: none

  // Gives a label of the view at `root` a mark, which is applied at once if the label is awake.
  static UILabelMark& addTo(Component& label, const Transform* root);

  // The language has a style for it.
  bool StyleEnable() const;
  void Apply();

  void onCreated() override { Apply(); }
  static void describe(ClassOf<UILabelMark>& c);
};

}  // namespace client
