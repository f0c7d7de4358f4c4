// AnimationObject: an engine object that plays animations, by their numbers in AnimationCsv. A clip that the model
// doesn't bring along is loaded when it is first asked for, and begins as far in as it had to wait.
//
//   object.PlayAnimationFade(run, 0.2f, false, 0);
//   object.SetUseAnimationEventTree(true, 1);      // or: a tree chooses the animations ...
//   object.PassEvent(request);                     // ... for events
//
// How a clip is started is up to the subclass. Playing is in AnimationObject.cpp, clips and their speeds are in
// AnimationObjectClips.cpp, the event tree in AnimationObjectEvents.cpp.
#pragma once

#include <optional>

#include "objects/animation/ConcomitantEffect.h"
#include "objects/engine/DynamicObject.h"

namespace platform {
class Animation;
class AnimationState;
}  // namespace platform

namespace client {

class AnimationEventLeaf;
class VrnAnimationEvent;
struct OBJECTANIMTION;

// Animations to be played one after another. It is the same list only when it is the same object.
using AnimList = std::shared_ptr<const std::vector<int32_t>>;

class AnimationObject : public DynamicObject {
 public:
  AnimationObject(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify);
  ~AnimationObject() override;

  // --- Playing

  // Fades to it, `offset` seconds in. The one that plays already goes on, unless it is forced.
  virtual void PlayAnimationFade(int32_t id, float fade, bool force, float offset);
  void PlayAnimationQueued(const AnimList& list, float fade, bool force);
  // What it plays when nobody has asked for anything.
  void SetDefaultAnimName(int32_t id);
  int32_t GetDefaultAnim() const { return m_DefaultAnim; }
  // Somebody has asked for another one, for none, or for a pose.
  bool PlaysOther() const {
    return m_bStopped || m_bLastQueued || m_pose.animation != 0 ||
           (m_uLastQuestAnim != 0 && m_uLastQuestAnim != m_DefaultAnim);
  }
  // Also what still waits for its clip or for the model.
  void StopAnim();
  // Off: it stands still, and so does its tree.
  void SetAnimAutoUpdate(bool on);
  // What another model of the same figure goes on with: an animation that repeats, or the pose that it holds.
  struct Pose {
    int32_t animation = 0;  // 0: none
    float share = 0;
    bool waits = false;  // for its clip
  };
  struct Playing {
    int32_t repeats = 0;
    Pose pose;
    bool autoUpdate = true, stopped = false;  // before anything was played
  };
  Playing playing() const;
  void PlayOn(const Playing& before);
  // Whether it is posed while nobody sees it.
  void SetAniCullingAlwaysType();
  void SetAniCullingBaseType();

  int32_t GetCurrentAnimId() const { return m_uLastQuestAnim; }  // asked for last
  int32_t GetCurAni() const { return m_uStartPlayAnim; }         // started last
  int32_t GetAnimationID() const { return m_animIdx; }           // the player is on it
  bool IsAnimStarted(int32_t id) const { return id == m_uStartPlayAnim; }
  bool IsPlayAnimation(int32_t id) const;
  bool LastAminEventPlayed() const;                  // the one asked for last has started, or can't be had for now
  bool AnimLoaded() const { return m_bAnimInited; }  // its player is there

  // --- Time and speed

  float GetAnimTime() const override { return GetAnimTimeByAnimId(m_animIdx); }
  float GetAnimTimeByAnimId(int32_t id) const;
  float GetAnimPercent() const override;
  // These stop it in that pose; those with a share wait for the clip if they must.
  void SetAnimTime(float time) override;
  void SetAnimPercent(float share) override;
  void SetAnimPercentByAnimId(int32_t id, float share);
  void SetAnimPercentByAnimName(std::string_view name, float share);
  // An animation runs at the product of these two.
  void SetAnimationRate(float rate);
  void SetAnimationRateByID(int32_t id, float rate);
  // The same from what carries it; its own ones come back with the last.
  void LendAnimationRate(float rate);
  void LendAnimationRateByID(int32_t id, float rate);
  void LendRatesOf(const AnimationObject& carrier);
  void TakeBackRates();
  // For one play: its own speed comes back when another animation starts.
  void SetPlayRate(int32_t id, float rate);
  float GetCurAniRate() const { return speedOf(m_uStartPlayAnim) * m_fAnimationRate; }
  // Seconds, known before the clip has loaded: as good as for ever for one that repeats, -1 for one that it hasn't.
  virtual float GetAnimationLifeByAnimID(int32_t id);
  // Of one round; 0 for one that it hasn't.
  virtual float GetAnimationClipLifeByAnimID(int32_t id);

  // --- Clips

  virtual bool HasAnimation(int32_t id);
  // 0 not asked for, 1 on its way, 2 there: in the player, or for the second also as a loaded resource.
  virtual int32_t HasAnimationByID(int32_t id);
  int32_t GetAnimationResourceState(int32_t id);
  // True when it is there; else it is asked for.
  virtual bool QuestAnimationByAnimID(int32_t id);
  bool QuestAnimation(std::string_view name);
  // Loads that resource as the animation, after the resource `dependency` unless that is 0.
  virtual void AddSkeletonAnimation(int32_t id, int32_t resId, int32_t dependency);
  void AddAnimation(int32_t resId, int32_t id, int32_t dependency);
  // 0, with a log line, when its model has no such clip.
  int32_t GetAnimationResID(int32_t id) const;
  const OBJECTANIMTION* GetAnimationCSV() const;

