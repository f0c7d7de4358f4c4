// The tracks with two ends: flights, which end by arriving and report their hit then, and beams.
#pragma once

#include <optional>

#include "components/behaviours/LinkStrips.h"
#include "effects/records/FlightRecords.h"
#include "effects/tracks/ResourceTracks.h"

namespace client {

// Finds the two ends, makes the object at the first, and ends with a display that either lies on.
class FlightTypeElementTrack : public TrackOf<BIND_DOUBLE_OBJECT_ELEMENTDATA, ResourceTrack> {
 public:
  FlightTypeElementTrack(const BIND_DOUBLE_OBJECT_ELEMENTDATA& data, const FrameKeyElementData* vKeys,
                         ElementCombine& combine);

 protected:
  void OnPrepareStart() override;
  // False while a display is missing or loading.
  virtual bool UpdateBeginPos();
  virtual bool UpdateEndPos();
  bool CreatObject(float heading);

  // The display that an end lies on, or none for a position of the request; and the heading of its side.
  struct End {
    const TrackDisplay* display = nullptr;
    float rotateY = 0;
    std::optional<Vec3> last;  // where its bone was
  };
  static bool findBone(End& end, eBoneName bone, Vec3& pos);
  End m_src, m_dest;
  Vec3 m_vBeginPos, m_vEndPos;  // a flight moves the first along
};

// --- Beams

class BeamTrack : public FlightTypeElementTrack {
 public:
  using FlightTypeElementTrack::FlightTypeElementTrack;

 protected:
  bool TryEffectLocation() override { return CreatObject(GetSourceRot()); }
  bool UpdateCustom(float fDTime) override;
  void OnDestroy(bool toTargetState) override;
  // The component of its object; without one it logs that text and ends.
  void stretch(LinkStrips* beam, std::string_view whenMissing);

 private:
  Ref<LinkStrips> m_linkBehaviour;
};

class LinkElementTrack final : public BeamTrack {
  using BeamTrack::BeamTrack;
  void OnObjectCreated() override;
};

class LightingBlotElementTrack final : public BeamTrack {
  using BeamTrack::BeamTrack;
  void OnObjectCreated() override;
};

// --- Flights

// Waits for its object, flies, and stays for a while where it has arrived.
class FlightTrack : public TrackOf<FLIGHT_BASE_ELEMENTDATA, FlightTypeElementTrack> {
 public:
  FlightTrack(const FLIGHT_BASE_ELEMENTDATA& data, const FrameKeyElementData* vKeys, ElementCombine& combine)
      : TrackOf(data, vKeys, combine) {
    m_bConfigTimeCollidedEnable = false;
  }

 protected:
  void OnPrepareStart() override;
  bool UpdateCustom(float fDTime) final;
  // One frame of the way; false ends the track.
  virtual bool Fly(float dTime) = 0;

  // A frame's step straight towards the end; answers the square of the distance that is left.
  float stepStraight(float speed, float dTime);
  // It has arrived: true when it is to stay.
  bool arrive();
  // A rotation key turns the end about the start, and it follows its target no more.
  void UpdateKeyFrameRot();

  float m_curSpeed = 0;
  bool m_followDestObject = true;

 private:
  std::optional<float> m_delayDestoryTime;  // what is left of its stay, once it has arrived
};

class LinerFlightElementTrack : public TrackOf<FLIGHT_LINER_ELEMENTDATA, FlightTrack> {
 public:
  using TrackOf::TrackOf;

 protected:
  bool TryEffectLocation() override { return launch(GetSourceRot()); }
  bool UpdateBeginPos() override;
  bool UpdateEndPos() override;
  bool Fly(float dTime) override;
  bool launch(float heading);

 private:
  bool m_toClientDestination = false;  // it keeps its first direction
};

class LinerFlightVarySpeedElementTrack final : public LinerFlightElementTrack {
  using LinerFlightElementTrack::LinerFlightElementTrack;
  bool TryEffectLocation() override;
  void OnUpdateKeyframe(float fCurTime, float fDTime) override;

  KeyCurve m_speeds;
};

// Base of the two that know beforehand how long they take.
class CurvedFlightTrack : public LinerFlightElementTrack {
 public:
  using LinerFlightElementTrack::LinerFlightElementTrack;

 protected:
  bool TryEffectLocation() override;
  void OnObjectCreated() override { UpdateCustom(0); }
  bool Fly(float dTime) final;
  // False when it can't get there.
  virtual bool InitTrackData() = 0;
  virtual bool FlyCurve(float dTime) = 0;

  float m_hasRunTime = 0, m_needTime = 0;
  Vec3 m_firstEnd;  // its curve leads there
  Vec3 m_aside;     // from the curve, by now, as its target moves
};

class SplineFlightElementTrack final : public TrackOf<FLIGHT_SPLINE_ELEMLENTDATA, CurvedFlightTrack> {
  using TrackOf::TrackOf;
  bool InitTrackData() override;
  bool FlyCurve(float dTime) override;

  Vec3 m_waveAxis;
};

class Spline3DFlightElementTrack final : public CurvedFlightTrack {
  using CurvedFlightTrack::CurvedFlightTrack;
  bool InitTrackData() override;
  bool FlyCurve(float dTime) override;

  Vec3 m_startSpeed, m_nextPos;
};

class Liner3DFlightElementTrack : public TrackOf<FLIGHT_LINER3D_ELEMENTDATA, FlightTrack> {
 public:
  using TrackOf::TrackOf;

 protected:
  bool TryEffectLocation() override { return launch(m_data._bUseDefalutRotate); }
  void OnObjectCreated() override { aim(); }
  bool UpdateBeginPos() override;
  bool UpdateEndPos() override;
  bool Fly(float dTime) override;

  bool launch(bool useDefaultRotation);
  // The end with its offset, which is drawn once; and that much further.
  bool findEnd(Vec3 further);
  // It is at the end: true when there is another one to go on to.
  virtual bool nextTarget() { return false; }

 private:
  void aim() const;

  std::optional<Vec3> m_offsetDest;
};

class ThroughFlightElementTrack final : public Liner3DFlightElementTrack {
  using Liner3DFlightElementTrack::Liner3DFlightElementTrack;
  void OnPrepareStart() override;
  bool TryEffectLocation() override;
  bool UpdateEndPos() override;
  bool nextTarget() override;
  void aimAt(size_t index);

  std::vector<TrackDisplay> m_destObjects;
  size_t m_curThroughIndex = 0;
};

class SpecialFlightElementTrack final : public TrackOf<FLIGHT_SPECIAL_ELEMENTDATA, FlightTrack> {
  using TrackOf::TrackOf;
  bool TryEffectLocation() override;
  bool UpdateBeginPos() override;
  bool UpdateEndPos() override;
  bool Fly(float dTime) override;
  void SinFly(float dTime);
  // True when it is there.
  bool LinerFly(float dTime);
  bool circlesFirst() const { return m_data._eSpecialFlyType == eSpecialFlyType::eSinToLiner; }

  std::optional<Vec3> m_linerOffset;  // beside the target, while it flies to where it will circle
  Vec3 m_sinCenterPos;
  float m_startHeight = 0, m_sinAngle = 0, m_sinCurSpeed = 0, m_sinRadius = 0;
  float m_hasRunTime = 0;  // of circling
};

}  // namespace client
