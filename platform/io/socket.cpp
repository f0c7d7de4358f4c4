/*
 * Carries frames over TCP, takes incoming connections and answers questions about addresses and
 * interfaces. A socket shares its State with a detached thread, which connects if a host was given
 * and then sends the queued frames, while receiving runs on the caller's thread. The mutex in
 * State guards the queue and the change to closed. Closing ends reading at once but leaves the
 * sending thread a second to deliver what was queued, and the descriptor goes with the last holder
 * of State. A stop request to a thread that works, receives or accepts here closes its socket or
 * listener.
 */
#include "platform/io/socket.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <ifaddrs.h>
#include <linux/sockios.h>
#include <net/if.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <stop_token>
#include <thread>

#include "platform/io/thread.h"

namespace platform {
namespace {

// For each address, not for the host: a name with three addresses that don't answer can take 90
// seconds.
constexpr int kConnectMilliseconds = 30'000;
constexpr int kUnansweredMilliseconds = 60'000;  // what we sent isn't acknowledged: the connection is dead
constexpr std::chrono::seconds kFarewell(1);     // for what was sent before the close

// Folds the system's errors into the few that callers tell apart. ECONNABORTED is also what
// connectTo answers after a close; a number without a case, such as EBADF, becomes the general
// SocketError.
SocketError errorOf(int systemError) {
  switch (systemError) {
    case 0:
      return SocketError::Success;
    case ENETUNREACH:
    case EHOSTUNREACH:
    case ENETDOWN:
      return SocketError::NetworkUnreachable;
    case ECONNRESET:
    case ECONNABORTED:
    case ENOTCONN:
    case EPIPE:
      return SocketError::ConnectionReset;
    case ETIMEDOUT:
      return SocketError::TimedOut;
    case ECONNREFUSED:
      return SocketError::ConnectionRefused;
    default:
      return SocketError::SocketError;
  }
}

void setOption(int handle, int level, int name, int value) { ::setsockopt(handle, level, name, &value, sizeof value); }

// For connected and accepted sockets alike. Without TCP_NODELAY the system may hold a small frame
// back until earlier data is acknowledged. Keep-alive finds a dead peer on an idle connection,
// where nothing sent is waiting for an answer.
void prepare(int handle) {
  setOption(handle, IPPROTO_TCP, TCP_NODELAY, 1);
  setOption(handle, IPPROTO_TCP, TCP_USER_TIMEOUT, kUnansweredMilliseconds);
  setOption(handle, SOL_SOCKET, SO_KEEPALIVE, 1);
}

std::string textOf(const sockaddr_storage& address, socklen_t size) {
  char text[NI_MAXHOST] = {};
  ::getnameinfo(reinterpret_cast<const sockaddr*>(&address), size, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
  // An IPv4 address that came in by an IPv6 socket.
  return std::string(text).starts_with("::ffff:") ? text + 7 : text;
}

}  // namespace

std::string toText(SocketError error) {
  switch (error) {
    case SocketError::Success:
      return "Success";
    case SocketError::SocketError:
      return "SocketError";
    case SocketError::NetworkUnreachable:
      return "NetworkUnreachable";
    case SocketError::ConnectionReset:
      return "ConnectionReset";
    case SocketError::TimedOut:
      return "TimedOut";
    case SocketError::ConnectionRefused:
      return "ConnectionRefused";
    case SocketError::HostNotFound:
      return "HostNotFound";
    case SocketError::TryAgain:
      return "TryAgain";
  }
  return std::to_string(int32_t(error));
}

// Shared with the thread that connects and sends: a name look-up can't be interrupted, so it may outlive the socket.
struct TcpSocket::State {
  struct Frame {
    Bytes bytes;
    Done done;
  };

  // One thread can't take it twice, so callbacks and frames, which may close or destroy the
  // socket, must run and be destroyed outside it.
  std::mutex mutex;
  std::condition_variable news;
  std::deque<Frame> waiting;
  std::atomic<int> handle = -1;  // stays open until nobody uses it, so its number never means another file
  std::atomic<bool> connected = false;
  std::atomic<bool> closed = false;
  std::chrono::steady_clock::time_point end;  // once it is closed: when the farewell is over

  ~State() {
    if (handle >= 0) ::close(handle);
  }

