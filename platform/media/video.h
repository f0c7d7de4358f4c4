// Video: the movies that players, media players and start screens show.
#pragma once

#include <memory>
#include <string>

#include "platform/base/bytes.h"
#include "platform/gfx/texture/texture.h"
#include "platform/media/mixer.h"
#include "platform/object/object.h"

namespace platform {

class VideoReader;

// An MP4 or WebM file in memory.
struct VideoFile {
  std::shared_ptr<const Bytes> bytes;
  int width = 0, height = 0;
  float seconds = 0;
  // Throws BadData when it is no movie. Any thread.
  static VideoFile read(Bytes file);
};

// A movie as an asset.
class VideoClip final : public Object {
 public:
  VideoFile file;

  int width() const { return file.width; }
  int height() const { return file.height; }
  float seconds() const { return file.seconds; }
  static void describe(ClassOf<VideoClip>& c);

 protected:
  Object* makeCopy() const override;
};

// One movie that plays. It is decoded beside the game; its sound leads the pictures. Whoever has one calls update()
// once a frame.
class VideoPlayback {
 public:
  // A path, or an http(s) address. Throws IoError or BadData for a file that is no movie; an address turns out later.
  explicit VideoPlayback(const std::string& pathOrUrl);
  explicit VideoPlayback(const VideoClip& clip);
  ~VideoPlayback();
  VideoPlayback(const VideoPlayback&) = delete;

  void play();  // on from where it is; one that has ended stays so
  void pause();
  bool playing() const;
  bool ended() const;
  void setLoop(bool loop);
  double time() const;  // seconds within the movie

  VoiceSettings settings;  // of its sound

  // What happened since the last call.
  struct News {
    bool prepared = false;  // the first picture is there
    bool started = false;
    int ends = 0;       // how often it came to its end: once, or at every loop
    std::string fault;  // it can't go on, and why
  };
  News update();

  // Its picture; nullptr before the first. It lives as long as this.
  Texture2D* picture() const;

 private:
  struct State;
  class Decoder;
  void start(std::unique_ptr<VideoReader> reader, const std::string& url);
  std::unique_ptr<State> state_;
};

}  // namespace platform
