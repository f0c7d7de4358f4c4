// FirstLoadingView: what the loading screen shows: a background, a bar with its percentage, and a line of text.
//
// The bar follows the loading screen's download; without one it can pretend to for some seconds.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/object/component.h"
#include "platform/startui/widgets.h"

namespace client {

class FirstMeet;

class FirstLoadingView final : public Component {
 public:
  Ref<startui::Image> img_bg, bar_loading;
  Ref<startui::Text> lab_prog, lab_desc;
  Ref<startui::Rectangle> bar_thumb;

  void SetProgress(float value);  // 0 to 1
  void SetDesc(const std::string& text);
  // Runs to 98 % in these seconds, and stays there.
  void StartFakeLoader(float seconds);
  void StopFakeLoader();

  // With the bar, or without it while a store reviews the build.
  void ShowLoadingBar() { ShowBar(true); }
  void ShowLoadingEffect() { ShowBar(false); }

  // The installation's picture, or that of the publisher's skin, instead of the template's.
  void LoadDefaultImgBg();
  // Lets go of it.
  void UnLoad();

  void onCreated() override;
  void onFixed() override;
  void onUpdate() override;
  static void describe(ClassOf<FirstLoadingView>& c);

 private:
  void ShowBar(bool show);
  void ShowBg(bool show);
  void SetChild(const char* path, bool show);
  void OnBgLoaded(const std::string& url, Texture2D* texture);

  Ref<Texture2D> background;     // the loaded one
  float FakeLoaderTime = 0;      // 0: none runs
  double FakeLoaderEndTime = 0;  // 0: it has reached its end
};

}  // namespace client
