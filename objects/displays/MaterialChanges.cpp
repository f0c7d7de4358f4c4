/*
 * Copies materials from suit resources onto a model. Request loads a suit for a bone and stores it
 * in a list that copies of the object share; IsDue and Apply then compare that list with m_worn,
 * which each copy has for itself. A suit is due once it has loaded and this engine object hasn't
 * been given it yet. Applying one makes a temporary instance, reads its renderer and gives the
 * instance back.
 */
#include "objects/displays/MaterialChanges.h"

#include <algorithm>
#include <utility>

#include "components/GameObjectOption.h"
#include "components/PlayerEffectControl.h"
#include "core/LDebug.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/GameObjectHelper.h"
#include "objects/engine/TemplateResources.h"
#include "platform/base/number.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"

namespace client {
namespace {

bool isWeapon(const SceneObject& suit) {
  return std::ranges::any_of(suit.transform().children(), [](const Transform* child) {
    return child->name().find(BoneName::GetBoneName(eBoneName::eWeapon)) != std::string::npos;
  });
}

// ePart_end stands for a suit with a single renderer. For other bones the matching part is used,
// and if there is none, the suit's own renderer, but only when a child's name marks it as a
// weapon. The result may be null.
Renderer* rendererOf(SceneObject& suit, eBoneName bone) {
  if (bone == eBoneName::ePart_end) return GameObjectHelper::GetSoloRenderer(suit);
  GameObjectHelper::SuitParts parts;
  GameObjectHelper::FindAllSuitPart(suit, parts);
  if (size_t(bone) < parts.size() && parts[bone]) return parts[bone]->get<Renderer>();
  return isWeapon(suit) ? suit.get<Renderer>() : nullptr;
}

void _ChangeMaterial(GameObjectOption& model, eBoneName bone, Resource& suit) {
  if (!dynamic_cast<ModelResource*>(&suit)) return LDebug::Error("原形象换材质时加载了非模型资源: ", suit.GetOrgName());
  const Value instance = suit.InstantiateGameObjectAndCombine(eCullLayerDefine::eCL_Default);
  auto* node = InstanceAs<SceneObject>(instance);
  if (!node) return LDebug::Error("Can not initial suit resource: ", suit.ResID());
  node->setActive(true);
  if (const Renderer* source = rendererOf(*node, bone); source && source->sharedMaterial()) {
    model.SetMaterial("", *source->sharedMaterial());
    // Besides the material, the settings of a PlayerEffectControl on the source are cloned to the
    // model's renderer, which gets that component if it lacks one.
    const auto* colors = source->object().get<PlayerEffectControl>();
    if (const Renderer* shown = colors ? model.GetRenderer("") : nullptr)
      colors->CloneTo(shown->object().findOrAdd<PlayerEffectControl>());
  }
  node->setActive(false);
  suit.DestroyGameObject(instance);
}

}  // namespace

MaterialChanges::Suits::~Suits() {
  if (ResourceSingleton* resources = ResourceSingleton::Inst())
    for (const auto& [bone, suit] : *this) resources->UnLoadResource(suit);
}

void MaterialChanges::Request(const std::string& resName, eBoneName bone, int32_t downloadWeight) {
  const int32_t id = DisplayObjectVx::GetFeatureIDByName(resName);
  if (id == 0) return LDebug::Error("Can not find suit resource: ", resName);
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  if (std::shared_ptr<Resource>* earlier = m_suits->find(bone)) {
    if (*earlier && (*earlier)->ResID() == id)
      return LDebug::Warning("change material duplicate, resID=" + toText(id),
                             ", bone=", enumOf<eBoneName>().text(bone));
    // The entry stays, but empty. If the load below fails, the bone is left without a suit and
    // Apply warns about it, instead of holding a resource that was given up.
    resources.UnLoadResource(std::exchange(*earlier, nullptr));
  }
  ResourcePtr suit = resources.LoadResourceByID(id, {}, downloadWeight);
  if (!suit) return;
  m_suits->erase(bone);  // another model gets them in this order, and shows the last
  m_suits->set(bone, std::move(suit));
}

// Compares the suit and the object together. With {12, 5} worn, suit 12 is not due for object 5,
// but it is for object 6 and so is suit 13 for object 5. An empty or unloaded suit is never due.
bool MaterialChanges::isDue(int32_t bone, const Resource* suit, uint32_t object) const {
  const auto worn = m_worn.find(bone);
  return suit && suit->IsLoaded() && (worn == m_worn.end() || worn->second != Worn{suit->ResID(), object});
}

bool MaterialChanges::IsDue(uint32_t object) const {
  return std::ranges::any_of(*m_suits, [&](const auto& one) { return isDue(one.first, one.second.get(), object); });
}

void MaterialChanges::Apply(GameObjectOption& model, uint32_t object) {
  for (const auto& [bone, suit] : *m_suits) {
    if (!suit) LDebug::Warning("bone has no correspoding res, ", enumOf<eBoneName>().text(bone));
    if (!isDue(bone, suit.get(), object)) continue;
    // Noted before the change is tried, so a suit that can't be used logs its error once for this
    // object and not at each call.
    m_worn[bone] = {suit->ResID(), object};
    _ChangeMaterial(model, eBoneName(bone), *suit);
  }
}

}  // namespace client
