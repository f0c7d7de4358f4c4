// FirstLoadingView: what the loading screen shows: a background, a bar with its percentage, and a line of text.
//
// The bar follows the loading screen's download; without one it can pretend to for some seconds. While the steps of the
// start-up share it, it only grows: each fills its own piece.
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

  void SetProgress(float value);  // 0 to 1, of the piece if there is one
  // From here on what is told fills the bar up to `end`; after the last piece, all of it again.
  void BeginPiece(float end);
  void EndPieces();
  // Another part of the same piece begins: it takes half of what is left, the last one all.
  void BeginPart(bool isLast = false);
  void SetDesc(const std::string& text);
  // Runs to 98 % in these seconds, and stays there.
  void StartFakeLoader(float seconds);
  void StopFakeLoader();

  // With the bar, or without it while a store reviews the build.
  void ShowLoadingBar() { ShowBar(true); }
  void ShowLoadingEffect() { ShowBar(false); }

  // The template's background.
  void ShowBg(bool show);
  // The installation's picture, or that of the publisher's skin, instead of the template's.
  void LoadDefaultImgBg();
  // Lets go of it.
  void UnLoad();
  static std::string StoredImgBg();  // what of the two is on the disk
  // Shows a picture in place of a template's.
  static void ShowPicture(startui::Image& in, Texture2D* texture);

  void onCreated() override;
  void onFixed() override;
  void onUpdate() override;
  static void describe(ClassOf<FirstLoadingView>& c);

 private:
  void ShowBar(bool show);
  void SetChild(const char* path, bool show);
  void OnBgLoaded(const std::string& url, Texture2D* texture);

  Ref<Texture2D> background;  // the loaded one
  float pieceEnd = 0, partBegin = 0, partEnd = 0, shown = 0;
  float FakeLoaderTime = 6;      // 0: none runs
  double FakeLoaderEndTime = 0;  // 0: it has reached its end
};

}  // namespace client
