// AnimationEventFeature: a display's event tree. It hands requests to the main object, keeps the last one for the
// displays that follow, and may keep the display hidden until its first animation has started.
//
// For a display that isn't animated it does nothing, and answers 0, false or none.
#pragma once

#include <optional>

#include "objects/animation/UseEventData.h"
#include "objects/features/Feature.h"

namespace client {

class AnimationEventLeaf;
class AnimationObject;

class AnimationEventFeature final : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_AnimationEvent;
  using Feature::Feature;

  // Both take the request over, also when nobody wants it.
  void PassEvent(UseEventData* request);
  static void PassTo(DynamicObject* object, UseEventData* request);
  void SetUseData(const EventRequest& request) { m_usd = request; }
  // The other one, which may be none, gets the last request too; only this one tells of its end.
  void UpdateEventTo(AnimationEventFeature* other) const;
  // Back to the root.
  void ReSetEvent(float fade);

  void SetUseAnimationEventTree(bool use, int32_t treeId);
  int32_t GetAnimationEventTree() const;
  void SetCurGameState(int32_t state);
  int32_t GetCurGameState() const;
  void SetDefaultAnimName(int32_t id);
  const AnimationEventLeaf* GetCurAniEventLeaf() const;
  float GetAnimationProcess() const;
  bool IsAnimationProtected() const;
  bool IsDefaultAnimationLoaded() const;

  bool InitSelf() override;
  void ResetFeatureEnd(DynamicObject* object, DISPLAYCONFIG* row) override;
  void WillDestroy() override;

 private:
  AnimationObject* animated() const;
  bool AnimLoaded() const;

  std::optional<EventRequest> m_usd;
};

}  // namespace client
