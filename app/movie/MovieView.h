// What shows movies: MovieView over the whole screen, as the root of the built-in template of its name, and
// UIMovieDisplay in a view of the interface. MovieSingleton drives both.
//
//   {"name": "screen", "bind": "UITexture", "UITexture": {"mWidth": 640, "mHeight": 360}, "UIMovieDisplay": {}}
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/media/media_player.h"
#include "platform/startui/widgets.h"

namespace client {

class MovieView final : public Component {
 public:
  Ref<startui::Button> skipBtn;
  Ref<SceneObject> btnContainer;  // further buttons; may be none
  Ref<MediaPlayer> _player;

  // In place of the one that plays, whose callback is forgotten. Calls back at the end, after a skip, and when the
  // movie can't be played; the callback may destroy the view.
  void PlayMovie(const std::string& path, bool absolutePathOrURL, Delegate<void()> movieFinishCallback, bool canSkip,
                 bool showBtn);
  void SkipMovie() { CallFinish(); }

  void onCreated() override;
  // Its child "bg" shows the picture as large as it fits; the button keeps to the corner of a picture of 16:9.
  void onLate() override;
  static void describe(ClassOf<MovieView>& c);

 private:
  void CallFinish();
  void OnMediaPlayerEvent(MediaPlayer& player, MediaEvent eventType, MediaError errorCode);

  Delegate<void()> mMovieFinishCallback;
};

// Puts its player's picture into the UITexture beside it.
class UIMovieDisplay final : public MovieDisplay {
 public:
  static void describe(ClassOf<UIMovieDisplay>& c);

 protected:
  void show(Texture* picture) override;
};

}  // namespace client
