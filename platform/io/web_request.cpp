/*
 * Carries web requests of the main thread through one network thread, or through a worker when the
 * address means a local file, and hands the results back on the main thread. A request shares its
 * transfer object with whoever works on it, so it can be deleted while work goes on. The working
 * side fills one answer, an optional decoder processes the body on a worker, and a call queued for
 * the main thread moves the answer over and marks the request done. Deleting an unfinished request
 * clears its owner and sets a flag, so late results are dropped.
 */
#include "platform/io/web_request.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <map>
#include <mutex>
#include <optional>

#include "platform/base/crypto.h"
#include "platform/base/text.h"
#include "platform/io/curl_transfer.h"
#include "platform/io/file.h"
#include "platform/io/main_queue.h"
#include "platform/io/thread.h"
#include "platform/io/url.h"

namespace platform {

// Shared by a request, the thread that works on it and the main queue.
struct detail::WebTransfer : std::enable_shared_from_this<WebTransfer> {
  // An empty error means success. A reply with status 404 sets error but not networkError, and its
  // body stays readable; a transfer that breaks off sets both.
  struct Answer {
    int status = 0;
    bool networkError = false, timedOut = false;
    BadCertificate certificate = BadCertificate::None;
    std::string error;
    std::string finalUrl;
    Bytes body;
    std::any decoded;

    void failWith(const std::string& text) {
      networkError = true;
      error = text;
    }
  };

  // --- Fixed once it is sent
  HttpRequest request;
  int timeout = 0;
  std::function<std::any(const Bytes&)> decoder;
  int64_t mostBytes = 0;

  // --- The main thread's
  WebRequest* owner = nullptr;  // none once the request is deleted
  Delegate<void(WebRequest&)> whenDone;
  bool sent = false;
  bool done = false;
  Answer answer;

  // --- Anybody's
  std::atomic<bool> cancelled = false;
  std::atomic<int64_t> received = 0;
  std::atomic<int64_t> length = -1;

  // --- Theirs who work on it; the main thread takes `coming` when it is told of the end
  std::optional<CurlTransfer> curl;
  int silence = 0;  // milliseconds that may pass without a byte
  int64_t moved = 0;
  std::chrono::steady_clock::time_point lastMove;
  Answer coming;

  // For workers and the network's thread.
  static size_t write(char* data, size_t, size_t size, void* pointer);
  // No byte has moved for too long. The network's thread asks several times a second.
  bool isStuck();
  void loadFile(const std::string& path);
  void finish();

  // For the main thread.
  void deliver();
};

namespace {

using detail::WebTransfer;
constexpr int kLook = 200;  // milliseconds between two looks at what has moved

// The one thread that drives all transfers.
class Network {
 public:
  // Never destroyed: its thread may run until the very end.
  static Network& inst() {
    static Network* one = new Network;
    return *one;
  }

  void begin(std::shared_ptr<WebTransfer> transfer) { tell({std::move(transfer), true}); }
  void cancel(std::shared_ptr<WebTransfer> transfer) { tell({std::move(transfer), false}); }

 private:
  struct News {
    std::shared_ptr<WebTransfer> transfer;
    bool begins;
  };
  void tell(News news);
  void run();
  void begin(CURLM* multi, const std::shared_ptr<WebTransfer>& transfer);
  void end(CURLM* multi, CURL* handle, CURLcode result);

