/*
 * Changes a sprite step by step: its fill amount, or the place of its picture in the atlas. Both
 * components look up the UISprite of their object in onStarted, and onUpdate does nothing without
 * it. SpriteFill drops its reference when the run ends, which stops it; SpriteUV changes the
 * shared picture data and then marks the sprites that draw it.
 */
#include "ui/sprites/SpriteDrivers.h"

#include "platform/registry/registry.h"
#include "ui/panels/UIPanel.h"
#include "ui/sprites/UISprite.h"

namespace client {

void SpriteFill::onStarted() {
  UISprite* sprite = object().get<UISprite>();
  if (!sprite || sprite->SpriteType() != eUISpriteType::eFilled) return;
  sprite->setFillAmount(V_StartAmount);
  m_FilledSprite = sprite;
}

void SpriteFill::onUpdate() {
  if (!m_FilledSprite) return;
  const float amount = m_FilledSprite->fillAmount() - V_ChangeSpeed;
  const bool atLimit = amount <= 0 || amount >= 1;
  // A positive speed lowers the amount. From 0.305 with speed 0.01 and end 0.3 the step gives
  // 0.295, so 0.3 is set and the run stops.
  const bool pastEnd = (V_ChangeSpeed > 0 && amount < V_EndAmount) || (V_ChangeSpeed < 0 && amount > V_EndAmount);
  m_FilledSprite->setFillAmount(pastEnd && !atLimit ? V_EndAmount : amount);
  if (atLimit || pastEnd) m_FilledSprite = nullptr;
}

void SpriteFill::describe(ClassOf<SpriteFill>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.SpriteFill").base<Component>();
  c.open("V_StartAmount", &SpriteFill::V_StartAmount).open("V_EndAmount", &SpriteFill::V_EndAmount);
  c.open("V_ChangeSpeed", &SpriteFill::V_ChangeSpeed);
  c.open("m_StartFilled", +[](SpriteFill& fill) { return bool(fill.m_FilledSprite); });
}

void SpriteUV::onStarted() {
  m_FilledSprite = object().get<UISprite>();
  // The picture is looked up once, and onUpdate goes on moving this one.
  if (m_FilledSprite) m_SpriteData = m_FilledSprite->GetAtlasSprite();
}

void SpriteUV::onUpdate() {
  if (!m_FilledSprite || !m_SpriteData) return;
  m_SpriteData->x += V_XMoveSpeed;
  m_SpriteData->y += V_YMoveSpeed;
  // All that show this picture of the atlas move.
  for (const Ref<UIPanel>& panel : UIPanel::list())
    for (const Ref<UIWidget>& widget : panel->batches.widgets())
      // One without a name would be given the atlas's first picture.
      if (auto* sprite = as<UISprite>(widget.get());
          sprite && !sprite->spriteName().empty() && sprite->GetAtlasSprite() == m_SpriteData)
        sprite->MarkAsChanged();
}

void SpriteUV::describe(ClassOf<SpriteUV>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.SpriteUV").base<Component>();
  c.open("V_XMoveSpeed", &SpriteUV::V_XMoveSpeed).open("V_YMoveSpeed", &SpriteUV::V_YMoveSpeed);
  c.open("m_StartMove", +[](SpriteUV& mover) { return mover.m_SpriteData != nullptr; });
}

}  // namespace client
