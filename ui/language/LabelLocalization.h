// LabelLocalization: puts the translation of its label's text into the label when it first wakes. While a language is
// set, every label of a view gets one.
#pragma once

#include <optional>

#include "ui/base/StreamDataBehaviour.h"

namespace client {

class LabelLocalization : public StreamDataBehaviour {
 public:
  std::string key;  // in the dictionary; when empty, it is made of the label's text

  // The label's text as it was at the first question.
  std::string PrefabText();
  const std::string& Key();
  // An empty text leaves the label as it is.
  void setValue(const std::string& text);
  void OnLocalize();

  void onCreated() override;
  static void describe(ClassOf<LabelLocalization>& c);

 private:
  std::string labelText() const;

  std::optional<std::string> prefab_txt;
};

}  // namespace client
