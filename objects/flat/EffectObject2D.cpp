#include "objects/flat/EffectObject2D.h"

#include <utility>

#include "components/GameObjectOption.h"
#include "objects/engine/EffectObject.h"

namespace client {

void EffectObject2D::applySpeed() {
  if (IsInited() && m_goo && std::exchange(m_bUpdateScaleChanged, false))
    EffectObject::UpdateAnimatorSpeed(*m_goo, m_fUpdateScale);
}

void EffectObject2D::setUpdateScale(float scale) {
  AnimationObject2D::setUpdateScale(scale);
  applySpeed();
}

void EffectObject2D::OnInited() {
  m_bUpdateScaleChanged = true;  // a revival has reset its clips
  applySpeed();
  // Some of its sparks fly before the figures and some behind them, but it is seen as one.
  if (m_goo && m_ObjectInfo->m_nSortingOrder == 0) m_goo->SetSortingOrder(GetPos().z > 0 ? -1 : 1);
  AnimationObject2D::OnInited();
}

void EffectObject2D::RealRevive() {
  if (m_goo) {
    m_goo->ResetAnimator();
    m_goo->ReplayCustom();
  }
  AnimationObject2D::RealRevive();
}

}  // namespace client
