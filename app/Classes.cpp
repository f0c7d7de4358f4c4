/*
 * Puts the app's classes into the registry, one type at a time, so that they can be found by name
 * at run time. A single call does it all: it first runs the partial registrations of the shell,
 * the helpers and the login classes, then adds the rest itself.
 */
#include "app/Classes.h"

#include "app/log/LogCatch.h"
#include "app/movie/MovieSingleton.h"
#include "app/movie/MovieView.h"
#include "app/phone/PhoneMsgReceiver.h"
#include "app/sdk/SyloMsgReceiver.h"
#include "app/startscreens/CorvaGUISpriteAnimation.h"
#include "app/startscreens/FirstAlert.h"
#include "app/startscreens/FirstLogoView.h"
#include "app/startscreens/FirstMeet.h"
#include "app/startscreens/SafeAreaPanel.h"
#include "app/startup/CPUUseManager.h"
#include "app/startup/Game.h"
#include "app/startup/GameImpl.h"
#include "app/util/HttpUtils.h"
#include "core/config/BuildConfig.h"
#include "core/config/SplitPackageConst.h"
#include "core/config/StartConfig.h"
#include "platform/registry/registry.h"
#include "tools/qa/RuntimeRecorder.h"

namespace client {

void registerAppHelpers();  // HelperClasses.cpp
void registerLoginClasses();

// A class that lacks its line here still compiles; this call merely doesn't register it. A new
// class therefore needs two additions, its header above and its line below.
void registerAppClasses() {
  registerShellClasses();
  registerAppHelpers();
  registerLoginClasses();
  registerClass<BuildConfig>();
  registerClass<CorvaGUISpriteAnimation>();
  registerClass<CPUUseManager>();
  registerClass<FirstAlert>();
  registerClass<FirstLogoView>();
  registerClass<FirstMeet>();
  registerClass<Game>();
  registerClass<GameImpl>();
  registerClass<HttpUtils>();
  registerClass<LogCatch>();
  registerClass<MovieSingleton>();
  registerClass<MovieView>();
  registerClass<PhoneMsgReceiver>();
  registerClass<RuntimeRecorder>();
  registerClass<SafeAreaPanel>();
  registerClass<SplitPackageConst>();
  registerClass<SplitPackageStrConst>();
  registerClass<StartConfig>();
  registerClass<SyloMsgReceiver>();
  registerClass<UIMovieDisplay>();
}

}  // namespace client
