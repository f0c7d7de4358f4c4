#include "objects/displays/MaterialChanges.h"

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
    if (const auto* colors = source->object().get<PlayerEffectControl>())
      colors->CloneTo(model.object().findOrAdd<PlayerEffectControl>());
  }
  node->setActive(false);
  suit.DestroyGameObject(instance);
}

}  // namespace

MaterialChanges::~MaterialChanges() {
  if (ResourceSingleton* resources = ResourceSingleton::Inst())
    for (const auto& [bone, change] : m_bone2ResMap) resources->UnLoadResource(change.suit);
}

void MaterialChanges::Request(const std::string& resName, eBoneName bone, int32_t downloadWeight) {
  const int32_t id = DisplayObjectVx::GetFeatureIDByName(resName);
  if (id == 0) return LDebug::Error("Can not find suit resource: ", resName);
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  if (const Change* earlier = m_bone2ResMap.find(bone)) {
    if (earlier->suit->ResID() == id)
      return LDebug::Warning("change material duplicate, resID=" + toText(id),
                             ", bone=", enumOf<eBoneName>().text(bone));
    resources.UnLoadResource(earlier->suit);
    m_bone2ResMap.erase(bone);
  }
  if (ResourcePtr suit = resources.LoadResourceByID(id, {}, downloadWeight)) m_bone2ResMap.set(bone, {std::move(suit)});
}

bool MaterialChanges::Apply(GameObjectOption& model) {
  bool any = false;
  for (auto& [bone, change] : m_bone2ResMap) {
    if (change.done || !change.suit->IsLoaded()) continue;
    any = change.done = true;
    _ChangeMaterial(model, eBoneName(bone), *change.suit);
  }
  return any;
}

}  // namespace client
