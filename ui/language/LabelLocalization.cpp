/*
 * Swaps a label's own text for its translation and leaves the label alone once something else has
 * written to it. The text serves as the key, is looked up in Localization, and what the label then
 * shows is kept in m_told, which a later OnLocalize compares with the label.
 */
#include "ui/language/LabelLocalization.h"

#include "core/Classes.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"
#include "ui/language/Localization.h"
#include "ui/text/UILabel.h"

namespace client {

std::string LabelLocalization::labelText() const {
  const UILabel* label = object().get<UILabel>();
  return label ? label->text() : "";
}

std::string LabelLocalization::PrefabText() {
  if (!prefab_txt) prefab_txt = labelText();
  return *prefab_txt;
}

const std::string& LabelLocalization::Key() {
  if (key.empty()) key = Localization::escape(labelText());
  return key;
}

void LabelLocalization::setValue(const std::string& text) {
  if (UILabel* label = object().get<UILabel>(); label && !text.empty()) label->setText(text);
}

void LabelLocalization::OnLocalize() {
  if (!key.empty() && labelText() != m_told) return;  // it is the scripts' by now, or a UILocalize's
  if (!Key().empty()) setValue(Localization::unescape(Localization::Inst().Get(key)));
  m_told = labelText();
}

void LabelLocalization::Start() {
  if (std::exchange(mStarted, true)) return;
  PrefabText();  // label styles know the label by it
  // Must come before OnLocalize: with a key set beforehand, OnLocalize compares the label with
  // m_told and would otherwise leave the text untranslated.
  m_told = labelText();
  OnLocalize();
}

void LabelLocalization::describe(ClassOf<LabelLocalization>& c) {
  c.name("LabelLocalization").base<StreamDataBehaviour>();
  c.open("key", &LabelLocalization::key).save("mStarted", &LabelLocalization::mStarted);
  c.msg("OnLocalize", &LabelLocalization::OnLocalize).msg("Value", &LabelLocalization::setValue);
  FOR_SCRIPTS(PrefabText, Key);
  copiesKnow(c, &LabelLocalization::m_told);
}

}  // namespace client