  // --- The event tree

  virtual void SetUseAnimationEventTree(bool use, int32_t treeId);
  int32_t GetAnimationEventTree() const { return m_ObjectInfo->m_bUseAnimTree ? m_ObjectInfo->m_nAnimTree : 0; }
  // True when it is set so already.
  bool NeedSetTree(bool use, int32_t treeId) const {
    return m_ObjectInfo->m_bUseAnimTree == use && m_ObjectInfo->m_nAnimTree == treeId;
  }
  // What walks the tree; none without one.
  const std::shared_ptr<VrnAnimationEvent>& AnimEvent() const { return m_aniEvent; }
  // Without a tree the request stays the caller's. One that it takes lives until the next.
  bool PassEvent(UseEventData* request) override;
  bool PassFullEvent(int32_t treeId, UseEventData* request) override;
  int32_t GetCurGameState() const { return m_ObjectInfo->m_nGameState; }
  void SetCurGameState(int32_t state) { m_ObjectInfo->m_nGameState = state; }
  // Back to the root of the present state.
  void ReSetEvent(float fade);
  // The walk begins anew; the first also goes back to the default animation.
  void ResetAnim();
  void ResetAnimation();
  void SetAnimationTree(int32_t treeId);
  void SetRootAnimClip(int32_t nodeId);
  void ReplayCurrentAnimId();
  const AnimationEventLeaf* GetCurAniEventLeaf() const;
  float GetAnimationProcess() const;
  bool IsAnimationProtected() const;

  bool Update(float fTime, float fDTime) override;
  bool LateUpdate(float fTime, float fDTime) override;
  void SetDeepSleep() override;
  void Revive(uint32_t handle, ObjectBaseInfo* info, OnCreated notify) override;
  void Destroy() override;

 protected:
  // --- The subclass's. Whoever starts a clip keeps m_animIdx and the three below it, and calls __NotityAnimStart.

  virtual void __PlayAnim(int32_t id, float fade, float offset) = 0;
  virtual void __PlayAnimQueued(const AnimList& list, float fade) { throw AbstractMethodError(); }
  virtual void _StartPlay() {}
  virtual void _StopPlay();
  void playByItself();  // what its model does when nobody has told it anything
  // Ends the companion effects of the animation before, and starts that of this one.
  void __NotityAnimStart(int32_t id) {
    m_companions.AnimationStarted(*this, id);
    endPlayRates(id);
    if (!m_pose.waits) endPose();
  }
  void endPlayRates(int32_t playing);  // but that one's

  // Find the player on the node; the second also learns its clips.
  virtual bool _CheckAnimation();
  virtual void _GetAnimation();
  virtual bool _QuestAnimationByAnimID(int32_t id);
  virtual bool IsAnimationResource(const Resource& res) const;
  virtual void OnAnimationLoaded(const ResourcePtr& res);
  virtual bool CreateAnimationClip(int32_t id);
  virtual void InnerSetAnimationRate(float rate);
  virtual void DestroyResource();

  void _UpdateObjectInfo(const ResourcePtr& res) override;
  void OnInited() override;

  // What it has of one animation.
  struct Clip {
    ResourcePtr resource;
    bool added = false;  // the resource's clip is in the player
    std::shared_ptr<AnimationState> state;
    std::optional<float> lentSpeed;  // in place of its own
    bool forOnePlay = false;
  };
  // None for a number that is no animation.
  Clip* clip(int32_t id);
  AnimationState* stateOf(int32_t id) const;
  float speedOf(int32_t id) const;

  Ref<Animation> m_anim;
  bool m_bAnimInited = false, m_bAutoUpdateAnim = true;
  float m_fAnimationRate = 1;  // the record's, or a lent one
  int32_t m_DefaultAnim = 1;

  // What the player does.
  int32_t m_animIdx = 0;
  AnimList m_animIdxList;
  float m_fadetime = 0.2f;
  bool m_bLastIsQueued = false;

  // What was asked for last, and what of it has started.
  int32_t m_uLastQuestAnim = 0, m_uStartPlayAnim = 0;
  AnimList m_uLastQuestAnimList, m_uStartPlayAnimList;
  float m_fLastFade = 0.2f, m_fLastOffset = 0;
  bool m_bLastQueued = false, m_bLastAnimEventPlayed = false;
  bool m_bStopped = false;  // since it was asked for

 private:
  void _InnerPlay(float fade);
  void _InnerPlayQueued(float fade);
  bool fallInStep();
  bool sample(int32_t id, float time);
  void holdPose();
  void endPose();
  void standStill();
  void applySpeed(int32_t id) const;
  void applySpeeds() const;
  void makeEventRuntime();
  std::shared_ptr<VrnAnimationEvent> runningTree() const;
  void endEvents();

  std::vector<Clip> m_clips;  // by number, as far as any was used
  Pose m_pose;
  bool m_playsWhenSwitchedOn = false;  // its player would, if it didn't hold a pose
  float m_fLastDetalTime = 0;

  std::shared_ptr<VrnAnimationEvent> m_aniEvent;
  UseEventData* m_usd = nullptr;
  int32_t m_nRootAnimId = 0;
  Companions m_companions;
};

}  // namespace client
