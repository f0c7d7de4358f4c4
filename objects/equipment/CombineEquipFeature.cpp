#include "objects/equipment/CombineEquipFeature.h"

#include <algorithm>

#include "components/GameObjectOption.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/registry/registry.h"

namespace client {

void CombineEquipFeature::OnEquiptChandedComplete(const OnEquipChanged& onChanged) {
  const SuitResource suit = CombineCase ? CheckCanCombine() : SuitResource();
  if (suit && ChangeToCombineState(suit))
    onChanged(wholeOf(*m_model), -1);  // a flash of the hidden part wouldn't be seen
  else
    ChangeToMulti();
}

void CombineEquipFeature::OnDyed() {
  if (m_model && !CheckCanCombine()) ChangeToMulti();
}

static std::optional<Color> colorOf(const SceneObject* node) {
  const auto* renderer = node ? node->get<Renderer>() : nullptr;
  return renderer && renderer->sharedMaterial() ? std::optional(renderer->sharedMaterial()->color()) : std::nullopt;
}

SuitResource CombineEquipFeature::CheckCanCombine() const {
  const Part& body = m_parts.front();
  const std::optional<Color> color = colorOf(wholeOf(*m_model));
  const bool all = std::ranges::all_of(m_parts, [&](const Part& part) {
    const Look& look = part.look;
    return !(part.request && part.request->loading) && part.worn.id() == body.worn.id() && !look.material &&
           (!look.colors || look.colors == body.look.colors) && colorOf(m_vSuit[part.slot].get()) == color;
  });
  return all ? body.worn : SuitResource();
}

bool CombineEquipFeature::ChangeToCombineState(const SuitResource& suit) {
  SceneObject* to = wholeOf(*m_model);
  const SuitInstance* source = to ? ObjectSingleton::Inst()->EquipCache().GetOrStore(suit) : nullptr;
  const SceneObject* from = source ? wholeOf(*source->obj()) : nullptr;
  if (!from || !ChangeSuitCombine(*from, *to, *m_vSuit[eBoneName::ePart_body])) return false;
  to->setActive(true);
  for (const Ref<SceneObject>& node : m_vSuit)
    if (node) node->setActive(false);
  return true;
}

bool CombineEquipFeature::ChangeSuitCombine(const SceneObject& from, SceneObject& to, const SceneObject& body) {
  const auto* source = from.get<SkinnedMeshRenderer>();
  auto* target = to.get<SkinnedMeshRenderer>();
  if (!source || !target) return false;
  if (source->sharedMaterial() && target->sharedMaterial())
    GameObjectHelper::ChangeLook(*source->sharedMaterial(), *target->material());
  target->setSharedMesh(source->sharedMesh());
  target->setLocalBounds(source->localBounds());
  GameObjectHelper::ChangeBones(*source, *target, option()->m_lisBoneName, option()->m_lisBone);
  GameObjectHelper::ChangeGlow(body, to);
  m_disyplayobject.look().SetMaterialPropertys();
  m_disyplayobject.look().RefreshShadow();
  return true;
}

}  // namespace client
