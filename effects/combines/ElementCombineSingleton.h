// ElementCombineSingleton: plays effect combines: timed sets of particles, flights, shakes, sounds ... between a source
// and a destination. ElementCombineLocation.h shows how one is asked for; demo/README.md how one is defined.
//
// Too many at once are still played, but "in limit state": they show nothing and only report their hits and ends.
// Main thread only.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "core/config/Enumerations.h"
#include "core/frame/Singleton.h"
#include "effects/combines/ElementLimitConfigCsv.h"

namespace platform {
template <class T>
class ClassOf;
}

namespace client {

class ELEMENTCOMBINE_DATA;
class ELEMENTCOMBINE_SUB_DATA;
struct ELEMENT_ANIMATION_INFO_DATA;
class ElementCombine;
class ElementCombineLocation;
class ElementCombineResource;

class ElementCombineSingleton : public SingletonOf<ElementCombineSingleton> {
 public:
  ElementCombineSingleton();
  ~ElementCombineSingleton() override;

  // --- Playing. Handles that name no combine are ignored.

  // A handle from 1 to 255, and the request is taken over. 0: refused, and the request stays the caller's. 256: a
  // resource is missing; the request is taken over, and in the next frame its callbacks are called as if it had played.
  // Without bAutoDelete the combine keeps its handle after its end, until it is deleted.
  uint32_t _CreateElementCombine(ElementCombineLocation* request, bool bAutoDelete);
  // With toTargetState the displays are left as its end would have left them, else as they are now.
  void _DeleteElementCombine(uint32_t handle, bool toTargetState);
  void _ClearAllElementCombine(bool bInCludeUnAutoDestroy, bool toTargetState);
  // Handles are given again; this tells one combine from the next.
  std::shared_ptr<ElementCombine> Share(uint32_t handle) const {
    return find(handle) ? m_slots[handle].combine : nullptr;
  }
  void SetElementVisible(uint32_t handle, bool visible);
  bool GetElementVisible(uint32_t handle) const;
  // Effects go on while a view hides their world.
  void SetElementWorldHideState(eWorldType world, bool hide) {}

  // --- The definitions. All but the first two log an unknown number.

  std::shared_ptr<ELEMENTCOMBINE_DATA> GetElementCombineData(int32_t id);
  // What their enabled elements show, for preloading; no sounds.
  std::vector<int32_t> GetElementsNeedResIDs(const std::vector<int32_t>& ids);
  std::string GetElementName(int32_t id);
  const ELEMENTCOMBINE_SUB_DATA* _GetElementRefHandleInfo(int32_t id);
  // False when it lets no display play an animation.
  bool _GetElementAnimationInfo(int32_t id, ELEMENT_ANIMATION_INFO_DATA& info);
  // This installation has all that the combine needs for the request, which may be none.
  bool _JudgeElementResIsSafe(int32_t id, const ElementCombineLocation* request);
  // After resources have come or gone.
  void ClearResourceExistCache() { m_allResourceIsExist.clear(); }
  // None until the start has loaded it.
  ElementCombineResource* GetElementCombineResource();

  // --- Limits for combines with a weight in the main world, beside those of EngineQualitySet

  // Only for one that stands in the table.
  void _SetElementItemLimit(int32_t id, int32_t limit);
  void _SetElementGroupLimit(int32_t group, int32_t limit);
  // Of all groups for 0.
  void _ClearElementGroupLimit(int32_t group);

  // --- For developers

  // False without the table.
  bool _GetCurrentElementPlayInfo(ELEMENT_PLAY_INFO& info, bool detailInfo) const;
  uint32_t GetCurHandleMax() const { return m_nCurEmptyMax; }
  int32_t GetListEmptyCount() const { return int32_t(m_lisEmptyPos.size()); }
  // Those that live; the important ones; those with a weight that are shown.
  int32_t ElCombineNums() const { return ms_ElCombineNums; }
  int32_t ImportantELCombineNum() const { return ms_ImportantELCombineNum; }
  int32_t AllowElementCombineNums() const { return ms_AllowElementCombineNums; }

  // The animation of the three events of a skill, which their data carries; 0 for other events.
  static int32_t GetSkillAnim(int32_t eventId, const Value& data);

  void InitSingleton() override;
  void UnInitSingleton() override;
  void SingletonUpdate(float fTime, float fDTime) override;
  void OnEngineInitedAndProLoadResLoaded() override;
  static void describe(ClassOf<ElementCombineSingleton>& c);

 private:
  struct Slot {
    std::shared_ptr<ElementCombine> combine;
    bool autoDelete = false;
  };

  ElementCombine* find(uint32_t handle) const {
    return handle < m_slots.size() ? m_slots[handle].combine.get() : nullptr;
  }
  uint32_t takeHandle();
  std::shared_ptr<ELEMENTCOMBINE_DATA> definitionOrLog(int32_t id);
  void count(const ElementCombine& combine, int32_t more);
  bool _JudgeAllResourceIsExist(const ELEMENTCOMBINE_DATA& record, const ElementCombineLocation* request);
  void _RecoverResUnExitsLocation(ElementCombineLocation& request);
  bool JudgeItemGroupLimit(ElementCombineLocation& request, const ELEMENTCOMBINE_DATA& record);
  static void ReleaseItemGroupLimit(ElementCombineLocation& request);

  std::array<Slot, 256> m_slots;        // by handle
  std::vector<uint32_t> m_lisEmptyPos;  // the last is used first
  uint32_t m_nCurEmptyMax = 0;          // the highest handle in use
  int32_t ms_ElCombineNums = 0, ms_ImportantELCombineNum = 0, ms_AllowElementCombineNums = 0;

  std::shared_ptr<ElementCombineResource> s_ElementCombineResource;
  const std::shared_ptr<ElementGroupLimits> m_groupLimit = std::make_shared<ElementGroupLimits>();
  std::unordered_set<int32_t> m_allResourceIsExist;  // combines whose own resources were all found
  std::vector<ElementCombineLocation*> m_resUnExitsRecoverLocation;
};

}  // namespace client
