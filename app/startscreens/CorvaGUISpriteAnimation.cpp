/*
 * Steps through the sprites by time, one step at most per update. Play, Pause, Resume and the end
 * of the row all work through IsPlaying, which onUpdate tests first. The place in the row moves
 * only in onUpdate, Stop and Rewind; SetSprite merely shows a sprite.
 */
#include "app/startscreens/CorvaGUISpriteAnimation.h"

#include "core/Classes.h"
#include "platform/app/time.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

void CorvaGUISpriteAnimation::onCreated() {
  if (!image) image = object().get<startui::Image>();
}

// Overwrites IsPlaying, so a Play() from before the start lasts only with AutoPlay.
void CorvaGUISpriteAnimation::onStarted() {
  IsPlaying = AutoPlay;
  if (AutoPlay) Forward = true;
}

void CorvaGUISpriteAnimation::onUpdate() {
  if (!IsPlaying || SpriteFrames.empty()) return;
  elapsed += deltaTime();
  // With FPS 5 a step is due once more than 0.2 seconds have gathered.
  if (elapsed <= 1.0f / float(FPS)) return;
  // The surplus is dropped, not carried over, so slow frames make the animation slower rather than
  // skip sprites.
  elapsed = 0;
  // With 4 sprites, going forward from 3 gives 4: Loop goes on at 0, otherwise playing ends and
  // sprite 3 stays. Backward from 0 gives -1, and Loop goes on at 3.
  const int32_t next = current + (Forward ? 1 : -1);
  if (next >= 0 && next < FrameCount())
    current = next;
  else if (Loop)
    current = Forward ? 0 : FrameCount() - 1;
  else
    IsPlaying = false;
  if (IsPlaying) SetSprite(current);
}

// An index outside the row is ignored. The place isn't changed, so the next step goes on from the
// old one.
void CorvaGUISpriteAnimation::SetSprite(int32_t index) {
  if (!image || index < 0 || index >= FrameCount()) return;
  image->sprite = SpriteFrames[size_t(index)];
  image->setNativeSize();
}

void CorvaGUISpriteAnimation::Stop() {
  SetSprite(current = 0);
  IsPlaying = false;
}

// Play also turns the direction to forward.
void CorvaGUISpriteAnimation::Rewind() {
  SetSprite(current = 0);
  Play();
}

void CorvaGUISpriteAnimation::describe(ClassOf<CorvaGUISpriteAnimation>& c) {
  using A = CorvaGUISpriteAnimation;
  c.name("CorvaGUISpriteAnimation").base<Component>();
  c.open("image", &A::image).open("FPS", &A::FPS).open("SpriteFrames", &A::SpriteFrames);
  c.open("Forward", &A::Forward).open("AutoPlay", &A::AutoPlay).open("Loop", &A::Loop);
  FOR_SCRIPTS(IsPlaying, FrameCount, Play, Pause, Resume, Stop, Rewind, SetSprite);
}

}  // namespace client
