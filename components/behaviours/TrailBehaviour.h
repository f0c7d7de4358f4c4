// Trails: ribbons along the places where their objects were. TrailBehaviour is for swords and arrows,
// SmokeTrailBehaviour winds and thins out. Only so many are drawn at the same time; one that came too late tries again
// when it is switched on anew.
//
// The mesh of a ribbon stays the same but for the values of its vertices, from which the shader places them.
#pragma once

#include <vector>

#include "components/behaviours/EffectMaterilBehaviour.h"
#include "core/config/Enumerations.h"
#include "platform/base/curve.h"

namespace client {

class TrailBase : public EffectMaterilBehaviour {
 public:
  bool billBoard = false;          // lies flat to the camera
  float minVertexDistance = 0.1f;  // between two places that it goes through
  float Time = 0.5f;               // seconds after which a place is forgotten
  int32_t segementNum = 10;        // at most so many places and one more
  // Along the ribbon, from 0 at its head to 1 at its end.
  Curve width = Curve::line(0, 1, 1, 1);
  Gradient colors;
  bool AutoDestruct = false;    // ends after its Time
  bool UVForceExpand = true;    // the picture fills a short ribbon, too
  float AutoResetDistance = 2;  // an object that moves so far at once leaves no ribbon

  void onEnabled() override;
  void onStarted() override;
  void onUpdate() override;
  void onDisabled() override { rest(); }
  static void describe(ClassOf<TrailBase>& c);

 protected:
  struct Section {
    Vec3 point, drawWidthDir;
    double time = 0;
    Vec3 moveWidthDir;  // of smoke: where it drifts
  };
  // How many are drawn, how many may be, and what the log says otherwise.
  struct Limit {
    int32_t& drawn;
    int32_t most;
    const char* refused;
  };
  virtual Limit limit() const = 0;
  virtual int32_t mostSegments() const = 0;
  virtual Material* ownMaterial() { return material.get(); }
  // Before a new place is looked for; false when the trail is over.
  virtual bool advance(double now) { return true; }
  // May move the next place.
  virtual void shake(Vec3& point, Section& section) {}
  virtual Vec3 widthDirection() const = 0;
  virtual void setStretch(float stretch) = 0;
  // What is special about the k-th pair of vertices; without a section it lies beyond the ribbon's head.
  virtual void paint(int32_t k, const Section* section, double now, Color& color, float& halfWidth) {}
  virtual void Reset();
  // Draws nothing until it is switched on again.
  void rest();

  Vec3 m_trueDir;  // from here to the last place
  double m_startRunTime = 0;
  bool m_sectionIsChange = false;  // the ribbon must be shown anew

 private:
  void InitBehaviour();
  void InitStream();
  bool Itterate(double now);
  bool forgetOld(double now);
  void UpdateTrail(double now);

  std::vector<Section> sections;  // the oldest first
  Vec3 m_preTruePos;
  double m_preAddNodeTime = 0;
  float m_minLifeTime = 0.01f, m_autoResetDistancePow2 = 4, m_minVertexDistancePow2 = 0.01f;
  bool m_drawEnable = false, m_inited = false;
};

class TrailBehaviour final : public TrailBase {
 public:
  int32_t GetTrueType() const override { return eOutterBehaviour::eTrailBehaviour; }
  static void describe(ClassOf<TrailBehaviour>& c);

 protected:
  Limit limit() const override;
  int32_t mostSegments() const override { return 40; }
  bool advance(double now) override;
  Vec3 widthDirection() const override { return transform().up(); }
  void setStretch(float stretch) override;
};

class SmokeTrailBehaviour final : public TrailBase {
 public:
  float WidthDecline = 0;  // how fast it thins out
  // It winds to the sides: along a sine of so many places a bend, or at random.
  float WidthShakeStrong = 0;
  bool WidthSinShake = true, WidthShakeIngoreY = true, StartRandomAngle = false;
  int32_t WidthSinCycle = 4;
  float WidthShakeSpeed = 1.3f;
  // How fast all of it fades, and each place by its age.
  float GlobalAlphaDecline = 0, SegmentAlphaDecline = 0;

  void onDestroyed() override;
  int32_t GetTrueType() const override { return eOutterBehaviour::eSmokeTrailBehaviour; }
  static void describe(ClassOf<SmokeTrailBehaviour>& c);

 protected:
  Limit limit() const override;
  int32_t mostSegments() const override { return 20; }
  Material* ownMaterial() override;
  bool advance(double now) override;
  void shake(Vec3& point, Section& section) override;
  Vec3 widthDirection() const override;
  void setStretch(float stretch) override;
  void paint(int32_t k, const Section* section, double now, Color& color, float& halfWidth) override;
  void Reset() override;

 private:
  Ref<Material> m_meshMateril;
  int32_t m_shakeSinPosIndex = 0;
  float m_widthDeclineValue = 1, m_globalDeclineAlpha = 0;
};

}  // namespace client
