/*
 * Moves one property of a material along a curve, a fixed step at a time. CurveRangeAni lets its
 * CurveAni advance and writes the value into the object's own material, until the curve is over or
 * F_Stop halts it; MeshEffect passes the same operations on to a list of them. F_Init has to
 * measure the curve before it is stepped, and F_Start fetches the material. A fixed step that
 * comes before F_Start finds no material and stops the animation without writing.
 */
#include "components/fx/CurveRanges.h"

#include <algorithm>

#include "components/fx/EffectCommon.h"
#include "core/Classes.h"
#include "platform/app/time.h"
#include "platform/base/curve.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

// `change` gives a key's new value from its own, the lowest and the highest.
template <class Change>
void changeValues(Curve& curve, const Change& change) {
  // minmax must not be given an empty range.
  if (curve.empty()) return;
  std::vector<CurveKey> keys = curve.keys();
  // minmax returns copies of the two keys, so low and high hold still while the loop overwrites
  // the values.
  const auto [low, high] = std::ranges::minmax(keys, {}, &CurveKey::value);
  for (CurveKey& key : keys) key.value = change(key.value, low.value, high.value);
  curve.setKeys(std::move(keys));
}

// The operations that a clip's event may name on either class.
template <class C>
void describeOperations(ClassOf<C>& c) {
  c.msg("F_Init", &C::F_Init).msg("F_Start", &C::F_Start).msg("F_Stop", &C::F_Stop).msg("F_Loop", &C::F_Loop);
  c.msg("F_Reset", &C::F_Reset).msg("F_Reversion", &C::F_Reversion).msg("F_AddDefault", &C::F_AddDefault);
}

}  // namespace

// --- CurveAni

void CurveAni::F_Init() {
  m_Time = 0;
  if (!v_Curve.empty()) {
    m_fStartTime = v_Curve.startTime();
    // A length and not an end: keys from 0.5 to 2 give 1.5. F_Update counts m_Time from 0 and adds
    // the start again.
    m_KeyLen = v_Curve.endTime() - m_fStartTime;
  }
  m_Value = v_Curve.evaluate(0);
}

bool CurveAni::F_Update() {
  // The end is noticed one call late: with a length of 1 and steps of 0.4, the third call reaches
  // 1.2 and still returns true, and the fourth ends it. When looping, that fourth call only
  // rewinds and leaves the value as it was.
  if (m_Time > m_KeyLen) {
    if (v_Loop) m_Time = 0;
    return v_Loop;
  }
  m_Time += deltaTime() * m_fSpeedZoom * v_Speed;
  m_Value = v_Curve.evaluate(m_Time + m_fStartTime);
  return true;
}

void CurveAni::F_SetKeyFrame(const std::vector<CurveKey>& kf) {
  v_Curve.setKeys({});
  for (const CurveKey& key : kf) v_Curve.add(key);
}

void CurveAni::F_ReSize() {
  // Written as a negation so that NaN is turned away, too.
  if (!(v_ValueLen > 0)) return;
  changeValues(v_Curve, [&](float value, float low, float high) {
    // With a v_ValueLen of 4, the values 1, 2, 3 become 1, 3, 5. A flat curve has no span to
    // divide by, so all its values are raised by v_ValueLen.
    return low + (high > low ? v_ValueLen * (value - low) / (high - low) : v_ValueLen);
  });
}

void CurveAni::F_Reversion() {
  // The values 1, 2, 5 become 5, 4, 1.
  changeValues(v_Curve, [](float value, float low, float high) { return low + (high - value); });
}

void CurveAni::describe(ClassOf<CurveAni>& c) {
  c.name("FX.Effect.CurveAni").open("v_Enable", &CurveAni::v_Enable).open("v_Curve", &CurveAni::v_Curve);
  c.open("v_Speed", &CurveAni::v_Speed).open("v_ValueLen", &CurveAni::v_ValueLen).open("v_Loop", &CurveAni::v_Loop);
  FOR_SCRIPTS(F_Init, F_Start, F_Update, F_ReSize, F_Reversion, V_Value, m_fSpeedZoom);
}

// --- CurveRangeAni

