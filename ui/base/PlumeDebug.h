// PlumeDebug: a few lines for developers over the picture: the latest that were logged here, and the state of the
// input.
//
//   PlumeDebug::Log("pressed", finger, widget.name());
#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "core/LDebug.h"
#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class PlumeDebug : public StreamDataBehaviour {
 public:
  // Shows what is hovered, selected and pressed.
  static bool debugRaycast();
  static void setDebugRaycast(bool on);

  // One line; the last 21 are shown.
  static void LogString(std::string text);
  // A line for each line of the text.
  static void Log(std::string_view text);
  // One line of all parts, with commas between them.
  template <class... More>
  static void Log(const LogPart& first, const LogPart& second, const More&... more) {
    LogString(((first.text() + ", " + second.text()) + ... + (", " + LogPart(more).text())));
  }
  static void Clear();
  static const std::deque<std::string>& lines();
  // A red rectangle, for this frame.
  static void DrawBounds(const Bounds& b);

  // Makes the one component that draws all this.
  static void CreateInstance();
  void onGui() override;
  static void describe(ClassOf<PlumeDebug>& c);
};

}  // namespace client
