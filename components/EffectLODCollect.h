// EffectLODCollect: switches the effects that a model brings along off at low levels of detail. These are the children
// whose names begin with "mod_eff", and the nodes at any depth whose names begin with "pre_eff". Level 0 hides them
// all, level 1 those without "_lod2" in their name.
#pragma once

#include <vector>

#include "core/Platform.h"
#include "platform/base/ordered_map.h"
#include "platform/object/component.h"

namespace client {

class EffectLODCollect final : public Component {
 public:
  // For all, at once.
  static void SetEffectLOD(int32_t lod);

  // It shows everything.
  bool IgnoreLod() const { return _IgnoreLod; }
  void setIgnoreLod(bool ignore);

  void onStarted() override;
  void onDestroyed() override { GlobalEffectDic.erase(instanceId()); }
  static void describe(ClassOf<EffectLODCollect>& c);

 private:
  void ForEachCollectEffect(const Transform& parent);
  void UpdateLod();

  static inline int32_t EFFECT_LOD_LEVEL = 4;
  static inline OrderedMap<int32_t, EffectLODCollect*> GlobalEffectDic;
  bool _IgnoreLod = false;
  std::vector<Ref<SceneObject>> effList;
};

}  // namespace client
