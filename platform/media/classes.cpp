#include "platform/media/classes.h"

#include "platform/assets/importer.h"
#include "platform/media/audio_source.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

Object* makeSound(std::any decoded, const std::string& name, Bundle&) {
  auto* clip = create<AudioClip>(std::any_cast<std::shared_ptr<const Sound>&>(decoded));
  clip->setName(name);
  return clip;
}

}  // namespace

void registerMediaClasses() {
  registerClass<AudioClip>();
  registerClass<AudioSource>();
  registerClass<AudioListener>();

  const Importer sound{&classOf<AudioClip>(), [](Bytes file) { return std::any(Sound::fromFile(std::move(file))); },
                       makeSound};
  for (const char* extension : {".ogg", ".wav", ".flac"}) addImporter(extension, sound);
}

}  // namespace platform
