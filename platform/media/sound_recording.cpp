/*
 * Renders the game's sound into memory in step with game time and writes it as a WAV file on
 * closing. At the end of a frame catchUp works out how many samples are due and lets the source
 * fill the difference. A file name in `recording` is what makes running true.
 */
#include "platform/media/sound_recording.h"

#include <algorithm>
#include <cmath>

#include "platform/app/frame_times.h"
#include "platform/app/loop.h"
#include "platform/app/time.h"
#include "platform/io/file.h"
#include "platform/media/sound.h"

namespace platform::soundRecording {

namespace {

struct Recording {
  std::string file;
  double began = 0;
  std::vector<int16_t> samples;
  std::function<void(std::span<int16_t>)> source;
} recording;

void catchUp() {
  const TimedPart part("the recording of sound");
  // 1764 samples, or 0.02 s, well below the 0.2 s that a channel is ahead.
  constexpr size_t stretch = 2 * (rate / 50);  // short enough for the channels to be supplied in between
  std::vector<int16_t>& all = recording.samples;
  for (const size_t due = 2 * size_t(std::max(unscaledTime() - recording.began, 0.0) * rate); all.size() < due;) {
    const size_t more = std::min(due - all.size(), stretch);
    // New samples are zero, so without a source they are silence.
    all.resize(all.size() + more);
    if (recording.source) recording.source(std::span(all).last(more));
  }
}

void save() {
  const Recording made = std::exchange(recording, {});
  frameSlots().endOfFrame.remove(bind<&catchUp>());
  frameSlots().closing.remove(bind<&save>());
  replaceFile(made.file, encodeWav(made.samples, 2, rate));
}

}  // namespace

void start(const std::string& file) {
  recording = {file, secondsSinceStart()};
  frameSlots().endOfFrame.addOnce(bind<&catchUp>());
  frameSlots().closing.addOnce(bind<&save>());
}

void forget() {
  // The start moves on by the length dropped, 1 s for 88200 samples; otherwise catchUp would
  // render that time again.
  recording.began += double(recording.samples.size()) / (2 * rate);
  recording.samples.clear();
}

bool running() { return !recording.file.empty(); }

Vec2 level(double seconds) {
  const std::vector<int16_t>& all = recording.samples;
  const size_t count = std::min(all.size(), 2 * size_t(seconds * rate));
  Vec2 power(0);
  for (size_t i = all.size() - count; i < all.size(); ++i) power[int(i % 2)] += std::pow(all[i] / 32768.0f, 2.0f);
  // Half of the samples belong to one side, which gives a factor of 2; a full sine has a mean
  // square of 1/2, which gives the other 2.
  return count ? glm::sqrt(power * 4.0f / float(count)) : power;
}

void setSource(std::function<void(std::span<int16_t>)> source) { recording.source = std::move(source); }

}  // namespace platform::soundRecording
