/*
 * Sets up one libcurl transfer from a request and answers questions about it; whoever takes
 * handle() runs it. The headers are checked before the handle exists, then the options are set,
 * and the lists that libcurl points to stay until the destructor. While the transfer runs,
 * onHeader() sees the header lines of each answer, follows redirects and marks when the last
 * answer's headers are complete. The body goes straight to the caller's write function.
 */
#include "platform/io/curl_transfer.h"

#include <fcntl.h>
#include <openssl/x509_vfy.h>

#include <algorithm>
#include <csignal>

#include "platform/app/settings.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/io/socket.h"
#include "platform/io/url.h"

namespace platform {
namespace {

constexpr long kConnectTimeout = 5000;  // a dead address mustn't hold up whoever can ask another one

// Turns the setting into libcurl's form: "shop:443 > localhost:8443" becomes
// "shop:443:localhost:8443". A malformed entry is logged and skipped, the rest still count. Null
// when nothing is left; the caller frees the list.
curl_slist* connectList() {
  curl_slist* list = nullptr;
  const std::string entries = setting("connect");
  for (const std::string_view entry : splitViews(entries, ",", Empty::Drop)) {
    const auto sides = splitViews(entry, ">");
    if (sides.size() != 2 || trimmed(sides[0]).rfind(':') == std::string_view::npos ||
        trimmed(sides[1]).rfind(':') == std::string_view::npos) {
      logError("the setting \"connect\" wants host:port > host:port, not " + std::string(entry));
      continue;
    }
    list = curl_slist_append(list, (std::string(trimmed(sides[0])) + ":" + std::string(trimmed(sides[1]))).c_str());
  }
  return list;
}

std::vector<std::string> headerLines(const HttpRequest& request) {
  // A name with nothing behind the colon makes libcurl leave that header out.
  std::vector<std::string> lines{"Expect:"};  // no waiting for leave to send a body
  // With a body but no type the value is empty, which keeps libcurl from adding its own form type.
  if (!request.body.empty() || !request.contentType.empty()) lines.push_back("Content-Type: " + request.contentType);
  for (const auto& [name, value] : request.headers) lines.push_back(name + ": " + value);
  // A line end inside a value would begin another header or end them all, so the whole request is
  // refused.
  for (const std::string& line : lines)
    if (line.find_first_of("\r\n") != line.npos)
      throw BadData("a line end in a header for " + withoutQuery(request.url));
  return lines;
}

// Programs that we start, ourselves included, don't inherit the connections.
int closeOnExec(void*, curl_socket_t socket, curlsocktype) {
  ::fcntl(socket, F_SETFD, FD_CLOEXEC);
  return CURL_SOCKOPT_OK;
}

}  // namespace

CurlTransfer::CurlTransfer(const HttpRequest& request, Write write, void* target) {
  // Runs once, even when several threads get here together. The result is kept, so after a failed
  // start each later transfer throws too.
  static const CURLcode ready = [] {
    std::signal(SIGPIPE, SIG_IGN);  // OpenSSL would end us when a server goes away
    return curl_global_init(CURL_GLOBAL_DEFAULT);
  }();
  // What may be refused comes first: no destructor would give the handle back.
  const std::vector<std::string> headers = headerLines(request);
  curl_ = ready == CURLE_OK ? curl_easy_init() : nullptr;
  if (!curl_) throw IoError("the HTTP library does not start");
  // libcurl copies strings given as options, so temporaries will do. The body, the lists and the
  // error buffer it only points to; they must last as long as the transfer.
  const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(curl_, option, value); };

  set(CURLOPT_URL, cleanUrl(request.url).c_str());
  set(CURLOPT_ERRORBUFFER, error_);
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_QUICK_EXIT, 1L);  // a name look-up that hangs must not hold up whoever gives up on it
  set(CURLOPT_SOCKOPTFUNCTION, &closeOnExec);
  set(CURLOPT_CONNECTTIMEOUT_MS, std::min(long(request.answerTimeout), kConnectTimeout));
  set(CURLOPT_TCP_KEEPALIVE, 1L);
  set(CURLOPT_TCP_KEEPIDLE, 30L);
  set(CURLOPT_TCP_KEEPINTVL, 10L);
  set(CURLOPT_HTTP_VERSION, long(request.http10 ? CURL_HTTP_VERSION_1_0 : CURL_HTTP_VERSION_1_1));
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");  // onHeader narrows it
  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, 10L);
  // An empty proxy also overrules the one from the environment.
  if (!request.systemProxy) set(CURLOPT_PROXY, "");

  connect_ = connectList();
  set(CURLOPT_CONNECT_TO, connect_);
  // Connections steered by the setting go straight to their target, past any proxy.
  if (connect_) set(CURLOPT_PROXY, "");
  if (const std::string trusted = setting("caFile"); !trusted.empty()) {
    set(CURLOPT_CAINFO, trusted.c_str());
    set(CURLOPT_CAPATH, nullptr);
  }

  // Other methods, and a GET with a body, use libcurl's POST to carry the body and then only swap
  // the word in the request line. The size is given, so zero bytes don't end the body.
  if (request.method == "HEAD") {
    set(CURLOPT_NOBODY, 1L);
  } else if (request.method != "GET" || !request.body.empty()) {
    set(CURLOPT_POST, 1L);
    set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
    set(CURLOPT_POSTFIELDS, request.body.empty() ? "" : reinterpret_cast<const char*>(request.body.data()));
    if (request.method != "POST") set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
  }
  for (const std::string& line : headers) headers_ = curl_slist_append(headers_, line.c_str());
  // A begin of 1000 asks for "1000-", from there to the end. 0 asks for a range as well, a
  // negative begin for none.
  if (request.rangeBegin >= 0) set(CURLOPT_RANGE, (std::to_string(request.rangeBegin) + "-").c_str());
  set(CURLOPT_HTTPHEADER, headers_);

  set(CURLOPT_HEADERFUNCTION, &CurlTransfer::onHeader);
  set(CURLOPT_HEADERDATA, this);
  set(CURLOPT_WRITEFUNCTION, write);
  set(CURLOPT_WRITEDATA, target);
}

