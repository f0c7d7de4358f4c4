// The mixer: voices that play sounds, and the place they are heard from. Without a sound card they are silent, but they
// take their time and end all the same. Main thread.
//
//   Voice voice(Sound::fromFile(readFile("click.ogg")));
//   voice.play();
#pragma once

#include <memory>
#include <optional>

#include "platform/base/curve.h"
#include "platform/base/math.h"
#include "platform/media/sound.h"

namespace platform {

// How a sound gets lower between the smallest and the greatest distance.
enum class RollOff : int32_t {
  Curve = 0,        // by a curve over the share of the greatest distance
  Linear = 1,       // evenly, to silence
  Logarithmic = 2,  // half at the double distance, and no lower from the greatest one on
  Square = 3,       // more near by than far away, to silence
};

struct VoiceSettings {
  float volume = 1;
  float pan = 0;    // -1 left, 1 right
  float blend = 0;  // 0: the same everywhere; 1: from its position
  Vec3 position;
  RollOff rollOff = RollOff::Logarithmic;
  float minDistance = 1, maxDistance = 500;
  Curve curve;
  int priority = 128;  // when too many play at once the highest numbers fall silent
};

class Voice {
 public:
  explicit Voice(std::shared_ptr<const Sound> sound);
  // Plays samples as they are made, until it is stopped.
  explicit Voice(std::shared_ptr<SampleReader> stream);
  ~Voice();  // silences it
  Voice(const Voice&) = delete;

  VoiceSettings settings;  // may change at any time; heard from this frame on

  void play();  // on from time()
  void pause();
  void stop();  // and back to the beginning

  // Once a sound has ended by itself, it is not playing and its time is 0.
  bool playing() const;
  double time() const;  // seconds within the sound
  void setTime(double seconds);
  bool loop() const { return loop_; }
  void setLoop(bool loop);
  float pitch() const { return pitch_; }
  void setPitch(float pitch);  // the speed, too; 0 at least

  // How much of a stream was read but not heard yet. None while it isn't heard at all: then nobody reads.
  std::optional<double> secondsAhead() const;

 private:
  friend class Mixer;
  double position() const;  // beyond the end once it is over
  bool ended() const;
  double clock() const;
  void settle();  // takes note of its end
  void moveTo(double seconds);

  std::shared_ptr<const Sound> sound_;
  std::shared_ptr<SampleReader> stream_;
  bool playing_ = false, loop_ = false;
  float pitch_ = 1;
  double from_ = 0, since_ = 0;  // where it was at that time of its clock
  struct Channel* channel_ = nullptr;
  bool moved_ = true;  // what the channel plays, if it has one, is no longer right
  bool heard_ = false;
  bool missed_ = false;  // it began while the mixer was suspended
};

namespace mixer {

// Opens the sound card on a thread of its own, as that takes a moment; else the first voice opens it.
void openAhead();

// The ears: the last one set in a frame counts.
struct Listener {
  Vec3 position, forward{0, 0, 1}, up{0, 1, 0};
};
void setListener(const Listener& listener);

// How loud the listener hears a voice with these settings: its volume, less by the distance.
float loudness(const VoiceSettings& settings);

// Seconds that the mixer has played. While it is suspended what plays stands still. What begins then takes its time
// unheard, or all of it would be heard at once afterwards.
double now();
bool suspended();
void setSuspended(bool suspended);

}  // namespace mixer

}  // namespace platform
