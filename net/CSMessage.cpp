#include "net/CSMessage.h"

#include "net/ByteSocketManager.h"
#include "net/CSMessagePool.h"

namespace client {

bool CSMessage::F_SendMsg() {
  ByteSocketManager* sockets = ByteSocketManager::Inst();
  if (!sockets) return false;
  sockets->ResetWriteProtoStreamBuffer();
  writing();
  return sockets->F_Send(getId(), true);
}

// Every item takes a byte at least.
int32_t CSMessage::readCount() {
  const auto count = readNow<int32_t>();
  if (count > SocketUtils::ReadProtoStreamBuffer.Rest()) throw OutOfRanceError("列表长度");
  return std::max(count, 0);
}

int32_t CSMessage::readMarkedCount() { return readNow<int16_t>() == SerializerType::MISSING ? 0 : readCount(); }

std::shared_ptr<CSMessage> CSMessage::bean(int16_t id) {
  if (id == SerializerType::MISSING || id == SerializerType::BEAN_NULL) return nullptr;
  std::shared_ptr<CSMessage> message = CSMessagePool::Inst().F_GetMessage(id);
  // Nobody knows where it ends, so nothing behind it can be read either.
  if (!message) throw BadData("Message" + std::to_string(id) + "没有注册，导致无法读取");
  message->reading();
  return message;
}

}  // namespace client
