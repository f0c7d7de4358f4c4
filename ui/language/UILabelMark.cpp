/*
 * Ties a label to its style by the hash of its path and applies that style once. addTo finds a
 * mark with this hash or adds one, then starts it; the saved mStarted keeps a later wake from
 * applying the style again over changes made since.
 */
#include "ui/language/UILabelMark.h"

#include <algorithm>

#include "core/Classes.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "ui/language/UILabelStyleManager.h"

namespace client {

UILabelMark& UILabelMark::addTo(Component& label, const Transform* root) {
  const int32_t hash = UILabelStyleManager::GetNewLabelHashCode(label, root);
  const std::vector<UILabelMark*> marks = label.object().getAll<UILabelMark>();
  const auto known = std::ranges::find(marks, hash, &UILabelMark::m_hashID);
  UILabelMark& mark = known != marks.end() ? **known : label.object().add<UILabelMark>();
  mark.m_hashID = hash;
  mark.start();
  return mark;
}

void UILabelMark::start() {
  // The hash is tested first: a mark that wakes before addTo has numbered it must not count as
  // started.
  if (m_hashID != 0 && !std::exchange(mStarted, true)) Apply();
}

bool UILabelMark::StyleEnable() const { return UILabelStyleManager::ContainsStyle(m_hashID); }

void UILabelMark::Apply() {
  if (m_hashID != 0) UILabelStyleManager::ApplyUILabelStyle(m_hashID, transform());
}

void UILabelMark::describe(ClassOf<UILabelMark>& c) {
  c.name("UILabelMark").base<Component>().open("m_hashID", &UILabelMark::m_hashID);
  c.save("mStarted", &UILabelMark::mStarted);
  FOR_SCRIPTS(StyleEnable, Apply);
}

}  // namespace client
