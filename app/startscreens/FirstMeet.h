// FirstMeet: the loading screen, which is there before the engine is. It runs the steps of the start-up, and downloads
// what they need.
//
//   FirstMeet::Instance().ShowLoading("...", false, 2);     // with a bar that seems to fill for 2 seconds
//   FirstMeet::Instance().StartLoader(url, [](WebRequest& r) { ... }, 3, true);
//
// Main thread.
#pragma once

#include <string>
#include <vector>

#include "app/startscreens/FirstLoadingView.h"
#include "app/startup/InitCommandQueue.h"
#include "net/CorvaWebRequestDecorator.h"
#include "platform/object/component.h"
#include "platform/object/routine.h"

namespace client {

class FirstMeet final : public Component {
 public:
  // Made when there is none.
  static FirstMeet& Instance();
  static bool HasInstance() { return s_Instance != nullptr; }
  static inline bool IsDestory = false;  // it was there, and is no more
  static void Unload();

  // The whole start-up; then the scripts take over.
  void DoFirstMeet();
  // Looks for newer versions once more; then the scripts go on with the login.
  void ReCheckJinHua();
  // At the program's end: no further step starts.
  static void ForgetSteps() { queue.Clear(); }

  // `rateFull`: with a full bar, else with one that fills in `fakeTime` seconds.
  void ShowLoading(const std::string& text, bool rateFull, float fakeTime);
  // Unless it is shown again before.
  void HideView(float delay);
  // It is there while it is wanted or a dialog stands on it.
  void FitVisibility();

  // One download at a time, or one of several addresses at once, whose answers all reach the handler. The next can
  // begin after ClearLoader only; until then it is refused with an error in the log. `timeout` in seconds, 0: none, for
  // packages. `random` keeps caches from answering. More bytes than kMostOfAList are an error, but not for packages.
  static constexpr int64_t kMostOfAList = 8 << 20;
  void StartLoader(const std::string& url, OnFirstLoaderHandler handler, int32_t timeout, bool random);
  void StartLoaderWithMultiRequest(const std::vector<std::string>& urls, OnFirstLoaderHandler handler, int32_t timeout,
                                   bool random);
  void ClearLoader();
  // An address that no cache knows.
  static std::string WithTime(const std::string& url);
  // Starts the program anew in a second, after this report if one is given.
  static void Restart(int32_t report = 0);

  // The single download, if there is one.
  const CorvaWebRequestDecorator* webRequest() const { return multi ? nullptr : first(); }

  FirstLoadingView& loadingview() { return *view; }

  // That unpacking has failed. It comes back until the player leaves the game.
  static void UnPackErrorAlert();
  // Asks before a large download of so many MiB; without it the player leaves.
  static void AskForDownload(double size, Delegate<void()> ok);
  // Asks to start the program anew for an update.
  static void AlertNeedjinhua(Delegate<void()> ok);

  void onCreated() override;
  void onUpdate() override;
  void onLate() override;
  void onDestroyed() override;
  static void describe(ClassOf<FirstMeet>& c);

 private:
  struct Routines;
  struct Entry;
  void Run(Delegate<void()> complete, std::initializer_list<Entry> steps);
  const CorvaWebRequestDecorator* first() const { return webRequests.empty() ? nullptr : webRequests[0].get(); }
  bool Refuse(const std::string& url);
  void Send(std::string url, const OnFirstLoaderHandler& handler, int32_t timeout, bool random);
  void CheckUploadGesture();
  void FitPicture();

  static inline Ref<FirstMeet> s_Instance;
  Ref<FirstLoadingView> view;
  Ref<Texture2D> backdrop;
  void ShowBackdrop();
  static inline InitCommandQueue queue;  // scripts may unload the screen while steps still work

  std::vector<std::shared_ptr<CorvaWebRequestDecorator>> webRequests;
  std::string webRequestUrl;  // of the first
  bool multi = false;

  bool wanted = false;  // shown, and not hidden again
  int32_t timesShown = 0;

  int32_t touchCount = 0;
  double firstTouch = 0;
  bool logSent = false;  // by fingers that still rest there
};

}  // namespace client
