// UILocalize: gives its widget the text of a key in UILocalization, also whenever the language changes: a label shows
// it, an input field takes it as its placeholder, and a sprite as the name of its picture.
#pragma once

#include "ui/base/StreamDataBehaviour.h"

namespace client {

class UILocalize : public StreamDataBehaviour {
 public:
  std::string key;  // when empty, the label's text

  // An empty text changes nothing.
  void setValue(const std::string& text);
  void OnLocalize();

  void onStarted() override;
  void onEnabled() override;
  static void describe(ClassOf<UILocalize>& c);

 private:
  bool mStarted = false;
};

}  // namespace client
