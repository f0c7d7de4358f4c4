// MediaPlayer opens movies by their path. MovieDisplay shows its picture on a start screen.
#pragma once

#include <memory>

#include "platform/base/delegate.h"
#include "platform/media/video.h"
#include "platform/object/component.h"

namespace platform {

enum class MediaLocation : int32_t {
  AbsolutePathOrUrl = 0,
  RelativeToAssets = 1,  // to the folder of files that stream from the installation
};
enum class MediaEvent : int32_t { ReadyToPlay, Started, FinishedPlaying, Error };
enum class MediaError : int32_t { None = 0, LoadFailed = 100, DecodeFailed = 200 };

class MediaPlayer final : public Component {
 public:
  bool autoStart = true;

  // Ends what is playing. False when the file isn't there or is no movie; an address that fails ends in an Error event.
  bool open(MediaLocation location, const std::string& path, bool autoPlay);
  void play();  // while it is inactive: once it no longer is
  void stop();  // the last picture stays
  bool playing() const { return playback_ && playback_->playing(); }
  float volume() const { return volume_; }
  void setVolume(float volume);  // 0 to 1
  Texture* texture() const { return playback_ ? playback_->picture() : nullptr; }

  // May destroy the player.
  Event<void(MediaPlayer&, MediaEvent, MediaError)> happened;

  void onEnabled() override;
  void onDisabled() override;
  void onDestroyed() override { playback_ = nullptr; }
  static void describe(ClassOf<MediaPlayer>& c);

 private:
  void advance();
  std::shared_ptr<VideoPlayback> playback_;  // shared with the call that advances it
  float volume_ = 1;
  bool waits_ = false;  // to play, until it is active
};

// Puts the player's picture into the RawImage beside it.
class MovieDisplay : public Component {
 public:
  Ref<MediaPlayer> player;  // one beside it, when there is none

  // Ends what is playing; a path that isn't absolute lies in the folder of streaming assets.
  void play(const std::string& path, bool absolutePathOrUrl);
  // How often a movie was asked for here. Who has to fetch one first sees by it whether another has come meanwhile.
  int32_t asked = 0;

  void onLate() override;
  static void describe(ClassOf<MovieDisplay>& c);

 protected:
  // For other kinds of widgets.
  virtual void show(Texture* picture);
};

// Plays a movie over everything, on black, without controls; touches neither end it nor reach what is below.
void playFullScreenMovie(const std::string& pathOrUrl);

}  // namespace platform
