/*
 * Keeps each voice's time by arithmetic on a clock and gives it a channel of the output only when
 * it is to be heard. Voice methods change numbers and flags, and play() puts the voice into the
 * mixer's list; the update in the media frame slot then brings the channels into line. So sounds
 * take their time and end even with no output at all. One Mixer serves all voices through raw
 * pointers, which the destructor of a voice removes.
 */
#include "platform/media/mixer.h"

#include <algorithm>
#include <cmath>
#include <future>
#include <tuple>
#include <utility>

#include "platform/app/loop.h"
#include "platform/app/time.h"
#include "platform/app/window.h"
#include "platform/base/geometry.h"
#include "platform/media/output.h"
#include "platform/media/sound_recording.h"

namespace platform {

class Mixer {
 public:
  static Mixer& get() {
    // Never deleted, so voices that die while the program ends still find it.
    static auto* mixer = new Mixer;
    return *mixer;
  }

  std::vector<Voice*> voices;  // those that play, and those that keep a channel while they pause
  std::unique_ptr<Output> output;
  mixer::Listener listener;
  double lost = 0, suspendedAt = -1;  // time that suspensions took; when the running one began

  void open(bool ahead) {
    frameSlots().media.addOnce(bind<&updateAll>());
    frameSlots().closing.addOnce(bind<&close>());
    if (std::exchange(started_, true)) return;
    if (!ahead || headless() || soundRecording::running()) {
      output = Output::open();
    } else {
      silenceDriver();
      opening_ = std::async(std::launch::async, &Output::open);
    }
  }
  void add(Voice& voice) {
    open(false);
    if (std::find(voices.begin(), voices.end(), &voice) == voices.end()) voices.push_back(&voice);
  }
  void remove(Voice& voice) {
    cut(voice);
    std::erase(voices, &voice);
  }
  void setSuspended(bool suspended) {
    if (suspended == (suspendedAt >= 0)) return;
    // Voices that run on real time are fixed at the place they have reached; setTime() sets
    // moved_, so the next update chooses their clock anew.
    for (Voice* voice : voices)
      if (voice->missed_) voice->setTime(voice->time());  // heard from there
    const double at = secondsSinceStart();
    if (suspended)
      suspendedAt = at;
    else
      lost += at - std::exchange(suspendedAt, -1);
    if (output) output->setSuspended(suspended);
  }

 private:
  static void updateAll() { get().update(); }
  static void close() {
    Mixer& m = get();
    if (m.opening_.valid()) m.opening_.get();
    for (Voice* voice : m.voices) voice->channel_ = nullptr;
    m.output = nullptr;
    m.started_ = false;
  }

  void update() {
    if (opening_.valid() && opening_.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
      output = opening_.get();
      if (output && suspendedAt >= 0) output->setSuspended(true);
    }
    if ((!output || output->lost()) && !opening_.valid() && !headless() && secondsSinceStart() >= nextTry_) reopen();
    std::erase_if(voices, [this](Voice* voice) { return !follow(*voice); });
  }

  // A sound card may come, or come back. Each voice goes on where it would be by then.
  void reopen() {
    nextTry_ = secondsSinceStart() + 2;
    for (Voice* voice : voices) voice->channel_ = nullptr, voice->heard_ = false;
    // The old output is destroyed on that thread before the new one opens; meanwhile output is
    // null and follow() touches no channel.
    opening_ = std::async(std::launch::async, [old = std::move(output)]() mutable {
      old = nullptr;
      return Output::open();
    });
  }

  // Brings what is heard into line with the voice; false when nothing is left to be done for it.
  bool follow(Voice& voice) {
    voice.settle();
    const bool fresh = std::exchange(voice.moved_, false);
    if (fresh) {
      cut(voice);
      // Set before clock() is called, which chooses between real and mixer time by it.
      voice.missed_ = suspendedAt >= 0;
      voice.since_ = voice.clock();
      voice.heard_ = false;
    }
    if (!voice.playing_) {
      if (voice.channel_) output->setPaused(*voice.channel_, true);
      // A paused voice stays listed only while it has a channel to keep; play() lists it again.
      return voice.channel_;
    }
    if (!output || voice.missed_) return true;
    const Output::Look look = lookOf(voice);
    const bool heard = look.gain > 0 || voice.stream_;
    const bool begins = !std::exchange(voice.heard_, heard);  // also what fades in, or is turned up again
    if (voice.channel_) {
      output->set(*voice.channel_, look);
      output->setPaused(*voice.channel_, voice.pitch_ <= 0);
    } else if (heard) {
      voice.channel_ = begin(voice, look);
      if (!voice.channel_ && makeRoom(voice, begins)) voice.channel_ = begin(voice, look);
    }
    return true;
  }

