#include "net/ByteSocket.h"

#include <algorithm>
#include <atomic>

#include "core/log/CLog.h"
#include "engine/lua/EventMgr.h"
#include "net/CSMessagePool.h"
#include "net/Messages.h"
#include "net/PoolMessageManage.h"
#include "platform/app/system_info.h"
#include "platform/base/console.h"
#include "platform/base/log.h"
#include "platform/base/number.h"

namespace client {
namespace {

constexpr int32_t kUsualFrame = 100 * 1024;
constexpr int32_t kLargestFrame = 16 * 1024 * 1024;
constexpr int16_t kEndsFilter = -1107;

std::atomic<bool> s_isCompress = true;

// The bytes of a message before its fields.
int32_t headOf(bool compress) { return compress ? 3 : 6; }

constexpr size_t kMostWaiting = 1 << 20;  // bytes

// So much waits for the main thread that another message of this size must wait, too.
bool isFull(const MessagePool& pool, int32_t frame) {
  const size_t more = size_t(frame) / 8;
  return !pool.empty() &&
         (pool.intArr.size() + more > 3000 || pool.strings() > 1000 || pool.floatArr.size() + more > 3000 ||
          pool.uints() + more > 3000 || pool.stringBuffer.size() + size_t(frame) > kMostWaiting);
}

}  // namespace

struct ByteSocket::Settings {
  std::atomic<int32_t> LogLevel = 0;
  std::optional<std::vector<int32_t>> unigoreMsg;  // under the pool's lock
};

// Belongs to the main thread, to the socket's thread and to the one that receives; the last of them ends it.
struct ByteSocket::Connection : std::enable_shared_from_this<Connection> {
  explicit Connection(std::shared_ptr<Settings> settings) : settings(std::move(settings)) {}

  const std::shared_ptr<Settings> settings;
  TcpSocket socket;
  // What the main thread learns in its next step.
  std::atomic<bool> isEnded = false;  // the connect has
  std::atomic<bool> isSuccess = false;
  std::atomic<bool> isConnected = false;
  std::atomic<bool> isError = false;
  std::atomic<SocketError> error = SocketError::Success;
  // The main thread has closed it: nothing more may reach the scripts.
  std::atomic<bool> isClosed = false;
  MessagePool waiting;  // for the scripts; under the pool's lock