  std::mutex mutex_;
  std::vector<News> news_;
  Thread thread_;
  CURLM* multi_ = nullptr;                                 // to wake the thread
  std::map<CURL*, std::shared_ptr<WebTransfer>> running_;  // the thread's own
};

// Starts the thread when none is alive. While multi_ is still null it needs no waking, because it
// takes the news before it first waits. A cancel that comes this early can be dropped: the
// cancelled flag is already set, and begin() then lets the transfer go.
void Network::tell(News news) {
  std::lock_guard lock(mutex_);
  if (!multi_ && !news.begins) return;  // nothing runs
  news_.push_back(std::move(news));
  if (!thread_.alive()) thread_ = Thread("network", [this] { run(); });
  if (multi_) curl_multi_wakeup(multi_);
}

void Network::run() {
  CURLM* const multi = curl_multi_init();
  {
    std::lock_guard lock(mutex_);
    multi_ = multi;
  }
  {
    // The wait below can last a minute, so a stop request has to interrupt it. The inner scope
    // destroys this callback before multi is cleaned up, so it can't wake a freed handle.
    const std::stop_callback wake(stopToken(), [multi] { curl_multi_wakeup(multi); });
    while (!stopRequested()) {
      std::vector<News> news;
      {
        std::lock_guard lock(mutex_);
        news.swap(news_);
      }
      for (const auto& [transfer, begins] : news) {
        // curl is set just while the transfer is in running_, so a cancel that arrives after the
        // end, or for a local file, does nothing.
        if (begins)
          begin(multi, transfer);
        else if (transfer->curl)
          end(multi, transfer->curl->handle(), CURLE_ABORTED_BY_CALLBACK);
      }
      // Drops the references before the wait, which could otherwise keep ended transfers and their
      // bodies in memory for up to a minute.
      news.clear();
      int count = 0;
      curl_multi_perform(multi, &count);
      while (const CURLMsg* message = curl_multi_info_read(multi, &count))
        if (message->msg == CURLMSG_DONE) end(multi, message->easy_handle, message->data.result);
      // end() erases from running_, so the handles are collected before the first is ended.
      std::vector<CURL*> stuck;
      for (const auto& [handle, transfer] : running_)
        if (transfer->isStuck()) stuck.push_back(handle);
      for (CURL* handle : stuck) end(multi, handle, CURLE_OPERATION_TIMEDOUT);
      // With transfers running it returns after 200 ms at the latest, for isStuck(); without, only
      // news or a stop matter. A wakeup sent before the wait starts makes it return at once, so
      // news queued since the swap doesn't lie around.
      curl_multi_poll(multi, nullptr, 0, running_.empty() ? 60'000 : kLook, nullptr);
    }
  }
  while (!running_.empty()) end(multi, running_.begin()->first, CURLE_ABORTED_BY_CALLBACK);
  // Under the lock, so that tell() can't wake a multi handle that is already freed.
  std::lock_guard lock(mutex_);
  multi_ = nullptr;
  curl_multi_cleanup(multi);
}

void Network::begin(CURLM* multi, const std::shared_ptr<WebTransfer>& transfer) {
  if (transfer->cancelled) return;
  try {
    // The raw pointer for write() stays valid because running_ holds a reference until end(). If
    // this throws, curl stays empty and the failure is delivered like any other.
    transfer->curl.emplace(transfer->request, &WebTransfer::write, transfer.get());
  } catch (const std::exception& e) {
    transfer->coming.failWith(e.what());
    transfer->finish();
    return;
  }
  CURL* const handle = transfer->curl->handle();
  curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, long(transfer->timeout) * 1000);
  // Until the first piece of the body arrives, the wait for the answer counts; write() then
  // switches to readTimeout.
  transfer->silence = transfer->request.answerTimeout;
  transfer->lastMove = std::chrono::steady_clock::now();
  running_[handle] = transfer;
  curl_multi_add_handle(multi, handle);
}

void Network::end(CURLM* multi, CURL* handle, CURLcode result) {
  const std::shared_ptr<WebTransfer> transfer = std::move(running_.extract(handle).mapped());
  curl_multi_remove_handle(multi, handle);
  WebTransfer::Answer& answer = transfer->coming;
  answer.status = transfer->curl->status();
  answer.finalUrl = transfer->curl->finalUrl();
  // write() may have set a clearer error already, for a body that is too large; curl would only
  // report a failed write.
  if (result != CURLE_OK && answer.error.empty()) answer.failWith(transfer->curl->errorText(result));
  answer.timedOut = result == CURLE_OPERATION_TIMEDOUT;
  if (result == CURLE_PEER_FAILED_VERIFICATION) answer.certificate = transfer->curl->badCertificate();
  if (answer.error.empty() && answer.status >= 400) answer.error = transfer->curl->statusLine();
  transfer->curl.reset();
  transfer->finish();
}

// The file that an address means: "file://PATH" or a bare absolute path; "" for all others.
std::string localPath(const std::string& url) {
  if (url.starts_with('/')) return url;
  if (!url.starts_with("file://")) return "";
  // A path like /data/my%20list.txt?v=2 is first tried as written; if there is no such file, the
  // query is cut and the rest becomes /data/my list.txt.
  const std::string path = url.substr(7);
  if (fileExists(path)) return path;
  // Most callers put the path there as it is, but a proper URL escapes it, and it may have a query.
  return unescapeUrl(path.substr(0, path.find_first_of("?#")));
}

}  // namespace

bool WebTransfer::isStuck() {
  curl_off_t in = 0, out = 0;
  curl_easy_getinfo(curl->handle(), CURLINFO_SIZE_DOWNLOAD_T, &in);
  curl_easy_getinfo(curl->handle(), CURLINFO_SIZE_UPLOAD_T, &out);
  const auto now = std::chrono::steady_clock::now();
  // exchange returns the sum of the last look, so any change restarts the clock. With 5000 bytes
  // on two looks in a row lastMove stays as it is.
  if (std::exchange(moved, in + out) != in + out) lastMove = now;
  return now - lastMove >= std::chrono::milliseconds(silence);
}

size_t WebTransfer::write(char* data, size_t, size_t size, void* pointer) {
  auto& self = *static_cast<WebTransfer*>(pointer);
  if (self.cancelled) return 0;
  self.length = self.curl->length();
  self.silence = self.request.readTimeout;
  Bytes& body = self.coming.body;
  // Fails at the first piece if the announced length is over the limit, otherwise once the pieces
  // are: with a limit of 1000, 900 bytes held and 200 new ones make 1100. Returning 0 makes curl
  // stop the transfer.
  if (std::max(self.length.load(), int64_t(body.size() + size)) > self.mostBytes) {
    self.coming.failWith(tooLarge(self.request.url));
    return 0;
  }
  body.insert(body.end(), data, data + size);
  self.received += int64_t(size);
  return size;
}

void WebTransfer::loadFile(const std::string& path) {
  try {
    length = fileSize(path);
    if (length > mostBytes) throw IoError(tooLarge(path));
    coming.body = readFile(path);
    received = int64_t(coming.body.size());
  } catch (const std::exception& e) {
    coming.failWith(e.what());
  }
  coming.finalUrl = request.url;
  finish();
}

// The lambdas hold a reference, since the request may be deleted meanwhile. A failed transfer
// skips the decoder, whose own exception fails the request too.
void WebTransfer::finish() {
  if (cancelled) return;
  if (decoder && coming.error.empty()) {
    backgroundPool().run([self = shared_from_this()] {
      try {
        self->coming.decoded = self->decoder(self->coming.body);
      } catch (const std::exception& e) {
        self->coming.failWith(e.what());
      }
      runOnMain([self] { self->deliver(); });
    });
  } else {
    runOnMain([self = shared_from_this()] { self->deliver(); });
  }
}

void WebTransfer::deliver() {
  if (!owner) return;
  answer = std::move(coming);
  done = true;
  // The delegate is taken out first and done is already set, so it may delete the request: nothing
  // here is used after the call, and the queued lambda still holds the transfer.
  if (const auto call = std::exchange(whenDone, nullptr)) call(*owner);
}

WebRequest::WebRequest(std::string url) : WebRequest(HttpRequest{.url = std::move(url)}) {}

WebRequest::WebRequest(std::string url, const WebForm& form)
    : WebRequest(HttpRequest{.url = std::move(url), .method = "POST"}) {
  form.writeTo(transfer_->request);
}

WebRequest::WebRequest(HttpRequest request) : transfer_(std::make_shared<WebTransfer>()) {
  transfer_->request = std::move(request);
  transfer_->owner = this;
}

WebRequest::~WebRequest() {
  transfer_->owner = nullptr;
  transfer_->whenDone = nullptr;
  if (!transfer_->sent || transfer_->done) return;
  // The flag goes up before the news, since the thread may not have begun the transfer yet and
  // begin() looks at it.
  transfer_->cancelled = true;
  Network::inst().cancel(std::move(transfer_));
}

void WebRequest::setTimeout(int seconds) { transfer_->timeout = std::max(seconds, 0); }
void WebRequest::setMostBytes(int64_t most) { transfer_->request.mostBytes = most; }
void WebRequest::setDecoder(std::function<std::any(const Bytes&)> decoder) { transfer_->decoder = std::move(decoder); }

void WebRequest::send(Delegate<void(WebRequest&)> whenDone) {
  WebTransfer& t = *transfer_;
  // Throws before whenDone is replaced, so the first send goes on undisturbed.
  if (std::exchange(t.sent, true)) throw Error("the request is sent already: " + withoutQuery(url()));
  t.whenDone = std::move(whenDone);
  t.mostBytes = mostBytes(t.request);
  if (const std::string path = localPath(url()); !path.empty())
    backgroundPool().run([transfer = transfer_, path] { transfer->loadFile(path); });
  else
    Network::inst().begin(transfer_);
}

bool WebRequest::done() const { return transfer_->done; }
int64_t WebRequest::received() const { return transfer_->received; }

// 100 of 400 bytes give 0.25. A transfer that broke off keeps its share instead of jumping to 1,
// and an unknown length gives 0.
float WebRequest::progress() const {
  if (done() && !networkError()) return 1;
  const int64_t length = transfer_->length;
  return length > 0 ? std::min(float(double(received()) / double(length)), 1.0f) : 0;
}

// finalUrl is empty until delivery, and stays so if curl could not be set up.
const std::string& WebRequest::url() const {
  return transfer_->answer.finalUrl.empty() ? transfer_->request.url : transfer_->answer.finalUrl;
}

bool WebRequest::networkError() const { return transfer_->answer.networkError; }
BadCertificate WebRequest::badCertificate() const { return transfer_->answer.certificate; }
bool WebRequest::timedOut() const { return transfer_->answer.timedOut; }
const std::string& WebRequest::error() const { return transfer_->answer.error; }
int WebRequest::status() const { return transfer_->answer.status; }
const Bytes& WebRequest::bytes() const { return transfer_->answer.body; }
std::any& WebRequest::decodedAny() const { return transfer_->answer.decoded; }

std::string WebRequest::text() const { return std::string(withoutMark(ByteView(bytes()).text())); }

void WebForm::add(std::string name, std::string value) { parts_.push_back({std::move(name), ByteView(value).copy()}); }

void WebForm::addFile(std::string name, Bytes content, std::string fileName, std::string contentType) {
  parts_.push_back({std::move(name), std::move(content), std::move(fileName), std::move(contentType)});
  multipart_ = true;
}

// Replaces the body and content type but leaves the method to the caller.
void WebForm::writeTo(HttpRequest& request) const {
  std::string body;
  if (!multipart_) {
    request.contentType = "application/x-www-form-urlencoded";
    // The values "1 2" for a and "x&y" for b give a=1%202&b=x%26y, so a separator inside a value
    // can't be mistaken for a real one.
    for (const Part& part : parts_) {
      if (!body.empty()) body += '&';
      body += escapeUrl(part.name) + '=' + escapeUrl(ByteView(part.value).text());
    }
  } else {
    const std::string boundary = "----" + newGuid();
    request.contentType = "multipart/form-data; boundary=" + boundary;
    // What would end a quoted name is escaped, as browsers do.
    const auto quoted = [](std::string_view text) {
      return '"' + replaceAll(replaceAll(replaceAll(text, "\r", "%0D"), "\n", "%0A"), "\"", "%22") + '"';
    };
    // Each part is a line of two hyphens and the boundary, its headers, a blank line and the raw
    // value. The last boundary line ends with two more hyphens.
    for (const Part& part : parts_) {
      body += "--" + boundary + "\r\nContent-Disposition: form-data; name=" + quoted(part.name);
      if (!part.contentType.empty())
        body += "; filename=" + quoted(part.fileName) + "\r\nContent-Type: " + part.contentType;
      body.append("\r\n\r\n").append(ByteView(part.value).text()).append("\r\n");
    }
    body += "--" + boundary + "--\r\n";
  }
  request.body = ByteView(body).copy();
}

}  // namespace platform
