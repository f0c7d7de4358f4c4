/*
 * Fetches over libcurl with blocking calls: the calling thread drives the transfer itself, and
 * only while open() or read() waits in State::runUntil. Body bytes pass from State::write into the
 * buffer, and read() copies them out; when too many lie unread, the transfer pauses until read()
 * has emptied the buffer. read() and readAll() call open() themselves, while status(), length()
 * and header() need it done before. Only abort() may come from another thread, as the rest of the
 * state has no lock.
 */
#include "platform/io/http.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstring>
#include <mutex>
#include <optional>
#include <stop_token>

#include "platform/io/curl_transfer.h"
#include "platform/io/thread.h"
#include "platform/io/url.h"

namespace platform {
namespace {

constexpr size_t kMostBuffered = 256 * 1024;

// A libcurl multi handle holds the open connections, so they are lent out and come back: the next request to the same
// server saves the handshake. Never destroyed, since workers may end after the statics.
class Connections {
 public:
  static CURLM* take() {
    std::lock_guard lock(mutex());
    if (idle().empty()) return curl_multi_init();
    CURLM* multi = idle().back();
    idle().pop_back();
    return multi;
  }
  static void giveBack(CURLM* multi) {
    std::lock_guard lock(mutex());
    if (idle().size() < 16)
      idle().push_back(multi);
    else
      curl_multi_cleanup(multi);
  }

 private:
  static std::mutex& mutex() {
    static std::mutex* one = new std::mutex;
    return *one;
  }
  static std::vector<CURLM*>& idle() {
    static auto* one = new std::vector<CURLM*>;
    return *one;
  }
};

}  // namespace

struct HttpStream::State {
  explicit State(HttpRequest r)
      : request(std::move(r)), transfer(request, &State::write, this), multi(Connections::take()) {}
  // Detaches first, since a handle still attached would go along to the next borrower of multi.
  // The transfer itself is destroyed after this body.
  ~State() {
    if (opened) curl_multi_remove_handle(multi, transfer.handle());
    Connections::giveBack(multi);
  }

  // The unnamed size is always 1. On a pause libcurl keeps the data and delivers it again later.
  // The limit is tested before inserting, so with 262,143 unread bytes a whole further piece still
  // goes in.
  static size_t write(char* data, size_t, size_t size, void* pointer) {
    auto& self = *static_cast<State*>(pointer);
    if (self.buffer.size() - self.taken >= kMostBuffered) {
      self.paused = true;
      return CURL_WRITEFUNC_PAUSE;
    }
    self.buffer.insert(self.buffer.end(), data, data + size);
    return size;
  }

  // Drives the transfer until `ready`, its end, or an error.
  template <class Ready>
  void runUntil(Ready ready, int milliseconds, const char* what) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
    const std::stop_callback wake(stopToken(), [this] { curl_multi_wakeup(multi); });
    for (;;) {
      if (aborted || stopRequested()) throw Aborted("stopped: " + withoutQuery(request.url));
      int running = 0;
      curl_multi_perform(multi, &running);
      int left = 0;
      while (const CURLMsg* message = curl_multi_info_read(multi, &left))
        if (message->msg == CURLMSG_DONE) result = message->data.result;
      if (result || ready()) return;
      // Rounded up, so that 0.3 ms left polls for 1 ms instead of counting as expired.
      const auto rest = std::chrono::ceil<std::chrono::milliseconds>(end - std::chrono::steady_clock::now()).count();
      if (rest <= 0) throw TimedOut(what + (": " + withoutQuery(request.url)));
      curl_multi_poll(multi, nullptr, 0, int(std::min<int64_t>(rest, 60'000)), nullptr);
    }
  }

  const HttpRequest request;
  CurlTransfer transfer;
  CURLM* const multi;
  bool opened = false;
  std::optional<CURLcode> result;  // once the transfer has ended
  std::atomic<bool> aborted = false;
  Bytes buffer;  // arrived; the first `taken` bytes were read
  size_t taken = 0;
  bool paused = false;
  int64_t received = 0;
};

HttpStream::HttpStream(HttpRequest request) : state_(std::make_unique<State>(std::move(request))) {}
HttpStream::~HttpStream() = default;

void HttpStream::open() {
  State& s = *state_;
  if (s.opened) return;
  // Set before anything can throw: after an HttpError, read() goes on with the body of that answer
  // instead of attaching the handle again.
  s.opened = true;
  curl_multi_add_handle(s.multi, s.transfer.handle());
  s.runUntil([&] { return s.transfer.answered(); }, s.request.answerTimeout, "no answer in time");
  if (!s.transfer.answered()) {
    const std::string text =
        s.transfer.errorText(s.result.value_or(CURLE_GOT_NOTHING)) + ": " + withoutQuery(s.request.url);
    if (s.result == CURLE_OPERATION_TIMEDOUT) throw TimedOut(text);
    throw IoError(text);
  }
  if (status() >= 400) throw HttpError(s.transfer.statusLine() + ": " + withoutQuery(s.request.url), status());
}

int HttpStream::status() const { return state_->transfer.status(); }
int64_t HttpStream::length() const { return state_->transfer.length(); }
std::string HttpStream::header(const std::string& name) const { return state_->transfer.header(name); }
int64_t HttpStream::received() const { return state_->received; }

size_t HttpStream::read(void* to, size_t size) {
  open();
  State& s = *state_;
  if (s.taken == s.buffer.size()) {
    s.buffer.clear();
    s.taken = 0;
    if (s.paused && !s.result) {
      // Cleared before the call, because libcurl may deliver the kept data inside it and
      // State::write may pause again. That is also why the buffer is tested anew below.
      s.paused = false;
      curl_easy_pause(s.transfer.handle(), CURLPAUSE_CONT);
    }
    if (s.buffer.empty() && !s.result)
      s.runUntil([&] { return !s.buffer.empty(); }, s.request.readTimeout, "no more data in time");
    // Bytes that came before a failure are read first, and the error follows once they are used
    // up. A cut answer ends with 0 like a complete one; cut() tells the difference.
    if (s.buffer.empty() && *s.result != CURLE_OK && *s.result != CURLE_PARTIAL_FILE)
      throw IoError(s.transfer.errorText(*s.result) + ": " + withoutQuery(s.request.url));
  }
  const size_t n = std::min(size, s.buffer.size() - s.taken);
  if (n) std::memcpy(to, s.buffer.data() + s.taken, n);
  s.taken += n;
  s.received += int64_t(n);
  return n;
}

bool HttpStream::cut() const { return state_->result == CURLE_PARTIAL_FILE; }

Bytes HttpStream::readAll() {
  open();
  const int64_t most = mostBytes(state_->request);
  // An unknown length of -1 passes, so the loop counts too, before it inserts: with a limit of
  // 1,000 and 900 held, a piece of 200 throws.
  if (length() > most) throw IoError(tooLarge(state_->request.url));
  Bytes body, piece(64 * 1024);
  while (const size_t n = read(piece.data(), piece.size())) {
    if (int64_t(body.size() + n) > most) throw IoError(tooLarge(state_->request.url));
    body.insert(body.end(), piece.begin(), piece.begin() + ptrdiff_t(n));
  }
  if (cut()) throw IoError("the answer ended too early: " + withoutQuery(state_->request.url));
  return body;
}

void HttpStream::abort() {
  // The flag comes first, so the woken loop finds it. A wakeup while nobody polls isn't lost: it
  // ends the next poll at once.
  state_->aborted = true;
  curl_multi_wakeup(state_->multi);
}

Bytes httpFetch(HttpRequest request) { return HttpStream(std::move(request)).readAll(); }

}  // namespace platform