CurlTransfer::~CurlTransfer() {
  // The handle goes first, since it still points to both lists.
  curl_easy_cleanup(curl_);
  curl_slist_free_all(headers_);
  curl_slist_free_all(connect_);
}

// Called once per line, for each answer of a redirect chain. It must return the full size: any
// other number makes libcurl break off.
size_t CurlTransfer::onHeader(char* data, size_t, size_t size, void* pointer) {
  auto& self = *static_cast<CurlTransfer*>(pointer);
  const std::string_view line = trimmed({data, size});
  // A status line begins a new answer, so what the one before said about redirects is void. Once
  // an https address has answered, the chain can't go back to plain http.
  if (line.starts_with("HTTP/")) {
    self.statusLine_ = line;
    self.redirects_ = false;
    // finalUrl() is at this time the address that answers.
    if (equalsIgnoringCase(self.finalUrl().substr(0, 6), "https:"))
      curl_easy_setopt(self.curl_, CURLOPT_REDIR_PROTOCOLS_STR, "https");
  } else if (line.size() > 9 && equalsIgnoringCase(line.substr(0, 9), "location:")) {
    // Only a 3xx makes it a redirect: 302 / 100 is 3, while a 201 may name a location and still be
    // the answer.
    self.redirects_ = self.status() / 100 == 3;
  } else if (line.empty()) {
    // The empty line ends the headers. Below 200 an answer is interim, such as 100, and the real
    // one follows.
    self.answered_ = self.status() >= 200 && !self.redirects_;
    const char* address = nullptr;
    curl_easy_getinfo(self.curl_, CURLINFO_PRIMARY_IP, &address);
    if (address) noteServer(address);
  }
  return size;
}

int CurlTransfer::status() const {
  long status = 0;
  curl_easy_getinfo(curl_, CURLINFO_RESPONSE_CODE, &status);
  return int(status);
}

int64_t CurlTransfer::length() const {
  curl_off_t length = -1;
  curl_easy_getinfo(curl_, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
  return length;
}

std::string CurlTransfer::header(const std::string& name) const {
  curl_header* found = nullptr;
  // Index 0 is the first header of that name, and -1 means the last request of the chain. A
  // missing header and an empty one both give "".
  return curl_easy_header(curl_, name.c_str(), 0, CURLH_HEADER, -1, &found) == CURLHE_OK ? found->value : "";
}

std::string CurlTransfer::finalUrl() const {
  const char* url = nullptr;
  curl_easy_getinfo(curl_, CURLINFO_EFFECTIVE_URL, &url);
  return url ? url : "";
}

// The buffer stays empty until libcurl has something precise to say; until then its general text
// for the code is used.
std::string CurlTransfer::errorText(CURLcode result) const { return *error_ ? error_ : curl_easy_strerror(result); }

BadCertificate CurlTransfer::badCertificate() const {
  long fault = 0;
  curl_easy_getinfo(curl_, CURLINFO_SSL_VERIFYRESULT, &fault);
  const bool time = fault == X509_V_ERR_CERT_NOT_YET_VALID || fault == X509_V_ERR_CERT_HAS_EXPIRED;
  return time ? BadCertificate::Time : BadCertificate::Other;
}

int64_t mostBytes(const HttpRequest& request) {
  // The setting is the upper bound, by default 512 << 20 = 536870912 bytes. A request may ask for
  // less; 0 or a negative number takes the bound itself.
  const auto most = int64_t(settingNumber("maxBody", 512 << 20));
  return request.mostBytes > 0 ? std::min(request.mostBytes, most) : most;
}

std::string tooLarge(const std::string& url) {
  return "the answer is too large to be kept in memory: " + withoutQuery(url);
}

}  // namespace platform
