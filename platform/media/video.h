// Video: the movies that players, media players and start screens show.
#pragma once

#include <memory>
#include <string>

#include "platform/base/bytes.h"
#include "platform/gfx/texture/texture.h"
#include "platform/media/mixer.h"
#include "platform/object/object.h"

namespace platform {

// A movie as an asset: an MP4 or WebM file of a bundle.
class VideoClip final : public Object {
 public:
  VideoClip() = default;
  // Throws BadData when it is no movie.
  static VideoClip* fromFile(Bytes file, const std::string& name);

  int width = 0, height = 0;
  float seconds = 0;
  std::shared_ptr<const Bytes> file;

  static void describe(ClassOf<VideoClip>& c);

 protected:
  Object* makeCopy() const override;
};

// One movie that plays. It is decoded beside the game; its sound leads the pictures. Whoever has one calls update() once
// a frame.
class VideoPlayback {
 public:
  // A path, or an http(s) address. Throws IoError or BadData for a file that is no movie; an address turns out later.
  explicit VideoPlayback(const std::string& pathOrUrl);
  explicit VideoPlayback(const VideoClip& clip);
  ~VideoPlayback();
  VideoPlayback(const VideoPlayback&) = delete;

  void play();  // on from where it is; a movie that has ended stays so
  void pause();
  bool playing() const;
  void setLoop(bool loop);
  double time() const;  // seconds within the movie
  double length() const;

  VoiceSettings settings;  // of its sound

  // What happened since the last call.
  struct News {
    bool prepared = false;  // the first picture is there
    bool started = false;
    int ends = 0;  // how often it came to its end: once, or at every loop
    std::string fault;  // it can't go on, and why
  };
  News update();

  // Its picture; nullptr before the first. It lives as long as this.
  Texture2D* picture() const;

 private:
  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace platform
