#include "net/CorvaWebRequestDecorator.h"

#include "core/config/BuildConfig.h"
#include "platform/base/log.h"

namespace client {

std::shared_ptr<CorvaWebRequestDecorator> CorvaWebRequestDecorator::Get(const std::string& url, int32_t tryNumMax,
                                                                        int32_t timeout) {
  auto one = std::make_shared<CorvaWebRequestDecorator>();
  one->_url = url;
  one->_tryNumMax = tryNumMax;
  one->TimeOutWait = timeout;
  return one;
}

Routine CorvaWebRequestDecorator::SendWebRequest(std::shared_ptr<CorvaWebRequestDecorator> self,
                                                 OnFirstLoaderHandler handler) {
  for (int32_t tryNum = 0; !self->_isDispose;) {
    const auto request = self->_webRequest = std::make_shared<WebRequest>(self->_url);
    request->setTimeout(self->TimeOutWait);
    request->send();
    while (!request->done() && !self->_isDispose) co_await nextFrame();
    if (self->_isDispose) co_return;
    if (request->failed()) {
      logError("download error," + request->error() + " url = " + self->_url + " tryNum = " + std::to_string(tryNum));
      self->_url = BuildConfig::ReplaceNextResUrl(self->_url);
      if (++tryNum <= self->_tryNumMax) {
        co_await nextFrame();
        co_await nextFrame();
        continue;
      }
    }
    handler(*request);
    co_return;
  }
}

void CorvaWebRequestDecorator::Dispose() {
  _isDispose = true;
  _webRequest = nullptr;
}

}  // namespace client
