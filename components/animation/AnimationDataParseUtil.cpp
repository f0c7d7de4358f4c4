/*
 * Turns animation records that were already parsed into engine objects. A clip's curves become
 * engine curves bound by path, class and property, and the finished clips are added to the
 * animation component. States are converted on their own: TransToAnimation takes nothing from a
 * state but its first clip.
 */
#include "components/animation/AnimationDataParseUtil.h"

#include "core/streams/KerrowStream.h"
#include "platform/gfx/anim/animation.h"
#include "platform/registry/registry.h"

namespace client {

AnimationClip* AnimationDataParseUtil::TransToAnimationClip(const AnimationClipData& clipData) {
  auto* clip = create<AnimationClip>();
  clip->setName(clipData._name);
  clip->legacy = clipData._legacy;
  clip->frameRate = clipData._frameRate;
  // The looping flag wins over the stored mode: a clip with _isLooping set plays as Loop whatever
  // _wrapMode holds.
  clip->wrapMode = clipData._isLooping ? WrapMode::Loop : WrapMode(clipData._wrapMode);
  for (const AnimationCurveData& curve : clipData._curves)
    clip->bind(curve._path, curve._mainName, curve._propertyName, TransToAnimationCurve(curve));
  return clip;
}

Curve AnimationDataParseUtil::TransToAnimationCurve(const AnimationCurveData& curveData) {
  // Built from _keyFrame alone; _insertKeys has no effect on the result.
  Curve curve(curveData._keyFrame);
  curve.before = CurveWrap(curveData._preWrapMode);
  curve.after = CurveWrap(curveData._postWrapMode);
  return curve;
}

AnimationClip* AnimationDataParseUtil::LoadAnimationToClipByStream(KerrowStream& stream) {
  AnimationClipData data;
  data.Read(stream);
  return TransToAnimationClip(data);
}

void AnimationDataParseUtil::TransToAnimation(Animation& anim, const AnimationData& anmData) {
  anim.setName(anmData._name);
  anim.animatePhysics = anmData._animatePhysics;
  anim.culling = AnimationCulling(anmData._cullingType);
  anim.playAutomatically = anmData._playAutomatically;
  anim.wrapMode = WrapMode(anmData._wrapMode);
  for (const AnimationStateData& state : anmData._states) {
    // A state without clips has nothing to add, and the access to _clip[0] below relies on this
    // test.
    if (state._clip.empty()) continue;
    AnimationClip* clip = TransToAnimationClip(state._clip[0]);
    anim.addClip(*clip);
    // Compares the clip's own name, not the state's. If several clips match, the last one is set
    // last.
    if (clip->name() == anmData._selectClipName) anim.setDefaultClip(clip);
  }
}

// The shares of the length mean nothing without a clip.
AnimationState AnimationDataParseUtil::TransToAnimationState(const AnimationStateData& stateData) {
  AnimationState state;
  state.name = stateData._name;
  state.enabled = stateData._enabled;
  state.layer = stateData._layer;
  state.weight = stateData._weight;
  state.speed = stateData._speed;
  state.blendMode = BlendMode(stateData._blendMode);
  state.wrapMode = WrapMode(stateData._wrapMode);
  return state;
}

}  // namespace client
