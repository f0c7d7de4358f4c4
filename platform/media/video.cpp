#include "platform/media/video.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <utility>

#include "platform/app/time.h"
#include "platform/io/thread.h"
#include "platform/io/url.h"
#include "platform/media/video_reader.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

constexpr double soundAhead = 0.5;    // seconds that are decoded in advance
constexpr double widestDrift = 0.05;  // between sound and pictures
constexpr size_t pictureMemory = size_t(32) << 20;
constexpr std::chrono::seconds longestWait{5};

// The movie's sound on its way from the decoder to the mixer. Times count on through all rounds of a loop.
class SoundQueue : public SampleReader {
 public:
  size_t read(int16_t* to, size_t frames) override {
    const std::lock_guard lock(mutex_);
    const size_t got = std::min(frames, buffered());
    std::copy_n(samples_.begin(), got * width(), to);
    drop(got);
    return got;
  }
  bool seek(int64_t) override { return false; }

  void add(const std::vector<int16_t>& more, double time) {
    const std::lock_guard lock(mutex_);
    // What comes too late is cut, a gap becomes silence.
    const double expected = next_ + double(buffered()) / rate;
    const auto gap = int64_t(std::clamp(time - expected, -1.0, 1.0) * rate);
    auto from = more.begin();
    if (time >= 0 && gap > rate / 50) samples_.resize(samples_.size() + size_t(gap) * width());
    if (time >= 0 && gap < -rate / 50) from += ptrdiff_t(std::min(more.size(), size_t(-gap) * width()));
    samples_.insert(samples_.end(), from, more.end());
    dropOld();
  }
  // Nobody hears what is due before; also what is added later.
  void dropUntil(double time) {
    const std::lock_guard lock(mutex_);
    needed_ = time;
    dropOld();
  }

  // When the next sample is due.
  double next() const {
    const std::lock_guard lock(mutex_);
    return next_;
  }
  double end() const {
    const std::lock_guard lock(mutex_);
    return next_ + double(buffered()) / rate;
  }

 private:
  size_t width() const { return size_t(channels); }
  size_t buffered() const { return samples_.size() / width(); }
  void dropOld() { drop(std::min(buffered(), size_t(std::max(0.0, needed_ - next_) * rate))); }
  void drop(size_t frames) {
    samples_.erase(samples_.begin(), samples_.begin() + ptrdiff_t(frames * width()));
    next_ += double(frames) / rate;
  }

  mutable std::mutex mutex_;
  std::deque<int16_t> samples_;
  double next_ = 0, needed_ = 0;
};

}  // namespace

// --- VideoClip

VideoFile VideoFile::read(Bytes bytes) {
  VideoFile file{.bytes = std::make_shared<const Bytes>(std::move(bytes))};
  const VideoReader reader(file.bytes);
  file.width = reader.width();
  file.height = reader.height();
  file.seconds = float(reader.seconds());
  return file;
}

Object* VideoClip::makeCopy() const {
  auto* copy = create<VideoClip>();
  copy->file = file;
  return copy;
}

void VideoClip::describe(ClassOf<VideoClip>& c) {
  c.name("VideoClip").base<Object>();
  c.open("width", &VideoClip::width).open("height", &VideoClip::height).open("length", &VideoClip::seconds);
}

// --- VideoPlayback

struct VideoPlayback::State {
  // Times of pictures count on through all rounds of a loop.
  struct Frame {
    Picture picture;
    double time;
  };

  // Shared with the decoder.
  std::mutex mutex;
  std::condition_variable progress;
  WaitEvent wanted;  // there is room for more
  std::deque<Frame> frames;
  std::vector<Picture> spare;  // their memory is used again
  double decoded = 0;          // pictures are there until then
  std::deque<double> ends;     // of the rounds that are decoded
  bool over = false;           // so is the last one
  std::string fault;
  std::atomic<bool> loop = false;
  std::shared_ptr<SoundQueue> sounds;  // none: a silent movie

  // The main thread's.
  bool opened = false, prepared = false, started = false, playing = false, ended = false;
  double now = 0, lastTick = 0, roundBegan = 0;
  Ref<Texture2D> texture;
  std::optional<Voice> voice;

  Thread decoder;  // ends first

  void show(Frame& frame);
  template <class Condition>
  bool isThere(std::unique_lock<std::mutex>& lock, const Condition& condition);
  void advance(const VoiceSettings& settings);
};

