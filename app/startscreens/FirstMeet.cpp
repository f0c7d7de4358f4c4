/*
 * Makes the loading screen, runs the start-up's steps and downloads files for them. DoFirstMeet
 * and ReCheckJinHua hand a list of steps to Run, which fills the queue and starts it; its
 * completion calls the scripts. The queue is static and outlives the screen, so code that it calls
 * must ask HasInstance before Instance, which would make a new screen. Downloads go through Refuse
 * and Send to the handler, and stay listed until ClearLoader or a next download, so that the view
 * can read a single one's progress.
 */
#include "app/startscreens/FirstMeet.h"

#include "app/Global.h"
#include "app/phone/PhoneInterface.h"
#include "app/startscreens/FirstAlert.h"
#include "app/startscreens/FirstLoadingView.h"
#include "app/startscreens/SafeAreaPanel.h"
#include "app/startup/CPUUseManager.h"
#include "app/startup/ConfigSteps.h"
#include "app/startup/EngineSteps.h"
#include "app/startup/HotCheckStep.h"
#include "app/startup/LuaSteps.h"
#include "app/startup/ResSteps.h"
#include "app/telemetry/ClickStreamMgr.h"
#include "app/util/HttpUtils.h"
#include "core/Classes.h"
#include "core/config/BuildConfig.h"
#include "core/config/PictureScale.h"
#include "core/config/StartConfig.h"
#include "core/log/CLog.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "luabridge/system/CommonBridge.h"
#include "luabridge/system/PhoneBridges.h"
#include "platform/app/input.h"
#include "platform/app/system_info.h"
#include "platform/app/time.h"
#include "platform/app/wall_clock.h"
#include "platform/assets/resources.h"
#include "platform/base/image.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/gfx/texture/texture.h"
#include "platform/io/file.h"
#include "platform/object/clone.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {
namespace {

// A screen that was downloaded for this build replaces the installed one.
SceneObject* downloadedScreen() {
  // The first name that works wins. A bundle that is missing, doesn't open, lacks the screen or
  // throws while loading leads on to the next name, and after the last one to null, on which
  // Instance takes the built-in screen.
  for (const char* name : {"firstmeet", "firstmeet_v0"}) {
    const std::string path = BuildConfig::GetWritePath() + "/FirstLoading/" + name + ".assetbundle";
    if (!fileExists(path)) continue;
    Bundle* bundle = Bundle::open(path);
    if (!bundle) continue;
    SceneObject* screen = nullptr;
    try {
      if (auto* made = bundle->load<SceneObject>("firstmeet")) screen = clone(*made);
    } catch (const std::exception& e) {
      logException(path, e);
    }
    bundle->unload(false);
    if (screen) return screen;
  }
  return nullptr;
}

template <class Step>
std::shared_ptr<InitProcessStep> make() {
  return std::make_shared<Step>();
}

}  // namespace

struct FirstMeet::Entry {
  const char* text;
  std::shared_ptr<InitProcessStep> step;
  int32_t type;
  float barEnd = 0;  // how far the loading screen's bar is when it ends; 0: it has the whole bar
};

struct FirstMeet::Routines {
  static Routine showLater(FirstMeet& on) {
    co_await forSeconds(0.6f);
    on.view->object().setActive(true);
  }
  // timesShown is the count at the time of HideView. If that was 3 and ShowLoading has made it 4
  // during the delay, this hide is dropped.
  static Routine hideLater(FirstMeet& on, float delay, int32_t timesShown) {
    co_await forSeconds(delay);
    if (on.timesShown != timesShown) co_return;  // it is wanted again
    on.wanted = false;
    on.FitVisibility();
  }
  // What takes its place is drawn from the next frame on.
  static Routine endLater(FirstMeet& on) {
    co_await nextFrame();
    co_await nextFrame();
    destroy(&on.object());
  }
  static Routine restartLater(HttpUtils&, int32_t report) {
    co_await forSeconds(1);
    if (report) ClickStreamMgr::SendClickData(report);
    PhoneHelperBridge::RestartApplication();
  }
};

// --- What the start-up does, in this order. The log names the steps by their texts.

void FirstMeet::Run(Delegate<void()> complete, std::initializer_list<Entry> steps) {
  // A new run replaces what is left of an earlier one. The dialogs of its steps go too, since
  // their buttons would call back into steps that have been dropped.
  queue.Clear();
  FirstAlert::CloseThoseOfSteps();
  queue.OnComplete = std::move(complete);
  for (const Entry& each : steps) queue.AddCommand(each.text, each.step, each.type, each.barEnd);
  queue.DoCommand();
}

