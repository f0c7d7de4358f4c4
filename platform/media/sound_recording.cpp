#include "platform/media/sound_recording.h"

#include <algorithm>

#include "platform/app/loop.h"
#include "platform/app/time.h"
#include "platform/io/file.h"

namespace platform::soundRecording {

namespace {

struct Recording {
  std::string file;
  double began = 0;
  std::vector<int16_t> samples;
  std::function<void(std::span<int16_t>)> source;
} recording;

void catchUp() {
  constexpr size_t stretch = 2 * (rate / 50);  // short enough for the channels to be supplied in between
  std::vector<int16_t>& all = recording.samples;
  for (const size_t due = 2 * size_t(std::max(unscaledTime() - recording.began, 0.0) * rate); all.size() < due;) {
    const size_t more = std::min(due - all.size(), stretch);
    all.resize(all.size() + more);
    if (recording.source) recording.source(std::span(all).last(more));
  }
}

void save() {
  const Recording made = std::exchange(recording, {});
  const auto size = uint32_t(made.samples.size() * sizeof(int16_t));
  const struct {
    char riff[4] = {'R', 'I', 'F', 'F'};
    uint32_t rest;
    char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    uint32_t formatSize = 16;
    uint16_t plainSamples = 1, channels = 2;
    uint32_t framesPerSecond = rate, bytesPerSecond = 4 * rate;
    uint16_t bytesPerFrame = 4, bits = 16;
    char data[4] = {'d', 'a', 't', 'a'};
    uint32_t size;
  } head{.rest = 36 + size, .size = size};
  Bytes file(sizeof head + size);
  std::copy_n(reinterpret_cast<const uint8_t*>(&head), sizeof head, file.data());
  std::copy_n(reinterpret_cast<const uint8_t*>(made.samples.data()), size, file.data() + sizeof head);
  frameSlots().endOfFrame.remove(bind<&catchUp>());
  frameSlots().closing.remove(bind<&save>());
  replaceFile(made.file, file);
}

}  // namespace

void start(const std::string& file) {
  recording = {file, secondsSinceStart()};
  frameSlots().endOfFrame.addOnce(bind<&catchUp>());
  frameSlots().closing.addOnce(bind<&save>());
}

bool running() { return !recording.file.empty(); }
const std::vector<int16_t>& samples() { return recording.samples; }
void setSource(std::function<void(std::span<int16_t>)> source) { recording.source = std::move(source); }

}  // namespace platform::soundRecording
