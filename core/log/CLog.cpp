#include "core/log/CLog.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <mutex>

#include "platform/app/paths.h"
#include "platform/app/wall_clock.h"
#include "platform/base/console.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/io/file.h"
#include "platform/io/web_request.h"

namespace client {
namespace {

constexpr int32_t lastNumber = 4;
std::atomic<bool> echoes = true;

// The console's errors come here.
void keep(std::string_view text, const std::string& stack) {
  CLog::logger().Log(CLog::T_ERROR, text);
  CLog::logger().Log(CLog::T_ERROR, stack);
}

// The stack from the first frame that isn't the log's own.
std::string callersStack() {
  constexpr std::string_view own = "client::CLog";
  const std::string stack = stackTrace();
  size_t begin = std::min(stack.find(own), stack.size());
  while (stack.compare(begin, own.size(), own) == 0) begin = stack.find('\n', begin) + 1;
  return begin < stack.size() ? stack.substr(begin) : stack;
}

}  // namespace

void CLogger::Prepare() {
  const LogAs own(LogOrigin::Journal);
  std::lock_guard hold(lockObj);
  if (std::exchange(prepared, true)) return;
  try {
    dirInfo = (CLogConfig::LOG_OUTPUT_PATH.empty() ? persistentFolder() : CLogConfig::LOG_OUTPUT_PATH) + "/CLOG";
    makeFolders(dirInfo);
    // What is said in the chat stands there, and older versions left it open to everybody.
    std::error_code refused;  // as on disks that know no rights
    std::filesystem::permissions(dirInfo, std::filesystem::perms::owner_all, refused);
    DeleteOldFiles();
    _initedFile = true;
    InitFileInfo();
  } catch (const std::exception& e) {
    logError(std::string("CLogger Create Error ") + e.what());
  }
}

void CLogger::DeleteOldFiles() const {
  const std::vector<std::string> files = GetLogFiles();
  for (size_t i = 0; i + size_t(CLogConfig::LOG_FILE_NUM_MAX) < files.size(); ++i) {
    try {
      deleteFile(files[i]);
    } catch (const IoError&) {  // the next start tries again
    }
  }
}

void CLogger::InitFileInfo(int32_t num) {
  const LogAs own(LogOrigin::Journal);
  std::lock_guard hold(lockObj);
  if (!_initedFile) return;
  fileInfo.clear();
  for (; num <= lastNumber; ++num) {
    const std::string path = dirInfo + "/" + logName + timeText("_yyyyMMdd_") + toText(num) + ".txt";
    try {
      appendFile(path, "\n[start_time]" + timeText("HH:mm:ss.fff"));
      fileInfo = path;
      logInfo("CLogger InitFile " + fileName(path));
      return;
    } catch (const std::exception& e) {
      logError(std::string("clog error：\n") + e.what());
    }
  }
}

void CLogger::Dispose() {
  std::lock_guard hold(lockObj);
  fileInfo.clear();
}

void CLogger::Log(std::string_view type, std::string_view str, bool traceStack) {
  const LogAs own(LogOrigin::Journal);
  const std::string stack = traceStack ? callersStack() : "";
  std::lock_guard hold(lockObj);
  if (fileInfo.empty()) return;
  std::string text(str);
  disarm(text);
  if (keepCopy) clientLog.append("\n").append(type).append("\n").append(text).append("\n").append(stack);
  std::string record = "\n";
  record.append(type).append(" [").append(timeText(longTime)).append("] ").append(text).append(stack);
  Write(record);
}

// A disk that stays full is reported once.
void CLogger::Write(const std::string& record) try {
  appendFile(fileInfo, record);
  failing = false;
  if (fileSize(fileInfo) > CLogConfig::LOG_FILE_CAPACTITY) SplitLogFile();
} catch (const std::exception& e) {
  if (!std::exchange(failing, true)) logError(std::string("[Error] CLoggger Error 1:") + e.what());
}

void CLogger::SplitLogFile() {
  const std::string aside = dirInfo + "/" + logName + timeText("_yyyyMMdd_HHmmss");
  std::string path = aside + ".txt";
  for (int n = 1; fileExists(path); ++n) path = aside + "_" + toText(n) + ".txt";
  moveFile(fileInfo, path, false);
  InitFileInfo();
}

std::vector<std::string> CLogger::GetLogFiles() const {
  if (!folderExists(dirInfo)) return {};
  std::vector<std::pair<FileTime, std::string>> files;
  for (const std::string& path : listFiles(dirInfo)) {
    try {
      files.emplace_back(birthTime(path), path);
    } catch (const IoError&) {  // another client that starts has deleted it
    }
  }
  std::sort(files.begin(), files.end());
  std::vector<std::string> paths;
  for (auto& [time, path] : files) paths.push_back(std::move(path));
  return paths;
}

std::string CLogger::ClientLog() const {
  std::lock_guard hold(lockObj);
  return clientLog;
}

void CLogger::setKeepCopy(bool keep) {
  std::lock_guard hold(lockObj);
  keepCopy = keep;
}

CLogger& CLog::logger() {
  // Never destroyed: threads may log until the very end.
  static CLogger& one = []() -> CLogger& {
    setJournal(&keep);
    return *new CLogger("clog");
  }();
  one.Prepare();
  return one;
}

void CLog::Info(const std::string& str) {
  logger().Log(T_INFO, str);
  if (echoes) logInfo(str);
}

void CLog::setEcho(bool echo) { echoes = echo; }

Routine CLog::UploadFiles(std::string url, std::string roleID, Delegate<void()> onUploadComplete,
                          Delegate<void()> onError) {
  for (const std::string& path : GetLogFiles()) {
    Bytes content;
    try {
      content = readFile(path);
    } catch (const IoError&) {  // put aside or deleted meanwhile
      continue;
    }
    const std::string name = roleID + "_" + fileName(path);
    WebForm form;
    form.add("file_name", name);
    form.addFile("file", std::move(content), name);
    const auto request = std::make_shared<WebRequest>(url, form);
    request->send();
    co_await until(bind<&WebRequest::done>(request));
    if (request->failed()) {
      logger().InitFileInfo();
      onError();
      co_return;
    }
  }
  logger().InitFileInfo();
  onUploadComplete();
}

}  // namespace client
