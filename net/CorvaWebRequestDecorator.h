// CorvaWebRequestDecorator: a file from the content servers, which are asked one after the other until one answers.
// That one takes the place of BuildConfig::CdnUrl, so that a dead server isn't asked first for every file.
//
//   auto loader = CorvaWebRequestDecorator::Get(url, 3 * hosts, 10);
//   component.start(loader->SendWebRequest(loader, [](WebRequest& r) { if (r.failed()) showDialog(); else use(r); }));
//   bar.show(loader->downloadProgress());
#pragma once

#include <memory>
#include <string>

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/io/web_request.h"
#include "platform/object/routine.h"

namespace client {

using OnFirstLoaderHandler = Delegate<void(WebRequest&)>;

class CorvaWebRequestDecorator {
 public:
  // The first try and at most `tryNumMax` more; each may take `timeout` seconds and bring `mostBytes`, see HttpRequest.
  static std::shared_ptr<CorvaWebRequestDecorator> Get(const std::string& url, int32_t tryNumMax = 6,
                                                       int32_t timeout = 0, int64_t mostBytes = 0);

  // Ends with the handler, which is given the last request, good or not.
  static Routine SendWebRequest(std::shared_ptr<CorvaWebRequestDecorator> self, OnFirstLoaderHandler handler);

  // The try that is running or was the last; none before the first.
  WebRequest* request() const { return _webRequest.get(); }
  const std::string& url() const { return _url; }  // that it asks, wherever it is sent on from there
  bool IsDone() const { return !_webRequest || _webRequest->done(); }
  float downloadProgress() const { return _webRequest ? _webRequest->progress() : 0; }
  // Ends it without a word.
  void Dispose();

 private:
  std::string _url;
  std::shared_ptr<WebRequest> _webRequest;
  int32_t _tryNumMax = 0;
  int32_t TimeOutWait = 0;
  int64_t _mostBytes = 0;
  bool _isDispose = false;
};

}  // namespace client