void CurveRangeAni::F_Init() {
  if (v_CurveRange.v_Enable) v_CurveRange.F_Init();
}

void CurveRangeAni::InitMat() {
  if (m_Mat) return;
  m_Mat = EffectCommon::OwnMaterial(object());
  // Read only once, so name and index must be set before. The three parts that the curve does not
  // drive are written back as they were at this moment.
  if (m_Mat && inVector()) m_RangeVector = m_Mat->getVector(v_RangeName);
}

void CurveRangeAni::F_Start() {
  InitMat();
  if (v_CurveRange.v_Enable) v_CurveRange.F_Start();
  m_bStop = false;
}

// A material keeps a number and a vector of one name in one place, so 0 would wipe all four parts.
void CurveRangeAni::F_Reset() {
  if (m_Mat && !inVector()) m_Mat->setFloat(v_RangeName, 0);
}

void CurveRangeAni::F_SetSpeedZoom(float fZoom) {
  // The base class is not called, so a speed of 0 really holds the curve still; it is a factor
  // here and never a divisor.
  m_fSpeedZoom = fZoom;
  if (v_CurveRange.v_Enable) v_CurveRange.m_fSpeedZoom = fZoom;
}

void CurveRangeAni::F_AddDefault() {
  if (!v_CurveRange.v_Enable) return;
  if (v_CurveRange.v_Curve.empty()) F_SetKeyFrame({{0, 1, 0, -10.75f}, {0.0926f, 0.0042f}, {1, 1}});
  const Renderer* renderer = object().get<SkinnedMeshRenderer>();
  if (!renderer) renderer = object().get<MeshRenderer>();
  // The shared material is enough to read the shader's name; a private one is first asked for in
  // InitMat.
  const Material* material = renderer ? renderer->sharedMaterial() : nullptr;
  if (!material) return;
  const bool flashes = material->shader().name() == "Custom/ModelBase/NormalViewFlashAlphaTest_Specular";
  v_RangeIndex = flashes ? 3 : 0;
  v_RangeName = flashes ? "_Parameter" : "_RimValue";
}

void CurveRangeAni::onFixed() {
  if (m_bStop) return;
  // The order matters: without a material, or when disabled, the curve does not advance. Once the
  // flag is set, the next step returns early, so the reset below happens once.
  m_bStop = !m_Mat || !v_CurveRange.v_Enable || !v_CurveRange.F_Update();
  if (m_bStop) {
    F_Reset();
  } else if (inVector()) {
    m_RangeVector[v_RangeIndex - 1] = v_CurveRange.V_Value();
    m_Mat->setVector(v_RangeName, m_RangeVector);
  } else {
    m_Mat->setFloat(v_RangeName, v_CurveRange.V_Value());
  }
}

void CurveRangeAni::describe(ClassOf<CurveRangeAni>& c) {
  using C = CurveRangeAni;
  describeOperations(c.name("FX.Effect.CurveRangeAni").base<BaseEffect>());
  c.open("v_CurveRange", &C::v_CurveRange).open("v_RangeName", &C::v_RangeName).open("v_RangeIndex", &C::v_RangeIndex);
  c.msg("F_Enable", &C::F_Enable).msg("F_SetSpeed", &C::F_SetSpeed).msg("F_ReSize", &C::F_ReSize);
  c.msg("F_SetRangeName", &C::F_SetRangeName).msg("F_SetRangeIndex", &C::F_SetRangeIndex);
  FOR_SCRIPTS(InitMat, F_SetKeyFrame);
}

// --- MeshEffect

void MeshEffect::onStarted() {
  F_Init();
  // Sets the flag that F_Start clears, so the listed animations rest until then.
  F_Stop(true);
  F_Reset();
}

void MeshEffect::describe(ClassOf<MeshEffect>& c) {
  describeOperations(c.name("FX.Effect.MeshEffect").base<Component>());
  c.open("v_CurveRangeAniList", &MeshEffect::v_CurveRangeAniList);
}

void CurveFadeAni::describe(ClassOf<CurveFadeAni>& c) { c.name("FX.Effect.CurveFadeAni").base<Component>(); }

}  // namespace client
