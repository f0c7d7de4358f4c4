// HTTP for worker threads: calls block, and the answer is read piece by piece. On the main thread take a WebRequest
// (web_request.h).
//
//   HttpStream answer({.url = address, .rangeBegin = 3000});
//   answer.open();                                                     // waits for the headers
//   if (answer.status() != 206) ...                                    // the server sends the whole file instead
//   while (size_t n = answer.read(buffer, sizeof buffer)) file.write({buffer, n});
//   if (answer.cut()) ...                                              // the server stopped before the end
//
// Settings that both clients follow (platform/app/settings.h); certificates are checked whatever stands there:
//   caFile    PEM file with the certificates to trust in place of the system's
//   connect   "host:port > host2:port2, ...": who wants the first is connected to the second, because addresses are
//             always built with port 80 or 443
//   maxBody   answers that are kept in memory fail beyond this many bytes; 512 MiB
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/error.h"

namespace platform {

struct HttpRequest {
  std::string url;  // http or https; what an address may not hold, like blanks, is escaped
  std::string method = "GET";
  std::vector<std::pair<std::string, std::string>> headers = {};
  Bytes body = {};
  std::string contentType = {};
  int64_t rangeBegin = -1;     // the first byte that is wanted; -1: the whole file
  int answerTimeout = 30'000;  // milliseconds until the headers are there; connecting takes 5 s of them at most
  int readTimeout = 30'000;    // milliseconds without a byte
  int64_t mostBytes = 0;       // an answer that is kept in memory fails beyond these; 0: beyond the setting maxBody
  bool http10 = false;
  bool systemProxy = false;  // the one that the environment names, if any
};

// The server answered with a status of 400 or above.
struct HttpError : IoError {
  HttpError(const std::string& what, int status) : IoError(what), status(status) {}
  int status;
};
struct TimedOut : IoError {
  using IoError::IoError;
};
// Somebody called abort(), or the thread is told to stop.
struct Aborted : IoError {
  using IoError::IoError;
};

// Everything that fails throws IoError, mostly one of the above.
class HttpStream {
 public:
  explicit HttpStream(HttpRequest request);
  ~HttpStream();

  // Sends the request and returns with the headers. Redirects are followed, but never from https to http.
  void open();
  int status() const;
  int64_t length() const;  // of this answer's body as announced; -1 when the server doesn't say
  std::string header(const std::string& name) const;  // "" when there is none

  // Waits for some bytes, at most `size`; 0 at the end.
  size_t read(void* to, size_t size);
  int64_t received() const;  // bytes that were read
  bool cut() const;          // the connection ended before all announced bytes were there
  // All that is left; a cut answer throws, and so does one that is too large for the memory.
  Bytes readAll();

  // Any thread: whoever waits in open() or read() gets Aborted.
  void abort();

 private:
  struct State;
  std::unique_ptr<State> state_;
};

// Sends, reads all and returns the body.
Bytes httpFetch(HttpRequest request);

}  // namespace platform
