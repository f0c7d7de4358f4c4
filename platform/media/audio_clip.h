// AudioClip: a sound as an asset: from a file of a bundle, from a download, or made sample by sample.
#pragma once

#include <span>
#include <string>

#include "platform/media/sound.h"
#include "platform/object/object.h"

namespace platform {

class AudioClip final : public Object {
 public:
  AudioClip() = default;
  explicit AudioClip(std::shared_ptr<const Sound> sound) : sound_(std::move(sound)) {}
  // Silent, until it gets its samples.
  static AudioClip* make(const std::string& name, int frames, int channels, int rate);
  // Throws BadData.
  static AudioClip* fromFile(Bytes file, const std::string& name);

  // What it plays; none once it is unloaded.
  const std::shared_ptr<const Sound>& sound() const { return sound_; }
  int frames() const { return sound_ ? int(sound_->frames()) : 0; }
  int channels() const { return sound_ ? sound_->channels() : 0; }
  int rate() const { return sound_ ? sound_->rate() : 0; }
  float seconds() const { return sound_ ? float(sound_->seconds()) : 0; }

  // Samples from -1 to 1, channels side by side, beginning with this frame; false when some lie outside the clip.
  // Sources that play it go on with the old ones.
  bool setSamples(std::span<const float> samples, int fromFrame);

  // Frees the samples; a source that plays them goes on.
  void unload() { sound_ = nullptr; }

  static void describe(ClassOf<AudioClip>& c);

 protected:
  Object* makeCopy() const override { return create<AudioClip>(sound_); }
  void onDestroy() override { unload(); }

 private:
  bool holds(size_t samples, int fromFrame) const;
  std::shared_ptr<const Sound> sound_;
};

}  // namespace platform