  void Connected(SocketError result);
  void Fail(SocketError code);
  void Receive();
  bool ReadFrame(Bytes& body);
  bool ReadPackage(Bytes& body, int32_t length);
};

void ByteSocket::Connection::Connected(SocketError result) {
  if (result == SocketError::HostNotFound || result == SocketError::TryAgain) {
    CLog::InfoU("DNS Error" + toText(result));
    result = SocketError::ConnectionRefused;
  } else if (result != SocketError::Success) {
    CLog::Info(toText(result));
  }
  const bool good = isConnected = result == SocketError::Success;
  good ? logInfo("ConnectCallback True") : Fail(result);
  isSuccess = good;
  isEnded = true;
  if (good) Thread("receive", [self = shared_from_this()] { self->Receive(); }, ThreadPriority::Highest).detach();
}

void ByteSocket::Connection::Fail(SocketError code) {
  error = code;
  isConnected = false;
  isError = true;
  socket.close();
}

void ByteSocket::Connection::Receive() {
  SocketError end = SocketError::ConnectionReset;
  try {
    Bytes body(kUsualFrame);
    while (ReadFrame(body)) {
    }
  } catch (const SocketFailure& e) {
    end = e.code;
  } catch (const std::exception& e) {
    if (!isClosed) logException("the game connection", e);
  }
  Fail(end);
}

// False when the connection has ended. Throws what no server of ours would send.
bool ByteSocket::Connection::ReadFrame(Bytes& body) {
  // No frame is shorter: one byte for the length, then at least three.
  uint8_t head[4];
  if (!socket.receiveAll(head, sizeof head)) return false;
  const uint8_t *at = head, *end = head + sizeof head;
  const bool compress = s_isCompress;
  const int32_t length = compress ? ByteUtil::ReadIntCompress(at, end) : ByteUtil::ReadFixed<int32_t>(at, end, false);
  if (length < headOf(compress) || length > kLargestFrame)
    throw BadData("a message of " + std::to_string(length) + " bytes");
  if (body.size() < size_t(length)) body.resize(std::bit_ceil(size_t(length)));
  std::copy(at, end, body.begin());
  if (!socket.receiveAll(body.data() + (end - at), size_t(length - (end - at)))) return false;

  for (bool isFirst = true; !ReadPackage(body, length); isFirst = false) {
    if (isFirst && settings->LogLevel > 1) CLog::Info("socketlog pooldata full 1");
    if (!sleepFor(0.005)) return false;
  }
  return !isClosed;
}

// False when the main thread must take what waits for it first.
bool ByteSocket::Connection::ReadPackage(Bytes& body, int32_t length) {
  const std::lock_guard hold(SocketUtils::poolLock);
  if (isClosed) return true;
  // What follows a new layout is written in it.
  if (CSMessagePool::Inst().IsWaiting(SM_MessageVersion::ID) || isFull(waiting, length)) return false;

  KerrowStreamQuick stream(std::move(body), length, false, s_isCompress);
  int16_t id = 0;
  try {
    stream.ReadInt();
    id = stream.ReadShort();
    const std::string name = std::to_string(id);
    if (id != SM_MessageVersion::ID && length > kUsualFrame)
      logError("RecvLenError m_RecvMsgBodyLen:" + std::to_string(length) + " pid:" + name);
    if (settings->LogLevel > 0) CLog::Info("socketlog recv proto " + name);
    auto& filter = settings->unigoreMsg;
    if (id == kEndsFilter) filter.reset();
    // Without a layout nobody could log in, so it always passes.
    if (filter && id != SM_MessageVersion::ID && std::find(filter->begin(), filter->end(), id) == filter->end())
      logWarning("主动忽略协议，id:" + name);
    else
      PoolMessageManage::read(stream, id, waiting, this);
  } catch (const std::exception& e) {
    logError("消息解析过程中出现问题，消息id为:" + std::to_string(id) + "错误细节为" + e.what());
  }
  body = stream.Close();
  if (settings->LogLevel > 1 && isFull(waiting, 0)) CLog::Info("socketlog pooldata full 2");
  return true;
}

ByteSocket::ByteSocket(bool isMainSocket) : isMainSocket(isMainSocket), settings(std::make_shared<Settings>()) {}

ByteSocket::~ByteSocket() { F_Close(false); }

bool ByteSocket::isMessageCompress() { return s_isCompress; }
void ByteSocket::setMessageCompress(bool compress) {
  s_isCompress = compress;
  SocketUtils::WriteProtoStreamBuffer.setCompress(compress);
}

void ByteSocket::F_Connect(const std::string& pIp, int32_t pPort, bool pIslogin, bool pForceQuit) {
  CLog::InfoU("ByteSocket F_Connect " + (pIp.empty() ? "null " : pIp) + ":" + std::to_string(pPort) + " " +
              toText(pIslogin) + " " + toText(pForceQuit));
  if (pIp.empty()) return;
  if (connection) {
    LookForEnd();
    if (!connection->socket.connected())
      Fail(SocketError::NetworkUnreachable);
    else if (!isConnecting)  // or it is told anyway
      isConnectSuccess = true;
    return;
  }
  m_isError = isConnectSuccess = false;  // they were the last connection's
  isCreateThread = isConnecting = true;
  connection = std::make_shared<Connection>(settings);
  connection->socket.connect(pIp, pPort, [one = connection](SocketError result) { one->Connected(result); });
}

bool ByteSocket::F_ConnectState() {
  LookForEnd();
  return connection && (isCreateThread = connection->socket.connected());
}

bool ByteSocket::IsConnected() const { return connection && connection->isConnected; }

bool ByteSocket::IsCreateThread() {
  LookForEnd();
  return isCreateThread;
}

bool ByteSocket::F_Send(int16_t proId) {
  if (!connection || !connection->socket.connected()) {
    logInfo("发送协议失败，设置error标志位，以便抛出socketerror事件");
    Fail(SocketError::NetworkUnreachable);
    return false;
  }
  if (!internetReachable()) {
    logInfo("net work unreachable");
    F_Close(true);
    return false;
  }
  const KerrowStreamQuick& payload = SocketUtils::WriteProtoStreamBuffer;
  KerrowStreamQuick frame(payload.Length() + 10, false, s_isCompress);
  frame.WriteInt(payload.Length() + headOf(s_isCompress));
  frame.WriteInt(0);
  frame.WriteShort(proId);
  frame.WriteStream(payload);
  const int32_t length = frame.Length();
  Bytes bytes = frame.Close();
  bytes.resize(size_t(length));
  connection->socket.send(std::move(bytes), [one = connection, proId](SocketError result) {
    if (result != SocketError::Success)
      one->Fail(result);
    else if (one->settings->LogLevel > 2)
      CLog::Info("socketlog sened pid:" + std::to_string(proId));
  });
  return true;
}

bool ByteSocket::SendRaw(Bytes bytes) {
  if (!connection || !connection->socket.connected()) return false;
  connection->socket.send(std::move(bytes), [one = connection](SocketError result) {
    if (result != SocketError::Success) one->Fail(result);
  });
  return true;
}

void ByteSocket::F_Close(bool isEvt, bool isNotPop) {
  if (!connection) return;
  if (connection->isConnected) {
    const LogAs routine(LogOrigin::Routine);
    logWarning("关闭socket");
  }
  if (connection->isError) m_errorMsg = connection->error;
  {
    const std::lock_guard hold(SocketUtils::poolLock);
    connection->isClosed = true;
  }
  CSMessagePool::Inst().Forget(connection.get());
  connection->socket.close();
  connection = nullptr;
  isConnectSuccess = false;
  if (std::exchange(isConnecting, false)) isCreateThread = false;  // nobody will hear of its end
  m_isError |= isEvt;
}

void ByteSocket::setReadMsg(std::optional<std::vector<int32_t>> msg) {
  const std::lock_guard hold(SocketUtils::poolLock);
  settings->unigoreMsg = std::move(msg);
}

void ByteSocket::setLogLevel(int32_t lv) { settings->LogLevel = lv; }

void ByteSocket::Fail(SocketError error) {
  m_isError = true;
  m_errorMsg = error;
}

// Whoever only looks leaves the events for the next step.
void ByteSocket::LookForEnd() {
  if (!connection || !connection->isEnded.exchange(false)) return;
  isCreateThread = isConnecting = false;
  if (!connection->isSuccess) return;
  isConnectSuccess = true;
  m_isError = false;  // that was a connect or send before it stood
}

void ByteSocket::SingletonUpdate() {
  LookForEnd();
  const auto one = connection;
  if (one && one->isError.exchange(false)) Fail(one->error);
  // What has come is handed over first. Whoever closes the connection then hears no more of it.
  if (one) PoolMessageManage::DeliverReceived(one->waiting);
  if (std::exchange(isConnectSuccess, false))
    EventMgr::Inst()->RaiseEvent(isMainSocket ? eGlobalEvent::SocketConnect : eGlobalEvent::CrossServerConnect, {});
  if (one == connection && std::exchange(m_isError, false)) {
    F_Close(false);
    logInfo("SocketError  m_errorMsg = " + toText(m_errorMsg));
    EventMgr::Inst()->RaiseEvent(isMainSocket ? eGlobalEvent::SocketError : eGlobalEvent::CrossServerConnectError,
                                 int32_t(m_errorMsg));
  }
  CSMessagePool::Inst().HandleReceived();
}

}  // namespace client
