// ElementTrack: plays one element of a combine. The base has its clock and the rules for its start and end; a type of
// track adds what it does:
//
//   class FlashTrack final : public TrackOf<COLOR_ELEMENTDATA> {
//     using TrackOf::TrackOf;
//     bool TryEffectLocation() override;           // when its time has come, in each frame until it answers true
//     bool UpdateCustom(float dTime) override;     // from then on in each frame; false ends it
//     void OnDestroy(bool toTargetState) override; // however it ends, also when it never began
//   };
//
// A track of a combine that repeats is used again after its end. A new type is a line of records/ElementTypes.inc.
#pragma once

#include "core/LDebug.h"
#include "effects/combines/ElementCombine.h"
#include "effects/tracks/TrackParts.h"

namespace client {

class ElementTrack {
 public:
  // The keys may be none. All three outlive it.
  ElementTrack(const ELEMENTDATA& data, const FrameKeyElementData* vKeys, ElementCombine& elecombine);
  virtual ~ElementTrack() = default;
  ElementTrack(const ElementTrack&) = delete;

  // --- For its combine

  // Once, after it was made. It may end here.
  void PrepareNeedInfo();
  void UpdateElement(float fTime, float fDTime, float UpdateScaleFactor);
  // Its time has come, or its parent's; it counts as started from then on.
  bool IsCanStart();
  virtual bool IsDead() const { return m_bDead; }
  virtual void OnVisibleChange() {}
  // It ends by itself, in its target state; or with its combine.
  void EngineDestroy() { Destroy(true); }
  void OutterTryDestroy(bool toTargetState) { Destroy(toTargetState); }
  void ResetStartState();

  int32_t GetSelfIndex() const { return m_elData._nSelfIndex; }
  int32_t GetParentIndex() const { return m_elData._nParentIndex; }

 protected:
  // --- What a type of track does. As it stands here it only takes its time.

  // With the combine, and again when that repeats; the first only when the request asks for it.
  virtual bool PreLoadData() { return false; }
  virtual void OnPrepareStart() {}
  virtual bool TryEffectLocation() { return true; }
  // Both also while that still answers false; the first only when there are keys.
  virtual void OnUpdateKeyframe(float fCurTime, float fDTime) {}
  virtual bool UpdateCustom(float fDTime) { return true; }
  virtual bool IsCanStop() const { return m_bStart && m_fCurUpdateTime >= m_fEndTime; }
  // In a faster effect its steps are larger, so that it gets as far; who ends by arriving keeps his pace.
  virtual bool lastsItsTime() const { return !m_elData.EndTimeIsInvalid(); }
  // An object of makeObject() is ready.
  virtual void OnObjectCreated() {}
  // With toTargetState it leaves the displays as its end would have left them.
  virtual void OnDestroy(bool toTargetState) {}

  // --- What it may use

  // In its constructor: in limit state it does nothing but take some time and report its hits.
  void LimitUnUpdateLogic();
  // It ends when that display does; at once, and false, when there is none.
  bool AddDependObjectDestory(const TrackDisplay& display);
  // Makes the object from the record, which may be none, as fast and as visible as the combine.
  bool makeObject(TrackObject& object, ObjectBaseInfo* info);
  // In 2D games what it shows at a place lies right before its display, or right behind it when the place does, and a
  // missile before the one of its two displays that is in front. 0 without a display.
  int32_t orderOfDisplays(Vec3 pos) const;
  // The record of an object of the request's world; none for an unknown resource.
  ObjectBaseInfo* objectRecord(int32_t resId, Vec3 pos, float heading) const;
  // `work` as a callback for others to keep, which does nothing once the track has ended.
  template <class F>
  auto whileAlive(F work) {
    return [this, work, combine = m_combineCtrl.weak_from_this()](auto&&... arguments) {
      if (const auto alive = combine.lock(); alive && !IsDead()) alive->keepAliveDuring([&] { work(arguments...); });
    };
  }
  // An error with the combine's number, but not in each frame of its tries.
  void logOnce(std::string_view text);

  Vec3 boundPosition() const { return m_elData._bPosBindSource ? m_location._vSrcPos : m_location._vDestPos; }
  Vec3 otherPosition() const { return m_elData._bPosBindSource ? m_location._vDestPos : m_location._vSrcPos; }
  // The heading of the side that _bRotBindSource names, and the other one.
  float GetSourceRot() const {
    return m_elData._bRotBindSource ? m_location._fYSrcPosRotate : m_location._fYDestPosRotate;
  }
  float GetDestinationRot() const {
    return m_elData._bRotBindSource ? m_location._fYDestPosRotate : m_location._fYSrcPosRotate;
  }
  float GetEffectUpdateScaleFactor() const {
    return m_elData._bUpdateScaleEnable ? m_location._fElementUpdateScaleFactor : 1;
  }
  // A scale as the request changes it.
  Vec3 locationScale(Vec3 scale) const;
  // The source or the destination is the player's own figure or, while he has none, missing.
  bool concernsPlayer() const;
  bool isVisible() const { return m_combineCtrl.GetVisible(); }

  const ELEMENTDATA& m_elData;
  const FrameKeyElementData* const m_vKeys;
  ElementCombine& m_combineCtrl;
  ElementCombineLocation& m_location;  // as long as the track lives
  const TrackDisplay m_bound, m_other;

  float m_fCurUpdateTime = 0;  // its clock, which starts with the combine
  float m_fBeginTime, m_fEndTime;
  bool m_bStart = false, m_bPreloaded = false;
  bool m_bEffectedLocation = false;         // TryEffectLocation has answered true
  bool m_bConfigTimeCollidedEnable = true;  // it reports its hit frame

 private:
  struct Listener {
    std::weak_ptr<DisplayObjectVx> display;
    OnDestroyDisplayObject notify;
  };
  bool parentLetsStart();
  bool OnPlayUpdate(float fCurTime, float fDTime);
  void Destroy(bool toTargetState);
  void DestoryListenerHandle();

  std::vector<Listener> m_listeners;
  float m_fCollidedTime = 0;  // of its hit frame, if above 0
  bool m_bDead = false, m_bConfigTimeCollided = false;
  bool m_bLimitUseLogic = true, m_bAskingParent = false, m_bLogged = false;
};

// A track with its record as m_data.
template <class Record, class Base = ElementTrack>
class TrackOf : public Base {
 public:
  TrackOf(const Record& data, const FrameKeyElementData* vKeys, ElementCombine& elecombine)
      : Base(data, vKeys, elecombine), m_data(data) {}

 protected:
  const Record& m_data;
};

}  // namespace client
