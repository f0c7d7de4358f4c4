// The loading screen, the logo movie, and the publisher's skin.
#include "app/Global.h"
#include "app/config/SkinSingleton.h"
#include "app/startscreens/FirstLogoView.h"
#include "app/startscreens/FirstMeet.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "luabridge/system/CommonBridge.h"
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

  c.fn("SkinInit", [](const std::string& gid) { skin().init(gid); });
  c.fn("SkinGetSkinName", [] { return found(skin().GetSkinName()); });
  c.fn("SkinGetResSkinPath", [](const std::string& path) { return found(skin().GetResSkinPath(path)); });
  c.fn("GetResSkinPathLocalOrUrl",
       [](const std::string& path) { return found(skin().GetResSkinPathLocalOrUrl(path)); });
  c.fn("SkinGetResVersion", [](const std::string& path) { return skin().GetResVersion(path); });
}

}  // namespace client
