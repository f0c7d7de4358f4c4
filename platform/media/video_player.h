// VideoPlayer: plays a movie in the world: over a camera's image or behind it, into a texture, or on an object.
#pragma once

#include <memory>

#include "platform/base/delegate.h"
#include "platform/gfx/texture/render_texture.h"
#include "platform/media/audio_source.h"
#include "platform/media/video.h"
#include "platform/object/component.h"

namespace platform {

class Camera;
class Material;

enum class VideoRenderMode : int32_t {
  CameraFarPlane = 0,    // behind everything that the camera beside it draws
  CameraNearPlane = 1,   // over it
  RenderTexture = 2,     // into the target texture
  MaterialOverride = 3,  // as the main texture of the renderer beside it
  ApiOnly = 4,           // nowhere: texture() has it
};

class VideoPlayer final : public Component {
 public:
  Ref<VideoClip> clip;
  std::string url;          // a path or an http(s) address, when there is no clip
  bool playOnAwake = true;  // begins by itself when it is enabled
  bool looping = false;
  VideoRenderMode renderMode = VideoRenderMode::CameraNearPlane;
  Ref<RenderTexture> targetTexture;
  Ref<AudioSource> audioSource;  // where its sound comes from; none: from everywhere
  float volume = 1;
  bool mute = false;

  void play();  // on from where it was paused, or from the beginning; while it is switched off, as soon as it is on
  void pause();
  void stop();
  bool playing() const { return playback_ && playback_->playing(); }
  float time() const { return playback_ ? float(playback_->time()) : 0; }
  // The movie's picture; none before the first and after stop().
  Texture* texture() const { return playback_ ? playback_->picture() : nullptr; }

  // Any of them may destroy the player.
  Event<void(VideoPlayer&)> prepared;  // the first picture is there
  Event<void(VideoPlayer&)> started;
  // At the end, and at the end of every loop. A movie that can't be played, or not further, is at its end, too, and so
  // is one that is switched off, unless it loops: that begins anew when it is switched on.
  Event<void(VideoPlayer&)> loopPointReached;

  void onStarted() override;
  void onEnabled() override;
  void onDisabled() override;
  void onDestroyed() override;
  static void describe(ClassOf<VideoPlayer>& c);

 private:
  void advance();
  void tellCutOff();
  void show(Texture* picture);
  void takeDown();
  std::shared_ptr<VideoPlayback> playback_;  // shared with the call that advances it
  bool started_ = false, broken_ = false;
  bool waits_ = false;  // to be switched on
  // Where the picture is shown, and what was there before.
  Ref<Camera> camera_;
  Ref<Material> material_;
  Ref<Texture> before_;
};

}  // namespace platform
