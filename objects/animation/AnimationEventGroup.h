// AnimationEventGroup: how long a figure fades from an event of one group into an event of another.
#pragma once

#include <array>
#include <cstdint>
#include <map>

namespace client {

class KerrowStream;

class AnimationEventGroup {
 public:
  static constexpr int32_t kGroups = 8;  // only development mode knows more

  // Seconds; `life` is that of the new event.
  static float GetFadeTime(int32_t src, int32_t dst, float life);
  // Whether the fades in seconds count, or those that are a part of the new event's life.
  static bool UseFadeTime() { return s_bUseTime; }
  static void setUseFadeTime(bool useTime) { s_bUseTime = useTime; }
  // For those that count now, until the file is loaded again.
  static void SetFadeTime(int32_t src, int32_t dst, float seconds) { active().set(src, dst, seconds); }
  static void RemoveFadeTime(int32_t src, int32_t dst);

  // As the file names a pair of groups.
  static constexpr int32_t key(int32_t src, int32_t dst) { return src * 256 + dst; }
  static void LoadStream(KerrowStream& stream);

 private:
  struct Fades {
    std::map<int32_t, float> byKey;
    std::array<float, kGroups * kGroups> fast;
    bool set(int32_t src, int32_t dst, float fade);  // false: only development mode sees it
    void load(KerrowStream& stream);
  };
  static Fades& active() { return s_bUseTime ? s_fadeTime : s_fadePercent; }

  static Fades s_fadeTime, s_fadePercent;
  static inline bool s_bUseTime = true;
};

}  // namespace client
