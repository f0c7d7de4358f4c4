/*
 * Chooses the audio source component for the back end that GlobalConfig::s_UseFMOD names, and
 * registers the sound components. Those of both back ends are registered whatever the setting is.
 */
#include "core/Classes.h"

#include "core/config/GlobalConfig.h"
#include "objects/sound/SoundSingleton.h"
#include "objects/sound/clips/VarnelAudioSource.h"
#include "objects/sound/studio/VarnelAudioSourceFMOD.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

// Callers get the base class only, so the sounds that play through a source needn't know which
// back end they have.
VarnelAudioSourceBase& VarnelAudioSourceBase::AddTo(SceneObject& object) {
  if (GlobalConfig::s_UseFMOD) return object.add<VarnelAudioSourceFMOD>();
  return object.add<VarnelAudioSource>();
}

void VarnelAudioSourceBase::describe(ClassOf<VarnelAudioSourceBase>& c) {
  c.name("Varnel.ObjectSystem.SoundSystem.VarnelAudioSourceBase").base<KerrowBehaviour>();
  FOR_SCRIPTS(IsPlaying, Play, Stop, Pause, UnPause, SetPitch, SetPriority);
}

void registerSoundClasses() {
  registerClass<FModAudioListener>();
  registerClass<SoundSingleton>();
  registerClass<VarnelAudioSource>();
  registerClass<VarnelAudioSourceFMOD>();
}

}  // namespace client
