// DisplayAnimation: what a display plays: `display.animation()`. A display with an event tree is told events, like
// "attack", and the tree chooses the animations; any other is told the animations, by the display's own PlayAnim.
//
// What hangs on the display and follows it plays along. For a display that isn't animated all of this does nothing.
#pragma once

#include <optional>
#include <string>

#include "objects/animation/UseEventData.h"
#include "objects/engine/ObjectEnums.h"

namespace client {

class AnimationEventLeaf;
class AnimationObject;
class AttachInfo;
class DisplayObjectVx;

class DisplayAnimation {
 public:
  explicit DisplayAnimation(DisplayObjectVx& display) : m_display(display) {}

  // --- Events. Requests are taken over.

  void SetUseAnimationEventTree(bool bUse, int32_t nID);
  int32_t GetAnimationTreeID() const;
  // Which root of the tree the next events start from: on foot, mounted ...
  void SetCurGameState(int32_t v);
  // For it and the displays on its bones.
  void PassEvent(UseEventData* usd);
  // The same, and for the objects that follow its animations.
  void FastPassEvent(int32_t nEvent, const Value& exr, OnAEventEnd call_back, int32_t useID);
  // Only for the display on that bone.
  void PassEventToBone(eBoneName bone, UseEventData* usd);
  // Back to the root, with the displays that it refers to.
  void ReSetEvent(float fFadeTime);
  // The animations of that event are what it plays at the root from now on.
  void SetRootAnimClip(int32_t clipId);
  const AnimationEventLeaf* GetCurAniEventLeaf() const;
  // Of the event, from 0 to 1; 2 for one that repeats.
  float GetAnimationProcess() const;

  // --- Animations, by their numbers in the table "animation"

  int32_t GetCurAnim() const;
  bool IsPlayAnim(int32_t animID) const;
  // From its start at normal speed; 0 is the default animation.
  void RePlayAnim(int32_t animID);
  void StopPlayAnim();
  // Seconds. The second answers 0.1 for one that the model lacks.
  float GetAnimationLifeByAnimID(int32_t uAnim) const;
  float GetAnimLifeTime(int32_t animID) const;

  // Speed: of all animations or of one, also for the displays on its bones.
  void SetAnimationRate(float fRate);
  void SetAnimationRateByID(int32_t nAnim, float fRate);
  void SetAnimationRateByName(const std::string& strAnim, float fRate);
  // Until another animation starts.
  void SetPlayRate(int32_t nAnim, float fRate);
  float GetAnimationRate() const;
  // Its own speeds, once it has got off.
  void TakeBackRates();

  // Holds a pose: at that second, or that part of an animation.
  void SetAnimTime(float i);
  float GetAnimTime() const;
  void SetAnimPercent(float fPercent);
  void SetAnimPercentByAnimId(int32_t animId, float fPer);
  void SetAnimPercentByAnimName(const std::string& animName, float fPer);
  void SetAnimAutoUpdate(bool b);
  // Whether it moves also while no camera sees it.
  void SetAniCullingAlwaysType();
  void SetAniCullingBaseType();

  // --- Keeping others in step: the displays on its bones, those that it refers to, the objects that follow it

  void _UpdateEventToBone();
  void _UpdateBoneAnimTime(float t);
  void _UpdateBoneAnimAutoUpdate(bool b);
  void _UpdateEventToRef();  // those that hang on no bone
  void _UpdateRefAnimTime(float t);
  void _UpdateRefAnimAutoUpdate(bool b);
  void PassEventToAttachObject(const EventRequest& usd);
  void PlayAlong(int32_t animID, float fCrossTime, bool bImp, float fOffset);
  // The last request of FastPassEvent once more.
  void PassAttach();
  // A new attachment joins in where the display is.
  void PlayOnAttach(AttachInfo& att);

 private:
  friend class DisplayObjectVx;
  AnimationObject* animated() const;
  void eachAttachedDisplay(auto call);
  // The animated objects of the displays on its bones, and on theirs.
  void eachCarried(auto call);

  DisplayObjectVx& m_display;
  std::optional<EventRequest> m_usedata;
};

}  // namespace client
