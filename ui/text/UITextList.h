// UITextList: makes a label a log or a chat pane. Paragraphs are added at the end, and the lines that fit are shown;
// dragging and the mouse wheel scroll them. Lists whose objects have the same name share their paragraphs, which
// outlive them.
//
//   list.Add("[FFD802]Lin[-]: hello");
#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/base/UIEnum.h"
#include "ui/text/printer/TextSettings.h"

namespace client {

class UILabel;
class UIProgressBar;

class UITextList : public StreamDataBehaviour {
 public:
  Ref<UILabel> textLabel;                            // when none is set, the first below its object
  Ref<UIProgressBar> scrollBar;                      // may be none
  eUITextListStyle style = eUITextListStyle::eText;  // a chat grows from the bottom and starts at its end
  int32_t paragraphHistory = 100;                    // older ones are dropped

  // Oldest first.
  std::deque<std::string>& paragraphs();
  void Add(const std::string& text);
  void Clear();

  // It has a label with a font.
  bool isValid() const;
  // From 0 at the top to 1.
  float scrollValue() const { return mScroll; }
  void setScrollValue(float value);
  float lineHeight() const;
  // How many lines there is no room for.
  int32_t scrollHeight() const;

  void OnScroll(float delta) { scrollByLines(-delta * lineHeight()); }
  void OnDrag(Vec2 delta);

  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<UITextList>& c);

 private:
  struct History {
    std::deque<std::string> paragraphs;
    uint64_t changes = 0, dropped = 0;  // paragraphs that were, of the oldest
  };
  History& history();
  int32_t visibleLines() const;
  void scrollByLines(float lines);
  void OnScrollBar(int32_t useID);
  bool isOutdated();
  TextSettings wrapping() const;
  void Rebuild();
  std::optional<float> placeInNewLines() const;
  void UpdateVisibleText();

  History* mHistory = nullptr;
  float mScroll = 0;
  // Of all paragraphs, as they were wrapped for these settings, this height and state of the history.
  std::vector<std::string> lines_;
  std::vector<size_t> paragraphEnds_;  // in the lines
  TextSettings lastWrapping_;
  int32_t mLastHeight = 0;
  uint64_t lastChange_ = 0, lastDropped_ = 0;
};

}  // namespace client
