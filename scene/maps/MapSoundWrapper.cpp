/*
 * Counts down the delay before the first piece, then the pause between pieces, and names a random
 * piece when one is due. After that it waits until the caller reports the end of the piece, since
 * the pause runs only while nothing plays.
 */
#include "scene/maps/MapSoundWrapper.h"

#include "core/Platform.h"
#include "platform/base/random.h"

namespace client {

MapSoundWrapper::MapSoundWrapper(std::vector<int32_t> sounds, float interval, float beginDelay)
    : m_listAllSounds(std::move(sounds)),
      m_fMapSoundTimeIntelVal(interval),
      m_fMapSoundBeginDelayTime(beginDelay),
      m_fBeginTime(beginDelay) {}

std::optional<int32_t> MapSoundWrapper::Update(float dTime) {
  if (!m_bBegin) {
    m_bBegin = (m_fBeginTime -= dTime) <= 0;
    return {};
  }
  if (!m_bLastSoundPlayerEnd || (m_fLastPlayerEndTimeIntelVal -= dTime) > 0) return {};
  // The pause is set now but counts only after the piece has ended: with an interval of 5, a piece
  // of 60 seconds is followed about 65 seconds after it began.
  m_fLastPlayerEndTimeIntelVal = m_fMapSoundTimeIntelVal;
  if (m_listAllSounds.empty()) return {};
  m_bLastSoundPlayerEnd = false;
  return m_listAllSounds[size_t(randomFloat() * float(m_listAllSounds.size() - 1))];
}

void MapSoundWrapper::OnStop() {
  m_bBegin = false;
  m_fBeginTime = m_fMapSoundBeginDelayTime;
  OnSoundPlayeOnce();
}

}  // namespace client
