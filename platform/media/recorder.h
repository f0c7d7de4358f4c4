// Recorder: records one channel from the microphone while it exists. Without one a soft tone takes the place of the
// player's voice, which is logged once. Main thread.
//
//   Recorder recorder(16'000, 10);
//   recorder.update();                      // each frame
//   encodeWav(recorder.samples(), 1, 16'000);
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace platform {

class Microphone;

class Recorder {
 public:
  // There is a microphone, or the setting "voice.testTone" accepts the tone in its place.
  static bool available();

  // What comes after `seconds` is dropped.
  Recorder(int rate, double seconds);
  ~Recorder();

  // Takes what has come since the last call; `volume` 1 leaves it as it is.
  void update(float volume = 1);
  // Drops it instead.
  void skip();

  const std::vector<int16_t>& samples() const { return samples_; }
  bool full() const { return samples_.size() >= room_; }
  // The largest of the latest samples, from 0 to 1.
  float peak(size_t count) const;

 private:
  const int rate_;
  const size_t room_;
  const std::unique_ptr<Microphone> microphone_;
  std::vector<int16_t> samples_;
  double lastUpdate_;
};

}  // namespace platform
