/*
 * Makes clips from silence, from a file's bytes or from samples, and opens their measures to the
 * registry. A clip holds one shared, constant Sound; changing samples builds a new Sound and swaps
 * the pointer, so whoever holds the old one keeps it whole.
 */
#include "platform/media/audio_clip.h"

#include <algorithm>

#include "platform/base/error.h"
#include "platform/registry/registry.h"

namespace platform {

AudioClip* AudioClip::make(const std::string& name, int frames, int channels, int rate) {
  constexpr int64_t longest = int64_t(1) << 28;  // samples
  // The product is taken in 64 bits first; once it is at most 2^28, the int product in the next
  // line can't overflow.
  if (frames < 0 || channels < 1 || int64_t(frames) * channels > longest) throw OutOfRange("no sound is that long");
  auto* clip = create<AudioClip>(Sound::fromSamples(std::vector<int16_t>(size_t(frames * channels)), channels, rate));
  clip->setName(name);
  return clip;
}

AudioClip* AudioClip::fromFile(Bytes file, const std::string& name) {
  auto* clip = create<AudioClip>(Sound::fromFile(std::move(file)));
  clip->setName(name);
  return clip;
}

bool AudioClip::holds(size_t samples, int fromFrame) const {
  // With 100 stereo frames, beginning at frame 90 leaves room for 20 values, and 21 are refused.
  return sound_ && fromFrame >= 0 &&
         uint64_t(fromFrame) * uint64_t(channels()) + samples <= uint64_t(frames()) * uint64_t(channels());
}

bool AudioClip::setSamples(std::span<const float> samples, int fromFrame) {
  if (!holds(samples.size(), fromFrame)) return false;
  std::vector<int16_t> all(size_t(frames() * channels()));
  sound_->reader()->read(all.data(), size_t(frames()));
  toSamples(samples, all.data() + fromFrame * channels());
  sound_ = Sound::fromSamples(std::move(all), channels(), rate());
  return true;
}

void AudioClip::describe(ClassOf<AudioClip>& c) {
  c.name("AudioClip").base<Object>();
  c.open("length", &AudioClip::seconds);
  c.open("samples", &AudioClip::frames);
  c.open("channels", &AudioClip::channels);
  c.open("frequency", &AudioClip::rate);
}

}  // namespace platform
