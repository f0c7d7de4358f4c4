// LabelLocalization: puts the translation of its label's text into the label, once: afterwards the text is the
// scripts'. While a language is set every label of a view gets one, which does so before scripts see the view; another
// does when it first wakes.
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
  // Also whenever the toolkit's table (UILocalization) changes its language.
  void OnLocalize();
  // The first OnLocalize, unless it or its original had that already.
  void Start();

  void onCreated() override { Start(); }
  static void describe(ClassOf<LabelLocalization>& c);

 private:
  std::string labelText() const;

  std::optional<std::string> prefab_txt;
  std::string m_told;  // what the label showed last by it
  bool mStarted = false;
};

}  // namespace client
