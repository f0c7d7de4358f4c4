/*
 * Takes a fresh count on each call. Animated objects come from the manager's two maps, skins and
 * particle systems from a search for active components, so the cost grows with the scene.
 */
#include "objects/manager/MovingCounts.h"

#include "objects/ObjectSingleton.h"
#include "objects/animation/AnimationObject.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/object/find.h"

namespace client {

MovingCounts MovingCounts::now() {
  MovingCounts all;
  // Without a manager this number stays 0, while the others are still counted.
  if (const ObjectSingleton* objects = ObjectSingleton::Inst())
    for (const bool isStatic : {true, false})
      for (const auto& [handle, object] : objects->_GetObjectMap(isStatic))
        all.AnimObjectNums += dynamic_cast<const AnimationObject*>(object.get()) != nullptr;
  for (const SkinnedMeshRenderer* skin : findActiveComponents<SkinnedMeshRenderer>()) {
    all.BoneNums += int32_t(skin->bones().size());
    ++all.BoneObjectNums;
  }
  for (const ParticleSystem* system : findActiveComponents<ParticleSystem>()) {
    all.ParticleNums += int32_t(system->particles().size());
    ++all.ParticleObjectNums;
    // Adds one for a playing system; one that has stopped still adds its particles above.
    all.EmiterNums += system->playing();
  }
  return all;
}

}  // namespace client
