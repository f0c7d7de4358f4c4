// Two components that change the UISprite beside them by a fixed step in every frame.
#pragma once

#include <memory>

#include "core/Platform.h"
#include "platform/object/component.h"

namespace client {

class UISprite;
class UISpriteData;

// Runs the amount of a filled sprite from one value to another, once.
class SpriteFill : public Component {
 public:
  float V_StartAmount = 1, V_EndAmount = 0;
  float V_ChangeSpeed = 0.01f;  // is subtracted

  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<SpriteFill>& c);

 private:
  Ref<UISprite> m_FilledSprite;  // while it runs
};

// Moves the sprite's picture over its atlas, for all sprites that show it.
class SpriteUV : public Component {
 public:
  int32_t V_XMoveSpeed = 1, V_YMoveSpeed = 1;  // pixels

  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<SpriteUV>& c);

 private:
  Ref<UISprite> m_FilledSprite;
  std::shared_ptr<UISpriteData> m_SpriteData;
};

}  // namespace client
