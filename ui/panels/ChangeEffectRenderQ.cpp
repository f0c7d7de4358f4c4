#include "ui/panels/ChangeEffectRenderQ.h"

#include "core/Classes.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "ui/panels/UIPanel.h"

namespace client {

constexpr int kAfterPanels = 10002;  // they know their places then

void ChangeEffectRenderQ::onStarted() {
  if (!m_Target) m_Target = object().getInParent<UIPanel>();
  ChangeRenderQ(object());
}

void ChangeEffectRenderQ::ChangeRenderQ(SceneObject& go) const {
  if (!m_Target) return;
  for (Renderer* renderer : go.getAllInChildren<Renderer>(true)) renderer->sortingOrder = panelOrder() + m_StepQ;
}

// One without an order of its own has that of its place among the panels, which changes when views open.
int32_t ChangeEffectRenderQ::panelOrder() const {
  return m_Target->sortingOrder() != 0 ? m_Target->sortingOrder() : std::max(1, m_Target->mDCSortOrder);
}

void ChangeEffectRenderQ::onLate() {
  if (m_Target && std::exchange(m_panelOrder, panelOrder()) != panelOrder()) ChangeRenderQ(object());
}

void ChangeEffectRenderQ::describe(ClassOf<ChangeEffectRenderQ>& c) {
  c.name("Varnel.CommonSystem.Proxy.ChangeEffectRenderQ").base<KerrowBehaviour>().order(kAfterPanels);
  c.open("m_Target", &ChangeEffectRenderQ::m_Target).open("m_StepQ", &ChangeEffectRenderQ::m_StepQ);
  c.msg("SetStep", &ChangeEffectRenderQ::SetStep);
  FOR_SCRIPTS(ChangeRenderQ);
}

}  // namespace client