  Channel* begin(const Voice& voice, const Output::Look& look) {
    std::shared_ptr<SampleReader> reader = voice.stream_;
    if (!reader) {
      reader = voice.sound_->reader();
      // time() rather than from_, so a voice that was silent at first joins in the middle: 1.5 s
      // at a rate of 48000 seeks to 72000.
      reader->seek(int64_t(voice.time() * reader->rate));
    }
    return output->begin(std::move(reader), voice.loop_, look);
  }

  // Silences the least important voice, unless all others matter more than this one. Only a fresh one takes the place
  // of its equals; of these a loop, like music, outlasts a blow, and a loud one a quiet one.
  bool makeRoom(const Voice& wanted, bool fresh) {
    const auto rank = [](const Voice* v) {
      const bool heard = v->playing_ && mixer::loudness(v->settings) > 0;
      // 1 << 20 puts what can't be heard behind the usual priorities, so its channel goes first; a
      // stream's -1 goes last.
      return v->stream_ ? -1 : heard ? v->settings.priority : 1 << 20;
    };
    const auto order = [&](const Voice* v) { return std::tuple(rank(v), !v->loop_, -mixer::loudness(v->settings)); };
    Voice* least = nullptr;
    for (Voice* voice : voices)
      if (voice->channel_ && (!least || order(voice) > order(least))) least = voice;
    // With both at priority 128 a fresh voice passes, 128 < 128 being false, while one that was
    // heard before is refused, 128 < 129.
    if (!least || rank(least) < rank(&wanted) + !fresh) return false;
    cut(*least);
    return true;
  }

  void cut(Voice& voice) {
    if (voice.channel_) output->cut(*std::exchange(voice.channel_, nullptr));
  }

  Output::Look lookOf(const Voice& voice) const {
    const VoiceSettings& s = voice.settings;
    Output::Look look{.gain = mixer::loudness(s), .pitch = voice.pitch_, .placed = s.blend > 0 || s.pan != 0};
    const float pan = std::clamp(s.pan, -1.0f, 1.0f);
    // Length 1 for every pan: 0.6 gives (0.6, 0, 0.8), to the right and in front.
    const Vec3 fixed(pan, 0, std::sqrt(1 - pan * pan));
    const Vec3 way = s.position - listener.position;
    const float distance = glm::length(way);
    if (s.blend <= 0 || distance < 1e-4f) {
      look.direction = fixed;
    } else {
      // With up (0, 1, 0) and forward (0, 0, 1) this is (1, 0, 0); the other order would swap left
      // and right.
      const Vec3 right = glm::cross(listener.up, listener.forward);
      const Vec3 seen(glm::dot(way, right), glm::dot(way, listener.up), glm::dot(way, listener.forward));
      look.direction = glm::mix(fixed, seen / distance, std::min(s.blend, 1.0f));
    }
    return look;
  }

