/*
 * Registers five asset classes in one call, which must come before anything looks one of them up
 * by name.
 */
#include "platform/assets/classes.h"

#include "platform/assets/importer.h"
#include "platform/assets/playable.h"
#include "platform/assets/scenes.h"
#include "platform/registry/registry.h"

namespace platform {

void registerAssetClasses() {
  registerClass<TextAsset>();
  registerClass<SceneAsset>();
  registerClass<PlayableAsset>();
  registerClass<Timeline>();
  registerClass<TimelinePlayer>();
}

}  // namespace platform
