/*
 * Plays movies through a VideoPlayback that advance() updates from the media frame slot, passing
 * its news on as events. MovieDisplay copies the player's current texture into an image in its
 * late step. The full-screen movie is built from both, on an object of its own that goes away when
 * the movie ends or fails. waits_ carries a wish to play across the time a player is inactive.
 */
#include "platform/media/media_player.h"

#include <algorithm>

#include "platform/app/loop.h"
#include "platform/app/paths.h"
#include "platform/base/log.h"
#include "platform/io/safe_path.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "platform/startui/widgets.h"

namespace platform {

// --- MediaPlayer

bool MediaPlayer::open(MediaLocation location, const std::string& path, bool autoPlay) {
  // Dropped first, so a failed open leaves neither the old movie nor a waiting play behind.
  playback_ = nullptr;
  waits_ = false;
  try {
    playback_ = std::make_shared<VideoPlayback>(
        location == MediaLocation::RelativeToAssets ? under(assetsFolder(), path) : path);
  } catch (const std::exception& e) {
    logError("The movie " + path + " does not open: " + e.what());
    return false;
  }
  if (autoPlay) play();
  return true;
}

void MediaPlayer::play() {
  waits_ = playback_ && !activeAndEnabled();
  if (playback_ && !waits_) playback_->play();
}

void MediaPlayer::stop() {
  waits_ = false;
  if (playback_) playback_->pause();
}

void MediaPlayer::setVolume(float volume) { volume_ = std::clamp(volume, 0.0f, 1.0f); }

void MediaPlayer::advance() {
  const Ref<MediaPlayer> self = this;  // any handler may destroy it or open something else
  // The copy keeps this playback alive through update() and the handlers, even when one of them
  // opens another movie or destroys the player.
  const auto playback = playback_;
  if (!playback) return;
  // Taken before update(): a fault with a picture already there is DecodeFailed, without one
  // LoadFailed.
  const bool begun = playback->picture();
  playback->settings.volume = volume_;
  const VideoPlayback::News news = playback->update();
  const auto tell = [&](bool is, MediaEvent event, MediaError error = MediaError::None) {
    // Checked anew before each event, self before playback_, as the member can't be read once the
    // player is gone.
    if (is && self && playback_ == playback) happened(*this, event, error);
  };
  if (!news.fault.empty()) logError("A movie does not play: " + news.fault);
  tell(news.prepared, MediaEvent::ReadyToPlay);
  tell(news.started, MediaEvent::Started);
  tell(news.ends > 0, MediaEvent::FinishedPlaying);
  tell(!news.fault.empty(), MediaEvent::Error, begun ? MediaError::DecodeFailed : MediaError::LoadFailed);
}

void MediaPlayer::onEnabled() {
  frameSlots().media.add(bind<&MediaPlayer::advance>(this));
  if (waits_) play();
}

void MediaPlayer::onDisabled() {
  frameSlots().media.remove(bind<&MediaPlayer::advance>(this));
  // Read before stop() pauses the playback, and stored after it, as stop() clears waits_;
  // onEnabled() then plays on.
  const bool wasPlaying = playing();
  stop();
  waits_ = wasPlaying;
}

void MediaPlayer::describe(ClassOf<MediaPlayer>& c) {
  c.name("MediaPlayer").base<Component>();
  c.open("autoStart", &MediaPlayer::autoStart);
  c.open("volume", &MediaPlayer::volume, &MediaPlayer::setVolume);
  c.open("isPlaying", &MediaPlayer::playing);
}

// --- MovieDisplay

void MovieDisplay::play(const std::string& path, bool absolutePathOrUrl) {
  ++asked;
  if (!player) player = &object().findOrAdd<MediaPlayer>();
  player->open(absolutePathOrUrl ? MediaLocation::AbsolutePathOrUrl : MediaLocation::RelativeToAssets, path,
               player->autoStart);
}

void MovieDisplay::onLate() {
  // Without a playback or a picture this hands on nullptr, which clears the image.
  if (player) show(player->texture());
}

void MovieDisplay::show(Texture* picture) {
  if (auto* image = object().get<startui::RawImage>()) image->texture = picture;
}

void MovieDisplay::describe(ClassOf<MovieDisplay>& c) {
  c.name("MovieDisplay").base<Component>();
  c.open("player", &MovieDisplay::player);
}

// --- Full screen

namespace {

using startui::Rectangle;

// The largest picture that fits into the screen, on black.
class FullScreenMovie final : public Component {
 public:
  static void begin(const std::string& pathOrUrl) {
    static Ref<SceneObject> running;
    // Only one runs at a time: a new movie removes the one before.
    destroyNow(running);
    running = SceneObject::make("FullScreenMovie");
    running->keepAcrossScenes();
    auto& screen = running->add<Rectangle>();
    screen.anchorMin = {0, 0};
    screen.anchorMax = {1, 1};
    screen.size = {0, 0};
    running->add<startui::Sheet>();
    running->add<startui::Image>().color = Color::black();

    SceneObject* picture = SceneObject::make("picture");
    picture->transform().setParent(&running->transform(), Transform::Keep::Local);
    picture->add<Rectangle>().size = {0, 0};
    picture->add<startui::RawImage>();
    auto& player = picture->add<MediaPlayer>();
    picture->add<MovieDisplay>().player = &player;
    picture->add<FullScreenMovie>();
    player.happened.add([](MediaPlayer& player, MediaEvent event, MediaError) {
      if (event == MediaEvent::FinishedPlaying || event == MediaEvent::Error)
        destroyNow(&player.transform().root().object());
    });
    // A failed open() leaves no playback and so sends no event; the handler above would never
    // remove the screen.
    if (!player.open(MediaLocation::AbsolutePathOrUrl, pathOrUrl, true)) destroyNow(running);
  }

  void onLate() override {
    const Texture* picture = object().get<MediaPlayer>()->texture();
    // Until the first picture comes the size stays 0, and only the black is seen.
    if (!picture) return;
    const Vec2 room = transform().root().object().get<Rectangle>()->extent(), size(picture->width(), picture->height());
    // The smaller ratio wins: a 500 x 200 picture in a room of 1000 x 800 grows by 2, not 4, to
    // 1000 x 400.
    object().get<Rectangle>()->size = size * std::min(room.x / size.x, room.y / size.y);
  }
  static void describe(ClassOf<FullScreenMovie>& c) { c.name("FullScreenMovie").base<Component>(); }
};

}  // namespace

void playFullScreenMovie(const std::string& pathOrUrl) { FullScreenMovie::begin(pathOrUrl); }

}  // namespace platform
