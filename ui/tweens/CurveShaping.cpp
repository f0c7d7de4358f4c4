/*
 * Makes new curves out of authored ones by moving, stretching and delaying their keys; the
 * authored curve itself is only read. stretchCurve scales a curve as a whole, while the two extend
 * functions walk the keys in order with a running offset and delay, so a change at one key carries
 * over to those after it. extendCurveAlong needs the result of extendStandardCurve, from which it
 * takes its times by key index.
 */
#include "ui/tweens/CurveShaping.h"

#include <cmath>

#include "platform/registry/registry.h"

namespace client {

namespace {

// Ranges and factors up to this size count as none, which also keeps the divisions in stretchCurve
// away from zero.
constexpr float kNothing = 0.001f;

using Section = MyUIAnimationSectionStruct;

// The last section wins where several name the same key; a negative `extendKey` turns into a huge
// size_t and matches nothing.
const Section* sectionOf(const MyAnimationItemPartExtendData& data, size_t key) {
  const Section* last = nullptr;
  for (const Section& section : data.sections)
    if (size_t(section.extendKey) == key) last = &section;
  return last;
}

// The authored way to a key; none leads to the first.
float riseTo(const Curve& curve, size_t key) { return key ? curve.keys()[key].value - curve.keys()[key - 1].value : 0; }

// How much further than authored a section takes a key that lies `offset` off already.
float extraRise(const Curve& curve, size_t key, float offset, const Section& section, float factor) {
  // A rise of 10 with factor 1.5 gives 5 more. By `valTo`, the offset so far is taken off, so that
  // the key lands on it exactly: authored 30, offset 5 and valTo 40 give 5 more.
  return factor != 0 ? (factor - 1) * riseTo(curve, key) : section.valTo - curve.keys()[key].value - offset;
}

}  // namespace

void MyUIAnimationItemScaleData::describe(ClassOf<MyUIAnimationItemScaleData>& c) {
  using D = MyUIAnimationItemScaleData;
  c.name("PlumeExtend.Tween.MyUIAnimationItemScaleData").open("valFrom", &D::valFrom).open("valTo", &D::valTo);
  c.open("isFixTime", &D::isFixTime).open("timeScale", &D::timeScale);
  c.open("isFixSpeed", &D::isFixSpeed).open("speedScale", &D::speedScale);
}

void MyUIAnimationSectionStruct::describe(ClassOf<MyUIAnimationSectionStruct>& c) {
  c.name("PlumeExtend.Tween.MyUIAnimationSectionStruct");
  c.open("extendKey", &Section::extendKey).open("valTo", &Section::valTo);
  c.open("isFixTime", &Section::isFixTime).open("timeScale", &Section::timeScale);
  c.open("isFixSpeed", &Section::isFixSpeed).open("speedScale", &Section::speedScale);
}

void MyAnimationItemPartExtendData::describe(ClassOf<MyAnimationItemPartExtendData>& c) {
  using D = MyAnimationItemPartExtendData;
  c.name("PlumeExtend.Tween.MyAnimationItemPartExtendData");
  c.open("isStandard", &D::isStandard).open("sections", &D::sections);
}

Curve stretchCurve(const Curve& authored, const MyUIAnimationItemScaleData& data) {
  if (authored.empty() || (data.isFixTime && data.isFixSpeed)) return {};
  std::vector<CurveKey> keys = authored.keys();
  const float first = keys.front().value, range = keys.back().value - first;
  const float byRange = std::abs(range) > kNothing ? std::abs((data.valTo - data.valFrom) / range) : 0;

  float start = first, times = 1, values = 1;
  if (byRange > kNothing) {
    start = data.valFrom;
    values = byRange;
    // A rise from 0 to 1 with valFrom 0.2 and valTo 0.9 gets 0.7 for values and times alike, or
    // for values alone when the time is fixed.
    if (!data.isFixTime) times = byRange;
  } else {
    if (!data.isFixTime && data.timeScale > kNothing) times = data.timeScale;
    values = data.isFixSpeed ? times : data.speedScale > kNothing ? data.speedScale : 1;
  }
  for (CurveKey& key : keys) {
    key.time *= times;
    key.value = start + values * (key.value - first);
    key.inTangent *= values / times;
    key.outTangent *= values / times;
  }
  return Curve(std::move(keys));
}

Curve extendStandardCurve(const Curve& authored, const MyAnimationItemPartExtendData& data) {
  std::vector<CurveKey> keys = authored.keys();
  float offset = 0, delay = 0;
  for (size_t i = 0; i < keys.size(); ++i) {
    if (const Section* s = sectionOf(data, i); s && (s->isFixTime || s->isFixSpeed)) {
      const float extra = extraRise(authored, i, offset, *s, s->isFixTime ? s->speedScale : s->timeScale);
      offset += extra;
      // The speed is kept by adding time in proportion: 5 more on a rise of 10 that took 2 delays
      // by 1. A flat way has no speed to keep, and would divide by zero.
      if (const float rise = riseTo(authored, i); !s->isFixTime && rise != 0)
        delay += extra / rise * (authored.keys()[i].time - authored.keys()[i - 1].time);
    }
    keys[i].value += offset;
    keys[i].time += delay;
  }
  return Curve(std::move(keys));
}

Curve extendCurveAlong(const Curve& standard, const Curve& authored, const MyAnimationItemPartExtendData& data) {
  std::vector<CurveKey> keys = authored.keys();
  float offset = 0, delay = 0;  // keys beyond those of the standard curve keep the last delay
  for (size_t i = 0; i < keys.size(); ++i) {
    if (const Section* s = sectionOf(data, i)) offset += extraRise(authored, i, offset, *s, s->speedScale);
    // Authored times 0, 2, 4, 6 along standard times 0, 3, 5 give delays 0, 1, 1, and the fourth
    // key lands at 7.
    if (i < standard.keys().size()) delay = standard.keys()[i].time - keys[i].time;
    keys[i].value += offset;
    keys[i].time += delay;
  }
  return Curve(std::move(keys));
}

}  // namespace client
