// VrnAnimationEvent: one figure's walk through its event tree. It decides whether a request is taken, plays the
// animations of the leaf that this leads to, and goes back when the event is over.
//
//   walk.PassEvent(request);          // any time: taken or refused at once
//   walk.UpdateAnimationEvent(dt);    // each frame, before the figure's own update
//   walk.UpdateAfter(time, dt);       // and after all updates: the request that was taken last begins
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "objects/animation/UseEventData.h"

namespace client {

class AnimationEventLeaf;
class AnimationEventTree;
class AnimationObject;

class VrnAnimationEvent : public LeakTracker {
 public:
  VrnAnimationEvent(AnimationObject* owner, int32_t treeId);

  // --- Requests

  // The one before hears that it is interrupted, also when this one is refused.
  void PassEvent(const EventRequest& request);
  // False when the event is protected and may not be forced.
  bool ReturnRootState(bool force, float fade);
  // Who waits for the event's end hears that there will be none.
  void Interrupt();
  void ChangeAnimationState(int32_t state);
  // The animations of that event are played whenever the walk returns to a root.
  void SetRootAnimClip(int32_t eventId);
  // Shows or hides the figure after that many seconds of animation.
  void SetDelayShow(float seconds, bool show);

  // --- Beginning again, at the next update

  void SetAnimationTree(int32_t treeId);
  void OnReLoad();
  void Reset();

  // --- Each frame

  void UpdateAnimationEvent(float dt);
  bool UpdateAfter(float time, float dt);

  // --- Where it is

  const AnimationEventLeaf* GetCurPlayLeaf() const { return m_curASN; }
  int32_t GetCurAnimId() const { return m_CurAnimId; }
  // Seconds of the event, at the figure's speed.
  float GetAnimTime() const { return m_fAnimTimeWithRatio; }
  // From 0 to 1; 2 for an event that repeats.
  float GetAnimationProcess() const;
  bool IsProtected() const;
  bool IsAnimEventEnd() const;
  // A request was taken and hasn't begun.
  bool IsPlaying() const { return m_bAnyEventPass; }
  // Goes to the tree and leaf of another figure.
  void Follow(const VrnAnimationEvent& other);

  static inline float s_fEndFadeRatio = 0.9f;  // only stored
  static void SetEndFadeRatio(float value) { s_fEndFadeRatio = value; }

 private:
  using Animations = std::vector<int32_t>;

  void offer(const EventRequest& request, bool byLevel);
  void tellUnknown(int32_t event) const;
  void tellEnd();
  void toRoot(bool play);
  void findRoot();
  void _ReturnRootAnimation();
  void beginRequest();
  void _ChangeRoot(int32_t state);
  void _SetDefaultAnimName();
  void _SetCurAnimEvent(const AnimationEventLeaf* leaf);
  void LoadLeafAnim();
  void endEvent();
  void UseAnimationState(const Animations& list, bool useOffset, bool play);
  void __PlayAnimClip(bool play);

  AnimationObject* const m_ctrlobj;
  int32_t m_uAnimTree = 0;
  std::shared_ptr<const AnimationEventTree> m_Tree;
  const AnimationEventLeaf *m_curASN = nullptr, *m_lastASN = nullptr;  // of that tree
  int32_t m_uCurState = 0;
  bool m_bRootWaits = false;  // it has gone to a root whose animations haven't begun
  bool m_bFirst;              // it began before the model was there, and has been at no root yet

  EventRequest m_request;              // the one taken last
  bool m_bAnyEventPass = false;        // it waits for UpdateAfter
  bool m_replay = false;               // the leaf starts again
  int32_t _lastNewNodeBreakLevel = 0;  // the highest taken since the last end

  Animations m_uLastUseEventAnim;  // of the event
  size_t m_uCurrentAnimationIndex = 0;
  int32_t m_CurAnimId = 0;
  float m_fCurEventLife = 1, m_fAnimTimeWithRatio = 0;
  float m_fCurSubAnimLife = 0;  // what is left of the animation that plays
  float m_fFadeTime = 0.2f;
  bool m_bUseOffset = false;

  Animations m_nRootAnimId;
  std::map<int32_t, Animations> m_LeafAnamiID;  // development mode: what the first leaf's children play instead

  static constexpr float kNever = 999999;
  float m_fDelayTime = kNever;
  bool m_bDelayShow = false;
};

}  // namespace client
