// GameDebugInfo: the developers' overlay in the running game: a toolbar, and below it figures of performance, a report
// of all displays, a text of the scripts, or the log. Scripts switch it through the engine facade:
//
//   EngineBridgeManager.ToggleShowPerformance()
//
// It joins the object that is tagged "Game" when it is first asked for, and stays. Main thread only.
#pragma once

#include <string>

#include "core/Enum.h"
#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/component.h"

namespace client {

CLIENT_ENUM(eShowType, eNone, ePerformance, eDisplayInfo, eDebugInfo, eLogGUI);

class GameDebugInfo final : public Component {
 public:
  // Finds or adds it; false, and an error, when there is no such object.
  static bool Init();
  static inline Ref<GameDebugInfo> Inst;

  // Each shows its view, or hides the overlay when that is shown.
  static void ToggleShowPerformance();
  static void ToggleShowDebugInfo(const std::string& info);
  // Shows the report of the displays and writes it to the log file.
  static void DebugPrintDisplayInfo();

  eShowType ShowType() const { return mShowType; }
  void setShowType(eShowType type);

  // --- The text of the panel

  const std::string& Info() const { return mInfo; }
  void SetDebugShowInfo(const std::string& info);
  void Add(const std::string& line);
  void Clear();
  // Adds how many bones and particles there are.
  void UpdateGameDevelopeInfo();
  // Pixels from the top left: as large as the figures of performance need it, for other views as the screen.
  Rect PanelRect() const;

  void onStarted() override;
  void onGui() override;
  static void describe(ClassOf<GameDebugInfo>& c);

 private:
  bool drawToolbar();  // whether a view is to be drawn below it
  void drawPanel() const;
  void refreshPerformance();

  eShowType mShowType = eShowType::eNone;
  bool isHideUI = false;  // folded
  std::string mInfo;
  int32_t mLineCount = 0, mMaxLineCharCount = 0;
  double mNextRefresh = 0;
};

}  // namespace client