void FirstMeet::DoFirstMeet() {
  CLog::Info("CurrentCultureName:" + std::string(systemLanguage()));
  ClickStreamMgr::SendIMEIData();
  ClickStreamMgr::SendClickData(1);
  CPUUseManager::Instance()->CPUFree();
  const Entry luaUpdate = Global::LowMemMode() ? Entry{"jinhua lua", make<LuaDiffJinHuaStep>(), 160000, 0.5f}
                                               : Entry{"jinhua lua ex", make<LuaDiffJinHuaExStep>(), 160000, 0.5f};
  const auto complete = [] {
    // The bar is whole again before the scripts take over, so later progress isn't squeezed into
    // the last piece.
    if (HasInstance()) Instance().view->EndPieces();
    CsCallLuaMgr::AllFirstMeetComplete();
  };
  // The ends of the bar must rise down the list, as a step's piece runs from what is shown to its
  // own end: the one from 0.56 to 0.92 has 36% of the bar. An end below what is shown would leave
  // the bar standing still.
  Run(complete, {
                    {"CenterData ", make<CenterDataStep>(), InitProcessStep::silent, 0.02f},
                    {"Game Init ", make<InitGameStep>(), 110000, 0.04f},
                    {"buildconfig Init", make<InitBuildConfigStep>(), 120000, 0.06f},
                    {"lua jieya", make<LuaFirstUnPackStep>(), 170000, 0.1f},
                    {"kaoshi peizhi ", make<VerConfigStep>(), 130000, 0.12f},
                    {"chushi peizhi", make<StartConfigStep>(), 140000, 0.14f},
                    {"skinconfig peizhi", make<SkinConfigStep>(), 220000, 0.16f},
                    {"jinhua DLL", make<DllJinHuaStep>(), 150000, 0.2f},
                    {"jinhua tarvic", make<TarvicDiffJinHuaStep>(), 150000, 0.24f},
                    {"Game Engine Init ", make<InitEngineStep>(), 180000, 0.32f},
                    luaUpdate,
                    {"Lua Engine Init", make<InitLuaStep>(), 230000, 0.56f},
                    {"jiance ziyuan jinhua", make<ResJinHuaStep>(), 190000, 0.92f},
                    {"jiance AB ", make<CheckExtraPackageStep>(), 200000, 0.94f},
                    {"Shader Init ", make<InitShaderStep>(), 206000, 0.96f},
                    {"peizhi Init ", make<InitLazyCSVStep>(), 210000, 0.98f},
                });
}

void FirstMeet::ReCheckJinHua() {
  // A download still running would make the next StartLoader refuse. This also fills the bar, so
  // it must come before ShowLoading, which starts the bar anew.
  ClearLoader();
  ShowLoading("正在侦查前方是否有魔物潜伏，请稍等...", false, 1);
  Run([] { CsCallLuaMgr::OffLineOpenLoginState(); }, {
                                                         {"kaoshi peizhi ", make<VerConfigStep>(), 1120000},
                                                         {"chushi peizhi ", make<StartConfigStep>(), 1130000},
                                                         {"jinhua DLL ", make<DllHotCheckStep>(), 1140000},
                                                         {"jinhua peizhi ziyuan ", make<CsvAndResCheckStep>(), 1150000},
                                                         {"jinhua lua ", make<LuaHotCheckStep>(), 1160000},
                                                     });
}

// --- The screen

FirstMeet& FirstMeet::Instance() {
  if (s_Instance) return *s_Instance;
  IsDestory = false;
  SceneObject* screen = downloadedScreen();
  if (!screen) {
    ClickStreamMgr::SendClickData(600);
    screen = clone(*builtIn().load<SceneObject>("FirstMeet"));
  }
  screen->keepAcrossScenes();
  return *(s_Instance = &screen->findOrAdd<FirstMeet>());
}

void FirstMeet::onCreated() {
  FitPicture();
  Transform* child = transform().find("loadingview");
  SceneObject& place = child ? child->object() : object();
  view = &place.findOrAdd<FirstLoadingView>();
  place.findOrAdd<SafeAreaPanel>().bg = view->img_bg;
  ShowBackdrop();
  // Without a child named loadingview the view sits on the screen's own object, which must stay
  // active. Otherwise the view is hidden for 0.6 seconds, and the backdrop stands in for it.
  if (!child) return;
  place.setActive(false);
  start(Routines::showLater(*this));
}

