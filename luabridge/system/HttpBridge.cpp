#include "luabridge/system/HttpBridge.h"

#include "app/util/HttpUtils.h"
#include "engine/lua/CallBackManager.h"
#include "net/UnpackManager.h"
#include "platform/base/log.h"
#include "platform/io/file.h"

namespace client {
namespace {

void answer(int32_t callbackId, const std::string& text) { CallBackManager::CallStringDelegate(callbackId, text); }

// Calls `use` once the file is there.
void fetch(const std::string& url, const std::string& cachePath, int32_t callbackId, bool needAlert,
           const char* failure, const char* fault, std::function<void()> use, int64_t mostBytes = 0) {
  HttpUtils::Inst().DownloadFile(
      url, cachePath,
      [=](WebRequest& request) {
        if (request.failed()) return answer(callbackId, failure);
        try {
          use();
        } catch (const std::exception& e) {
          logException("the file " + cachePath, e);
          answer(callbackId, fault);
        }
      },
      needAlert, mostBytes);
}

void DownloadFile(const std::string& path, const std::string& cachePath, int32_t callbackId, bool needReplace,
                  bool needAlert) {
  if (!needReplace && fileExists(cachePath)) return answer(callbackId, "exist");
  if (path.empty()) return;
  fetch(path, cachePath, callbackId, needAlert, "networkerror", "unknow", [=] { answer(callbackId, "ok"); });
}

void DownloadStringFile(const std::string& path, const std::string& cachePath, int32_t callbackId, bool needReplace,
                        bool needAlert) {
  const auto use = [=] { answer(callbackId, readText(cachePath)); };
  if (!needReplace && fileExists(cachePath)) return use();
  fetch(path, cachePath, callbackId, needAlert, "ERROR", "ERROR", use, HttpUtils::kMostText);
}

void UnPackBytes(Bytes bs, bool IsLittleEndian, int32_t callbackId) {
  if (bs.empty()) return;
  const int32_t length = int32_t(bs.size());
  UnpackManager::read(KerrowStreamQuick(std::move(bs), length, IsLittleEndian, true), callbackId);
}

bool ReadByteFile(const std::string& cachePath, bool IsLittleEndian, int32_t callbackId) {
  if (!fileExists(cachePath)) return false;
  UnPackBytes(readFile(cachePath), IsLittleEndian, callbackId);
  return true;
}

// A file of server messages, which then reach the scripts like those of the connection.
void DownloadByteFile(const std::string& path, const std::string& cachePath, int32_t callbackId, bool needReplace,
                      bool needAlert, bool IsLittleEndian) {
  const auto use = [=] { return ReadByteFile(cachePath, IsLittleEndian, callbackId); };
  if ((needReplace || !use()) && !path.empty())
    fetch(path, cachePath, callbackId, needAlert, "networkerror", "unknow", use);
}

}  // namespace

void describe(LuaClass<HttpBridge>& c) {
  c.name("luaBridge.EngineBridge.HttpBridge");
  c.fn("DownloadFile", &DownloadFile).fn("DownloadStringFile", &DownloadStringFile);
  c.fn("DownloadByteFile", &DownloadByteFile).fn("UnPackBytes", &UnPackBytes);
  c.fn("ReadByteFile", &ReadByteFile);
  c.fn("SingletonUpdate", [](float fTime, float fDTime) { UnpackManager::Deliver(); });
}

}  // namespace client
