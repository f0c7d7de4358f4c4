#include "ui/panels/ChangeEffectRenderQ.h"

#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "ui/panels/UIPanel.h"

namespace client {

void ChangeEffectRenderQ::onStarted() {
  if (!m_Target) m_Target = object().getInParent<UIPanel>();
  ChangeRenderQ(object());
}

void ChangeEffectRenderQ::ChangeRenderQ(SceneObject& go) const {
  if (!m_Target) return;
  const int32_t panel = m_Target->sortingOrder() != 0 ? m_Target->sortingOrder() : 1;
  for (Renderer* renderer : go.getAllInChildren<Renderer>(true)) renderer->sortingOrder = panel + m_StepQ;
}

void ChangeEffectRenderQ::describe(ClassOf<ChangeEffectRenderQ>& c) {
  c.name("Varnel.CommonSystem.Proxy.ChangeEffectRenderQ").base<KerrowBehaviour>();
  c.open("m_Target", &ChangeEffectRenderQ::m_Target).open("m_StepQ", &ChangeEffectRenderQ::m_StepQ);
  c.msg("SetStep", &ChangeEffectRenderQ::SetStep);
}

}  // namespace client
