/*
 * Plays one movie at a time over the screen and tells its starter when it is over. The skip
 * button, SkipMovie, a failed opening and the player's own events all lead to CallFinish, which
 * gives the stored callback away and runs it. Meanwhile onLate fits the picture and the button to
 * the screen. UIMovieDisplay is separate from this and only passes a picture on to the widget of
 * its object.
 */
#include "app/movie/MovieView.h"

#include <algorithm>

#include "core/config/PictureScale.h"
#include "core/log/CLog.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/sprites/UITexture.h"

namespace client {

// The template must have set skipBtn and _player by now; unlike btnContainer they are used without
// a check.
void MovieView::onCreated() {
  skipBtn->clicked.add(bind<&MovieView::CallFinish>(this));
  _player->happened.add(bind<&MovieView::OnMediaPlayerEvent>(this));
}

// Scripts choose the resolution, also while a movie plays.
void MovieView::onLate() {
  constexpr Vec2 usual(1280, 720);
  const auto* const screen = object().get<startui::Rectangle>();
  const Transform* const bg = transform().find("bg");
  if (!screen || !bg) return;
  // The smaller ratio wins, so the whole picture stays visible. A size of 1280x720 in a room of
  // 960x720 has the ratios 0.75 and 1 and becomes 960x540.
  const auto fitted = [room = screen->extent()](Vec2 size) {
    return size * std::min(room.x / size.x, room.y / size.y);
  };
  const Texture* const picture = _player->texture();
  bg->object().findOrAdd<startui::Rectangle>().size =
      fitted(picture ? Vec2(picture->width(), picture->height()) : usual);
  // Half of the fitted size is the way from the middle to a corner, (480, 270) for 960x540. It is
  // taken from the usual size, not the picture's, so the button stays put when the first picture
  // arrives.
  skipBtn->object().findOrAdd<startui::Rectangle>().setAnchoredPosition(fitted(usual) * 0.5f);
  skipBtn->transform().setLocalScale(Vec3(pixelsPerUnit()));
}

void MovieView::PlayMovie(const std::string& path, bool absolutePathOrURL, Delegate<void()> movieFinishCallback,
                          bool canSkip, bool showBtn) {
  CLog::Info("PlayMovie path:" + path);
  // Stored before anything can fail, so that an early failure is reported to the new caller and
  // not to the previous one.
  mMovieFinishCallback = std::move(movieFinishCallback);
  if (path.empty()) {
    CLog::Warn("======= PlayMovie path IsNullOrEmpty error");
    return CallFinish();
  }
  const MediaLocation location = absolutePathOrURL ? MediaLocation::AbsolutePathOrUrl : MediaLocation::RelativeToAssets;
  // After CallFinish the view may be destroyed, so both failures return at once without touching a
  // member.
  if (!_player->open(location, path, _player->autoStart)) {
    CLog::Warn("=======CallFinish:  OpenVideoFromFile error");
    return CallFinish();
  }
  skipBtn->object().setActive(canSkip);
  if (btnContainer) btnContainer->setActive(showBtn);
}

// The exchange empties the member before the call. The callback thus lives outside the view that
// it may destroy, and a further end, such as a skip after the movie finished, can't run it a
// second time.
void MovieView::CallFinish() { std::exchange(mMovieFinishCallback, nullptr)(); }

void MovieView::OnMediaPlayerEvent(MediaPlayer&, MediaEvent eventType, MediaError) {
  if (eventType == MediaEvent::Error)
    CLog::Warn("=======CallFinish:  EventType.Error");
  else if (eventType == MediaEvent::FinishedPlaying)
    CLog::Info("=======CallFinish:  FinishedPlaying");
  else
    return;
  CallFinish();
}

void MovieView::describe(ClassOf<MovieView>& c) {
  c.name("MovieView").base<Component>().msg("SkipMovie", &MovieView::SkipMovie);
  c.open("skipBtn", &MovieView::skipBtn).open("btnContainer", &MovieView::btnContainer);
  c.open("_player", &MovieView::_player);
}

// Until the movie's first picture the widget keeps its own.
void UIMovieDisplay::show(Texture* picture) {
  if (!picture) return;
  // The widget is only touched when the picture is a different one.
  if (auto* widget = object().get<UITexture>(); widget && widget->GetMainTexture() != picture)
    widget->SetMainTexture(picture);
}

void UIMovieDisplay::describe(ClassOf<UIMovieDisplay>& c) { c.name("UIMovieDisplay").base<MovieDisplay>(); }

}  // namespace client
