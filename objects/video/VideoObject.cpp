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
  _player = &camera->object().add<VideoPlayer>();
  _player->playOnAwake = false;
  _player->clip = InstanceAs<VideoClip>(res->InstantiateGameObjectAndCombine(0));
  if (!_player->clip) LDebug::Error("there is no video in the resource ", res->GetOrgName());
  _player->audioSource = &camera->object().add<AudioSource>();
  _player->loopPointReached.add(bind<&VideoObject::onEnd>(this));
  return true;
}

void VideoObject::onEnd(VideoPlayer&) {
  const auto alive = shared_from_this();  // who hears of it may delete it
  PlayEndCall(*this);
}

void VideoObject::_DestroyInnerObject() {
  if (_player) {
    _player->stop();
    if (GetRes()) GetRes()->DestroyGameObject(Value(_player->clip));
    destroyNow(_player->audioSource);
    destroyNow(_player);
  }
  DynamicObject::_DestroyInnerObject();
}

}  // namespace client
