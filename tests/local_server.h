// An HTTP server on loopback for tests, which can misbehave in all the ways that servers and networks do.
//
//   LocalServer server;
//   server.serve("/list.txt", "one two");                          // honours Range
//   server.on("/slow", [](const LocalServer::Request&) { return LocalServer::Answer{.body = "x", .delay = 3}; });
//   get(server.url("/list.txt"));
#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// One thread accepts, and each connection gets a thread of its own that answers its requests in
// turn. mutex_ guards the handlers, the recorded requests and the lists of connections and
// threads; port_, tls_ and certificateFile_ are set before the first thread starts and do not
// change while threads run. Handlers run on connection threads without the lock, so they may call
// on() or requests(), but must guard what they share with the test.
class LocalServer {
 public:
  struct Request {
    std::string method, path;                    // the path with its query
    std::map<std::string, std::string> headers;  // names in lower case
    std::string body;
  };
  struct Answer {
    int status = 200;
    std::string body = {};
    std::vector<std::string> headers = {};  // whole lines, like "Location: /other"
    double delay = 0;                       // seconds before the headers
    double pause = 0;                       // seconds in the middle of the body
    int64_t announced = -1;                 // the length that is told; -1: the true one, -2: none
    bool silent = false;                    // closes without a word
  };
  using Handler = std::function<Answer(const Request&)>;

  // With a host name it speaks TLS and shows a certificate for it, which certificateFile() tells to trust. It is valid
  // for two hours from then on, in seconds from now.
  explicit LocalServer(const std::string& tlsHost = "", long validFrom = -3600) {
    std::signal(SIGPIPE, SIG_IGN);  // OpenSSL writes to connections that the client has left
    listener_ = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // The port stays 0, which lets the system pick a free one that getsockname then tells; so
    // several servers can run side by side.
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    if (::bind(listener_, reinterpret_cast<sockaddr*>(&address), size) || ::listen(listener_, 64)) std::abort();
    ::getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
    // Comes before the accepter starts, whose threads read tls_ without a lock, and after port_ is
    // known, as the certificate's file name contains it.
    if (!tlsHost.empty()) makeCertificate(tlsHost, validFrom);
    accepter_ = std::thread([this] { accept(); });
  }

  // The order matters. The flag cuts sleeps short, shutting down the listener makes accept4 fail,
  // and once the accepter is joined the lists grow no more. Shutting down the connections then
  // wakes threads that wait in a read. Sockets are closed after the threads are joined, so no
  // thread can use a number that the system has given to something else.
  ~LocalServer() {
    stopping_ = true;
    ::shutdown(listener_, SHUT_RDWR);
    accepter_.join();
    {
      std::lock_guard lock(mutex_);
      for (const int connection : connections_) ::shutdown(connection, SHUT_RDWR);
    }
    for (std::thread& thread : threads_) thread.join();
    for (const int connection : connections_) ::close(connection);
    ::close(listener_);
    SSL_CTX_free(tls_);
    if (!certificateFile_.empty()) std::remove(certificateFile_.c_str());
  }

  void on(const std::string& path, Handler handler) {
    std::lock_guard lock(mutex_);
    handlers_[path] = std::move(handler);
  }
  void serve(const std::string& path, std::string body) {
    on(path, [body = std::move(body)](const Request& request) { return part(request, body); });
  }

  int port() const { return port_; }
  std::string url(const std::string& path) const {
    // The address is a number even with TLS, while the certificate names tlsHost, so a client that
    // checks names has to be told that host.
    return (tls_ ? "https://127.0.0.1:" : "http://127.0.0.1:") + std::to_string(port_) + path;
  }
  const std::string& certificateFile() const { return certificateFile_; }
  std::vector<Request> requests() const {
    std::lock_guard lock(mutex_);
    return requests_;
  }
  // Counts connections since the start, including ended ones; fewer connections than requests
  // means that some were used again.
  size_t connections() const {
    std::lock_guard lock(mutex_);
    return connections_.size();
  }

  // The answer of a server that keeps to the rules: the whole body, or the range that was asked for.
  static Answer part(const Request& request, const std::string& body) {
    const auto range = request.headers.find("range");
    // The last byte is the default end, so bytes=5- of ten bytes gives 5-9/10, and bytes=2-99 is
    // cut to 2-9/10. A start at or past the end, such as 10, gives 416.
    long long begin = 0, end = (long long)(body.size()) - 1;
    if (range == request.headers.end() || std::sscanf(range->second.c_str(), "bytes=%lld-%lld", &begin, &end) < 1)
      return {.body = body};
    if (begin >= (long long)(body.size())) return {.status = 416};
    end = std::min(end, (long long)(body.size()) - 1);
    return {.status = 206,
            .body = body.substr(size_t(begin), size_t(end - begin + 1)),
            .headers = {"Content-Range: bytes " + std::to_string(begin) + "-" + std::to_string(end) + "/" +
                        std::to_string(body.size())}};
  }

 private:
  struct Connection {
    int socket;
    SSL* tls;
    size_t read(char* to, size_t size) {
      const auto n = tls ? SSL_read(tls, to, int(size)) : ::recv(socket, to, size, 0);
      return n > 0 ? size_t(n) : 0;
    }
    // One call may take just a part, hence the loop. MSG_NOSIGNAL covers plain sockets; SSL_write
    // has no such flag, so it depends on SIGPIPE being ignored.
    bool write(std::string_view text) {
      while (!text.empty()) {
        const auto n = tls ? SSL_write(tls, text.data(), int(text.size()))
                           : ::send(socket, text.data(), text.size(), MSG_NOSIGNAL);
        if (n <= 0) return false;
        text.remove_prefix(size_t(n));
      }
      return true;
    }
  };

