// Sound: samples that voices of the mixer play, read from a file or made by the program. It never changes, so any
// thread may hold it and many voices may play it at once.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "platform/base/bytes.h"

namespace platform {

// Gives samples one after the other, the channels of a frame side by side.
class SampleReader {
 public:
  virtual ~SampleReader() = default;
  // Fills up to `frames` and returns how many it had; 0 at the end. A stream gives 0 as long as nothing new is there.
  virtual size_t read(int16_t* to, size_t frames) = 0;
  // False for a stream, which only goes on.
  virtual bool seek(int64_t frame) = 0;

  int channels = 1, rate = 48000;  // one or two channels
};

class Sound {
 public:
  // An OGG, WAV or FLAC file, whichever it is; throws BadData. Long ones stay packed and are unpacked as they play.
  static std::shared_ptr<const Sound> fromFile(std::shared_ptr<const Bytes> file);
  static std::shared_ptr<const Sound> fromFile(Bytes file) {
    return fromFile(std::make_shared<const Bytes>(std::move(file)));
  }
  static std::shared_ptr<const Sound> fromSamples(std::vector<int16_t> samples, int channels, int rate);

  int channels() const { return channels_; }
  int rate() const { return rate_; }
  int64_t frames() const { return frames_; }
  double seconds() const { return double(frames_) / rate_; }

  // It keeps the samples alive.
  std::unique_ptr<SampleReader> reader() const;

 private:
  struct Memory;
  struct Packed;
  int channels_ = 1, rate_ = 48000;
  int64_t frames_ = 0;
  std::shared_ptr<const std::vector<int16_t>> samples_;
  std::shared_ptr<const Bytes> file_;  // one of the two
};

// From -1..1, beyond which they are cut off. Back: divide by 32768.
void toSamples(std::span<const float> from, int16_t* to);

// A 16-bit sound file.
Bytes encodeWav(std::span<const int16_t> samples, int channels, int rate);

}  // namespace platform
