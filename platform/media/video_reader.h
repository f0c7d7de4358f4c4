// VideoReader: takes a movie file apart, picture by picture and sound by sound. Any one thread; whoever plays movies
// takes a VideoPlayback.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/image.h"

namespace platform {

class VideoReader {
 public:
  // All three throw: IoError when the file can't be read, BadData when it is no MP4 or WebM movie.
  explicit VideoReader(std::shared_ptr<const Bytes> file);
  explicit VideoReader(const std::string& pathOrUrl);
  ~VideoReader();

  int width() const;
  int height() const;
  double seconds() const;  // as the file says
  int channels() const;    // 0: without sound
  int sampleRate() const;

  // The next one, and when it is due, below 0 when the file doesn't say. What is damaged is left out.
  enum class Answer {
    Here,
    Later,  // it lies far behind what the other kind has not read yet: read that first
    End,
  };
  Answer readPicture(Picture& picture, double& time);
  Answer readSamples(std::vector<int16_t>& samples, double& time);
  void rewind();

 private:
  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace platform
