/*
 * Collects one channel of sound in memory, from the microphone or, without one, from a computed
 * sine tone. update appends what is new, cuts it at the room reserved by the constructor and
 * applies the volume; skip runs the same path and takes the new part off again.
 */
#include "platform/media/recorder.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/app/settings.h"
#include "platform/base/log.h"
#include "platform/media/mixer.h"
#include "platform/media/output.h"

namespace platform {

bool Recorder::available() {
  return settingFlag("voice.testTone") || (!Microphone::devices().empty() && Microphone::open(16'000));
}

Recorder::Recorder(int rate, double seconds)
    : rate_(rate), room_(size_t(seconds * rate)), microphone_(Microphone::open(rate)), lastUpdate_(mixer::now()) {
  static bool told = false;
  if (!microphone_ && !std::exchange(told, true)) logInfo("There is no microphone; a tone is recorded instead.");
}

Recorder::~Recorder() = default;

void Recorder::update(float volume) {
  constexpr double tone = 330, loudness = 6000;
  const double now = mixer::now(), passed = now - std::exchange(lastUpdate_, now);
  const size_t before = samples_.size();
  if (microphone_)
    microphone_->read(samples_);
  else
    for (auto more = size_t(std::lround(passed * rate_)); more > 0 && !full(); --more)
      samples_.push_back(int16_t(loudness * std::sin(double(samples_.size()) * 2 * M_PI * tone / rate_)));
  samples_.resize(std::min(samples_.size(), room_));
  // Starts at the new samples: the older ones have had their volume applied already.
  for (size_t i = before; i < samples_.size(); ++i)
    samples_[i] = int16_t(std::clamp(samples_[i] * volume, -32768.0f, 32767.0f));
}

// Goes through update so that the microphone is emptied and lastUpdate_ moves on; otherwise the
// next update would bring the skipped stretch after all.
void Recorder::skip() {
  const size_t before = samples_.size();
  update();
  samples_.resize(before);
}

float Recorder::peak(size_t count) const {
  int largest = 0;
  for (size_t i = samples_.size() - std::min(samples_.size(), count); i < samples_.size(); ++i)
    largest = std::max(largest, int(samples_[i]));
  return float(largest) / 32768;
}

}  // namespace platform
