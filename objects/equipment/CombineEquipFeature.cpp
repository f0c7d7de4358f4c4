/*
 * Switches a model between separate equipment parts and one mesh for a whole suit. After each
 * change of equipment CheckCanCombine looks for a suit that all parts share; ChangeToCombineState
 * then takes that suit's instance from the shared cache, copies its mesh and look to the model's
 * whole node and hides the parts. If either step fails, ChangeToMulti is called instead. A dye can
 * only split the figure here: joining it again waits for the next equipment change.
 */
#include "objects/equipment/CombineEquipFeature.h"

#include <algorithm>

#include "components/GameObjectOption.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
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

// Empty when there is no node, renderer or material, which isDyed takes as not dyed.
static std::optional<Vec3> colorOf(const SceneObject* node) {
  const auto* renderer = node ? node->get<Renderer>() : nullptr;
  return renderer && renderer->sharedMaterial() ? std::optional(Vec3(Vec4(renderer->sharedMaterial()->color())))
                                                : std::nullopt;
}

// Its colour is neither that of the whole, nor the one that the figure was told or had at first.
bool CombineEquipFeature::isDyed(const SceneObject* part) const {
  const std::optional<Vec3> color = colorOf(part);
  if (!color || color == colorOf(wholeOf(*m_model))) return false;
  const ObjectBaseInfo& told = *m_object->GetObjectBaseInfo();
  bool dyed = false;
  option()->EachNode([&](const GAMEOBJECTOPTIONS& node) {
    // The expected colour is the told or original one times the lent one: an original (1, 1, 1)
    // lent (0.5, 1, 1) makes (0.5, 1, 1) count as undyed.
    if (node._render && &node._render->object() == part)
      dyed = *color != Vec3((told.IsTinted() ? told.m_vScaledColor : node._originColor) * node._lentColor);
  });
  return dyed;
}

SuitResource CombineEquipFeature::CheckCanCombine() const {
  const Part& body = m_parts.front();
  // Every part is compared with the body, the first in the list. Colours that weren't set are no
  // obstacle.
  const bool all = std::ranges::all_of(m_parts, [&](const Part& part) {
    const Look& look = part.look;
    return !(part.request && part.request->loading) && part.worn.id() == body.worn.id() && !look.material &&
           (!look.colors || look.colors == body.look.colors) && !isDyed(m_vSuit[part.slot].get());
  });
  return all ? body.worn : SuitResource();
}

bool CombineEquipFeature::ChangeToCombineState(const SuitResource& suit) {
  SceneObject* to = wholeOf(*m_model);
  const SuitInstance* source = to ? ObjectSingleton::Inst()->EquipCache().GetOrStore(suit) : nullptr;
  const SceneObject* from = source ? wholeOf(*source->obj()) : nullptr;
  // The whole is filled before the parts are hidden, so a failure leaves them as they were.
  if (!from || !ChangeSuitCombine(*from, *to, *m_vSuit[eBoneName::ePart_body])) return false;
  to->setActive(true);
  for (const Ref<SceneObject>& node : m_vSuit)
    if (node) node->setActive(false);
  return true;
}

bool CombineEquipFeature::ChangeSuitCombine(const SceneObject& from, SceneObject& to, const SceneObject& body) {
  const auto* source = from.get<SkinnedMeshRenderer>();
  auto* target = to.get<SkinnedMeshRenderer>();
  // Both renderers are checked before the first write, so false means that the target is
  // unchanged.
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
