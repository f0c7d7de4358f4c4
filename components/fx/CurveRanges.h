// Flashes, glows and dissolves: one number of a material follows a curve. They rest until F_Start, which an event of a
// clip on the same object calls: {"time": 0.2, "method": "F_Start"}.
#pragma once

#include <string>
#include <vector>

#include "components/fx/EffectControl.h"
#include "platform/base/curve.h"

namespace platform {
class Material;
}

namespace client {

// Plays a curve from its first key to its last.
class CurveAni {
 public:
  bool v_Enable = false;  // its owner passes it by otherwise
  Curve v_Curve;
  float v_Speed = 1, m_fSpeedZoom = 1;
  float v_ValueLen = 0;
  bool v_Loop = true;

  // Measures the curve; again after its keys have changed.
  void F_Init();
  void F_Start() { m_Time = 0; }
  // A step of deltaTime(); false when it is over.
  bool F_Update();
  float V_Value() const { return m_Value; }

  void F_SetKeyFrame(const std::vector<CurveKey>& kf);
  // Stretches the values upwards from the lowest, so that they span v_ValueLen.
  void F_ReSize();
  // Mirrors the values within their range.
  void F_Reversion();

  static void describe(ClassOf<CurveAni>& c);

 private:
  float m_Value = 0, m_Time = 0, m_fStartTime = 0, m_KeyLen = 0;
};

// Writes the curve's value into its own material at every fixed step.
class CurveRangeAni final : public BaseEffect {
 public:
  CurveAni v_CurveRange;
  std::string v_RangeName = "_Range";
  int32_t v_RangeIndex = 0;  // 1 to 4: x, y, z or w of a vector; else it is a number

  void F_Init();
  void InitMat();
  void F_Start();
  // Halts it where it is.
  void F_Stop(bool bStop) { m_bStop = bStop; }
  // A number goes back to 0, as it does at the curve's end. A vector stays.
  void F_Reset();
  // An empty curve becomes a sharp dip and a slow recovery; the property is the one that flashes in its shader.
  void F_AddDefault();

  void F_Enable(bool bEnable) { v_CurveRange.v_Enable = bEnable; }
  void F_Loop(bool bLoop) { v_CurveRange.v_Loop = bLoop; }
  void F_SetSpeed(float fSpeed) { v_CurveRange.v_Speed = fSpeed; }
  void F_SetKeyFrame(const std::vector<CurveKey>& kf) { v_CurveRange.F_SetKeyFrame(kf); }
  void F_ReSize() { v_CurveRange.F_ReSize(); }
  void F_Reversion() { v_CurveRange.F_Reversion(); }
  void F_SetRangeName(const std::string& RangeName) { v_RangeName = RangeName; }
  void F_SetRangeIndex(int32_t iIndex) { v_RangeIndex = iIndex; }
  void F_SetSpeedZoom(float fZoom) override;

  void onStarted() override { F_Init(); }
  void onFixed() override;
  static void describe(ClassOf<CurveRangeAni>& c);

 private:
  bool inVector() const { return v_RangeIndex >= 1 && v_RangeIndex <= 4; }

  Vec4 m_RangeVector;
  Ref<Material> m_Mat;
  bool m_bStop = false;
};

// Does the same to several of them.
class MeshEffect final : public Component {
 public:
  std::vector<Ref<CurveRangeAni>> v_CurveRangeAniList;

  void F_Init() { each(&CurveRangeAni::F_Init); }
  void F_Start() { each(&CurveRangeAni::F_Start); }
  void F_Stop(bool bStop) { each(&CurveRangeAni::F_Stop, bStop); }
  void F_Loop(bool bLoop) { each(&CurveRangeAni::F_Loop, bLoop); }
  void F_Reset() { each(&CurveRangeAni::F_Reset); }
  void F_Reversion() { each(&CurveRangeAni::F_Reversion); }
  void F_AddDefault() { each(&CurveRangeAni::F_AddDefault); }

  void onStarted() override;
  static void describe(ClassOf<MeshEffect>& c);

 private:
  template <class... A>
  void each(void (CurveRangeAni::*operation)(A...), A... arguments) {
    for (const Ref<CurveRangeAni>& one : v_CurveRangeAniList)
      if (one) (one.get()->*operation)(arguments...);
  }
};

// Trees may carry it; it does nothing.
class CurveFadeAni final : public Component {
 public:
  static void describe(ClassOf<CurveFadeAni>& c);
};

}  // namespace client
