#include "app/movie/MovieView.h"

#include "app/log/CLog.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/sprites/UITexture.h"

namespace client {

void MovieView::onCreated() {
  skipBtn->clicked.add(bind<&MovieView::CallFinish>(this));
  _player->happened.add(bind<&MovieView::OnMediaPlayerEvent>(this));
}

// The button keeps to the upper right corner of a narrower picture.
void MovieView::onStarted() {
  constexpr Vec2 usual(1280, 720);
  const Transform* const child = transform().find("bg");
  const auto* const picture = child ? child->object().get<startui::Rectangle>() : nullptr;
  if (picture && picture->width() < usual.x)
    skipBtn->object().findOrAdd<startui::Rectangle>().setAnchoredPosition(usual * picture->width() / usual.x * 0.5f);
}

void MovieView::PlayMovie(const std::string& path, bool absolutePathOrURL, Delegate<void()> movieFinishCallback,
                          bool canSkip, bool showBtn) {
  CLog::Info("PlayMovie path:" + path);
  mMovieFinishCallback = std::move(movieFinishCallback);
  if (path.empty()) {
    CLog::Warn("======= PlayMovie path IsNullOrEmpty error");
    return CallFinish();
  }
  const MediaLocation location = absolutePathOrURL ? MediaLocation::AbsolutePathOrUrl : MediaLocation::RelativeToAssets;
  if (!_player->open(location, path, _player->autoStart)) {
    CLog::Warn("=======CallFinish:  OpenVideoFromFile error");
    return CallFinish();
  }
  skipBtn->object().setActive(canSkip);
  if (btnContainer) btnContainer->setActive(showBtn);
}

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

void UIMovieDisplay::show(Texture* picture) {
  if (auto* widget = object().get<UITexture>(); widget && widget->GetMainTexture() != picture)
    widget->SetMainTexture(picture);
}

void UIMovieDisplay::describe(ClassOf<UIMovieDisplay>& c) { c.name("UIMovieDisplay").base<MovieDisplay>(); }

}  // namespace client
