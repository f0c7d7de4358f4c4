/*
 * While the tween runs, this poses the letter quads of a label between a start pose and the places
 * the label gave them. OnUpdate moves nothing itself: it marks the label as changed, and the
 * label's next fill calls OnPostFill, which reads the tween's factor and bends the new vertices.
 * When each letter goes is planned by planLetters and kept in mLetter until the number of letters
 * changes or the tween is enabled again. The direction given to Play picks which of the two
 * records describes the start pose.
 */
#include "ui/tweens/TweenLetters.h"

#include <algorithm>
#include <numeric>

#include "core/Classes.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/geometry.h"
#include "platform/base/random.h"
#include "platform/registry/registry.h"
#include "ui/text/UILabel.h"

#define TWEENING "Varnel.CommonSystem.UICommon.Tweening."

namespace client {

namespace {

// A record whose fields are all plain values.
template <class T>
void copyRecord(const T& from, LeakTracker* other, bool bShallowCopy) {
  // An `other` of another type, or null, gets no fields here; the base call below runs either way.
  if (auto* copy = dynamic_cast<T*>(other)) *copy = from;
  from.LeakTracker::CloneTo(other, bShallowCopy);
}

// That share of a turn, the shorter way round; also beyond 0..1.
Quat shareOf(const Quat& turn, float share) {
  // A quaternion and its negative are the same turn. Taking |w| and flipping the axis keeps the
  // angle within 180 degrees: w = -0.5 gives 2 * 60 = 120 degrees about the flipped axis, not 240
  // about the first.
  const Vec3 axis = Vec3(turn.x, turn.y, turn.z) * (turn.w < 0 ? -1.f : 1.f);
  // No turn has no axis to build a share from.
  if (axis == Vec3(0)) return turn;
  return quatFromAxis(2 * arcCosine(std::abs(turn.w)) * kRadiansToDegrees * share, axis);
}

}  // namespace

void AnimationProperties::describe(ClassOf<AnimationProperties>& c) {
  using P = AnimationProperties;
  c.name(TWEENING "AnimationProperties").base<IUIScriptDataStruct>();
  c.open("animationOrder", &P::animationOrder).open("overlap", &P::overlap);
  c.open("randomDurations", &P::randomDurations)
      .open("randomness", &P::randomness)
      .open("offsetRange", &P::offsetRange);
  c.open("pos", &P::pos).open("rot", &P::rot).open("scale", &P::scale).open("alpha", &P::alpha);
}

void AnimationProperties::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  copyRecord(*this, other, bShallowCopy);
}

// The reads must keep the order of the stream. On an overrun it returns false, but the fields have
// been overwritten by then.
bool AnimationProperties::UnSerializable(KerrowStream& stream) {
  animationOrder = UIEnum::IntToType<eAnimationLetterOrder>(stream.ReadInt());
  overlap = stream.ReadFloat();
  randomDurations = stream.ReadBool();
  for (Vec2* v : {&randomness, &offsetRange}) *v = stream.ReadVector2();
  for (Vec3* v : {&pos, &rot, &scale}) *v = stream.ReadVector3();
  alpha = stream.ReadFloat();
  return !stream.Overrun();
}

void LetterProperties::describe(ClassOf<LetterProperties>& c) {
  using P = LetterProperties;
  c.name(TWEENING "LetterProperties").base<IUIScriptDataStruct>();
  c.open("start", &P::start).open("duration", &P::duration).open("offset", &P::offset);
}

void LetterProperties::CloneTo(LeakTracker* other, bool bShallowCopy) const { copyRecord(*this, other, bShallowCopy); }

bool LetterProperties::UnSerializable(KerrowStream& stream) {
  start = stream.ReadFloat();
  duration = stream.ReadFloat();
  offset = stream.ReadVector2();
  return !stream.Overrun();
}

// --- TweenLetters

void TweenLetters::describe(ClassOf<TweenLetters>& c) {
  c.name(TWEENING "TweenLetters").base<UITweener>();
  c.open("hoverOver", &TweenLetters::hoverOver).open("hoverOut", &TweenLetters::hoverOut);
}

void TweenLetters::onEnabled() {
  // Without a plan the next fill makes a new one, with new random offsets and order.
  mLetter.clear();
  mLabel = object().get<UILabel>();
  if (mLabel) mLabel->onPostFill.addOnce(bind<&TweenLetters::OnPostFill>(this));
}

