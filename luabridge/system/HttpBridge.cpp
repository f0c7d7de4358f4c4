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

}  // namespace

void HttpBridge::DownloadFile(const std::string& path, const std::string& cachePath, int32_t callbackId,
                              bool needReplace, bool needAlert) {
  if (!needReplace && fileExists(cachePath)) return answer(callbackId, "exist");
  if (path.empty()) return;
  fetch(path, cachePath, callbackId, needAlert, "networkerror", "unknow", [=] { answer(callbackId, "ok"); });
}

void HttpBridge::DownloadStringFile(const std::string& path, const std::string& cachePath, int32_t callbackId,
                                    bool needReplace, bool needAlert) {
  const auto use = [=] { answer(callbackId, readText(cachePath)); };
  if (!needReplace && fileExists(cachePath)) return use();
  fetch(path, cachePath, callbackId, needAlert, "ERROR", "ERROR", use, HttpUtils::kMostText);
}

void HttpBridge::DownloadByteFile(const std::string& path, const std::string& cachePath, int32_t callbackId,
                                  bool needReplace, bool needAlert, bool IsLittleEndian) {
  const auto use = [=] { UnPackBytes(readFile(cachePath), IsLittleEndian, callbackId); };
  if (!needReplace && fileExists(cachePath)) return use();
  if (path.empty()) return;
  fetch(path, cachePath, callbackId, needAlert, "networkerror", "unknow", use);
}

void HttpBridge::UnPackBytes(Bytes bs, bool IsLittleEndian, int32_t callbackId) {
  if (bs.empty()) return;
  const int32_t length = int32_t(bs.size());
  UnpackManager::read(KerrowStreamQuick(std::move(bs), length, IsLittleEndian, true), callbackId);
}

bool HttpBridge::ReadByteFile(const std::string& cachePath, bool IsLittleEndian, int32_t callbackId) {
  if (!fileExists(cachePath)) return false;
  UnPackBytes(readFile(cachePath), IsLittleEndian, callbackId);
  return true;
}

void describe(LuaClass<HttpBridge>& c) {
  c.name("luaBridge.EngineBridge.HttpBridge");
  c.fn("DownloadFile", &HttpBridge::DownloadFile).fn("DownloadStringFile", &HttpBridge::DownloadStringFile);
  c.fn("DownloadByteFile", &HttpBridge::DownloadByteFile).fn("UnPackBytes", &HttpBridge::UnPackBytes);
  c.fn("ReadByteFile", &HttpBridge::ReadByteFile);
  c.fn("SingletonUpdate", [](float fTime, float fDTime) { UnpackManager::Deliver(); });
}

}  // namespace client
