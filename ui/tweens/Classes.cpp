/*
 * Enters the classes of the tweens folder in the registry, from the tweens and the typewriter to
 * the play-on-event components, animation groups and assets. It holds no other logic.
 */
#include "ui/Classes.h"

#include "platform/registry/registry.h"
#include "ui/tweens/ActiveAnimation.h"
#include "ui/tweens/AnimatedValues.h"
#include "ui/tweens/MyUIAnimationGroup.h"
#include "ui/tweens/TimelineClips.h"
#include "ui/tweens/TweenKinds.h"
#include "ui/tweens/TweenLetters.h"
#include "ui/tweens/TypewriterEffect.h"
#include "ui/tweens/UIPlayOnEvent.h"

namespace client {

// Each class is listed once and without conditions. For those such as ActiveAnimation and
// AnimatedAlpha, the registered name, the base and the opened fields are in the class's own
// describe(), so a changed field is entered there and this list stays as it is.
void registerTweenClasses() {
  registerClass<UITweener>();
  registerClass<TweenAlpha>();
  registerClass<TweenColor>();
  registerClass<TweenWidth>();
  registerClass<TweenHeight>();
  registerClass<TweenScale>();
  registerClass<TweenPosition>();
  registerClass<TweenBezier>();
  registerClass<TweenRotation>();
  registerClass<TweenTransform>();
  registerClass<TweenFill>();
  registerClass<TweenFOV>();
  registerClass<TweenOrthoSize>();
  registerClass<TweenVolume>();
  registerClass<TweenCallback>();
  registerClass<TweenLetters>();
  registerClass<AnimationProperties>();
  registerClass<LetterProperties>();
  registerClass<TypewriterEffect>();
  registerClass<AnimatedAlpha>();
  registerClass<AnimatedColor>();
  registerClass<AnimatedWidget>();
  registerClass<ActiveAnimation>();
  registerClass<UIPlayTween>();
  registerClass<UIPlayAnimation>();
  registerClass<UIPlaySound>();
  registerClass<MyUIAnimationGroup>();
  registerClass<MyUIAnimation>();
  registerClass<MyUIAnimationStruct>();
  registerClass<MyUIAnimationItemStruct>();
  registerClass<MyUIAnimationItemScaleData>();
  registerClass<MyUIAnimationSectionStruct>();
  registerClass<MyAnimationItemPartExtendData>();
  registerClass<TweenPosAsset>();
  registerClass<UISpriteAnimAsset>();
  registerClass<MyUISliderAsset>();
}

}  // namespace client