  void accept() {
    for (;;) {
      const int socket = ::accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
      if (socket < 0) return;
      std::lock_guard lock(mutex_);
      connections_.push_back(socket);
      threads_.emplace_back([this, socket] {
        Connection connection{socket, tls_ ? SSL_new(tls_) : nullptr};
        if (connection.tls) SSL_set_fd(connection.tls, socket);
        if (!connection.tls || SSL_accept(connection.tls) == 1)
          while (serveOne(connection)) {
          }
        SSL_free(connection.tls);
        ::shutdown(socket, SHUT_RDWR);
      });
    }
  }

  // Handles one request; true means that the connection can take another. What was read beyond the
  // body is dropped, so a client has to wait for its answer before it sends again.
  bool serveOne(Connection& connection) {
    std::string text;
    char piece[16384];
    const auto more = [&] {
      const size_t n = connection.read(piece, sizeof piece);
      text.append(piece, n);
      return n > 0;
    };
    size_t end;
    while ((end = text.find("\r\n\r\n")) == text.npos)
      if (!more()) return false;
    Request request;
    // Keeps the line end of the last header, so that each line ends in one and the loop below
    // stops at head.size().
    const std::string head = text.substr(0, end + 2);
    text.erase(0, end + 4);
    const size_t path = head.find(' ') + 1;
    request.method = head.substr(0, path - 1);
    request.path = head.substr(path, head.find(' ', path) - path);
    for (size_t line = head.find("\r\n") + 2; line < head.size(); line = head.find("\r\n", line) + 2) {
      const size_t colon = head.find(':', line);
      std::string name = head.substr(line, colon - line);
      std::transform(name.begin(), name.end(), name.begin(), [](char c) { return char(std::tolower(c)); });
      // The + 2 skips the colon and one space: in Range: bytes=0-4 the colon is at 5 and the value
      // starts at 7.
      request.headers[name] = head.substr(colon + 2, head.find("\r\n", line) - colon - 2);
    }
    const auto length = request.headers.find("content-length");
    const size_t size = length == request.headers.end() ? 0 : std::stoul(length->second);
    while (text.size() < size)
      if (!more()) return false;
    request.body = text.substr(0, size);

    // Copied under the lock and called without it, so a slow handler does not hold up other
    // connections.
    Handler handler;
    {
      std::lock_guard lock(mutex_);
      requests_.push_back(request);
      const auto found = handlers_.find(request.path.substr(0, request.path.find('?')));
      if (found != handlers_.end()) handler = found->second;
    }
    const Answer answer = handler ? handler(request) : Answer{.status = 404, .body = "nothing here"};
    sleep(answer.delay);
    if (answer.silent) return false;
    std::string out =
        "HTTP/1.1 " + std::to_string(answer.status) + (answer.status == 404 ? " Not Found" : " Answer") + "\r\n";
    if (answer.announced != -2)
      out += "Content-Length: " + std::to_string(answer.announced < 0 ? answer.body.size() : size_t(answer.announced)) +
             "\r\n";
    for (const std::string& line : answer.headers) out += line + "\r\n";
    out += "\r\n";
    const std::string body = request.method == "HEAD" ? "" : answer.body;
    // The headers go out with the first half, so the pause falls within the body: of 7 bytes, 3
    // come before it and 4 after.
    if (!connection.write(out + body.substr(0, body.size() / 2))) return false;
    sleep(answer.pause);
    // Kept open only if the true length was told; otherwise the client could not tell where the
    // next answer begins.
    return connection.write(body.substr(body.size() / 2)) && answer.announced == -1;
  }

  void sleep(double seconds) const {
    for (; seconds > 0 && !stopping_; seconds -= 0.01) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }

  void makeCertificate(const std::string& host, long validFrom) {
    // The certificate is its own issuer, signed with its own key, so the file with it can serve
    // the client as the root to trust.
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    // 2 stands for X.509 version 3, which extensions need.
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    X509_gmtime_adj(X509_getm_notBefore(certificate), validFrom);
    // With the default of -3600 it is valid from an hour ago to an hour from now. A positive
    // validFrom gives one that is not valid yet, and one below -7200 an expired one.
    X509_gmtime_adj(X509_getm_notAfter(certificate), validFrom + 7200);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_UTF8, reinterpret_cast<const uint8_t*>(host.c_str()), -1, -1, 0);
    X509_set_issuer_name(certificate, name);
    X509_EXTENSION* names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, ("DNS:" + host).c_str());
    X509_add_ext(certificate, names, -1);
    X509_sign(certificate, key, EVP_sha256());
    tls_ = SSL_CTX_new(TLS_server_method());
    SSL_CTX_use_certificate(tls_, certificate);
    SSL_CTX_use_PrivateKey(tls_, key);
    certificateFile_ = "/tmp/local-server-" + std::to_string(::getpid()) + "-" + std::to_string(port_) + ".pem";
    FILE* file = std::fopen(certificateFile_.c_str(), "w");
    PEM_write_X509(file, certificate);
    std::fclose(file);
    // The certificate holds a copy of the extension, and tls_ has its own references to
    // certificate and key, so these can go.
    X509_EXTENSION_free(names);
    X509_free(certificate);
    EVP_PKEY_free(key);
  }

  int listener_ = -1;
  int port_ = 0;
  SSL_CTX* tls_ = nullptr;
  std::string certificateFile_;
  std::atomic<bool> stopping_ = false;
  mutable std::mutex mutex_;
  std::map<std::string, Handler> handlers_;
  std::vector<Request> requests_;
  std::vector<int> connections_;
  std::thread accepter_;
  std::vector<std::thread> threads_;  // one a connection
};
