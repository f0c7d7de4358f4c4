/*
 * Runs two steps of the start that wait for something slow without blocking the main thread. The
 * address is fetched in the background and judged on the main thread, which either ends the step
 * or offers another try. The movie step hangs two hooks on FirstLogoView: one lets the start go on
 * while the movie plays, the other cleans up after it. Pending work holds a shared pointer to its
 * step, which keeps it alive until then.
 */
#include "shelf/app/ExtraSteps.h"

#include <regex>

#include "app/phone/PhoneInterface.h"
#include "app/startscreens/FirstAlert.h"
#include "app/startscreens/FirstLogoView.h"
#include "app/telemetry/ClickStreamMgr.h"
#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "platform/app/settings.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/io/http.h"
#include "platform/io/main_queue.h"
#include "platform/io/thread.h"

namespace client {

// --- The device's address

std::string InitLoaclIpStep::GetPublicIp() {
  // Searched for anywhere in the answer, so a page around the address does no harm. Longer numbers
  // stand first: otherwise a last part of 57 would be cut to 5.
  const std::regex address(R"(((25[0-5]|2[0-4]\d|1\d\d|[1-9]\d|\d)\.){3}(25[0-5]|2[0-4]\d|1\d\d|[1-9]\d|[1-9]))");
  for (const std::string& url : split(setting("services.publicIp"), "|", Empty::Drop)) {
    try {
      const Bytes body = httpFetch({.url = url, .answerTimeout = 2000, .readTimeout = 2000});
      const std::string text(body.begin(), body.end());
      if (std::smatch found; std::regex_search(text, found, address)) return found.str();
    } catch (const std::exception& e) {
      // A service that fails, like one whose answer holds no address, just passes the turn to the
      // next.
      CLog::Info("localip URL:" + url + ", error：" + e.what());
    }
  }
  return "";
}

void InitLoaclIpStep::Start() {
  backgroundPool().run([self = me(this)]() mutable {
    // The capture calls GetPublicIp() here, still in the background; only its result travels to
    // the main thread.
    runOnMain([self = std::move(self), address = GetPublicIp()] { self->OnInitIp(address); });
  });
}

void InitLoaclIpStep::OnInitIp(const std::string& address) {
  if (address.empty()) {
    CLog::Info("Error Tip");
    CLog::Info("Error Tip2 ");
    return FirstAlert::Retry("请检查网络是否正常。\n错误码：1003", bind<&InitLoaclIpStep::Start>(me(this)));
  }
  BuildConfig::LocalIP = address;
  CLog::Info("InitLoaclIpStep " + address);
  Finish();
}

// --- The logo

void InitLogoMovieStep::Start() {
  const std::string movie = "movie/logo.mp4";
  try {
    CLog::Info("play mp4 " + movie);
    ClickStreamMgr::SendClickData(110100);
    if (BuildConfig::IsIos()) {
      PhoneInterface::OpenMovie(movie);
      return Finish();
    }
    const auto later = [self = me(this)](auto routine) {
      return [=] {
        // The view is looked up when the hook fires; if it is gone by then, nothing starts.
        if (FirstLogoView* view = FirstLogoView::Instance()) view->start(routine(*view, self));
      };
    };
    FirstLogoView::onPrepare = later(&_DelayPass);
    FirstLogoView::onFinish = later(&ReAcvity);
    if (FirstLogoView::S_ShowMovie()) return;
  } catch (const std::exception& e) {
    logException("The logo movie", e);
  }
  End();
}

Routine InitLogoMovieStep::_DelayPass(FirstLogoView&, std::shared_ptr<InitLogoMovieStep> me) {
  // Cleared first, so that the hook can't start a second wait.
  FirstLogoView::onPrepare = nullptr;
  co_await forSeconds(1.5f);
  CLog::Info("_DelayPass _DelayPass");
  me->Pass();
}

Routine InitLogoMovieStep::ReAcvity(FirstLogoView&, std::shared_ptr<InitLogoMovieStep> me) {
  co_await forSeconds(0.5f);
  CLog::Info("play mp4 end ");
  me->End();
}

void InitLogoMovieStep::End() {
  ClickStreamMgr::SendClickData(110200);
  FirstLogoView::Unload();
  // The hooks are static and hold this step; left set, they would keep it alive.
  FirstLogoView::onPrepare = FirstLogoView::onFinish = nullptr;
  Finish();
}

}  // namespace client
