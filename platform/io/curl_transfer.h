// What both HTTP clients share: one libcurl transfer, set up by the house's rules. Only http.cpp and web_request.cpp
// use it.
#pragma once

#include <curl/curl.h>

#include <string>

#include "platform/io/web_request.h"

namespace platform {

class CurlTransfer {
 public:
  // Gets the body's bytes; returns as libcurl's write function does.
  using Write = size_t (*)(char* data, size_t one, size_t size, void* target);

  // Throws IoError when the address is none. The request must outlive it.
  CurlTransfer(const HttpRequest& request, Write write, void* target);
  CurlTransfer(const CurlTransfer&) = delete;
  ~CurlTransfer();

  CURL* handle() const { return curl_; }
  // The headers of the last answer are complete; no redirect follows.
  bool answered() const { return answered_; }
  int status() const;
  const std::string& statusLine() const { return statusLine_; }  // "HTTP/1.1 404 Not Found"
  int64_t length() const;
  std::string header(const std::string& name) const;
  std::string finalUrl() const;
  std::string errorText(CURLcode result) const;
  BadCertificate badCertificate() const;  // after CURLE_PEER_FAILED_VERIFICATION

 private:
  static size_t onHeader(char* data, size_t one, size_t size, void* self);

  CURL* curl_;
  curl_slist* headers_ = nullptr;
  curl_slist* connect_ = nullptr;
  std::string statusLine_;
  bool redirects_ = false;
  bool answered_ = false;
  char error_[CURL_ERROR_SIZE] = {};
};

// The most bytes of its answer that may be kept in memory.
int64_t mostBytes(const HttpRequest& request);
std::string tooLarge(const std::string& url);

}  // namespace platform