void TweenLetters::onDisabled() {
  UITweener::onDisabled();
  if (mLabel) mLabel->onPostFill.remove(bind<&TweenLetters::OnPostFill>(this));
}

void TweenLetters::Play(bool forward) {
  mOut = !forward;
  UITweener::Play(forward);
}

void TweenLetters::OnUpdate(float, bool) {
  if (mLabel) mLabel->MarkAsChanged();
}

// A label with a shadow or an outline holds all its letters several times, one set after the other.
void TweenLetters::OnPostFill(UIWidget&, int32_t, UIGeometry& geometry) {
  const AnimationProperties* how = (mOut ? hoverOut : hoverOver).get();
  // With 48 vertices and two quads per character that is 48 / 4 / 2 = 6 letters. The floor of 1
  // keeps the division valid.
  const size_t sets = size_t(std::max(mLabel->quadsPerCharacter(), 1)), count = geometry.verts.size() / 4 / sets;
  if (!how || count == 0) return;
  if (count != mLetter.size()) planLetters(count, *how);

  const Quat turn = quatFromEuler(how->rot);
  const float time = tweenFactor() * duration;
  for (size_t i = 0; i < count; ++i) {
    const LetterProperties& letter = mLetter[i];
    // A letter without a positive duration counts as arrived, which also avoids dividing by zero.
    // One that starts at 0.4 s and takes 0.4 s is a quarter of its way at 0.5 s, before the curve
    // is applied.
    const float t = curved(letter.duration > 0 ? std::clamp((time - letter.start) / letter.duration, 0.f, 1.f) : 1);
    // Offset and turn shrink with 1 - t while the scale goes to 1, so at t = 1 the pose changes
    // nothing and the label's own geometry shows.
    const Mat4 pose = transformMatrix((how->pos + Vec3(letter.offset, 0)) * (1 - t), shareOf(turn, 1 - t),
                                      lerpUnclamped(how->scale, Vec3(1), t));
    const float alpha = lerpUnclamped(how->alpha, 1, t);
    for (size_t set = 0; set < sets; ++set) {
      // Letter 2 of 6 has its second copy at quad 6 + 2, so at vertex 32. All copies get the same
      // pose, which keeps a shadow with its letter.
      const size_t first = (set * count + i) * 4;
      Vec3* const corners = &geometry.verts[first];
      const Vec3 centre = (corners[0] + corners[1] + corners[2] + corners[3]) / 4.f;
      for (size_t k = 0; k < 4; ++k) {
        // Taken relative to the quad's centre, so that a letter turns and grows about itself and
        // not about the label's origin.
        corners[k] = transformPoint(pose, corners[k] - centre) + centre;
        geometry.cols[first + k].a *= alpha;
      }
    }
  }
}

void TweenLetters::planLetters(size_t letterCount, const AnimationProperties& how) {
  std::vector<size_t> order(letterCount);
  std::iota(order.begin(), order.end(), 0);
  if (how.animationOrder == eAnimationLetterOrder::eALO_Reverse) std::ranges::reverse(order);
  if (how.animationOrder == eAnimationLetterOrder::eALO_Random)
    for (size_t m = letterCount; m >= 2; --m) std::swap(order[size_t(randomInt(0, int32_t(m)))], order[m - 1]);

  // So long that the last one ends with the tween.
  const float each = duration / (float(letterCount) * (1 - how.overlap) + how.overlap);
  mLetter.resize(letterCount);
  for (size_t k = 0; k < letterCount; ++k) {
    // k is the turn, order[k] the letter that has it.
    LetterProperties& letter = mLetter[order[k]];
    letter.offset = how.offsetRange * Vec2(randomFloat(-1, 1), randomFloat(-1, 1));
    // Five letters with overlap 0.5 in 0.9 s: each takes 0.9 / (5 * 0.5 + 0.5) = 0.3 s, they start
    // 0.15 s apart, and the last runs from 0.6 to 0.9.
    letter.start =
        how.randomDurations ? randomFloat(0, how.randomness.x * duration) : float(k) * (1 - how.overlap) * each;
    // The random value is the time of the end, hence the subtraction. With shares 0.25 and 0.75 of
    // 1 s, a letter starts within 0..0.25 and ends within 0.75..1.
    letter.duration = how.randomDurations ? randomFloat(how.randomness.y * duration, duration) - letter.start : each;
  }
}

}  // namespace client
