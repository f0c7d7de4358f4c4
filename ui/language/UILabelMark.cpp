#include "ui/language/UILabelMark.h"

#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "ui/language/UILabelStyleManager.h"

namespace client {

UILabelMark& UILabelMark::addTo(Component& label, const Transform* root) {
  const int32_t hash = UILabelStyleManager::GetNewLabelHashCode(label, root);
  for (UILabelMark* mark : label.object().getAll<UILabelMark>())
    if (mark->m_hashID == hash) return *mark;
  UILabelMark& mark = label.object().add<UILabelMark>();
  mark.m_hashID = hash;
  if (label.object().activeInHierarchy()) mark.Apply();
  return mark;
}

bool UILabelMark::StyleEnable() const { return UILabelStyleManager::ContainsStyle(m_hashID); }

void UILabelMark::Apply() {
  if (m_hashID != 0) UILabelStyleManager::ApplyUILabelStyle(m_hashID, transform());
}

void UILabelMark::describe(ClassOf<UILabelMark>& c) {
  c.name("UILabelMark").base<Component>().open("m_hashID", &UILabelMark::m_hashID);
}

}  // namespace client
