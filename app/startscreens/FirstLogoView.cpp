/*
 * Shows the built-in logo movie by letting a VideoPlayer draw into a render texture that a
 * RawImage displays. S_ShowMovie makes the view if there is none and starts it through Play; the
 * player's events then come back to OnPrepared and OnEnd, which pass them on to the static
 * delegates. Unload takes down the view and its texture.
 */
#include "app/startscreens/FirstLogoView.h"

#include "core/config/PictureScale.h"
#include "platform/assets/resources.h"
#include "platform/base/log.h"
#include "platform/base/rounding.h"
#include "platform/gfx/texture/render_texture.h"
#include "platform/media/video_player.h"
#include "platform/object/clone.h"
#include "platform/object/transform.h"
#include "platform/startui/widgets.h"

namespace client {

bool FirstLogoView::S_ShowMovie() {
  if (!s_Instance) {
    IsDestory = false;
    SceneObject* view = clone(*builtIn().load<SceneObject>("FirstLogo"));
    view->keepAcrossScenes();
    s_Instance = &view->findOrAdd<FirstLogoView>();
  }
  return s_Instance->Play();
}

void FirstLogoView::onCreated() {
  if (const Transform* place = transform().find("movieImg")) place->object().setActive(false);
}

// Scripts choose the resolution, also while the movie plays.
void FirstLogoView::onLate() {
  if (Transform* place = transform().find("movieImg")) place->setLocalScale(Vec3(pixelsPerUnit()));
}

bool FirstLogoView::Play() {
  auto* player = object().get<VideoPlayer>();
  const Transform* place = transform().find("movieImg");
  auto* image = place ? place->object().get<startui::RawImage>() : nullptr;
  if (!player || !player->clip || !image) return false;
  isMovieFinished = false;
  image->object().setActive(true);
  // No texture yet means the first call. The events are added only then, as a second set would
  // call onPrepare and onFinish twice for one movie.
  if (!image->texture) {
    const Vec2 size = image->rectangle().extent();
    player->targetTexture = create<RenderTexture>(truncate(size.x), truncate(size.y), 1);
    image->texture = player->targetTexture.get();
    player->started.add([](VideoPlayer&) { logInfo("_OnMovieStarted"); });
    player->prepared.add(bind<&FirstLogoView::OnPrepared>(this));
    player->loopPointReached.add(bind<&FirstLogoView::OnEnd>(this));
  }
  player->play();
  return true;
}

void FirstLogoView::OnPrepared(VideoPlayer&) {
  logInfo("_OnMoviePreareCompleted");
  const auto call = onPrepare;
  call();
}

void FirstLogoView::OnEnd(VideoPlayer&) {
  logInfo("_OnMovieLoopPointReached");
  isMovieFinished = true;
  // The flag is already set when the handler looks at it. The copy lets the handler replace
  // onFinish without destroying the delegate that is running.
  const auto call = onFinish;
  call();
}

void FirstLogoView::Unload() {
  if (!s_Instance) return;
  auto* player = s_Instance->object().get<VideoPlayer>();
  // Fetched while the player still exists; the texture itself goes after the view that uses it.
  const Ref<RenderTexture> target = player ? player->targetTexture.get() : nullptr;
  destroyNow(&s_Instance->object());
  destroyNow(target);
  IsDestory = true;
}

void FirstLogoView::describe(ClassOf<FirstLogoView>& c) {
  using M = FirstLogoView;
  c.name("FirstLogoView").base<Component>().open("Instance", &M::Instance).var("IsDestory", &M::IsDestory);
  c.fn("S_ShowMovie", &M::S_ShowMovie).fn("Unload", &M::Unload).var("isMovieFinished", &M::isMovieFinished);
}

}  // namespace client
