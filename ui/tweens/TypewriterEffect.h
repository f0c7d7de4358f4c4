// TypewriterEffect: reveals the text of its object's label character by character, whenever it is enabled.
//
//   label.setText(nextLine);         // while it types, it goes on with this one
//   typewriter.ResetToBeginning();   // a tap meanwhile: typewriter.Finish()
#pragma once

#include <string>
#include <vector>

#include "ui/base/EventDelegate.h"

namespace client {

class UILabel;
class UIScrollView;

class TypewriterEffect : public StreamDataBehaviour {
 public:
  int32_t charsPerSecond = 20;
  // Seconds: for a character to fade in; of pause after the end of a sentence, and of a line.
  float fadeInTime = 0, delayOnPeriod = 0, delayOnNewLine = 0;
  bool keepFullDimensions = false;  // what is still to come takes its room, unseen; needs the label's markup, as fading
  // Is told when the text has grown. One with a bar and its `contentPivot` at the bottom follows it.
  Ref<UIScrollView> scrollView;

  EventDelegateList onFinished;
  static inline TypewriterEffect* current = nullptr;  // whose callbacks run

  bool isActive() const { return mActive; }
  // Finishes, and begins anew with the label's text.
  void ResetToBeginning();
  // Shows all of it.
  void Finish();

  void onEnabled() override { mReset = mActive = true, mNextChar = 0; }
  void onUpdate() override;
  void onDisabled() override { Finish(); }
  static void describe(ClassOf<TypewriterEffect>& c);

 private:
  // Characters that came together and are not yet opaque.
  struct FadeEntry {
    size_t index, end;
    float alpha = 0;
  };
  void revealNext();
  float pauseAfter(size_t index) const;
  void show();
  void showAll();
  void write(const std::string& text);
  void tellFinished();

  Ref<UILabel> mLabel;
  std::string mText;          // the label's, which it has again at the end
  std::u16string mFullText;   // the same in lines, as they are revealed
  uint32_t mLastSet = 0;      // when it wrote into the label last; see TextWidget::timesSet
  size_t mCurrentOffset = 0;  // so much is revealed
  double mNextChar = 0;       // when more is; 0: at once
  bool mReset = false;        // the text is still to be taken from the label
  bool mActive = false;
  std::vector<FadeEntry> mFade;
};

}  // namespace client
