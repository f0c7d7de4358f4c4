/*
 * Takes one clip out of a bundle and gives each holder a clone, or the clip itself in development
 * mode.
 */
#include "resources/types/VideoResource.h"

#include "core/config/GlobalConfig.h"
#include "platform/assets/bundle.h"
#include "platform/media/video.h"
#include "platform/object/clone.h"

namespace client {

bool VideoResource::IsLoadBytes() const { return !GlobalConfig::UseDevelop(); }

void VideoResource::SetGameObject(Object* obj) {
  if (_clip || !obj) return;
  if (!GlobalConfig::UseDevelop()) {
    Bundle* bundle = as<Bundle>(obj);
    if (!bundle) return;
    obj = bundle->load(GetResInfo()->name());
  }
  _clip = as<VideoClip>(obj);
  // Set even when no clip was found, so that waiting for the load ends.
  _bLoaded = true;
}

Value VideoResource::InstantiateGameObjectAndCombine(int32_t) {
  if (!_clip) return {};
  return GlobalConfig::UseDevelop() ? Value(_clip) : Value(cloneAsset(*_clip));
}

void VideoResource::DestroyGameObject(const Value& obj) {
  Object* copy = InstanceAs<Object>(obj);
  // In development mode holders have the shared clip itself, which must outlive them; only clones
  // are destroyed.
  if (copy && copy != _clip.get()) destroy(copy);
}

void VideoResource::_DestoryRes() {
  if (_clip && !GlobalConfig::UseDevelop()) destroyNow(_clip);
  _clip = nullptr;
}

}  // namespace client
