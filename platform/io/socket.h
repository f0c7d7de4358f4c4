// TCP connections, IPv4 and IPv6.
//
//   auto socket = std::make_shared<TcpSocket>();
//   socket->connect("game.example", 9000, [=](SocketError e) { ... });     // on another thread, also the look-up
//   socket->send(frame);                                                   // frames go out whole and in order
//   while (size_t n = socket->receive(buffer, sizeof buffer)) ...          // on a thread of the receiver's own
//   socket->close();                                                       // any thread; wakes the receiver
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "platform/base/bytes.h"
#include "platform/base/error.h"

namespace platform {

// The numbers are known to scripts and logs.
enum class SocketError : int32_t {
  Success = 0,
  SocketError = -1,
  NetworkUnreachable = 10051,
  ConnectionReset = 10054,
  TimedOut = 10060,
  ConnectionRefused = 10061,
  HostNotFound = 11001,
  TryAgain = 11002,
};
// "ConnectionRefused"; the number as text for one without a name.
std::string toText(SocketError error);

struct SocketFailure : IoError {
  SocketFailure(const std::string& what, SocketError code) : IoError(what), code(code) {}
  SocketError code;
};

class TcpSocket {
 public:
  // Told the result on the socket's own thread. None begins after close(), but one may be running at that moment.
  using Done = std::function<void(SocketError)>;

  TcpSocket();
  ~TcpSocket();  // closes

  // Once a socket. The host is an address or a name.
  void connect(const std::string& host, int port, Done done);
  // True from a successful connect until somebody closes: we, the other side (once all it sent is read), or an error.
  bool connected() const;

  // Returns at once. After an error the connection is closed and frames still waiting are dropped.
  void send(Bytes frame, Done done = nullptr);

  // Bytes that can be received without waiting.
  size_t available() const;
  // Waits for some bytes, at most `size`; 0 when the other side has closed, or we have. Throws SocketFailure.
  size_t receive(void* to, size_t size);
  // Waits for exactly `size` bytes; false when the connection is closed before.
  bool receiveAll(void* to, size_t size);

  // Returns at once. What was sent before still goes out, if the other side takes it within a second.
  void close();

  std::string peerAddress() const;  // "192.168.1.5", "::1"; "" while not connected

 private:
  friend class TcpListener;
  struct State;
  explicit TcpSocket(int handle);
  const std::shared_ptr<State> state_;
};

// Takes connections, from this machine only unless an address is given.
class TcpListener {
 public:
  // Port 0 takes a free one.
  explicit TcpListener(int port, const std::string& address = "127.0.0.1");
  ~TcpListener();

  int port() const;
  // Waits for the next connection; none once the listener is closed.
  std::shared_ptr<TcpSocket> accept();
  void close();  // any thread; connections already taken stay

 private:
  const int handle_;
};

bool isIpAddress(const std::string& text);
// This machine's first IPv4 address in its network, or loopback without one.
std::string ownAddress();
// An interface besides the loopback is up.
bool hasNetwork();
// This program has reached a server on its own machine. Whoever connects tells the address that answered.
bool hasLocalServer();
void noteServer(std::string_view address);

}  // namespace platform
