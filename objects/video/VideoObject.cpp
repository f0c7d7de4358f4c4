/*
 * Plays a video through components on the main camera's object, with a clip instantiated from the
 * resource. _GetGameObjectByRes sets up player, sound and clip, and _DestroyInnerObject takes them
 * away again. The player's loopPointReached is passed on as PlayEndCall.
 */
#include "objects/video/VideoObject.h"

#include "core/LDebug.h"
#include "platform/gfx/render/camera.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"
#include "resources/Resource.h"

namespace client {

bool VideoObject::_GetGameObjectByRes(const ResourcePtr& res) {
  Camera* camera = RenderSingleton::Inst()->GetMainCamera();
  if (!camera) {
    LDebug::Error("there is no camera for the video ", res->GetOrgName());
    return false;
  }
  _clip = res->InstantiateGameObjectAndCombine(0);
  _player = &camera->object().findOrAdd<VideoPlayer>();  // the one before it gives way
  _player->stop();
  _player->playOnAwake = _player->looping = _player->mute = false;
  _player->volume = 1;
  _player->clip = InstanceAs<VideoClip>(_clip);
  if (!_player->clip) LDebug::Error("there is no video in the resource ", res->GetOrgName());
  _player->audioSource = &camera->object().findOrAdd<AudioSource>();
  // Whoever hears of an end may delete any of them.
  _player->loopPointReached.add([self = std::weak_ptr(shared_from_this())](VideoPlayer&) {
    // The weak pointer keeps the player from holding the object alive, and `alive` holds it until
    // the call is over, even if a listener destroys the video.
    if (const auto alive = std::static_pointer_cast<VideoObject>(self.lock())) alive->PlayEndCall(*alive);
  });
  return true;
}

void VideoObject::_DestroyInnerObject() {
  if (_player) {
    _player->stop();
    destroyNow(_player->audioSource);
    destroyNow(_player);
  }
  // std::exchange leaves _clip empty, so the same instance isn't handed back twice.
  if (GetRes()) GetRes()->DestroyGameObject(std::exchange(_clip, {}));
  DynamicObject::_DestroyInnerObject();
}

}  // namespace client