  bool started_ = false;
  std::future<std::unique_ptr<Output>> opening_;  // until then voices are silent
  double nextTry_ = 0;
};

// --- Voice

Voice::Voice(std::shared_ptr<const Sound> sound) : sound_(std::move(sound)) {}
Voice::Voice(std::shared_ptr<SampleReader> stream) : stream_(std::move(stream)) {}
Voice::~Voice() { Mixer::get().remove(*this); }

double Voice::clock() const { return missed_ ? secondsSinceStart() : mixer::now(); }

double Voice::position() const {
  // A sound begins when the mixer takes it up, so that a long frame cuts nothing off.
  return playing_ && !moved_ ? from_ + (clock() - since_) * pitch_ : from_;
}

bool Voice::ended() const {
  if (!playing_ || !sound_) return false;
  // An empty sound is over even when it loops, which also keeps time() from taking fmod by 0.
  return sound_->frames() == 0 || (!loop_ && position() >= sound_->seconds());
}

bool Voice::playing() const { return playing_ && !ended(); }

double Voice::time() const {
  if (ended()) return 0;
  return sound_ && loop_ && playing_ ? std::fmod(position(), sound_->seconds()) : position();
}

void Voice::settle() {
  if (!ended()) return;
  // The loudspeakers are a little behind.
  if (channel_) Mixer::get().output->playOut(*std::exchange(channel_, nullptr));
  playing_ = false;
  from_ = 0;
}

void Voice::moveTo(double seconds) {
  from_ = seconds;
  since_ = clock();
}

void Voice::play() {
  settle();
  if (playing_) return;
  moveTo(from_);
  playing_ = true;
  // A kept channel goes on where it paused; without one the mixer must begin anew, and time stands
  // at from_ until it does.
  if (!channel_) moved_ = true;
  Mixer::get().add(*this);
}

void Voice::pause() {
  settle();
  // Must come before playing_ is cleared, as position() then gives the old from_.
  moveTo(time());
  playing_ = false;
}

void Voice::stop() {
  settle();
  playing_ = false;
  setTime(0);
}

void Voice::setTime(double seconds) {
  settle();
  const double end = sound_ ? sound_->seconds() : seconds;
  moveTo(std::clamp(seconds, 0.0, std::max(0.0, end)));
  moved_ = true;
}

void Voice::setLoop(bool loop) {
  if (loop == loop_) return;
  settle();
  // Wraps the position while loop_ still holds the old value: at 7.5 s of a 3 s loop from_ becomes
  // 1.5; without this the sound would count as over at once.
  moveTo(time());
  loop_ = loop;
  if (channel_) Mixer::get().output->setLoop(*channel_, loop);
}

void Voice::setPitch(float pitch) {
  if (pitch == pitch_) return;
  settle();
  // Settles the seconds so far at the old pitch; else 4 s played at 1 would become 8 on a change
  // to 2.
  moveTo(time());
  pitch_ = std::max(pitch, 0.0f);
}

std::optional<double> Voice::secondsAhead() const {
  return channel_ ? Mixer::get().output->secondsAhead(*channel_) : std::nullopt;
}

// --- What all voices share

namespace mixer {

void openAhead() { Mixer::get().open(true); }

void setListener(const Listener& listener) { Mixer::get().listener = listener; }

float loudness(const VoiceSettings& s) {
  const float distance = glm::length(s.position - Mixer::get().listener.position);
  const float nearest = std::max(s.minDistance, 1e-3f), farthest = std::max(s.maxDistance, nearest);
  // With both distances equal there is no range to divide by, and the share jumps from 0 to 1
  // there.
  const float share =
      farthest > nearest ? std::clamp((distance - nearest) / (farthest - nearest), 0.0f, 1.0f) : distance > nearest;
  float heard = 1;
  switch (s.rollOff) {
    case RollOff::Curve:
      heard = s.curve.evaluate(std::clamp(distance / farthest, 0.0f, 1.0f));
      break;
    case RollOff::Linear:
      heard = 1 - share;
      break;
    case RollOff::Square:
      heard = (1 - share) * (1 - share);
      break;
    default:
      // With distances 1 and 500 this gives 0.5 at distance 2, and 0.002 at 500 and beyond.
      heard = nearest / std::clamp(distance, nearest, farthest);
  }
  return std::max(0.0f, s.volume * glm::mix(1.0f, heard, std::clamp(s.blend, 0.0f, 1.0f)));
}

bool suspended() { return Mixer::get().suspendedAt >= 0; }

double now() {
  const Mixer& m = Mixer::get();
  // Suspended at 10 s and resumed at 14 s, it gives 10 in between and 11 at 15 s, as lost is 4 by
  // then.
  return (m.suspendedAt >= 0 ? m.suspendedAt : secondsSinceStart()) - m.lost;
}

void setSuspended(bool suspended) { Mixer::get().setSuspended(suspended); }

}  // namespace mixer

}  // namespace platform