// The decoder's side: keeps a few pictures and half a second of sound ready.
class VideoPlayback::Decoder {
 public:
  Decoder(State& to, VideoReader& from) : s_(to), reader_(from) {
    if (!reader_.channels()) return;
    sounds_ = Answer::Here;
    const std::lock_guard lock(s_.mutex);
    s_.sounds = std::make_shared<SoundQueue>();
    s_.sounds->channels = reader_.channels();
    s_.sounds->rate = reader_.sampleRate();
  }

  void run() {
    while (!stopRequested()) {
      // A piece of sound may be shorter than a picture lasts. But pictures don't wait for all that a slow server sends.
      const bool heard = addSounds();
      while (heard && any_ && s_.sounds->end() < last_ + soundAhead && addSounds()) {
      }
      const bool seen = addPicture();
      if (heard || seen)
        tellProgress();
      else if (pictures_ != Answer::End || sounds_ != Answer::End || !nextRound())
        s_.wanted.wait(0.01);  // for room, or to be told to loop
    }
  }

 private:
  using Answer = VideoReader::Answer;

  // Both say whether they did something.
  bool addSounds() {
    if (sounds_ == Answer::End || s_.sounds->end() - s_.sounds->next() > soundAhead) return false;
    double time = 0;
    sounds_ = reader_.readSamples(samples_, time);
    if (sounds_ == Answer::Here) s_.sounds->add(samples_, time < 0 ? time : roundBegins_ + time);
    return sounds_ != Answer::Later;
  }
  bool addPicture() {
    if (pictures_ == Answer::End) return false;
    State::Frame next{};
    {
      const std::lock_guard lock(s_.mutex);
      if (s_.frames.size() >= mostFrames_) return false;
      if (!s_.spare.empty()) {
        next.picture = std::move(s_.spare.back());
        s_.spare.pop_back();
      }
    }
    pictures_ = reader_.readPicture(next.picture, next.time);
    if (pictures_ != Answer::Here) return pictures_ == Answer::End;
    next.time = next.time < 0 ? last_ + step_ : roundBegins_ + next.time;
    if (any_ && next.time > last_) step_ = std::min(next.time - last_, 1.0);
    last_ = next.time;
    any_ = true;
    const std::lock_guard lock(s_.mutex);
    s_.frames.push_back(std::move(next));
    return true;
  }

  void tellProgress() {
    const std::lock_guard lock(s_.mutex);
    if (pictures_ != Answer::End)
      s_.decoded = last_;
    else if (sounds_ != Answer::End)
      s_.decoded = s_.sounds->end();
    s_.progress.notify_all();
  }

  // The movie is read to its end; false when it isn't to begin again.
  bool nextRound() {
    if (!any_) throw BadData("it has no picture that can be read");
    {
      const std::lock_guard lock(s_.mutex);
      if (!s_.over) s_.ends.push_back(roundBegins_ = std::max(last_ + step_, s_.sounds ? s_.sounds->end() : 0.0));
      s_.over = !s_.loop;
      if (!s_.over) s_.decoded = roundBegins_;
      s_.progress.notify_all();
      if (s_.over) return false;
    }
    reader_.rewind();
    pictures_ = Answer::Here;
    sounds_ = s_.sounds ? Answer::Here : Answer::End;
    any_ = false;
    last_ = roundBegins_;
    return true;
  }

  State& s_;
  VideoReader& reader_;
  const size_t mostFrames_ =
      std::clamp<size_t>(pictureMemory / (size_t(reader_.width()) * size_t(reader_.height()) * 4), 3, 10);
  Answer pictures_ = Answer::Here, sounds_ = Answer::End;
  double roundBegins_ = 0, last_ = 0, step_ = 1.0 / 30;  // the last picture, and how long each is shown
  bool any_ = false;                                     // pictures in this round
  std::vector<int16_t> samples_;
};

VideoPlayback::VideoPlayback(const std::string& pathOrUrl) : state_(std::make_unique<State>()) {
  start(isWebAddress(pathOrUrl) ? nullptr : std::make_unique<VideoReader>(pathOrUrl), pathOrUrl);
}

VideoPlayback::VideoPlayback(const VideoClip& clip) : state_(std::make_unique<State>()) {
  if (!clip.file.bytes) throw BadData("the clip is empty");
  start(std::make_unique<VideoReader>(clip.file.bytes), {});
}

