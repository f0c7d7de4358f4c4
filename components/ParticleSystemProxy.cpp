/*
 * Changes a particle system's constant emission rate after checking the pointer, the range and the
 * curve's mode in that order; a refusal logs its reason and leaves the rate untouched.
 */
#include "components/ParticleSystemProxy.h"

#include "core/LDebug.h"
#include "platform/gfx/particles/particle_system.h"

namespace client {

static bool refuse(const char* why) {
  LDebug::Error("ParticleSystemProxy/SetROTConst ", why);
  return false;
}

bool ParticleSystemProxy::SetROTConst(ParticleSystem* ps, float val) {
  if (!ps) return refuse("ParticleSystem==null.");
  // The range test is negated as a whole so that NaN is refused too.
  if (!(val >= 0 && val <= 110)) return refuse("数值设置不合理");
  if (ps->emission.rateOverTime.mode != MinMaxCurve::Mode::Constant) return refuse("ROT 曲线不是 Const 类型");
  ps->emission.rateOverTime = val;
  return true;
}

}  // namespace client
