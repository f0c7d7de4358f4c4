/*
 * Keeps two tables of fades between pairs of event groups, one in seconds and one in shares of the
 * new event's life; a switch picks the one that is read and edited. Each table has a map, which
 * development mode reads, and a flat array for groups 0 to 7. Loading fills copies and swaps them
 * in last.
 */
#include "objects/animation/AnimationEventGroup.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"

namespace client {
namespace {

bool isGroup(int32_t group) { return group >= 0 && group < AnimationEventGroup::kGroups; }
// dst picks the row: src 2 and dst 3 give 3 * 8 + 2 = 26.
size_t slot(int32_t src, int32_t dst) { return size_t(dst * AnimationEventGroup::kGroups + src); }

}  // namespace

AnimationEventGroup::Fades AnimationEventGroup::s_fadeTime, AnimationEventGroup::s_fadePercent;

float AnimationEventGroup::GetFadeTime(int32_t src, int32_t dst, float life) {
  const Fades& fades = active();
  float fade = 0;
  if (GlobalConfig::UseDevelop()) {
    if (const auto found = fades.byKey.find(key(src, dst)); found != fades.byKey.end()) fade = found->second;
  } else if (isGroup(src) && isGroup(dst)) {
    fade = fades.fast[slot(src, dst)];
  }
  // A share of 0.25 with a life of 2 gives 0.5 seconds.
  return s_bUseTime ? fade : fade * life;
}

bool AnimationEventGroup::Fades::set(int32_t src, int32_t dst, float fade) {
  byKey[key(src, dst)] = fade;
  if (!isGroup(src) || !isGroup(dst)) return false;
  fast[slot(src, dst)] = fade;
  return true;
}

void AnimationEventGroup::RemoveFadeTime(int32_t src, int32_t dst) {
  // The zero clears the array slot, which the erase can't reach.
  active().set(src, dst, 0);
  active().byKey.erase(key(src, dst));
}

void AnimationEventGroup::Fades::load(KerrowStream& stream) {
  for (int32_t left = stream.ReadCount(8); left > 0; --left) {
    // 515 is the pair 2 and 3: 515 >> 8 is 2, 515 & 255 is 3.
    const int32_t pair = stream.ReadInt();
    if (!set(pair >> 8, pair & 255, stream.ReadFloat()) && !GlobalConfig::UseDevelop())
      LDebug::Error("animation group out of rance, max is 64! please check it where your editor!");
  }
}

void AnimationEventGroup::LoadStream(KerrowStream& stream) {
  // Pairs that the stream doesn't name keep their present fade.
  Fades time = s_fadeTime, percent = s_fadePercent;
  time.load(stream);
  percent.load(stream);
  for (int32_t names = stream.ReadCount(6); names > 0; --names) {
    stream.ReadInt();
    stream.ReadString();
  }
  if (stream.Overrun()) throw BadData("the fades of the events are cut off");
  s_fadeTime = std::move(time);
  s_fadePercent = std::move(percent);
}

}  // namespace client