  // Wakes the receiver. The thread that sends ends the connection, once what waits is gone.
  void close() {
    std::unique_lock lock(mutex);
    // Set by the first close only, so that closing again doesn't lengthen the farewell. It is
    // written before closed, because isOver reads it without the lock once it sees closed.
    if (!closed) end = std::chrono::steady_clock::now() + kFarewell;
    connected = false;
    closed = true;
    // Ends reading only: a waiting recv returns, while frames still in the queue can go out.
    if (handle >= 0) ::shutdown(handle, SHUT_RD);
    news.notify_all();
    lock.unlock();
    // Without a handle nobody would send these frames, for connectTo gives up once closed is set.
    // drop takes the mutex itself, hence the unlock before.
    if (handle < 0) drop();
  }
  void drop() {
    std::deque<Frame> dropped;  // without the lock, for they may own this very socket
    std::lock_guard lock(mutex);
    dropped.swap(waiting);
  }
  bool isOver() const { return closed && std::chrono::steady_clock::now() > end; }

  // Runs until the socket is closed.
  static void work(const std::shared_ptr<State>& self, const std::string& host, int port, Done done);
  SocketError connect(const std::string& host, int port);
  int connectTo(const addrinfo& address);
  void sendAll();
  int send(const Bytes& frame);
  bool isArriving() const;
};

void TcpSocket::State::work(const std::shared_ptr<State>& self, const std::string& host, int port, Done done) {
  const std::stop_callback end(stopToken(), [&] { self->close(); });
  if (!host.empty()) {
    const SocketError error = self->connect(host, port);
    {
      std::unique_lock lock(self->mutex);
      // Closed during the look-up or the connect, so done isn't told. The test shares a lock with
      // the next step, or a close between them would be followed by connected turning true.
      if (self->closed) {
        lock.unlock();
        return self->drop();
      }
      self->connected = error == SocketError::Success;
    }
    if (done) done(error);
    done = nullptr;  // it may own the socket, whose end this thread waits for
    if (error != SocketError::Success) return;
  }
  self->sendAll();
}

SocketError TcpSocket::State::connect(const std::string& host, int port) {
  addrinfo wanted = {}, *found = nullptr;
  wanted.ai_socktype = SOCK_STREAM;
  wanted.ai_flags = AI_NUMERICSERV | (isIpAddress(host) ? AI_NUMERICHOST : AI_ADDRCONFIG);
  const int failed = ::getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found);
  if (failed) return failed == EAI_AGAIN ? SocketError::TryAgain : SocketError::HostNotFound;
  int error = 0;
  // Tries the addresses in order until one connects, so a failure is that of the last one tried. A
  // close before the first leaves error at 0, which looks like success; work tests closed before
  // it uses the answer.
  for (const addrinfo* address = found; address && !closed; address = address->ai_next)
    if ((error = connectTo(*address)) == 0) break;
  ::freeaddrinfo(found);
  return errorOf(error);
}

int TcpSocket::State::connectTo(const addrinfo& address) {
  // Non-blocking only while it connects, so that the wait can be cut into steps. Afterwards it
  // blocks again, because receive relies on a recv that waits.
  const int one = ::socket(address.ai_family, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
  if (one < 0) return errno;
  prepare(one);
  int error = ::connect(one, address.ai_addr, address.ai_addrlen) == 0 ? 0 : errno;
  if (error == EINPROGRESS) {
    // In short steps, so that a close during it is seen.
    pollfd wait = {one, POLLOUT, 0};
    int left = kConnectMilliseconds;
    while (!closed && left > 0 && ::poll(&wait, 1, 50) == 0) left -= 50;
    socklen_t size = sizeof error;
    // Stands when poll reported nothing; otherwise SO_ERROR replaces it with the result of the
    // attempt, 0 for a connection.
    error = ETIMEDOUT;
    if (wait.revents) ::getsockopt(one, SOL_SOCKET, SO_ERROR, &error, &size);
  }
  // One lock over the test of closed and the setting of handle: either close() finds the handle
  // and shuts it down, or this finds closed and gives the socket up. Otherwise a close between the
  // two would miss the connection.
  std::lock_guard lock(mutex);
  if (error || closed) {
    ::close(one);
    return error ? error : ECONNABORTED;
  }
  ::fcntl(one, F_SETFL, ::fcntl(one, F_GETFL) & ~O_NONBLOCK);
  noteServer(textOf(reinterpret_cast<const sockaddr_storage&>(*address.ai_addr), address.ai_addrlen));
  handle = one;
  return 0;
}

// Sends each frame without the lock, so that a slow network doesn't hold up send() and close().
// After a close it goes on until the queue is empty or an error ends it.
void TcpSocket::State::sendAll() {
  std::unique_lock lock(mutex);
  for (;;) {
    news.wait(lock, [this] { return closed || !waiting.empty(); });
    if (waiting.empty()) break;
    Frame frame = std::move(waiting.front());
    waiting.pop_front();
    lock.unlock();
    const int error = send(frame.bytes);
    // Read before the error path calls close(), which sets closed too: done must hear of a failed
    // connection, but not after a close that came first.
    const bool byUs = closed;
    if (error) {
      close();
      drop();
    }
    if (!byUs && frame.done) frame.done(errorOf(error));
    frame.done = nullptr;  // without the lock, for it may own this very socket
    lock.lock();
  }
  lock.unlock();
  // Not before: what the other side sends after the end would have the rest thrown away.
  while (isArriving() && !isOver()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  ::shutdown(handle, SHUT_RDWR);
}

// Answers the system's error.
int TcpSocket::State::send(const Bytes& frame) {
  // The system may take part of a frame: if it takes 600 of 1000 bytes, the next round goes on at
  // byte 600. An empty frame succeeds without a call.
  for (size_t sent = 0; sent < frame.size();) {
    // MSG_NOSIGNAL turns a broken connection into EPIPE instead of a signal that would end the
    // process. MSG_DONTWAIT makes a full buffer answer EAGAIN, though the socket itself blocks.
    const ssize_t n = ::send(handle, frame.data() + sent, frame.size() - sent, MSG_NOSIGNAL | MSG_DONTWAIT);
    if (n >= 0) {
      sent += size_t(n);
    } else if (errno == EAGAIN) {
      if (isOver()) return ETIMEDOUT;
      pollfd room = {handle, POLLOUT, 0};
      ::poll(&room, 1, 50);  // in short steps, so that a close is seen
    } else if (errno != EINTR) {
      return errno;
    }
  }
  return 0;
}

// The connection stands, and the other side hasn't got all of it.
bool TcpSocket::State::isArriving() const {
  // Zero is no TCP state, so a failed getsockopt counts as no connection.
  tcp_info info = {};
  socklen_t size = sizeof info;
  ::getsockopt(handle, IPPROTO_TCP, TCP_INFO, &info, &size);
  int left = 0;
  // In CLOSE_WAIT the other side has ended its sending but can still receive. SIOCOUTQ counts the
  // bytes it hasn't acknowledged.
  return (info.tcpi_state == TCP_ESTABLISHED || info.tcpi_state == TCP_CLOSE_WAIT) &&
         ::ioctl(handle, SIOCOUTQ, &left) == 0 && left > 0;
}

TcpSocket::TcpSocket() : state_(std::make_shared<State>()) {}

// For accept(), whose descriptor State owns from here on. The empty host makes work skip the
// connect.
TcpSocket::TcpSocket(int handle) : TcpSocket() {
  prepare(handle);
  state_->handle = handle;
  state_->connected = true;
  Thread("socket", [state = state_] { State::work(state, "", 0, nullptr); }).detach();
}

TcpSocket::~TcpSocket() { close(); }

void TcpSocket::connect(const std::string& host, int port, Done done) {
  // To work, an empty host means that the connection already stands.
  if (host.empty()) throw SocketFailure("a connection without an address", SocketError::HostNotFound);
  // Captures the State and not this, so the TcpSocket may be destroyed while the look-up runs.
  Thread("socket", [state = state_, host, port, done = std::move(done)]() mutable {
    State::work(state, host, port, std::move(done));
  }).detach();
}

bool TcpSocket::connected() const {
  if (!state_->connected) return false;
  tcp_info info = {};
  socklen_t size = sizeof info;
  ::getsockopt(state_->handle, IPPROTO_TCP, TCP_INFO, &info, &size);
  return info.tcpi_state == TCP_ESTABLISHED || (info.tcpi_state == TCP_CLOSE_WAIT && available() > 0);
}

void TcpSocket::send(Bytes frame, Done done) {
  std::lock_guard lock(state_->mutex);
  if (state_->closed) return;
  state_->waiting.push_back({std::move(frame), std::move(done)});
  state_->news.notify_all();
}

size_t TcpSocket::available() const {
  int size = 0;
  return state_->handle >= 0 && ::ioctl(state_->handle, FIONREAD, &size) == 0 ? size_t(size) : 0;
}

size_t TcpSocket::receive(void* to, size_t size) {
  const std::stop_callback end(stopToken(), [this] { close(); });
  for (;;) {
    // Size 0 must not reach recv: the answer 0 would be taken for the end of the connection and
    // close it.
    if (state_->closed || size == 0) return 0;
    const ssize_t n = ::recv(state_->handle, to, size, 0);
    if (n > 0) return size_t(n);
    const int error = n < 0 ? errno : 0;
    if (error == EINTR) continue;
    // Our own close makes recv return as well; that is an ordinary end, not an error.
    if (state_->closed) return 0;
    // Also when the other side has ended: it wakes the sending thread, which would otherwise go on
    // waiting for frames and keep the State alive.
    close();
    if (!error) return 0;
    throw SocketFailure(std::generic_category().message(error), errorOf(error));
  }
}

bool TcpSocket::receiveAll(void* to, size_t size) {
  // Bytes that came before the end stay in the buffer when this answers false. Size 0 answers true
  // without touching the socket.
  for (size_t done = 0; done < size;) {
    const size_t n = receive(static_cast<char*>(to) + done, size - done);
    if (n == 0) return false;
    done += n;
  }
  return true;
}

void TcpSocket::close() { state_->close(); }

std::string TcpSocket::peerAddress() const {
  sockaddr_storage address;
  socklen_t size = sizeof address;
  if (state_->handle < 0 || ::getpeername(state_->handle, reinterpret_cast<sockaddr*>(&address), &size) != 0) return "";
  return textOf(address, size);
}

namespace {

int listenAt(int port, const std::string& address) {
  addrinfo wanted = {}, *found = nullptr;
  wanted.ai_socktype = SOCK_STREAM;
  wanted.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV | AI_PASSIVE;
  if (::getaddrinfo(address.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0)
    throw SocketFailure("no address to listen at: \"" + address + "\"", SocketError::HostNotFound);
  const int handle = ::socket(found->ai_family, SOCK_STREAM | SOCK_CLOEXEC, 0);
  setOption(handle, SOL_SOCKET, SO_REUSEADDR, 1);
  const bool good = handle >= 0 && ::bind(handle, found->ai_addr, found->ai_addrlen) == 0 && ::listen(handle, 16) == 0;
  const int error = errno;
  ::freeaddrinfo(found);
  if (good) return handle;
  if (handle >= 0) ::close(handle);
  throw SocketFailure(
      "cannot listen at " + address + ":" + std::to_string(port) + ": " + std::generic_category().message(error),
      errorOf(error));
}

}  // namespace

TcpListener::TcpListener(int port, const std::string& address) : handle_(listenAt(port, address)) {}

TcpListener::~TcpListener() { ::close(handle_); }

int TcpListener::port() const {
  sockaddr_storage address = {};
  socklen_t size = sizeof address;
  ::getsockname(handle_, reinterpret_cast<sockaddr*>(&address), &size);
  return ntohs(address.ss_family == AF_INET6 ? reinterpret_cast<const sockaddr_in6&>(address).sin6_port
                                             : reinterpret_cast<const sockaddr_in&>(address).sin_port);
}

std::shared_ptr<TcpSocket> TcpListener::accept() {
  const std::stop_callback end(stopToken(), [this] { close(); });
  for (;;) {
    const int handle = ::accept4(handle_, nullptr, nullptr, SOCK_CLOEXEC);
    if (handle >= 0) return std::shared_ptr<TcpSocket>(new TcpSocket(handle));
    // The connection stays in the system's queue and accept4 would fail again at once, hence the
    // pause. A signal or a client that left early just means another try; other errors, such as
    // the one after close(), answer nullptr.
    if (errno == EMFILE || errno == ENFILE || errno == ENOBUFS || errno == ENOMEM)
      sleepFor(0.1);  // others must close something first
    else if (errno != EINTR && errno != ECONNABORTED)
      return nullptr;
  }
}

// Makes a waiting accept4 fail but leaves the descriptor to the destructor, so its number can't
// pass to another file while accept still uses it.
void TcpListener::close() { ::shutdown(handle_, SHUT_RDWR); }

bool isIpAddress(const std::string& text) {
  in6_addr address;
  return ::inet_pton(AF_INET, text.c_str(), &address) == 1 || ::inet_pton(AF_INET6, text.c_str(), &address) == 1;
}

// The first interface that is up, besides the loopback, and has an address that will do.
template <class F>
static bool findInterface(F willDo) {
  ifaddrs* all = nullptr;
  if (::getifaddrs(&all) != 0) return false;
  // willDo is asked last, so it may rely on ifa_addr. It must copy what it needs, for the list is
  // freed before the return and the result only tells whether there was a match.
  const ifaddrs* one = all;
  while (one && !(one->ifa_addr && one->ifa_flags & IFF_UP && !(one->ifa_flags & IFF_LOOPBACK) && willDo(*one)))
    one = one->ifa_next;
  ::freeifaddrs(all);
  return one;
}

std::string ownAddress() {
  char text[INET_ADDRSTRLEN] = "127.0.0.1";
  findInterface([&](const ifaddrs& one) {
    return one.ifa_addr->sa_family == AF_INET &&
           ::inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(one.ifa_addr)->sin_addr, text, sizeof text);
  });
  return text;
}

bool hasNetwork() {
  return findInterface([](const ifaddrs& one) {
    const int family = one.ifa_addr->sa_family;
    return one.ifa_flags & IFF_RUNNING && (family == AF_INET || family == AF_INET6);
  });
}

static std::atomic<bool> localServer = false;
bool hasLocalServer() { return localServer; }
void noteServer(std::string_view address) {
  if (address.starts_with("127.") || address == "::1") localServer = true;
}

}  // namespace platform
