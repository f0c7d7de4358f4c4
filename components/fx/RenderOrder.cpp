/*
 * Sets render queues in two ways. RenderLayer writes one absolute queue to the materials of its
 * own object, and its subclass only changes whether particles and trails use the shared one.
 * EffectRendererComponent passes a list to a single manager, which raises each shared material
 * once, relative to the queue it had.
 */
#include "components/fx/RenderOrder.h"

#include "platform/gfx/particles/particle_renderer.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

int32_t RenderLayer::F_GetRenderLayer() {
  // The sum is stored in the field, so 5 becomes 3005 and stays so at later calls.
  if (v_CurLayer <= 999) v_CurLayer += 3000;
  return v_CurLayer;
}

void RenderLayer::onStarted() {
  const auto put = [queue = F_GetRenderLayer()](Renderer* renderer, bool shared) {
    if (!renderer) return;
    if (Material* material = shared ? renderer->sharedMaterial() : renderer->material())
      material->setRenderQueue(queue);
  };
  put(object().get<MeshRenderer>(), true);
  if (auto* particles = object().get<ParticleSystem>()) put(&particles->renderer(), changesShared());
  put(object().get<TrailRenderer>(), changesShared());
}

void RenderLayer::describe(ClassOf<RenderLayer>& c) {
  c.name("FX.EffectMake.RenderLayer").base<Component>().open("v_CurLayer", &RenderLayer::v_CurLayer);
  c.msg("F_GetRenderLayer", &RenderLayer::F_GetRenderLayer);
}

void RenderLayerShare::describe(ClassOf<RenderLayerShare>& c) {
  c.name("FX.EffectMake.RenderLayerShare").base<RenderLayer>();
}

EffectMatRQMgr& EffectMatRQMgr::Instance() {
  static EffectMatRQMgr one;
  return one;
}

void EffectMatRQMgr::ReSetMatRQ(const Renderer& ren) {
  Material* material = ren.sharedMaterial();
  if (!material || !m_met.insert(material->instanceId()).second) return;
  const int32_t queue = material->renderQueue();
  // Counted by the queue read before the write: three materials at 3000 get 3001, 3002 and 3003.
  material->setRenderQueue(queue + ++m_raised[queue]);
}

void EffectRendererComponent::onCreated() {
  // Goes backwards because later calls get higher queues, and the first entry must end up highest.
  for (size_t i = RenderList.size(); i-- > 0;)
    if (RenderList[i]) EffectMatRQMgr::Instance().ReSetMatRQ(*RenderList[i]);
  setEnabled(false);
}

void EffectRendererComponent::describe(ClassOf<EffectRendererComponent>& c) {
  c.name("EffectRendererComponent").base<Component>().open("RenderList", &EffectRendererComponent::RenderList);
}

}  // namespace client
