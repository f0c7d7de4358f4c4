// VrnLabel: a label that floats over something in the world. Its UIScale chooses by the camera's distance whether it is
// shown, how large and how high.
#pragma once

#include "ui/text/UILabel.h"

namespace client {

class VrnLabel : public UILabel {
 public:
  VrnLabel();
  void _UseInfo(const VrnAttachFontInfo& info) override;
  static void describe(ClassOf<VrnLabel>& c);
};

}  // namespace client