// The view isn't there from the start, and without a picture while it loads one. So the same stands behind it.
void FirstMeet::ShowBackdrop() {
  Transform* place = transform().find("backdrop/img_bg");
  auto* image = place ? place->object().get<startui::Image>() : nullptr;
  if (!image) return;
  place->parent()->object().findOrAdd<SafeAreaPanel>().bg = image;
  const std::string path = FirstLoadingView::StoredImgBg();
  if (!fileExists(path)) return;
  // If reading or decoding throws, ShowBg isn't reached and the view keeps its own background.
  try {
    backdrop = Texture2D::fromPicture(decodePicture(readFile(path)), fileName(path));
    FirstLoadingView::ShowPicture(*image, backdrop.get());
    view->ShowBg(false);  // it would cover this one
  } catch (const std::exception& e) {
    logException(path, e);
  }
}

void FirstMeet::onDestroyed() {
  ClearLoader();
  destroyNow(backdrop);
}

void FirstMeet::Unload() {
  ClickStreamMgr::SendClickData(700);
  if (!s_Instance) return;
  FirstMeet& screen = *s_Instance;
  screen.ClearLoader();
  screen.view->UnLoad();
  for (FirstAlert* dialog : screen.object().getAllInChildren<FirstAlert>(true)) destroyNow(&dialog->object());
  // Must come before endLater is started, which it would stop as well. It also ends a pending
  // showLater, which would switch the view on again.
  screen.stopAll();
  if (&screen.view->object() != &screen.object()) screen.view->object().setActive(false);  // its picture stays
  screen.start(Routines::endLater(screen));
  // From here on HasInstance is false, although the old screen stands for two more frames;
  // Instance would make a second one beside it.
  s_Instance = nullptr;
  IsDestory = true;
}

void FirstMeet::ShowLoading(const std::string& text, bool rateFull, float fakeTime) {
  view->SetDesc(text);
  // Inside a piece a full bar is that of the new part only: with 0.56 shown and an end of 0.92,
  // SetProgress(1) gives 0.74.
  view->BeginPart();
  if (rateFull) {
    view->StopFakeLoader();
    view->SetProgress(1);
  } else {
    view->StartFakeLoader(fakeTime);
  }
  ++timesShown;
  wanted = true;
  FitVisibility();
  StartConfig::IsKaoShiDefault() ? view->ShowLoadingEffect() : view->ShowLoadingBar();
}

void FirstMeet::HideView(float delay) {
  if (object().activeInHierarchy()) start(Routines::hideLater(*this, delay, timesShown));
}

void FirstMeet::FitVisibility() { object().setActive(wanted || object().getInChildren<FirstAlert>(true)); }

// Whatever becomes of the screen meanwhile.
void FirstMeet::Restart(int32_t report) { HttpUtils::Inst().start(Routines::restartLater(HttpUtils::Inst(), report)); }

// --- Downloads

std::string FirstMeet::WithTime(const std::string& url) { return url + "?" + timeText("yyyyMMddHHmmss"); }

bool FirstMeet::Refuse(const std::string& url) {
  // A single download that is done no longer stands in the way, but several at once do until
  // ClearLoader, even when all have ended.
  if (!multi && (!first() || first()->IsDone())) return false;
  logError("FirstLoader冲突！正在加载" + webRequestUrl + "中，  无法加载：" + url);
  return true;
}

void FirstMeet::Send(std::string url, const OnFirstLoaderHandler& handler, int32_t timeout, bool random) {
  if (random) url = WithTime(url);
  CLog::Info((multi ? "StartLoaderWithMultiRequest=" : "StartLoader ") + url);
  if (webRequests.empty()) webRequestUrl = url;
  // Three tries for each address in the list, so two addresses give 6. The limit on the answer's
  // size is passed only with a timeout; downloads without one get 0.
  const auto tries = int32_t(3 * BuildConfig::cdnIpAddressList.size());
  const auto request = CorvaWebRequestDecorator::Get(url, tries, timeout, timeout > 0 ? kMostOfAList : 0);
  webRequests.push_back(request);
  start(request->SendWebRequest(request, handler));
}

void FirstMeet::StartLoader(const std::string& url, OnFirstLoaderHandler handler, int32_t timeout, bool random) {
  view->StopFakeLoader();
  if (Refuse(url)) return;
  webRequests.clear();
  Send(url, handler, timeout, random);
}

