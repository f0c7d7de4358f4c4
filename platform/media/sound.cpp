/*
 * Turns sound files or plain samples into Sounds, and Sounds into readers that each keep their own
 * place. SoundFile lets libsndfile read from and write to memory instead of the disk. fromFile
 * unpacks a short sound at once and leaves a long one packed; reader then chooses Memory or Packed
 * to match, so a caller sees no difference. encodeWav goes the opposite way, through the same
 * SoundFile.
 */
#include "platform/media/sound.h"

#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "platform/base/error.h"

namespace platform {

// `to` needs room for as many samples as `from` has. 0.5 becomes 16384, while 1 would become 32768
// and is cut to 32767. The comparison v == v fails just for NaN.
void toSamples(std::span<const float> from, int16_t* to) {
  // A broken file may hold anything; what is no number is silence.
  for (const float v : from) *to++ = int16_t(std::lrint(v == v ? std::clamp(v * 32768, -32768.0f, 32767.0f) : 0));
}

namespace {

// At 48000 Hz in stereo that is 1.92 MB of samples for one sound.
constexpr double longestUnpacked = 10;  // seconds

// A sound file in memory, for reading or writing.
class SoundFile {
 public:
  explicit SoundFile(std::shared_ptr<const Bytes> file) : read_(std::move(file)) { open(SFM_READ); }
  // The caller's bytes must outlive this object. The form is set before open, because the library
  // takes it from info_ when writing.
  SoundFile(Bytes& to, int channels, int rate) : write_(&to) {
    info_.channels = channels;
    info_.samplerate = rate;
    info_.format = SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    open(SFM_WRITE);
  }
  ~SoundFile() { sf_close(file_); }
  // The library keeps the address of this object for its callbacks, so it must stay where it is.
  SoundFile(const SoundFile&) = delete;

  const SF_INFO& info() const { return info_; }
  // A file that was cut off, or written as it was made, may not say how long it is.
  int64_t countFrames() {
    // The largest count stands for an unknown length. The file is then read through in steps of
    // one second, and stands at its beginning afterwards.
    if (info_.frames < SF_COUNT_MAX) return std::max<int64_t>(info_.frames, 0);
    int64_t frames = 0;
    std::vector<int16_t> passed(size_t(info_.samplerate * info_.channels));
    while (const size_t more = read(passed.data(), size_t(info_.samplerate))) frames += int64_t(more);
    seek(0);
    return frames;
  }
  // Returns fewer frames than asked for at the end or where the library can't go on. The block
  // holds 2048 stereo frames, so a longer request takes several rounds.
  size_t read(int16_t* to, size_t frames) {
    // By way of floats: the library lets loud passages of a packed file wrap around.
    float block[4096];
    size_t done = 0;
    while (done < frames) {
      const size_t wanted = std::min(frames - done, std::size(block) / size_t(info_.channels));
      const sf_count_t got = sf_readf_float(file_, block, sf_count_t(wanted));
      if (got <= 0) break;
      toSamples({block, size_t(got * info_.channels)}, to + done * size_t(info_.channels));
      done += size_t(got);
    }
    return done;
  }
  void write(const int16_t* from, size_t frames) { sf_writef_short(file_, from, sf_count_t(frames)); }
  bool seek(int64_t frame) { return sf_seek(file_, frame, SEEK_SET) >= 0; }

 private:
  void open(int mode) {
    // One table serves all objects; the library hands `this` back as `self`.
    static SF_VIRTUAL_IO io = {
        [](void* self) { return static_cast<SoundFile*>(self)->size(); },
        [](sf_count_t offset, int whence, void* self) { return static_cast<SoundFile*>(self)->move(offset, whence); },
        [](void* to, sf_count_t count, void* self) { return static_cast<SoundFile*>(self)->take(to, count); },
        [](const void* from, sf_count_t count, void* self) { return static_cast<SoundFile*>(self)->put(from, count); },
        [](void* self) { return static_cast<SoundFile*>(self)->at_; }};
    file_ = sf_open_virtual(&io, mode, &info_, this);
    // When the constructor throws, the destructor doesn't run, so sf_close isn't called without a
    // file.
    if (!file_) throw BadData(std::string("no sound file: ") + sf_strerror(nullptr));
  }

