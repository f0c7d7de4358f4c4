// VideoSingleton: videos over the main camera's picture, known by their handles. Handle 0 means the one that was
// created last. Until its resource has loaded a video answers false and 0, and what it is told does nothing.
//
//   const uint32_t intro = VideoSingleton::Inst()->VideoCreate(id, [](EngineObject&) { ... }, true, false);
#pragma once

#include <map>

#include "core/frame/Singleton.h"
#include "objects/engine/ObjectCallbacks.h"

namespace platform {
class VideoPlayer;
}

namespace client {

class VideoSingleton : public SingletonOf<VideoSingleton> {
 public:
  VideoSingleton() : SingletonOf(false, eSingletonInitDeclare::eVideoSingleton, eSingletonDeclare::eVideoSingleton) {}

  // `endCall` comes at the end of each round; one that doesn't loop is destroyed after it.
  uint32_t VideoCreate(int32_t resId, Delegate<void(EngineObject&)> endCall, bool autoPlay, bool loop);
  void VideoDestroy(uint32_t handle);

  void VideoPlay(uint32_t handle);
  void VideoResume(uint32_t handle) { VideoPlay(handle); }
  void VideoPause(uint32_t handle);
  void VideoStop(uint32_t handle);  // it stays
  bool VideoIsPlaying(uint32_t handle) const;
  bool VideoIsLooping(uint32_t handle) const;
  void VideoSetLooping(uint32_t handle, bool loop);
  bool VideoGetMute(uint32_t handle) const;
  void VideoSetMute(uint32_t handle, bool mute);
  float VideoGetVolume(uint32_t handle) const;
  void VideoSetVolume(uint32_t handle, float volume);

  void InitSingleton() override {}
  void UnInitSingleton() override;

 private:
  struct Video {
    Delegate<void(EngineObject&)> endCall;
    bool autoPlay, loop;
  };
  VideoPlayer* player(uint32_t handle) const;
  // Calls it for the player, once that is there.
  void tell(uint32_t handle, auto change);
  void _OnVideoCreated(EngineObject& object, uint32_t, const Value&);
  void _PlayEnd(EngineObject& object);

  uint32_t _uHanle = 0;
  std::map<uint32_t, Video> _mapVideos;
};

}  // namespace client
