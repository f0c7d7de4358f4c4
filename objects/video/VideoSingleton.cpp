/*
 * Starts videos as engine objects and steers them by handle. VideoCreate stores the wishes under
 * the new handle, _OnVideoCreated applies them to the player, and _PlayEnd runs the caller's
 * endCall and then destroys a video that doesn't loop. An entry of _mapVideos lasts until
 * VideoDestroy. The controls and questions reach the player through player(), which may answer
 * null.
 */
#include "objects/video/VideoSingleton.h"

#include "objects/ObjectSingleton.h"
#include "objects/video/VideoObject.h"

namespace client {

uint32_t VideoSingleton::VideoCreate(int32_t resId, Delegate<void(EngineObject&)> endCall, bool autoPlay, bool loop) {
  ObjectBaseInfo* info = ObjectBaseInfo::Take();
  info->m_uResID = resId;
  info->m_eResType = eResType::eVideo;
  info->m_eObjectType = eObjectType::eVideoObject;
  _uHanle = ObjectSingleton::Inst()->_CreateBaseObject(bind<&VideoSingleton::_OnVideoCreated>(this), info);
  // A handle of 0 gets no entry, since 0 stands for the last video in the other methods.
  if (_uHanle != 0) _mapVideos[_uHanle] = {std::move(endCall), autoPlay, loop};
  return _uHanle;
}

void VideoSingleton::_OnVideoCreated(EngineObject& object, uint32_t, const Value&) {
  auto& video = static_cast<VideoObject&>(object);
  const Video& wished = _mapVideos.at(video.GetObjectHandle());
  video.PlayEndCall = bind<&VideoSingleton::_PlayEnd>(this);
  VideoPlayer& player = *video.Player();
  player.looping = wished.loop;
  if (wished.autoPlay) player.play();
}

void VideoSingleton::_PlayEnd(EngineObject& object) {
  const uint32_t handle = object.GetObjectHandle();
  // A copy, because endCall may destroy this very video and with it the entry that holds the call.
  const auto call = _mapVideos.at(handle).endCall;
  call(object);
  // Asked after the call, so endCall can still change the looping. If it has destroyed the video,
  // the entry is gone and VideoDestroy does nothing.
  if (!VideoIsLooping(handle)) VideoDestroy(handle);
}

void VideoSingleton::VideoDestroy(uint32_t handle) {
  if (handle == 0) handle = _uHanle;
  // Only a handle that still has an entry reaches _DeleteObject, so a second call for it does
  // nothing.
  if (_mapVideos.erase(handle) && ObjectSingleton::Inst()) ObjectSingleton::Inst()->_DeleteObject(handle, true, false);
}

// Each turn erases the entry it takes, so the loop ends. No key in the map is 0, so none is
// mistaken for the last video.
void VideoSingleton::UnInitSingleton() {
  while (!_mapVideos.empty()) VideoDestroy(_mapVideos.begin()->first);
}

VideoPlayer* VideoSingleton::player(uint32_t handle) const {
  const auto* video = ObjectSingleton::Inst()->_GetObject<VideoObject>(handle ? handle : _uHanle, true);
  return video ? video->Player() : nullptr;
}

void VideoSingleton::tell(uint32_t handle, auto change) {
  if (VideoPlayer* p = player(handle)) change(*p);
}

void VideoSingleton::VideoPlay(uint32_t handle) {
  tell(handle, [](VideoPlayer& video) { video.play(); });
}
void VideoSingleton::VideoPause(uint32_t handle) {
  tell(handle, [](VideoPlayer& video) { video.pause(); });
}
void VideoSingleton::VideoStop(uint32_t handle) {
  tell(handle, [](VideoPlayer& video) { video.stop(); });
}
void VideoSingleton::VideoSetLooping(uint32_t handle, bool loop) {
  tell(handle, [&](VideoPlayer& video) { video.looping = loop; });
}
void VideoSingleton::VideoSetMute(uint32_t handle, bool mute) {
  tell(handle, [&](VideoPlayer& video) { video.mute = mute; });
}
void VideoSingleton::VideoSetVolume(uint32_t handle, float volume) {
  tell(handle, [&](VideoPlayer& video) { video.volume = volume; });
}
bool VideoSingleton::VideoIsPlaying(uint32_t handle) const { return player(handle) && player(handle)->playing(); }
bool VideoSingleton::VideoIsLooping(uint32_t handle) const { return player(handle) && player(handle)->looping; }
bool VideoSingleton::VideoGetMute(uint32_t handle) const { return player(handle) && player(handle)->mute; }
float VideoSingleton::VideoGetVolume(uint32_t handle) const { return player(handle) ? player(handle)->volume : 0; }

}  // namespace client
