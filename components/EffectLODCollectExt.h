// EffectLODCollectExt: thins an effect out at low levels of detail. Instances of templates get one on each node whose
// name begins with "pre_eff" and that has enough below it. Of the leaves of one parent only a share is shown; a node
// with children that is named "lod2..." is shown from level 2 on.
#pragma once

#include <array>
#include <vector>

#include "core/Platform.h"
#include "platform/base/ordered_map.h"
#include "platform/object/component.h"

namespace client {

class EffectLODCollectExt final : public Component {
 public:
  // --- For all. After a change of one of the first four, call RecollectEffectLOD.

  static inline bool LodEnable = true;
  static inline int32_t MinShowNum = 1;  // so many leaves of a parent are always shown
  // Which leaves go first: 1 by name, 2 by size, 3 by both; 4: those that are larger than a limit.
  static inline int32_t LodType = 1;
  // 1: by name, or the small ones stay; 2: merged effects are spread among the others, or the large ones stay.
  static inline int32_t BoundSortType = 1;
  // By level: the share that is shown, and the limit of type 4, where 0 is none.
  static inline std::vector<float> LodShowNumConfig{0.35f, 0.6f, 1}, LodBoundLimitConfig = std::vector<float>(9);

  static void SetEffectLOD(int32_t lod);
  static void RecollectEffectLOD();
  // All six at once; collects anew if it must.
  static void SetEffectLODConfig(bool lodEnable, int32_t minNum, int32_t lodType, int32_t boundSort,
                                 std::vector<float> showNumConfig, std::vector<float> boundlimtConfig);
  // For a new instance.
  static void AddEffAtObj(SceneObject& obj);

  // It shows everything.
  bool IgnoreLod() const { return _IgnoreLod; }
  void setIgnoreLod(bool ignore);

  void onStarted() override { DoCollect(); }
  void onEnabled() override;
  void onDestroyed() override { GlobalEffectDic.erase(instanceId()); }
  static void describe(ClassOf<EffectLODCollectExt>& c);

 private:
  using Group = std::vector<Ref<SceneObject>>;
  static bool ValidateCount(const Transform& transform);
  void DoCollect();
  void ForEachCollectEffect(const Transform& tr);
  void UpdateLod();

  static inline int32_t LodLv = 2;
  static inline OrderedMap<int32_t, EffectLODCollectExt*> GlobalEffectDic;
  std::vector<Group> effList;       // the leaves of one parent each, those that stay longest first
  std::array<Group, 7> effListLod;  // by the level from which they are shown
  bool _IgnoreLod = false, needUpdateLod = true;
};

}  // namespace client
