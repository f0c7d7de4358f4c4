// AnimationDataParseUtil: engine animations of what AnimationClipData.h reads. Main thread only.
#pragma once

#include "components/animation/AnimationClipData.h"

namespace platform {
class Animation;
class AnimationClip;
class AnimationState;
}  // namespace platform

namespace client {

struct AnimationDataParseUtil {
  // The caller owns the clip. Curves of unknown components are logged when it plays, and left out.
  static AnimationClip* TransToAnimationClip(const AnimationClipData& clipData);
  static Curve TransToAnimationCurve(const AnimationCurveData& curveData);
  // Reads one clip.
  static AnimationClip* LoadAnimationToClipByStream(KerrowStream& stream);
  // Adds all clips to the component and sets it up.
  static void TransToAnimation(Animation& anim, const AnimationData& anmData);
  // Without its clip and its time.
  static AnimationState TransToAnimationState(const AnimationStateData& stateData);
};

// Values of curves whose keys somebody walks himself.
struct AnimationDataUtil {
  static float EvaluateByTime(const CurveKey& pre, const CurveKey& next, float time) {
    return EvaluateByPrecent(pre, next, (time - pre.time) / (next.time - pre.time));
  }
  static float EvaluateByPrecent(const CurveKey& pre, const CurveKey& next, float t) {
    return evaluateBetween(pre, next, t);
  }
  static float BeziorEvalute(float x0, float x1, float x2, float t) {
    return (1 - t) * (1 - t) * x0 + 2 * t * (1 - t) * x1 + t * t * x2;
  }
};

}  // namespace client
