// CorvaGUISpriteAnimation: shows a row of sprites one after the other, in start screens.
#pragma once

#include <cstdint>
#include <vector>

#include "core/Platform.h"
#include "platform/object/component.h"
#include "platform/startui/widgets.h"

namespace client {

class CorvaGUISpriteAnimation final : public Component {
 public:
  Ref<startui::Image> image;  // its own when there is none
  int32_t FPS = 5;
  std::vector<Ref<Sprite>> SpriteFrames;
  bool IsPlaying = false, Forward = true, AutoPlay = false, Loop = false;

  int32_t FrameCount() const { return int32_t(SpriteFrames.size()); }
  void Play() { IsPlaying = Forward = true; }
  void Pause() { IsPlaying = false; }
  void Resume() { IsPlaying = true; }
  void Stop();    // at the first sprite
  void Rewind();  // plays on from there
  void SetSprite(int32_t index);

  void onCreated() override;
  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<CorvaGUISpriteAnimation>& c);

 private:
  int32_t current = 0;
  float elapsed = 0;
};

}  // namespace client
