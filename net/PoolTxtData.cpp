/*
 * Keeps the text of the message layout and its version, in memory and in two files, and puts the
 * parsed layout into PoolMessageManage::jsonData. InitData only loads the text; UpdateMessage then
 * decides whether that text or the server's is parsed. Doubt sets a flag that makes the next
 * UpdateMessage take the server's content even for an equal version.
 */
#include "net/PoolTxtData.h"

#include "core/ShellHooks.h"
#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "net/PoolMessageManage.h"
#include "platform/base/log.h"
#include "platform/io/file.h"

namespace client {
namespace {

std::string path(const std::string& name) { return BuildConfig::GetWritePath() + "/" + name; }

std::string load(const std::string& name) { return fileExists(path(name)) ? readText(path(name)) : ""; }

// The start-up's dialog, or once its screen is gone the scripts'.
void alert(const std::string& text) {
  if (!shellHooks().startAlert(text)) CsCallLuaMgr::LuaGlobalAlertMessage(text);
}

}  // namespace

PoolTxtData& PoolTxtData::Inst() {
  static PoolTxtData one;
  return one;
}

void PoolTxtData::InitData() {
  BuildConfig::messageVersion = load(BuildConfig::MESSAGE_VER);
  SetMessageTxt(load(BuildConfig::MESSAGE_DATA));
}

void PoolTxtData::SetMessageTxt(const std::string& str) {
  textStr = str;
  inForce = false;
}

void PoolTxtData::UpdateMessage(const std::string& version, const std::string& content) {
  logInfo("CurProtoVersion：" + BuildConfig::messageVersion + " ServerProtoVersion：" + version);
  CLog::Info("当前协议版本号：" + BuildConfig::messageVersion + " 服务器版本号：" + version);
  // With an equal version the loaded text is parsed at the first call, and later calls stop at
  // inForce. If it can't be parsed, DataFunc gives false and the server's content is taken below.
  if (version == BuildConfig::messageVersion && !isWrong && (inForce || DataFunc())) return;
  BuildConfig::messageVersion = version;
  textStr = content;
  if (DataFunc()) UpdateLocalMessageVersion(version, content);
}

bool PoolTxtData::DataFunc() {
  std::shared_ptr<const PoolFirstTypeCC> schema;
  try {
    schema = std::make_shared<PoolFirstTypeCC>(textStr);
  } catch (const std::exception& e) {
    logError("服务器协议json数据：" + textStr.substr(0, 1000) + "\n" + e.what());
  }
  const std::lock_guard hold(SocketUtils::poolLock);
  // A text that can't be parsed puts null here, so the former layout goes out of force as well.
  PoolMessageManage::jsonData = schema;
  isWrong = false;
  return inForce = schema != nullptr;
}

void PoolTxtData::Doubt() {
  // exchange gives the former value, so of several doubts only the first deletes the file, until
  // DataFunc clears the flag.
  if (!isWrong.exchange(true)) deleteFile(path(BuildConfig::MESSAGE_VER));
}

void PoolTxtData::UpdateLocalMessageVersion(const std::string& version, const std::string& text) {
  std::string errorCode = "MessageError";
  try {
    // Whenever this is cut off, the stored version is missing rather than beside another version's layout.
    deleteFile(path(BuildConfig::MESSAGE_VER));
    replaceFile(path(BuildConfig::MESSAGE_DATA), text);
    // The layout is stored by now, so a failure from here on concerns the version's file, and the
    // alert shows which step it was.
    errorCode = "VerError";
    replaceFile(path(BuildConfig::MESSAGE_VER), version);
  } catch (const IoError& e) {
    logError(e.what());
    alert("缓存文件到本地失败，请检查空间或权限是否足够。errorCode：" + errorCode);
  }
}

}  // namespace client
