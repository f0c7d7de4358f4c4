// FirstLogoView: plays the logo movie over everything. The scripts show and unload it.
#pragma once

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/object/component.h"

namespace platform {
class VideoPlayer;
}

namespace client {

class FirstLogoView final : public Component {
 public:
  using MovieFinish = Delegate<void()>;
  // Set before the movie starts: its first picture is there; it is at its end.
  static inline MovieFinish onPrepare, onFinish;
  static inline bool isMovieFinished = false;
  static inline bool IsDestory = false;

  // False when there is no movie.
  static bool S_ShowMovie();
  static void Unload();
  static FirstLogoView* Instance() { return s_Instance.get(); }

  void onCreated() override;
  void onLate() override;
  static void describe(ClassOf<FirstLogoView>& c);

 private:
  bool Play();
  void OnPrepared(VideoPlayer&);
  void OnEnd(VideoPlayer&);

  static inline Ref<FirstLogoView> s_Instance;
};

}  // namespace client