  sf_count_t size() const { return sf_count_t(read_ ? read_->size() : write_->size()); }
  sf_count_t move(sf_count_t offset, int whence) {
    const sf_count_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? at_ : size();
    // A place before the beginning or behind the end is drawn to the nearest one inside.
    return at_ = std::clamp<sf_count_t>(from + offset, 0, size());
  }
  sf_count_t take(void* to, sf_count_t count) {
    // Cut to what is left, so that at the end the library gets 0.
    count = std::clamp<sf_count_t>(count, 0, size() - at_);
    if (count) std::memcpy(to, read_->data() + at_, size_t(count));
    at_ += count;
    return count;
  }
  sf_count_t put(const void* from, sf_count_t count) {
    // Grows only past the end. The library also goes back to the header to fill in the sizes, and
    // that overwrites bytes already there.
    if (at_ + count > size()) write_->resize(size_t(at_ + count));
    if (count) std::memcpy(write_->data() + at_, from, size_t(count));
    at_ += count;
    return count;
  }

  std::shared_ptr<const Bytes> read_;
  Bytes* write_ = nullptr;
  sf_count_t at_ = 0;
  SF_INFO info_ = {};
  SNDFILE* file_ = nullptr;
};

}  // namespace

struct Sound::Memory : SampleReader {
  std::shared_ptr<const std::vector<int16_t>> samples;
  // Counts samples, not frames.
  size_t at = 0;

  size_t read(int16_t* to, size_t frames) override {
    // With 1000 stereo samples, `at` 600 and 300 frames wanted, the 400 samples left are the
    // limit, and 200 frames are returned.
    const size_t count = std::min(frames * size_t(channels), samples->size() - at);
    std::copy_n(samples->data() + at, count, to);
    at += count;
    return count / size_t(channels);
  }
  bool seek(int64_t frame) override {
    at = std::min(samples->size(), size_t(std::max<int64_t>(frame, 0)) * size_t(channels));
    return true;
  }
};

// Has a decoder of its own over the shared bytes, so several voices can be at different places of
// one sound.
struct Sound::Packed : SampleReader {
  SoundFile file;
  explicit Packed(const std::shared_ptr<const Bytes>& bytes) : file(bytes) {}
  size_t read(int16_t* to, size_t frames) override { return file.read(to, frames); }
  bool seek(int64_t frame) override { return file.seek(frame); }
};

std::shared_ptr<const Sound> Sound::fromFile(std::shared_ptr<const Bytes> bytes) {
  // Takes a copy of the pointer, as `bytes` may still be moved into the sound below.
  SoundFile file(bytes);
  const SF_INFO& info = file.info();
  if (info.channels < 1 || info.channels > 2) throw BadData("a sound has one or two channels");
  if (info.samplerate < 1000 || info.samplerate > 384'000) throw BadData("the sound's sample rate can't be played");

  const auto sound = std::make_shared<Sound>();
  sound->channels_ = info.channels;
  sound->rate_ = info.samplerate;
  sound->frames_ = file.countFrames();
  if (sound->seconds() > longestUnpacked) {
    sound->file_ = std::move(bytes);
    return sound;
  }
  // What the header promises may not be there.
  const auto promised = size_t(sound->frames_), width = size_t(info.channels);
  std::vector<int16_t> samples(promised * width);
  // Shrinks to what was really read; fromSamples then counts the frames anew from that.
  samples.resize(file.read(samples.data(), promised) * width);
  return fromSamples(std::move(samples), info.channels, info.samplerate);
}

std::shared_ptr<const Sound> Sound::fromSamples(std::vector<int16_t> samples, int channels, int rate) {
  if (channels < 1 || channels > 2 || rate <= 0) throw OutOfRange("a sound has one or two channels and a sample rate");
  const auto sound = std::make_shared<Sound>();
  sound->channels_ = channels;
  sound->rate_ = rate;
  // An incomplete last frame isn't counted: 5 stereo samples are 2 frames.
  sound->frames_ = int64_t(samples.size() / size_t(channels));
  sound->samples_ = std::make_shared<const std::vector<int16_t>>(std::move(samples));
  return sound;
}

std::unique_ptr<SampleReader> Sound::reader() const {
  std::unique_ptr<SampleReader> reader;
  if (samples_) {
    auto memory = std::make_unique<Memory>();
    memory->samples = samples_;
    reader = std::move(memory);
  } else {
    reader = std::make_unique<Packed>(file_);
  }
  reader->channels = channels_;
  reader->rate = rate_;
  return reader;
}

Bytes encodeWav(std::span<const int16_t> samples, int channels, int rate) {
  Bytes file;
  // The temporary object is destroyed at the end of this statement, which closes the file and
  // completes its header before the bytes are returned.
  SoundFile(file, channels, rate).write(samples.data(), samples.size() / size_t(channels));
  return file;
}

}  // namespace platform
