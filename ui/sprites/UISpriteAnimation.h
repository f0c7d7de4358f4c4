// UISpriteAnimation: a flip-book: shows pictures of its atlas in turn on the UISprite beside it, by real time.
//
//   "UISpriteAnimation": {"mPrefix": "fire_", "mFPS": 12}      fire_01, fire_02 ... in the order of their names
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ui/base/StreamDataBehaviour.h"

namespace client {

class UISprite;

class UISpriteAnimation : public StreamDataBehaviour {
 public:
  int32_t frameIndex = 0;
  // Instead of asking the atlas, it names its frames by this prefix and a number of so many digits, both ends included.
  // A change counts from the next RebuildSpriteList.
  bool useClientData = false;
  std::string clientSpritePrefix;
  int32_t clientLoopStartIndex = 0, clientLoopEndIndex = 9, clientLoopIndexDigit = 4;

  const std::string& namePrefix() const { return mPrefix; }
  void setNamePrefix(const std::string& prefix);
  // Runs at its start too.
  void RebuildSpriteList();
  int32_t frames() const { return int32_t(mSpriteNames.size()); }
  int32_t framesPerSecond() const { return mFPS; }
  void setFramesPerSecond(int32_t fps) { mFPS = fps; }
  // Without it the last frame stays.
  bool loop() const { return mLoop; }
  void setLoop(bool loop) { mLoop = loop; }
  // The sprite takes the size of each picture.
  void setPixelSnap(bool snap) { mSnap = snap; }

  bool isPlaying() const { return mActive; }
  void Play() { mActive = true; }
  void Pause() { mActive = false; }
  void ResetToBeginning();
  // Advances by this frame's time, as each update does.
  void Preview();
  // The order of the frames' names.
  static int32_t StrCompAB(std::string_view a, std::string_view b);

  void onStarted() override { RebuildSpriteList(); }
  void onUpdate() override { Preview(); }
  static void describe(ClassOf<UISpriteAnimation>& c);

 private:
  void showFrame();

  int32_t mFPS = 30;
  std::string mPrefix;
  bool mLoop = true, mSnap = true, mActive = true;
  Ref<UISprite> mSprite;
  float mDelta = 0;  // time that no frame has used up yet
  std::vector<std::string> mSpriteNames;
};

}  // namespace client
