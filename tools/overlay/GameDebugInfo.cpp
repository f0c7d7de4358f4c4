/*
 * Shows a toolbar and, below it, the log or a panel of text. The static functions reach the
 * component through Init and choose the view; onGui then draws the toolbar, brings the text up to
 * date and draws the panel. All text views share mInfo with its line count and longest line, so a
 * new view replaces the text of the last. The report of displays is made anew at each onGui, the
 * performance figures every half second, and the scripts' text stays until something sets it.
 */
#include "tools/overlay/GameDebugInfo.h"

#include "core/Classes.h"
#include "core/config/GlobalConfig.h"
#include "core/log/CLog.h"
#include "objects/manager/DisplayReport.h"
#include "platform/app/screen.h"
#include "platform/app/time.h"
#include "platform/base/text.h"
#include "platform/object/find.h"
#include "platform/registry/registry.h"
#include "platform/startui/debug_gui.h"
#include "tools/overlay/DebugLogGUI.h"
#include "tools/overlay/PerformanceReport.h"

namespace client {

using enum eShowType;

constexpr float cFontSize = 16, cxPos = 20, cyPos = 30, cMinWidth = 30;
constexpr int32_t cMinLineCount = 5;
constexpr gui::Style kFontStyle{.size = cFontSize};

bool GameDebugInfo::Init() {
  if (Inst) return true;
  SceneObject* game = findByTag("Game");
  if (!game) {
    logError("Can not Find Game");
    return false;
  }
  Inst = &game->findOrAdd<GameDebugInfo>();
  return true;
}

void GameDebugInfo::ToggleShowPerformance() {
  if (Init()) Inst->setShowType(Inst->mShowType == ePerformance ? eNone : ePerformance);
}

void GameDebugInfo::ToggleShowDebugInfo(const std::string& info) {
  if (!Init()) return;
  Inst->setShowType(Inst->mShowType == eDebugInfo ? eNone : eDebugInfo);
  // Only when the view has just opened; the call that hides it leaves the text alone.
  if (Inst->mShowType == eDebugInfo) Inst->SetDebugShowInfo(info);
}

void GameDebugInfo::DebugPrintDisplayInfo() {
  if (Init()) Inst->setShowType(eDisplayInfo);
}

void GameDebugInfo::setShowType(eShowType type) {
  mShowType = type;
  // The report goes to the log once, when the view is chosen. onGui refreshes the text without
  // logging it.
  if (type != eDisplayInfo) return;
  SetDebugShowInfo(DebugPrintDisplay());
  CLog::Info(mInfo);
}

// --- The text

void GameDebugInfo::SetDebugShowInfo(const std::string& info) {
  // Split before Clear, because info may be mInfo itself, which Info() hands out by reference.
  const std::vector<std::string> lines = split(info, "\n");
  Clear();
  for (const std::string& line : lines) Add(line);
}

void GameDebugInfo::Add(const std::string& line) {
  // Asks the count and not whether the text is empty, so that an empty first line keeps its place.
  if (mLineCount++ > 0) mInfo += '\n';
  mInfo += line;
  mMaxLineCharCount = std::max(mMaxLineCharCount, int32_t(utf16Length(line)));
}

void GameDebugInfo::Clear() {
  mInfo.clear();
  mLineCount = mMaxLineCharCount = 0;
}

void GameDebugInfo::UpdateGameDevelopeInfo() {
  for (const std::string& line : DevelopmentReport()) Add(line);
}

constexpr double kRefreshSeconds = 0.5;

void GameDebugInfo::onStarted() { mNextRefresh = secondsSinceStart() + kRefreshSeconds; }

void GameDebugInfo::refreshPerformance() {
  if (secondsSinceStart() < mNextRefresh) return;
  mNextRefresh = secondsSinceStart() + kRefreshSeconds;
  Clear();
  for (const std::string& line : PerformanceReport()) Add(line);
}

// --- Drawing

Rect GameDebugInfo::PanelRect() const {
  if (mShowType != ePerformance) return {cxPos, cyPos, float(screenWidth()), float(screenHeight())};
  // Takes half the font size as the width of a character: 40 characters need 40 * 16 * 0.5 = 320
  // pixels.
  return {cxPos, cyPos, std::max(float(mMaxLineCharCount) * cFontSize * 0.5f, cMinWidth),
          gui::lineHeight(kFontStyle) * float(std::max(mLineCount, cMinLineCount))};
}

bool GameDebugInfo::drawToolbar() {
  // The first five buttons stand in the order of eShowType, so their index is the view; the two
  // extra ones follow. A new view needs its label before the fold button and a higher kFold.
  enum { kFold = 5, kClose };
  const std::string barStrs[] = {"None", "Pre", "Display", "DebugInfo", "Log", isHideUI ? ">>" : "<<", "X"};
  gui::beginRow();
  gui::space(30);
  const int chosen = gui::toolbar(mShowType, barStrs, 30, 200);
  gui::endRow();
  if (chosen == kFold) {
    isHideUI = !isHideUI;
    return false;  // the panel follows a frame later
  }
  if (chosen != mShowType) {
    // With eNone the toolbar goes too, as onGui returns before drawing it, until a view is set
    // from elsewhere.
    setShowType(chosen == kClose ? eNone : eShowType(chosen));
    if (mShowType == eLogGUI) DebugLogGUI::EnableLog = true;
  }
  return !isHideUI && mShowType != eNone;
}

void GameDebugInfo::drawPanel() const {
  const Rect at = PanelRect();
  gui::setTint({0.9f, 0.9f, 0.9f, 1});
  gui::box(at);
  // Back to white, or the text would be tinted like the box.
  gui::setTint(Color::white());
  Rect line{at.x, at.y, 0, gui::lineHeight(kFontStyle)};
  for (const std::string_view text : splitViews(mInfo, "\n")) {
    gui::label(line, text, kFontStyle);
    line.y += line.height;
  }
}

static void drawLog() {
  gui::beginRow();
  gui::space(20);
  gui::beginColumn();
  gui::space(10);
  DebugLogGUI::Draw();
  gui::endColumn();
  gui::endRow();
}

void GameDebugInfo::onGui() {
  // drawToolbar comes last since it draws and may change the view, which the lines below then read
  // afresh.
  if (!GlobalConfig::s_EngineInited || mShowType == eNone || !drawToolbar()) return;
  if (mShowType == eLogGUI) return drawLog();
  if (mShowType == eDisplayInfo) SetDebugShowInfo(DebugPrintDisplay());
  if (mShowType == ePerformance) refreshPerformance();
  drawPanel();
}

void GameDebugInfo::describe(ClassOf<GameDebugInfo>& c) {
  c.name("GameDebugInfo").base<Component>();
  c.open("ShowType", &GameDebugInfo::ShowType, &GameDebugInfo::setShowType);
  FOR_SCRIPTS(Inst, Init, ToggleShowPerformance, ToggleShowDebugInfo, DebugPrintDisplayInfo, SetDebugShowInfo, Add,
              Clear, UpdateGameDevelopeInfo);
}

}  // namespace client
