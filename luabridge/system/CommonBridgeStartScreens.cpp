// The loading screen, the logo movie, the login scene's camera, and the publisher's skin.
#include <utility>

#include "app/Global.h"
#include "app/config/SkinSingleton.h"
#include "app/login/ActionController.h"
#include "app/login/OriginSceneManager.h"
#include "app/movie/MovieSingleton.h"
#include "app/startscreens/FirstLogoView.h"
#include "app/startscreens/FirstMeet.h"
#include "core/log/CLog.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "luabridge/system/CommonBridge.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "platform/media/media_player.h"

namespace client {
namespace {

// The scripts hear of each end once.
void onLogoFinish() {
  FirstLogoView::onFinish = nullptr;
  CsCallLuaMgr::LogoMovieOnFinish();
}

SkinSingleton& skin() { return SkinSingleton::Instance(); }

// nil for scripts when the skin doesn't replace this file.
std::optional<std::string> found(std::string text) {
  if (text.empty()) return {};
  return text;
}

// The movie may have to be fetched first. One that the skin doesn't have leaves the place to those asked for before.
bool SkinPlayVideo(int32_t fid, int32_t cid, const std::string& path) {
  if (skin().GetResSkinPath(path).empty()) return true;
  skin().LoadMovie(path, [play = MovieSingleton::PlayPlumaVideoLater(fid, cid)](bool ok, const std::string& file) {
    if (!ok) return;
    CLog::Info("SkinPlayVideo True " + file);
    play(file);
  });
  return true;
}

// The flat parts of a display that stands in the login scene face the camera there.
void UpdateBillBoardCamera(uint32_t handle) {
  const ActionController* const stage = OriginSceneManager::GetIns().GetActionController();
  if (!stage || !stage->selectRoleCamera) return;
  if (DisplayObjectVx* display = ObjectSingleton::Inst()->GetDisplayObject(handle))
    display->look().SetBillBoardCamera(stage->selectRoleCamera.get());
}

}  // namespace

void describeStartScreens(LuaClass<CommonBridge>& c) {
  c.fn("ShowFirstLoading", [](const std::string& str, bool rateFull, float fakerTime) {
    FirstMeet::Instance().ShowLoading(str, rateFull, fakerTime);
  });
  c.fn("HideFirstLoading", [](float delayHide) {
    if (FirstMeet::HasInstance()) FirstMeet::Instance().HideView(delayHide);
  });
  c.fn("UnloadFirstLoading", [] {
    FirstMeet::Unload();
    Global::setHasEnterSelectServer(true);
  });

  c.fn("ShowLogoMovie", [] {
    FirstLogoView::onFinish = bind<&onLogoFinish>();
    FirstLogoView::S_ShowMovie();
  });
  c.fn("UnLoadLogoMovie", &FirstLogoView::Unload);
  c.fn("PlayFullScreenMovie", &playFullScreenMovie);
  c.fn("UpdateBillBoardCamera", &UpdateBillBoardCamera);

  c.fn("SkinInit", [](const std::string& gid) { skin().init(gid); });
  c.fn("SkinGetSkinName", [] { return found(skin().GetSkinName()); });
  c.fn("SkinGetResSkinPath", [](const std::string& path) { return found(skin().GetResSkinPath(path)); });
  c.fn("GetResSkinPathLocalOrUrl",
       [](const std::string& path) { return found(skin().GetResSkinPathLocalOrUrl(path)); });
  c.fn("SkinGetResVersion", [](const std::string& path) { return skin().GetResVersion(path); });
  c.fn("SkinPlayVideo", &SkinPlayVideo);
}

}  // namespace client
