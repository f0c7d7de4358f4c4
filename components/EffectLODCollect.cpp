/*
 * Collects effect nodes by name when it starts, enters itself in a shared table, and switches the
 * nodes by one level common to all collectors. SetEffectLOD walks that table, so a collector
 * follows changes until it is destroyed.
 */
#include "components/EffectLODCollect.h"

#include <utility>

#include "core/Classes.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

void EffectLODCollect::SetEffectLOD(int32_t lod) {
  EFFECT_LOD_LEVEL = lod;
  for (const auto& [id, collector] : GlobalEffectDic) collector->UpdateLod();
}

void EffectLODCollect::setIgnoreLod(bool ignore) {
  if (std::exchange(_IgnoreLod, ignore) != ignore) UpdateLod();
}

void EffectLODCollect::onStarted() {
  for (const Transform* child : transform().children())
    if (child->name().starts_with("mod_eff")) effList.push_back(&child->object());
  // The search doesn't go below a "pre_eff" node, which is switched as a whole.
  ForEachCollectEffect(transform());
  GlobalEffectDic.set(instanceId(), this);
  UpdateLod();
}

void EffectLODCollect::ForEachCollectEffect(const Transform& parent) {
  for (const Transform* child : parent.children())
    if (child->name().starts_with("pre_eff"))
      effList.push_back(&child->object());
    else
      ForEachCollectEffect(*child);
}

void EffectLODCollect::UpdateLod() {
  // 2 stands for full display here, as only 0 and 1 hide anything.
  const int32_t level = _IgnoreLod ? 2 : EFFECT_LOD_LEVEL;
  // Nodes that have ended since the start are skipped.
  for (const Ref<SceneObject>& node : effList)
    if (node) node->setActive(level == 1 ? node->name().find("_lod2") != std::string::npos : level != 0);
}

void EffectLODCollect::describe(ClassOf<EffectLODCollect>& c) {
  c.name("EffectLODCollect").base<Component>();
  c.open("IgnoreLod", &EffectLODCollect::IgnoreLod, &EffectLODCollect::setIgnoreLod);
  FOR_SCRIPTS(SetEffectLOD, EFFECT_LOD_LEVEL);
}

}  // namespace client
