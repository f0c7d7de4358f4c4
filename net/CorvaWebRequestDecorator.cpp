/*
 * Downloads one address and, after a failure, tries again at the next one that BuildConfig names.
 * SendWebRequest is a routine that looks at its request once a frame and ends by calling the
 * handler, unless Dispose came first. A success at another server makes that server the first
 * choice for later downloads.
 */
#include "net/CorvaWebRequestDecorator.h"

#include "core/config/BuildConfig.h"
#include "platform/base/log.h"

namespace client {

std::shared_ptr<CorvaWebRequestDecorator> CorvaWebRequestDecorator::Get(const std::string& url, int32_t tryNumMax,
                                                                        int32_t timeout, int64_t mostBytes) {
  auto one = std::make_shared<CorvaWebRequestDecorator>();
  one->_url = url;
  one->_tryNumMax = tryNumMax;
  one->TimeOutWait = timeout;
  one->_mostBytes = mostBytes;
  return one;
}

// `used` has answered for what was first asked from `wanted`. Never from https to plain http.
static void beginWith(const std::string& used, const std::string& wanted) {
  std::string& server = BuildConfig::CdnUrl;
  // The slash keeps a server whose name merely begins another's from matching.
  if (used == wanted || server.empty() || !wanted.starts_with(server + "/")) return;
  if (wanted.starts_with("https:") && !used.starts_with("https:")) return;
  const std::string path = wanted.substr(server.size());
  // With server A, wanted A/f.bin and used B/f.bin, the path is /f.bin and the server becomes B.
  if (used.ends_with(path)) server = used.substr(0, used.size() - path.size());
}

Routine CorvaWebRequestDecorator::SendWebRequest(std::shared_ptr<CorvaWebRequestDecorator> self,
                                                 OnFirstLoaderHandler handler) {
  const std::string wanted = self->_url;
  for (int32_t tryNum = 0; !self->_isDispose;) {
    // The local pointer keeps the request alive when Dispose clears the member during the wait.
    const auto request = self->_webRequest = std::make_shared<WebRequest>(self->_url);
    request->setTimeout(self->TimeOutWait);
    request->setMostBytes(self->_mostBytes);
    request->send();
    while (!request->done() && !self->_isDispose) co_await nextFrame();
    if (self->_isDispose) co_return;
    if (request->failed()) {
      logError("download error," + request->error() + " url = " + self->_url + " tryNum = " + std::to_string(tryNum));
      self->_url = BuildConfig::ReplaceNextResUrl(self->_url);
      // With _tryNumMax 2, up to three requests are sent: tryNum becomes 1, then 2, and at 3 the
      // loop isn't continued.
      if (++tryNum <= self->_tryNumMax) {
        co_await nextFrame();
        co_await nextFrame();
        continue;
      }
    } else {
      beginWith(self->_url, wanted);
    }
    // Reached after the last failure too, so the handler has to ask whether the request failed.
    handler(*request);
    co_return;
  }
}

void CorvaWebRequestDecorator::Dispose() {
  _isDispose = true;
  _webRequest = nullptr;
}

}  // namespace client
