// Web requests of the main thread. They run beside the game; poll done(), wait for it in a routine, or be called.
//
//   auto request = std::make_shared<WebRequest>("https://content.example/list.txt");
//   request->send([](WebRequest& r) { if (r.failed()) logWarning(r.error()); else show(r.text()); });
//   co_await until(bind<&WebRequest::done>(request));
#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/delegate.h"
#include "platform/io/http.h"

namespace platform {

namespace detail {
struct WebTransfer;
}

// Fields and files of a POST, sent in the order in which they were added.
class WebForm {
 public:
  void add(std::string name, std::string value);
  void addFile(std::string name, Bytes content, std::string fileName,
               std::string contentType = "application/octet-stream");
  // The request's body and content type: URL-encoded, or multipart with files.
  void writeTo(HttpRequest& request) const;

 private:
  struct Part {
    std::string name;
    Bytes value;
    std::string fileName;
    std::string contentType;
  };
  std::vector<Part> parts_;
  bool multipart_ = false;
};

// What was wrong with a server's certificate: it isn't valid at this device's time, or for other reasons.
enum class BadCertificate { None, Time, Other };

// Main thread only. Deleting it ends the transfer; nobody is called then.
class WebRequest {
 public:
  // Besides http and https an address may be file://PATH or a bare absolute path.
  explicit WebRequest(std::string url);
  WebRequest(std::string url, const WebForm& form);
  explicit WebRequest(HttpRequest request);
  WebRequest(const WebRequest&) = delete;
  ~WebRequest();

  // For the whole transfer; 0 = none. It ends in any case after the request's readTimeout without a byte.
  void setTimeout(int seconds);
  void setMostBytes(int64_t most);  // see HttpRequest
  // Makes something of the body on a worker before the request is done; it may throw, which fails the request. It must
  // not hold engine objects.
  void setDecoder(std::function<std::any(const Bytes&)> decoder);

  // Never calls or finishes anything before the next frame.
  void send(Delegate<void(WebRequest&)> whenDone = nullptr);

  bool done() const;
  float progress() const;          // 0 to 1
  int64_t received() const;        // bytes so far
  const std::string& url() const;  // as given; the final one after redirects once it is done

  // What follows is set once it is done.
  bool failed() const { return !error().empty(); }
  bool networkError() const;              // no whole answer came
  bool timedOut() const;                  // because the server fell silent
  BadCertificate badCertificate() const;  // because of it
  const std::string& error() const;       // empty when all went well
  int status() const;                     // 0 without an answer, and for files
  const Bytes& bytes() const;             // also those of an error's page
  std::string text() const;
  template <class T>
  T* decoded() const {
    return std::any_cast<T>(&decodedAny());
  }

 private:
  std::any& decodedAny() const;
  std::shared_ptr<detail::WebTransfer> transfer_;
};

}  // namespace platform
