/*
 * Registers the media components and assets with the registry, then ties file extensions to
 * importers. Each importer works in two steps: a lambda decodes bytes into a std::any, and
 * makeSound or makeMovie turns that into a named object.
 */
#include "platform/media/classes.h"

#include "platform/assets/importer.h"
#include "platform/media/audio_source.h"
#include "platform/media/media_player.h"
#include "platform/media/video_player.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

Object* makeSound(std::any decoded, const std::string& name, Bundle&) {
  // The type must be exactly the one the decoding lambda stored, or any_cast throws
  // std::bad_any_cast.
  auto* clip = create<AudioClip>(std::any_cast<std::shared_ptr<const Sound>&>(decoded));
  clip->setName(name);
  return clip;
}

Object* makeMovie(std::any decoded, const std::string& name, Bundle&) {
  auto* clip = create<VideoClip>();
  clip->setName(name);
  // Moved out of the any, so decoded is of no use afterwards.
  clip->file = std::move(std::any_cast<VideoFile&>(decoded));
  return clip;
}

}  // namespace

void registerMediaClasses() {
  registerClass<AudioClip>();
  registerClass<AudioSource>();
  registerClass<AudioListener>();
  registerClass<VideoClip>();
  registerClass<VideoPlayer>();
  registerClass<MediaPlayer>();
  registerClass<MovieDisplay>();

  const Importer sound{&classOf<AudioClip>(), [](Bytes file) { return std::any(Sound::fromFile(std::move(file))); },
                       makeSound};
  for (const char* extension : {".ogg", ".wav", ".flac"}) addImporter(extension, sound);

  const Importer movie{&classOf<VideoClip>(), [](Bytes file) { return std::any(VideoFile::read(std::move(file))); },
                       makeMovie};
  for (const char* extension : {".mp4", ".webm"}) addImporter(extension, movie);
}

}  // namespace platform
