// HttpUtils: web requests of the app and its scripts, over platform/io. Callbacks run on the main thread in a later
// frame; any of them may be empty. A failed request tells them so: no texture, or request.failed().
//
//   HttpUtils::Inst().DownloadFile(url, path, [](WebRequest& r) { if (r.failed()) retry(); });
//   HttpUtils::CallLaterLock([] { showList(); });                                   // from any thread
//
// The component lives on the scene object "Game" for the whole run, and other parts start their routines on it.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/base/value.h"
#include "platform/io/main_queue.h"
#include "platform/io/web_request.h"
#include "platform/object/component.h"
#include "platform/object/routine.h"

namespace platform {
class AudioClip;
class Bundle;
class Texture2D;
struct Picture;
}  // namespace platform

namespace client {

class HttpUtils final : public Component {
 public:
  // Made at the first question. Main thread.
  static HttpUtils& Inst();

  // Runs it on the main thread in a later frame; once, if an equal one is waiting already. Any thread.
  static void CallLaterLock(Delegate<void()> action) { runOnMain(std::move(action)); }
  // Main thread.
  static void RemoveCallLaterLock(const Delegate<void()>& action) { removeFromMain(action); }

  // --- Requests that run beside the game

  using Finished = Delegate<void(WebRequest&)>;
  static constexpr int64_t kMostText = 16 << 20;  // bytes of an answer that is a text
  void Get(const std::string& url, Delegate<void(WebRequest&, const Value& parm)> actionResult, Value parm = {});
  void Post(const std::string& serverURL, const WebForm& formData, Finished actionResult);
  // Tells whether it was taken.
  void Put(const std::string& url, Bytes contentBytes, Delegate<void(bool)> actionResult,
           const std::string& contentType);

  // The picture's file is also kept at `savePath` unless that is empty.
  void GetTextureStr(const std::string& url, Delegate<void(const std::string& url, Texture2D*)> actionResult,
                     const std::string& savePath = "");
  void GetTexture(const std::string& url, Delegate<void(Texture2D*)> actionResult);
  // With a limit a picture that has more pixels fails before it takes memory, which is wise where players choose it.
  // `save` is called on a worker thread, before the result is told.
  using SavePicture = Delegate<void(const Bytes& file, const Picture&)>;
  void GetPicture(const std::string& url, Delegate<void(Texture2D*)> actionResult, SavePicture save = {},
                  int64_t mostPixels = 0);
  void GetAssetBundle(const std::string& url, Delegate<void(Bundle*)> actionResult);
  // Only told of a clip that came.
  void GetAudioClip(const std::string& url, Delegate<void(AudioClip*)> actionResult);

  // Writes the whole answer to the file, or leaves that as it was; a file that can't be written fails the request.
  // 30 seconds at most; for `mostBytes` see HttpRequest.
  void DownloadFile(const std::string& url, const std::string& downloadFilePathAndName, Finished actionResult,
                    bool isShowErr = true, int64_t mostBytes = 0);

  // Posts a text and gives back the answer as one; encodings are "utf-8" unless they are named.
  using Answered = Delegate<void(const std::string& data, const std::string& error, const Value& callParam)>;
  void PostWebRequestAsync(const std::string& postUrl, const std::string& paramData, std::string contentType = "",
                           std::string encoding = "", std::string responseEncoding = "", Answered actionResult = {},
                           Value callParam = {});

  // Posts a text as PostWebRequest does; `ended` comes whatever the outcome. What is on its way when the program ends
  // gets a few seconds, and what is posted after that is waited for.
  static void PostInBackground(const std::string& postUrl, const std::string& paramData, Delegate<void()> ended = {});

  // --- Requests that block their thread

  // Posts a text, with the device's id before it; "" when that fails, also when no answer comes within `timeout`
  // seconds. Main thread.
  static std::string PostWebRequest(const std::string& postUrl, const std::string& paramData, int32_t timeout = 30);
  // As the server announces it, -1 if it doesn't; 0 when that fails.
  static int64_t GetFileContentLength(const std::string& url);
  static HttpRequest CreateHttp(const std::string& resurl);

  void onQuit() override;
  static void describe(ClassOf<HttpUtils>& c);

 private:
  void Run(std::shared_ptr<WebRequest> request, Finished finished);

  std::vector<std::shared_ptr<WebRequest>> posts;  // in the background
};

}  // namespace client
