/*
 * Keeps renderers that aren't widgets in step with the interface around them. UILayer draws them
 * just after a sprite, told by that sprite's render callback; UIEffectClip hands a panel's clip
 * region to their materials; UIEffectSortOrderBind gives them the panel's sorting order. These
 * three work on a gathered list of renderers, so one that is added later counts only after the
 * list is gathered again. UIActiveBinderComponent instead shows, hides and places a separate
 * object along with its own.
 */
#include "ui/views/UIEffects.h"

#include "platform/gfx/particles/particle_renderer.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"
#include "ui/panels/UIDrawCall.h"
#include "ui/panels/UIPanel.h"
#include "ui/sprites/UIBasicSprite.h"

namespace client {

namespace {

// What follows a panel does so after the panels have had their update, so that it is right in the same frame.
constexpr int kAfterPanels = 10002;

}  // namespace

// --- UILayer

void UILayer::F_InitMatList() {
  m_MatList.clear();
  for (Renderer* renderer : object().getAllInChildren<Renderer>(true)) {
    if (!renderer->is<MeshRenderer>() && !renderer->is<SkinnedMeshRenderer>() && !renderer->is<ParticleRenderer>())
      continue;
    if (!renderer->sharedMaterial()) continue;
    m_MatList.push_back(renderer);
    // A starting value that holds until the sprite's first callback sets the real one.
    renderer->material()->setRenderQueue(3500);
  }
}

void UILayer::F_SetBackUI(UIBasicSprite* sp) {
  // Must come before m_BackUI changes, or the old sprite would go on calling UpdateDepth().
  // Setting the same sprite again leaves a single callback.
  if (m_BackUI) m_BackUI->removeOnRender(bind<&UILayer::UpdateDepth>(this));
  m_BackUI = sp;
  if (sp) sp->addOnRender(bind<&UILayer::UpdateDepth>(this));
}

void UILayer::UpdateDepth(Material& ofSprite) {
  const UIDrawCall* drawCall = m_BackUI ? m_BackUI->drawCall() : nullptr;
  for (const Ref<Renderer>& renderer : m_MatList) {
    Material* material = renderer ? renderer->material() : nullptr;
    if (!material) continue;
    // One behind the sprite: with the sprite at 3004 the effects get 3005 and are drawn over it.
    material->setRenderQueue(ofSprite.renderQueue() + 1);
    if (drawCall) renderer->sortingOrder = drawCall->sortingOrder();  // it counts before the queue
  }
}

void UILayer::onStarted() {
  F_InitMatList();
  const Transform* above = transform().parent();
  // A sprite that was set already goes through here as well, because setting the field alone adds
  // no callback. Otherwise the search starts at the parent, so a sprite on this very object isn't
  // taken.
  F_SetBackUI(m_BackUI || !above ? m_BackUI.get() : above->object().getInParent<UIBasicSprite>(true));
}

void UILayer::describe(ClassOf<UILayer>& c) {
  c.name("CCore.UI.UILayer").base<Component>();
  c.open("m_BackUI", &UILayer::m_BackUI);
  c.msg("F_InitMatList", &UILayer::F_InitMatList).msg("F_SetBackUI", &UILayer::F_SetBackUI);
}

// --- UIEffectClip

void UIEffectClip::ResetPanel() {
  m_TargetPanel = UIPanel::Find(transform());
  UpdateMatList();
}

void UIEffectClip::UpdateMatList() {
  const std::vector<Renderer*> renderers = object().getAllInChildren<Renderer>(true);
  matList.assign(renderers.begin(), renderers.end());
  UpdateClipRange();
}

// worldRange() needs the panel's parent to convert from, so a panel without one has no region.
bool UIEffectClip::hasRegion() const { return m_TargetPanel && m_TargetPanel->transform().parent(); }

Vec4 UIEffectClip::worldRange() const {
  const Transform& panel = m_TargetPanel->transform();
  const Vec4 cr = m_TargetPanel->drawCallClipRange;
  // The range holds a centre in x and y and half sizes in z and w. A panel at (100, 50) with (0,
  // -20, 200, 150) has its centre at (100, 30) in its parent's space, and corners at (-100, 180)
  // and (300, -120). The result has the top left in x and y, the bottom right in z and w.
  const Vec2 centre = Vec2(cr) + Vec2(panel.localPosition()), toTopLeft(-cr.z, cr.w);
  return {Vec2(panel.parent()->toWorld(Vec3(centre + toTopLeft, 0))),
          Vec2(panel.parent()->toWorld(Vec3(centre - toTopLeft, 0)))};
}

void UIEffectClip::UpdateClipRange() {
  if (!hasRegion()) return;
  // Kept for onLate(), which writes to the materials again only when the region differs from this.
  applied_ = worldRange();
  for (const Ref<Renderer>& renderer : matList) {
    if (!renderer) continue;
    for (Material* material : renderer->materials())
      if (material) {
        material->setVector(UIDrawCall::ClipRange[0], applied_);
        // One that clips nothing has the screen's size, but may lie beside the middle.
        material->setFloat("_ClipOff", !m_TargetPanel->hasClipping());
      }
  }
}

void UIEffectClip::onLate() {
  if (m_TargetPanel != UIPanel::Find(transform())) ResetPanel();  // it was dragged out of its list
  if (hasRegion() && worldRange() != applied_) UpdateClipRange();
}

void UIEffectClip::describe(ClassOf<UIEffectClip>& c) {
  c.name("CCore.UI.UIEffectClip").base<Component>().order(kAfterPanels);
  c.msg("ResetPanel", &UIEffectClip::ResetPanel).msg("UpdateMatList", &UIEffectClip::UpdateMatList);
  c.msg("UpdateClipRange", &UIEffectClip::UpdateClipRange);
}

// --- UIEffectSortOrderBind

void UIEffectSortOrderBind::UpdateRenderList() {
  const std::vector<Renderer*> renderers = object().getAllInChildren<Renderer>(true);
  list.assign(renderers.begin(), renderers.end());
  ResetSortingOrder();
}

void UIEffectSortOrderBind::ResetSortingOrder() {
  // The offset sets an effect apart from its panel: order 20 with offset 3 gives 23.
  for (const Ref<Renderer>& renderer : list)
    if (renderer) renderer->sortingOrder = m_SortOrder + orderOffset;
}

void UIEffectSortOrderBind::follow(bool always) {
  // It may have been dragged away from one that it found itself, or is a copy that lies elsewhere.
  if (!m_TargetPanel || m_TargetPanel.get() == m_found.get()) m_TargetPanel = m_found = UIPanel::Find(transform());
  const UIPanel* panel = m_TargetPanel.get();
  if (!panel) return;
  // A panel whose own order is 0 counts with its mDCSortOrder.
  const int32_t order = panel->sortingOrder() != 0 ? panel->sortingOrder() : panel->mDCSortOrder;
  // The exchange stands first so that the new order is stored even when always is what causes the
  // update.
  if (std::exchange(m_SortOrder, order) != order || always) ResetSortingOrder();
}

void UIEffectSortOrderBind::onStarted() {
  // Gets the order while the list is still empty; UpdateRenderList() then fills the list and
  // applies it.
  follow(false);
  if (m_TargetPanel) UpdateRenderList();
}

void UIEffectSortOrderBind::describe(ClassOf<UIEffectSortOrderBind>& c) {
  using B = UIEffectSortOrderBind;
  c.name("CCore.UI.UIEffectSortOrderBind").base<Component>().order(kAfterPanels);
  c.open("m_TargetPanel", &B::m_TargetPanel).open("orderOffset", &B::orderOffset).open("isForce", &B::isForce);
  c.msg("UpdateRenderList", &B::UpdateRenderList).msg("ResetSortingOrder", &B::ResetSortingOrder);
  c.open("m_SortOrder", +[](const B& bind) { return bind.m_SortOrder; });
  // Without m_found a copy would take the panel found by the first one for a panel set from
  // outside, and stay with it.
  copiesKnow(c, &B::m_found);
}

// --- UIActiveBinderComponent

void UIActiveBinderComponent::SetTarget(SceneObject* go) {
  target = go;
  // From the target to this object. With this at x 10 and the target at 4 it is 6; when this moves
  // to 15, the target is placed at 9.
  if (go) offsetPos = transform().position() - go->transform().position();
}

// The target of another one's copy stays the other one's.
void UIActiveBinderComponent::onCreated() {
  const auto* follower = target ? target->get<UIActiveBinderComponentRef>() : nullptr;
  if (follower && follower->binder && follower->binder.get() != this) target = nullptr;
}

void UIActiveBinderComponent::placeTarget(bool active) {
  if (!target) return;
  // Moved before it is switched on, so that it doesn't appear in its old place.
  target->transform().setPosition(transform().position() - offsetPos);
  target->setActive(active);
}

void UIActiveBinderComponent::SetValue(bool val) {
  value = val;
  // Hiding works at once, even while this object is inactive. Showing then waits for onEnabled(),
  // which reads the stored value.
  if (!val || object().activeInHierarchy()) placeTarget(val);
}

void UIActiveBinderComponent::onEnabled() {
  if (value) placeTarget(true);
}

void UIActiveBinderComponent::onDisabled() {
  // Leaves value as it is, so that the target comes back when this object is enabled again.
  if (target) target->setActive(false);
}

void UIActiveBinderComponent::describe(ClassOf<UIActiveBinderComponent>& c) {
  using B = UIActiveBinderComponent;
  c.name("CCore.UI.UIActiveBinderComponent").base<Component>();
  c.save("target", &B::target).save("offsetPos", &B::offsetPos).save("value", &B::value);
  c.msg("SetTarget", &B::SetTarget).msg("SetValue", &B::SetValue);
}

void UIActiveBinderComponentRef::describe(ClassOf<UIActiveBinderComponentRef>& c) {
  c.name("CCore.UI.UIActiveBinderComponentRef").base<Component>();
  c.open("binder", &UIActiveBinderComponentRef::binder);
}

}  // namespace client