void FirstMeet::StartLoaderWithMultiRequest(const std::vector<std::string>& urls, OnFirstLoaderHandler handler,
                                            int32_t timeout, bool random) {
  if (Refuse(join(urls, ","))) return;
  webRequests.clear();
  // Set before Send, which reads it for the log. webRequest() is null from now on, so the bar
  // doesn't follow these downloads and a fake loader goes on.
  multi = true;
  webRequestUrl = "urlerror";
  for (const std::string& url : urls) Send(url, handler, timeout, random);
}

void FirstMeet::ClearLoader() {
  // multi alone is reason enough to go on: when started with no addresses it has no requests, yet
  // Refuse turns down any download until it is reset.
  if (!multi && webRequests.empty()) return;
  for (const auto& request : webRequests) request->Dispose();
  webRequests.clear();
  multi = false;
  if (view) view->SetProgress(1);
}

// --- Five frames with a finger on the screen within three seconds send the log, for players who get no further.
// Fingers that go on resting there send no other.

void FirstMeet::CheckUploadGesture() {
  // Stands before the return below, which would skip it once the fingers are lifted.
  if (input::touchCount() == 0) logSent = false;
  if (Global::HasEnterSelectServer() || input::touchCount() == 0 || logSent) return;
  // touchCount counts frames, not fingers, and they needn't follow one another. A touch more than
  // 3 seconds after firstTouch begins a new count at 1.
  if (secondsSinceStart() - firstTouch > 3) {
    firstTouch = secondsSinceStart();
    touchCount = 1;
  } else if (++touchCount == 5) {
    touchCount = 0;
    firstTouch = secondsSinceStart();
    logSent = true;
    logInfo("UpdateLoadClientCLog");
    CommonBridge::UpdateLoadClientCLog();
  }
}

void FirstMeet::onUpdate() { CheckUploadGesture(); }

void FirstMeet::onLate() { FitPicture(); }

// Scripts may ask for a finer picture at any time; the screen keeps its size. Its parts fit themselves after this.
void FirstMeet::FitPicture() {
  auto* const sheet = object().get<startui::Rectangle>();
  if (!sheet) return;
  const Vec2 picture(screenWidth(), screenHeight());
  // For a sheet stretched over the picture the size is a difference. With 2 pixels per unit and a
  // picture of 2000 by 1000 it is -1000 by -500; the 1000 by 500 that remain, scaled by 2, fill
  // the picture again.
  sheet->size = picture / pixelsPerUnit() - picture;
  transform().setLocalScale(Vec3(pixelsPerUnit()));
}

// --- Dialogs

void FirstMeet::UnPackErrorAlert() {
  const auto again = bind<&FirstMeet::UnPackErrorAlert>();
  FirstAlert::Show("解压文件失败，请重新运行游戏", again, again);
}

void FirstMeet::AskForDownload(double size, Delegate<void()> ok) {
  FirstAlert::Show(
      "有新资源发布，需要更新\n资源大小：<color=#00ff00>" + fixed(size, 2) + "M</color>\n建议在wifi网络下更新",
      std::move(ok), bind<&PhoneInterface::Exit>());
}

// Marked as a step's, so that Run closes it when the steps are started anew.
void FirstMeet::AlertNeedjinhua(Delegate<void()> ok) {
  FirstAlert::Show("发现了新的更新内容，将在您重新开启游戏后更新\n是否立即开始更新？\n（确定后将关闭游戏）",
                   std::move(ok))
      .isOfStep = true;
}

void FirstMeet::describe(ClassOf<FirstMeet>& c) {
  using M = FirstMeet;
  // With order -1 its onLate comes before that of SafeAreaPanel, which reads the scale set by
  // FitPicture.
  c.name("FirstMeet").base<Component>().order(-1).open("Instance", &M::Instance).open("HasInstance", &M::HasInstance);
  c.var("IsDestory", &M::IsDestory).fn("Unload", &M::Unload).fn("UnPackErrorAlert", &M::UnPackErrorAlert);
  c.msg("ShowLoading", &M::ShowLoading).msg("HideView", &M::HideView).msg("ClearLoader", &M::ClearLoader);
  c.msg("ReCheckJinHua", &M::ReCheckJinHua);
  FOR_SCRIPTS(DoFirstMeet, loadingview);
}

}  // namespace client
