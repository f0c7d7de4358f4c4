// MapSoundWrapper: the music of a map: which piece comes next, and when.
//
//   if (const std::optional<int32_t> piece = music.Update(dTime)) play(*piece);
//   ...when it has ended:
//   music.OnSoundPlayeOnce();
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace client {

class MapSoundWrapper {
 public:
  // Seconds between two pieces, and before the first.
  MapSoundWrapper(std::vector<int32_t> sounds, float interval, float beginDelay);

  // The piece that begins now.
  std::optional<int32_t> Update(float dTime);
  void OnSoundPlayeOnce() { m_bLastSoundPlayerEnd = true; }
  // The delay of the beginning runs again.
  void OnStop();

 private:
  const std::vector<int32_t> m_listAllSounds;
  const float m_fMapSoundTimeIntelVal, m_fMapSoundBeginDelayTime;
  bool m_bBegin = false, m_bLastSoundPlayerEnd = true;
  float m_fBeginTime, m_fLastPlayerEndTimeIntelVal = 0;  // what is left of the two waits
};

}  // namespace client
