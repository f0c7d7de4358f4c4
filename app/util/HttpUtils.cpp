#include "app/util/HttpUtils.h"

#include <algorithm>

#include "app/phone/PhoneInterface.h"
#include "core/Classes.h"
#include "core/log/CLog.h"
#include "core/streams/FileUtils.h"
#include "platform/app/loop.h"
#include "platform/app/time.h"
#include "platform/assets/bundle.h"
#include "platform/base/image.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/gfx/texture/texture.h"
#include "platform/io/file.h"
#include "platform/io/http.h"
#include "platform/io/thread.h"
#include "platform/io/url.h"
#include "platform/media/audio_clip.h"
#include "platform/object/find.h"

namespace client {
namespace {

constexpr int downloadSeconds = 30;

// What all texts together have left when the program ends, in seconds; each wait takes its time from it.
double timeAtTheEnd = 3;
class LastMoment {
 public:
  ~LastMoment() { timeAtTheEnd -= seconds(); }
  double seconds() const { return realSeconds() - begin; }

 private:
  const double begin = realSeconds();
};

Routine waitFor(HttpUtils&, std::shared_ptr<WebRequest> request, HttpUtils::Finished finished) {
  request->send();
  co_await until(bind<&WebRequest::done>(request));
  finished(*request);
}

HttpRequest textPost(const std::string& url, Bytes body, std::string contentType) {
  return {.url = url,
          .method = "POST",
          .body = std::move(body),
          .contentType = std::move(contentType),
          .mostBytes = HttpUtils::kMostText};
}

std::string formType(const std::string& encoding) { return "application/x-www-form-urlencoded;charset=" + encoding; }

HttpRequest devicePost(const std::string& url, const std::string& data, int32_t seconds) {
  const std::string text = "IMEI:" + PhoneInterface::GetIMEI() + "\n" + data;
  HttpRequest request = textPost(url, ByteView(text).copy(), formType("UTF-8"));
  request.answerTimeout = request.readTimeout = seconds * 1000;
  return request;
}

}  // namespace

void HttpUtils::describe(ClassOf<HttpUtils>& c) {
  c.name("HttpUtils").base<Component>().open("Inst", &Inst);
  FOR_SCRIPTS(GetFileContentLength, CreateHttp);
  c.fn("PostWebRequest", +[](const std::string& url, const std::string& data) { return PostWebRequest(url, data); });
}

HttpUtils& HttpUtils::Inst() {
  static Ref<HttpUtils> _inst;
  if (!_inst) {
    SceneObject* const game = findActive("Game");
    if (!game) throw NullReference("web requests need the scene object Game");
    HttpUtils* const there = game->get<HttpUtils>();
    _inst = there ? there : &game->add<HttpUtils>();
  }
  return *_inst;
}

void HttpUtils::Run(std::shared_ptr<WebRequest> request, Finished finished) {
  start(waitFor(*this, std::move(request), std::move(finished)));
}

void HttpUtils::Get(const std::string& url, Delegate<void(WebRequest&, const Value& parm)> actionResult, Value parm) {
  const auto request = std::make_shared<WebRequest>(url);
  request->setMostBytes(kMostText);
  Run(request, [=](WebRequest& r) { actionResult(r, parm); });
}

void HttpUtils::Post(const std::string& serverURL, const WebForm& formData, Finished actionResult) {
  const auto request = std::make_shared<WebRequest>(serverURL, formData);
  request->setMostBytes(kMostText);
  Run(request, std::move(actionResult));
}

void HttpUtils::Put(const std::string& url, Bytes contentBytes, Delegate<void(bool)> actionResult,
                    const std::string& contentType) {
  HttpRequest request = textPost(url, std::move(contentBytes), contentType);
  request.method = "PUT";
  Run(std::make_shared<WebRequest>(std::move(request)), [=](WebRequest& r) { actionResult(!r.failed()); });
}

void HttpUtils::GetTextureStr(const std::string& url, Delegate<void(const std::string& url, Texture2D*)> actionResult,
                              const std::string& savePath) {
  SavePicture save;
  if (!savePath.empty()) save = [=](const Bytes& file, const Picture&) { FileUtils::CreateFile(savePath, "", file); };
  GetPicture(url, [=](Texture2D* texture) { actionResult(url, texture); }, save);
}

void HttpUtils::GetTexture(const std::string& url, Delegate<void(Texture2D*)> actionResult) {
  GetPicture(url, std::move(actionResult));
}

void HttpUtils::GetPicture(const std::string& url, Delegate<void(Texture2D*)> actionResult, SavePicture save,
                           int64_t mostPixels) {
  const auto request = std::make_shared<WebRequest>(url);
  request->setDecoder([save = std::move(save), mostPixels](const Bytes& file) -> std::any {
    int width = 0, height = 0;
    if (mostPixels > 0 && pictureSize(file, width, height) && int64_t(width) * height > mostPixels)
      throw BadData("a picture of " + toText(width) + " x " + toText(height) + " pixels is too large");
    Picture picture = decodePicture(file);
    save(file, picture);
    return picture;
  });
  Run(request, [=](WebRequest& r) {
    Picture* const picture = r.failed() ? nullptr : r.decoded<Picture>();
    actionResult(picture ? Texture2D::fromPicture(std::move(*picture), fileName(url)) : nullptr);
  });
}

void HttpUtils::GetAssetBundle(const std::string& url, Delegate<void(Bundle*)> actionResult) {
  Run(std::make_shared<WebRequest>(url), [=](WebRequest& r) {
    actionResult(r.failed() ? nullptr : Bundle::open(r.bytes(), Bundle::idOf(withoutQuery(url))));
  });
}

void HttpUtils::GetAudioClip(const std::string& url, Delegate<void(AudioClip*)> actionResult) {
  using Decoded = std::shared_ptr<const Sound>;
  const auto request = std::make_shared<WebRequest>(url);
  request->setDecoder([](const Bytes& file) -> std::any { return Sound::fromFile(file); });
  Run(request, [=](WebRequest& r) {
    if (!r.failed()) actionResult(create<AudioClip>(*r.decoded<Decoded>()));
  });
}

void HttpUtils::DownloadFile(const std::string& url, const std::string& downloadFilePathAndName, Finished actionResult,
                             bool isShowErr, int64_t mostBytes) {
  const std::string what =
      "DownloadFile url=" + withoutQuery(url) + "   downloadFilePathAndName = " + downloadFilePathAndName;
  CLog::InfoU(what);
  CLog::InfoU("IEnumerator" + what);
  const auto request = std::make_shared<WebRequest>(url);
  request->setTimeout(downloadSeconds);
  request->setMostBytes(mostBytes);
  request->setDecoder([downloadFilePathAndName](const Bytes& file) -> std::any {
    replaceFile(downloadFilePathAndName, file);
    return {};
  });
  Run(request, [=](WebRequest& r) {
    if (r.failed() && isShowErr) logError("_DownloadFile：" + withoutQuery(url) + "  \n Error:" + r.error());
    actionResult(r);
  });
}

void HttpUtils::PostWebRequestAsync(const std::string& postUrl, const std::string& paramData, std::string contentType,
                                    std::string encoding, std::string responseEncoding, Answered actionResult,
                                    Value callParam) {
  if (encoding.empty()) encoding = "utf-8";
  if (responseEncoding.empty()) responseEncoding = "utf-8";
  if (contentType.empty()) contentType = formType(encoding);
  const auto request =
      std::make_shared<WebRequest>(textPost(postUrl, toEncoding(paramData, encoding), std::move(contentType)));
  request->setDecoder(
      [responseEncoding](const Bytes& body) -> std::any { return fromEncoding(body, responseEncoding); });
  // Only sizes are logged: texts that are posted hold passwords and tokens.
  Run(request, [=](WebRequest& r) {
    if (r.failed()) {
      logInfo("PostWebRequestAsync Error " + r.error());
      actionResult("", "url:" + withoutQuery(postUrl) + " error:" + r.error(), callParam);
    } else if (actionResult) {
      logInfo("PostWebRequestAsync Data " + toText(int64_t(r.bytes().size())) + " bytes");
      actionResult(*r.decoded<std::string>(), "", callParam);
    }
  });
}

void HttpUtils::PostInBackground(const std::string& postUrl, const std::string& paramData, Delegate<void()> ended) {
  if (quitting()) {
    const LastMoment moment;
    if (timeAtTheEnd >= 1) PostWebRequest(postUrl, paramData, int32_t(timeAtTheEnd));
    return ended();
  }
  const auto request = std::make_shared<WebRequest>(devicePost(postUrl, paramData, downloadSeconds));
  request->setTimeout(downloadSeconds);
  Inst().posts.push_back(request);
  Inst().Run(request, [=](WebRequest& r) {
    std::erase_if(Inst().posts, [&](const auto& post) { return post.get() == &r; });
    if (r.failed()) CLog::Warn("PostWebRequest fail:" + withoutQuery(postUrl));
    ended();
  });
}

void HttpUtils::onQuit() {
  const LastMoment moment;
  const auto isDone = [](const auto& post) { return post->done(); };
  while (!std::ranges::all_of(posts, isDone) && moment.seconds() < timeAtTheEnd) {
    sleepFor(0.005);
    runMainQueue();
  }
}

std::string HttpUtils::PostWebRequest(const std::string& postUrl, const std::string& paramData, int32_t timeout) {
  try {
    return validUtf8(ByteView(httpFetch(devicePost(postUrl, paramData, timeout))).text());
  } catch (const IoError&) {
    CLog::Warn("PostWebRequest fail:" + withoutQuery(postUrl));
    return "";
  }
}

int64_t HttpUtils::GetFileContentLength(const std::string& url) {
  try {
    HttpRequest request = CreateHttp(url);
    request.answerTimeout = 1000;
    HttpStream answer(std::move(request));
    answer.open();
    return answer.length();
  } catch (const IoError& e) {
    logError(e.what());
    return 0;
  }
}

HttpRequest HttpUtils::CreateHttp(const std::string& resurl) {
  return {.url = resurl, .http10 = equalsIgnoringCase(resurl.substr(0, 5), "https")};
}

}  // namespace client