void VideoPlayback::start(std::unique_ptr<VideoReader> reader, const std::string& url) {
  State& s = *state_;
  s.opened = reader != nullptr;
  // A server may take its time.
  s.decoder = Thread("movie", [&s, url, reader = std::shared_ptr<VideoReader>(std::move(reader))]() mutable {
    try {
      if (!reader) reader = std::make_shared<VideoReader>(url);
      Decoder(s, *reader).run();
    } catch (const std::exception& e) {
      const std::lock_guard lock(s.mutex);
      s.fault = e.what();
      s.progress.notify_all();
    }
  });
}

VideoPlayback::~VideoPlayback() {
  state_->decoder = {};
  destroyNow(state_->texture);
}

void VideoPlayback::play() {
  if (state_->ended) return;
  state_->playing = true;
  state_->lastTick = mixer::now();
  if (state_->voice) state_->voice->play();
}

void VideoPlayback::pause() {
  state_->playing = false;
  if (state_->voice) state_->voice->pause();
}

bool VideoPlayback::playing() const { return state_->playing; }
bool VideoPlayback::ended() const { return state_->ended; }
void VideoPlayback::setLoop(bool loop) { state_->loop = loop; }
double VideoPlayback::time() const { return state_->now - state_->roundBegan; }
Texture2D* VideoPlayback::picture() const { return state_->texture.get(); }

void VideoPlayback::State::show(Frame& frame) {
  if (!texture) {
    texture = create<Texture2D>(frame.picture.width, frame.picture.height);
    texture->setWrapMode(TextureWrap::Clamp);
  }
  const int width = frame.picture.width, height = frame.picture.height;
  spare.push_back({width, height, texture->setPicture(std::move(frame.picture))});
}

// With the manual clock the game waits for the decoder, so that every run shows the same.
template <class Condition>
bool VideoPlayback::State::isThere(std::unique_lock<std::mutex>& lock, const Condition& condition) {
  if (opened && manualClock() && !condition()) {
    wanted.set();
    progress.wait_for(lock, longestWait, [&] { return condition() || !fault.empty(); });
  }
  return condition();
}

void VideoPlayback::State::advance(const VoiceSettings& settings) {
  const double tick = mixer::now();
  now += tick - std::exchange(lastTick, tick);
  if (!voice) return;
  voice->settings = settings;
  if (const auto ahead = voice->secondsAhead()) {
    const double heard = sounds->next() - *ahead;
    if (std::abs(heard - now) > widestDrift) now = heard;
  } else {
    sounds->dropUntil(now);
  }
}

VideoPlayback::News VideoPlayback::update() {
  State& s = *state_;
  News news;
  std::unique_lock lock(s.mutex);
  if (!s.prepared && s.isThere(lock, [&] { return !s.frames.empty(); })) {
    s.prepared = news.prepared = true;
    s.show(s.frames.front());
    s.frames.pop_front();
  }
  if (s.playing && s.prepared) {
    const double before = s.now;
    if (std::exchange(s.started, true)) {
      s.advance(settings);
    } else {
      news.started = true;
      s.lastTick = mixer::now();
      if (s.sounds) {
        s.voice.emplace(s.sounds);
        s.voice->settings = settings;
        s.voice->play();
      }
    }

    std::optional<State::Frame> due;
    const auto takeDue = [&] {
      for (; !s.frames.empty() && s.frames.front().time <= s.now; s.frames.pop_front()) {
        if (due) s.spare.push_back(std::move(due->picture));
        due = std::move(s.frames.front());
      }
      return s.over || s.decoded >= s.now;
    };
    // A decoder that is late holds everything up.
    if (!takeDue() && !s.isThere(lock, takeDue)) s.now = std::max(before, s.decoded);
    if (due) s.show(*due);

    for (; !s.ends.empty() && s.now >= s.ends.front(); s.ends.pop_front()) {
      ++news.ends;
      s.roundBegan = s.ends.front();
    }
    if (news.ends && s.ends.empty() && s.over && !s.loop) {
      s.playing = false;
      s.ended = true;
      s.now = s.roundBegan = 0;
      s.voice.reset();
    }
  }
  if (s.frames.empty() && !s.fault.empty()) {
    news.fault = std::exchange(s.fault, {});
    s.playing = false;
    s.ended = true;
  }
  s.wanted.set();
  return news;
}

}  // namespace platform
