/*
 * Runs the download of the extra package for the scripts. StartExtraUpdate keeps two callback ids
 * and hands three handlers to VersionManager; these update the shared static state and pass the
 * news on to the scripts.
 */
#include "app/startscreens/ExtraPackageLoaderController.h"

#include <cmath>

#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "effects/combines/ElementCombineSingleton.h"
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "platform/base/rounding.h"
#include "resources/update/VersionManager.h"

namespace client {

using Extra = ExtraPackageLoaderController;

Extra& Extra::Instance() {
  static Extra instance;
  return instance;
}

// Any one of three is enough: resources that aren't split, a micro-end build, or no package
// outstanding.
bool Extra::isDone() const { return !BuildConfig::is_split_res || BuildConfig::isMicroend || !IsExtraPackage; }

// There is one pair of ids, stored before the update starts because the handlers read them. A
// second call replaces the first one's ids.
void Extra::StartExtraUpdate(int32_t successCallbackID, int32_t resUpdateErrorCallbackID) {
  successID = successCallbackID;
  errorID = resUpdateErrorCallbackID;
  CLog::Info("StartExtraUpdate");
  VersionManager::Inst()->StartExtraUpdate(bind<&Extra::OnResUpdateSuccessHandler>(this),
                                           bind<&Extra::OnResUpdateProgressHandler>(this),
                                           bind<&Extra::OnResUpdateErrHander>(this));
}

void Extra::OnResUpdateSuccessHandler() {
  CLog::Info("OnResUpdateSuccessHandler");
  // Cleared before the callback, so that a script asking isDone() from there gets true. The
  // effects' cache of which resources exist is emptied first for the same reason: the new files
  // must be found.
  IsExtraPackage = false;
  if (auto* effects = ElementCombineSingleton::Inst()) effects->ClearResourceExistCache();
  CallBackManager::CallOnFinished(successID);
}

void Extra::OnResUpdateProgressHandler(int32_t type, float progress, int32_t size, float speed) {
  // Unpacking never tells more than 99 %.
  if (type == VersionManager::TYPE_UNZIP && std::abs(progress - 0.99f) <= 0.001f) progress = 1;
  // The progress is a share of the size: 0.5 of 2048 gives 1024. An unpacking progress of 0.99 has
  // become 1 by now and gives the full size.
  curr_down_size = truncate(double(progress) * size);
  CsCallLuaMgr::ExtraPackageResUpdateProgressHandler(type, progress, size, speed);
}

// IsExtraPackage is left as it is, so a failed package still counts as outstanding.
void Extra::OnResUpdateErrHander(const std::string& error) {
  CLog::Error("OnResUpdateErrHander :" + error);
  CallBackManager::CallStringDelegate(errorID, error);
}

}  // namespace client
