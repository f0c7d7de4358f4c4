/*
 * Plays a movie for a scene object. While the component is enabled, advance() runs in the frame's
 * media slot: it updates the playback that play() made, passes its picture to a camera, texture or
 * material, then calls the handlers. waits_ keeps a wish to play until the component is enabled,
 * broken_ a failed opening until advance() tells it. stop() drops all three, so the next play()
 * starts from the beginning.
 */
#include "platform/media/video_player.h"

#include <utility>

#include "platform/app/loop.h"
#include "platform/base/log.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/renderer.h"
#include "platform/io/url.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace platform {

void VideoPlayer::play() {
  waits_ = !activeAndEnabled();
  if (waits_ || broken_) return;
  // An ended playback ignores play(), so a new one replaces it. A bad file throws here; a bad
  // address shows up later as news.fault.
  if (!playback_ || playback_->ended()) {
    if (!clip && url.empty()) return;
    try {
      playback_ = clip ? std::make_shared<VideoPlayback>(*clip) : std::make_shared<VideoPlayback>(url);
    } catch (const std::exception& e) {
      logError("The movie " + (clip ? clip->name() : url) + " does not play: " + e.what());
      // No handler runs inside play(): advance() tells this as loopPointReached, and until then
      // play() returns early.
      broken_ = true;
      return;
    }
  }
  playback_->play();
}

void VideoPlayer::pause() {
  waits_ = false;
  if (playback_) playback_->pause();
}

void VideoPlayer::stop() {
  // Comes first: the picture's texture dies with the playback, while the camera or material still
  // uses it.
  takeDown();
  playback_ = nullptr;
  broken_ = waits_ = false;
}

void VideoPlayer::advance() {
  const Ref<VideoPlayer> self = this;  // any handler may destroy it, stop it or play something else
  const auto playback = playback_;
  const auto goesOn = [&] { return self && playback_ == playback; };
  // Cleared before the call, so that the handler can call play() again.
  if (std::exchange(broken_, false)) return loopPointReached(*this);
  if (!playback) return;

  playback->setLoop(looping);
  playback->settings = audioSource ? audioSource->settings() : VoiceSettings();
  playback->settings.volume *= mute ? 0 : volume;
  const VideoPlayback::News news = playback->update();
  show(playback->picture());
  if (!news.fault.empty())
    logError("The movie " + (clip ? clip->name() : withoutQuery(url)) + " does not play on: " + news.fault);

  if (news.prepared) prepared(*this);
  if (news.started && goesOn()) started(*this);
  // A fault counts as one more end: 2 ends and a fault make 3 calls, fewer if a handler stops or
  // replaces the playback.
  for (int i = news.ends + !news.fault.empty(); i > 0 && goesOn(); --i) loopPointReached(*this);
}

void VideoPlayer::show(Texture* picture) {
  if (!picture) return;
  const bool over = renderMode == VideoRenderMode::CameraNearPlane;
  if (over || renderMode == VideoRenderMode::CameraFarPlane) {
    if (!camera_) camera_ = object().get<Camera>();
    if (camera_) camera_->setBackdrop(picture, over);
  } else if (renderMode == VideoRenderMode::RenderTexture) {
    if (targetTexture) blit(picture, targetTexture.get());
  } else if (renderMode == VideoRenderMode::MaterialOverride) {
    // The old texture is saved just once; at the next picture the material already has the movie's
    // own.
    if (!material_)
      if (auto* renderer = object().get<Renderer>(); renderer && renderer->material()) {
        material_ = renderer->material();
        before_ = material_->mainTexture();
      }
    if (material_) material_->setMainTexture(picture);
  }
}

void VideoPlayer::takeDown() {
  if (camera_) camera_->setBackdrop(nullptr, false);
  if (material_) material_->setMainTexture(before_.get());
  camera_ = nullptr;
  material_ = nullptr;
}

void VideoPlayer::onStarted() {
  started_ = true;
  if (playOnAwake && !playing()) play();
}

void VideoPlayer::onEnabled() {
  frameSlots().media.add(bind<&VideoPlayer::advance>(this));
  if (waits_ || (started_ && playOnAwake)) play();
}

void VideoPlayer::onDisabled() {
  frameSlots().media.remove(bind<&VideoPlayer::advance>(this));
  // Read before stop(), which clears both; waits_ is set after it for the same reason. A looping
  // movie starts anew in onEnabled(), another has its end told by tellCutOff().
  const bool cutOff = playing() || broken_;
  stop();
  waits_ = cutOff && looping;
  // Not in the middle of switching things off.
  if (cutOff && !looping) frameSlots().media.addOnce(bind<&VideoPlayer::tellCutOff>(this));
}

// A call that onDisabled() left pending must not reach a destroyed object.
void VideoPlayer::onDestroyed() { frameSlots().media.remove(bind<&VideoPlayer::tellCutOff>(this)); }

void VideoPlayer::tellCutOff() {
  frameSlots().media.remove(bind<&VideoPlayer::tellCutOff>(this));
  // No end is told if a play() since then has set the movie going or waiting.
  if (!playing() && !waits_) loopPointReached(*this);
}

static void describe(EnumOf<VideoRenderMode>& e) {
  e("CameraFarPlane", VideoRenderMode::CameraFarPlane)("CameraNearPlane", VideoRenderMode::CameraNearPlane);
  e("RenderTexture", VideoRenderMode::RenderTexture)("MaterialOverride", VideoRenderMode::MaterialOverride);
  e("APIOnly", VideoRenderMode::ApiOnly);
}

void VideoPlayer::describe(ClassOf<VideoPlayer>& c) {
  c.name("VideoPlayer").base<Component>();
  c.open("clip", &VideoPlayer::clip);
  c.open("url", &VideoPlayer::url);
  c.open("playOnAwake", &VideoPlayer::playOnAwake);
  c.open("isLooping", &VideoPlayer::looping);
  c.open("renderMode", &VideoPlayer::renderMode);
  c.open("targetTexture", &VideoPlayer::targetTexture);
  c.open("audioSource", &VideoPlayer::audioSource);
  c.open("volume", &VideoPlayer::volume);
  c.open("mute", &VideoPlayer::mute);
  c.open("isPlaying", &VideoPlayer::playing);
  c.open("time", &VideoPlayer::time);
  c.msg("Play", &VideoPlayer::play).msg("Pause", &VideoPlayer::pause).msg("Stop", &VideoPlayer::stop);
}

}  // namespace platform
