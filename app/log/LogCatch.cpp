#include "app/log/LogCatch.h"

#include <algorithm>
#include <random>

#include "app/phone/PhoneInterface.h"
#include "app/telemetry/ClickStreamMgr.h"
#include "app/util/HttpUtils.h"
#include "core/Classes.h"
#include "core/ShellHooks.h"
#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "core/streams/FileUtils.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "engine/lua/EventMgr.h"
#include "platform/app/input.h"
#include "platform/app/screen.h"
#include "platform/app/time.h"
#include "platform/base/bytes.h"
#include "platform/base/number.h"
#include "platform/base/random.h"
#include "platform/io/file.h"
#include "platform/startui/debug_gui.h"

namespace client {
namespace {

constexpr int32_t reportedErrors = 3;
constexpr int32_t presses = 3;
constexpr double gestureSeconds = 2;

void upload(const WebForm& form, const std::string& logName) {
  HttpUtils::Inst().Post(BuildConfig::uploadLogUrl, form,
                         [logName](WebRequest& request) { LogCatch::OnHttpBack(request, logName); });
}

}  // namespace

void LogData::Show(bool needstrack) const {
  gui::label(output);
  if (needstrack) gui::label(stack);
}

void LogCatch::onCreated() {
  Instance = this;
  randomID = toText(uint32_t(std::random_device()()));
  logged().add(bind<&LogCatch::HandlerLog>(this));
}
void LogCatch::onDestroyed() { logged().remove(bind<&LogCatch::HandlerLog>(this)); }

// --- Lines of the console

void LogCatch::HandlerLog(const std::string& logString, const std::string& stackTrace, LogKind type) {
  if (!logEnabled) return;
  isHandlerLogNow = true;
  if (type == LogKind::Info || type == LogKind::Warning) {
    if (++curFrameLogNumError > maxFrameLogNumError) {
      curFrameLogNumError = 0;
      Silence();
      CLog::InfoNoLog("输出太频繁，现屏蔽输出。按OK后看下报什么错，要重开游戏");
    }
  } else if (type != LogKind::Assertion) {
    HandleError(logString, stackTrace);
  }
  shellHooks().gameLog(logString, stackTrace, type);
  isHandlerLogNow = false;
}

void LogCatch::HandleError(const std::string& logString, const std::string& stackTrace) {
  const bool tooOften = IsRepeated(logString) && ++sameLogNum > maxSameLogNum;
  if (++curFrameLogNum > maxFrameLogNum || tooOften) {
    curFrameLogNum = 0;
    Silence();
    CLog::ErrorNoLog("错误输出太频繁，现屏蔽输出。按OK后看下报什么错，要重开游戏");
  }
  const std::string report = logString + " strackTrace:" + stackTrace;
  ClickStreamMgr::AppedClickStreamStr(report);
  if (++ErrorNum <= reportedErrors) shellHooks().reportError(report, ErrorNum);
}

// Remembers it when it is new.
bool LogCatch::IsRepeated(const std::string& logString) {
  if (std::ranges::find(lastLogStrings, logString) != lastLogStrings.end()) return true;
  sameLogNum = 0;
  if (lastLogStrings.size() != 3) lastLogStrings.resize(3);  // scripts may have changed it, and the place too
  lastLogStrings[uint32_t(_sameLogSetIdx) % 3] = logString;
  _sameLogSetIdx = int32_t((uint32_t(_sameLogSetIdx) + 1) % 3);
  return false;
}

void LogCatch::Silence() {
  logWarning("Too much was logged. Nothing more is shown until the next start");
  setLogEnabled(false);
  logEnabled = false;
}

// --- Each frame

void LogCatch::onUpdate() {
  if (++curFrameCheck > checkLogFrameCount) curFrameCheck = curFrameLogNum = curFrameLogNumError = 0;
  if (input::touchCount() == 0) touchPress = true;
  if (input::touchCount() < 4 || !touchPress || !IsUpLoad()) return;
  CsCallLuaMgr::OpenUpLoadLogView(CLog::GetLogFiles());
  CLog::logger().InitFileInfo();
}

bool LogCatch::IsUpLoad() {
  uint32_t corners = 0;
  for (int i = 0; i < input::touchCount(); ++i) {
    const Vec2 at = input::touch(i).position / Vec2(screenWidth(), screenHeight());
    const bool left = at.x < 0.2f, right = at.x > 0.8f, bottom = at.y < 0.2f, top = at.y > 0.8f;
    if ((left || right) && (bottom || top)) corners |= 1u << (right + 2 * top);
  }
  if (corners != 0b1111) return false;
  touchPress = false;
  if (touchNum == 0) {
    touchNum = 1;
    lastTouchTime = gameTime();
    return false;
  }
  const bool inTime = gameTime() - lastTouchTime < gestureSeconds;
  touchNum = inTime ? (touchNum + 1) % presses : 0;
  return inTime && touchNum == 0;
}

// --- Uploads

void LogCatch::SendLog(const std::string& logData) { RequestHttpLog(playerID.empty() ? randomID : playerID, logData); }

void LogCatch::RequestHttpLog(const std::string& gid, const std::string& data) {
  WebForm form;
  form.add("gid", gid);
  form.add("key2", data);
  upload(form, "SendLog");
}

void LogCatch::SendPlayerLog(const std::string& fullName) {
  const std::string file = fullName.substr(fullName.find_last_of("/\\") + 1);
  const std::string id = PhoneInterface::GetIMEI() + "_" + playerName + "_" + playerID + "_" +
                         file.substr(0, file.find('.')) + "_" + toText(randomInt(0, 10));
  logInfo("SendPlayerLog " + BuildConfig::uploadLogUrl + " " + fullName + " " + id);
  CLog::logger().InitFileInfo();  // a script may have closed the log
  WebForm form;
  form.add("gid", id);
  form.add("Log", readText(fullName));
  upload(form, fullName);
}

void LogCatch::OnHttpBack(const WebRequest& www, const std::string& logName) {
  if (www.failed()) {
    logError("SendPlayerLog failed " + www.url() + ": " + www.error());
  } else {
    logInfo("SendPlayerLog OK " + www.url());
    logInfo(www.text());
  }
  if (EventMgr* events = EventMgr::Inst()) events->RaiseEventString("SendPlayerLogEnd", logName);
}

bool LogCatch::AppendLogFile(const std::string& path, const std::string& fileName, ByteView array) {
  return FileUtils::AppendFile(path, fileName, array);
}

void LogCatch::describe(ClassOf<LogCatch>& c) {
  using L = LogCatch;
  c.name("CCore.Log.LogCatch").base<Component>();
  c.var("Instance", &L::Instance).var("isHandlerLogNow", &L::isHandlerLogNow).var("logEnabled", &L::logEnabled);
  c.msg("SetPlayerID", &L::SetPlayerID).msg("SetPlayerName", &L::SetPlayerName);
  c.msg("SendLog", &L::SendLog).msg("RequestHttpLog", &L::RequestHttpLog).msg("SendPlayerLog", &L::SendPlayerLog);
  c.msg("IsUpLoad", &L::IsUpLoad);
  c.open("checkLogFrameCount", &L::checkLogFrameCount);
  c.open("maxFrameLogNum", &L::maxFrameLogNum).open("maxFrameLogNumError", &L::maxFrameLogNumError);
  c.open("lastLogStrings", &L::lastLogStrings).open("_sameLogSetIdx", &L::_sameLogSetIdx);
  c.open("sameLogNum", &L::sameLogNum).open("maxSameLogNum", &L::maxSameLogNum);
  FOR_SCRIPTS(AppendLogFile);
}

}  // namespace client
